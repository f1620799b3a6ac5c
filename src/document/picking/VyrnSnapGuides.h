// What dragged objects snap to on a page: the grid, its guide lines, and the edges and centres of the other objects.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/Flags.h"
#include "core/color/Color.h"
#include "core/text/String.h"
#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

struct CZR_VyrnGuideline {
  enum class Direction : int { Horizontal, Vertical };
  using enum Direction;

  Direction direction = Horizontal;
  Point at{};        // inches; only the y of a horizontal guide line counts, and only the x of a vertical one
  double angle = 0;  // kept for the files that have it: guide lines are level or upright
  CZR_Color color{0.0, 0.0, 1.0};
  CZR_String name{};
  bool locked = false, visible = true;

  friend bool operator==(const CZR_VyrnGuideline&, const CZR_VyrnGuideline&) = default;
};

// What snaps on all pages. The workspace sets it from the user's settings.
struct SnapSettings {
  bool grid = false, guides = false;
  bool centers = false;       // objects also snap to centres, not only to edges
  bool insideGroups = false;  // groups: to the edges of their members, not their own
  double gridSpacing = 1;     // inches
  double tolerance = 10;      // units
};
SnapSettings& ZR_SnapSettings();

enum class SnapSides : unsigned { None = 0, Left = 1, Top = 2, Right = 4, Bottom = 8, All = 15 };
enum class SnapReach { Near, Exact };  // Exact: only what lies on a line already

// For each side of a box the line that it snaps to, in units.
struct CZR_VyrnSnapResult {
  struct Line {
    double position = 0;
    double from = 0, to = 0;  // the ends of the edge that was snapped to; 0 for guide lines and the grid
  };
  std::optional<Line> left{}, centerX{}, right{}, top{}, centerY{}, bottom{};

  int GetCount() const {
    return left.has_value() + centerX.has_value() + right.has_value() + top.has_value() + centerY.has_value() +
           bottom.has_value();
  }
};

class CZR_VyrnSnapGuides {
 public:
  // Guide lines: the horizontal ones, and the vertical ones, each in the order in which they were added.
  using Guides = std::vector<std::unique_ptr<CZR_VyrnGuideline>>;
  const Guides& GetGuides(CZR_VyrnGuideline::Direction direction) const {
    return m_guides[direction == CZR_VyrnGuideline::Vertical];
  }
  std::vector<CZR_VyrnGuideline> CopyGuides() const;
  CZR_VyrnGuideline* AddGuide(const CZR_VyrnGuideline& guide);  // null: a guide line lies there already
  bool RemoveGuide(const CZR_VyrnGuideline& guide);
  void ClearGuides(CZR_VyrnGuideline::Direction direction);
  void ClearGuides();
  // Finds a guide line within two points on the screen. The place is in inches.
  CZR_VyrnGuideline* FindGuideAt(CZR_VyrnGuideline::Direction direction, Point at, double zoom) const;
  void SetAllGuidesLocked(bool locked);
  CZR_VyrnGuideline* currentGuide = nullptr;  // the guide line below the pointer, or being dragged

  // Edges of objects to snap to. They are listed when a drag starts, and forgotten when an object leaves the page.
  struct Edge {
    double position;               // units: x of an upright edge, y of a level one
    double from, to;               // the edge's ends; the same for a center line
    const CZR_VyrnObject* object;  // whose edge it is
  };
  using Edges = std::vector<Edge>;  // sorted by position
  void BuildFromPage(const CZR_VyrnPage& page, bool skipSelected);
  void Clear();
  const Edges& GetVerticalEdges() const { return m_vertical; }
  static const Edge* FindNearestEdge(const Edges& edges, double position, double tolerance);

  // Snapping.cpp; units. Looks for a line of the grid first, then for a guide line, then for an edge; only the first
  // kind that has one counts.
  CZR_VyrnSnapResult SnapRect(const CZR_DoubleRect& rect, SnapSides sides, SnapReach reach = SnapReach::Near) const;
  CZR_VyrnSnapResult SnapPoint(Point at, SnapReach reach = SnapReach::Near) const {  // gives `left` and `top`
    return SnapRect({at.x, at.y, at.x, at.y}, SnapSides::Left | SnapSides::Top, reach);
  }

 private:
  void AddObjectEdges(const CZR_VyrnObject& object, bool skipSelected);

  Guides m_guides[2];
  Edges m_vertical, m_horizontal;
};
