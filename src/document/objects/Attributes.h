// The attributes of an object: one table, and one answer for many objects. Groups, selections, copying and comparing
// read the table; Attributes.inc holds its lines.
#pragma once

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "core/color/Color.h"
#include "core/text/String.h"
#include "document/objects/ObjectFlags.h"
#include "geometry/Point.h"

class CZR_VyrnGradient;
class CZR_VyrnStrokePattern;
class EffectSettings;
struct CZR_VyrnCutMaterialPreset;
struct CZR_VyrnPen;

using GradientPtr = std::shared_ptr<const CZR_VyrnGradient>;
using PenPtr = std::shared_ptr<const CZR_VyrnPen>;
using DashPtr = std::shared_ptr<const CZR_VyrnStrokePattern>;
using CutPresetPtr = std::shared_ptr<const CZR_VyrnCutMaterialPreset>;
using EffectPtr = std::shared_ptr<const EffectSettings>;
using PivotPoint = std::optional<Point>;

// Whether several objects have the same value. None: there is no object that has one. Mixed: they differ, and the value
// is what the attribute table says for that.
enum class Agreement { Same = 0, None = 1, Mixed = 2 };

template <class T>
struct Common {
  T value{};
  Agreement agreement = Agreement::None;
};

// What new objects begin with.
struct ObjectDefaults {
  CZR_Color color{0x888888u};
  double shadowSize = 0.05;  // inches
  bool keepAspectRatio = false;
};
ObjectDefaults& ZR_ObjectDefaults();
// The next new object's id. Objects are made on several threads at once: for the library's thumbnails, while the user
// edits.
std::atomic<std::int64_t>& ZR_NextObjectId();

// Who answers for the attribute of a group or a text.
enum class Answers {
  Itself,    // answers with its own value, and its members keep theirs
  Members,   // asks and changes its members
  Both,      // asks and changes its members, and keeps a copy of the value for when it has none
  OwnToAll,  // answers with its own value, and also changes its members'
};
enum class ValueRange { Any, AboveZero, ZeroUp, Clamped };  // see Attributes.inc

// The attributes' values. Only Attributes.cpp touches them.
struct ObjectLook {
#define ATTRIBUTE(name, type, initial, ...) type m_##name = initial;
#define RARE(...)
#include "document/objects/Attributes.inc"
#undef ATTRIBUTE
#undef RARE
};
struct RareLook {
#define ATTRIBUTE(...)
#define RARE(name, type, initial, ...) type m_##name = initial;
#include "document/objects/Attributes.inc"
#undef ATTRIBUTE
#undef RARE
};

enum class AttributeId : std::uint8_t {
#define ATTRIBUTE(name, ...) name,
#define RARE(name, ...) name,
#include "document/objects/Attributes.inc"
#undef ATTRIBUTE
#undef RARE
};

template <class T>
struct Attribute {
  using Value = T;

  AttributeId id;
  std::string_view name;
  T ObjectLook::*look;  // one of these two holds it
  T RareLook::*rare;
  int mixed;  // what several objects answer that differ; kFirst: the value of the first one
  ValueRange range;
  Answers group, text;
  CopyFlags copied;  // with which of these it is copied

  static constexpr int kFirst = -1;
};

namespace Attributes {
inline constexpr int First = Attribute<int>::kFirst;
using enum ValueRange;
using enum Answers;
#define ATTRIBUTE(name, type, initial, mixed, range, group, text, copied) \
  inline constexpr Attribute<type> name{                                  \
      AttributeId::name, #name, &ObjectLook::m_##name, nullptr, mixed, range, group, text, copied};
#define RARE(name, type, initial, mixed, range, group, text, copied) \
  inline constexpr Attribute<type> name{                             \
      AttributeId::name, #name, nullptr, &RareLook::m_##name, mixed, range, group, text, copied};
#include "document/objects/Attributes.inc"
#undef ATTRIBUTE
#undef RARE
}  // namespace Attributes

// Calls visit(attribute) for each, in the order of the table.
template <class Visit>
void ZR_ForEachAttribute(Visit visit) {
#define ATTRIBUTE(name, ...) visit(Attributes::name);
#define RARE(name, ...) visit(Attributes::name);
#include "document/objects/Attributes.inc"
#undef ATTRIBUTE
#undef RARE
}

// True when two answers are the same. Gradients, pens, patterns, presets and effects are compared by their content.
template <class T>
bool ZR_SameValue(const T& a, const T& b) {
  return a == b;
}
bool ZR_SameValue(const GradientPtr& a, const GradientPtr& b);
bool ZR_SameValue(const PenPtr& a, const PenPtr& b);
bool ZR_SameValue(const DashPtr& a, const DashPtr& b);
bool ZR_SameValue(const CutPresetPtr& a, const CutPresetPtr& b);
bool ZR_SameValue(const EffectPtr& a, const EffectPtr& b);

// Whether two values were typed alike: files have six digits, so those that were read may differ in the last one.
template <class T>
bool ZR_AreTypedAlike(const T& a, const T& b) {
  if constexpr (std::is_same_v<T, double>)
    return std::abs(a - b) <= 1e-5 * std::max(std::abs(a), std::abs(b));
  else
    return ZR_SameValue(a, b);
}

// Takes one object's answer into that of several; false: they differ, and no further object can change the answer.
template <class T>
bool ZR_AddAnswer(const Attribute<T>& attribute, Common<T>& all, const Common<T>& one) {
  if (one.agreement == Agreement::None) return true;
  if (all.agreement == Agreement::None) all = one;
  if (one.agreement == Agreement::Same && ZR_AreTypedAlike(all.value, one.value)) return true;
  all.agreement = Agreement::Mixed;
  if constexpr (std::is_enum_v<T>) {
    if (attribute.mixed != Attribute<T>::kFirst) all.value = T(attribute.mixed);
  }
  if constexpr (std::is_constructible_v<T, std::nullptr_t> && !std::is_same_v<T, CZR_String>) {
    if (!all.value) all.value = one.value;  // the first object that has a value gives it
  }
  return false;
}
