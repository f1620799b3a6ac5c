// Whether an outline that was computed gets as few nodes as show it, and how far these may be off.
#pragma once

#include <concepts>

struct Smoothing {
  static constexpr double kUsual = 0.1;  // units

  double tolerance = 0;  // 0: all nodes stay

  constexpr Smoothing(std::same_as<bool> auto isUsual) : tolerance(isUsual ? kUsual : 0) {}
  constexpr explicit Smoothing(double units) : tolerance(units) {}
  constexpr explicit operator bool() const { return tolerance > 0; }
  friend bool operator==(const Smoothing&, const Smoothing&) = default;
};
