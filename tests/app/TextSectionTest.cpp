// The Text section of the side bar, and the font menu.
#include <QComboBox>
#include <QMenu>
#include <QMenuBar>

#include "app/VyrnWorkspaceDialog.h"
#include "core/settings/groups/GeneralSettings.h"
#include "document/DocumentHooks.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/UndoManager.h"
#include "project/ProjectPageCodec.h"
#include "tests/KeptSettings.h"
#include "tests/text/Letters.h"
#include "tests/ui/Modal.h"
#include "text/SelectionText.h"
#include "text/TextItems.h"
#include "text/VyrnFontList.h"

namespace {

class TextSection : public testing::Test {
 protected:
  TextSection() {
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    ZR_DocumentHooks().textItem = ZR_MakeTextItem;
    ZR_FontList().Load({});
    EXPECT_TRUE(window.Open());
    window.NewDocument();
    window.GetSideBar().ShowSection(Panel::Text);
    for (const double size : {1.0, 0.5}) {
      Page().AddObject(ZR_MakeText("abcde\nfg", {.font = InstalledFont(), .size = size}, TextKind::Straight));
    }
  }
  CZR_VyrnPage& Page() { return *window.GetCurrentPage(); }
  CZR_VyrnObjectGroupText& Text(std::size_t index) { return *ZR_AsTextObject(Page().GetRoot().GetChild(index)); }
  QWidget* Control(Code code) {
    RunPosted();
    return FindShown(window.GetNative().GetWidget(), code);
  }
  void Use(Code code, const QString& value) {
    QWidget* const control = Control(code);
    ASSERT_TRUE(control);
    if (auto* const list = qobject_cast<QComboBox*>(control)) {
      list->setCurrentText(value);
      return list->activated(list->currentIndex());
    }
    value.isEmpty() ? Click(control) : Enter(control, value);
  }
  void Select(std::size_t texts, bool threeLetters) {
    Page().GetSelection().Clear();
    for (std::size_t i = 0; i < texts; ++i) Page().GetSelection().Add(Text(i));
    Page().GetSelection().textEditActive = threeLetters;
    Text(0).SetCursor({1, threeLetters ? 4u : 1u});
    ZR_GatherTextStyle(Page().GetSelection());
    window.Changed(Change::Selection);
  }

  CZR_VyrnWorkspaceDialog window;
};

}  // namespace

// A label that is made again next month with another name.
TEST_F(TextSection, ANameStaysWhereItWasAlignedOnItsTag) {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->GetPathList().AddRect({100, 100, 900, 300});
  CZR_VyrnObject& tag = *Page().AddObject(std::move(shape));
  CZR_VyrnObject& name = *Page().AddObject(ZR_MakeText("Anna", {.font = InstalledFont()}, TextKind::Straight));
  const auto preferences = KeepSettings();
  window.OnCommand("mOlS"_code);
  for (const auto& [command, share] : {std::pair("mOlH"_code, 0.5), {"mOlR"_code, 1.}, {"mOlL"_code, 0.}}) {
    Page().GetSelection().Clear();
    for (CZR_VyrnObject* const each : {&tag, &name, Page().GetRoot().GetChild(0)}) Page().GetSelection().Add(*each);
    window.OnCommand(command);
    EXPECT_EQ(Text(0).GetSettings().justify, Justify::Left) << "of several lines";
    Page().GetSelection().Clear();
    Page().GetSelection().Add(name);
    for (const char* const next : {"Maximilian", "Bo"}) {
      ZR_ReplaceSelectedText(Page(), next, TextKind::Straight);
      const CZR_DoubleRect box = name.GetBounds(), on = tag.GetBounds();
      EXPECT_NEAR(std::lerp(box.left, box.right, share), std::lerp(on.left, on.right, share), 10) << next;
    }
  }
}

TEST_F(TextSection, EachControlChangesWhatIsSelectedInOneStep) {
  using Style = const CZR_VyrnTextStyle&;
  const struct {
    Code control;
    const char* value;  // none: it is clicked
    bool (*has)(Style);
    bool isOfLetters = true;
  } cases[] = {
      {"mTfn"_code, "Liberation Serif", [](Style s) { return s.font.GetName() == "Liberation Serif"; }},
      {"bTbl"_code, "", [](Style s) { return s.font.bold; }},
      {"bTit"_code, "", [](Style s) { return s.font.italic; }},
      {"eTsz"_code, "2", [](Style s) { return s.size == 2; }},
      {"mTfz"_code, "Fixed Height", [](Style s) { return s.fixedSize == FixedSize::Height; }},
      {"eTwd"_code, "150", [](Style s) { return s.width == 1.5; }},
      {"eTtk"_code, "50", [](Style s) { return s.tracking == 0.5; }},
      {"eTvo"_code, "-0.25", [](Style s) { return s.vOffset == -0.25; }},
      {"eTra"_code, "30", [](Style s) { return s.rotate == 30 && s.skew == 30; }},
      {"eLed"_code, "-0.125", [](Style s) { return s.lineSpacing == -0.125; }, false},
      {"bJsc"_code, "", [](Style s) { return s.justify == Justify::Center; }, false},
      {"bJsr"_code, "", [](Style s) { return s.justify == Justify::Right; }, false},
  };
  const std::string before = ZR_ReportDocument(*window.GetDocument());
  for (const auto& [texts, threeLetters] : {std::pair(1u, true), {1u, false}, {2u, false}}) {
    for (const auto& [control, value, has, isOfLetters] : cases) {
      SCOPED_TRACE(testing::Message() << ZR_CodeText(control) << " " << texts << " " << threeLetters);
      Select(texts, threeLetters);
      Use(control, value);
      for (const std::size_t text : {0, 1}) {
        for (std::size_t i = 0; i < 8; ++i) {
          const bool isMeant = text < texts && (!threeLetters || !isOfLetters || (i >= 1 && i < 4));
          ASSERT_EQ(has(CZR_VyrnTextStyle(Text(text).GetLetter(i).GetLetterStyle(), Text(text).GetSettings())),
                    isMeant);
        }
      }
      window.GetDocument()->GetUndoManager().Undo();
      ASSERT_EQ(ZR_ReportDocument(*window.GetDocument()), before);
    }
  }
}

