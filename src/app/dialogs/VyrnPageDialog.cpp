#include "app/dialogs/VyrnPageDialog.h"

#include "app/documents/Pages.h"
#include "app/documents/Texts.h"
#include "core/MessageBox.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

namespace Text {
constexpr TextId kPageNeedsName{3155};
}  // namespace Text

void CZR_VyrnPageDialog::Run(CZR_VyrnDocument& document, const CZR_VyrnPage* page) {
  CZR_VyrnPageDialog dialog(page ? page->GetName() : document.MakePageName(false));
  dialog.m_color.SetColor(page ? page->GetColor() : CZR_Color(StandardColor::White));
  dialog.m_title = page ? Text::kPageProperties : Text::kNewPage;
  if (dialog.DoModal("CZRNS_VyrnPageWindowController") != Answer::kOk) return;
  (page ? ZR_EditPage : ZR_AddPage)(document, dialog.m_name, dialog.m_color.GetColor());
}

void CZR_VyrnPageDialog::UpdateControlsFromData() {
  SetTitle(CZR_String(m_title));
  m_edit.SetText(m_name);
  m_edit.SelectAllText();
}

bool CZR_VyrnPageDialog::UpdateDataFromControls() {
  m_name = m_edit.GetText();
  m_name.Trim();
  if (m_name.empty()) ZR_MessageBoxById(Text::kPageNeedsName);
  return !m_name.empty();
}
