// The areas that a page shows so far, each with its paint, for EPS files, which have no opacity. A translucent area is
// divided into as many as there are colours below it.
#pragma once

#include <deque>

#include "document/objects/Attributes.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/VyrnPathList.h"
#include "pathops/ClipperBridge.h"

struct ExportShape;
class CZR_DrawContext;

struct FlatLayer {
  Rgb color{};
  GradientPtr gradient{};                   // in place of the colour
  const CZR_VyrnObject* picture = nullptr;  // in place of color and gradient: the picture itself is shown
  double opacity = 1;

  bool IsPlain() const { return !gradient && !picture; }
};
using FlatPaint = std::vector<FlatLayer>;  // from the back; the first is opaque. Several: gradients or pictures meet
inline constexpr Rgb kPaper{1, 1, 1};

// Gives the area that an object's stroke covers along these lines, without its dashes.
IntPolygons ZR_GetStrokeArea(const CZR_VyrnPathList& lines, const CZR_VyrnObject& look);

class FlatScene {
 public:
  // The area of an object that is painted. Its paths must outlast the scene.
  struct Outline {
    Outline(std::span<const CutPath> filled, bool byWinding);
    explicit Outline(const ExportShape& stroked);

    std::vector<CutPath> paths;
    bool byWinding = false;
    const CZR_VyrnObject* line = nullptr;  // the object whose stroke follows the paths
    bool isDashed = false;
  };
  struct Piece {
    IntPolygons area{};
    FlatPaint paint{};
  };

  // After this call, only what lies within the clip is seen, until LeaveClip.
  void EnterClip(std::span<const ObjectPtr> outlines);
  IntPolygons LeaveClip();  // gives the area of the clip
  // Forgets all areas that were added since GetCount gave that number: a picture is painted in their place.
  void ReturnTo(std::size_t count);
  std::size_t GetCount() const { return m_areas.size(); }

  void Add(Outline outline, FlatLayer opaque);
  // Gives the pieces from back to front; the first one is the whole outline.
  std::vector<Piece> AddTranslucent(Outline outline, const FlatLayer& layer);

  static IntPolygons GetArea(const Outline& outline);     // by the even-odd rule
  static CZR_DoubleRect GetBox(const IntPolygons& area);  // units
  // Draws the pieces over the whole context, whose corners are those of the unit square.
  static void Draw(std::span<const Piece> pieces, CZR_DrawContext& context, const CZR_Matrix& toUnits);

 private:
  struct Area {
    explicit Area(Outline of) : outline(std::move(of)) {}

    Outline outline;
    std::shared_ptr<const IntPolygons> clip{};
    std::optional<IntPolygons> polygons{};  // made when they are first needed
    FlatPaint paint{};
  };
  Area MakeArea(Outline outline) const;
  void Put(Area area, const CZR_DoubleRect& box);
  const IntPolygons& GetPolygons(Area& area);
  IntPolygons Clip(const IntPolygons& a, const IntPolygons& b, BoolOp op);
  std::vector<Area*> ListBelow(Area& area, const CZR_DoubleRect& box);
  std::vector<Piece> Divide(Area& area, const FlatLayer& layer, std::span<Area* const> below);

  std::vector<std::shared_ptr<const IntPolygons>> m_clips;
  std::deque<Area> m_areas;
  std::vector<CZR_DoubleRect> m_boxes;  // of the areas, in units: each translucent one is compared with all
  std::size_t m_effort = 0;             // the number of nodes that were handled so far
};
