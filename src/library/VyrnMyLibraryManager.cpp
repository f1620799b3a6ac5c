/*
 * Runs one library: it lists folders, reads their files into entries, and keeps the index, the
 * favourites and the recent downloads in step with the disk. The files decide and the tables
 * follow: LoadFolder rewrites a folder's rows, Reindex those of one file, and Find drops rows
 * whose design is gone, though it spares some favourites. Files are read in parallel first, and
 * the tables are changed afterwards in a transaction. Most of what differs between the libraries
 * comes from the table in RowOf.
 */
#include "library/VyrnMyLibraryManager.h"

#include <spdlog/spdlog.h>

#include <filesystem>
#include <unordered_set>

#include "core/files/FreeName.h"
#include "core/files/RelativePath.h"
#include "core/files/VyrnAppFolders.h"
#include "core/files/WaitForFile.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/text/Ascii.h"
#include "core/text/SharedTexts.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "core/threads/Parallel.h"
#include "text/VyrnFontList.h"

namespace Text {
constexpr TextId kRecentDownloads{29000}, kReadingFiles{29041};
}

namespace {

using Manager = CZR_VyrnMyLibraryManager;
using Entry = CZR_VyrnFileEntry;
using enum FolderKind;
namespace fs = std::filesystem;

struct LibraryRow {
  const char* index;         // the name of the index's file
  std::string_view lists;    // that of the files with favourites and recent downloads
  std::string_view builtIn;  // the key of the folder that comes with the program
  std::string_view endings;  // with a space before and after each
  EntryKind kind;            // besides SVG
  AppFolder own, downloads;
  // In the order in which BuildTree gives them; favourites and recent downloads are opened only if
  // they are listed here.
  std::vector<FolderKind> roots;
};

// The row is found by the number of the library, so the rows must stand in the order of Library.
const LibraryRow& RowOf(Library library) {
  using enum AppFolder;
  // clang-format off
  static const LibraryRow rows[] = {
      {"Designs", "Library", "<lib>", " vyrn vyrn2 svg svgz ", EntryKind::Design, MyDesigns, DesignDownloads,
       {BuiltIn, Own, Downloads, FolderKind::Favorites, RecentDownloads}},
      {"Fonts", {}, {}, " vyrnfont ", EntryKind::Font, MyFonts, FontDownloads, {}},
      {"Projects", "Projects", {}, " vyrp vyrp2 vyrp3 vyrp4 vyrp5 vyrp6 ", EntryKind::Project, MyProjects,
       ProjectDownloads, {FolderKind::Favorites, Own, Downloads, RecentDownloads}},
      {"Patterns", "Patterns", "<pat>", " vyrnpat ", EntryKind::Pattern, MyPatterns, PatternDownloads,
       {FolderKind::Favorites, BuiltIn, Own, Downloads, RecentDownloads}},
      {"Mats", "MatTemplate", "<mat>", " vyrnmat ", EntryKind::Mat, MyMats, MyMats,
       {FolderKind::Favorites, BuiltIn, Own}}};
  // clang-format on
  return rows[int(library)];
}

bool HasEnding(Library library, const CZR_Path& file) {
  // The spaces make whole endings match: " vyrn " is not found in " vyrnfont ". An empty ending
  // gives two spaces in a row, which no list has.
  const CZR_String ending = " " + ZR_Lower(file.GetExtension()) + " ";
  return RowOf(library).endings.find(ending) != std::string_view::npos;
}

// The sort is stable, so designs with equal titles stay in the order of their paths, in which
// LoadFolder reads them.
void SortByTitle(Entries& entries) {
  std::ranges::stable_sort(
      entries, [](const EntryPtr& a, const EntryPtr& b) { return ZR_IsBeforeNoCase(a->GetTitle(), b->GetTitle()); });
}

// Visits what is in a folder, but for hidden files. A folder on a drive that does not answer counts as empty, and a
// link to such a folder as a file.
template <class Visit>
void ForEachChild(const CZR_Path& folder, Visit visit) {
  std::error_code error;
  if (!ZR_AnswersAtOnce(folder)) return;
  for (fs::directory_iterator at(folder.GetPath().c_str(), error), end; !error && at != end; at.increment(error)) {
    // A separate error, since the loop's condition reads `error`, and one child that cannot be
    // examined must not end the listing.
    std::error_code ignored;
    const CZR_Path child(at->path().native());
    const bool isLink = at->is_symlink(ignored);
    if (!at->path().filename().native().starts_with('.'))
      visit(child, (!isLink || ZR_AnswersAtOnce(child)) && at->is_directory(ignored), isLink);
  }
}

// Whether the link leads to one of the folders that it lies in.
bool LeadsBack(const CZR_Path& link) {
  std::error_code error;
  // Climbs to the root, which is its own folder. For "/a/b/up" leading to "/a", it compares "/a/b"
  // and then "/a", and gives true. Without this test a walk through the folders would go round in
  // such a link.
  for (CZR_Path above = link.GetFolder();; above = above.GetFolder()) {
    if (fs::equivalent(link.GetPath().c_str(), above.GetPath().c_str(), error)) return true;
    if (above == above.GetFolder()) return false;
  }
}

// The entry itself, or the design of that title in a bundle.
EntryPtr FindIn(const EntryPtr& entry, const EntryRow& row) {
  if (!entry || entry->kind != EntryKind::Folder) return entry;
  const auto found = std::ranges::find(entry->files, row.title, &Entry::GetTitle);
  return found == entry->files.end() ? nullptr : *found;
}

}  // namespace

