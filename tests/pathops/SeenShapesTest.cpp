#include "pathops/SeenShapes.h"

#include <chrono>
#include <numbers>

#include "core/threads/Stopping.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"
#include "geometry/SharedLines.h"
#include "pathops/Knife.h"
#include "pathops/Knockout.h"
#include "tests/pathops/Figures.h"

namespace {

constexpr unsigned kRed = 1, kBlue = 2;

struct Square {
  double left, top, side;
  unsigned color;
  void (*change)(CZR_VyrnObject&) = nullptr;
};

// Builds the outline that the shape has.
struct Built : EffectSettings {
  explicit Built(EffectLook its) : look(its) {}
  EffectLook GetLook() const override { return look; }
  bool Equals(const EffectSettings&) const override { return false; }
  ObjectPtr Build(CZR_VyrnObject&) const override { return nullptr; }
  EffectLook look;
};
template <EffectLook kLook>
void SetEffect(CZR_VyrnObject& shape) {
  shape.SetOwn(Attributes::Effect, std::make_shared<const Built>(kLook));
}

void Edge(CZR_VyrnObject& shape, double width) {
  shape.SetStrokeColor(CZR_Color(0, 0, 255));
  shape.SetStrokeWidth(width);
}

// Nobody tells it from what it was.
void Fade(CZR_VyrnObject& shape) {
  shape.SetFillColor(CZR_Color(250, 0, 0));
  shape.SetStrokeColor(CZR_Color(250, 0, 0));
}

// It ends a unit beside its start, as hand-drawn ones do.
void Open(CZR_VyrnObject& shape) {
  const CZR_DoubleRect box = shape.GetPathList().GetPaths()[0]->GetCurveBounds();
  auto path = std::make_unique<CZR_VyrnPath>();
  for (const Point at :
       {Point{box.left, box.top}, {box.right, box.top}, {box.right, box.bottom}, {box.left, box.bottom}})
    path->AddPoint(at);
  path->LineTo(box.left, box.top + 1);
  shape.GetPathList().Clear();
  shape.GetPathList().AddPath(std::move(path));
  shape.SetOwn(Attributes::FillsOpen, true);
}

void Notch(CZR_VyrnObject& shape) {
  auto path = std::make_unique<CZR_VyrnPath>();
  for (const Point at : {Point{0, 0}, {49.8, 0}, {50, 50}, {50.2, 0}, {100, 0}, {100, 100}, {0, 100}})
    path->AddPoint(at);
  path->Close();
  shape.GetPathList().Clear();
  shape.GetPathList().AddPath(std::move(path));
  shape.SetOwn(Attributes::FillRule, FillRule::Winding);
}

void Narrow(CZR_VyrnObject& shape) {
  const CZR_DoubleRect box = shape.GetPathList().GetPaths()[0]->GetCurveBounds();
  shape.GetPathList().Clear();
  shape.GetPathList().AddRect({box.left, box.top, box.left + 10, box.bottom});
}

void Round(CZR_VyrnObject& shape) {
  const CZR_DoubleRect box = shape.GetPathList().GetPaths()[0]->GetCurveBounds();
  shape.GetPathList().Clear();
  shape.GetPathList().AddCircle(box);
}

// Its paths become diamonds.
void Turn(CZR_VyrnObject& shape) {
  CZR_VyrnPathList diamonds;
  for (const auto& path : shape.GetPathList().GetPaths()) {
    const CZR_DoubleRect& box = path->GetCurveBounds();
    const Point middle = box.Center();
    diamonds.LineTo(box.left, middle.y);
    diamonds.LineTo(middle.x, box.top);
    diamonds.LineTo(box.right, middle.y);
    diamonds.LineTo(middle.x, box.bottom);
    diamonds.EndPath(PathEnd::Close);
  }
  shape.GetPathList().Clear();
  diamonds.MovePathsTo(shape.GetPathList());
}

void Shade(CZR_VyrnObject& shape) { shape.SetFillType(FillType::Gradient); }

void Pierce(CZR_VyrnObject& shape) { shape.GetPathList().AddRect({40, 40, 60, 60}); }

// Adds ten dots as fine as the eyes of a drawn fly.
void Dots(CZR_VyrnObject& shape) {
  for (int i = 0; i < 10; ++i) shape.GetPathList().AddRect({200. + 10 * i, 0, 200.7 + 10 * i, 0.7});
}

void Empty(CZR_VyrnObject& shape) { shape.SetFillType(FillType::None); }

void DrawFrame(CZR_VyrnObject& shape) {
  Empty(shape);
  shape.SetCutDrawType(CutDrawType::Draw);
}

// Its right and its lower side, drawn with the pen.
void Angle(CZR_VyrnObject& shape) {
  shape.GetPathList().Clear();
  shape.GetPathList().AddPath(std::make_unique<CZR_VyrnPath>());
  for (const Point at : {Point{100, 0}, {100, 100}, {0, 100}}) shape.GetPathList().GetPaths()[0]->AddPoint(at);
  shape.GetPathList().UpdateBoundsAndNotify();
}

// The same two sides as a file may have them: filled, as if there were a third one.
void Chord(CZR_VyrnObject& shape) {
  Angle(shape);
  shape.SetOwn(Attributes::FillsOpen, true);
}

void Nose(CZR_VyrnObject& shape) {
  Chord(shape);
  shape.SetStrokeColor({});
}

void Bar(CZR_VyrnObject& shape) {
  shape.GetPathList().Clear();
  shape.GetPathList().AddPath(std::make_unique<CZR_VyrnPath>());
  for (const Point at : {Point{0, 50}, {100, 50}}) shape.GetPathList().GetPaths()[0]->AddPoint(at);
  shape.GetPathList().UpdateBoundsAndNotify();
  shape.SetOwn(Attributes::FillsOpen, true);
}

// Drawn in one go, from each point to the next but one.
void Star(CZR_VyrnObject& shape) {
  shape.GetPathList().Clear();
  Corners corners;
  for (int i = 0; i < 5; ++i) {
    const double angle = 0.8 * std::numbers::pi * i;
    corners.push_back({50 + 50 * std::cos(angle), 50 + 50 * std::sin(angle)});
  }
  AddPolygon(shape, corners);
  shape.SetOwn(Attributes::FillRule, FillRule::Winding);
  Edge(shape, 1);
}

void ByPen(CZR_VyrnObject& shape) {
  Edge(shape, 1);
  shape.SetCutDrawType(CutDrawType::Draw);
}

// As old drawings close an arc: by way of its middle.
void Spike(CZR_VyrnObject& shape) {
  shape.GetPathList().Clear();
  AddPolygon(shape, {{0, 0}, {100, 0}, {100, 50}, {50, 50}, {100, 50}, {100, 100}, {0, 100}});
}

void Slot(CZR_VyrnObject& shape) {
  shape.GetPathList().Clear();
  AddPolygon(shape, {{100, 0}, {200, 0}, {200, 47}, {110, 47}, {110, 53}, {200, 53}, {200, 100}, {100, 100}});
}

// As a job has it, in which no line is cut twice.
double LengthCut(const std::vector<CZR_VyrnObject*>& objects, const SeenShapes& seen) {
  constexpr double kOneLine = 0.4;
  std::vector<const CZR_VyrnPath*> all, once;
  for (const CZR_VyrnObject* const object : objects) {
    const auto its = seen.instead.find(object);
    if (its != seen.instead.end() && !its->second) continue;
    for (const CZR_VyrnPath* const path : PathsOf(its == seen.instead.end() ? object : its->second.get()))
      all.push_back(path);
  }
  const std::vector<bool> repeated = ZR_FindRepeated(all, kOneLine);
  for (std::size_t i = 0; i < all.size(); ++i) {
    if (!repeated[i]) once.push_back(all[i]);
  }
  double length = 0;
  const auto parts = ZR_FindOwnParts(once, kOneLine);
  for (std::size_t i = 0; i < once.size(); ++i) {
    if (!parts[i]) length += once[i]->GetLength();
    for (const OutlineSegments& part : parts[i].value_or(OwnParts())) length += ZR_MakePath(part)->GetLength();
  }
  return length;
}

// By turns red and blue, each on the last one.
std::vector<Square> Stairs(int steps) {
  std::vector<Square> squares;
  for (int i = 0; i < steps; ++i) squares.push_back({10. * i, 10. * i, 400, i % 2 == 0 ? kRed : kBlue});
  return squares;
}

// From the back, with the places of a page.
std::vector<ObjectPtr> Make(const std::vector<Square>& squares) {
  std::vector<ObjectPtr> shapes;
  for (const Square& square : squares) {
    CZR_VyrnObject& shape =
        *shapes.emplace_back(Rect(square.left, square.top, square.left + square.side, square.top + square.side));
    const CZR_Color color = square.color == kRed ? CZR_Color(255, 0, 0) : CZR_Color(0, 0, 255);
    shape.SetFillColor(color), shape.SetStrokeColor(color);
    shape.SetTreeOrder(long(shapes.size()));
    if (square.change) square.change(shape);
  }
  return shapes;
}

// Of two black shapes; the second one lies in front.
void ExpectOneOutline(const ObjectPtr& behind, const ObjectPtr& inFront, double which) {
  behind->SetTreeOrder(0);
  inFront->SetTreeOrder(1);
  std::vector<CZR_VyrnObject*> both = {behind.get(), inFront.get()};
  for (CZR_VyrnObject* const shape : both) shape->SetFillColor({}), shape->SetStrokeColor({});
  const SeenShapes seen = ZR_FindSeenShapes(both, [](const CZR_VyrnObject&) { return std::size_t(0); });
  std::size_t count = 0;
  for (const auto& [object, instead] : seen.instead) {
    for (const CZR_VyrnPath* const each : PathsOf(instead.get())) {
      EXPECT_TRUE(each->IsClosed()) << which;
      ++count;
    }
  }
  EXPECT_EQ(count, 1) << which;
}

}  // namespace

