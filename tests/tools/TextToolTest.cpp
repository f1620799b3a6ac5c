// Typing on the mat with the keys and the mouse.
#include <QInputMethodEvent>

#include "core/platform/Clipboard.h"
#include "document/DocumentHooks.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnPierceSettings.h"
#include "tests/text/Letters.h"
#include "tests/tools/ToolWindow.h"
#include "text/SelectionText.h"
#include "text/TextItems.h"
#include "tools/VyrnToolUI_Text.h"

namespace {

class TextTool : public testing::Test, public ToolWindow {
 protected:
  TextTool() {
    ZR_DocumentHooks().textItem = ZR_MakeTextItem;
    ZR_NextTextStyle() = CZR_VyrnTextStyle({.font = InstalledFont()});
    mat.Refresh();
  }

  CZR_VyrnObjectGroupText& Text() { return *ZR_GetSingleText(GetSelection()); }
  bool Ask(Code command) { return mat.GetCurrentTool()->OnCommand(command); }
  void Keys(const QString& keys) {
    for (const QChar key : keys)
      Type(key == '\n' ? int(Qt::Key_Return) : key == '\b' ? int(Qt::Key_Backspace) : key.toUpper().unicode(), key);
  }
  // Within the letter, nearer to its start or its end.
  Point In(std::size_t letter, double along) {
    const auto [a, b, c, d] = Text().GetLetter(letter).GetHiliteBox();
    return ((a + d) * (1 - along) + (b + c) * along) * (0.5 / 96);
  }
};

}  // namespace

TEST_F(TextTool, EachKindIsTypedAndTakenUpAgainByADoubleClick) {
  AddRectangle({2, 8, 10, 11});
  const std::pair<TextKind, Point> starts[] = {{TextKind::Straight, {1, 2}},
                                               {TextKind::Vertical, {11, 1}},
                                               {TextKind::OnPath, {3, 8}},
                                               {TextKind::Arch, {5, 4}}};
  for (const auto& [kind, at] : starts) {
    SCOPED_TRACE(int(kind));
    SelectTool(ZR_GetTextTool(kind));
    Click(at);
    Keys("Htx");  // the shortcuts of tools are letters now
    Type(Qt::Key_Backspace);
    Type(Qt::Key_Left);
    QInputMethodEvent composed;
    composed.setCommitString("é😀");
    QApplication::sendEvent(&GetWidget(), &composed);
    ASSERT_TRUE(ZR_GetSingleText(GetSelection()));
    EXPECT_EQ(Text().GetText(), u"Hé\xFFFDt");
    EXPECT_EQ(Text().GetTextKind(), kind);
    EXPECT_TRUE(mat.GetTextCaret().IsShown());

    const Point h = Text().GetLetter(0).GetBounds().Center() * (1.0 / 96);
    Type(Qt::Key_Escape);
    EXPECT_EQ(mat.GetTools().GetInfo()->id, 0);
    EXPECT_FALSE(mat.GetTextCaret().IsShown());
    GetSelection().Clear();
    Mouse(QEvent::MouseButtonDblClick, h);
    Release(h);
    ASSERT_EQ(mat.GetTools().GetInfo()->id, ZR_GetTextTool(kind));
    Keys("new");
    EXPECT_EQ(Text().GetText(), u"new\xFFFDt");
  }
  EXPECT_EQ(CountObjects(), 4u);
}

// The name over a badge, which would hang down on the right.
TEST_F(TextTool, ATextOnAnArchGrowsToBothSidesUnlessItIsAligned) {
  for (const auto& [justify, share, y] : {std::tuple(Justify::Left, 0.5, 4.), {Justify::Right, 1., 9.}}) {
    SelectTool(ZR_GetTextTool(TextKind::Arch));
    GetSelection().Clear();
    ZR_SetTextSetting(&GetPage(), TextSetting::Justify, double(justify));
    Click({5, y});
    Keys("HHHHH");
    const CZR_DoubleRect box = Text().GetBounds();
    EXPECT_NEAR(box.left + box.Width() * share, 5 * 96, 0.1 * 96);  // the first letter's bearing
    Type(Qt::Key_Escape);
  }
}

