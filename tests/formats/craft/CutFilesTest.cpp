// PLT, G-code and FCM: out, and in again.
#include <filesystem>

#include "core/files/ZipArchive.h"
#include "core/threads/Job.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/style/VyrnStrokePattern.h"
#include "formats/craft/BatchFcm.h"
#include "formats/craft/CutOutlines.h"
#include "formats/svg/VyrnObjectExporterSvg.h"
#include "generators/stones/Settings.h"
#include "pathops/Inputs.h"
#include "tests/core/Outside.h"
#include "tests/formats/craft/Imports.h"
#include "tests/formats/craft/Samples.h"

using testing::ElementsAre;

namespace {

class CutFiles : public testing::Test {
 protected:
  CutFiles() {
    ZR_AddCraftFormats();
    document.SetMatSizeUnits({12000, 12000});
  }

  static CZR_VyrnObject& AddRect(CZR_VyrnObject& parent, CZR_DoubleRect rect) {
    CZR_VyrnObject& shape = *parent.AddChild(ZR_NewShape());
    shape.GetPathList().AddRect(rect);
    return shape;
  }

  // From (1, 1) to (7, 5) inches: a curve, a group that was turned and moved, a blackout. Gives what is cut of it.
  Lines DrawSample() {
    root.AddChild(ZR_NewShape())->GetPathList().AddEllipse({96, 96, 300, 230});
    CZR_VyrnObject& group = *root.AddChild(ZR_NewContainer(ObjectKind::Group));
    AddRect(group, {0, 0, 50, 50}), AddRect(group, {60, 0, 100.3, 30.7});
    ZR_Rotate(group, 30);
    group.SetPosition(3.5, 2);
    CZR_VyrnObject& blackout = AddRect(root, {480, 288, 672, 480});
    blackout.GetPathList().AddCircle({500, 300, 600, 400});
    blackout.SetStyle(OutlineStyle::Blackout);
    const Lines lines = LinesOf(root);
    AddRect(root, {0, 0, 900, 900}).SetVisible(false);
    return lines;
  }

  std::string Export(std::string_view name, const PlotOptions& plot = {}) {
    EXPECT_TRUE(ZR_FindExporter(CZR_Path(name))->write(page, TestFile(name), {ExportParts::All, plot}));
    return ContentOf(TestFile(name));
  }

