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

// Their names are their dates: the newest comes first.
CZR_PathList ListRecovered() {
  CZR_PathList files = GetAppFolders()[AppFolder::Recovery].GetChildPaths();
  // An empty one only keeps its name for a document that is being rebuilt, or was when the power went.
  std::erase_if(files, [](const CZR_Path& file) {
    return !file.GetExtension().starts_with("vyrp") || ZR_GetFileStamp(file).size == 0;
  });
  ZR_SortByFileName(files);
  std::ranges::reverse(files);
  return files;
}

class CZR_VyrnRecoveredDocsUI : public CZR_Dialog {
 public:
  std::optional<CZR_Path> Ask() {
    DoModal("CZRNS_VyrnRecoveredDocsWindowController");
    return m_chosen;
  }

  bool OnCommand(Code command) override {
    if (command != "bRem"_code) return CZR_Dialog::OnCommand(command);
    std::erase_if(m_files, [](const CZR_Path& file) {
      const CZR_Path remains = ZR_GetRemainsOf(file);
      return (!remains.FileExists() || remains.MoveFileToTrash()) && file.MoveFileToTrash();
    });
    if (!m_files.empty()) ZR_MessageBoxById(Text::kNotInTrash, m_files.front().GetFolder().GetPath());
    EndDialog("not!"_code);
    return true;
  }

 private:
  void InitControls() override {
    AttachControls({{"uThb"_code, &m_thumbs}, {"sRnm"_code, &m_name}, {"bRem"_code, &m_remove}});
  }

  void SetupControls() override {
    m_thumbs.m_OnPoint.Add([this](const CZR_String& name) { m_name.SetText(name); });
    m_thumbs.m_OnChoose.Add([this](const CZR_Path& file) {
      m_chosen = file;
      EndDialog("ok  "_code);
    });
    m_thumbs.SetFiles(m_files);
    m_thumbs.SetFocus();
    m_remove.Enable(!m_files.empty());
  }

  CZR_PathList m_files = ListRecovered();
  std::optional<CZR_Path> m_chosen;
  ProjectThumbs m_thumbs{Text::kNoRecoveredDocuments};
  CZR_ControlStaticText m_name;
  CZR_ControlButton m_remove;
};

}  // namespace

std::optional<CZR_Path> ZR_ChooseRecoveredDocument() { return CZR_VyrnRecoveredDocsUI().Ask(); }
