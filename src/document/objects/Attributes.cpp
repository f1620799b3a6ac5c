// Reads the attribute table for an object and for a group.
#include "document/objects/Attributes.h"

#include "document/DocumentHooks.h"
#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectExtras.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/style/VyrnPen.h"
#include "document/style/VyrnStrokePattern.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "draw/VyrnGradient.h"

namespace {

template <class T, class Same>
bool SameRecord(const std::shared_ptr<T>& a, const std::shared_ptr<T>& b, Same same) {
  return a == b || (a && b && same(*a, *b));
}

template <class T>
bool Differs(const T& a, const T& b) {
  return !ZR_SameValue(a, b);
}

// Presets of one name count as the same among objects, whatever their values.
bool Differs(const CutPresetPtr& a, const CutPresetPtr& b) { return !SameRecord(a, b, std::equal_to<>()); }

// When objects are compared, copies of a gradient count as equal wherever they lie. Here they also differ by their
// place.
bool Differs(const GradientPtr& a, const GradientPtr& b) {
  return !SameRecord(a, b, [](const CZR_VyrnGradient& x, const CZR_VyrnGradient& y) {
    return x == y && x.m_base == y.m_base && x.m_displayed == y.m_displayed && x.m_applied == y.m_applied;
  });
}

// A picture with nothing in front of it but the lines that it is cut along.
bool IsSticker(const CZR_VyrnObject& group) {
  const auto members = group.GetChildren();
  return members.size() > 1 && members.front()->GetKind() == ObjectKind::Image &&
         std::ranges::all_of(members.subspan(1), [](const ObjectPtr& member) {
           return member->GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut && !member->IsGroup();
         });
}

template <class T>
Answers WhoAnswers(const Attribute<T>& attribute, const CZR_VyrnObject& object) {
  if (!object.IsGroup()) return Answers::Itself;
  if (object.IsText()) return attribute.text;
  return object.IsRoot() && attribute.group == Answers::OwnToAll ? Answers::Members : attribute.group;
}

// Gives the members that a group's attribute applies to. A clip or mask keeps its own look, since that decides what is
// seen of the others. Of a picture with its cut lines, only the picture gets a fill: filled lines would hide it.
template <class T>
std::span<const ObjectPtr> MembersWith(const Attribute<T>& attribute, const CZR_VyrnObject& group) {
  if (HasAny(attribute.copied, CopyFlags::Fill) && IsSticker(group)) return group.GetChildren().first(1);
  constexpr CopyFlags kLook =
      CopyFlags::Stroke | CopyFlags::Fill | CopyFlags::Shadow | CopyFlags::Style | CopyFlags::Effects;
  return HasAny(attribute.copied, kLook) ? ZR_GetShownMembers(group) : group.GetChildren();
}

template <class T>
bool IsInRange(ValueRange range, const T& value) {
  if constexpr (std::is_arithmetic_v<T> && !std::is_same_v<T, bool>) {
    if (range == ValueRange::AboveZero) return value > 0;
    if (range == ValueRange::ZeroUp) return value >= 0;
  }
  return true;
}

// A picture is printed as it is, whatever is set for the things around it.
bool IsFixedForPictures(AttributeId id) {
  using enum AttributeId;
  return id == CutDrawType || id == Weld || id == Style || id == ShadowType || id == ShadowSize || id == DashPattern ||
         id == Effect || id == PatternFill || id == Gradient;
}

}  // namespace

bool ZR_SameValue(const GradientPtr& a, const GradientPtr& b) { return SameRecord(a, b, std::equal_to<>()); }
bool ZR_SameValue(const PenPtr& a, const PenPtr& b) { return SameRecord(a, b, std::equal_to<>()); }
bool ZR_SameValue(const DashPtr& a, const DashPtr& b) { return SameRecord(a, b, std::equal_to<>()); }
bool ZR_SameValue(const CutPresetPtr& a, const CutPresetPtr& b) {
  return SameRecord(a, b, [](const auto& x, const auto& y) { return x.IsSame(y); });
}
bool ZR_SameValue(const EffectPtr& a, const EffectPtr& b) {
  return SameRecord(a, b, [](const auto& x, const auto& y) { return x.Equals(y); });
}

