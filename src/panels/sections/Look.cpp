#include "panels/sections/Look.h"

#include "document/style/VyrnObjectStyle.h"

// What a type has no use for is not seen, and so is not taken.
static bool IsSeen(AttributeId id, int fill, int stroke) {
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

void ZR_MakeDefaultStyle(const Look& look) {
  const int fill = look.Get(Attributes::FillType).value, stroke = look.Get(Attributes::StrokeType).value;
  look.ForEach([&](const auto& attribute, const auto& all) {
    if (all.agreement == Agreement::Same && IsSeen(attribute.id, fill, stroke))
      ZR_DefaultStyle().Get().SetOwn(attribute, all.value);
  });
}
