#include "document/objects/TreeDrawing.h"

#include <cmath>

#include "core/threads/Stopping.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/verbs/Grouping.h"
#include "draw/Luminance.h"
#include "geometry/PageUnits.h"

bool ZR_IsPrintAndCut(const CZR_VyrnObject& object) {
  std::size_t pictures = 0, lines = 0;
  for (const ObjectPtr& member : object.GetChildren()) {
    const bool isPicture = member->GetKind() == ObjectKind::Image;
    pictures += isPicture;
    lines += !isPicture && member->GetCutDrawType().value == CutDrawType::PrintCutCut;
  }
  const bool isSticker = pictures == 1 && lines > 0 && pictures + lines == object.GetChildren().size();
  return isSticker || object.GetOwn(Attributes::PrintCutGroup);
}

static ClipMode ClipModeOf(const CZR_VyrnObject& object) {
  return object.IsGroup() && !object.GetChildren().empty() ? object.GetOwn(Attributes::ClipMode) : ClipMode::None;
}

// Strokes reach beyond the outline, pointed corners even more.
static double StrokeReach(const CZR_VyrnObject& object) {
  const double half = object.GetOwn(Attributes::StrokeWidth) / 2;
  const bool isPointed = object.GetOwn(Attributes::StrokeJoin) == StrokeJoin::Miter;
  return half * (isPointed ? std::max(1.0, object.GetOwn(Attributes::StrokeMiter)) : 1.5);
}

static void Include(CZR_DoubleRect& box, const CZR_VyrnObject& object) {
  const CZR_DoubleRect& own = object.GetVisualBounds();
  const double reach = StrokeReach(object);
  box.Include({own.left - reach, own.top - reach, own.right + reach, own.bottom + reach});
}

CZR_DoubleRect ZR_GetPaintedBox(const CZR_VyrnObject& object) {
  const CZR_DoubleRect& own = object.GetVisualBounds();
  CZR_DoubleRect box = own;
  const auto add = [&box](const CZR_VyrnObject& member) {
    if (member.IsGroup()) return;
    Include(box, member);
    if (const CZR_VyrnObject* effect = member.GetEffectObject()) Include(box, *effect);
    if (const CZR_VyrnObject* shadow = member.GetStyleObject()) Include(box, *shadow);
  };
  object.Walk(add);
  return box;
}

bool ZR_IsClipping(const CZR_VyrnObject& object) { return ClipModeOf(object) != ClipMode::None; }

static void SetFillRule(const CZR_VyrnObject& outline, CZR_DrawContext& context) {
  context.SetFillRule(ZR_FillsByWinding(outline, RenderFlags::Style) ? 0 : 1);
}

std::span<const ObjectPtr> ZR_GetShownMembers(const CZR_VyrnObject& group) {
  return group.GetChildren().first(group.GetChildren().size() - (ZR_IsClipping(group) ? 1 : 0));
}

const CZR_VyrnObject* ZR_GetGroupClippedBy(const CZR_VyrnObject& object) {
  for (const CZR_VyrnObject* member = &object; member->GetParent(); member = member->GetParent()) {
    const CZR_VyrnObject& group = *member->GetParent();
    if (ZR_IsClipping(group) && group.GetChildren().back().get() == member) return &group;
  }
  return nullptr;
}

// Open sub-paths, as the knife leaves them, are not filled.
DrawFlags ZR_FlagsToShowCutLine(const CZR_VyrnObject& object) {
  const bool hasLine = ZR_HasVisibleStroke(object) && object.GetOwn(Attributes::StrokeAlpha) > 0;
  if (object.IsGroup() || object.GetKind() == ObjectKind::Image || hasLine || ZR_HasEffects(object) ||
      !object.CanBeCut())
    return {};
  const auto isFilled = [fillsOpen = object.GetOwn(Attributes::FillsOpen)](const auto& path) {
    return fillsOpen || path->IsClosed();
  };
  const bool isSeen =  // what is dashed is drawn without its fill
      ZR_HasVisibleFill(object) && object.GetOwn(Attributes::FillAlpha) > 0 && !ZR_GetDashes(object) &&
      std::ranges::all_of(object.GetRenderPathList(RenderFlags::All).GetPaths(), isFilled);
  return isSeen ? DrawFlags{} : DrawFlags::OutlineAll | DrawFlags::Hairline;
}

static std::vector<const CZR_VyrnObject*> ListLeaves(const CZR_VyrnObject& object) {
  std::vector<const CZR_VyrnObject*> leaves;
  object.Walk([&leaves](const CZR_VyrnObject& each) {
    if (!each.IsGroup()) leaves.push_back(&each);
    return each.IsVisible();
  });
  return leaves;
}

// Clips the context to where the clipping member meets the others: cairo makes groups as large as the clip.
static void ClipToWhatShows(std::span<const ObjectPtr> members, CZR_DrawContext& context) {
  constexpr double kSoftEdge = 8;  // units
  CZR_DoubleRect others = ZR_GetPaintedBox(*members.front());
  for (const ObjectPtr& member : members.first(members.size() - 1)) others.Include(ZR_GetPaintedBox(*member));
  for (const CZR_DoubleRect& box : {others, ZR_GetPaintedBox(*members.back())}) {
    if (!std::isfinite(box.Width() + box.Height())) continue;
    context.ClipRect(box.left - kSoftEdge, box.top - kSoftEdge, box.Width() + 2 * kSoftEdge,
                     box.Height() + 2 * kSoftEdge);
  }
}

