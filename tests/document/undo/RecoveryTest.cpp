// Processes that are killed while they edit.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>

#include "document/Report.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/VyrnAutosave.h"
#include "tests/document/undo/ExactCodec.h"
#include "tests/document/undo/RandomEdits.h"

namespace {

// The same steps each time: edits, some undone and some of those redone.
template <class AfterStep>
void Work(unsigned seed, int steps, AfterStep afterStep) {
  CZR_VyrnDocument document;
  RandomEdits edits(document, seed);
  edits.BuildPages(2);
  for (int step = 0; step < steps; ++step) {
    const int choice = edits.Pick(6);
    const bool moved = choice == 0   ? document.GetUndoManager().Undo()
                       : choice == 1 ? document.GetUndoManager().Redo()
                                     : false;
    while (!moved && !edits.EditOnce()) {
    }
    afterStep(document);
  }
}

TEST(Recovery, AKilledProcessIsOneEditBehindAtMost) {
  ExactCodec::Install();
  constexpr int kSteps = 400;
  void* const shared =
      mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  auto& done = *new (shared) std::atomic<int>(0);
  for (unsigned seed = 1; seed <= 5; ++seed) {
    done = 0;
    const std::int64_t nextId = ZR_NextObjectId();
    const pid_t child = fork();
    if (child == 0) {
      Work(seed, kSteps, [&done](const CZR_VyrnDocument&) { ++done; });
      pause();
    }
    const int killedAfter = static_cast<int>(seed * seed * 7);
    while (done < killedAfter) usleep(50);
    usleep(seed * 77);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);

    // The parent does what the child did, with the same ids.
    ZR_NextObjectId() = nextId;
    std::vector<std::string> reports;
    Work(seed, done + 1,
         [&reports](const CZR_VyrnDocument& document) { reports.push_back(ZR_ReportDocument(document)); });
    std::string report;
    ZR_DocumentHooks().saveProject = [&report](const CZR_VyrnDocument& document, const CZR_Path&) {
      report = ZR_ReportDocument(document);
      return true;
    };
    CZR_PathList found = CZR_VyrnAutosave::FindRecoverable();
    std::erase_if(found, [child](const CZR_Path& folder) {  // other tests may leave some, too
      return !folder.GetFolder().GetFilename().Contains("_" + std::to_string(child) + "_");
    });
    ASSERT_EQ(found.size(), 1u);
    ASSERT_EQ(CZR_VyrnAutosave::BuildRecoveredDocuments(found).projects.size(), 1u);
    // All that was over is there, and perhaps the step that went on.
    EXPECT_TRUE(report == reports[done - 1] || report == reports[done]) << "seed " << seed << ", " << done << " steps";
  }
  munmap(shared, sizeof(std::atomic<int>));
}

TEST(Recovery, StepsThatTheJournalHasLostAreMissed) {
  ExactCodec::Install();
  const pid_t child = fork();
  if (child == 0) {
    int steps = 0;
    Work(1, 9, [&steps](const CZR_VyrnDocument&) { ++steps == 9 ? raise(SIGKILL) : 0; });
  }
  waitpid(child, nullptr, 0);
  const CZR_PathList found = CZR_VyrnAutosave::FindRecoverable();
  ASSERT_EQ(found.size(), 1u);
  for (const bool isLost : {false, true}) {
    for (const CZR_Path& file : found[0].GetChildPaths()) {
      if (isLost && file.GetFilename().starts_with("journal_")) file.DeleteFile();
    }
    CZR_VyrnDocument document;
    bool isDamaged = false;
    EXPECT_TRUE(CZR_VyrnAutosave::RebuildDocument(document, found[0], &isDamaged));
    EXPECT_EQ(isDamaged, isLost);
  }
  ZR_DeleteUndoFolder(found[0]);
}

TEST(Recovery, AnOlderProcessWithTheSameNumberKeepsItsDocuments) {
  ExactCodec::Install();
  const std::int64_t next = CZR_VyrnDocument().GetNumber() + 1;
  const pid_t child = fork();
  if (child == 0) {
    const CZR_Path old = CZR_Path().SetInFolder(std::to_string(getpid()), ZR_GetUndoRoot());
    const CZR_Path left = CZR_Path().SetInFolder(std::to_string(next) + "/autosave", old);
    for (const CZR_Path& folder : {ZR_GetUndoRoot(), old, left.GetFolder()}) folder.CreateFolder();
    left.WriteWholeFile("<xml/>");
    Work(1, 3, [](const CZR_VyrnDocument&) {});
    const bool isThere = left.FileExists();
    old.DeleteFolder(true);
    _exit(isThere ? 0 : 1);
  }
  int status = -1;
  waitpid(child, &status, 0);
  EXPECT_EQ(status, 0);
}

}  // namespace
