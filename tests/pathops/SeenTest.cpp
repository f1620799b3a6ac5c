// Each verb under a shape, clipped artwork, a text and a picture, with a rectangle in front of it: by what is seen on
// the mat before and after.
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "document/verbs/Grouping.h"
#include "pathops/Brush.h"
#include "pathops/ClipWindow.h"
#include "pathops/Crop.h"
#include "pathops/Knife.h"
#include "pathops/Knockout.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"
#include "pathops/Simplify.h"
#include "raster/VyrnObjectImage.h"
#include "tests/pathops/Figures.h"
#include "tests/pathops/Verbs.h"
#include "tests/raster/Pictures.h"
#include "tests/text/Letters.h"

namespace {

// Draws objects into a small picture before and after a verb has changed the page, and judges the
// verb pixel by pixel. Each thing is made anew and put under a red rectangle; both are drawn
// apart, and from the ink of these two pictures the row of the verb tells what must be seen at a
// place. The page is then drawn again and the pixels that differ from this are counted. Edges and
// cut lines are left out, since blended pixels there would say nothing. The last tests look closer
// at hidden members, strokes, outlines and masks.
constexpr long kSide = 320;  // units, and pixels

// Later objects are painted over earlier ones, so the order of the span is the order on the mat.
// What no object covers keeps an alpha of zero, on which IsInk relies.
CZR_Image SeenOf(std::span<const CZR_VyrnObject* const> objects) {
  CZR_DrawContext context;
  context.CreateSurface(kSide, kSide, SurfaceKind::Argb);
  for (const CZR_VyrnObject* const object : objects)
    ZR_DrawTree(*object, context, DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members);
  return context.CreateImage();
}

ObjectPtr Colored(ObjectPtr shape, unsigned color) {
  shape->SetFillColor(CZR_Color(color));
  shape->SetStrokeType(StrokeType::None);
  return shape;
}

ObjectPtr Clipped() {
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  group->AddChild(Colored(Rect(10, 10, 300, 120), 0x2080F0));
  group->AddChild(Colored(Rect(10, 120, 300, 230), 0x608000));
  group->AddChild(Colored(Circle(120, 120, 80), 0xFFFFFF));
  // The last child is the clip, so of the two wide rectangles only what lies in the circle of
  // radius 80 is seen. The outline test below counts on these numbers.
  group->SetOwn(Attributes::ClipMode, ClipMode::Path);
  return group;
}

// As drawings from files have them: a picture tells how much is seen of each place, here all.
ObjectPtr Faded() {
  CZR_Image white(kSide, kSide, 32);
  white.FillColor({255, 255, 255});
  auto mask = std::make_unique<CZR_VyrnObjectImage>();
  mask->SetImage(white);
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  group->AddChild(Colored(Circle(120, 120, 80, 40), 0x0000FF));
  group->AddChild(std::move(mask));
  group->SetOwn(Attributes::ClipMode, ClipMode::Mask);
  return group;
}

ObjectPtr Photo() {
  auto image = std::make_unique<CZR_VyrnObjectImage>();
  image->SetImage(Quarters(160, 160));
  // Positions are in inches, at 96 units each: 40 units from the left and the top.
  image->SetPosition(40 / 96., 40 / 96.);
  return image;
}

// Things are kept as functions, because a verb may replace or change what it is given: each
// pairing with a verb needs a new one.
const struct {
  const char* name;
  ObjectPtr (*make)();
  bool isPicture = false;
} kThings[] = {
    {"shape", [] { return Colored(Circle(120, 120, 80, 40), 0x0000FF); }},
    {"clipped", Clipped},
    {"faded", Faded},
    {"with a hidden member",
     [] {
       ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
       group->AddChild(Colored(Circle(120, 120, 80), 0x0000FF));
       // Lies partly where neither the circle nor the front rectangle is. At (30, 250), for one,
       // nothing may be seen, so a verb that took the hidden member for a visible one would leave
       // ink there and be counted.
       group->AddChild(Colored(Rect(10, 150, 230, 300), 0x00FF00))->SetVisible(false);
       return group;
     }},
    {"text",
     [] {
       ObjectPtr text = ZR_MakeText("Oh", {.size = 1.5}, TextKind::Straight);
       text->SetPosition(0.4, 0.4);
       return Colored(std::move(text), 0x00FF00);
     }},
    {"picture", Photo, true},
};

// What must be seen at a pixel: no ink, the very color of the back or front picture, or ink of
// whatever color.
enum class Shows { Nothing, Back, Front, Anything };
using enum Shows;

// The front covers the back where both have ink.
Shows Above(bool back, bool front) { return front ? Front : back ? Back : Nothing; }
// A row tells for one pixel what is left, given whether the back and the front had ink there.
// Anything stands where the area is certain but the row does not fix which color the result takes.
// The two flags matter for pictures alone; see the lambda in the test.
const struct {
  const char* name;
  void (*verb)(CZR_VyrnPage&, ObjectSpan);
  Shows (*expected)(bool back, bool front, long x, long y);
  bool changesPictures = false, changesFrontOfPictures = false;  // most verbs take none, and leave both as they are
} kVerbs[] = {
    {"weld", [](CZR_VyrnPage&, ObjectSpan in) { WeldObjects(in, true); },
     [](bool a, bool b, long, long) { return a || b ? Anything : Nothing; }},
    {"merge", [](CZR_VyrnPage&, ObjectSpan in) { ZR_MergeObjects(in); },
     [](bool a, bool b, long, long) { return a != b ? Anything : Nothing; }},
    {"intersect", [](CZR_VyrnPage&, ObjectSpan in) { CombineObjects(in, PairOp::Intersection, true); },
     [](bool a, bool b, long, long) { return a && b ? Back : Nothing; }},
    {"exclude", [](CZR_VyrnPage&, ObjectSpan in) { CombineObjects(in, PairOp::Exclude, true); },
     [](bool a, bool b, long, long) { return a != b ? Anything : Nothing; }},
    {"front minus back", [](CZR_VyrnPage&, ObjectSpan in) { CombineObjects(in, PairOp::FrontMinusBack, true); },
     [](bool a, bool b, long, long) { return b && !a ? Front : Nothing; }},
    {"back minus front", [](CZR_VyrnPage&, ObjectSpan in) { CombineObjects(in, PairOp::BackMinusFront, true); },
     [](bool a, bool b, long, long) { return a && !b ? Back : Nothing; }},
    {"knockout",
     [](CZR_VyrnPage&, ObjectSpan in) {
       // The result takes the place of the last shape, the front one. With a picture at the back
       // the rectangle alone is left in this list.
       const ObjectList shapes = ZR_WithoutPictures(in);
       ZR_ReplaceWith(shapes, *shapes.back(), ZR_Knockout(shapes, 0));
     },
     [](bool a, bool b, long, long) { return a ? Above(a, b) : Nothing; }},
    {"convert", [](CZR_VyrnPage&, ObjectSpan in) { ZR_ConvertToPaths(in); },
     [](bool a, bool b, long, long) { return Above(a, b); }},
    {"simplify", [](CZR_VyrnPage&, ObjectSpan in) { ZR_Simplify(in, 0.1); },
     [](bool a, bool b, long, long) { return Above(a, b); }},
    {"stroke", [](CZR_VyrnPage&, ObjectSpan in) { ZR_StrokesToPaths(in); },
     [](bool a, bool b, long, long) { return Above(a, b); }},
    {"knife",
     [](CZR_VyrnPage&, ObjectSpan in) {
       // In inches: 1.5 is 144 units, a multiple of 48, so the cut falls on the grid of lines that
       // the test skips. A cut put elsewhere would be counted as wrong pixels.
       ZR_KnifeCut(in, {0, 1.5}, {3, 1.5});
     },
     [](bool a, bool b, long, long) { return Above(a, b); }},
    {"erase", [](CZR_VyrnPage& page, ObjectSpan) { ZR_EraseWithPath(page, *Rect(96, 144, 144, 288), true); },
     [](bool a, bool b, long x, long y) { return x / 48 == 2 && y >= 144 && y < 288 ? Nothing : Above(a, b); }, false,
     true},
    {"chop",
     [](CZR_VyrnPage&, ObjectSpan in) {
       // From 48 to 144 units both ways, again on multiples of 48. Outside this square nothing may
       // be left, of a picture neither.
       ZR_Chop(in, {0.5, 0.5, 1.5, 1.5});
     },
     [](bool a, bool b, long x, long y) {
       return std::min(x, y) >= 48 && std::max(x, y) < 144 ? Above(a, b) : Nothing;
     },
     true},
};

// The fourth byte is alpha, so ink means at least half covered, whatever the color.
bool IsInk(const CZR_Image& picture, long x, long y) { return picture.GetPixelAddress(x, y)[3] > 127; }

// Pixels in the middle of their like.
bool IsEven(const CZR_Image& picture, long x, long y) {
  // Looks at a square of five by five pixels, so callers must stay two pixels away from the border
  // of the picture. Only ink or no ink is compared: a place where two colors meet inside a shape
  // still counts as even.
  for (long dx = -2; dx <= 2; ++dx)
    for (long dy = -2; dy <= 2; ++dy)
      if (IsInk(picture, x + dx, y + dy) != IsInk(picture, x, y)) return false;
  return true;
}

// All four channels may differ by up to 7, which leaves room for rounding in the drawing. The
// bytes are taken as int, so that the difference can be negative.
bool IsAlike(const CZR_Image& a, const CZR_Image& b, long x, long y) {
  const std::uint8_t *first = a.GetPixelAddress(x, y), *second = b.GetPixelAddress(x, y);
  return std::equal(first, first + 4, second, [](int one, int other) { return std::abs(one - other) < 8; });
}

}  // namespace

