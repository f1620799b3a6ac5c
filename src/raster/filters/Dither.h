// Reduces the number of greys: by a threshold, by a pattern, or by passing each pixel's error on to its neighbours.
#pragma once

#include <array>
#include <span>

#include "raster/filters/DitherTables.h"

enum class DitherMethod : int { None, Ordered, Floyd, Jarvis, Stucki };

struct Dither {
  DitherMethod method = DitherMethod::None;
  DitherPattern pattern = DitherPattern::Bayer;
  long size = 8;  // of the pattern
};

using GreyTable = std::array<std::uint8_t, 256>;  // the grey that replaces each grey
GreyTable ZR_ThresholdTable(int threshold);       // white above the threshold, else black
GreyTable ZR_LevelTable(int levels);              // 2 to 255 levels, in whole steps: the highest of 3 is 254

// Dithers a picture row by row, from the top.
class Ditherer {
 public:
  Ditherer(const Dither& dither, const GreyTable& output, long width);
  void DitherRow(std::uint8_t* greys);  // in place

 private:
  void Order(std::uint8_t* greys) const;
  void Diffuse(std::uint8_t* greys);

  DitherMethod m_method;
  GreyTable m_output;
  long m_width, m_row = 0;
  DitherTable m_table;
  GreyTable m_levels{};                        // the number of the level for each grey
  std::array<std::vector<float>, 3> m_errors;  // for this row and the next two, with room beyond both ends
};
