#include "ui/qt/ModalRun.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QMainWindow>
#include <QTimer>
#include <QWidget>
#include <QWindow>
#include <algorithm>
#include <vector>

#include "core/threads/MainQueue.h"
#include "ui/Dialog.h"

namespace {

std::vector<ModalRun*> g_open;                 // the innermost last
std::vector<std::function<void()>> g_waiting;  // what runs once no dialog is open
std::function<void()> g_whenClosed;

// Dialogs are open inside each other's event loops: the innermost closes first, then the next one.
void CloseNext() {
  if (!g_whenClosed) return;
  if (g_open.empty()) return std::exchange(g_whenClosed, nullptr)();
  ModalRun* const innermost = g_open.back();
  const bool closes = innermost->Cancel();
  if (!closes) g_whenClosed = nullptr;
}

// Another window may have opened since this was posted.
void RunWaiting() {
  while (g_open.empty() && !g_waiting.empty()) {
    const std::function<void()> next = std::move(g_waiting.front());
    g_waiting.erase(g_waiting.begin());
    next();
  }
}

// On a busy machine, the desktop may show a window only after it has closed. Qt would take the keyboard for it then.
// And as long as a closed window counts as the one with the keyboard, Qt does not ask the desktop for it.
void ForgetClosed(const QWidget* window) {
  if (window && !window->isVisible() && window->windowHandle()) window->windowHandle()->destroy();
}

// When a message closes together with its dialog, the desktop gives the keyboard to nobody: the dialog is going, and
// the window behind still counts as blocked by it. So that window asks for it, unless the user is in another program.
void AskForKeyboard(QWidget* window) {
  if (!window || !window->isVisible() || QGuiApplication::applicationState() != Qt::ApplicationActive) return;
  window->activateWindow();
}

}  // namespace

void ZR_AfterModals(std::function<void()> then) {
  g_waiting.push_back(std::move(then));
  if (g_open.empty()) RunWaiting();
}

void ZR_CloseModals(std::function<void()> then) {
  const bool underWay = g_whenClosed != nullptr;
  g_whenClosed = std::move(then);
  if (!underWay) CloseNext();
}

Code ModalRun::Run(std::chrono::milliseconds delay, const std::function<void()>& show) {
  if (m_ended) return m_result;
  g_open.push_back(this);
  QAbstractEventDispatcher::instance()->wakeUp();  // or what was posted before may wait
  if (delay.count() > 0) {
    QTimer::singleShot(delay, &m_loop, &QEventLoop::quit);
    m_loop.exec(QEventLoop::ExcludeUserInputEvents);
  }
  if (!m_ended) {
    if (show) show();
    const QPointer<QWidget> shown = QApplication::activeModalWidget();
    m_loop.exec();
    ForgetClosed(shown);
    AskForKeyboard(m_behind);
  }
  std::erase(g_open, this);
  if (g_whenClosed) ZR_PostToMain(CloseNext);
  if (!g_waiting.empty()) ZR_PostToMain(RunWaiting);
  return m_result;
}

void ModalRun::End(Code result) {
  m_result = result;
  m_ended = true;
  m_loop.exit();
}

QWidget* ZR_FrontWindow() {
  QWidget* window = QApplication::activeWindow();
  // A window that has just closed is still the active one: take its owner.
  while (window && !window->isVisible()) window = window->parentWidget() ? window->parentWidget()->window() : nullptr;
  if (!window) window = QApplication::activeModalWidget();
  if (window) return window;
  // The desktop is between two windows, or another program is in front.
  for (QWidget* const top : QApplication::topLevelWidgets())
    if (top->isVisible() && qobject_cast<QMainWindow*>(top)) return top;
  return nullptr;
}