  static std::size_t CountPaths(const CZR_VyrnObject& object) {
    std::vector<CutPath> paths;
    object.Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
    return paths.size();
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnObject& root = page.GetRoot();
};

}  // namespace

TEST(Plt, Commands) {
  const std::pair<const char*, const char*> cases[] = {
      {"IN;PU0,0;PD1016,0;PD1016,1016;", "0,1016 1016,1016 1016,0"},
      {";:HA U 0,0 D 10,0 U 20,0 D 30,0 U", "0,0 10,0 | 20,0 30,0"},
      {"SP1;PU0,0;PD10,0;SP0;SP2;PU20,0;PD30,0;PU;SP0;", "[0,0 10,0; 20,0 30,0]"},  // a pen, and a knife
      {"PU0,0\r\nPD100,0,200.5,-50\nPU;PD300 0;INF", "0,0 100,0 200.5,50 300,0"},
      {";:H A L0 ECN U0,0 D10,0 D10,10 D0,0 U20,0 D30,0 ", "0,10 10,10 10,0 0,10 z | 20,10 30,10"},
      {"PU0,0;PD10,0;PG;PD20,0;", "[0,0 10,0; 10,0 20,0]"},
      {"PU0,0;PD10,0;TC1;PU20,0;PD30,0;TC2;PU40,0;PD50,0;TC3", "[[0,0 10,0 | 20,0 30,0]; [40,0 50,0]]"},
      {"TB1,0,9;PU0,0;PD10,0;TB1,0,50,7;PU0,0;PD10,0;TB;PD99,99", "0,0 10,0 | 1108.33,0 1118.33,0"},
      {"IN;PU5,5;PD7;", "nothing"},
      {"\3INSP1PU0,0PD10,0PA10,10PR-5,0,0,5PU3,3PAPD0,0", "0,18 10,18 10,8 5,8 5,3 | 8,0 0,18"},
      {"IN;SC0,10,0,10;PU0,0;PD10,5;", "0,5 10,0"},  // nobody knows how large that plotter is
      {"IP0,0,4000,2000;SC0,10,0,10;PU0,0;PD10,5;SC;PD5000,1000", "0,1000 4000,0 5000,0"},
      {"SC0,10,0,10,1;IP0,0,4000,2000;PU1,1;PD3,2;", "0,200 400,0"},
      {"SC0,10,0,20,2;PU50,50;PDPR10,10;SC0,0,0,0,2;PA600,1200;IN;PD0,0", "500,200 600,0 600,0 0,1200"},
      {"PU1000,0;PD;AA0,0,-2,5;PU;PA2000,0;PD;AR1000,0,2", "0.61,0 0,34.9 | 1000.61,0 1001.22,34.9"},
      {"IN;PR;PD9,0,9,0;PU;IN;PU50,0;PD60,0,70,0", "0,0 9,0 18,0 | 50,0 60,0 70,0"},
      {"PD5,0;DT*;LBPD9,9\3;*PD8,0;DT;LB*\3PE<PD9,9;PD9,0", "0,0 5,0 8,0 9,0"},
      {"PU10,10;EA30,20;PD40,10;ER5,-5;PU",
       "0,10 20,10 20,0 0,0 0,10 z | 0,10 30,10 | 30,10 35,10 35,15 30,15 30,10 z"},
      {"PU5,5;PD;PU;PU9,9;PD9,9;PU;PD;CI0;PU", "0,4 4,4 | 4,0 8,0 | 4,0 8,0"},
      {"PU10,10;PE<=G\xC2"
       "c\xC0O\xDE\xE8;PU",
       "0,0 1000,20"},
      {"PU0,0;PE7>aQVa_;PU", "0,0 700.5,0"},
  };
  for (const auto& [file, expected] : cases) EXPECT_EQ(Describe(Import("a.plt", file).object.get(), 1016), expected);
}

TEST(Plt, ArcsAndCurvesRunThroughTheirPoints) {
  const std::pair<const char*, Point> cases[] = {
      {"PD;AT500,500,1000,0", {1000, 500}},  {"PU1000,0;PD;RT-500,500,-1000,0", {1000, 500}},
      {"PD;AT0,1000,500,500", {1000, 1000}}, {"PD;AT1000,0,0,0", {1000, 1000}},
      {"PD;AT500,0,1000,0", {1000, 0}},      {"PU99,99;PD;BR0,1000,1000,1000,1000,0;PU", {1000, 750}}};
  for (const auto& [file, size] : cases) {
    const Point found = Import("a.plt", file).object->GetSize() * 1016;
    EXPECT_LT(ZR_Distance(found, size), 1) << file << ": " << found.x << " x " << found.y;
  }
}

TEST(Plt, CirclesAreClosedAndWhatIsNotDrawnIsTold) {
  const Imported result = Import("a.plt", "IN;PU1016,1016;CI508,5;LBPD9,9\3RA20,20;PD2032,1016;");
  const CZR_VyrnPathList& paths = result.object->GetPathList();
  ASSERT_EQ(paths.GetPaths().size(), 2u);
  EXPECT_TRUE(paths.GetPath(0)->IsClosed());
  EXPECT_NEAR(paths.GetPath(0)->GetCurveBounds().Width(), 96, 0.01);
  EXPECT_EQ(std::pair(result.report.texts, result.report.others), std::pair(1L, 1L));
}

TEST_F(CutFiles, ASquareToTheLetter) {
  EXPECT_EQ(Export("a.nc"), "( Zandrel )\nG54\nG21\nG90\nM05\nM30\n");
  AddRect(root, {0, 0, 96, 96});
  const PlotOptions plot{.units = 1000, .penWidth = 1, .penVelocity = 5, .origin = PlotOptions::BottomRight};
  EXPECT_THAT(Export("a.plt", plot), testing::StartsWith("IN;VS5,1;PW1.000,1;P0;PU12000,12000;PD11000,12000;"));
  EXPECT_EQ(Export("a.plt", {.origin = PlotOptions::TopLeft}),
            "IN;VS32,1;PW0.350,1;P0;PU0,0;PD1016,0;PD1016,1016;PD0,1016;PD0,0;PU0,0;!PG;");
  EXPECT_EQ(Export("a.nc"),
            "( Zandrel )\nG54\nG21\nG90\nG00 Z2.000\nG00 X0.000 Y25.400\nG01 Z2.000 F1000\nG01 X25.400 Y25.400\n"
            "G01 X25.400 Y0.000\nG01 X0.000 Y0.000\nG01 X0.000 Y25.400\nM05\nM30\n");
  const std::string fcm = Export("Größenmaß.fcm");
  Out head, tail;
  head.Raw("Größen")
      .U8({9})
      .U16({'G', 'r', 0xF6, 0xDF, 'e', 'n', 'm', 'a', 0xDF})
      .U8({1, 32, 0, 1, 32, 0, 3, 3})
      .I32({1262});
  tail.Raw("1WEB").I32({200, 16, 0, 29667, 29880, 700, 1, 0, 140, 1}).U16({0}).I32({0, 0, 2540, 2540, 1});
  tail.F32({1, 0, 0, 1, 1270, 1270}).I32({0, 0, 4, 4}).Text8("A").Raw("01").I32({1, 68, 4, 2, 1, 0}).U8({0, 0, 0, 63});
  tail.I32({-1270, -1270, 0, 4, 1270, -1270, 1270, 1270, -1270, 1270, -1270, -1270});
  const std::string start = Out().Raw("#FCM0100").U8({1, 132, 215, 23}).I32({39 + 1262 + 8}).Get() + head.Get();
  EXPECT_EQ(fcm, start + fcm.substr(start.size(), 1262) + tail.Get());
  TestFile("preview.bmp").WriteWholeFile(fcm.substr(start.size(), 1262));
  const CZR_Image preview = ReadByMagick("preview.bmp");
  EXPECT_EQ(preview.GetRect(), (CZR_Rect{0, 0, 92, 100}));
  EXPECT_THAT((std::array{*preview.GetPixel(46, 50), *preview.GetPixel(20, 50)}), ElementsAre(0xFF000000, 0xFFFFFFFF));

  for (const char* const ending : {"plt", "nc", "fcm"})
    EXPECT_FALSE(ZR_Exporters()[ending].write(page, TestFile("no/folder"), ExportParts::All));
}

TEST_F(CutFiles, CurvesHaveTheirStepsAndHolesAreNotJoined) {
  CZR_VyrnObject& shape = *root.AddChild(ZR_NewShape());
  shape.GetPathList().AddCircle({0, 0, 192, 192});
  for (const auto& [resolution, moves] :
       {std::pair(PlotOptions::Low, 39), {PlotOptions::Normal, 53}, {PlotOptions::High, 159}}) {
    EXPECT_EQ(std::ranges::count(Export("a.plt", {.resolution = resolution}), 'D'), 4 * moves);
  }
  shape.SetEffect(std::make_shared<CZR_VyrnPierceSettings>());
  const std::string plt = Export("a.plt"), fcm = Export("a.fcm");
  EXPECT_GT(fcm.size(), 200u);
  EXPECT_FALSE(Import("a.fcm", fcm).object) << "it has a line";
  const ObjectPtr dots = Import("a.plt", plt).object;
  for (const auto& dot : dots->GetPathList().GetPaths()) EXPECT_LT(dot->GetLength(), 0.5);
  shape.SetEffect(std::make_shared<CZR_VyrnPierceSettings>(10));
  EXPECT_EQ(std::ranges::count(Export("a.plt"), 'D'), 1) << "a single hole";
}

TEST_F(CutFiles, PltIsDrawnByHp2xxAndComesBack) {
  const Lines lines = DrawSample();
  const ObjectPtr back = Import("a.plt", Export("a.plt")).object;
  back->SetPosition(1, 1);
  EXPECT_TRUE(AreAlike(LinesOf(*back), lines, 0.005));

  Call({"hp2xx", "-q", "-t", "-m", "png", "-d", "100", "-f", TestFile("plot.png").GetPath(),
        TestFile("a.plt").GetPath()});
  const CZR_Image drawn = ReadByMagick("plot.png", "-trim");
  EXPECT_NEAR(drawn.GetWidth(), 600, 4);
  EXPECT_NEAR(drawn.GetHeight(), 400, 4);
}

// Else they would be cut into a piece that has moved. What lies apart keeps its place.
TEST_F(CutFiles, HolesAreCutBeforeTheirPieces) {
  for (const auto& [left, right] : {std::pair(400, 480), {100, 300}, {110, 290}, {120, 140}, {200, 220}, {500, 580}})
    AddRect(root, {double(left), double(left), double(right), double(right)});
  const auto listStarts = [this] {
    std::string starts;
    for (const CZR_String& row :
         CZR_String(Export("a.plt", {.units = 96, .origin = PlotOptions::TopLeft})).Split(";")) {
      if (row.starts_with("PU")) starts += row.substr(2, row.find(',') - 2) + " ";
    }
    return starts;
  };
  CZR_VyrnCutOrderOptions& order = document.GetCutPlan().order;
  EXPECT_EQ(listStarts(), "400 120 200 110 100 500 0 ");
  order.sort = CZR_VyrnCutOrderOptions::BackToFront;
  EXPECT_EQ(listStarts(), "400 120 200 110 100 500 0 ");
  order.innerFirst = false;
  EXPECT_EQ(listStarts(), "400 100 110 120 200 500 0 ");
  order.sort = CZR_VyrnCutOrderOptions::FrontToBack;
  EXPECT_EQ(listStarts(), "500 200 120 110 100 400 0 ");
}

TEST_F(CutFiles, GCodeHasTheSamePathFromItsOwnCorner) {
  const Lines lines = DrawSample();
  constexpr Point corner{1, 5};
  Lines read;
  for (const CZR_String& row : CZR_String(Export("a.nc")).Split("\n")) {
    int isCut = 0;
    Point at;
    if (std::sscanf(row.c_str(), "G0%d X%lf Y%lf", &isCut, &at.x, &at.y) != 3) continue;
    if (!isCut) read.emplace_back();
    read.back().push_back({corner.x + at.x / 25.4, corner.y - at.y / 25.4});
  }
  EXPECT_TRUE(AreAlike(read, lines, 0.01 / 25.4));
}

// A sticker with a hole, a square that lies there twice, and a weeding line that has come to run through it.
TEST_F(CutFiles, WhatIsMendedBeforeACutIsMendedInFilesForOne) {
  AddRect(root, {96, 96, 400, 400}).SetCutDrawType(CutDrawType::PrintCutCut);
  AddRect(root, {200, 200, 250, 250});
  for (int i = 0; i < 2; ++i) AddRect(root, {500, 96, 600, 200});
  CZR_VyrnObject& weeding = *root.AddChild(ZR_NewShape());
  weeding.GetPathList().MoveTo(PathEnd::Open, 450, 150);
  weeding.GetPathList().LineTo(650, 150);
  weeding.GetPathList().EndPath(PathEnd::Open);
  weeding.SetName("<Weeding>");
  for (const char* const ending : {"plt", "nc", "fcm"}) {
    const CZR_String name = CZR_String("a.") + ending;
    const auto countLines = [&] {
      const std::string file = Export(name);
      if (ending == std::string_view("fcm")) return CountPaths(*Import(name, file).object);
      const std::string_view down = ending == std::string_view("nc") ? "G01 Z" : "PU";
      std::size_t count = 0;
      for (std::size_t at = 0; (at = file.find(down, at)) != file.npos; ++at) ++count;
      return count - (down == "PU");  // the last one lifts the pen
    };
    document.GetCutPlan() = {};
    EXPECT_EQ(countLines(), 3u) << ending;
    document.GetCutPlan().asSeen = false;
    EXPECT_EQ(countLines(), 5u) << ending;
  }
}

TEST_F(CutFiles, FcmComesBackInItsPlaceAPieceAnObject) {
  const Lines lines = DrawSample();
  const std::string file = Export("a.fcm");
  const ObjectPtr back = Import("a.fcm", "#V" + file.substr(2)).object;
  EXPECT_TRUE(AreAlike(LinesOf(*back), lines, 0.01 / 25.4));
  ASSERT_EQ(back->GetChildren().size(), 3u);
  EXPECT_EQ(back->GetChild(1)->GetPathCount(), 2u);
  ExpectNeverWholeWhenCut("a.fcm", file, 7);
}

TEST_F(CutFiles, FcmHasStonesAsCirclesAndTellsTheUseOfALine) {
  CZR_VyrnObject& shape = AddRect(root, {96, 96, 192, 192});
  for (const auto& [type, flags] :
       {std::pair(CutDrawType::Draw, 4.), {CutDrawType::PrintCutCut, 6}, {CutDrawType::Score, 2}}) {
    shape.SetCutDrawType(type);
    EXPECT_THAT(Export("a.fcm"), testing::HasSubstr(Out().I32({68, 4, flags}).Get()));
  }
  shape.SetEffect(std::make_shared<CZR_VyrnRhinestoneSettings>());
  const std::string file = Export("a.fcm");
  EXPECT_THAT(file, testing::HasSubstr(Out().I32({28, 4, 0x12, 0, 1}).Get()));
  EXPECT_TRUE(AreAlike(LinesOf(*Import("a.fcm", file).object), LinesOf(*shape.GetEffectObject()), 0.02 / 25.4));
}

// On the mat, too, they lie along a line that is not seen.
TEST_F(CutFiles, StonesAndHolesHaveALookOfTheirOwnInDrawings) {
  CZR_VyrnObject& shape = AddRect(root, {96, 96, 192, 192});
  shape.SetStrokeColor(CZR_Color(255, 0, 0));
  shape.SetStrokeWidth(9);
  shape.SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{20, 10}, true));
  const std::pair<EffectPtr, std::pair<CZR_Color, const char*>> cases[] = {
      {std::make_shared<CZR_VyrnRhinestoneSettings>(), {CZR_Color(0, 0, 255), "fill:#0000FF;stroke:none;"}},
      {std::make_shared<CZR_VyrnRhinestoneSettings>(),
       {CZR_Color(255, 255, 255), "fill:#FFFFFF;stroke:#AAAAAA;stroke-width:0.375;"}},
      {std::make_shared<CZR_VyrnPierceSettings>(),
       {CZR_Color(0, 0, 255), "fill:none;stroke:#000000;stroke-width:1.5;"}}};
  for (const auto& [effect, look] : cases) {
    shape.SetFillColor(look.first);
    shape.SetEffect(effect);
    CZR_VyrnExportOptions options;
    ASSERT_TRUE(CZR_VyrnObjectExporterSvg().Export(page, TestFile("a.svg"), options));
    EXPECT_THAT(ContentOf(TestFile("a.svg")),
                testing::AllOf(testing::HasSubstr(look.second), testing::Not(testing::HasSubstr("dasharray"))));
  }
}

