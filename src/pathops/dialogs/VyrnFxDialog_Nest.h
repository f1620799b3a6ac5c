// Lays the objects of the page close together on a sheet. Nothing of it is remembered.
#pragma once

#include <memory>

#include "effects/dialogs/VyrnFxDialog.h"
#include "pathops/dialogs/VyrnControlFxNestPreview.h"
#include "pathops/nest/VyrnObjectUtilsNest.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnFxDialog_Nest : public CZR_VyrnFxDialog {
 public:
  static constexpr const char* kLayout = "CZRNS_VyrnFxNestWindowController";
  explicit CZR_VyrnFxDialog_Nest(CZR_VyrnWorkspaceUI& workspace);
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void OnValueChanged(Code code) override;
  void UpdatePreview() override;
  bool Prepare() override;
  bool Apply() override;
  bool RunNest();  // false: cancelled
  TextId SayWhatDoesNotFit() const;
  CZR_String SayWhatIsNeeded() const;

  CZR_VyrnNestOptions m_options;
  bool m_onNewPage = false;
  std::unique_ptr<CZR_VyrnObjectUtilsNest> m_nest;  // the last run that was not cancelled
  std::vector<ObjectPtr> m_outlines;
  CZR_VyrnControlFxNestPreview m_preview;
  CZR_ControlStaticText m_result;
};
