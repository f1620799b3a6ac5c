// Texts on a page: typed, undone, split, saved in each version, and read from files that others have written.
#include <random>

#include "core/files/VyrnAppFolders.h"
#include "core/text/Unicode.h"
#include "document/DocumentHooks.h"
#include "document/Report.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "document/verbs/VyrnObjectClipboard.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "tests/project/Samples.h"
#include "tests/text/Letters.h"
#include "text/FontUsage.h"
#include "text/SelectionText.h"
#include "text/TextItems.h"
#include "text/TextSplit.h"

namespace {

// Holds one document, which Begin and Open replace along with its undo history. The helpers look
// up the page, the text and the history anew at each call, so a reference taken from them must not
// be used after the next Begin or Open.
class Texts : public testing::Test {
 protected:
  // The hooks and the text style are global. GoogleTest builds a new fixture for each test, so a
  // style that one test has changed does not reach the next.
  Texts() {
    ZR_InitTemporaryFolder();
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    ZR_DocumentHooks().textItem = ZR_MakeTextItem;
    ZR_TextStyle() = CZR_VyrnTextStyle({.font = InstalledFont(), .size = 0.5});
  }
  // The body runs before the members are destroyed, so the document goes when the hooks are
  // already empty.
  ~Texts() override { ZR_DocumentHooks() = {}; }

  CZR_VyrnPage& Page() { return *document->GetCurrentPage(); }
  // Needs a selection from which a single text can be found, as the result is dereferenced
  // unchecked. A test that changes the selection must leave a text in it.
  CZR_VyrnObjectGroupText& Text() { return *ZR_GetSingleText(Page().GetSelection()); }
  CZR_UndoManager_Vyrn& History() { return document->GetUndoManager(); }
  std::vector<CZR_DoubleRect> Letters() { return LettersIn(Page().GetRoot()); }
  std::string Report() const { return ZR_ReportDocument(*document); }

  // Starts over with one page and an empty history before the words are typed. A failed ASSERT
  // leaves only this function, not the test that called it.
  void Begin(TextKind kind, std::string_view words) {
    document = std::make_unique<CZR_VyrnDocument>();
    document->AddPage(std::make_unique<CZR_VyrnPage>(*document));
    document->insertionPoint = {2, 3};
    // The ellipse is selected before typing, which is how the new text gets the path that it runs
    // along.
    if (kind == TextKind::OnPath) {
      auto ellipse = std::make_unique<CZR_VyrnObjectShape>();
      ellipse->GetPathList().AddEllipse({100, 100, 700, 500});
      Page().GetSelection().Add(*Page().AddObject(std::move(ellipse)));
    }
    ASSERT_TRUE(ZR_TypeText(Page(), words, kind));
  }

  // With all that can be set, turned, in a group that is moved.
  void BeginStyled(TextKind kind, Justify justify) {
    using Line = CZR_VyrnTextJustifySettings;
    Begin(kind, "Wavy to\nall of us go");
    // The ranges exclude their end and overlap on purpose: {1, 3} and {2, 6} share letter 2, the
    // "v", which gets size, width and tracking from the first and rotation, skew and offset from
    // the second.
    Text().Restyle({1, 3}, [](LetterStyle& style) { style.size = 0.8, style.width = 1.3, style.tracking = 1.2; });
    Text().Restyle({2, 6}, [](LetterStyle& style) { style.rotate = style.skew = 20, style.vOffset = 0.1; });
    Text().Restyle({8, 9}, [](LetterStyle& style) { style.rotateType = RotateType::Skew, style.rotate = 90; });
    Text().Restyle({9, 14},
                   [](LetterStyle& style) { style.fixedSize = FixedSize::Proportional, style.font.bold = true; });
    Text().SetSettings({justify,
                        0.2,
                        {.adjustMethod = Line::CharAndWord, .widthMode = Line::Custom, .width = 6},
                        {2.5, 15, ArchType(int(justify) % 2)},
                        40});
    // For a text on a path this is the object that holds both, so the path is turned and moved
    // along with its text.
    CZR_VyrnObject& whole = *Page().GetSelection().GetSingle();
    ZR_Rotate(whole, 25);
    CZR_VyrnObject& group = *Page().AddObject(std::make_unique<CZR_VyrnObjectGroup>());
    // Ownership passes from the page to the group. The letters now stand under two transforms, the
    // turn of the text and the move of the group, and both must survive saving and splitting.
    group.AddChild(ZR_RemoveFromParent(whole));
    ZR_Move(group, 1, 0.5);
    // Text() searches the selection, so the moved object has to be in it.
    Page().GetSelection().Add(whole);
  }

