#include "effects/VyrnFx.h"

#include <atomic>
#include <unordered_map>

#include "core/threads/Job.h"
#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokeManager.h"
#include "pathops/Booleans.h"
#include "pathops/Gradients.h"
#include "pathops/PlainShapes.h"

namespace {

ObjectPtr MakeGuide(const Warp& warp) {
  ObjectPtr shape = ZR_NewShape();
  ZR_SetPathList(*shape, *warp.guide, PathCopy::ResetOriginals);
  shape->SetFillType(FillType::None);
  if (warp.guideKind == Warp::Guide::Dashed) shape->SetDashPattern(ZR_GetStrokeManager().GetAt(1));
  return shape;
}

// Reads the outline in short lines. A picture has none.
void ReadOutline(const CZR_VyrnObject& object, CZR_VyrnPathList& paths) {
  if (ZR_IsPicture(object)) return;
  const ObjectPtr outline = ZR_NewShape();
  ZR_AddOutline(object, *outline, kOutlineOfRemains);
  outline->GetPathList().MovePathsTo(paths);
  if (ZR_IsWithinReach(paths.GetNodeBounds())) paths.Flatten({.step = 0.03});
}

// Gives copies of the paths with curves in place of runs of lines. None: cancelled.
std::optional<std::vector<std::unique_ptr<CZR_VyrnPath>>> SmoothCopies(const std::vector<CZR_VyrnPath*>& paths,
                                                                       CZR_VyrnProgress* progress) {
  std::vector<std::unique_ptr<CZR_VyrnPath>> smooth(paths.size());
  std::atomic<long> done = 0;
  ZR_RunInParallel(paths.size(), [&](std::size_t i) {
    if (progress && progress->IsCancelled()) return;
    smooth[i] = paths[i]->Clone();  // a path in a list tells that of its changes, and threads would share the list
    smooth[i]->Smooth();
    if (const long count = ++done; progress && count % 16 == 0) progress->SetProgress(count, std::ssize(paths));
  });
  if (done < std::ssize(paths)) return std::nullopt;
  return smooth;
}

// Removes the places where closed outlines cross themselves.
void Untangle(const CZR_VyrnObject& object, CZR_VyrnPathList& paths) {
  const ObjectPtr shape = ZR_NewShape();
  ZR_CopyFillingTo(object, *shape, kOutlineOfRemains);
  paths.MovePathsTo(shape->GetPathList());
  const ObjectPtr simple = ZR_Unite(std::array{shape.get()}, Smoothing(true));
  (simple ? simple : shape)->GetPathList().MovePathsTo(paths);
}

}  // namespace

CZR_VyrnFx::CZR_VyrnFx(ObjectSpan objects) : m_inputs(ZR_SortedFromBack(ZR_WithWholeTexts(objects))) {
  for (CZR_VyrnObject* const object : m_inputs) Collect(*object, {});
}

void CZR_VyrnFx::Collect(CZR_VyrnObject& object, Around around) {
  around.old = &object;
  if (ZR_IsPicture(object)) return m_entries.push_back({around, &object, true});
  if (object.GetChildren().empty()) return AddOutline(object, around);
  if (ZR_IsClipping(object) || !around.groups.empty()) around.groups.push_back(&object);
  if (const CZR_VyrnObject* const text = ZR_TextOf(object)) {
    for (const auto* letter : m_letters.emplace_back(ZR_GetLetters(*text))) AddOutline(*letter, around);
  } else {
    for (const ObjectPtr& child : object.GetChildren()) Collect(*child, around);
  }
}

void CZR_VyrnFx::AddOutline(const CZR_VyrnObject& object, const Around& around) {
  if (!object.GetRenderPathList(RenderFlags::All).HasDrawablePath()) return;
  if (!std::exchange(m_hasOutline, true)) m_bounds = object.GetBounds();
  m_bounds.Include(object.GetBounds());
  m_entries.push_back({around, &object});
}

Fx::Fault CZR_VyrnFx::Translate(Entry& entry, const CZR_VyrnPathList& source) const {
  entry.result = std::make_unique<CZR_VyrnPathList>();
  if (!ZR_TranslatePaths(source, m_warp.map, *entry.result)) return Fx::Fault::NoImage;
  if (entry.object->GetGradient().value) entry.moved = ZR_FitMatrix(source, m_warp.map);
  return Fx::Fault::None;
}