TEST(SeenShapes, EachEdgeIsCutWhereItIsSeen) {
  const struct {
    const char* what;
    std::vector<Square> squares;  // from the back
    double length;
  } cases[] = {
      {"one colour", {{0, 0, 100, kRed}, {50, 50, 100, kRed}}, 600},
      {"two colours", {{0, 0, 100, kRed}, {50, 50, 100, kBlue}}, 700},
      {"two that look like one", {{0, 0, 100, kRed}, {50, 50, 100, kRed, Fade}}, 600},
      {"no hole, as it is not seen", {{0, 0, 100, kRed}, {20, 20, 10, kRed, Fade}}, 400},
      {"a line under what looks like it", {{0, 0, 100, kRed, Empty}, {50, 50, 100, kRed, Fade}}, 700},
      {"hidden", {{20, 20, 10, kRed}, {0, 0, 100, kBlue}}, 400},
      {"in front", {{0, 0, 100, kRed}, {20, 20, 10, kBlue}}, 440},
      {"a hole, behind or in front", {{20, 20, 10, kRed}, {0, 0, 100, kRed}, {50, 50, 10, kRed}}, 480},
      {"at the edge, behind", {{20, 60, 40, kRed}, {0, 0, 100, kRed}}, 400},
      {"at the edge, in front", {{0, 0, 100, kRed}, {20, 60, 40, kRed}}, 400},
      {"holes side by side", {{0, 0, 200, kRed}, {20, 20, 50, kRed}, {70, 20, 50, kRed}}, 1150},
      {"from edge to edge", {{0, 0, 100, kRed}, {20, 0, 100, kRed, [](auto& shape) { Narrow(shape); }}}, 400},
      {"a disc from edge to edge", {{0, 0, 100, kRed}, {0, 0, 100, kRed, [](auto& shape) { Round(shape); }}}, 400},
      {"it ends a hair below what lies on it", {{0, 0, 100, kRed}, {-50, -0.03, 100, kBlue}}, 600},
      {"its dots stay when a sliver of it goes", {{0, 0, 100, kRed, Dots}, {-0.2, 0, 100, kBlue}}, 400 + 10 * 2.8},
      {"neighbours of two colours", {{0, 0, 100, kRed}, {100, 0, 100, kBlue}}, 700},
      {"neighbours of one", {{0, 0, 100, kRed}, {100, 0, 100, kRed}}, 700},
      {"they touch at a corner", {{0, 0, 100, kRed}, {100, 100, 100, kBlue}}, 800},
      {"many on one another", Stairs(30), 29 * (800 + 20) + 1600},
      {"a third between them", {{0, 0, 100, kRed}, {80, 0, 100, kBlue}, {50, 50, 100, kRed}}, 1200 - 170 - 120 - 80},
      {"a narrow notch", {{0, 0, 100, kRed, [](auto& shape) { Notch(shape); }}}, 400 + 2 * 50},
      {"a narrow notch in a hole",
       {{-10, -10, 120, kRed}, {0, 0, 100, kRed, [](auto& shape) { Notch(shape); }}},
       480 + 400 + 2 * 50},
      {"a frame over its edge",
       {{10, 10, 100, kRed},
        {0, 0, 120, kRed,
         [](auto& shape) {
           shape.GetPathList().AddRect({15, 15, 105, 105});
         }}},
       480},
      {"one over another's hole", {{0, 0, 100, kRed, Pierce}, {30, 30, 40, kRed}}, 400},
      {"one on both sides of another",
       {{0, 0, 100, kRed}, {20, 20, 200, kBlue}, {50, 50, 100, kRed}, {60, 60, 20, kRed}},
       400 - 160 + 800 + 400 + 80},
      {"an open line that is filled",
       {{0, 0, 100, kRed}, {50, 50, 100, kBlue, [](auto& shape) { Open(shape); }}},
       700 - 1},
      {"what shows through",
       {{0, 0, 100, kRed}, {50, 50, 100, kBlue, [](auto& shape) { shape.SetFillAlpha(0.5); }}},
       800},
      {"a tint behind", {{50, 50, 100, kRed, [](auto& shape) { shape.SetFillAlpha(0.2); }}, {0, 0, 100, kRed}}, 700},
      {"a line", {{0, 0, 100, kRed}, {50, 50, 100, kBlue, Empty}}, 800},
      {"a line under a shape", {{0, 0, 100, kRed, Empty}, {50, 50, 100, kBlue}}, 700},
      {"a dot on a window", {{0, 0, 100, kRed}, {20, 20, 60, kRed}, {40, 40, 20, kBlue}}, 400 + 240 + 80},
      {"a ribbon over a window's edge",
       {{0, 0, 100, kRed}, {20, 20, 60, kRed}, {70, 40, 20, kBlue}},
       400 + 240 + 80 - 20},
      {"a pen's line under a shape", {{0, 0, 100, kRed, Angle}, {50, 50, 100, kBlue}}, 100 + 400},
      {"a line under a shape of its colour", {{0, 0, 100, kRed, Empty}, {50, 50, 100, kRed}}, 700},
      {"a slit in a shape", {{20, 20, 50, kRed, Empty}, {0, 0, 100, kRed}}, 600},
      {"an arc of a file, filled to its chord", {{0, 0, 100, kRed, Chord}}, 200 + 141},
      {"such a one under a shape", {{0, 0, 100, kRed, Chord}, {50, 50, 100, kBlue}}, 200 + 141 - 100 + 400},
      {"a nose that is drawn as such an arc", {{-50, -50, 200, kRed}, {0, 0, 100, kRed, Nose}}, 800 + 200},
      {"an ear over the head's edge", {{-50, -50, 130, kRed}, {0, 0, 100, kRed, Nose}}, 520 - 120 + 200 + 141.4 - 84.9},
      {"a straight line that its file fills", {{0, 50, 100, kRed, Bar}, {50, 0, 100, kBlue}}, 50 + 400},
      {"a line under two that touch", {{20, 20, 60, kRed, Empty}, {0, 0, 50, kBlue}, {50, 0, 50, kBlue}}, 350 + 120},
      {"a line all under a shape", {{20, 20, 50, kRed, Empty}, {0, 0, 100, kBlue}}, 400},
      {"a line along a shape's edge", {{0, 0, 100, kRed, Empty}, {0, 0, 100, kBlue}}, 400},
      {"a fold under a shape",
       {{0, 0, 100, kRed,
         [](auto& shape) {
           Empty(shape);
           shape.SetCutDrawType(CutDrawType::Score);
         }},
        {50, 50, 100, kBlue}},
       800},
      {"a star that crosses itself, with a line of another colour", {{0, 0, 100, kRed, Star}}, 363},
      {"a line to the middle and back", {{0, 0, 100, kRed, Spike}}, 400},
      {"edges with a colour of their own",
       {{0, 0, 100, kRed}, {50, 50, 100, kRed, [](auto& shape) { Edge(shape, 3); }}},
       700},
      {"thin ones", {{0, 0, 100, kRed}, {50, 50, 100, kRed, [](auto& shape) { Edge(shape, 1); }}}, 700},
      {"a patch that hides an edge",
       {{0, 0, 100, kRed, [](auto& shape) { Edge(shape, 3); }}, {50, 50, 100, kRed}},
       600},
      {"a patch that hides a part of the edge between two",
       {{0, 0, 100, kRed, [](auto& shape) { Edge(shape, 3); }},
        {80, 0, 100, kRed, [](auto& shape) { Edge(shape, 3); }},
        {60, 40, 60, kRed}},
       560 + 40},
      {"a lattice", {{0, 0, 100, kRed, SetEffect<EffectLook::Areas>}, {50, 50, 100, kRed}}, 600},
      {"rhinestones", {{0, 0, 100, kRed, SetEffect<EffectLook::Stones>}, {50, 50, 100, kRed}}, 800},
      {"another tool", {{0, 0, 100, kRed}, {50, 50, 100, kBlue, [](auto& shape) { shape.SetTool(1); }}}, 800},
      {"two by a pen", {{0, 0, 100, kRed, ByPen}, {50, 50, 100, kRed, ByPen}}, 700},
      {"such a star", {{0, 0, 100, kRed, [](auto& shape) { Star(shape), ByPen(shape); }}}, 5 * 95.1},
      {"such an arc under a shape",
       {{0, 0, 100, kRed, [](auto& shape) { Chord(shape), ByPen(shape); }}, {50, 50, 100, kBlue, ByPen}},
       100 + 400},
  };
  for (const auto& [what, squares, length] : cases) {
    const std::vector<ObjectPtr> shapes = Make(squares);
    std::vector<CZR_VyrnObject*> objects;
    for (const ObjectPtr& shape : shapes) objects.push_back(shape.get());
    const SeenShapes seen =
        ZR_FindSeenShapes(objects, [](const CZR_VyrnObject& each) { return std::size_t(each.GetTool().value); });
    EXPECT_NEAR(LengthCut(objects, seen), length, 1) << what;
  }
}

