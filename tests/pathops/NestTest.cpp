#include "pathops/nest/VyrnObjectUtilsNest.h"

#include "core/threads/Job.h"
#include "document/Report.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectShaping.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "pathops/Offset.h"
#include "pathops/nest/NoFit.h"
#include "raster/VyrnObjectImage.h"
#include "tests/core/Impatient.h"
#include "tests/document/undo/ExactCodec.h"
#include "tests/pathops/Figures.h"
#include "tests/text/Letters.h"

namespace {

TEST(Nest, NoFitPolygonsAreClippersSums) {
  std::mt19937 random(5);
  const auto star = [&random] {
    static constexpr int kAround[][2] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
    IntPolygon corners;  // with many parallel edges
    for (const auto [x, y] : kAround) {
      const long reach = 100 * (1 + long(random() % 3));
      corners.emplace_back(x * reach, y * reach);
    }
    return corners;
  };
  for (int round = 0; round < Rounds(100, 20000); ++round) {
    const IntPolygon fixed = star(), moving = star();
    IntPolygons sum;
    ClipperLib::MinkowskiDiff(moving, fixed, sum);
    const double area = ClipperLib::Area(ClipperBridge::Largest(sum));
    ASSERT_NEAR(ClipperLib::Area(ZR_NoFitPolygon(fixed, moving)), area, area / 200) << round;
  }
}

class NestPage : public testing::Test {
 protected:
  std::size_t Nest(const CZR_VyrnNestOptions& options) {
    CZR_VyrnObjectUtilsNest nest(page, options);
    EXPECT_TRUE(nest.Run(random));
    previews = nest.BuildPreview();
    const std::size_t unplaced = nest.CountUnplaced();
    nest.Apply();
    return unplaced;
  }

