// The first page of the cut dialog: model, port, how the job is placed, a maker's own values, and the tool's.
#pragma once

#include "cutting/dialogs/cut/MaterialControls.h"
#include "cutting/dialogs/cut/Panes.h"
#include "cutting/dialogs/cut/PortControls.h"
#include "cutting/dialogs/setup/CutterChoosers.h"

class CZR_VyrnCutSettings2Pane_General4 : public CutPane {
 public:
  // With the language and the step size, where the model has a choice, and not only in its settings.
  CZR_VyrnCutSettings2Pane_General4(CutSession& session, bool offersLanguage);

  void UpdateControlsFromData() override;  // also after the settings were changed elsewhere
  bool Accept() override;
  bool OnCommand(Code command) override;

  PortControls m_port;
  MaterialControls m_material;
  std::function<bool(CutMode)> m_canChangeCutMode;
  std::function<void(std::size_t)> m_selectModel;
  TZR_Event<Code> m_OnButton;  // "bSet", "bTct", "bTlr", "bCls"; "mCtr": the session has another cutter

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
