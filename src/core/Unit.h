// The units that users see lengths in. Only this file knows how they are stored.
#pragma once

#include <array>
#include <optional>
#include <string_view>

enum class Unit { Inch, Millimetre, Centimetre };  // their numbers are in files and documents

struct UnitInfo {
  std::string_view name{};  // in settings, and beside a number
  double perInch = 1;
};

inline constexpr std::array<UnitInfo, 3> kUnits{{{"inch", 1}, {"mm", 25.4}, {"cm", 2.54}}};
constexpr const UnitInfo& ZR_GetUnitInfo(Unit unit) { return kUnits[std::size_t(unit)]; }

// Nothing for a number or a name that is no unit.
constexpr std::optional<Unit> ZR_UnitFromCode(long code) {
  return code >= 0 && code <= 2 ? std::optional(Unit(code)) : std::nullopt;
}
constexpr std::optional<Unit> ZR_UnitFromName(std::string_view name) {
  for (const Unit unit : {Unit::Inch, Unit::Millimetre, Unit::Centimetre}) {
    if (name == ZR_GetUnitInfo(unit).name) return unit;
  }
  return std::nullopt;
}
