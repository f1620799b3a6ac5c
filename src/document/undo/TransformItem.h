// Objects that are moved, scaled and turned: what a transform changes of them, before and after.
#pragma once

#include <unordered_map>

#include "document/objects/VyrnObject.h"
#include "document/undo/UndoActionItem_Vyrn.h"

struct CZR_UndoTransformState {
  std::int64_t id = 0;
  CZR_Matrix matrix{};
  double strokeWidth = 1;
  PivotPoint rotationCenter{};
  CZR_Color layerColor{};  // changes with the group
  GradientPtr gradient{};  // null: there is none

  CZR_UndoTransformState() = default;
  explicit CZR_UndoTransformState(const CZR_VyrnObject& object);
};

class TransformItem : public CZR_UndoActionItem_Vyrn {
 public:
  explicit TransformItem(CZR_VyrnDocument& document) : m_document(document) {}
  explicit TransformItem(const CZR_VyrnPage& page);
  void Record(std::span<CZR_VyrnObject* const> objects);  // with all below them
  void OnTakenWhole(std::span<CZR_VyrnObject* const> objects) { m_recorded.OnTakenWhole(objects); }
  void OnAttributesTaken(const CZR_VyrnObject& object) {  // by another item
    if (m_rare.contains(object.GetId())) m_recorded.OnTaken(object.GetId());
  }

  void WriteXml(CZR_XmlWriter& writer, PageCodec& codec) override;
  bool ReadXml(const CZR_XmlElement& element, PageCodec& codec, UndoDirection direction) override;
  void Apply(CZR_VyrnDocument& document) override;

 private:
  // A page may hold 100,000 objects: those that are alike and whose ids follow each other are one, and what few have
  // lies apart.
  struct Before {
    IdRun ids;
    std::uint32_t matrix, color;  // places in the lists below
    double strokeWidth;
  };
  struct Rare {
    PivotPoint rotationCenter;
    GradientPtr gradient;
  };
  // Only what differs is written and put back.
  struct Change {
    std::int64_t id = 0, count = 1;  // ids that follow each other
    bool hasMatrix = false, hasStroke = false, hasPivot = false, hasColor = false;
    CZR_UndoTransformState state{};
    std::vector<double> gradientLines{};  // where the gradient lies; empty: as it is
  };
  void RecordOne(const CZR_VyrnObject& object);
  bool ReadChange(CZR_XmlElement element, UndoDirection direction);
  CZR_UndoTransformState GetState(const Before& before, std::int64_t id) const;
  bool HasOnlyMoved(const Before& before, const CZR_VyrnObject& object) const;
  void ApplyTo(CZR_VyrnObject& object, const Change& change);

  CZR_VyrnDocument& m_document;
  std::int64_t m_page = -1;
  std::vector<Before> m_before;                   // recorded
  std::vector<CZR_Matrix> m_matrices;             // recorded
  std::vector<CZR_Color> m_colors;                // recorded
  std::unordered_map<std::int64_t, Rare> m_rare;  // recorded
  RecordedIds m_recorded;
  std::vector<Change> m_changes;  // read
};
