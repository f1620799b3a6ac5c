#include "app/VyrnWorkspaceDialog.h"

#include "app/WorkspaceLayouts.h"
#include "app/commands/CommandTable.h"
#include "app/documents/Import.h"
#include "app/documents/NewProject.h"
#include "app/documents/OpenClose.h"
#include "app/documents/Pages.h"
#include "app/documents/Save.h"
#include "core/MessageBox.h"
#include "core/resources/Resources.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/VyrnAppSettings.h"
#include "core/text/SharedTexts.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/cut/Doubts.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObject.h"
#include "document/style/ColorTally.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/UndoManager.h"
#include "document/verbs/Arrange.h"
#include "document/verbs/Grouping.h"
#include "formats/base/Formats.h"
#include "generators/ShadowLayer.h"
#include "library/FileTags.h"
#include "library/VyrnMyLibraryManager.h"
#include "library/dialogs/LibraryWindow.h"
#include "library/dialogs/Placing.h"
#include "online/dialogs/Store.h"
#include "print/Printer.h"
#include "text/SelectionText.h"
#include "text/VyrnObjectGroupText.h"
#include "tools/Tools.h"
#include "ui/color/ControlColorButton.h"
#include "workspace/DisplayUnit.h"
#include "workspace/NewLooks.h"
#include "workspace/ToolIds.h"

namespace Text {
constexpr TextId kTitleStart{1359};
constexpr TextId kNoRoomForRecovery{10529};
constexpr TextId kShadowLayerStays{19044};
}  // namespace Text

namespace {

constexpr Change kEverything = ~Change{};

void ApplySnapSettings(Unit unit) {
  const CZR_VyrnAppSettings& settings = ZR_AppSettings();
  SnapSettings& snap = ZR_SnapSettings();
  snap.grid = settings.snap_grid;
  snap.guides = settings.snap_guide;
  snap.centers = settings.snap_objc;
  snap.insideGroups = settings.snap_objl;
  snap.gridSpacing =
      ZR_GetLength(&ViewSettings::user_grid_hdistance, unit) / double(std::max(settings.user_grid_hsubdivisions, 1L));
}

}  // namespace

CZR_VyrnWorkspaceDialog::~CZR_VyrnWorkspaceDialog() {
  ZR_Clipboard().m_OnChange.Clear();
  ZR_FontList().m_OnChange.Clear();
  ZR_OnProjectTagged().Clear();
  ZR_OnFileMoved().Clear();
  ZR_ProjectColors() = nullptr;
  ZR_CloseLibraryWindow();
  ZR_CloseStoreWindow();
}

bool CZR_VyrnWorkspaceDialog::Open() {
  if (!CreateWindow("CZRNS_VyrnWorkspaceViewController")) return false;
  const auto askClipboard = [this](int) {
    m_clipboard = ZR_Clipboard().GetContent();
    Changed(Change::Selection);
  };
  ZR_Clipboard().m_OnChange.Add(askClipboard);
  ZR_FontList().m_OnChange.Add([this](Change what) { Changed(what); });
  ZR_OnProjectTagged().Add([this](const TaggedProject& tagged) { ZR_TakeTags(*this, tagged); });
  ZR_OnFileMoved().Add([this](const MovedFile& moved) { ZR_FollowFile(*this, moved); });
  ZR_ProjectColors() = [this] { return GetDocument() ? ZR_ListColors(*GetDocument()) : std::vector<CZR_Color>(); };
  askClipboard(0);
  m_menuBar.emplace(*this);
  m_menus.emplace(*m_menuBar, ZR_MenuRows());
  m_sideBarWidth = m_sideBar.m_area.GetWindowRect().Width();
  m_tools.Open(*this, "vTls"_code);
  m_footer.Open(*this, "vFtr"_code);
  m_status.Open(*this, "vSbr"_code);
  m_mat.m_OnTool.Add([this](int id) { m_tools.SetCurrentTool(id); });
  m_mat.m_OnToolValues.Add([this](int) { m_footer.Refresh(); });
  m_mat.m_OnPreview.Add([this](bool isOn) { OnPreview(isOn); });
  m_mat.findCovered = [this] { return FindCovered(); };
  m_mat.SetTools(ZR_MakeTools(m_mat));
  m_matMenu.emplace(ZR_MatMenuRows());
  m_objectMenu.emplace(ZR_ObjectMenuRows());
  m_mat.m_OnContextMenu.Add([this](CZR_VyrnControlMatUI::ContextMenu which) { ShowContextMenu(which); });
  Refresh(kEverything);
  ZR_RestoreWindows(*this);
  Show(true);
  m_sideBar.Open();
  return true;
}

