#include "cutting/dialogs/VyrnCutterSaveCutDialog.h"

#include <unistd.h>

#include "core/MessageBox.h"
#include "core/files/FreeName.h"
#include "core/files/WaitForFile.h"
#include "core/settings/groups/FileSettings.h"
#include "core/text/Ascii.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/CutQuestions.h"
#include "cutting/dialogs/CutSession.h"
#include "document/VyrnDocument.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/windows/FileDialog.h"

namespace Text {
constexpr TextId kNoFolder{20530}, kChoose{11193}, kUnwritable{20532};
}

namespace {

constexpr Code kChooseFolder = "bLoc"_code;

// The folder that was chosen last or, while its drive or server is away, the one for documents.
CZR_Path GetLastFolder() {
  const CZR_Path last(ZR_Settings<FileSettings>().plot_file_folder);
  return !last.IsEmpty() && ZR_AnswersAtOnce(last) && last.IsDirectory() ? last : CZR_Path().SetInDocuments("");
}

class CZR_VyrnCutterSaveCutDialog : public FieldsDialog {
 public:
  explicit CZR_VyrnCutterSaveCutDialog(CutSession& session) : m_session(session) {}
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  bool UpdateDataFromControls() override;
  std::optional<CZR_Path> ReadFile();
  bool MayReplace(const CZR_Path& file) const;

  CutSession& m_session;
  CZR_Path m_folder;
  CZR_ControlEditBox m_name;
  bool m_addsMarks = false;
};

void CZR_VyrnCutterSaveCutDialog::InitControls() {
  AttachControls({{"eNam"_code, &m_name}});
  m_folder = GetLastFolder();
  m_name.SetMaxLength(255);
  m_name.SetText(m_session.document.GetName());
  AddText("sLoc"_code, [this] { return m_folder.IsDirectory() ? m_folder.GetPath() : CZR_String(); });
  AddCheck("cReg"_code, m_addsMarks);
  ShowWhen("cReg"_code, [this] { return m_session.cutter.GetSettings().GetRegMarks() != nullptr; });
  // A job that follows marks is cut once: marks are not proposed where the user wants copies.
  m_addsMarks = m_session.cutter.GetTraits().printsSheets && !m_session.jobs.GetCopies().isOn;
}

bool CZR_VyrnCutterSaveCutDialog::OnCommand(Code command) {
  if (command != kChooseFolder) return FieldsDialog::OnCommand(command);
  const CZR_PathList chosen = ZR_ChooseFolder({.folder = m_folder, .prompt = CZR_String(Text::kChoose)}).paths;
  if (!chosen.empty()) m_folder = chosen.front();
  UpdateControlsFromData();
  return true;
}

// Asks once, also if several of the jobs' files exist.
bool CZR_VyrnCutterSaveCutDialog::MayReplace(const CZR_Path& file) const {
  for (std::size_t i = 0; i < m_session.jobs.GetJobs().size(); ++i) {
    const CZR_Path ofJob = m_session.jobs.GetJobFile(i, file);
    if (!ofJob.FileExists()) continue;
    return ZR_Ask(Text::kProduct, Text::kAskReplace, ofJob.GetFilename());
  }
  return true;
}

// The name may be a whole path, whose folder becomes the dialog's. None: the user has been told why.
std::optional<CZR_Path> CZR_VyrnCutterSaveCutDialog::ReadFile() {
  CZR_String name = m_name.GetText();
  if (const char* const home = std::getenv("HOME"); home && name.starts_with("~/")) name = home + name.substr(1);
  if (name.starts_with('/')) {
    const CZR_Path typed(name);
    if (!ZR_WaitForFile(typed.GetFolder())) return std::nullopt;
    m_folder = typed.GetFolder();
    name = name.ends_with('/') ? CZR_String() : typed.GetFilename();
    m_name.SetText(name);
    UpdateControlsFromData();
  }
  name = ZR_AsFileName(name);
  if (!m_folder.IsDirectory()) {
    ZR_MessageBoxById(Text::kNoFolder);
  } else if (access(m_folder.GetPath().c_str(), W_OK) != 0) {
    ZR_MessageBoxById(Text::kUnwritable, m_folder.GetPath());
  } else if (name.empty()) {
    ZR_MessageBoxById(Text::kEnterName);
  } else {
    const CZR_String ending = CZR_String(".") + m_session.GetDevice()->GetFileExtension();
    if (!ZR_Lower(name).ends_with(ending)) name += ending;  // a dot may as well belong to a size or a date
    return CZR_Path().SetInFolder(name, m_folder);
  }
  return std::nullopt;
}

bool CZR_VyrnCutterSaveCutDialog::UpdateDataFromControls() {
  const std::optional<CZR_Path> file = ReadFile();
  if (!file) return false;
  const CZR_VyrnPage& page = *m_session.document.GetCurrentPage();
  if (!m_session.Work([&] { m_session.jobs.BuildJobsForPage(page, m_addsMarks); })) return false;
  const bool hasTiles =
      std::ranges::any_of(m_session.jobs.GetJobs(), [](const auto& job) { return job.tile.has_value(); });
  // The window before has asked about the jobs. Only tiles that must meet a print are others now: they are not moved
  // into the cutter's reach.
  if (m_addsMarks && hasTiles && !ZR_AgreesToJobs(m_session, true)) return false;
  if (!MayReplace(*file)) return false;
  if (m_folder != GetLastFolder()) ZR_Settings<FileSettings>().plot_file_folder = m_folder.GetPath();
  m_session.jobs.savePath = *file;
  if (m_addsMarks) {
    m_session.edit.FeedByOtherSide(false);  // as it was printed
    m_session.marks = m_session.TakePrintedMarks().Build();
  }
  m_session.savesMarks = m_addsMarks && m_session.marks;
  return true;
}

}  // namespace

bool ZR_AskWhereToSave(CutSession& session) {
  if (!session.GetDevice()) return false;
  return CZR_VyrnCutterSaveCutDialog(session).DoModal("CZRNS_VyrnCutterSaveCutWindowController") == Answer::kOk;
}
