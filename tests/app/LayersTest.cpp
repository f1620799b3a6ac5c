// The layers list, with the mouse.
#include <QMenu>
#include <QTest>
#include <QTimer>
#include <random>

#include "core/threads/MainQueue.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "panels/layers/LayerRows.h"
#include "tests/app/MainWindow.h"
#include "tests/document/objects/Objects.h"

namespace {

// Works the layers list with clicks and drags at fixed pixel positions and compares the outcome as
// one line of text. The fixture builds a small tree on the page, In and Expand turn a row number
// into a point, and Rows writes the listed rows back with their depth and state. Row numbers refer
// to the list as it is at that moment, so opening a folder or dropping a row shifts the numbers
// for the steps after it.
class Layers : public MainWindow {
 protected:
  // From the front: outer { inner { b, a }, c }, a turned group { e, d }, f.
  Layers() {
    const auto add = [](CZR_VyrnObject& parent, ObjectPtr object, const char* name) -> CZR_VyrnObject& {
      object->SetName(name);
      return *parent.AddChild(std::move(object));
    };
    // Children are added from back to front: f goes in first and is the last row of the list.
    add(Page().GetRoot(), Box(0, 0, 1, 1), "f");
    CZR_VyrnObject& group = add(Page().GetRoot(), std::make_unique<CZR_VyrnObjectGroup>(), "group");
    add(group, Box(1, 0, 2, 2), "d");
    add(group, Box(2, 0, 3, 3), "e");
    ZR_Rotate(group, 30);
    CZR_VyrnObject& outer = add(Page().GetRoot(), std::make_unique<CZR_VyrnObjectGroupFolder>(), "outer");
    add(outer, Box(3, 0, 4, 4), "c");
    CZR_VyrnObject& inner = add(outer, std::make_unique<CZR_VyrnObjectGroupFolder>(), "inner");
    add(inner, Box(4, 0, 5, 5), "a");
    add(inner, Box(5, 0, 6, 6), "b");
    // The objects went straight into the page, so the window is told of them and left to settle
    // before a test uses the list.
    window->Changed(Change::Objects);
    Settle();
  }

  QWidget* List() { return Find("uLyv"_code); }
  CZR_VyrnObject& At(std::size_t row) { return *Page().FindObjectBySerial(ZR_ListLayers(Page()).at(row).id); }
  // Rows are 32 high and this is the middle of one: row 2 gives y = 64 + 16 = 80. A number past
  // the last row gives a point below the rows, which the tests click to clear the selection.
  static QPointF In(std::size_t row, double x = 250) { return {x, 32.0 * double(row) + 16}; }
  // The spot that opens a folder moves 16 to the right with each level: 98 at depth 0, 114 at
  // depth 1.
  void Expand(std::size_t row) { ClickIn(List(), In(row, 98 + 16.0 * double(ZR_GetDepth(At(row))))); }