void CZR_VyrnWorkspaceDialog::InitControls() {
  AttachControls({{"uPgv"_code, &m_mat},
                  {"vWel"_code, &m_welcomeArea},
                  {"vLft"_code, &m_left},
                  {"vBel"_code, &m_below},
                  {"vQbr"_code, &m_quickBar},
                  {"vSbr"_code, &m_statusBar},
                  {"uPjb"_code, &m_projectBar},
                  {"uPgb"_code, &m_pageBar},
                  {"bPgm"_code, &m_pagesButton},
                  {"uPsp"_code, &m_sideBar.m_splitBar},
                  {"vhPr"_code, &m_sideBar.m_area},
                  {"uPrb"_code, &m_sideBar.m_strip}});
  m_pagesButton.SetImage("pages.svg");
  for (std::size_t i = 0; i < std::size(kButtons); ++i) {
    AttachControls({{kButtons[i].code, &m_buttons[i]}});
    m_buttons[i].SetImage(kButtons[i].icon);
  }
}

CZR_VyrnPage* CZR_VyrnWorkspaceDialog::GetCurrentPage() {
  const CZR_VyrnDocument* const document = GetDocument();
  return document ? document->GetCurrentPage() : nullptr;
}

// From any thread: an edit may be a job.
void CZR_VyrnWorkspaceDialog::Changed(Change what) {
  if (m_changes.fetch_or(unsigned(what)) == 0) After({}, [this] { Refresh(Change(m_changes.exchange(0))); });
}

void CZR_VyrnWorkspaceDialog::ApplyViewSettings() {
  const CZR_VyrnAppSettings& settings = ZR_AppSettings();
  m_quickBar.Show(settings.show_toolbar);
  m_statusBar.Show(settings.show_statusbar);
  const bool showsMargins =
      settings.show_preview_print_margins || (GetDocument() && GetDocument()->GetCutPlan().showsPrintMargins);
  if (showsMargins && settings.page_paper.empty()) After({}, [this] { ReadPrintMargins(); });
}

void CZR_VyrnWorkspaceDialog::RefreshCommands() {
  m_state = CountState();
  m_menus->Refresh(*this, m_state);
  for (CZR_ControlButton& button : m_buttons) {
    button.Enable(IsEnabled(button.GetCode()));
    button.Show(ZR_IsShown(*ZR_FindCommand(button.GetCode())));
  }
  m_pagesButton.Enable(GetDocument());
  m_tools.Enable(GetDocument() && !m_mat.IsPreviewing());
}