// Also of a text that was stretched, and for what is typed into it.
TEST_F(TextSection, ShowsTheSizeThatIsSeen) {
  ZR_SetSize(Text(0), Text(0).GetWidth() * 3, Text(0).GetHeight() * 3);
  ZR_Rotate(Text(0), 30);
  Select(1, false);
  EXPECT_EQ(ZR_LineOf(Control("eTsz"_code))->text(), "3.00 in");
  Use("eTsz"_code, "0.5");
  Select(2, false);
  EXPECT_EQ(ZR_LineOf(Control("eTsz"_code))->text(), "0.50 in");
  Select(1, false);
  ZR_TypeText(Page(), "a", TextKind::Straight);
  EXPECT_NEAR(Text(0).GetLetter(1).GetLetterStyle().size, 0.5 / 3, 1e-5);
}

TEST_F(TextSection, ChangesTheTextsOfGroups) {
  CZR_VyrnObject& group = *Page().AddObject(std::make_unique<CZR_VyrnObjectGroup>());
  for (int i = 0; i < 2; ++i) group.AddChild(Page().GetRoot().RemoveChild(Text(0)));
  Page().GetSelection().Add(group);
  Use("eTsz"_code, "2");
  Use("bJsc"_code, "");
  for (const ObjectPtr& member : group.GetChildren()) {
    const CZR_VyrnObjectGroupText& text = *ZR_AsTextObject(member.get());
    EXPECT_EQ(text.GetLetter(0).GetLetterStyle().size, 2);
    EXPECT_EQ(text.GetSettings().justify, Justify::Center);
  }
}

TEST_F(TextSection, ShowsWhatTextsShareAndRefusesNoWidth) {
  Text(1).Restyle({0, 1}, [](LetterStyle& style) { style.fixedSize = FixedSize::Height; });
  Select(2, false);
  EXPECT_EQ(static_cast<QComboBox*>(Control("mTfz"_code))->currentIndex(), -1);
  EXPECT_EQ(ZR_LineOf(Control("eTsz"_code))->text(), "Mixed");
  const QString width = ZR_LineOf(Control("eTwd"_code))->text();
  Use("eTwd"_code, "0");
  EXPECT_EQ(ZR_LineOf(Control("eTwd"_code))->text(), width);
  EXPECT_FALSE(Control("eTrs"_code));
  Use("eTro"_code, "Skewed");
  Use("eTrs"_code, "15");
  EXPECT_EQ(Text(1).GetLetter(0).GetLetterStyle().skew, 15);
  EXPECT_EQ(Text(1).GetLetter(0).GetLetterStyle().rotate, 0);

  Click(Control("bTfv"_code));
  for (const char* view : {"Favorites", "Fonts in Use"}) {
    Use("mTvw"_code, view);
    EXPECT_EQ(static_cast<QComboBox*>(Control("mTfn"_code))->count(), 1) << view;
  }
}

TEST_F(TextSection, NamesAFontThatIsMissing) {
  Text(0).Restyle({0, 8}, [](LetterStyle& style) { style.font = {CZR_VyrnFontRef::Source::System, "Gone"}; });
  const auto shown = [this](std::size_t texts) {
    Select(texts, false);
    return static_cast<QComboBox*>(Control("mTfn"_code))->currentText();
  };
  EXPECT_EQ(shown(1), "Gone");
  EXPECT_EQ(shown(2), "") << "they have several";
}

TEST_F(TextSection, NewTextsAreRoundInTheUnitOfTheirProject) {
  const auto size = [this](Unit unit) {
    Page().GetSelection().Clear();
    window.GetDocument()->displayUnit = int(unit);
    window.Changed(Change::Selection);
    return ZR_LineOf(Control("eTsz"_code))->text();
  };
  Use("eTsz"_code, "1");
  EXPECT_EQ(size(Unit::Millimetre), "25.00 mm");
  EXPECT_EQ(size(Unit::Inch), "1.00 in");
  Use("eTsz"_code, "2");
  EXPECT_EQ(size(Unit::Millimetre), "50.80 mm") << "as it was typed";
}

TEST_F(TextSection, TheFontMenuListsEveryFontWithASample) {
  Select(1, false);
  RunPosted();
  const auto menuIn = [](const QWidget* outer, const QString& title) {
    for (const QAction* const action : outer->actions()) {
      if (action->text().remove('&') == title) return action->menu();
    }
    return static_cast<QMenu*>(nullptr);
  };
  QMenu* const fonts = menuIn(menuIn(window.GetNative().GetWidget()->findChild<QMenuBar*>(), "Text"), "Font");
  fonts->popup({0, 0});
  EXPECT_EQ(std::size_t(fonts->actions().size()), ZR_FontList().GetList().size());
  const QImage withSamples = fonts->grab().toImage();
  const std::shared_ptr<void> settings = KeepSettings();
  ZR_Settings<GeneralSettings>().show_font_menu_sample = false;
  EXPECT_NE(fonts->grab().toImage(), withSamples);
  fonts->close();
}
