#include "pathops/Split.h"

#include <algorithm>

#include "core/threads/Parallel.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Segments.h"

namespace {

// The numbers of a path's selected anchors. Neighbours at one place count once, and so do the ends of a closed path.
std::vector<std::size_t> SelectedAnchors(const CZR_VyrnPath& path) {
  std::vector<std::size_t> selected;
  const CZR_VyrnPathPoint* previous = nullptr;
  std::size_t number = 0;
  for (const CZR_VyrnPathPoint* node : path.GetPoints()) {
    if (!node->IsAnchor()) continue;
    const bool repeats = previous && previous->selected && previous->position == node->position;
    if (node->selected && !repeats) selected.push_back(number);
    previous = node;
    ++number;
  }
  if (path.IsClosed() && selected.size() > 1 && selected.front() == 0 && selected.back() == number - 1) {
    selected.pop_back();
  }
  return selected;
}

void Finish(const CZR_VyrnObject& object, ObjectPtr piece, int number, std::vector<ObjectPtr>& pieces) {
  ZR_CopyLook(object, *piece, kLook | CopyFlags::Holes);
  ZR_CopyFillingTo(object, *piece, kOutlineOfRemains);
  ZR_MergeDataIds(*piece, object);
  piece->SetName(ZR_FormatText("%s (Split %d)", object.GetName().value, number));
  pieces.push_back(std::move(piece));
}

// Splits an object into the parts between its selected nodes and the parts outside of them. A closed path with one
// selected node is opened there. Paths without any become a piece of their own, which has always been number 0.
SplitError SplitAtNodes(const CZR_VyrnObject& object, std::vector<ObjectPtr>& pieces) {
  ObjectPtr outside = ZR_NewShape(), between = ZR_NewShape(), plain = ZR_NewShape();
  bool isOpened = false;
  for (const auto& path : object.GetRenderPathList(kOutlineOfRemains).GetPaths()) {
    OutlineSegments all = ZR_GetSegments(*path);
    std::vector<std::size_t> cuts = SelectedAnchors(*path);
    if (cuts.size() > 2) return SplitError::TooManyNodes;
    if (cuts.empty()) {
      if (!all.empty()) plain->GetPathList().AddPath(path->Clone(PathPositions::Current));
      continue;
    }
    if (cuts.size() == 1 && path->IsClosed() && !all.empty()) {
      std::ranges::rotate(all, all.begin() + std::ptrdiff_t(cuts[0] % all.size()));
      outside->GetPathList().AddPath(ZR_MakePath(all));
      isOpened = true;
      continue;
    }
    // An open path with a single selected node is parted there: its end stands for the second node.
    cuts.resize(2, all.size());
    const auto add = [&all](CZR_VyrnObject& shape, std::size_t from, std::size_t to) {
      to = std::min(to, all.size());
      if (from < to) shape.GetPathList().AddPath(ZR_MakePath({&all[from], to - from}));
    };
    // On a closed path, too, the parts before and behind the selected nodes have always stayed two, which meet at its
    // first node.
    add(*outside, 0, cuts[0]);
    add(*between, cuts[0], cuts[1]);
    add(*outside, cuts[1], all.size());
  }
  if (!isOpened && (outside->GetPathCount() == 0 || between->GetPathCount() == 0)) return SplitError::TooSmall;
  Finish(object, std::move(outside), 1, pieces);
  if (between->GetPathCount() > 0) Finish(object, std::move(between), 2, pieces);
  if (plain->GetPathCount() > 0) Finish(object, std::move(plain), 0, pieces);
  return SplitError::None;
}

bool HasSelectedNodes(const CZR_VyrnObject& object) {
  const auto paths = object.GetRenderPathList(kOutlineOfRemains).GetPaths();
  return std::ranges::any_of(paths, [](const auto& path) { return !SelectedAnchors(*path).empty(); });
}

void SplitIntoSegments(const CZR_VyrnObject& object, std::vector<ObjectPtr>& pieces) {
  for (const auto& path : object.GetRenderPathList(kOutlineOfRemains).GetPaths()) {
    for (const OutlineSegment& segment : ZR_GetSegments(*path)) {
      ObjectPtr piece = ZR_NewShape();
      piece->GetPathList().AddPath(ZR_MakePath({&segment, 1}));
      Finish(object, std::move(piece), int(pieces.size()) + 1, pieces);
    }
  }
}

}  // namespace

SplitPlan ZR_PlanSplitting(ObjectSpan objects) {
  struct Pieces {
    std::vector<ObjectPtr> list{};
    SplitError error{};
  };
  const bool atNodes = std::ranges::any_of(objects, [](const auto* object) { return HasSelectedNodes(*object); });
  std::vector<Pieces> all(objects.size());
  ZR_RunInParallel(objects.size(), [&](std::size_t i) {
    if (objects[i]->GetKind() == ObjectKind::Image) return;
    if (!atNodes)
      SplitIntoSegments(*objects[i], all[i].list);
    else if (HasSelectedNodes(*objects[i]))
      all[i].error = SplitAtNodes(*objects[i], all[i].list);
  });
  SplitPlan plan;
  std::vector<ObjectPtr*> inOrder;
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (all[i].error != SplitError::None) return {all[i].error};
    for (ObjectPtr& piece : all[i].list) inOrder.push_back(&piece);
  }
  ZR_SortIds(inOrder);
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (!all[i].list.empty()) plan.changes.Replace(*objects[i], std::move(all[i].list));
  }
  return plan;
}