CZR_Path ZR_GetCollectionFolder(std::string_view site) {
  return CZR_Path().SetInFolder(site, GetAppFolders()[AppFolder::User]);
}

TZR_Event<const MovedFile&>& ZR_OnFileMoved() {
  static TZR_Event<const MovedFile&> event;
  return event;
}

Manager::CZR_VyrnMyLibraryManager(Library library) : m_library(library), m_index(RowOf(library).index) {
  const LibraryRow& row = RowOf(library);
  const CZR_VyrnAppFolders& folders = GetAppFolders();
  if (!m_index.Open(folders[AppFolder::Data])) spdlog::warn("No index of the library {}", row.index);
  if (std::ranges::count(row.roots, Favorites)) m_favorites.Open(folders[AppFolder::Favorites], row.lists);
  if (std::ranges::count(row.roots, RecentDownloads)) m_recent.Open(folders[AppFolder::Favorites], row.lists);
}

CZR_Path Manager::GetOwnFolder() const {
  CZR_Path chosen(ZR_Settings<GeneralSettings>().user_library_path);
  // The chosen folder counts for designs alone. ZR_AnswersAtOnce comes before IsDirectory, which
  // could wait long for a drive that is away.
  if (m_library != Library::Designs || !ZR_AnswersAtOnce(chosen) || !chosen.IsDirectory())
    return GetAppFolders()[RowOf(m_library).own];
  return CZR_Path().SetInFolder(chosen.GetFilename(), chosen.GetFolder());  // without a '/' at its end
}

CZR_Path Manager::GetDownloadsFolder() const { return GetAppFolders()[RowOf(m_library).downloads]; }

Entries Manager::BuildTree() {
  Entries roots;
  const bool hasDownloads = !ZR_Settings<GeneralSettings>().store_address.empty() ||
                            !GetDownloadsFolder().GetChildPaths().empty() || !m_recent.GetRows().empty();
  for (const FolderKind kind : RowOf(m_library).roots) {
    if (!hasDownloads && (kind == Downloads || kind == RecentDownloads)) continue;
    const CZR_Path path = kind == BuiltIn     ? ZR_GetFolderOfKey(RowOf(m_library).builtIn)
                          : kind == Own       ? GetOwnFolder()
                          : kind == Downloads ? GetDownloadsFolder()
                                              : CZR_Path();
    CZR_String title;  // empty: the folder's own name
    if (path.IsEmpty()) title = CZR_String(kind == Favorites ? Text::kFavorites : Text::kRecentDownloads);
    Entry& root = *roots.emplace_back(Entry::MakeFolder(kind, path, title));
    // The built-in bundles are read at once, as ListSubfolders takes those of this folder from
    // `folders` and not from the disk.
    if (kind == BuiltIn) root.folders = LoadFolder(root);
  }
  for (const std::string_view site : kCollections) {
    const CZR_Path folder = ZR_GetCollectionFolder(site);
    if (m_library == Library::Designs && !folder.GetChildPaths().empty())
      roots.push_back(Entry::MakeFolder(Own, folder));
  }
  return roots;
}

