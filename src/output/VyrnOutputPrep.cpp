#include "output/VyrnOutputPrep.h"

#include <unordered_set>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/VyrnPage.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/style/VyrnStrokeManager.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "output/ThickLines.h"
#include "pathops/Booleans.h"
#include "pathops/ClipWindow.h"
#include "pathops/Crop.h"
#include "pathops/CutLook.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"

namespace {

using Objects = std::vector<CZR_VyrnObject*>;

Objects Collect(const CZR_VyrnPage* page, void (*collect)(CZR_VyrnObject&, Objects&)) {
  Objects objects;
  if (page) collect(const_cast<CZR_VyrnPage*>(page)->GetRoot(), objects);
  return objects;
}

void Prepend(Objects& list, std::span<CZR_VyrnObject* const> objects) {
  if (!list.empty()) {
    const std::unordered_set<CZR_VyrnObject*> added(objects.begin(), objects.end());
    std::erase_if(list, [&added](CZR_VyrnObject* object) { return added.contains(object); });
  }
  list.insert(list.begin(), objects.begin(), objects.end());
}

bool IsOutline(const CZR_VyrnObject* object) {
  return object && !object->IsGroup() && object->GetKind() != ObjectKind::Image;
}

// Holes have no line between them: united or dashed, they would be cut from one to the next.
bool IsPierced(const CZR_VyrnObject& outline) {
  return std::ranges::any_of(outline.GetRenderPathList(RenderFlags::All).GetPaths(),
                             [](const auto& path) { return path->pierce; });
}

bool IsShown(const CZR_VyrnObject& object, OutputFilter filter) {
  return object.IsVisible() && (!HasAny(filter, OutputFilter::OnlySelected) || object.IsSelected());
}

bool IsOfWantedKind(const CZR_VyrnObject& object, OutputFilter filter) {
  const CutDrawType type = object.GetCutDrawType().value;
  return !(HasAny(filter, OutputFilter::NoImages) && object.GetKind() == ObjectKind::Image) &&
         !(HasAny(filter, OutputFilter::NoOnlyPrinted) && type == CutDrawType::PrintCutPrint) &&
         !(HasAny(filter, OutputFilter::NoOnlyCut) && type == CutDrawType::PrintCutCut);
}

// Calls `make` on all cores for each output, with its number. Outputs that are no outlines get none.
template <class Make>
std::vector<std::optional<ObjectPtr>> MakeForEach(const Objects& outputs, const Make& make) {
  constexpr std::size_t kPart = 64;
  std::vector<std::optional<ObjectPtr>> made(outputs.size());
  ZR_RunInParallel((outputs.size() + kPart - 1) / kPart, [&](std::size_t part) {
    for (std::size_t i = part * kPart; i < std::min(outputs.size(), (part + 1) * kPart); ++i) {
      ZR_StopIfAsked();
      if (IsOutline(outputs[i])) made[i] = make(i);
    }
  });
  std::vector<ObjectPtr*> objects;
  for (std::optional<ObjectPtr>& object : made) {
    if (object && *object) objects.push_back(&*object);
  }
  ZR_SortIds(objects);
  return made;
}

}  // namespace

std::function<bool()>& ZR_CutsFoldsAsDashes() {
  static std::function<bool()> asks;
  return asks;
}

void CZR_VyrnOutputPrep::Reset() { *this = {}; }

void CZR_VyrnOutputPrep::AddCuttableObjects(const CZR_VyrnPage* page) {
  PrependUnique(Collect(page, &ZR_CollectCuttable));
}

void CZR_VyrnOutputPrep::AddPrintableObjects(const CZR_VyrnPage* page) {
  PrependUnique(Collect(page, &ZR_CollectPrintable));
}

void CZR_VyrnOutputPrep::AddCuttableObjectsAndImages(const CZR_VyrnPage* page) {
  AddCuttableObjects(page);
  Objects images = Collect(page, &ZR_CollectVisibleImages);
  std::erase_if(images, [](const auto* image) { return image->GetCutDrawType().value == CutDrawType::None; });
  Prepend(m_images, images);
}

void CZR_VyrnOutputPrep::PrependUnique(std::span<CZR_VyrnObject* const> objects) { Prepend(m_inputs, objects); }

