// The start, what comes back from the last run, and quitting.
#include <gtest/gtest.h>

#include <atomic>

#include "app/start/AppDelegate.h"
#include "app/start/Edition.h"
#include "core/settings/VyrnAppSettings.h"
#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"
#include "document/DocumentMat.h"

TEST(Start, QuittingCancelsTheJobAndSavesTheSettings) {
  bool hasEnded = false;
  AppDelegate program([&] { hasEnded = true; });
  ASSERT_TRUE(program.Start());
  ZR_AppSettings().recover_crash = true;
  ZR_Settings<OutlineSettings>().simplify_thresh = 77;

  std::atomic<bool> isOver = false;
  const JobEnd end = ZR_RunJob("Long work", [&](CZR_VyrnProgress& progress) {
    // The job spins until it is cancelled, so Quit has to run from the main queue while ZR_RunJob
    // is still waiting; otherwise this test would hang.
    ZR_PostToMain([&] { program.Quit(); });
    while (!progress.IsCancelled()) std::this_thread::yield();
    EXPECT_FALSE(hasEnded);
    isOver = true;
    // Returning true does not count as success here: a job that was cancelled still has to report
    // JobEnd::Cancelled.
    return true;
  });
  EXPECT_EQ(end, JobEnd::Cancelled);
  ZR_RunMainUntil([&] { return hasEnded; });
  EXPECT_TRUE(isOver);

  // Overwrites the value in memory, so the 77 expected below can only come from what quitting
  // saved.
  ZR_Settings<OutlineSettings>().simplify_thresh = 0;
  ZR_AppSettings().Load();
  EXPECT_EQ(ZR_Settings<OutlineSettings>().simplify_thresh, 77);
  EXPECT_FALSE(ZR_AppSettings().recover_crash);
}

TEST(Start, EditionsBeginDifferently) {
  const struct {
    InstallerBundle bundle;
    bool isFirstRun;
    long matWidth;
    Unit units;
    long gridParts;
    std::int64_t largest;
  } cases[] = {
      {InstallerBundle::None, true, 1200, Unit::Inch, 6, 200000},
      {InstallerBundle::Kov, true, 1200, Unit::Centimetre, 6, 5905512},
      {InstallerBundle::Trelwick, true, 1654, Unit::Centimetre, 5, 200000},
      {InstallerBundle::Trelwick, false, 1200, Unit::Inch, 6, 200000},
      {InstallerBundle::Roskfeld, true, 1654, Unit::Centimetre, 5, 200000},
      {InstallerBundle::Roskfeld, false, 1654, Unit::Centimetre, 6, 200000},
  };
  for (const auto& one : cases) {
    AppSettingsValues settings;
    // A fresh settings object per row keeps cases apart. Trelwick depends on this flag for width,
    // units and grid (1654, centimetres, 5 against 1200, inches, 6), Roskfeld only for the grid.
    settings.first_run = one.isFirstRun;
    ZR_ApplyEdition({.bundle = one.bundle, .units = Unit::Centimetre}, settings);
    EXPECT_EQ(settings.last_mat_xu, one.matWidth);
    EXPECT_EQ(settings.last_mat_units, one.units);
    EXPECT_EQ(settings.user_grid_hsubdivisions, one.gridParts);
    // The limits live outside the settings object, so Kov's 5905512 must be back at 200000 by the
    // next row.
    EXPECT_EQ(ZR_MatLimits().largest.width, one.largest);
  }
  ZR_ApplyEdition({}, ZR_AppSettings());
}
