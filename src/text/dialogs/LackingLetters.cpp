#include "text/dialogs/LackingLetters.h"

#include <set>

#include "core/MessageBox.h"
#include "core/text/Unicode.h"
#include "text/FontUsage.h"

namespace Text {
constexpr TextId kLackingLetters{15101};
}  // namespace Text

bool ZR_ConfirmLackingLetters(const CZR_VyrnObject& root) {
  static std::set<CZR_String> told;
  CZR_String list;
  for (const auto& [font, letters] : ZR_FindLackingLetters(root)) {
    list += "\n" + font + ":";
    for (const char16_t letter : letters) list += " " + ZR_Utf16ToUtf8({&letter, 1});
  }
  if (list.empty() || told.contains(list)) return true;
  const bool goesOn = CZR_MessageBox{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(Text::kProduct),
                                     ZR_FormatText(CZR_String(Text::kLackingLetters), list)}
                          .Show() == "ok  "_code;
  if (goesOn) told.insert(list);
  return goesOn;
}