void CZR_VyrnWorkspaceDialog::Refresh(Change what) {
  ApplySnapSettings(ZR_GetDisplayUnit(*this));
  if (HasAny(what, Change::Settings)) ApplyViewSettings();
  if (HasAny(what, Change::Documents)) {
    SetTitle(GetDocument() ? CZR_String(Text::kTitleStart) + GetDocument()->GetName() : CZR_String(Text::kProduct));
    SelectTool(GetDocument() ? GetDocument()->toolData.tool : ToolId::Arrow);  // each document has its own tool
    ShowWelcome(!GetDocument());
  }
  if (const CZR_VyrnPage* const page = GetCurrentPage(); page && !page->GetSelection().textEditActive) {
    // While the user types, the tool sees to the style of the letters.
    ZR_RoundNewTexts(ZR_GetDisplayUnit(*this));  // changes something only when the unit is another one than before
    ZR_GatherTextStyle(page->GetSelection());
  }
  RefreshCommands();
  m_footer.Refresh();
  if (const ToolInfo* const tool = GetDocument() ? ZR_FindTool(GetDocument()->toolData.tool) : nullptr)
    ShowStatus(*tool);
  m_status.Refresh();
  m_projectBar.Refresh();
  m_pageBar.Refresh();
  if (HasAny(what, Change::Documents)) m_sideBar.EnableSections(GetDocument() && !m_mat.IsPreviewing());
  m_sideBar.Refresh(what);
  ZR_RefreshLibraryWindow(what);
  // The library window may have opened or closed over the mat.
  if (HasAny(what, Change::Settings)) After({}, [this] { m_mat.StepAside(); });
  m_mat.Refresh();
  if (GetDocument() && GetDocument()->GetUndoManager().TakeDiskWarning())
    ZR_MessageBoxById(Text::kNoRoomForRecovery, ZR_GetUndoRoot().GetPath());
}

// Hides the library and the store while the mat shows its preview, which they would cover.
static void HideFloatingWindows(CZR_VyrnWorkspaceUI& workspace, bool hides) {
  static bool hadLibrary = false, hadStore = false;
  if (hides) {
    hadLibrary = ZR_IsLibraryWindowShown();
    hadStore = ZR_IsStoreWindowShown();
  }
  if (hadStore && ZR_IsStoreWindowShown() == hides) ZR_ToggleStoreWindow();
  if (!hadLibrary) return;
  ZR_ShowLibraryWindow(workspace, !hides);
  ZR_Settings<WindowSettings>().lstwnd_shape_sh = true;  // also if the program ends meanwhile
}

void CZR_VyrnWorkspaceDialog::OnPreview(bool isOn) {
  HideFloatingWindows(*this, isOn);
  m_previewOptions = isOn ? std::make_unique<CZR_VyrnPreviewOptionsDialog4>(m_mat) : nullptr;
  m_quickBar.Enable(!isOn);
  m_footer.Enable(!isOn);
  m_sideBar.m_strip.Enable(!isOn);
  m_sideBar.EnableSections(!isOn && GetDocument());
  Changed(Change::Selection);
}

// Closes the library for the welcome view, and opens it again with the next document. Its setting says all the while
// that it is open, as the next start goes by that.
void CZR_VyrnWorkspaceDialog::MakeRoomForWelcome(bool isShown) {
  bool& isLibraryOpen = ZR_Settings<WindowSettings>().lstwnd_shape_sh;
  if (isShown) {
    if (m_welcomeArea.IsVisible() || !ZR_IsLibraryWindowShown()) return;
    ZR_ShowLibraryWindow(*this, false);
    isLibraryOpen = true;
    m_libraryWaits = true;
  } else if (m_libraryWaits) {
    m_libraryWaits = false;
    if (isLibraryOpen) ZR_ShowLibraryWindow(*this, true);
  }
}

void CZR_VyrnWorkspaceDialog::ShowWelcome(bool shown) {
  if (shown && !m_welcome.GetNative().GetWidget())
    m_welcome.CreateView("CZRNS_VyrnWelcomeWindowController", *this, m_welcomeArea.GetCode());
  if (!shown && m_welcomeArea.IsVisible()) m_mat.SetFocus();
  MakeRoomForWelcome(shown);
  const bool wasShown = m_welcomeArea.IsVisible();
  const CZR_Rect sideBar = m_sideBar.m_area.GetWindowRect();
  const bool isPushedShut = sideBar.left < 0;  // then Qt has moved it out of the window
  if (m_sideBar.m_area.IsVisible()) m_sideBarWidth = isPushedShut ? 0 : sideBar.Width();
  m_welcomeArea.Show(shown);
  for (CZR_Control* const control :
       std::initializer_list<CZR_Control*>{&m_left, &m_below, &m_sideBar.m_area, &m_sideBar.m_strip})
    control->Show(!shown);
  CZR_ControlSplitBar& bar = m_sideBar.m_splitBar;
  if (!shown && wasShown) bar.SetPos(bar.GetWindowRect().Width() - m_sideBarWidth);
  if (shown) m_welcome.Refresh();
}

