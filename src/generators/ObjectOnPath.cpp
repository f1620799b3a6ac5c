#include "generators/ObjectOnPath.h"

#include "core/threads/Stopping.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectPath.h"
#include "generators/Stretches.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "geometry/fitting/GreedyBezierFitter.h"
#include "pathops/Booleans.h"
#include "pathops/OverlapClusters.h"
#include "pathops/PlainShapes.h"

namespace Text {
constexpr TextId kNoPattern{23010}, kNothingFits{23011};
}

namespace {

using Params = CZR_VyrnObjectOnPathParams;

constexpr double kWarpStep = 1, kWarpTolerance = 0.2;  // units
constexpr double kSlack = 0.05;                        // copies that fit exactly may be too long by this rounding

ObjectPtr Polyline(const CZR_VyrnPath& path, bool reverse) {
  constexpr double kMostCorners = 200000;
  std::unique_ptr<CZR_VyrnPath> copy = path.Clone(PathPositions::Current);
  if (reverse) copy->Reverse();
  copy->FlattenInPlace({.step = std::max(1.0, path.GetLength() / kMostCorners)});
  ObjectPtr shape = ZR_NewShape();
  shape->GetPathList().AddPath(std::move(copy));
  return shape;
}

class Guide {
 public:
  Guide(const CZR_VyrnPath& path, bool reverse) : Guide(*Polyline(path, reverse), path.IsClosed()) {}
  double GetLength() const { return m_length; }
  bool Reaches(double distance) const { return m_isClosed || distance <= m_length + kSlack; }

  // The matrix from a plane whose x axis runs along the guide at that distance. Its direction is the mean of a short
  // stretch, so that it does not jump at the corners of the polyline.
  CZR_Matrix GetFrameAt(double distance) const {
    const Point at = PointAt(distance), ahead = PointAt(distance + 1) - PointAt(distance - 1);
    const Point way = ZR_Length(ahead) > 0 ? ahead * (1 / ZR_Length(ahead)) : Point{1, 0};
    return CZR_Matrix::Affine(way.x, way.y, -way.y, way.x, at.x, at.y);
  }

 private:
  Guide(const CZR_VyrnObject& line, bool isClosed)
      : m_path(line.GetPathList(), {}),
        m_length(m_path.HasLength() ? ZR_EstimateLength(line) : 0),
        m_isClosed(isClosed) {}
  Point PointAt(double distance) const {
    const double onIt =
        m_isClosed ? distance - std::floor(distance / m_length) * m_length : std::min(distance, m_length - 1e-6);
    return m_path.GetPointAtDistance(onIt).at;
  }

