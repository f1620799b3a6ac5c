// Moving, scaling, turning and skewing the selection with the mouse: from its box at the press and the pointer to what
// happens to it. Each step starts from the press again; nothing here changes an object.
//
// Boxes and distances are in inches, angles in degrees counter-clockwise, matrices in units.
#pragma once

#include <optional>
#include <span>

#include "document/picking/VyrnSnapGuides.h"
#include "geometry/Matrix.h"

enum class MoveAxes { Both, Horizontal, Vertical };
enum class Turning { Rotate, SkewX, SkewY };

Point ZR_AlongNearestDirection(Point travel);  // `travel` turned to the nearest of eight directions, as long as before

struct TrackedStep {
  CZR_Matrix change{};            // what happens to the selected objects
  CZR_DoubleRect box{};           // where the selection is after the change
  CZR_VyrnSnapResult lines{};     // the snap lines on which the selection's sides lie
  std::optional<double> angle{};  // by which the selection is turned or skewed about its centre
  Point center{};
};

class TransformTracking {
 public:
  struct Options {
    bool snaps = false;
    std::optional<CZR_DoubleRect> keepOn{};  // an area in which some of the selection stays
    bool keepProportions = false;
    double angleStep = 15;  // with Shift
  };
  TransformTracking(const CZR_DoubleRect& box, const CZR_VyrnSnapGuides& guides, const Options& options)
      : m_box(box), m_guides(guides), m_options(options) {}

  const CZR_DoubleRect& GetBox() const { return m_box; }

  // Moves the selection. Shift: along the nearest multiple of 45 degrees.
  TrackedStep TrackMove(MoveAxes axes, Point travel, unsigned modifiers) const;
  // The sides follow the pointer. Shift: in proportion; Option: about the centre.
  TrackedStep TrackResize(SnapSides sides, Point travel, unsigned modifiers) const;
  // Turns or skews about the selection's centre, by the angle between the ways from there to the pointer: `from` at the
  // press, `to` now, in any unit. Shift: by whole steps. `outline` is the selection's, in units; the corners of its box
  // will do.
  TrackedStep TrackRotate(Turning how, Point from, Point to, unsigned modifiers, std::span<const Point> outline) const;

 private:
  TrackedStep Finish(const CZR_DoubleRect& box, SnapSides sides) const;

  CZR_DoubleRect m_box;
  const CZR_VyrnSnapGuides& m_guides;
  Options m_options;
};
