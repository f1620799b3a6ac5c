// What each maker's cutter is sent. ZR_GOLDEN=write renews the files: read them before they are committed.
#include "cutting/models/Dialects.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "formats/base/Formats.h"
#include "formats/craft/CutOutlines.h"
#include "geometry/Boxes.h"
#include "tests/core/Outside.h"
#include "tests/cutting/devices/Workshop.h"

namespace {

// A line for each thing that it is asked to do.
std::string Interview(Workshop& shop) {
  std::string told;
  // Takes what was written since the last note and empties the record, so a line holds its own
  // step's bytes, with those of an unnoted call just before it.
  const auto note = [&](const char* what) {
    CZR_String bytes = std::exchange(shop.wire.bytes, {});
    // Spelled out, a line feed in the bytes cannot break the one line that a step has in the
    // golden file.
    bytes.ReplaceAll(kEscape, "<ESC>");
    bytes.ReplaceAll("\n", "<LF>");
    told += ZR_FormatText("%s: [%s]\n", what, bytes);
  };
  CZR_VyrnDevice& device = *shop.device;
  shop.settings.useSoftwareSpeed = true;
  shop.settings.cutMode = CutMode::Origin;
  shop.settings.laserOffset = {30, 20};
  shop.UseBlade(0, 0);
  shop.Add({Square(1, 1, 0.5)});
  shop.Add({{{0.5, 1}, {0.5, 1.25}}}, PathEnd::Open).SetCutDrawType(CutDrawType::Score);
  for (const AfterCut after : {AfterCut::Rewind, AfterCut::Nothing, AfterCut::Advance, AfterCut::AdvanceAndRewind}) {
    shop.settings.afterCut = after;
    shop.Cut();
    // The label is picked by the enumerator's value, not by the turn of the loop, so changing the
    // order of AfterCut would put the wrong names on the steps.
    note(std::array{"cut and stay", "cut", "cut and advance", "cut, advance and rewind"}[std::size_t(after)]);
  }
  // The loop ends on AdvanceAndRewind, which would otherwise carry over into the steps below.
  shop.settings.afterCut = AfterCut::Rewind;
  const BuiltMarks marks = shop.cutter.BuildMarks(shop.page).value();
  CutRequest request = shop.Request();
  request.marks = &marks;
  shop.Cut(request);
  note("print and cut");
  device.TestConnection(shop.watcher), note("connection");
  device.TestCut(shop.watcher), note("test cut");
  device.AreaTest(shop.document, shop.jobs, shop.watcher), note("area");
  // From here the device is driven by hand until Close. Anything that Connect writes is told with
  // the pointer; anything that Close writes is not told.
  EXPECT_TRUE(device.Connect(&shop.document));
  device.MovePointerTo({1000, 2000}), note("pointer");
  device.Jog(JogDirection::Up, JogStep::Normal), device.Jog(JogDirection::Right, JogStep::Fast), note("jogs");
  device.SendTerminator(), note("keep alive");
  device.EndJob(HeadAtEnd::Home), note("end at home");
  device.MoveTo({500, 500}), device.DrawCrosshair(), note("crosshair");
  device.BeginJob(), device.EndJob(HeadAtEnd::InPlace), note("end in place");
  device.StartMarkScan(marks, shop.watcher), note("marks");
  EXPECT_TRUE(device.Close());
  return told;
}

// With ZR_GOLDEN set, to whatever value, the file is written before it is compared, so such a run
// passes if the writing worked. A file that cannot be read counts as empty and fails against
// anything that was told.
void ExpectGolden(const std::string& name, const CutterBrand& brand) {
  Workshop shop(brand);
  const CZR_Path file(ZR_FIXTURES "/" + name + ".txt");
  const std::string told = Interview(shop);
  if (std::getenv("ZR_GOLDEN")) file.WriteWholeFile(told);
  EXPECT_EQ(told, ZR_AsText(file.ReadWholeFile().value_or(Bytes()))) << name;
}

}  // namespace

