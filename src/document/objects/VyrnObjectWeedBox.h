// A border around artwork, and straight cuts that part the waste into strips which peel off easily. Inches.
#pragma once

#include "document/objects/ObjectPtr.h"
#include "geometry/Point.h"

struct CZR_VyrnWeedLine {
  // What is cut: the waste around the shapes; the shapes; the stretch around the line's point; all waste, holes too.
  enum Type { Normal, Invert, Short, Detail };
  struct Span {
    double from, to;  // units
  };

  Type type = Normal;
  bool isHorizontal = true;
  Point at{};
  std::vector<Span> spans{};
};

// It is on no page: CreateWeedShape makes what is cut.
class CZR_VyrnObjectWeedBox {
 public:
  // The objects stay as they are meanwhile. False: nothing of them is seen.
  bool Build(std::span<const CZR_VyrnObject* const> objects, Point offset);
  bool SetOffset(Point offset);
  void SetBorder(bool hasBorder) { m_hasBorder = hasBorder; }
  bool HasBorder() const { return m_hasBorder; }
  std::optional<CZR_DoubleRect> GetBox() const;  // units

  bool AddLine(CZR_VyrnWeedLine::Type type, bool isHorizontal, Point at);  // false: it misses the box
  std::optional<std::size_t> FindLine(Point at, double toleranceInUnits) const;
  void RemoveLine(std::size_t index) { m_lines.erase(m_lines.begin() + std::ptrdiff_t(index)); }
  void ClearLines() { m_lines.clear(); }
  std::span<const CZR_VyrnWeedLine> GetLines() const { return m_lines; }

  ObjectPtr CreateWeedShape() const;  // null: there is nothing to cut

 private:
  void Compute(CZR_VyrnWeedLine& line) const;

  std::vector<const CZR_VyrnObject*> m_leaves;
  std::optional<CZR_DoubleRect> m_bounds;  // of those; units
  Point m_offset;
  std::vector<CZR_VyrnWeedLine> m_lines;
  bool m_hasBorder = true;
};

bool ZR_IsWeeding(const CZR_VyrnObject& object);  // such a shape, by its name
