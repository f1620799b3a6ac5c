// Sends the current project to the store.
#include "core/MessageBox.h"
#include "core/threads/Job.h"
#include "document/VyrnDocument.h"
#include "online/dialogs/Store.h"
#include "project/ProjectFile.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlTextViewBox.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kNoTitle{3100}, kSharing{29114}, kNotShared{29115}, kShared{29116};
}

namespace {

class CZR_VyrnShareProjectDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnShareProjectDialog(const CZR_VyrnDocument& document) : m_document(document) {}

 private:
  void InitControls() override { AttachControls({{"eTit"_code, &m_title}, {"eDes"_code, &m_description}}); }
  void UpdateControlsFromData() override {
    const CZR_VyrnProjectHelp& notes = m_document.projectHelp;
    m_title.SetText(notes.title.empty() ? m_document.GetName() : notes.title);
    m_description.SetText(notes.description);
  }

  bool UpdateDataFromControls() override {
    std::vector<FormField> fields{{"title", m_title.GetText()}, {"description", m_description.GetText()}};
    if (ZR_Trim(fields.front().value).empty()) return ZR_MessageBoxById(Text::kNoTitle), false;
    const CZR_VyrnOnlineAccount account = CZR_VyrnOnlineAccount::FromSettings();
    const CZR_Path file = CZR_Path().SetInTemporaryFolder("project.vyrp5");
    const JobEnd end = ZR_RunJob(CZR_String(Text::kSharing), [&](CZR_VyrnProgress& progress) {
      const auto bytes = CZR_VyrnVyrpWriter().Write(file, m_document) ? file.ReadWholeFile() : std::nullopt;
      if (!bytes) return false;
      fields.push_back({"file", CZR_String(ZR_AsText(*bytes)), file.GetFilename()});
      return account.Share(fields, &progress);
    });
    file.DeleteFile();
    if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kNotShared);
    return end == JobEnd::Done;
  }

  const CZR_VyrnDocument& m_document;
  CZR_ControlEditBox m_title;
  CZR_ControlTextViewBox m_description;
};

}  // namespace

void ZR_ShowShareProjectWindow(CZR_VyrnWorkspaceUI& workspace) {
  if (!ZR_NeedSignIn()) return;
  CZR_VyrnShareProjectDialog dialog(*workspace.GetDocument());
  if (dialog.DoModal("CZRNS_VyrnShareProjectWindowController") != "ok  "_code) return;
  CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONINFO, CZR_String(Text::kProduct), CZR_String(Text::kShared)}.Show();
}
