// The rows of lists and trees, and the native side that shows them; its body is in ui/qt/.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "core/text/String.h"

class CZR_Image;
class QWidget;

// One cell of a row. What is empty is not shown. Icons are files in res/icons/; progress is a percentage.
struct ZR_LVITEM {
  CZR_String text{}, icon{};
  std::optional<bool> check{};
  std::optional<int> progress{};
  std::shared_ptr<const CZR_Image>
      picture{};                             // in place of an icon, at its own size; all rows are as high as the first
  std::function<CZR_Image()> makePicture{};  // makes `picture` when the cell is first seen
  bool isBold = false;
};

struct CZR_ListViewRow {
  std::vector<ZR_LVITEM> cells{};
  std::uintptr_t value = 0;  // for the caller's use
};

struct ZR_LVCOLUMN {
  CZR_String title{};
  int width = 100;
};

// A row of a list or an item of a tree, with the items below it. The root is never shown.
struct ItemNode {
  CZR_ListViewRow row{};
  long id = 0;  // CZR_ControlTree numbers its items; 0 in lists
  ItemNode* parent = nullptr;
  std::vector<std::unique_ptr<ItemNode>> children{};
};

// What the user does with rows. `expand` is also called when the program opens an item; without it,
// all rows are of one level.
struct ItemEvents {
  std::function<void()> select{}, check{}, deleteKey{};
  // Called for a click on a row that was selected already.
  std::function<void()> clickAgain{};
  std::function<bool()> waitsForReturn{};  // true: arrows only mark a row, and Return selects it, which acts at once
  std::function<void(ItemNode&)> doubleClick{}, expand{}, contextMenu{};
  CZR_String dropType{};  // the type of data that may be dropped on a row; empty: none
  std::function<void(ItemNode&, std::string_view data)> drop{};
};

// All changes of the nodes go through Reset, Insert, Remove or Change, which also work without a widget.
class CZRNS_Items_Impl {
 public:
  CZRNS_Items_Impl();
  ~CZRNS_Items_Impl();
  void Attach(QWidget* widget, ItemNode& root, ItemEvents events);
  void SetColumns(const std::vector<ZR_LVCOLUMN>& columns);  // without columns there is no header
  std::size_t GetColumnCount() const { return m_columns.size(); }

  void Reset(const std::function<void()>& change);                // rows that are still there stay selected
  void Insert(ItemNode& parent, std::unique_ptr<ItemNode> node);  // as the last child
  void Remove(ItemNode& parent, long first, long count);
  void Change(ItemNode& node, const std::function<void()>& change);

  std::vector<ItemNode*> GetSelected() const;        // from top to bottom
  void Select(const std::vector<ItemNode*>& nodes);  // opens the nodes that hide them, and scrolls to the first
  void Expand(ItemNode& node, bool open);

 private:
  class Model;
  class Quiet;
  std::vector<ZR_LVCOLUMN> m_columns;
  std::unique_ptr<Model> m_model;  // null: no widget
};
