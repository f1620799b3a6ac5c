/*
 * Builds small sample drawings in the GSD, WPC, MTC and MDS formats, imports them through Import
 * and compares the object tree with a line of text from Describe. Names, colours, fills and
 * counts, which that text leaves out, are checked directly on the objects and the report. Damaged
 * input must give no object and a certain problem, and good samples are cut at many lengths to
 * show that a part is not taken for the whole. Coordinates in the expected texts are inches with y
 * downward, unless a test passes another factor.
 */
#include "core/files/ZipArchive.h"
#include "document/style/VyrnStrokePattern.h"
#include "formats/craft/VyrnObjectImporterMtc.h"
#include "generators/VyrnPatternFill.h"
#include "raster/VyrnObjectImage.h"
#include "tests/formats/craft/Imports.h"
#include "tests/formats/craft/Samples.h"
#include "text/VyrnObjectGroupText.h"

using testing::ElementsAre;

TEST(Gsd, ShapesLettersAndPicture) {
  const std::string file = GsdSample();
  const auto [folder, report] = Import("a.gsd", file);
  EXPECT_EQ(Describe(folder.get()),
            "[1,1 3,1 3,3 1,3 1,1 z | 1.5,2 ~2,1.75 ~2.5,2 ~2,2.25 ~1.5,2 z; 5,3 ~6,2 ~5,1; 1,4 ~2,5 ~3,4; "
            "4,4 5,4 5,5 4,4 z; 6,4 7,5; text 1,6; picture 4,6 5,8]");
  EXPECT_EQ(report.problem, TextId{});
  EXPECT_EQ(folder->GetChild(0)->GetStrokeColor().value, CZR_Color(0, 0, 255));
  EXPECT_EQ(folder->GetChild(0)->GetFillColor().value, CZR_Color(255, 0, 0));
  EXPECT_EQ(ZR_AsTextObject(folder->GetChild(5))->GetText(), u"Ä€");
  // The sample carries extra text behind the drawing's end. A cut inside that tail would lose
  // nothing of the drawing, so the file is shortened to the part that counts before the cuts
  // begin.
  ExpectNeverWholeWhenCut("a.gsd", file.substr(0, file.find("after the end")), 3);
  // Replacing the first byte by a small g spoils the signature, so the match has to mind the case
  // of letters.
  EXPECT_FALSE(Import("a.gsd", "g" + file.substr(1)).object);
}

TEST(Gsd, DrawingWithoutAShapeBeginsOne) {
  Out out;
  // The signature has 16 bytes and the padding 112, so the commands begin at byte 128. One line is
  // drawn from 0,0 to 5,1 in millimetres with y upward. Turned over and moved to the origin it
  // starts at 0,1 and ends at 5,0, and with no shape around it the drawing is named after the
  // whole file name.
  out.Raw("GRAPHTEC PRT&CUT").Pad(112).U8({1, 4, 0, 1, 12, 4, 4, 0, 12, 4, 4, 2}).F64({5, 1}).U8({0, 16});
  const ObjectPtr shape = Import("lone.gsd", out.Get()).object;
  EXPECT_EQ(Describe(shape.get(), 25.4), "0,1 5,0");
  EXPECT_EQ(shape->GetName().value, "lone.gsd");
}

TEST(Wpc, EachSchemaGivesTheSameDrawingUpright) {
  for (const int schema : {100, 104, 107, 108}) {
    SCOPED_TRACE(schema);
    const auto [group, report] = Import("a.wpc", WpcSample(schema));
    // The last child is compared with its own description, so this fixes only its place in the
    // tree; its form is tested by points below. The check of group matters because the expected
    // text is built even after a failed import: Describe then gives "nothing" and the assertion
    // fails without following a null pointer.
    ASSERT_EQ(Describe(group.get()),
              "[[0,4 1,4 ~0,3 0,4 z; 0,1 ~1,0]; 2,3.5 ~2.5,4 ~3,3.5 ~2.5,3 ~2,3.5 z; 2,1.5 ~3,2 ~4,1.5 ~3,1 ~2,1.5 z; "
              "4,4 5,4 5,3 4,3 4,4 z | 4,4 5,3 | 5,4 4,3; picture 5,0 6,2; [" +
                  Describe(group ? group->GetChild(5)->GetChild(0) : nullptr) + "]]");
    // Points are given in inches and multiplied by 96, the units per inch, so 7.95 becomes 763.2.
    // One lies near the lower right of the letter and the other near the upper left.
    const CZR_VyrnPath& letter = *group->GetChild(5)->GetChild(0)->GetPathList().GetPath(0);
    EXPECT_TRUE(letter.ContainsPoint(Point{7.95, 3.95} * 96) && letter.ContainsPoint(Point{7.05, 2.05} * 96));
    const auto& picture = static_cast<const CZR_VyrnObjectImage&>(*group->GetChild(4));
    EXPECT_EQ(Rounded(picture.GetImageMatrix().TransformPoint({0, 0}), 1), "5,0");  // its first pixel
    EXPECT_EQ(group->GetChild(0)->GetChild(0)->GetFillColor().value, CZR_Color(0, 255, 0));
    const CZR_VyrnPatternFill* const pattern = CZR_VyrnPatternFill::Of(*group->GetChild(0)->GetChild(1));
    ASSERT_TRUE(pattern);
    EXPECT_EQ(pattern->GetPicture()->Decode()->GetPixel(1, 0), 0xFFFF0000);
    EXPECT_EQ(report.problem, TextId{});
    // The letter arrives as an outline, yet the report still counts one text.
    EXPECT_EQ(report.texts, 1);
    ExpectNeverWholeWhenCut(std::to_string(schema) + ".wpc", WpcSample(schema), 61);
  }
}