// The tail of a g may hang over the edge of its plate.
TEST(SeenShapes, ALetterIsCutOutOfThePlateInWhichNearlyAllOfItLies) {
  const struct {
    const char* what;
    double top;  // of a letter that is 20 high, on a plate that ends at 100
    bool isLetter;
    double length;
  } cases[] = {{"a bit over the edge", 81, true, 400 + 80},
               {"more", 84, true, 400 + 2 * 4},
               {"it stands on the plate", 99, true, 400 + 2 * 19},
               {"no letter", 81, false, 400 + 2 * 1}};
  for (const bool isInFront : {true, false}) {
    for (const auto& [what, top, isLetter, length] : cases) {
      std::vector<Square> squares = {{0, 0, 100, kRed}, {40, top, 20, kRed}};
      if (!isInFront) std::swap(squares[0], squares[1]);
      const std::vector<ObjectPtr> shapes = Make(squares);
      std::vector<CZR_VyrnObject*> both = {shapes[0].get(), shapes[1].get()};
      const SeenShapes seen = ZR_FindSeenShapes(
          both, [](const CZR_VyrnObject&) { return std::size_t(0); }, {},
          [&](const CZR_VyrnObject& object) { return isLetter && &object == both[isInFront]; });
      EXPECT_NEAR(LengthCut(both, seen), length, 1) << what;
    }
  }
}

