/*
 * Writes DXF drawings as short strings of words, imports them, and compares outlines, names,
 * colours, dashes and the report's counts. Dxf wraps entities and blocks in a complete file, Line
 * and NestedBlocks supply common pieces, and Describe turns the result into text. One test instead
 * has a Python script write drawings with ezdxf and compares the flattened lines with the points
 * that it lists. DXF has y upward and the document downward, so the sign of y changes between
 * input and expectation. The later tests are about limits: bad numbers, strays, deep nesting and
 * huge counts.
 */
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokePattern.h"
#include "formats/craft/dxf/VyrnObjectImporterDxf.h"
#include "tests/formats/craft/Imports.h"

namespace {

// The words are the lines of the file.
std::string Dxf(const std::string& entities, const std::string& blocks = "", int units = 1) {
  // Group codes and values alternate, one to a line, so no value may contain a space, and a
  // non-empty entities or blocks must end with one because a 0 follows directly. The $OTHER
  // variable has the same code 70 as $INSUNITS and a different value, so a reader that ignores the
  // variable's name gets the wrong unit.
  CZR_String text = ZR_FormatText(
      "999 note 0 SECTION 2 HEADER 9 $OTHER 70 5 9 $INSUNITS 70 %d 0 ENDSEC 0 SECTION 2 TABLES 0 DIMSTYLE 2 big 41 0.8 "
      "0 ENDSEC 0 SECTION 2 BLOCKS %s0 ENDSEC 0 SECTION 2 ENTITIES %s0 ENDSEC 0 EOF",
      units, blocks, entities);
  text.ReplaceAll(" ", "\r\n");
  return text;
}

std::string Line(double x1, double y1, double x2, double y2) {
  // The x values need ten digits. With plain %g, which keeps six, 5000002 would be written as
  // 5e+06 and a line from 5e6 to 5e6 + 2 would have no length.
  return ZR_FormatText("0 LINE 10 %.10g 20 %g 11 %.10g 21 %g ", x1, y1, x2, y2);
}

// Each inserts the next that often.
std::string NestedBlocks(int count, int inserts) {
  // Drawing starts at b0, and each block adds one line of its own. With 30 blocks of 10 inserts
  // b29 would be drawn 10 to the 29th times, though the text stays small. The last block's inserts
  // name a block that does not exist.
  std::string text;
  for (int i = 0; i < count; ++i) {
    text += ZR_FormatText("0 BLOCK 2 b%d ", i) + Line(0, 0, 1, 1);
    for (int k = 0; k < inserts; ++k) text += ZR_FormatText("0 INSERT 2 b%d ", i + 1);
    text += "0 ENDBLK ";
  }
  return text;
}

}  // namespace

TEST(Dxf, DrawsWhatEzdxfDraws) {
  // The script gets the test folder as its argument and must leave a .dxf and a .txt there for
  // each name below; without Python at this path the test cannot pass.
  Call({"/usr/bin/python3", ZR_FIXTURES "/drawings.py", TestFile("").GetPath()});
  for (const std::string name : {"R12-asc-in", "R12-bin-mm", "R2018-asc-mm", "R2018-bin-in"}) {
    SCOPED_TRACE(name);
    Lines expected;
    std::ifstream rows(TestFile(name + ".txt").GetPath());
    for (std::string row; std::getline(rows, row);) {
      // A row of the text file is one line of the drawing, as pairs of x and y in inches.
      expected.emplace_back();
      std::istringstream numbers(row);
      for (Point point; numbers >> point.x >> point.y;) expected.back().push_back(point);
    }
    CZR_VyrnObjectImporterDxf importer;
    if (name == "R12-bin-mm") importer.SetUnits(DxfUnits::Millimetres);  // it has no way to say so
    const ObjectPtr drawing = importer.Import(TestFile(name + ".dxf"), {});
    ASSERT_TRUE(drawing);
    EXPECT_TRUE(AreAlike(LinesOf(*drawing), expected, 0.002));
    EXPECT_EQ(drawing->GetName().value, name + ".dxf");
    EXPECT_EQ(importer.m_report.problem, TextId{});
    EXPECT_EQ(importer.m_report.texts, 1);
    const Bytes file = *TestFile(name + ".dxf").ReadWholeFile();
    // Dropping the last byte means that a file short of just that byte is not tried. The step of a
    // thirteenth of the size keeps it to about thirteen imports for each file.
    ExpectNeverWholeWhenCut(name + ".dxf", ZR_AsText(file).substr(0, file.size() - 1), file.size() / 13);
  }
}

