// The real program, headless, steered by a script: a line a command.
#pragma once

#include <QTimer>
#include <deque>
#include <span>
#include <vector>

#include "app/start/AppDelegate.h"
#include "core/MessageBox.h"

using Words = std::vector<CZR_String>;

class Driver {
 public:
  Driver();

  // A command that fails says so and the script goes on. False: the line is no command.
  bool RunLine(std::string_view line);
  bool HasEnded() const { return m_hasEnded; }
  void Quit();

  AppDelegate& GetProgram() { return m_program; }
  CZR_VyrnWorkspaceDialog& GetWindow() { return m_program.GetWindow(); }
  void AddAnswer(Code code) { m_answers.push_back(code); }

 private:
  Code AnswerMessage(const CZR_MessageBox& box);
  void AnswerDialog();
  Code TakeAnswer();

  AppDelegate m_program;
  std::deque<Code> m_answers{};     // of the next message boxes and dialogs
  Code m_unanswered = "not!"_code;  // what the others get
  QTimer m_watch{};
  bool m_hasEnded = false;
};

struct DriverCommand {
  std::string_view name;
  std::size_t words;  // behind the name
  bool (*run)(Driver& driver, const Words& words);
};
std::span<const DriverCommand> ZR_DriverCommands();

Code ZR_ReadCode(std::string_view text);  // four characters, of which spaces may
                                          // be missing at the end, or a number
