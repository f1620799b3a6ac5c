#include "text/ComposeLetters.h"

#include <hb.h>

std::u16string ZR_ComposeLetters(std::u16string_view text) {
  hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
  std::u16string composed;
  std::size_t letter = 0;  // the place of the last letter, to which accents are joined
  unsigned lastClass = 0;  // Unicode's combining class of the last accent that was not joined: where it sits
  for (const char16_t character : text) {
    const unsigned sits = hb_unicode_combining_class(unicode, character);
    const bool standsBesideIt = letter + 1 == composed.size();
    // Over accents that were not joined, only one that sits elsewhere reaches the letter: an acute passes a dot below,
    // but no circumflex.
    const bool reachesOver = letter < composed.size() && lastClass < sits;
    hb_codepoint_t whole = 0;
    if ((standsBesideIt || reachesOver) && hb_unicode_compose(unicode, composed[letter], character, &whole) &&
        whole <= 0xFFFF) {
      composed[letter] = char16_t(whole);
      continue;
    }
    if (sits == HB_UNICODE_COMBINING_CLASS_NOT_REORDERED) letter = composed.size();
    lastClass = sits;
    composed += character;
  }
  return composed;
}

char16_t ZR_WithoutAccents(char16_t letter) {
  hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
  hb_codepoint_t bare = 0, accent = 0;
  while (hb_unicode_decompose(unicode, letter, &bare, &accent) &&
         hb_unicode_combining_class(unicode, accent) >= HB_UNICODE_COMBINING_CLASS_ATTACHED_BELOW_LEFT)
    letter = char16_t(bare);
  return letter;
}
