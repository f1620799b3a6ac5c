#include "cutting/models/CutterCatalogue.h"

#include <algorithm>

namespace {

constexpr const char* kKov[] = {"HOLLIN24",     "Ostrel",       "Calder 24",      "Calder 24LX",   "Calder 52",
                                "Calder 52LX",  "Calder II 24", "Calder II 24LX", "Calder II 52",  "Calder II 52LX",
                                "Calder PRO",   "Mendra II",    "Mendra III",     "Mendra IV",     "Mendra V",
                                "Mendra V LX",  "Mendra VI",    "Torvin III",     "Torvin III DX", "Torvin IV",
                                "Torvin IV LX", "Drey",         "Quillet"};
constexpr const char* kLisk[] = {"Lisk"};
constexpr const char* kDreyII[] = {"Drey II"};
constexpr const char* kDreyIICr[] = {"Drey II-CR"};

// By the size of the bed in centimetres, then the source of the laser and its power.
constexpr const char* kEngraver[] = {"E46",
                                     "E64",
                                     "E96",
                                     "F102",
                                     "F102 Fiber 30",
                                     "F102 Fiber 60",
                                     "F102 Dual 30",
                                     "F102 Dual 60",
                                     "F102 S",
                                     "F102 S Fiber 30",
                                     "F102 S Fiber 60",
                                     "F102 S Dual 30",
                                     "F102 S Dual 60",
                                     "G92",
                                     "G102",
                                     "G102 S",
                                     "H64",
                                     "J81",
                                     "H86",
                                     "H86 Q",
                                     "H86 Q2",
                                     "H86 Q Fiber 30",
                                     "H86 Q Fiber 60",
                                     "H86 Q Dual 30",
                                     "H86 Q Dual 60",
                                     "H64 S",
                                     "H92",
                                     "H92 Fiber 30",
                                     "H92 Fiber 60",
                                     "K64 Q",
                                     "K64",
                                     "K64 Q2",
                                     "K64 Q3",
                                     "P130",
                                     "T30",
                                     "R64",
                                     "R97",
                                     "P130 S"};
static_assert(std::size(kEngraver) == 38);

constexpr CutterBrand kBrands[] = {
    {"KOV", "kov", 35, 36, kKov},
    {"KOV Lisk", "kovlisk", 37, 36, kLisk},
    {"KOV DreyII", "kovdreyii", 38, 36, kDreyII},
    {"KOV DreyII-CR", "kovdreyiicr", 39, 36, kDreyIICr},
    {"KOV", "kovengraver", 36, 37, kEngraver},
};

// A new KOV begins with its third model.
CZR_VyrnCutter g_vinyl[] = {CZR_VyrnCutter(kBrands[0], 2), CZR_VyrnCutter(kBrands[1]), CZR_VyrnCutter(kBrands[2]),
                            CZR_VyrnCutter(kBrands[3])};
CZR_VyrnCutter g_engravers[] = {CZR_VyrnCutter(kBrands[4])};

}  // namespace

bool CZR_VyrnCutter::SelectModelByName(std::string_view name) {
  const auto found = std::ranges::find(m_brand.models, name, [](const char* model) { return std::string_view(model); });
  if (found == m_brand.models.end()) return false;
  m_model = static_cast<std::size_t>(found - m_brand.models.begin());
  return true;
}

std::span<CZR_VyrnCutter> ZR_GetCatalogue(InstallerBundle bundle) {
  switch (bundle) {
    case InstallerBundle::Kov:
      return g_vinyl;
    case InstallerBundle::Brulo:
    case InstallerBundle::Trelwick:
    case InstallerBundle::Tolvarine:
    case InstallerBundle::Wessmar:
      return {};
    default:
      return g_engravers;
  }
}
