/*
 * Compares objects by what their fill or stroke is painted with, and copies such paint between
 * objects. GetPaint turns the attributes of an object or a whole selection into one Paint value.
 * ZR_SelectByLook gets the wanted value from FindWantedPaint, then walks the page and compares
 * each candidate with it. ZR_FindLookAt finds the object at a point, and ZR_PickLook hands a
 * source's paint to others through GiveFill and GiveStroke.
 */
#include "document/selection/SelectByLook.h"

#include <optional>
#include <ranges>
#include <variant>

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

// What a fill or stroke is painted with: nothing, a plain colour, a pattern, a gradient or a pen.
using Paint = std::variant<std::monostate, CZR_Color, EffectPtr, GradientPtr, PenPtr>;

// The types are compared first, since std::get throws if b holds another type than a.
bool AreSame(const Paint& a, const Paint& b) {
  const auto isValueOfB = [&b]<class T>(const T& value) { return ZR_SameValue(value, std::get<T>(b)); };
  return a.index() == b.index() && std::visit(isValueOfB, a);
}

enum class IfMixed { None, First };

// Gives the paint of an object's or a selection's members; none: they have several types. If they have several values
// of one type, `ifMixed` decides.
template <class Source>
std::optional<Paint> GetPaint(const Source& source, Look which, IfMixed ifMixed = IfMixed::None) {
  // Members with different values give no paint, unless the caller asks for IfMixed::First.
  // Members of different types give none in either case, as the type is checked before this is
  // called.
  const auto get = [&](const auto& attribute) -> std::optional<Paint> {
    const auto [value, agreement] = source.Get(attribute);
    return agreement == Agreement::Same || ifMixed == IfMixed::First ? std::optional<Paint>(value) : std::nullopt;
  };
  if (which == Look::Stroke) {
    const auto [type, agreement] = source.Get(Attributes::StrokeType);
    if (agreement != Agreement::Same) return std::nullopt;
    if (type == StrokeType::Color) return get(Attributes::StrokeColor);
    if (type == StrokeType::Pen) return get(Attributes::StrokePen);
    return Paint();
  }
  const auto [type, agreement] = source.Get(Attributes::FillType);
  if (agreement != Agreement::Same) return std::nullopt;
  if (type == FillType::Color) return get(Attributes::FillColor);
  if (type == FillType::Pattern) return get(Attributes::PatternFill);
  if (type == FillType::Gradient) return get(Attributes::Gradient);
  return Paint();
}

// Must run while the selection still stands. A single selected group with a red and a blue member
// gives no paint, but a red and a blue shape selected side by side still give a colour, through
// IfMixed::First.
std::optional<Paint> FindWantedPaint(const CZR_VyrnPage& page, Look which, const CZR_VyrnObject* clicked) {
  const CZR_VyrnSelection& selection = page.GetSelection();
  const bool isOneSelected = selection.GetSingle();
  // The clicked object only tells which member of the one selected group is meant.
  if (clicked && isOneSelected && selection.ContainsOrInside(*clicked)) return GetPaint(*clicked, which);
  if (selection.IsEmpty()) return GetPaint(page.GetDocument().newLooks.shapes.Get(), which);
  return GetPaint(selection, which, isOneSelected ? IfMixed::None : IfMixed::First);
}

// Copies only the value that the source's fill type uses, then the type itself. An object that is
// given no fill thus loses its fill type, but its stored colour, pattern and gradient are not
// touched here.
void GiveFill(const CZR_VyrnObject& source, CZR_VyrnObject& object) {
  const FillType type = source.GetOwn(Attributes::FillType);
  const GradientPtr gradient = source.GetOwn(Attributes::Gradient);
  if (type == FillType::Color) object.Set(Attributes::FillColor, source.GetOwn(Attributes::FillColor));
  if (type == FillType::Pattern) object.Set(Attributes::PatternFill, source.GetOwn(Attributes::PatternFill));
  const bool hasBox = object.GetPage();  // the looks of new objects are on no page
  if (type == FillType::Gradient && gradient && hasBox)
    ZR_FitGradient(object, gradient, nullptr);
  else if (type == FillType::Gradient)
    object.Set(Attributes::Gradient, gradient);
  object.Set(Attributes::FillType, type);
}