template <class T>
const T& CZR_VyrnObject::GetOwn(const Attribute<T>& attribute) const {
  static const RareLook standard;
  if (attribute.look) return m_look.*attribute.look;
  return (m_extras ? m_extras->look : standard).*attribute.rare;
}

template <class T>
void CZR_VyrnObject::SetOwn(const Attribute<T>& attribute, const std::type_identity_t<T>& value) {
  if (attribute.look) {
    m_look.*attribute.look = value;
  } else if (m_extras || GetOwn(attribute) != value) {
    NeedExtras().look.*attribute.rare = value;
  }
  if constexpr (std::is_same_v<T, ::ClipMode>) OnBoundsChanged();  // what is hidden does not count
}

template <class T>
Common<T> CZR_VyrnObject::Get(const Attribute<T>& attribute) const {
  const Answers who = WhoAnswers(attribute, *this);
  if (who == Answers::Itself || who == Answers::OwnToAll) {
    if constexpr (std::is_same_v<T, CZR_Color>) {
      const PenPtr& pen = GetOwn(Attributes::StrokePen);  // a line that a pen draws has the pen's colour
      const bool isDrawnByPen = GetOwn(Attributes::StrokeType) == StrokeType::Pen && pen;
      if (attribute.id == AttributeId::StrokeColor && isDrawnByPen) return {pen->color, Agreement::Same};
    }
    return {GetOwn(attribute), Agreement::Same};
  }
  Common<T> all;
  if (who == Answers::Both) all.value = GetOwn(attribute);
  for (const ObjectPtr& child : MembersWith(attribute, *this)) {
    if (!ZR_AddAnswer(attribute, all, child->Get(attribute))) break;
  }
  return all;
}

template <class T>
bool CZR_VyrnObject::Set(const Attribute<T>& attribute, const std::type_identity_t<T>& value) {
  const Answers who = WhoAnswers(attribute, *this);
  if (who != Answers::Members && !SetItself(attribute, value)) return false;
  if (who == Answers::Itself) return true;
  // A folder's colour is not that of its contents, and the outline that a text follows keeps its style.
  if (attribute.id == AttributeId::LayerColor && m_kind == ObjectKind::Folder) return true;
  if (attribute.id == AttributeId::Style || attribute.id == AttributeId::ShadowType) {
    if (CZR_VyrnObject* text = ZR_GetTextAndPath(*this).text) return text->Set(attribute, value);
  }
  bool all = true;
  for (const ObjectPtr& child : MembersWith(attribute, *this)) all &= child->Set(attribute, value);
  return all;
}

template <class T>
bool CZR_VyrnObject::Accepts(const Attribute<T>& attribute, const T& value) const {
  if constexpr (std::is_same_v<T, FillType>) {
    if (!CanBeFilled()) return value == FillType::None;
  }
  if constexpr (std::is_enum_v<T>) return value != T(attribute.mixed);
  if constexpr (std::is_same_v<T, bool>) {
    if (!value) return true;
    if (attribute.id == AttributeId::Visible) return ZR_AreAncestorsVisible(*this);  // nothing shows in a hidden group
    if (attribute.id == AttributeId::Expanded) return !IsText();                     // its letters are not listed
    if (attribute.id == AttributeId::PrintCutGroup) return IsGroup() && !PassesTransforms();
  }
  if constexpr (std::is_same_v<T, EffectPtr>) {
    if (attribute.id == AttributeId::Effect && ZR_CarriesText(*this)) return false;
  }
  return IsInRange(attribute.range, value);
}

template <class T>
bool CZR_VyrnObject::SetItself(const Attribute<T>& attribute, const T& value) {
  if (!Accepts(attribute, value)) return false;
  if (m_kind == ObjectKind::Image && IsFixedForPictures(attribute.id)) return true;  // not refused, but without effect
  if constexpr (std::is_same_v<T, double> || std::is_same_v<T, std::int64_t>) {
    if (attribute.range == ValueRange::Clamped && !(value >= 0)) {
      SetItself(attribute, T{});
      return false;  // for whoever wants to know that the object has not got the given value, but 0
    }
  }
  const bool changes = Differs(GetOwn(attribute), value);
  if (changes) {
    ZR_OnAttributesChange(*this);
    SetOwn(attribute, value);
    SetModified();
  }
  AfterSetting(attribute.id, changes);
  if (CZR_VyrnObject* result = ZR_GetEffectThatFollows(*this, attribute.id)) result->Set(attribute, value);
  return true;
}

