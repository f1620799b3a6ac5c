#include "document/VyrnPage.h"

#include <gtest/gtest.h>

#include "document/VyrnDataList.h"
#include "document/VyrnDocument.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/verbs/VyrnObjectList.h"

namespace {

using Objects = std::vector<CZR_VyrnObject*>;

// A page and shapes of an inch on it.
class PageTest : public testing::Test {
 protected:
  ObjectPtr MakeSquare(double x, double y) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    shape->GetPathList().AddRect({x * 96, y * 96, x * 96 + 96, y * 96 + 96});
    return shape;
  }
  CZR_VyrnObject* AddSquare(double x, double y) { return page.AddObject(MakeSquare(x, y)); }
  static Objects ChildrenOf(const CZR_VyrnObject& parent) {
    Objects children;
    for (const ObjectPtr& child : parent.GetChildren()) children.push_back(child.get());
    return children;
  }
  Objects Selected() const {
    const auto objects = page.GetSelection().GetObjects();
    return {objects.begin(), objects.end()};
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  CZR_VyrnSelection& selection = page.GetSelection();
};

TEST_F(PageTest, SelectionNeverListsAnObjectWithOneAboveIt) {
  auto made = std::make_unique<CZR_VyrnObjectGroup>();
  CZR_VyrnObject* const a = made->AddChild(MakeSquare(0, 0));
  CZR_VyrnObject* const b = made->AddChild(MakeSquare(2, 0));
  CZR_VyrnObject* const c = made->AddChild(MakeSquare(4, 0));
  CZR_VyrnObject* const group = page.AddObject(std::move(made));

  selection.Add(*a);
  selection.Add(*group);
  EXPECT_EQ(Selected(), Objects{group});
  selection.Add(*b);
  EXPECT_EQ(Selected(), Objects{group});
  selection.Add(*b, CZR_VyrnSelection::Adding::Toggle);
  EXPECT_EQ(Selected(), (Objects{a, c}));
  EXPECT_FALSE(group->IsSelected());

  CZR_VyrnSelection free;
  free.Add(*b);
  EXPECT_FALSE(b->IsSelected());
  a->SetLocked(true);
  selection.Clear();
  selection.Add(*a);
  EXPECT_TRUE(selection.IsEmpty());
}

TEST_F(PageTest, ForgetsWhatLeavesIt) {
  CZR_VyrnObject* const square = AddSquare(0, 0);
  const std::int64_t id = square->GetId();
  selection.Add(*square);
  selection.GetNodes().AddNode(*square, *square->GetPathList().GetPath(0)->GetFirstPoint(), NodePick::None);
  page.GetSnapGuides().BuildFromPage(page, false);
  EXPECT_EQ(page.FindObjectBySerial(id), square);
  page.RemoveAllObjects();
  EXPECT_EQ(page.FindObjectBySerial(id), nullptr);
  EXPECT_TRUE(selection.IsEmpty());
  EXPECT_EQ(selection.GetNodes().GetCount(), 0u);
  EXPECT_TRUE(page.GetSnapGuides().GetVerticalEdges().empty());
}

TEST_F(PageTest, DeletingTheLastOfAContainerDeletesIt) {
  CZR_VyrnObject* const outer = page.AddObject(std::make_unique<CZR_VyrnObjectGroupFolder>());
  CZR_VyrnObject* const inner = outer->AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>());
  Objects both{inner->AddChild(MakeSquare(0, 0)), inner->AddChild(MakeSquare(1, 0))};
  CZR_VyrnObject* const other = AddSquare(5, 5);
  EXPECT_EQ(page.GetDeletedWith(std::span(both).first(1)), Objects{both[0]});
  EXPECT_EQ(page.GetDeletedWith(both), Objects{outer});
  page.DeleteObjects(both);
  EXPECT_EQ(ChildrenOf(page.GetRoot()), Objects{other});
}

TEST_F(PageTest, WhatMovesIntoAHiddenFolderIsHidden) {
  CZR_VyrnObject* const folder = page.AddObject(std::make_unique<CZR_VyrnObjectGroupFolder>());
  folder->SetVisible(false);
  CZR_VyrnObject* const square = AddSquare(0, 0);
  selection.Add(*square);
  page.MoveSelectionInto(*folder, nullptr);
  EXPECT_FALSE(square->IsVisible());
}

