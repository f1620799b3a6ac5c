// Chooses the pattern that fills the selection, and how it is laid.
#include "core/text/SharedTexts.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "draw/Image.h"
#include "generators/VyrnPatternFill.h"
#include "library/dialogs/BrowserTab.h"
#include "library/dialogs/Dialogs.h"
#include "library/dialogs/Texts.h"
#include "raster/dialogs/ImageFilePanel.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlImage.h"
#include "workspace/DisplayUnit.h"
#include "workspace/NewLooks.h"

namespace Text {
constexpr TextId kRowOffset{1166}, kColumnOffset{1167}, kImages{1321}, kPatterns{1322};
constexpr TextId kFillPattern{29050}, kChoosePattern{29051}, kBadLayout{29052};
constexpr TextId kPixels{29053};
}  // namespace Text

namespace {

constexpr Code kAddImages = "bAdd"_code, kPreview = "bPrv"_code;
// Plain pictures; they are offered until the program ends.
class CZR_VyrnMyPatternsView_Image : public GridTab {
 public:
  explicit CZR_VyrnMyPatternsView_Image(std::function<void(const EntryPtr&)> choose)
      : GridTab(0), m_choose(std::move(choose)) {}

  void AddImage(const PicturePtr& picture, const CZR_Path& source) {
    std::erase_if(Images(), [&](const EntryPtr& image) { return image->path == source; });
    m_choose(Images().emplace_back(CZR_VyrnFileEntry::FromPicture(picture, source)));
    m_grid.SetItems(ItemsOf(Images()));
  }

  bool OnCommand(Code command) override {
    if (command != kAddImages) return GridTab::OnCommand(command);
    for (const CZR_Path& file : ZR_ChooseImageFiles()) {
      const PicturePtr picture = Picture::FromFile(file);
      if (picture)
        AddImage(picture, file);
      else
        ZR_MessageBoxById(Text::kImageUnreadable);
    }
    return true;
  }

 private:
  static Entries& Images() {
    static Entries images;
    return images;
  }
  void SetupControls() override {
    m_grid.SetItems(ItemsOf(Images()));
    m_grid.m_OnActivate.Add([this](std::size_t index) { m_choose(Images()[index]); });
    m_grid.m_OnHover.Add([this](auto index) { m_info.SetText(index ? Images()[*index]->GetTitle() : CZR_String()); });
  }

  const std::function<void(const EntryPtr&)> m_choose;
};

class CZR_VyrnMyPatternsDialog : public FieldsDialog {
 public:
  explicit CZR_VyrnMyPatternsDialog(CZR_VyrnWorkspaceUI& workspace)
      : FieldsDialog(ZR_GetDisplayUnit(workspace)), m_workspace(workspace) {}

  bool OnCommand(Code command) override {
    if (command == kPreview) {
      ApplyFill();
      return true;
    }
    return FieldsDialog::OnCommand(command) || m_tabs.OnCommand(command);
  }

 private:
  void InitControls() override {
    AttachControls({{"uMyb"_code, &m_tabs.strip},
                    {"bMym"_code, &m_tabs.button},
                    {"uPrv"_code, &m_preview},
                    {"sNam"_code, &m_name},
                    {"sSiz"_code, &m_size}});
    const FieldRange place{.min = 0, .max = 99, .step = GetUnit() == Unit::Inch ? 0.1 : 1};
    FieldRange side = place;
    side.min = side.least = 0.001;
    AddLength("eOrx"_code, m_layout.origin.x, place);
    AddLength("eOry"_code, m_layout.origin.y, place);
    AddLength("eSzw"_code, m_layout.size.x, side);
    AddLength("eSzh"_code, m_layout.size.y, side);
    AddNumber("eRot"_code, m_layout.rotation, {.min = 0, .max = 360, .step = 5});
    AddNumber("eSkw"_code, m_layout.skew, {.min = 0, .max = 360, .step = 5});
    AddList("mOff"_code, m_layout.offsetKind, {Text::kNone, Text::kRowOffset, Text::kColumnOffset});
    AddLength("eOff"_code, m_layout.offset, place);
    for (const Code code : {"eOff"_code, "sOff"_code})
      ShowWhen(code, [this] { return m_layout.offsetKind != PatternOffset::None; });
    AddCheck("cMir"_code, m_layout.mirrorH);
    AddCheck("cMrv"_code, m_layout.mirrorV);
  }