TEST(Dialects, EachSaysWhatItsGoldenFileHas) {
  const struct {
    const char* name;
    const Dialect& dialect;
    DeviceKind device = DeviceKind::Plotter;
    MarkKind marks = MarkKind::ByHand;
  } cases[] = {
      {"hpgl", Dialects::kHpgl},
      {"dmpl", Dialects::kDmpl},
      {"ioline", Dialects::kIoline},
      {"jinka", Dialects::kJinka},
      {"ramtin-hpgl", Dialects::kRamtinHpgl},
      {"ramtin-dmpl", Dialects::kRamtinDmpl},
      {"asc365", Dialects::kAsc365},
      {"gercutter", Dialects::kGerCutter},
      {"mutoh", Dialects::kMutoh, DeviceKind::Plotter, MarkKind::ByCutter},
      {"blackcat", Dialects::kCougar, DeviceKind::Madrel},
      {"blackcat-camera", Dialects::kCougarPro, DeviceKind::Madrel},
      {"wessmar", Dialects::kWessmar, DeviceKind::Wessmar, MarkKind::ByCutter},
  };
  for (const auto& [name, dialect, device, marks] : cases) {
    // A maker of one model is built around each dialect, so the files pin down the language and
    // not the settings of a brand in the catalogue. The two below are taken from there by name.
    const OneModelBrand maker{{.device = device, .dialect = &dialect, .markKind = marks, .scansWithJob = true}};
    ExpectGolden(name, maker.brand);
  }
  for (const char* const name : {"kov", "kovlisk"}) ExpectGolden(name, BrandNamed(name));
}

TEST(Dialects, AFileHasItsLanguageButNoAddress) {
  const OneModelBrand ramtin{{.dialect = &Dialects::kRamtinDmpl}};
  for (const auto& [brand, start] :
       {std::pair(&ramtin.brand, ";:H A L0 ECN U U"), {&BrandNamed("kovlisk"), "IN;PA;AB;SP0;PU"}}) {
    Workshop shop(*brand);
    shop.Add({Square(1, 1, 1)});
    CutRequest request = shop.Request();
    // A request with a file goes there instead of to the line, which is why the start is looked
    // for in the file and no pauses are expected.
    request.file = CZR_Path().SetInTemporaryFolder("start.plt");
    shop.Cut(request);
    EXPECT_THAT(std::string(ZR_AsText(request.file->ReadWholeFile().value())), testing::StartsWith(start));
    EXPECT_THAT(shop.pauses, testing::IsEmpty());
  }
}

TEST(Dialects, BlackCatTellsWhereItsMarksAre) {
  const OneModelBrand blackCat{{.device = DeviceKind::Madrel, .dialect = &Dialects::kCougar}};
  const std::string four = "\r\n!1:100,200;!2: 3100, 210;!3:3090,2200;!4:90,2190;";
  // Both axes are swapped and counted back from 12192, which is 12 inches of 1016 steps. Mark 1 at
  // 100,200 becomes 12192 - 200 = 11992 and 12192 - 100 = 12092, the third corner here; mark 3 at
  // 3090,2200 becomes 9992,9102, the first.
  const Corners found{{{9992, 9102}, {11982, 9092}, {11992, 12092}, {10002, 12102}}};
  // Four marks count once "!OK;" follows them. A refusal, an answer cut short, a mark without its
  // colon, a missing end and an endless run of other bytes must each give no corners.
  const std::pair<std::string, std::optional<Corners>> cases[] = {
      {four + "!OK;", found}, {four + "!NO;", {}}, {"!1:100,200;@", {}},
      {"!1 100;", {}},        {four, {}},          {std::string(70000, 'x'), {}}};
  for (const auto& [answers, corners] : cases) {
    Workshop shop(blackCat.brand);
    shop.document.SetMaterialSizeUnits({6000, 9000});  // the cutter counts from the mat's corner, whatever lies on it
    shop.wire.answers = answers;
    ASSERT_TRUE(shop.device->Connect(&shop.document));
    // Cut to 60 characters, as one of the answers is 70000 long.
    EXPECT_EQ(shop.device->ReadMarks(shop.watcher), corners) << answers.substr(0, 60);
    EXPECT_EQ(shop.device->GetError(), corners ? DeviceError::None : DeviceError::MarksNotFound);
    // The whole record is compared, so connecting must not write anything and the question must be
    // asked once.
    EXPECT_EQ(shop.wire.bytes, ":OZ;");
  }
}