TEST(Dxf, Entities) {
  // Four loose lines, in mixed order and direction, join into one closed path. Units are codes: 4
  // is millimetres, 6 metres, 9 mils, 14 decimetres, and 0 states none. 508 metres are 20000
  // inches and come out as 20, a thousandth. Arcs break after 11.25 degrees: from 350 to 10 the
  // break is at 1.25, where y is -0.02 after the flip. The bulge of 1 on the polyline's last point
  // makes its closing side a half circle. Empty or missing blocks and endless lines draw nothing.
  const std::pair<std::string, std::string> cases[] = {
      {Dxf(Line(0, 0, 1, 0) + Line(1, 1, 0, 1) + Line(1, 0, 1, 1) + Line(0, 0, 0, 1)), "1,-1 0,-1 0,0 1,0 1,-1 z"},
      {Dxf(Line(0, 0, 25.4, 0), "", 4), "0,0 1,0"},
      {Dxf(Line(0, 0, 12, 0), "", 0), "0,0 12,0"},
      {Dxf(Line(0, 0, 0.254, 0), "", 6), "0,0 10,0"},
      {Dxf(Line(0, 0, 508, 0), "", 6), "0,0 20,0"},  // a street
      {Dxf(Line(0, 0, 1000, 0), "", 9), "0,0 1,0"},
      {Dxf(Line(0, 0, 0.254, 0), "", 14), "0,0 1,0"},
      {Dxf(Line(5e6, 0, 5e6 + 2, 0)), "0,0 2,0"},
      {Dxf(Line(0, 0, 1, 0) + "0 LINE 67 1 11 9 21 9 "), "0,0 1,0"},         // the sheet's frame
      {Dxf("0 POLYLINE 67 1 0 VERTEX 0 VERTEX 10 2 0 SEQEND "), "0,0 2,0"},  // a drawing on the sheet alone
      {Dxf("0 ARC 40 1 50 350 51 10 "), "0.98,0.17 ~1,-0.02 ~0.98,-0.17"},
      {Dxf("0 ARC 40 1 50 -370 51 10 "), "0.98,0.17 ~1,-0.02 ~0.98,-0.17"},
      {Dxf("0 ARC 40 1 50 10 51 10 0 INSERT 2 none 0 INSERT 2 b 0 XLINE 11 1 " + Line(0, 0, 1, 0),
           "0 BLOCK 2 b 0 ENDBLK "),
       "0,0 1,0"},
      {Dxf("0 ELLIPSE 11 2 40 0.5 41 0 42 6.283185307179586 "), "0,-1 ~-2,0 ~0,1 ~2,0 ~0,-1 z"},
      {Dxf("0 ELLIPSE 11 2 40 0.5 41 0 42 6.28318531 "), "0,-1 ~-2,0 ~0,1 ~2,0 ~0,-1 z"},
      {Dxf("0 LWPOLYLINE 70 129 10 0 20 0 10 2 20 0 42 1 "), "0,0 2,0 ~1,-1 ~0,0 z"},
      {Dxf("0 LEADER 3 big 10 0 20 0 10 2 20 0 10 3 20 1 "), "[0,0 2,0 3,-1; 0,0 0.99,-0.17 0.99,0.17 0,0 z]"},
      {Dxf("0 LEADER 71 0 10 0 20 0 10 2 20 0 "), "[0,0 2,0]"},
  };
  for (const auto& [file, expected] : cases) EXPECT_EQ(Describe(Import("a.dxf", file).object.get()), expected) << file;
  // From 0 to 0 is a full turn of 32 curves: one starting point and three more for each curve give
  // 97. The arc from 10 to 10 in the table above draws nothing.
  EXPECT_EQ(Import("a.dxf", Dxf("0 ARC 40 1 50 0 51 0 ")).object->GetPathList().GetPointCount(), 1 + 32 * 3u);
}

