#include "core/settings/groups/ViewSettings.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "formats/postscript/VyrnObjectExporterEps.h"
#include "formats/svg/VyrnObjectImporterSvg.h"
#include "geometry/Lines.h"
#include "raster/VyrnObjectImage.h"
#include "tests/formats/postscript/Programs.h"
#include "tests/formats/svg/Stripes.h"

namespace {

class EpsExport : public ExportedPage {
 protected:
  CZR_VyrnObject& AddSvg(std::string_view text) {
    return *page.AddObject(CZR_VyrnObjectImporterSvg().ImportData(text, kAsWritten));
  }
  WriteResult Export(CZR_VyrnExportOptions options = {}) {
    return CZR_VyrnObjectExporterEps().Export(page, file, options);
  }

  CZR_Path file = Scratch("design.eps");
};

}  // namespace

TEST_F(EpsExport, GhostscriptShowsWhatTheMatShowsInsideTheBox) {
  CZR_VyrnObject& striped = *AddSvg(ContentOf(Fixture("shapes.svg"))).GetChild(0);
  striped.SetFillType(FillType::Pattern);
  striped.SetPatternFill(std::make_shared<Stripes>());
  AddSvg(
      "<svg xmlns='http://www.w3.org/2000/svg'><path fill='none' stroke='red' stroke-width='6' stroke-dasharray='12 5'"
      " d='M10 270h200l60-40'/><path fill='pink' stroke='navy' stroke-width='5' d='M230 120h40l-9 40zM270 170l9 "
      "30h-20'/></svg>");
  AddSvg(
      Svg("<clipPath id='c'><circle cx='140' cy='240' r='20'/><circle cx='155' cy='240' r='20'/></clipPath>"
          "<rect clip-path='url(#c)' x='110' y='230' width='80' height='30'/>"));
  CZR_Image pixels(60, 40, 32);
  for (long at = 0; at < 60 * 20; ++at) {  // red and green above, nothing below
    std::uint8_t* const pixel = pixels.GetPixelAddress(at % 60, at / 60);
    pixel[at % 60 / 30] = pixel[3] = 255;
  }
  auto image = std::make_unique<CZR_VyrnObjectImage>();
  image->SetImage(pixels);
  ZR_Rotate(*image, 180);
  page.AddObject(std::move(image))->SetPosition(0.5, 1.125);
  ZR_Restack(*page.GetRoot().GetChildren().back(), Stacking::Back);
  ASSERT_TRUE(Export());
  EXPECT_LT(CountDifferences(DrawByGhostscript(file, {0, 216}), Draw(), {}, kEdges), 150);

  const std::string text = ContentOf(file);
  CZR_DoubleRect whole, exact;
  std::sscanf(text.c_str() + text.find("%%BoundingBox"), "%*s %lf %lf %lf %lf %*s %lf %lf %lf %lf", &whole.left,
              &whole.top, &whole.right, &whole.bottom, &exact.left, &exact.top, &exact.right, &exact.bottom);
  EXPECT_TRUE(whole.Contains(exact));
  EXPECT_TRUE(whole.Contains(MeasureByGhostscript(file)));
  EXPECT_EQ(Imported(text).report.others, 0);
}

