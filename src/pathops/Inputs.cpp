#include "pathops/Inputs.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "core/threads/Stopping.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "draw/VyrnGradient.h"
#include "pathops/ClipWindow.h"
#include "text/VyrnObjectGroupText.h"

ObjectList ZR_OpenFolders(ObjectSpan objects) {
  ObjectList found;
  for (CZR_VyrnObject* object : objects) {
    object->Walk([&found](CZR_VyrnObject& each) {
      if (each.GetKind() == ObjectKind::Folder) return true;
      found.push_back(&each);
      return false;
    });
  }
  return found;
}

static void AddLeaves(CZR_VyrnObject& object, ObjectList& leaves) {
  if (object.GetChildren().empty()) leaves.push_back(&object);
  for (const ObjectPtr& member : ZR_GetShownMembers(object)) AddLeaves(*member, leaves);
}

ObjectList ZR_GetLeaves(ObjectSpan objects) {
  ObjectList leaves;
  for (CZR_VyrnObject* object : objects) AddLeaves(*object, leaves);
  return leaves;
}

// A shape that fades has a picture as its mask, and stays a shape.
static bool HasPicture(const CZR_VyrnObject& object) {
  bool found = false;
  object.Walk([&](const CZR_VyrnObject& each) {
    if (&each != &object && ZR_GetGroupClippedBy(each)) return false;
    return !(found |= each.GetKind() == ObjectKind::Image);
  });
  return found;
}

bool ZR_IsPicture(const CZR_VyrnObject& object) {
  return object.GetKind() == ObjectKind::Image ||
         ((ZR_IsClipping(object) || ZR_IsPrintAndCut(object)) && HasPicture(object));
}

bool ZR_HavePictures(ObjectSpan objects) {
  return std::ranges::any_of(objects, [](const CZR_VyrnObject* object) { return HasPicture(*object); });
}

ObjectList ZR_WithoutPictures(ObjectSpan objects) {
  ObjectList others;
  for (CZR_VyrnObject* const object : objects) {
    if (!HasPicture(*object)) {
      others.push_back(object);
    } else if (!ZR_IsPicture(*object)) {
      std::ranges::copy(ZR_WithoutPictures(ZR_GetMembers(*object)), std::back_inserter(others));
    }
  }
  return others;
}

ObjectList ZR_WithWholeTexts(ObjectSpan objects) {
  ObjectList whole;
  std::unordered_set<const CZR_VyrnObject*> texts;
  for (CZR_VyrnObject* const object : objects) {
    CZR_VyrnObject* top = object;
    while (top->GetParent() && ZR_TextOf(*top->GetParent())) top = top->GetParent();
    if (top == object || texts.insert(top).second) whole.push_back(top);
  }
  return whole;
}

ObjectList ZR_GetMembers(const CZR_VyrnObject& container) {
  ObjectList members;
  for (const ObjectPtr& child : container.GetChildren()) members.push_back(child.get());
  return members;
}

static void AddPieces(const CZR_VyrnObject& object, RenderFlags read, PieceList& pieces) {
  SeenParts seen(&object);
  object.Walk([&](const CZR_VyrnObject& each) {
    if (&each != &object && !each.IsVisible()) return false;
    if (ZR_CarriesText(each) || each.GetRenderPathList(read).GetPaths().empty()) return true;
    std::optional<ObjectPtr> part = seen.PartOf(each, read);
    if (!part) {
      pieces.push_back(&each);
    } else if (*part) {
      pieces.Keep(std::move(*part));
    }
    return true;
  });
}

PieceList ZR_GetPieces(const CZR_VyrnObject& object, RenderFlags read) {
  PieceList pieces;
  AddPieces(object, read, pieces);
  return pieces;
}

PieceList ZR_GetPieces(ObjectSpan objects, RenderFlags read) {
  PieceList pieces;
  for (const CZR_VyrnObject* object : objects) AddPieces(*object, read, pieces);
  return pieces;
}

ObjectList ZR_SortedFromBack(ObjectSpan objects) {
  ObjectList sorted(objects.begin(), objects.end());
  if (CZR_VyrnPage* page = sorted.empty() ? nullptr : sorted.front()->GetPage()) {
    page->NumberObjects();
    std::ranges::stable_sort(sorted, {}, &CZR_VyrnObject::GetTreeOrder);
  }
  return sorted;
}

