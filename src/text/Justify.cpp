// Full justification: lines are stretched to one width, by the spaces in them or by their letters.
#include <cmath>

#include "text/TextLayout.h"

namespace {

using Full = CZR_VyrnTextJustifySettings;

struct LineCounts {
  double blanks = 0, letters = 0, words = 0;
  double blankAdvance = 0;    // of the last blank
  double lettersAdvance = 0;  // of all letters
  // Of the letter that ends the text, and 0 in the lines before, which end with their break. Lines have always been
  // justified so.
  double lastAdvance = 0;
};

LineCounts Count(const CZR_VyrnObjectGroupText& text, const TextLine& line) {
  LineCounts counts;
  bool isInWord = false;
  for (const CZR_VyrnObjectGlyph& letter : text.GetLetters(line.letters)) {
    counts.lastAdvance = 0;
    if (letter.IsLineBreak()) continue;
    if (letter.GetCharacter() == ' ') {
      ++counts.blanks;
      counts.blankAdvance = letter.GetAdvance();
      isInWord = false;
      continue;
    }
    ++counts.letters;
    counts.words += !std::exchange(isInWord, true);
    counts.lastAdvance = letter.GetAdvance();
    counts.lettersAdvance += counts.lastAdvance;
  }
  return counts;
}

}  // namespace

bool ZR_StretchesLetters(const CZR_VyrnObjectGroupText& text) {
  const TextSettings& settings = text.GetSettings();
  return text.GetTextKind() == TextKind::Straight && settings.justify == Justify::Full &&
         (settings.full.adjustMethod == Full::CharWidth || settings.full.adjustMethod == Full::CharSize);
}

// Blanks grow first, to five times their width; then letters, to three times theirs; then blanks again.
ExtraSpace ZR_GetExtraSpace(const CZR_VyrnObjectGroupText& text, const TextLine& line, double justifiedWidth) {
  if (ZR_StretchesLetters(text) || line.width <= 0) return {};
  const bool partsLetters = text.GetSettings().full.adjustMethod == Full::CharAndWord;
  const LineCounts counts = Count(text, line);
  const double gaps = counts.letters - 1;
  if (counts.words == 1 && partsLetters && gaps > 0) return {.afterLetter = (justifiedWidth - line.width) / gaps};
  if (counts.words < 2 || justifiedWidth <= line.width) return {};
  const double room = std::max(justifiedWidth - counts.lettersAdvance - counts.blankAdvance * counts.blanks, 0.0);
  const double mostForLetters = partsLetters ? 2 * (counts.lettersAdvance - counts.lastAdvance) : 0;
  const double forLetters = std::clamp(room - 4 * counts.blankAdvance * counts.blanks, 0.0, mostForLetters);
  return {(room - forLetters) / counts.blanks, forLetters / gaps};
}

void ZR_StretchLetters(CZR_VyrnObjectGroupText& text) {
  if (!ZR_StretchesLetters(text)) return;
  const double width = ZR_GetJustifiedWidth(text);
  for (const TextLine& line : ZR_GetLines(text)) {
    const double ratio = line.width > 0 ? width / line.width : 1;
    if (std::abs(ratio - 1) < 1e-9) continue;
    for (CZR_VyrnObjectGlyph& letter : text.GetLetters(line.letters)) {
      CZR_VyrnTextStyle style(letter.GetLetterStyle());
      if (text.GetSettings().full.adjustMethod == Full::CharSize) {
        style.Set(TextSetting::Size, style.size * ratio);
      } else {  // a letter's advance follows its size, but not its width
        style.Set(TextSetting::Width, style.width * ratio);
        style.Set(TextSetting::Tracking, style.tracking * ratio);
      }
      letter.SetLetterStyle(style);
    }
  }
}
