// Choosing one of several texts. A choice reaches the dialog as a command, typed text as the end of an edit.
#pragma once

#include <vector>

#include "ui/controls/ControlEditBox.h"

class CZR_ControlDropList : public CZR_Control {
 public:
  // Chooses the first item. An empty text is a line between the others; it counts as an item.
  void SetItems(const std::vector<CZR_String>& items) { m_impl.SetItems(items); }

  // Has a picture drawn before the text of each item, when it is first seen. The closed list shows the text alone; an
  // item whose text is " " is only a picture, and the closed list shows that.
  void SetItemPainter(long width, long height, ItemPainter paint) {
    m_impl.SetItemPainter(width, height, std::move(paint));
  }

  void SetCurSel(int item) { m_impl.SetValue(item); }  // -1: none: the layout's placeholderText, or dashes
  int GetCurSel() const { return int(m_impl.GetValue()); }
};

// A box that suggests texts, but takes others. In the layout an editable QComboBox.
class CZR_ControlComboBox : public CZR_ControlEditBox {
 public:
  void SetItems(const std::vector<CZR_String>& items) { m_impl.SetItems(items); }
  void SetCurSel(int item) { m_impl.SetValue(item); }
  int GetCurSel() const { return int(m_impl.GetValue()); }
};
