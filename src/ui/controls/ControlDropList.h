// Choosing one of several texts. A choice reaches the dialog as a command, typed text as the end of an edit.
#pragma once

#include <vector>

#include "ui/controls/ControlEditBox.h"

class CZR_ControlDropList : public CZR_Control {
 public:
  // The first gets chosen. An empty text is a line between the others, which counts.
  void SetItems(const std::vector<CZR_String>& items) { m_impl.SetItems(items); }

  // A picture before each text of the items set last, drawn when it is seen. Closed, the list shows the text; " "
  // leaves the picture alone.
  void SetItemPainter(long width, long height, ItemPainter paint) {
    m_impl.SetItemPainter(width, height, std::move(paint));
  }

  void SetCurSel(int item) { m_impl.SetValue(item); }  // -1: none: the layout's placeholderText, or dashes
  int GetCurSel() const { return int(m_impl.GetValue()); }
};

// Suggests texts, but takes others. In the layout an editable QComboBox.
class CZR_ControlComboBox : public CZR_ControlEditBox {
 public:
  void SetItems(const std::vector<CZR_String>& items) { m_impl.SetItems(items); }
  void SetCurSel(int item) { m_impl.SetValue(item); }
  int GetCurSel() const { return int(m_impl.GetValue()); }
};
