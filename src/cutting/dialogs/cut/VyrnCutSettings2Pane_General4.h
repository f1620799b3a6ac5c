// The first page of the cut dialog: model, port, how the job is placed, a maker's own values, and the tool's.
#pragma once

#include "cutting/dialogs/cut/MaterialControls.h"
#include "cutting/dialogs/cut/Panes.h"
#include "cutting/dialogs/cut/PortControls.h"
#include "cutting/dialogs/setup/CutterChoosers.h"

// The buttons of this page that leave the window open. Others end it, see CutAnswer.
namespace CutButton {
inline constexpr Code kSettings = "bSet"_code, kTickAll = "bCls"_code;
}

class CZR_VyrnCutSettings2Pane_General4 : public CutPane {
 public:
  // `offersLanguage`: the page has the command language and the step size, too, if the model has a choice.
  CZR_VyrnCutSettings2Pane_General4(CutSession& session, bool offersLanguage);

  void UpdateControlsFromData() override;  // also after the settings were changed elsewhere
  bool Accept() override;
  bool OnCommand(Code command) override;

  PortControls m_port;
  MaterialControls m_material;
  std::function<bool(CutMode)> m_canChangeCutMode;
  std::function<void(std::size_t)> m_selectModel;
  TZR_Event<Code> m_OnButton;  // a CutButton or a CutAnswer; with kOtherCutter, the session has that cutter's command

 private:
  void InitControls() override;
  void OnValueChanged(Code) override;

  CZR_VyrnCutterSettings& GetSettings() const { return m_session.cutter.GetSettings(); }
  std::function<bool()> If(ModelFlags flags) const;
  std::function<bool()> If(ModelFlags2 flags) const;
  void AddJobControls();
  void AddMirror();
  void AddAfterCut();
  void AddEcraft();
  void AddLanguage();
  CZR_String SayWhatIsCut() const;

  const bool m_offersLanguage;
  CutterList m_cutters;
};
