// A pane of the project information that counts what is on one page, or on all.
#pragma once

#include <span>

#include "ui/Dialog.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlListView.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnDocument;
class CZR_VyrnObject;

class TallyPane : public CZR_Dialog {
 public:
  TallyPane(const CZR_VyrnDocument& document, std::vector<ZR_LVCOLUMN> columns)
      : m_document(document), m_columns(std::move(columns)) {}
  bool OnCommand(Code command) override;

 protected:
  using Roots = std::span<const CZR_VyrnObject* const>;
  // Fills the rows with what is on the pages that have those roots, and gives the total.
  virtual long Count(Roots roots, std::vector<CZR_ListViewRow>& rows) const = 0;

 private:
  void InitControls() override;
  void SetupControls() override;
  void ShowCounts();

  const CZR_VyrnDocument& m_document;
  std::vector<ZR_LVCOLUMN> m_columns;
  CZR_ControlDropList m_pages;  // the first item stands for all pages
  CZR_ControlStaticText m_total;
  CZR_ControlListView m_list;
};
