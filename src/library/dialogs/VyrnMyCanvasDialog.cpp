// Chooses the template that lies behind the objects of a page, its view and size, and where it lies.
#include "document/VyrnPage.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectCanvas.h"
#include "document/undo/EditScope.h"
#include "library/VyrnMatCatalog.h"
#include "library/dialogs/BrowserTab.h"
#include "library/dialogs/Dialogs.h"
#include "library/dialogs/Texts.h"
#include "library/dialogs/VyrnControlMyCanvasPreview.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlDropList.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kTemplates{1436}, kSetTemplate{29060}, kCanvasSize{29061};
}

namespace {

constexpr Code kView = "mViw"_code, kSize = "mSiz"_code, kRemove = "bRem"_code, kZoomIn = "bZmi"_code,
               kZoomOut = "bZmo"_code, kZoomToPage = "bZmf"_code, kZoomToTemplate = "bZms"_code;
using CanvasPtr = std::unique_ptr<CZR_VyrnObjectCanvas>;

CanvasPtr Copy(const CZR_VyrnObjectCanvas& canvas) {
  CanvasPtr copy(static_cast<CZR_VyrnObjectCanvas*>(canvas.Duplicate(DuplicateFlags::Geometry).release()));
  copy->RestoreCanvasSource(canvas.GetCanvasSource());
  copy->SetCanvasPath(canvas.GetCanvasPath());
  copy->SetVisible(true);
  return copy;
}

class CZR_VyrnMyCanvasDialog : public FieldsDialog {
 public:
  explicit CZR_VyrnMyCanvasDialog(CZR_VyrnWorkspaceUI& workspace)
      : FieldsDialog(ZR_GetDisplayUnit(workspace)), m_page(*workspace.GetCurrentPage()) {}

  bool OnCommand(Code command) override {
    constexpr double kStep = 0.1;
    switch (command) {
      case kView:
        LoadView(EntryPtr(m_entry), std::size_t(m_views.GetCurSel()));
        return true;
      case kSize:
        TakeSize(std::size_t(m_sizeList.GetCurSel()));
        Apply();
        return true;
      case kRemove:
        m_canvas.reset();
        m_entry.reset();
        m_isChanged = true;
        ShowTemplate();
        return true;
      case kZoomIn:
      case kZoomOut:
        m_preview.ZoomBy(command == kZoomIn ? kStep : -kStep);
        return true;
      case kZoomToPage:
        m_preview.ZoomToPage();
        return true;
      case kZoomToTemplate:
        m_preview.ZoomToCanvas();
        return true;
    }
    return FieldsDialog::OnCommand(command) || m_tabs.OnCommand(command);
  }

 private:
  void InitControls() override {
    AttachControls({{"uMyb"_code, &m_tabs.strip},
                    {"bMym"_code, &m_tabs.button},
                    {"uPrv"_code, &m_preview},
                    {"xSet"_code, &m_settings},
                    {"sNam"_code, &m_name},
                    {kView, &m_views},
                    {kSize, &m_sizeList}});
    const FieldRange range{
        .min = -99, .max = 99, .step = GetUnit() == Unit::Inch ? 0.1 : 1, .least = -1000, .most = 1000};
    const auto side = [this](double& value, bool (CZR_VyrnCanvasSource::*set)(double)) {
      return FieldValue([&value] { return value; }, [this, set](double inches) { return (m_source.*set)(inches); });
    };
    AddLength("ePsX"_code, m_source.x, range);
    AddLength("ePsY"_code, m_source.y, range);
    AddLength("eSzw"_code, side(m_source.width, &CZR_VyrnCanvasSource::SetWidth), range);
    AddLength("eSzh"_code, side(m_source.height, &CZR_VyrnCanvasSource::SetHeight), range);
    AddNumber("eAng"_code,
              {[this] { return m_source.angle; },
               [this](double degrees) {
                 m_source.SetAngle(degrees);
                 return true;
               }},
              {.min = -360, .max = 360, .step = 5, .decimals = 1});
    AddCheck("cKpr"_code, m_source.keepRatio);
    AddCheck("cMir"_code, m_source.flipHorizontal);
    AddCheck("cMrv"_code, m_source.flipVertical);
    AddCheck("cUfc"_code, m_source.useFillColor);
    AddColor("bCol"_code, m_source.fillColor);
    EnableWhen("bCol"_code, [this] { return m_source.useFillColor; });
  }

  void SetupControls() override {
    m_tabs.Add(m_library, BrowserTab::kLayout, Text::kTemplates);
    m_preview.SetPageSize(m_page.GetDocument().GetMat().GetOrientedMatSize());
    m_preview.m_OnMove.Add([this](Point by) {
      m_source.x += by.x;
      m_source.y += by.y;
      Apply();
    });
    if (const auto* const canvas = dynamic_cast<const CZR_VyrnObjectCanvas*>(m_page.GetCanvasBackground().get())) {
      m_canvas = Copy(*canvas);
      m_source = canvas->GetCanvasSource();
      m_entry = FindTemplate(*canvas);
    }
    ShowTemplate();
  }

  // Finds the template where it was, or among the program's own, which may have moved. Null: it has gone.
  static EntryPtr FindTemplate(const CZR_VyrnObjectCanvas& canvas) {
    const CZR_Path& file = canvas.GetCanvasPath();
    for (const CZR_String& folder : {file.GetFolder().GetPath(), CZR_String("<mat>")}) {
      if (EntryPtr found = ZR_Library(Library::Mats).Find({file.GetFilename(), folder, canvas.GetName().value}))
        return found;
    }
    return nullptr;
  }

