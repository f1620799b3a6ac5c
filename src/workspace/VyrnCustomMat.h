// The mat sizes that the user has named; they are kept in the settings.
#pragma once

#include <vector>

#include "core/Unit.h"
#include "core/settings/SettingsSection.h"
#include "core/text/String.h"
#include "document/DocumentMat.h"

struct CZR_VyrnCustomMat {
  CZR_String name{};
  MatSize size{};          // of a horizontal mat, in thousandths of an inch
  Unit unit = Unit::Inch;  // the unit in which the user typed the size

  CZR_String GetTitle() const;  // "Poster (50 × 70 cm)"
};

class CZR_VyrnCustomMatManager : public SettingsSection {
 public:
  std::vector<CZR_VyrnCustomMat> mats{};  // in the order of the menu

  void Load(const CZR_PrefsManager& prefs) override;
  void Save(CZR_PrefsManager& prefs) override;
};
CZR_VyrnCustomMatManager& ZR_CustomMats();