Entries Manager::ListSubfolders(const Entry& folder) {
  if (folder.folderKind == BuiltIn || folder.folderKind == Bundle || folder.path.IsEmpty()) return folder.folders;
  const bool isDownloaded = folder.folderKind == Downloads || folder.folderKind == BelowDownloads;
  Entries folders;
  ForEachChild(folder.path, [&](const CZR_Path& child, bool isFolder, bool isLink) {
    if (isFolder && !(isLink && LeadsBack(child)))
      folders.push_back(Entry::MakeFolder(isDownloaded ? BelowDownloads : isLink ? Link : Plain, child));
  });
  SortByTitle(folders);
  return folders;
}

EntryPtr Manager::CreateEntry(const CZR_Path& file) const {
  EntryPtr entry = Entry::FromFile(file);
  // Members of a bundle that belong to another library are taken out. The bundle itself is of kind
  // Folder, thus foreign, and stays only if members are left.
  const auto isForeign = [this](const EntryPtr& member) {
    return member->kind != RowOf(m_library).kind && !(member->kind == EntryKind::Svg && m_library == Library::Designs);
  };
  if (entry) std::erase_if(entry->files, isForeign);
  return entry && (!entry->files.empty() || !isForeign(entry)) ? entry : nullptr;
}

// Each task writes just its own place, so no lock is needed for the list. The result has the
// length and order of `files`, with null for what cannot be used; callers match the two by index.
Entries Manager::CreateEntries(std::span<const CZR_Path> files) const {
  Entries entries(files.size());
  ZR_RunInParallel(files.size(), [&](std::size_t i) { entries[i] = CreateEntry(files[i]); });
  return entries;
}

// Puts single designs into folder.files and returns the bundles, which are shown as subfolders.
// The old rows go and the new ones come in one transaction, so rows of vanished files disappear as
// well.
Entries Manager::LoadFolder(Entry& folder) {
  if (folder.folderKind == Bundle) return {};
  if (folder.path.IsEmpty()) {
    EntryListDb& list = folder.folderKind == Favorites ? m_favorites : m_recent;
    folder.files = Find(list.GetRows(), list);
    return {};
  }
  const bool isBuiltIn = folder.folderKind == BuiltIn;
  CZR_PathList paths;
  ForEachChild(folder.path, [&](const CZR_Path& child, bool isFolder, bool) {
    // The program's own designs are folders, all others are files.
    if (isFolder == isBuiltIn && HasEnding(m_library, child)) paths.push_back(child);
  });
  std::ranges::sort(paths, {}, &CZR_Path::GetPath);
  const Entries read = CreateEntries(paths);
  Entries bundles;

  const Database::Transaction step(m_index.GetDatabase());
  // The key has to be the one that GetFolderKey gives, or the old rows would stay.
  m_index.RemoveFilesIn(isBuiltIn ? RowOf(m_library).builtIn : folder.path.GetPath());
  folder.files.clear();
  for (std::size_t i = 0; i < read.size(); ++i) {
    if (!read[i]) {
      spdlog::warn("The library leaves out {}, which cannot be read", paths[i].GetPath().c_str());
      continue;
    }
    m_index.AddEntry(*read[i]);
    (read[i]->kind == EntryKind::Folder ? bundles : folder.files).push_back(read[i]);
  }
  SortByTitle(folder.files);
  SortByTitle(bundles);
  return bundles;
}

void Manager::LoadFile(Entry& folder, const CZR_Path& file) {
  std::erase_if(folder.files, [&](const EntryPtr& entry) { return entry->path == file; });
  if (const EntryPtr entry = Reindex(file)) folder.files.push_back(entry);
  SortByTitle(folder.files);
}

