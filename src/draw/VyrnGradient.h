// A colour ramp, linear or radial, that follows the object it fills.
#pragma once

#include <vector>

#include "core/color/Color.h"
#include "core/files/Path.h"
#include "geometry/Matrix.h"

class CZR_DrawContext;
struct WriteResult;

struct CZR_VyrnGradientStop {
  float m_fOffset = 0;  // 0 at the start, 1 at the end
  CZR_Color m_color{};  // its own alpha is not painted
  float m_fOpacity = 1;
  friend bool operator==(const CZR_VyrnGradientStop&, const CZR_VyrnGradientStop&) = default;
};

// In units, where the object's paths are. A radial ramp runs from the circle around `start` to the one around `end`;
// each circle goes through its radius point.
struct GradientPoints {
  Point start{}, end{}, startRadius{}, endRadius{};
  // The point of the end circle a quarter round from endRadius. With isOval it makes ellipses, as imported drawings
  // have: circles seen through a matrix.
  Point endSide{};
  bool isOval = false;

  struct Circles {
    Point start{}, end{};
    double startRadius = 0, endRadius = 0;
    CZR_Matrix matrix{};  // maps the circles to the points
  };
  Circles GetCircles() const;

  GradientPoints Mapped(const CZR_Matrix& matrix) const;
  double GetStartRadius() const;
  double GetEndRadius() const;
  friend bool operator==(const GradientPoints&, const GradientPoints&) = default;
};

class CZR_VyrnGradient {
 public:
  enum class Type : int { kLinear, kRadial };
  using enum Type;

  CZR_VyrnGradient();  // from black to white

  // Sorted by their offsets, unless the caller has changed those in the list.
  const std::vector<CZR_VyrnGradientStop>& GetStops() const { return m_stops; }
  std::vector<CZR_VyrnGradientStop>& GetStops() { return m_stops; }
  void ClearStops() { m_stops.clear(); }
  // These give the stop's index. If there is a stop at the offset already, it gets the new colour.
  std::size_t AddStop(const CZR_Color& color, float offset, float opacity = 1);
  std::size_t InsertStopAt(float offset);     // opaque, in a colour between its neighbours'
  std::size_t RemoveStop(std::size_t index);  // gives the stop to select next; the last two stops cannot be removed
  void SetStartEndStops(const CZR_Color& start, const CZR_Color& end, float startOpacity, float endOpacity);
  void Reverse();

  // These set the points. The first three keep m_mTransform; the others reset it.
  void SetLinearPoints(double x1, double y1, double x2, double y2);
  void SetLinearPoints(Point from, Point to, const CZR_Matrix& seenThrough);
  void SetRadialCircles(double x1, double y1, double r1, double x2, double y2, double r2,
                        const CZR_Matrix& seenThrough = {});
  void SetGradientLine(double x1, double y1, double x2, double y2);  // inches; radial: center and a point on the rim
  void FitToRect(const CZR_DoubleRect& rect);

  // Follows the object. With commit false, as during a drag, only what is displayed moves.
  void Transform(const CZR_Matrix& matrix, bool commit);
  void ApplyMatrix();  // when the object bakes its matrix into its nodes: the points stay where they are displayed
  struct TransformState {
    CZR_Matrix transform{};
    GradientPoints base{};
  };
  TransformState SaveTransformState() const { return {m_mTransform, m_base}; }
  void RestoreTransformState(const TransformState& state);

  // True if they look the same: they have equal stops and equal base points.
  friend bool operator==(const CZR_VyrnGradient& a, const CZR_VyrnGradient& b);

  // With `isFitted`, the gradient is drawn as if it were made for the rectangle.
  void Draw(CZR_DrawContext& context, const CZR_Rect& rect, bool isFitted) const;
  bool LoadFromFile(const CZR_Path& path);  // loads a preset; false: the file cannot be read, and nothing has changed
  WriteResult SaveToFile(const CZR_Path& path) const;

  // All of these are stored in project files.
  Type m_nType = kLinear;
  // As they were set; after m_mTransform; and after the drag that is under way.
  GradientPoints m_base{}, m_applied{}, m_displayed{};
  CZR_Matrix m_mTransform{};   // all that was committed since the points were set
  CZR_Matrix m_mTransform2{};  // has no effect, but files keep it
  CZR_String m_strName{};

 private:
  void SortStops();

  std::vector<CZR_VyrnGradientStop> m_stops{};
};
