// Every control in a real dialog, by mouse and keyboard.
#include <gmock/gmock.h>

#include <QAbstractButton>
#include <QClipboard>
#include <QLabel>
#include <QLineEdit>
#include <QTabBar>
#include <QTreeView>

#include "draw/Image.h"
#include "tests/ui/Controls.h"
#include "tests/ui/Input.h"

using testing::ElementsAre;

TEST(EditBox, ReadsNumbersAsPeopleWriteThem) {
  const auto read = [](std::string_view text) {
    const auto number = ZR_ReadTypedNumber(text);
    return number ? number->value : -999;
  };
  EXPECT_EQ(read("1,5"), 1.5);
  EXPECT_EQ(read("  +2.5mm"), 2.5);
  EXPECT_EQ(read("-.5"), -0.5);
  for (const char* const text : {"", "abc", "--5", "1,234.5", "-", "inf", "nan"}) EXPECT_EQ(read(text), -999);
}

TEST(Controls, AnEditBoxTakesOnlyWhatItsFilterLetsIn) {
  Controls dialog;
  dialog.count.SetFilter(EditFilter::Digits);
  dialog.count.SetMaxLength(4);
  QWidget* const box = dialog.Find("eCnt"_code);
  Type(box, "1-a23");
  EXPECT_EQ(dialog.count.GetText(), "123");
  QApplication::clipboard()->setText("4x");
  QMetaObject::invokeMethod(box, "paste");
  EXPECT_EQ(dialog.count.GetText(), "123");
  Type(box, "456");
  EXPECT_EQ(dialog.count.GetText(), "1234");

  for (const auto& [typed, value] : {std::pair("12.5", 13), {"1,4", 1}}) {
    Controls rounding;
    rounding.count.SetFilter(EditFilter::Digits);
    rounding.count.SetInt(5);
    rounding.count.SetFocus();
    rounding.count.SelectAllText();
    Type(rounding.Find("eCnt"_code), typed);
    EXPECT_EQ(rounding.count.GetInt(), value);
    Press(rounding.Find("eCnt"_code), Qt::Key_Return);
    EXPECT_EQ(rounding.count.GetText(), std::to_string(value));
  }

  dialog.count.SetText("?");  // several values: shown, but no number
  EXPECT_EQ(dialog.count.GetDouble(), std::nullopt);
  dialog.count.SelectAllText();
  Type(box, "7");
  EXPECT_EQ(dialog.count.GetInt(), 7);
}

TEST(Controls, AnEditBoxKeepsItsValueUntilAnotherIsTyped) {
  Controls dialog;
  dialog.width.SetFilter(EditFilter::SignedDecimal);
  dialog.width.SetDouble(0.29 * 100, 0);
  EXPECT_EQ(dialog.width.GetInt(), 29);
  dialog.width.SetDouble(1.23456, 2);
  EXPECT_EQ(dialog.width.GetText(), "1.23");
  EXPECT_EQ(dialog.width.GetDouble(), 1.23456);
  QWidget* const box = dialog.Find("eWid"_code);
  dialog.width.SetFocus();
  dialog.width.SelectAllText();
  Type(box, "1,5");
  dialog.width.SetDouble(1.23456, 2);  // a refresh, with no news
  Press(box, Qt::Key_Return);
  EXPECT_EQ(dialog.width.GetDouble(), 1.5);
  EXPECT_THAT(dialog.log, ElementsAre("1,5", "ok  "));
}

TEST(Controls, AnUnreadableNumberGoesBackToTheLast) {
  Controls dialog;
  dialog.width.SetDouble(3, 1);
  dialog.width.SetFocus();
  dialog.width.SelectAllText();
  Type(dialog.Find("eWid"_code), "abc");
  ClickAt(dialog.Find("bChk"_code), {8, 8});
  EXPECT_THAT(dialog.TakeLog(), ElementsAre("3.0", "bChk"));
}

