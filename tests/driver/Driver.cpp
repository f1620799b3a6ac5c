#include "tests/driver/Driver.h"

#include <spdlog/sinks/base_sink.h>
#include <spdlog/spdlog.h>

#include <QFileDialog>
#include <QMenu>
#include <QTest>
#include <algorithm>
#include <iomanip>
#include <sstream>

#include "core/platform/Platform.h"
#include "core/settings/groups/WindowSettings.h"
#include "core/text/Numbers.h"
#include "core/threads/Job.h"
#include "tests/driver/Disk.h"
#include "tests/driver/Widgets.h"

namespace {

// Words with spaces in them stand in quotes; "~/" is the home of this run; "# " starts a comment.
Words Split(std::string_view line) {
  Words words;
  if (line.starts_with('#')) return words;
  std::istringstream rest{std::string(line)};
  for (std::string word; rest >> std::quoted(word) && word != "#";) {
    if (word.starts_with("~/")) word.replace(0, 1, qgetenv("HOME").toStdString());
    words.emplace_back(word);
  }
  return words;
}

// Until nothing is left that the last command has set going.
void Settle() {
  for (int i = 0; i < 5; ++i) {
    QApplication::sendPostedEvents();
    QApplication::processEvents();
  }
}

// The program only logs that a layout lacks a control or an icon, or that undo has lost an object.
class LoggedFaults : public spdlog::sinks::base_sink<std::mutex> {
 public:
  explicit LoggedFaults(std::ostream& out) : m_out(out) {}

 private:
  void sink_it_(const spdlog::details::log_msg& message) override {
    const CZR_String text(std::string_view(message.payload.data(), message.payload.size()));
    if (text.Contains(" has no control ") || text.starts_with("The icon ") || text.Contains("undo cannot"))
      m_out << "fault: " << text << "\n";
  }
  void flush_() override {}

  std::ostream& m_out;
};

void GiveAnswer(QWidget& window, Code answer) {
  auto* const files = qobject_cast<QFileDialog*>(&window);
  if (files && answer == "ok  "_code) return static_cast<QDialog*>(files)->accept();
  if (answer != "not!"_code && ZR_ClickControl(ZR_FindControl(&window, answer))) return;
  QTest::keyClick(window.focusWidget() ? window.focusWidget() : &window, Qt::Key_Escape);
}

}  // namespace

Code ZR_ReadCode(std::string_view text) {
  if (!text.empty() && ZR_IsDigits(text)) return Code(ZR_StringToULong(text));
  Code code = 0;
  for (std::size_t i = 0; i < 4; ++i) code = code << 8 | (i < text.size() ? std::uint8_t(text[i]) : ' ');
  return code;
}

Driver::Driver(std::ostream& out) : m_out(out), m_program([this] { m_hasEnded = true; }) {
  ZR_Platform().messageBox = [this](const CZR_MessageBox& box) { return AnswerMessage(box); };
  ZR_Platform().openUrl = [this](std::string_view address) { return bool(m_out << "address " << address << "\n"); };
  QObject::connect(&m_watch, &QTimer::timeout, [this] { Watch(); });
  m_watch.start(2);
  if (!m_program.Start()) return;
  ZR_Settings<WindowSettings>().lstwnd_shape_sh = false;  // the library would take the keys
  GetWindow().SetWindowRect({0, 0, 1280, 900});           // whatever the screen: the mat has room beside the side bar
  spdlog::default_logger()->sinks().push_back(std::make_shared<LoggedFaults>(out));
  Settle();
}

bool Driver::RunLine(std::string_view line) {
  Words words = Split(line);
  if (words.empty()) return true;
  const auto commands = ZR_DriverCommands();
  const auto command = std::ranges::find(commands, std::string_view(words.front()), &DriverCommand::name);
  words.erase(words.begin());
  if (command == commands.end() || command->words != words.size()) {
    m_out << "This is no command with its arguments: " << line << "\n";
    return false;
  }
  if (command->step) {
    m_steps.push_back(
        {CZR_String(line), [=, this, step = command->step](QWidget* dialog) { return step(*this, dialog, words); }});
    return true;
  }
  m_times.Begin();
  if (command->name != "answer") RunSteps(std::exchange(m_steps, {}), nullptr);
  if (!command->run(*this, words)) m_out << "failed: " << line << "\n";
  Settle();
  for (const std::string& file : ZR_TakeFrozen()) m_out << "fault: the windows stand still for " << file << "\n";
  m_times.End(line);
  return true;
}

