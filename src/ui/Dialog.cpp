/*
 * Builds windows and panes from layouts, binds controls to widgets by their codes, and passes the
 * user's actions on. All ways to open one end in Create, which loads the layout and then runs the
 * set-up hooks in a fixed order. Actions and finished edits come in by code, go to the bound
 * control first and then, where it applies, to the dialog's own handler. As such a handler may
 * delete the dialog, callers keep a weak pointer to m_alive and test it before they touch a member
 * again.
 */
#include "ui/Dialog.h"

#include <spdlog/spdlog.h>

#include <algorithm>
#include <mutex>
#include <set>

#include "core/threads/BehindJobs.h"

// A timer may fire only while its id is in `waiting`; to cancel it is to erase the id. The mutex
// is needed because After can be called from any thread.
struct CZR_Dialog::Timers {
  TimerId Start() {
    const std::lock_guard lock(mutex);
    return *waiting.insert(++last).first;
  }
  bool Stop(TimerId timer) {
    const std::lock_guard lock(mutex);
    return waiting.erase(timer) > 0;
  }
  void StopAll() {
    const std::lock_guard lock(mutex);
    waiting.clear();
  }

  BehindJobs jobs;  // from the dialog's creation on
  std::mutex mutex;
  std::set<TimerId> waiting;
  TimerId last = 0;
};

CZR_Dialog::CZR_Dialog() : m_impl(*this), m_alive(std::make_shared<Timers>()) {}

CZR_Dialog::~CZR_Dialog() {
  for (CZR_Control* control : m_controls) control->m_dialog = nullptr;
}

Code CZR_Dialog::DoModal(std::string_view layout) {
  if (!CreateModalWindow(layout)) return Answer::kCancel;
  return CZRNS_Dialog_Impl::RunModal(m_impl);  // whoever ended it may have deleted it
}

bool CZR_Dialog::CreateModalWindow(std::string_view layout) {
  return Create(layout, [&] { return m_impl.LoadWindow(layout, WindowKind::Modal); });
}

bool CZR_Dialog::CreateWindow(std::string_view layout) {
  return Create(layout, [&] { return m_impl.LoadWindow(layout, WindowKind::Modeless); });
}

bool CZR_Dialog::CreateView(std::string_view layout, CZR_Dialog& parent, Code place) {
  return Create(layout, [&] { return m_impl.LoadView(layout, parent.m_impl, place); });
}

bool CZR_Dialog::Create(std::string_view layout, const std::function<bool()>& load) {
  m_layout = CZR_String(layout);
  // The same dialog may be opened again, so each run starts with a new object.
  m_alive->jobs = BehindJobs();
  if (!load()) return false;
  InitControls();
  SetupControls();
  UpdateControlsFromData();
  m_impl.FinishSetUp();
  return true;
}

void CZR_Dialog::PlaceOnScreen(const CZR_Rect& frame) {
  constexpr long kTitleBar = 32;  // the desktop adds it above the frame
  SetWindowRect(frame);           // GetScreen then gives the screen on which the frame lies
  CZR_Rect screen = m_impl.GetScreen();
  screen.top = std::min(screen.top + kTitleBar, screen.bottom);
  // The size is cut first, so that the clamps below never get a lower bound above the upper one.
  // On a screen from 0, 0 to 1000, 800, a frame of 600 x 900 at 1500, 10 becomes 600 x 768 at 400,
  // 32.
  const long width = std::min(frame.Width(), screen.Width()), height = std::min(frame.Height(), screen.Height());
  const long left = std::clamp(frame.left, screen.left, screen.right - width);
  const long top = std::clamp(frame.top, screen.top, screen.bottom - height);
  SetWindowRect({left, top, left + width, top + height});
}

void CZR_Dialog::EndDialog(Code result) {
  m_alive->StopAll();
  m_impl.End(result);
}

CZR_Dialog::TimerId CZR_Dialog::After(std::chrono::milliseconds delay, std::function<void()> call) {
  const TimerId timer = m_alive->Start();
  ZR_AfterOnMain(delay, [this, timer, alive = std::weak_ptr(m_alive), call = std::move(call)] {
    if (alive.expired()) return;
    // The call may have to wait for a job, during which the dialog can be deleted, the timer
    // killed or the dialog ended, so all three are tested again. `alive` comes first, since the
    // other tests read members. Stop also uses up the id.
    m_alive->jobs.CallWhenFree([=, this] {
      if (!alive.expired() && m_alive->Stop(timer) && !m_impl.HasEnded()) call();
    });
  });
  return timer;
}

void CZR_Dialog::KillTimer(TimerId timer) { m_alive->Stop(timer); }

bool CZR_Dialog::OnCommand(Code command) {
  if (command != Answer::kOk && command != Answer::kCancel) return false;
  if (command == Answer::kCancel || UpdateDataFromControls()) EndDialog(command);
  return true;
}

bool CZR_Dialog::OnClose() {
  const std::weak_ptr alive = m_alive;
  OnCommand(Answer::kCancel);
  // The order matters: IsVisible must not be called on a deleted dialog.
  return alive.expired() || !IsVisible();
}

void CZR_Dialog::AttachControls(std::initializer_list<std::pair<Code, CZR_Control*>> controls) {
  for (const auto& [code, control] : controls) {
    // A control is listed in one dialog at a time, and once there, even if it is attached again.
    // Without a widget it stays listed, but its OnInit is not called.
    if (control->m_dialog) control->m_dialog->Forget(*control);
    control->m_code = code;
    control->m_dialog = this;
    m_controls.push_back(control);
    QWidget* const widget = m_impl.FindOwnWidget(code);
    if (!widget) spdlog::warn("{} has no control '{}'", m_layout, ZR_CodeText(code));
    control->m_impl.Attach(widget, *control);
    if (widget) control->OnInit();
  }
}

void CZR_Dialog::GiveUp() {
  if (!IsVisible()) return void(OnCommand(Answer::kCancel));
  After({}, [this] { OnCommand(Answer::kCancel); });
}

CZR_Control* CZR_Dialog::FindControl(Code code) const {
  const auto found = std::ranges::find(m_controls, code, &CZR_Control::m_code);
  return found == m_controls.end() ? nullptr : *found;
}

void CZR_Dialog::OnAction(Code code) {
  // While a job holds the dialog, actions are dropped, whereas OnEdited puts its work off until
  // the job is over.
  if (m_alive->jobs.IsHeld()) return;
  const std::weak_ptr alive = m_alive;  // the control may close the dialog
  CZR_Control* const control = FindControl(code);
  // Asked before OnAction, which may delete the control. A code without a control counts as a
  // command, so a plain button needs no binding.
  const bool isCommand = !control || control->IsCommand();
  if (control) control->OnAction();
  if (isCommand && !alive.expired() && !m_impl.HasEnded()) OnCommand(code);
}

void CZR_Dialog::OnEdited(Code code) {
  m_alive->jobs.CallWhenFree([this, code, alive = std::weak_ptr(m_alive)] {  // a job's window may have taken the focus
    CZR_Control* const control = alive.expired() ? nullptr : FindControl(code);
    if (!control) return;
    control->OnEditEnd();
    if (!alive.expired()) OnEditEnd(*control);
  });
}

void CZR_Dialog::Forget(CZR_Control& control) {
  std::erase(m_controls, &control);
  control.m_dialog = nullptr;
}
