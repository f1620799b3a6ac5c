/*
 * Runs small command line tools through ZR_RunProgram and checks the status and output, or that
 * nothing comes back when a program cannot start or takes too long.
 */
#include <gtest/gtest.h>

#include "core/platform/RunProgram.h"

using namespace std::chrono_literals;

TEST(RunProgram, GivesStatusAndOutput) {
  // No shell touches the arguments, so $HOME and * arrive as written. A program ended by signal 9
  // has status 128 + 9 = 137.
  const struct {
    std::vector<CZR_String> arguments;
    int status;
    std::string output;
  } cases[] = {
      {{"echo", "a; echo $HOME > b", "*"}, 0, "a; echo $HOME > b *\n"},
      {{"sh", "-c", "cat; echo wrong >&2; exit 3"}, 3, "wrong\n"},
      {{"sh", "-c", "kill -9 $$"}, 137, ""},
      {{"head", "-c", "1000000", "/dev/zero"}, 0, std::string(1000000, '\0')},  // more than a pipe holds
      {{"sh", "-c", "sleep 5 & echo left"}, 0, "left\n"},
  };
  for (const auto& [arguments, status, output] : cases) {
    const std::optional<ProgramResult> result = ZR_RunProgram(arguments, 60s);
    ASSERT_TRUE(result) << arguments.back();
    EXPECT_EQ(result->status, status) << arguments.back();
    EXPECT_TRUE(result->output == output) << arguments.back();
  }
}

TEST(RunProgram, GivesNothingForOneThatIsMissingOrLate) {
  EXPECT_FALSE(ZR_RunProgram({"no-such-program"}, 60s));
  EXPECT_FALSE(ZR_RunProgram({}, 60s));
  // The program closes its output at once but runs on, so the time limit must hold even when there
  // is nothing left to read.
  EXPECT_FALSE(ZR_RunProgram({"sh", "-c", "exec >&- 2>&-; sleep 1000"}, 1s));
}
