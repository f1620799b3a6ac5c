#include "ui/Dialog.h"

#include <spdlog/spdlog.h>

#include <algorithm>

#include "core/threads/MainQueue.h"

CZR_Dialog::~CZR_Dialog() {
  for (CZR_Control* control : m_controls) control->m_dialog = nullptr;
}

Code CZR_Dialog::DoModal(std::string_view layout) {
  if (!CreateWindow(layout)) return "not!"_code;
  return CZRNS_Dialog_Impl::RunModal(m_impl);  // whoever ended it may have deleted it
}

bool CZR_Dialog::CreateWindow(std::string_view layout) {
  m_layout = CZR_String(layout);
  if (!m_impl.LoadWindow(layout)) return false;
  OnLoaded();
  return true;
}

bool CZR_Dialog::CreateView(std::string_view layout, CZR_Dialog& parent, Code place) {
  m_layout = CZR_String(layout);
  if (!m_impl.LoadView(layout, parent.m_impl, place)) return false;
  OnLoaded();
  return true;
}

void CZR_Dialog::OnLoaded() {
  InitControls();
  SetupControls();
  UpdateControlsFromData();
}

void CZR_Dialog::EndDialog(Code result) { m_impl.End(result); }

void CZR_Dialog::After(std::chrono::milliseconds delay, std::function<void()> call) {
  ZR_AfterOnMain(delay, [alive = std::weak_ptr(m_alive), call = std::move(call)] {
    if (!alive.expired()) call();
  });
}

bool CZR_Dialog::OnCommand(Code command) {
  if (command != "ok  "_code && command != "not!"_code) return false;
  if (command == "not!"_code || UpdateDataFromControls()) EndDialog(command);
  return true;
}

bool CZR_Dialog::OnClose() {
  const std::weak_ptr alive = m_alive;
  OnCommand("not!"_code);
  return alive.expired() || !IsVisible();
}

void CZR_Dialog::AttachControls(std::initializer_list<std::pair<Code, CZR_Control*>> controls) {
  for (const auto& [code, control] : controls) {
    if (control->m_dialog) control->m_dialog->Forget(*control);
    control->m_code = code;
    control->m_dialog = this;
    m_controls.push_back(control);
    QWidget* const widget = m_impl.FindWidget(code);
    if (!widget) spdlog::warn("{} has no control '{}'", m_layout, ZR_CodeText(code));
    control->m_impl.Attach(widget, *control);
    if (widget) control->OnInit();
  }
}

CZR_Control* CZR_Dialog::FindControl(Code code) const {
  const auto found = std::ranges::find(m_controls, code, &CZR_Control::m_code);
  return found == m_controls.end() ? nullptr : *found;
}

void CZR_Dialog::OnAction(Code code) {
  const std::weak_ptr alive = m_alive;  // the control may close the dialog
  if (CZR_Control* const control = FindControl(code)) control->OnAction();
  if (!alive.expired()) OnCommand(code);
}

void CZR_Dialog::OnEdited(Code code) {
  CZR_Control* const control = FindControl(code);
  if (!control) return;
  const std::weak_ptr alive = m_alive;
  control->OnEditEnd();
  if (!alive.expired()) OnEditEnd(*control);
}

void CZR_Dialog::Forget(CZR_Control& control) {
  std::erase(m_controls, &control);
  control.m_dialog = nullptr;
}