// Finds the right edge of the library if that begins in the left quarter of this window, as it does after Maximize,
// too: the mat then lies beside it.
long CZR_VyrnWorkspaceDialog::FindCovered() const {
  const CZR_Rect window = GetWindowRect();
  const WindowFrame library = ZR_GetLibraryFrame();
  const bool isAtLeft = library.x < window.left + window.Width() / 4;
  return ZR_IsLibraryWindowShown() && isAtLeft ? library.x + library.width : 0;
}

void CZR_VyrnWorkspaceDialog::ReadPrintMargins() {
  ZR_InitPageFormat();
  Changed(Change::Mat);
}

bool CZR_VyrnWorkspaceDialog::IsEnabled(Code command) {
  const Command* const row = ZR_FindCommand(command);
  return row && ZR_IsEnabled(*row, m_state);
}

void CZR_VyrnWorkspaceDialog::ShowContextMenu(CZR_VyrnControlMatUI::ContextMenu which) {
  const bool isOnObjects = which == CZR_VyrnControlMatUI::ContextMenu::Objects;
  OnCommand((isOnObjects ? m_objectMenu : m_matMenu)->Show(*this, CountState()));
}

bool CZR_VyrnWorkspaceDialog::OnCommand(Code command) {
  if (command == m_sideBar.m_splitBar.GetCode()) return true;  // it was dragged, which ends nothing
  if (command == m_pagesButton.GetCode()) {
    m_pageBar.ShowPagesMenu();
    return true;
  }
  m_status.SetMessage({});
  m_sideBar.FinishDrags();
  m_mat.CancelTracking();
  CZR_VyrnToolUI* const tool = m_mat.GetCurrentTool();
  if (tool && GetCurrentPage() && tool->OnCommand(command)) return true;
  if (const Command* const row = ZR_FindCommand(command); row && !row->toolGoesOn) m_mat.FinishToolActions(command);
  const bool isKnown = ZR_RunCommand(*this, CountState(), command);
  m_mat.RestoreBaseTool();  // the key that holds a tool may be released in another window
  return isKnown;
}

bool CZR_VyrnWorkspaceDialog::OpenFile(const CZR_Path& path) {
  m_sideBar.FinishDrags();
  m_mat.FinishToolActions();
  return ZR_OpenFile(*this, path);
}

void CZR_VyrnWorkspaceDialog::OpenFiles(const CZR_PathList& paths) {
  m_sideBar.FinishDrags();
  m_mat.FinishToolActions();
  ZR_OpenTogether(*this, paths);
}

bool CZR_VyrnWorkspaceDialog::DropLibraryItems(std::string_view data, Point at) {
  return ZR_PlaceLibraryEntries(*this, data, at);
}

void CZR_VyrnWorkspaceDialog::SelectTool(int id) {
  const ToolInfo* const tool = ZR_FindTool(id);
  if (!tool) return;  // the last tool stays
  if (GetDocument()) GetDocument()->toolData.tool = id;
  m_mat.SetTool(id);
  Changed(Change::Selection);  // Appearance shows the look of what the tool makes
  if (tool->hint > 0) m_sideBar.ShowHint(tool->hint);
  if (tool->keyboard == KeyboardMode::Text && ZR_Settings<ViewSettings>().auto_prop_tabs)
    m_sideBar.Rearrange([](SideBarLayout& layout) { layout.AutoSelectSection(SideBarLayout::Selected::Texts); });
  if (tool->footer >= 0) m_footer.SelectSection(tool->footer);
  ShowStatus(*tool);
}

