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

// The widths of all lines.
std::vector<double> Cut(const std::vector<Part>& parts, bool outerIsSheet) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  for (const Part& part : parts) page.AddObject(Make(part));
  page.NumberObjects();
  CZR_VyrnOutputPrep prep;
  prep.AddCuttableObjects(&page);
  prep.Process({.joinLetters = true});
  std::vector<CZR_VyrnObject*> objects;
  prep.CollectPaths(objects, OutputFilter::NoImages | OutputFilter::NoOnlyPrinted);
  std::vector<ObjectPtr> made;
  ZR_KeepPrinted(page, objects, made, {.outerIsSheet = outerIsSheet});
  std::vector<double> widths;
  for (const CZR_VyrnObject* const object : objects) {
    for (const auto& path : object->GetPathList().GetPaths())
      widths.push_back(std::round(path->GetCurveBounds().Width() / 9.6) / 10);
  }
  return widths;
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
  for (const auto& [what, parts, cut, outerIsSheet] : cases)
    EXPECT_THAT(Cut(parts, outerIsSheet), testing::UnorderedElementsAreArray(cut)) << what;
}
