// The base of every window in which the user drives the head by hand: the pad "uDir", its position "sPos", and a page
// of hints "uHlp".
#pragma once

#include "core/text/SharedTexts.h"
#include "cutting/dialogs/jog/VyrnControlBladeMover.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlStaticText.h"
#include "ui/controls/HtmlView.h"

namespace Text {
inline constexpr TextId kNext{1050};
}  // namespace Text

// It serves all makers: what differs between them is in the device.
class ControllerDialog : public FieldsDialog {
 public:
  // The hints are in that folder of res/Hints/, "hpgl/ReplaceTool"; empty: the layout has no view for them.
  ControllerDialog(CZR_VyrnDevice& device, std::string_view hintFolder, Unit unit = Unit::Inch);

  bool OnCommand(Code command) override;  // also loads the mat; each command stops a running head

 protected:
  void InitControls() override;  // overrides call it first. A Silhouette's layout has no "sPos"
  virtual void OnPadPosition(PadEvent) { ShowPosition(); }
  virtual void OnOk() { FieldsDialog::OnCommand(Answer::kOk); }
  virtual void OnCancel() { EndDialog(Answer::kCancel); }

  bool Connect(const CZR_VyrnDocument* document);  // see ZR_ConnectDevice; false: the pad is off, too
  void BeginJobOnce();
  void Disconnect(HeadAtEnd head);               // ends the job, if one was begun: the head goes home or stays
  void Talk(const std::function<void()>& talk);  // every other use of the device: see ZR_TalkTo
  void ShowPosition();
  void LoadHelpPage(std::string_view name);  // a page that is missing leaves the view as it is
  void StartAntiTimeoutTimer();              // tells the cutter once a second that we are still there
  void StopAntiTimeoutTimer() { KillTimer(std::exchange(m_timer, 0)); }

  CZR_VyrnDevice& m_device;
  CZR_VyrnControlBladeMover m_pad;

 private:
  CZR_ControlStaticText m_position;
  HtmlView m_hints;
  CZR_String m_hintFolder;
  TimerId m_timer = 0;
  bool m_hasBegunJob = false;
};

// Asks whether the cutter is ready; null: there is none. False: the user has been told.
bool ZR_CheckDeviceReady(CZR_VyrnDevice* device);