  // Returns how much the reader left out, 0 if it kept everything. The first text met in the walk
  // is selected so that Text() works on the new document; later ones are passed over.
  int Open(const CZR_Path& path) {
    document = std::make_unique<CZR_VyrnDocument>();
    CZR_VyrnVyrpReader reader;
    EXPECT_TRUE(reader.Read(path, *document));
    Page().GetSelection().Clear();
    Page().GetRoot().Walk([&](CZR_VyrnObject& each) {
      if (each.IsText() && Page().GetSelection().IsEmpty()) Page().GetSelection().Add(each);
    });
    return reader.GetLeftOut();
  }
  // Writes the document, then lets the caller alter the file as text before it is written back.
  // Files with the same ending share one path, so a later Save overwrites an earlier one. The
  // checks are EXPECT because ASSERT cannot be used in a function that returns a value.
  CZR_Path Save(const std::string& ending, const std::function<void(CZR_String&)>& change = {}) {
    const CZR_Path path = CZR_Path().SetInTemporaryFolder("text." + ending);
    EXPECT_TRUE(CZR_VyrnVyrpWriter().Write(path, *document, WriteFlags::NoPreview));
    CZR_String content(ZR_AsText(*path.ReadWholeFile()));
    if (change) change(content);
    path.WriteWholeFile(content);
    return path;
  }

  std::unique_ptr<CZR_VyrnDocument> document;
};

constexpr double kRounded = 0.03;  // by a file's six digits

}  // namespace

TEST_F(Texts, StandAfterAnyEditsAsIfTypedAtOnceAndEachIsUndone) {
  const int count = std::getenv("ZR_THOROUGH") ? 500 : 40;
  // The fixed seed gives the same edits on each run, so a failure can be repeated. It is set once,
  // outside the loop, so the kinds of text get different edits.
  std::mt19937 random(15);
  for (const TextKind kind : kTextKinds) {
    ZR_TextStyle().justify = Justify::Center;
    Begin(kind, "Start");
    Page().GetSelection().textEditActive = true;
    // Entry n is the hash of the report after n edits, and entry 0 is the untouched start. Hashes
    // keep this small where whole reports would pile up.
    std::vector<std::size_t> reports{std::hash<std::string>()(Report())};
    while (reports.size() <= std::size_t(count)) {
      const std::size_t place = random() % (Text().GetLetterCount() + 1);
      // One time in four the cursor spans up to three letters, otherwise it is a caret. The span
      // may end beyond the last letter, for example when the place is already the end of the text.
      Text().SetCursor({place, place + (random() % 4 == 0 ? random() % 4 : 0)});
      const char* const words[] = {"a", "W", " ", "\n", "é", "x y\nz"};
      // Two times in three something is typed, otherwise something is deleted, in either
      // direction.
      const bool edited =
          random() % 3 ? ZR_TypeText(Page(), words[random() % 6], kind) : ZR_DeleteTextAtCursor(Page(), random() % 2);
      // An edit that changed nothing must not be counted, or the reports would no longer line up
      // with the undo steps.
      if (edited) reports.push_back(std::hash<std::string>()(Report()));
    }
    for (int step = count; step > 0; --step) {
      // With 40 edits, the first undo must lead to reports[39] and the last to reports[0].
      ASSERT_TRUE(History().Undo());
      ASSERT_EQ(std::hash<std::string>()(Report()), reports[step - 1]) << int(kind) << " undoing " << step;
    }
    for (int step = 1; step <= count; ++step) {
      ASSERT_TRUE(History().Redo());
      ASSERT_EQ(std::hash<std::string>()(Report()), reports[step]) << int(kind) << " redoing " << step;
    }
    const auto edited = Letters();
    // The text is read before Begin replaces the document that holds it, and the temporary string
    // lives until the call has ended.
    Begin(kind, ZR_Utf16ToUtf8(Text().GetText()));
    // A centred line has grown to both sides.
    if (!edited.empty()) ZR_Move(Text(), (edited[0].left - Letters()[0].left) / 96, 0);
    EXPECT_TRUE(StandAlike(Letters(), edited)) << int(kind);
  }
}

