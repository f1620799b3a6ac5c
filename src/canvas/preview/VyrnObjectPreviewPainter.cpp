#include "canvas/preview/VyrnObjectPreviewPainter.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>

#include "core/threads/Parallel.h"
#include "cutting/jobs/Tiles.h"
#include "document/cut/VyrnTilingData.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

double OverlapOf(const CZR_VyrnTilingData::Axis& axis) {
  return axis.overlaps && axis.overlap > 0 ? std::trunc(axis.overlap * kUnitsPerInch) : 0;
}

// The lines lie beyond those edges that the tile shares with others.
void AddOverlapLines(CZR_DrawContext& context, const CZR_DoubleRect& tile, const CZR_DoubleRect& all, Point overlap) {
  const CZR_DoubleRect reach{
      tile.left - (tile.left > all.left ? overlap.x : 0), tile.top - (tile.top > all.top ? overlap.y : 0),
      tile.right + (tile.right < all.right ? overlap.x : 0), tile.bottom + (tile.bottom < all.bottom ? overlap.y : 0)};
  for (const auto& [x, edge] : {std::pair{reach.left, tile.left}, {reach.right, tile.right}}) {
    if (x == edge) continue;
    context.MoveTo(x, reach.top);
    context.LineTo(x, reach.bottom);
  }
  for (const auto& [y, edge] : {std::pair{reach.top, tile.top}, {reach.bottom, tile.bottom}}) {
    if (y == edge) continue;
    context.MoveTo(reach.left, y);
    context.LineTo(reach.right, y);
  }
}

// The visible part of a context, in points. Its corner is on a whole pixel at every usual scale of the screen.
CZR_Rect VisiblePart(CZR_DrawContext& context) {
  constexpr double kWhole = 20;
  double left, top, right, bottom;
  cairo_clip_extents(context.GetCairo(), &left, &top, &right, &bottom);
  return {long(std::floor(left / kWhole) * kWhole), long(std::floor(top / kWhole) * kWhole), long(std::ceil(right)),
          long(std::ceil(bottom))};
}

// Draws a long list on all cores: each part of it on a layer of its own, which are then painted in their order.
void DrawInLayers(CZR_DrawContext& context, std::size_t count,
                  const std::function<void(CZR_DrawContext& layer, std::size_t first, std::size_t end)>& draw) {
  constexpr std::size_t kMany = 2000, kLayers = 8;
  const CZR_Rect part = VisiblePart(context);
  if (count < kMany || part.Width() <= 0 || part.Height() <= 0) return draw(context, 0, count);
  std::vector<CZR_DrawContext> layers(kLayers);
  const double scale = context.GetDeviceScale();
  ZR_RunInParallel(kLayers, [&](std::size_t i) {
    if (!layers[i].CreateSurface(part.Width(), part.Height(), SurfaceKind::Argb, scale)) return;
    layers[i].SetScale(context.GetScale());
    layers[i].Save();
    layers[i].Translate(-double(part.left), -double(part.top));
    draw(layers[i], count * i / kLayers, count * (i + 1) / kLayers);
    layers[i].Restore();
  });
  for (CZR_DrawContext& layer : layers) layer.DrawTo(context, part.left, part.top);
}

}  // namespace

void PreviewFit::Draw(CZR_DrawContext& context, const std::function<void()>& draw) const {
  if (!(zoom > 0 && std::isfinite(zoom))) return;  // cairo would draw nothing any more
  const double before = context.GetScale();
  context.Save();
  context.Translate(offset.x, offset.y);
  context.Scale(zoom, zoom);
  context.SetScale(zoom);
  context.SetLineWidth(1 / zoom);
  draw();
  context.SetScale(before);
  context.Restore();
}

PreviewFit ZR_FitInto(const CZR_DoubleRect& units, const CZR_DoubleRect& target) {
  const auto side = [](double length) { return length > 1e-9 ? length : kUnitsPerInch; };
  const double zoom = std::min(target.Width() / side(units.Width()), target.Height() / side(units.Height()));
  return {zoom, target.Center() - units.Center() * zoom};
}

void CZR_VyrnObjectPreviewPainter::AddObject(const CZR_VyrnObject& object, bool withHidden) {
  object.Walk([&](const CZR_VyrnObject& one) {
    if (!one.IsVisible() && !withHidden) return false;
    if ((one.IsContainer() || one.IsRoot()) && !ZR_IsClipping(one)) return true;
    m_objects.push_back(&one);
    return false;
  });
}

void CZR_VyrnObjectPreviewPainter::AddObjects(std::span<const CZR_VyrnObject* const> objects, bool withHidden) {
  for (const CZR_VyrnObject* const object : objects) {
    if (object) AddObject(*object, withHidden);
  }
}

CZR_DoubleRect CZR_VyrnObjectPreviewPainter::GetContentBounds() const {
  if (m_area) return *m_area;
  std::optional<CZR_DoubleRect> all;
  for (const CZR_VyrnObject* const object : m_objects) {
    const CZR_DoubleRect& box = object->GetBounds();
    if (object->IsEmpty() || !ZR_IsFinite(box)) continue;
    if (!all) all = box;
    all->Include(box);
  }
  return all.value_or(CZR_DoubleRect{0, 0, kUnitsPerInch, kUnitsPerInch});
}

void CZR_VyrnObjectPreviewPainter::Draw(CZR_DrawContext& context, const CZR_DoubleRect& target, DrawFlags flags) const {
  const PreviewFit fit = GetFit(target);
  DrawInLayers(context, m_objects.size(), [&](CZR_DrawContext& layer, std::size_t first, std::size_t end) {
    fit.Draw(layer, [&] {
      for (std::size_t i = first; i < end; ++i) ZR_DrawTree(*m_objects[i], layer, flags, {.isOnMat = true});
    });
  });
}

void ZR_DrawTiles(CZR_DrawContext& context, const PreviewFit& fit, const CZR_VyrnTilingData& tiling,
                  std::optional<std::size_t> selected) {
  constexpr unsigned kRed = 0x0000FF, kGreen = 0x00FF00, kBlue = 0xFF0000;  // 0xBBGGRR
  const std::optional<CZR_DoubleRect> all = ZR_GetTilingArea(tiling);
  if (!all) return;
  fit.Draw(context, [&] {
    for (const CZR_VyrnTilingData_Tile& tile : tiling.tiles) {
      if (!tile.active) context.FillRectBlend(tile.area, 0, 0.85);
      context.StrokeRect(tile.area, kRed);
    }
    if (selected && *selected < tiling.tiles.size()) context.StrokeRect(tiling.tiles[*selected].area, kGreen);
    for (const CZR_VyrnTilingData_Tile& tile : tiling.tiles)
      AddOverlapLines(context, tile.area, *all, {OverlapOf(tiling.columns), OverlapOf(tiling.rows)});
    const double dashes[] = {2 / fit.zoom, 2 / fit.zoom};
    context.SetDash(dashes);
    context.SetColor(kBlue);
    context.Stroke();
  });
}
