/*
 * Counts the letters of each font under the given roots into one usage table, then lists that
 * table as rows.
 */
#include "text/dialogs/VyrnProjectInfoPane_Fonts.h"

#include "core/text/SharedTexts.h"
#include "text/FontUsage.h"

namespace Text {
constexpr TextId kCharactersColumn{15011};
}  // namespace Text

CZR_VyrnProjectInfoPane_Fonts::CZR_VyrnProjectInfoPane_Fonts(const CZR_VyrnDocument& document)
    : TallyPane(document, {{CZR_String(Text::kFontColumn), 300}, {CZR_String(Text::kCharactersColumn), 100}}) {}

long CZR_VyrnProjectInfoPane_Fonts::Count(Roots roots, std::vector<CZR_ListViewRow>& rows) const {
  CZR_VyrnFontUsage usage;
  // The table is shared by the roots, so a font found under two of them adds up in one row.
  for (const CZR_VyrnObject* const root : roots) ZR_CountFonts(*root, usage);
  for (const auto& [name, use] : usage) rows.push_back({{{name}, {std::to_string(use.letters)}}});
  return std::ssize(usage);
}