// Ingredients on a box: mostly one hits the holes of the letters, or the gaps between them.
TEST_F(TextTool, ASmallTextIsMeantAndNotThePanelThatItLiesOn) {
  CZR_VyrnObject& panel = AddRectangle({1, 1, 6, 5});
  panel.SetFillType(FillType::Color);
  ZR_NextTextStyle().size = 0.2;
  SelectTool(2);
  Click({2, 3});
  Keys("ooo");
  CZR_VyrnObject& text = Text();
  const Point hole = text.GetChild(1)->GetBounds().Center() * (1.0 / 96), gap = In(1, 0);
  Type(Qt::Key_Escape);
  for (const Point at : {hole, gap, Point{4, 4}}) {
    Click({9, 9});
    Click(at);
    EXPECT_EQ(GetSelection().GetSingle(), at.x == 4 ? &panel : &text);
  }
  Mouse(QEvent::MouseButtonDblClick, hole);  // though the panel is selected
  Release(hole);
  EXPECT_EQ(ZR_GetSingleText(GetSelection()), &text);
  EXPECT_EQ(mat.GetTools().GetInfo()->id, ZR_GetTextTool(TextKind::Straight));
}

TEST_F(TextTool, LettersOfATurnedTextInAMovedGroupAreSelectedAndGoThroughTheClipboard) {
  SelectTool(2);
  Click({2, 3});
  Keys("abcde\nfghij");
  SelectTool(0);
  ZR_Rotate(Text(), 130);
  CZR_VyrnObject& group = *GetPage().AddObject(std::make_unique<CZR_VyrnObjectGroup>());
  CZR_VyrnObject& text = *group.AddChild(GetPage().GetRoot().RemoveChild(Text()));
  group.SetPosition(5, 5);
  GetSelection().Clear();
  GetSelection().Add(text);
  const Point from = In(1, 0.2), to = In(7, 0.8);
  GetSelection().Clear();

  SelectTool(3);  // hands over to the tool of its kind
  Drag(from, to);
  ASSERT_EQ(ZR_GetSingleText(GetSelection()), &text);
  EXPECT_TRUE(Ask("cut "_code));
  EXPECT_EQ(ZR_Clipboard().GetText(), "bcde\nfg");
  Type(Qt::Key_Right);
  EXPECT_TRUE(Ask("cut "_code));  // without selected letters: neither they nor the text
  EXPECT_TRUE(Ask("past"_code));
  EXPECT_EQ(Text().GetText(), u"ahbcde\nfgij");
  Type(Qt::Key_Up);
  Type(Qt::Key_Up);  // past the first line
  Type(Qt::Key_Delete);
  EXPECT_EQ(Text().GetText(), u"hbcde\nfgij");
}

TEST_F(TextTool, LettersAreSelectedWithTheKeysAlone) {
  SelectTool(2);
  Click({2, 3});
  Keys("abcde\nfghij");
  const auto press = [this](std::initializer_list<int> keys) {
    for (const int key : keys) Type(key, {}, Qt::ShiftModifier);
    return Text().GetText(Text().GetSelection());
  };
  EXPECT_EQ(press({Qt::Key_Left, Qt::Key_Left}), u"ij");
  EXPECT_EQ(press({Qt::Key_Right}), u"j");
  EXPECT_EQ(press({Qt::Key_Home}), u"fghij");
  EXPECT_EQ(press({Qt::Key_Up, Qt::Key_End}), u"\nfghij");
  Type(Qt::Key_Right);
  EXPECT_EQ(Text().GetSelection().GetCount(), 0u);
  EXPECT_EQ(press({Qt::Key_Left}), u"j");
  Keys("x");
  EXPECT_EQ(Text().GetText(), u"abcde\nfghix");
}

TEST_F(TextTool, WithCtrlTheCaretGoesByWords) {
  SelectTool(2);
  Click({2, 3});
  Keys("one two\nthree");
  const auto press = [this](int key) {
    Type(key, {}, Qt::ControlModifier);
    return Text().GetCursor().caret;
  };
  EXPECT_EQ(press(Qt::Key_Left), 8u);
  EXPECT_EQ(press(Qt::Key_Left), 4u);
  EXPECT_EQ(press(Qt::Key_Right), 8u);
  EXPECT_EQ(press(Qt::Key_Home), 0u);
  EXPECT_EQ(press(Qt::Key_End), 13u);
  press(Qt::Key_Backspace);
  EXPECT_EQ(Text().GetText(), u"one two\n");

  GetPage().GetDocument().toolData.tool = 2;
  for (const int key : {Qt::Key_Left, Qt::Key_Backspace}) {
    for (const auto& [held, with] :
         {std::pair(Qt::Key_Control, Qt::ShiftModifier), {Qt::Key_Shift, Qt::ControlModifier}}) {
      QKeyEvent event(QEvent::KeyPress, held, with);
      QApplication::sendEvent(&GetWidget(), &event);
    }
    Type(key, {}, Qt::ControlModifier | Qt::ShiftModifier);
  }
  EXPECT_EQ(Text().GetText(), u"one ") << "they are for the letters, not for the whole text";
}

