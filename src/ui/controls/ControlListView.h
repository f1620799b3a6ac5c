// A table: rows of cells under columns; in the layout a QTreeView. A selected or ticked row reaches the dialog as a
// command: the list's code.
#pragma once

#include "core/events/Event.h"
#include "ui/ItemPeer.h"
#include "ui/controls/Control.h"

class CZR_ControlListView : public CZR_Control {
 public:
  void SetColumns(const std::vector<ZR_LVCOLUMN>& columns);  // every row gets a cell in each column

  void SetRows(std::vector<CZR_ListViewRow> rows);  // the selected positions stay selected
  int InsertRow(CZR_ListViewRow row);               // as the last row; gives its position
  void DeleteRow(int row);
  bool SetCell(int row, int column, ZR_LVITEM cell);  // false: there is no such cell
  const CZR_ListViewRow* GetRow(int row) const;  // with the ticks as the user has set them; null: there is no such row
  int GetRowCount() const { return int(m_root.children.size()); }

  void SelectRow(int row);  // scrolls to it; -1: none
  void SelectRows(const std::vector<int>& rows);
  int GetSelectedItem() const;  // -1: none
  std::vector<int> GetSelectedItems() const;

  bool waitsForReturn = false;  // arrow keys only mark a row, and the dialog hears of it at Return
  bool hearsEachClick = false;  // also on the row that is selected already

  TZR_Event<int> m_OnDeleteKey;    // the row that is selected; -1: none
  TZR_Event<int> m_OnDoubleClick;  // the row
  TZR_Event<int> m_OnContextMenu;  // the row, which is not selected by it

 protected:
  void OnInit() override;

 private:
  std::unique_ptr<ItemNode> MakeNode(CZR_ListViewRow row);
  void Pad(CZR_ListViewRow& row) const;
  int PositionOf(const ItemNode& node) const;

  ItemNode m_root{};
  CZRNS_Items_Impl m_items{};
};