CZR_VyrnObject* ZR_TextOf(const CZR_VyrnObject& object) {
  return ZR_AsTextObject(const_cast<CZR_VyrnObject*>(&object));
}

bool ZR_IsInReach(const CZR_VyrnPathList& paths) {
  constexpr double kReach = 2e6;
  constexpr CZR_DoubleRect kWorld{-kReach, -kReach, kReach, kReach};
  return std::ranges::all_of(paths.GetPaths(), [&](const auto& path) {
    return std::ranges::all_of(path->GetPoints(), [&](const auto* node) { return node->IsInRect(kWorld); });
  });
}

ObjectPtr ZR_NewShape() { return std::make_unique<CZR_VyrnObjectShape>(); }

ObjectPtr ZR_NewContainer(ObjectKind kind) {
  if (kind == ObjectKind::Folder) return std::make_unique<CZR_VyrnObjectGroupFolder>();
  return std::make_unique<CZR_VyrnObjectGroup>();
}

ObjectPtr ZR_NewContainerFor(const CZR_VyrnObject& object, ObjectKind kind) {
  ObjectPtr container = ZR_NewContainer(kind);
  object.CopyPropertiesTo(*container, CopyFlags::Names | CopyFlags::Layer);
  return container;
}

void ZR_CopyLook(const CZR_VyrnObject& from, CZR_VyrnObject& result, CopyFlags what) {
  from.CopyPropertiesTo(result, what);
  // What takes over the name is what became of the object, and is cut as that was.
  if (HasAny(what, CopyFlags::Names)) result.SetOwn(Attributes::CutPreset, from.GetOwn(Attributes::CutPreset));
  const GradientPtr gradient = HasAny(what, CopyFlags::Fill) ? from.GetGradient().value : nullptr;
  if (!gradient) return;
  const auto seen = std::make_shared<CZR_VyrnGradient>(*gradient);
  seen->ApplyMatrix();
  result.SetGradient(seen);
}

ObjectPtr ZR_CopyAsSeen(const CZR_VyrnObject& object) {
  ObjectPtr copy = object.Duplicate(DuplicateFlags::Geometry);
  copy->Transform(object.GetAncestorMatrix(), TransformFlags::Store);
  return copy;
}

void ZR_AddOutline(const CZR_VyrnObject& object, CZR_VyrnObject& shape, RenderFlags read) {
  if (shape.GetPathList().GetPaths().empty()) ZR_CopyFillingTo(object, shape, read);
  CZR_VyrnPathList outline;  // holes are marked in a copy: the object is only read
  outline.AddPathCopies(object.GetRenderPathList(read), PathCopy::ResetOriginals);
  if (ZR_IsBlackout(object, read)) outline.RemoveInnerPaths();
  outline.MovePathsTo(shape.GetPathList());
  ZR_MergeDataIds(shape, object);
}

static CZR_UndoAction_Vyrn* OpenActionOf(const CZR_VyrnObject& object) {
  const CZR_VyrnPage* page = object.GetPage();
  return page ? page->GetDocument().GetOpenAction() : nullptr;
}

void Replacements::Replace(CZR_VyrnObject& old, ObjectPtr with) {
  std::vector<ObjectPtr> all;
  if (with) all.push_back(std::move(with));
  Replace(old, std::move(all));
}

void Replacements::Replace(CZR_VyrnObject& old, std::vector<ObjectPtr> with) {
  ZR_StopIfAsked();
  if (old.GetParent()) m_replaced.push_back({&old, std::move(with)});
}

void Replacements::SetOutline(CZR_VyrnObject& object, ObjectPtr shape, RenderFlags taken) {
  m_outlines.push_back({&object, std::move(shape), taken});
}

