#include "pathops/Knife.h"

#include <algorithm>

#include "geometry/PageUnits.h"
#include "pathops/PlainShapes.h"
#include "pathops/Remains.h"
#include "pathops/Segments.h"

namespace {

constexpr double kOnLine = 1e-6;

class Knife {
 public:
  Knife(Point from, Point to) : m_upper(from), m_lower(to) {
    if (to.y < from.y || (to.y == from.y && to.x > from.x)) std::swap(m_upper, m_lower);
  }

  // Into the lists of the left and the right side. False: it is not crossed, and lies whole in one of them.
  bool Cut(const CZR_VyrnPath& path, CZR_VyrnPathList& left, CZR_VyrnPathList& right) const {
    OutlineSegments all = ZR_SplitAtLine(ZR_GetSegments(path), m_upper, m_lower);
    std::vector<Crossing> crossings = FindCrossings(all, path.IsClosed());
    if (crossings.empty()) {
      if (path.GetPointCount() > 0) (IsRight(path.GetFirstPoint()->position) ? right : left).AddPath(path.Clone());
      return false;
    }
    if (path.IsClosed()) {
      const std::size_t first = crossings.front().segment;
      std::rotate(all.begin(), all.begin() + long(first), all.end());
      for (Crossing& crossing : crossings) crossing.segment -= first;
    } else {
      crossings.insert(crossings.begin(), {0, !crossings.front().toRight});
    }
    for (std::size_t i = 0; i < crossings.size(); ++i) {
      const std::size_t from = crossings[i].segment,
                        to = i + 1 < crossings.size() ? crossings[i + 1].segment : all.size();
      CZR_VyrnPath& piece = (crossings[i].toRight ? right : left).AddPath(ZR_MakePath({&all[from], to - from}));
      if (crossings.size() == 1) piece.Close();
    }
    return true;
  }

 private:
  struct Crossing {
    std::size_t segment;  // that starts there
    bool toRight;
  };

  // Of the endless line: 1 right, -1 left, 0 on it.
  int SideOf(Point at) const {
    const double away = ZR_Cross(at - m_upper, m_lower - m_upper) / ZR_Distance(m_upper, m_lower);
    return (away > kOnLine) - (away < -kOnLine);
  }

  // To which a curve leaves its start.
  int SideOf(const CZR_CubicBezier& curve) const {
    for (const double t : {0.001, 0.03, 0.5, 1.}) {
      if (const int side = SideOf(curve.PointAt(t))) return side;
    }
    return 0;
  }

  // Beyond its ends, the cut goes on straight up and down.
  bool IsRight(Point at) const {
    if (m_upper.y == m_lower.y) return at.y > m_upper.y && at.x >= m_lower.x && at.x <= m_upper.x;
    if (at.y < m_upper.y) return at.x > m_upper.x;
    return at.y > m_lower.y ? at.x > m_lower.x : SideOf(at) > 0;
  }

  // Where the path changes sides at the cut. To touch it, or to run along it, is not to cross it.
  std::vector<Crossing> FindCrossings(const OutlineSegments& all, bool closed) const {
    int before = 0;
    for (auto segment = all.rbegin(); closed && before == 0 && segment != all.rend(); ++segment) {
      before = SideOf(segment->curve.Reversed());
    }
    std::vector<Crossing> crossings;
    for (std::size_t i = 0; i < all.size(); ++i) {
      const CZR_CubicBezier& curve = all[i].curve;
      const int after = SideOf(curve);
      if (after == 0) continue;
      if (after == -before && ZR_DistanceToSegment(curve.start, m_upper, m_lower) < kOnLine) {
        crossings.push_back({i, after > 0});
      }
      before = SideOf(curve.Reversed());
    }
    return crossings;
  }

  Point m_upper, m_lower;  // of a level cut: right, left
};

class Cutting {
 public:
  Cutting(Point from, Point to) : m_from(from), m_to(to) {}

  std::size_t Run(ObjectSpan objects) {
    Replacements changes;
    for (CZR_VyrnObject* object : ZR_OpenFolders(objects)) {
      if (ObjectPtr folder = Cut(*object)) changes.Replace(*object, std::move(folder));
    }
    changes.Apply();
    return m_crossed;
  }

 private:
  // Null: it stays as it is.
  ObjectPtr Cut(const CZR_VyrnObject& object) {
    if (!object.IsVisible() || object.IsLocked() || object.GetKind() == ObjectKind::Image) return nullptr;
    if (const CZR_VyrnObject* text = ZR_TextOf(object)) return CutMembers(*ZR_ConvertText(*text, ObjectKind::Folder));
    if (object.IsGroup()) return CutMembers(object);
    KnifeSides sides = ZR_KnifeSides(object, m_from, m_to);
    if (sides.crossed == 0) return nullptr;
    m_crossed += sides.crossed;
    ObjectPtr folder = ZR_NewContainerFor(object, ObjectKind::Folder);
    if (sides.left) folder->AddChild(std::move(sides.left));
    if (sides.right) folder->AddChild(std::move(sides.right));
    return folder;
  }

  ObjectPtr CutMembers(const CZR_VyrnObject& group) {
    const std::size_t before = m_crossed;
    std::vector<ObjectPtr> members;
    for (const ObjectPtr& child : group.GetChildren()) members.push_back(Cut(*child));
    if (m_crossed == before) return nullptr;
    for (std::size_t i = 0; i < members.size(); ++i) {
      if (!members[i]) members[i] = ZR_CopyAsSeen(*group.GetChild(i));
    }
    ObjectPtr folder = ZR_NewContainerFor(group, ObjectKind::Folder);
    folder->AddChildren(std::move(members));
    return folder;
  }

  Point m_from, m_to;
  std::size_t m_crossed = 0;
};

}  // namespace

KnifeSides ZR_KnifeSides(const CZR_VyrnObject& leaf, Point from, Point to) {
  const double length = ZR_Distance(from, to);
  if (!(length > 0) || !std::isfinite(length) || !ZR_IsInReach(leaf.GetRenderPathList(RenderFlags::All))) return {};
  const ObjectPtr whole = ZR_NewShape();
  ZR_AddOutline(leaf, *whole, kOutlineOfRemains);
  KnifeSides sides{ZR_NewShape(), ZR_NewShape()};
  const Knife knife(from, to);
  for (const auto& path : whole->GetPathList().GetPaths()) {
    sides.crossed += knife.Cut(*path, sides.left->GetPathList(), sides.right->GetPathList());
  }
  for (ObjectPtr* side : {&sides.left, &sides.right}) {
    (*side)->MergeDataIds(leaf);
    ZR_CopyLook(leaf, **side, kLookOfRemains);
    whole->CopyFillingTo(**side, RenderFlags::None);
    if ((*side)->GetPathList().GetPaths().empty()) side->reset();
  }
  return sides;
}

std::size_t ZR_KnifeCut(ObjectSpan objects, Point from, Point to) {
  return Cutting(from * kUnitsPerInch, to * kUnitsPerInch).Run(objects);
}
