#include "document/selection/SelectByLook.h"

#include <ranges>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectHit.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/Editable.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

namespace {

// Calls use with the attribute that says how the fill or stroke is painted.
template <class Use>
void WithType(Look which, Use use) {
  if (which == Look::Fill)
    use(Attributes::FillType);
  else
    use(Attributes::StrokeType);
}

// Calls use with the attribute that paints a fill or stroke of that type, if there is one.
template <class Use>
void WithPaint(StrokeType type, Use use) {
  if (type == StrokeType::Color) use(Attributes::StrokeColor);
  if (type == StrokeType::Pen) use(Attributes::StrokePen);
}
template <class Use>
void WithPaint(FillType type, Use use) {
  if (type == FillType::Color) use(Attributes::FillColor);
  if (type == FillType::Pattern) use(Attributes::PatternFill);
  if (type == FillType::Gradient) use(Attributes::Gradient);
}

template <class T>
bool Has(const CZR_VyrnObject& object, const Attribute<T>& attribute, const T& value) {
  const Common<T> its = object.Get(attribute);
  return its.agreement == Agreement::Same && ZR_SameValue(its.value, value);
}

const CZR_VyrnObject* FindLeafAt(const CZR_VyrnObject& object, Point at, double reach) {
  if (!ZR_IsPickedAt(object, at, reach)) return nullptr;
  for (const ObjectPtr& member : std::views::reverse(ZR_GetShownMembers(object))) {
    if (const CZR_VyrnObject* const leaf = FindLeafAt(*member, at, reach)) return leaf;
  }
  return object.IsGroup() ? nullptr : &object;
}

}  // namespace

template <class Type>
static void SelectByLook(CZR_VyrnPage& page, const Attribute<Type>& typeOf, const CZR_VyrnObject* clicked,
                         bool onlySelected) {
  CZR_VyrnSelection& selection = page.GetSelection();
  const auto ask = [&](const auto& attribute) {
    if (clicked) return clicked->Get(attribute);
    return selection.IsEmpty() ? page.GetDocument().newLooks.shapes.Get().Get(attribute) : selection.Get(attribute);
  };
  const auto [type, agreement] = ask(typeOf);
  bool isClear = agreement == Agreement::Same;
  std::function<bool(const CZR_VyrnObject&)> hasPaint = [](const CZR_VyrnObject&) { return true; };
  WithPaint(type, [&](const auto& paint) {
    const auto wanted = ask(paint);
    // Of several selected objects, the first one's look counts.
    isClear = isClear && (wanted.agreement == Agreement::Same || !selection.GetSingle());
    hasPaint = [&paint, value = wanted.value](const CZR_VyrnObject& object) { return Has(object, paint, value); };
  });
  if (!isClear) return;
  const bool takesGroups = int(type) <= int(FillType::Color);  // StrokeType has the same numbers

  std::vector<CZR_VyrnObject*> found;
  page.GetRoot().Walk([&](CZR_VyrnObject& object) {
    if (ZR_GetGroupClippedBy(object)) return false;  // what clips a group is never seen itself
    if (object.IsRoot() || (object.IsContainer() && !takesGroups)) return true;
    const bool matches = (!onlySelected || object.IsSelected()) && Has(object, typeOf, type) && hasPaint(object);
    if (matches) found.push_back(&object);
    return !matches && object.IsContainer();
  });
  selection.Clear();
  selection.Add(found);
}

void ZR_SelectByLook(CZR_VyrnPage& page, Look which, const CZR_VyrnObject* clicked, bool onlySelected) {
  const CZR_VyrnSelection& selection = page.GetSelection();
  // The clicked object only tells which member of the one selected group is meant.
  if (clicked && !(selection.GetSingle() && selection.ContainsOrInside(*clicked))) clicked = nullptr;
  WithType(which, [&](const auto& typeOf) { SelectByLook(page, typeOf, clicked, onlySelected); });
}

const CZR_VyrnObject* ZR_FindLookAt(CZR_VyrnPage& page, Point at, double reach) {
  CZR_VyrnSelection near;
  page.SelectObjectsInArea(near, ZR_BoxAround(at, reach / kUnitsPerInch), PickFlags::Touching);
  for (const CZR_VyrnObject* object : near.GetObjects()) {
    if (const CZR_VyrnObject* const leaf = FindLeafAt(*object, at, reach)) return leaf;
  }
  return nullptr;
}

void ZR_PickLook(CZR_VyrnPage& page, const CZR_VyrnObject& source, Look which,
                 std::span<CZR_VyrnObject* const> others) {
  std::vector<CZR_VyrnObject*> objects = ZR_GetEditable(page.GetSelection().GetObjects());
  std::erase(objects, &source);
  objects.insert(objects.end(), others.begin(), others.end());
  WithType(which, [&](const auto& typeOf) {
    const auto type = source.GetOwn(typeOf);
    for (CZR_VyrnObject* object : objects) {
      WithPaint(type, [&]<class T>(const Attribute<T>& paint) {
        const T value = source.GetOwn(paint);
        if constexpr (std::is_same_v<T, GradientPtr>) {
          if (value && object->GetPage()) return ZR_FitGradient(*object, value, nullptr);
        }
        object->Set(paint, value);
      });
      object->Set(typeOf, type);
    }
  });
}
