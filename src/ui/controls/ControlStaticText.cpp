#include "ui/controls/ControlStaticText.h"

#include "core/net/Url.h"

void CZR_ControlStaticText::SetInt(long value) { SetText(std::to_string(value)); }

void CZR_ControlStaticText::SetDouble(double value, int decimals) { SetText(ZR_FormatText("%.*f", decimals, value)); }

void CZR_ControlStaticLink::SetText(std::string_view text) {
  m_text = CZR_String(text);
  m_impl.SetLink(text);
}

void CZR_ControlStaticLink::OnAction() {
  if (m_url.empty()) return m_OnClick.Fire(*this);
  CZR_Url(m_url).Launch();
}
