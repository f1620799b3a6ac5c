/*
 * Carries out what a user can do to the files and folders of a library: add, rename, move, trash,
 * tag and mark as favourite. ZR_RunEntryCommand sends a menu code to the function that does the
 * work, and entries dropped on a folder go through ZR_MoveEntriesToFolder, which shares
 * MoveEntries with the Move command. Changes to existing files pass through the manager, while new
 * folders, copies and patterns are written directly. Failures are told to the user here, so
 * callers only look at the result: a path to show, or whether to refresh the view.
 */
#include "library/dialogs/FileActions.h"

#include <unistd.h>

#include "core/files/RelativePath.h"
#include "core/net/Url.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/text/SharedTexts.h"
#include "core/threads/Job.h"
#include "library/ImportList.h"
#include "library/dialogs/Dialogs.h"
#include "library/dialogs/Texts.h"
#include "online/VyrnOnlineAccount.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlStaticText.h"
#include "ui/windows/FileDialog.h"
#include "ui/windows/VyrnRenameDialog.h"
#include "ui/windows/VyrnShortcutWarningDialog.h"

namespace Text {
constexpr TextId kMoveTo{1031}, kRenameFolder{1207}, kFolderNotDeleted{3033}, kNotMoved{3034};
constexpr TextId kNoName{3035}, kFolderExists{3036}, kFolderNotRenamed{3037}, kFolderNotMade{3038};
constexpr TextId kFileExists{3045}, kFileNotRenamed{3046}, kTakesNoFiles{3142}, kNotAllMoved{3143},
    kFileNotDeleted{3149};
constexpr TextId kNoLinkTarget{3152}, kReallyDeleteFolder{3188}, kDeleteFolder{3189};
constexpr TextId kBadName{29030}, kRenameFile{29031}, kNameLabel{29032}, kNotAdded{29033};
}  // namespace Text

namespace {

using Manager = CZR_VyrnMyLibraryManager;
constexpr std::size_t kLongestName = 255;

// Returns false so that a check can end in `return Refuse(...)` or `condition || Refuse(...)`,
// showing the message only when the condition fails.
bool Refuse(TextId why) {
  ZR_MessageBoxById(why);
  return false;
}

// Shared by the new-folder dialog and ZR_Rename. An empty name has its own message; the other
// faults share one. The ban on a leading dot also rules out "." and "..". A size of 255 still
// passes, 256 does not.
bool IsGoodName(const CZR_String& name) {
  if (name.empty()) return Refuse(Text::kNoName);
  return (ZR_IsPlainName(name) && !name.starts_with('.') && name.size() <= kLongestName) || Refuse(Text::kBadName);
}

// Makes either a real folder in `parent` or a symbolic link there to a folder elsewhere. The work
// is done in UpdateDataFromControls, so that a refusal can be answered in the same dialog.
// GetResult is meaningful only after the dialog has ended with kOk, because m_made is also set by
// attempts that were refused.
class CZR_VyrnMyLibraryAddFolderDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnMyLibraryAddFolderDialog(const CZR_Path& parent) : m_parent(parent) {}
  const CZR_Path& GetResult() const { return m_made; }

  bool OnCommand(Code command) override {
    if (command == m_isLink.GetCode()) {
      if (m_isLink.GetCheck()) CZR_VyrnShortcutWarningDialog::ShowIfWanted();
      m_choose.Enable(m_isLink.GetCheck());
    } else if (command == m_choose.GetCode()) {
      for (const CZR_Path& folder : ZR_ChooseFolder({}).paths) {
        // The name follows the chosen folder until the user types one of his own. Choosing "Cats"
        // and then "Dogs" turns the name "Cats" into "Dogs", but a typed "Mine" stays. The
        // comparison needs the previous target, so m_target may be replaced only after it.
        const CZR_String typed = m_name.GetText();
        if (typed.empty() || typed == m_target.GetFilename()) m_name.SetText(folder.GetFilename());
        m_target = folder;
        m_targetText.SetText(folder.GetPath());
      }
    }
    return CZR_Dialog::OnCommand(command);
  }