// Names that are typed over a template stay where their shirt has them, in any size.
TEST_F(Texts, KeepTheirMiddleOrTheirEndWhenTheyGrow) {
  for (const auto& [justify, share] : {std::pair(Justify::Left, 0.), {Justify::Center, 0.5}, {Justify::Right, 1.}}) {
    ZR_TextStyle().justify = justify;
    Begin(TextKind::Straight, "II");
    // The share picks the point that must stay: 0 is the left edge, 0.5 the middle and 1 the right
    // edge. Bounds from 100 to 300 with a share of 0.5 give 200.
    const auto anchor = [&] { return std::lerp(Text().GetBounds().left, Text().GetBounds().right, share); };
    const double before = anchor();
    for (const char* const name : {"HAMILTON", "I", "HI"}) {
      EXPECT_TRUE(ZR_ReplaceSelectedText(Page(), name, TextKind::Straight));
      EXPECT_NEAR(anchor(), before, 5) << name << " at " << share;  // but for the bearings of its letters
    }
    // The bearings grow with the letters, so the tolerance is wider here: size 1.5 is three times
    // the size at which the names were typed.
    for (const auto& [setting, value] : {std::pair(TextSetting::Size, 1.5), {TextSetting::Width, 1.2}}) {
      ZR_SetTextSetting(&Page(), setting, value);
      EXPECT_NEAR(anchor(), before, 12) << value << " at " << share;
    }
    ZR_ApplyFont(&Page(), InstalledFont("Liberation Mono"));
    EXPECT_NEAR(anchor(), before, 12) << share;
    // The style outlives Begin, so the next turn needs the starting font and size again.
    ZR_TextStyle() = CZR_VyrnTextStyle({.font = InstalledFont(), .size = 0.5});
  }
  ZR_TextStyle().justify = Justify::Left;
}

// In a project from before, the dash is as high as the letter: it stays a block, and the next text has a dash.
TEST_F(Texts, OfAFixedHeightStayAsTheyWereSaved) {
  const auto setTo = [this](FixedSize size) { ZR_SetTextSetting(&Page(), TextSetting::FixedSize, double(size)); };
  // A dash is so flat that raising it to the height of the "H" takes a far larger factor than the
  // "H" itself needs. More than twice the factor therefore means a block.
  const auto isBlock = [this] {
    return Text().GetLetter(1).GetFixedStretch().y > 2 * Text().GetLetter(0).GetFixedStretch().y;
  };
  Begin(TextKind::OnPath, "H-");
  setTo(FixedSize::Height);
  EXPECT_FALSE(isBlock());
  const auto letters = Letters();
  Open(Save("vyrp5"));
  // Laying out again shows that the saved numbers lead to the same places, not merely that the
  // places were read back.
  Text().Layout();
  EXPECT_TRUE(StandAlike(letters, Letters(), kRounded));

  CZR_VyrnObjectGlyph& sign = Text().GetLetter(1);
  LetterMetrics old = sign.GetMetrics();
  // Without its fixed metrics the dash is saved as a project from before would have it. The
  // reference to the sign ends with the next Open, which destroys its document.
  old.fixed = {};
  sign.Restore('-', sign.GetLetterStyle(), old);
  Text().Layout();
  Open(Save("vyrp5"));
  // A new size lays the text out again, yet must not turn the block into a dash.
  ZR_SetTextSetting(&Page(), TextSetting::Size, 1);
  EXPECT_TRUE(isBlock());
  // Only choosing the fixed height anew, by way of None, measures the dash by the present rule.
  setTo(FixedSize::None);
  setTo(FixedSize::Height);
  EXPECT_FALSE(isBlock());
}

