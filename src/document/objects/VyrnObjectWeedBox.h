// A border around artwork, and straight cuts that part the waste into strips which peel off easily. Inches.
#pragma once

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

struct CZR_VyrnWeedLine {
  // What a line cuts. Normal: the waste around the shapes. Invert: the shapes. Short: only the gap between shapes, or
  // the shape, that the line's point lies in. Detail: all waste, also in holes.
  enum Type { Normal, Invert, Short, Detail };
  struct Span {
    double from, to;  // units
  };

  Type type = Normal;
  bool isHorizontal = true;
  Point at{};
  std::vector<Span> spans{};
};

// It is on no page: CreateWeedShape makes the object that is cut.
class CZR_VyrnObjectWeedBox {
 public:
  // Builds the box around objects, which must not change meanwhile. False: none of them is visible.
  bool Build(std::span<const CZR_VyrnObject* const> objects, Point offset);
  bool SetOffset(Point offset);
  void SetBorder(bool hasBorder) { m_hasBorder = hasBorder; }
  bool HasBorder() const { return m_hasBorder; }
  std::optional<CZR_DoubleRect> GetBox() const;  // units

  bool AddLine(CZR_VyrnWeedLine::Type type, bool isHorizontal, Point at);  // false: the line misses the box
  std::optional<std::size_t> FindLine(Point at, double toleranceInUnits) const;
  void RemoveLine(std::size_t index) { m_lines.erase(m_lines.begin() + std::ptrdiff_t(index)); }
  void ClearLines() { m_lines.clear(); }
  std::span<const CZR_VyrnWeedLine> GetLines() const { return m_lines; }

  ObjectPtr CreateWeedShape() const;  // null: there is nothing to cut

 private:
  void Compute(CZR_VyrnWeedLine& line) const;

  std::vector<const CZR_VyrnObject*> m_leaves;
  std::optional<CZR_DoubleRect> m_bounds;  // units: around the objects
  Point m_offset;
  std::vector<CZR_VyrnWeedLine> m_lines;
  bool m_hasBorder = true;
};

bool ZR_IsWeeding(const CZR_VyrnObject& object);  // true: the object is a weed shape, which its name tells