Fx::Fault CZR_VyrnFx::Compute(Warp warp) {
  m_warp = std::move(warp);
  if (!m_hasOutline) return Fx::Fault::NoOutline;
  if (m_warp.fault != Fx::Fault::None) return m_warp.fault;
  // Outlines are read in parallel, but only so many at once, since flattened ones are large. They are mapped one by
  // one: the map may remember what it was asked last.
  constexpr std::size_t kAtOnce = 1024;
  for (std::size_t from = 0; from < m_entries.size(); from += kAtOnce) {
    std::vector<CZR_VyrnPathList> sources(std::min(kAtOnce, m_entries.size() - from));
    ZR_RunInParallel(sources.size(), [&](std::size_t i) { ReadOutline(*m_entries[from + i].object, sources[i]); });
    for (std::size_t i = 0; i < sources.size(); ++i) {
      ZR_StopIfAsked();
      if (m_entries[from + i].isPicture) continue;
      if (const Fx::Fault fault = Translate(m_entries[from + i], sources[i]); fault != Fx::Fault::None) return fault;
    }
  }
  if (m_warp.guide && !ZR_IsWithinReach(m_warp.guide->GetNodeBounds())) {
    if (m_warp.guideKind == Warp::Guide::Kept) return Fx::Fault::NoImage;
    m_warp.guide.reset();
  }
  if (m_warp.placing == Warp::Placing::Gathered) CenterResults();
  return Fx::Fault::None;
}

void CZR_VyrnFx::CenterResults() {
  std::vector<CZR_VyrnPathList*> lists;
  for (const Entry& entry : m_entries)
    if (entry.result) lists.push_back(entry.result.get());
  CZR_DoubleRect all = lists.front()->GetCurveBounds();
  for (const CZR_VyrnPathList* const list : lists) all.Include(list->GetCurveBounds());
  if (m_warp.guide) {
    m_warp.guide->RecomputeBounds();
    if (m_warp.guideKind == Warp::Guide::Kept) all.Include(m_warp.guide->GetCurveBounds());
    lists.push_back(m_warp.guide.get());
  }
  const auto [dx, dy] = m_bounds.Center() - all.Center();
  for (Entry& entry : m_entries) entry.moved.Translate(dx, dy);
  for (CZR_VyrnPathList* const list : lists) {
    list->Translate(dx, dy);
    list->CommitPositions();
  }
}

ObjectPtr CZR_VyrnFx::MakePreview(const Entry& entry) const {
  ObjectPtr shape = entry.result ? ZR_NewShape() : ZR_CopyAsSeen(*entry.object);
  if (entry.result) {
    ZR_SetPathList(*shape, *entry.result, PathCopy::All);
    ZR_CopyLook(*entry.object, *shape, kLook);
    ZR_CopyFillingTo(*entry.object, *shape, kOutlineOfRemains);
    ZR_MoveGradient(*shape, entry.moved);
  }
  if (entry.result && m_warp.previewsOutlines) {
    // Black: an object without a stroke may have a stroke color that nobody has seen.
    if (shape->GetStrokeType().value == StrokeType::None) shape->SetStrokeColor({});
    shape->SetFillType(FillType::None);
    shape->SetStrokeType(StrokeType::Color);
  }
  if (!ZR_AreAncestorsVisible(*entry.old)) shape->SetVisible(false);
  return shape;
}

// Makes the shapes of the entries, within copies of the groups that clip or mask them.
std::vector<ObjectPtr> CZR_VyrnFx::Gather(std::span<const Entry> entries, MakeShape make, std::size_t depth) const {
  const auto groupOf = [depth](const Entry& entry) {
    return depth < entry.groups.size() ? entry.groups[depth] : nullptr;
  };
  std::vector<ObjectPtr> objects;
  for (auto from = entries.begin(); from != entries.end();) {
    const CZR_VyrnObject* const group = groupOf(*from);
    if (!group) {
      objects.push_back((this->*make)(*from++));
      continue;
    }
    const auto to = std::find_if(from, entries.end(), [&](const Entry& entry) { return groupOf(entry) != group; });
    CZR_VyrnObject& copy = *objects.emplace_back(ZR_NewContainerFor(*group, ObjectKind::Group));
    copy.AddChildren(Gather({from, to}, make, depth + 1));
    copy.SetOwn(Attributes::ClipMode, group->GetOwn(Attributes::ClipMode));
    from = to;
  }
  return objects;
}