// Letters come before the clip, which leaves some of them open, and so do dashes, which would begin anew where it cuts
// the outline. What is welded is dashed as one.
void CZR_VyrnOutputPrep::Process(const CZR_VyrnOutputOptions& options) {
  m_made.clear();
  m_joined.clear();
  m_outputs = m_inputs;
  if (options.joinLetters) JoinLetters(options.smoothWelded);
  if (options.dash) Dash(false);
  Clip(options.clipped);
  if (options.weld) Weld(options.smoothWelded);
  if (options.dash) Dash(true);
  m_stripes = 0;
  if (options.stripes) Stripe();
  if (options.crop) Crop(ZR_ScaledBox(options.area, kUnitsPerInch));
  std::erase(m_outputs, nullptr);
}

void CZR_VyrnOutputPrep::Replace(CZR_VyrnObject*& output, ObjectPtr with) {
  if (with) {
    ZR_CopyToolAndPresetTo(*output, *with);
    with->SetCutDrawType(output->GetCutDrawType().value);  // the preset has just set its own
    with->SetLayerColor(output->GetLayerColor().value);
    with->SetName(output->GetName().value);
    with->SetWeld(false);
    ZR_MergeDataIds(*with, *output);
    with->SetSelected(output->IsSelected());
    with->SetTreeOrder(output->GetTreeOrder());
  }
  if (with && m_joined.contains(output)) m_joined.insert(with.get());
  output = with.get();
  if (with) m_made.push_back(std::move(with));
}

// A picture has no line of its own: what clips it is its edge, unless something else is cut along all of that.
static bool ShowsBarePicture(const CZR_VyrnObject& group, const CZR_VyrnObject& clip, SeenParts& seen) {
  if (seen.GetWindow(group).HidesAll()) return false;
  Objects leaves;
  for (const ObjectPtr& member : ZR_GetShownMembers(group)) ZR_CollectLeaves(*member, leaves, true, false);
  const auto isPicture = [](const CZR_VyrnObject* leaf) { return leaf->GetKind() == ObjectKind::Image; };
  const auto isCutAlongEdge = [&](const CZR_VyrnObject* leaf) {
    return IsOutline(leaf) && leaf->CanBeCut() && ZR_HasVisibleFill(*leaf) &&
           leaf->GetCutDrawType().value == clip.GetCutDrawType().value && seen.GetWindow(group).IsFilledBy(*leaf);
  };
  return std::ranges::any_of(leaves, isPicture) && std::ranges::none_of(leaves, isCutAlongEdge);
}

// Gives what is seen of the output for a leaf of the page; none: all of it. Unions and dashes are in no group, so the
// leaf tells what clips them.
static std::optional<ObjectPtr> FindSeenPart(const CZR_VyrnObject& leaf, const CZR_VyrnObject& output, ClippedAs wanted,
                                             SeenParts& seen) {
  const bool welds = output.GetOwn(Attributes::Weld), areDashes = output.GetKind() == ObjectKind::Dash;
  const CZR_VyrnObject* const clipped = ZR_GetGroupClippedBy(leaf);
  const bool staysInGroup = !clipped && !welds && !areDashes;
  if (wanted == ClippedAs::Pixels && staysInGroup) return std::nullopt;
  // What clips is not seen itself. As the edge of a picture it is, as far as its whole group is seen.
  const bool isEdge = clipped && wanted == ClippedAs::Pieces && ShowsBarePicture(*clipped, leaf, seen);
  const bool asArea = !areDashes && ZR_HasVisibleFill(output) && (wanted != ClippedAs::Strokes || welds);
  return seen.PartOf(output, isEdge ? *clipped : leaf, asArea);
}

void CZR_VyrnOutputPrep::Clip(ClippedAs wanted) {
  SeenParts seen;  // several threads may ask it at once
  const auto findPart = [&](std::size_t i) { return FindSeenPart(*m_inputs[i], *m_outputs[i], wanted, seen); };
  // Only outputs that are independent of others are clipped on several threads. What clips is judged by all that it
  // clips, and holes along an edge are made anew: both read objects that another thread may be working on.
  const auto isByItself = [this](std::size_t i) {
    return !ZR_GetGroupClippedBy(*m_inputs[i]) && !ZR_GoesAlongEdge(*m_inputs[i]);
  };
  std::vector<std::optional<ObjectPtr>> parts =
      MakeForEach(m_outputs, [&](std::size_t i) { return isByItself(i) ? findPart(i) : std::nullopt; });
  for (std::size_t i = 0; i < m_outputs.size(); ++i) {
    ZR_StopIfAsked();
    if (IsOutline(m_outputs[i]) && !isByItself(i)) parts[i] = findPart(i);
    if (!parts[i]) continue;
    const CZR_VyrnObject& whole = *m_outputs[i];
    Replace(m_outputs[i], std::move(*parts[i]));
    if (!m_outputs[i]) continue;
    // What is welded is still to be welded and dashed, by these.
    m_outputs[i]->SetWeld(whole.GetOwn(Attributes::Weld));
    m_outputs[i]->SetOwn(Attributes::DashPattern, whole.GetOwn(Attributes::DashPattern));
  }
}

