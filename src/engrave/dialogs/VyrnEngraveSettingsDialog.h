// What Cut opens for a laser engraver: the current preset on its panes, beside a preview and hints.
#pragma once

#include "cutting/dialogs/CutQuestions.h"
#include "cutting/dialogs/CutSession.h"
#include "document/cut/Doubts.h"
#include "engrave/dialogs/EngravePane.h"
#include "engrave/dialogs/VyrnControlCutEngravePreview.h"
#include "ui/controls/ControlTab.h"
#include "ui/controls/HtmlView.h"

class CZR_VyrnEngraveSettingsDialog : public CZR_Dialog, private EngravePaneOwner {
 public:
  static void Register();  // the dialog with the cut launcher, and the lasers' device with the others

  explicit CZR_VyrnEngraveSettingsDialog(CutSession& session);
  Code Run();  // after OK and CutAnswer::kSave the jobs are built. The settings go into the session's plan

  bool OnCommand(Code command) override;

 private:
  struct PaneKind;

  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnSize(long width, long height) override { m_preview.OnSize(width, height); }

  CZR_VyrnCutter& GetCutter() const override { return m_session.cutter; }
  CZR_VyrnDocument& GetDocument() const override { return m_session.document; }
  CZR_VyrnCutJobList& GetJobs() const override { return m_session.jobs; }
  CZR_VyrnEngravePresetManager& GetPresets() override { return m_presets; }
  const std::vector<ChosenPreset>& GetPresetsBefore() const override { return m_presetsBefore; }
  PenColors GetPenColors() const override;
  const EngraveJob* GetJob() const override { return m_preview.GetEngraving() ? &*m_preview.GetEngraving() : nullptr; }
  std::optional<Point> GetFlatField() const override {
    return ZR_GetLaserPreset(m_session.jobs.plan, m_session.cutter).flat;
  }
  Unit GetUnit() const override;
  CZR_ControlStaticParts& GetOutlook() override { return m_outlook; }
  TextId SayWhyNothing() const override { return ZR_SayWhyNothing(m_session); }
  void OnPresetEdited() override;
  void OnPresetChosen() override;
  void OnModelChanged() override;
  void OnOtherObjects() override;
  void OnOtherCutter(Code other) override;

  void TakeField(Point inches);
  void TakeMat();
  void BuildJobs();
  void AddPane(const PaneKind& kind);
  void ShowModeTab();
  void ShowHelp();
  std::vector<Doubt> FindDoubts(const EngraveJob& job);
  void ChooseOrder();
  void ForgetOtherModels();

  CutSession& m_session;
  CZR_VyrnEngravePresetManager m_presets;
  std::vector<ChosenPreset> m_presetsBefore;
  Point m_field;  // inches: the size of the mat, as this dialog last knew it
  CZR_ControlTab m_tabs;
  CZR_VyrnControlCutEngravePreview m_preview;
  HtmlView m_help;
  CZR_ControlCheckBox m_asSeen;
  CZR_ControlStaticParts m_outlook;
  CZR_ControlButton m_engrave;
  std::vector<std::pair<const PaneKind*, std::unique_ptr<EngravePane>>> m_panes;  // in the order of the tabs
};
