// What a self-drawn control is told: points count from its own top left, whatever is scrolled.
#pragma once

#include <optional>

#include "core/Bytes.h"
#include "core/files/Path.h"
#include "core/text/String.h"
#include "geometry/Point.h"

class CZR_DrawContext;

// The bits of `modifiers`, with the numbers that they have always had. Command is Ctrl, and Option is Alt.
inline constexpr unsigned kShift = 0x20000, kCommand = 0x100000, kOption = 0x80000;

enum class Key {
  Text,
  Escape,
  Return,
  Tab,
  Space,
  Delete,
  Backspace,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Shift,
  Command,
  Option
};

struct MouseEvent {
  Point at{};
  unsigned modifiers = 0;
  int button = 0, clicks = 0;  // button 0: left, 1: right, 2: middle
  double wheel = 0;            // notches that the wheel was turned away from the user; negative: towards him
};

struct KeyEvent {
  Key key = Key::Text;
  CZR_String text{};
  unsigned modifiers = 0;
};

// What a view lets the user drag out of it: files, or data of a private type.
struct DragContent {
  CZR_PathList files{};
  CZR_String type{};
  Bytes data{};
};

// What is dropped on a view, and where.
struct DropEvent {
  Point at{};
  CZR_PathList files{};
  CZR_String type{};
  Bytes data{};
};

// A picture in res/cursors/, with its hot spot.
struct CZR_Cursor {
  const char* picture = nullptr;
  int x = 0, y = 0;
};

class ViewClient {
 public:
  virtual ~ViewClient() = default;
  virtual void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) = 0;
  virtual bool IsOpaque() const { return false; }  // true: it paints every pixel, and nothing behind it needs to
  virtual void OnMouseDown(const MouseEvent&) {}
  virtual void OnMouseMove(const MouseEvent&) {}
  virtual void OnMouseUp(const MouseEvent&) {}
  virtual void OnMouseLeave() {}                             // not called while a button is held
  virtual bool OnWheel(const MouseEvent&) { return false; }  // false: what is around the view may scroll
  virtual void OnSize(long, long) {}
  virtual bool WantsFocus() const { return true; }          // false: a picture, which has no use for keys
  virtual bool WantsKey(const KeyEvent&) { return false; }  // true keeps menu shortcuts away from typed text
  virtual bool OnKeyDown(const KeyEvent&) { return false; }
  virtual bool OnKeyUp(const KeyEvent&) { return false; }
  virtual void OnFocusLost() {}  // keys that are held now will send no OnKeyUp
  // The caret's place while text is being typed; none: no text is. Only in typed text, dead keys and input methods
  // compose letters, which come as one Key::Text.
  virtual std::optional<CZR_Rect> GetTypingPlace() const { return {}; }
  virtual bool OnDrop(const DropEvent&) { return false; }
};