void CZR_VyrnOutputPrep::Weld(Smoothing smoothing) {
  std::vector<std::size_t> places;
  for (std::size_t i = 0; i < m_outputs.size(); ++i) {
    if (IsOutline(m_outputs[i]) && m_outputs[i]->GetOwn(Attributes::Weld) && !IsPierced(*m_outputs[i]))
      places.push_back(i);
  }
  Unite(places, smoothing);
}

void CZR_VyrnOutputPrep::JoinLetters(Smoothing smoothing) {
  std::vector<std::size_t> places;
  for (std::size_t i = 0; i < m_outputs.size(); ++i) {
    if (m_outputs[i]->GetKind() == ObjectKind::Glyph) places.push_back(i);
  }
  for (const std::size_t place : Unite(places, smoothing, ZR_AreCutAsOne)) m_joined.insert(m_outputs[place]);
}

bool CZR_VyrnOutputPrep::IsLetter(const CZR_VyrnObject& output) const {
  return output.GetKind() == ObjectKind::Glyph || m_joined.contains(&output);
}

// Unites outputs that overlap. A union takes the place of its first member; gives these places. What cannot be united
// goes out as it is.
std::vector<std::size_t> CZR_VyrnOutputPrep::Unite(std::span<const std::size_t> places, Smoothing smoothing,
                                                   AlikeTest areAlike) {
  Objects objects;
  for (const std::size_t place : places) objects.push_back(m_outputs[place]);
  std::vector<std::size_t> unions;
  for (const std::vector<std::size_t>& cluster : ZR_FindOverlapClusters(objects, kMeetingGap, areAlike)) {
    Objects members;
    for (const std::size_t i : cluster) members.push_back(objects[i]);
    if (members.size() < 2) continue;
    ObjectPtr united = ZR_UniteToCut(members, smoothing);
    if (!united) continue;
    ZR_CopyStyleTo(*members[0], *united);
    for (std::size_t i = 1; i < cluster.size(); ++i) {
      ZR_MergeDataIds(*united, *members[i]);
      m_outputs[places[cluster[i]]] = nullptr;
    }
    Replace(m_outputs[places[cluster[0]]], std::move(united));
    unions.push_back(places[cluster[0]]);
  }
  return unions;
}

void CZR_VyrnOutputPrep::Dash(bool withWelded) {
  const auto& isWanted = ZR_CutsFoldsAsDashes();
  // Of the patterns, 0 is the solid line, and 1 has the first dashes.
  const DashPtr forFolds = isWanted && isWanted() ? ZR_GetStrokeManager().GetAt(1) : nullptr;
  const auto isFold = [&forFolds](const CZR_VyrnObject& output) {
    return forFolds && output.GetCutDrawType().value == CutDrawType::Score;
  };
  std::vector<std::optional<ObjectPtr>> dashes =
      MakeForEach(m_outputs, [&](std::size_t place) -> std::optional<ObjectPtr> {
        const CZR_VyrnObject& output = *m_outputs[place];
        if (output.GetOwn(Attributes::Weld) && !withWelded) return std::nullopt;
        const CZR_VyrnStrokePattern* const pattern = isFold(output) ? forFolds.get() : ZR_GetDashes(output);
        ObjectPtr made = pattern && !IsPierced(output) ? ZR_BuildDashes(output, pattern) : nullptr;
        return made ? std::optional(std::move(made)) : std::nullopt;
      });
  for (std::size_t i = 0; i < m_outputs.size(); ++i) {
    if (!dashes[i]) continue;
    const bool wasFold = isFold(*m_outputs[i]);
    Replace(m_outputs[i], std::move(*dashes[i]));
    if (wasFold) m_outputs[i]->SetCutDrawType(CutDrawType::Cut);
  }
}

