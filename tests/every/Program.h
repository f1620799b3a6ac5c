// The running program with a sample page, for the tests that go by its tables.
#pragma once

#include <sstream>

#include "core/State.h"
#include "tests/driver/Driver.h"

class Program {
 public:
  static Program& Get();  // there is one for all tests

  // Objects of the sample by their names, each list one selection; the first is all of them.
  using Selection = std::vector<std::string_view>;
  static std::span<const Selection> GetSelections();

  // The sample is the only document, and has no history.
  void OpenSample(const Selection& selection);
  void CloseAll();  // documents, without a question
  bool IsEnabled(const Command& command);

  // Of a script; gives what they print. `then` gets the answers that are left.
  std::string Run(std::string_view lines, const std::function<void()>& then = {});
  std::string Report() { return Run("report"); }
  CZR_VyrnWorkspaceDialog& GetWindow() { return m_driver.GetWindow(); }

 private:
  Program();

  std::ostringstream m_out;
  Driver m_driver{m_out};
  StateCopy m_state;  // as each sample finds it
};

// The rows that do something; ZR_COMMANDS="mObg mObu" asks for just those.
std::vector<const Command*> ZR_CommandsToTry();
std::string ZR_NameOf(const Command& command);
