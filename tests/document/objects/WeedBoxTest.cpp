// Weeding lines against shapes that overlap, touch, and are met at their corners.
#include <gmock/gmock.h>

#include <random>

#include "document/objects/VyrnObjectWeedBox.h"
#include "tests/cutting/Designs.h"

namespace {

using Line = CZR_VyrnWeedLine;

CZR_VyrnObjectWeedBox BoxAround(const Design& design) {
  CZR_VyrnObjectWeedBox box;
  const CZR_VyrnObject* const all[] = {&design.page.GetRoot()};
  EXPECT_TRUE(box.Build(all, {1, 1}));
  return box;
}

TEST(WeedBox, CutsWhatItsTypeSays) {
  const std::vector<Polyline> ring{Square(1, 1, 3), Square(2, 2, 1)}, diamond{{{2, 1}, {3, 2}, {2, 3}, {1, 2}}};
  const struct {
    const char* what;
    std::vector<std::vector<Polyline>> shapes;
    Line::Type type;
    Point at;
    std::vector<double> ends;
  } cases[] = {
      {"apart", {{Square(1, 1, 1)}, {Square(3, 1, 1)}}, Line::Normal, {0, 1.5}, {0, 1, 2, 3, 4, 5}},
      {"inside them", {{Square(1, 1, 1)}, {Square(3, 1, 1)}}, Line::Invert, {0, 1.5}, {1, 2, 3, 4}},
      {"one gap", {{Square(1, 1, 1)}, {Square(3, 1, 1)}}, Line::Short, {2.5, 1.5}, {2, 3}},
      {"overlapping", {{Square(1, 1, 2)}, {Square(2, 1, 2)}}, Line::Normal, {0, 1.5}, {0, 1, 4, 5}},
      {"touching", {{Square(1, 1, 1)}, {Square(2, 1, 1)}}, Line::Detail, {0, 1.5}, {0, 1, 3, 4}},
      {"along the top", {{Square(1, 1, 1)}}, Line::Normal, {0, 1}, {0, 1, 2, 3}},
      {"along the bottom", {{Square(1, 1, 1)}}, Line::Normal, {0, 2}, {0, 1, 2, 3}},
      {"through corners", {diamond}, Line::Detail, {0, 2}, {0, 1, 3, 4}},
      {"on a tip", {diamond}, Line::Detail, {0, 1}, {0, 4}},
      {"past a hole", {ring}, Line::Normal, {0, 2.5}, {0, 1, 4, 5}},
      {"into a hole", {ring}, Line::Detail, {0, 2.5}, {0, 1, 2, 3, 4, 5}},
  };
  for (const auto& each : cases) {
    Design design;
    for (const auto& shape : each.shapes) design.Add(shape);
    CZR_VyrnObjectWeedBox box = BoxAround(design);
    ASSERT_TRUE(box.AddLine(each.type, true, each.at));
    std::vector<double> ends;
    for (const auto& [from, to] : box.GetLines()[0].spans) ends.insert(ends.end(), {from / 96, to / 96});
    EXPECT_EQ(ends, each.ends) << each.what;
  }
}

TEST(WeedBox, NoLineThroughTheWasteEntersAShape) {
  std::mt19937 random(1);
  const auto place = [&] { return double(random() % 16) / 2; };  // so that edges and corners meet
  Design design;
  std::vector<CZR_DoubleRect> squares;
  std::vector<Point> discs;
  for (int i = 0; i < 12; ++i) {
    squares.push_back(design.Add({Square(place(), place(), 1)}).GetBounds());
    discs.push_back(design.AddCircle({place(), place()}, 0.5).GetBounds().Center());
  }
  const auto isInside = [&](Point at, double by) {
    const auto inSquare = [&](const CZR_DoubleRect& its) {
      return std::max(std::abs(at.x - its.Center().x), std::abs(at.y - its.Center().y)) < 48 - by;
    };
    const auto inDisc = [&](Point center) { return std::hypot(at.x - center.x, at.y - center.y) < 48 - by; };
    return std::ranges::any_of(squares, inSquare) || std::ranges::any_of(discs, inDisc);
  };
  CZR_VyrnObjectWeedBox box = BoxAround(design);
  for (int step = 4; step < 120; ++step) {
    const bool isHorizontal = step % 2;
    const double across = step / 2 / 8.0;
    box.ClearLines();
    for (const Line::Type type : {Line::Normal, Line::Detail, Line::Invert})
      box.AddLine(type, isHorizontal, {across, across});
    for (double along = 0.37; along < 700; along += 3) {
      const Point at = isHorizontal ? Point{along, across * 96} : Point{across * 96, along};
      const auto cuts = [&](std::size_t line) {
        return std::ranges::any_of(box.GetLines()[line].spans,
                                   [&](auto span) { return span.from < along && along < span.to; });
      };
      ASSERT_NE(cuts(1), cuts(2)) << at.x << ", " << at.y;
      ASSERT_FALSE(isInside(at, 0.1) && (cuts(0) || cuts(1))) << at.x << ", " << at.y;
      ASSERT_FALSE(!isInside(at, -0.1) && cuts(2)) << at.x << ", " << at.y;
    }
  }
}

}  // namespace
