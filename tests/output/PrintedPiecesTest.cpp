#include "output/PrintedPieces.h"

#include <gmock/gmock.h>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectGroup.h"
#include "draw/Image.h"
#include "output/VyrnOutputPrep.h"
#include "raster/VyrnObjectImage.h"
#include "tests/document/objects/Objects.h"
#include "tests/text/Letters.h"
#include "text/TextItems.h"

namespace {

using Polygon = std::vector<Point>;

// The first two are lines.
enum Look { Black, Red, Filled, Green, ToCut, ToPrint, Word, Photo, Sticker, Opened, Fold, Stem, Unclosed };

struct Part {
  Look look;
  double left, top, size;
};

ObjectPtr Make(const Part& part) {
  const auto& [look, left, top, size] = part;
  if (look == Word) {
    ObjectPtr word = ZR_MakeText("Tom", {.font = InstalledFont(), .size = size / 2}, TextKind::Straight);
    word->SetPosition(left, top);
    return word;
  }
  if (look == Photo || look == Sticker) {
    auto picture = std::make_unique<CZR_VyrnObjectImage>();
    EXPECT_TRUE(picture->SetImage(CZR_Image(long(size * 96), long(size * 96), 32)));
    picture->SetPosition(left, top);
    if (look == Photo) return picture;
    auto sticker = std::make_unique<CZR_VyrnObjectGroup>();
    sticker->SetPrintCutGroup(true);
    sticker->AddChild(std::move(picture));
    ObjectPtr edge = Make({ToCut, left, top, size});
    edge->SetStrokeType(StrokeType::None);
    sticker->AddChild(std::move(edge));
    return sticker;
  }
  ObjectPtr shape =
      look == Fold || look == Stem ? Line(left, top, left + size, top) : Box(left, top, left + size, top + size);
  const bool isFilled = look == Filled || look == Green || look == ToPrint || look == Unclosed;
  shape->SetFillType(isFilled ? FillType::Color : FillType::None);
  shape->SetFillColor(CZR_Color(look == Green ? StandardColor::Green : StandardColor::Blue));
  shape->SetStrokeColor(CZR_Color(look == Red ? StandardColor::Red : StandardColor::Black));
  if (look == Stem) shape->SetStrokeWidth(9.6);
  if (look == Unclosed) {  // as many drawings fill it
    shape->GetPathList().GetPaths()[0]->SetClosed(false);
    shape->SetOwn(Attributes::FillsOpen, true);
  }
  if (look == ToCut) shape->SetCutDrawType(CutDrawType::PrintCutCut);
  if (look == ToPrint) shape->SetCutDrawType(CutDrawType::PrintCutPrint);
  if (look != Opened) return shape;
  auto drawing = std::make_unique<CZR_VyrnObjectGroup>();
  drawing->SetOwn(Attributes::Library, CZR_String("tags.svg"));
  drawing->AddChild(std::move(shape));
  return drawing;
}

double GetWidth(const CZR_VyrnPath& path) { return path.GetCurveBounds().Width(); }
double GetLength(const CZR_VyrnPath& path) { return path.GetLength(); }

// What is measured of all lines, in inches.
std::vector<double> Cut(std::vector<ObjectPtr> printed, PrintedWays ways,
                        double (*measure)(const CZR_VyrnPath& path) = GetWidth) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  for (ObjectPtr& object : printed) page.AddObject(std::move(object));
  page.NumberObjects();
  CZR_VyrnOutputPrep prep;
  prep.AddCuttableObjects(&page);
  prep.Process({.joinLetters = true});
  std::vector<CZR_VyrnObject*> objects;
  prep.CollectPaths(objects, OutputFilter::NoImages | OutputFilter::NoOnlyPrinted);
  std::vector<ObjectPtr> made;
  ZR_KeepPrinted(page, objects, made, ways);
  std::vector<double> measured;
  for (const CZR_VyrnObject* const object : objects) {
    for (const auto& path : object->GetPathList().GetPaths()) measured.push_back(std::round(measure(*path) / 9.6) / 10);
  }
  return measured;
}

ObjectPtr MakeArea(const Polygon& corners, double lineWidth) {
  ObjectPtr area = Line(corners[0].x, corners[0].y, corners[1].x, corners[1].y);
  CZR_VyrnPath& path = *area->GetPathList().GetPaths()[0];
  for (std::size_t i = 2; i < corners.size(); ++i) path.LineTo(corners[i].x * 96, corners[i].y * 96);
  path.SetClosed(true);
  area->GetPathList().RecomputeBounds();
  area->SetFillType(FillType::Color);
  area->SetStrokeType(lineWidth > 0 ? StrokeType::Color : StrokeType::None);
  area->SetStrokeWidth(lineWidth * 96);
  return area;
}

}  // namespace

