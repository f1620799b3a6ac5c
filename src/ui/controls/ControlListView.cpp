#include "ui/controls/ControlListView.h"

#include <algorithm>

void CZR_ControlListView::Pad(CZR_ListViewRow& row) const {
  row.cells.resize(std::max({row.cells.size(), m_items.GetColumnCount(), std::size_t(1)}));
}

std::unique_ptr<ItemNode> CZR_ControlListView::MakeNode(CZR_ListViewRow row) {
  auto node = std::make_unique<ItemNode>();
  node->row = std::move(row);
  node->parent = &m_root;
  Pad(node->row);
  return node;
}

void CZR_ControlListView::SetColumns(const std::vector<ZR_LVCOLUMN>& columns) {
  m_items.SetColumns(columns);
  for (const std::unique_ptr<ItemNode>& node : m_root.children) Pad(node->row);
}

void CZR_ControlListView::OnInit() {
  m_items.Attach(m_impl.GetWidget(), m_root,
                 {.select = [this] { TellDialog(); },
                  .check = [this] { TellDialog(); },
                  .deleteKey = [this] { m_OnDeleteKey.Fire(GetSelectedItem()); },
                  .clickAgain =
                      [this] {
                        if (hearsEachClick) TellDialog();
                      },
                  .waitsForReturn = [this] { return waitsForReturn; },
                  .doubleClick = [this](ItemNode& node) { m_OnDoubleClick.Fire(PositionOf(node)); },
                  .contextMenu = [this](ItemNode& node) { m_OnContextMenu.Fire(PositionOf(node)); }});
}

void CZR_ControlListView::SetRows(std::vector<CZR_ListViewRow> rows) {
  m_items.Reset([&] {
    m_root.children.clear();
    for (CZR_ListViewRow& row : rows) m_root.children.push_back(MakeNode(std::move(row)));
  });
}

int CZR_ControlListView::InsertRow(CZR_ListViewRow row) {
  m_items.Insert(m_root, MakeNode(std::move(row)));
  return GetRowCount() - 1;
}

void CZR_ControlListView::DeleteRow(int row) {
  if (GetRow(row)) m_items.Remove(m_root, row, 1);
}

bool CZR_ControlListView::SetCell(int row, int column, ZR_LVITEM cell) {
  const CZR_ListViewRow* const found = GetRow(row);
  if (!found || column < 0 || column >= std::ssize(found->cells)) return false;
  ItemNode& node = *m_root.children[std::size_t(row)];
  m_items.Change(node, [&] { node.row.cells[std::size_t(column)] = std::move(cell); });
  return true;
}

const CZR_ListViewRow* CZR_ControlListView::GetRow(int row) const {
  return row >= 0 && row < GetRowCount() ? &m_root.children[std::size_t(row)]->row : nullptr;
}

void CZR_ControlListView::SelectRow(int row) { SelectRows({row}); }

void CZR_ControlListView::SelectRows(const std::vector<int>& rows) {
  std::vector<ItemNode*> nodes;
  for (const int row : rows) {
    if (GetRow(row)) nodes.push_back(m_root.children[std::size_t(row)].get());
  }
  m_items.Select(nodes);
}

int CZR_ControlListView::GetSelectedItem() const {
  const std::vector<int> selected = GetSelectedItems();
  return selected.empty() ? -1 : selected.front();
}

std::vector<int> CZR_ControlListView::GetSelectedItems() const {
  std::vector<int> rows;
  const std::vector<ItemNode*> selected = m_items.GetSelected();
  for (int row = 0; row < GetRowCount() && rows.size() < selected.size(); ++row)
    if (m_root.children[std::size_t(row)].get() == selected[rows.size()]) rows.push_back(row);
  return rows;
}

int CZR_ControlListView::PositionOf(const ItemNode& node) const {
  const auto found = std::ranges::find(m_root.children, &node, &std::unique_ptr<ItemNode>::get);
  return found == m_root.children.end() ? -1 : int(found - m_root.children.begin());
}
