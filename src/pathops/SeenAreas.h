// The filled shapes and the outlines of which SeenShapes.cpp finds what is seen, and what it asks about their areas.
#pragma once

#include "pathops/ClipperBridge.h"

namespace Seen {

inline constexpr double kRounding = 0.1;  // units by which edges that were one may lie apart
inline constexpr double kSeam = 0.4;      // units, a tenth of a millimetre: an area that is thinner is left out

// A filled shape. Areas are in Clipper's steps, boxes in units.
struct Shape {
  Shape(CZR_VyrnObject& drawn, std::size_t number);

  void Read();              // fills in `area` and `isChanged`
  double GetReach() const;  // units by which a line of the shape's own color reaches beyond its edge

  // Both are parts of one drawing, of one color and without a line of another color.
  bool IsPartWith(const Shape& other) const;
  // A nose that is drawn as an arc has the face's color on both sides of its open side.
  bool IsPartOfWhatIsBehind() const { return hasLine && hasOpenSide; }
  // Two black shapes look like one, unless the front one has a line of another color.
  bool MeltsInto(const Shape& behind) const;
  // A pen draws the line that the shape has, and no edge where another one covers it.
  bool KeepsToItsLine() const { return isByPen && hasLine; }

  CZR_VyrnObject* object;
  std::size_t group;              // only shapes of one group hide or join each other
  std::size_t tool = 0;           // within a group, only shapes with one tool join each other
  std::optional<unsigned> color;  // none: a gradient, or something shows through. See UniteAlikeColors
  bool hides, hasLine, isByPen, hasOpenSide;
  CZR_DoubleRect box;
  IntPolygons area{}, seen{};     // all that the shape fills, and what is seen of that
  bool isChanged = false;         // the shape cannot be cut as it is drawn
  bool isLetter = false;          // of a text
  bool isLaid = false;            // of another job: it is on the sheet before this film is laid
  bool isLater = false;           // of another job: its film is laid on this one
  const void* drawing = nullptr;  // the file's drawing that the shape is a part of, if any
};

// An outline without a fill.
struct Line {
  const CZR_DoubleRect& GetBox() const;
  bool IsUnder(const Shape& shape) const;
  bool IsOnPart(const Shape& shape) const;  // of the line's drawing and color: nobody sees a black line on black
  bool HasColorOf(const Shape& shape) const { return shape.color == color; }
  void EndUnder(const IntFigure& cover);  // sets `seen` to what the cover leaves of the line

  CZR_VyrnObject* object;
  std::size_t group;
  const void* drawing;
  unsigned color = 0;
  std::optional<ObjectPtr> seen{};  // none: all of the line is seen; null: nothing is
};

// False for areas thinner than a seam. They come of rounding, as where two shapes share an edge.
bool IsSomething(const IntPolygon& polygon);
bool IsSomething(const IntPolygons& area);

bool Overlap(const IntPolygons& area, const Shape& shape);
bool AreApart(const IntPolygons& a, const IntPolygons& b);  // neither crosses nor holds the other
// Whether an area lies in another one, and at least so many units from its edge.
bool LiesWellIn(const IntPolygons& area, const IntPolygons& ground, double apart);

IntPolygons ReadLines(const CZR_VyrnObject& object);
// Unites what areas have near a box, and grows it by so many units.
std::optional<IntFigure> UniteNear(std::span<const IntPolygons* const> areas, const CZR_DoubleRect& box, double growth);

}  // namespace Seen
