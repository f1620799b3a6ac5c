/*
 * Turns rows of greys into fewer greys: each result is an entry of the caller's output table,
 * picked directly, by a pattern cell, or after adding carried error. A Ditherer keeps the row
 * number and three rows of errors between calls to DitherRow, so rows must come once each, in
 * order, and a new picture needs a new object.
 */
#include "raster/filters/Dither.h"

#include <algorithm>

namespace {

constexpr long kReach = 2, kSpan = 2 * kReach + 1;

struct Kernel {
  double divisor;
  int weights[kReach + 1][kSpan];  // the pixel itself is in the middle of the first row
};
constexpr Kernel kKernels[] = {
    {16, {{0, 0, 0, 7, 0}, {0, 3, 5, 1, 0}, {0, 0, 0, 0, 0}}},  // Floyd and Steinberg
    {48, {{0, 0, 0, 7, 5}, {3, 5, 7, 5, 3}, {1, 3, 5, 3, 1}}},  // Jarvis, Judice and Ninke
    {42, {{0, 0, 0, 8, 4}, {2, 4, 8, 4, 2}, {1, 2, 4, 2, 1}}},  // Stucki
};

// With the kernel known to the compiler, its loops become a few additions.
template <std::size_t kIndex>
void DiffuseRow(std::uint8_t* greys, long width, const GreyTable& output, std::array<float*, kReach + 1> errors) {
  constexpr Kernel kKernel = kKernels[kIndex];
  for (long x = 0; x < width; ++x) {
    // Clamping before the error is taken drops what lies beyond black or white. With a threshold
    // of 127, grey 100 becomes 0 and leaves an error of 100; Floyd's 7/16 of it adds 43.75 on the
    // right, so another 100 there counts as 143 and becomes white.
    const int grey = std::clamp(static_cast<int>(greys[x] + errors[0][x + kReach]), 0, 255);
    greys[x] = output[grey];
    const int error = grey - output[grey];
    if (error == 0) continue;
#pragma GCC unroll 15
    for (long i = 0; i < (kReach + 1) * kSpan; ++i) {
      const int weight = kKernel.weights[i / kSpan][i % kSpan];
      float& share = errors[i / kSpan][x + i % kSpan];
      if (weight != 0) share = static_cast<float>(share + weight / kKernel.divisor * error);
    }
  }
}

}  // namespace

GreyTable ZR_ThresholdTable(int threshold) {
  GreyTable table;
  for (int grey = 0; grey < 256; ++grey) table[grey] = grey > threshold ? 255 : 0;
  return table;
}

GreyTable ZR_LevelTable(int levels) {
  const int step = 255 / (std::clamp(levels, 2, 255) - 1);
  GreyTable table;
  // Rounds to the nearest step: for 3 levels the step is 127, so 63 gives 0 and 64 gives 127. With
  // step 2, grey 255 would round to 256, hence the limit.
  for (int grey = 0; grey < 256; ++grey)
    table[grey] = static_cast<std::uint8_t>(std::min(255, (2 * grey + step) / (2 * step) * step));
  return table;
}

Ditherer::Ditherer(const Dither& dither, const GreyTable& output, long width)
    : m_method(dither.method),
      m_output(output),
      m_width(width),
      m_table(ZR_GetDitherTable(dither.pattern, dither.size)) {
  // Scales greys to the pattern's levels: with 65 of them, grey 128 gets level 32, and cells
  // numbered up to 32 turn white.
  for (int grey = 0; grey < 256; ++grey)
    m_levels[grey] = static_cast<std::uint8_t>(grey / 255.0 * static_cast<double>(m_table.levels - 1) + 0.5);
  m_errors.fill(std::vector<float>(static_cast<std::size_t>(width + 2 * kReach)));
}

void Ditherer::DitherRow(std::uint8_t* greys) {
  if (m_method == DitherMethod::Ordered) {
    Order(greys);
  } else if (m_method >= DitherMethod::Floyd && m_method <= DitherMethod::Stucki) {
    Diffuse(greys);
  } else {
    for (long x = 0; x < m_width; ++x) greys[x] = m_output[greys[x]];
  }
  ++m_row;
}

void Ditherer::Order(std::uint8_t* greys) const {
  const std::uint8_t* const order = &m_table.order[m_row % m_table.size * m_table.size];
  for (long x = 0, cell = 0; x < m_width; ++x, cell = cell + 1 < m_table.size ? cell + 1 : 0)
    greys[x] = m_output[m_levels[greys[x]] >= order[cell] ? 255 : 0];
}

void Ditherer::Diffuse(std::uint8_t* greys) {
  constexpr std::array kRows{DiffuseRow<0>, DiffuseRow<1>, DiffuseRow<2>};  // from Floyd on
  kRows[int(m_method) - int(DitherMethod::Floyd)](greys, m_width, m_output,
                                                  {m_errors[0].data(), m_errors[1].data(), m_errors[2].data()});
  // The used row is cleared and becomes the farthest one, while the next row's errors move to the
  // front.
  std::ranges::fill(m_errors[0], 0);
  std::ranges::rotate(m_errors, m_errors.begin() + 1);
}
