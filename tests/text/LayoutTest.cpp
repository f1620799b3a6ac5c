// Where letters stand in each kind of text, and the caret among them.
#include <numbers>

#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroupPath.h"
#include "document/objects/VyrnObjectShape.h"
#include "tests/text/Letters.h"
#include "text/TextLayout.h"

namespace {

using Full = CZR_VyrnTextJustifySettings;

// All its letters are 0.6 inches wide.
TextPtr Mono(const char* words, const TextSettings& settings = {}, TextKind kind = TextKind::Straight) {
  TextPtr text = ZR_MakeText(words, {.font = InstalledFont("Liberation Mono")}, kind);
  // False would mean that the settings were refused, as an arch of radius 0 is.
  EXPECT_TRUE(text->SetSettings(settings));
  return text;
}
// The advance is 1229 units of an em of 2048, thus about 0.6001 inches at the default size of 1
// inch.
const double kStep = 1229.0 / 2048;

// Of its baseline, in inches; `along` is a part of its advance.
Point FootOf(const CZR_VyrnObjectGroupText& text, std::size_t index, double along = 0) {
  const CZR_VyrnObjectGlyph& letter = text.GetLetter(index);
  const LetterMetrics& metrics = letter.GetMetrics();
  // Metrics are in inches and matrices work in 96ths of an inch, hence the factor and its inverse.
  // The accumulated matrix takes in the text and the groups around it, so turned and moved texts
  // can be checked too.
  return letter.GetAccumulatedMatrix().TransformPoint(Point{metrics.advance * along, metrics.ascent} * 96) * (1 / 96.0);
}

MATCHER_P(IsAt, wanted, "") {
  *result_listener << arg.x << ", " << arg.y << " instead of " << wanted.x << ", " << wanted.y;
  return ZR_IsNear(arg, wanted, 1e-3);
}

}  // namespace

TEST(Lines, AreStackedByTheirTallestLetterAndJustified) {
  const TextPtr text = Mono("HH\n\nHHHH", {.lineSpacing = 0.5});
  // Line breaks count as letters: 0 and 1 are the first line, 2 and 3 the breaks, and 4 begins the
  // third line. The empty line between takes a full line height.
  const double line = text->GetLetter(0).GetLineHeight() + 0.5, ascent = text->GetLetter(0).GetAscent();
  EXPECT_THAT(FootOf(*text, 1), IsAt(Point{kStep, 0}));
  EXPECT_THAT(FootOf(*text, 4), IsAt(Point{0, 2 * line}));
  // The widest line stays at 0 and the shorter one moves within it: with 4 steps against 2, by 1
  // step to centre it and by 2 to set it right.
  for (const auto& [justify, start] :
       {std::pair(Justify::Center, kStep), {Justify::Right, 2 * kStep}, {Justify::Left, 0}}) {
    text->SetSettings({.justify = justify, .lineSpacing = 0.5});
    EXPECT_THAT(FootOf(*text, 0), IsAt(Point{start, 0}));
    EXPECT_THAT(FootOf(*text, 4), IsAt(Point{0, 2 * line}));
  }
  // The end of the range is excluded, so this styles letter 5 alone. Twice the size times 1.5
  // makes it 3 steps wide, and letter 6 begins at 1 + 3 = 4. Its doubled ascent pushes the
  // baseline down by one ascent, while vOffset lifts just that letter.
  text->Restyle({5, 6}, [](LetterStyle& style) { style.size = 2, style.tracking = 1.5, style.vOffset = 0.25; });
  EXPECT_THAT(FootOf(*text, 5), IsAt(Point{kStep, 2 * line + ascent - 0.25}));
  EXPECT_THAT(FootOf(*text, 6), IsAt(Point{4 * kStep, 2 * line + ascent}));
}

