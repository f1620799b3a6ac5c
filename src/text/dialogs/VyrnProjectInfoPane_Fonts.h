// A pane of the project information: the fonts of a page or of all, and how many characters each has.
#pragma once

#include "ui/ControlDropList.h"
#include "ui/ControlListView.h"
#include "ui/ControlStaticText.h"
#include "ui/Dialog.h"

class CZR_VyrnDocument;

class CZR_VyrnProjectInfoPane_Fonts : public CZR_Dialog {
 public:
  static constexpr const char* kLayout = "CZRNS_VyrnProjectInfoFontsViewController";

  explicit CZR_VyrnProjectInfoPane_Fonts(const CZR_VyrnDocument& document) : m_document(document) {}
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void ShowCounts();

  const CZR_VyrnDocument& m_document;
  CZR_ControlDropList m_pages;  // the first item stands for all
  CZR_ControlStaticText m_count;
  CZR_ControlListView m_list;
};