// Red is cut by itself. Where blue is laid on it, blue has holes for the red that is seen there.
TEST(SeenShapes, AFilmReachesUnderOthers) {
  const struct {
    const char* what;
    std::vector<Square> squares;
    double whole, length;  // the first: where blue is laid on it
  } cases[] = {
      {"hidden in part", {{0, 0, 100, kRed}, {20, 20, 50, kBlue}}, 400, 400},
      {"another one beside it", {{0, 0, 100, kRed}, {20, 20, 200, kBlue}, {150, 150, 30, kRed}}, 520, 520},
      {"a window in a car on a disc",
       {{0, 0, 100, kRed}, {20, 20, 50, kBlue}, {30, 30, 20, kRed}},
       400,
       400 + 200 + 80},
      {"it reaches beyond the disc", {{0, 0, 100, kRed}, {50, 50, 100, kBlue}, {80, 80, 40, kRed}}, 480, 400 + 160},
      {"the car is beside it", {{0, 0, 100, kRed}, {30, 30, 20, kRed}, {60, 60, 20, kBlue}}, 480, 480},
      {"a field behind both", {{0, 0, 200, kBlue}, {0, 0, 100, kRed}, {50, 50, 100, kRed}}, 600, 600},
      {"a frame over a leaf's edge", {{0, 0, 100, kRed}, {30, 30, 40, kRed}, {20, 20, 60, kBlue, Pierce}}, 400, 560},
      {"over that of a diamond",
       {{0, 0, 100, kRed},
        {30, 30, 40, kRed, Turn},
        {20, 20, 60, kBlue,
         [](auto& shape) {
           Pierce(shape);
           Turn(shape);
         }}},
       400,
       400 + 4 * 20 * std::numbers::sqrt2},
      {"over that of a shaded one",
       {{0, 0, 100, kRed}, {30, 30, 40, kRed, Shade}, {20, 20, 60, kBlue, Pierce}},
       400,
       560},
      {"two shapes that only together cover it",
       {{0, 0, 100, kRed}, {30, 30, 20, kRed}, {20, 20, 20, kBlue}, {38, 20, 40, kBlue}, {20, 38, 40, kBlue}},
       400,
       480},
      {"in its midst", {{0, 0, 100, kRed}, {10, 10, 80, kRed}, {20, 20, 60, kBlue, Pierce}}, 720, 720},
      {"a sign in a thin frame", {{0, 0, 100, kRed, Empty}, {10, 10, 80, kBlue}, {30, 30, 20, kRed}}, 400, 480},
      {"drawn last", {{10, 10, 80, kBlue}, {30, 30, 20, kRed}, {0, 0, 100, kRed, Empty}}, 400, 480},
      {"a sign in two colors",
       {{0, 0, 100, kRed, Empty}, {10, 10, 60, kBlue}, {40, 40, 55, kBlue}, {30, 30, 20, kRed}},
       400,
       480},
      {"a frame around a whole picture", {{0, 0, 100, kRed, Empty}, {10, 10, 60, kBlue}, {30, 30, 20, kRed}}, 480, 480},
      {"one that a pen draws", {{0, 0, 100, kRed, DrawFrame}, {10, 10, 80, kBlue}, {30, 30, 20, kRed}}, 480, 480},
  };
  for (const auto& [what, squares, whole, length] : cases) {
    const std::vector<ObjectPtr> shapes = Make(squares);
    std::vector<CZR_VyrnObject*> film, others;
    for (std::size_t i = 0; i < shapes.size(); ++i)
      (squares[i].color == kRed ? film : others).push_back(shapes[i].get());
    for (const bool isLater : {true, false}) {
      const SeenShapes seen = ZR_FindSeenShapes(
          film, [](const CZR_VyrnObject&) { return std::size_t(0); }, isLater ? ObjectSpan() : others, nullptr, {},
          isLater ? others : ObjectSpan());
      EXPECT_NEAR(LengthCut(film, seen), isLater ? whole : length, 1) << what;
    }
  }
}

