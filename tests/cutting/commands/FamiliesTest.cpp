// Makers' curve rules, and the commands for drivers and binary protocols.
#include <gmock/gmock.h>

#include "cutting/commands/GenericDriver.h"
#include "cutting/commands/VyrnCommand.h"
#include "cutting/commands/VyrnCommandBuilder.h"

namespace {

const CutFrame kFrame{.stepsPerInch = {96, 96},
                      .axes = [](const CutFrame&, Point at) { return at; }};  // a step is a unit

void AddCurve(CZR_VyrnPath& path, const CZR_CubicBezier& curve) {
  path.AddPoint(curve.start);
  path.CurveTo(curve.control1.x, curve.control1.y, curve.control2.x, curve.control2.y, curve.end.x, curve.end.y);
}

void AddSquare(CZR_VyrnPath& path, double side) {
  for (const Point at : {Point{0, 0}, {side, 0}, {side, side}, {0, side}}) path.AddPoint(at);
  path.Close();
}

}  // namespace

TEST(Families, ACurveGetsItsPointsByTheMakersRule) {
  using enum CurveRule;
  // The curves are straight, with control points at the thirds, so their length is exact. A longer
  // curve does not mean more points: under Twenties 59 gets 4 and 61 gets 3, so a bound of the
  // rule lies between those two.
  const std::tuple<CurveRule, double, std::size_t> cases[] = {{Twenties, 59, 4}, {Twenties, 61, 3}, {Twenties, 410, 20},
                                                              {Halves, 11, 1},   {Halves, 199, 16}, {Halves, 250, 20},
                                                              {Arcs, 10.5, 5},   {Arcs, 25, 1}};
  for (const auto& [rule, length, points] : cases) {
    CZR_VyrnPath path;
    AddCurve(path, {{0, 0}, {length / 3, 0}, {length * 2 / 3, 0}, {length, 0}});
    CZR_VyrnCommandBuilder builder(kFrame, {.curveRule = rule});
    builder.PathUSBCommands({&path}, false);
    EXPECT_EQ(builder.GetPointCount(), 1 + points) << length;
  }
}

TEST(Families, AMirroredArcTurnsTheOtherWay) {
  for (const bool mirrorY : {false, true}) {
    CZR_VyrnPath path;
    // A quarter of a circle about (10.5, 0.5) with a radius of 100, its handles 55.23 long.
    AddCurve(path, {{110.5, 0.5}, {110.5, 55.73}, {65.73, 100.5}, {10.5, 100.5}});
    CZR_VyrnCommandBuilder builder(kFrame, {.curveRule = CurveRule::Arcs});
    builder.PathUSBCommands({&path}, false);
    builder.MirrorAbout(mirrorY, true, {});
    const std::vector<CutArc>& arcs = std::get<CutPathCommand>(builder.GetCommands().at(0)).arcs;
    ASSERT_EQ(arcs.size(), 2u);
    EXPECT_EQ(arcs[1].end, 2u);
    EXPECT_EQ(arcs[1].center, (Point{-10, 0}));
    // One mirroring reverses the sweep, and a second about the other axis restores it, as both
    // together are half a turn.
    EXPECT_EQ(arcs[1].negativeSweep, !mirrorY);
  }
}

TEST(Families, ADriverCutsOnPastTheStartByWholeSegments) {
  // Notes a letter for each call and reports success, so that the whole job can be compared as
  // text.
  struct Driver : Device::Generic {
    std::string told;
    bool Tell(char what) { return told += what, true; }
    bool MoveTo(Point) override { return Tell('m'); }
    bool LineTo(Point) override { return Tell('l'); }
    bool CurveTo(const CZR_CubicBezier&) override { return Tell('c'); }
    bool Start() override { return Tell('('); }
    bool Stop() override { return Tell(')'); }
    Point GetWorkArea() const override { return {}; }
  };
  // After the four sides the driver goes on over whole segments, and the shorter sides of 30 take
  // one more of them than those of 100. The open curve is passed on as one curve, with nothing
  // added.
  for (const auto& [side, told] : {std::pair(100, ")(mllllll)"), {30, ")(mlllllll)"}, {0, ")(mc)"}}) {
    CZR_VyrnPath path;
    side > 0 ? AddSquare(path, side) : AddCurve(path, {{0, 0}, {0, 9}, {9, 9}, {9, 0}});
    // Just the source path is given, without points, so the driver's moves have to come from the
    // path, which must live until the job is done.
    const CutCommand commands[] = {CutAction::Cut, CutPathCommand{.source = {&path}}};
    Driver driver;
    EXPECT_TRUE(ZR_DriveJob(driver, commands, kFrame));
    EXPECT_EQ(driver.told, told);
  }
}

