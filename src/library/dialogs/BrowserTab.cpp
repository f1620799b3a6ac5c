#include "library/dialogs/BrowserTab.h"

#include <cmath>

#include "core/files/WaitForFile.h"
#include "core/text/SharedTexts.h"
#include "draw/Image.h"
#include "library/dialogs/Dialogs.h"
#include "library/dialogs/FileActions.h"
#include "library/dialogs/Placing.h"
#include "library/dialogs/Texts.h"
#include "ui/Theme.h"
#include "ui/WaitCursor.h"

namespace Text {
constexpr TextId kArtistColumn{1220}, kDateColumn{1222}, kNothingFound{29005};
constexpr TextId kNoFavorites{29007}, kNoFiles{29008}, kNoDownloads{29009}, kInFolders{29024};
constexpr TextId kImportShapes{29010}, kImportPatterns{29011}, kReload{29012};
constexpr TextId kAddFolderItem{29013}, kRenameItem{29014}, kDeleteItem{29015}, kAddFilesItem{29016};
constexpr TextId kEditTags{29019}, kMoveItem{29020}, kReveal{29021};
constexpr TextId kInstructions{29022};
}  // namespace Text

namespace {

constexpr int kListSegment = 0, kGridSegment = 1;
constexpr Code kFolders = "lvFl"_code, kFiles = "lvTh"_code, kViewMode = "rViw"_code, kSearch = "bSch"_code,
               kReloadButton = "bRel"_code, kReload = "mLRl"_code, kImport = "mLIm"_code,
               kAddFolderButton = "bFad"_code, kDeleteFolderButton = "bFdl"_code, kAddFilesButton = "bAdd"_code,
               kAddFolder = "mFad"_code, kAddFiles = "mIad"_code, kRenameFolder = "mFrn"_code,
               kDeleteFolder = "mFdl"_code;

struct TabRow {
  unsigned scope = 0;  // see GridTab
  long treeWidth = 0;  // at least, in pixels
  bool places = true;  // designs are selected and dragged onto the mat; false: a press chooses one
};
// Beside new designs, the store has two kinds that only it knows by their numbers.
constexpr unsigned kDesignScope = NewDesigns | 0x40 | 0x80;
// In the order of Library. Fonts have another tab.
constexpr TabRow kTabs[] = {{.scope = kDesignScope},
                            {},
                            {.scope = LibraryProjects},
                            {.treeWidth = 240, .places = false},
                            {.treeWidth = 167, .places = false}};

struct FolderRights {
  bool addFolder = false, change = false, addFiles = false;  // change: rename, delete
};

FolderRights RightsOf(const EntryPtr& folder, Library library) {
  const bool keepsDownloads = library == Library::Projects;
  switch (folder ? folder->folderKind : FolderKind::BuiltIn) {
    case FolderKind::Plain:
    case FolderKind::Link:
      return {.addFolder = true, .change = true, .addFiles = true};
    case FolderKind::Own:
      return {.addFolder = true, .addFiles = true};
    case FolderKind::Downloads:
      return {.addFolder = keepsDownloads};
    case FolderKind::BelowDownloads:
      return {.addFolder = keepsDownloads, .change = keepsDownloads};
    default:
      return {};
  }
}

// How something comes into a folder.
TextId GetTextIfEmpty(const EntryPtr& folder, Library library) {
  if (!folder || folder->folderKind == FolderKind::BuiltIn) return Text::kInFolders;
  if (folder->folderKind == FolderKind::Favorites) return Text::kNoFavorites;
  return RightsOf(folder, library).addFiles ? Text::kNoFiles : Text::kNoDownloads;
}

CZR_Image MakeIcon(const Painter& draw) {
  constexpr long kSide = 32;
  return ZR_MakeListPicture(kSide, kSide, [&](CZR_DrawContext& context) {
    draw(context, {1, 1, kSide - 1, kSide - 1});
  });
}

void Offer(CZR_Menu& menu, Code command, TextId title, bool isEnabled = true) {
  menu.AppendItem(command, CZR_String(title));
  menu.EnableItem(command, isEnabled);
}

}  // namespace

long ZR_GetFoldersWidth() {
  constexpr double kBeforeName = 5;  // times the letters' size
  constexpr long kFrame = 24;
  return ZR_MeasureLabel("Basic Shapes (36)") + std::lround(kBeforeName * double(ZR_GetTheme().font.size)) + kFrame;
}

