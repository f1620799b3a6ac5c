// Pages behind tabs, and a row of buttons of which one is down.
#pragma once

#include "core/events/Event.h"
#include "ui/controls/Control.h"

// In the layout a QTabWidget. It may have pages of its own there.
class CZR_ControlTab : public CZR_Control {
 public:
  // Adds a page at the end, and shows it; the layout has its title. Gives the number of pages;
  // -1: the layout is missing.
  int AddTab(CZR_Dialog& page, std::string_view layout);
  void RemoveTab(int index) { m_impl.RemovePage(index); }  // `page` lives on
  int GetTabCount() const { return m_impl.GetPageCount(); }

  void SelectTab(int index);
  int GetSelectedTab() const { return int(m_impl.GetValue()); }  // -1: it has no pages

  TZR_Event<CZR_ControlTab&> m_OnPage;  // another page is shown, chosen by the user or by SelectTab

 protected:
  void OnAction() override { m_OnPage.Fire(*this); }
};

// In the layout: a widget with a code that holds checkable buttons without codes.
class CZR_ControlSegmentedView : public CZR_Control {
 public:
  void SelectSegment(int index) { m_impl.SetValue(index); }
  int GetSelectedSegment() const { return int(m_impl.GetValue()); }  // -1: none
};
