// The instructions that come with a design or a project, beside the mat. Their links lead to each other, or to the web.
#include "core/MessageBox.h"
#include "core/files/RelativePath.h"
#include "core/net/Url.h"
#include "library/dialogs/Dialogs.h"
#include "ui/Dialog.h"
#include "ui/controls/HtmlView.h"

namespace Text {
constexpr TextId kNoInstructions{29034};
}

namespace {

class CZR_VyrnPublishHelpDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnPublishHelpDialog(const CZR_Path& folder) : m_folder(folder) {}

  bool Open(std::string_view link) {
    std::optional<Bytes> html = Read(link);
    if (!html) return false;
    HtmlView::Page page(std::move(*html));
    for (auto& [picture, bytes] : page.pictures) bytes = Read(picture).value_or(Bytes());
    m_view.SetPage(page);
    return true;
  }

 private:
  void InitControls() override {
    AttachControls({{"uWeb"_code, &m_view}});
    m_view.m_OnLink.Add([this](const CZR_String& link) {
      if (CZR_Url(link).IsWeb())
        CZR_Url(link).Launch();
      else
        Open(link);
    });
  }

  std::optional<Bytes> Read(std::string_view link) const {
    if (link.starts_with("./")) link.remove_prefix(2);
    const CZR_String name = CZR_Url::Decode(link.substr(0, link.find('#')));
    return ZR_IsPlainName(name) ? CZR_Path().SetInFolder(name, m_folder).ReadWholeFile() : std::nullopt;
  }

  const CZR_Path m_folder;
  HtmlView m_view;
};

std::unique_ptr<CZR_VyrnPublishHelpDialog> g_window;

}  // namespace

void ZR_ShowInstructions(const CZR_VyrnFileEntry& entry) {
  const CZR_Path folder = CZR_Path().SetInTemporaryFolder("Instructions");
  g_window = std::make_unique<CZR_VyrnPublishHelpDialog>(folder);
  if (folder.DeleteFile() && folder.CreateFolder() && entry.ExtractInstructions(folder) &&
      g_window->CreateWindow("CZRNS_VyrnInstructionsWindowController") && g_window->Open("index.html"))
    return g_window->Show(true);
  g_window.reset();
  ZR_MessageBoxById(Text::kNoInstructions);
}

void ZR_CloseInstructions() { g_window.reset(); }
