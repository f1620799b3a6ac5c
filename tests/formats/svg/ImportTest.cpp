#include "core/codec/Base64.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/Image.h"
#include "draw/VyrnGradient.h"
#include "raster/VyrnObjectImage.h"
#include "tests/formats/svg/Boxes.h"
#include "tests/formats/svg/Drawings.h"
#include "tests/raster/Pictures.h"

namespace {

struct Case {
  std::string_view svg, expected;
};

// Handles in brackets; each sub-path ends with z or a full stop.
std::string Nodes(const ObjectPtr& root) {
  std::string text;
  for (const CZR_VyrnObject* shape : Leaves(root)) {
    for (const auto& path : shape->GetPathList().GetPaths()) {
      for (const CZR_VyrnPathPoint* node : path->GetPoints()) {
        text += node->IsAnchor() ? ToText(node->position) + " " : "(" + ToText(node->position) + ") ";
      }
      text += path->IsClosed() ? "z" : ".";
    }
  }
  return text;
}

// Where they are not those of a new shape: the fill's rule, an open fill, and the line's ends, corners and limit.
std::string Shape(const CZR_VyrnObject& shape) {
  std::string text = shape.GetFillRule().value == FillRule::Winding ? "" : " evenodd";
  if (shape.GetFillsOpen().value) text += " open";
  if (!ZR_HasVisibleStroke(shape)) return text;
  for (const int value : {int(shape.GetStrokeCap().value), int(shape.GetStrokeJoin().value)})
    text += fmt::format(" {}", value);
  return text + fmt::format(" {:g}", shape.GetStrokeMiter().value);
}

std::string Look(const CZR_VyrnObject& shape) {
  const auto paint = [](FillType type, const CZR_Color& color, double alpha) {
    if (type == FillType::None) return std::string("none");
    return ZR_ColorToHexText(color.GetPacked()) + (alpha == 1 ? "" : fmt::format("*{:.3g}", alpha));
  };
  std::string text = paint(shape.GetFillType().value, shape.GetFillColor().value, shape.GetFillAlpha().value);
  if (const GradientPtr gradient = shape.GetGradient().value) {
    const GradientPoints& points = gradient->m_displayed;
    text = ToText(points.start) + ">" + ToText(points.end);
    if (gradient->m_nType == CZR_VyrnGradient::kRadial) text += fmt::format("r{:g}", points.GetEndRadius());
    for (const auto& stop : gradient->GetStops()) {
      text += fmt::format(" {:.2f}{}", stop.m_fOffset, paint(FillType::Color, stop.m_color, stop.m_fOpacity));
    }
  }
  if (ZR_HasVisibleStroke(shape)) {
    text += fmt::format(" {} {:g}", paint(FillType::Color, shape.GetStrokeColor().value, shape.GetStrokeAlpha().value),
                        shape.GetStrokeWidth().value);
  }
  if (const DashPtr dashes = shape.GetDashPattern().value)
    text += fmt::format(" {:g}", fmt::join(dashes->GetLengths(), "-"));
  return text;
}

// Names; members in braces, or in bars where the last one clips and slashes where it masks.
std::string Tree(const CZR_VyrnObject& object) {
  std::string members;
  for (const ObjectPtr& child : object.GetChildren()) members += (members.empty() ? "" : ",") + Tree(*child);
  const char* const around = std::array{"{}", "||", "//"}[std::size_t(object.GetOwn(Attributes::ClipMode))];
  return (object.IsVisible() ? "" : "-") + object.GetName().value +
         (object.IsGroup() ? around[0] + members + around[1] : "");
}

}  // namespace