  std::mt19937 random;
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  PieceList previews;
};

TEST_F(NestPage, MixedPartsLieAsPreviewedAndApart) {
  for (const int accuracy : {10, 100}) {
    page.RemoveAllObjects();
    for (int i = 0; i < 50; ++i) {
      const double a = 30 + double(random() % 90), b = 30 + double(random() % 60);
      ObjectPtr kinds[] = {Circle(0, 0, a / 2), Rect(0, 0, a, b), OpenLine({{0, 0}, {a, b}}),
                           Polygon({{0, 0}, {a, 0}, {a, 15}, {15, 15}, {15, b}, {0, b}})};
      CZR_VyrnObject& part = *page.AddObject(std::move(kinds[i % 4]));
      part.SetPosition(double(i % 7), double(i % 5));
      if (i % 4 == 2) part.SetPosition(i, 20);  // in no other, with which it would go
      if (i % 3 == 0) {
        part.SetRotationCenter(Point{1, 2});
        ZR_Rotate(part, i * 7);
      }
    }
    ASSERT_EQ(Nest({.sheet = {12, 12}, .hullAccuracy = accuracy}), 0);
    const ObjectList parts = ZR_GetMembers(page.GetRoot());
    std::vector<ObjectPtr> grown;
    for (std::size_t i = 0; i < parts.size(); ++i) {
      ExpectBounds(parts[i], previews[i]->GetBounds(), 1e-6);
      EXPECT_TRUE((CZR_DoubleRect{0, 0, 1152, 1152}.Contains(parts[i]->GetBounds())));
      grown.push_back(ZR_Offset({&parts[i], 1}, {.join = OffsetJoin::Round, .distance = 3.8, .simplify = false}));
      for (std::size_t j = 0; j < i; ++j) {
        EXPECT_FALSE(ZR_Combine(*grown[i], *grown[j], BoolOp::Intersection, false)) << i << " and " << j;
      }
    }
  }
}

TEST_F(NestPage, OnlyWhatIsAskedForIsMovedAndWhatDoesNotFitLiesAside) {
  CZR_VyrnObject& group = *page.AddObject(ZR_NewContainer(ObjectKind::Group));
  const ObjectList squares{group.AddChild(Rect(0, 0, 96, 96)), group.AddChild(Rect(500, 0, 596, 96))};
  group.SetPosition(3, 3);
  CZR_VyrnObject &large = *page.AddObject(Rect(9, 9, 900, 900)), &other = *page.AddObject(Rect(700, 0, 750, 50));
  page.GetSelection().Add(ObjectList{&group, &large});
  const std::string before = ZR_ReportDocument(document);
  ExactCodec::Install();
  EditScope edit(document, "Nest");
  EXPECT_EQ(Nest({.sheet = {4, 4}, .spacing = 0, .rotations = 0, .ungroup = true, .selectionOnly = true}), 1);
  edit.Commit();
  ExpectBounds(squares[0], {0, 0, 96, 96});
  ExpectBounds(squares[1], {0, 96, 96, 192});  // width counts twice
  EXPECT_TRUE(squares[0]->GetParent()->IsRoot());
  const double mat = document.GetMat().GetOrientedMatSize().x * 96;
  EXPECT_GT(large.GetBounds().left, mat) << "it would be cut across the others";
  EXPECT_NEAR(large.GetBounds().Width(), 891, 1e-6);
  ExpectBounds(&other, {700, 0, 750, 50});
  ASSERT_TRUE(document.GetUndoManager().Undo());
  EXPECT_EQ(ZR_ReportDocument(document), before);
  CZR_VyrnObject& hidden = *page.AddObject(ZR_NewContainer(ObjectKind::Folder));
  hidden.AddChild(Rect(0, 0, 96, 96));
  hidden.SetOwn(Attributes::Visible, false);
  EXPECT_EQ(Nest({.sheet = {4, 4}, .spacing = 1e9}), 3);
}

TEST_F(NestPage, APictureStaysUnderItsCutLine) {
  CZR_VyrnObject& folder = *page.AddObject(ZR_NewContainer(ObjectKind::Folder));
  CZR_VyrnObject& picture = *folder.AddChild(std::make_unique<CZR_VyrnObjectImage>());
  ZR_AsImage(picture)->SetImage(CZR_Image(120, 120, 24));
  CZR_VyrnObject& line = *folder.AddChild(Rect(10, 20, 106, 116));
  line.SetCutDrawType(CutDrawType::PrintCutCut);
  folder.SetPosition(3, 3);
  const std::string before = ZR_ReportDocument(document);
  ExactCodec::Install();
  for (const bool ungroup : {false, true}) {
    EditScope edit(document, "Nest");
    EXPECT_EQ(Nest({.sheet = {4, 4}, .spacing = 0, .rotations = 0, .ungroup = ungroup}), 0);
    edit.Commit();
    ExpectBounds(&line, {10, 20, 106, 116});  // the picture would be printed over its neighbours
    ExpectBounds(&picture, {0, 0, 120, 120});
    ASSERT_TRUE(document.GetUndoManager().Undo());
    EXPECT_EQ(ZR_ReportDocument(document), before);
  }
}

// A picture with a wide margin, one with a text on it, and one whose line runs through it; beside them, a loose part.
TEST_F(NestPage, WhatIsPrintedInACutLineGoesWithIt) {
  std::vector<ObjectList> stickers;
  for (const double x : {0., 200., 400.}) {
    ObjectPtr picture = std::make_unique<CZR_VyrnObjectImage>();
    ZR_AsImage(*picture)->SetImage(CZR_Image(60, 60, 24));
    CZR_VyrnObject& line = *page.AddObject(Circle(x + 100, 100, x > 300 ? 35 : 70));
    line.SetCutDrawType(CutDrawType::PrintCutCut);
    CZR_VyrnObject& printed = *page.AddObject(x == 200 ? Rect(x + 80, 90, x + 120, 110) : std::move(picture));
    printed.SetPosition((x + 70) / 96, 70 / 96.);
    stickers.push_back({&line, &printed});
  }
  CZR_VyrnObject& loose = *page.AddObject(Rect(100, 300, 700, 330));
  const auto wayBetween = [](const ObjectList& sticker) {
    return sticker[1]->GetPosition() - sticker[0]->GetPosition();
  };
  std::vector<Point> before;
  std::ranges::transform(stickers, std::back_inserter(before), wayBetween);
  ASSERT_EQ(Nest({.sheet = {8, 4}, .rotations = 0}), 0);
  for (std::size_t i = 0; i < stickers.size(); ++i) {
    EXPECT_NEAR(ZR_Distance(wayBetween(stickers[i]), before[i]), 0, 1e-6) << i;
    EXPECT_FALSE(stickers[i][0]->GetBounds().Overlaps(loose.GetBounds()));
  }
  EXPECT_EQ(Nest({.sheet = {8, 4}, .rotations = 0, .ungroup = true}), 0);
  EXPECT_FALSE(stickers[0][0]->GetBounds().Overlaps(stickers[0][1]->GetBounds()));
}

// By their hulls, only half as many have room.
TEST_F(NestPage, HollowPartsAreLaidIntoEachOtherBeforeSomeAreLeftOver) {
  for (int i = 0; i < 8; ++i) {
    const double a = 180 + i, t = 20;
    page.AddObject(Polygon({{0, 0}, {a, 0}, {a, t}, {t, t}, {t, a}, {0, a}}));
  }
  EXPECT_EQ(Nest({.sheet = {4, 4}, .spacing = 0.02, .rotations = 0}), 0);
}

TEST_F(NestPage, EqualPartsLieNoLooserThanInRows) {
  const struct {
    Point part, sheet;  // inches
    int rotations;
    Point room;  // what rows and columns need, with the spacing
  } cases[] = {
      {{2.6, 1.2}, {5.6, 9}, 4, {5.4, 6.5}},    {{2.6, 1.2}, {5.6, 9}, 1, {5.4, 6.5}},
      {{2.6, 1.2}, {8.2, 7}, 4, {5.4, 6.5}},    {{2.6, 1.2}, {14, 2.8}, 1, {13.5, 2.6}},
      {{1.2, 2.6}, {13.5, 2.65}, 4, {13, 2.7}},  // turned, two rows
  };
  for (const auto& [part, sheet, rotations, room] : cases) {
    SCOPED_TRACE(sheet.x);
    page.RemoveAllObjects();
    const double w = part.x * 96, h = part.y * 96;
    for (int i = 0; i < 10; ++i)
      page.AddObject(Polygon({{0, h / 2}, {h / 4, 0}, {w, 0}, {w, h}, {h / 4, h}}))->SetPosition(i, i);
    EXPECT_EQ(Nest({.sheet = sheet, .rotations = rotations}), 0);
    const CZR_DoubleRect all = page.GetRoot().GetBounds();
    EXPECT_LE((all.Width() / 96 + 0.1) * (all.Height() / 96 + 0.1), room.x * room.y * 1.01);
  }
}

TEST_F(NestPage, AnImportStaysWholeAndALayerDoesNot) {
  CZR_VyrnObject& layer = *page.AddObject(ZR_NewContainer(ObjectKind::Folder));
  CZR_VyrnObject& bee = *layer.AddChild(ZR_NewContainer(ObjectKind::Folder));
  bee.SetLibrary("bee.svg");
  const ObjectList shapes{bee.AddChild(Rect(0, 0, 96, 96)), bee.AddChild(Rect(30, 30, 40, 200)),
                          layer.AddChild(Rect(500, 0, 596, 96))};
  const auto apart = [&] { return shapes[1]->GetPosition() - shapes[0]->GetPosition(); };
  const Point before = apart();
  EXPECT_EQ(Nest({.sheet = {8, 8}, .rotations = 0}), 0);
  EXPECT_EQ(previews.size(), 2u);
  EXPECT_NEAR(ZR_Distance(apart(), before), 0, 1e-6);
  EXPECT_EQ(Nest({.sheet = {8, 8}, .rotations = 0, .ungroup = true}), 0);
  EXPECT_EQ(previews.size(), 3u);
}

// Ungrouped, each plate of a drawing is a part, with its holes, its fold line and what was drawn into them.
TEST_F(NestPage, HolesStayInTheirPlate) {
  CZR_VyrnObject& drawing = *page.AddObject(ZR_NewContainer(ObjectKind::Folder));
  drawing.SetLibrary("plates.dxf");
  std::vector<ObjectList> plates;
  for (const double x : {0., 200., 400.}) {
    plates.push_back({drawing.AddChild(Circle(x + 30, 30, 10)), drawing.AddChild(Rect(x, 0, x + 96, 96)),
                      drawing.AddChild(OpenLine({{x + 48, 0}, {x + 48, 96}})),
                      drawing.AddChild(Circle(x + 30, 30, 5))});
  }
  CZR_VyrnObject& loose = *page.AddObject(Rect(20, 20, 25, 25));  // of no drawing
  for (const bool onNewPage : {false, true}) {
    CZR_VyrnObjectUtilsNest nest(page, {.sheet = {2.4, 2.4}, .rotations = 0, .ungroup = true});
    ASSERT_TRUE(nest.Run(random));
    EXPECT_EQ(nest.CountUnplaced(), 0u);
    if (onNewPage) nest.CopyToNewPage();
    nest.Apply();
    if (onNewPage) {
      const CZR_VyrnObject& root = document.GetPage(1)->GetRoot();
      for (std::size_t i = 0; i < 12; ++i) plates[i / 4][i % 4] = root.GetChild(i);
    }
    for (const ObjectList& plate : plates) {
      const CZR_DoubleRect& box = plate[1]->GetBounds();
      ExpectBounds(plate[0], {box.left + 20, box.top + 20, box.left + 40, box.top + 40});
      ExpectBounds(plate[2], {box.left + 48, box.top, box.left + 48, box.bottom});
      ExpectBounds(plate[3], {box.left + 25, box.top + 25, box.left + 35, box.top + 35});
      EXPECT_FALSE(box.Overlaps(loose.GetBounds()) && !onNewPage);
      for (const ObjectList& other : plates) EXPECT_TRUE(&other == &plate || !box.Overlaps(other[1]->GetBounds()));
    }
  }
}

// Those of a terrain, which lie on each other. They came from another page, and are no drawing any more.
TEST_F(NestPage, LinesStayOnTheirSheets) {
  ObjectList sheets, lines;
  for (const double from : {0., 60., 120.}) {
    lines.push_back(page.AddObject(OpenLine({{from + 50, 0}, {from + 55, 90}})));
    sheets.push_back(page.AddObject(Rect(from, 0, 250, 90)));
  }
  for (const bool ungroup : {false, true}) {
    EXPECT_EQ(Nest({.sheet = {4, 5}, .rotations = 0, .ungroup = ungroup}), 0);
    for (std::size_t i = 0; i < 3; ++i) {
      const CZR_DoubleRect& sheet = sheets[i]->GetBounds();
      ExpectBounds(lines[i], {sheet.left + 50, sheet.top, sheet.left + 55, sheet.bottom});
      for (std::size_t k = 0; k < i; ++k) EXPECT_FALSE(sheet.Overlaps(sheets[k]->GetBounds()));
    }
  }
}

// They were copied from another page, too. Its boards end at the window, and run on under a part that lies on them.
TEST_F(NestPage, WindowsStayInTheirBoardedWall) {
  CZR_VyrnObject &wall = *page.AddObject(Rect(0, 0, 200, 90)), &window = *page.AddObject(Rect(40, 20, 80, 60));
  for (const double y : {30., 40., 50.}) {
    page.AddObject(OpenLine({{0, y}, {40, y}}));
    page.AddObject(OpenLine({{80, y}, {200, y}}));
  }
  CZR_VyrnObject& part = *page.AddObject(Rect(120, 20, 160, 60));
  for (const bool ungroup : {false, true}) {
    EXPECT_EQ(Nest({.sheet = {3, 3}, .rotations = 0, .ungroup = ungroup}), 0);
    const CZR_DoubleRect& box = wall.GetBounds();
    ExpectBounds(&window, {box.left + 40, box.top + 20, box.left + 80, box.top + 60});
    EXPECT_FALSE(box.Overlaps(part.GetBounds()));
  }
}

TEST_F(NestPage, NumbersStayOnTheirParts) {
  for (const ObjectKind kind : {ObjectKind::Folder, ObjectKind::Group}) {  // as DXF and PDF files come
    for (const bool ungroup : {false, true}) {
      SCOPED_TRACE(ungroup);
      page.RemoveAllObjects();
      ObjectList ribs, numbers;
      for (const double x : {0., 300.}) {
        CZR_VyrnObject& design = *page.AddObject(ZR_NewContainer(kind));
        design.SetLibrary("rib");
        ribs.push_back(design.AddChild(Rect(x, 0, x + 200, 90)));
        design.AddChild(Circle(x + 150, 40, 10));
        numbers.push_back(page.AddObject(ZR_MakeText("7", {.font = InstalledFont(), .size = 0.5}, TextKind::Straight)));
        numbers.back()->SetPosition((x + 20) / 96, 0.3);
      }
      EXPECT_EQ(Nest({.sheet = {2.3, 4}, .rotations = 0, .ungroup = ungroup}), 0);
      EXPECT_FALSE(ribs[0]->GetBounds().Overlaps(ribs[1]->GetBounds()));
      for (const CZR_VyrnObject* const rib : ribs) {
        const auto isOnIt = [rib](const CZR_VyrnObject* piece) {
          return piece != rib && rib->GetBounds().Contains(piece->GetBounds());
        };
        EXPECT_EQ(std::ranges::count_if(ZR_GetPieces(page.GetRoot()), isOnIt), 2) << "its hole and its number";
      }
    }
  }
}

TEST_F(NestPage, CopiesAreNestedOnANewPageInOneStep) {
  CZR_VyrnObject& folder = *page.AddObject(ZR_NewContainer(ObjectKind::Folder));
  CZR_VyrnObject& group = *folder.AddChild(ZR_NewContainer(ObjectKind::Group));
  const ObjectList squares{group.AddChild(Rect(0, 0, 96, 96)), group.AddChild(Rect(500, 0, 596, 96))};
  folder.SetPosition(3, 3);
  const std::string before = ZR_ReportDocument(document);
  ExactCodec::Install();
  CZR_VyrnObjectUtilsNest nest(page, {.sheet = {4, 4}, .spacing = 0, .rotations = 0, .ungroup = true});
  ASSERT_TRUE(nest.Run(random));
  EditScope edit(document, "Nest");
  nest.CopyToNewPage();
  nest.Apply();
  edit.Commit();
  ExpectBounds(squares[1], {788, 288, 884, 384});
  const std::string after = ZR_ReportDocument(document);
  ASSERT_TRUE(document.GetUndoManager().Undo());
  EXPECT_EQ(ZR_ReportDocument(document), before);
  ASSERT_TRUE(document.GetUndoManager().Redo());
  EXPECT_EQ(ZR_ReportDocument(document), after);
  ASSERT_EQ(document.GetCurrentPage(), document.GetPage(1));
  ExpectBounds(document.GetPage(1)->GetRoot().GetChild(1), {0, 96, 96, 192});
}

TEST_F(NestPage, StopsAsSoonAsItIsCancelled) {
  for (int i = 0; i < 10; ++i) page.AddObject(Circle(0, 0, 90));
  for (const int patience : {0, 15, 100}) {  // at the hulls, in the first attempt, in a later one
    Impatient user(patience);
    EXPECT_FALSE(CZR_VyrnObjectUtilsNest(page, {.sheet = {4, 4}}).Run(random, &user));
    EXPECT_LE(user.asked, patience + 8);  // each worker may ask once more
  }
}

TEST_F(NestPage, LettersAreNestedOneByOne) {
  ZR_Rotate(*page.AddObject(ZR_MakeText("L o", {.font = InstalledFont()}, TextKind::Straight)), 40);
  EXPECT_EQ(Nest({.sheet = {4, 4}, .ungroup = true}), 0);
  const PieceList letters = ZR_GetPieces(page.GetRoot());
  ASSERT_EQ(letters.size(), 2);
  for (const std::size_t i : {0, 1}) ExpectBounds(letters[i], previews[i]->GetBounds(), 1e-6);
}

}  // namespace