// Machines and the web service write the same records with more in them.
TEST_F(CutFiles, FcmOfOtherMakers) {
  AddRect(root, {0, 0, 96, 96});
  CZR_VyrnObject& line = AddRect(root, {192, 0, 288, 96});
  ZR_SetDraw(line);
  const std::string file = Export("a.fcm"), square = "0,0 1,0 1,1 0,1 0,0 z", other = "2,0 3,0 3,1 2,1 2,0 z";
  const std::string mat = Out().I32({16, 0, 29667, 29880, 700}).Get(), names = Out().U8({1, 32, 0, 1, 32, 0}).Get();
  const std::string author = Out().U8({30}).Get() + std::string(60, 'a') + Out().U8({1, 32, 0}).Get();
  const std::string isPlaced = Out().F32({1, 0, 0, 1, 1270, 1270}).Get();
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {mat, Out().I32({56, 0, 29667, 29880, 2000, 0, 4, 11, 22, 33, 44, 55, 66, 77, 88}).Get(), square},
      {names, author, square},
      {isPlaced, Out().F32({2, 0, 0, 0.5, 2540, 635}).Get(), "0,0 2,0 2,0.5 0,0.5 0,0 z"},
      {isPlaced, Out().F32({0, 0, 0, 0, 1270, 1270}).Get(), square},
  };
  for (const auto& [ours, theirs, expected] : cases) {
    ASSERT_NE(file.find(ours), file.npos);
    const ObjectPtr back = Import("a.fcm", std::string(file).replace(file.find(ours), ours.size(), theirs)).object;
    EXPECT_EQ(Describe(back.get()), "[" + expected + "; " + other + "]");
    EXPECT_EQ(back->GetChild(0)->GetCutDrawType().value, CutDrawType::Cut);
    EXPECT_EQ(back->GetChild(1)->GetCutDrawType().value, CutDrawType::Draw);
  }
}

