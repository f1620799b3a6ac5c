// Other programs' files in the running program.
#include <gmock/gmock.h>

#include "app/VyrnWorkspaceDialog.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "tests/every/Expectations.h"
#include "tests/every/Program.h"
#include "tests/formats/craft/Samples.h"

using testing::HasSubstr;

namespace {

class Craft : public testing::Test {
 protected:
  // `program` is declared further down but is a member, so it is set before this body runs.
  Craft() { program.Run("command new"); }
  // The page is looked up at each call, as scripts open and close projects; a span taken before
  // such a script must not be used after it.
  std::span<const ObjectPtr> Objects() { return program.GetWindow().GetCurrentPage()->GetRoot().GetChildren(); }
  static CZR_Path File(std::string_view name) { return CZR_Path().SetInTemporaryFolder(name); }
  static std::string Saved(std::string_view name, std::string_view bytes) {
    File(name).WriteWholeFile(bytes);
    return File(name).GetPath();
  }

  Program& program = Program::Get();
};

}  // namespace

TEST_F(Craft, DrawingsAreOneStepAndOutlastAProject) {
  // Settings and answers stand before "open" because they are meant for the window it brings up.
  // The first format is opened without an answer.
  const std::string scripts[] = {"open " + Saved("a.gsd", GsdSample()),
                                 "answer ok\nopen " + Saved("a.wpc", WpcSample(108)),
                                 "set ePag 2\nanswer ok\nopen " + Saved("a.mtc", MtcSample(5))};
  for (const std::string& script : scripts) {
    SCOPED_TRACE(script);
    // One undo must empty the page and one redo must bring the whole drawing back as a single
    // object.
    program.Run("command new\n" + script + "\ncommand undV");
    EXPECT_TRUE(Objects().empty());
    program.Run("command redV");
    ASSERT_EQ(Objects().size(), 1u);
    // The summary is taken while the project is still open, and compared with that of the saved
    // file within the rounding of kFilesRound.
    const std::string before = program.Run("save ~/craft.vyrp5\nsummary");
    EXPECT_TRUE(AreAlike(before, program.Run("command clos\nopen ~/craft.vyrp5\nsummary"), kFilesRound));
    program.Run("command clos");
  }
}

// As which it is picked, nested and taken apart as one, and its lines and its white paper are not the user's own.
TEST_F(Craft, DrawingsOfAllKindsAreKnownToBeFromAFile) {
  // Two separate paths, yet one object is expected on the page: the drawing is held together as a
  // whole.
  const std::string svg = Saved("a.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="2in" height="2in">
      <path d="M9 9H60V60H9Z"/><path d="M80 80H160V160H80Z" fill="red"/></svg>)");
  const std::string dxf =
      Saved("a.dxf", "0\nSECTION\n2\nENTITIES\n0\nCIRCLE\n40\n9\n0\nCIRCLE\n10\n70\n40\n8\n0\nENDSEC\n0\nEOF\n");
  // The PDF and the EPS are made from this drawing, so it must be open before the scripts below
  // can use them.
  program.Run("open " + svg);
  for (const char* const ending : {"pdf", "eps"}) program.Run("answer ok\nexport ~/from." + std::string(ending));
  const std::string scripts[] = {"open " + svg,
                                 "open ~/from.pdf",
                                 "open ~/from.eps",
                                 "open tests/formats/postscript/fixtures/layers.ai",
                                 "answer ok\nopen " + dxf,
                                 "open " + Saved("a.gsd", GsdSample()),
                                 "answer ok\nopen " + Saved("a.wpc", WpcSample(108)),
                                 "set ePag 2\nanswer ok\nopen " + Saved("a.mtc", MtcSample(5))};
  for (const std::string& script : scripts) {
    SCOPED_TRACE(script);
    program.CloseAll();
    program.Run("command new\n" + script);
    ASSERT_EQ(Objects().size(), 1u);
    EXPECT_TRUE(ZR_IsFromFile(*Objects()[0]));
    // After reopening, the drawing is copied and pasted, which makes two objects. Both must still
    // be known as from a file, so the mark has to survive saving as well as copying.
    program.Run("save ~/kept.vyrp5\ncommand clos\nopen ~/kept.vyrp5\ncommand sall\ncommand copy\ncommand mPst");
    ASSERT_EQ(Objects().size(), 2u);
    for (const ObjectPtr& object : Objects()) EXPECT_TRUE(ZR_IsFromFile(*object)) << "opened again, and its copy";
  }
}

TEST_F(Craft, ADxfHasTheUnitsAndTheScaleOfItsDialog) {
  const std::string open =
      "open " + Saved("a.dxf", "0\nSECTION\n2\nENTITIES\n0\nCIRCLE\n40\n12.7\n0\nENDSEC\n0\nEOF\n");
  // Without an answer to its window the file adds nothing to the page.
  program.Run(open);
  EXPECT_TRUE(Objects().empty());
  // A radius of 12.7 makes the circle 25.4 across in the file; with this unit and scale it must
  // come in 4 wide.
  program.Run("set mUni 2\nset mScl 17\nclick cPrv\nanswer ok\n" + open);
  ASSERT_EQ(Objects().size(), 1u);
  EXPECT_NEAR(Objects()[0]->GetWidth(), 4, 1e-9);
  EXPECT_EQ(Objects()[0]->GetStrokeWidth().value, 4);
  EXPECT_THAT(program.Run("answer ok\nopen " + Saved("a.dwg", "AC1032")), HasSubstr("Save it as DXF"));
  // A single undo takes the circle away, which shows that the refused DWG added no step of its
  // own.
  program.Run("command undV");
  EXPECT_TRUE(Objects().empty());
}

TEST_F(Craft, APlotFileHasTheOptionsOfItsDialog) {
  program.Run("open " + Saved("in.plt", "PU0,0;PD1016,1016;"));
  // Two windows are answered in turn: the first pair of lines names the file, the second sets the
  // option. The 7 given here is the one expected after VS in the file.
  program.Run("set file " + File("out.plt").GetPath() + "\nanswer ok\nset ePnv 7\nanswer ok\ncommand mExp");
  // A file that could not be read counts as empty text, so the test fails on the match instead of
  // reading an empty optional.
  EXPECT_THAT(std::string(ZR_AsText(File("out.plt").ReadWholeFile().value_or(Bytes()))),
              HasSubstr("VS7,1;PW0.350,1;P0;PU"));
}
