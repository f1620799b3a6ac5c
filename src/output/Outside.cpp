#include "output/Outside.h"

#include <algorithm>
#include <map>
#include <optional>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "output/CoveredGaps.h"
#include "pathops/Booleans.h"
#include "pathops/Crop.h"
#include "pathops/CutLook.h"
#include "pathops/NearParts.h"
#include "pathops/OverlapClusters.h"
#include "pathops/SeenAreas.h"

namespace {

const CZR_DoubleRect& BoxOf(const CZR_VyrnObject& object) {
  return object.GetRenderPathList(RenderFlags::All).GetCurveBounds();
}

// Whether the blade cuts along the object, and it is neither a fold nor a weeding line.
bool IsOutline(const CZR_VyrnObject& object) {
  const EffectPtr& effect = object.GetOwn(Attributes::Effect);
  const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::All);
  return ZR_IsPlainKind(object) && object.GetKind() != ObjectKind::Dash && !ZR_IsWeeding(object) &&
         object.GetOwn(Attributes::CutDrawType) == CutDrawType::Cut &&
         (!effect || effect->GetLook() == EffectLook::Areas) && outline.HasDrawablePath() && ZR_IsInReach(outline) &&
         std::ranges::none_of(outline.GetPaths(), &CZR_VyrnPath::pierce);
}

// A closed outline without a fill is the edge of a piece, too.
bool IsShape(const CZR_VyrnObject& object) {
  const auto isClosed = [](const auto& path) { return path->IsClosed(); };
  return IsOutline(object) &&
         (ZR_IsCutArea(object) || std::ranges::any_of(object.GetRenderPathList(RenderFlags::All).GetPaths(), isClosed));
}

bool IsLine(const CZR_VyrnObject& object) { return IsOutline(object) && !IsShape(object); }

bool Meet(CZR_VyrnObject& a, CZR_VyrnObject& b) { return ZR_FindOverlapClusters(std::array{&a, &b}).size() == 1; }

// A shape, or several that were joined.
struct Part {
  // Whether the part is cut out of the one around it, if it lies wholly in that.
  bool IsCutOutOf(const Part& around) const {
    if (drawing || around.drawing) return !(drawing && around.drawing);
    const std::optional<unsigned> color = ZR_GetOnlyColor(*shape);
    return !ZR_IsCutArea(*shape) || !ZR_IsCutArea(*around.shape) || (color && color == ZR_GetOnlyColor(*around.shape));
  }
  // Whether the part is seen on the other one.
  bool IsSeenOn(const Part& other) const {
    return shape->GetTreeOrder() > other.shape->GetTreeOrder() || !ZR_IsCutArea(*other.shape);
  }
  double GetSize() const { return BoxOf(*shape).Width() * BoxOf(*shape).Height(); }

  CZR_VyrnObject* shape;
  const void* drawing;
  ObjectList members{};
  ObjectPtr made{};  // the shape, if it was joined of several members
  IntPolygons area{};
};

using Parts = std::vector<Part>;

// Joins the parts that meet. The rearmost one gives a piece its look and its place, if it can be one of a drawing.
Parts JoinMeeting(Parts parts) {
  ObjectList shapes;
  for (const Part& part : parts) shapes.push_back(part.shape);
  Parts joined;
  for (const std::vector<std::size_t>& cluster : ZR_FindOverlapClusters(shapes)) {
    ObjectList meeting;
    for (const std::size_t i : cluster) meeting.push_back(shapes[i]);
    ObjectPtr whole = cluster.size() > 1 ? ZR_UniteToCut(meeting, true) : nullptr;
    if (!whole) {  // also where they cannot be united
      for (const std::size_t i : cluster) joined.push_back(std::move(parts[i]));
      continue;
    }
    const auto drawn = std::ranges::find_if(cluster, [&parts](std::size_t i) { return parts[i].drawing; });
    const Part& first = parts[drawn == cluster.end() ? cluster.front() : *drawn];
    ZR_TakePlaceOf(*first.shape, *whole);
    if (std::ranges::any_of(meeting, [](const auto* shape) { return ZR_IsCutArea(*shape); })) {
      whole->SetFillType(FillType::Color);  // also if the rearmost one is a mere line, or fades
      whole->SetFillAlpha(1);
    }
    Part& part = joined.emplace_back(Part{whole.get(), first.drawing});
    for (const std::size_t i : cluster) std::ranges::copy(parts[i].members, std::back_inserter(part.members));
    part.made = std::move(whole);
  }
  return joined;
}

