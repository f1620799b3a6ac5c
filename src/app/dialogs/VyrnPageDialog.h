// Asks for the name and the colour of a page: a new one, or the one that is shown.
#pragma once

#include "ui/Dialog.h"
#include "ui/color/ControlColorButton.h"
#include "ui/controls/ControlEditBox.h"

class CZR_VyrnDocument;
class CZR_VyrnPage;

class CZR_VyrnPageDialog : public CZR_Dialog {
 public:
  static void Run(CZR_VyrnDocument& document, const CZR_VyrnPage* page);  // null: asks for a new page

 private:
  explicit CZR_VyrnPageDialog(const CZR_String& name) : m_name(name) {}
  void InitControls() override { AttachControls({{"ePgn"_code, &m_edit}, {"bPgc"_code, &m_color}}); }
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;

  CZR_String m_name;
  TextId m_title{};
  CZR_ControlEditBox m_edit;
  CZR_ControlColorButton m_color;
};
