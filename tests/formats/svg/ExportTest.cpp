// What is written is judged by xmllint and by rsvg-convert.
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/style/VyrnStrokePattern.h"
#include "formats/svg/VyrnObjectExporterSvg.h"
#include "tests/core/Outside.h"
#include "tests/formats/svg/Boxes.h"
#include "tests/formats/svg/ExportedPage.h"
#include "tests/formats/svg/Stripes.h"

namespace {

using testing::HasSubstr;
using testing::Not;

CZR_Path Fixture(const std::string& name) { return CZR_Path(ZR_FIXTURES "/" + name); }

// At 96 pixels an inch, when a pixel of the file is that many an inch.
CZR_Image Render(const CZR_Path& svg, double pixelsPerInch = 96) {
  const CZR_Path png = Scratch("rendered.png");
  Call({"xmllint", "--noout", "--nonet", svg.GetPath()});
  Call(
      {"rsvg-convert", "-b", "white", "-z", fmt::format("{}", 96 / pixelsPerInch), "-o", png.GetPath(), svg.GetPath()});
  return ZR_DecodePng(png.ReadWholeFile().value()).value();
}

class SvgExport : public ExportedPage {
 protected:
  std::string Export(CZR_VyrnExportOptions options = {}) {
    EXPECT_TRUE(CZR_VyrnObjectExporterSvg().Export(page, file, options));
    return ContentOf(file);
  }
  const CZR_Path file = Scratch("design.svg");
};

}  // namespace

TEST_F(SvgExport, DrawingsLookLikeTheirSourceOnThePageAndWhenTheyGoOutAgain) {
  const CZR_Path pdf = Scratch("a.pdf"), lettered = Scratch("lettered.svg"), converted = Scratch("converted.svg");
  lettered.WriteWholeFile(
      Svg("<g clip-path='url(#c)'><rect width='250' height='99' fill='gold' stroke='red' stroke-width='9'/></g>"
          "<clipPath id='c'><circle cx='99' cy='30' r='90'/></clipPath>"
          "<text x='9' y='200' font-size='60' font-family='DejaVu Sans'>Bob 88</text>",
          "width='3in' height='3in'"));
  Call({"rsvg-convert", "-f", "pdf", "-o", pdf.GetPath(), lettered.GetPath()});
  Call({"pdftocairo", "-svg", pdf.GetPath(), converted.GetPath()});
  for (const CZR_Path& source : {Fixture("classes.svg"), Fixture("layers.svg"), Fixture("overlaps.svg"), converted}) {
    SCOPED_TRACE(source.GetPath());
    const CZR_Image expected = Render(source);
    Open(source);
    EXPECT_LT(CountDifferences(Draw(), expected), 100);
    Export({.m_dDpi = 96});
    EXPECT_LT(CountDifferences(Render(file), expected), 20);
    Open(file);
    EXPECT_LT(CountDifferences(Draw(), expected), 100);
  }
}

TEST_F(SvgExport, MasksShowWideLinesWhole) {
  page.AddObject(CZR_VyrnObjectImporterSvg().ImportData(MaskedLines(), kAsWritten));
  Export({.m_dDpi = 96});
  EXPECT_LT(CountDifferences(Render(file), Draw()), 100);
}

TEST_F(SvgExport, NoNameTakesTheIdOfAClipOrAGradient) {
  page.AddObject(Read(R"svg(<g id="grad1"><path id="CLIP1" d="M9 9H50V50H9z" fill="red"/></g>
      <clipPath id="c"><circle cx="150" cy="90" r="40"/></clipPath>
      <linearGradient id="g"><stop stop-color="lime"/><stop offset="1"/></linearGradient>
      <path d="M100 40H200V140H100z" fill="url(#g)" clip-path="url(#c)"/>)svg"));
  Export({.m_dDpi = 96});
  EXPECT_LT(CountDifferences(Render(file), Draw()), 100);
}

TEST_F(SvgExport, OpenLinesAndHolesAreNoAreas) {
  page.AddObject(Read("<path d='M20 20H100V100M120 20H200V100H120z' fill='red' stroke='blue' stroke-width='5'/>"));
  const ObjectPtr pierced = Read("<path d='M20 120H200V200H20z' fill='red' stroke='white'/>");
  page.AddObject(pierced->GetChild(0)->Duplicate(DuplicateFlags::Geometry))
      ->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.1));
  Export({.m_dDpi = 96});
  EXPECT_LT(CountDifferences(Render(file), Draw()), 100);
}

TEST_F(SvgExport, EveryUnitKeepsSizesStrokesAndPatterns) {
  Open(Fixture("classes.svg"));
  CZR_VyrnObject& heart = *page.GetRoot().GetChild(0)->GetChild(0)->GetChild(2);
  heart.SetFillType(FillType::Pattern);
  heart.SetPatternFill(std::make_shared<Stripes>());
  heart.SetStrokeType(StrokeType::Color);
  heart.SetStrokeWidth(3);
  const CZR_Image expected = Draw();
  const std::pair<CZR_VyrnExportOptions, std::string_view> cases[] = {
      {{}, R"(width="3in" height="3in" viewBox="0 0 216 216")"},
      {{.m_dDpi = 300}, R"(width="3in" height="3in" viewBox="0 0 900 900")"},
      {{.m_nUnit = ExportUnit::Inch}, R"(width="3in" height="3in" viewBox="0 0 3000 3000")"},
      {{.m_nUnit = ExportUnit::Centimetre}, R"(width="7.62cm")"},
      {{.m_nUnit = ExportUnit::Millimetre}, R"(width="76.2mm")"}};
  for (const auto& [options, header] : cases) {
    EXPECT_THAT(Export(options), HasSubstr(header));
    const CZR_Image rendered = Render(file);
    EXPECT_EQ(rendered.GetRect(), expected.GetRect()) << header;
    EXPECT_LT(CountDifferences(rendered, expected), 20) << header;
  }
}