// Photographs as they are in their files, all others packed; and what follows the last one is read, too.
TEST_F(EpsExport, PicturesStaySmallAndAreReadAgain) {
  const std::vector<CZR_String> noise{"-attenuate", ".5", "+noise", "Gaussian"};
  const auto with = [&noise](std::vector<CZR_String> more) {
    more.insert(more.begin(), noise.begin(), noise.end());
    return more;
  };
  AddSvg(Svg("<rect width='288' height='288' fill='lime'/>" + ImageOf("a.jpg", with({}), "x='10' y='10'") +
             ImageOf("b.jpg", {}, "transform='translate(180 60) rotate(30)' opacity='.6'") +
             ImageOf("c.jpg", with({"-colorspace", "Gray"}), "x='10' y='100'") +
             ImageOf("d.jpg", {"-colorspace", "CMYK"}, "x='10' y='200'") +
             ImageOf("e.jpg", {"-interlace", "JPEG"}, "x='150' y='200'") +
             ImageOf("f.png", {"-alpha", "set", "-channel", "A", "-fx", "i/w"}, "x='180' y='10'") +
             "<rect x='120' y='120' width='30' height='30' fill='red'/>"));
  ASSERT_TRUE(Export());
  EXPECT_LT(CountDifferences(DrawByGhostscript(file, {0, 216}), Draw(), {}, kEdges), 150);
  EXPECT_LT(CountDifferences(DrawFrom(*Imported(ContentOf(file)).group), Draw(), {}, kEdges), 150);
  constexpr std::size_t kUnpacked = 6 * 96 * 64 * 3;
  EXPECT_LT(ContentOf(file).size(), kUnpacked / 3);
}

TEST_F(EpsExport, WhatIsNotOpaqueIsMixedWithWhatLiesBelow) {
  AddSvg(
      Svg("<rect width='40' height='40' fill-opacity='.2'/><rect y='50' width='40' height='40' fill='red'/>"
          "<rect x='10' y='60' width='20' height='20' fill='white' fill-opacity='.4'/>"
          "<path d='M0 120h40' stroke='blue' stroke-opacity='.6' fill='none'/>"));
  ASSERT_TRUE(Export());
  std::vector<CZR_String> colors;
  const Imported again(ContentOf(file));
  for (const CZR_VyrnObject* leaf : Leaves(again.group)) {
    const bool isLine = leaf->GetOwn(Attributes::FillType) == FillType::None;
    colors.push_back(
        ZR_ColorToHexText((isLine ? leaf->GetStrokeColor().value : leaf->GetOwn(Attributes::FillColor)).GetPacked()));
  }
  EXPECT_THAT(colors, testing::ElementsAre("#cccccc", "#ff0000", "#ff6666", "#6666ff"));
}

// Each kind of thing below each kind of what is translucent, which twice lies above another one.
TEST_F(EpsExport, WhatIsTranslucentShowsAllThatLiesBelowIt) {
  constexpr std::string_view kBelow[] = {
      "<rect width='20' height='40' fill='red'/><rect x='20' width='20' height='40' fill='blue'/>",
      "<rect width='40' height='40' fill='url(#ramp)'/>",
      "<path d='M5 5 20 35 35 5' fill='none' stroke='green' stroke-width='8' stroke-linecap='round'/>",
      "<path d='M5 10h30M5 30h30' fill='none' stroke='green' stroke-width='8' stroke-dasharray='6 3'/>",
      "<path d='M5 5h30v30h-30zM15 15h10v10h-10z' fill='teal'/>",
      "<g clip-path='url(#round)'><rect width='40' height='40' fill='purple'/></g>"};
  constexpr std::string_view kAbove[] = {
      "<circle cx='20' cy='20' r='17' fill='white' fill-opacity='.6'/>",
      "<circle cx='20' cy='20' r='17' fill='url(#fade)'/>",
      "<path d='M0 12h40' fill='none' stroke='black' stroke-width='14' stroke-opacity='.4'/>",
      "<circle cx='14' cy='20' r='13' fill='gold' fill-opacity='.5'/><circle cx='26' cy='20' r='13' "
      "fill='url(#fade)'/>",
      "<g clip-path='url(#round)'><rect y='10' width='40' height='20' fill='yellow' fill-opacity='.7'/></g>",
      "<g mask='url(#soft)'><circle cx='20' cy='20' r='17' fill='crimson'/></g>"};
  std::string cells =
      "<linearGradient id='ramp'><stop stop-color='navy'/><stop offset='1' stop-color='lime'/></linearGradient>"
      "<linearGradient id='fade' x2='0' y2='1'><stop stop-color='orange'/><stop offset='1' stop-color='white' "
      "stop-opacity='0'/></linearGradient><clipPath id='round'><circle cx='20' cy='20' r='15'/></clipPath>"
      "<linearGradient id='light'><stop/><stop offset='1' stop-color='white'/></linearGradient><mask id='soft'><rect "
      "width='40' height='40' fill='url(#light)'/></mask>";
  for (std::size_t column = 0; column < std::size(kBelow); ++column) {
    for (std::size_t row = 0; row < std::size(kAbove); ++row) {
      cells += fmt::format("<g transform='translate({} {})'>{}{}</g>", 4 + 47 * column, 4 + 47 * row, kBelow[column],
                           kAbove[row]);
    }
  }
  AddSvg(Svg(cells));
  ASSERT_TRUE(Export());
  EXPECT_LT(CountDifferences(DrawByGhostscript(file, {0, 216}), Draw(), {}, kEdges), 50);
}

