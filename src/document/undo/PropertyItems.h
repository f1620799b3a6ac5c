// Items of the history for attributes of objects, and for whole objects.
#pragma once

#include "document/undo/UndoActionItem_Vyrn.h"

// The attributes that an edit has changed, of those in the attribute table. Plain values are written here. Gradients,
// pens, patterns and effects are written by a codec, which needs an object for that: a shape without an outline.
class AttributesItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit AttributesItem(CZR_VyrnDocument& document) : m_document(document) {}
  explicit AttributesItem(const CZR_VyrnPage& page);
  bool Record(const CZR_VyrnObject& object);  // not those of objects below it; false: they are recorded already
  // Another item now records these objects whole: here stay only the attributes of the groups
  // and folders that hold them.
  void OnTakenWhole(std::span<CZR_VyrnObject* const> objects);

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;

 private:
  struct Values {
    std::vector<AttributeId> changed;
    ObjectPtr holder;  // an object whose own attributes are the values
  };
  // A run of objects that have changed alike, and whose ids follow each other.
  struct Change {
    std::int64_t id = 0, count = 1;
    Values values{};
  };
  void RecordOne(const CZR_VyrnObject& object);
  std::int64_t FindEndOfRun(CZR_VyrnPage* page, std::int64_t first, std::int64_t end) const;
  static void WriteValues(CZR_XmlWriter& writer, PageCodec& codec, std::string_view name, const CZR_VyrnObject& values,
                          const CZR_VyrnObject* other);
  static bool ReadValues(const CZR_XmlElement& element, PageCodec& codec, Values& values);

  CZR_VyrnDocument& m_document;
  std::int64_t m_page = -1;
  struct Before {
    IdRun ids;
    ObjectPtr values;
  };
  std::vector<Before> m_before;   // while the edit is recorded
  std::vector<Change> m_changes;  // when the step is read
};

// Whole objects, for other changes: of their nodes, text or picture. A group is recorded by its members, since these
// may come and go during the edit.
class ObjectsItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit ObjectsItem(CZR_VyrnDocument& document) : m_document(document) {}
  explicit ObjectsItem(const CZR_VyrnPage& page);
  void Record(std::span<CZR_VyrnObject* const> objects, PageCodec& codec);

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;

 private:
  CZR_VyrnDocument& m_document;
  std::int64_t m_page = -1;
  std::vector<std::int64_t> m_ids;    // while the edit is recorded
  std::vector<std::string> m_before;  // while the edit is recorded
  std::vector<ObjectPtr> m_objects;   // when the step is read
};
