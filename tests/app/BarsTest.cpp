// The side bar, the tabs and the status bar, with the mouse.
#include <QScreen>
#include <QSlider>

#include "app/WorkspaceLayouts.h"
#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "core/settings/VyrnAppSettings.h"
#include "tests/app/MainWindow.h"
#include "tests/document/objects/Objects.h"

namespace {

using Bars = MainWindow;

QPointF IconOf(const SideBarLayout& layout, Panel panel) {
  for (const SideBarLayout::Group& group : layout.GetGroups()) {
    if (panel < group.end) return {20, double(group.GetIconTop(panel) + 10)};
  }
  return {};
}

TEST_F(Bars, AnArrangementComesBackAfterARestart) {
  window->OnCommand("mWkb"_code);
  const auto layout = [this]() -> const SideBarLayout& { return window->GetSideBar().GetLayout(); };
  QWidget *const strip = Find("uPrb"_code), *const area = Find("vhPr"_code);
  window->GetSideBar().m_splitBar.SetPos(window->GetSideBar().m_splitBar.GetPos() + 300);
  ASSERT_TRUE(area->visibleRegion().isEmpty());
  ClickIn(strip, IconOf(layout(), Panel::Position));
  ASSERT_EQ(area->visibleRegion().boundingRect().width(), 300) << "an icon opens a side bar that was pushed shut";
  ClickIn(area, {area->width() - 16.0, 10});
  ASSERT_TRUE(Find("ePsx"_code) && Find("mDsz"_code));
  QWidget* floating = Find("ePsx"_code)->window();
  ASSERT_NE(floating, area->window());
  floating->close();
  EXPECT_FALSE(Find("ePsx"_code));
  ClickIn(strip, IconOf(layout(), Panel::Position));
  floating->setGeometry(40, 90, 280, 333);

  for (const Panel panel : {Panel::Style, Panel::Layers}) DoubleClickIn(strip, IconOf(layout(), panel));
  DoubleClickIn(area, {50, layout().GetGroups()[1].GetBottom() - 3.0});
  Drag(strip, {20, 152}, {20, 252});
  CZR_VyrnWorkspaceLayout saved = ZR_CaptureWindows(*window);
  ZR_Settings<WindowSettings>().AddWorkspaceLayout(saved);
  ASSERT_TRUE(ZR_AppSettings().Save());

  ZR_Settings<WindowSettings>().workspaces.clear();
  ZR_AppSettings().Load();
  Start();
  ASSERT_EQ(layout().GetGroups().size(), 2u);
  EXPECT_EQ(layout().GetGroups()[1].top, 255);
  EXPECT_TRUE(Find("mDsz"_code) && Find("mSty"_code));
  floating = Find("ePsx"_code)->window();
  EXPECT_EQ(floating->geometry(), QRect(40, 90, 280, 333));
  DoubleClickIn(FindShown(floating, "vhPr"_code), {50, 10});
  EXPECT_EQ(Find("ePsx"_code)->window(), window->GetNative().GetWidget());

  saved.panels[Panel::Position].frame = {90000, -5000, 300, 300};
  window->GetSideBar().RestoreLayout(saved);
  EXPECT_TRUE(floating->screen()->geometry().contains(floating->geometry()));
}

TEST_F(Bars, ATextToolTurnsTheSideBarOnlyIfThatIsWanted) {
  for (const bool isWanted : {false, true}) {
    ZR_Settings<ViewSettings>().auto_prop_tabs = isWanted;
    window->SelectTool(0);
    window->SelectTool(29);
    Settle();
    EXPECT_EQ(window->GetSideBar().GetLayout().IsCurrent(Panel::Text), isWanted);
  }
}

TEST_F(Bars, TheBoxesFollowADragOnTheMatButKeepWhatIsTyped) {
  ZR_Settings<ViewSettings>().auto_prop_tabs = true;
  window->AddObjectToPage(Box(1, 1, 3, 2), {.where = Placing::AsItIs});
  Settle();
  auto* const x = static_cast<QLineEdit*>(Find("ePsx"_code));
  ASSERT_TRUE(x) << "the side bar turns to it";
  const auto onMat = [this](Point inches) {
    const MatGeometry& geometry = window->GetMatView().GetGeometry();
    const Point at = geometry.DocToView(inches) + geometry.GetScrollPosition();
    return QPointF(at.x, at.y);
  };
  Mouse(Find("uPgv"_code), QEvent::MouseButtonPress, onMat({2, 1.5}));
  Mouse(Find("uPgv"_code), QEvent::MouseMove, onMat({4, 1.5}));
  EXPECT_EQ(x->text(), "3.000 in");
  Press(Find("uPgv"_code), Qt::Key_Escape);
  EXPECT_EQ(x->text(), "1.000 in");

  x->selectAll();
  Type(x, "7");
  Page().GetSelection().Move(1, 0);
  window->Changed(Change::Objects);
  Settle();
  EXPECT_EQ(x->text(), "7");
  Press(Find("ePsh"_code), Qt::Key_Tab);
  EXPECT_NE(x->window()->focusWidget(), x) << "what is below can be reached";
  EXPECT_NE(x->window()->focusWidget(), Find("ePsh"_code));
}

TEST_F(Bars, ASlidersDragIsOneStepAndIsSeenMeanwhile) {
  window->AddObjectToPage(Box(1, 1, 3, 2));
  window->GetSideBar().ShowSection(Panel::Appearance);
  auto* const slider = static_cast<QSlider*>(Find("slFa"_code));
  slider->setSliderDown(true);
  for (const int percent : {80, 50, 29}) slider->setValue(percent);
  EXPECT_EQ(Page().GetSelection().GetCommonFillAlpha().value, 0.29);
  slider->setSliderDown(false);
  EXPECT_EQ(static_cast<QLineEdit*>(Find("eFla"_code))->text(), "29 %");
  window->OnCommand("undV"_code);
  EXPECT_EQ(Page().GetSelection().GetCommonFillAlpha().value, 1);
}

TEST_F(Bars, EachOfManyTabsIsReached) {
  for (int i = 1; i < 30; ++i) window->NewDocument();
  CZR_VyrnDocument& document = *window->GetDocument();
  for (int i = 1; i < 110; ++i) document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  Settle();
  // Clicks along the strip, then the arrow that brings the earlier ones.
  const auto visit = [](QWidget* strip, std::size_t count, const std::function<const void*()>& getCurrent) {
    std::set<const void*> seen;
    for (std::size_t turn = 0; turn < count && seen.size() < count; ++turn) {
      for (double x = 10; x < strip->width() - 80; x += 45) {
        Mouse(strip, QEvent::MouseButtonPress, {x, 14});
        seen.insert(getCurrent());
      }
      ClickIn(strip, {strip->width() - 65.0, 14});
    }
    return seen.size();
  };
  QWidget* const pages = Find("uPgb"_code);
  EXPECT_EQ(visit(pages, 110, [&] { return document.GetCurrentPage(); }), 110u);

  Turn(pages, 120'000);
  Drag(pages, {20, 14}, {190, 14});
  EXPECT_EQ(document.GetPage(1)->GetName(), "Page 1");
  const auto ask = std::exchange(ZR_Platform().messageBox, [](const CZR_MessageBox&) { return "ok  "_code; });
  for (double x = 60; document.GetPageCount() == 110 && x < 130; x += 8) ClickIn(pages, {x, 14});
  ZR_Platform().messageBox = ask;
  EXPECT_EQ(document.GetPage(0)->GetName(), "Page 1");
  for (int i = 0; i < 2; ++i) window->OnCommand("undV"_code);
  EXPECT_EQ(document.GetPage(1)->GetName(), "Page 2");

  QWidget* const documents = Find("uPjb"_code);
  EXPECT_EQ(visit(documents, 30, [&] { return window->GetDocument(); }), 30u);
  Turn(documents, 120'000);
  const CZR_VyrnDocument* const second = window->GetDocuments().GetAt(1);
  for (double x = 60; window->GetDocuments().GetAt(0) != second && x < 130; x += 8) ClickIn(documents, {x, 14});
  EXPECT_EQ(window->GetDocuments().GetAt(0), second) << "the first one is closed";
}

TEST_F(Bars, TheZoomIsTyped) {
  for (const auto& [typed, shown] :
       {std::pair{"5", "10%"}, {"20000", "10000%"}, {"29%", "29%"}, {"0", "29%"}, {"", "29%"}, {"nan", "29%"}}) {
    Enter(Find("mZmm"_code), typed);
    Settle();
    EXPECT_EQ(ZR_LineOf(Find("mZmm"_code))->text(), shown);
    EXPECT_DOUBLE_EQ(window->GetMatView().GetGeometry().GetZoom(), std::atof(shown) / 100);
  }
}

}  // namespace