TEST_F(PageTest, GroupsInTheOrderOfThePage) {
  CZR_VyrnObject *a = AddSquare(0, 0), *b = AddSquare(2, 0), *c = AddSquare(4, 0);
  for (CZR_VyrnObject* object : {c, a}) selection.Add(*object);
  page.NumberObjects();
  CZR_VyrnObjectList list{c, a};
  CZR_VyrnObject* const group = page.AddObject(list.Group());
  EXPECT_EQ(ChildrenOf(*group), (Objects{a, c}));
  ZR_Move(*group, 1, 0);
  CZR_VyrnObjectList{group}.Ungroup();
  EXPECT_EQ(ChildrenOf(page.GetRoot()), (Objects{b, a, c}));
  EXPECT_DOUBLE_EQ(c->GetPosition().x, 5);
}

TEST_F(PageTest, PicksFromTheFrontAndOnlyWhatCanBeSeen) {
  CZR_VyrnObject *back = AddSquare(0, 0), *front = AddSquare(0.5, 0.5);
  for (int i = 0; i < 500; ++i) AddSquare(3 + i % 20, 3 + i / 20);
  const Point tolerance{1, 1};
  EXPECT_EQ(page.FindTopObjectAt({0.7, 0.7}, tolerance), front);
  front->SetVisible(false);
  EXPECT_EQ(page.FindTopObjectAt({0.7, 0.7}, tolerance), back);
  EXPECT_EQ(page.FindTopObjectAt({2, 2}, tolerance), nullptr);
  CZR_VyrnSelection found;
  page.SelectObjectsInArea(found, {5.2, 5.2, 2.9, 2.9}, PickFlags::None);
  EXPECT_EQ(found.GetCount(), 4u);
  page.SelectObjectsInArea(found, {5.2, 5.2, 2.9, 2.9}, PickFlags::Touching);
  EXPECT_EQ(found.GetCount(), 9u);
}

TEST_F(PageTest, PicksAnOutlineWhereItHasGrown) {
  CZR_VyrnObject* const square = AddSquare(0, 0);
  EXPECT_FALSE(page.FindTopObjectAt({5.5, 5.5}, {}));
  square->GetPathList().AddRect({480, 480, 576, 576});
  EXPECT_EQ(page.FindTopObjectAt({5.5, 5.5}, {}), square);
}

TEST_F(PageTest, PicksAThickLineAnywhereOnIt) {
  CZR_VyrnObject* const square = AddSquare(2, 2);
  square->SetStrokeWidth(96);
  for (const FillType fill : {FillType::None, FillType::Color}) {
    square->SetFillType(fill);
    square->SetStrokeType(StrokeType::Color);
    EXPECT_EQ(page.FindObjectAtPoint({1.6, 2.5}, 5), square);
    EXPECT_EQ(page.FindObjectAtPoint({1.4, 2.5}, 5), nullptr);
    square->SetStrokeType(StrokeType::None);
    EXPECT_EQ(page.FindObjectAtPoint({1.6, 2.5}, 5), nullptr);
  }
}

TEST_F(PageTest, StepsOverWhatCannotBeSelected) {
  const Objects squares{AddSquare(0, 0), AddSquare(1, 0), AddSquare(2, 0), AddSquare(3, 0)};
  squares[1]->SetLocked(true);
  squares[2]->SetVisible(false);
  page.GetSelection().Add(*squares[0]);
  EXPECT_EQ(page.SelectNextObject(0), squares[3]);
  EXPECT_EQ(page.SelectNextObject(1), squares[0]);
}

TEST_F(PageTest, OnlyEffectsOfOneKindAreCompared) {
  const Objects squares{AddSquare(0, 0), AddSquare(1, 0), AddSquare(2, 0)};
  selection.Add(squares);
  squares[2]->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.1));
  EXPECT_EQ(selection.GetCommonEffect(typeid(CZR_VyrnPierceSettings)).agreement, Agreement::Same);
  EXPECT_EQ(selection.GetCommonEffect(typeid(EffectSettings)).agreement, Agreement::None);
  squares[1]->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.2));
  EXPECT_EQ(selection.GetCommonEffect(typeid(CZR_VyrnPierceSettings)).agreement, Agreement::Mixed);
  EXPECT_EQ(selection.GetCommonEffect(typeid(CZR_VyrnPierceSettings)).value, squares[1]->GetEffect().value);
}

