// The wizards of print and cut. They share a window: hints, pad, camera, and the values to cut with.
#pragma once

#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/cut/JobOutlook.h"
#include "cutting/dialogs/cut/MaterialControls.h"
#include "cutting/dialogs/cut/VyrnControlCutPreview.h"
#include "cutting/dialogs/jog/ControllerDialog.h"
#include "printcut/dialogs/CameraView.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticParts.h"

// The session has a device and marks. Both give kCancel, CutAnswer::kCalibrate (the user wants to do that first), or
// what leads to the cut: kOk if the user has pointed at each mark, and CutAnswer::kNextSheet if the cutter finds them.
Code ZR_RunPrint2CutDialog(CutSession& session);
Code ZR_RunAutoPrint2CutDialog(CutSession& session);

class MarkWizard : public ControllerDialog {
 public:
  Code Run();
  bool OnCommand(Code command) override;

 protected:
  MarkWizard(CutSession& session, std::string_view hintFolder);

  virtual void OnPrevious() = 0;  // the button Previous; Next calls OnOk
  void InitControls() override;
  bool UpdateDataFromControls() override;  // and builds the jobs; false: the user has been told why not
  void OnCancel() override;
  virtual void Leave(Code code);  // without a cut

  void ShowIntro();
  void ShowPage(std::string_view hint, TextId next, CZR_VyrnControlBladeMover::Mode pad);
  bool Correct(const Corners& measured);  // false: the user has been told that they make no sense
  CZR_VyrnRegMarks& GetRegMarks() const { return *m_settings.GetRegMarks(); }

  CutSession& m_session;
  CZR_VyrnCutterSettings& m_settings;
  CameraView m_camera;
  CZR_ControlButton m_next, m_calibrate;
  CZR_ControlButton m_look;  // takes another picture, where the cutter has a camera of its own
  CZR_Control m_marksBox;    // the places of the marks that the user has pointed at

 private:
  void ListCameras();
  void ChooseCamera();
  void Print();
  void ShowJobs();  // builds the jobs, and shows them over the sheet

  CZR_VyrnControlCutPreview m_preview;
  CZR_ControlStaticParts m_outlook;
  std::vector<OutlookPart> m_parts{};  // the parts of m_outlook
  MaterialControls m_material;
  CZR_ControlButton m_previous, m_print;
  CZR_ControlDropList m_cameras;
  CZR_Control m_cameraLabel, m_padBox;
  std::vector<CZR_String> m_cameraNames;
};
