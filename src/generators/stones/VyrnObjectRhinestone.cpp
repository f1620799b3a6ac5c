#include "generators/stones/VyrnObjectRhinestone.h"

#include <cairo.h>

#include "document/objects/ObjectMarkers.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "generators/stones/Shapes.h"

ObjectPtr CZR_VyrnObjectRhinestone::Duplicate(DuplicateFlags what, CopyFlags properties) const {
  ObjectPtr copy = CZR_VyrnObjectShape::Duplicate(what, properties);
  auto& stones = static_cast<CZR_VyrnObjectRhinestone&>(*copy);
  stones.m_settings = m_settings;
  stones.m_shape = m_shape;
  stones.m_bSingle = m_bSingle;
  return copy;
}

void CZR_VyrnObjectRhinestone::SetRhinestoneSettings(const CZR_VyrnRhinestoneSettings& settings) {
  m_settings = settings;
  m_shape = ZR_FindStoneShape(settings.m_strStone);
}

void CZR_VyrnObjectRhinestone::AddStones(std::span<const Point> centers) {
  const double radius = m_settings.GetDiameter() / 2;
  for (const auto [x, y] : centers) GetPathList().AddEllipse({x - radius, y - radius, x + radius, y + radius});
}

bool CZR_VyrnObjectRhinestone::CanBeCut() const {
  const int type = GetOwn(Attributes::CutDrawType);
  if (!IsVisible() || type == CutDrawType::PrintCutPrint || type == CutDrawType::None) return false;
  return m_bSingle || GetPathList().HasDrawablePath();
}

void CZR_VyrnObjectRhinestone::Transform(const CZR_Matrix& matrix, TransformFlags flags) {
  const double x = std::abs(matrix.m[0][0]), y = std::abs(matrix.m[1][1]);
  if (x == y || matrix.m[0][1] != 0 || matrix.m[1][0] != 0) return CZR_VyrnObjectShape::Transform(matrix, flags);
  const double factor = std::abs(x - 1) > std::abs(y - 1) ? x : y;
  CZR_Matrix even =
      CZR_Matrix::Stretching(std::copysign(factor, matrix.m[0][0]), std::copysign(factor, matrix.m[1][1]));
  const Point center = GetAccumulatedMatrix().TransformPoint(GetPathList().GetOriginalBounds().Center());
  const Point shift = matrix.TransformPoint(center) - even.TransformPoint(center);
  even.Translate(shift.x, shift.y);
  CZR_VyrnObjectShape::Transform(even, flags);
}

static bool IsPale(const CZR_Color& color) {
  const ZR_RGBA rgb(color.GetRGBValue());
  return std::min({rgb.red, rgb.green, rgb.blue}) > 204;
}

void CZR_VyrnObjectRhinestone::Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const {
  const auto has = [flags](DrawFlags flag) { return HasAny(flags, flag); };
  const bool isResult = GetEffectOwner();  // which hands its colours in
  const bool isPlain = has(DrawFlags::PathOnly | DrawFlags::Nodes | DrawFlags::Hidden) || GetEffectObject();
  if (!isResult && isPlain) return CZR_VyrnObjectShape::Draw(context, flags, colors);
  if (IsLeftOut(flags) || !has(DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::CutPreview)) return;
  const CZR_Color& fill =
      colors.fill && (isResult || has(DrawFlags::CallerFill)) ? *colors.fill : GetOwn(Attributes::FillColor);
  const CZR_Color& stroke =
      colors.stroke && (isResult || has(DrawFlags::CallerStroke)) ? *colors.stroke : GetOwn(Attributes::StrokeColor);

  CZR_DoubleRect seen;
  cairo_clip_extents(context.GetCairo(), &seen.left, &seen.top, &seen.right, &seen.bottom);
  const double pixel = 1 / context.GetScale(), reach = 5 * pixel;
  seen = {seen.left - reach, seen.top - reach, seen.right + reach, seen.bottom + reach};
  std::vector<CZR_DoubleRect> holes;
  for (const auto& path : GetPathList().GetPaths()) {
    if (!seen.Overlaps(path->GetCurveBounds())) continue;
    holes.push_back(path->GetCurveBounds());
    ZR_AddPath(context, *path);
  }
  if (has(DrawFlags::PathOnly)) return;
  context.Save();
  context.SetLineWidth(has(DrawFlags::PreviewFill) ? pixel / 2 : pixel);
  context.SetColor(has(DrawFlags::OutlineAll) && IsPale(fill) ? CZR_Color() : stroke);
  if (has(DrawFlags::CutPreview)) ZR_PrepareCutPreview(context, *this, flags, 1);
  context.Stroke();
  if (m_shape && has(DrawFlags::Fill) && !has(DrawFlags::NoRhinestones | DrawFlags::OutlineAll))
    m_shape->Draw(context, holes, &fill);
  context.Restore();
}