TEST_F(EpsExport, LinesInMasksCountAsWideAsTheyAre) {
  AddSvg(MaskedLines());
  ASSERT_TRUE(Export());
  EXPECT_LT(CountDifferences(DrawByGhostscript(file, {0, 216}), Draw(), {}, kEdges), 50);
}

TEST_F(EpsExport, OutlinesAndFillsComeBack) {
  page.AddObject(Imported(ContentOf(Fixture("drawn.eps"))).group);
  const ObjectPtr& drawing = page.GetRoot().GetChildren()[0];
  ZR_Rotate(*drawing, 17);
  drawing->SetPosition(0.01234, 0.4321);
  ASSERT_TRUE(Export());
  const Imported again(ContentOf(file));
  again.group->SetPosition(0.01234, 0.4321);
  EXPECT_LT(CountDifferences(DrawFrom(*again.group), DrawFrom(*drawing)), 5);
  const auto before = Leaves(drawing), after = Leaves(again.group);
  ASSERT_EQ(after.size(), before.size());
  for (std::size_t i = 0; i < before.size(); ++i) {
    if (before[i]->GetOwn(Attributes::FillType) == FillType::Color) {
      EXPECT_EQ(after[i]->GetOwn(Attributes::FillColor), before[i]->GetOwn(Attributes::FillColor));
    }
    ASSERT_EQ(after[i]->GetPathList().GetPointCount(), before[i]->GetPathList().GetPointCount());
    const auto nodes = after[i]->GetPathList().GetPath(0)->GetPoints();
    for (std::size_t k = 0; k < nodes.size(); ++k) {
      EXPECT_LT(ZR_Distance(nodes[k]->position, before[i]->GetPathList().GetPath(0)->GetPoints()[k]->position), 0.096);
    }
  }
}

TEST_F(EpsExport, OpenPathsAreFilledAsTheOptionSays) {
  page.AddObject(Imported(Eps("0 0 m 9 0 l 9 9 l S")).group)->GetChild(0)->SetFillType(FillType::Color);
  for (const bool closedOnly : {false, true}) {
    ASSERT_TRUE(Export({.openPathsApart = closedOnly}));
    const ObjectPtr again = Imported(ContentOf(file)).group;
    EXPECT_EQ(ZR_HasVisibleFill(*again->GetChild(0)), !closedOnly);
  }
}

TEST_F(EpsExport, WritesTheSelectionOrSaysThatItCannot) {
  AddSvg(ContentOf(Fixture("shapes.svg"))).GetChild(1)->SetSelected(true);
  ASSERT_TRUE(Export({.m_bSelectionOnly = true}));
  EXPECT_THAT(ContentOf(file), testing::HasSubstr("%%BoundingBox: 105 133 195 201\n"));
  file = CZR_Path(file.GetPath() + "/below.eps");
  EXPECT_FALSE(Export());
}