TEST(Dxf, HasTheDocumentsUnitWhereItStatesNoneHoweverLargeItIs) {
  for (const double length : {10, 120}) {
    // In a document in centimetres the file's numbers count as millimetres, so 120 gives 120 /
    // 25.4 = 4.72 inches. In inches it gives 120, and must not be taken for another unit for being
    // so large.
    for (const auto& [unit, inches] : {std::pair(Unit::Inch, 1.), {Unit::Centimetre, 1 / 25.4}}) {
      CZR_VyrnObjectImporterDxf importer;
      importer.m_place = {unit, {12, 12}};
      EXPECT_NEAR(importer.ImportData(Dxf(Line(0, 0, length, 0), "", 0), {})->GetWidth(), length * inches, 1e-9);
    }
  }
}

TEST(Dxf, LinetypesAreDashes) {
  // Code 49 gives the lengths, positive for a dash, negative for a gap and 0 for a dot. The layer
  // asks for PERF while the table has Perf, so names are matched whatever their case.
  const std::string tables =
      "0 LTYPE 2 Perf 49 3 49 -1 0 LTYPE 2 DASHDOT 49 -2 49 4 49 -2 49 0 0 LTYPE 2 CONTINUOUS 0 LTYPE 2 FINE 49 0.001 "
      "49 -0.001 0 LAYER 2 TEAR 6 PERF 0 BLOCK 2 b 0 LINE 8 0 6 ByBlock 11 50 0 ENDBLK ";
  constexpr double kMillimetre = 96 / 25.4;
  // Lengths are in millimetres. DASHDOT starts with a gap in the file; it is turned round to begin
  // with the dash of 4, and its dot becomes one unit of 1/96 inch. Code 48 doubles 3 and 1 to 6
  // and 2. Dashes as fine as 0.001 and unknown names give a solid line. The line in block b takes
  // its linetype from the insert, or from the insert's layer.
  const std::pair<std::string, std::vector<double>> cases[] = {
      {"0 LINE 11 50 8 TEAR ", {3, 1}},
      {"0 LINE 11 50 8 TEAR 6 BYLAYER 48 2 ", {6, 2}},
      {"0 LINE 11 50 8 TEAR 6 Continuous ", {}},
      {"0 LINE 11 50 6 DashDot ", {4, 2, 1 / kMillimetre, 2}},
      {"0 LINE 11 50 6 FINE ", {}},
      {"0 LINE 11 50 6 NONE ", {}},
      {"0 INSERT 2 b 6 PERF ", {3, 1}},
      {"0 INSERT 2 b 8 TEAR ", {3, 1}},
      {"0 INSERT 2 b ", {}},
      {"0 LINE 11 50 8 TEAR 0 LINE 10 50 11 70 8 TEAR ", {3, 1}},  // joined
  };
  for (const auto& [entity, lengths] : cases) {
    const ObjectPtr drawing = Import("a.dxf", Dxf(entity, tables, 4)).object;
    const DashPtr dashes = drawing->GetDashPattern().value;
    ASSERT_EQ(dashes ? dashes->GetLengths().size() : 0, lengths.size()) << entity;
    for (std::size_t i = 0; i < lengths.size(); ++i)
      EXPECT_NEAR(dashes->GetLengths()[i], lengths[i] * kMillimetre, 1e-9) << entity;
    // One path in every case shows that dashes stay a style of the line and do not cut it into
    // pieces.
    EXPECT_EQ(ZR_CountOutline(*drawing, true).paths, 1u) << entity;
  }
}

TEST(Dxf, LayersNameTheirShapes) {
  // The name comes out as the layer table spells it, Cut and not CUT, and layer 0 gives none. The
  // bytes F6 and DF are ö and ß in a single-byte code page, not UTF-8. The literal is split before
  // the e because C++ would read it as one more hexadecimal digit.
  const ObjectPtr drawing = Import("a.dxf", Dxf("0 CIRCLE 40 1 8 CUT 0 CIRCLE 40 2 8 Gr\xF6\xDF"
                                                "e 0 CIRCLE 40 3 8 0 ",
                                                "0 LAYER 2 Cut "))
                                .object;
  std::vector<std::string> names;
  for (const ObjectPtr& shape : drawing->GetChildren()) names.push_back(shape->GetName().value);
  EXPECT_THAT(names, testing::ElementsAre("Cut", "Größe", ""));

  // An insert becomes a group named after its block, but names that start with a star belong to
  // blocks without a name of their own.
  for (const auto& [block, name] : {std::pair<std::string, std::string>("\xC4rmel", "Ärmel"), {"*U3", ""}}) {
    const std::string rings = "0 CIRCLE 40 1 0 CIRCLE 40 2 ";
    const ObjectPtr sheet =
        Import("a.dxf", Dxf("0 INSERT 2 " + block + " " + rings, "0 BLOCK 2 " + block + " " + rings + "0 ENDBLK "))
            .object;
    EXPECT_EQ(sheet->GetChild(0)->GetName().value, name);
  }
}