// Red is laid onto blue.
TEST(SeenShapes, AFilmEndsAtWhatLiesThereBeforeIt) {
  const struct {
    const char* what;
    std::vector<Square> squares;
    double length;
  } cases[] = {
      {"over its corner", {{0, 0, 100, kRed}, {50, 50, 100, kBlue}}, 400},
      {"in its midst", {{0, 0, 100, kRed}, {20, 20, 50, kBlue}}, 400 + 200},
      {"all of it", {{20, 20, 50, kRed}, {0, 0, 100, kBlue}}, 0},
      {"behind it", {{0, 0, 100, kBlue}, {20, 20, 50, kRed}}, 200},
      {"side by side", {{0, 0, 100, kRed}, {100, 0, 100, kBlue}}, 400},
      {"an eye on a face on a head", {{0, 0, 100, kRed}, {10, 10, 80, kBlue}, {30, 30, 20, kRed}}, 400 + 320 + 80},
  };
  for (const auto& [what, squares, length] : cases) {
    const std::vector<ObjectPtr> shapes = Make(squares);
    std::vector<CZR_VyrnObject*> film, laid;
    for (std::size_t i = 0; i < shapes.size(); ++i) (squares[i].color == kRed ? film : laid).push_back(shapes[i].get());
    const SeenShapes seen = ZR_FindSeenShapes(
        film, [](const CZR_VyrnObject&) { return std::size_t(0); }, {}, nullptr, laid);
    EXPECT_NEAR(LengthCut(film, seen), length, 1) << what;
  }
}