// A card with a drawing on it, in the order of the machine: once it is cut out, nothing can be drawn on it.
TEST_F(CutFiles, FcmShowsWhatIsDrawnOnWhatIsCut) {
  ZR_SetDraw(AddRect(root, {48, 48, 72, 72}));
  AddRect(root, {0, 0, 96, 96});
  const ObjectPtr back = Import("a.fcm", Export("a.fcm")).object;
  ASSERT_EQ(back->GetChildren().size(), 2u);
  EXPECT_EQ(back->GetChild(0)->GetCutDrawType().value, CutDrawType::Draw);
  for (const ObjectPtr& shape : back->GetChildren())
    EXPECT_TRUE(ZR_HasVisibleStroke(*shape) && !ZR_HasVisibleFill(*shape));
  EXPECT_NE(back->GetChild(0)->GetStrokeColor().value, back->GetChild(1)->GetStrokeColor().value);
}

// As machines write what they have scanned.
TEST_F(CutFiles, FcmHidesNoPieceUnderItsSheet) {
  AddRect(root, {48, 48, 72, 72});
  CZR_VyrnObject& sheet = AddRect(root, {0, 0, 96, 96});
  const auto isFilled = [&] { return ZR_HasVisibleFill(*Import("a.fcm", Export("a.fcm")).object->GetChild(0)); };
  EXPECT_FALSE(isFilled());
  sheet.GetPathList().AddRect({40, 40, 80, 80});  // now it lies around the other
  sheet.RecomputeBoundsFromPaths();
  EXPECT_TRUE(isFilled());
}

