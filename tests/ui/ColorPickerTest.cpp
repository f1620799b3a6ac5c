#include <gtest/gtest.h>

#include <QComboBox>
#include <QTabWidget>

#include "core/files/VyrnAppFolders.h"
#include "tests/ui/Modal.h"
#include "ui/color/ColorPickerDialog.h"
#include "ui/color/ControlColorButton.h"
#include "ui/windows/VyrnRenameDialog.h"

namespace {

void ChooseMode(QWidget* picker, int mode) {
  auto* const list = static_cast<QComboBox*>(FindShown(picker, "mMod"_code));
  list->setCurrentIndex(mode);
  emit list->activated(mode);
}

TEST(ColorPicker, GivesWhatWasPicked) {
  CZR_Color inks;
  inks.SetColorMode(CZR_Color::kCmyk);
  inks.SetCMYK(0, 0, 0, 1);
  const unsigned start = inks.GetPacked() & 0xFFFFFF;
  const auto enter = [](Code box, const char* text) { return [=](QWidget* w) { Enter(FindShown(w, box), text); }; };
  const auto keys = [](Code first, std::vector<int> hits) {
    return [=](QWidget* w) {
      FindShown(w, first)->setFocus();
      for (const int key : hits) Press(w->focusWidget(), key);
    };
  };
  const struct {
    const char* how;
    std::function<void(QWidget*)> act;
    unsigned picked;
  } cases[] = {
      {"another mode alone", [](QWidget* w) { ChooseMode(w, 1); }, start},
      {"hex", enter("eHex"_code, "#FF8000"), 0x0080FF},
      {"no hex", enter("eHex"_code, "12 monkeys"), start},
      {"too much", enter("eCoC"_code, "99999999999"), start | 0xFF},
      {"nothing", enter("eCoC"_code, ""), start},
      {"a basic colour", [](QWidget* w) { Click(FindShown(w, "uB11"_code)); }, 0xFF8000},
      {"by keys, past the bar and along the edge",
       keys("uCmp"_code, {Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Up, Qt::Key_Down, Qt::Key_Down, Qt::Key_Right,
                          Qt::Key_Right, Qt::Key_Right, Qt::Key_Space}),
       0xFF00FF},
      {"one Tab leaves the basic colours, for the colour that was",
       keys("uBc1"_code, {Qt::Key_Right, Qt::Key_Space, Qt::Key_Tab, Qt::Key_Space}), start},
      {"the map by keys",
       keys("uBc1"_code, {Qt::Key_Right, Qt::Key_Space, Qt::Key_Backtab, Qt::Key_Backtab, Qt::Key_Down, Qt::Key_Right}),
       0x0000FC},
      {"the hue outlasts grey",
       [&](QWidget* w) {
         ChooseMode(w, 1);
         for (const auto& [box, text] :
              {std::pair{"eCoM"_code, "0"}, {"eCoC"_code, "120"}, {"eCoY"_code, "100"}, {"eCoM"_code, "100"}})
           enter(box, text)(w);
       },
       0x00FF00},
      {"inks",
       [&](QWidget* w) {
         ChooseMode(w, 0);
         enter("eCoK"_code, "0")(w);
         enter("eCoM"_code, "100")(w);
       },
       0x8C00EC},
      {"bar and map",
       [](QWidget* w) {
         Click(FindShown(w, "uCbr"_code));
         ClickAt(FindShown(w, "uCmp"_code), {5000, -20});
       },
       0xFFFF00},
      {"a palette",
       [](QWidget* w) {
         static_cast<QTabWidget*>(FindShown(w, "tbPf"_code))->setCurrentIndex(1);
         ClickAt(FindShown(w, "uCpl"_code), {30, 10});
       },
       0xEBFBFF},
      {"a palette by keys",
       [&](QWidget* w) {
         static_cast<QTabWidget*>(FindShown(w, "tbPf"_code))->setCurrentIndex(1);
         keys("uCpl"_code, {Qt::Key_Right, Qt::Key_Space})(w);
       },
       0xEBFBFF},
  };
  for (const auto& [how, act, picked] : cases) {
    InNextDialog(act, "ok  "_code);
    EXPECT_EQ(ZR_PickColor(inks).value().GetPacked() & 0xFFFFFF, picked) << how;
  }
}

TEST(ColorPicker, MixedColorsStayUntilOneIsChosen) {
  const CZR_Color red(StandardColor::Red);
  int tried = 0;
  const ColorPicking how{.tried = [&](const CZR_Color&) { ++tried; }, .isMixed = true};
  InNextDialog([](QWidget* w) { ChooseMode(w, 1); }, "ok  "_code);
  EXPECT_FALSE(ZR_PickColor(red, how));
  EXPECT_EQ(tried, 0);
  InNextDialog([](QWidget* w) { Click(FindShown(w, "uBc2"_code)); }, "ok  "_code);
  EXPECT_EQ(ZR_PickColor(red, how), red) << "also the one with which it began";
  EXPECT_EQ(tried, 1);
}

TEST(ColorPicker, LeavesFreeWhatShowsTheColor) {
  const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
  for (const QPoint at :
       {screen.topLeft(), screen.topRight() - QPoint(48, 0), QPoint(screen.right() - 48, screen.center().y()),
        QPoint(0, screen.center().y()), screen.bottomLeft() - QPoint(0, 24), screen.bottomRight() - QPoint(48, 24)}) {
    const QRect swatch(at, QSize(48, 24));
    InNextDialog(
        [&](QWidget* w) {
          EXPECT_FALSE(w->geometry().intersects(swatch)) << at.x() << " " << at.y();
          EXPECT_TRUE(screen.contains(w->geometry())) << at.x() << " " << at.y();
        },
        "not!"_code);
    ZR_PickColor({}, {.beside = CZR_Rect{at.x(), at.y(), at.x() + 48, at.y() + 24}});
  }
}

TEST(ColorPicker, KeepsCustomColorsThoughItIsCancelled) {
  GetAppFolders().CreateFolders();
  ZR_ProjectColors() = [] { return std::vector{CZR_Color(0xFFFFFFu), CZR_Color(0x3A2BDAu)}; };
  InNextDialog(
      [](QWidget* w) {
        for (const Code code : {"uC12"_code, "uBc2"_code, "bCus"_code}) Click(FindShown(w, code));
      },
      "not!"_code);
  EXPECT_FALSE(ZR_PickColor({}));
  const CZR_Path file = CZR_Path().SetInFolder("ColorPicker.dat", GetAppFolders()[AppFolder::Prefs]);
  EXPECT_EQ(ZR_LoadCustomColours(file)[11], CZR_Color(StandardColor::Red));

  // The project's are only shown, where a box is free.
  EXPECT_TRUE(ZR_LoadCustomColours(file)[0].IsWhite());
  InNextDialog([](QWidget* w) { Click(FindShown(w, "uC01"_code)); }, "ok  "_code);
  EXPECT_EQ(ZR_PickColor({}), CZR_Color(0x3A2BDAu));
  ZR_ProjectColors() = nullptr;
}

TEST(RenameDialog, StaysOpenUntilTheNameIsAccepted) {
  InNextDialog(
      [](QWidget* w) {
        Click(FindShown(w, "ok  "_code));
        Enter(FindShown(w, "eNam"_code), "Free");
      },
      "ok  "_code);
  EXPECT_EQ(
      CZR_VyrnRenameDialog::Ask({.name = "Taken", .accepts = [](const CZR_String& name) { return name != "Taken"; }}),
      "Free");
}

}  // namespace
