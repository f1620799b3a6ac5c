#include "tests/driver/Driver.h"

#include <QAbstractButton>
#include <QTemporaryDir>
#include <algorithm>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <sstream>

#include "core/platform/Platform.h"
#include "core/text/Numbers.h"
#include "ui/qt/Application.h"
#include "ui/qt/ControlPeers.h"

namespace {

// Words with spaces in them stand in quotes; "~/" is the home of this run.
Words Split(std::string_view line) {
  Words words;
  std::istringstream rest{std::string(line)};
  for (std::string word; rest >> std::quoted(word);) {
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

bool IsWaitWindow(const QWidget& window) {
  return window.objectName() == "CZRNS_PleaseWaitWindowController" ||
         window.objectName() == "CZRNS_VyrnProgressWindowController";
}

}  // namespace

Code ZR_ReadCode(std::string_view text) {
  if (!text.empty() && ZR_IsDigits(text)) return Code(ZR_StringToULong(text));
  Code code = 0;
  for (std::size_t i = 0; i < 4; ++i) code = code << 8 | (i < text.size() ? std::uint8_t(text[i]) : ' ');
  return code;
}

Driver::Driver() : m_program([this] { m_hasEnded = true; }) {
  ZR_Platform().messageBox = [this](const CZR_MessageBox& box) { return AnswerMessage(box); };
  QObject::connect(&m_watch, &QTimer::timeout, [this] { AnswerDialog(); });
  m_watch.start(20);
  if (m_program.Start()) Settle();
}

bool Driver::RunLine(std::string_view line) {
  Words words = Split(line.substr(0, line.find('#')));
  if (words.empty()) return true;
  const auto commands = ZR_DriverCommands();
  const auto command = std::ranges::find(commands, std::string_view(words.front()), &DriverCommand::name);
  words.erase(words.begin());
  if (command == commands.end() || command->words != words.size()) {
    std::cerr << "This is no command with its arguments: " << line << "\n";
    return false;
  }
  if (!command->run(*this, words)) std::cout << "failed: " << line << "\n";
  Settle();
  return true;
}

void Driver::Quit() {
  if (m_hasEnded) return;
  m_answers.clear();
  m_unanswered = "No!!"_code;  // nothing is saved
  m_program.Quit();
  Settle();
}

Code Driver::TakeAnswer() {
  if (m_answers.empty()) return m_unanswered;
  const Code answer = m_answers.front();
  m_answers.pop_front();
  return answer;
}

Code Driver::AnswerMessage(const CZR_MessageBox& box) {
  const Code answer = TakeAnswer();
  CZR_String text = box.text;
  text.ReplaceAll(qgetenv("HOME").toStdString(), "~");  // another one in each run
  std::cout << "message \"" << text << "\": " << ZR_CodeText(answer) << "\n";
  return answer;
}

void Driver::AnswerDialog() {
  QWidget* const window = QApplication::activeModalWidget();
  if (!window || IsWaitWindow(*window)) return;
  const Code answer = TakeAnswer();
  std::cout << "dialog \"" << window->windowTitle().toStdString() << "\": " << ZR_CodeText(answer) << "\n";
  for (auto* const button : window->findChildren<QAbstractButton*>())
    if (ZR_CodeOf(*button) == answer) return button->click();
  window->close();
}

int main(int argc, char** argv) {
  if (argc != 2) {
    std::cerr << "Usage: driver SCRIPT\n";
    return 2;
  }
  // As a new user, whose home goes away with the run.
  const QTemporaryDir home;
  qputenv("HOME", home.path().toUtf8());
  for (const char* folder : {"CONFIG", "DATA", "STATE", "CACHE"})
    qputenv((std::string("XDG_") + folder + "_HOME").c_str(), home.filePath(folder).toUtf8());
  if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");

  Application application(argc, argv);
  Driver driver;
  std::ifstream script(argv[1]);
  bool succeeded = script.is_open();
  for (std::string line; succeeded && !driver.HasEnded() && std::getline(script, line);)
    succeeded = driver.RunLine(line);
  driver.Quit();
  return succeeded && driver.HasEnded() ? 0 : 1;
}
