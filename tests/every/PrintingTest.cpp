// From the menu, through lp, into a printing system.
#include <gmock/gmock.h>

#include "core/settings/groups/FileSettings.h"
#include "core/settings/groups/PageSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "geometry/Boxes.h"
#include "print/Printer.h"
#include "tests/KeptSettings.h"
#include "tests/document/objects/Objects.h"
#include "tests/every/PrintServer.h"
#include "tests/every/Program.h"

namespace {

using namespace testing;

MATCHER_P2(LiesAt, rect, within, "") {
  *result_listener << arg.left << " " << arg.top << " " << arg.right << " " << arg.bottom;
  return std::max({std::abs(arg.left - rect.left), std::abs(arg.top - rect.top), std::abs(arg.right - rect.right),
                   std::abs(arg.bottom - rect.bottom)}) <= within;
}

class Printing : public Test {
 protected:
  static void SetUpTestSuite() { server.emplace(); }
  static void TearDownTestSuite() {
    server.reset();
    jobs = 0;
  }

  Printing() {
    ZR_Settings<PageSettings>() = {};
    ZR_Settings<ViewSettings>().print_outlines_only = false;
    program.GetWindow().NewDocument({.name = "-d 'it' $(is)"});
    AddSquare(1, 5);
  }
  ~Printing() override { program.GetWindow().CloseDocument(); }

  void AddSquare(double left, double top) {
    ObjectPtr square = Box(left, top, left + 2, top + 2);
    square->SetFillColor(CZR_Color(200, 0, 0));
    square->SetStrokeType(StrokeType::None);
    program.GetWindow().AddObjectToPage(std::move(square), {Placing::AsItIs});
  }
  PrintServer::Sheet Print(const std::string& steps = "") {
    EXPECT_EQ(program.Run(steps + "\nanswer ok\ncommand prnt"), "dialog \"Print\": ok  \n");
    return server->Look(++jobs);
  }

  PageFormat GetFormat() { return ZR_GetPageFormat(*program.GetWindow().GetDocument()); }

  Program& program = Program::Get();
  static inline std::optional<PrintServer> server;
  static inline int jobs = 0;

 private:
  const std::shared_ptr<void> m_settings = KeepSettings();
};

}  // namespace

TEST_F(Printing, ASquareHasItsSizeAndItsPlace) {
  constexpr Point kLetter{8.5, 11}, kA4{8.268, 11.693};
  const struct {
    DocumentMat::Orientation mat;
    const char *paper, *orientation;
    Point size, corner;  // of the sheet; the square's on it
  } cases[] = {
      {DocumentMat::Vertical, "Letter (8.5 × 11 in)", "Portrait", kLetter, {1, 5}},
      {DocumentMat::Vertical, "A4 (210 × 297 mm)", "Portrait", kA4, {1, 5}},
      {DocumentMat::Vertical, "Letter (8.5 × 11 in)", "Landscape", {kLetter.y, kLetter.x}, {1, 5}},
      {DocumentMat::Vertical, "A4 (210 × 297 mm)", "Landscape", {kA4.y, kA4.x}, {1, 5}},
      // The sheet lies in the bottom left corner of this mat, which is 12 inches high.
      {DocumentMat::Horizontal, "Letter (8.5 × 11 in)", "Portrait", kLetter, {5, 1}},
      {DocumentMat::Horizontal, "A4 (210 × 297 mm)", "Landscape", {kA4.y, kA4.x}, {1, 5 - (12 - kA4.x)}},
  };
  for (const auto& [mat, paper, orientation, size, corner] : cases) {
    SCOPED_TRACE(ZR_FormatText("%d %s %s", int(mat), paper, orientation));
    program.GetWindow().GetDocument()->SetOrientation(mat, false);
    const PrintServer::Sheet sheet = Print(ZR_FormatText("set mPap \"%s\"\nset mOri %s", paper, orientation));
    EXPECT_NEAR(sheet.size.x, size.x, 0.01);
    EXPECT_NEAR(sheet.size.y, size.y, 0.01);
    EXPECT_THAT(sheet.ink, LiesAt(CZR_DoubleRect{corner.x, corner.y, corner.x + 2, corner.y + 2}, 0.01));
  }
  EXPECT_THAT(server->GetOptions(jobs), AllOf(HasSubstr("iso_a4_210x297mm"), HasSubstr("-d 'it' $(is)"),
                                              HasSubstr(std::string("print-scaling\0\4none", 19))));
}