// The machine's mat is fed by its short side.
TEST_F(CutFiles, FcmStandsUprightAndHasAPieceForEachMemberOfAFolder) {
  DocumentMat mat;
  mat.SetMatSizeUnits({24000, 12000});
  mat.SetOrientation(DocumentMat::Horizontal);
  mat.UpdateUsableArea({});
  document.SetMat(mat);
  CZR_VyrnObject& folder = *root.AddChild(ZR_NewContainer(ObjectKind::Folder));
  for (const double x : {96, 1920}) {
    CZR_VyrnObject& part = *folder.AddChild(ZR_NewContainer(ObjectKind::Group));
    AddRect(part, {x, 96, x + 96, 288});
    ZR_SetDraw(AddRect(part, {x + 24, 120, x + 48, 144}));
  }
  Lines lines = LinesOf(root);
  for (Point& at : lines | std::views::join) at = {12 - at.y, at.x};
  const std::string file = Export("a.fcm");
  const std::string twoPieces = Out().I32({16, 1, 29667, 60360, 700, 2}).Get();
  EXPECT_THAT(file, testing::HasSubstr(twoPieces));
  const ObjectPtr back = Import("a.fcm", file).object;
  EXPECT_TRUE(AreAlike(LinesOf(*back), lines, 0.01 / 25.4));
  EXPECT_EQ(back->GetChildren().size(), 2u) << "each with what is drawn on it";

  // Many programs put all of a drawing into one group; an opened file keeps its pieces.
  CZR_VyrnObject& wrapper = *folder.AddChild(ZR_NewContainer(ObjectKind::Group));
  for (const int part : {0, 0}) wrapper.AddChild(folder.RemoveChild(*folder.GetChild(std::size_t(part))));
  EXPECT_THAT(Export("a.fcm"), testing::HasSubstr(twoPieces));
  root.RemoveChild(folder);
  root.AddChild(Import("a.fcm", file).object);
  mat.SetOrientation(DocumentMat::Vertical);
  document.SetMat(mat);
  EXPECT_THAT(Export("a.fcm"), testing::HasSubstr(twoPieces));
}