// A key changes more than its letter where a line is stretched, a gradient spans the text, or nothing was there.
TEST_F(Texts, AreAfterUndoAsBeforeTheKey) {
  using Line = CZR_VyrnTextJustifySettings;
  // The line is stretched to a set width, so more letters in it change the room that the others
  // get.
  const auto stretch = [this] {
    Text().SetSettings({Justify::Full, 0, {.adjustMethod = Line::CharWidth, .widthMode = Line::Custom, .width = 6}});
  };
  const auto fill = [this] {
    Text().SetFillType(FillType::Gradient);
    Page().GetDocument().newLooks.texts.Get().SetFillType(FillType::Gradient);
  };
  // Deletes until a call reports that there was nothing left to delete.
  const auto empty = [this] {
    while (ZR_DeleteTextAtCursor(Page(), true)) {
    }
  };
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"stretched", stretch}, {"gradient", fill}, {"empty", empty}};
  for (const TextKind kind : kTextKinds) {
    for (const auto& [name, prepare] : cases) {
      SCOPED_TRACE(testing::Message() << int(kind) << " " << name);
      Begin(kind, "to and\nfro");
      Page().GetSelection().textEditActive = true;
      prepare();
      // Taken after the preparation, so the single undo below has to take back the typing and
      // nothing of the preparation.
      const std::string before = Report();
      const auto letters = Letters();
      ASSERT_TRUE(ZR_TypeText(Page(), "WW", kind));
      const auto typed = Letters();
      const std::string after = Report();
      ASSERT_TRUE(History().Undo());
      EXPECT_EQ(Report(), before);
      EXPECT_TRUE(StandAlike(letters, Letters()));
      ASSERT_TRUE(History().Redo());
      EXPECT_EQ(Report(), after);
      EXPECT_TRUE(StandAlike(typed, Letters()));
    }
  }
}

// The wanted words cover an insertion, a removal, an emptied text, a doubled last letter and a new
// first letter. The words that are not empty end in "d", the coloured letter, so the colour must
// be found at the end whichever letters were kept.
TEST_F(Texts, AreReplacedInOneStepThatKeepsTheStyleOfWhatStays) {
  for (const char* wanted : {"abcd", "aXYZbd", "ad", "", "abdd", "xabd"}) {
    Begin(TextKind::Straight, "abd");
    Text().GetLetter(2).SetFillColor(CZR_Color(0xFFu));
    const std::string before = Report();
    EXPECT_TRUE(ZR_ReplaceSelectedText(Page(), wanted, TextKind::Straight));
    EXPECT_EQ(ZR_Utf16ToUtf8(Text().GetText()), wanted);
    // An emptied text has no last letter to look at.
    if (*wanted) {
      EXPECT_EQ(Text().GetChildren().back()->GetFillColor().value, CZR_Color(0xFFu)) << wanted;
    }
    History().Undo();
    EXPECT_EQ(Report(), before);
  }
}

TEST_F(Texts, ComeBackFromEachVersionAndGoOnWhereTheyWere) {
  for (const TextKind kind : kTextKinds) {
    for (const Justify justify : {Justify::Center, Justify::Full}) {
      for (const char* ending : {"vyrp2", "vyrp3", "vyrp4", "vyrp5"}) {
        SCOPED_TRACE(testing::Message() << int(kind) << " " << int(justify) << " " << ending);
        BeginStyled(kind, justify);
        const auto saved = Letters();
        const CZR_Path path = Save(ending);
        // Types the same letter at the same place before and after reopening. Caret 10 is between
        // the two "l" of "all", inside the styled second line, so the new letter depends on the
        // styles and settings around it.
        const auto type = [&] {
          Text().SetCaret(10);
          ZR_TypeText(Page(), "i", kind);
          return Letters();
        };
        // The file was saved before this letter was typed, and the typing must be done before Open
        // discards the document.
        const auto typed = type();
        EXPECT_EQ(Open(path), 0);
        EXPECT_TRUE(StandAlike(saved, Letters(), kRounded));
        const std::string opened = Report();
        EXPECT_TRUE(StandAlike(typed, type(), kRounded));
        History().Undo();
        // Compared inside EXPECT_TRUE, so that a failure does not print two whole reports.
        EXPECT_TRUE(Report() == opened);
      }
    }
  }
}