void GiveStroke(const CZR_VyrnObject& source, CZR_VyrnObject& object) {
  const StrokeType type = source.GetOwn(Attributes::StrokeType);
  if (type == StrokeType::Color) object.Set(Attributes::StrokeColor, source.GetOwn(Attributes::StrokeColor));
  if (type == StrokeType::Pen) object.Set(Attributes::StrokePen, source.GetOwn(Attributes::StrokePen));
  object.Set(Attributes::StrokeType, type);
}

// Goes down to the innermost object that is hit, trying later members before earlier ones. A group
// is never the answer itself: if none of its members is hit, the result is null. Another object
// with members stands for itself when they are all missed.
const CZR_VyrnObject* FindLeafAt(const CZR_VyrnObject& object, Point at, double reach) {
  if (!ZR_IsPickedAt(object, at, reach)) return nullptr;
  for (const ObjectPtr& member : std::views::reverse(ZR_GetShownMembers(object))) {
    if (const CZR_VyrnObject* const leaf = FindLeafAt(*member, at, reach)) return leaf;
  }
  return object.IsGroup() ? nullptr : &object;
}

}  // namespace

void ZR_SelectByLook(CZR_VyrnPage& page, Look which, const CZR_VyrnObject* clicked, bool onlySelected) {
  const std::optional<Paint> wanted = FindWantedPaint(page, which, clicked);
  if (!wanted) return;
  // Groups are compared as a whole only for a plain colour or no paint. For a pattern, gradient or
  // pen the walk goes straight on to their members.
  const bool takesGroups =
      std::holds_alternative<std::monostate>(*wanted) || std::holds_alternative<CZR_Color>(*wanted);
  std::vector<CZR_VyrnObject*> found;
  page.GetRoot().Walk([&](CZR_VyrnObject& object) {  // false: its members are skipped
    if (ZR_GetGroupClippedBy(object)) return false;  // what clips a group is never seen itself
    if (object.IsRoot() || (object.IsContainer() && !takesGroups)) return true;
    // An unselected group is still entered, because selected objects may lie inside it.
    if (onlySelected && !object.IsSelected()) return object.IsContainer();
    const std::optional<Paint> paint = GetPaint(object, which);
    const bool matches = paint && AreSame(*paint, *wanted);
    if (matches) found.push_back(&object);
    // A group that matches is taken whole, so its members are not listed again. One that does not
    // is searched: in a group of a red and a blue shape, the red one is found if red is wanted.
    return !matches && object.IsContainer();
  });
  // Cleared only now, since the walk above asks which objects are selected.
  page.GetSelection().Clear();
  page.GetSelection().Add(found);
}

const CZR_VyrnObject* ZR_FindLookAt(CZR_VyrnPage& page, Point at, double reach) {
  CZR_VyrnSelection near;
  // The area is in inches, so the reach is converted from units. This only gathers candidates, in
  // a selection of its own; FindLeafAt then tests each one with the reach in units.
  page.SelectObjectsInArea(near, ZR_BoxAround(at, reach / kUnitsPerInch), PickFlags::Touching);
  for (const CZR_VyrnObject* object : near.GetObjects()) {
    if (const CZR_VyrnObject* const leaf = FindLeafAt(*object, at, reach)) return leaf;
  }
  return nullptr;
}

void ZR_PickLook(CZR_VyrnPage& page, const CZR_VyrnObject& source, Look which,
                 std::span<CZR_VyrnObject* const> others) {
  std::vector<CZR_VyrnObject*> objects = ZR_GetEditable(page.GetSelection().GetObjects());
  // The source may be selected too, and needs nothing from itself. The objects in `others` are
  // added after this as they come, without the filter for locked and hidden ones.
  std::erase(objects, &source);
  objects.insert(objects.end(), others.begin(), others.end());
  for (CZR_VyrnObject* const object : objects) {
    if (which == Look::Fill)
      GiveFill(source, *object);
    else
      GiveStroke(source, *object);
  }
}
