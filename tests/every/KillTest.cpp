// The program is killed at random moments of a long edit. ZR_KILLS=200 asks for more than the usual few.
#include <gtest/gtest.h>

#include <QApplication>
#include <QProcess>
#include <QTemporaryDir>
#include <iostream>
#include <random>
#include <thread>

#include "core/text/Numbers.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/VyrnAutosave.h"
#include "tests/every/Expectations.h"
#include "tests/every/Program.h"

namespace {

// Each is one edit at the most.
constexpr const char* kEdits[] = {
    "command sall\nsection 1\nclick bNdr\nsection 1",
    "command sall\nsection 1\nclick bRcw\nsection 1",
    "command sall\ncommand mObg",
    "command undV",
    "command undV",
    "command redV",
    "tool 21\npress 7 7\ndrag 8 8\nrelease 8 8\ntool 0",
    "set cFil 1\nanswer ok\ncommand mOrh",
    "tool 22\npress 9 7\ndrag 10 8\nrelease 10 8\ntool 0",
    "set uMyb 0\nset rViw 0\nset lvTh 0\nanswer ok\ncommand mFpt",
    "tool 2\npress 1 10\nrelease 1 10\ntype a\ntool 0",
    "command sall\nsection 1\nclick bFlh\nsection 1",
    "command undV",
};
constexpr long kSteps = 3 * std::ssize(kEdits);
constexpr char kBegin = 2, kEnd = 3;  // around each state in its output
constexpr const char* kStepsWanted = "ZR_STEPS_WANTED";

std::string Describe(const CZR_VyrnDocument& document) { return ZR_ReportDocument(document, ReportIds::Hidden); }

// The states that this test has told of, after that many and a moment more.
enum class By { Us, NextStart };  // who looks at what is left
std::vector<std::string> RunAndKill(const char* test, By recovers, const QTemporaryDir& home, long edits,
                                    std::chrono::microseconds more) {
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("HOME", home.path());
  environment.insert("XDG_CONFIG_HOME", home.filePath("config"));
  if (recovers == By::NextStart) environment.insert("XDG_STATE_HOME", home.filePath("state"));
  environment.insert(kStepsWanted, QString::number(edits));
  for (const char* const part : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"})
    environment.remove(part);  // it has one test
  QProcess program;
  program.setProcessEnvironment(environment);
  program.start(QApplication::applicationFilePath(),
                {QString("--gtest_filter=*") + test, "--gtest_also_run_disabled_tests"});
  QByteArray output;
  while (output.count(kEnd) < edits && program.waitForReadyRead(120000)) output += program.readAllStandardOutput();
  std::this_thread::sleep_for(more);
  program.kill();
  program.waitForFinished();
  std::vector<std::string> states;
  for (const QByteArray& each : (output + program.readAllStandardOutput()).split(kEnd)) {
    states.push_back(each.mid(each.lastIndexOf(kBegin) + 1).toStdString());
  }
  states.pop_back();
  return states;
}

void Tell(const std::string& state) { std::cout << kBegin << state << kEnd << std::flush; }

// A decal as somebody makes one, from the first letter to the cutter.
constexpr const char* kDecal[] = {
    "tool 2\npress 2 4\nrelease 2 4\ntype Amelia\ntool 0",
    "command mRu3",
    "set file \"~/Amelia's decal\"\nanswer ok\ncommand save",
    "command sall\ncommand mNun",
    "set eSiz 3\nanswer ok\ncommand mOsh",
    "set eCol 2\nanswer ok\ncommand mOTl",
    "set mCmp KOV\nset mMod \"Ostrel\"\nclick bAdd\nanswer ok\ncommand mCut",
    "set mCnT \"Serial (COM)\"\nanswer not!\ncommand mCut",
    "command save",
    "command sall\nsection 1\nclick bNdr\nsection 1",
};

std::string DescribeDecal(CZR_VyrnWorkspaceDialog& window) {
  const CZR_VyrnDocument& document = *window.GetDocument();
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return ZR_FormatText("“%s” in “%s”, unit %d, tiles %d, cutter %s on port %d\n", document.GetName(),
                       document.GetFilePath().GetFilename(), document.displayUnit,
                       document.GetCurrentPage()->tiling.tiles.size(), cutter ? cutter->GetModelName() : "none",
                       cutter ? int(cutter->GetSettings().portKind) : -1) +
         Describe(document);
}

}  // namespace

TEST(Killed, DISABLED_MakesADecalUntilItIs) {
  Program& program = Program::Get();
  program.CloseAll();
  program.GetWindow().NewDocument();
  // It is killed while it waits: on a busy machine the next step would otherwise be done before that.
  for (const char* const step : std::span(kDecal).first(std::size_t(qEnvironmentVariableIntValue(kStepsWanted)))) {
    const std::string said = program.Run(step);
    ASSERT_EQ(said.find("failed"), said.npos) << said;
    Tell(DescribeDecal(program.GetWindow()));
  }
  std::this_thread::sleep_for(std::chrono::minutes(1));
}

TEST(Killed, DISABLED_StartsAgainUntilItIs) {
  Program& program = Program::Get();
  program.CloseAll();
  program.Run("keys uThb \"Right Return\"\nanswer not!\ncommand bRec");
  Tell(program.GetWindow().GetDocument() ? DescribeDecal(program.GetWindow()) : "nothing");
  std::this_thread::sleep_for(std::chrono::minutes(1));
}

TEST(Killed, TheNextStartGoesOnWhereverItWas) {
  for (long steps = 1; steps <= std::ssize(kDecal); ++steps) {
    const QTemporaryDir home;
    const std::vector<std::string> told = RunAndKill("MakesADecalUntilItIs", By::NextStart, home, steps, {});
    ASSERT_EQ(std::ssize(told), steps);
    const std::vector<std::string> next = RunAndKill("StartsAgainUntilItIs", By::NextStart, home, 1, {});
    ASSERT_EQ(next.size(), 1u);
    EXPECT_TRUE(AreAlike(told.back(), next.front(), kFilesRound)) << "after " << kDecal[steps - 1];
  }
}

TEST(Killed, DISABLED_EditsUntilItIs) {
  Program& program = Program::Get();
  program.OpenSample(Program::GetSelections().front());
  for (long step = 0; step < kSteps; ++step) {
    const std::string said = program.Run(kEdits[step % std::ssize(kEdits)]);
    ASSERT_EQ(said.find("failed"), said.npos) << said;
    Tell(Describe(*program.GetWindow().GetDocument()));
  }
  std::this_thread::sleep_for(std::chrono::minutes(1));
}

TEST(Killed, EveryFinishedEditIsRecovered) {
  Program::Get();  // it reads pages
  const char* const wanted = std::getenv("ZR_KILLS");
  const QTemporaryDir home;
  std::mt19937 random(7);
  std::vector<std::string> states;  // of the first run, which does them all
  for (long run = 0; run < (wanted ? ZR_StringToLong(wanted) : 3); ++run) {
    const std::vector<std::string> told =
        RunAndKill("EditsUntilItIs", By::Us, home, run == 0 ? kSteps : long(random() % kSteps) + 1,
                   std::chrono::microseconds(random() % 30000));
    if (run == 0) states = told;
    ASSERT_EQ(std::ssize(states), kSteps);
    ASSERT_FALSE(told.empty());
    const CZR_PathList folders = CZR_VyrnAutosave::FindRecoverable();
    ASSERT_EQ(folders.size(), 1u);
    CZR_VyrnDocument document;
    ASSERT_TRUE(CZR_VyrnAutosave::RebuildDocument(document, folders.front()));
    const std::string recovered = Describe(document);
    const bool hasNextEdit = told.size() < states.size() && recovered == states[told.size()];
    EXPECT_EQ(recovered, hasNextEdit ? recovered : told.back()) << "after " << told.size() << " edits";
    ZR_DeleteUndoFolder(folders.front());
  }
}