 private:
  void InitControls() override {
    AttachControls(
        {{"eNam"_code, &m_name}, {"cLnk"_code, &m_isLink}, {"bLnk"_code, &m_choose}, {"sLnk"_code, &m_targetText}});
    m_name.SetMaxLength(kLongestName);
    // Matches the link box before it is ticked; OnCommand switches the button along with the box
    // from then on.
    m_choose.Enable(false);
  }
  bool UpdateDataFromControls() override {
    if (!IsGoodName(m_name.GetText())) return false;
    // Without a chosen folder m_target is still an empty path, which is refused here too, before
    // anything is written.
    if (m_isLink.GetCheck() && !m_target.IsDirectory()) return Refuse(Text::kNoLinkTarget);
    // SetInFolder fills m_made inside the test, and the lines below create exactly that path. The
    // check must come first, so that an existing name gets its own message and not the general one
    // for a failed creation.
    if (m_made.SetInFolder(m_name.GetText(), m_parent).FileExists()) return Refuse(Text::kFolderExists);
    const bool isMade = m_isLink.GetCheck() ? symlink(m_target.GetPath().c_str(), m_made.GetPath().c_str()) == 0
                                            : m_made.CreateFolder();
    return isMade || Refuse(Text::kFolderNotMade);
  }

  CZR_Path m_parent, m_target, m_made;
  CZR_ControlEditBox m_name;
  CZR_ControlCheckBox m_isLink;
  CZR_ControlButton m_choose;
  CZR_ControlStaticText m_targetText;
};

// Opens the folder that holds the file, not the file. Encode also turns the separators into %2F,
// so they are put back to leave a path with its levels: "%2Fart%2Fcats" becomes "/art/cats".
void Reveal(const CZR_Path& file) {
  CZR_String address = "file://" + CZR_Url::Encode(file.GetFolder().GetPath());
  address.ReplaceAll("%2F", "/");
  CZR_Url(address).Launch();
}

// The predicate does the moving while count_if counts, so a failure does not stop the entries
// after it. Entries that are not the user's own files are left alone and count as failures. With
// three entries of which one fails, the user gets a single message and the result is still true,
// because the view has changed.
bool MoveEntries(Manager& manager, const Entries& entries, const CZR_Path& folder, TextId failure) {
  const Manager::Step step(manager);
  const auto moved = std::ranges::count_if(entries, [&](const EntryPtr& entry) {
    return entry->IsOwnFile() && manager.Move(entry->path, CZR_Path().SetInFolder(entry->path.GetFilename(), folder));
  });
  if (moved < std::ssize(entries)) Refuse(failure);
  return moved > 0;
}

// Moves all selected files, like the menu's other items.
bool MoveToTrash(Manager& manager, const Entries& entries) {
  const Manager::Step step(manager);
  const auto moved = std::ranges::count_if(
      entries, [&](const EntryPtr& entry) { return entry->IsOwnFile() && manager.MoveToTrash(entry->path); });
  if (moved < std::ssize(entries)) Refuse(Text::kFileNotDeleted);
  return moved > 0;
}

// A cancelled choice gives no path and ends quietly with false. The wording of the failure message
// depends on how many entries were selected, not on how many failed.
bool AskAndMove(Manager& manager, const Entries& entries) {
  const CZR_PathList chosen =
      ZR_ChooseFolder({.title = CZR_String(Text::kMoveTo), .folder = manager.GetOwnFolder()}).paths;
  return !chosen.empty() && chosen.front().IsDirectory() &&
         MoveEntries(manager, entries, chosen.front(), entries.size() > 1 ? Text::kNotAllMoved : Text::kNotMoved);
}

// The picture itself is kept beside its pattern. None: it is no picture, or its place is taken.
std::optional<CZR_Path> AddPattern(const CZR_Path& picture, const CZR_Path& folder, const CZR_String& artist) {
  // Only a file that can be read as a pattern goes on; other kinds of design are turned away here.
  std::optional<CZR_VyrnPublishItem> item = CZR_VyrnPublishItem::FromFile(picture);
  if (!item || item->design.kind != Design::Pattern) return {};
  item->design.tags.category = "Miscellaneous";
  const CZR_Path file = CZR_Path().SetInFolder(item->GetFileName(), folder);
  // An existing pattern of the same name is never overwritten. The picture is copied only after
  // its pattern has been written, so a refused picture is not left in the folder.
  if (file.FileExists() || !item->Export(file, artist)) return {};
  picture.CopyFileTo(folder, false);
  return file;
}

// Gives the file in its new place. None: the library does not take it, or it cannot be copied.
std::optional<CZR_Path> AddDesign(Manager& manager, const CZR_Path& file, const CZR_Path& folder) {
  // Find serves as the test whether this library can make an entry of the file; the entry itself
  // is not used.
  if (!manager.Find(file)) return {};
  return file.CopyFileTo(folder, false);
}