TEST(Seen, VerbsChangeWhatTheyShouldAndNothingElse) {
  // Set before any text is made, so that the result does not hang on a default font.
  ZR_TextStyle().font = InstalledFont();
  for (const auto& thing : kThings) {
    for (const auto& [name, verb, expected, changesPictures, changesFrontOfPictures] : kVerbs) {
      SCOPED_TRACE(std::string(thing.name) + ", " + name);
      CZR_VyrnDocument document;
      CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
      const ObjectList both{page.AddObject(thing.make()), page.AddObject(Colored(Rect(100, 100, 260, 200), 0xFF0000))};
      // Must be drawn before the verb runs: afterwards the two objects may be changed or replaced,
      // and the pointers in the list are not used again.
      const CZR_Image back = SeenOf(std::array{both[0]}), front = SeenOf(std::array{both[1]});
      verb(page, both);
      const CZR_Image seen = SeenOf(ZR_GetMembers(page.GetRoot()));
      // A picture that the verb leaves alone stays whole. The rectangle before it stays too,
      // unless the verb takes from it: then its row is asked as if nothing were behind. With erase
      // at (120, 160), the rectangle must be gone and the back be seen.
      const auto expect = [&](bool a, bool b, long x, long y) {
        if (!thing.isPicture || changesPictures) return expected(a, b, x, y);
        return Above(a, b && !(changesFrontOfPictures && expected(false, true, x, y) == Nothing));
      };
      long wrong = 0;
      for (long x = 2; x < kSide - 2; ++x) {
        for (long y = 2; y < kSide - 2; ++y) {
          // Skips the remainders 47, 0 and 1, as in 47, 48 and 49, around each line on which
          // knife, erase and chop cut.
          const bool isOnCut = x % 48 < 2 || x % 48 > 46 || y % 48 < 2 || y % 48 > 46;
          if (isOnCut || !IsEven(back, x, y) || !IsEven(front, x, y)) continue;
          const Shows wanted = expect(IsInk(back, x, y), IsInk(front, x, y), x, y);
          // Ink counts as wrong where nothing is wanted, a lack of it where anything will do; else
          // the pixel must look like that of the picture it came from.
          wrong += wanted == Nothing    ? IsInk(seen, x, y)
                   : wanted == Anything ? !IsInk(seen, x, y)
                                        : !IsAlike(seen, wanted == Back ? back : front, x, y);
        }
      }
      EXPECT_EQ(wrong, 0);
    }
  }
}

