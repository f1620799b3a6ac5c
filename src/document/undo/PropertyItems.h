// Attributes of objects, and whole objects, before and after.
#pragma once

#include "document/undo/UndoActionItem_Vyrn.h"

// All that is in the attribute table; only what changed is written. Plain values are written here; gradients, pens,
// patterns and effects as a codec writes them, with a shape that has no outline.
class AttributesItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit AttributesItem(CZR_VyrnDocument& document) : m_document(document) {}
  explicit AttributesItem(const CZR_VyrnPage& page);
  bool Record(const CZR_VyrnObject& object);  // without what is below it; false: it is recorded already
  // Another item has them with their attributes, from now on: here are only those of what holds them.
  void OnTakenWhole(std::span<CZR_VyrnObject* const> objects);

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;

 private:
  struct Values {
    std::vector<AttributeId> changed;
    ObjectPtr holder;  // its own attributes are the values
  };
  // Objects that are alike, and whose ids follow each other, are one.
  struct Change {
    std::int64_t id = 0, count = 1;
    Values values{};
  };
  void RecordOne(const CZR_VyrnObject& object);
  static void WriteValues(CZR_XmlWriter& writer, PageCodec& codec, std::string_view name, const CZR_VyrnObject& values,
                          const CZR_VyrnObject* other);
  static bool ReadValues(const CZR_XmlElement& element, PageCodec& codec, Values& values);

  CZR_VyrnDocument& m_document;
  std::int64_t m_page = -1;
  struct Before {
    IdRun ids;
    ObjectPtr values;
  };
  std::vector<Before> m_before;  // recorded
  RecordedIds m_recorded;
  std::vector<Change> m_changes;  // read
};

// Objects that change in other ways: their nodes, their text, their picture. Groups are taken apart, since their
// members may come and go meanwhile.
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
  std::vector<std::int64_t> m_ids;    // recorded
  std::vector<std::string> m_before;  // recorded
  RecordedIds m_recorded;
  std::vector<ObjectPtr> m_objects;  // read
};