TEST(BatchFcm, FoldersAndArchives) {
  namespace fs = std::filesystem;
  fs::create_directories(TestFile("in/a/b").GetPath().c_str());
  fs::create_directory_symlink("..", TestFile("in/a/round").GetPath().c_str());
  for (const char* const name : {"in/x.svg", "in/a/b/x.SVG", "in/a/v1.2.svg", "in/other.pdf"})
    TestFile(name).WriteWholeFile("<svg><rect x='50' y='50' width='72' height='36'/></svg>");
  TestFile("in/bad.svg").WriteWholeFile("<svg/>");
  for (const char* const name : {"in/A SVGCuts kit.zip", "in/foreign.zip"})
    ZR_ZipFiles({TestFile("in/a/b/x.SVG")}, TestFile(name));

  const std::tuple<bool, bool, const char*> cases[] = {
      {false, false, "x.fcm x_1.fcm "},
      {true, false, "v1.2.fcm x.fcm x_1.fcm x_2.fcm "},
      {true, true, "a/b/x.fcm a/v1.2.fcm x.fcm x_1.fcm "},
  };
  const CZR_Path output = TestFile("out");
  for (const auto& [withSubfolders, keepsFolders, expected] : cases) {
    output.DeleteFile(), output.CreateFolder();
    ZR_RunJob("", [&](CZR_VyrnProgress& progress) {
      const CZR_VyrnBatchFcmParams params{output, withSubfolders, keepsFolders};
      EXPECT_THAT(ZR_ConvertToFcm({TestFile("in/")}, params, progress).failed, ElementsAre(CZR_Path("bad.svg")));
      return true;
    });
    std::set<std::string> names;
    for (const auto& entry : fs::recursive_directory_iterator(output.GetPath().c_str())) {
      if (entry.is_regular_file()) names.insert(entry.path().native().substr(output.GetPath().size() + 1) + " ");
    }
    EXPECT_EQ(std::accumulate(names.begin(), names.end(), std::string()), expected);
  }
  EXPECT_EQ(Describe(Import(TestFile("out/x.fcm")).object.get()), "[0,0 1,0 1,0.5 0,0.5 0,0 z]");
}

