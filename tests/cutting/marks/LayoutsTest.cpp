#include <gmock/gmock.h>

#include "core/platform/RunProgram.h"
#include "cutting/marks/VyrnRegMarks.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/ObjectsBounds.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "tests/cutting/Designs.h"
#include "text/VyrnFontList.h"

namespace {

using namespace MarkLayouts;
using enum MarkOffsetType;

constexpr double kMm = 1 / 25.4;
constexpr auto kTall = DocumentMat::Vertical, kWide = DocumentMat::Horizontal;

// Artwork from 1, 1 to 5, 4 on a mat of 12 inches, and letter paper with margins of a quarter.
struct Sheet : Design {
  CZR_VyrnRegMarks marks;

  explicit Sheet(const MarkLayout& layout, DocumentMat::Orientation orientation = kTall) : marks(layout) {
    document.SetOrientation(orientation, false);
    Add({{{1, 1}, {5, 1}, {5, 4}, {1, 4}}});
  }
  BuiltMarks Build() { return marks.BuildMarkShapes(page, {}).value(); }
};

testing::Matcher<CZR_DoubleRect> IsBox(const CZR_DoubleRect& box) {
  const auto near = [](double value) { return testing::DoubleNear(value, 1e-6); };
  return testing::FieldsAre(near(box.left), near(box.top), near(box.right), near(box.bottom));
}

constexpr CZR_DoubleRect Around(CZR_DoubleRect box, double by) {
  return {box.left - by, box.top - by, box.right + by, box.bottom + by};
}

}  // namespace

TEST(Layouts, EachHasItsOwnFrameAndCount) {
  constexpr CZR_DoubleRect kArt{1, 1, 5, 4}, kMat{0, 0, 12, 12}, kTurnedPaper{0, 3.5, 11, 12};
  const struct {
    const MarkLayout& layout;
    MarkOffsetType type;
    DocumentMat::Orientation orientation;
    CZR_DoubleRect rectangle;
    const char* numbers;
    std::size_t shapes = 4;
  } cases[] = {
      {kGraphtec, AroundArtwork, kTall, Around(kArt, 20 * kMm), "3214"},
      {kSilhouette, AroundArtwork, kTall, Around(kArt, 1.0374015748), "  - ", 3},
      {kSilhouette, InsidePage, kWide, Around(kTurnedPaper, -0.25), " -  ", 3},
      {kSilhouetteCorners, InsideMat, kTall, Around(kMat, -1.0374015748), "  - ", 3},
      {kRoland, AroundArtwork, kWide, Around(kArt, 0.6437007874), "    "},
      {kEclips, InsideMat, kWide, Around(kArt, 0.25), "23-1", 3},
      {kKnkForce, AroundArtwork, kTall, Around(kArt, 0.25), "   -", 3},
      {kKoala, AroundArtwork, kWide, Around(kArt, 20 * kMm), "2143", 5},
      {kAutoScan, InsidePage, kWide, Around({0.25, 3.75, 10.75, 11.75}, -20 * kMm), "    "},
      {kPazzles, InsidePage, kTall, Around({0, 0, 8.5, 11}, -0.5), "- --", 1},
      {kWessmarSheet, AroundArtwork, kWide, {70 * kMm, 5 * kMm, 12 - 5 * kMm, 12 - 5 * kMm}, "    "},
      {kWessmarDiscs, InsidePage, kWide, Around(kTurnedPaper, -0.5), "    ", 5},
      {kWessmarDiscSheet, InsideMat, kTall, {5 * kMm, 5 * kMm, 12 - 5 * kMm, 12 - 10 * kMm}, "    ", 5},
      {kSumma, AroundArtwork, kTall, Around(kArt, 13 * kMm), "    "},
      {kSummaOposXy, InsidePage, kWide, Around(kTurnedPaper, -7 * kMm), "    ", 5},
      {kMutoh, InsideMat, kTall, Around(kMat, 20 * kMm), "    "},
      {kKov, AroundArtwork, kWide, Around(kArt, 20 * kMm), "4123"},
      {kKov, InsideMat, kTall, {15 * kMm, 45 * kMm, 12 - 15 * kMm, 12 - 15 * kMm}, "3412"},
      {kKovBarcode, InsidePage, kWide, Around(kTurnedPaper, -5 * kMm), "    "},
      {kKovDesk, InsidePage, kTall, Around({0, 0, 8.5, 11}, -5 * kMm), "1234"},
      {kKovDesk, InsidePage, kWide, Around(kTurnedPaper, -0.25 - 5 * kMm), "2341"},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    Sheet sheet(one.layout, one.orientation);
    sheet.marks.SetOffsetType(one.type);
    const BuiltMarks built = sheet.Build();
    EXPECT_THAT(built.rectangle, IsBox(one.rectangle));
    std::string numbers = "----";
    for (const auto& mark : built.corners) numbers[mark.corner] = mark.label.empty() ? ' ' : mark.label[0];
    EXPECT_EQ(numbers, one.numbers);
    EXPECT_EQ(built.shapes.size(), one.shapes);
  }
}

