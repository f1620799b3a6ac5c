/*
 * Turns library entries, files and dropped data into objects on the current page. The ways in for
 * designs meet in Place, which reads all objects first, makes sure that there is a page, and adds
 * them in one edit; projects are opened instead. Dragging uses a text of paths and titles, which
 * ZR_MakeDragContent writes and ZR_FindDraggedEntries turns back into entries. Entries are passed
 * to Place as bare pointers, so the caller must keep their owners alive during the call.
 */
#include "library/dialogs/Placing.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/files/WaitForFile.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "formats/base/VyrnObjectImporter.h"
#include "library/dialogs/Texts.h"
#include "ui/WaitCursor.h"
#include "workspace/CommandCodes.h"
#include "workspace/DisplayUnit.h"
#include "workspace/NewLooks.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kUnknownForm{29006};
}

namespace {

using Entry = CZR_VyrnFileEntry;

// Whether the shape came with the program: it gets the line of new shapes, while clip art keeps its look.
bool IsBasicShape(const Entry& entry) {
  return entry.path.GetPath().starts_with(CZR_Path().SetToResourceFolder().GetPath());
}

struct Read {
  std::vector<ObjectPtr> objects{};
  std::vector<CZR_VyrnObject*> basicShapes{};  // those of them that are such
  std::vector<CZR_String> notes{};             // what was left out of each
  ImportReport last{};                         // of the last object
};

// Makes the objects of the entries. If some cannot be read, the user is told of one: a damaged bundle may have
// thousands.
Read ReadObjects(const std::vector<const Entry*>& entries) {
  Read read;
  const Entry* unread = nullptr;
  for (const Entry* const entry : entries) {
    // A design gives one object for each of its items; an entry of another kind gives exactly one.
    const std::size_t items = entry->kind == EntryKind::Design ? entry->design.items.size() : 1;
    for (std::size_t item = 0; item < items; ++item) {
      ImportReport report;
      ObjectPtr object;
      {
        // The inner block ends the wait cursor before the import is taken in and described.
        const CZR_WaitCursor wait;
        object = entry->MakeObject(item, &report);
      }
      if (!object) {
        unread = entry;
        continue;
      }
      CZR_VyrnObjectImporter::TakeIn(*object, entry->path, report);
      // The note must be made before the report is moved away in the next line.
      read.notes.push_back(ZR_DescribeImport(entry->path, report));
      read.last = std::move(report);
      // The bare pointer is taken before the move. It stays valid, because moving the owner into
      // the list leaves the object where it is.
      if (IsBasicShape(*entry)) read.basicShapes.push_back(object.get());
      read.objects.push_back(std::move(object));
    }
  }
  if (unread) ZR_TellImport(Text::kDesignGone, unread->GetTitle());
  return read;
}

// Places all entries in one edit.
bool Place(CZR_VyrnWorkspaceUI& workspace, const std::vector<const Entry*>& entries, Placing placing) {
  auto [objects, basicShapes, notes, last] = ReadObjects(entries);
  // Reading comes first, so that no new document is begun when there is nothing to place.
  if (objects.empty() || !ZR_NeedPage(workspace)) return false;
  for (CZR_VyrnObject* const shape : basicShapes) ZR_MakeLineLikeNewShapes(workspace, *shape);
  // Needs the last object and its report while the list still owns it; the loop below moves the
  // objects out.
  const CZR_String note = ZR_NoteImport(last, objects.back()->GetSize(), ZR_GetDisplayUnit(workspace));
  // The first object is dropped with its middle at that point.
  if (placing.where == Placing::AtPoint) placing.point = placing.point - objects.front()->GetSize() * 0.5;
  EditScope edit(*workspace.GetDocument(), CZR_String(Text::kAddObject));
  // Of three dropped objects the first goes to the point and the other two follow NextInRow. Other
  // placings stay the same for all of them.
  for (ObjectPtr& object : objects) {
    workspace.AddObjectToPage(std::move(object), placing);
    if (placing.where == Placing::AtPoint) placing.where = Placing::NextInRow;
  }
  edit.Commit();
  // Notes are shown only after the edit has been committed.
  if (!note.empty()) workspace.ShowNote(note);
  ZR_TellImports(notes);
  return true;
}

}  // namespace