  void SetupControls() override {
    m_preview.SetBackgroundColor(CZR_Color(StandardColor::White));
    m_tabs.Add(m_library, BrowserTab::kLayout, Text::kPatterns);
    m_tabs.Add(m_images, "CZRNS_VyrnMyPatternsView_Image_NSViewController", Text::kImages);
    EffectPtr fill = GetSelection().GetCommonPatternFill().value;
    if (!fill) fill = ZR_GetNewLooks(m_workspace).front()->GetPatternFill().value;
    if (const auto* const pattern = dynamic_cast<const CZR_VyrnPatternFill*>(fill.get())) FindInTabs(*pattern);
  }

  // Selects the fill's picture in the tabs. The fill has a copy of its own: the file may have gone.
  void FindInTabs(const CZR_VyrnPatternFill& pattern) {
    m_layout = pattern.GetLayout();
    const CZR_Path& file = pattern.GetSource().file;
    const EntryPtr entry = ZR_FindLibraryFor(file) == Library::Patterns ? CZR_VyrnFileEntry::FromFile(file) : nullptr;
    if (entry) {
      m_library.Reload(file);
    } else {
      m_images.AddImage(pattern.GetPicture(), file.IsEmpty() ? pattern.GetPicture()->GetFile() : file);
      constexpr int kImagesTab = 1;
      m_tabs.strip.SelectTab(kImagesTab);
    }
    ShowPicture(pattern.GetPicture(), pattern.GetSource(), entry ? entry->GetTitle() : file.GetFilename());
  }

  void ShowPattern(const EntryPtr& entry) {
    const PicturePtr picture = entry->MakePicture();
    if (!picture) return ZR_MessageBoxById(Text::kDesignGone, entry->GetTitle());
    const PatternSource kind = entry->kind == EntryKind::PatternImage ? PatternSource::File : PatternSource::Store;
    ShowPicture(picture, {entry->path, kind}, entry->GetTitle());
  }

  void ShowPicture(const PicturePtr& picture, const CZR_VyrnPatternFill::Source& source, std::string_view name) {
    m_picture = picture;
    m_source = source;
    m_name.SetText(name);
    m_size.SetText(ZR_FormatText(CZR_String(Text::kPixels), picture->GetWidth(), picture->GetHeight()));
    m_preview.SetImage(picture->Decode().value_or(CZR_Image()), ImageFit::Fit);
  }

  CZR_VyrnSelection& GetSelection() { return m_workspace.GetCurrentPage()->GetSelection(); }

  // Null: the user was told why not.
  PatternPtr ApplyFill() {
    if (!FieldsDialog::UpdateDataFromControls()) return nullptr;
    const PatternPtr fill = CZR_VyrnPatternFill::FromPicture(m_picture, m_layout, m_source);
    if (!fill) {
      ZR_MessageBoxById(m_picture ? Text::kBadLayout : Text::kChoosePattern);
      return nullptr;
    }
    if (!m_edit) m_edit.emplace(*m_workspace.GetDocument(), CZR_String(Text::kFillPattern));
    GetSelection().SetPatternFill(fill);
    GetSelection().SetFillType(FillType::Pattern);
    m_workspace.Changed(Change::Objects);
    return fill;
  }

  bool UpdateDataFromControls() override {
    const PatternPtr fill = ApplyFill();
    if (!fill) return false;
    m_edit->Commit();
    for (CZR_VyrnObject* const model : ZR_GetNewLooks(m_workspace)) {  // new objects will look like these
      model->SetOwn(Attributes::PatternFill, fill);
      model->SetOwn(Attributes::FillType, FillType::Pattern);
    }
    return true;
  }

  CZR_VyrnWorkspaceUI& m_workspace;
  PatternLayout m_layout;
  PicturePtr m_picture;
  CZR_VyrnPatternFill::Source m_source{};
  std::optional<EditScope> m_edit;  // from the first preview on

  GridTabs m_tabs;
  BrowserTab m_library{Library::Patterns, [this](const EntryPtr& entry) { ShowPattern(entry); }};
  CZR_VyrnMyPatternsView_Image m_images{[this](const EntryPtr& entry) { ShowPattern(entry); }};
  CZR_ControlImage m_preview;
  CZR_ControlStaticText m_name, m_size;
};

}  // namespace

void ZR_RunPatternsDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnMyPatternsDialog(workspace).DoModal("CZRNS_VyrnMyPatternsWindowController");
  workspace.Changed(Change::Objects | Change::Selection);
}