// Beside lines they are left out, and told: most of them lie in such.
TEST(Dxf, HatchesHaveEdgesWhereThereIsNothingElse) {
  // The first edge is a polyline of two points with bulges of 1, a circle around 2,1. The second
  // is a line from 0,0 to 4,0, a half circle of radius 2 around 4,2 and a line back from 4,4.
  // Together they reach from 0 to 6 and from 0 to 4, hence the size below.
  const std::string area =
      "0 HATCH 10 0 20 0 2 SOLID 91 2 92 7 72 1 73 1 93 2 10 1 20 1 42 1 10 3 20 1 42 1 97 0 "
      "92 1 93 3 72 1 10 0 20 0 11 4 21 0 72 2 10 4 20 2 40 2 50 270 51 450 73 1 72 1 10 4 20 4 11 0 21 0 97 0 75 1 ";
  const ObjectPtr shape = Import("a.dxf", Dxf(area)).object;
  EXPECT_EQ(shape->GetPathCount(), 2u);
  EXPECT_LT(ZR_Distance(shape->GetSize(), {6, 4}), 0.01);
  EXPECT_TRUE(ZR_HasVisibleFill(*shape));
  const Imported both = Import("a.dxf", Dxf(area + Line(0, 0, 1, 0)));
  EXPECT_EQ(Describe(both.object.get()), "0,0 1,0");
  EXPECT_EQ(both.report.others, 1);
}

TEST(Dxf, CutsSideBySideStayTwo) {
  // The ends lie 0.2 mm apart, near enough to be mistaken for one spot. Joining them would turn
  // two cuts into one.
  const ObjectPtr slit = Import("a.dxf", Dxf(Line(0, 0, 40, 9) + Line(0, 0.2, 40, 9.2), "", 4)).object;
  EXPECT_EQ(ZR_CountOutline(*slit, true).paths, 2u);
}

TEST(Dxf, ShowsWhatCadProgramsShowInItsColours) {
  // Four ways to hide a layer: a negative colour switches it off, flag 1 in code 70 freezes it,
  // 290 with 0 keeps it from being plotted, and Defpoints is not plotted whatever its colour.
  const std::string layers =
      "0 LAYER 2 CUT 62 1 0 LAYER 2 OFF 62 -1 0 LAYER 2 COLD 70 1 0 LAYER 2 NOTES 290 0 0 LAYER 2 DEFPOINTS 62 7 ";
  const std::string blocks = layers + "0 BLOCK 2 b 0 CIRCLE 8 0 62 0 40 1 0 CIRCLE 8 CUT 40 2 0 ENDBLK ";
  const std::string circle = "0 CIRCLE 40 1 8 ";
  // Colours are packed with red in the lowest byte: the file's 1122867 is 0x112233 and is expected
  // as 0x332211. White, colour 7 and an unknown layer give black. An insert on a layer that is off
  // loses its layer 0 circle but keeps the one on CUT, while a frozen layer hides the whole
  // insert, counted once. Lines that touch join only within one colour.
  const std::tuple<std::string, std::vector<unsigned>, long> cases[] = {
      {circle + "CUT ", {0x0000FF}, 0},
      {circle + "CUT 62 5 ", {0xFF0000}, 0},
      {circle + "CUT 62 7 " + circle + "CUT 420 16777215 " + circle + "NONE ", {0, 0, 0}, 0},
      {circle + "CUT 420 1122867 ", {0x332211}, 0},
      {circle + "CUT 62 30 ", {0x0080FF}, 0},
      {circle + "CUT " + circle + "OFF " + circle + "COLD " + circle + "NOTES " + circle + "Defpoints " + circle +
           "CUT 60 1 ",
       {0x0000FF},
       5},
      {"0 INSERT 2 b 8 OFF 62 3 ", {0x0000FF}, 1},
      {"0 INSERT 2 b 62 3 ", {0x00FF00, 0x0000FF}, 0},
      {circle + "CUT 0 INSERT 2 b 8 COLD ", {0x0000FF}, 1},
      {circle + "CUT 0 INSERT 2 b 60 1 ", {0x0000FF}, 1},
      {Line(0, 0, 1, 0) + "62 1 " + Line(1, 0, 1, 1) + "62 1 " + Line(1, 1, 0, 0) + "62 3 ", {0x0000FF, 0x00FF00}, 0},
  };
  for (const auto& [entities, colors, leftOut] : cases) {
    const Imported result = Import("a.dxf", Dxf(entities, blocks));
    std::vector<unsigned> found;
    // Looks at leaves alone, as groups would add colours of their own to the list. The mask drops
    // the top byte, which is not part of the colour.
    result.object->Walk([&](const CZR_VyrnObject& object) {
      if (object.GetChildren().empty()) found.push_back(object.GetStrokeColor().value.GetPacked() & 0xFFFFFF);
    });
    EXPECT_EQ(found, colors) << entities;
    EXPECT_EQ(result.report.others, leftOut) << entities;
  }
}

