#include "generators/Mirror.h"

#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "generators/GeneratedEffect.h"
#include "generators/Stretches.h"
#include "geometry/Segments.h"
#include "pathops/Gradients.h"
#include "pathops/PlainShapes.h"

namespace {

constexpr double kOnAxis = 0.01;  // units

// A folder with the letters of a text. Effects stay settings, or the axis would run through stones.
ObjectPtr ShapesWithEffects(const CZR_VyrnObject& text) {
  ObjectPtr shapes = ZR_NewContainerFor(text, ObjectKind::Folder);
  for (const CZR_VyrnObject* const letter : ZR_GetLetters(text)) {
    CZR_VyrnObject& shape = *shapes->AddChild(ZR_NewShape());
    ZR_AddOutline(*letter, shape, RenderFlags::Style);
    ZR_CopyLook(*letter, shape, kLookAndName | CopyFlags::Effects);
  }
  return shapes;
}

class Mirror {
 public:
  explicit Mirror(const CZR_VyrnSymmetricalMirrorParams& params)
      : m_params(params),
        m_across(params.IsAxisVertical() ? &Point::x : &Point::y),
        m_axis(params.center.*m_across * kUnitsPerInch) {}

  ObjectPtr Run(const CZR_VyrnObject& object) {
    // A picture cannot be mirrored into itself, nor the line that is cut around it.
    if (!object.IsVisible() || object.IsLocked() || ZR_IsPicture(object)) return ZR_CopyAsSeen(object);
    if (const CZR_VyrnObject* const text = ZR_TextOf(object)) return OfText(object, *text);
    return object.IsGroup() ? OfMembers(object) : OfShape(object);
  }

 private:
  struct Outline {
    ObjectPtr shape = ZR_NewShape();
    bool isJoined = false;  // a part of it with its image, in one path
  };
  enum class Images { Add, Leave };  // Leave: only parts that end on the axis get theirs

  // The mirrored shape, in a group if it has a centre line, or a gradient that needs a shape for each half.
  ObjectPtr OfShape(const CZR_VyrnObject& object) {
    Outline outline = OfOutline(object);
    if (outline.shape->IsEmpty()) return nullptr;
    ObjectPtr line = m_params.addCenterLine ? BuildCenterLine(*outline.shape) : nullptr;
    const bool hasGradient = object.GetFillType().value == FillType::Gradient;
    const bool needsTwoShapes = hasGradient && !outline.isJoined;
    if (needsTwoShapes) outline = OfOutline(object, Images::Leave);
    ObjectPtr copy = ZR_CopyAsSeen(object);
    Replacements changes;  // gives the copy the outline, and has its effect built on that
    changes.SetOutline(*copy, std::move(outline.shape));
    changes.Apply();
    ObjectPtr image = needsTwoShapes ? ImageOf(*copy) : nullptr;
    if (hasGradient && !needsTwoShapes)
      ZR_MirrorGradient(*copy, {m_across, m_axis, m_params.KeepsFirstSide() ? -1 : 1});
    if (!line && !image) return copy;
    ObjectPtr group = ZR_NewContainerFor(object, ObjectKind::Group);
    for (ObjectPtr* const member : {&copy, &image, &line})
      if (*member) group->AddChild(std::move(*member));
    return group;
  }

  // The other half as a shape of its own: a gradient cannot turn back within one shape.
  ObjectPtr ImageOf(const CZR_VyrnObject& half) const {
    ObjectPtr image = half.Duplicate(DuplicateFlags::Geometry);
    const bool isVertical = m_params.IsAxisVertical();
    image->Transform(
        isVertical ? CZR_Matrix::Affine(-1, 0, 0, 1, 2 * m_axis, 0) : CZR_Matrix::Affine(1, 0, 0, -1, 0, 2 * m_axis),
        TransformFlags::Store);
    image->RebuildEffects();
    return image;
  }

  ObjectPtr OfMembers(const CZR_VyrnObject& group) {
    const std::size_t before = m_crossed;
    std::vector<ObjectPtr> members;
    for (const ObjectPtr& child : group.GetChildren())
      if (ObjectPtr member = Run(*child)) members.push_back(std::move(member));
    if (members.empty()) return nullptr;
    const bool crossesAxis = m_crossed > before;
    const bool isFolder = group.GetKind() == ObjectKind::Folder || (crossesAxis && !ZR_IsClipping(group));
    ObjectPtr container = ZR_NewContainerFor(group, isFolder ? ObjectKind::Folder : ObjectKind::Group);
    container->AddChildren(std::move(members));
    return container;
  }

  // A text that the axis does not touch stays a text, whose letters get other outlines.
  ObjectPtr OfText(const CZR_VyrnObject& object, const CZR_VyrnObject& text) {
    const std::size_t before = m_crossed;
    ObjectPtr copy = ZR_CopyAsSeen(text);
    Replacements changes;
    for (const ObjectPtr& letter : copy->GetChildren()) changes.SetOutline(*letter, OfOutline(*letter).shape);
    const bool crossesAxis = m_crossed > before, isOnPath = &object != &text;
    if (crossesAxis || isOnPath || text.GetFillType().value == FillType::Gradient)
      return OfMembers(*ShapesWithEffects(text));
    changes.Apply();
    return ZR_GetPieces(*copy).empty() ? nullptr : std::move(copy);
  }