TEST(Seen, HiddenMembersStayAndStayHidden) {
  for (const char* const name : {"weld", "merge", "front minus back", "knockout"}) {
    // The names above must be spelled as in kVerbs, since the row found here is used as it is.
    const auto* const verb = std::ranges::find(kVerbs, std::string_view(name), [](auto& row) { return row.name; });
    CZR_VyrnDocument document;
    CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
    CZR_VyrnObject& group = *page.AddObject(ZR_NewContainer(ObjectKind::Group));
    group.AddChild(Rect(0, 0, 99, 99));
    group.AddChild(Rect(200, 0, 300, 99))->SetVisible(false);
    const CZR_DoubleRect before = group.GetChild(1)->GetBounds();
    verb->verb(page, std::array{&group, page.AddObject(Rect(50, 50, 150, 150))});
    std::vector<CZR_DoubleRect> hidden;
    page.GetRoot().Walk([&hidden](const CZR_VyrnObject& object) {
      if (!object.IsVisible()) hidden.push_back(object.GetBounds());
    });
    // Comparing whole lists catches a hidden member that was lost, doubled or moved. The walk goes
    // through the whole tree, so it may have left its group.
    EXPECT_EQ(hidden, std::vector{before}) << name;
  }
}

TEST(Seen, AStrokeLooksTheSameAsAPath) {
  // Counts through three caps, three joins, and open or closed: look 14 is closed, with cap 14 % 3
  // = 2 and join 14 / 3 % 3 = 1.
  for (int look = 0; look < 3 * 3 * 2; ++look) {
    const bool isClosed = look >= 9;
    Bench bench;
    CZR_VyrnObject& shape = *bench.Add(
        Polygon({{40, 40}, {250, 60}, {60, 120}, {260, 240}, {100, 270}}, isClosed ? PathEnd::Close : PathEnd::Open));
    shape.SetFillColor(CZR_Color(0x00FF00));
    shape.SetFillType(isClosed ? FillType::Color : FillType::None);
    shape.SetStrokeColor(CZR_Color(0x0000FF));
    shape.SetStrokeWidth(24);
    shape.SetStrokeMiter(3);
    shape.SetStrokeCap(StrokeCap(look % 3));
    shape.SetStrokeJoin(StrokeJoin(look / 3 % 3));
    const CZR_Image before = SeenOf(bench.All());
    ZR_StrokesToPaths(bench.All());
    const CZR_Image after = SeenOf(bench.All());
    long wrong = 0;
    for (long x = 2; x < kSide - 2; ++x) {
      for (long y = 2; y < kSide - 2; ++y) wrong += IsEven(before, x, y) && !IsAlike(before, after, x, y);
    }
    EXPECT_LT(wrong, isClosed ? 100 : 5) << look;  // where line and area meet, they blend with the ground
    // A closed shape has an area as well, which stays an object of its own beside the path made
    // from its line.
    EXPECT_EQ(bench.All().size(), isClosed ? 2u : 1u);
  }
}

