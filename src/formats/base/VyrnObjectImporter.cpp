#include "formats/base/VyrnObjectImporter.h"

#include <unordered_map>

#include "core/threads/Job.h"
#include "document/style/VyrnStrokeManager.h"
#include "geometry/Lines.h"

ObjectPtr CZR_VyrnObjectImporter::ImportPage(const CZR_Path& path, long page, ImportFlags flags) {
  return page == 0 ? Import(path, flags) : nullptr;
}

bool CZR_VyrnObjectImporter::IsCancelled() const { return m_progress && m_progress->IsCancelled(); }

static void TakePaths(CZR_VyrnObject& outer, const CZR_VyrnObject& inner) {
  CZR_VyrnPathList seen;
  seen.AddPathCopies(inner.GetPathList(), PathCopy::ResetOriginals);
  const CZR_Matrix matrix = outer.GetAccumulatedMatrix();
  seen.TransformOriginals(matrix.GetInverse());
  seen.TransformFromOriginals(matrix);
  seen.MovePathsTo(outer.GetPathList());
}

// Taking paths changes no box, so each member goes to the first one that holds it and lies in no other.
void CZR_VyrnObjectImporter::MergeNestedShapes(CZR_VyrnObject& group) {
  struct Member {
    CZR_VyrnObject* object;
    CZR_DoubleRect box;
    std::size_t order;
  };
  std::vector<Member> members;
  for (const ObjectPtr& child : group.GetChildren()) {
    const bool takesPart = child->GetKind() != ObjectKind::Image && !child->IsGroup();
    if (takesPart && ZR_IsFinite(child->GetBounds()))
      members.push_back({child.get(), child->GetBounds(), members.size()});
  }
  std::ranges::sort(members, {}, [](const Member& each) {  // who holds another comes before it
    return std::tuple(each.box.left, -each.box.right, each.box.top, -each.box.bottom, each.order);
  });
  std::vector<const Member*> outermost;
  std::map<std::size_t, std::pair<CZR_VyrnObject*, CZR_VyrnObject*>> merges;  // by the order of the inner one
  for (const Member& member : members) {
    std::erase_if(outermost, [&](const Member* each) { return each->box.right < member.box.left; });
    const Member* holder = nullptr;
    for (const Member* each : outermost) {
      if (each->box.Contains(member.box) && (!holder || each->order < holder->order)) holder = each;
    }
    if (holder) {
      merges[member.order] = {holder->object, member.object};
    } else {
      outermost.push_back(&member);
    }
  }
  std::vector<CZR_VyrnObject*> merged;
  for (const auto& [order, pair] : merges) {
    TakePaths(*pair.first, *pair.second);
    merged.push_back(pair.second);
  }
  group.RemoveChildren(merged, Leaving::WithOwnMatrix);
}

void CZR_VyrnObjectImporter::ShareDashPatterns(CZR_VyrnObject& object) {
  std::unordered_map<DashPtr, DashPtr> shared;
  object.Walk([&shared](CZR_VyrnObject& each) {
    const DashPtr own = each.GetOwn(Attributes::DashPattern);
    if (!own) return;
    DashPtr& known = shared[own];
    if (!known) known = GetStrokeManager().Share(*own);
    // Only the user's own and the built-in ones come back from a project.
    if (!known) known = GetStrokeManager().Share(CZR_VyrnStrokePattern(own->GetAllLengths(), true));
    each.SetOwn(Attributes::DashPattern, known);
  });
}