TEST_F(TextTool, AClickOnLettersMeansThemBelowTheEmptyRoomOfAnotherLine) {
  const auto add = [this](const char* letters, double size, Point at) -> CZR_VyrnObject& {
    CZR_VyrnObject& text = *GetPage().AddObject(ZR_MakeText(letters, {InstalledFont(), size}, TextKind::Straight));
    ZR_Move(text, at.x, at.y);
    return text;
  };
  CZR_VyrnObject& name = add("HH", 0.5, {1, 2});
  CZR_VyrnObject& number = add("5", 3, {1, 4.35});
  ASSERT_TRUE(ZR_AsTextObject(&number)->FindPlaceAt(name.GetBounds().Center()));
  ASSERT_GT(number.GetBounds().top, name.GetBounds().bottom);
  const Point onName = name.GetBounds().Center() * (1. / 96), onNumber = number.GetBounds().Center() * (1. / 96);
  const Point beside{onNumber.x, (name.GetBounds().bottom + number.GetBounds().top) / 192};
  SelectTool(2);
  for (const auto& [at, text] : {std::pair(onName, &name), {onNumber, &number}, {onName, &name}, {beside, &number}}) {
    Click(at);
    EXPECT_EQ(GetSelection().GetSingle(), text);
  }
}

TEST_F(TextTool, SettingsChosenWhileTypingAreForTheMarkedLettersOrAll) {
  SelectTool(2);
  Click({2, 3});
  Keys("abc");
  ZR_SetTextSetting(&GetPage(), TextSetting::Size, 0.5);
  Keys("d");
  Type(Qt::Key_Left, {}, Qt::ShiftModifier);
  ZR_SetTextSetting(&GetPage(), TextSetting::Size, 2);
  std::vector<double> sizes;
  for (const CZR_VyrnObjectGlyph& letter : Text().GetLetters(Text().GetAll()))
    sizes.push_back(letter.GetLetterStyle().size);
  EXPECT_EQ(sizes, std::vector({0.5, 0.5, 0.5, 2.}));
}

// Names on tags are deleted before others are typed: white on a coloured tag, and cut as the others.
TEST_F(TextTool, ATextThatIsEmptiedGoesOnInItsLook) {
  const auto preset = std::make_shared<CZR_VyrnCutMaterialPreset>();
  SelectTool(2);
  Click({2, 3});
  Keys("ab");
  Text().SetFillColor(CZR_Color(0xFFFFFFu));
  Text().SetStrokeType(StrokeType::None);
  Text().Set(Attributes::CutPreset, preset);
  Text().SetEffect(std::make_shared<const CZR_VyrnPierceSettings>(0.1));
  for (const char* keys : {"\b\bc", "\b\bde"}) {
    Keys(keys);
    EXPECT_EQ(Text().GetFillColor().value, CZR_Color(0xFFFFFFu));
    EXPECT_EQ(Text().GetStrokeType().value, StrokeType::None);
    EXPECT_EQ(Text().Get(Attributes::CutPreset).value, preset);
  }
  EXPECT_EQ(Text().GetText(), u"de");
  Text().SetEffect(nullptr);
  EXPECT_FALSE(GetSelection().GetCommonEffect(typeid(CZR_VyrnPierceSettings)).value) << "its letters have none";
}

TEST_F(TextTool, NothingIsLeftOfATextWithoutLetters) {
  AddRectangle({2, 8, 10, 11});
  for (const int tool : {2, 4}) {
    for (const char* keys : {"a\b", " \n"}) {
      SelectTool(tool);
      Click({3, tool == 4 ? 8.0 : 2.0});
      Keys(keys);
      SelectTool(0);
      ASSERT_EQ(CountObjects(), 1u) << tool;
      EXPECT_FALSE(GetObject(0).IsGroup());
    }
  }
}