TEST(PrintedPieces, AreCutAroundAndInTheirHoles) {
  const struct {
    const char* what;
    std::vector<Part> parts;
    std::vector<double> cut;
    bool outerIsSheet = false;
  } cases[] = {
      {"a tag with its hole", {{Black, 1, 1, 3}, {Black, 1.2, 1.2, 0.3}, {Word, 2, 2, 1}}, {3, 0.3}},
      {"a colored tag with a hole of that color, and one on a green band",
       {{Filled, 1, 1, 4}, {Filled, 1.2, 1.2, 0.3}, {Green, 2, 2, 2}, {Filled, 2.5, 2.5, 1}},
       {4, 0.3}},
      {"a border around a name", {{Black, 1, 1, 3}, {Black, 1.2, 1.2, 2.6}, {Word, 2, 2, 1}}, {3}},
      {"a border around a name that is only printed",
       {{Black, 1, 1, 3}, {Black, 1.2, 1.2, 2.6}, {ToPrint, 2, 2, 1}},
       {3}},
      {"a ring of another color", {{Black, 1, 1, 3}, {Red, 1.2, 1.2, 0.3}}, {3}},
      {"a colored card with its fold and a name", {{Filled, 1, 1, 3}, {Fold, 1, 2, 3}, {Word, 2, 2, 1}}, {3}},
      {"two colors that overlap", {{Filled, 1, 1, 2}, {Green, 2, 2, 2}}, {3}},
      {"an arm whose outline is open", {{Green, 1, 1, 2}, {Unclosed, 2, 2, 2}}, {3}},
      {"a leaf with its stem", {{Filled, 1, 1, 2}, {Stem, 2, 2, 2}}, {3}},
      {"two labels side by side", {{Filled, 1, 1, 2}, {Green, 3, 1, 2}}, {2, 2}},
      {"a name that hangs over its label", {{Black, 1, 1, 3}, {Word, 3.5, 2, 2}}, {3.1}},
      {"a line on a photograph", {{Photo, 1, 1, 4}, {Red, 1.5, 1.5, 3}, {Filled, 2, 2, 1}}, {3}},
      {"a line on a sticker", {{Sticker, 1, 1, 4}, {Red, 1.5, 1.5, 0.2}, {Filled, 2, 2, 1}}, {4, 0.2}},
      {"a photograph on a poster", {{Black, 1, 1, 6}, {Sticker, 2, 2, 3}, {Word, 2, 5.5, 1}}, {6}},
      {"a border on a bleed that is only printed", {{ToPrint, 1, 1, 4}, {Black, 1.2, 1.2, 3.6}}, {3.6}},
      {"a tag from a file", {{Opened, 1, 1, 3}, {Opened, 1.2, 1.2, 0.3}}, {3}},
      {"a window that is set to be cut", {{Filled, 1, 1, 3}, {ToCut, 2, 2, 1}}, {3, 1}},
      {"stickers on a sheet", {{Black, 1, 1, 7}, {Filled, 2, 2, 2}, {Black, 5, 2, 2}, {Word, 5.2, 2.2, 1}}, {7}},
      {"the same, counted by themselves",
       {{Black, 1, 1, 7}, {Filled, 2, 2, 2}, {Black, 5, 2, 2}, {Word, 5.2, 2.2, 1}},
       {7, 2, 2},
       true}};
  for (const auto& [what, parts, cut, outerIsSheet] : cases) {
    std::vector<ObjectPtr> printed;
    for (const Part& part : parts) printed.push_back(Make(part));
    EXPECT_THAT(Cut(std::move(printed), {.outerIsSheet = outerIsSheet}), testing::UnorderedElementsAreArray(cut))
        << what;
  }
}