TEST(Dialects, BrotherGetsADrawingAndNothingOverAPort) {
  const OneModelBrand brother{{.device = DeviceKind::Brother,
                               .defaults = {.nominalSteps = 96, .stepsPerInch = {96, 96}, .cutMode = CutMode::Origin},
                               .originCorner = 0,
                               .axes = [](const CutFrame&, Point steps) { return steps; },
                               .largestMat = {12, 24}}};
  Workshop shop(brother.brand);
  shop.AddCircle({3, 4}, 1);
  CutRequest request = shop.Request();
  // No file is set yet, so the job must be refused and not sent over the line.
  EXPECT_FALSE(shop.device->CutJob(request, shop.watcher));
  EXPECT_EQ(shop.device->GetError(), DeviceError::FileOnly);

  // The stub takes the place of the real exporter in a table that outlives the test, so the real
  // one has to be put back at the end. Its checks run inside the call of Cut below.
  const Exporter real =
      std::exchange(ZR_Exporters()["fcm"], {[](const CZR_VyrnPage& page, const CZR_Path&, const ExportAnswers&) {
                      // A circle of radius 1 is 2 inches wide, 192 at 96 to the inch. It starts at
                      // 0 and not where it lay on the page, because the mode is Origin.
                      EXPECT_EQ(page.GetRoot().GetBounds(), (CZR_DoubleRect{0, 0, 192, 192}));
                      const CZR_VyrnObject& piece = *page.GetRoot().GetChild(0);
                      // Four joined cubic curves share their ends: 1 + 4 * 3 = 13 points. Had the
                      // circle been broken into short lines, there would be many more.
                      EXPECT_EQ(piece.GetChild(0)->GetPathList().GetPointCount(), 13u);  // four curves
                      return WriteResult();
                    }});
  request.file = CZR_Path().SetInTemporaryFolder("circle.fcm");
  EXPECT_EQ(shop.Cut(request), "");
  ZR_Exporters()["fcm"] = real;
}