TEST(Controls, ArrowsStepWithinTheRange) {
  Controls dialog;
  dialog.width.AddSpinArrows(0, 10, 0.1);
  dialog.width.SetDouble(9.95, 2);
  QWidget* const box = dialog.Find("eWid"_code);
  QWidget* const arrows = box->childAt(box->width() - 8, box->height() / 2);
  ClickAt(arrows, {5, 3});
  ClickAt(arrows, {5, 3});
  EXPECT_EQ(dialog.width.GetText(), "10.00");
  ClickAt(arrows, {5, arrows->height() - 3.0});
  Press(box, Qt::Key_Down);
  EXPECT_THAT(dialog.TakeLog(), ElementsAre("10.00", "10.00", "9.90", "9.80"));
  dialog.width.SetText("");
  Press(box, Qt::Key_Up);
  EXPECT_EQ(dialog.width.GetText(), "");
}

TEST(Controls, AMeasureTakesAnyUnit) {
  Controls dialog;
  CZR_ControlEditBoxMeasure& box = dialog.measure;
  box.SetDouble(1.5, 2);
  EXPECT_EQ(box.GetText(), "1.50 in");
  const auto type = [&](MeasureUnit unit, double before, const QString& text) {
    box.SetUnit(unit);
    box.SetDouble(before, 3);
    box.SetFocus();
    box.SelectAllText();
    Type(dialog.Find("eMea"_code), text);
    ClickAt(dialog.Find("bChk"_code), {8, 8});
    return std::string(box.GetText());
  };
  EXPECT_EQ(type(MeasureUnit::Inch, 5, "25,4mm"), "1.000 in");
  EXPECT_EQ(type(MeasureUnit::Inch, 5, "1 FT "), "12.000 in");
  EXPECT_EQ(type(MeasureUnit::Inch, 5, "127mm in"), "5.000 in") << "the number alone was typed over";
  EXPECT_EQ(type(MeasureUnit::Millimetre, 5, "1 m"), "1000.000 mm");
  EXPECT_EQ(type(MeasureUnit::Foot, 5, "12 inches"), "1.000 ft");
  EXPECT_EQ(type(MeasureUnit::Centimetre, 8, "25 %"), "2.000 cm");
  EXPECT_EQ(type(MeasureUnit::Percent, 40, "3 mm"), "40.000 %");

  using enum MeasureUnit;
  const struct {
    MeasureUnit unit;
    const char *typed, *shown;
  } kTyped[] = {
      {Inch, "1/2", "0.500 in"},
      {Inch, "1 1/2", "1.500 in"},
      {Inch, "2-3/8\"", "2.375 in"},
      {Inch, "-1 1/4 in", "-1.250 in"},
      {Inch, "3 / 4", "0.750 in"},
      {Inch, "30 millimeters", "1.181 in"},
      {Inch, "2.5 Inches", "2.500 in"},
      {Inch, "2 in.", "2.000 in"},
      {Inch, "1'", "12.000 in"},
      {Inch, "1 foot", "12.000 in"},
      {Inch, "36 points", "0.500 in"},
      {Millimetre, "2\"", "50.800 mm"},
      {Millimetre, "2''", "50.800 mm"},
      {Millimetre, "1/2 in", "12.700 mm"},
      {Millimetre, "2\u201d", "50.800 mm"},
      {Millimetre, "3 cms", "30.000 mm"},
      {Centimetre, "2 Metres", "200.000 cm"},
      {Centimetre, ",5", "0.500 cm"},
      {Percent, "60 %", "60.000 %"},
      {Percent, "7,5", "7.500 %"},
      // Refused: the length stays.
      {Inch, "abc", "5.000 in"},
      {Inch, "2*3", "5.000 in"},
      {Inch, "1/0", "5.000 in"},
      {Inch, "1/2/3", "5.000 in"},
      {Inch, "1.5 1/2", "5.000 in"},
      {Inch, "1 2", "5.000 in"},
      {Inch, "3 miles", "5.000 in"},
      {Inch, "3 inkhorns", "5.000 in"},
      {Inch, "1' 6\"", "5.000 in"},
      {Inch, "1,234.5", "5.000 in"},
      {Inch, "1e3", "5.000 in"},
      {Millimetre, "45\u00b0", "5.000 mm"},
      {None, "45\u00b0", "45.000"},
      {None, "4x", "5.000"},
      {None, "4 mm", "5.000"},
  };
  for (const auto& [unit, typed, shown] : kTyped) EXPECT_EQ(type(unit, 5, typed), shown) << typed;

  box.SetUnit(Inch);
  box.SetDouble(1, 2);
  box.SetUnit(Unit::Millimetre, true);
  EXPECT_EQ(box.GetText(), "25.40 mm");
  box.SetUnit(Unit::Centimetre);
  EXPECT_EQ(box.GetText(), "25.40 mm");
  EXPECT_DOUBLE_EQ(*box.GetDouble(), 2.54);
  box.SetText("?");
  EXPECT_EQ(box.GetText(), "?");
}