// Adds parts that fill what the drawing's lines cover between its shapes: the two halves of a face under a black line
// are one piece, though a white slit lies there.
void FillUnderLines(const ObjectList& lines, Parts& parts) {
  PieceList shapes;
  for (const Part& part : parts) shapes.push_back(part.shape);
  const auto area = lines.empty() || shapes.empty() ? std::nullopt : ClipperBridge::ReadUnited(shapes);
  const IntPolygons covered = area ? ZR_FindCoveredGaps(lines, area->closed) : IntPolygons();
  std::vector<IntFigure> outer;
  for (const IntPolygon& ring : covered) {
    if (ClipperLib::Orientation(ring)) outer.push_back({{ring}, {}});
  }
  std::vector<ObjectPtr> fillings(outer.size());
  ZR_ForEachNear(outer, {covered, {}}, [&](std::size_t i, const IntFigure& near) {  // a gap around a piece has a hole
    IntPolygons gap = ClipperBridge::CombinedArea(outer[i].closed, near.closed, BoolOp::Intersection);
    fillings[i] = ClipperBridge::NewShape({std::move(gap), {}}, false, {});
  });
  for (ObjectPtr& filling : fillings) {
    if (!filling) continue;
    ZR_TakePlaceOf(*parts.front().shape, *filling);
    parts.push_back({filling.get(), parts.front().drawing});
    parts.back().made = std::move(filling);
  }
}

// Takes those parts out of the list that are cut out of others. The innermost part around one decides.
Parts TakeCutOut(Parts& parts) {
  Parts cutOut;
  if (std::ranges::all_of(parts, &Part::drawing)) return cutOut;  // as most silhouettes
  std::vector<CZR_DoubleRect> boxes;
  for (const Part& part : parts) boxes.push_back(BoxOf(*part.shape));
  const BoxTree tree(boxes);
  ZR_RunInParallel(parts.size(), [&](std::size_t i) {
    if (auto figure = ClipperBridge::ReadUnited({parts[i].shape})) parts[i].area = std::move(figure->closed);
  });
  std::vector<char> isCutOut(parts.size());
  ZR_RunInParallel(parts.size(), [&](std::size_t i) {
    ZR_StopIfAsked();
    const Part* around = nullptr;
    for (const std::size_t k : tree.FindOverlapping(boxes[i])) {
      const Part& other = parts[k];
      if (k == i || !boxes[k].Contains(boxes[i]) || !parts[i].IsSeenOn(other)) continue;
      if (around && around->GetSize() <= other.GetSize()) continue;
      if (Seen::LiesWellIn(parts[i].area, ZR_GetNear(other.area, boxes[i]), Seen::kSeam)) around = &other;
    }
    isCutOut[i] = around && parts[i].IsCutOutOf(*around);
  });
  for (std::size_t i = parts.size(); i-- > 0;) {
    if (!isCutOut[i]) continue;
    cutOut.push_back(std::move(parts[i]));
    parts.erase(parts.begin() + std::ptrdiff_t(i));
  }
  return cutOut;
}

}  // namespace

Outside::Instead Outside::Join(ObjectSpan objects) const {
  std::map<std::pair<std::size_t, const void*>, Parts> drawings;
  std::map<std::pair<std::size_t, const void*>, ObjectList> lines;
  for (CZR_VyrnObject* const object : objects) {
    const void* const drawing = m_drawingOf(*object);
    const std::pair key(m_groupOf(*object), drawing);
    if (drawing && IsOutline(*object) && ZR_HasOpaqueLine(*object)) lines[key].push_back(object);
    if (IsShape(*object)) drawings[key].push_back({object, drawing, {object}});
  }
  std::map<std::size_t, Parts> groups;
  for (auto& [key, parts] : drawings) {
    FillUnderLines(lines[key], parts);
    std::ranges::move(key.second ? JoinMeeting(std::move(parts)) : std::move(parts),
                      std::back_inserter(groups[key.first]));
  }
  Instead instead;
  for (auto& [group, parts] : groups) {
    std::ranges::stable_sort(parts, {}, [](const Part& part) { return part.shape->GetTreeOrder(); });
    Parts whole = TakeCutOut(parts);
    std::ranges::move(JoinMeeting(std::move(parts)), std::back_inserter(whole));
    for (Part& part : whole) {
      if (!part.made || part.members.empty()) continue;
      for (const CZR_VyrnObject* const member : part.members) instead[member] = nullptr;
      instead[part.members.front()] = std::move(part.made);
    }
  }
  return instead;
}