TEST_F(PageTest, TheBlockOfSelectedObjectsIsSizedAsOne) {
  AddSquare(1, 1);
  AddSquare(2, 1);
  page.SelectAll();
  struct Case {
    bool keep;
    double width, height;
    Point result;
  };
  for (const Case& each : {Case{false, 4, 2, {4, 2}}, {true, 8, 5, {8, 4}}, {true, 8, 3, {6, 3}}}) {
    selection.SetSize({.keepProportions = each.keep}, each.width, each.height);
    EXPECT_NEAR(selection.GetSize().x, each.result.x, 1e-9);
    EXPECT_NEAR(selection.GetSize().y, each.result.y, 1e-9);
  }
  selection.SetPosition(2, 3);
  EXPECT_NEAR(selection.GetPosition().x, 2, 1e-9);
  EXPECT_NEAR(selection.GetPosition().y, 3, 1e-9);
}

TEST_F(PageTest, PicksAlongALineAndUnderALasso) {
  CZR_VyrnObject *a = AddSquare(0, 0), *b = AddSquare(2, 0), *c = AddSquare(4, 0);
  CZR_VyrnSelection crossed, held, touched;
  page.SelectObjectsOnSegment(crossed, {0.5, 2}, {2.5, -0.5});
  EXPECT_EQ(crossed.GetSingle(), b);
  CZR_VyrnPath lasso;
  for (const Point at : {Point{1.5, -1}, {4.5, -1}, {4.5, 2}, {1.5, 2}}) lasso.LineTo(at.x * 96, at.y * 96);
  lasso.Close();
  lasso.RecomputeBounds();
  page.SelectObjectsTouchingPath(held, lasso, PickFlags::None);
  EXPECT_EQ(held.GetSingle(), b);
  page.SelectObjectsTouchingPath(touched, lasso, PickFlags::Touching);
  EXPECT_TRUE(touched.Contains(*c) && !touched.Contains(*a));
}

TEST_F(PageTest, ResultsGoBehindTheirSource) {
  Objects all;
  for (int i = 0; i < 4; ++i) all.push_back(AddSquare(i, 0));
  CZR_VyrnObject* const third = page.InsertObjectAt(MakeSquare(0, 5), *all[3], AddFlags::None);
  CZR_VyrnObject* const first = page.InsertObjectAt(MakeSquare(1, 5), *all[1], AddFlags::None);
  EXPECT_EQ(ChildrenOf(page.GetRoot()), (Objects{first, all[0], all[1], third, all[2], all[3]}));
}

TEST_F(PageTest, FindsContainersThatHoldNothing) {
  CZR_VyrnObject* const folder = page.AddObject(std::make_unique<CZR_VyrnObjectGroupFolder>());
  CZR_VyrnObject* const group = folder->AddChild(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject* const inner = folder->AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>());
  EXPECT_EQ(page.FindEmptyContainers(EmptyContainers::All), (Objects{group, inner}));
  EXPECT_EQ(page.FindEmptyContainers(EmptyContainers::Groups), Objects{group});

  inner->AddChild(MakeSquare(0, 0));
  auto& outer = static_cast<CZR_VyrnObjectGroupFolder&>(*folder);
  folder->AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>())
      ->AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>());
  outer.RemoveEmptySubfolders();
  EXPECT_EQ(ChildrenOf(outer), (Objects{group, inner}));
  outer.Flatten();
  EXPECT_EQ(outer.GetChildren().size(), 2u);
  const ObjectPtr plain = outer.ConvertToGroup();
  EXPECT_EQ(plain->GetChildren().size(), 2u);
  EXPECT_TRUE(outer.GetChildren().empty());
}

TEST_F(PageTest, TellsWhatTheSelectionAllows) {
  CZR_VyrnObject* const single = AddSquare(0, 0);
  auto pair = std::make_unique<CZR_VyrnObjectGroup>();
  for (int i = 0; i < 2; ++i) pair->AddChild(MakeSquare(2 + i, 0));
  auto around = std::make_unique<CZR_VyrnObjectGroup>();
  around->AddChild(std::move(pair));
  CZR_VyrnObject* const nested = page.AddObject(std::move(around));
  page.NumberObjects();

  selection.Add(*nested);
  EXPECT_TRUE(selection.HasSeveralItems());
  EXPECT_FALSE(selection.CanUngroup());
  EXPECT_FALSE(selection.GetSinglePathObject());
  selection.Add(*single);
  EXPECT_EQ(selection.GetBackmostTopObject(), single);
  selection.Remove(*nested);
  EXPECT_FALSE(selection.HasSeveralItems());
  EXPECT_EQ(selection.GetSinglePathObject(), single);
}