  CZR_VyrnObjectPath m_path;
  double m_length;
  bool m_isClosed;
};

// A copy of a piece on the guide. The piece's x is its distance along the guide, and y its distance from it.
ObjectPtr Placed(const CZR_VyrnObject& piece, double start, const Guide& guide, bool follows) {
  const Point middle = piece.GetBounds().Center();
  if (!guide.Reaches(start + middle.x)) return nullptr;
  ObjectPtr copy = piece.Duplicate(DuplicateFlags::Geometry);
  const CZR_Matrix frame = guide.GetFrameAt(start + middle.x);
  const CZR_Matrix moved = CZR_Matrix::Translation(frame.m[2][0], frame.m[2][1]);
  copy->Transform(CZR_Matrix::Multiply(CZR_Matrix::Translation(-middle.x, 0), follows ? frame : moved),
                  TransformFlags::Store);
  return copy;
}

// A copy that is bent with the guide. Null: it would lie beyond the end.
ObjectPtr Warped(const CZR_VyrnObject& piece, double start, const Guide& guide) {
  if (!guide.Reaches(start + piece.GetBounds().right)) return nullptr;
  ObjectPtr copy = ZR_NewShape();
  for (const auto& path : piece.GetPathList().GetPaths()) {
    std::vector<Point> points = path->Flatten({.step = kWarpStep, .apart = 0.01, .splitLines = true});
    for (Point& at : points) at = guide.GetFrameAt(start + at.x).TransformPoint({0, at.y});
    std::unique_ptr<CZR_VyrnPath> fitted = ZR_FitGreedily(points, kWarpTolerance);
    if (!fitted) continue;
    if (path->IsClosed()) fitted->Close();
    copy->GetPathList().AddPath(std::move(fitted));
  }
  ZR_CopyLook(piece, *copy, kLookAndName);
  ZR_CopyFillingTo(piece, *copy, RenderFlags::None);
  ZR_MergeDataIds(*copy, piece);
  // The gradient still lies where the pattern was.
  const CZR_DoubleRect* const kOwnBox = nullptr;
  if (const GradientPtr gradient = copy->GetGradient().value) ZR_FitGradient(*copy, gradient, kOwnBox);
  copy->UpdateTransform();
  return copy;
}

struct Row {
  double count, width, step;  // of copies, and from each to the next one
};

// How the copies share the guide. None: nothing fits.
std::optional<Row> MakeRow(double width, double length, const Params& params) {
  const double spacing = params.spacing * kUnitsPerInch;
  if (params.repeat == Params::AsManyAsFit) {
    const double count = std::floor((length + kSlack) / (width + spacing));
    if (!(count >= 1 && width >= 0) || width + spacing <= 0) return std::nullopt;
    return Row{count, width, length / count};
  }
  const double count = double(params.count) + 1;
  if (params.stretch && width > 0) width = length / count - spacing;
  if (!(count >= 1 && width >= 0)) return std::nullopt;
  return Row{count, width, width + spacing};
}

bool IsTooMuch(const CZR_VyrnObject& pattern, double count, bool warps) {
  double nodes = 0;
  for (const ObjectPtr& piece : pattern.GetChildren())
    nodes += double(piece->GetPathList().GetPointCount()) + (warps ? ZR_EstimateLength(*piece) / kWarpStep : 0);
  return count * double(pattern.GetChildren().size()) > kMostGeneratedObjects || count * nodes > kMostGeneratedNodes;
}

// Places copies of the pattern along the guide, or bends them with it.
Generated Repeat(CZR_VyrnObject& pattern, const Guide& guide, const Params& params) {
  const CZR_DoubleRect box = pattern.GetBounds();
  const std::optional<Row> row = MakeRow(box.Width(), guide.GetLength(), params);
  if (!row) return Text::kNothingFits;

  double lift = params.offset * kUnitsPerInch;  // of the copies' middle above the guide
  if (params.alignment == Params::Above) lift += box.Height() / 2;
  if (params.alignment == Params::Below) lift -= box.Height() / 2;
  // Copies that turn are lifted with their pattern. Others are placed on the guide and then moved away from it.
  const bool turns = params.warp || params.follow;
  CZR_Matrix alongGuide = CZR_Matrix::Translation(-box.left, -box.Center().y - (turns ? lift : 0));
  if (row->width != box.Width()) alongGuide.Scale(row->width / box.Width(), 1);
  pattern.ApplyMatrix(alongGuide, TransformFlags::Bake);

  if (IsTooMuch(pattern, row->count, params.warp)) return Text::kTooMuch;

  std::vector<ObjectPtr> copies;
  for (double i = 0; i < row->count; ++i) {
    const double start = params.startOffset * kUnitsPerInch + i * row->step;
    for (const ObjectPtr& piece : pattern.GetChildren()) {
      ZR_StopIfAsked();
      ObjectPtr copy =
          params.warp && !ZR_IsPicture(*piece) ? Warped(*piece, start, guide) : Placed(*piece, start, guide, turns);
      if (!copy) continue;
      const Point aside = guide.GetFrameAt(start + piece->GetBounds().Center().x).TransformVector({0, -lift});
      if (!turns) copy->Transform(CZR_Matrix::Translation(aside.x, aside.y), TransformFlags::Store);
      copies.push_back(std::move(copy));
    }
  }
  if (copies.empty()) return Text::kNothingFits;
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  group->AddChildren(std::move(copies));
  return group;
}

// Welds only the copies that hang together: one shape of all would have one gradient.
ObjectPtr WeldedApart(CZR_VyrnObject& copies) {
  const ObjectList members = ZR_GetMembers(copies);
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  for (const std::vector<std::size_t>& cluster : ZR_FindOverlapClusters(members)) {
    ObjectList pieces;
    for (const std::size_t i : cluster) pieces.push_back(members[i]);
    ObjectPtr welded = ZR_Unite(pieces, Smoothing(true));
    if (!welded) continue;
    const GradientPtr gradient = welded->GetGradient().value;
    if (gradient && pieces.size() > 1) ZR_FitGradient(*welded, gradient, nullptr);
    group->AddChild(std::move(welded));
  }
  return ZR_UnwrapLoneMember(std::move(group));
}

}  // namespace

Generated ZR_BuildObjectOnPath(const CZR_VyrnObject& guide, ObjectSpan pattern, const Params& params) {
  const PieceList pieces = ZR_GetPieces(guide, RenderFlags::Style);
  if (pieces.size() != 1 || pieces[0]->GetPathCount() != 1) return Text::kNoGuide;
  const CZR_VyrnPathList& paths = pieces[0]->GetRenderPathList(RenderFlags::Style);
  if (!ZR_IsInReach(paths)) return Text::kNoGuide;
  const Guide way(*paths.GetPath(0), params.reverse);
  if (!(way.GetLength() > 0)) return Text::kNoGuide;
  const ObjectPtr shapes =
      ZR_CopyShapes(pattern, {.keepContainers = false, .alwaysGroup = true, .pictures = params.TakesPictures()});
  if (!shapes) return Text::kNoPattern;

  Generated result = Repeat(*shapes, way, params);
  if (result.object && params.crop != Params::NoCrop) {
    const BoolOp op = params.crop == Params::KeepInside ? BoolOp::Intersection : BoolOp::Difference;
    result = ZR_CombinePieces(*result.object, *ZR_CreateOutlineObject(guide, RenderFlags::Style), op, Smoothing(true),
                              ObjectKind::Group);
    if (!result.object) return Text::kNothingFits;
  }
  if (!result.object || !params.weld) return result;
  if (result.object->GetFillType().value == FillType::Gradient) return WeldedApart(*result.object);
  CZR_VyrnObject* const all = result.object.get();
  if (ObjectPtr welded = ZR_Unite({&all, 1}, Smoothing(true))) return welded;
  return result;
}