// Makes the stripe of a whole line, and clips it as that was. Made of what is left of the line, it would run along the
// clip's edge, too.
static ObjectPtr MakeStripe(const CZR_VyrnObject& line, SeenParts& seen) {
  std::optional<ObjectPtr> stripe = ZR_BuildStripe(line, RenderFlags::All);
  if (!stripe || !*stripe) return nullptr;
  std::optional<ObjectPtr> part = seen.PartOf(**stripe, line, true);
  return part ? std::move(*part) : std::move(*stripe);
}

namespace {
struct StripedShape {
  ObjectPtr stripe;  // null: there is none, and the shape goes out as it is
  ObjectPtr fill;    // behind the stripe; null: it has none, or that is one piece with the stripe
  CZR_Color color;   // the stripe's
};
}  // namespace

// Gives what goes out for a shape with a thick line. A fill in the line's color is one piece with the stripe, as in
// lettering that was made bolder.
static StripedShape MakeStripedShape(const CZR_VyrnObject& shape, const CZR_VyrnObject& line, SeenParts& seen) {
  ObjectPtr stripe = MakeStripe(line, seen);
  if (!stripe) return {};
  const CZR_Color color = stripe->GetFillColor().value;
  if (!ZR_IsCutArea(shape)) return {std::move(stripe), nullptr, color};
  ObjectPtr fill = ZR_PlainShape(shape);
  if (fill) fill->SetStrokeType(StrokeType::None);
  const bool isOnePiece =
      fill && shape.GetOwn(Attributes::FillType) == FillType::Color && shape.GetOwn(Attributes::FillColor) == color;
  if (isOnePiece) return {ZR_Unite(std::array{fill.get(), stripe.get()}, Smoothing(true)), nullptr, color};
  return {std::move(stripe), std::move(fill), color};
}

void CZR_VyrnOutputPrep::Stripe() {
  Objects outlines;
  std::ranges::copy_if(m_outputs, std::back_inserter(outlines), IsOutline);
  const Objects found = ZR_FindThickLines(outlines);
  const std::unordered_set<const CZR_VyrnObject*> thick(found.begin(), found.end());
  SeenParts seen;
  Objects all;
  for (std::size_t i = 0; i < m_outputs.size(); ++i) {
    ZR_StopIfAsked();
    const CZR_VyrnObject* const shape = m_outputs[i];
    all.push_back(m_outputs[i]);
    if (!thick.contains(shape)) continue;
    // The stripe is made of the whole line. That of united shapes is known only from their union.
    const bool isUnited = m_inputs[i]->GetOwn(Attributes::Weld) || m_joined.contains(shape);
    auto [stripe, fill, color] = MakeStripedShape(*shape, isUnited ? *shape : *m_inputs[i], seen);
    if (!stripe) continue;
    ++m_stripes;
    const int inFront = fill ? 1 : 0;  // a page's objects are numbered in steps of two: the number between is free
    if (fill) {
      Replace(all.back(), std::move(fill));
      all.push_back(m_outputs[i]);
    }
    Replace(all.back(), std::move(stripe));
    all.back()->SetLayerColor(color);
    all.back()->SetTreeOrder(shape->GetTreeOrder() + inFront);
  }
  m_outputs = std::move(all);
}

void CZR_VyrnOutputPrep::Crop(const CZR_DoubleRect& units) {
  std::vector<std::optional<ObjectPtr>> parts =
      MakeForEach(m_outputs, [&](std::size_t place) { return ZR_CropIfBeyond(*m_outputs[place], units); });
  for (std::size_t i = 0; i < m_outputs.size(); ++i) {
    if (parts[i]) Replace(m_outputs[i], std::move(*parts[i]));
  }
}

void CZR_VyrnOutputPrep::CollectPaths(std::vector<CZR_VyrnObject*>& out, OutputFilter filter) const {
  std::ranges::copy_if(m_outputs, std::back_inserter(out), [filter](const CZR_VyrnObject* object) {
    return IsShown(*object, filter) && (ZR_IsClipping(*object) || IsOfWantedKind(*object, filter));
  });
}

void CZR_VyrnOutputPrep::CollectPathsAndImages(std::vector<CZR_VyrnObject*>& out, OutputFilter filter) const {
  std::ranges::copy_if(m_outputs, std::back_inserter(out), [filter](const CZR_VyrnObject* object) {
    return IsShown(*object, filter) && IsOfWantedKind(*object, filter);
  });
  std::ranges::copy_if(m_images, std::back_inserter(out),
                       [filter](const CZR_VyrnObject* image) { return IsShown(*image, filter); });
}