// The status line says what one can do next.
void CZR_VyrnWorkspaceDialog::ShowStatus(const ToolInfo& tool) {
  const CZR_VyrnPage* const page = GetCurrentPage();
  const bool isInUse = page && (tool.keyboard == KeyboardMode::Text ? page->GetSelection().textEditActive
                                                                    : !page->GetSelection().IsEmpty());
  const CZR_VyrnObject* const typed =
      isInUse && page->GetSelection().textEditActive ? ZR_GetSingleText(page->GetSelection()) : nullptr;
  TextId text = tool.status;
  if (isInUse && tool.inUse != TextId{}) text = tool.inUse;
  if (typed && ZR_HasShadowLayer(*typed)) text = Text::kShadowLayerStays;
  m_footer.SetStatusText(text != TextId{} ? CZR_String(text) : CZR_String());
}

Point CZR_VyrnWorkspaceDialog::FindPlace(const Placing& placing, const CZR_VyrnObject& object) {
  switch (placing.where) {
    case Placing::AsItIs:
      return object.GetPosition();
    case Placing::AtOrigin:
      return {};
    case Placing::InView:
      return ZR_FindFreePlace(*GetCurrentPage(), m_mat.GetGeometry().GetPlaceFor(object.GetSize()), object.GetSize());
    case Placing::AtPoint:
      m_nextInRow = placing.point;
      break;
    case Placing::NextInRow:
      break;
  }
  const Point place = m_nextInRow;
  m_nextInRow.x += object.GetWidth();
  return place;
}

bool CZR_VyrnWorkspaceDialog::AddObjectToPage(ObjectPtr object, const Placing& placing) {
  CZR_VyrnPage* const page = GetCurrentPage();
  if (!object || !page) return false;
  const Point place = FindPlace(placing, *object);
  if (place != object->GetPosition()) object->SetPosition(place.x, place.y);
  EditScope edit(*GetDocument(), CZR_String(Text::kAddObject));
  if (CZR_VyrnObject* const added = page->AddObject(std::move(object), AddFlags::LayerColor)) {
    page->GetSelection().Clear();
    page->GetSelection().Add(*added);
  }
  edit.Commit();
  return true;
}

CZR_VyrnDocument& CZR_VyrnWorkspaceDialog::AddDocument(std::unique_ptr<CZR_VyrnDocument> document,
                                                       CZR_VyrnDataList::Naming naming) {
  m_mat.FinishToolActions();
  document->m_OnChange.Add([this](Change what) { Changed(what); });
  ZR_BeginShapesFor(*document, m_isForLaser);
  Changed(kEverything);
  return m_documents.AddDocument(std::move(document), naming);
}

void CZR_VyrnWorkspaceDialog::NewDocument(const NewProject& project) {
  using enum CZR_VyrnDataList::Naming;
  auto document = std::make_unique<CZR_VyrnDocument>();
  document->SetName(project.name);
  document->SetMat(project.mat);
  document->displayUnit = int(project.unit);
  ZR_SetJoinsParts(document->GetCutPlan(), true);
  document->AddPage(ZR_MakePage(*document));
  AddDocument(std::move(document), project.name.empty() ? Untitled : AsItIs);
  OnCurrentCutterChanged();
  FitMat();
}

void CZR_VyrnWorkspaceDialog::SelectDocument(std::size_t index) {
  m_mat.FinishToolActions();
  if (!m_documents.SetCurrentAt(index)) return;
  OnCurrentCutterChanged();
  Changed(kEverything);
}

