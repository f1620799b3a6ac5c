#include "document/objects/TreeDrawing.h"

#include "document/Grouping.h"
#include "draw/DrawContext.h"

static ClipMode ClipModeOf(const CZR_VyrnObject& object) {
  return object.IsGroup() && !object.GetChildren().empty() ? ClipMode(object.GetOwn(Attributes::ClipMode))
                                                           : ClipMode::None;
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

void ZR_DrawTree(const CZR_VyrnObject& object, CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors,
                 bool (*isLeftOut)(const CZR_VyrnObject& leaf)) {
  if (!object.IsVisible() && !HasAny(flags, DrawFlags::Hidden)) return;
  if (!object.IsGroup()) {
    if (!isLeftOut || !isLeftOut(object)) object.Draw(context, flags, colors);
    return;
  }
  const auto members = object.GetChildren();
  const auto drawOthers = [&](std::size_t count) {
    for (const ObjectPtr& member : members.first(count)) ZR_DrawTree(*member, context, flags, colors, isLeftOut);
  };
  switch (ClipModeOf(object)) {
    case ClipMode::Path:
      ZR_DrawTree(*members.back(), context, flags | DrawFlags::PathOnly, colors);
      context.BeginClip();
      drawOthers(members.size() - 1);
      return context.EndClip();
    case ClipMode::Mask: {
      context.PushGroup();
      ZR_DrawTree(*members.back(), context, flags | DrawFlags::Luminance, colors, isLeftOut);
      DrawPattern mask = context.PopGroup();
      context.PushGroup();
      drawOthers(members.size() - 1);
      return context.PopGroupAndMask(std::move(mask));
    }
    default:
      drawOthers(members.size());
  }
}
