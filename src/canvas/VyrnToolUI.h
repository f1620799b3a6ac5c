// What all tools of the mat have in common. A tool gets plain records and returns: a test drives it without a window.
#pragma once

#include <functional>

#include "core/Code.h"
#include "geometry/Point.h"
#include "ui/View.h"

class CZR_DrawContext;
class CZR_VyrnControlMatUI;
class CZR_VyrnPage;

struct ToolEvent {
  Point view{}, doc{};  // points from the view's top left, inches on the mat
  unsigned modifiers = 0;
  int clicks = 1;  // 3: the third of a row
};

constexpr Code kSideBarEdit = "side"_code;  // no command: a value of the selection, its place or size

class CZR_VyrnToolUI {
 public:
  explicit CZR_VyrnToolUI(CZR_VyrnControlMatUI& mat) : m_mat(mat) {}
  CZR_VyrnToolUI(const CZR_VyrnToolUI&) = delete;
  CZR_VyrnToolUI& operator=(const CZR_VyrnToolUI&) = delete;
  virtual ~CZR_VyrnToolUI() = default;

  // True: taken, also in those below.
  virtual bool OnMouseDown(const ToolEvent&) { return false; }
  virtual bool OnMouseDragged(const ToolEvent&) { return false; }  // moves without a button, too
  virtual bool OnMouseUp(const ToolEvent&) { return false; }
  virtual bool OnDoubleClick(const ToolEvent&) { return false; }  // not taken: it is a press like any other
  virtual void OnRightMouseDown(const ToolEvent&) {}              // a menu for what is selected opens next
  virtual bool OnKeyDown(const KeyEvent& event);                  // Delete takes the selection away
  virtual bool OnCommand(Code) { return false; }  // asked before the main window: Select All, Delete and all others
  virtual bool GoesOnAfter(Code) const { return false; }  // that command does not deactivate it
  virtual bool Cancel() { return false; }                 // Escape
  virtual void Interrupt() { Cancel(); }                  // a command or another press comes in the middle of a drag
  virtual void Deactivate() {}                            // a command, another tool or page follows: finish or drop
  virtual void OnMouseLeave() {}                          // the pointer has left the mat
  virtual void OnSuspend() {}                             // a held key puts another one over it
  virtual void OnResume() {}                              // that one has gone
  virtual void OnRefresh() {}                             // the document may have changed
  virtual void ApplyOptions() {}                          // the user has changed what the footer shows
  virtual void Resize(const std::function<bool()>& edit) { edit(); }  // the selection, by numbers
  virtual void DrawOverlay(CZR_DrawContext&) const {}                 // at every paint, in view points

 protected:
  CZR_VyrnPage* GetPage() const;  // the current one; null: there is none

  CZR_VyrnControlMatUI& m_mat;
};
