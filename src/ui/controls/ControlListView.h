// A table: rows of cells under columns; in the layout a QTreeView. A selected or ticked row reaches the dialog as a
// command: the list's code.
#pragma once

#include "core/events/Event.h"
#include "ui/ItemPeer.h"
#include "ui/controls/Control.h"

class CZR_ControlListView : public CZR_Control {
 public:
  void SetColumns(const std::vector<ZR_LVCOLUMN>& columns);  // every row gets a cell in each

  void SetRows(std::vector<CZR_ListViewRow> rows);  // what was selected stays, by position
  int InsertRow(CZR_ListViewRow row);               // at the end; its position
  void DeleteRow(int row);
  bool SetCell(int row, int column, ZR_LVITEM cell);  // false: there is none
  const CZR_ListViewRow* GetRow(int row) const;       // with the ticks that the user set; null: no such row
  int GetRowCount() const { return int(m_root.children.size()); }

  void SelectRow(int row);  // scrolls to it; -1: none
  void SelectRows(const std::vector<int>& rows);
  int GetSelectedItem() const;  // -1: none
  std::vector<int> GetSelectedItems() const;

  bool waitsForReturn = false;  // arrow keys only mark a row, and the dialog hears of it at Return

  TZR_Event<int> m_OnDeleteKey;    // the selected row, or -1
  TZR_Event<int> m_OnDoubleClick;  // on a row
  TZR_Event<int> m_OnContextMenu;  // of a row, which is not selected by it

 protected:
  void OnInit() override;

 private:
  std::unique_ptr<ItemNode> MakeNode(CZR_ListViewRow row);
  void Pad(CZR_ListViewRow& row) const;
  int PositionOf(const ItemNode& node) const;

  ItemNode m_root{};
  CZRNS_Items_Impl m_items{};
};
