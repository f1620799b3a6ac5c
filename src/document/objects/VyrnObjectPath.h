// Carries a text along the outline of another object. It is neither drawn nor cut, and takes no effects.
#pragma once

#include "document/objects/VyrnObjectShape.h"

class CZR_VyrnObjectPath : public CZR_VyrnObjectShape {
 public:
  struct Place {
    Point at, ahead;  // ahead: where its segment ends
  };

  CZR_VyrnObjectPath() : CZR_VyrnObjectShape(ObjectKind::Path) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectPath>(); }
  bool CanBeCut() const override { return false; }
  void Draw(CZR_DrawContext&, DrawFlags, const DrawColors&) const override {}
  void OnParentGroupPath() override {}  // it is what would be built anew

  void SetOwnerGroup(CZR_VyrnObject* text) { m_text = text; }  // laid out again when the path changes
  double GetStartOffset() const { return m_startOffset; }      // of the text along the path; units
  void SetStartOffset(double offset) { m_startOffset = offset; }

  // A polyline along the source's outline. False, and empty: that is not a single path.
  bool BuildFromObject(const CZR_VyrnObject& source);
  // Along the path to the spot below a point (inches); none: it is 4 units or more away.
  std::optional<double> FindDistanceOfPoint(Point at) const;
  // Distances wrap around a closed path; on an open one they end a unit before its end.
  std::optional<Place> GetPointAtDistance(double distance) const;

 private:
  std::vector<Point> GetCorners() const;

  CZR_VyrnObject* m_text = nullptr;
  double m_startOffset = 0;
};
