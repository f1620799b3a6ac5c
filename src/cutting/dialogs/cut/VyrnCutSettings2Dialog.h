// The window before every cut: its pages beside the preview. One for all makers; the model says what it shows.
#pragma once

#include "cutting/dialogs/cut/JobOutlook.h"
#include "cutting/dialogs/cut/MakersCutting.h"
#include "cutting/dialogs/cut/VyrnControlCutPreview.h"
#include "cutting/dialogs/cut/VyrnCutSettings2Pane_General4.h"
#include "ui/controls/ControlStaticParts.h"
#include "ui/controls/ControlTab.h"

// If it ends with a cut, the session's jobs are built. What it changes is kept only if the session sends a job.
class CZR_VyrnCutSettings2Dialog : public FieldsDialog {
 public:
  // Classic: the first page alone, and all colours as one job. It is in stock: every cutter has the tabbed form.
  enum Form { Tabbed, Classic };

  explicit CZR_VyrnCutSettings2Dialog(CutSession& session, Form form = Tabbed);
  Code Run();  // Answer::kOk: cut the jobs; kCancel; or the CutAnswer whose button has closed the window

  const CZR_VyrnControlCutPreview& GetPreview() const { return m_preview; }
  void ConfirmAreaTest();  // the head goes around the jobs, if the user agrees
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  void OnSize(long width, long height) override { m_preview.OnSize(width, height); }

  void AddButtons();
  void CreatePanes();
  void ListenToPanes();
  void SelectModel(std::size_t model);
  bool BuildJobs();  // see CutSession
  void RefreshPreview();
  CZR_String SayMaterial() const;
  void ShowParts();
  void PickPart(std::size_t part);
  CutObjects FindMarked() const;
  void SelectPicked();
  void OnToolChanged();
  bool CanChangeCutMode(CutMode mode);
  void SetTargetMode(bool isOn);
  void OnTestCut();
  void ShowSettings();
  void TickAll();
  void ShowGroups();
  void ReleaseBladeMover();
  std::optional<bool> MayEndWith(Code command);
  bool CheckWidth() const;  // of the copies; false: the user was told
  void EndWithResult(Code code);

  CutSession& m_session;
  const Form m_form;
  std::optional<EclipsHead> m_eclips;
  std::vector<long> m_toolChoices;   // the choices that the preview depends on
  std::vector<OutlookPart> m_parts;  // of the line above the buttons
  CutObjects m_picked;               // the objects of the part that was clicked last
  CutObjects m_doubtful{};           // the objects that are marked while none is picked

  CZR_ControlTab m_tabs;
  CZR_VyrnCutSettings2Pane_General4 m_general;
  std::optional<CZR_VyrnCutSettings2Pane_Layers> m_layers;
  std::optional<CZR_VyrnCutSettings2Pane_CutByColor> m_colors;
  std::optional<CopiesPane> m_copies;
  CZR_VyrnControlCutPreview m_preview;
  CZR_VyrnControlBladeMover m_pad;
  CZR_ControlButtonSticky m_target;
  CZR_ControlStaticParts m_outlook;
};