void Replacements::ApplyOutlines() {
  if (m_outlines.empty()) return;
  ObjectList changed;  // undo records a text as one object, not its glyphs
  for (const Outline& outline : m_outlines) {
    CZR_VyrnObject* const parent = outline.object->GetParent();
    changed.push_back(parent && parent->IsText() ? parent : outline.object);
  }
  if (CZR_UndoAction_Vyrn* action = OpenActionOf(*changed.front())) action->RecordObjects(changed);
  if (CZR_VyrnPage* page = changed.front()->GetPage()) page->GetSelection().GetNodes().Clear();  // they are deleted
  for (auto& [object, shape, taken] : m_outlines) {
    // The new outline was made of these results. If they stayed, they would be applied to it once more.
    if (HasAny(taken, RenderFlags::Style)) object->SetStyle(OutlineStyle::Normal);
    ZR_RemoveEffects(*object, taken);
    // The shape lies where it is seen; the object's own nodes come before its matrices.
    shape->GetPathList().TransformOriginals(object->GetAccumulatedMatrix().GetInverse());
    object->GetPathList().Clear();
    shape->GetPathList().MovePathsTo(object->GetPathList());
    object->SetModified();
    // Results fill by even and odd, though the object's old nodes may have filled by winding.
    if (taken != RenderFlags::None) ZR_CopyFillingTo(*shape, *object, RenderFlags::None);
    shape.reset();  // now: with 100,000 objects, all shapes at once would take too much memory
    object->UpdateTransform();
    object->BuildResults();
    object->OnParentGroupPath();  // a text that runs along this object follows the new outline
  }
  m_outlines.clear();
}

// Replaces children of one parent, all in one pass: one by one, 100,000 would take minutes.
void Replacements::ApplyIn(CZR_VyrnObject& parent, std::span<Replaced> replaced) {
  ObjectList leaving, coming;
  std::unordered_map<const CZR_VyrnObject*, std::vector<ObjectPtr>*> successors;
  for (Replaced& each : replaced) {
    leaving.push_back(each.old);
    successors[each.old] = &each.with;
  }
  const CZR_Matrix below = parent.GetAccumulatedMatrix().GetInverse();
  std::vector<PlacedChild> placed;
  std::size_t index = 0;
  for (const ObjectPtr& child : parent.GetChildren()) {
    const auto found = successors.find(child.get());
    if (found == successors.end()) {
      ++index;
      continue;
    }
    for (ObjectPtr& object : *found->second) {
      object->ApplyMatrix(below, TransformFlags::MatrixOnly);
      // All in a group have its layer colour, as when they are added one by one. What lies in a folder has its own.
      if (parent.GetKind() == ObjectKind::Group) object->SetLayerColor(parent.GetOwn(Attributes::LayerColor));
      coming.push_back(object.get());
      placed.push_back({index++, std::move(object)});
    }
  }
  if (CZR_UndoAction_Vyrn* action = OpenActionOf(parent)) action->RecordDeletion(leaving);
  parent.RemoveChildren(leaving, Leaving::WithOwnMatrix);
  parent.PutBackChildren(std::move(placed));
  for (CZR_VyrnObject* object : coming) object->UpdateTransform();
}

ObjectList Replacements::Apply() {
  ApplyOutlines();
  ObjectList made;
  while (!m_replaced.empty()) {
    std::vector<Replaced> all = std::exchange(m_replaced, {});
    for (const Replaced& each : all) {
      for (const ObjectPtr& object : each.with) made.push_back(object.get());
    }
    const auto parentOf = [](const Replaced& each) { return each.old->GetParent(); };
    std::ranges::stable_sort(all, {}, parentOf);
    for (auto from = all.begin(), to = from; from != all.end(); from = to) {
      CZR_VyrnObject& parent = *parentOf(*from);
      to = std::find_if(from, all.end(), [&](const Replaced& each) { return parentOf(each) != &parent; });
      ApplyIn(parent, {from, to});
      if (parent.GetKind() == ObjectKind::Group && parent.GetChildren().empty()) Replace(parent, nullptr);
    }
  }
  return made;
}

static std::vector<ObjectPtr> CopyHiddenMembers(const CZR_VyrnObject& object) {
  std::vector<ObjectPtr> hidden;
  object.Walk([&](const CZR_VyrnObject& each) {
    if (&each == &object || each.IsVisible()) return true;
    hidden.push_back(ZR_CopyAsSeen(each));
    return false;
  });
  return hidden;
}

CZR_VyrnObject* ZR_ReplaceWith(ObjectSpan inputs, const CZR_VyrnObject& anchor, ObjectPtr result) {
  const auto place = std::ranges::find_if(
      inputs, [&anchor](const CZR_VyrnObject* input) { return input == &anchor || ZR_Contains(*input, anchor); });
  if (!result || place == inputs.end() || !(*place)->GetParent()) return nullptr;
  CZR_VyrnObject* const made = result.get();
  Replacements changes;
  for (CZR_VyrnObject* input : inputs) {
    std::vector<ObjectPtr> with = CopyHiddenMembers(*input);
    if (input == *place) with.push_back(std::move(result));
    changes.Replace(*input, std::move(with));
  }
  changes.Apply();
  return made;
}