// As it is cut from the mat.
TEST(BatchFcm, HasWhatIsSeenOfADrawing) {
  const std::pair<const char*, const char*> cases[] = {
      {"<clipPath id='c'><rect width='72' height='36'/></clipPath><g clip-path='url(#c)'><rect width='720' "
       "height='360'/><rect x='400' width='20' height='20'/></g>",
       "[1,0.5 0,0.5 0,0 1,0 1,0.5 z]"},
      {"<rect width='72' height='36'/><g visibility='hidden'><rect width='9' height='9'/></g>",
       "[0,0 1,0 1,0.5 0,0.5 0,0 z]"},
      {"<rect width='7200' height='3600'/>", "[0,0 100,0 100,50 0,50 0,0 z]"},  // larger than any mat
      {"<g visibility='hidden'><rect width='9' height='9'/></g>", "failed"}};
  for (const auto& [body, expected] : cases) {
    TestFile("seen.svg").WriteWholeFile(ZR_FormatText("<svg>%s</svg>", body));
    CZR_String found = "failed";
    ZR_RunJob("", [&](CZR_VyrnProgress& progress) {
      if (ZR_ConvertToFcm({TestFile("seen.svg")}, {TestFile("seen")}, progress).failed.empty())
        found = Describe(Import(TestFile("seen/seen.fcm")).object.get());
      return true;
    });
    EXPECT_EQ(found, expected) << body;
    TestFile("seen").DeleteFile();
  }
}
