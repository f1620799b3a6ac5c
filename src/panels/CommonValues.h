// The values of some attributes over many objects, and whether they agree, found in one pass: there may be 100,000. As
// in CommonValues<Attributes::Visible, Attributes::Locked>(objects).Get(Attributes::Locked).
#pragma once

#include <tuple>

#include "document/objects/VyrnObject.h"
#include "ui/controls/ControlButton.h"

template <const auto&... kAttributes>
class CommonValues {
 public:
  explicit CommonValues(std::span<CZR_VyrnObject* const> objects) {
    for (const CZR_VyrnObject* const object : objects) {
      const bool isPlain = !object->IsGroup() && object->GetChildren().empty();
      std::apply([&](auto&... all) { (Ask(*object, isPlain, kAttributes, all), ...); }, m_values);
    }
  }

  template <class Visit>  // is called as visit(attribute, its Common)
  void ForEach(Visit visit) const {
    std::apply([&visit](const auto&... all) { (visit(kAttributes, all), ...); }, m_values);
  }

  template <class T>
  Common<T> Get(const Attribute<T>& wanted) const {
    Common<T> found;
    ForEach([&]<class U>(const Attribute<U>& attribute, const Common<U>& all) {
      if constexpr (std::is_same_v<T, U>) {
        if (attribute.id == wanted.id) found = all;
      }
    });
    return found;
  }

 private:
  template <class T>
  static void Ask(const CZR_VyrnObject& object, bool isPlain, const Attribute<T>& attribute, Common<T>& all) {
    if (all.agreement == Agreement::Mixed) return;
    if (isPlain && all.agreement == Agreement::Same && all.value == object.GetOwn(attribute)) return;  // copies nothing
    ZR_AddAnswer(attribute, all, object.Get(attribute));
  }

  std::tuple<Common<typename std::remove_cvref_t<decltype(kAttributes)>::Value>...> m_values{};
};

template <class T>
bool IsMixed(const Common<T>& answer) {
  return answer.agreement == Agreement::Mixed;
}

template <class T>
std::optional<T> UnlessMixed(const Common<T>& answer) {
  return IsMixed(answer) ? std::nullopt : std::optional(answer.value);
}

inline void ZR_ShowCommon(CZR_ControlCheckBox& box, const Common<bool>& answer) {
  if (IsMixed(answer))
    box.SetState(CZR_ControlCheckBox::Mixed);
  else
    box.SetCheck(answer.value);
}
