#include "text/dialogs/LackingLetters.h"

#include <set>

#include "core/MessageBox.h"
#include "core/State.h"
#include "core/text/Unicode.h"
#include "text/FontUsage.h"

namespace Text {
constexpr TextId kPrintAnyway{15104}, kDoNotPrint{15105};
}  // namespace Text

CZR_String ZR_ListLackingLetters(std::span<const CZR_VyrnObject* const> objects) {
  CZR_String list;
  for (const auto& [font, letters] : ZR_FindLackingLetters(objects)) {
    list += "\n" + font + ":";
    for (const char16_t letter : letters) list += " " + ZR_Utf16ToUtf8({&letter, 1});
  }
  return list;
}

bool ZR_ConfirmLackingLetters(const CZR_VyrnObject& root) {
  struct Told {
    std::set<CZR_String> letters{};
  };
  std::set<CZR_String>& told = ZR_State<Told>().letters;
  const CZR_VyrnObject* const all = &root;
  const CZR_String letters = ZR_ListLackingLetters({&all, 1});
  if (letters.empty() || told.contains(letters)) return true;
  const bool goesOn = CZR_MessageBox{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                                     .title = CZR_String(Text::kProduct),
                                     .text = ZR_FormatText(CZR_String(Text::kLackingLetters), letters),
                                     .ok = CZR_String(Text::kPrintAnyway),
                                     .no = CZR_String(Text::kDoNotPrint)}
                          .Show() == Answer::kOk;
  if (goesOn) told.insert(letters);
  return goesOn;
}