TEST(Lines, AreStretchedByBlanksFirstThenByLetters) {
  const double ink = Mono("H")->GetLetter(0).GetInkWidth();
  // "HH HH" is 5 steps wide by nature. At 9 the blank takes the 4 that are missing, so the last
  // letter begins at 4 + 4 = 8. At 12 the blank stops at 5 steps and the letters advance by 2
  // each: 2 + 2 + 5 + 2 = 11. Without a blank the last letter counts by its ink, so 6 steps and
  // the ink put it at 6.
  const struct {
    const char* words;
    Full::Adjust adjust;
    double width;
    double second, last;  // where these letters begin, in steps
  } cases[] = {
      {"HH HH", Full::Word, 9 * kStep, 1, 8},
      {"HH HH", Full::Word, 2 * kStep, 1, 4},  // too long: left alone
      {"HHH", Full::Word, 9 * kStep, 1, 2},
      {"HHH", Full::CharAndWord, 6 * kStep + ink, 3, 6},
      {"HHH", Full::CharAndWord, kStep + ink, 0.5, 1},
      {"HH HH", Full::CharAndWord, 8 * kStep, 1, 7},
      {"HH HH", Full::CharAndWord, 12 * kStep, 2, 11},  // the blank is five times as wide
      {"HH HH", Full::CharAndWord, 20 * kStep, 3, 19},  // and the letters take three times their room
      {"HHH", Full::CharSize, 2 * (2 * kStep + ink), 2, 4},
  };
  for (const auto& [words, adjust, width, second, last] : cases) {
    SCOPED_TRACE(std::string(words) + " " + std::to_string(int(adjust)) + " " + std::to_string(width));
    const TextPtr text = Mono(words, {.justify = Justify::Full, .full = {adjust, Full::Custom, 0, width}});
    EXPECT_NEAR(FootOf(*text, 1).x, second * kStep, 1e-3);
    EXPECT_NEAR(FootOf(*text, text->GetLetterCount() - 1).x, last * kStep, 1e-3);
  }
  const TextPtr text = Mono("HHHH\nHH", {.justify = Justify::Full, .full = {Full::CharWidth}});
  // With no custom width the longest line sets it: three advances and the ink of the fourth
  // letter.
  EXPECT_NEAR(text->GetSettings().full.width, 3 * kStep + ink, 1e-3);
  EXPECT_NEAR(text->GetLetter(6).GetBounds().right, text->GetLetter(3).GetBounds().right, 1e-3);
  // The short line is filled by wider letters, not by larger ones.
  EXPECT_EQ(text->GetLetter(6).GetLetterStyle().size, 1);
}

TEST(Lines, AreWrappedBeforeTheWordThatDoesNotFit) {
  // The limit is 6.5 letters. "ab cd" has 5 and fits, "ab cd ef" has 8, so the break goes in after
  // the blank, which stays. A longer word is never split. The Ġ is U+0120, whose low byte equals
  // that of a blank, and must not be taken for one.
  for (const auto& [words, wrapped] : {std::pair("ab cd ef gh i", u"ab cd \nef gh \ni"),
                                       {"abcdefghi", u"abcdefghi"},
                                       {"a bcdefghi j", u"a \nbcdefghi \nj"},
                                       {"abcdeĠfgh", u"abcdeĠfgh"}}) {
    const TextPtr text = Mono(words);
    text->WrapToWidth(6.5 * kStep);
    EXPECT_EQ(text->GetText(), wrapped);
  }
}

TEST(Letters, OfAFixedSizeAreAnEmHighAndKeepTheirFoot) {
  const TextPtr text = Mono("aa");
  const auto before = LettersIn(*text);
  // The second mode is applied on top of the first, yet compared with the original letters: sizes
  // must not build up.
  for (const FixedSize mode : {FixedSize::Height, FixedSize::Proportional}) {
    text->Restyle({0, 1}, [mode](LetterStyle& style) { style.fixedSize = mode; });
    const CZR_DoubleRect box = text->GetLetter(0).GetBounds();
    // Height stretches upwards only, while Proportional widens by the same factor: a letter 48
    // high doubles both ways. The next letter moves along with the wider advance.
    const double wider = mode == FixedSize::Height ? 1 : 96 / before[0].Height();
    EXPECT_TRUE(StandAlike(
        {{{before[0].left, before[0].bottom - 96, before[0].left + before[0].Width() * wider, before[0].bottom}}},
        {&box, 1}));
    EXPECT_NEAR(FootOf(*text, 1).x, kStep * wider, 1e-3);
  }
  // Switching the mode off has to bring back the original letters, so nothing may be lost in
  // between.
  text->Restyle({0, 1}, [](LetterStyle& style) { style.fixedSize = FixedSize::None; });
  EXPECT_TRUE(StandAlike(before, LettersIn(*text)));
}