TEST(SvgImport, Outlines) {
  const Case cases[] = {
      {"<path d='m10 10 20 20M0 0L10-5.5.5 1e1'/>", "10,10 30,30 .0,0 10,-5.5 0.5,10 ."},
      {"<path d='M0 0C0 9 9 9 9 0S20-9 20 0H30s1 1 2 2'/>",
       "0,0 (0,9) (9,9) 9,0 (9,-9) (20,-9) 20,0 30,0 (30,0) (31,1) 32,2 ."},
      {"<path d='M0 0q3 3 6 0t6 0'/>", "0,0 (2,2) (4,2) 6,0 (8,-2) (10,-2) 12,0 ."},
      {"<path d='M1 1h10v10zl5 5'/>", "1,1 11,1 11,11 1,1 z1,1 6,6 ."},
      {"<path d='M0 0H9V9L0 .1M20 0H29V9L20 0'/>", "0,0 9,0 9,9 0,0 z20,0 29,0 29,9 20,0 z"},
      {"<path d='M0 0L9 9 10'/><path d='M0 0L9 9X1 1'/><path d='M0 0L9 9 1e999 0'/>", "0,0 9,9 .0,0 9,9 .0,0 9,9 ."},
      {"<path d='M5 5'/><path d='M0 0h9v9z M0 0z'/>", "0,0 9,0 9,9 0,0 z"},
      {"<path d='M5 5h0M9 9 9 9 9 9z' stroke='red' stroke-linecap='square'/>", "4.98,5 5.02,5 .8.98,9 9.02,9 ."},
      {"<path transform='scale(20)' d='M0 0a.5.5 0 01.5.5'/>", "0,0 (5.52,0) (10,4.48) 10,10 ."},
      {"<path d='M0 0A10 10 0 1.0 0.0 10 10'/>",
       "0,0 (-5.52,0) (-10,4.48) -10,10 (-10,15.52) (-5.52,20) 0,20 (5.52,20) (10,15.52) 10,10 ."},
      {"<path d='M0 0A1 2 90 0 1 20 0'/>", "0,0 (0,-2.76) (4.48,-5) 10,-5 (15.52,-5) (20,-2.76) 20,0 ."},
      {"<path d='M0 0A0 5 0 0 1 9 9a5 5 0 0 1 0 0'/>", "0,0 9,9 ."},
      {"<polygon points='0,0 10,0 10,10 5'/><polyline points='0 0,9 0 9 9'/>", "0,0 10,0 10,10 0,0 z0,0 9,0 9,9 ."},
      {"<line x1='1in' x2='50%' y2='2.54cm'/>", "96,0 100,96 ."},
      {"<rect width='0' height='5'/><circle/><circle r='-1'/><ellipse rx='0' ry='4'/>", ""},
      {"<rect x='1' width='25%' height='3pt'/>", "1,0 51,0 51,4 1,4 1,0 z"},
      {"<rect width='.005' height='.005' transform='scale(2000)'/>", "0,0 10,0 10,10 0,10 0,0 z"},
      {"<line x2='1' transform='translate(10)rotate(90),scale(2 3)'/>", "10,0 10,2 ."},
      {"<line x2='1' transform='scale(9)' style='transform:translate(10px, 0) rotate(.25turn) scale(2 3)'/>",
       "10,0 10,2 ."},
      {"<line x2='9' y2='9' transform='skewX(45) scale(1 2 3) translate(9)'/>", "0,0 18,9 ."},
      {"<line x1='10' y1='10' x2='20' y2='10' transform='rotate(90 10 10)'/>", "10,10 10,20 ."},
      {"<use href='#a' x='5' transform='scale(2)'/><defs><line id='a' x2='1'/><line id='a' x2='9'/></defs>",
       "10,0 12,0 ."},
      {"<symbol id='s' viewBox='1 1 2 2'><path d='M1 1 3 3'/></symbol><use xlink:href='#s' width='40' height='20'/>",
       "10,0 30,20 ."},
      {"<svg x='5' width='10' height='10' viewBox='0 0 1 1'><line x2='100%'/></svg>", "5,0 15,0 ."},
  };
  for (const auto& [svg, expected] : cases)
    EXPECT_EQ(Nodes(Read(svg, "width='200' height='100' stroke='red'")), expected) << svg;
}

TEST(SvgImport, RealSizesHoldAtEverySettingAndPixelsFollowIt) {
  struct Size {
    std::string_view root;
    Point at72, at300;  // inches
  };
  constexpr double kMm = 1 / 25.4;
  const Size sizes[] = {
      {"width='100mm' height='50mm' viewBox='0 0 200 100'", {100 * kMm, 50 * kMm}, {100 * kMm, 50 * kMm}},
      {"width='100mm' viewBox='0 0 200 100'", {100 * kMm, 50 * kMm}, {100 * kMm, 50 * kMm}},
      {"width='100mm' height='50' viewBox='0,0,200,100'", {100 * kMm, 50 * kMm}, {100 * kMm, 50 * kMm}},
      {"width='144pt' height='72pt' viewBox='0 0 200 100'", {2, 1}, {2, 1}},
      {"width='2in' height='2in' viewBox='0 0 200 100'", {2, 1}, {2, 1}},
      {"width='2in' height='2in' viewBox='0 0 200 100' preserveAspectRatio='none'", {2, 2}, {2, 2}},
      {"width='2in' height='2in' viewBox='0 0 200 100' preserveAspectRatio='xMinYMax slice'", {4, 2}, {4, 2}},
      {"width='3600px' height='1800px' viewBox='0 0 200 100'", {50, 25}, {12, 6}},
      {"width='100%' viewBox='0 0 200 100'", {200. / 72, 100. / 72}, {200. / 300, 100. / 300}},
      {"width='9in' height='9in'", {200. / 72, 100. / 72}, {200. / 300, 100. / 300}},
  };
  for (const Size& size : sizes) {
    for (const auto& [dpi, inches] : {std::pair(300, size.at300), {72, size.at72}}) {
      const std::string svg = Svg("<rect x='7' y='3' width='200' height='100'/>", size.root);
      const ObjectPtr root = CZR_VyrnObjectImporterSvg(dpi).ImportData(svg, ImportFlags::None);
      EXPECT_EQ(BoxOf(*root), "0,0 " + ToText(inches * 96)) << size.root;
    }
  }
}

