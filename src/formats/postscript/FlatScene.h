// What a page without opacity shows so far: areas, each with what it is painted with. What is translucent becomes as
// many areas as there are colours below it.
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
  GradientPtr gradient{};                   // in its place
  const CZR_VyrnObject* picture = nullptr;  // in place of both: what it shows of itself
  double opacity = 1;

  bool IsPlain() const { return !gradient && !picture; }
};
using FlatPaint = std::vector<FlatLayer>;  // back to front, the first one opaque; one is enough unless it is intricate
inline constexpr Rgb kPaper{1, 1, 1};

// What a line covers that is drawn as an object's stroke, without its dashes.
IntPolygons ZR_GetStrokeArea(const CZR_VyrnPathList& lines, const CZR_VyrnObject& look);

class FlatScene {
 public:
  // What is painted of an object. Its paths must outlast the scene.
  struct Outline {
    Outline(std::span<const CutPath> filled, bool byWinding);
    explicit Outline(const ExportShape& stroked);

    std::vector<CutPath> paths;
    bool byWinding = false;
    const CZR_VyrnObject* line = nullptr;  // whose stroke follows them
    bool isDashed = false;
  };
  struct Piece {
    IntPolygons area{};
    FlatPaint paint{};
  };

  // What follows is seen only in there, until it is left again.
  void EnterClip(std::span<const ObjectPtr> outlines);
  IntPolygons LeaveClip();  // gives what was inside
  // What was added since then is forgotten.
  std::size_t GetCount() const { return m_areas.size(); }
  void ReturnTo(std::size_t count);

  void Add(Outline outline, FlatLayer opaque);
  // Back to front; the first one is all of the outline.
  std::vector<Piece> AddTranslucent(Outline outline, const FlatLayer& layer);

  static IntPolygons GetArea(const Outline& outline);     // by even and odd
  static CZR_DoubleRect GetBox(const IntPolygons& area);  // units
  // On all of a context, whose corners are those of the unit square.
  static void Draw(std::span<const Piece> pieces, CZR_DrawContext& context, const CZR_Matrix& toUnits);

 private:
  struct Area {
    explicit Area(Outline of) : outline(std::move(of)) {}

    Outline outline;
    std::shared_ptr<const IntPolygons> clip{};
    std::optional<IntPolygons> polygons{};  // once they are needed
    FlatPaint paint{};
  };
  Area MakeArea(Outline outline) const;
  void Put(Area area, const CZR_DoubleRect& box);
  const IntPolygons& GetPolygons(Area& area);
  IntPolygons Clip(const IntPolygons& a, const IntPolygons& b, BoolOp op);
  std::vector<Area*> ListBelow(Area& area, const CZR_DoubleRect& box);

  std::vector<std::shared_ptr<const IntPolygons>> m_clips;
  std::deque<Area> m_areas;
  std::vector<CZR_DoubleRect> m_boxes;  // of each, in units: all of them are looked through for each translucent one
  std::size_t m_effort = 0;             // nodes that were worked on
};