CZR_FileFilterList FiltersOf(Library library) {
  CZR_FileFilterList filters;
  if (library == Library::Designs) filters.AddFilterPatterns("SVG Drawing (*.svg, *.svgz)", {"*.svg", "*.svgz"});
  if (library == Library::Projects)
    filters.AddFilterPatterns("Zandrel Projects", {"*.vyrp", "*.vyrp2", "*.vyrp3", "*.vyrp6", "*.vyrp4", "*.vyrp5"});
  if (library == Library::Patterns)
    filters.AddFilterPatterns("All Images (*.bmp,*.gif,*.jpg,*.png,*.tiff)",
                              {"*.bmp", "*.gif", "*.png", "*.jpg", "*.jpeg", "*.tiff", "*.tif"});
  if (library == Library::Mats) filters.AddFilterPatterns("Mat Templates (*.vyrnmat)", {"*.vyrnmat"});
  if (library == Library::Designs || library == Library::Patterns) filters.AddAllReadable(0);
  return filters;
}

}  // namespace

// The library shows the title in the file, where there is one.
static bool RenameEntry(Manager& manager, const CZR_VyrnFileEntry& entry) {
  // The file has already been moved when ZR_Rename returns, so everything below concerns the title
  // only and no longer changes the result from true.
  const std::optional<CZR_Path> renamed = ZR_Rename(manager, entry.path);
  if (!renamed) return false;
  // The entry passed in still describes the old path, so the tags are read from an entry looked up
  // under the new one.
  const EntryPtr now = manager.Find(*renamed);
  if (!now || !now->CanTag()) return true;
  if (*renamed == entry.path || now->GetTitle() == renamed->GetStem()) return true;  // the title can stay
  // Works on a copy of all tags, so that category and the rest are written back unchanged with the
  // new title. Renaming "cat.svg" to "dog.svg" gives the title "dog".
  Tags tags = now->design.tags;
  tags.title = renamed->GetStem();
  manager.SetTags(*now, tags);  // if it fails, the file has its new name all the same
  return true;
}

// The dialog has already made the folder or link when it is accepted, so only its path is handed
// on.
std::optional<CZR_Path> ZR_AddFolder(const CZR_Path& parent) {
  CZR_VyrnMyLibraryAddFolderDialog dialog(parent);
  if (dialog.DoModal("CZRNS_VyrnMyLibraryAddFolderWindowController") != Answer::kOk) return {};
  return dialog.GetResult();
}

// Patterns are built from pictures by AddPattern; for the other libraries the files are copied as
// they are by AddDesign. The given folder is returned even if every file was refused, as it is
// what the view should show.
std::optional<CZR_Path> ZR_AddFiles(Manager& manager, const CZR_Path& folder) {
  const bool takesPictures = manager.GetKind() == Library::Patterns;
  const CZR_PathList files = ZR_OpenFiles({.title = CZR_String(takesPictures ? Text::kChooseImage : Text::kImport),
                                           .folder = CZR_Path(ZR_Settings<GeneralSettings>().user_art_path),
                                           .filters = FiltersOf(manager.GetKind()),
                                           .multiple = true})
                                 .paths;
  if (files.empty()) return {};
  CZR_PathList added;
  CZR_String refused;
  const CZR_String artist = CZR_VyrnOnlineAccount::FromSettings().user.user;
  ZR_RunJob(CZR_String(Text::kWritingDesigns), [&](CZR_VyrnProgress& progress) {
    // Cancelling takes effect between two files. What was added until then stays and is still
    // reported to the manager below; files not yet reached are in neither list.
    for (std::size_t i = 0; i < files.size() && !progress.IsCancelled(); ++i) {
      progress.SetProgress(long(i), std::ssize(files));
      const std::optional<CZR_Path> file =
          takesPictures ? AddPattern(files[i], folder, artist) : AddDesign(manager, files[i], folder);
      if (file)
        added.push_back(*file);
      else
        refused += "\n" + files[i].GetFilename();
    }
    // The manager hears of the new files once, after the loop, with their paths in the library and
    // not those they were chosen from.
    return manager.AddFiles(added);
  });
  if (!refused.empty()) ZR_MessageBoxById(Text::kNotAdded, refused);
  return folder;
}