void Driver::RunSteps(const std::vector<Step>& steps, QWidget* dialog) {
  const QPointer<QWidget> alive(dialog);
  for (const Step& step : steps) {
    const bool hasClosed = dialog && (!alive || !alive->isVisible());
    if (hasClosed || !step.run(dialog)) m_out << "failed: " << step.line << "\n";
    Settle();
  }
}

void Driver::Quit() {
  if (m_hasEnded) return;
  RunSteps(std::exchange(m_steps, {}), nullptr);
  m_answers.clear();
  m_unanswered = "No!!"_code;  // nothing is saved
  m_program.Quit();
  Settle();
}

Driver::Answer Driver::TakeAnswer() {
  if (m_answers.empty()) return {m_unanswered};
  Answer answer = std::move(m_answers.front());
  m_answers.pop_front();
  return answer;
}

Code Driver::AnswerMessage(const CZR_MessageBox& box) {
  const Code answer = TakeAnswer().code;
  CZR_String text = box.text;
  text.ReplaceAll(qgetenv("HOME").toStdString(), "~");  // another one in each run
  m_out << "message \"" << text << "\": " << ZR_CodeText(answer) << "\n";
  return answer;
}

// A timer does not fire again while it is served: the answer is given from outside it.
void Driver::Watch() {
  auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
  if (menu) return AnswerMenu(*menu);
  QWidget* const window = QApplication::activeModalWidget();
  if (window && ZR_IsJobRunning()) return ZR_IsDiskHanging() ? CancelJob(*window) : ConfirmEndOfCut(*window);
  if (!window || std::ranges::count(m_served, window) > 0) return;
  m_served.push_back(window);
  QTimer::singleShot(0, &m_watch, [this, window, alive = QPointer(window)] {
    AnswerDialog(alive);
    std::erase(m_served, window);
  });
}

// A job on a serial line waits for the user to say that the cutter has stopped.
void Driver::ConfirmEndOfCut(QWidget& progress) {
  QWidget* const done = ZR_FindControl(&progress, "bDon"_code);
  if (done && done->isVisible() && ZR_ClickControl(done)) m_out << "progress: bDon\n";
}

// Nobody waits for a disk that will not answer.
void Driver::CancelJob(QWidget& progress) {
  QWidget* const cancel = ZR_FindControl(&progress, "not!"_code);
  if (cancel && cancel->isVisible() && ZR_ClickControl(cancel))
    m_out << "progress \"" << progress.windowTitle().toStdString() << "\": not!\n";
}

void Driver::AnswerMenu(QMenu& menu) {
  const Code answer = TakeAnswer().code;
  m_out << "menu: " << ZR_CodeText(answer) << "\n";
  for (QAction* const item : menu.actions()) {
    if (item->data().toUInt() != answer) continue;
    menu.setActiveAction(item);
    return QTest::keyClick(&menu, Qt::Key_Return);
  }
  menu.close();
}

// What the window before a job asks.
void Driver::TellDoubts(QWidget& window) {
  for (Code row = 0; const QWidget* const text = ZR_FindControl(&window, "sDb0"_code + row); ++row) {
    if (!text->isVisible()) break;
    m_out << "doubt \"" << text->property("text").toString().toStdString() << "\"\n";
  }
}

void Driver::AnswerDialog(const QPointer<QWidget>& window) {
  Settle();
  if (!window || !window->isVisible() || ZR_IsJobRunning()) return;
  const Answer answer = TakeAnswer();
  TellDoubts(*window);
  m_out << "dialog \"" << window->windowTitle().toStdString() << "\": " << ZR_CodeText(answer.code) << "\n";
  RunSteps(answer.steps, window);
  if (!window || !window->isVisible()) return;
  if (!qobject_cast<QFileDialog*>(window)) {
    for (const std::string& fault : ZR_InspectWindow(*window)) m_out << "fault: " << fault << "\n";
    ZR_LeavePicture(*window, window->objectName().toStdString());
  }
  const bool isLast = answer.code == m_unanswered && m_answers.empty();
  GiveAnswer(*window, answer.code);
  if (!isLast || !window || !window->isVisible()) return;
  m_out << "fault: " << window->objectName().toStdString() << " does not close by Escape\n";
  window->close();
}
