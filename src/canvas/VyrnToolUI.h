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
  int clicks = 1;  // 2: a double click, 3: a triple click
};

constexpr Code kSideBarEdit = "side"_code;  // stands for a change in the side bar, which is no command

class CZR_VyrnToolUI {
 public:
  explicit CZR_VyrnToolUI(CZR_VyrnControlMatUI& mat) : m_mat(mat) {}
  CZR_VyrnToolUI(const CZR_VyrnToolUI&) = delete;
  CZR_VyrnToolUI& operator=(const CZR_VyrnToolUI&) = delete;
  virtual ~CZR_VyrnToolUI() = default;

  // False from those that return a bool: the tool has not used the event, and others may.
  virtual bool OnMouseDown(const ToolEvent&) { return false; }
  virtual bool OnMouseDragged(const ToolEvent&) { return false; }  // also called while no button is pressed
  virtual bool OnMouseUp(const ToolEvent&) { return false; }
  virtual bool OnDoubleClick(const ToolEvent&) { return false; }  // false: OnMouseDown is called next
  virtual void OnRightMouseDown(const ToolEvent&) {}      // selects what is there; then the selection's menu opens
  virtual bool OnKeyDown(const KeyEvent& event);          // Delete deletes the selection
  virtual bool OnCommand(Code) { return false; }          // each command comes here first, then to the main window
  virtual bool GoesOnAfter(Code) const { return false; }  // true: that command does not deactivate the tool
  virtual bool Cancel() { return false; }                 // the user has pressed Escape
  virtual void Interrupt() { Cancel(); }                  // a command, or another press, ends a drag
  virtual void Deactivate() {}    // finishes or drops what was begun: another tool or page follows
  virtual void OnMouseLeave() {}  // the pointer has left the mat
  virtual void OnSuspend() {}     // a held key gives another tool for a while, as the hand
  virtual void OnResume() {}      // the key was released
  virtual void OnRefresh() {}     // the document may have changed
  virtual void ApplyOptions() {}  // the user has changed an option in the footer
  virtual void Resize(const std::function<bool()>& edit) { edit(); }  // a size was typed: `edit` resizes the selection
  virtual void DrawOverlay(CZR_DrawContext&) const {}  // draws the tool's feedback at each paint, in view points

 protected:
  CZR_VyrnPage* GetPage() const;  // the document's current page; null: no document is open

  CZR_VyrnControlMatUI& m_mat;
};
