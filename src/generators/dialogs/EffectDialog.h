// The base of the dialogs that give the selection an effect. Previews change the objects themselves, inside one edit.
#pragma once

#include "document/undo/EditScope.h"
#include "effects/dialogs/VyrnFxDialog.h"
#include "generators/GeneratedEffect.h"

class EffectDialog : public CZR_VyrnFxDialog {
 protected:
  EffectDialog(CZR_VyrnWorkspaceUI& workspace, std::string_view editName);

  template <class Record>
  Record GetSelected(const Record& standard = {}) const {  // the settings of the first that has some
    const Record* const found = Record::Of(FindEffect(typeid(Record)));
    return found ? *found : standard;
  }
  virtual GeneratedEffectPtr MakeEffect() = 0;

  void UpdatePreview() override;
  bool Apply() override;
  bool UpdateDataFromControls() override;

 private:
  EffectPtr FindEffect(const std::type_info& kind) const;
  bool Prepare() override;  // tells the user when it is too much

  EditScope m_edit;
};