TEST(SeenShapes, PartsOfADrawingThatTouchAreOnePiece) {
  const struct {
    const char* what;
    std::vector<Square> squares;
    std::size_t touching;
    double length, apart;
  } cases[] = {
      {"an angle", {{0, 0, 100, kRed}, {100, 0, 100, kRed}, {0, 100, 100, kRed}}, 3, 800, 1000},
      {"only their lines touch", {{0, 0, 100, kRed}, {100.8, 0, 50, kRed}}, 2, 500 + 1.6, 600},
      {"a slot, narrower than the other part's line",
       {{0, 0, 100, kRed, [](auto& shape) { shape.SetStrokeWidth(10); }}, {100, 0, 100, kRed, Slot}},
       2,
       780,
       880},
      {"patches", {{0, 0, 100, kRed}, {100, 0, 100, kRed}}, 0, 700, 700},
      {"corners", {{0, 0, 100, kRed}, {100, 100, 100, kRed}}, 0, 800, 800},
      {"a hole", {{0, 0, 100, kRed}, {20, 20, 50, kRed}}, 0, 600, 600},
      {"a line on a part", {{0, 0, 100, kRed}, {20, 20, 50, kRed, Empty}}, 0, 400, 600},
      {"another colour below it", {{0, 0, 100, kRed}, {10, 10, 80, kBlue}, {20, 20, 50, kRed, Empty}}, 0, 920, 920},
      {"two colours", {{0, 0, 100, kRed}, {100, 0, 50, kBlue}}, 0, 550, 550},
  };
  for (const auto& [what, squares, touching, length, apart] : cases) {
    const std::vector<ObjectPtr> shapes = Make(squares);
    std::vector<CZR_VyrnObject*> objects;
    for (const ObjectPtr& shape : shapes) objects.push_back(shape.get());
    for (const bool join : {true, false}) {
      const SeenShapes seen =
          ZR_FindSeenShapes(objects, [](const CZR_VyrnObject&) { return std::size_t(0); }, {}, nullptr, {}, {},
                            {[&shapes](const CZR_VyrnObject&) { return &shapes; }, join});
      EXPECT_NEAR(LengthCut(objects, seen), join ? length : apart, 1) << what;
      EXPECT_EQ(seen.touching, touching) << what;
    }
  }
}