TEST(SvgImport, MillimetresAndPixelsOfADrawingKeepToOneScale) {
  constexpr std::string_view kParts = "<rect width='25.4mm' height='1in'/><rect x='96' width='96' height='96'/>";
  for (const auto& [root, size] :
       {std::pair("", "192,96"), {"width='100' height='50' viewBox='0 0 200 100'", "96,48"}}) {
    const ObjectPtr drawing = CZR_VyrnObjectImporterSvg().ImportData(Svg(kParts, root), ImportFlags::None);
    EXPECT_EQ(BoxOf(*drawing), std::string("0,0 ") + size) << root;
    EXPECT_EQ(Leaves(drawing).at(0)->GetBounds().right, Leaves(drawing).at(1)->GetBounds().left) << root;
  }
}

TEST(SvgImport, SaysWhereItsSizeFollowsTheSetting) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"viewBox='0 0 432 144'",
       "Imported as 6 × 2 in, at 72 an inch. Should it be 4.50 × 1.50 in, at 96? See Preferences"},
      {"viewBox='0 0 9 9' width='18' height='18px'",
       "Imported as 12 × 4 in, at 72 an inch. Should it be 9 × 3 in, at 96? See Preferences"},
      {"viewBox='0 0 9 9' height='5in'", ""},
      {"viewBox='0 0 9 9' vyrn:dpi='72'", ""},
      {"inkscape:version='1.2.2'", ""}};
  for (const auto& [root, said] : cases) {
    CZR_VyrnObjectImporterSvg importer;
    const ObjectPtr drawing = importer.ImportData(Svg("<rect width='432' height='144'/>", root), ImportFlags::None);
    EXPECT_EQ(ZR_NoteImport(importer.m_report, drawing->GetSize(), Unit::Inch), said) << root;
  }
}

TEST(SvgImport, APixelIsWhatItWasToTheProgramThatWroteTheFile) {
  struct Maker {
    std::string_view heading, root;
    double dpi;
  };
  constexpr double kSetting = 300;
  const Maker makers[] = {
      {"", "", kSetting},
      {"<!-- Zandrel -->", "vyrn:dpi='90' width='180px' height='90px' viewBox='0 0 180 90'", 90},
      {"<!-- Zandrel -->", "vyrn:dpi='72' viewBox='0 0 180 90'", 72},
      {"<!-- Zandrel -->", "vyrn:dpi='0'", kSetting},
      {"<!-- Zandrel -->", "vyrn:dpi='72' inkscape:version='1.2.2 (b0a8486541, 2022-12-01)'", 96},
      {"", "inkscape:version='0.92.4 (5da689c313, 2019-01-14)'", 96},
      {"<!-- Created with Inkscape (http://www.inkscape.org/) -->", "inkscape:version='0.48.4 r9939'", 90},
      {"<!-- Created with Inkscape (http://www.inkscape.org/) -->", "", 96},
      {"<!-- Generator: Adobe Illustrator 19.0.0, SVG Export Plug-In . SVG Version: 6.00 Build 0)  -->", "", 72},
  };
  for (const auto& [heading, root, dpi] : makers) {
    const std::string svg = Svg("<!-- Adobe Illustrator --><rect width='180' height='90'/>", root);
    const ObjectPtr drawing =
        CZR_VyrnObjectImporterSvg(kSetting).ImportData(std::string(heading) + svg, ImportFlags::None);
    EXPECT_EQ(BoxOf(*drawing), "0,0 " + ToText(Point{180, 90} * (96 / dpi))) << heading << root;
  }
}

