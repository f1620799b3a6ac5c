// Objects fitted into the middle of a rectangle, in their proportions. It owns none of them and keeps no picture.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "document/objects/ObjectFlags.h"
#include "geometry/PageUnits.h"
#include "geometry/Point.h"

class CZR_DrawContext;
class CZR_VyrnObject;
struct CZR_VyrnTilingData;

// From 96 units an inch to a view's points.
struct PreviewFit {
  double zoom = 1;
  Point offset{};  // where the document's origin is shown

  Point InchesToPixel(Point inches) const { return inches * (kUnitsPerInch * zoom) + offset; }
  Point PixelToInches(Point pixel) const { return (pixel - offset) * (1 / (kUnitsPerInch * zoom)); }
  // Calls `draw` with the context in units, so that all lies where the objects are shown; lines are a point wide.
  void Draw(CZR_DrawContext& context, const std::function<void()>& draw) const;
};
PreviewFit ZR_FitInto(const CZR_DoubleRect& units, const CZR_DoubleRect& target);  // a side of 0 counts as an inch

class CZR_VyrnObjectPreviewPainter {
 public:
  // Groups and folders count by what they hold. With withHidden, hidden objects take room, and
  // DrawFlags::Hidden draws them.
  void AddObject(const CZR_VyrnObject& object, bool withHidden = false);
  void AddObjects(std::span<const CZR_VyrnObject* const> objects, bool withHidden = false);
  void ClearObjects() { m_objects.clear(); }
  void SetArea(const std::optional<CZR_DoubleRect>& units) { m_area = units; }  // to show; none: where the objects are

  CZR_DoubleRect GetContentBounds() const;  // units; without objects an inch at the origin
  PreviewFit GetFit(const CZR_DoubleRect& target) const { return ZR_FitInto(GetContentBounds(), target); }
  void Draw(CZR_DrawContext& context, const CZR_DoubleRect& target, DrawFlags flags) const;

 private:
  std::vector<const CZR_VyrnObject*> m_objects{};
  std::optional<CZR_DoubleRect> m_area{};
};

// The tiles over their objects, and how far each one's cut reaches into its neighbours.
void ZR_DrawTiles(CZR_DrawContext& context, const PreviewFit& fit, const CZR_VyrnTilingData& tiling,
                  std::optional<std::size_t> selected = {});
