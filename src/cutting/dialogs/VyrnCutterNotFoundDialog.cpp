#include "cutting/dialogs/VyrnCutterNotFoundDialog.h"

namespace Text {
constexpr TextId kEclipsNotFound{3077}, kCutterNotFound{3107}, kLookedAt{20208};
}

void CZR_VyrnCutterNotFoundDialog::InitControls() {
  AttachControls({{"sMsg"_code, &m_message}, {"sPrt"_code, &m_where}});
  m_message.SetText(CZR_String(m_isEclips ? Text::kEclipsNotFound : Text::kCutterNotFound));
  m_where.SetText(ZR_FormatText(CZR_String(Text::kLookedAt), m_port));
  m_where.Show(!m_port.empty());
}
