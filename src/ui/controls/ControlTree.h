// Items with others below them; in the layout a QTreeView. Each item has an id, which no later one gets when the item
// has gone. As an item, 0 means none; as a parent, the top level.
#pragma once

#include <unordered_map>

#include "ui/ItemPeer.h"
#include "ui/controls/Control.h"

struct ZR_TVITEM {
  CZR_String text{}, icon{};                   // in res/icons/
  std::uintptr_t value = 0;                    // for the caller's use
  std::shared_ptr<const CZR_Image> picture{};  // in place of an icon
};

class CZR_ControlTree : public CZR_Control {
 public:
  long InsertItem(const ZR_TVITEM& item, long parent = 0);  // as the last one below `parent`; gives its id
  bool SetItem(long id, const ZR_TVITEM& item);             // false: the item has gone
  std::optional<ZR_TVITEM> GetItem(long id) const;
  bool DeleteItem(long id);  // with those below it
  void DeleteChildren(long id);
  void DeleteAllItems();  // the next ids begin anew

  void SelectItem(long id);  // opens the items that hide it
  long GetSelectedItem() const;
  void ExpandItem(long id, bool open = true);
  long GetParent(long id) const;
  std::vector<long> GetChildren(long id = 0) const;

 protected:
  void OnInit() override;
  // What the user did to an item.
  virtual void OnSelect(long /*id*/) {}
  virtual void OnExpand(long /*id*/) {}       // the item opens: its children may be added only now
  virtual void OnContextMenu(long /*id*/) {}  // the right button was clicked on it
  virtual void OnDrop(long /*id*/, std::string_view /*data*/) {}
  virtual std::string_view GetDropType() const { return {}; }  // the type of data that may fall on items; empty: none

 private:
  ItemNode* Find(long id) const;  // null: gone
  void Forget(const ItemNode& node);

  ItemNode m_root{};
  std::unordered_map<long, ItemNode*> m_nodes{};
  long m_nextId = 1;
  CZRNS_Items_Impl m_items{};
};
