#include "text/dialogs/VyrnProjectInfoPane_Fonts.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "text/FontUsage.h"

namespace Text {
constexpr TextId kFontColumn{1217};
constexpr TextId kCharactersColumn{15011};
constexpr TextId kWholeDocument{1309};
}  // namespace Text

void CZR_VyrnProjectInfoPane_Fonts::InitControls() {
  AttachControls({{"mPag"_code, &m_pages}, {"sCnt"_code, &m_count}, {"lvSz"_code, &m_list}});
}

void CZR_VyrnProjectInfoPane_Fonts::SetupControls() {
  m_list.SetColumns({{CZR_String(Text::kFontColumn), 300}, {CZR_String(Text::kCharactersColumn), 100}});
  std::vector<CZR_String> items{CZR_String(Text::kWholeDocument)};
  for (const auto& page : m_document.GetPages()) items.push_back(page->GetName());
  m_pages.SetItems(items);
}

void CZR_VyrnProjectInfoPane_Fonts::UpdateControlsFromData() {
  if (const CZR_VyrnPage* const page = m_document.GetCurrentPage())
    m_pages.SetCurSel(int(*m_document.GetPageIndex(*page)) + 1);
  ShowCounts();
}

bool CZR_VyrnProjectInfoPane_Fonts::OnCommand(Code command) {
  if (command == "mPag"_code) ShowCounts();
  return command == "mPag"_code;
}

void CZR_VyrnProjectInfoPane_Fonts::ShowCounts() {
  CZR_VyrnFontUsage usage;
  if (const CZR_VyrnPage* const page = m_document.GetPage(std::size_t(m_pages.GetCurSel() - 1))) {
    ZR_CountFonts(page->GetRoot(), usage);
  } else {
    ZR_CountFonts(m_document, usage);
  }
  std::vector<CZR_ListViewRow> rows;
  for (const auto& [name, use] : usage) rows.push_back({{{name}, {std::to_string(use.letters)}}});
  m_count.SetInt(long(rows.size()));
  m_list.SetRows(std::move(rows));
}