  // A dot for each level; * selected, - hidden, # locked.
  std::string Rows() {
    std::string text;
    for (const LayerRow& row : ZR_ListLayers(Page())) {
      const CZR_VyrnObject& object = *Page().FindObjectBySerial(row.id);
      text += std::string(std::size_t(row.depth), '.') + object.GetName().value + (object.IsSelected() ? "*" : "") +
              (object.IsVisible() ? "" : "-") + (object.IsLocked() ? "# " : " ");
    }
    return text;
  }
};

TEST_F(Layers, AreOpenedSelectedHiddenLockedAndRenamed) {
  Expand(0);
  EXPECT_EQ(Rows(), "outer* .inner* .c* group f ");
  ClickIn(List(), In(2));
  ClickIn(List(), In(3), Qt::ControlModifier);
  ClickIn(List(), In(4), Qt::ControlModifier);
  // A second click with Ctrl takes the row out of the selection again.
  ClickIn(List(), In(3), Qt::ControlModifier);
  EXPECT_EQ(Rows(), "outer .inner .c* group f* ");
  ClickIn(List(), In(2));
  ClickIn(List(), In(4), Qt::ShiftModifier);
  EXPECT_EQ(Rows(), "outer .inner .c* group* f* ");
  // The range still starts at row 2, the last plain click, so it is now rows 1 to 2, and group and
  // f drop out.
  ClickIn(List(), In(1), Qt::ShiftModifier);
  EXPECT_EQ(Rows(), "outer .inner* .c* group f ");
  ClickIn(List(), In(0, 12));
  ClickIn(List(), In(2, 12));  // its folder is hidden
  ClickIn(List(), In(4, 28));
  // A click on a locked row selects nothing.
  ClickIn(List(), In(4));
  EXPECT_EQ(Rows(), "outer- .inner- .c- group f# ");
  // Opening, selecting, hiding and locking leave no undo step.
  EXPECT_FALSE(window->GetDocument()->GetUndoManager().CanUndo());

  InNextDialog([](QWidget* dialog) { Enter(FindShown(dialog, "eLpn"_code), "pair"); }, "ok  "_code);
  DoubleClickIn(List(), In(3));
  InNextDialog([](QWidget* picker) { Click(FindShown(picker, "uBc2"_code)); }, "ok  "_code);
  ClickIn(List(), In(2, 41));
  EXPECT_EQ(At(2).GetLayerColor().value, CZR_Color(StandardColor::Red));
  EXPECT_EQ(Rows(), "outer- .inner- .c- pair f# ");

  ClickIn(List(), In(2));
  ClickIn(List(), In(3), Qt::ShiftModifier);
  const std::string before = Report();
  InNextDialog([](QWidget*) {}, "ok  "_code);
  window->OnCommand("mLyp"_code);
  EXPECT_EQ(Report(), before) << "OK on the untouched dialog, for objects that differ";
}

TEST_F(Layers, HaveTheirMenuAtTheRightButton) {
  ClickIn(List(), In(0));
  QTimer chooser;
  // The timer keeps firing inside the menu's own event loop, so it finds the menu however late it
  // opens. It stops before the key is sent, so that it chooses once.
  QObject::connect(&chooser, &QTimer::timeout, [&chooser] {
    auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    if (!menu) return;
    chooser.stop();
    for (QAction* const item : menu->actions())
      if (item->data().toUInt() == "mLy0"_code) menu->setActiveAction(item);
    QTest::keyClick(menu, Qt::Key_Return);
  });
  chooser.start(1);
  QTest::mouseClick(List(), Qt::RightButton, {}, In(1).toPoint());
  EXPECT_TRUE(QTest::qWaitFor([this] { return Rows() == "group* outer f "; })) << Rows();
}

TEST_F(Layers, LandWhereTheMarkerIs) {
  Expand(0);
  Expand(1);
  ClickIn(List(), In(20));
  // Each drop starts from the tree the one before it left. The boundary counts the rows above the
  // drop, and the depth is the level asked for, which the list may limit: f dropped at boundary 4
  // with depth 9 lands at depth 2, behind a.
  const struct {
    std::size_t row;
    double boundary, depth;
    const char* rows;
  } drops[] = {
      {6, 4, 9, "outer .inner ..b ..a ..f .c group "},    {2, 6, 0, "outer .inner ..a ..f .c b group "},
      {0, 3, 2, "outer* .inner* ..a* ..f* .c* b group "},  // not into itself
      {5, 7, 1, "outer .inner ..a ..f .c group "},         // into what is closed
      {1, 5, 0, "outer .c inner .a .f group "},           {0, 5, 1, "inner .a .f .outer ..c group "},
      {1, 5, 1, "inner .f .outer ..c .a group "},
  };
  for (const auto& [row, boundary, depth, rows] : drops) {
    Drag(List(), In(row), {90 + 16 * depth, 32 * boundary});
    ASSERT_EQ(Rows(), rows);
    ClickIn(List(), In(20));
  }
}

TEST_F(Layers, RandomDropsMoveNothingOnTheMatAndAreUndone) {
  ZR_ExpandAll(Page().GetRoot(), true);
  const auto places = [this] {
    std::multimap<std::string, std::array<long, 4>> found;
    Page().GetRoot().Walk([&found](const CZR_VyrnObject& object) {
      // Groups count as an empty rectangle, because their bounds change with the children that a
      // drop gives or takes. Other objects are compared in tenths of a unit.
      const auto [left, top, right, bottom] = object.IsGroup() ? CZR_DoubleRect() : object.GetBounds();
      found.insert(
          {object.GetName().value,
           {std::lround(left * 10), std::lround(top * 10), std::lround(right * 10), std::lround(bottom * 10)}});
    });
    return found;
  };
  const auto start = places();
  const std::string tree = Rows();
  // The fixed seed repeats the same drops on each run, and the braces around the two coordinates
  // below fix the order in which they are drawn.
  std::mt19937 random(14);
  for (int drop = 0, drops = std::getenv("ZR_THOROUGH") ? 500 : 40; drop < drops; ++drop) {
    const std::vector<LayerRow> rows = ZR_ListLayers(Page());
    const std::size_t row = random() % rows.size();
    const Point to{double(70 + random() % 100), double(random() % (32 * rows.size() + 20))};
    CZR_VyrnObject& object = At(row);
    ClickIn(List(), In(20));
    // Every third drop drags a range of two rows: this click starts it at a neighbour, and the
    // press with Shift extends it to the row.
    if (drop % 3 == 0) ClickIn(List(), In(row == 0 ? 1 : row - 1));
    Mouse(List(), QEvent::MouseButtonPress, In(row), drop % 3 == 0 ? Qt::ShiftModifier : Qt::NoModifier);
    const bool isItself = Page().GetSelection().Contains(object);
    Mouse(List(), QEvent::MouseMove, {to.x, to.y});
    Mouse(List(), QEvent::MouseButtonRelease, {to.x, to.y});
    ASSERT_EQ(places(), start);
    // An empty selection after the release is the sign that the drop was carried out; a refused
    // one leaves the row selected. The marker is worked out from the rows as they were before the
    // drop.
    if (isItself && Page().GetSelection().IsEmpty()) {
      ASSERT_EQ(ZR_GetDepth(object), ZR_FindLayerMarker(rows, to).depth);
    }
  }
  while (window->GetDocument()->GetUndoManager().CanUndo()) window->OnCommand("undV"_code);
  // Rows also prints the selection, so a leftover one would make the text differ from the start.
  Page().GetSelection().Clear();
  EXPECT_EQ(Rows(), tree);
  EXPECT_EQ(places(), start);
}

TEST_F(Layers, ADragBelowTheListScrollsIt) {
  for (int i = 0; i < 40; ++i) Page().AddObject(Box(0, 0, 1, 1));
  window->Changed(Change::Objects);
  Settle();
  const CZR_VyrnObject& dragged = At(0);
  const int seen = List()->parentWidget()->height();
  Mouse(List(), QEvent::MouseButtonPress, In(0));
  Mouse(List(), QEvent::MouseMove, {60, seen + 500.0});
  // The pointer rests below the visible part while the list scrolls, until its lower end has come
  // into view.
  ZR_RunMainUntil([&] { return List()->y() + List()->height() <= seen; });
  Mouse(List(), QEvent::MouseButtonRelease, {60, List()->height() + 500.0});
  // The front row, dropped below the last one, is now the rearmost object, which is child 0.
  EXPECT_EQ(Page().GetRoot().GetChild(0), &dragged);
}

TEST_F(Layers, ADragEndsWithAnUndoOrWithItsDocument) {
  // The fixture leaves nothing to undo, so a command goes first.
  window->OnCommand("mLyf"_code);
  for (const bool closes : {false, true}) {
    Settle();
    QWidget* const list = List();
    Mouse(list, QEvent::MouseButtonPress, In(0));
    Mouse(list, QEvent::MouseMove, In(5));
    closes ? window->CloseDocument() : void(window->OnCommand("undV"_code));
    // The drag is over by now, so this move and the release must change nothing, even with the
    // document closed.
    Mouse(list, QEvent::MouseMove, In(4));
    Mouse(list, QEvent::MouseButtonRelease, In(4));
    EXPECT_TRUE(closes || Rows() == "outer group f ");
  }
}

}  // namespace