// O'NEILL on a helmet. The apostrophe hangs from the letters' tops, and the dash stands at half their height. JÖRG's O is
// as high as his R, and his dots stand above.
TEST(Letters, OfAFixedSizeHaveSignsThatGrowAsTheCapitalsDo) {
  const TextPtr text = Mono("H'-Ö");
  const auto before = LettersIn(*text);
  for (const FixedSize mode : {FixedSize::Proportional, FixedSize::Height}) {
    text->Restyle({0, 4}, [mode](LetterStyle& style) { style.fixedSize = mode; });
    const auto now = LettersIn(*text);
    // The H alone sets the factor. If it grows from 64 to 96, a dash 6 high becomes 9 high and
    // stands 1.5 times as far above the foot; made 96 high by itself it would be a pillar. The Ö
    // therefore ends up higher than 96.
    const double factor = now[0].Height() / before[0].Height();
    EXPECT_NEAR(now[0].Height(), 96, 1e-3);
    for (const int sign : {1, 2, 3}) {
      EXPECT_NEAR(now[sign].Height(), before[sign].Height() * factor, 1e-3);
      EXPECT_NEAR(now[0].bottom - now[sign].bottom, (before[0].bottom - before[sign].bottom) * factor, 1e-3);
      EXPECT_NEAR(now[sign].Width(), before[sign].Width() * (mode == FixedSize::Height ? 1 : factor), 1e-3);
    }
  }
}

TEST(Columns, HaveTheirLettersCentred) {
  const TextPtr text = ZR_MakeText("iWl", {.font = InstalledFont()}, TextKind::Vertical);
  const double third = text->GetLetter(2).GetPosition().y;
  text->Restyle({1, 2}, [](LetterStyle& style) { style.size = 2, style.tracking = 1.5, style.width = 0.5; });
  for (const CZR_DoubleRect& box : LettersIn(*text)) EXPECT_NEAR(box.Center().x, 0, 1e-3);
  // In a column the letter took 1 inch and now takes 2 * 1.5 = 3, which pushes the next one down
  // by 2. Its halved width has no part in this.
  EXPECT_NEAR(text->GetLetter(2).GetPosition().y, third + 2, 1e-6);
}

TEST(Columns, TurnTheirBrackets) {  // or the box that stands for one, where no font has it
  for (const TextKind kind : {TextKind::Vertical, TextKind::Straight}) {
    const TextPtr text = ZR_MakeText("a（", {.font = InstalledFont()}, kind);
    // The second letter is a full-width bracket, which is tall in a line and must lie across a
    // column.
    const CZR_DoubleRect box = LettersIn(*text)[1];
    EXPECT_EQ(box.Width() > box.Height(), kind == TextKind::Vertical);
    EXPECT_EQ(std::abs(box.Center().x) < 1e-3, kind == TextKind::Vertical);
  }
}

TEST(Arches, KeepTheDistancesOfTheLine) {
  for (const ArchType type : {ArchType::CenterBelow, ArchType::CenterAbove}) {
    const TextPtr text = Mono("HHH", {.arch = {2, 390, type}}, TextKind::Arch);
    // An angle of 390 degrees is brought into one turn.
    EXPECT_EQ(text->GetSettings().arch.angle, 30);
    const double down = type == ArchType::CenterBelow ? 1 : -1;
    for (std::size_t i = 0; i < 3; ++i) {
      // An advance along a circle of radius 2 turns by kStep / 2, about 17.2 degrees. The middle
      // of the first letter thus stands at 30 + 8.6 degrees from the top, or from the bottom if
      // the centre is above.
      const double angle = std::numbers::pi / 6 + (i + 0.5) * kStep / 2;
      EXPECT_THAT(FootOf(*text, i, 0.5), IsAt(Point{2 * std::sin(angle), down * 2 * (1 - std::cos(angle))}));
    }
    text->SetSettings({.justify = Justify::Center, .arch = {2, 0, type}});
    EXPECT_NEAR(text->GetCenter().x, 0, 0.15);  // all but a side bearing
    // No letter could be placed on an arch of radius 0.
    EXPECT_FALSE(text->SetSettings({.arch = {0}}));
  }
}