// A list of all pairs would take gigabytes.
TEST(SeenShapes, ManyOnOneAnotherAreCutOnce) {
  const std::vector<ObjectPtr> shapes = Make(std::vector<Square>(20'000, {0, 0, 100, kRed}));
  std::vector<CZR_VyrnObject*> objects;
  for (const ObjectPtr& shape : shapes) objects.push_back(shape.get());
  const SeenShapes seen = ZR_FindSeenShapes(objects, [](const CZR_VyrnObject&) { return std::size_t(0); });
  EXPECT_NEAR(LengthCut(objects, seen), 400, 1);
}

// It would take minutes: each crosses all others.
TEST(SeenShapes, ManyThatAreNearlyEqualCanBeStopped) {
  std::vector<Square> squares;
  for (int i = 0; i < 20'000; ++i) squares.push_back({i % 141 * 0.05, i / 141 * 0.05, 100, i % 2 ? kRed : kBlue});
  const std::vector<ObjectPtr> shapes = Make(squares);
  std::vector<CZR_VyrnObject*> objects;
  for (const ObjectPtr& shape : shapes) objects.push_back(shape.get());
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
  const StopScope scope([end] { return std::chrono::steady_clock::now() > end; });
  EXPECT_THROW(ZR_FindSeenShapes(objects, [](const CZR_VyrnObject&) { return std::size_t(0); }), WorkStopped);
  EXPECT_LT(std::chrono::steady_clock::now(), end + std::chrono::seconds(5)) << "also on a busy machine";
}

// The disc's hole and what fills it have the same curves, each rounded in its own way.
TEST(SeenShapes, WhatFillsAHoleIsCutOutOnce) {
  const ObjectPtr disc = Circle(100, 100, 90), front = Circle(110, 95, 40.3);
  std::vector<CZR_VyrnObject*> both = {disc.get(), front.get()};
  for (CZR_VyrnObject* const shape : both) shape->SetFillColor({}), shape->SetStrokeColor({});
  const ObjectPtr inlaid = ZR_Knockout(both, 0);
  ASSERT_TRUE(inlaid);
  ObjectList parts = ZR_GetLeaves(std::array{inlaid.get()});
  for (CZR_VyrnObject* const part : parts) part->SetTreeOrder(part == parts.back());
  const SeenShapes seen = ZR_FindSeenShapes(parts, [](const CZR_VyrnObject&) { return std::size_t(0); });
  EXPECT_NEAR(LengthCut(parts, seen), 2 * std::numbers::pi * (90 + 40.3), 1);
}

TEST(SeenShapes, WhatTheKnifeHasCutApartStaysSo) {
  for (const bool isTraced : {false, true}) {  // then it is a shape that came from a file, in no folder
    const ObjectPtr page = ZR_NewContainer(ObjectKind::Group);
    CZR_VyrnObject& folder = *page->AddChild(ZR_NewContainer(ObjectKind::Folder));
    CZR_VyrnObject& square = *folder.AddChild(Rect(0, 0, 100, 100));
    (isTraced ? square : folder).SetOwn(Attributes::Library, "scenery");
    square.SetFillColor({}), square.SetStrokeColor({});
    EXPECT_EQ(ZR_KnifeCut(std::array{&square}, Point{50, -10} * (1 / kUnitsPerInch), {50 / kUnitsPerInch, 2}), 1u);
    ObjectList halves = ZR_GetLeaves(std::array{&folder});
    ASSERT_EQ(halves.size(), 2u);
    EXPECT_EQ(ZR_GetDrawing(*halves[0]), isTraced ? nullptr : &folder);
    halves[1]->SetTreeOrder(1);
    const SeenShapes seen = ZR_FindSeenShapes(halves, [](const CZR_VyrnObject&) { return std::size_t(0); });
    EXPECT_NEAR(LengthCut(halves, seen), 400 + 100, 1) << isTraced;
  }
}

// A twig reaches into a frame, where its round end and a leaf lie. A slot in the frame is made of two shapes, too.
TEST(SeenShapes, WhatADrawingIsPaintedWithIsNoHole) {
  const ObjectPtr drawing = ZR_NewContainer(ObjectKind::Folder);
  drawing->SetOwn(Attributes::Library, "tree");
  for (ObjectPtr& shape : std::array{Rect(0, 0, 100, 200), Rect(50, 45, 200, 55), Rect(45, 44, 55, 56),
                                     Rect(20, 40, 48, 60), Rect(20, 150, 50, 160), Rect(40, 140, 60, 170)}) {
    shape->SetFillColor({}), shape->SetStrokeColor({});
    shape->SetTreeOrder(long(drawing->GetChildren().size()));
    drawing->AddChild(std::move(shape));
  }
  const ObjectList parts = ZR_GetLeaves(std::array{drawing.get()});
  const SeenShapes seen = ZR_FindSeenShapes(parts, [](const CZR_VyrnObject&) { return std::size_t(0); });
  EXPECT_NEAR(LengthCut(parts, seen), 600 + 200 + 80 + 100 - 40, 1);
}

TEST(SeenShapes, ShapesThatMeetInANotchAreCutAllRound) {
  for (const double height : {1., 3., 10., 30., 100.})
    ExpectOneOutline(Rect(0, 0, 200, 20), Polygon({{20, 30}, {180, 30}, {180, -height}}), height);
}

// As in written words: the end of each letter lies in the next one, whose edge it leaves at a small angle.
TEST(SeenShapes, LettersThatJoinAreCutAllRound) {
  for (double inner = 2; inner < 12; inner += 0.25) {
    Corners edge = {{20, 0}, {20, 100}};
    for (double y = 100; y > 0; y -= 1.05) edge.push_back({0, y});
    const ObjectPtr stem = Polygon(edge);
    const ObjectPtr foot =
        Polygon({{0.1, 80}, {inner, 40}, {14, 40}, {18, 60}, {60, 90}, {60, 110}, {-60, 110}, {-60, 95}});
    ExpectOneOutline(stem, foot, inner);
    ExpectOneOutline(foot, stem, -inner);
  }
}