BrowserTab::BrowserTab(Library library, std::function<void(const EntryPtr&)> activate)
    : GridTab(kTabs[int(library)].scope), m_manager(ZR_Library(library)), m_activate(std::move(activate)) {}

void BrowserTab::InitControls() {
  GridTab::InitControls();
  AttachControls({{kFolders, &m_tree},
                  {"sbMl"_code, &m_splitBar},
                  {kAddFolderButton, &m_addFolder},
                  {kDeleteFolderButton, &m_deleteFolder},
                  {kAddFilesButton, &m_addFiles},
                  {kViewMode, &m_mode},
                  {"eSch"_code, &m_search},
                  {"uThs"_code, &m_gridFrame},
                  {kFiles, &m_list},
                  {"sEmp"_code, &m_ifEmpty}});
}

void BrowserTab::SetupControls() {
  m_splitBar.SetPos(std::max(kTabs[int(m_manager.GetKind())].treeWidth, ZR_GetFoldersWidth()));
  m_mode.SelectSegment(kGridSegment);
  m_list.SetColumns({{CZR_String(Text::kNameColumn), 200},
                     {CZR_String(Text::kCategoryColumn), 110},
                     {CZR_String(Text::kArtistColumn), 90},
                     {CZR_String(Text::kTypeColumn), 70},
                     {CZR_String(Text::kDateColumn), 90}});
  m_list.waitsForReturn = true;  // a selected row is placed on the mat, so arrow keys only mark one
  m_list.hearsEachClick = true;
  m_tree.m_OnContextMenu.Add([this](const EntryPtr& folder) { ShowFolderMenu(folder); });
  // Runs when the drag is over, since a message may follow.
  m_tree.m_OnDrop.Add([this](const auto& drop) { After({}, [=, this] { OnDrop(*drop.folder, drop.dragged); }); });
  // Later, as the menu's commands replace the rows, while the list still deals with this one.
  m_list.m_OnContextMenu.Add([this](int row) { After({}, [=, this] { ShowEntryMenu(std::size_t(row)); }); });
  m_grid.m_OnActivate.Add([this](std::size_t index) { Activate(index); });
  m_grid.m_OnContextMenu.Add([this](std::size_t index) { ShowEntryMenu(index); });
  m_grid.m_OnHover.Add([this](auto index) { m_info.SetText(index ? m_shown[*index]->GetTitle() : CZR_String()); });
  m_manager.m_OnChange.Clear();  // a library is in one window
  m_manager.m_OnChange.Add([this, alive = std::weak_ptr(m_isAlive)](const CZR_Path& show) {
    if (!alive.expired()) Reload(show);
  });
  Reload();
}

void BrowserTab::Reload(const CZR_Path& show) {
  const Entries roots = m_manager.BuildTree();
  const EntryPtr before = std::exchange(m_folder, nullptr);
  const CZR_Path path = show.IsEmpty() && before ? before->path : show;
  m_tree.SetRoots(roots);
  if (!m_tree.SelectEntry(path, before ? before->folderKind : FolderKind::Plain)) {
    const auto hasPath = [](const EntryPtr& root) { return !root->path.IsEmpty(); };
    const CZR_VyrnFileEntry& first = **std::ranges::find_if(roots, hasPath);
    m_tree.SelectEntry(first.folders.empty() ? first.path : first.folders.front()->path);
  }
  OnFolderSelected();
  // A bundle is in the tree only now that its folder has been read.
  if (m_tree.SelectEntry(path) && m_tree.GetSelectedEntry() != m_folder) OnFolderSelected();
}

void BrowserTab::OnFileWritten(const CZR_Path& file) {
  if (!m_folder || m_folder->path != file.GetFolder()) return;
  m_manager.LoadFile(*m_folder, file);
  m_tree.ShowLoaded({});
  if (m_searched.empty()) ShowEntries(m_folder->files);
}

void BrowserTab::OnFolderSelected() {
  const CZR_WaitCursor wait;
  if (m_folder && m_folder->folderKind != FolderKind::Bundle) m_folder->files.clear();
  m_folder = m_tree.GetSelectedEntry();
  m_searched.clear();
  m_search.SetText({});
  const FolderRights rights = RightsOf(m_folder, m_manager.GetKind());
  m_addFolder.Enable(rights.addFolder);
  m_deleteFolder.Enable(rights.change);
  m_addFiles.Enable(rights.addFiles);
  if (m_folder) m_tree.ShowLoaded(m_manager.LoadFolder(*m_folder));
  ShowEntries(m_folder ? m_folder->files : Entries());
}