// Ends that lie far apart on the page are not joined, however near they are in the file.
TEST(Dxf, ScalesBeforeItJoinsAndMeasures) {
  // At scale 10 the gap from 9 to 9.005 becomes 0.05 inch, so the lines stay two. At 0.1 a line of
  // 50000 is measured as 5000.
  CZR_VyrnObjectImporterDxf importer;
  importer.SetScale(10);
  const std::string lines = Dxf(Line(0, 0, 9, 0) + Line(9.005, 0, 20, 0));
  EXPECT_EQ(ZR_CountOutline(*importer.ImportData(lines, {}), true).paths, 2u);
  importer.SetScale(0.1);
  EXPECT_NEAR(importer.ImportData(Dxf(Line(0, 0, 50000, 0)), {})->GetWidth(), 5000, 1e-6);
}

TEST(Dxf, RefusesWhatItCannotDraw) {
  // A faulty number is damage here because no sound shape is left beside it. The block that
  // inserts itself twice would double at each level, so depth must stop it. Thirty levels pass the
  // depth check but not the amount of work, and neither do 1e9 columns by 1e9 rows.
  const std::pair<std::string, TextId> cases[] = {
      {"Hello", Text::kFileDamaged},
      {Dxf("0 TEXT 1 a 0 HATCH 0 SPLINE 71 3 11 0 21 0 11 1 21 1 "), Text::kNothingToImport},
      {Dxf("0 LINE 11 nan "), Text::kFileDamaged},
      {Dxf("0 CIRCLE 40 1e300 "), Text::kFileDamaged},
      {Dxf("0 ARC 40 1 51 what "), Text::kFileDamaged},
      {Dxf(Line(0, 0, 1e6, 0)), Text::kTooComplex},
      {Dxf("0 INSERT 2 b ", "0 BLOCK 2 b 0 INSERT 2 b 0 INSERT 2 b 0 ENDBLK "), Text::kTooDeep},
      {Dxf("0 INSERT 2 b0 ", NestedBlocks(1000, 1)), Text::kTooDeep},
      {Dxf("0 INSERT 2 b0 ", NestedBlocks(30, 10)), Text::kTooComplex},
      {Dxf("0 INSERT 2 b0 70 1e9 71 1e9 ", NestedBlocks(1, 0)), Text::kTooComplex},
  };
  for (const auto& [file, problem] : cases) {
    const Imported result = Import("a.dxf", file);
    EXPECT_FALSE(result.object);
    EXPECT_EQ(result.report.problem, problem) << file.substr(0, 400);
  }
}