TEST(Paths, TurnTheLettersAndTakeThemAlong) {
  const struct {
    Point to, ahead;
  } cases[] = {
      {{960, 0}, {1, 0}}, {{-960, 0}, {-1, 0}}, {{0, 960}, {0, 1}}, {{0, 0}, {1, 0}}};  // the last has no length
  for (const auto& [to, ahead] : cases) {
    CZR_VyrnObjectGroupPath group;
    CZR_VyrnObject& line = *group.AddChild(std::make_unique<CZR_VyrnObjectShape>());
    line.GetPathList().MoveTo(PathEnd::Open, 0, 0);
    line.GetPathList().LineTo(to.x, to.y);
    line.GetPathList().EndPath(PathEnd::Open);
    auto& text = *ZR_AsTextObject(group.AddChild(Mono("HH", {}, TextKind::OnPath)));
    text.SetSettings({.startOffset = 96});
    // The ink of the first letter, not its advance, begins at the start offset, so each letter
    // stands back by this bearing.
    const double bearing = text.GetLetter(0).GetMetrics().ink.left / 96;
    EXPECT_THAT(FootOf(text, 1), IsAt(ahead * (1 + kStep - bearing)));
    EXPECT_THAT(FootOf(text, 1, 1), IsAt(ahead * (1 + 2 * kStep - bearing)));
    // A point past the middle of letter 0 belongs to the place after it.
    EXPECT_EQ(text.FindPlaceAt(FootOf(text, 0, 0.8) * 96), 1u);
    ZR_Move(line, 1, 2);
    // Only the line was moved; the text has to follow it by itself.
    EXPECT_THAT(FootOf(text, 1), IsAt(Point{1, 2} + ahead * (1 + kStep - bearing)));
    EXPECT_FALSE(line.CanBeCut());
  }
}

TEST(Paths, HoldOnlyTheLettersThatHaveRoom) {
  CZR_VyrnObjectGroupPath group;
  CZR_VyrnObject& line = *group.AddChild(std::make_unique<CZR_VyrnObjectShape>());
  line.GetPathList().MoveTo(PathEnd::Open, 0, 0);
  line.GetPathList().LineTo(2 * 96, 0);
  line.GetPathList().EndPath(PathEnd::Open);
  auto& text = *ZR_AsTextObject(group.AddChild(Mono("HHHH HH", {}, TextKind::OnPath)));
  text.Layout();
  // The path is 2 inches long. Three letters need 1.8 and a fourth would end at 2.4.
  EXPECT_EQ(LettersIn(group).size(), 3u);
  EXPECT_EQ(text.CountBeyondPath(), 3u);  // a blank is not missed
  EXPECT_LT(text.GetBounds().right, 2.1 * 96);
  text.Restyle(text.GetAll(), [](LetterStyle& style) { style.font = InstalledFont("DejaVu Sans Mono"); });
  // The letters that found no room must survive both the new font and the copying, since they
  // reappear once the path is long enough.
  const ObjectPtr copy = group.Duplicate(DuplicateFlags::Geometry);
  for (CZR_VyrnObject* const each : {static_cast<CZR_VyrnObject*>(&group), copy.get()}) {
    EXPECT_EQ(LettersIn(*each).size(), 3u);
    // Six inches hold all seven signs, which need about 4.2.
    ZR_SetSize(*ZR_GetTextAndPath(*each).path, 6, 0);
    EXPECT_EQ(LettersIn(*each).size(), 6u);
  }
}

