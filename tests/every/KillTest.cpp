// The program is killed at random moments of a long edit. ZR_KILLS=200 asks for more than the usual few.
#include <gtest/gtest.h>

#include <QApplication>
#include <QProcess>
#include <QTemporaryDir>
#include <iostream>
#include <random>
#include <thread>

#include "core/text/Numbers.h"
#include "document/Report.h"
#include "document/VyrnDocument.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/VyrnAutosave.h"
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

std::string Describe(const CZR_VyrnDocument& document) { return ZR_ReportDocument(document, ReportIds::Hidden); }

// The states that it has told of, after that many edits and a moment more.
std::vector<std::string> RunAndKill(const QTemporaryDir& home, long edits, std::chrono::microseconds more) {
  QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
  environment.insert("HOME", home.path());
  QProcess program;
  program.setProcessEnvironment(environment);
  program.start(QApplication::applicationFilePath(),
                {"--gtest_filter=*EditsUntilItIs", "--gtest_also_run_disabled_tests"});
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

}  // namespace

TEST(Killed, DISABLED_EditsUntilItIs) {
  Program& program = Program::Get();
  program.OpenSample(Program::GetSelections().front());
  for (long step = 0; step < kSteps; ++step) {
    const std::string said = program.Run(kEdits[step % std::ssize(kEdits)]);
    ASSERT_EQ(said.find("failed"), said.npos) << said;
    std::cout << kBegin << Describe(*program.GetWindow().GetDocument()) << kEnd << std::flush;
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
        RunAndKill(home, run == 0 ? kSteps : long(random() % kSteps) + 1, std::chrono::microseconds(random() % 30000));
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
