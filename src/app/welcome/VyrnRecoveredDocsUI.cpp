/*
 * Lists the rebuilt documents in the recovery folder and shows them in a modal window. The list is
 * taken once, when the window is built; each document that the callback opens leaves it, and the
 * thumbnails are filled again from the rest. The remove button moves the files to the trash
 * together with their remains, and then closes the window.
 */
#include "app/welcome/VyrnRecoveredDocsUI.h"

#include "app/welcome/ProjectThumbs.h"
#include "core/MessageBox.h"
#include "core/files/FileStamp.h"
#include "core/files/VyrnAppFolders.h"
#include "document/undo/VyrnAutosave.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlStaticText.h"

namespace Text {
constexpr TextId kNoRecoveredDocuments{22031}, kNotInTrash{22032};
}  // namespace Text

namespace {

class CZR_VyrnRecoveredDocsUI : public CZR_Dialog {
 public:
  CZR_VyrnRecoveredDocsUI(const CZR_PathList& leftOut, const std::function<bool(const CZR_Path&)>& open)
      : m_open(open), m_files(ZR_ListRecoveredDocuments(leftOut)) {}

  bool OnCommand(Code command) override {
    if (command != m_remove.GetCode()) return CZR_Dialog::OnCommand(command);
    // The remains go first, and the document follows only if they are gone. When either move fails
    // the file stays in m_files, which the message below relies on.
    std::erase_if(m_files, [](const CZR_Path& file) {
      const CZR_Path remains = ZR_GetRemainsOf(file);
      return (!remains.FileExists() || remains.MoveFileToTrash()) && file.MoveFileToTrash();
    });
    if (!m_files.empty()) ZR_MessageBoxById(Text::kNotInTrash, m_files.front().GetFolder().GetPath());
    EndDialog(Answer::kCancel);
    return true;
  }

 private:
  void InitControls() override {
    AttachControls({{"uThb"_code, &m_thumbs}, {"sRnm"_code, &m_name}, {"bRem"_code, &m_remove}});
  }

  void SetupControls() override {
    m_thumbs.m_OnPoint.Add([this](const CZR_String& name) { m_name.SetText(name); });
    // Opening is put off through After, because it fills m_thumbs anew and may end the dialog that
    // the event came from. The path is captured as a copy for that time.
    m_thumbs.m_OnChoose.Add([this](const CZR_Path& file) { After({}, [=, this] { Open(file); }); });
    m_thumbs.SetFiles(m_files);
    m_thumbs.SetFocus();
    m_remove.Enable(!m_files.empty());
  }

  // The window closes with its last file. A double click comes here twice: the second time the file is no longer
  // listed.
  void Open(const CZR_Path& file) {
    if (std::ranges::count(m_files, file) == 0 || !m_open(file)) return;
    std::erase(m_files, file);
    m_thumbs.SetFiles(m_files);
    if (m_files.empty()) EndDialog(Answer::kOk);
  }

  // Only a reference: the window is modal and ends within ZR_ChooseRecoveredDocuments, during
  // which the caller's function lives.
  const std::function<bool(const CZR_Path&)>& m_open;
  CZR_PathList m_files;
  ProjectThumbs m_thumbs{Text::kNoRecoveredDocuments};
  CZR_ControlStaticText m_name;
  CZR_ControlButton m_remove;
};

}  // namespace

CZR_PathList ZR_ListRecoveredDocuments(const CZR_PathList& leftOut) {
  CZR_PathList files = GetAppFolders()[AppFolder::Recovery].GetChildPaths();
  // An empty file only reserves the name of a document that is being rebuilt, or was when the power failed.
  std::erase_if(files, [&leftOut](const CZR_Path& file) {
    return !file.GetExtension().starts_with("vyrp") || ZR_GetFileStamp(file).size == 0 ||
           std::ranges::count(leftOut, file) > 0;
  });
  ZR_SortByFileName(files);  // the names are dates
  std::ranges::reverse(files);
  return files;
}

void ZR_ChooseRecoveredDocuments(const CZR_PathList& leftOut, const std::function<bool(const CZR_Path&)>& open) {
  CZR_VyrnRecoveredDocsUI(leftOut, open).DoModal("CZRNS_VyrnRecoveredDocsWindowController");
}