// The return that ends the typing, or a click on the button, would otherwise confirm the old value unseen.
TEST(Controls, WhatIsRefusedIsToldBesideItsBoxAndHoldsTheWindowOnce) {
  Controls dialog;
  QWidget* const window = dialog.Find("eMea"_code)->window();
  const auto notice = [window] {
    const auto* const label = window->findChild<QLabel*>("notice");
    return label && label->isVisible() ? label->text().toStdString() : "";
  };
  dialog.measure.SetDouble(5, 2);
  dialog.width.SetDouble(3, 1);
  for (const auto& [code, typed, old] :
       {std::tuple("eMea"_code, "3 miles", "5.00 in"), {"eWid"_code, "abc", "3.0"}, {"eMea"_code, "1/0", "5.00 in"}}) {
    auto* const box = static_cast<QLineEdit*>(dialog.Find(code));
    box->setFocus();
    box->selectAll();
    Type(box, typed);
    Press(box, Qt::Key_Return);
    EXPECT_EQ(box->text().toStdString(), old);
    EXPECT_THAT(notice(), testing::HasSubstr(typed));
    EXPECT_EQ(dialog.TakeLog().back(), old) << "no OK";
    Type(box, "4");
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_EQ(notice(), "");
  }
  auto* const box = static_cast<QLineEdit*>(dialog.Find("eWid"_code));
  box->selectAll();
  Type(box, "x");
  Press(box, Qt::Key_Return);
  Press(box, Qt::Key_Return);
  EXPECT_THAT(dialog.TakeLog(), testing::Contains("ok  "));
}

TEST(Controls, ADoubleClickSelectsTheWholeNumber) {
  Controls dialog;
  const auto selectAt = [&dialog](const char* text, int place) {
    dialog.width.SetFocus();
    dialog.width.SetText(text);
    auto* const edit = static_cast<QLineEdit*>(dialog.Find("eWid"_code));
    edit->setCursorPosition(place);
    const QPointF at = edit->inputMethodQuery(Qt::ImCursorRectangle).toRectF().center();
    QMouseEvent event(QEvent::MouseButtonDblClick, at, edit->mapToGlobal(at), Qt::LeftButton, Qt::LeftButton, {});
    QApplication::sendEvent(edit, &event);
    QApplication::processEvents();
    return edit->selectedText().toStdString();
  };
  EXPECT_EQ(selectAt("3.485 in", 4), "3.485");
  EXPECT_EQ(selectAt("-12,5 mm", 2), "-12,5");
  EXPECT_EQ(selectAt("3.485 in", 7), "in");
  EXPECT_EQ(selectAt("two words", 1), "two");
}

// After Tab the caret is still in a box, while the user looks at the drawing.
TEST(Controls, AnEditBoxLeavesCommandsToTheDrawingAndUndoUnlessItHasTypingToTakeBack) {
  Controls dialog;
  dialog.width.SetText("12.00 mm");
  auto* const edit = static_cast<QLineEdit*>(dialog.Find("eWid"_code));
  const auto takes = [edit](int key) {
    QKeyEvent event(QEvent::ShortcutOverride, key, Qt::ControlModifier);
    event.ignore();
    QApplication::sendEvent(edit, &event);
    return event.isAccepted();
  };
  EXPECT_FALSE(takes(Qt::Key_Z));
  EXPECT_TRUE(takes(Qt::Key_A));
  for (const int command : {Qt::Key_E, Qt::Key_K, Qt::Key_U}) EXPECT_FALSE(takes(command));
  edit->insert("5");
  EXPECT_TRUE(takes(Qt::Key_Z));
}