Outside::Instead Outside::EndLines(ObjectSpan objects) const {
  struct Piece {
    CZR_VyrnObject* shape;
    std::size_t group;
    IntPolygons area{};
  };
  std::vector<Seen::Line> lines;
  std::vector<Piece> pieces;
  std::vector<CZR_DoubleRect> boxes;
  for (CZR_VyrnObject* const object : objects) {
    if (!m_drawingOf(*object)) continue;
    if (IsLine(*object)) lines.push_back({object, m_groupOf(*object), nullptr});
    if (!IsShape(*object)) continue;
    pieces.push_back({object, m_groupOf(*object)});
    boxes.push_back(BoxOf(*object));
  }
  Instead instead;
  if (pieces.empty() || lines.empty()) return instead;
  ZR_RunInParallel(pieces.size(), [&](std::size_t i) {
    if (auto figure = ClipperBridge::ReadUnited({pieces[i].shape})) pieces[i].area = std::move(figure->closed);
  });
  const BoxTree tree(boxes);
  ZR_RunInParallel(lines.size(), [&](std::size_t i) {
    ZR_StopIfAsked();
    Seen::Line& line = lines[i];
    std::vector<const IntPolygons*> near;
    for (const std::size_t k : tree.FindOverlapping(line.GetBox())) {
      if (pieces[k].group == line.group) near.push_back(&pieces[k].area);
    }
    if (near.empty()) return;
    // A line along the edge reaches beyond it by half its width.
    const double reach = Seen::kSeam + line.object->GetOwn(Attributes::StrokeWidth) / 2;
    const auto cover = Seen::UniteNear(near, ZR_Inset(line.GetBox(), -reach), reach);
    if (!cover) return;
    line.EndUnder(*cover);
    const auto rest = ClipperBridge::Combine({{}, Seen::ReadLines(*line.object)}, *cover, BoolOp::Difference);
    if (rest && rest->IsEmpty()) line.seen = nullptr;  // also if it is a mere dot
  });
  for (Seen::Line& line : lines) {
    if (line.seen) instead[line.object] = std::move(*line.seen);
  }
  return instead;
}

bool Outside::HasInside(ObjectSpan objects) const {
  Parts parts;
  std::vector<CZR_DoubleRect> boxes;
  for (CZR_VyrnObject* const object : objects) {
    const void* const drawing = m_drawingOf(*object);
    if (!IsShape(*object) && !(drawing && IsLine(*object))) continue;
    parts.push_back({object, drawing});
    boxes.push_back(BoxOf(*object));
  }
  const BoxTree tree(boxes);
  for (std::size_t i = 0; i < parts.size(); ++i) {
    ZR_StopIfAsked();
    for (const std::size_t k : tree.FindOverlapping(ZR_Inset(boxes[i], -kMeetingGap))) {
      const Part &part = parts[i], &other = parts[k];
      if (k == i || IsLine(*other.shape) || m_groupOf(*part.shape) != m_groupOf(*other.shape)) continue;
      if (IsLine(*part.shape) && !boxes[k].Contains(boxes[i])) continue;
      const bool isOneDrawing = part.drawing && part.drawing == other.drawing;
      const bool isCutOut = !isOneDrawing && ((boxes[k].Contains(boxes[i]) && part.IsCutOutOf(other)) ||
                                              (boxes[i].Contains(boxes[k]) && other.IsCutOutOf(part)));
      if (!isCutOut && Meet(*part.shape, *other.shape)) return true;
    }
  }
  return false;
}