TEST_F(SvgExport, SizesComeBackWhateverTheSettingForPixels) {
  page.AddObject(Read("<rect x='9' y='9' width='120' height='50'/>"));
  for (const CZR_VyrnExportOptions& options : {CZR_VyrnExportOptions{},
                                               {.m_dDpi = 90},
                                               {.m_dDpi = 300},
                                               {.m_nUnit = ExportUnit::Millimetre},
                                               {.m_bFixedOutput = true}}) {
    Export(options);
    const ObjectPtr back = CZR_VyrnObjectImporterSvg(300).Import(file, ImportFlags::None);
    EXPECT_EQ(BoxOf(*back), "0,0 120,50") << options.m_dDpi;
  }
}

TEST_F(SvgExport, TilesShowTheirPartOfThePageWithItsOverlap) {
  page.tiling = {.columns = {.overlaps = true, .overlap = 0.25},
                 .tiles = {{{0, 0, 100, 230}}, {{100, 0, 230, 230}}, {{0, 230, 288, 288}}}};
  for (const char* source : {"classes.svg", "layers.svg"}) {
    Open(Fixture(source));
    for (CZR_VyrnObject* leaf : Leaves(page.GetRoot().GetChildren()[0])) {
      if (ZR_HasVisibleFill(*leaf)) leaf->SetStrokeType(StrokeType::None);  // it would follow the tile's edge
    }
    Export({.m_dDpi = 96});
    const CZR_Image whole = Render(file);
    Export({.m_dDpi = 96, .m_bTiles = true});
    for (int i = 0; const char* name : {"design.svg", "design.svg_T02.svg", "design.svg_T03.svg"}) {
      const CZR_Rect area = page.tiling.GetCutRect(page.tiling.tiles[i++]);
      const CZR_Image tile = Render(Scratch(name));
      EXPECT_EQ(tile.GetRect(), (CZR_Rect{0, 0, area.Width(), area.Height()}));
      EXPECT_LT(CountDifferences(tile, whole, {area.left, area.top}), 40) << source << name;
    }
  }
  Scratch("design.svg_T02.svg").DeleteFile();
  Scratch("design.svg_T03.svg").DeleteFile();
  Scratch("design.svg_T02.svg").CreateFolder();
  CZR_VyrnExportOptions options{.m_bTiles = true};
  EXPECT_FALSE(CZR_VyrnObjectExporterSvg().Export(page, file, options));
  EXPECT_TRUE(Scratch("design.svg_T03.svg").FileExists());
}

TEST_F(SvgExport, TextOfTheFullAndTheReducedForm) {
  document.SetMatSizeUnits({3000, 2000});
  page.AddObject(
      Read(R"svg(<g id="X"><g id="X"><path id="a&lt;é" d="M0 0L0 0H96V96z" fill="red" stroke="blue" stroke-width="2"/>
      <path id="s.SCORE" d="M0 8H12" stroke="black" stroke-opacity=".5"/></g></g>
      <path d="M0 0H8V8z" fill="url(#g)" clip-path="url(#c)"/><clipPath id="c"><path d="M0 0H4V4z"/></clipPath>
      <linearGradient id="g"><stop stop-color="lime"/><stop offset="1"/></linearGradient>
      <path id="unfilled" d="M0 0C4 4 8 4 12 0" fill="none"/><g visibility="hidden"><path d="M0 0H9"/></g>)svg",
           "vyrn:dpi='96'"));
  const ObjectPtr mark = Read("<path d='M0 0H16'/>");
  const std::string full = Export({.m_regMarks = {mark->GetChild(0)}});
  const std::string reduced = Export({.m_dDpi = 300, .m_nUnit = ExportUnit::Inch, .m_bFixedOutput = true});
  EXPECT_EQ(Render(file, 72).GetRect(), (CZR_Rect{0, 0, 192, 288}));
  for (const auto& [text, name] : {std::pair(full, "full.svg"), {reduced, "reduced.svg"}}) {
    if (std::getenv("ZR_GOLDEN")) Fixture(name).WriteWholeFile(text);
    EXPECT_EQ(text, ZR_AsText(Fixture(name).ReadWholeFile().value()));
  }

  page.GetSelection().Add(*page.GetRoot().GetChild(0)->GetChild(1)->GetChild(0));
  EXPECT_THAT(Export({.m_bSelectionOnly = true}),
              testing::AllOf(HasSubstr("url(#grad1)"), HasSubstr("M 0 0 L 3 0"), Not(HasSubstr("unfilled"))));
}
