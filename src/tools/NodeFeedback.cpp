#include "tools/NodeFeedback.h"

#include "canvas/render/Overlay.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectMarkers.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"

Point PointSnapper::Snap(CZR_VyrnPage& page, Point inches, bool skipSelected) {
  CZR_VyrnSnapGuides& guides = page.GetSnapGuides();
  const std::pair wanted(page.GetRoot().GetChangeStamp(), skipSelected);
  if (!ZR_Settings<ViewSettings>().snap_obj)
    guides.Clear();
  else if (std::exchange(m_indexed, wanted) != wanted)
    guides.BuildFromPage(page, skipSelected);
  m_lines = guides.SnapPoint(inches * kUnitsPerInch);
  m_snapped = {m_lines.left ? m_lines.left->position / kUnitsPerInch : inches.x,
               m_lines.top ? m_lines.top->position / kUnitsPerInch : inches.y};
  return m_snapped;
}

void PointSnapper::DrawLines(CZR_DrawContext& context, const MatGeometry& geometry) const {
  ZR_DrawSnapLines(context, geometry, m_lines, ZR_BoxAround(m_snapped, 0));
}

void NodeMark::Draw(CZR_DrawContext& context, const MatGeometry& geometry) const {
  CZR_VyrnPath path;
  context.Save();
  ZR_ApplyViewTransform(context, geometry);
  ZR_DrawNodeMarker(context, path.AddPoint(at, kind), color, size);
  context.Restore();
}

void ZR_DrawWithNodes(CZR_DrawContext& context, const MatGeometry& geometry, const CZR_VyrnObject& object,
                      DrawFlags size) {
  constexpr std::size_t kMostPoints = 3000;
  ZR_DrawObjectOutline(context, geometry, object);
  if (object.GetRenderPathList(RenderFlags::Style).GetPointCount() > kMostPoints) return;
  context.Save();
  ZR_ApplyViewTransform(context, geometry);
  ZR_DrawNodes(context, object, size);
  context.Restore();
}