// A fish's eye lies a hair's breadth from its head, under the black lines around both.
TEST(PrintedPieces, OfADrawingAreHeldTogetherByItsLines) {
  const Polygon head{{1, 1}, {4, 1}, {1, 4}}, eye{{4.1, 1.1}, {4.1, 4.1}, {1.1, 4.1}},
      stripe{{4, 1}, {7, 1}, {7, 4}, {4, 4}};
  const struct {
    const char* what;
    Polygon other;
    double lineWidth;
    bool isOneDrawing, joinsParts;
    std::vector<double> cut;
  } cases[] = {{"an eye", eye, 0.2, true, true, {3.1}},
               {"an eye whose line does not reach the head's", eye, 0.05, true, true, {3, 3}},
               {"a flag's stripe, which has no line", stripe, 0, true, true, {6}},
               {"another drawing", eye, 0.2, false, true, {3, 3}},
               {"a label beside another one", stripe, 0.2, true, false, {3, 3}}};
  for (const auto& [what, other, lineWidth, isOneDrawing, joinsParts, cut] : cases) {
    std::vector<ObjectPtr> drawings;
    for (const Polygon& corners : {head, other}) {
      if (drawings.empty() || !isOneDrawing) {
        drawings.push_back(std::make_unique<CZR_VyrnObjectGroup>());
        drawings.back()->SetOwn(Attributes::Library, CZR_String("fish.svg"));
      }
      drawings.back()->AddChild(MakeArea(corners, lineWidth));
    }
    EXPECT_THAT(Cut(std::move(drawings), {.joinsParts = joinsParts}), testing::UnorderedElementsAreArray(cut)) << what;
  }
}

// The neck of a guitar ends a hair's breadth before its head, under the strings.
TEST(PrintedPieces, HaveNoSlitsThatNobodySees) {
  for (const auto& [gap, length] : {std::pair(0.0015, 10.), {0.005, 10.}, {0.01, 11.6}}) {
    std::vector<ObjectPtr> guitar;
    for (const auto& [left, top, right, bottom] :
         {CZR_DoubleRect(1, 1, 3, 2), CZR_DoubleRect(3 + gap, 1, 5, 2), CZR_DoubleRect(2, 1.4, 4, 1.6)})
      guitar.push_back(Box(left, top, right, bottom));
    EXPECT_THAT(Cut(std::move(guitar), {}, GetLength), testing::ElementsAre(length)) << gap;
  }
}

// A card is to be pushed onto the rim of a glass, and a bow is tied to its other side.
TEST(PrintedPieces, KeepASlitThatTheUserHasDrawn) {
  std::vector<ObjectPtr> parts;
  parts.push_back(MakeArea({{1, 1}, {2, 1}, {2, 2}, {2.004, 2}, {2.004, 1}, {3, 1}, {3, 3}, {1, 3}}, 0));
  parts.push_back(Box(1.5, 2.5, 2.5, 3.5));
  EXPECT_THAT(Cut(std::move(parts), {}, GetLength), testing::ElementsAre(11));
}

// Between the front and the side of a drawn box lies a wedge of up to a millimetre, under the lines of both.
TEST(PrintedPieces, HaveNoSlitsUnderTheirLines) {
  for (const auto& [lineWidth, length] : {std::pair(0.05, 14.), {0.01, 15.3}}) {
    std::vector<ObjectPtr> drawings;
    drawings.push_back(std::make_unique<CZR_VyrnObjectGroup>());
    drawings[0]->SetOwn(Attributes::Library, CZR_String("box.svg"));
    drawings[0]->AddChild(MakeArea({{1, 1}, {3, 1}, {3, 4}, {1, 4}}, lineWidth));
    drawings[0]->AddChild(MakeArea({{2.9, 1}, {5, 1}, {5, 4}, {3.04, 4}}, lineWidth));
    EXPECT_THAT(Cut(std::move(drawings), {}, GetLength), testing::ElementsAre(length)) << lineWidth;
  }
}

// Of thousands of lines, only those near a slit are looked at. This one covers it from beside.
TEST(PrintedPieces, HaveNoSlitThatALineBesideItCovers) {
  std::vector<ObjectPtr> drawings;
  drawings.push_back(std::make_unique<CZR_VyrnObjectGroup>());
  drawings[0]->SetOwn(Attributes::Library, CZR_String("book.svg"));
  for (const CZR_DoubleRect& page : {CZR_DoubleRect(1, 1, 3, 4), {3.008, 1, 5, 4}, {2, 3, 4, 5}}) {
    ObjectPtr area = Box(page.left, page.top, page.right, page.bottom);
    area->SetStrokeType(StrokeType::None);
    drawings[0]->AddChild(std::move(area));
  }
  drawings[0]->AddChild(Line(2.992, 1, 2.992, 3))->SetStrokeWidth(0.038 * 96);
  EXPECT_THAT(Cut(std::move(drawings), {}, GetLength), testing::ElementsAre(16));
}
