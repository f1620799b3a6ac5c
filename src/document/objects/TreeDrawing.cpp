#include "document/objects/TreeDrawing.h"

#include "document/Grouping.h"
#include "draw/DrawContext.h"

static ClipMode ClipModeOf(const CZR_VyrnObject& object) {
  return object.IsGroup() && !object.GetChildren().empty() ? ClipMode(object.GetOwn(Attributes::ClipMode))
                                                           : ClipMode::None;
}

bool ZR_IsClipping(const CZR_VyrnObject& object) { return ClipModeOf(object) != ClipMode::None; }

void ZR_DrawTree(const CZR_VyrnObject& object, CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) {
  if (!object.IsVisible() && !HasAny(flags, DrawFlags::Hidden)) return;
  if (!object.IsGroup()) return object.Draw(context, flags, colors);
  const auto members = object.GetChildren();
  const auto drawOthers = [&](std::size_t count) {
    for (const ObjectPtr& member : members.first(count)) ZR_DrawTree(*member, context, flags, colors);
  };
  switch (ClipModeOf(object)) {
    case ClipMode::Path:
      ZR_DrawTree(*members.back(), context, flags | DrawFlags::PathOnly, colors);
      context.BeginClip();
      drawOthers(members.size() - 1);
      return context.EndClip();
    case ClipMode::Mask: {
      context.PushGroup();
      ZR_DrawTree(*members.back(), context, flags | DrawFlags::Luminance, colors);
      DrawPattern mask = context.PopGroup();
      context.PushGroup();
      drawOthers(members.size() - 1);
      return context.PopGroupAndMask(std::move(mask));
    }
    default:
      drawOthers(members.size());
  }
}
