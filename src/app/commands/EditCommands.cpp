// Undo, the clipboard, what is selected, and the options.
#include "app/VyrnWorkspaceDialog.h"
#include "app/commands/CommandTable.h"
#include "app/dialogs/VyrnOptionsDialog.h"
#include "app/documents/Import.h"
#include "app/start/SettingsAtQuit.h"
#include "canvas/SelectionEdits.h"
#include "core/MessageBox.h"
#include "core/platform/Clipboard.h"
#include "core/settings/Settings.h"
#include "document/VyrnPage.h"
#include "document/selection/SelectByLook.h"
#include "document/undo/UndoManager.h"
#include "document/verbs/Arrange.h"
#include "formats/base/VyrnObjectImporter.h"
#include "print/PageMarks.h"
#include "raster/OpaquePixels.h"
#include "tools/VyrnToolUI_Text.h"
#include "workspace/DisplayUnit.h"
#include "workspace/Edits.h"
#include "workspace/LargeWork.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kUndo{4011};
constexpr TextId kRedo{4012};
constexpr TextId kCut{4033};
constexpr TextId kPaste{4035};
constexpr TextId kFillWithCopies{4037};
constexpr TextId kDamagedStep{10528};
constexpr TextId kCannotFill{10570};
}  // namespace Text

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

// "Undo Group"
CZR_String WithName(TextId text, const CZR_UndoAction_Vyrn* action) {
  return action ? CZR_String(text) + " " + action->GetName() : CZR_String(text);
}

CZR_String UndoTitle(Workspace& workspace, long) {
  CZR_VyrnDocument* const document = workspace.GetDocument();
  return WithName(Text::kUndo, document ? document->GetUndoManager().GetUndoAction() : nullptr);
}

CZR_String RedoTitle(Workspace& workspace, long) {
  CZR_VyrnDocument* const document = workspace.GetDocument();
  return WithName(Text::kRedo, document ? document->GetUndoManager().GetRedoAction() : nullptr);
}

void UndoOrRedo(Workspace& workspace, long redo) {
  CZR_UndoManager_Vyrn& history = workspace.GetDocument()->GetUndoManager();
  bool isSound = true;
  CZR_String title =
      redo ? WithName(Text::kRedo, history.GetRedoAction()) : WithName(Text::kUndo, history.GetUndoAction());
  title.ReplaceAll("&", "");  // the menu's key
  ZR_RunStoppable([&] { isSound = redo ? history.Redo() : history.Undo(); }, title);
  if (!isSound) ZR_MessageBoxById(Text::kDamagedStep);
}

void DeleteSelection(CZR_VyrnPage& page) { page.DeleteObjects(page.GetSelection().GetObjects()); }

// False: the user has cancelled, and what was copied before is still there.
bool CopySelection(Workspace& workspace) {
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  CZR_VyrnObjectClipboard copies;
  if (!ZR_RunStoppable([&] { copies.CopyFrom(page); })) return false;
  ZR_MainWindow(workspace).GetObjectClipboard() = std::move(copies);
  ZR_Clipboard().SetOwn();
  return true;
}

void Copy(Workspace& workspace, long) { CopySelection(workspace); }

void Cut(Workspace& workspace, long) {
  if (!CopySelection(workspace)) return;
  ZR_MainWindow(workspace).GetObjectClipboard().TakeNames();
  EditPage<Text::kCut, DeleteSelection>(workspace, 0);
}

void PasteObjects(Workspace& workspace, long place) {
  CZR_VyrnObjectClipboard& clipboard = ZR_MainWindow(workspace).GetObjectClipboard();
  ZR_RunEdit(*workspace.GetDocument(), CZR_String(Text::kPaste), [&] {
    clipboard.PasteInto(*workspace.GetCurrentPage(), CZR_VyrnObjectClipboard::Place(place));
    return true;
  });
}