TEST(Dxf, AnImpossibleOrStrayNumberCostsItsShapeAlone) {
  const std::string before = Line(0, 0, 1, 0), after = Line(0, 2, 1, 2);
  // What the two good lines give by themselves. Each bad entity is put between them and must leave
  // exactly this and add one to the count, whether its number is unreadable, overflows, or is
  // finite but far away like 2e7. One bad vertex costs its whole polyline.
  const CZR_String sound = Describe(Import("a.dxf", Dxf(before + after)).object.get());
  for (const std::string bad :
       {"0 LINE 10 3 11 1e308 ", "0 CIRCLE 40 nan ", "0 ARC 40 1 51 what ", "0 ELLIPSE 11 2 40 0.5 42 nan ",
        "0 LWPOLYLINE 10 5 20 5 10 6 20 5 10 6 20 -1e308 10 7 20 5 ", "0 INSERT 2 b 10 1e308 ", "0 LINE 10 3 11 2e7 ",
        "0 CIRCLE 10 1e9 40 1 ", "0 INSERT 2 b 20 -3e6 ",
        "0 POLYLINE 0 VERTEX 10 5 20 5 0 VERTEX 10 nan 42 1 0 VERTEX 10 7 20 5 0 SEQEND "}) {
    const Imported result = Import("a.dxf", Dxf(before + bad + after, "0 BLOCK 2 b 0 LINE 11 1 0 ENDBLK "));
    EXPECT_EQ(Describe(result.object.get()), sound) << bad;
    EXPECT_EQ(result.report.others, 1) << bad;
    EXPECT_EQ(result.report.problem, TextId{}) << bad;
  }
}

// However few there are.
TEST(Dxf, TheOnlyOtherShapeMayBeAStray) {
  const Imported result = Import("a.dxf", Dxf("0 CIRCLE 40 1 " + Line(0, 0, 2e7, 0)));
  EXPECT_EQ(Describe(result.object.get()), Describe(Import("a.dxf", Dxf("0 CIRCLE 40 1 ")).object.get()));
  EXPECT_EQ(result.report.others, 1);
}

// Twenty sheets of a terrain, drawn in metres side by side.
TEST(Dxf, ALargeDrawingHasNoStrays) {
  std::string sheets;
  // Five columns and four rows of diagonals, 61 apart across and 41 down, in whole-number
  // division: sheet 7 is in column 2, row 1 and runs from 122,41 to 182,81. The outer sheets lie
  // far from the middle, yet none may be taken for a stray, scaled down or not.
  for (int i = 0; i < 20; ++i) sheets += Line(i % 5 * 61, i / 5 * 41, i % 5 * 61 + 60, i / 5 * 41 + 40);
  CZR_VyrnObjectImporterDxf importer;
  for (const double scale : {1., 0.005}) {
    importer.SetScale(scale);
    const ObjectPtr all = importer.ImportData(Dxf(sheets, "", 6), {});
    ASSERT_TRUE(all);
    EXPECT_EQ(importer.m_report.others, 0);
    EXPECT_EQ(ZR_CountOutline(*all, true).paths, 20u);
  }
}

TEST(Dxf, WhatCannotBeDrawnIsTold) {
  // The numbers are the texts and the others in the report. Points and rays count as neither,
  // since there is nothing in them to cut.
  const std::tuple<std::string, long, long> cases[] = {
      {"0 MLINE 10 0 ", 0, 1}, {"0 REGION 1 x ", 0, 1}, {"0 MTEXT 1 a ", 1, 0}, {"0 POINT 10 0 0 RAY 10 0 ", 0, 0}};
  for (const auto& [entity, texts, others] : cases) {
    const ImportReport report = Import("a.dxf", Dxf(Line(0, 0, 1, 0) + entity)).report;
    EXPECT_EQ(std::pair(report.texts, report.others), std::pair(texts, others)) << entity;
  }
}

TEST(Dxf, EndsOnOneSpotWithoutNumberAreNotJoined) {
  // 120 columns by 100 rows without any spacing put 12000 copies of one line on the same spot.
  // Which end belongs to which cannot be told, so all must stay apart, and the search for partners
  // must still come to an end.
  const ObjectPtr all = Import("a.dxf", Dxf("0 INSERT 2 b0 70 120 71 100 ", NestedBlocks(1, 0))).object;
  EXPECT_EQ(ZR_CountOutline(*all, true).paths, 12000u);
}