TEST_F(Texts, KeepOutlinesAndNameOfAMissingFontUntilItIsReplaced) {
  for (const char* source : {"sys", "digi"}) {
    Begin(TextKind::Straight, "Gone");
    const auto saved = Letters();
    const std::string font = std::string("src=\"") + source + "\" name=\"Lost\"";
    // Renames the font in the saved file to one that is not installed. Should the writer put these
    // attributes in another order, nothing would be replaced, and the check for the font in the
    // next file would fail.
    Open(Save("vyrp5", [&](CZR_String& file) { file.ReplaceAll("src=\"sys\" name=\"Liberation Sans\"", font); }));
    // Bold cannot be had from a missing font, so the letters must keep the outlines they were
    // saved with.
    ZR_SetBold(&Page(), true);
    Save("vyrp5", [&](CZR_String& file) { EXPECT_TRUE(file.Contains(font)); });
    EXPECT_TRUE(StandAlike(saved, Letters(), kRounded));
    CZR_VyrnFontUsage usage;
    ZR_CountFonts(*document, usage);
    EXPECT_EQ(usage["Lost"].letters, 4);
    EXPECT_TRUE(usage["Lost"].font.IsMissing());

    // The scope makes the replacement one undo step, which must bring back both the old outlines
    // and the lost name.
    EditScope edit(*document, "Add a project");
    ZR_ReplaceFonts(*document, {{"Lost", InstalledFont("Liberation Serif")}});
    edit.Commit();
    const auto replaced = Letters();
    History().Undo();
    EXPECT_TRUE(StandAlike(saved, Letters(), kRounded));
    Save("vyrp5", [&](CZR_String& file) { EXPECT_TRUE(file.Contains(font)); });
    // Typing the word directly in the new font gives the letters that the replacement should have
    // led to.
    ZR_TextStyle().SetFont(InstalledFont("Liberation Serif"));
    Begin(TextKind::Straight, "Gone");
    EXPECT_TRUE(StandAlike(Letters(), replaced, kRounded));
    ZR_TextStyle().SetFont(InstalledFont());
  }
}

TEST_F(Texts, LoseNoOutlineToDamage) {
  // The trailing x=" takes up the old value, so the file stays well formed: font_size="0.5"
  // becomes font_size="nan" x="0.5". Element names are replaced in opening and closing tags alike,
  // for the same reason.
  const std::pair<const char*, const char*> damages[] = {
      {" em=\"96\"", " em=\"0\""},
      {" font_size=\"", " font_size=\"nan\" x=\""},
      {" font_tracking=\"", " font_tracking=\"0\" x=\""},
      {" font_width=\"", " font_width=\"-1e99\" x=\""},
      {" advance_width=\"", " advance_width=\"1e300\" x=\""},
      {" em_ymax=\"", " em_ymax=\"0\" x=\""},
      {" arch_radius=\"", " arch_radius=\"0\" x=\""},
      {" start_length=\"", " start_length=\"-5\" x=\""},
      {"hilite_box", "worklist_file"},
      {"group_path", "group"},
      {"shape", "worklist_file"},  // the path has gone
  };
  for (const TextKind kind : kTextKinds) {
    BeginStyled(kind, Justify::Right);
    const auto saved = Letters();
    const CZR_String whole(ZR_AsText(*Save("vyrp5").ReadWholeFile()));
    for (const auto& [good, bad] : damages) {
      // Not all kinds of text write all of these, and without a match the file would be read
      // undamaged.
      if (!whole.Contains(good)) continue;
      SCOPED_TRACE(testing::Message() << int(kind) << bad);
      // Save writes the document as the last round left it, with its damage and its extra letter.
      // Assigning the whole file first discards that, so each round has just one damage.
      Open(Save("vyrp5", [&](CZR_String& file) { (file = whole).ReplaceAll(good, bad); }));
      EXPECT_EQ(Letters().size(), saved.size());
      if (kind != TextKind::OnPath) {
        EXPECT_TRUE(StandAlike(saved, Letters(), 48));  // turned letters have their centre from these numbers
      }
      // Typing makes the text lay itself out from the damaged numbers, and a nan or a huge value
      // must not spread into the bounds.
      EXPECT_TRUE(ZR_TypeText(Page(), "i", kind));
      EXPECT_TRUE(ZR_IsFinite(Page().GetRoot().GetBounds()));
    }
  }
}