TEST(Controls, ButtonsAndBoxesTellOfClicksOnly) {
  Controls dialog;
  dialog.check.SetState(CZR_ControlCheckBox::Mixed);
  dialog.sticky.SetPressed(true);
  EXPECT_FALSE(dialog.check.GetCheck());
  EXPECT_TRUE(dialog.log.empty());
  const QIcon icon = static_cast<QAbstractButton*>(dialog.Find("bStk"_code))->icon();
  EXPECT_EQ(icon.pixmap(96).toImage().pixelColor(48, 48).alpha(), 255);  // named by the layout, and of any size
  for (const auto state : {CZR_ControlCheckBox::On, CZR_ControlCheckBox::Off, CZR_ControlCheckBox::On}) {
    ClickAt(dialog.Find("bChk"_code), {8, 8});
    EXPECT_EQ(dialog.check.GetState(), state);
  }
  Press(dialog.Find("bStk"_code), Qt::Key_Space);
  QKeyEvent release(QEvent::KeyRelease, Qt::Key_Space, Qt::NoModifier);
  QApplication::sendEvent(dialog.Find("bStk"_code), &release);
  EXPECT_FALSE(dialog.sticky.IsPressed());
  ClickAt(dialog.Find("rRad"_code), {8, 8});
  EXPECT_TRUE(dialog.radio.GetCheck());
  dialog.radio.SetCheck(false);
  EXPECT_FALSE(dialog.radio.GetCheck());
  EXPECT_THAT(dialog.TakeLog(), ElementsAre("bChk", "bChk", "bChk", "bStk", "rRad"));
}

TEST(Controls, TextsAreShownAsTheyAre) {
  Controls dialog;
  for (CZR_Control* const control : std::initializer_list<CZR_Control*>{&dialog.sticky, &dialog.label, &dialog.width}) {
    control->SetText("<b>Cut</b> & engrave");
    EXPECT_EQ(control->GetText(), "<b>Cut</b> & engrave");
  }
  EXPECT_EQ(static_cast<QAbstractButton*>(dialog.Find("bStk"_code))->shortcut(), QKeySequence());
  EXPECT_EQ(static_cast<QLabel*>(dialog.Find("sSta"_code))->textFormat(), Qt::PlainText);
}

TEST(Controls, ANumberThatIsTooLongForItsBoxShowsItsFirstDigits) {
  Controls dialog;
  auto* const box = static_cast<QLineEdit*>(dialog.Find("eWid"_code));
  box->clearFocus();
  dialog.width.SetText(std::string(200, '1'));
  EXPECT_EQ(box->cursorPositionAt({3, box->height() / 2}), 0);
}

TEST(Controls, AListIsChosenFromByKeyboard) {
  Controls dialog;
  dialog.list.SetItems({"Before"});
  dialog.list.SetItems({"Inches", "", "Millimetres"});
  EXPECT_EQ(dialog.list.GetCurSel(), 0);
  Press(dialog.Find("dLst"_code), Qt::Key_Down);
  EXPECT_EQ(dialog.list.GetCurSel(), 2);  // not the line
  QKeyEvent forAnotherWindow(QEvent::KeyPress, Qt::Key_I, Qt::AltModifier, "i");
  QApplication::sendEvent(dialog.Find("dLst"_code), &forAnotherWindow);
  EXPECT_EQ(dialog.list.GetCurSel(), 2);
  dialog.list.SetCurSel(-1);
  EXPECT_EQ(dialog.list.GetCurSel(), -1);
  EXPECT_THAT(dialog.TakeLog(), ElementsAre("dLst"));

  std::vector<int> painted;
  dialog.list.SetItems({" ", " ", " "});
  dialog.list.SetItemPainter(60, 12, [&](CZR_DrawContext&, int item) { painted.push_back(item); });
  dialog.list.SetCurSel(2);
  dialog.Find("dLst"_code)->grab();
  EXPECT_THAT(painted, ElementsAre(2));

  dialog.zoom.SetText("75%");
  dialog.zoom.SetItems({"50%", "100%"});
  EXPECT_EQ(dialog.zoom.GetInt(), 75);
  dialog.zoom.SetFocus();
  dialog.zoom.SelectAllText();
  Type(dialog.Find("dZom"_code), "150%");
  Press(dialog.Find("dZom"_code), Qt::Key_Return);
  EXPECT_EQ(dialog.zoom.GetInt(), 150);
  EXPECT_EQ(dialog.TakeLog().front(), "150%");
}