TEST_F(PageTest, APreviewStartsFromTheSavedPlaces) {
  AddSquare(1, 1);
  AddSquare(3, 1);
  page.SelectAll();
  selection.SaveTransformState();
  for (const double width : {6.0, 1.5}) {
    selection.RestoreTransformState();
    selection.SetSize({}, width, 1);
    EXPECT_NEAR(selection.GetSize().x, width, 1e-9);
  }
  selection.RestoreTransformState();
  selection.EndTransform();
  EXPECT_EQ(selection.GetBounds(), (CZR_DoubleRect{96, 96, 384, 192}));
}

TEST_F(PageTest, SelectsTheNodesInAnArea) {
  selection.Add(*AddSquare(0, 0));
  selection.SelectNodesInRect(true, {-1, -1, 97, 1});
  EXPECT_EQ(selection.GetNodes().GetCount(), 2u);
  selection.SelectNodesInRect(true, {90, 90, 97, 97});
  EXPECT_EQ(selection.GetNodes().GetCount(), 1u);
}

TEST(Document, KnowsTheCuttersOriginOnTheMat) {
  DocumentMat mat;
  ASSERT_TRUE(mat.SetMatSizeUnits({24000, 12000}));
  const Point upright[] = {{0, 0}, {12, 0}, {0, 24}, {12, 24}}, level[] = {{0, 12}, {0, 0}, {24, 12}, {24, 0}};
  for (int corner = 0; corner < 4; ++corner) {
    mat.SetOrientation(DocumentMat::Vertical);
    EXPECT_EQ(mat.GetCutterOriginOnMat(corner), upright[corner]);
    mat.SetOrientation(DocumentMat::Horizontal);
    EXPECT_EQ(mat.GetCutterOriginOnMat(corner), level[corner]);
  }
}

TEST(Document, MovesAndReplacesPages) {
  CZR_VyrnDocument document;
  std::vector<CZR_VyrnPage*> pages;
  for (int i = 0; i < 3; ++i) pages.push_back(&document.AddPage(std::make_unique<CZR_VyrnPage>(document)));
  EXPECT_EQ(pages[2]->GetName(), "Page 3");
  const auto order = [&] {
    CZR_String names;
    for (const auto& page : document.GetPages()) names += page->GetName().back();
    return names;
  };
  EXPECT_TRUE(document.MovePage(0, 2));
  EXPECT_EQ(order(), "213");
  EXPECT_TRUE(document.MovePage(2, 0));
  EXPECT_EQ(order(), "321");
  EXPECT_TRUE(document.MovePage(0, 9));
  EXPECT_EQ(order(), "213");
  document.SetCurrentPage(pages[0]);
  document.DetachPage(*pages[0]);
  EXPECT_EQ(document.GetCurrentPage(), pages[1]);
}

TEST(Document, TurnsObjectsWithTheMat) {
  CZR_VyrnDocument document;
  ASSERT_TRUE(document.SetMatSizeUnits({12000, 24000}));
  EXPECT_FALSE(document.SetMatSizeUnits({12000, 200001}));
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->GetPathList().AddRect({96, 192, 4 * 96, 6 * 96});
  CZR_VyrnObject* const object = page.AddObject(std::move(shape));
  document.SetOrientation(DocumentMat::Horizontal, true);
  EXPECT_NEAR(object->GetPosition().x, 2, 1e-9);
  EXPECT_NEAR(object->GetPosition().y, 20, 1e-9);
  EXPECT_NEAR(object->GetWidth(), 4, 1e-9);
}

TEST(DataList, NamesNewDocumentsWithTheLowestFreeNumber) {
  CZR_VyrnDataList list;
  const auto add = [&] {
    return list.AddDocument(std::make_unique<CZR_VyrnDocument>(), CZR_VyrnDataList::Naming::Untitled).GetName();
  };
  EXPECT_EQ(add(), "Untitled-1");
  EXPECT_EQ(add(), "Untitled-2");
  list.RemoveDocument(*list.GetAt(0));
  EXPECT_EQ(list.GetCurrent(), list.GetAt(0));
  EXPECT_EQ(add(), "Untitled-1");
}

}  // namespace
