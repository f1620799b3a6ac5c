// Pages and objects that come, go and move.
#pragma once

#include <functional>
#include <unordered_map>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoActionItem_Vyrn.h"

// The first element in it; null: it is damaged.
std::unique_ptr<CZR_VyrnPage> ZR_ReadPage(CZR_VyrnDocument& document, std::int64_t number, const CZR_XmlElement& parent,
                                          PageCodec& codec);

void ZR_WriteMat(CZR_XmlWriter& writer, std::string_view name, const DocumentMat& mat);
// The document keeps its own where it is damaged, and where `other` says the same: sizes also change without an edit.
void ZR_ReadMat(const CZR_XmlElement& attribute, CZR_VyrnDocument& document, const CZR_XmlElement& other = {});

// The mat and the pages of a document in their order, with names, colours and marks; those that come or go are written
// whole.
class PagesItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit PagesItem(CZR_VyrnDocument& document) : m_document(document) {}
  void RecordPages();  // as they are before the first change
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
  DocumentMat m_mat;                                                        // recorded: the one before
  CZR_XmlElement m_readMat, m_otherMat;                                     // read; the file outlives its items
  List m_list;                                                              // recorded: before; read: as wanted
  std::unordered_map<std::int64_t, std::string> m_left;                     // recorded: pages that have gone
  std::unordered_map<std::int64_t, std::unique_ptr<CZR_VyrnPage>> m_pages;  // read: those that come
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
  std::string m_before;                  // recorded
  std::unique_ptr<CZR_VyrnPage> m_page;  // read
};

// The tree of a page. Objects that change their place among the others are written with their places, those that come
// or go with what they are; containers without what is in them.
class TreeItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit TreeItem(CZR_VyrnDocument& document) : m_document(document) {}
  explicit TreeItem(const CZR_VyrnPage& page);                                  // as it is before the first change
  void OnDeleting(std::span<CZR_VyrnObject* const> objects, PageCodec& codec);  // with all below them
  bool IsDeleting(const CZR_VyrnObject& object) const;
  bool Had(const CZR_VyrnObject& object);                                      // before the edit
  void OnLeaving(std::span<CZR_VyrnObject* const> objects, PageCodec& codec);  // they may not come back
  void Finish(const CZR_VyrnPage& page, PageCodec& codec);                     // the page leaves
  // The new objects, without those below them; none when the tree has changed in any other way, too.
  std::vector<CZR_VyrnObject*> GetOnlyAdded() const;

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;
  bool IsStructure() const override { return true; }

 private:
  struct Place {
    std::int64_t id = 0;
    std::int64_t parent = -1;  // -1: it is not in the tree
    std::size_t index = 0;
    bool IsInTree() const { return parent >= 0; }
  };
  struct Change {
    Place places[2]{};  // before, after
    // Objects that move together are one: this many ids, and places on both sides, that follow each other.
    std::size_t count = 1;
    ObjectPtr object{};  // read: one that comes
  };
  static std::vector<Place> ListPlaces(const CZR_VyrnPage& page);
  static void AddChange(std::vector<Change>& changes, const Place& before, const Place& after);
  static std::vector<Change> Compare(std::span<const Place> was, std::span<const Place> is);
  static void AddReordered(std::vector<Change>& changes, std::vector<std::pair<Place, Place>> stay);
  void WriteChange(const Change& change, CZR_XmlWriter& writer, const std::function<void()>& writeAdded) const;
  void WriteChanges(const CZR_VyrnPage& page, CZR_XmlWriter& writer, PageCodec& codec);
  // With all below them.
  void Keep(std::span<CZR_VyrnObject* const> objects, PageCodec& codec, bool isDeleted);
  Change ReadChange(CZR_XmlElement element, PageCodec& codec) const;  // throws XmlIsDamaged; on any thread
  struct Arrival;
  std::vector<CZR_VyrnObject*> FindLeaving(CZR_VyrnPage& page) const;
  std::vector<Arrival> FindArrivals(std::vector<ObjectPtr>& taken, const std::vector<CZR_VyrnObject*>& parents) const;
  static void PutInPlace(std::vector<Arrival>& arrivals, CZR_VyrnObject& root);

  CZR_VyrnDocument& m_document;
  std::int64_t m_page = -1;
  std::vector<Place> m_before;  // recorded
  IdSet m_had;                  // those of them, once it was asked
  struct Kept {
    std::string text{};
    bool isDeleted = false;  // else it may come back
  };
  std::unordered_map<std::int64_t, Kept> m_kept;
  std::string m_finished;         // what was written when the page left
  std::vector<Change> m_changes;  // read
  int m_side = 0;                 // of their places: the one that is wanted
};