TEST_F(Printing, OutlinesSelectionAndMarks) {
  AddSquare(4, 2);
  EXPECT_NEAR(Print().inkArea, 8, 0.1);
  EXPECT_THAT(Print("click cSel").ink, LiesAt(CZR_DoubleRect{4, 2, 6, 4}, 0.01));
  program.Run("command mPrO");
  const PrintServer::Sheet outlines = Print();
  EXPECT_THAT(outlines.ink, LiesAt(CZR_DoubleRect{1, 2, 6, 7}, 0.015));
  EXPECT_LT(outlines.inkArea, 0.5);

  CZR_VyrnCutter* const before = ZR_UserCutters().GetCurrent();
  ASSERT_EQ(program.Run("cutter silhouette_cameo3 \"CAMEO 3\""), "");
  ASSERT_TRUE(ZR_UserCutters().GetCurrent()->GetSettings().GetRegMarks());
  CZR_VyrnRegMarks& marks = *ZR_UserCutters().GetCurrent()->GetSettings().GetRegMarks();
  marks.SetOffsetType(MarkOffsetType::AroundArtwork);
  marks.SetOffset(0.25);
  const CZR_DoubleRect ink = Print("set cReg 1\nclick cSel").ink;
  EXPECT_TRUE(ink.Contains(CZR_DoubleRect{3.8, 1.8, 6.2, 4.2}));
  EXPECT_GT(ink.left, 2.5) << "they go around what is printed";
  AddSquare(6.4, 2);
  program.Run("command mSz7");
  program.GetWindow().GetCurrentPage()->printed.reset();
  ZR_Settings<FileSettings>().export_reg_marks = true;
  for (const char* const way : {"set cReg 1\nanswer ok\nanswer not!\ncommand prnt", "answer not!\nexport ~/marks.pdf",
                                "answer not!\ncommand mP2c"})
    EXPECT_THAT(program.Run(way), HasSubstr("\"Registration Marks\": not!")) << way;
  ZR_Settings<FileSettings>().export_reg_marks = false;
  EXPECT_FALSE(server->GetFile(jobs + 1).FileExists());
  EXPECT_FALSE(CZR_Path(std::getenv("HOME") + std::string("/marks.pdf")).FileExists());
  marks.Reset();
  ZR_UserCutters().SetCurrent(before);
}

// A bookplate with an empty line around it: half of that line stayed on each.
TEST_F(Printing, LinesThatAreCutAlongCanBeLeftOut) {
  ObjectPtr around = Box(0.5, 4.5, 3.5, 7.5);
  around->SetFillType(FillType::None);
  program.GetWindow().AddObjectToPage(std::move(around), {Placing::AsItIs});
  EXPECT_THAT(Print().ink, LiesAt(CZR_DoubleRect{0.5, 4.5, 3.5, 7.5}, 0.02));
  EXPECT_THAT(Print("set cLin 1").ink, LiesAt(CZR_DoubleRect{1, 5, 3, 7}, 0.01));
  const CZR_VyrnObject& line = *program.GetWindow().GetCurrentPage()->GetRoot().GetChildren().back();
  EXPECT_EQ(line.GetCutDrawType().value, CutDrawType::PrintCutCut) << "the page keeps it";
}