ObjectPtr CZR_VyrnFx::CreateResultGroup() const {
  std::vector<ObjectPtr> shapes = Gather(m_entries, &CZR_VyrnFx::MakePreview);
  if (m_warp.guide) shapes.push_back(MakeGuide(m_warp));
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  group->AddChildren(std::move(shapes));
  return group;
}

bool CZR_VyrnFx::RefitResults(CZR_VyrnProgress* progress) {
  std::vector<CZR_VyrnPath*> paths;
  for (const Entry& entry : m_entries) {
    if (!entry.result) continue;
    for (const auto& path : entry.result->GetPaths()) paths.push_back(path.get());
  }
  std::optional<std::vector<std::unique_ptr<CZR_VyrnPath>>> smooth = SmoothCopies(paths, progress);
  if (!smooth) return false;

  auto next = smooth->begin();  // the copies have the order of `paths`
  for (const Entry& entry : m_entries) {
    if (!entry.result) continue;
    const std::size_t count = entry.result->GetPaths().size();
    entry.result->Clear();
    for (std::size_t i = 0; i < count; ++i) entry.result->AddPath(std::move(*next++));
    entry.result->RecomputeBounds();
  }
  const auto isCancelled = [progress] { return progress && progress->IsCancelled(); };
  if (m_warp.untangles) {
    ZR_RunInParallel(m_entries.size(), [&](std::size_t i) {
      const Entry& entry = m_entries[i];
      if (entry.result && !isCancelled()) Untangle(*entry.object, *entry.result);
    });
  }
  return !isCancelled();
}

ObjectPtr CZR_VyrnFx::MakeResult(const Entry& entry) const {
  ObjectPtr shape = ZR_NewShape();
  entry.result->MovePathsTo(shape->GetPathList());
  shape->GetPathList().UpdateBoundsAndNotify();
  ZR_MergeDataIds(*shape, *entry.object);
  ZR_CopyLook(*entry.object, *shape, kLookOfRemains);
  if (!m_warp.untangles) ZR_CopyFillingTo(*entry.object, *shape, kOutlineOfRemains);
  ZR_MoveGradient(*shape, entry.moved);
  return shape;
}

ObjectList CZR_VyrnFx::Apply() {
  std::erase_if(m_entries, [](const Entry& entry) { return !entry.result; });
  ObjectList results = m_warp.placing == Warp::Placing::InPlace ? ApplyInPlace() : ApplyGathered();
  m_entries.clear();
  return results;
}

ObjectList CZR_VyrnFx::ApplyInPlace() {
  Replacements changes;
  ObjectList replaced;
  for (auto entry = m_entries.begin(); entry != m_entries.end();) {
    CZR_VyrnObject& old = *entry->old;
    replaced.push_back(&old);
    ObjectPtr made = ZR_TextOf(old) ? ZR_NewContainerFor(old, ObjectKind::Group) : MakeResult(*entry++);
    for (; entry != m_entries.end() && entry->old == &old; ++entry) made->AddChild(MakeResult(*entry));
    changes.Replace(old, std::move(made));
  }
  std::unordered_map<const CZR_VyrnObject*, CZR_VyrnObject*> successors;
  // The results come in the order in which they were asked for.
  for (std::size_t i = 0; CZR_VyrnObject* const result : changes.Apply()) successors[replaced[i++]] = result;
  for (CZR_VyrnObject*& input : m_inputs) {  // groups stay
    const auto successor = successors.find(input);
    if (successor != successors.end()) input = successor->second;
  }
  return std::exchange(m_inputs, {});
}

ObjectList CZR_VyrnFx::ApplyGathered() {
  CZR_VyrnPage& page = *m_entries.front().old->GetPage();
  std::vector<ObjectPtr> shapes = Gather(m_entries, &CZR_VyrnFx::MakeResult);
  ObjectList sources;
  for (const Entry& entry : m_entries) {
    if (sources.empty() || sources.back() != entry.old) sources.push_back(entry.old);
  }
  if (m_warp.guideKind == Warp::Guide::Kept) shapes.push_back(MakeGuide(m_warp));
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  group->AddChildren(std::move(shapes));
  if (*m_warp.groupName) group->SetName(m_warp.groupName);
  page.DeleteObjects(sources);
  return {page.AddObject(std::move(group))};
}