TEST(Wpc, RefusesDamage) {
  // The 200 zeros behind the numbers keep the file from ending right there, so it is the numbers
  // themselves that must be refused.
  const auto path = [](Out::Numbers numbers) {
    WpcWriter out(100, 1);
    out.Class("EPath"), out.Bounds({0, 0, 0, 0}), out.PathStyle();
    return out.I32(numbers).Pad(200, 0).Get();
  };
  // A thousand pictures, one inside the other. The importer must stop at a depth of its own and
  // say so, before the recursion uses up the stack.
  WpcWriter nested(100, 1);
  nested.Class("EPicture");
  for (int i = 0; i < 1000; ++i) nested.Pad(8).I32({1}).U16({0x8001});
  // A writer begun with 0 objects gives a sound but empty file, which is a different problem from
  // damage. An unknown class, an unknown schema and sizes or counts of 2e9 are all damage.
  const std::pair<std::string, TextId> cases[] = {
      {WpcWriter(100, 0).Pad(8).Get(), Text::kNothingToImport},
      {WpcWriter(100, 1).Class("EOther").Pad(500, 0).Get(), Text::kFileDamaged},
      {WpcWriter(101, 1).Class("EPath").Pad(500, 0).Get(), Text::kFileDamaged},
      {WpcWriter(100, 1).Class("EBitmap").Pad(9).Text8("").Pad(97).I32({2e9, 2e9}).Pad(500, 0).Get(),
       Text::kFileDamaged},
      {path({2e9}), Text::kFileDamaged},
      {path({2, 0, 2, 3}), Text::kFileDamaged},
      {path({1, 4, 3}), Text::kFileDamaged},
      {nested.Get(), Text::kTooDeep},
  };
  for (int i = 0; const auto& [file, problem] : cases) {
    const Imported result = Import("a.wpc", file);
    EXPECT_FALSE(result.object);
    EXPECT_EQ(result.report.problem, problem) << i++;
  }
}

TEST(Mtc, EachVersionGivesItsPage) {
  // The two shapes differ by one inch in x, so a page mixed up with another shows in the text.
  // Versions from 4 on are asked for their second page, counted from 0; older ones have a single
  // page.
  const std::string first = "1,2 3,2 ~3,5 1,2 z", second = "2,2 4,2 ~4,5 2,2 z";
  for (const int version : {0, 1, 2, 3, 4, 5, 6, 7, 200}) {
    SCOPED_TRACE(version);
    const std::string name = std::to_string(version) + ".mtc", shape = version >= 4 ? second : first;
    const auto [group, report] = Import(name, MtcSample(version), version >= 4 ? 1 : 0);
    // Version 2 gives the shape after a half turn about the middle of its box, where x becomes 4 -
    // x and y becomes 7 - y: 1,2 turns into 3,5 and 3,2 into 1,5. Version 200 must read like the
    // ones from 4 to 7.
    ASSERT_EQ(Describe(group.get()), version == 1   ? "[" + first + "]"
                                     : version == 2 ? "[3,5 1,5 ~1,2 3,5 z]"
                                                    : "[[" + shape + "; " + shape + "]; " + shape + "]");
    EXPECT_EQ(report.problem, TextId{});
    // Reads the file that Import wrote just above, so it has to come after it. Page 3 is past the
    // end in all versions, as three pages are numbered 0 to 2.
    EXPECT_EQ(CZR_VyrnObjectImporterMtc().GetPageCount(TestFile(name)), version >= 4 ? 3 : 1);
    EXPECT_FALSE(Import(TestFile(name), 3).object);
    ExpectNeverWholeWhenCut(name, MtcSample(version), 37);
  }
}