// Its outline has 1024 units an em, its font is only named as its library, and it does not begin at the origin.
TEST_F(Texts, OfAnOldFileGoOnInTheirOwnFrame) {
  // The path is relative, so the tests have to run from the root of the project.
  EXPECT_EQ(Open(CZR_Path("tests/project/fixtures/old/text.vyrp4")), 0);
  const std::vector<CZR_DoubleRect> wanted{{110, 190, 158, 286}, {206, 190, 254, 286}};
  EXPECT_TRUE(StandAlike(wanted, Letters()));
  EXPECT_EQ(Text().GetText(), u"AB");
  EXPECT_EQ(Text().GetLetter(0).GetLetterStyle().font.GetName(), "Liberation Sans");
  Text().SetCaret(2);
  ZR_TypeText(Page(), "H", TextKind::Straight);
  const auto typed = Letters();
  // Typing lays out the whole line, and the two old letters must not move. The "H" stands flat on
  // the baseline, so its lower edge must meet theirs at 286.
  EXPECT_TRUE(StandAlike(wanted, std::span(typed).first(2)));
  EXPECT_NEAR(typed.back().bottom, 286, 1e-6);
}

TEST_F(Texts, AreSplitWithoutMovingALetter) {
  for (const TextKind kind : kTextKinds) {
    // The counts follow from "Wavy to\nall of us go": 4 + 2 + 3 + 2 + 2 + 2 = 15 letters without
    // the blanks, in 6 words on 2 lines.
    for (const auto& [pieces, count] :
         {std::pair(TextPieces::Letters, 15u), {TextPieces::Words, 6}, {TextPieces::Lines, 2}}) {
      for (const Justify justify : {Justify::Center, Justify::Right}) {
        SCOPED_TRACE(testing::Message() << int(kind) << " " << int(pieces) << " " << int(justify));
        BeginStyled(kind, justify);
        const auto whole = Letters();
        const std::string before = Report();
        EditScope edit(*document, "Split");
        CZR_VyrnObject* const text = &Text();
        CZR_VyrnObject* const folder = ZR_SplitText(*text, pieces);
        // The original is deleted in the same scope as the split, so one undo removes the pieces
        // and brings the text back.
        if (folder) Page().DeleteObjects(std::array{text});
        const bool isCurved = kind == TextKind::OnPath || kind == TextKind::Arch;
        // Texts on a path or an arch are not split into lines: no folder comes back, and the
        // commit must then report that nothing has changed.
        ASSERT_EQ(edit.Commit(), !isCurved || pieces != TextPieces::Lines);
        if (!folder) continue;
        EXPECT_EQ(folder->GetChildren().size(), count);
        EXPECT_TRUE(StandAlike(whole, Letters(), 1e-3));
        // Each piece is laid out from its own settings, which would move its letters if the split
        // had only copied their places.
        for (const ObjectPtr& piece : folder->GetChildren()) ZR_AsTextObject(piece.get())->Layout();
        EXPECT_TRUE(StandAlike(whole, Letters(), 1e-3));
        History().Undo();
        EXPECT_TRUE(Report() == before);
      }
    }
  }
}