// Adds new files to the index that lie in folders which nobody has opened since.
void Manager::IndexNewFiles() {
  constexpr std::size_t kTogether = 256;
  CZR_PathList folders{GetOwnFolder(), GetDownloadsFolder()};
  for (const std::string_view site : kCollections) {
    if (m_library == Library::Designs) folders.push_back(ZR_GetCollectionFolder(site));
  }
  std::unordered_set<std::string> known;
  for (const EntryRow& row : m_index.GetRows()) known.insert(row.GetPath().GetPath());
  ZR_RunJob(CZR_String(Text::kReadingFiles), [&](CZR_VyrnProgress& progress) {
    CZR_PathList files;
    for (std::size_t i = 0; i < folders.size() && !progress.IsCancelled(); ++i) {  // folders in it are added
      // The path is copied because the visitor appends to `folders`, which may move its elements
      // while the listing still uses them.
      ForEachChild(CZR_Path(folders[i]), [&](const CZR_Path& child, bool isFolder, bool isLink) {
        if (isFolder && !(isLink && LeadsBack(child))) folders.push_back(child);
        // A path becomes known as soon as it is seen, so a file in a folder that is walked twice
        // is read once.
        if (!isFolder && HasEnding(m_library, child) && known.insert(child.GetPath()).second) files.push_back(child);
      });
    }
    // 600 files are read as 256, 256 and 88, each part with its own transaction. So cancelling
    // keeps the parts already written, and the next search has only the rest to read.
    for (std::size_t from = 0; from < files.size() && !progress.IsCancelled(); from += kTogether) {
      progress.SetProgress(long(from), long(files.size()));
      const Entries read = CreateEntries(std::span(files).subspan(from, std::min(kTogether, files.size() - from)));
      const Database::Transaction step(m_index.GetDatabase());
      for (const EntryPtr& entry : read) {
        if (entry) m_index.AddEntry(*entry);
      }
    }
    return true;
  });
}

Entries Manager::Search(std::string_view text) {
  IndexNewFiles();
  return Find(m_index.Search(text), m_index);
}

EntryPtr Manager::Find(const EntryRow& row) const { return FindIn(CreateEntry(row.GetPath()), row); }

// Whether the file may be on a drive that is not connected: its folder does not answer, is missing, or is empty, as the
// places are at which drives are mounted.
static bool IsOnDriveThatIsAway(const CZR_Path& file) {
  return !ZR_AnswersAtOnce(file.GetFolder()) || file.GetFolder().GetChildPaths().empty();
}

// Gives the files of the rows by their paths, each once: a bundle has many rows. Those whose disk does not answer are
// left out.
static CZR_PathList ListReadableFiles(const std::vector<EntryRow>& rows) {
  std::set<CZR_String> files;
  for (const EntryRow& row : rows) files.insert(row.GetPath().GetPath());
  CZR_PathList readable;
  std::map<CZR_String, bool> folders;  // true: the folder's disk answers
  for (const CZR_String& file : files) {
    const CZR_Path folder = CZR_Path(file).GetFolder();
    const auto [known, isNew] = folders.try_emplace(folder.GetPath());
    if (isNew) known->second = ZR_AnswersAtOnce(folder);
    if (known->second) readable.push_back(CZR_Path(file));
  }
  return readable;
}

// Turns rows into entries in the order of the rows, and tidies the table on the way. The files are
// read before the transaction begins, so it stays short.
Entries Manager::Find(const std::vector<EntryRow>& rows, EntryTable& table) const {
  const CZR_PathList readable = ListReadableFiles(rows);
  const Entries read = CreateEntries(readable);
  std::map<CZR_String, EntryPtr> files;
  for (std::size_t i = 0; i < read.size(); ++i) files[readable[i].GetPath()] = read[i];

  const Database::Transaction step(table.GetDatabase());
  Entries entries;
  std::set<EntryPtr> taken;
  for (const EntryRow& row : rows) {
    const EntryPtr entry = FindIn(files[row.GetPath().GetPath()], row);
    // A single file answers to rows with any title, so two rows with an old and a new title lead
    // to the same entry; the second is deleted.
    const bool isRepeated = entry && !taken.insert(entry).second;
    // Favourites are the user's choice and cannot be found again by reading folders, so their rows
    // wait for the drive.
    const bool mayComeBack = &table == &m_favorites && !entry && IsOnDriveThatIsAway(row.GetPath());
    if ((!entry || isRepeated) && !mayComeBack) table.RemoveRow(row);  // only this one: no two rows are the same
    if (!entry || isRepeated) continue;
    if (entry->GetTitle() != row.title) table.Retitle(*entry);  // another program has changed the title
    entries.push_back(entry);
  }
  return entries;
}

