#include "cutting/dialogs/SaveCut.h"

#include <unistd.h>

#include "core/MessageBox.h"
#include "core/files/FreeName.h"
#include "core/text/Ascii.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/CutQuestions.h"
#include "document/VyrnDocument.h"
#include "ui/windows/FileDialog.h"

namespace Text {
constexpr TextId kNoFolder{20530}, kChoose{11193}, kUnwritable{20532};
}

namespace {

CZR_Path& LastFolder() {  // until the program ends
  static CZR_Path folder = CZR_Path().SetInDocuments("");
  return folder;
}

}  // namespace

std::optional<CZR_VyrnCutterSaveCutDialog::Answer> CZR_VyrnCutterSaveCutDialog::Run() {
  return DoModal("CZRNS_VyrnCutterSaveCutWindowController") == "ok  "_code ? m_answer : std::nullopt;
}

void CZR_VyrnCutterSaveCutDialog::InitControls() {
  AttachControls({{"sLoc"_code, &m_location}, {"eNam"_code, &m_name}, {"cReg"_code, &m_addsMarks}});
  m_name.SetMaxLength(255);
  m_name.SetText(m_session.document.GetName());
  m_addsMarks.Show(m_session.cutter.GetSettings().GetRegMarks());
  // What follows marks is cut once, whatever copies were asked for.
  m_addsMarks.SetCheck(m_session.cutter.GetTraits().printsSheets && !m_session.jobs.copies.isOn);
}

void CZR_VyrnCutterSaveCutDialog::UpdateControlsFromData() {
  m_location.SetText(LastFolder().IsDirectory() ? LastFolder().GetPath() : CZR_String());
}

bool CZR_VyrnCutterSaveCutDialog::OnCommand(Code command) {
  if (command != "bLoc"_code) return CZR_Dialog::OnCommand(command);
  const CZR_PathList chosen = ZR_ChooseFolder({.folder = LastFolder(), .prompt = CZR_String(Text::kChoose)}).paths;
  if (!chosen.empty()) LastFolder() = chosen.front();
  UpdateControlsFromData();
  return true;
}

std::optional<CZR_Path> CZR_VyrnCutterSaveCutDialog::FindReplacedFile(const CZR_Path& file) const {
  for (std::size_t i = 0; i < m_session.jobs.GetJobs().size(); ++i) {
    const CZR_Path its = m_session.jobs.GetJobFile(i, file);
    if (its.FileExists()) return its;
  }
  return std::nullopt;
}

bool CZR_VyrnCutterSaveCutDialog::UpdateDataFromControls() {
  if (!LastFolder().IsDirectory()) return ZR_MessageBoxById(Text::kNoFolder), false;
  if (access(LastFolder().GetPath().c_str(), W_OK) != 0)
    return ZR_MessageBoxById(Text::kUnwritable, LastFolder().GetPath()), false;
  CZR_String name = ZR_AsFileName(m_name.GetText());
  if (name.empty()) return ZR_MessageBoxById(Text::kEnterName), false;
  const CZR_String ending = CZR_String(".") + m_session.GetDevice()->GetFileExtension();
  if (!ZR_Lower(name).ends_with(ending)) name += ending;  // a dot may as well belong to a size or a date
  const CZR_Path file = CZR_Path().SetInFolder(name, LastFolder());
  m_session.jobs.BuildJobsForPage(*m_session.document.GetCurrentPage(), m_addsMarks.GetCheck());
  const bool hasTiles =
      std::ranges::any_of(m_session.jobs.GetJobs(), [](const auto& job) { return job.tile.has_value(); });
  if (m_addsMarks.GetCheck() && hasTiles && !ZR_AgreesToJobs(m_session, true)) return false;
  if (const std::optional<CZR_Path> replaced = FindReplacedFile(file)) {
    const CZR_MessageBox question{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                                  .title = CZR_String(Text::kProduct),
                                  .text = ZR_FormatText(CZR_String(Text::kAskReplace), replaced->GetFilename())};
    if (question.Show() != "ok  "_code) return false;
  }
  m_answer = {file, m_addsMarks.GetCheck()};
  return true;
}

bool ZR_AskWhereToSave(CutSession& session) {
  const auto answer = session.GetDevice() ? CZR_VyrnCutterSaveCutDialog(session).Run() : std::nullopt;
  if (!answer) return false;
  session.jobs.savePath = answer->file;
  if (answer->addsMarks) session.marks = session.TakePrintedMarks().Build();
  session.savesMarks = answer->addsMarks && session.marks;
  return true;
}