  Outline OfOutline(const CZR_VyrnObject& object, Images images = Images::Add) {
    Outline outline;
    for (const auto& path : object.GetPathList().GetPaths()) AddPath(outline, *path, images);
    return outline;
  }

  // How far a point lies on the side that is kept; below 0 on the other one.
  double DepthOf(Point at) const { return (m_axis - at.*m_across) * (m_params.KeepsFirstSide() ? 1 : -1); }
  bool IsOnAxis(Point at) const { return std::abs(DepthOf(at)) < kOnAxis; }
  // Whether a curve that does not cross the axis is kept. One that runs along the axis is not.
  bool IsKept(const CZR_CubicBezier& curve) const {
    return DepthOf(curve.PointAt(0.3)) + DepthOf(curve.PointAt(0.7)) > kOnAxis;
  }

  // Adds the parts of a path on the kept side of the axis, with their mirror images.
  void AddPath(Outline& outline, const CZR_VyrnPath& path, Images images) {
    const CZR_DoubleRect& box = path.GetNodeBounds();
    Point from{box.left - 1, box.top - 1}, to{box.right + 1, box.bottom + 1};
    from.*m_across = to.*m_across = m_axis;  // now they are two points of the axis, on both sides of the path
    OutlineSegments all = ZR_SplitAtLine(ZR_GetSegments(path), from, to);
    const auto hasNoLength = [](const OutlineSegment& segment) {
      return segment.curve.start == segment.curve.end && segment.curve.HasRetractedHandles();
    };
    std::erase_if(all, hasNoLength);
    const auto isKept = [this](const OutlineSegment& segment) { return IsKept(segment.curve); };
    const auto firstGone = std::ranges::find_if_not(all, isKept);
    const bool isWhole = firstGone == all.end();
    if (!isWhole && std::ranges::any_of(all, isKept)) ++m_crossed;
    // Now a closed path begins where nothing is kept, so that no kept part runs on across its start.
    if (path.IsClosed()) std::ranges::rotate(all, firstGone);
    for (auto begin = std::ranges::find_if(all, isKept); begin != all.end();) {
      const auto end = std::find_if_not(begin, all.end(), isKept);
      AddWithImage(outline, {begin, end}, isWhole && path.IsClosed(), images);
      begin = std::find_if(end, all.end(), isKept);
    }
  }

  // A part that begins or ends on the axis is joined with its image; others get theirs as a path of its own.
  void AddWithImage(Outline& outline, OutlineSegments kept, bool isLoop, Images images) {
    Point &start = kept.front().curve.start, &end = kept.back().curve.end;
    const bool startsOnAxis = !isLoop && IsOnAxis(start), endsOnAxis = !isLoop && IsOnAxis(end);
    if (startsOnAxis) start.*m_across = m_axis;
    if (endsOnAxis) end.*m_across = m_axis;
    OutlineSegments image;
    for (const auto& [curve, isCurve] : kept | std::views::reverse) {
      CZR_CubicBezier& back = image.emplace_back(curve.Reversed(), isCurve).curve;
      for (Point* at : {&back.start, &back.control1, &back.control2, &back.end})
        at->*m_across = 2 * m_axis - at->*m_across;
    }
    const auto add = [&outline](const OutlineSegments& segments, bool closes) {
      std::unique_ptr<CZR_VyrnPath> path = ZR_MakePath(segments);
      if (closes) path->Close();
      outline.shape->GetPathList().AddPath(std::move(path));
    };
    if (startsOnAxis || endsOnAxis) {
      outline.isJoined = true;
      kept.insert(endsOnAxis ? kept.end() : kept.begin(), image.begin(), image.end());
      return add(kept, startsOnAxis && endsOnAxis);
    }
    add(kept, isLoop);
    if (images == Images::Add) add(image, isLoop);
  }

  // Gives null when the axis lies nowhere inside the outline.
  ObjectPtr BuildCenterLine(const CZR_VyrnObject& outline) const {
    const CZR_Matrix toLevel = m_params.IsAxisVertical() ? CZR_Matrix::Affine(0, 1, 1, 0, 0, 0) : CZR_Matrix{};
    const auto rows = ZR_FindStretches(outline, toLevel, {&m_axis, 1});
    if (rows.front().empty()) return nullptr;
    ObjectPtr line = ZR_NewShape();
    for (const auto [from, to] : rows.front()) {
      auto path = std::make_unique<CZR_VyrnPath>();
      for (const double along : {from, to}) path->AddPoint(toLevel.TransformPoint({along, m_axis}));
      line->GetPathList().AddPath(std::move(path));
    }
    line->SetName("center");
    line->SetFillType(FillType::None);
    line->SetStrokeColor(CZR_Color(StandardColor::Black));
    line->SetStrokeWidth(2);
    return line;
  }

  const CZR_VyrnSymmetricalMirrorParams& m_params;
  double Point::*m_across;    // the coordinate across the axis: x if that is vertical
  double m_axis;              // the value of that coordinate on the axis, in units
  std::size_t m_crossed = 0;  // how many paths the axis has cut so far
};

}  // namespace

ObjectPtr ZR_Mirrored(const CZR_VyrnObject& object, const CZR_VyrnSymmetricalMirrorParams& params) {
  return Mirror(params).Run(object);
}