// Its mat is 12 by 24 inches, and stands upright.
TEST(Dialects, ABrotherGetsAllOfALargerMat) {
  using Boxes = std::vector<CZR_DoubleRect>;
  // The stub fills these at each export, and the checks after each Cut read them.
  Boxes pieces;
  Point mat{};
  const Exporter real =
      std::exchange(ZR_Exporters()["fcm"], {[&](const CZR_VyrnPage& page, const CZR_Path&, const ExportAnswers&) {
                      mat = page.GetDocument().GetMat().GetOrientedMatSize();
                      // Without this the pieces of an earlier tile would be compared again with
                      // those of the next.
                      pieces.clear();
                      for (const ObjectPtr& piece : page.GetRoot().GetChildren())
                        pieces.push_back(ZR_ScaledBox(piece->GetBounds(), 1 / 96.));
                      const CZR_DoubleRect kept = ZR_GetOrientedUsableArea(page.GetDocument().GetMat());
                      for (const CZR_DoubleRect& piece : pieces) EXPECT_TRUE(kept.Contains(piece));
                      return WriteResult();
                    }});
  Workshop shop(BrandNamed("brother"));
  shop.settings.cutMode = CutMode::Wysiwyg;
  const auto lay = [&](MatSize size, DocumentMat::Orientation orientation) {
    DocumentMat its;
    its.SetMatSizeUnits(size);
    its.SetOrientation(orientation);
    its.UpdateUsableArea({});
    shop.document.SetMat(its);
  };
  lay({24000, 12000}, DocumentMat::Horizontal);
  shop.Add({Square(1, 1, 2), Square(1.5, 1.5, 1)});
  ZR_SetDraw(shop.Add({Square(20, 8, 2)}));
  CutRequest request = shop.Request();
  request.file = CZR_Path().SetInTemporaryFolder("mat.fcm");
  shop.Cut(request);
  EXPECT_EQ(mat, (Point{12, 24}));
  // The mat is turned upright, so a point x,y goes to 12 - y,x. The nested squares from 1,1 to 3,3
  // are one piece and land at 9 to 11 across and 1 to 3 down; the drawn one from 20,8 to 22,10
  // lands at 2 to 4 and 20 to 22.
  EXPECT_THAT(pieces, testing::UnorderedElementsAre(CZR_DoubleRect{9, 1, 11, 3}, CZR_DoubleRect{2, 20, 4, 22}));

  lay({24000, 24000}, DocumentMat::Vertical);
  // At 96 to the inch, two tiles of 12 by 24 inches side by side. Each has the size of the maker's
  // mat, so nothing needs to be turned.
  shop.page.tiling.tiles = {{{0, 0, 1152, 2304}}, {{1152, 0, 2304, 2304}}};
  shop.jobs.SetSplitsIntoTiles(true);
  CutRequest tile = shop.Request();
  ASSERT_EQ(shop.jobs.GetJobs().size(), 2u);
  // One request serves both tiles, with its job moved on at the end of each round. Across, the
  // second tile counts from its own left edge: 20 - 12 = 8.
  for (const Boxes& wanted : {Boxes{{1, 1, 3, 3}}, Boxes{{8, 7, 10, 9}}}) {
    tile.file = CZR_Path().SetInTemporaryFolder("tile.fcm");
    shop.Cut(tile);
    EXPECT_EQ(pieces, wanted);
    ++tile.job;
  }

  lay({18000, 25000}, DocumentMat::Vertical);  // 25 wide and 18 high: no tile of it is turned that fits as it is
  shop.page.tiling.tiles = {{{0, 0, 1152, 1728}}, {{1152, 0, 2400, 1728}}};
  // The second tile is (2400 - 1152) / 96 = 13 inches wide, more than the mat's 12. Its pieces
  // reach from 13 to 24 across and from 1 to 17 down, 11 by 16 inches, so they fit upright;
  // turned, they would be 16 across.
  shop.Add({Square(13, 1, 11), Square(13, 13, 4)});
  CutRequest upright = shop.Request();
  ASSERT_EQ(shop.jobs.GetJobs().size(), 2u);
  upright.job = 1;
  upright.file = CZR_Path().SetInTemporaryFolder("upright.fcm");
  shop.Cut(upright);
  EXPECT_EQ(mat, (Point{12, 24}));
  for (const CZR_DoubleRect& piece : pieces) EXPECT_TRUE((CZR_DoubleRect{0, 0, 12, 24}).Contains(piece));
  ZR_Exporters()["fcm"] = real;
}

// A ruler shows half a millimetre in a hundred.
TEST(Dialects, ABrothersFileIsAsLongAsItWasMeasured) {
  double width = 0;
  const Exporter real =
      std::exchange(ZR_Exporters()["fcm"], {[&](const CZR_VyrnPage& page, const CZR_Path&, const ExportAnswers&) {
                      width = page.GetRoot().GetBounds().Width();
                      return WriteResult();
                    }});
  Workshop shop(BrandNamed("brother"));
  shop.Add({Square(1, 1, 8)});
  // As if 100 had been asked for and 99.5 measured: more steps to the inch are needed.
  shop.settings.stepsPerInch.x = std::lround(double(shop.settings.nominalSteps) * 100 / 99.5);
  CutRequest request = shop.Request();
  request.file = CZR_Path().SetInTemporaryFolder("measured.fcm");
  shop.Cut(request);
  // Eight inches are 768 at 96 to the inch, and 768 * 100 / 99.5 is 771.86. The tolerance is far
  // below that difference of 3.86, so a file without the correction fails.
  EXPECT_NEAR(width, 8 * 96 * 100 / 99.5, 0.1);
  ZR_Exporters()["fcm"] = real;
}

