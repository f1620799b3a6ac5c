// The dashes of an outline. Objects share patterns, so nobody edits one in place.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <span>

class CZR_VyrnStrokePattern {
 public:
  using Lengths = std::array<double, 10>;  // dash, gap, dash, gap ... in units, however wide the line is

  CZR_VyrnStrokePattern() = default;
  explicit CZR_VyrnStrokePattern(const Lengths& lengths, bool custom = false) : m_lengths(lengths), m_custom(custom) {
    // Files may hold anything, and with a length that is none nothing would be painted any more.
    const auto isLength = [](double length) { return length > 0 && std::isfinite(length); };
    m_count = std::ranges::find_if_not(m_lengths, isLength) - m_lengths.begin();
    std::fill(m_lengths.begin() + m_count, m_lengths.end(), 0);  // or files would bring back what lies behind the end
    if (m_count % 2 == 0) return;
    m_lengths[m_count] = m_lengths[m_count - 1];  // the last dash has a gap of its own length
    ++m_count;
  }

  std::span<const double> GetLengths() const { return {m_lengths.data(), m_count}; }  // an even number; none: solid
  const Lengths& GetAllLengths() const { return m_lengths; }
  bool IsSolid() const { return m_count == 0; }
  bool IsCustom() const { return m_custom; }  // made by the user

  friend bool operator==(const CZR_VyrnStrokePattern& a, const CZR_VyrnStrokePattern& b) {
    return a.m_custom == b.m_custom && std::ranges::equal(a.GetLengths(), b.GetLengths());
  }

 private:
  Lengths m_lengths{};
  std::size_t m_count = 0;
  bool m_custom = false;
};
