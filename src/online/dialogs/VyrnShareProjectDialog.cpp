// Sends the current project to the store.
#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "core/threads/Job.h"
#include "document/VyrnDocument.h"
#include "online/dialogs/Store.h"
#include "online/dialogs/TagFieldsDialog.h"
#include "project/ProjectFile.h"
#include "ui/RefuseValue.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kLongTitle{3158}, kSharing{29114}, kNotShared{29115}, kShared{29116};
}

namespace {

constexpr std::size_t kLongestTitle = 30;  // bytes

// The tags typed here go only to the store, and not into the project.
class CZR_VyrnShareProjectDialog : public TagFieldsDialog {
 public:
  explicit CZR_VyrnShareProjectDialog(const CZR_VyrnDocument& document)
      : TagFieldsDialog(CategoryList::Store), m_document(document) {}

 private:
  void UpdateControlsFromData() override {
    const CZR_VyrnProjectHelp& notes = m_document.projectHelp;
    m_source.SetText(m_document.GetName());
    ShowCategory(notes.category);
    for (std::size_t i = 0; i < kKeywordBoxes; ++i) m_keywords[i].SetText(notes.keywords[i]);
    m_title.SetText(notes.title.empty() ? m_document.GetName() : notes.title);
    m_description.SetText(notes.description);
  }

  bool UpdateDataFromControls() override {
    Tags tags{.title = m_title.GetText()};
    for (const CZR_ControlEditBox& box : m_keywords) tags.AddKeyword(box.GetText());
    if (ZR_Trim(tags.title).empty()) return ZR_RefuseValue(Text::kNoTitle);
    if (tags.title.size() > kLongestTitle) return ZR_RefuseValue(Text::kLongTitle);
    std::vector<FormField> fields{{"title", tags.title},
                                  {"category", GetCategory()},
                                  {"keywords", tags.GetKeywordsText()},
                                  {"description", m_description.GetText()}};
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
};

}  // namespace

void ZR_ShowShareProjectWindow(CZR_VyrnWorkspaceUI& workspace) {
  if (!ZR_NeedSignIn()) return;
  CZR_VyrnShareProjectDialog dialog(*workspace.GetDocument());
  if (dialog.DoModal("CZRNS_VyrnShareProjectWindowController") != Answer::kOk) return;
  CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONINFO, CZR_String(Text::kProduct), CZR_String(Text::kShared)}.Show();
}
