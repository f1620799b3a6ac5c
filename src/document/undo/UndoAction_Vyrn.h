// One step of the history: what an edit has changed. While the edit goes on it has items,
// afterwards only its file's name.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "document/objects/ObjectFlags.h"
#include "document/undo/KeptObjects.h"
#include "document/undo/UndoActionItem_Vyrn.h"

class AttributesItem;
class ObjectsItem;
class PagesItem;
class TransformItem;
class TreeItem;

class CZR_UndoAction_Vyrn {
 public:
  CZR_UndoAction_Vyrn(CZR_VyrnDocument& document, std::string_view name);
  CZR_UndoAction_Vyrn(const CZR_UndoAction_Vyrn&) = delete;
  CZR_UndoAction_Vyrn& operator=(const CZR_UndoAction_Vyrn&) = delete;
  ~CZR_UndoAction_Vyrn();
  const CZR_String& GetName() const { return m_name; }

  // Call these before a change; objects above and below the given ones are looked after. No call is needed for
  // attributes that are Set; for objects that are added, grouped, restacked, moved to another parent, replaced, deleted
  // or dropped; for matrices that ApplyMatrix bakes; and for pages that come, go, move or get another name.
  using Objects = std::span<CZR_VyrnObject* const>;
  using One = std::array<CZR_VyrnObject*, 1>;
  void RecordTransforms(Objects objects);  // before they are moved, scaled, turned or mirrored; not for baked nodes
  void RecordObjects(Objects objects);   // before any other change, as of nodes, letters or pictures; writes them whole
  void RecordDeletion(Objects objects);  // before they are deleted: only saves time
  void RecordTransforms(CZR_VyrnObject& object) { RecordTransforms(One{&object}); }
  void RecordObjects(CZR_VyrnObject& object) { RecordObjects(One{&object}); }
  void RecordDeletion(CZR_VyrnObject& object) { RecordDeletion(One{&object}); }
  void RecordPage(const CZR_VyrnPage& page);                    // before any change of the page: writes it whole
  void AddItem(std::unique_ptr<CZR_UndoActionItem_Vyrn> item);  // for changes of texts: see text/TextItems.h
  bool Covers(const CZR_VyrnObject& object) const;  // false: nothing was recorded of the object, which is on a page

  // The document calls these before it makes such a change.
  void OnAttributesChange(const CZR_VyrnPage& page, const CZR_VyrnObject& object);  // the object's own attributes
  void OnPagesChange();
  void OnPageLeaves(const CZR_VyrnPage& page);
  void OnTreeChanges(CZR_VyrnPage& page);
  void OnObjectsLeave(CZR_VyrnPage& page, Objects leaving, Leaving how);  // of one parent; also all below them
  void OnMatricesChange(CZR_VyrnObject& object);                          // also those of objects below it
  void OnBaking(CZR_VyrnObject& object);
  KeptObjects& GetDeletion() { return m_deletion; }  // what a page's DeleteObjects has deleted in this edit

  // Ends the edit: takes the states afterwards, and writes all into the file, which belongs to the action from then on.
  // False: it could not be written, and the action stays in memory.
  bool Store(const CZR_Path& file);
  const CZR_Path& GetFile() const { return m_file; }  // empty: the action is in memory
  bool Replay(UndoDirection direction);               // false: its file is missing or damaged, and nothing has changed
  bool RollBack();                                    // undoes the edit; call it in place of Store
  // So that the last edit is quickly undone, the objects that it has deleted stay in memory. This frees them when the
  // next edit is done: from then on they are only in the file.
  void ForgetDeletion();
  // Has undo and redo read all from the file, also objects that the edit has added: those in memory may no longer fit.
  void ForgetObjects();

  static bool ReplayFile(CZR_VyrnDocument& document, const CZR_Path& file, UndoDirection direction);

 private:
  struct Selected {  // the selection of the current page
    std::int64_t page = -1;
    std::vector<std::int64_t> ids;
    std::optional<Point> typingAt{};  // the insertion point while the user types a text; none: he does not
  };
  static Selected GetSelected(const CZR_VyrnDocument& document);
  static void WriteSelected(CZR_XmlWriter& writer, std::string_view name, const Selected& selected);
  static void Select(CZR_VyrnDocument& document, const CZR_XmlElement& selected);
  static void Select(CZR_VyrnDocument& document, const Selected& selected);
  static void Select(CZR_VyrnPage& page, Objects objects, std::optional<Point> typingAt);
  bool ReplayText(UndoDirection direction);

  // The items for one page, one of each kind; null: nothing was recorded yet.
  struct PageItems {
    std::int64_t page;
    TreeItem* tree = nullptr;
    TransformItem* transforms = nullptr;
    AttributesItem* attributes = nullptr;
    ObjectsItem* objects = nullptr;
  };
  template <class Record>
  void ForEachPage(Objects objects, Record record);
  // True: the page is new or written whole, and nothing on it needs an item.
  bool IsWhole(const CZR_VyrnPage& page) const;
  PageItems& NeedItems(const CZR_VyrnPage& page);
  template <class Item>
  Item& Need(const CZR_VyrnPage& page, Item* PageItems::*which);
  void RecordWhole(Objects objects);
  void KeepObjects();
  void Write(CZR_XmlWriter& writer);
  void WriteText();
  void DropItems();

  CZR_VyrnDocument& m_document;
  CZR_String m_name;
  CZR_Path m_file;
  std::string m_text;                    // the action itself when it has no file
  std::unique_ptr<PageCodec> m_codec;    // null: the document has none, or the edit is over
  Selected m_selected, m_selectedAfter;  // once the edit is over, only objects in m_deletion and m_addition
  KeptObjects m_deletion, m_addition;    // empty: nothing was deleted or added, or the edit has done more than that
  std::size_t m_treeChanges = 0;
  std::vector<std::unique_ptr<CZR_UndoActionItem_Vyrn>> m_items;
  PagesItem* m_pages = nullptr;  // in m_items
  std::vector<PageItems> m_pageItems;
  std::vector<std::int64_t> m_wholePages;
};

// Called before an object's own attributes change. If it is on a page, the open edit records them.
void ZR_OnAttributesChange(const CZR_VyrnObject& object);
