#include "cutting/dialogs/cut/CutLists.h"

#include "core/Unit.h"
#include "cutting/jobs/Tiles.h"
#include "cutting/models/VyrnCutter.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "draw/VyrnGradient.h"
#include "generators/VyrnPatternFill.h"
#include "geometry/PageUnits.h"
#include "ui/Theme.h"
#include "workspace/DisplayUnit.h"

namespace {

void DrawFrame(CZR_DrawContext& context, const CZR_DoubleRect& rect) {
  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(rect, 0.5), ZR_GetTheme().faintText);
}

void DrawSwatch(CZR_DrawContext& context, const CUT_COLOR_GROUP& group, const CZR_DoubleRect& rect) {
  if (group.kind == CUT_COLOR_GROUP::Solid) context.FillRect(rect, group.color);
  if (group.kind == CUT_COLOR_GROUP::NoColor) {
    context.FillRect(rect, 0xFFFFFF);
    context.MoveTo(rect.left, rect.top);
    context.LineTo(rect.right, rect.bottom);
    context.SetColor(0x0000FF);  // red: packed colors are 0xBBGGRR
    context.SetLineWidth(1);
    context.Stroke();
  }
  if (group.gradient) {
    group.gradient->Draw(context, {long(rect.left), long(rect.top), long(rect.right), long(rect.bottom)}, true);
  }
  if (group.pattern) {
    const Picture& picture = *group.pattern->GetPicture();
    picture.Paint(context, CZR_Matrix::Affine(rect.Width() / double(picture.GetWidth()), 0, 0,
                                              rect.Height() / double(picture.GetHeight()), rect.left, rect.top));
  }
  DrawFrame(context, rect);
}

}  // namespace

void CutList::DrawPicture(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& frame) {
  CZR_DrawContext& picture = m_pictures.try_emplace(row).first->second;
  if (!picture.HasSurface()) {
    picture.CreateSurface(long(frame.Width()), long(frame.Height()), SurfaceKind::Rgb, context.GetDeviceScale());
    picture.FillAll(0xFFFFFF);
    CZR_VyrnObjectPreviewPainter painter;
    AddObjectsOf(row, painter);
    const CZR_DoubleRect target = ZR_Inset(picture.GetRect(), 3), area = painter.GetContentBounds();
    const PreviewFit fit = painter.GetFit(target);
    // The picture of a tile has nothing of the tiles beside it.
    picture.ClipRect(fit.offset.x + area.left * fit.zoom - 1, fit.offset.y + area.top * fit.zoom - 1,
                     area.Width() * fit.zoom + 2, area.Height() * fit.zoom + 2);
    painter.Draw(picture, target, PreviewLook::kWithEffects | DrawFlags::OutlineAll | DrawFlags::Hairline);
  }
  picture.DrawTo(context, frame.left, frame.top);
  DrawFrame(context, frame);
}

void CZR_VyrnControlCutColors::DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) {
  DrawSwatch(context, m_groups[row], {28, rect.top + 4, 48, rect.bottom - 4});
  DrawPicture(context, row, {60, rect.top + 3, 86, rect.bottom - 3});
}

void CZR_VyrnControlCutColors::AddObjectsOf(std::size_t row, CZR_VyrnObjectPreviewPainter& painter) const {
  for (const CZR_VyrnObject* const object : m_groups[row].objects) painter.AddObject(*object);
}

void CZR_VyrnControlCutLayers::DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) {
  const CUT_MATERIAL_PRESET_GROUP& group = m_groups[row];
  const CZR_VyrnCutterSettings& settings = m_cutter.GetSettings();
  CZR_String name = group.preset.name.empty() ? "< Default >" : group.preset.name;
  if (const long slot = settings.ToSlot(group.tool); slot > 0)
    name += ZR_FormatText(" (Tool %s)", settings.ListToolSlots()[std::size_t(slot)]);
  DrawPicture(context, row, {32, rect.top + 3, 58, rect.bottom - 3});
  ZR_DrawLabel(context, name, {70, rect.top, rect.right, rect.bottom}, ZR_GetTheme().text);
}

void CZR_VyrnControlCutLayers::AddObjectsOf(std::size_t row, CZR_VyrnObjectPreviewPainter& painter) const {
  for (const auto& entry : m_groups[row].entries) painter.AddObject(*entry.object);
}

CZR_VyrnControlCutTiles::CZR_VyrnControlCutTiles(CZR_VyrnPage& page)
    : CutList(80), m_page(page), m_tiling(page.tiling) {}

void CZR_VyrnControlCutTiles::DrawRow(CZR_DrawContext& context, std::size_t row, const CZR_DoubleRect& rect) {
  const CZR_DoubleRect all = ZR_GetTilingArea(m_tiling).value(), cut = m_tiling.GetCutRect(m_tiling.tiles[row]);
  const double width = std::min(cut.right, all.right) - std::max(cut.left, all.left);
  const double height = std::min(cut.bottom, all.bottom) - std::max(cut.top, all.top);
  DrawPicture(context, row, {38, rect.top + 3, 96, rect.top + 61});
  const CZR_String size =
      ZR_SaySize(width / kUnitsPerInch, height / kUnitsPerInch, ZR_GetDisplayUnit(m_page.GetDocument()));
  ZR_DrawLabel(context, size, {38, rect.top + 62, rect.right, rect.bottom - 2}, ZR_GetTheme().text);
}

void CZR_VyrnControlCutTiles::AddObjectsOf(std::size_t row, CZR_VyrnObjectPreviewPainter& painter) const {
  painter.AddObject(m_page.GetRoot());
  painter.SetArea(m_tiling.GetCutRect(m_tiling.tiles[row]));
}

void CZR_VyrnControlCutTilePreview::OnMouseDown(const MouseEvent& event) {
  const std::optional<std::size_t> tile = ZR_TileAt(m_tiling, ViewToDoc(event.at));
  if (!tile) return;
  m_tiling.tiles[*tile].active = !m_tiling.tiles[*tile].active;
  Redraw();
  m_list.Redraw();
  m_list.m_OnChange.Fire(m_list);
}
