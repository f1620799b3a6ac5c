#include "panels/sections/Look.h"

#include "document/objects/VyrnObjectWeedBox.h"
#include "document/style/VyrnObjectStyle.h"

// What a type has no use for is not seen, and so is not taken.
static bool IsSeen(AttributeId id, FillType fill, StrokeType stroke) {
  switch (id) {
    case AttributeId::FillColor:
      return fill == FillType::Color;
    case AttributeId::Gradient:
      return fill == FillType::Gradient;
    case AttributeId::PatternFill:
      return fill == FillType::Pattern;
    case AttributeId::StrokeColor:
      return stroke == StrokeType::Color;
    case AttributeId::StrokePen:
      return stroke == StrokeType::Pen;
    default:
      return id != AttributeId::DashPattern;
  }
}

// A picture has a fill and a stroke that nobody sees, and weeding lines have a look of their own.
static bool HasPictureOrWeeding(const CZR_VyrnObject* object) {
  bool found = false;
  object->Walk([&found](const CZR_VyrnObject& each) {
    found = found || each.GetKind() == ObjectKind::Image || ZR_IsWeeding(each);
    return !found;
  });
  return found;
}

static bool IsDrawn(const CZR_VyrnObject* object) {
  bool found = false;
  object->Walk([&found](const CZR_VyrnObject& each) {
    found = found || (!each.IsGroup() && each.GetOwn(Attributes::CutDrawType) == CutDrawType::Draw);
    return !found;
  });
  return found;
}

// Of several gradients, patterns or pens a new object would get none of them.
static bool HasSeveral(AttributeId type, const Look& look) {
  const auto differ = [&look](const auto& attribute) { return look.Get(attribute).agreement != Agreement::Same; };
  const FillType fill = look.Get(Attributes::FillType).value;
  if (type == AttributeId::StrokeType)
    return look.Get(Attributes::StrokeType).value == StrokeType::Pen && differ(Attributes::StrokePen);
  return type == AttributeId::FillType && ((fill == FillType::Gradient && differ(Attributes::Gradient)) ||
                                           (fill == FillType::Pattern && differ(Attributes::PatternFill)));
}

void ZR_MakeDefaultStyle(std::span<CZR_VyrnObject* const> selected, const Look& look) {
  if (std::ranges::any_of(selected, HasPictureOrWeeding)) return;
  const FillType fill = look.Get(Attributes::FillType).value;
  const StrokeType stroke = look.Get(Attributes::StrokeType).value;
  // New objects are cut: with the pen of a drawn one they would look as if they were drawn, too.
  const bool keepsStroke = stroke == StrokeType::Pen && std::ranges::any_of(selected, IsDrawn);
  look.ForEach([&](const auto& attribute, const auto& all) {
    if (keepsStroke && (attribute.id == AttributeId::StrokeType || attribute.id == AttributeId::StrokePen)) return;
    if (all.agreement == Agreement::Same && IsSeen(attribute.id, fill, stroke) && !HasSeveral(attribute.id, look))
      ZR_DefaultStyle().Get().SetOwn(attribute, all.value);
  });
}