TEST(Families, ByteCommandsLeadInAndRepeatTheirFirstCut) {
  using Command = CZR_VyrnCommand;
  CZR_VyrnPath square, curve;
  AddSquare(square, 70);
  AddCurve(curve, {{5, 5}, {0, 9}, {9, 9}, {9, 0}});
  ByteCommands commands;
  EXPECT_FALSE(ZR_FindLastMoveCommand(commands));
  for (const CZR_VyrnPath* const path : {&square, &curve}) ZR_AppendByteCommands(*path, kFrame, commands);
  std::string told;
  for (const Command& each : commands)
    told += ZR_FormatText("%d%s ", int(each.type), std::array{"", "<", ">"}[each.segmentRole]);
  EXPECT_EQ(told, "7 10 1 2< 2 2 2 2 2> 6 7 10 1 3 3> 6 ");
  // The sixth cut comes after the four sides are done: it ends at (10, 0), on the first side
  // again, so that the cut overlaps its start.
  EXPECT_EQ(commands[8].points[0], (Steps{10, 0}));
  EXPECT_EQ(ZR_FindLastMoveCommand(commands)->points[0], (Steps{5, 5}));

  Command lift{Command::LiftBlade};
  lift.Prepare();
  EXPECT_EQ(lift.Dump(), "");
  // Just the type changes between the two dumps, so it decides whether there is any text.
  lift.type = Command::CutCurve;
  EXPECT_EQ(lift.Dump(), "0 10 50 43 44 52 45 4d 0 0 0 0 0 0 0 0 \n");
}

TEST(Families, SmallDotsAreRound) {
  constexpr double kMillimetre = 96 / 25.4, kSteps = 20, kArc = 0.5523;  // a millimetre; of the handles
  for (const CurveRule rule : {CurveRule::Hpgl, CurveRule::Twenties, CurveRule::Halves}) {
    for (const double radius : {0.5, 0.75, 1.5, 6.}) {
      CZR_VyrnPath path;
      const double r = radius * kMillimetre;
      path.AddPoint({r, 0});
      for (const Point from : {Point{r, 0}, {0, r}, {-r, 0}, {0, -r}}) {
        // A quarter ends where its start lies after a turn by 90 degrees: from (r, 0) it goes to
        // (0, r).
        const Point to{-from.y, from.x}, out = from + to * kArc, in = to + from * kArc;
        path.CurveTo(out.x, out.y, in.x, in.y, to.x, to.y);
      }
      const CutFrame frame{.stepsPerInch = {508, 508}, .axes = [](const CutFrame&, Point at) { return at; }};
      CZR_VyrnCommandBuilder builder(frame, {.curveRule = rule});
      builder.PathUSBCommands({&path}, false);
      const CutPoints& points = std::get<CutPathCommand>(builder.GetCommands().at(0)).points;
      for (std::size_t i = 1; i < points.size(); ++i) {
        // A chord is nearest to the centre at its middle, so that point shows the largest error.
        // At 508 steps per inch, 20 steps are a millimetre. For a radius of 6 the limit of 0.08
        // allows chords of about 18.7 degrees, hence at least 20 of them.
        const double off = ZR_Length(ZR_MidPoint(points[i - 1].at, points[i].at)) / kSteps - radius;
        EXPECT_LT(std::abs(off), 0.08) << int(rule) << " " << radius;
      }
    }
  }
}