TEST(Controls, SlidersSteppersAndBars) {
  Controls dialog;
  dialog.slider.SetRange(10, 20);
  dialog.slider.SetPos(25);
  EXPECT_EQ(dialog.slider.GetPos(), 20);
  Press(dialog.Find("sSld"_code), Qt::Key_Left);
  EXPECT_EQ(dialog.slider.GetPos(), 19);
  ClickAt(dialog.Find("sStp"_code), {5, 3});
  EXPECT_EQ(dialog.stepper.GetStep(), 1);
  ClickAt(dialog.Find("sStp"_code), {5, dialog.Find("sStp"_code)->height() - 3.0});
  EXPECT_EQ(dialog.stepper.GetStep(), -1);
  dialog.stepper.SetFocus();
  Turn(dialog.Find("sSld"_code), 120);  // on the way to something else
  EXPECT_EQ(dialog.slider.GetPos(), 19);
  dialog.slider.SetFocus();
  Turn(dialog.Find("sSld"_code), 120);
  EXPECT_EQ(dialog.slider.GetPos(), 20);
  EXPECT_THAT(dialog.TakeLog(), ElementsAre("sSld", "sStp", "sStp", "sSld"));
  dialog.bar.SetRange(0, 250);
  dialog.bar.SetValue(99);
  dialog.bar.StepUp();
  EXPECT_EQ(dialog.bar.GetValue(), 100);
  dialog.bar.SetRange(0, 1L << 40);
  dialog.bar.SetValue(1L << 41);
  EXPECT_EQ(dialog.bar.GetValue(), 1L << 40);
  EXPECT_EQ(dialog.Find("pbCt"_code)->property("text"), "100%");
  dialog.split.SetPos(120);
  EXPECT_EQ(dialog.split.GetPos(), 120);
}

TEST(Controls, TabsAndSegments) {
  Controls dialog;
  Page first, second;
  int told = 0;
  dialog.tabs.m_OnPage.Add([&](CZR_ControlTab&) { ++told; });
  EXPECT_EQ(dialog.tabs.AddTab(first, ZR_FIXTURES "/Page"), 1);
  EXPECT_EQ(dialog.tabs.AddTab(second, ZR_FIXTURES "/Page"), 2);
  EXPECT_EQ(dialog.tabs.GetSelectedTab(), 1);
  EXPECT_TRUE(second.name.IsVisible());
  dialog.tabs.SelectTab(0);
  QTabBar* const bar = dialog.Find("tTab"_code)->findChild<QTabBar*>();
  ClickAt(bar, QRectF(bar->tabRect(1)).center());
  EXPECT_EQ(dialog.tabs.GetSelectedTab(), 1);
  EXPECT_EQ(told, 2);
  dialog.tabs.RemoveTab(0);
  EXPECT_EQ(dialog.tabs.GetTabCount(), 1);

  EXPECT_EQ(dialog.segments.GetSelectedSegment(), -1);
  dialog.segments.SelectSegment(0);
  Click(dialog.Find("sSeg"_code)->findChild<QAbstractButton*>("segment2"));
  EXPECT_EQ(dialog.segments.GetSelectedSegment(), 2);
  EXPECT_THAT(dialog.TakeLog(), ElementsAre("tTab", "sSeg"));
}