static void TakeClosestPen(CZR_VyrnObject& object) {
  const auto& closestPen = ZR_DocumentHooks().closestPen;
  if (!closestPen) return;
  if (const PenPtr pen = closestPen(object.GetOwn(Attributes::StrokeColor))) object.SetStrokePen(pen);
}

// A preset for a pen has its objects drawn, any other has drawn ones cut.
static void TakeCutTypeOfPreset(CZR_VyrnObject& object) {
  const CutPresetPtr& preset = object.GetOwn(Attributes::CutPreset);
  if (!preset) return;
  if (preset->type == CZR_VyrnCutMaterialPreset::Draw) {
    ZR_SetDraw(object);
  } else {
    ZR_SetCutIfDraw(object);
  }
}

// What else follows from a value.
void CZR_VyrnObject::AfterSetting(AttributeId id, bool changed) {
  if (id == AttributeId::FillType && GetOwn(Attributes::FillType) == FillType::None) {
    SetGradient(nullptr);
    SetPatternFill(nullptr);
  }
  if (id == AttributeId::Effect) RebuildEffects();  // also for the same effect: the outline may have changed
  // Also for the same preset: the user may have chosen another cut type since it was set.
  if (id == AttributeId::CutPreset) TakeCutTypeOfPreset(*this);
  if (!changed) return;
  switch (id) {
    case AttributeId::StrokeType:
      if (GetOwn(Attributes::StrokeType) == StrokeType::Pen) TakeClosestPen(*this);
      break;
    case AttributeId::StrokePen:
      if (const PenPtr& pen = GetOwn(Attributes::StrokePen)) SetOwn(Attributes::StrokeColor, pen->color);
      break;
    case AttributeId::Style:
    case AttributeId::ShadowType:
    case AttributeId::ShadowSize:
    case AttributeId::ShadowMiter:
      RebuildShadow();
      break;
    case AttributeId::PatternFill:
      BuildPattern();
      break;
    default:
      break;
  }
}

#define ZR_ATTRIBUTES_OF(T)                                                                  \
  template const T& CZR_VyrnObject::GetOwn(const Attribute<T>&) const;                       \
  template void CZR_VyrnObject::SetOwn(const Attribute<T>&, const std::type_identity_t<T>&); \
  template Common<T> CZR_VyrnObject::Get(const Attribute<T>&) const;                         \
  template bool CZR_VyrnObject::Set(const Attribute<T>&, const std::type_identity_t<T>&);
ZR_ATTRIBUTES_OF(bool)
ZR_ATTRIBUTES_OF(FillType)
ZR_ATTRIBUTES_OF(StrokeType)
ZR_ATTRIBUTES_OF(StrokeCap)
ZR_ATTRIBUTES_OF(StrokeJoin)
ZR_ATTRIBUTES_OF(CutDrawType)
ZR_ATTRIBUTES_OF(OutlineStyle)
ZR_ATTRIBUTES_OF(ShadowType)
ZR_ATTRIBUTES_OF(FillRule)
ZR_ATTRIBUTES_OF(ClipMode)
ZR_ATTRIBUTES_OF(Compositing)
ZR_ATTRIBUTES_OF(RotateType)
ZR_ATTRIBUTES_OF(std::int64_t)
ZR_ATTRIBUTES_OF(double)
ZR_ATTRIBUTES_OF(CZR_Color)
ZR_ATTRIBUTES_OF(CZR_String)
ZR_ATTRIBUTES_OF(PivotPoint)
ZR_ATTRIBUTES_OF(GradientPtr)
ZR_ATTRIBUTES_OF(PenPtr)
ZR_ATTRIBUTES_OF(DashPtr)
ZR_ATTRIBUTES_OF(CutPresetPtr)
ZR_ATTRIBUTES_OF(EffectPtr)