TEST(Layouts, SettersRefuseClampOrTie) {
  using Marks = CZR_VyrnRegMarks;
  const struct {
    const MarkLayout& layout;
    bool (Marks::*set)(double);
    double value;
    std::tuple<bool, double, double, double> after;  // the answer, thickness, size, offset
  } cases[] = {
      {kGraphtec, &Marks::SetThickness, 0.5, {false, 1, 20, 20 * kMm}},
      {kGraphtec, &Marks::SetOffset, 3, {true, 1, 20, 20 / 25.4}},
      {kAutoScan, &Marks::SetSize, 150, {false, 0.38, 100, 20 * kMm}},
      {kAutoScan, &Marks::SetSize, NAN, {false, 0.38, 20, 20 * kMm}},
      {kKov, &Marks::SetSize, 50.01, {false, 1, 15, 5 * kMm}},
      {kRoland, &Marks::SetSize, 40, {true, 0.5, 10, 0.25}},
      {kPazzles, &Marks::SetSize, 15, {true, 0.9, 12.7, 0.5}},
      {kPazzles, &Marks::SetSize, 30, {true, 0.9, 30, 30 / 25.4}},
  };
  for (const auto& one : cases) {
    Marks marks(one.layout);
    const bool answer = (marks.*one.set)(one.value);
    const MarkValues& values = marks.GetValues();
    EXPECT_EQ(std::tuple(answer, values.thickness, values.size, values.offset), one.after) << &one - cases;
  }

  Marks force(kKnkForce);
  force.SetSize(30);
  force.SetPlacement(MarkPlacement::ThreeTopAuto);
  EXPECT_EQ(force.GetValues().size, 7);
  force.SetPlacement(MarkPlacement::ThreeTop);
  EXPECT_EQ(force.GetValues().size, 30);
}

TEST(Layouts, EachOffersItsPlacements) {
  using enum MarkPlacement;
  const struct {
    const MarkLayout& layout;
    std::set<MarkPlacement> offered;
  } cases[] = {
      {kPlain, {ThreeTop}},           {kEclips, {ThreeTop, Two}},
      {kRoland, {ThreeBottom, Four}}, {kKnkForce, {ThreeTop, ThreeTopAuto}},
      {kSumma, {Four, OposXy}},       {kMadrelPrinter, {Four, TwoAcross}},
      {kMillimetre, {Four}},          {kPazzles, {OneTopLeft, OneTopRight, OneBottomLeft, OneBottomRight, Paper}}};
  for (const auto& one : cases) {
    for (const MarkPlacement chosen : one.offered) {
      CZR_VyrnRegMarks marks(one.layout);
      marks.SetPlacement(chosen);
      for (int i = 0; i <= int(ThreeBottomBackwards); ++i)
        EXPECT_EQ(marks.Offers(MarkPlacement(i)), one.offered.contains(MarkPlacement(i))) << &one - cases << " " << i;
    }
  }
}