TEST_F(Texts, SelectAWordOrALineWhereTheCaretIs) {
  Begin(TextKind::Straight, "Sa, 12. M\u00E4rz\num 8");
  // The carets lie at the edges of words: 6 is between "12" and the dot and takes the word before
  // it, 12 is still before the line break, 13 is just after it, and 17 is the end of the text.
  const struct {
    std::size_t caret;
    const char16_t *word, *line;
  } cases[] = {{1, u"Sa", u"Sa, 12. M\u00E4rz"},
               {6, u"12", u"Sa, 12. M\u00E4rz"},
               {12, u"M\u00E4rz", u"Sa, 12. M\u00E4rz"},
               {13, u"um", u"um 8"},
               {17, u"8", u"um 8"}};
  for (const auto& [caret, word, line] : cases) {
    Text().SetCaret(caret);
    Text().SelectWord();
    EXPECT_EQ(Text().GetText(Text().GetSelection()), word) << caret;
    // Set again because SelectWord has changed the selection.
    Text().SetCaret(caret);
    Text().SelectLine();
    EXPECT_EQ(Text().GetText(Text().GetSelection()), line) << caret;
  }
}

TEST_F(Texts, FollowTheirPath) {
  Begin(TextKind::OnPath, "Round");
  // Looked up at each use, since edits, undo and redo may leave another object as the path.
  const auto path = [&] { return ZR_GetTextAndPath(*Text().GetParent()).path; };
  const auto standsOnPath = [&] {
    return std::ranges::all_of(Text().GetLetters(), [&](const CZR_VyrnObjectGlyph& letter) {
      const LetterMetrics& metrics = letter.GetMetrics();
      // The middle of the letter's foot: half its advance, hence 48 of the 96 units, across and
      // its full ascent down. The matrix carries this point to the page, where it must lie within
      // one unit of the path.
      const Point foot = letter.GetAccumulatedMatrix().TransformPoint({metrics.advance * 48, metrics.ascent * 96});
      return path()->GetPathList().FindNearestHit(foot)->distance < 1;
    });
  };
  // The edits build on each other, as each is redone before the next begins. What an edit changes
  // directly is recorded in the action before the change, because undo needs the old state.
  const std::function<void(EditScope&)> edits[] = {
      [&](EditScope& edit) {
        edit.GetAction().RecordTransforms(*Text().GetParent());
        ZR_SetSize(*Text().GetParent(), 3, 5);
      },
      [&](EditScope& edit) {
        Page().GetSelection().ApplyIdentityTransform(TransformFlags::Bake);
        edit.GetAction().RecordObjects(*path());
        CZR_VyrnPath& outline = *path()->GetPathList().GetPath(0);
        outline.GetAnchor(1)->Place(outline.GetAnchor(1)->position + Point{30, -40});
        // The anchor was moved directly, so the outline and its object have to be told before the
        // text can follow.
        outline.UpdateBoundsAndNotify();
        path()->SetModified();
      },
      [&](EditScope&) {
        CZR_VyrnObjectClipboard copies;
        copies.CopyFrom(Page());
        copies.PasteInto(Page(), CZR_VyrnObjectClipboard::Place::Beside);
        // Text() is looked up after the paste, so the letter goes into the text that is selected
        // then.
        Text().SetCaret(0);
        ZR_TypeText(Page(), "A", TextKind::OnPath);
      },
  };
  for (const auto& change : edits) {
    const std::string before = Report();
    EditScope edit(*document, "Change");
    change(edit);
    edit.Commit();
    EXPECT_TRUE(standsOnPath());
    const std::string after = Report();
    History().Undo();
    EXPECT_TRUE(Report() == before);
    History().Redo();
    EXPECT_TRUE(Report() == after);
  }

  // A copy, as the path is about to lose the text it belongs to.
  const CZR_DoubleRect ellipse = path()->GetBounds();
  ZR_ReplaceSelectedText(Page(), "", TextKind::OnPath);
  EXPECT_TRUE(ZR_RemoveEmptyTexts(Page()));
  // The path outlives its emptied text: it becomes the last object on the page, in its old place,
  // and can be cut again.
  const CZR_VyrnObject& freed = *Page().GetRoot().GetChildren().back();
  EXPECT_TRUE(freed.CanBeCut());
  EXPECT_TRUE(StandAlike({&ellipse, 1}, {&freed.GetBounds(), 1}));
}