TEST(Paths, AreGoneRoundOnce) {
  CZR_VyrnObjectGroupPath group;
  CZR_VyrnObject& ring = *group.AddChild(std::make_unique<CZR_VyrnObjectShape>());
  ring.GetPathList().MoveTo(PathEnd::Open, 0, 0);
  for (const Point corner : {Point{96, 0}, {96, 96}, {0, 96}}) ring.GetPathList().LineTo(corner.x, corner.y);
  ring.GetPathList().EndPath(PathEnd::Close);
  auto& text = *ZR_AsTextObject(group.AddChild(Mono("HHHH HHH", {}, TextKind::OnPath)));
  // Seven advances and the ink of the last letter: the blank behind the last letter needs no room.
  const double needed = 7 * kStep + text.GetLetter(0).GetInkWidth();
  for (const double start : {0., 0.3, 0.9}) {  // in rounds
    // One hundredth of an inch too little costs the last letter. In 2.9 steps three letters fit,
    // the third by its ink, which leaves 4 of the 7.
    for (const auto& [round, beyond] : {std::pair(needed, 0u), {needed - 0.01, 1u}, {2.9 * kStep, 4u}}) {
      ZR_SetSize(ring, round / 4, round / 4);
      // On a closed path the text runs on past its starting point, so the offset must not change
      // how many letters fit.
      text.SetSettings({.startOffset = start * round * 96});
      text.Layout();
      EXPECT_EQ(text.CountBeyondPath(), beyond) << start << ' ' << round;
    }
  }
}

TEST(Caret, FindsItsWayInATurnedTextInsideAMovedGroup) {
  CZR_VyrnObjectGroup group;
  auto& text = *ZR_AsTextObject(group.AddChild(Mono("abcd\nef\nghij\n")));
  ZR_Rotate(text, 130);
  ZR_Move(group, 3, 4);
  EXPECT_EQ(text.FindPlaceAt(FootOf(text, 2, 0.4) * 96), 2u);
  EXPECT_EQ(text.FindPlaceAt(FootOf(text, 2, 0.6) * 96), 3u);
  // Three advances from the start of "f" lies beyond the end of its line. An exact search finds
  // nothing there, while the nearest place is 7, before the line break.
  EXPECT_FALSE(text.FindPlaceAt(FootOf(text, 6, 3) * 96));
  EXPECT_EQ(text.FindNearestPlace(FootOf(text, 6, 3) * 96), 7u);
  // The lines begin at 0, 5, 8 and 13. From 4, the end of "abcd", down leads to 7, as "ef" has
  // only two letters. The last line is empty, so down from 9 gives 13. Up from the first line goes
  // to 0, and down from the last stays.
  for (const auto& [from, lines, to] :
       {std::tuple(1, 1, 6), {4, 1, 7}, {6, 1, 9}, {9, 1, 13}, {13, 1, 13}, {13, -1, 8}, {12, -1, 7}, {3, -1, 0}}) {
    text.SetCaret(from);
    text.MoveCursorByLine(lines);
    EXPECT_EQ(text.GetCursor().caret, std::size_t(to)) << from;
  }
  text.SetCaret(5);
  const auto [top, bottom] = text.GetCursorRect(1);
  // The caret is a slanted segment in the turned text, and the foot of its letter must lie on it.
  EXPECT_LT(ZR_DistanceToSegment(FootOf(text, 5) * 96, top, bottom), 1e-6);
  // Selects from 1 to 3. A step forward then drops the selection at its far end, 3, and does not
  // go on to 4.
  text.SetCursor({3, 1});
  text.MoveCursorBy(1);
  EXPECT_EQ(text.GetSelection().first, 3u);
}

TEST(Texts, AreNamedAfterTheirFirstLetters) {
  // Eight characters are kept. The blank and the tilde among them turn into underscores, but the ü
  // remains.
  EXPECT_EQ(ZR_MakeText("Jürgen ~ Zoë", {.font = InstalledFont()}, TextKind::Straight)->GetName().value, "Jürgen__");
}
