// Asks where a cut is saved in place of being sent. It writes nothing itself.
#pragma once

#include "cutting/dialogs/CutSession.h"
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

  // It has a device, and its jobs are built: they are split into tiles, each of which has a file.
  explicit CZR_VyrnCutterSaveCutDialog(CutSession& session) : m_session(session) {}
  std::optional<Answer> Run();  // none: cancelled. The user has agreed to replace what is there

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;
  std::optional<CZR_String> ReadName();
  std::optional<CZR_Path> FindReplacedFile(const CZR_Path& file) const;

  CutSession& m_session;
  CZR_Path m_folder;
  std::optional<Answer> m_answer;
  CZR_ControlStaticText m_location;
  CZR_ControlEditBox m_name;
  CZR_ControlCheckBox m_addsMarks;
};

bool ZR_AskWhereToSave(CutSession& session);  // whose jobs are built. True: its dialog may end with "bSav"
