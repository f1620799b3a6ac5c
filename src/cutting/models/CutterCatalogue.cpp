#include "cutting/models/CutterCatalogue.h"

#include <deque>

#include "cutting/models/brands/Brands.h"

namespace {

std::deque<CZR_VyrnCutter>& AllCutters() {
  static std::deque<CZR_VyrnCutter> all = [] {
    std::deque<CZR_VyrnCutter> cutters;
#define ZR_LIST_BRANDS(name) ZR_##name##Brands(),
    for (const auto brands : {ZR_BRAND_FILES(ZR_LIST_BRANDS)}) {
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
      return !brand.IsLaser() && std::string_view(brand.shortName).starts_with("kov");
    case InstallerBundle::Brulo:
    case InstallerBundle::Trelwick:
    case InstallerBundle::Tolvarine:
    case InstallerBundle::Wessmar:
      return false;
    default:
      return brand.IsLaser();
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