TEST(Dialects, ABrothersFileHasALineForEachPass) {
  std::size_t lines = 0;
  const Exporter real =
      std::exchange(ZR_Exporters()["fcm"], {[&](const CZR_VyrnPage& page, const CZR_Path&, const ExportAnswers&) {
                      lines = CutDrawing(page, CutDrawing::Pieces::Movable).GetObjects().size();
                      return WriteResult();
                    }});
  Workshop shop(BrandNamed("brother"));
  shop.Add({Square(1, 1, 2)});
  ZR_SetDraw(shop.Add({Square(5, 1, 2)}));  // the passes are the blade's
  for (const std::size_t passes : {1, 3}) {
    shop.settings.GetTool(0).multiCut = long(passes);
    CutRequest request = shop.Request();
    request.file = CZR_Path().SetInTemporaryFolder("passes.fcm");
    shop.Cut(request);
    // The blade's square is there once for each pass and the drawn one once: 2 lines for one pass,
    // 4 for three.
    EXPECT_EQ(lines, passes + 1);
  }
  ZR_Exporters()["fcm"] = real;
}

TEST(Output, KeepsItsChunksAndPausesHoweverLittleIsTaken) {
  using testing::ElementsAreArray;
  // For 70 bytes. The usual chunk is 32, so 32, 32 and 6 with a pause between them. A line that
  // takes 20 at once splits a chunk into 20 and 12, but there is no pause inside a chunk. None
  // follows the last chunk either: four paced writes have three pauses.
  const struct {
    WritePolicy policy;
    std::size_t takesAtOnce;
    std::vector<std::size_t> writes;
    std::vector<long> pauses;
  } cases[] = {
      {{}, 99, {32, 32, 6}, {10, 10}},
      {{}, 20, {20, 12, 20, 12, 6}, {10, 10}},
      {{.usbChunk = 64}, 99, {64, 6}, {10}},
      {{.pace = WritePolicy::Pace{}}, 99, {20, 20, 20, 10}, {20, 20, 20}},
  };
  for (const auto& one : cases) {
    Workshop shop;
    shop.wire.takesAtOnce = one.takesAtOnce;
    CZR_LogFile log;
    Output output(shop.wire.Open(), one.policy, log);
    output.Send(std::string(70, 'x'));
    EXPECT_TRUE(output.Finish());
    EXPECT_THAT(shop.wire.writes, ElementsAreArray(one.writes));
    EXPECT_THAT(shop.pauses, ElementsAreArray(one.pauses));
  }
}

TEST(Output, TheLogOfABrokenLineIsKept) {
  const CZR_Path usual = CZR_Path().SetInTemporaryFolder("line.txt");
  CZR_LogFile log;
  log.SetPath(usual);
  Wire wire{.breaksAfter = 4};
  // The Output is a temporary and is gone at the end of this statement, before the log is looked
  // at.
  Output(wire.Open(), {.chunk = 4}, log).Send("IN;PU0,0;");
  EXPECT_FALSE(usual.FileExists());
  EXPECT_THAT(log.GetPath().GetFilename(), testing::MatchesRegex("line_[-0-9]+.txt"));
  // The first chunk of four went out. Of the next four none was taken, which the log tells as 4 ->
  // 0, under a name of its own that a later log at the usual path does not overwrite.
  EXPECT_EQ(ContentOf(log.GetPath()), "IN;P\nWrite Err: 4 -> 0\n");
}