  // The view of the chosen name; the first one, if there is none of that name.
  std::size_t FindView(const CZR_VyrnFileEntry& entry) const {
    const std::vector<Design::Item>& items = entry.design.items;
    const auto found = std::ranges::find(items, m_source.viewName, &Design::Item::name);
    return found == items.end() ? 0 : std::size_t(found - items.begin());
  }

  void LoadView(const EntryPtr& entry, std::size_t view) {
    ObjectPtr object = entry->MakeObject(view);
    if (!object) return ZR_MessageBoxById(Text::kDesignGone, entry->GetTitle());
    const Point size = object->GetSize();
    m_entry = entry;
    m_canvas = std::make_unique<CZR_VyrnObjectCanvas>();
    if (object->GetKind() == ObjectKind::Folder)
      object->MoveChildrenTo(*m_canvas);
    else
      m_canvas->AddChild(std::move(object));
    m_canvas->SetName(entry->GetTitle());
    m_canvas->SetCanvasPath(entry->path);
    m_source.id = entry->design.id;
    m_source.viewName = entry->design.items[view].name;
    m_source.SetSize(size.x, size.y);
    ShowTemplate();
    const auto same = std::ranges::find(m_sizes, m_source.sizeName, &CZR_VyrnCanvasMatSize::name);
    TakeSize(same == m_sizes.end() ? 0 : std::size_t(same - m_sizes.begin()));
    Apply();
  }

  void TakeSize(std::size_t index) {
    m_source.sizeName = index < m_sizes.size() ? m_sizes[index].name : CZR_String();
    if (index >= m_sizes.size()) return;
    m_source.width = m_sizes[index].width;
    m_source.height = m_sizes[index].height;
  }

  void ShowTemplate() {
    std::vector<CZR_String> views, sizes;
    m_sizes.clear();
    if (m_entry) {
      for (const Design::Item& item : m_entry->design.items)
        views.push_back(item.name.empty() ? m_entry->GetTitle() : item.name);
      m_sizes = CZR_VyrnMatCatalog(ZR_Library(Library::Mats).GetIndex().GetDatabase())
                    .GetSizes(m_entry->GetTitle(), m_source.viewName);
    }
    for (const CZR_VyrnCanvasMatSize& size : m_sizes) sizes.push_back(size.name);
    sizes.emplace_back(Text::kCanvasSize);
    m_views.SetItems(views);
    m_views.Enable(m_entry != nullptr);
    if (m_entry) m_views.SetCurSel(int(FindView(*m_entry)));
    m_sizeList.SetItems(sizes);
    m_name.SetText(m_canvas ? m_canvas->GetName().value : CZR_String());
    m_settings.Enable(m_canvas != nullptr);
    ShowSize();
  }

  void ShowSize() {
    const auto listed = std::ranges::find_if(m_sizes, [this](const CZR_VyrnCanvasMatSize& size) {
      return size.name == m_source.sizeName && size.width == m_source.width && size.height == m_source.height;
    });
    m_sizeList.SetCurSel(int(listed - m_sizes.begin()));
    m_preview.SetCanvas(m_canvas.get());
  }

  void OnValueChanged(Code) override { LayCanvas(); }
  void Apply() {
    LayCanvas();
    UpdateControlsFromData();
  }

  void LayCanvas() {
    if (!m_canvas) return;
    // The template is mirrored while it is upright, and turned afterwards.
    const CZR_VyrnCanvasSource before = m_canvas->GetCanvasSource();
    CZR_VyrnCanvasSource upright = m_source;
    upright.angle = 0;
    upright.keepRatio = false;
    m_canvas->ApplyCanvasSettings(upright);
    if (before.flipHorizontal != m_source.flipHorizontal) ZR_FlipHorizontal(*m_canvas);
    if (before.flipVertical != m_source.flipVertical) ZR_FlipVertical(*m_canvas);
    m_canvas->ApplyCanvasSettings(m_source);
    m_isChanged = true;
    ShowSize();
  }

  bool UpdateDataFromControls() override {
    if (!FieldsDialog::UpdateDataFromControls()) return false;
    if (!m_isChanged) return true;
    m_preview.SetCanvas(nullptr);
    EditScope edit(m_page.GetDocument(), CZR_String(Text::kSetTemplate), Recording::Page);
    m_page.showCanvas = m_canvas != nullptr;
    m_page.SetCanvasBackground(std::move(m_canvas));
    edit.Commit();
    return true;
  }

  CZR_VyrnPage& m_page;
  EntryPtr m_entry;  // null: the template of the page is no longer in the library
  CanvasPtr m_canvas;
  CZR_VyrnCanvasSource m_source;
  std::vector<CZR_VyrnCanvasMatSize> m_sizes;
  bool m_isChanged = false;

  GridTabs m_tabs;
  BrowserTab m_library{Library::Mats, [this](const EntryPtr& entry) { LoadView(entry, FindView(*entry)); }};
  CZR_VyrnControlMyCanvasPreview m_preview;
  CZR_ControlGroupBox m_settings;
  CZR_ControlStaticText m_name;
  CZR_ControlDropList m_views, m_sizeList;
};

}  // namespace

void ZR_RunCanvasDialog(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnMyCanvasDialog(workspace).DoModal("CZRNS_VyrnMyCanvasWindowController");
  workspace.Changed(Change::Objects | Change::Pages);
}
