// A drawing from elsewhere looks the same wherever it goes, and is cut the same. Another program says how it looks.
#include <gmock/gmock.h>

#include "app/VyrnWorkspaceDialog.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "raster/dialogs/ExportOptionsDialogs.h"
#include "tests/core/Outside.h"
#include "tests/every/Program.h"
#include "tests/formats/svg/ExportedPage.h"

namespace {

// A star and a ring that fill by winding, one by even and odd, an open fill with a line, a dashed one, lines with ends
// and corners, thin and faint ones, a pattern, and gradients.
constexpr std::string_view kDrawing =
    R"svg(<svg xmlns="http://www.w3.org/2000/svg" width="3in" height="3in" viewBox="0 0 288 288">
<path d="M48 4 74 84 6 34H90L22 84Z" fill="#d01010"/>
<path d="M144 8a36 36 0 1 0 .1 0ZM144 26a18 18 0 1 0 .1 0Z" fill="#1060c0"/>
<path d="M240 8a36 36 0 1 0 .1 0ZM240 26a18 18 0 1 0 .1 0Z" fill="#108030" fill-rule="evenodd"/>
<path d="M8 180C8 90 88 90 88 180" fill="#f0b000" stroke="#402000" stroke-width="4"/>
<rect x="106" y="106" width="76" height="76" fill="#b0e0f0" stroke="#000080" stroke-width="6" stroke-dasharray="18 10"/>
<path d="M204 172 240 112 276 172" fill="none" stroke="#702090" stroke-width="14" stroke-linecap="round" stroke-linejoin="round"/>
<path d="M14 270V210L40 270 66 210V270" fill="none" stroke="#333" stroke-width="8" stroke-linejoin="bevel" stroke-linecap="square"/>
<pattern id="p" width="12" height="12" patternUnits="userSpaceOnUse"><rect width="6" height="12" fill="#c02060"/></pattern>
<rect x="96" y="204" width="84" height="72" fill="url(#p)" stroke="#222" stroke-width="3"/>
<linearGradient id="g"><stop stop-color="#fff"/><stop offset="1" stop-color="#204080"/></linearGradient>
<rect x="204" y="204" width="72" height="72" rx="12" fill="url(#g)" fill-opacity=".8"/>
</svg>)svg";

class Drawings : public testing::TestWithParam<const char*> {
 protected:
  ~Drawings() override { ZR_UserCutters().Clear(); }

  static CZR_Path Home(std::string_view name) { return CZR_Path().SetInFolder(name, CZR_Path(std::getenv("HOME"))); }
  // Cropped to its ink: where a file puts its corner is another matter.
  static CZR_Image Inked(const CZR_Path& png) {
    const CZR_Path cropped = Scratch("inked.png");
    Call({"convert", png.GetPath(), "-background", "white", "-flatten", "-fuzz", "2%", "-trim", "+repage", "-resize",
          "256x256!", "PNG24:" + cropped.GetPath()});
    return ZR_DecodePng(cropped.ReadWholeFile().value()).value();
  }
  CZR_Image Shown() {
    ZR_KeepExportOptions({.dpi = 288, .crop = true, .border = {0.2, 0.2}});  // so that edges count little
    program.Run("export ~/shown.png");
    ZR_KeepExportOptions({});
    return Inked(Home("shown.png"));
  }

  Program& program = Program::Get();
};

}  // namespace

TEST_P(Drawings, LookTheSameWhereverTheyGo) {
  const std::string kind = GetParam(), file = "~/drawing." + kind;
  Home("drawing.svg").WriteWholeFile(kDrawing);
  if (kind != "svg") {
    Call({"rsvg-convert", "-f", kind, "-o", Home("drawing." + kind).GetPath(), Home("drawing.svg").GetPath()});
  }
  Call({"rsvg-convert", "-b", "white", "-w", "864", "-o", Home("expected.png").GetPath(),
        Home("drawing.svg").GetPath()});
  const CZR_Image expected = Inked(Home("expected.png"));

  const std::pair<std::string, long> roads[] = {
      {"", 700},
      {"answer ok\ncut ~/first.plt", 700},
      {"save ~/drawing.vyrp5\ncommand clos\nopen ~/drawing.vyrp5\nanswer ok\ncut ~/second.plt", 700},
      {"command sall\ncommand copy\ncommand mLyd\ncommand past", 700},
      {"command sall\ncommand mLyd\ncommand undV", 700},
      {"export ~/again.svg\ncommand clos\ncommand new\nopen ~/again.svg", 900},
      {"export ~/again.pdf\ncommand clos\ncommand new\nopen ~/again.pdf", 900},
      {"export ~/again.eps\ncommand clos\ncommand new\nopen ~/again.eps", 900},
  };
  program.CloseAll();
  program.Run("cutter \"Plotter Generic\" DMPL\ncommand new\nopen " + file);
  for (const auto& [road, tolerance] : roads) {
    program.Run(road);
    EXPECT_LT(CountDifferences(Shown(), expected), tolerance) << road;
  }
  EXPECT_EQ(Home("first.plt").ReadWholeFile(), Home("second.plt").ReadWholeFile());
  EXPECT_GT(Home("first.plt").ReadWholeFile().value_or(Bytes()).size(), 1000u);
}
INSTANTIATE_TEST_SUITE_P(Kinds, Drawings, testing::Values("svg", "pdf", "eps"));