void Manager::Reindex(const Entry& entry) {
  // The rows go first because the title is part of their key: after a change of title, AddEntry
  // alone would leave the old row.
  m_index.RemovePath(entry.path);
  m_index.AddEntry(entry);
  // A bundle's title comes from its file's name, while rows made from it bear the titles of its
  // designs.
  if (entry.kind == EntryKind::Folder) return;
  m_favorites.Retitle(entry);
  m_recent.Retitle(entry);
}

EntryPtr Manager::Reindex(const CZR_Path& file) {
  const EntryPtr entry = CreateEntry(file);
  const Database::Transaction step(m_index.GetDatabase());
  if (entry) Reindex(*entry);
  return entry;
}

bool Manager::AddFiles(const CZR_PathList& files) {
  const Entries read = CreateEntries(files);
  {
    const Step step(*this);
    for (const EntryPtr& entry : read)
      if (entry) Reindex(*entry);
  }
  const bool hasFonts = m_library == Library::Fonts;
  const auto isAdded = [=](const EntryPtr& entry) {
    return entry && (!hasFonts || ZR_ExtractDesignFonts(entry->path));
  };
  // count_if goes through all entries, so the fonts of each readable file are extracted even after
  // one has failed.
  const auto added = std::ranges::count_if(read, isAdded);
  if (hasFonts && added > 0) ZR_CallOnMain([] { ZR_FontList().Reload(); });
  return added == std::ssize(files);
}

bool Manager::Move(const CZR_Path& from, const CZR_Path& to) {
  if (to.FileExists() || !CZR_Path(from).MoveFileTo(to, false)) return false;
  // The tables follow the disk before the event is fired, so a listener that asks them finds the
  // new path.
  for (EntryTable* const table : GetTables()) table->MovePath(from, to);
  ZR_OnFileMoved().Fire({from, to});
  if (!to.IsDirectory()) Reindex(to);  // the file's title may be its name
  return true;
}

bool Manager::MoveToTrash(const CZR_Path& path) {
  if (!path.MoveFileToTrash()) return false;
  for (EntryTable* const table : GetTables()) table->RemovePath(path);
  return true;
}

WriteResult Manager::SetTags(Entry& entry, const Tags& tags) {
  const WriteResult result = entry.WriteMetadata(tags);
  if (result) Reindex(entry.path);
  return result;
}

bool Manager::AddDownload(const CZR_Path& file, std::string_view name) {
  const EntryPtr fetched = ZR_IsPlainName(name) ? CreateEntry(file) : nullptr;
  if (!fetched) return false;
  // A newer download replaces the design of that number; but not a project, which may hold the user's own work by now.
  const std::int64_t id = fetched->kind == EntryKind::Project ? 0 : fetched->design.id;
  CZR_Path target = ZR_FindFreeName(CZR_Path().SetInFolder(name, GetDownloadsFolder()));
  // An id of 0 finds no rows, as the query wants numbers above 0, so the free name stands.
  for (const EntryPtr& older : Find(m_index.FindById(id), m_index)) {
    // The file's own number is compared again, since the index may be behind. A member of a bundle
    // is no target: copying over its file would replace the other designs too.
    if (older->design.id == id && older->IsOwnFile()) target = older->path;
  }
  if (!file.CopyFileTo(target, true) || !AddFile(target)) return false;
  // The file is read again at its new place, so that the recent downloads point to the target and
  // not to `file`.
  if (const EntryPtr entry = CreateEntry(target)) {
    for (const EntryPtr& member : entry->files.empty() ? Entries{entry} : entry->files) m_recent.AddEntry(*member);
  }
  return true;
}

Manager& ZR_Library(Library library) {
  // A manager is made, and its tables opened, at the first call for its library. std::map keeps
  // its elements in place, so references stay valid when other managers are added.
  static std::map<Library, Manager> managers;
  return managers.try_emplace(library, library).first->second;
}

// No ending stands in two rows, so the order does not matter. A file that no library takes gives
// an empty result.
std::optional<Library> ZR_FindLibraryFor(const CZR_Path& file) {
  using enum Library;
  for (const Library library : {Designs, Fonts, Projects, Patterns, Mats}) {
    if (HasEnding(library, file)) return library;
  }
  return {};
}
