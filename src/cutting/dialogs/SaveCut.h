// Asks where a cut is saved in place of being sent. It writes nothing itself.
#pragma once

#include "cutting/devices/VyrnDevice.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnCutterSaveCutDialog : public CZR_Dialog {
 public:
  struct Answer {
    CZR_Path file;  // with the device's ending
    bool addsMarks;
  };

  // With the jobs, which are built, it knows the files of a cut in several parts, too.
  explicit CZR_VyrnCutterSaveCutDialog(const CZR_VyrnDevice& device, const CZR_VyrnCutJobList* jobs = nullptr)
      : m_device(device), m_jobs(jobs) {}
  std::optional<Answer> Run();  // none: cancelled. The user has agreed to replace what is there

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  std::optional<CZR_Path> FindReplacedFile(const CZR_Path& file) const;

  const CZR_VyrnDevice& m_device;
  const CZR_VyrnCutJobList* const m_jobs;
  std::optional<Answer> m_answer;
  CZR_ControlStaticText m_location;
  CZR_ControlEditBox m_name;
  CZR_ControlCheckBox m_addsMarks;
};

struct CutSession;
bool ZR_AskWhereToSave(CutSession& session);  // whose jobs are built. True: its dialog may end with "bSav"
