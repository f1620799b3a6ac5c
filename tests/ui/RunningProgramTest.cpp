#include "ui/qt/RunningProgram.h"

#include <gtest/gtest.h>

#include <QStandardPaths>
#include <QTemporaryDir>
#include <future>

#include "core/threads/MainQueue.h"

TEST(RunningProgram, GetsTheFilesOfASecondStart) {
  const QTemporaryDir folder;
  const QByteArray before = qgetenv("XDG_RUNTIME_DIR");
  qputenv("XDG_RUNTIME_DIR", folder.path().toUtf8());
  const CZR_PathList files{CZR_Path("/a/two words\n.svg"), CZR_Path("/b/é.vyrp")};
  EXPECT_FALSE(ZR_SendToRunningProgram(files));

  CZR_PathList opened;
  const RunningProgram first([&](const CZR_PathList& more) { opened = more; });
  const RunningProgram second([](const CZR_PathList&) { FAIL() << "the first one listens"; });
  std::future<bool> sent = std::async(std::launch::async, [&] { return ZR_SendToRunningProgram(files); });
  ZR_RunMainUntil([&] { return !opened.empty(); });
  EXPECT_TRUE(sent.get());
  EXPECT_EQ(opened, files);
  qputenv("XDG_RUNTIME_DIR", before);
}