// Gives the parent, since the folder itself can no longer be shown. If the folder is already gone
// from the disk, there is nothing to ask or move, and the parent is given at once.
std::optional<CZR_Path> ZR_DeleteFolder(Manager& manager, const CZR_Path& folder) {
  const CZR_MessageBox question{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(Text::kDeleteFolder),
                                ZR_FormatText(CZR_String(Text::kReallyDeleteFolder), folder.GetFilename())};
  if (folder.IsDirectory()) {
    // Refuse always returns false, so a failed move shows its message and then ends like a refusal
    // by the user: with no path.
    if (question.Show() != Answer::kOk || !(manager.MoveToTrash(folder) || Refuse(Text::kFolderNotDeleted))) return {};
  }
  return folder.GetFolder();
}

// The dialog calls `accepts` with the typed name, perhaps several times, and `renamed` carries the
// path of the last attempt out of it. It is returned only if the dialog was accepted. Accepting
// the old name counts as success and gives the old path.
std::optional<CZR_Path> ZR_Rename(Manager& manager, const CZR_Path& path) {
  const bool isFolder = path.IsDirectory();
  CZR_Path renamed = path;
  // Renames at once, so that the dialog stays open with the name if that fails.
  const auto accepts = [&](const CZR_String& name) {
    if (name == path.GetFilename()) {
      // An earlier attempt that failed may have left another path here.
      renamed = path;
      return true;
    }
    if (!IsGoodName(name)) return false;
    // Starts from the original path on each attempt. For "cat.svg", typing "dog" gives "dog.svg",
    // and "dog.png" gives "dog.png.svg", because only the old ending, in upper or lower case, is
    // accepted as it stands.
    renamed = CZR_Path(path).ReplaceFilename(name);
    // Without its ending, a file would no longer be shown in the library.
    if (!isFolder && !ZR_IsEqualNoCase(renamed.GetExtension(), path.GetExtension()))
      renamed.ReplaceFilename(name + "." + path.GetExtension());
    // Typing "cat" for "cat.svg" leads back to the same path. It must end here, or the test below
    // would find the file itself and report its name as taken.
    if (renamed == path) return true;
    if (renamed.FileExists()) return Refuse(isFolder ? Text::kFolderExists : Text::kFileExists);
    return manager.Move(path, renamed) || Refuse(isFolder ? Text::kFolderNotRenamed : Text::kFileNotRenamed);
  };
  const TextId title = isFolder ? Text::kRenameFolder : Text::kRenameFile;
  if (!CZR_VyrnRenameDialog::Ask({title, Text::kNameLabel, path.GetFilename(), accepts})) return {};
  return renamed;
}

// Dropping on the favourites only marks the entries; their files stay where they are, and the
// result is false. Kinds of folder other than those named below are refused with a message.
bool ZR_MoveEntriesToFolder(Manager& manager, const Entries& entries, const CZR_VyrnFileEntry& folder) {
  using enum FolderKind;
  const FolderKind kind = folder.folderKind;
  if (kind == Favorites) return ZR_RunEntryCommand(manager, EntryCommand::kAddFavorite, entries);
  if (kind != Plain && kind != Link && kind != Own && kind != Downloads) return Refuse(Text::kTakesNoFiles);
  return MoveEntries(manager, entries, folder.path, Text::kNotAllMoved);
}

// `entries` must not be empty: the first one is read before the command is even looked at. A code
// that is not listed does nothing and gives false.
bool ZR_RunEntryCommand(Manager& manager, Code command, const Entries& entries) {
  CZR_VyrnFileEntry& entry = *entries.front();
  switch (command) {
    case EntryCommand::kAddFavorite:
      // The Step is declared in the loop's head, so that a single one lives until the last
      // favourite has been handled.
      for (const Manager::Step step(manager); const EntryPtr& favorite : entries) manager.AddFavorite(*favorite);
      return false;
    case EntryCommand::kRemoveFavorite:
      for (const Manager::Step step(manager); const EntryPtr& favorite : entries) manager.RemoveFavorite(*favorite);
      return true;
    case EntryCommand::kEditTags:
      return ZR_RunTagsDialog(manager, entry);
    case EntryCommand::kInstructions:
      ZR_ShowInstructions(entry);
      return false;
    case EntryCommand::kReveal:
      Reveal(entry.path);
      return false;
    case EntryCommand::kRename:
      return RenameEntry(manager, entry);
    case EntryCommand::kMove:
      return AskAndMove(manager, entries);
    case EntryCommand::kDelete:
      return MoveToTrash(manager, entries);
  }
  return false;
}
