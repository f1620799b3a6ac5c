// Items of the history for pages and objects that come, go and move.
#pragma once

#include <functional>
#include <unordered_map>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoActionItem_Vyrn.h"

// Reads the page from the first element in `parent`; null: it is damaged.
std::unique_ptr<CZR_VyrnPage> ZR_ReadPage(CZR_VyrnDocument& document, std::int64_t number, const CZR_XmlElement& parent,
                                          PageCodec& codec);

void ZR_WriteMat(CZR_XmlWriter& writer, std::string_view name, const DocumentMat& mat);
// Reads the document's mat, unless it is damaged, or is the same in `other`: the mat's size also
// changes without an edit.
void ZR_ReadMat(const CZR_XmlElement& attribute, CZR_VyrnDocument& document, const CZR_XmlElement& other = {});

// The document's mat, and its pages in their order, with names, colours and marks. Pages that come
// or go are written whole.
class PagesItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit PagesItem(CZR_VyrnDocument& document) : m_document(document) {}
  void RecordPages();  // call it before the first change
  bool Had(std::int64_t number) const;
  void OnPageLeaves(const CZR_VyrnPage& page, PageCodec& codec);

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;
  bool IsStructure() const override { return true; }

 private:
  struct State {
    std::int64_t number = 0;
    CZR_String name{};
    CZR_Color color{};
    PageRegMarks marks{};
  };
  using List = std::vector<State>;
  List ListPages() const;
  static void WriteList(CZR_XmlWriter& writer, std::string_view name, const List& list);

  CZR_VyrnDocument& m_document;
  DocumentMat m_mat;                     // before the edit
  CZR_XmlElement m_readMat, m_otherMat;  // when the step is read; the file must outlive this item
  List m_list;                           // before the edit or, when the step is read, the list to restore
  std::unordered_map<std::int64_t, std::string> m_left;  // pages that the edit has removed, as text
  // When the step is read: the pages that return.
  std::unordered_map<std::int64_t, std::unique_ptr<CZR_VyrnPage>> m_pages;
};

class WholePageItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit WholePageItem(CZR_VyrnDocument& document) : m_document(document) {}
  WholePageItem(const CZR_VyrnPage& page, PageCodec& codec);

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;
  bool IsStructure() const override { return true; }

 private:
  CZR_VyrnDocument& m_document;
  std::int64_t m_number = -1;
  std::string m_before;                  // while the edit is recorded
  std::unique_ptr<CZR_VyrnPage> m_page;  // when the step is read
};

// The objects in a page's tree. For an object that moves, its places are written; for one that comes or goes also the
// object itself. The members of a container are written apart from it.
class TreeItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit TreeItem(CZR_VyrnDocument& document) : m_document(document) {}
  explicit TreeItem(const CZR_VyrnPage& page);                                  // call it before the first change
  void OnDeleting(std::span<CZR_VyrnObject* const> objects, PageCodec& codec);  // also all objects below them
  bool IsDeleting(const CZR_VyrnObject& object) const;
  bool Had(const CZR_VyrnObject& object);              // true: the object was there before the edit
  bool Covers(const CZR_VyrnObject& object) override;  // new ones are written whole
  void OnLeaving(std::span<CZR_VyrnObject* const> objects, PageCodec& codec);  // they may come back within the edit
  void Finish(const CZR_VyrnPage& page, PageCodec& codec);                     // call it when the page is removed
  // Gives the new objects, without those below them. Empty: the tree has changed in other ways, too.
  std::vector<CZR_VyrnObject*> GetOnlyAdded() const;

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;
  bool IsStructure() const override { return true; }

 private:
  struct Place {
    std::int64_t id = 0;
    std::int64_t parent = -1;  // -1: the object is not in the tree
    std::size_t index = 0;
    bool IsInTree() const { return parent >= 0; }
  };
  struct Change {
    Place places[2]{};  // before and after the edit
    // How many objects move together: their ids, and their places before and after, follow each other.
    std::size_t count = 1;
    ObjectPtr object{};  // when the step is read: the object that comes
  };
  static std::vector<Place> ListPlaces(const CZR_VyrnPage& page);
  static void AddChange(std::vector<Change>& changes, const Place& before, const Place& after);
  static std::vector<Change> Compare(std::span<const Place> was, std::span<const Place> is);
  struct InSameParent {
    Place before, after;
  };
  static void AddReordered(std::vector<Change>& changes, std::vector<InSameParent> objects);
  void WriteChange(const Change& change, CZR_XmlWriter& writer, const std::function<void()>& writeAdded) const;
  void WriteChanges(const CZR_VyrnPage& page, CZR_XmlWriter& writer, PageCodec& codec);
  // Writes the objects and all those below them, while they are still there.
  void Keep(std::span<CZR_VyrnObject* const> objects, PageCodec& codec, bool isDeleted);
  Change ReadChange(CZR_XmlElement element, PageCodec& codec) const;  // throws XmlIsDamaged; runs on any thread
  struct Arrival;
  std::vector<CZR_VyrnObject*> FindLeaving(CZR_VyrnPage& page) const;
  std::vector<ObjectPtr> TakeAll(std::vector<CZR_VyrnObject*> leaving);
  std::vector<Arrival> FindArrivals(std::vector<ObjectPtr>& taken, const std::vector<CZR_VyrnObject*>& parents) const;
  static void PutInPlace(std::vector<Arrival>& arrivals, CZR_VyrnObject& root);

  CZR_VyrnDocument& m_document;
  std::int64_t m_page = -1;
  std::vector<Place> m_before;  // while the edit is recorded
  IdSet m_had;                  // the ids in m_before, once Had was asked
  struct Kept {
    std::string text{};
    bool isDeleted = false;  // false: the object may come back within the edit
  };
  std::unordered_map<std::int64_t, Kept> m_kept;
  std::string m_finished;         // the item's text, written when the page was removed
  std::vector<Change> m_changes;  // when the step is read
  int m_side = 0;                 // which of a change's two places is to be restored
};