TEST(Layouts, SegmentMarksDivideTheSheet) {
  const struct {
    const MarkLayout& layout;
    DocumentMat::Orientation orientation;
    double spacing;  // millimetres, on a frame of 250 by 300
    std::size_t shapes;
    Point segment;
    Point first{};  // the middle of the first one's bar
  } cases[] = {
      {kMillimetre, kTall, 100, 6, {0, 75}, {0, 75}},
      {kMillimetre, kWide, 100, 4, {250. / 3, 0}, {250. / 3, 0}},
      {kWessmarDiscs, kTall, 200, 4, {0, 150}},
      {kKov, kTall, 200, 4, {200, 200}, {0, 100}},
      {kKovDesk, kTall, 260, 2, {260, 260}, {0, 260}},
      {kMillimetre, kTall, 0.2, 0, {}},
      {kKov, kWide, 0, 0, {}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(&one - cases);
    Sheet sheet(one.layout, one.orientation);
    const double right = 250 * kMm, bottom = 300 * kMm;
    sheet.page.SetRegMarks(
        {PageRegMarks::Corners, {}, {}, {right, 0}, {right, bottom}, {0, bottom}, false, true, 0, one.spacing});
    sheet.marks.SetUseSegmentsY(true);
    sheet.marks.SetSegmentX(one.spacing);
    sheet.marks.SetSegmentY(one.spacing);
    const BuiltMarks built = sheet.Build();
    ASSERT_EQ(built.shapes.size(), 4 + one.shapes);
    EXPECT_TRUE(ZR_IsNear(built.segment, one.segment * kMm, 1e-9));
    if (one.first == Point{}) continue;
    const CZR_DoubleRect box = ZR_ScaledBox(built.shapes[4]->GetBounds(), 25.4 / 96);
    EXPECT_TRUE(ZR_IsNear(one.first.x == 0 ? Point{box.left, box.Center().y} : Point{box.Center().x, box.top},
                          one.first, 1e-6));
  }
}

TEST(Layouts, MarksOffTheMaterialAreNamedByTheLastEdge) {
  Sheet sheet(kEclips);
  EXPECT_EQ(sheet.Build().error, MarkError::None);
  sheet.Add({Square(0.1, 2, 1)});
  EXPECT_EQ(sheet.Build().error, MarkError::PastLeft);
  sheet.Add({Square(2, 11, 1)});
  EXPECT_EQ(sheet.Build().error, MarkError::PastBottom);
}

TEST(Layouts, TheBarcodeHasPostnetsBars) {
  const std::string digits = "01234567899";
  std::istringstream dump(
      ZR_RunProgram({"zint", "-b", "POSTNET", "--dump", "-d", digits}, std::chrono::seconds(60)).value().output);
  std::string wanted;  // the upper row has the tall bars, with a gap after each
  std::getline(dump, wanted);
  std::erase(wanted, ' ');
  std::string tall;
  for (const char hex : wanted) {
    for (const int bit : {8, 2}) tall += std::stoi(std::string(1, hex), nullptr, 16) & bit ? '1' : '0';
  }
  tall = tall.substr(0, 1 + 5 * digits.size()) + "1";  // without the check digit

  ZR_FontList().Load({});
  Sheet sheet(kKovBarcode);
  sheet.page.SetRegMarks({PageRegMarks::Corners, {}, {}, {14, 0}, {14, 20}, {0, 20}});
  sheet.marks.SetUseSegmentsX(false);
  sheet.marks.SetShowOption(true);
  for (const char* refused : {"12", "1234567890123", "12a"}) EXPECT_FALSE(sheet.marks.SetName(refused));
  ASSERT_TRUE(sheet.marks.SetName(digits));
  const BuiltMarks built = sheet.Build();
  ASSERT_EQ(built.shapes.size(), 8u);
  const auto inMm = [&](int shape) { return ZR_ScaledBox(built.shapes[std::size_t(shape)]->GetBounds(), 25.4 / 96); };
  const double width = 3.16 + 11 * 15.8 + 1.26, right = 355.6 - 60.5;
  EXPECT_THAT(inMm(4), IsBox({right - width, 508 - 22, right, 508}));
  EXPECT_THAT(inMm(6), IsBox({60.5, 0, 60.5 + width, 22}));
  EXPECT_NEAR(inMm(5).right, right, 0.01);
  EXPECT_NEAR(inMm(5).bottom, 508 - 24, 0.01);

  CZR_DrawContext context;
  context.CreateSurface(1400, 2000, SurfaceKind::Rgb);
  context.FillAll(0xFFFFFFu);
  built.Draw(context, true);
  std::string seen;
  for (std::size_t bar = 0; bar < tall.size(); ++bar) {
    const Point at = Point{right - width + 0.63 + 3.16 * double(bar), 508 - 18} * (96 * kMm);
    seen += context.GetPixelData()[(int(at.y) * 1400 + int(at.x)) * 4] < 128 ? '1' : '0';
  }
  EXPECT_EQ(seen, tall);

  sheet.page.SetRegMarks({PageRegMarks::Corners, {}, {}, {299 * kMm, 0}, {299 * kMm, 20}, {0, 20}});
  EXPECT_EQ(sheet.Build().shapes.size(), 4u);
}

TEST(Layouts, TheirCorrectionsFollowATurnedSheet) {
  for (const auto& [layout, placement] : {std::pair(&kEclips, MarkPlacement::Two),
                                          {&kEclips, MarkPlacement::ThreeTop},
                                          {&kOrmond3, MarkPlacement::Four},
                                          {&kMadrelPrinter, MarkPlacement::Four}}) {
    for (const auto& [orientation, degrees] : {std::pair(kTall, 1), {kTall, -1}, {kWide, 2}, {kWide, -2}}) {
      Sheet sheet(*layout, orientation);
      sheet.marks.SetPlacement(placement);
      const BuiltMarks built = sheet.Build();
      const CZR_Matrix lies =
          RegMarkCorrection{.offset = {0.3, -0.2}, .scale = {1.01, 1.01}, .degrees = double(degrees)}.GetMatrix();
      Corners measured{};
      for (const auto& mark : built.corners) {
        measured[mark.corner] = lies.TransformPoint(built.expected[mark.corner] * (1. / 1016)) * 1016;
      }
      const RegMarkCorrection correction = built.CorrectPoint(measured).value();
      EXPECT_EQ(correction.perspective.has_value(), placement != MarkPlacement::Two);
      for (const Point at : {Point{1, 1}, {3, 2.5}, {5, 4}}) {
        EXPECT_TRUE(ZR_IsNear(correction.Apply(at), lies.TransformPoint(at), 1e-9))
            << int(built.correction) << " " << degrees;
        if (!correction.perspective) continue;
        EXPECT_TRUE(ZR_IsNear(ZR_PerspectiveMapPoint(*correction.perspective, at), lies.TransformPoint(at), 1e-9));
      }
    }
  }
  Sheet orbit(kKnkOrbit);
  const Point first = Point{5, 4} + Point{12.5, 12.5} * kMm;
  EXPECT_TRUE(ZR_IsNear(orbit.Build().CorrectPoint({}).value().Apply(first), {12, 12}, 1e-9));
}