// Also keeps the mat in the settings, for the next new document.
void CZR_VyrnWorkspaceDialog::CloseDocument() {
  m_sideBar.FinishDrags();
  if (!GetDocument()) return;
  m_mat.FinishToolActions();
  CZR_VyrnAppSettings& settings = ZR_AppSettings();
  const DocumentMat mat = ZR_GetMatForNext(*GetDocument());
  if (!GetDocument()->GetCutPlan().laser.rotary) {  // a rotary engraver's mat is that one piece, rolled out
    const auto [width, height] = mat.GetMatSizeUnits();
    // All is in thousandths of an inch, but the settings have always held the mat in hundredths: the rest is apart.
    settings.last_mat_xu = width / 10;
    settings.last_mat_yu = height / 10;
    settings.last_mat_rest_x = width % 10;
    settings.last_mat_rest_y = height % 10;
    settings.last_material_wu = mat.GetMaterialSizeUnits().width;
    settings.last_material_hu = mat.GetMaterialSizeUnits().height;
  }
  settings.last_mat_units = Unit(GetDocument()->displayUnit);
  m_documents.RemoveDocument(*GetDocument());
  OnCurrentCutterChanged();
  Changed(kEverything);
}

void CZR_VyrnWorkspaceDialog::OnCurrentCutterChanged() {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  const bool isLaser = cutter && cutter->GetBrand().IsLaser();
  if (std::exchange(m_isForLaser, isLaser) != isLaser) {
    for (const auto& document : m_documents.GetDocuments()) ZR_BeginShapesFor(*document, isLaser);
  }
  if (GetDocument()) GetDocument()->UpdateUsableArea();
  Changed(Change::Mat);
}

void CZR_VyrnWorkspaceDialog::FitMat() {
  if (!GetDocument() || !ZR_Settings<ViewSettings>().auto_scale_mat_to_fit_window) return;
  m_mat.Refresh();
  m_mat.FitMat();
}

CommandState CZR_VyrnWorkspaceDialog::CountState() {
  CommandState state;
  state.documents = int(m_documents.GetDocuments().size());
  const CZR_VyrnPage* const page = GetCurrentPage();
  if (!page) return state;
  state.pages = int(GetDocument()->GetPageCount());
  const CZR_VyrnSelection& selection = page->GetSelection();
  state.objects = int(selection.CountObjects());
  state.items = int(selection.GetCount());
  for (const CZR_VyrnObject* const object : selection.GetObjects()) {
    state.texts += object->IsText() || ZR_GetTextAndPath(*object).text;
  }
  state.hasCopies = !m_copies.IsEmpty();
  using Content = CZR_Clipboard::Content;
  state.canPaste = m_clipboard != Content::None;
  if (m_clipboard == Content::Own) state.canPaste = state.hasCopies;
  if (m_clipboard == Content::Image) state.canPaste = ZR_Importers().contains("png");  // it is pasted as a PNG file
  state.canUndo = GetDocument()->GetUndoManager().CanUndo();
  state.canRedo = GetDocument()->GetUndoManager().CanRedo();
  state.effects = selection.HasEffects();
  state.severalPaths = selection.HasSeveralPaths();
  state.canUngroup = ZR_CanUngroupSelection(*page);
  const CZR_VyrnObject* const first = selection.GetAt(0);
  if (first && first->GetKind() == ObjectKind::Group) state.clipMode = first->GetOwn(Attributes::ClipMode);
  const bool isOneGroup = selection.GetCount() == 1 && first->GetKind() == ObjectKind::Group;
  state.canClip = selection.GetCount() > 1 || (isOneGroup && first->GetChildren().size() > 1);
  return state;
}

bool CZR_VyrnWorkspaceDialog::OnClose() {
  m_sideBar.FinishDrags();
  m_mat.FinishToolActions();
  if (!ZR_CloseAllDocuments(*this)) return false;
  ZR_RememberWindows(*this);
  ZR_CloseLibraryWindow();
  ZR_CloseStoreWindow();
  Show(false);
  m_OnQuit.Fire(0);
  return true;
}