TEST_F(Printing, MarksThatDoNotFitAroundTheDesignGoToTheEdgesOfThePaper) {
  CZR_VyrnCutter* const before = ZR_UserCutters().GetCurrent();
  ASSERT_EQ(program.Run("cutter silhouette_cameo3 \"CAMEO 3\""), "");
  CZR_VyrnRegMarks& marks = *ZR_UserCutters().GetCurrent()->GetSettings().GetRegMarks();
  marks.Reset();
  AddSquare(5, 5);
  const CZR_DoubleRect ink = Print("set cReg 1").ink;
  const CZR_DoubleRect printable = GetFormat().GetPrintableOnMat(program.GetWindow().GetDocument()->GetMat());
  EXPECT_TRUE(ZR_Inset(printable, -0.005).Contains(ink))
      << ink.left << " " << ink.top << " " << ink.right << " " << ink.bottom;
  EXPECT_GT(ink.Height(), 8);
  ZR_UserCutters().SetCurrent(before);
}

TEST_F(Printing, PageSetupIsThisProgramsAloneAndShowsOnTheMat) {
  EXPECT_EQ(program.Run("answer ok\ncommand page"), "dialog \"Page Setup\": ok  \n");
  EXPECT_EQ(GetFormat().printer, PrintServer::kOffice);
  DocumentMat mat;
  EXPECT_THAT(GetFormat().GetPrintableOnMat(mat), LiesAt(CZR_DoubleRect{0.25, 0.5, 7.768, 10.693}, 0.002));
  mat.SetOrientation(DocumentMat::Horizontal);
  EXPECT_THAT(GetFormat().GetPrintableOnMat(mat), LiesAt(CZR_DoubleRect{0.5, 4.232, 10.693, 11.75}, 0.002));

  program.Run("set mPrn plain\nanswer not!\ncommand page");
  EXPECT_EQ(GetFormat().printer, PrintServer::kOffice);
  program.Run("set mPrn plain\nanswer ok\ncommand page");
  EXPECT_EQ(GetFormat().printer, "plain");
  EXPECT_EQ(GetFormat().paperName, "iso_a4_210x297mm");
  EXPECT_THAT(Call({"lpstat", "-d"}), HasSubstr(PrintServer::kOffice));
}

TEST_F(Printing, EachProjectHasItsPaper) {
  program.Run("set mPap \"Letter (8.5 × 11 in)\"\nset mOri Landscape\nanswer ok\ncommand page\nsave ~/letter.vyrp5");
  const PageFormat chosen = GetFormat();
  EXPECT_EQ(chosen.paper, (Point{11, 8.5}));
  program.GetWindow().NewDocument();
  EXPECT_EQ(GetFormat().paperName, "iso_a4_210x297mm") << "as the printer has it";
  EXPECT_FALSE(GetFormat().landscape);
  CZR_VyrnDocument& document = *program.GetWindow().GetDocument();
  const DocumentMat usual = document.GetMat();
  DocumentMat sheet;
  sheet.SetMatSize({11, 8.5});
  document.SetMat(sheet);
  EXPECT_THAT(GetFormat().GetPrintableOnMat(sheet), LiesAt(CZR_DoubleRect{0.25, 0.5, 8, 10}, 0.002)) << "Letter";
  document.SetMat(usual);
  EXPECT_EQ(program.Run("answer ok\ncommand page\ncommand clos"), "dialog \"Page Setup\": ok  \n") << "nothing to save";
  program.Run("command clos\nopen ~/letter.vyrp5");
  EXPECT_EQ(GetFormat().paperName, chosen.paperName);
  EXPECT_THAT(GetFormat().printable, LiesAt(chosen.printable, 1e-4));
}

TEST_F(Printing, WhatGoesWrongIsTold) {
  EXPECT_THAT(program.Run("set mPrn closed\nanswer ok\ncommand prnt"), HasSubstr("“closed” has not taken the page"));
  const CZR_String path = std::getenv("PATH");
  setenv("PATH", "/nowhere", 1);
  EXPECT_THAT(ZR_SendToPrinter(CZR_Path("/dev/null"), {}, 1, ""), Optional(HasSubstr("“lp” is missing")));
  EXPECT_THAT(program.Run("command prnt"), HasSubstr("tick “Show registration marks”"));
  setenv("PATH", path.c_str(), 1);
}
