#include "pathops/PlainShapes.h"

#include <unordered_map>

#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/style/VyrnStrokePattern.h"
#include "pathops/OverlapClusters.h"
#include "text/VyrnObjectGlyph.h"

ObjectPtr ZR_BuildDashes(const CZR_VyrnObject& object) { return ZR_BuildDashes(object, ZR_GetDashes(object)); }

ObjectPtr ZR_BuildDashes(const CZR_VyrnObject& object, const CZR_VyrnStrokePattern* pattern) {
  auto dashes = std::make_unique<CZR_VyrnObjectDash>();
  return dashes->SetSource(object, pattern) ? std::move(dashes) : nullptr;
}

// A plain shape in place of a leaf. `outline` is the leaf itself or its dashes.
static ObjectPtr ShapeOf(const CZR_VyrnObject& leaf, const CZR_VyrnObject& outline) {
  ObjectPtr shape = ZR_NewShape();
  ZR_AddOutline(outline, *shape);
  ZR_MergeDataIds(*shape, leaf);
  ZR_CopyLook(leaf, *shape, kLookAndName);
  if (&outline != &leaf) shape->SetDashPattern(nullptr);
  return shape;
}

ObjectPtr ZR_PlainShape(const CZR_VyrnObject& leaf) { return ShapeOf(leaf, leaf); }

static ObjectPtr ConvertShape(const CZR_VyrnObject& leaf) {
  const ObjectPtr dashes = ZR_BuildDashes(leaf);
  return ShapeOf(leaf, dashes ? *dashes : leaf);
}

// Letters that are drawn and have no fill stay apart, as each line of them is seen.
static bool IsSeenWhole(const CZR_VyrnObject& letter) {
  const CutDrawType type = letter.GetCutDrawType().value;
  const bool isWhole = type != CutDrawType::PrintCutPrint && (type != CutDrawType::Draw || ZR_HasVisibleFill(letter));
  return isWhole && !letter.GetOwn(Attributes::Effect) &&
         std::ranges::all_of(letter.GetRenderPathList(RenderFlags::All).GetPaths(), &CZR_VyrnPath::IsClosed);
}

static bool AreSeenAsOne(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  return ZR_AreAlikeLetters(a, b) && a.GetOwn(Attributes::Weld) == b.GetOwn(Attributes::Weld) && IsSeenWhole(a) &&
         IsSeenWhole(b);
}

// Those that are ticked "Weld" become one piece by that, with all else that they overlap.
bool ZR_AreCutAsOne(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  return AreSeenAsOne(a, b) && !a.GetOwn(Attributes::Weld);
}

PieceList ZR_JoinLetters(const PieceList& pieces) {
  ObjectList letters;
  for (const CZR_VyrnObject* const piece : pieces) {
    const bool isLetter = piece->GetParent() && piece->GetParent()->IsText();
    if (isLetter) letters.push_back(const_cast<CZR_VyrnObject*>(piece));  // it is only read
  }
  std::unordered_map<const CZR_VyrnObject*, ObjectPtr> instead;  // null: it is a part of an earlier one
  for (const std::vector<std::size_t>& joined : ZR_FindOverlapClusters(letters, kMeetingGap, AreSeenAsOne)) {
    ObjectList members;
    for (const std::size_t each : joined) members.push_back(letters[each]);
    ObjectPtr united = members.size() > 1 ? ZR_UniteToCut(members, Smoothing(true)) : nullptr;
    if (!united) continue;
    ZR_CopyLook(*members[0], *united, kLookAndName);
    for (const CZR_VyrnObject* const member : members) instead[member] = std::exchange(united, nullptr);
  }
  PieceList whole = pieces;  // owns what they own
  whole.clear();
  for (const CZR_VyrnObject* const piece : pieces) {
    const auto other = instead.find(piece);
    if (other == instead.end()) {
      whole.push_back(piece);
    } else if (other->second) {
      whole.Keep(std::move(other->second));
    }
  }
  return whole;
}

PieceList ZR_GetLetters(const CZR_VyrnObject& text) {
  PieceList letters;
  for (const ObjectPtr& letter : text.GetChildren()) {
    if (!ZR_IsBeyondPath(*letter)) letters.push_back(letter.get());
  }
  return ZR_JoinLetters(letters);
}

static ObjectPtr ShapesOfText(const CZR_VyrnObject& text, ObjectKind kind,
                              ObjectPtr (*shapeOf)(const CZR_VyrnObject&)) {
  ObjectPtr container = ZR_NewContainerFor(text, kind);
  for (const CZR_VyrnObject* const letter : ZR_GetLetters(text)) container->AddChild(shapeOf(*letter));
  return container;
}

ObjectPtr ZR_ConvertText(const CZR_VyrnObject& text, ObjectKind container) {
  return ShapesOfText(text, container, ConvertShape);
}

// A shape for each sub-path that stands for the leaf, with the look of `named`, and its name with a number.
static void AddSubPaths(const CZR_VyrnObject& leaf, const CZR_VyrnObject& named, CZR_VyrnObject& folder) {
  const ObjectPtr all = ZR_NewShape();
  ZR_AddOutline(leaf, *all);
  int number = 0;
  for (const auto& path : all->GetPathList().GetPaths()) {
    ObjectPtr shape = ZR_NewShape();
    shape->GetPathList().AddPathCopy(*path);
    ZR_CopyFillingTo(*all, *shape, RenderFlags::None);
    ZR_MergeDataIds(*shape, leaf);
    ZR_CopyLook(leaf, *shape, kLook);
    shape->SetLibrary(named.GetLibrary().value);
    shape->SetName(ZR_FormatText("%s (%d)", named.GetName().value, ++number));
    folder.AddChild(std::move(shape));
  }
}

