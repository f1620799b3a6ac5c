// An enum class over unsigned is a set of flags.
#pragma once

#include <type_traits>

template <class E>
concept FlagSet = !std::is_convertible_v<E, unsigned> && std::is_same_v<std::underlying_type_t<E>, unsigned>;

template <FlagSet E>
constexpr E operator|(E a, E b) {
  return E(unsigned(a) | unsigned(b));
}
template <FlagSet E>
constexpr E operator&(E a, E b) {
  return E(unsigned(a) & unsigned(b));
}
template <FlagSet E>
constexpr E operator~(E a) {
  return E(~unsigned(a));
}
template <FlagSet E>
constexpr E& operator|=(E& a, E b) {
  return a = a | b;
}
template <FlagSet E>
constexpr E& operator&=(E& a, E b) {
  return a = a & b;
}
template <FlagSet E>
constexpr bool HasAny(E flags, E wanted) {
  return (unsigned(flags) & unsigned(wanted)) != 0;
}