TEST(SvgImport, Looks) {
  const std::string definitions = R"svg(<defs>
    <style>@import url(x.css); .a,.b{fill:red} /* .a{fill:blue} */ @media print{.a{fill:blue}} .a { stroke : lime }</style>
    <style type='text/css'><![CDATA[ svg .c{fill:navy !important} .open{fill:red ]]></style>
    <linearGradient id='box'><stop offset='50%' class='a' style='stop-color:red;stop-opacity:.5'/><stop offset='.2'/></linearGradient>
    <linearGradient id='skew' href='#box' gradientUnits='userSpaceOnUse' x2='10' gradientTransform='skewX(45)'/>
    <radialGradient id='round' xlink:href='#skew' cx='5' cy='6' r='3' fx='4' gradientTransform='scale(2)'>
      <stop stop-color='#00f'/><stop offset='9' stop-color='#fff'/></radialGradient>
    <style>rect#named{fill:#123} circle{fill:red} g.h>rect[rx='1'].k{fill:tan} .h .k{fill:red} g:hover .k{fill:blue}</style>
    <style>[id^='fore'],[id$='aft'],[id*='mid'],[id|='kind'],[id*='']{fill:#456}</style>
    <pattern id='half' width='.5' height='1'><rect width='10' height='99' fill='#00f'/></pattern><pattern id='void'/>
    <linearGradient id='wave' spreadMethod='reflect' href='#box'/><radialGradient id='rings' r='.4' href='#wave'/>
    <linearGradient id='one' href='#one'><stop stop-color='teal'/></linearGradient><linearGradient id='empty'/></defs>)svg";
  // The attributes of a group, and of a rectangle in it.
  const std::string_view cases[][3] = {
      {"", "", "#000000"},
      {"fill='#f80'", "fill='inherit'", "#ff8800"},
      {"", "fill='rgb(100%, 50%,300)'", "#ff7fff"},
      {"", "style='fill : RED ;stroke:nonsense'", "#ff0000 #000000 1"},
      {"fill='blue'", "fill='rgb(,0,0)' fill-opacity='x' stroke='#FF8800cc'", "#0000ff #ff8800*0.8 1"},
      {"color='red'", "fill='currentColor' stroke='hsl(120,100%,25%)'", "#ff0000 #008000 1"},
      {"fill='none'", "fill='rgba(1,2,3,.5)' stroke='#0f08'", "#010203*0.5 #00ff00*0.533 1"},
      {"", "fill='hsla(.5turn 50% 50% / 25%)' stroke='url(#gone) red'", "#40bfbf*0.25 #ff0000 1"},
      {"", "id='named'", "#112233"},
      {"", "id='forecast'", "#445566"},
      {"", "id='raft'", "#445566"},
      {"", "id='amidst'", "#445566"},
      {"", "id='kind-of'", "#445566"},
      {"", "id='kindly'", "#000000"},
      {"class='h'", "class='k' rx='1'", "#d2b48c"},
      {"class='h'", "class='k'", "#ff0000"},
      {"", "fill='blue' class=' a  open'", "#ff0000 #00ff00 1"},
      {"", "class='b c'", "#000080"},
      {"", "style='fill:none' class='b'", "none"},
      {"opacity='.5' stroke='red'", "opacity='50%' fill-opacity='.8' stroke-opacity='.4'", "#000000*0.2 #ff0000*0.1 1"},
      {"transform='scale(2)' stroke='red' stroke-width='3pt'", "stroke-dasharray='5px,3 .2'",
       "#000000 | none #ff0000 8 10-6-1-10-6-1"},
      {"stroke-dasharray='4'", "fill='red'", "#ff0000"},
      {"stroke='red' stroke-dasharray='4'", "stroke-width='0' stroke-dasharray='0'", "#000000"},
      {"", "fill='none' stroke='red' stroke-width='0'", "none #ff0000 0.01"},
      {"paint-order='markers stroke'", "fill='red' stroke='#00f'", "none #0000ff 1 | #ff0000"},
      {"paint-order='fill stroke'", "fill='red' stroke='#00f'", "#ff0000 #0000ff 1"},
      {"style='paint-order:stroke'", "fill='red' stroke='#00f' stroke-dasharray='4'", "none #0000ff 1 4-4 | #ff0000"},
      {"", "fill='none' stroke='url(#box)' stroke-width='2'", "none #550000*0.75 2"},
      {"", "fill='none' stroke='url(#half)' stroke-width='2'", "none #0000ff*0.5 2"},
      {"", "fill='url(#void)'", "none"},
      {"", "fill='url(#box)'", "10,20>50,20 0.50#ff0000*0.5 0.50#000000"},
      {"", "fill='url( \"#skew\" )'", "0,0>5,-5 0.50#ff0000*0.5 0.50#000000"},
      {"", "fill='url(#round)'", "8,12>10,12r6 0.00#0000ff 1.00#ffffff"},
      {"", "fill='url(#rings)'",
       "30,35>30,35r32 0.00#ff0000*0.5 0.25#ff0000*0.5 0.25#000000 0.50#000000 0.50#000000 0.75#000000 0.75#ff0000*0.5 "
       "1.00#ff0000*0.5"},
      {"", "fill='url(#one)'", "#008080"},
      {"", "fill='url(#empty)'", "none"},
      {"fill='red'", "fill='url(#missing)'", "none"},
      {"", "id='a.SCORE.DRAW'", "#000000 4-4"},
      {"", "id='a.PERF.6.3'", "#000000 8-4"},
      {"", "id='a.PERF.0.3'", "#000000 4-4"},
  };
  for (const auto& [group, rect, expected] : cases) {
    const ObjectPtr root =
        Read(fmt::format("<g {}><rect x='10' y='20' width='40' height='30' {}/></g>{}", group, rect, definitions));
    std::vector<std::string> looks;
    for (const CZR_VyrnObject* leaf : Leaves(root)) looks.push_back(Look(*leaf));
    EXPECT_EQ(fmt::format("{}", fmt::join(looks, " | ")), expected) << group << rect;
  }
}

// In its colours it would hide nearly all.
TEST(SvgImport, MaskThatActsByItsAlphaIsWhite) {
  constexpr std::string_view kMatrix = "type='matrix' values='0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 0 0 0 1 0'";
  const std::string filter = fmt::format("<filter id='f'><feColorMatrix {}/></filter>", kMatrix);
  for (const std::string& mask :
       {std::string("<mask id='m' style='mask-type:alpha'><g>"), filter + "<mask id='m'><g filter='url(#f)'>"}) {
    const ObjectPtr root = Read(
        "<linearGradient id='fade'><stop stop-color='navy'/><stop offset='1' stop-opacity='0'/></linearGradient>" +
        mask +
        "<rect width='9' height='9' fill='#111' fill-opacity='.5' stroke='red'/>"
        "<rect width='9' height='9' fill='url(#fade)'/><image width='9' height='9' xlink:href='data:image/png;base64," +
        ZR_Base64Encode(ZR_AsText(CZR_Image(9, 9, 24).EncodePng().value())) +
        "'/></g></mask><g mask='url(#m)'><rect width='9' height='9' fill='teal'/></g>");
    auto leaves = Leaves(root);
    ASSERT_EQ(leaves.size(), 4u) << mask;
    EXPECT_EQ(ZR_AsImage(*leaves[3])->GetPicture()->Decode()->GetPixel(4, 4), 0xFFFFFFFFu);
    leaves.pop_back();
    std::vector<std::string> looks;
    for (const CZR_VyrnObject* leaf : leaves) looks.push_back(Look(*leaf));
    EXPECT_THAT(looks, testing::ElementsAre("#008080", "#ffffff*0.5 #ffffff 1", "0,0>9,0 0.00#ffffff 1.00#ffffff*0"));
  }
}

TEST(SvgImport, FiltersThatOnlyChangeTheColors) {
  constexpr std::string_view kNegative =
                                 "<feColorMatrix type='matrix' values='-1 0 0 0 1 0 -1 0 0 1 0 0 -1 0 1 0 0 0 1 0'/>",
                             kNothing =
                                 "<feColorMatrix type='matrix' values='1 0 0 0 0,0 1 0 0 0,0 0 1 0 0,0 0 0 1 0'/>";
  const std::tuple<std::string, std::string_view, long> cases[] = {
      {std::string(kNegative), "#ff7f7f", 0},
      {std::string(kNothing), "#008080", 0},
      {"<feColorMatrix values='0 0 0 0 1 0 0 0 0 1 0 0 0 0 1 0 0 0 1 0'/>", "#ffffff", 0},
      {"<feGaussianBlur/>" + std::string(kNegative), "#008080", 1},
      {"<feColorMatrix type='saturate' values='.5'/>", "#008080", 1}};
  for (const auto& [steps, color, leftOut] : cases) {
    CZR_VyrnObjectImporterSvg importer;
    const ObjectPtr root = importer.ImportData(
        Svg("<filter id='f'>" + steps + "</filter><rect width='9' height='9' fill='teal' filter='url(#f)'/>"),
        kAsWritten);
    EXPECT_EQ(Look(*Leaves(root).at(0)), color) << steps;
    EXPECT_EQ(importer.m_report.others, leftOut) << steps;
  }
}

// The mat has room for 12 inches.
TEST(SvgImport, WhatLiesBesideTheFrameComesInWhereThereIsRoom) {
  const std::tuple<int, std::size_t, long> cases[] = {{5, 2, 0}, {900, 2, 0}, {2000, 1, 1}, {-2000, 1, 1}};
  for (const auto& [at, shapes, leftOut] : cases) {
    CZR_VyrnObjectImporterSvg importer;
    const std::string other = fmt::format("<g><rect x='{}' width='9' height='9'/></g>", at);
    const ObjectPtr root =
        importer.ImportData(Svg("<path d='M5 5v9'  stroke='red'/>" + other, "viewBox='0 0 99 99'"), kAsWritten);
    EXPECT_EQ(Leaves(root).size(), shapes) << at;
    EXPECT_EQ(importer.m_report.others, leftOut) << at;
  }
  EXPECT_EQ(Leaves(Read("<rect x='2000' width='9' height='9'/>", "viewBox='0 0 9 9'")).size(), 1u) << "it is all";
}

TEST(SvgImport, WhatIsSeenIsCutAndNothingElse) {
  constexpr std::string_view kBox = "<rect width='5' height='5'/>", kSquare = "0,0 5,0 5,5 0,5 0,0 z";
  const Case cases[] = {
      {"<path d='M14 14L13 16V12L14 14M13 3L15 5L13 7M15 24H17V22H15'/>",
       "14,14 13,16 13,12 14,14 z13,3 15,5 13,7 13,3 z15,24 17,24 17,22 15,22 15,24 z"},
      {"<path d='M0 0H9V9' stroke='red' stroke-width='0'/>", "0,0 9,0 9,9 0,0 z"},
      {"<path d='M0 0H9V9' stroke='red' stroke-opacity='0'/>", "0,0 9,0 9,9 0,0 z"},
      {"<path d='M0 0H9V9' stroke='red'/>", "0,0 9,0 9,9 ."},
      {"<path d='M0 0H9M1 1H9V9M3 3l5 5-2-2'/>", "1,1 9,1 9,9 1,1 z"},
      {"<path d='M0 0h9M9 9z' stroke='red'/>", "0,0 9,0 ."},
      {"<path d='M9 9z' stroke='red' stroke-linecap='round'/>", "8.98,9 9.02,9 ."},
      {"%<path d='M0 0h24v24H0z' fill='none'/><g><g><rect width='9' height='9' opacity='0'/></g></g><line x2='9'/>",
       ""},
      {"%<path d='M0 0h24' id='a.SCORE' fill='none'/>", "0,0 24,0 ."},
      {"%<g clip-path='url(#c)'><path d='M0 0h24v24H0z' fill='none'/></g><clipPath id='c'><circle r='9'/></clipPath>",
       ""},
      {"<g clip-path='url(#c)'>%</g><clipPath id='c'><path d='M0 0h8v8' fill='none'/></clipPath>", "0,0 8,0 8,8 0,0 z"},
      {"<path d='M0 0h24v24' fill='none'/><line x2='9'/>", "0,0 24,0 24,24 .0,0 9,0 ."},
      {"%<g style='mix-blend-mode:soft-light'><circle r='9'/></g>", ""},
  };
  for (const auto& [svg, expected] : cases) {
    const std::size_t box = svg.find('%');
    std::string drawing(svg);
    if (box != svg.npos) drawing.replace(box, 1, kBox);
    EXPECT_EQ(Nodes(Read(drawing)), std::string(box == svg.npos ? "" : kSquare) + std::string(expected)) << svg;
  }
  CZR_VyrnObjectImporterSvg importer;
  importer.ImportData(Svg("<rect width='9' height='9'/><path d='M0 0h24' fill='none'/>"), ImportFlags::None);
  EXPECT_TRUE(ZR_NoteImport(importer.m_report, {}, Unit::Inch).Contains("without fill and line"));
}

TEST(SvgImport, FillsAndLinesKeepTheirShape) {
  const Case cases[] = {
      {"<path d='M0 0H9V9z' fill-rule='evenodd'/>", " evenodd"},
      {"<path d='M0 0H9V9' fill='none' stroke='red'/>", " 0 0 4"},
      {"<g stroke-linecap='round' stroke-linejoin='bevel'><path d='M0 0H9V9' stroke='red' stroke-miterlimit='7'/></g>",
       " open 1 2 7"},
      {"<path d='M0 0H9V9z' stroke='red' style='stroke-linecap:square;stroke-linejoin:round'/>", " 2 1 4"},
  };
  for (const auto& [svg, expected] : cases) EXPECT_EQ(Shape(*Leaves(Read(svg)).at(0)), expected) << svg;
}

TEST(SvgImport, ElementsMayHaveAPrefix) {
  const ObjectPtr root = CZR_VyrnObjectImporterSvg().ImportData(
      "<s:svg xmlns:s='http://www.w3.org/2000/svg' xmlns:x='other'><x:path d='M0 0H9'/><s:path id='a' d='M0 "
      "0H9'/></s:svg>",
      kAsWritten);
  EXPECT_EQ(Tree(*root), "{a}");
}

TEST(SvgImport, Trees) {
  const Case cases[] = {
      {"<g id='g' data-name='Layer 1'><a><line id='a' x2='1'/></a><g/></g>", "{Layer 1{a}}"},
      {"<g id='g1' inkscape:groupmode='layer' inkscape:label='Frame'><line id='a' x2='1'/></g>", "{Frame{a}}"},
      {"<switch><foreignObject/><line id='a' x2='1' systemLanguage='fr'/><line id='b' x2='1'/><line id='c' "
       "x2='1'/></switch>"
       "<marker><line x2='1'/></marker><symbol><line x2='1'/></symbol>",
       "{b}"},
      {"<g id='g' visibility='hidden'><g id='h'><line id='a' x2='1'/></g></g><line x2='1' visibility='hidden'/>"
       "<g style='display:none'><line x2='1'/></g>",
       "{-g{-h{-a}}}"},
      {"<g id='g' visibility='hidden' clip-path='url(#c)'><line id='a' x2='1'/><line id='b' x2='1' "
       "visibility='visible'/><g id='h'><line id='d' x2='1'/></g></g><clipPath id='c'><circle id='o' "
       "r='1'/></clipPath>",
       "{g<clipped>|g{-a,b,-h{-d}},<ClipPath>{c <clipping>{o}}|}"},
      {"<line id='a' x2='1' clip-path='url(#c)'/><line id='b' x2='1' clip-path='url(#a)'/>"
       "<clipPath id='c'><circle id='o' r='1'/></clipPath>",
       "{a<clipped>|a,<ClipPath>{c <clipping>{o}}|,b}"},
      {"<line id='a' x2='1'/><line id='b' x2='1' clip-path='url(#c)'/><line id='d' x2='1' mask='url(#m)'/>"
       "<clipPath id='c'/><mask id='m'><circle r='1' visibility='hidden'/></mask>",
       "{a}"},
      {"<line id='a' x2='1' clip-path='url(#c)'/><line id='b' x2='1' clip-path='url(#c)'/><clipPath "
       "id='c'><text>A</text></clipPath>",
       "{a,b}"},
      {"<line id='a' x2='1'/><line id='b' x2='1' mask='url(#m)'/><mask id='m'><circle id='o' r='1'/></mask>",
       "{a,b/b,<Mask>{m <mask>{o}}/}"},
      {"<pattern id='p' width='.5' height='1'><circle id='o' cx='2' cy='4' r='1'/></pattern>"
       "<rect id='a' width='9' height='9' fill='url(#p)'/>",
       "{|p{o},p{o},a|}"},
      {"<pattern id='p' x='-2' width='6' height='9' patternUnits='userSpaceOnUse'><circle id='o' r='1'/></pattern>"
       "<rect id='a' width='9' height='9' fill='url(#p)' stroke='red'/>",
       "{|p|o,|,p|o,|,a|,a}"},
      {"<g id='g'><line id='a' x2='1'/><use href='#g'/><use href='#g'/></g>", "{g{a}}"},
      {"<svg id='v' width='9' height='9'><line id='a' x2='9'/></svg>", "{v{a}}"},
      {"<svg id='v' width='9' height='9'><line id='a' x2='20'/></svg>", "{v{<clipped>|a,|}}"},
      {"<svg id='v' width='9' height='9' overflow='visible'><line id='a' x2='20'/></svg>", "{v{a}}"},
      {"<symbol id='s' viewBox='0 0 9 9'><line id='a' x2='20'/></symbol><use href='#s' width='5' height='5'/>",
       "{{s{<clipped>|a,|}}}"},
  };
  for (const auto& [svg, expected] : cases) EXPECT_EQ(Tree(*Read(svg)), expected) << svg;
  EXPECT_EQ(Tree(*CZR_VyrnObjectImporterSvg().ImportData(Svg("<g/>"), ImportFlags::KeepEmptyGroups)), "{{}}");
}

// A square whose clip is one, too, and half of that clip is cut away by a clip of its own.
TEST(SvgImport, AClipMayBeClipped) {
  const ObjectPtr root = Read(
      "<rect width='96' height='96' clip-path='url(#c)'/>"
      "<clipPath id='c'><rect width='48' height='48' clip-path='url(#d)'/></clipPath>"
      "<clipPath id='d'><rect x='24' width='48' height='48'/></clipPath>");
  ASSERT_TRUE(root);
  const CZR_DoubleRect& box = Leaves(root).back()->GetPathList().GetCurveBounds();
  for (const auto& [is, wanted] : {std::pair{box.left, 24}, {box.top, 0}, {box.right, 48}, {box.bottom, 48}})
    EXPECT_NEAR(is, wanted, 0.1);
}

TEST(SvgImport, AClipOfTheWholeHasItsUnits) {
  const ObjectPtr root = Read("<rect width='1' height='1'/><clipPath id='c'><path d='M0 0H.5V1z'/></clipPath>",
                              "viewBox='0 0 1 1' width='96' height='96' clip-path='url(#c)'");
  EXPECT_EQ(BoxOf(*Leaves(root).back()), "0,0 48,96");
}

TEST(SvgImport, NamesSayWhatTheCutterDoesAndWhereTheMarksAre) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  const std::string shapes =
      "<rect id='pen.DRAW' x='96' y='48' width='96' height='96'/><path id='a.P2CC_1' d='M99 99h9'/>"
      "<path id='b.P2CP' d='M99 99h9'/>";
  for (const char* marks :
       {"<g id='VYRN.REGMARKS'><path d='M72 0 288 336'/></g>", "<path id='x.REGMARKS' d='M72 0 288 336'/>"}) {
    CZR_VyrnObjectImporterSvg importer;
    const ObjectPtr root = importer.ImportData(Svg(shapes + marks), ImportFlags::Dpi96);
    EXPECT_EQ(Tree(*root), "{pen,a,b}");
    EXPECT_EQ(BoxOf(*root), "24,48 120,144");
    for (int i = 0;
         const CutDrawType type : {CutDrawType::Draw, CutDrawType::PrintCutCut, CutDrawType::PrintCutPrint}) {
      EXPECT_EQ(root->GetChild(i++)->GetCutDrawType().value, type);
    }
    importer.AdjustPage(page);
    EXPECT_EQ(page.GetRegMarks(), (PageRegMarks{.kind = PageRegMarks::Rectangle, .rectangle = {0.25, 0.5, 1, 2}}));
    importer.ImportData(Svg(shapes + marks), ImportFlags::DropMarks);
    importer.AdjustPage(page);
    EXPECT_EQ(page.GetRegMarks().kind, PageRegMarks::None);
  }
}