void BrowserTab::Search() {
  const CZR_String text = m_search.GetText();
  if (text.empty()) {
    if (!m_searched.empty()) OnFolderSelected();
    return;
  }
  const CZR_WaitCursor wait;
  m_searched = text;
  ShowEntries(m_manager.Search(text));
}

void BrowserTab::Refresh() {
  m_search.SetText(m_searched);
  if (m_searched.empty())
    OnFolderSelected();
  else
    Search();
}

void BrowserTab::ShowEntries(Entries entries) {
  m_shown = std::move(entries);
  ShowInView();
}

void BrowserTab::ShowInView() {
  const bool isList = m_mode.GetSelectedSegment() == kListSegment;
  const TextId ifEmpty = m_searched.empty() ? GetTextIfEmpty(m_folder, m_manager.GetKind()) : Text::kNothingFound;
  m_ifEmpty.SetText(CZR_String(ifEmpty));
  m_ifEmpty.Show(m_shown.empty());
  m_list.Show(isList && !m_shown.empty());
  m_gridFrame.Show(!isList && !m_shown.empty());
  m_size.Show(!isList);
  m_info.SetText({});
  Grid::Items items = ItemsOf(m_shown);
  if (kTabs[int(m_manager.GetKind())].places) {
    items.drag = [this](const std::set<std::size_t>& selection) {
      Entries entries;
      for (const std::size_t index : selection) entries.push_back(m_shown[index]);
      return ZR_MakeDragContent(entries);
    };
  }
  m_grid.SetItems(std::move(items));
  std::vector<CZR_ListViewRow> rows;
  m_rowsLast = std::make_shared<bool>();  // icons that are still being made for the old rows are given up
  for (std::size_t row = 0; isList && row < m_shown.size(); ++row) rows.push_back(MakeRow(m_shown[row], int(row)));
  m_list.SelectRow(-1);
  m_list.SetRows(std::move(rows));
}

CZR_ListViewRow BrowserTab::MakeRow(const EntryPtr& entry, int row) {
  const Tags& tags = entry->design.tags;
  return {{{.text = tags.title, .makePicture = [=, this] { return MakeRowIcon(*entry, row); }},
           {tags.category},
           {tags.artist},
           {entry->GetTypeText()},
           {entry->date}}};
}

// An icon that takes long to make is blank at first.
CZR_Image BrowserTab::MakeRowIcon(const CZR_VyrnFileEntry& entry, int row) {
  const Painter slow = entry.GetSlowThumbnail();
  if (!slow)
    return MakeIcon([&](CZR_DrawContext& context, const CZR_Rect& rect) { entry.DrawThumbnail(context, rect); });
  const auto icon = std::make_shared<CZR_Image>();
  m_tasks.Add({m_rowsLast, [=] { *icon = MakeIcon(slow); },
               [=, this, title = entry.GetTitle()] { m_list.SetCell(row, 0, {.text = title, .picture = icon}); }});
  return MakeIcon([](CZR_DrawContext&, const CZR_Rect&) {});
}

void BrowserTab::Activate(std::size_t index) {
  if (index >= m_shown.size()) return;
  const EntryPtr entry = m_shown[index];
  m_info.SetText(entry->GetTitle());
  if (!ZR_WaitForFile(entry->path)) return;
  if (entry->path.FileExists()) return m_activate(entry);
  ZR_MessageBoxById(Text::kDesignGone, entry->GetTitle());
  After({}, [this] { Refresh(); });
}

void BrowserTab::FillMenu(CZR_Menu& menu) const {
  const Library library = m_manager.GetKind();
  if (library != Library::Projects)
    Offer(menu, kImport, library == Library::Designs ? Text::kImportShapes : Text::kImportPatterns);
  Offer(menu, kReload, Text::kReload);
  menu.AppendSeparator();
  GridTab::FillMenu(menu);
}

