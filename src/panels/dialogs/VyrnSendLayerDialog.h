// Moves or copies what is selected to another page of the document.
#pragma once

#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnPage;

class CZR_VyrnSendLayerDialog : public CZR_Dialog {
 public:
  static void Run(CZR_VyrnPage& from);  // the document must have other pages

 private:
  explicit CZR_VyrnSendLayerDialog(CZR_VyrnPage& from) : m_from(from) {}
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;

  CZR_VyrnPage& m_from;
  std::vector<CZR_VyrnPage*> m_others;
  CZR_ControlStaticText m_layer;
  CZR_ControlDropList m_pages;
  CZR_ControlCheckBox m_copy;
};
