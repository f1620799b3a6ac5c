/*
 * Fills a drop list with the names of the document's other pages and, when confirmed, sends the
 * selection to the chosen one as a single edit.
 */
#include "panels/dialogs/VyrnSendLayerDialog.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/verbs/VyrnObjectClipboard.h"
#include "text/LayerName.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kSendToPage{4054};
}

void CZR_VyrnSendLayerDialog::Run(CZR_VyrnPage& from) {
  CZR_VyrnSendLayerDialog(from).DoModal("CZRNS_VyrnSendLayerWindowController");
}

void CZR_VyrnSendLayerDialog::InitControls() {
  AttachControls({{"sSll"_code, &m_layer}, {"mSlp"_code, &m_pages}, {"cSlc"_code, &m_copy}});
}

void CZR_VyrnSendLayerDialog::UpdateControlsFromData() {
  const CZR_VyrnObject* const single = m_from.GetSelection().GetSingle();
  m_layer.SetText(single ? ZR_GetLayerName(*single) : "-----");
  std::vector<CZR_String> names;
  for (const auto& page : m_from.GetDocument().GetPages()) {
    if (page.get() == &m_from) continue;
    // m_others and the list grow in step, so an index into one fits the other. With pages A, B and
    // C and B as the source, index 1 means C.
    m_others.push_back(page.get());
    names.push_back(page->GetName().empty() ? CZR_String(" ") : page->GetName());  // an empty item would be a line
  }
  m_pages.SetItems(names);
}

bool CZR_VyrnSendLayerDialog::UpdateDataFromControls() {
  CZR_VyrnPage& to = *m_others[std::size_t(m_pages.GetCurSel())];
  // Read before the edit runs, which then captures the plain value.
  const bool keepsSource = m_copy.GetCheck();
  ZR_RunEdit(m_from.GetDocument(), CZR_String(Text::kSendToPage), [&] {
    ZR_SendToPage(m_from, to, keepsSource);
    return true;
  });
  return true;
}