TEST(Controls, AListViewShowsItsRows) {
  Controls dialog;
  std::vector<int> deleted;
  dialog.table.m_OnDeleteKey.Add([&](int row) { deleted.push_back(row); });
  dialog.table.SetColumns({{"Name", 80}, {"Done", 80}});
  dialog.table.SetRows({{.cells = {{.text = "a", .check = false}, {.progress = 5}}, .value = 1},
                        {.cells = {{.text = "b"}, {.text = "-"}}, .value = 2},
                        {.cells = {{.text = "c"}}, .value = 3}});
  auto* const view = static_cast<QTreeView*>(dialog.Find("lTab"_code));
  const auto row = [&](int at) { return QRectF(view->visualRect(view->model()->index(at, 0))); };
  ClickAt(view->viewport(), row(1).center());
  EXPECT_EQ(dialog.table.GetSelectedItem(), 1);
  Press(view, Qt::Key_Down);
  Press(view, Qt::Key_Delete);
  EXPECT_THAT(deleted, ElementsAre(2));
  ClickAt(view->viewport(), row(0).topLeft() + QPointF(9, row(0).height() / 2));
  EXPECT_EQ(dialog.table.GetRow(0)->cells[0].check, true);
  EXPECT_TRUE(dialog.table.SetCell(0, 1, {.progress = 50}));
  EXPECT_FALSE(dialog.table.SetCell(2, 2, {}));
  const auto swatch = std::make_shared<CZR_Image>(12, 12, 24);
  swatch->FillColor(CZR_Color(1.0, 0.0, 0.0));
  EXPECT_TRUE(dialog.table.SetCell(2, 1, {.picture = swatch}));  // the row came without that cell
  const QRect cell = view->visualRect(view->model()->index(2, 1));
  EXPECT_EQ(view->viewport()->grab(cell).toImage().pixelColor(9, cell.height() / 2), QColor(Qt::red));
  dialog.TakeLog();
  for (const bool hearsEachClick : {false, true}) {
    dialog.table.hearsEachClick = hearsEachClick;
    for (int i = 0; i < 2; ++i) ClickAt(view->viewport(), row(hearsEachClick).center());
  }
  EXPECT_THAT(dialog.TakeLog(), ElementsAre("lTab", "lTab", "lTab")) << "one, and then two";
  dialog.table.SelectRow(2);
  dialog.table.SetRows({{.cells = {{.text = "d"}}}, {.cells = {{.text = "e"}}}, {.cells = {{.text = "f"}}}});
  EXPECT_EQ(dialog.table.GetSelectedItem(), 2);
  dialog.table.DeleteRow(2);
  EXPECT_EQ(dialog.table.GetRow(2), nullptr);
  EXPECT_TRUE(dialog.log.empty());
}

TEST(Controls, ATreeOpensWhatHidesAnItem) {
  Controls dialog;
  const long folder = dialog.tree.InsertItem({.text = "Folder", .value = 7});
  const long inner = dialog.tree.InsertItem({.text = "Inner"}, folder);
  const long leaf = dialog.tree.InsertItem({.text = "Leaf"}, inner);
  const long last = dialog.tree.InsertItem({.text = "Last"});
  dialog.tree.SelectItem(leaf);
  EXPECT_THAT(dialog.tree.opened, testing::UnorderedElementsAre(folder, inner));
  EXPECT_EQ(dialog.tree.GetSelectedItem(), leaf);
  Press(dialog.Find("tTre"_code), Qt::Key_Down);
  EXPECT_EQ(dialog.tree.selected, last);
  EXPECT_THAT(dialog.tree.GetChildren(), ElementsAre(folder, last));
  EXPECT_EQ(dialog.tree.GetItem(folder)->value, 7u);
  EXPECT_TRUE(dialog.tree.DeleteItem(folder));
  EXPECT_FALSE(dialog.tree.GetItem(leaf));
  dialog.tree.DeleteAllItems();
  EXPECT_EQ(dialog.tree.InsertItem({.text = "Anew"}), 1);
}

TEST(Controls, ALinkIsClickedByKeyboard) {
  Controls dialog;
  int clicks = 0;
  dialog.link.m_OnClick.Add([&](CZR_ControlStaticLink&) { ++clicks; });
  EXPECT_EQ(dialog.link.GetText(), "More & more");
  dialog.link.SetFocus();
  Press(dialog.Find("lUrl"_code), Qt::Key_Tab);
  Press(dialog.Find("lUrl"_code), Qt::Key_Return);
  EXPECT_EQ(clicks, 1);
}
