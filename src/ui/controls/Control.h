// What a dialog's controls have in common. Each is a member of its dialog, bound to the widget that carries its code.
#pragma once

#include "ui/Peer.h"

// Without a widget (its code is missing from the layout, or the window has gone) nothing happens.
class CZR_Control {
 public:
  CZR_Control() = default;
  CZR_Control(const CZR_Control&) = delete;
  CZR_Control& operator=(const CZR_Control&) = delete;
  virtual ~CZR_Control();

  Code GetCode() const { return m_code; }
  CZR_Dialog* GetDialog() const { return m_dialog; }

  void Show(bool shown) { m_impl.Show(shown); }
  bool IsVisible() const { return m_impl.IsVisible(); }  // also while its window is hidden
  void Enable(bool enabled) { m_impl.Enable(enabled); }
  bool IsEnabled() const { return m_impl.IsEnabled(); }
  void SetFocus() { m_impl.SetFocus(); }
  void Redraw() { m_impl.Redraw(); }
  void Redraw(const CZR_Rect& dirty) { m_impl.Redraw(dirty); }
  CZR_Rect GetClientRect() const;                                        // its corner is at 0, 0
  CZR_Rect GetWindowRect() const { return m_impl.GetFrame(); }           // from the corner of the widget around it
  void SetWindowRect(const CZR_Rect& frame) { m_impl.SetFrame(frame); }  // for controls that no layout places
  CZR_Rect GetScreenRect() const { return m_impl.GetScreenRect(); }

  void SetText(std::string_view text) { m_impl.SetText(text); }
  CZR_String GetText() const { return m_impl.GetText(); }
  void SetToolTip(std::string_view text) { m_impl.SetToolTip(text); }
  void SetCursor(const CZR_Cursor& cursor) { m_impl.SetCursor(cursor); }
  // Lets the user drag `content` out of a self-drawn view while a button is held. Returns when the button is released,
  // which the view is not told. True: somebody took it.
  bool StartDrag(const DragContent& content) { return m_impl.StartDrag(content); }

 protected:
  friend class CZR_Dialog;
  virtual void OnInit() {}                         // called once the widget is there
  virtual void OnAction() {}                       // clicked, chosen or moved by the user; the dialog is told next
  virtual void OnEditEnd() {}                      // typed text is complete; the dialog is told next
  virtual bool IsCommand() const { return true; }  // false: the dialog is not told of OnAction

  void TellDialog();  // sends the control's code to the dialog, as if the user had used the widget

  CZRNS_Control_Impl m_impl;

 private:
  Code m_code = 0;
  CZR_Dialog* m_dialog = nullptr;
};