// The object as plain shapes; null when it is one already.
static ObjectPtr Converted(const CZR_VyrnObject& object, ObjectKind textContainer) {
  if (const CZR_VyrnObject* text = ZR_TextOf(object)) return ZR_ConvertText(*text, textContainer);
  if (object.GetKind() != ObjectKind::Shape) return nullptr;
  const bool isPlain =
      !ZR_HasEffects(object) && !object.GetStyleObject() && !ZR_IsBlackout(object) && !ZR_GetDashes(object);
  return isPlain ? nullptr : ConvertShape(object);
}

ObjectList ZR_ConvertToPaths(ObjectSpan objects, ObjectKind textContainer) {
  Replacements changes;
  ObjectList results(objects.begin(), objects.end());
  for (CZR_VyrnObject*& result : results) {
    result->Walk([&](CZR_VyrnObject& object) {
      ObjectPtr plain = object.GetParent() ? Converted(object, textContainer) : nullptr;
      if (!plain) return true;
      if (result == &object) result = plain.get();
      changes.Replace(object, std::move(plain));
      return false;
    });
  }
  changes.Apply();
  return results;
}

static void CopyShapes(const CZR_VyrnObject& object, const CZR_VyrnShapeCopyOptions& options, CZR_VyrnObject& target) {
  const CZR_VyrnObject* const text = ZR_TextOf(object);
  if (options.pictures && ZR_IsPicture(object)) {
    target.AddChild(ZR_CopyAsSeen(object));
  } else if (text && options.keepContainers) {
    target.AddChild(ShapesOfText(*text, ObjectKind::Group, ZR_PlainShape));
  } else if (!object.GetChildren().empty()) {
    CZR_VyrnObject& folder = options.keepContainers ? *target.AddChild(ZR_NewContainer(ObjectKind::Folder)) : target;
    for (const ObjectPtr& child : (text ? *text : object).GetChildren()) CopyShapes(*child, options, folder);
  } else if (object.GetKind() != ObjectKind::Image && !object.GetPathList().GetPaths().empty()) {
    ObjectPtr shape = ZR_PlainShape(object);
    if (options.flatten) shape->GetPathList().Flatten(*options.flatten);
    target.AddChild(std::move(shape));
  }
}

ObjectPtr ZR_CopyShapes(ObjectSpan objects, const CZR_VyrnShapeCopyOptions& options) {
  ObjectPtr group = ZR_NewContainer(ObjectKind::Group);
  for (const CZR_VyrnObject* object : objects) CopyShapes(*object, options, *group);
  if (group->GetChildren().empty()) return nullptr;
  return options.alwaysGroup ? std::move(group) : ZR_UnwrapLoneMember(std::move(group));
}

static ObjectPtr NewBreakFolder(const CZR_VyrnObject& object) {
  ObjectPtr folder = ZR_NewContainerFor(object, ObjectKind::Folder);
  folder->SetName(object.GetName().value + " <break>");
  return folder;
}

static std::size_t CountSubPaths(const CZR_VyrnObject& object) {
  return ZR_IsPlainKind(object) ? object.GetRenderPathList(RenderFlags::All).GetPaths().size() : 0;
}

static ObjectPtr Broken(const CZR_VyrnObject& object) {
  ObjectPtr folder = NewBreakFolder(object);
  AddSubPaths(object, object, *folder);
  for (const ObjectPtr& glyph : object.GetChildren()) {
    AddSubPaths(*glyph, object, CountSubPaths(*glyph) > 1 ? *folder->AddChild(NewBreakFolder(object)) : *folder);
  }
  return folder;
}

ObjectPtr ZR_BrokenApart(const CZR_VyrnObject& object) {
  if (object.IsText() || CountSubPaths(object) > 1) return Broken(object);
  if (!ZR_TextOf(object)) return nullptr;
  ObjectPtr folder = ZR_NewContainerFor(object, ObjectKind::Folder);
  folder->AddChild(Broken(*ZR_GetTextAndPath(object).text));
  folder->AddChild(Broken(*ZR_GetTextAndPath(object).path));
  return folder;
}

ObjectList ZR_BreakApart(ObjectSpan objects) {
  Replacements changes;
  for (CZR_VyrnObject* input : objects) {
    input->Walk([&](CZR_VyrnObject& object) {
      if (&object != input && ZR_GetGroupClippedBy(object)) return false;  // in pieces, it would clip by their union
      ObjectPtr folder = ZR_BrokenApart(object);
      if (!folder) return true;
      changes.Replace(object, std::move(folder));
      return false;
    });
  }
  return changes.Apply();
}

static void CollectPieces(const CZR_VyrnObject& object, CZR_VyrnObject& folder) {
  if (!ZR_IsPlainKind(object)) {
    folder.AddChild(ZR_CopyAsSeen(object));
    return;
  }
  const CZR_VyrnObject* const text = ZR_TextOf(object);
  for (const ObjectPtr& child : (text ? *text : object).GetChildren()) CollectPieces(*child, folder);
  AddSubPaths(object, object, folder);
}

ObjectPtr ZR_BreakApartIntoFolder(const CZR_VyrnObject& object) {
  ObjectPtr folder = ZR_NewContainerFor(object, ObjectKind::Folder);
  CollectPieces(object, *folder);
  return ZR_UnwrapLoneMember(std::move(folder));
}

ObjectPtr ZR_UnwrapLoneMember(ObjectPtr container) {
  if (!container || container->GetChildren().size() != 1) return container;
  return container->RemoveChild(*container->GetChild(0));
}
