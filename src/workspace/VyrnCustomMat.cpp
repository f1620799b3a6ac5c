#include "workspace/VyrnCustomMat.h"

#include <algorithm>

#include "core/settings/PrefsManager.h"
#include "core/text/Lengths.h"

namespace {

constexpr long kMostMats = 1000;  // a damaged count costs no time

std::string KeyOf(const char* what, long index) { return "custom_mat_" + std::string(what) + std::to_string(index); }

Unit ReadUnit(std::string_view key) {
  for (const Unit unit : {Unit::Millimetre, Unit::Centimetre}) {
    if (ZR_IsEqualNoCase(key, ZR_GetSuffix(unit))) return unit;
  }
  return Unit::Inch;
}

}  // namespace

CZR_VyrnCustomMatManager& ZR_CustomMats() {
  static CZR_VyrnCustomMatManager mats;
  return mats;
}

CZR_String CZR_VyrnCustomMat::GetTitle() const {
  return ZR_FormatText("%s (%s)", name,
                       ZR_SaySize(ZR_FromThousandths(size.height), ZR_FromThousandths(size.width), unit));
}

// The settings have the upright mat's width and height.
void CZR_VyrnCustomMatManager::Load(const CZR_PrefsManager& prefs) {
  mats.clear();
  long count = 0;
  prefs.Get("custom_mat_sz", count);
  for (long i = 0; i < std::min(count, kMostMats); ++i) {
    CZR_VyrnCustomMat mat;
    if (!prefs.Get(KeyOf("name_", i), mat.name)) continue;
    CZR_String unit;
    prefs.Get(KeyOf("u_", i), unit);
    mat.unit = ReadUnit(unit);
    prefs.Get(KeyOf("w_", i), mat.size.height);
    prefs.Get(KeyOf("h_", i), mat.size.width);
    mats.push_back(std::move(mat));
  }
}

void CZR_VyrnCustomMatManager::Save(CZR_PrefsManager& prefs) {
  prefs.RemoveGroup("custom_mat_");
  prefs.Set("custom_mat_sz", mats.size());
  for (std::size_t i = 0; i < mats.size(); ++i) {
    prefs.Set(KeyOf("name_", long(i)), mats[i].name);
    prefs.Set(KeyOf("u_", long(i)), ZR_GetSuffix(mats[i].unit));
    prefs.Set(KeyOf("w_", long(i)), mats[i].size.height);
    prefs.Set(KeyOf("h_", long(i)), mats[i].size.width);
  }
}
