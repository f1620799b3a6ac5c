#include "document/objects/VyrnObjectDash.h"

#include <numeric>

#include "document/objects/Copies.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/style/VyrnStrokePattern.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

constexpr double kMostDashes = 1e6;  // of an object; files may ask for any. What would have more stays solid
constexpr double kNothing = 1e-7;    // units: what rounding leaves of a length

// Follows one sub-path, which starts with a whole dash.
class Dasher {
 public:
  Dasher(std::span<const double> lengths, CZR_VyrnPathList& dashes) : m_lengths(lengths), m_dashes(dashes) {}

  void Add(const CZR_VyrnPath& path) {
    for (const PathSegment& segment : path.GetSegments()) {
      if (segment.IsCurve()) {
        AddCurve(
            {segment.start->position, segment.control1->position, segment.control2->position, segment.end->position});
      } else {
        AddLine(segment.start->position, segment.end->position);
      }
    }
    m_dashes.EndPath(PathEnd::Open);
  }

 private:
  void AddLine(Point start, Point end) {
    const double length = ZR_Distance(start, end);
    Cross(length, [&](double from, double to) {
      Start(ZR_Lerp(start, end, from / length));
      const Point last = ZR_Lerp(start, end, to / length);
      m_dashes.LineTo(last.x, last.y);
    });
  }

  void AddCurve(const CZR_CubicBezier& curve) {
    Cross(curve.GetLength(), [&](double from, double to) {
      const double first = curve.ParamAtLength(from).value_or(1), last = curve.ParamAtLength(to).value_or(1);
      if (!(first < last)) return;
      const CZR_CubicBezier piece = curve.Piece(first, last);
      Start(piece.start);
      m_dashes.CurveTo(piece.control1.x, piece.control1.y, piece.control2.x, piece.control2.y, piece.end.x,
                       piece.end.y);
    });
  }

  // Calls draw(from, to) for the parts of a segment that lie in dashes. Even indices are dashes, odd ones gaps.
  template <class Draw>
  void Cross(double length, Draw draw) {
    for (double at = 0; length - at > kNothing;) {
      const double step = std::min(m_left, length - at);
      if (m_index % 2 == 0) draw(at, at + step);
      at += step;
      m_left -= step;
      if (m_left > kNothing) continue;
      m_dashes.EndPath(PathEnd::Open);
      m_index = (m_index + 1) % m_lengths.size();
      m_left = m_lengths[m_index];
    }
  }

  void Start(Point at) {
    if (!m_dashes.GetCurrentPoint()) m_dashes.MoveTo(PathEnd::Open, at.x, at.y);
  }

  std::span<const double> m_lengths;
  CZR_VyrnPathList& m_dashes;
  std::size_t m_index = 0;
  double m_left = m_lengths[0];  // of the present dash or gap
};

}  // namespace

const CZR_VyrnStrokePattern* ZR_GetDashes(const CZR_VyrnObject& object) {
  const DashPtr& pattern = object.GetOwn(Attributes::DashPattern);
  const bool isSolid = !pattern || pattern->IsSolid() ||
                       (object.GetEffectObject() && object.GetOwn(Attributes::Effect)->BecomesOutline());
  return isSolid ? nullptr : pattern.get();
}

bool CZR_VyrnObjectDash::SetSource(const CZR_VyrnObject& source, const CZR_VyrnStrokePattern* pattern) {
  if (!pattern || pattern->IsSolid()) return false;
  Clear();
  const std::span<const double> lengths = pattern->GetLengths();
  const double dashesPerUnit = double(lengths.size() / 2) / std::reduce(lengths.begin(), lengths.end());
  std::vector<CutPath> paths;
  source.GetRenderPathList(RenderFlags::All).AddPathsTo(paths, ZR_IsBlackout(source, RenderFlags::All));
  double count = 0;
  for (const CutPath& each : paths) {
    count += each.path->GetLength() * dashesPerUnit;
    if (count <= kMostDashes) {
      Dasher(lengths, GetPathList()).Add(*each.path);
    } else {
      GetPathList().AddPathCopy(*each.path, PathCopy::ResetOriginals);
    }
  }
  GetPathList().RecomputeBounds();
  ZR_CopyToolAndPresetTo(source, *this);
  ZR_CopyStyleTo(source, *this);
  ZR_CopyLookTo(source, *this, CopyFlags::Stroke);  // ends, corners and opacity, too
  SetDashPattern(nullptr);
  ZR_MergeDataIds(*this, source);
  return true;
}
