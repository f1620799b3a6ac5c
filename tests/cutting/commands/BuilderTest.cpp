/*
 * Checks point by point how the command builder turns paths into the way of the tool holder, from
 * the lead of a drag blade to overcut, passes and the splitting of curves. Most tests go through
 * Build, which feeds the paths to one builder and writes its path commands as text; the last asks
 * for the number of points instead. Coordinates map one to one onto steps, so the expected texts
 * can be worked out by hand.
 */
#include <gmock/gmock.h>

#include "cutting/commands/VyrnCommandBuilder.h"

namespace {

// A step is a unit. Each path as "x,y", with "#pass" where one begins; a swivel is in brackets.
std::string Build(const std::vector<std::vector<Point>>& paths, bool closed, CZR_VyrnCutterSettingsToolData tool,
                  OvercutStyle style = OvercutStyle::PastStart, bool pierce = false) {
  CZR_VyrnCommandBuilder builder({.stepsPerInch = {96, 96}, .axes = [](const CutFrame&, Point at) { return at; }},
                                 {.overcutStyle = style});
  builder.CutToolData(tool);
  for (const std::vector<Point>& points : paths) {
    CZR_VyrnPath path;
    for (const Point at : points) path.AddPoint(at);
    if (closed) path.Close();
    path.pierce = pierce;
    // One builder takes the paths in turn, because whether a path needs a swivel first depends on
    // where the one before it left the blade pointing.
    builder.PathUSBCommands({&path}, false);
  }
  std::string text;
  for (const CutCommand& command : builder.GetCommands()) {
    const auto* const path = std::get_if<CutPathCommand>(&command);
    if (!path) continue;
    if (!text.empty()) text += " | ";
    for (const Point at : path->swivel) text += ZR_FormatText("(%d,%d) ", std::lround(at.x), std::lround(at.y));
    for (const auto& [at, pass] : path->points) {
      text +=
          ZR_FormatText("%d,%d%s ", std::lround(at.x), std::lround(at.y), pass < 0 ? "" : "#" + std::to_string(pass));
    }
    text.pop_back();
  }
  return text;
}

const std::vector<Point> kSquare{{0, 0}, {100, 0}, {100, 100}, {0, 100}}, kLine{{0, 0}, {100, 0}};

}  // namespace

TEST(Builder, TheHolderRunsAheadAndSwingsAroundCorners) {
  const CZR_VyrnCutterSettingsToolData blade{.bladeOffset = 28};
  EXPECT_EQ(Build({{{0, 0}, {100, 0}, {200, 0}}}, false, blade), "28,0#1 128,0 228,0");
  EXPECT_EQ(Build({{{0, 0}, {100, 0}, {100, 100}}}, false, blade),
            "28,0#1 128,0 126,10 120,19 111,26 101,28 100,28 100,128");
  EXPECT_EQ(Build({{{0, 0}, {100, 0}, {105.64, 2.05}}}, false, blade), "28,0#1 128,0 136,13");  // gentle, and short
  // The second path turns by 90 degrees and gets a swivel about its start. The third differs from
  // that by less than 6 degrees and gets none; its start (9, 0) merely moves 28 along its
  // direction, to (12, 28).
  EXPECT_EQ(Build({kLine, {{0, 50}, {0, 150}}, {{9, 0}, {19, 100}}}, false, blade),
            "28,0#1 128,0 | (28,50) (26,60) (21,68) (14,74) (5,78) (0,78) 0,78#1 0,178 | 12,28#1 22,128");
}

TEST(Builder, ClosedPathsStartAsTheBladePointsAndGoOnPastTheirStart) {
  // The square starts at its second corner, whose side runs along y. Once round, it goes on for
  // 56, to (100, 56).
  EXPECT_EQ(Build({kSquare}, true, {.overcut = 56}), "100,0#1 100,100 0,100 0,0 100,0 100,56");
  // The way round is 10 + 10 + 14.1 = 34.1, less than the overcut of 56, which therefore ends
  // after one more round.
  EXPECT_EQ(Build({{{0, 0}, {0, 10}, {10, 10}}}, true, {.overcut = 56}), "0,0#1 0,10 10,10 0,0 0,10 10,10 0,0");
  EXPECT_EQ(Build({kLine}, false, {.overcut = 56}), "0,0#1 100,0");
  EXPECT_EQ(Build({kLine}, false, {.overcut = 56}, OvercutStyle::BothEnds), "-56,0 0,0#1 100,0 156,0");
}

TEST(Builder, PassesAndHoles) {
  // A closed path goes on into its second pass within the same command, marked at the first point
  // after the start; an open one comes back as a command of its own.
  EXPECT_EQ(Build({kSquare}, true, {.multiCut = 2}), "100,0#1 100,100 0,100 0,0 100,0 100,100#2 0,100 0,0 100,0");
  EXPECT_EQ(Build({kLine}, false, {.multiCut = 2}), "0,0#1 100,0 | 0,0#2 100,0");
  EXPECT_EQ(Build({kSquare}, false, {.bladeOffset = 28, .overcut = 56}, OvercutStyle::BothEnds, true),
            "0,0#1 100,0 100,100 0,100");
  EXPECT_EQ(Build({kLine, {{0, 50}, {0, 150}}}, false, {.bladeOffset = 28}, OvercutStyle::PastStart, true),
            "0,0#1 100,0 | 0,50#1 0,150");
}

TEST(Builder, TinySegmentsAddUp) {
  std::vector<Point> crumbs;
  for (int i = 0; i <= 12; ++i) crumbs.push_back({i * 0.5, 0});
  // Three crumbs make a segment of 1.5, and the text shows 1.5 and 4.5 rounded up. The second
  // path, 1.41 long, yields no command.
  EXPECT_EQ(Build({crumbs, {{0, 0}, {1, 1}}}, false, {}), "0,0#1 2,0 3,0 5,0 6,0");
}

TEST(Builder, CurvesAreFinerForPens) {
  const struct {
    double length;
    CutAction action;
    std::size_t lines;
  } cases[] = {{91, CutAction::Cut, 3}, {121, CutAction::Cut, 4}, {601, CutAction::Cut, 15}, {121, CutAction::Draw, 5}};
  for (const auto& [length, action, lines] : cases) {
    CZR_VyrnPath path;
    path.MoveTo(0, 0);
    path.CurveTo(length / 3, 0, length * 2 / 3, 0, length, 0);
    CZR_VyrnCommandBuilder builder({.stepsPerInch = {96, 96}}, {});
    builder.SetAction(action);
    builder.PathUSBCommands({&path}, false);
    EXPECT_EQ(builder.GetPointCount(), lines + 1) << length;
  }
}
