// Fonts, sizes and the alignment of texts.
#include "app/commands/CommandTable.h"
#include "text/VyrnFontList.h"
#include "workspace/Needs.h"

namespace {

std::vector<CZR_String> FontNames(CZR_VyrnWorkspaceUI& workspace) {
  std::vector<CZR_String> names;
  for (const CZR_VyrnFontRef& font : workspace.GetFontList().GetList()) names.push_back(font.GetName());
  return names;
}

}  // namespace

Commands ZR_TextCommands() {
  static constexpr Command rows[] = {
      {.code = 7000, .enabled = NeedsTexts, .entries = FontNames},
      {"mTs1"_code, nullptr, NeedsPage},
      {"mTs2"_code, nullptr, NeedsPage},
      {"mTs3"_code, nullptr, NeedsPage},
      {"mTs4"_code, nullptr, NeedsPage},
      {"mTs5"_code, nullptr, NeedsPage},
      {"mTs6"_code, nullptr, NeedsPage},
      {"mTs7"_code, nullptr, NeedsPage},
      {"mTs8"_code, nullptr, NeedsPage},
      {"mTs9"_code, nullptr, NeedsPage},
      {"mTs0"_code, nullptr, NeedsPage},
      {"mTso"_code, nullptr, NeedsPage},
      {"mTAl"_code, nullptr, NeedsDocument},
      {"mTAc"_code, nullptr, NeedsDocument},
      {"mTAr"_code, nullptr, NeedsDocument},
      {"mFPv"_code, nullptr, NeedsTexts},
      {"mTlf"_code},
  };
  return rows;
}