bool BrowserTab::OnCommand(Code command) {
  switch (command) {
    case kFolders:
      OnFolderSelected();
      return true;
    case kFiles:
      Activate(std::size_t(m_list.GetSelectedItem()));
      return true;
    case kViewMode:
      ShowInView();
      return true;
    case kSearch:
      Search();
      return true;
    case kReloadButton:
    case kReload:
      Reload();
      return true;
    case kImport:
      ZR_RunImportDialog(m_manager.GetKind() == Library::Designs ? Design::Cut : Design::Pattern);
      return true;
    case kAddFolderButton:
    case kDeleteFolderButton:
    case kAddFilesButton:
      RunFolderCommand(command, EntryPtr(m_folder));  // a copy, as the tab is loaded anew meanwhile
      return true;
  }
  return GridTab::OnCommand(command);
}

void BrowserTab::ShowFolderMenu(const EntryPtr& folder) {
  const FolderRights rights = RightsOf(folder, m_manager.GetKind());
  CZR_Menu menu;
  Offer(menu, kAddFolder, Text::kAddFolderItem, rights.addFolder);
  Offer(menu, kAddFiles, Text::kAddFilesItem, rights.addFiles);
  menu.AppendSeparator();
  Offer(menu, kRenameFolder, Text::kRenameItem, rights.change);
  Offer(menu, kDeleteFolder, Text::kDeleteItem, rights.change);
  if (const Code chosen = menu.TrackPopup()) After({}, [=, this] { RunFolderCommand(chosen, folder); });
}

void BrowserTab::RunFolderCommand(Code command, const EntryPtr& folder) {
  if (!ZR_WaitForFile(folder->path)) return;
  std::optional<CZR_Path> show;
  if (command == kAddFolderButton || command == kAddFolder) show = ZR_AddFolder(folder->path);
  if (command == kAddFilesButton || command == kAddFiles) show = ZR_AddFiles(m_manager, folder->path);
  if (command == kDeleteFolderButton || command == kDeleteFolder) show = ZR_DeleteFolder(m_manager, folder->path);
  if (command == kRenameFolder) show = ZR_Rename(m_manager, folder->path);
  if (show) Reload(*show);
}

void BrowserTab::OnDrop(const CZR_VyrnFileEntry& folder, std::string_view dragged) {
  const Entries entries = ZR_FindDraggedEntries(dragged, m_manager.GetKind());
  if (!entries.empty() && ZR_MoveEntriesToFolder(m_manager, entries, folder)) Refresh();
  if (folder.folderKind == FolderKind::Favorites) m_tree.CountFavorites(m_manager);
}

void BrowserTab::ShowEntryMenu(std::size_t index) {
  if (index >= m_shown.size()) return;
  const EntryPtr entry = m_shown[index];
  Entries entries{entry};  // the entry, and the others that are selected with it
  for (const std::size_t other : m_grid.GetSelection()) {
    if (other != index && m_grid.GetSelection().contains(index)) entries.push_back(m_shown[other]);
  }
  const bool isFavorite = m_searched.empty() && m_folder && m_folder->folderKind == FolderKind::Favorites;
  CZR_Menu menu;
  Offer(menu, isFavorite ? EntryCommand::kRemoveFavorite : EntryCommand::kAddFavorite,
        isFavorite ? Text::kRemoveFavorite : Text::kAddFavorite);
  Offer(menu, EntryCommand::kEditTags, Text::kEditTags);
  if (kTabs[int(m_manager.GetKind())].places)
    Offer(menu, EntryCommand::kInstructions, Text::kInstructions, entry->hasInstructions);
  Offer(menu, EntryCommand::kReveal, Text::kReveal);
  menu.AppendSeparator();
  Offer(menu, EntryCommand::kRename, Text::kRenameItem, entry->IsOwnFile());
  Offer(menu, EntryCommand::kMove, Text::kMoveItem, entry->IsOwnFile());
  Offer(menu, EntryCommand::kDelete, Text::kDeleteItem, entry->IsOwnFile());
  const Code chosen = menu.TrackPopup();
  CZR_PathList files;
  for (const EntryPtr& chosenEntry : entries) files.push_back(chosenEntry->path);
  if (!chosen || !ZR_WaitForFiles(files)) return;
  if (ZR_RunEntryCommand(m_manager, chosen, entries)) Refresh();  // also counts what is in the shown folder
  if (chosen == EntryCommand::kAddFavorite || chosen == EntryCommand::kDelete) m_tree.CountFavorites(m_manager);
}