// Pastes what was copied last, here or in another program: objects, files, text or a picture.
void Paste(Workspace& workspace, long place) {
  const CZR_Clipboard::Content content = ZR_Clipboard().GetContent();
  if (content == CZR_Clipboard::Content::Own) return PasteObjects(workspace, place);
  if (content == CZR_Clipboard::Content::Files) return workspace.OpenFiles(ZR_Clipboard().GetFiles());
  if (content == CZR_Clipboard::Content::Text)
    return ZR_TypeOnMat(workspace, ZR_Clipboard().GetText().value_or(""), TextKind::Straight);
  if (const std::optional<CZR_Path> image = ZR_Clipboard().GetImage()) ZR_ImportImage(ZR_MainWindow(workspace), *image);
}

void FillMat(Workspace& workspace, long) {
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  const CZR_DoubleRect area =
      ZR_FindRoomInMarks(page).value_or(ZR_GetOrientedUsableArea(workspace.GetDocument()->GetMat()));
  CZR_VyrnObjectClipboard& clipboard = ZR_MainWindow(workspace).GetObjectClipboard();
  bool isFilled = true;
  ZR_RunEdit(*workspace.GetDocument(), CZR_String(Text::kFillWithCopies), [&] {
    isFilled = clipboard.FillArea(page, area, ZR_IncludeOpaquePictures);
    return true;
  });
  if (!isFilled) ZR_MessageBoxById(Text::kCannotFill);
}

void OnPreferences(Workspace& workspace, long) {
  if (!ZR_AskForOptions(ZR_GetDisplayUnit(workspace))) return;
  ZR_ApplyOptions();
  ZR_StoreSettings();  // if it fails, the end of the program tries again
  workspace.Changed(Change::Settings | Change::Fonts);
}

// If a group of several colours is selected, its member where the mouse was pressed last decides.
void SelectByLook(Workspace& workspace, long which) {
  constexpr double kReach = 5;  // points
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  CZR_VyrnControlMatUI& mat = workspace.GetMatView();
  ZR_SelectByLook(page, Look(which), ZR_FindLookAt(page, mat.GetDrag().start, kReach / mat.GetGeometry().GetZoom()));
}

}  // namespace

Commands ZR_EditCommands() {
  static constexpr auto canPaste = [](const CommandState& state) { return state.pages > 0 && state.canPaste; };
  static constexpr auto hasCopies = [](const CommandState& state) { return state.pages > 0 && state.hasCopies; };
  using Place = CZR_VyrnObjectClipboard::Place;
  static constexpr Command rows[] = {
      {.code = "undV"_code,
       .run = UndoOrRedo,
       .enabled = [](const CommandState& state) { return state.canUndo; },
       .arg = false,
       .title = UndoTitle},
      {.code = "redV"_code,
       .run = UndoOrRedo,
       .enabled = [](const CommandState& state) { return state.canRedo; },
       .arg = true,
       .title = RedoTitle},
      {"cut "_code, Cut, NeedsSelection},
      {"copy"_code, Copy, NeedsSelection},
      {.code = "past"_code, .run = Paste, .enabled = canPaste, .arg = long(Place::Beside)},
      {.code = "mPst"_code, .run = PasteObjects, .enabled = hasCopies, .arg = long(Place::Same)},
      {"mPsf"_code, FillMat, hasCopies},
      {"mLyd"_code, [](Workspace& workspace, long) { ZR_DeleteSelection(*workspace.GetDocument()); }, NeedsAnything},
      {"sall"_code, [](Workspace& workspace, long) { workspace.GetCurrentPage()->SelectAll(); }, NeedsPage},
      {.code = "mSfl"_code, .run = SelectByLook, .enabled = NeedsPage, .arg = long(Look::Fill)},
      {.code = "mSsk"_code, .run = SelectByLook, .enabled = NeedsPage, .arg = long(Look::Stroke)},
      {"mDsl"_code, [](Workspace& workspace, long) { workspace.GetCurrentPage()->GetSelection().Clear(); }, NeedsPage},
      {"pref"_code, OnPreferences},
  };
  return rows;
}
