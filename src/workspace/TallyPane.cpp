#include "workspace/TallyPane.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

namespace Text {
constexpr TextId kAllPages{1309};
}

void TallyPane::InitControls() {
  AttachControls({{"mPag"_code, &m_pages}, {"sCnt"_code, &m_total}, {"lvSz"_code, &m_list}});
}

void TallyPane::SetupControls() {
  m_list.SetColumns(m_columns);
  std::vector<CZR_String> items{CZR_String(Text::kAllPages)};
  for (const auto& page : m_document.GetPages()) items.push_back(page->GetName().empty() ? " " : page->GetName());
  m_pages.SetItems(items);
  if (const CZR_VyrnPage* const page = m_document.GetCurrentPage())
    m_pages.SetCurSel(int(*m_document.GetPageIndex(*page)) + 1);
  ShowCounts();
}

bool TallyPane::OnCommand(Code command) {
  if (command != m_pages.GetCode()) return false;
  ShowCounts();
  return true;
}

void TallyPane::ShowCounts() {
  const CZR_VyrnPage* const chosen = m_document.GetPage(std::size_t(m_pages.GetCurSel() - 1));
  std::vector<const CZR_VyrnObject*> roots;
  for (const auto& page : m_document.GetPages()) {
    if (!chosen || page.get() == chosen) roots.push_back(&page->GetRoot());
  }
  std::vector<CZR_ListViewRow> rows;
  m_total.SetInt(Count(roots, rows));
  m_list.SetRows(std::move(rows));
}