TEST(SvgImport, PicturesComeOnlyFromTheFileOrFromBelowItsFolder) {
  namespace fs = std::filesystem;
  const fs::path home = CZR_Path().SetInTemporaryFolder("links").GetPath().c_str();
  fs::create_directories(home / "drawing/sub");
  const CZR_Image picture(20, 10, 24);
  for (const char* name : {"secret.png", "drawing/sub/a b.png"}) picture.SavePng(CZR_Path((home / name).native()));
  fs::create_symlink(home / "secret.png", home / "drawing/link.png");
  const std::pair<std::string, bool> links[] = {
      {"data:IMAGE/png;base64," + ZR_Base64Encode(ZR_AsText(*picture.EncodePng())), true},
      {"sub/a%20b.png", true},
      {"file://" + (home / "drawing/sub/a b.png").native(), true},
      {"../secret.png", false},
      {"sub/%2e%2e/../secret.png", false},
      {"link.png", false},
      {home / "secret.png", false},
      {"file:///dev/zero", false},
      {"data:image/png;base64,AAAA", false}};
  const CZR_Path file((home / "drawing/a.svg").native());
  for (const auto& [link, isRead] : links) {
    file.WriteWholeFile(Svg("<image x='20' y='30' width='40' height='40' transform='scale(2)' href='" + link + "'/>"));
    CZR_VyrnObjectImporterSvg importer;
    const ObjectPtr root = importer.Import(file, kAsWritten);
    EXPECT_EQ(root ? BoxOf(*root) : "", isRead ? "40,80 120,120" : "") << link;
    EXPECT_EQ(importer.m_report.pictures, !isRead && !link.starts_with("data")) << link;
    EXPECT_EQ(importer.m_report.others, !isRead && link.starts_with("data")) << link;
  }
}