TEST(Mtc, LayersTexturesAndDashes) {
  const ObjectPtr group = Import("card.mtc", MtcSample(7)).object;
  const CZR_VyrnObject &layer = *group->GetChild(0), &shape = *group->GetChild(1);
  EXPECT_THAT((std::array{group->GetName().value, layer.GetName().value, layer.GetChild(0)->GetName().value}),
              ElementsAre("card", "Größe 🙂", "b"));
  EXPECT_FALSE(layer.IsVisible() || layer.GetChild(0)->IsVisible());
  EXPECT_EQ(shape.GetFillColor().value, CZR_Color(255, 0, 0));
  EXPECT_EQ(shape.GetFillType().value, FillType::Pattern);
  EXPECT_EQ(CZR_VyrnPatternFill::Of(shape)->GetLayout(), (PatternLayout{.origin = {0.5, 0}, .size = {1, 0.5}}));
  // Compares the first three lengths alone, in units of 1/96 inch: 24 is a quarter of an inch.
  EXPECT_THAT(std::vector(shape.GetDashPattern().value->GetAllLengths().begin(),
                          shape.GetDashPattern().value->GetAllLengths().begin() + 3),
              ElementsAre(24, 1, 0));
}

TEST(Mds, PicturesAreFoundBesideItAndTraced) {
  TestFile("objects").CreateFolder();
  CZR_Image solid(40, 20, 32);
  solid.FillPacked(0);
  solid.SetHasAlpha(true);
  solid.SavePng(TestFile("objects/solid.png"));
  // The height is written in hexadecimal: 0x32 is 50, so the box is 100 by 50.
  const auto object = [](const char* type, const std::string& fields) {
    return ZR_FormatText("<pageObject type='%s'>%s<width>100</width><height>0x32</height></pageObject>", type, fields);
  };
  const std::string beside = "<fileName>solid.png</fileName>";
  TestFile("project.xml")
      .WriteWholeFile(
          "<Project><title>Album</title><maxOutputWidth>1200</maxOutputWidth><maxoutputheight>900</maxoutputheight>"
          "<category><page>" +
          object("Background", beside) + object("text", "") + object("shape", "") + object("stamp", "") +
          object("stamp", "<startX>50</startX><rotation>90</rotation><originalFile>" +
                              TestFile("objects/solid.png").GetPath() + "</originalFile>") +
          object("embellishment", beside + "<startY>100</startY>") + "</page></category></Project>");
  ZR_ZipFiles({TestFile("project.xml")}, TestFile("a.mds"));
  const auto [group, report] = Import(TestFile("a.mds"));
  ASSERT_TRUE(group);
  std::vector<std::string> boxes;
  for (const ObjectPtr& each : group->GetChildren())
    boxes.push_back(Rounded(each->GetPosition(), 96) + " " + Rounded(each->GetSize(), 96));
  // Rounded divides by 96 and multiplies by it again, so these are plain inches. The page of 1200
  // by 900 comes out as 4 by 3, and the objects' fields count 50 to the inch: startX 50 gives 1,
  // width 100 gives 2, height 50 gives 1. The turned stamp keeps its unturned size.
  EXPECT_THAT(boxes, ElementsAre("0,0 4,3", "1,0 2,1", "0,2 2,1"));
  EXPECT_EQ(group->GetName().value, "Album");
  EXPECT_EQ(group->GetChild(2)->GetChild(0)->GetName().value + group->GetChild(2)->GetChild(1)->GetName().value,
            "PrintCut");
  // Of the six objects three are drawn. The text is counted as a text, and the shape and the stamp
  // without a file are the two others.
  EXPECT_EQ(std::pair(report.texts, report.others), std::pair(1L, 2L));
  const Bytes file = *TestFile("a.mds").ReadWholeFile();
  // A ZIP file closes with a four-byte offset of its directory and a two-byte comment length.
  // Below 64 KB and without a comment the last four bytes are zero, so a reader that takes missing
  // bytes as zero sees no difference.
  constexpr std::size_t kZeros = 4;  // at the end: of a place and a length; nobody misses them
  ExpectNeverWholeWhenCut("a.mds", ZR_AsText(file).substr(0, file.size() - kZeros), 40);
}
