// Item of the history for objects that are moved, scaled and turned: all that a transform changes of them.
#pragma once

#include <unordered_map>

#include "document/objects/VyrnObject.h"
#include "document/undo/UndoActionItem_Vyrn.h"

struct CZR_UndoTransformState {
  std::int64_t id = 0;
  CZR_Matrix matrix{};
  double strokeWidth = 1;
  PivotPoint rotationCenter{};
  CZR_Color layerColor{};  // the color of the object's layer: it changes when the object moves to another group
  GradientPtr gradient{};  // null: the object has none

  CZR_UndoTransformState() = default;
  explicit CZR_UndoTransformState(const CZR_VyrnObject& object);
};

class TransformItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit TransformItem(CZR_VyrnDocument& document) : m_document(document) {}
  explicit TransformItem(const CZR_VyrnPage& page);
  void Record(std::span<CZR_VyrnObject* const> objects);  // also all objects below them
  void OnTakenWhole(std::span<CZR_VyrnObject* const> objects) { m_recorded.OnTakenWhole(objects); }
  // Another item now records the object's attributes, and undo sets them before these. So what moving changes of them
  // is recorded now at the latest: a gradient may get another line before its object moves.
  void OnAttributesTaken(const CZR_VyrnObject& object);

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;

 private:
  // A run of objects that are alike, and whose ids follow each other: a page may hold 100,000. Values that few
  // objects have are in Rare.
  struct Before {
    IdRun ids;
    std::uint32_t matrix, color;  // indices in m_matrices and m_colors
    double strokeWidth;
  };
  struct Rare {
    PivotPoint rotationCenter;
    GradientPtr gradient;
  };
  // A run of objects as read: only what differs is written and put back.
  struct Change {
    std::int64_t id = 0, count = 1;  // the first id of the run, and the number of objects
    bool hasMatrix = false, hasStroke = false, hasPivot = false, hasColor = false;
    CZR_UndoTransformState state{};
    std::vector<double> gradientLines{};  // from and to of the gradient; empty: it stays where it is
  };
  void RecordOne(const CZR_VyrnObject& object);
  bool ReadChange(CZR_XmlElement element, UndoDirection direction);
  CZR_UndoTransformState GetState(const Before& before, std::int64_t id) const;
  bool HasOnlyMoved(const Before& before, const CZR_VyrnObject& object) const;
  void ApplyTo(CZR_VyrnObject& object, const Change& change);

  CZR_VyrnDocument& m_document;
  std::int64_t m_page = -1;
  std::vector<Before> m_before;  // this and the next three: while the edit is recorded
  std::vector<CZR_Matrix> m_matrices;
  std::vector<CZR_Color> m_colors;
  std::unordered_map<std::int64_t, Rare> m_rare;
  std::vector<Change> m_changes;  // when the step is read
};
