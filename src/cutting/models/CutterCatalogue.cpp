#include "cutting/models/CutterCatalogue.h"

#include <deque>

#include "cutting/models/brands/Brands.h"

namespace {

std::deque<CZR_VyrnCutter>& AllCutters() {
  static std::deque<CZR_VyrnCutter> all = [] {
    std::deque<CZR_VyrnCutter> cutters;
    for (const auto brands : {ZR_KovBrands(), ZR_EngraverBrands(), ZR_PlotterBrands(), ZR_SignBrands(),
                              ZR_ProfessionalBrands(), ZR_DmplBrands(), ZR_CraftBrands(), ZR_SilhouetteBrands()}) {
      for (const CutterBrand& brand : brands) cutters.emplace_back(brand);
    }
    return cutters;
  }();
  return all;
}

bool IsInBundle(const CutterBrand& brand, InstallerBundle bundle) {
  switch (bundle) {
    case InstallerBundle::None:
      return true;
    case InstallerBundle::Kov:
      return brand.subId == Family::Kov && std::string_view(brand.shortName).starts_with("kov");
    case InstallerBundle::Brulo:
    case InstallerBundle::Trelwick:
    case InstallerBundle::Tolvarine:
    case InstallerBundle::Wessmar:
      return false;
    default:
      return brand.subId == Family::KovEngraver;
  }
}

}  // namespace

std::vector<CZR_VyrnCutter*> ZR_GetCatalogue(InstallerBundle bundle) {
  std::vector<CZR_VyrnCutter*> offered;
  for (CZR_VyrnCutter& cutter : AllCutters()) {
    if (IsInBundle(cutter.GetBrand(), bundle)) offered.push_back(&cutter);
  }
  return offered;
}
