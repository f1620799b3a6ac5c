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
  // These two give false if the layout cannot be loaded, of which the user was told.
  bool CreateWindow(std::string_view layout);
  // Makes the dialog a pane of another one. It fills the parent's widget with the code `place`; 0: it follows
  // the parent's own controls.
  bool CreateView(std::string_view layout, CZR_Dialog& parent, Code place = 0);
  void EndDialog(Code result);

  void Show(bool shown) { m_impl.Show(shown); }
  bool IsVisible() const { return m_impl.IsVisible(); }
  void BringToFront() { m_impl.BringToFront(); }
  void SetTitle(std::string_view title) { m_impl.SetTitle(title); }
  void Enable(bool enabled) { m_impl.Enable(enabled); }
  CZR_Rect GetWindowRect() const { return m_impl.GetFrame(); }
  void SetWindowRect(const CZR_Rect& frame) { m_impl.SetFrame(frame); }
  void PlaceOnScreen(const CZR_Rect& frame);  // moves the frame into reach if its screen has gone or has become smaller

  // Calls once, unless the timer is killed or the dialog ends before. From any thread. 0 is no timer's id.
  TimerId After(std::chrono::milliseconds delay, std::function<void()> call);
  void KillTimer(TimerId timer);

  CZRNS_Dialog_Impl& GetNative() { return m_impl; }

  virtual bool OnCommand(Code command);  // true: the command was served. The base serves "ok  " and "not!"
  virtual void OnTypingDone() {}  // Return or Escape in the main window, where nothing else has a use for the key
  virtual bool OnClose();         // Escape or the close box; sends the command "not!". False: the window stays open

 protected:
  friend class CZR_Control;
  friend class CZRNS_Dialog_Impl;
  bool CreateModalWindow(std::string_view layout);  // for progress windows, which their job shows and ends
  void AttachControls(std::initializer_list<std::pair<Code, CZR_Control*>> controls);
  // Cancels the dialog from within its own work. An open window closes once that is over. One that is still being made
  // does not open: if it closed at once, the desktop would leave the keyboard with it.
  void GiveUp();
  // Called in this order when the window is made.
  virtual void InitControls() {}   // attaches the controls
  virtual void SetupControls() {}  // fills lists and sets ranges; once all are attached, also by derived classes
  virtual void UpdateControlsFromData() {}                // shows the values; also called whenever they have changed
  virtual bool UpdateDataFromControls() { return true; }  // false keeps the dialog open
  virtual void OnEditEnd(CZR_Control&) {}
  virtual void OnSize(long /*width*/, long /*height*/) {}  // not called during the set-up

  CZRNS_Dialog_Impl m_impl;

 private:
  struct Timers;
  CZR_Control* FindControl(Code code) const;
  bool Create(std::string_view layout, const std::function<bool()>& load);
  void OnAction(Code code);  // the user has used the widget with that code, bound to a control or not
  void OnEdited(Code code);
  void Forget(CZR_Control& control);

  CZR_String m_layout{};
  std::vector<CZR_Control*> m_controls;
  const std::shared_ptr<Timers> m_alive;  // expires with the dialog, for timers and calls that may outlive it
};

// For quitting: cancels the open modal windows, from the innermost out, and then calls `then`. A job's window waits
// until the job is over. If the user keeps a window open, `then` is dropped.
void ZR_CloseModals(std::function<void()> then);

// Calls `then` as soon as no modal window is open: for files that another program sends while the
// user answers a question.
void ZR_AfterModals(std::function<void()> then);
