// One undoable step: what an edit changes. While the edit goes on it holds items, afterwards only the name of a file.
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

  // Call these before a change; what is above and below the objects is looked after. No call is needed for attributes
  // that are Set, for objects that are added, grouped, restacked, moved to another parent, replaced, deleted or
  // dropped, for matrices that ApplyMatrix bakes, nor for pages that come, go, move or get another name.
  using Objects = std::span<CZR_VyrnObject* const>;
  using One = std::array<CZR_VyrnObject*, 1>;
  void RecordTransforms(Objects objects);  // moved, scaled, turned, mirrored; not what is baked into nodes
  void RecordObjects(Objects objects);     // anything else: nodes, letters, pictures; they are written whole
  void RecordDeletion(Objects objects);    // they leave for good; without it that only takes longer
  void RecordTransforms(CZR_VyrnObject& object) { RecordTransforms(One{&object}); }
  void RecordObjects(CZR_VyrnObject& object) { RecordObjects(One{&object}); }
  void RecordDeletion(CZR_VyrnObject& object) { RecordDeletion(One{&object}); }
  void RecordPage(const CZR_VyrnPage& page);  // written whole: after it nothing else on the page needs a call
  void AddItem(std::unique_ptr<CZR_UndoActionItem_Vyrn> item);  // a text's own: see text/TextItems.h

  // The document tells of these before they happen.
  void OnAttributesChange(const CZR_VyrnPage& page, const CZR_VyrnObject& object);  // its own
  void OnPagesChange();
  void OnPageLeaves(const CZR_VyrnPage& page);
  void OnTreeChanges(CZR_VyrnPage& page);
  void OnObjectsLeave(CZR_VyrnPage& page, Objects leaving, Leaving how);  // their one parent, with all below them
  void OnMatricesChange(CZR_VyrnObject& object);                          // its own and those below it
  void OnBaking(CZR_VyrnObject& object);
  KeptObjects& GetDeletion() { return m_deletion; }  // what a page's DeleteObjects deletes

  // The edit is over: the states afterwards are taken now, and all goes into the file, which is the action's own from
  // then on. False: it cannot be written, and is kept in memory.
  bool Store(const CZR_Path& file);
  const CZR_Path& GetFile() const { return m_file; }  // empty: it is in memory
  bool Replay(UndoDirection direction);               // false, and nothing has changed: the file is missing or damaged
  bool RollBack();                                    // instead of Store
  // From then on only the file has the objects. Added ones cost nothing while they are on their page.
  void ForgetDeletion();
  void ForgetObjects();

  static bool ReplayFile(CZR_VyrnDocument& document, const CZR_Path& file, UndoDirection direction);

 private:
  struct Selected {  // of the current page
    std::int64_t page = -1;
    std::vector<std::int64_t> ids;
    std::optional<Point> typingAt{};  // while the user types: the insertion point
  };
  static Selected GetSelected(const CZR_VyrnDocument& document);
  static void WriteSelected(CZR_XmlWriter& writer, std::string_view name, const Selected& selected);
  static void Select(CZR_VyrnDocument& document, const CZR_XmlElement& selected);
  static void Select(CZR_VyrnDocument& document, const Selected& selected);
  static void Select(CZR_VyrnPage& page, Objects objects, std::optional<Point> typingAt);
  bool ReplayText(UndoDirection direction);

  // What is recorded of a page, one item a kind; null: nothing yet.
  struct PageItems {
    std::int64_t page;
    TreeItem* tree = nullptr;
    TransformItem* transforms = nullptr;
    AttributesItem* attributes = nullptr;
    ObjectsItem* objects = nullptr;
  };
  template <class Record>
  void ForEachPage(Objects objects, Record record);
  bool IsWhole(const CZR_VyrnPage& page) const;  // written whole or new: nothing on it needs an item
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
  std::string m_text;                    // in place of the file
  std::unique_ptr<PageCodec> m_codec;    // null: there is none, or the edit is over
  Selected m_selected, m_selectedAfter;  // once the edit is over, only those of kept objects
  KeptObjects m_deletion, m_addition;    // empty: there is none, or the edit did more than that
  std::size_t m_treeChanges = 0;
  std::vector<std::unique_ptr<CZR_UndoActionItem_Vyrn>> m_items;
  PagesItem* m_pages = nullptr;  // one of them
  std::vector<PageItems> m_pageItems;
  std::vector<std::int64_t> m_wholePages;
};

// Called before an object's own attributes change: the open edit, if it is on a page, keeps them for undo.
void ZR_OnAttributesChange(const CZR_VyrnObject& object);
