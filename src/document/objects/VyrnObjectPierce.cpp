#include "document/objects/VyrnObjectPierce.h"

#include <algorithm>
#include <cmath>

#include "document/objects/ObjectMarkers.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnPierceSettings.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

bool CZR_VyrnPierceSettings::Equals(const EffectSettings& other) const {
  const auto* const pierce = dynamic_cast<const CZR_VyrnPierceSettings*>(&other);
  return pierce && pierce->m_step == m_step;
}

ObjectPtr CZR_VyrnPierceSettings::Build(CZR_VyrnObject& source) const {
  auto pierce = std::make_unique<CZR_VyrnObjectPierce>();
  if (!pierce->Build(source, *this)) return nullptr;
  return pierce;
}

double CZR_VyrnPierceSettings::GetWork(const CZR_VyrnObject& source) const {
  constexpr double kMostHoles = 125000;
  double holes = 0;
  for (const auto& path : source.GetRenderPathList(RenderFlags::Style).GetPaths())
    holes += path->GetLength() / (m_step * kUnitsPerInch) + 1;
  return holes / kMostHoles;
}

namespace {

// Whole steps that fill the path: their number is rounded down, but for a path of nearly two.
long CountSteps(double length, double step) {
  constexpr double kMost = 100000;  // files may ask for any step
  constexpr double kGrain = 1e6;    // the same outline gets the same holes, wherever it lies
  const double steps = std::min(std::round(length * kGrain) / kGrain / step, kMost);
  return steps > 1.5 && steps < 2 ? 2 : std::max(1L, static_cast<long>(steps));
}

// Adds the holes along a line as the nodes of one path, whole steps apart. A closed path ends on its start, which is
// pierced once.
void AddHoles(CZR_VyrnPathList& holes, const std::vector<Point>& line, bool closed, double wanted) {
  double length = 0;
  for (std::size_t i = 1; i < line.size(); ++i) length += ZR_Distance(line[i - 1], line[i]);
  const long steps = CountSteps(length, wanted);
  const double step = length / static_cast<double>(steps);
  holes.MoveTo(PathEnd::Open, line.front().x, line.front().y);
  double before = 0;  // the length up to the segment
  long next = 1;
  for (std::size_t i = 1; i < line.size() && next < steps; ++i) {
    const Point from = line[i - 1], way = line[i] - from;
    const double part = ZR_Distance(from, line[i]);
    for (; next < steps && static_cast<double>(next) * step <= before + part; ++next) {
      const Point hole = from + way * ((static_cast<double>(next) * step - before) / part);
      holes.LineTo(hole.x, hole.y);
    }
    before += part;
  }
  if (!closed && length > 0) holes.LineTo(line.back().x, line.back().y);
  holes.EndPath(PathEnd::Open)->pierce = true;
}

// A single hole, which has no line: as wide as it would be long.
void AddDot(CZR_DrawContext& context, Point at) {
  const double half = 0.5 / context.GetScale();
  context.MoveTo(at.x - half, at.y);
  context.LineTo(at.x + half, at.y);
}

}  // namespace

bool CZR_VyrnObjectPierce::Build(const CZR_VyrnObject& source, const CZR_VyrnPierceSettings& settings) {
  ClearPaths();
  const double step = settings.GetStep() * kUnitsPerInch;
  if (!(step > 0)) return false;
  SetCutDrawType(source.GetCutDrawType().value);
  SetStrokeColor(source.GetStrokeColor().value);
  ZR_VisitDrawnPaths(source, [&](const CZR_VyrnPath& path) {
    const std::vector<Point> line = path.Flatten({.step = 5});
    if (!line.empty()) AddHoles(GetPathList(), line, path.IsClosed(), step);
  });
  return true;
}

void CZR_VyrnObjectPierce::Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const {
  if (!HasAny(flags, DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::CutPreview)) return;
  context.Save();
  const CZR_Color color = colors.fill ? *colors.fill : CZR_Color();
  context.SetColorAlpha(color.GetPacked(), HasAny(flags, DrawFlags::PreviewFill) ? colors.previewFill : 1);
  ZR_VisitDrawnPaths(*this, [&](const CZR_VyrnPath& path) {
    ZR_AddPath(context, path);
    if (path.GetPointCount() == 1) AddDot(context, path.GetFirstPoint()->position);
    if (HasAny(flags, DrawFlags::CutPreview)) ZR_PrepareCutPreview(context, *this, flags, 1);
    context.Stroke();
  });
  context.Restore();
}