// The page is asked for again at the end, because the command for a new project may have left
// none. Tool actions are finished first, so that they do not run on into the caller's change.
bool ZR_NeedPage(CZR_VyrnWorkspaceUI& workspace) {
  if (!workspace.GetCurrentPage()) workspace.OnCommand(CommandCode::kNewProject);
  workspace.GetMatView().FinishToolActions();
  return workspace.GetCurrentPage();
}

bool ZR_OpenEntry(CZR_VyrnWorkspaceUI& workspace, const Entry& entry) {
  return entry.kind == EntryKind::Project ? workspace.OpenFile(entry.path) : Place(workspace, {&entry}, {});
}

bool ZR_OpenDesignFile(CZR_VyrnWorkspaceUI& workspace, const CZR_Path& file) {
  const EntryPtr entry = Entry::FromFile(file);
  if (!entry) {
    // Tells a file that exists but cannot be understood from one that is missing.
    ZR_TellImport(file.FileExists() ? Text::kUnknownForm : Text::kDesignGone, file.GetFilename());
    return false;
  }
  std::vector<const Entry*> entries;
  // A file that is no bundle is treated as a bundle of one. The temporary list ends with the loop,
  // but `entry` still owns the members, so the pointers hold until Place returns.
  for (const EntryPtr& member : entry->files.empty() ? Entries{entry} : entry->files) entries.push_back(member.get());
  return Place(workspace, entries, {});
}

DragContent ZR_MakeDragContent(const Entries& entries) {
  std::string text;
  for (const EntryPtr& entry : entries) text += entry->path.GetPath() + '\0' + entry->GetTitle() + '\0';
  return {.type = CZR_String(kLibraryDragType), .data = ZR_AsBytes(text)};
}

Entries ZR_FindDraggedEntries(std::string_view dragged, std::optional<Library> only) {
  // Each path is followed by a title: see ZR_MakeDragContent.
  const std::vector<CZR_String> parts = CZR_String(dragged).Split({"\0", 1});
  CZR_PathList files;
  for (std::size_t i = 0; i + 1 < parts.size(); i += 2) files.emplace_back(parts[i]);
  Entries found;
  // Waits for all files before the first is looked up. If that fails, the result is empty.
  if (!ZR_WaitForFiles(files)) return found;
  for (std::size_t i = 0; i + 1 < parts.size(); i += 2) {
    const CZR_Path& file = files[i / 2];
    const std::optional<Library> library = ZR_FindLibraryFor(file);
    // Files that belong to no library, or not to the wanted one, are passed over without a
    // message.
    if (!library || (only && library != only)) continue;
    const EntryRow row{file.GetFilename(), file.GetFolder().GetPath(), parts[i + 1]};
    const EntryPtr entry = ZR_Library(*library).Find(row);
    if (entry)
      found.push_back(entry);
    else
      ZR_TellImport(Text::kDesignGone, row.title);
  }
  return found;
}

bool ZR_PlaceLibraryEntries(CZR_VyrnWorkspaceUI& workspace, std::string_view dragged, Point at) {
  // Declared outside the function below, since `designs` only points at these entries and the
  // result is read afterwards.
  Entries found;
  ZR_TellTogether([&] {
    found = ZR_FindDraggedEntries(dragged);
    std::vector<const Entry*> designs;
    for (const EntryPtr& entry : found) {
      if (entry->kind == EntryKind::Project)
        workspace.OpenFile(entry->path);
      else
        designs.push_back(entry.get());
    }
    // Runs after the dropped projects were opened. If only projects were dropped, the list is
    // empty and Place returns before it asks for a page.
    Place(workspace, designs, {Placing::AtPoint, at});
  });
  return !found.empty();
}
