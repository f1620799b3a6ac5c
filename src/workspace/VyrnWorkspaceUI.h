// What everybody may ask of the main window.
#pragma once

#include <memory>
#include <string_view>

#include "core/Code.h"
#include "core/files/Path.h"
#include "document/Change.h"
#include "document/objects/ObjectPtr.h"
#include "workspace/Placing.h"

class CZR_VyrnControlMatUI;
class CZR_VyrnDocument;
class CZR_VyrnFontList;
class CZR_VyrnPage;

inline constexpr std::string_view kLibraryDragType = "com.brenvik.dragdrop";

class CZR_VyrnWorkspaceUI {
 public:
  virtual ~CZR_VyrnWorkspaceUI() = default;
  virtual CZR_VyrnDocument* GetDocument() = 0;  // null when none is open
  virtual CZR_VyrnPage* GetCurrentPage() = 0;   // null when no document is open
  virtual CZR_VyrnFontList& GetFontList() = 0;
  virtual CZR_VyrnControlMatUI& GetMatView() = 0;
  virtual void Changed(Change what) = 0;          // queued: many calls refresh once
  virtual bool OnCommand(Code command) = 0;       // false: no such command
  virtual bool IsEnabled(Code) { return false; }  // false: menus show it greyed, or there is no such command
  // By the file's kind: opens a project, or imports a drawing. False: it did neither, and the user was told why, unless
  // he has cancelled.
  virtual bool OpenFile(const CZR_Path& path) = 0;
  virtual void OpenFiles(const CZR_PathList& paths) {
    for (const CZR_Path& path : paths) OpenFile(path);
  }
  virtual void SelectTool(int id) = 0;
  virtual bool AddObjectToPage(ObjectPtr object, const Placing& placing = {}) = 0;  // false: there is no page
  // Places what was dragged out of the library and dropped on the mat (inches). False: the data is of another kind.
  virtual bool DropLibraryItems(std::string_view /*data*/, Point /*at*/) { return false; }
  virtual void ShowNote(std::string_view /*text*/) {}        // in the status bar, until the next command
  virtual void SetStatusText(std::string_view text) = 0;     // what is selected or dragged, in words
  virtual void SetPointerText(std::string_view /*text*/) {}  // where the pointer or the dragged selection is
};
