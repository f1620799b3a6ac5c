// Every window, dialog and pane: its controls are members, its layout a file named after its controller class.
#pragma once

#include <chrono>
#include <initializer_list>
#include <utility>
#include <vector>

#include "ui/Control.h"

// A window belongs to the one in front when it opens.
class CZR_Dialog {
 public:
  CZR_Dialog() : m_impl(*this) {}
  CZR_Dialog(const CZR_Dialog&) = delete;
  CZR_Dialog& operator=(const CZR_Dialog&) = delete;
  virtual ~CZR_Dialog();

  Code DoModal(std::string_view layout);  // the code that ended it; may run again
  bool CreateWindow(std::string_view layout);
  // A pane of another dialog: fills the widget of that code, or follows the parent's own controls.
  bool CreateView(std::string_view layout, CZR_Dialog& parent, Code place = 0);
  void EndDialog(Code result);

  void Show(bool shown) { m_impl.Show(shown); }
  bool IsVisible() const { return m_impl.IsVisible(); }
  void BringToFront() { m_impl.BringToFront(); }
  void SetTitle(std::string_view title) { m_impl.SetTitle(title); }
  void Enable(bool enabled) { m_impl.Enable(enabled); }
  CZR_Rect GetWindowRect() const { return m_impl.GetFrame(); }
  void SetWindowRect(const CZR_Rect& frame) { m_impl.SetFrame(frame); }
  void After(std::chrono::milliseconds delay, std::function<void()> call);  // dropped with the dialog

  CZRNS_Dialog_Impl& GetNative() { return m_impl; }

  virtual bool OnCommand(Code command);  // true: served. The base serves "ok  " and "not!"
  virtual void OnTypingDone() {}         // Return or Escape, where nothing else in a main window has a use for it
  virtual bool OnClose();                // Escape and the close box: the command "not!"; false: it stays open

 protected:
  friend class CZR_Control;
  friend class CZRNS_Dialog_Impl;
  void AttachControls(std::initializer_list<std::pair<Code, CZR_Control*>> controls);
  virtual void InitControls() {}  // attaches them; then SetupControls, then UpdateControlsFromData
  virtual void SetupControls() {}
  virtual void UpdateControlsFromData() {}
  virtual bool UpdateDataFromControls() { return true; }  // false keeps the dialog open
  virtual void OnEditEnd(CZR_Control&) {}
  virtual void OnSize(long /*width*/, long /*height*/) {}

  CZRNS_Dialog_Impl m_impl;

 private:
  CZR_Control* FindControl(Code code) const;
  void OnLoaded();
  void OnAction(Code code);  // of the widget with that code, bound to a control or not
  void OnEdited(Code code);
  void Forget(CZR_Control& control);

  CZR_String m_layout{};
  std::vector<CZR_Control*> m_controls;
  std::shared_ptr<bool> m_alive = std::make_shared<bool>(true);  // what waits in After asks it
};

// For quitting: cancels the modal windows that are open, from the innermost out, and then calls. A job is over before
// its window goes. Where the user keeps a window open, the call is dropped.
void ZR_CloseModals(std::function<void()> then);

// For what comes from outside while the user answers a window, or a job runs: as soon as none is open.
void ZR_AfterModals(std::function<void()> then);