// Each outline is drawn by itself: as one path, overlapping ones would cancel each other.
static DrawPattern DrawUnited(std::span<const CZR_VyrnObject* const> outlines, CZR_DrawContext& context,
                              DrawFlags flags) {
  context.PushGroup();
  context.SetColorAlpha(0, 1);
  for (const CZR_VyrnObject* const outline : outlines) {
    ZR_DrawTree(*outline, context, flags | DrawFlags::PathOnly);
    SetFillRule(*outline, context);
    context.Fill();
  }
  return context.PopGroup();
}

// Where the context has pixels, the mask is drawn in its colours and then read by brightness, so that dark parts cover
// bright ones. Otherwise, and for outlines, each object is drawn in black, as strong as it is bright.
static DrawPattern DrawMask(const CZR_VyrnObject& mask, CZR_DrawContext& context, DrawFlags flags, DrawColors colors,
                            bool (*isLeftOut)(const CZR_VyrnObject& leaf)) {
  const bool byPixels = ZR_HasPixels(context) && HasAny(flags, DrawFlags::Fill) &&
                        !HasAny(flags, DrawFlags::LayerColor | DrawFlags::CutPreview | DrawFlags::CallerFill);
  colors.previewFill = 1;
  context.PushGroup();
  ZR_DrawTree(mask, context, byPixels ? flags : flags | DrawFlags::Luminance, colors, isLeftOut);
  return byPixels ? ZR_PopGroupAsLuminance(context) : context.PopGroup();
}

// Calls `draw` for the group's other members, and lets only the part be seen that the frontmost one leaves. A single
// outline clips by itself. Several are united as a picture, since as one path they would cancel each other, unless the
// caller wants paths or layers' colours and no picture. A mask is a picture for every caller.
static void DrawClipped(const CZR_VyrnObject& group, CZR_DrawContext& context, DrawFlags flags,
                        const DrawColors& colors, bool (*isLeftOut)(const CZR_VyrnObject& leaf),
                        const std::function<void()>& draw) {
  const auto members = group.GetChildren();
  const ClipMode how = ClipModeOf(group);
  const CZR_VyrnObject& front = *members.back();
  const std::vector<const CZR_VyrnObject*> leaves = ListLeaves(front);
  const bool wantsNoPicture = HasAny(flags, DrawFlags::PathOnly | DrawFlags::LayerColor);
  if (how == ClipMode::Path && (leaves.size() < 2 || wantsNoPicture)) {
    ZR_DrawTree(front, context, flags | DrawFlags::PathOnly, colors);
    context.Save();
    if (leaves.size() == 1) SetFillRule(*leaves.front(), context);
    context.BeginClip();
    draw();
    context.EndClip();
    return context.Restore();
  }
  context.Save();
  ClipToWhatShows(members, context);
  DrawPattern mask =
      how == ClipMode::Path ? DrawUnited(leaves, context, flags) : DrawMask(front, context, flags, colors, isLeftOut);
  context.PushGroup();
  draw();
  context.PopGroupAndMask(std::move(mask));
  context.Restore();
}

void ZR_DrawTree(const CZR_VyrnObject& object, CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors,
                 bool (*isLeftOut)(const CZR_VyrnObject& leaf)) {
  if (!object.IsVisible() && !HasAny(flags, DrawFlags::Hidden)) return;
  if (!object.IsGroup()) {
    if (!isLeftOut || !isLeftOut(object)) object.Draw(context, flags, colors);
    return;
  }
  const auto members = object.GetChildren();
  const auto drawOthers = [&](std::size_t count) {
    for (const ObjectPtr& member : members.first(count)) {
      ZR_StopIfAsked();  // thousands of texts take seconds
      ZR_DrawTree(*member, context, flags, colors, isLeftOut);
    }
  };
  if (!ZR_IsClipping(object)) return drawOthers(members.size());
  DrawClipped(object, context, flags, colors, isLeftOut, [&] { drawOthers(members.size() - 1); });
}

void ZR_DrawAsClipped(const CZR_VyrnObject& leaf, CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) {
  // From the inside out, each clipping group draws what the groups within it leave of the leaf.
  std::function<void()> draw = [&] { leaf.Draw(context, flags, colors); };
  for (const CZR_VyrnObject* group = leaf.GetParent(); group; group = group->GetParent()) {
    if (!ZR_IsClipping(*group)) continue;
    draw = [&, group, inner = std::move(draw)] { DrawClipped(*group, context, flags, colors, nullptr, inner); };
  }
  draw();
}

void ZR_DrawFitted(const CZR_VyrnObject& object, CZR_DrawContext& context, const CZR_Rect& rect, DrawFlags flags,
                   const DrawColors& colors) {
  constexpr double kFewest = 1e-9;  // an object without an extent is fitted as if it were an inch long
  const CZR_DoubleRect& box = object.GetBounds();
  const double width = box.Width() > kFewest ? box.Width() : kUnitsPerInch;
  const double height = box.Height() > kFewest ? box.Height() : kUnitsPerInch;
  const double scale = std::min(rect.Width() / width, rect.Height() / height);
  context.Save();
  context.Translate(rect.left + (rect.Width() - width * scale) / 2, rect.top + (rect.Height() - height * scale) / 2);
  context.Scale(scale, scale);
  context.Translate(-box.left, -box.top);
  const double before = context.GetScale();
  context.SetScale(scale);
  context.SetLineWidth(1 / scale);
  ZR_DrawTree(object, context, flags, colors);
  context.SetScale(before);
  context.Restore();
}
