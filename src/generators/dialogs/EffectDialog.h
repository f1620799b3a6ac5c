// The base of the dialogs that give the selection an effect.
#pragma once

#include "effects/dialogs/VyrnFxDialog.h"
#include "generators/GeneratedEffect.h"

class EffectDialog : public CZR_VyrnFxDialog {
 protected:
  using CZR_VyrnFxDialog::CZR_VyrnFxDialog;

  template <class Record>
  Record GetSelected(const Record& standard = {}) const {  // the settings of the first object that has this effect
    const Record* const found = Record::Of(FindEffect(typeid(Record)));
    return found ? *found : standard;
  }
  virtual GeneratedEffectPtr MakeEffect() = 0;

  void UpdatePreview() override;
  bool Apply() override;

 private:
  EffectPtr FindEffect(const std::type_info& kind) const;
  TextId FindObstacle();
  bool Prepare() override;

  GeneratedEffectPtr m_made;
};
