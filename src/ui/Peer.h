// The native side of controls, dialogs and menus; the bodies are in ui/qt/. Calls for a widget
// that is missing do nothing.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <vector>

#include "core/Code.h"
#include "core/text/String.h"
#include "ui/View.h"

class CZR_Control;
class CZR_Dialog;
class QProcess;
class QWidget;
template <class T>
class QPointer;

// Paints an item of a list, in a picture whose corner is at 0, 0.
using ItemPainter = std::function<void(CZR_DrawContext& context, int item)>;

// One widget of any kind. Calls that its kind has no use for do nothing.
class CZRNS_Control_Impl {
 public:
  CZRNS_Control_Impl();
  ~CZRNS_Control_Impl();
  void Attach(QWidget* widget, CZR_Control& control);  // a self-drawn widget asks the control to draw it
  void Detach();
  QWidget* GetWidget() const;  // null: there is none, or its window has gone

  void Show(bool shown);
  bool IsVisible() const;
  void Enable(bool enabled);
  bool IsEnabled() const;
  void SetFocus();
  void Redraw();
  void Redraw(const CZR_Rect& dirty);
  CZR_Rect GetFrame() const;  // in points from the corner of the widget around it
  void SetFrame(const CZR_Rect& frame);
  CZR_Rect GetScreenRect() const;
  void SetToolTip(std::string_view text);
  void SetCursor(const CZR_Cursor& cursor);
  bool StartDrag(const DragContent& content);

  void SetText(std::string_view text);  // typed text, a title or a button's text
  CZR_String GetText() const;
  void SetValue(long value);  // whether it is checked, its position or its page; the dialog isn't told
  long GetValue() const;
  void SetRange(long min, long max);

  // Calls for some kinds only.
  void SetIcon(std::string_view name);  // in res/icons/
  void MakeDefault();                   // a button
  void SetLink(std::string_view text);  // the words of a label that can be clicked, which the control is told
  void SetCheckState(int state);        // 0 off, 1 on, 2 mixed
  int GetCheckState() const;
  void SetItems(const std::vector<CZR_String>& items);  // an empty text is a line between the others
  void SetItemPainter(long width, long height, ItemPainter paint);
  void LimitTyping(std::function<bool(char16_t)> allowed, long maxLength);  // 0: any length
  void AddArrows(std::function<void(int delta)> step);  // two arrows in a box; for the dialog a click there is an edit
  void SelectText();
  bool IsBeingTyped() const;                   // true: since the last end of an edit, something was typed
  void SetOnHold(std::function<void()> more);  // runs when a tool button is held down, or clicked with the right button
  bool IsHeld() const;                         // a slider's handle, by the mouse
  int GetPageCount() const;
  void RemovePage(int index);
  void SetContentSize(long width, long height);  // in a scroll area
  void ScrollTo(long x, long y);
  CZR_Rect GetVisibleRect() const;

 private:
  std::unique_ptr<QPointer<QWidget>> m_widget;
};

bool ZR_IsDarkDesktop();

enum class WindowKind { Modal, Modeless };

// The window or pane of a dialog, made from a layout in res/<language>.lproj/.
class CZRNS_Dialog_Impl {
 public:
  explicit CZRNS_Dialog_Impl(CZR_Dialog& dialog);
  ~CZRNS_Dialog_Impl();
  bool LoadWindow(std::string_view layout, WindowKind kind);  // false: the user was told which file is at fault
  bool LoadView(std::string_view layout, CZRNS_Dialog_Impl& parent, Code place);
  void FinishSetUp();  // from now on the dialog is told of its size
  // Ends with the dialog, which may be gone by then. With a delay, the window appears only if the dialog has not ended
  // by then; meanwhile clicks and keys wait.
  static Code RunModal(CZRNS_Dialog_Impl& dialog, std::chrono::milliseconds delay = {});
  void End(Code result);
  bool HasEnded() const;                    // false again once the dialog is shown anew
  QWidget* FindOwnWidget(Code code) const;  // in its own layout
  QWidget* FindWidget(Code code) const;     // in its own layout, or else in those of its panes and windows

  void Show(bool shown);
  bool IsVisible() const;
  void BringToFront();
  void SetTitle(std::string_view title);
  void Enable(bool enabled);
  CZR_Rect GetFrame() const;
  void SetFrame(const CZR_Rect& frame);
  CZR_Rect GetNormalFrame() const;  // the frame that it has when it is not maximised
  CZR_Rect GetScreen() const;       // the part of its screen that windows may take
  void Maximise(bool maximised);
  bool IsMaximised() const;
  void FinishEdit();        // a value being typed is handed over now
  void Send(Code command);  // a command from a control or a menu, after FinishEdit
  QWidget* GetWidget() const;

 private:
  class Window;
  std::unique_ptr<Window> m_window;
  CZR_Dialog& m_dialog;
};

// While it lives, the machine doesn't go to sleep by itself.
class CZRNS_StayAwake_Impl {
 public:
  explicit CZRNS_StayAwake_Impl(const char* why);
  ~CZRNS_StayAwake_Impl();

 private:
  std::unique_ptr<QProcess> m_holder;
};
