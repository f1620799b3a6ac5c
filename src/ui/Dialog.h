// Every window, dialog and pane: its controls are members, its layout a file named after its controller class.
#pragma once

#include <chrono>
#include <initializer_list>
#include <utility>
#include <vector>

#include "ui/controls/Control.h"

// A modal window belongs to the one in front when it opens, any other to the main window.
class CZR_Dialog {
 public:
  using TimerId = unsigned long;

  CZR_Dialog();
  CZR_Dialog(const CZR_Dialog&) = delete;
  CZR_Dialog& operator=(const CZR_Dialog&) = delete;
  virtual ~CZR_Dialog();

  Code DoModal(std::string_view layout);  // the code that ended it, also during its set-up; may run again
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
  void PlaceOnScreen(const CZR_Rect& frame);  // in reach, also if its screen has gone or has become smaller

  // Calls once, unless it is killed or the dialog ends before. From any thread. No timer is 0.
  TimerId After(std::chrono::milliseconds delay, std::function<void()> call);
  void KillTimer(TimerId timer);

  CZRNS_Dialog_Impl& GetNative() { return m_impl; }

  virtual bool OnCommand(Code command);  // true: served. The base serves "ok  " and "not!"
  virtual void OnTypingDone() {}         // Return or Escape, where nothing else in a main window has a use for it
  virtual bool OnClose();                // Escape and the close box: the command "not!"; false: it stays open

 protected:
  friend class CZR_Control;
  friend class CZRNS_Dialog_Impl;
  bool CreateModalWindow(std::string_view layout);  // for those who run it themselves
  void AttachControls(std::initializer_list<std::pair<Code, CZR_Control*>> controls);
  virtual void InitControls() {}  // attaches them; then SetupControls, then UpdateControlsFromData
  virtual void SetupControls() {}
  virtual void UpdateControlsFromData() {}
  virtual bool UpdateDataFromControls() { return true; }  // false keeps the dialog open
  virtual void OnEditEnd(CZR_Control&) {}
  virtual void OnSize(long /*width*/, long /*height*/) {}  // only after the set-up

  CZRNS_Dialog_Impl m_impl;

 private:
  struct Timers;
  CZR_Control* FindControl(Code code) const;
  bool Create(std::string_view layout, const std::function<bool()>& load);
  void OnAction(Code code);  // of the widget with that code, bound to a control or not
  void OnEdited(Code code);
  void Forget(CZR_Control& control);

  CZR_String m_layout{};
  std::vector<CZR_Control*> m_controls;
  const std::shared_ptr<Timers> m_alive;  // goes with the dialog: whoever may outlive it asks
};

// For quitting: cancels the modal windows that are open, from the innermost out, and then calls. A job is over before
// its window goes. Where the user keeps a window open, the call is dropped.
void ZR_CloseModals(std::function<void()> then);

// For what comes from outside while the user answers a window, or a job runs: as soon as none is open.
void ZR_AfterModals(std::function<void()> then);