TEST(Seen, AnOutlineGoesAroundWhatAClipShows) {
  const ObjectPtr clipped = Clipped();
  const ObjectPtr border = ZR_Offset(std::array{clipped.get()}, {.join = OffsetJoin::Round, .distance = 5});
  // The circle of 80 around (120, 120) grows by 5 to 85, hence 35 to 205. An outline around the
  // clipped rectangles would reach far past that.
  ExpectBounds(border.get(), {35, 35, 205, 205}, 0.2);
  EXPECT_NEAR(AreaOf(border.get()), std::numbers::pi * 85 * 85, 20);
}

TEST(Seen, AMaskShowsWhatIsWhiteInIt) {
  // Black covers the upper half of the white, then all of it. Only in the second case is nothing
  // left to show.
  for (const double black : {50., 100.}) {
    ObjectPtr mask = ZR_NewContainer(ObjectKind::Group), group = ZR_NewContainer(ObjectKind::Group);
    mask->AddChild(Colored(Rect(0, 0, 100, 100), 0xFFFFFF));
    mask->AddChild(Colored(Rect(0, 0, 100, black), 0x000000));
    group->AddChild(Colored(Rect(0, 0, 100, 100), 0x0000FF));
    group->AddChild(std::move(mask));
    group->SetOwn(Attributes::ClipMode, ClipMode::Mask);
    EXPECT_EQ(ClipWindow(*group).HidesAll(), black == 100) << black;
  }
}
