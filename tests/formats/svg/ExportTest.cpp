// What is written is judged by xmllint and by rsvg-convert.
#include "core/platform/RunProgram.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/VyrnStrokePattern.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectShape.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "formats/svg/VyrnObjectExporterSvg.h"
#include "raster/Picture.h"
#include "tests/formats/svg/Drawings.h"

namespace {

using testing::HasSubstr;
using testing::Not;

CZR_Path Scratch(std::string_view name) { return CZR_Path().SetInTemporaryFolder(name); }
CZR_Path Fixture(const std::string& name) { return CZR_Path(ZR_FIXTURES "/" + name); }

void Call(const std::vector<CZR_String>& arguments) {
  const std::optional<ProgramResult> result = ZR_RunProgram(arguments, std::chrono::seconds(120));
  ASSERT_TRUE(result) << arguments[0];
  EXPECT_EQ(result->status, 0) << result->output;
}

// At 96 pixels an inch, when a pixel of the file is that many an inch.
CZR_Image Render(const CZR_Path& svg, double pixelsPerInch = 96) {
  const CZR_Path png = Scratch("rendered.png");
  Call({"xmllint", "--noout", "--nonet", svg.GetPath()});
  Call(
      {"rsvg-convert", "-b", "white", "-z", fmt::format("{}", 96 / pixelsPerInch), "-o", png.GetPath(), svg.GetPath()});
  return ZR_DecodePng(png.ReadWholeFile().value()).value();
}

// The pixels of `part` that are clearly unlike those of `whole` from a corner on.
long CountDifferences(const CZR_Image& part, const CZR_Image& whole, CZR_Point<long> corner = {}) {
  long count = 0;
  for (long y = 0; y < part.GetHeight(); ++y) {
    for (long x = 0; x < part.GetWidth(); ++x) {
      const ZR_RGBA a(*part.GetPixel(x, y)), b(whole.GetPixel(x + corner.x, y + corner.y).value_or(0xFFFFFF));
      count += std::max({std::abs(a.red - b.red), std::abs(a.green - b.green), std::abs(a.blue - b.blue)}) > 48;
    }
  }
  return count;
}

// Stripes, as wide as a tenth of an inch.
struct Stripes : EffectSettings {
  struct Painted : CZR_VyrnObject {
    void DrawExtra(CZR_DrawContext& context, DrawFlags) const override {
      CZR_Image image(300, 300, 24);
      for (long at = 0; at < 300 * 300; ++at) image.GetPixelAddress(at % 300, at / 300)[at / 10 % 2] = 200;
      Picture::ForPreview(image)->Paint(context, {});
    }
  };
  bool Equals(const EffectSettings&) const override { return false; }
  ObjectPtr Build(CZR_VyrnObject&) const override { return std::make_unique<Painted>(); }
};

class SvgExport : public testing::Test {
 protected:
  SvgExport() { document.SetMatSizeUnits({3000, 3000}); }

  void Open(const CZR_Path& svg) {
    page.RemoveAllObjects();
    page.AddObject(CZR_VyrnObjectImporterSvg().Import(svg, kAsWritten));
  }
  std::string Export(CZR_VyrnExportOptions options = {}) {
    EXPECT_TRUE(CZR_VyrnObjectExporterSvg().Export(page, file, options));
    return std::string(ZR_AsText(file.ReadWholeFile().value()));
  }
  CZR_Image Draw() {
    CZR_DrawContext context;
    context.CreateSurface(288, 288, SurfaceKind::Rgb);
    context.FillAll(0xFFFFFFu);
    const DrawFlags flags = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::PreviewFill;
    ZR_DrawTree(page.GetRoot(), context, flags, {.previewFill = 1});
    return context.CreateImage();
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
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

TEST_F(SvgExport, EveryUnitKeepsSizesStrokesAndPatterns) {
  Open(Fixture("classes.svg"));
  CZR_VyrnObject& heart = *page.GetRoot().GetChild(0)->GetChild(0)->GetChild(2);
  heart.SetFillType(FillType::Pattern);
  heart.SetPatternFill(std::make_shared<Stripes>());
  heart.SetStrokeType(StrokeType::Color);
  heart.SetStrokeWidth(3);
  const CZR_Image expected = Draw();
  const std::pair<CZR_VyrnExportOptions, std::string_view> cases[] = {
      {{}, R"(width="216px" height="216px" viewBox="0 0 216 216")"},
      {{.m_dDpi = 300}, R"(width="900px")"},
      {{.m_nUnit = ExportUnit::Inch}, R"(width="3in" height="3in" viewBox="0 0 3000 3000")"},
      {{.m_nUnit = ExportUnit::Centimetre}, R"(width="7.62cm")"},
      {{.m_nUnit = ExportUnit::Millimetre}, R"(width="76.2mm")"}};
  for (const auto& [options, header] : cases) {
    EXPECT_THAT(Export(options), HasSubstr(header));
    const CZR_Image rendered = Render(file, options.m_nUnit == ExportUnit::Pixel ? options.m_dDpi : 96);
    EXPECT_EQ(rendered.GetRect(), expected.GetRect()) << header;
    EXPECT_LT(CountDifferences(rendered, expected), 20) << header;
  }
}

TEST_F(SvgExport, TilesShowTheirPartOfThePageWithItsOverlap) {
  page.tiling = {.columns = {.overlaps = true, .overlap = 0.25},
                 .tiles = {{{0, 0, 100, 230}}, {{100, 0, 230, 230}}, {{0, 230, 288, 288}}}};
  for (const char* source : {"classes.svg", "layers.svg"}) {
    Open(Fixture(source));
    for (CZR_VyrnObject* leaf : Leaves(page.GetRoot().GetChildren()[0])) {
      if (leaf->HasVisibleFill()) leaf->SetStrokeType(StrokeType::None);  // it would follow the tile's edge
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
      <path id="unfilled" d="M0 0C4 4 8 4 12 0" fill="none"/><g visibility="hidden"><path d="M0 0H9"/></g>)svg"));
  const ObjectPtr mark = Read("<path d='M0 0H16'/>");
  const std::string full = Export({.m_regMarks = {mark->GetChild(0)}});
  const std::string reduced = Export({.m_dDpi = 300, .m_nUnit = ExportUnit::Inch, .m_bFixedOutput = true});
  EXPECT_EQ(Render(file, 72).GetRect(), (CZR_Rect{0, 0, 192, 288}));
  for (const auto& [text, name] : {std::pair(full, "full.svg"), {reduced, "reduced.svg"}}) {
    if (std::getenv("ZR_WRITE_GOLDEN")) Fixture(name).WriteWholeFile(text);
    EXPECT_EQ(text, ZR_AsText(Fixture(name).ReadWholeFile().value()));
  }

  page.GetSelection().Add(*page.GetRoot().GetChild(0)->GetChild(1)->GetChild(0));
  EXPECT_THAT(Export({.m_bSelectionOnly = true}),
              testing::AllOf(HasSubstr("url(#grad1)"), HasSubstr("M 0 0 L 3 0"), Not(HasSubstr("unfilled"))));
}
