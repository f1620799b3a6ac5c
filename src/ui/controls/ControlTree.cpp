#include "ui/controls/ControlTree.h"

#include <algorithm>

namespace {

CZR_ListViewRow ToRow(const ZR_TVITEM& item) {
  return {.cells = {{.text = item.text, .icon = item.icon, .picture = item.picture}}, .value = item.value};
}

}  // namespace

void CZR_ControlTree::OnInit() {
  const auto select = [this] {
    OnSelect(GetSelectedItem());
    TellDialog();
  };
  m_items.Attach(m_impl.GetWidget(), m_root,
                 {.select = select,
                  .clickAgain = select,
                  .expand = [this](ItemNode& node) { OnExpand(node.id); },
                  .contextMenu = [this](ItemNode& node) { OnContextMenu(node.id); },
                  .dropType = CZR_String(GetDropType()),
                  .drop = [this](ItemNode& node, std::string_view data) { OnDrop(node.id, data); }});
}

ItemNode* CZR_ControlTree::Find(long id) const {
  if (id == 0) return const_cast<ItemNode*>(&m_root);
  const auto found = m_nodes.find(id);
  return found == m_nodes.end() ? nullptr : found->second;
}

long CZR_ControlTree::InsertItem(const ZR_TVITEM& item, long parent) {
  ItemNode* above = Find(parent);
  if (!above) above = &m_root;
  auto node = std::make_unique<ItemNode>();
  node->row = ToRow(item);
  node->id = m_nextId++;
  node->parent = above;
  m_nodes[node->id] = node.get();
  m_items.Insert(*above, std::move(node));
  return m_nextId - 1;
}

bool CZR_ControlTree::SetItem(long id, const ZR_TVITEM& item) {
  ItemNode* const node = id ? Find(id) : nullptr;
  if (node) m_items.Change(*node, [&] { node->row = ToRow(item); });
  return node;
}

std::optional<ZR_TVITEM> CZR_ControlTree::GetItem(long id) const {
  const ItemNode* const node = id ? Find(id) : nullptr;
  if (!node) return std::nullopt;
  const ZR_LVITEM& cell = node->row.cells.front();
  return ZR_TVITEM{cell.text, cell.icon, node->row.value, cell.picture};
}

bool CZR_ControlTree::DeleteItem(long id) {
  ItemNode* const node = id ? Find(id) : nullptr;
  if (!node) return false;
  const auto& siblings = node->parent->children;
  const auto place = std::ranges::find(siblings, node, &std::unique_ptr<ItemNode>::get) - siblings.begin();
  Forget(*node);
  m_items.Remove(*node->parent, place, 1);
  return true;
}

void CZR_ControlTree::DeleteChildren(long id) {
  ItemNode* const node = Find(id);
  if (!node || node->children.empty()) return;
  for (const auto& child : node->children) Forget(*child);
  m_items.Remove(*node, 0, std::ssize(node->children));
}

void CZR_ControlTree::DeleteAllItems() {
  DeleteChildren(0);
  m_nextId = 1;
}

void CZR_ControlTree::Forget(const ItemNode& node) {
  for (const auto& child : node.children) Forget(*child);
  m_nodes.erase(node.id);
}

void CZR_ControlTree::SelectItem(long id) {
  ItemNode* const node = id ? Find(id) : nullptr;
  m_items.Select(node ? std::vector{node} : std::vector<ItemNode*>{});
}

long CZR_ControlTree::GetSelectedItem() const {
  const std::vector<ItemNode*> selected = m_items.GetSelected();
  return selected.empty() ? 0 : selected.front()->id;
}

void CZR_ControlTree::ExpandItem(long id, bool open) {
  if (ItemNode* const node = id ? Find(id) : nullptr) m_items.Expand(*node, open);
}

long CZR_ControlTree::GetParent(long id) const {
  const ItemNode* const node = id ? Find(id) : nullptr;
  return node ? node->parent->id : 0;
}

std::vector<long> CZR_ControlTree::GetChildren(long id) const {
  std::vector<long> ids;
  if (const ItemNode* const node = Find(id))
    for (const auto& child : node->children) ids.push_back(child->id);
  return ids;
}
