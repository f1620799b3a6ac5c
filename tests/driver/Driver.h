// The real program, headless, steered by a script: a line a command.
//
// Sets, clicks and pictures wait: an answer takes them into its dialog, any other command has them done in the windows
// that are open. Whatever dialog opens is inspected, and what is wrong with it is printed as "fault: …".
#pragma once

#include <QPointer>
#include <QTimer>
#include <deque>
#include <ostream>
#include <span>
#include <vector>

#include "app/start/AppDelegate.h"
#include "core/MessageBox.h"
#include "tests/driver/Times.h"

class QMenu;

using Words = std::vector<CZR_String>;

class Driver {
 public:
  explicit Driver(std::ostream& out);

  // A command that fails says so and the script goes on. False: the line is no command.
  bool RunLine(std::string_view line);
  bool HasEnded() const { return m_hasEnded; }
  void Quit();

  CZR_VyrnWorkspaceDialog& GetWindow() { return m_program.GetWindow(); }
  std::ostream& Out() { return m_out; }
  void AddAnswer(Code code) { m_answers.push_back({code, std::exchange(m_steps, {})}); }
  bool HasStepsForDialog() const { return !m_answers.empty() && !m_answers.front().steps.empty(); }
  void DropAnswers() { m_answers.clear(); }

 private:
  struct Step {
    CZR_String line;
    std::function<bool(QWidget* dialog)> run;
  };
  struct Answer {
    Code code;
    std::vector<Step> steps{};
  };

  void RunSteps(const std::vector<Step>& steps, QWidget* dialog);
  Answer TakeAnswer();
  Code AnswerMessage(const CZR_MessageBox& box);
  void Watch();
  void ConfirmEndOfCut(QWidget& progress);
  void CancelJob(QWidget& progress);
  void AnswerMenu(QMenu& menu);
  void TellDoubts(QWidget& window);
  void AnswerDialog(const QPointer<QWidget>& window);

  std::ostream& m_out;
  AppDelegate m_program;
  std::vector<Step> m_steps{};
  std::deque<Answer> m_answers{};    // of the next message boxes, menus and dialogs
  Code m_unanswered = "not!"_code;   // what the others get
  std::vector<QWidget*> m_served{};  // being answered: they may open others meanwhile
  QTimer m_watch{};
  Times m_times{};
  bool m_hasEnded = false;
};

struct DriverCommand {
  std::string_view name;
  std::size_t words;  // behind the name
  bool (*run)(Driver& driver, const Words& words);
  bool (*step)(Driver& driver, QWidget* dialog, const Words& words) = nullptr;  // instead, of those that wait
};
std::span<const DriverCommand> ZR_DriverCommands();

Code ZR_ReadCode(std::string_view text);  // four characters, of which spaces may be missing at the end, or a number
