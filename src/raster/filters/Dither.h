// Greys become fewer: cut off, by a pattern, or with what is lost handed on to the neighbours.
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

using GreyTable = std::array<std::uint8_t, 256>;  // what each grey comes out as
GreyTable ZR_ThresholdTable(int threshold);       // white above it, else black
GreyTable ZR_LevelTable(int levels);              // 2 to 255, in whole steps: the top one of 3 is 254

// Takes the rows of one picture from the top, in as many turns as the caller likes.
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
  GreyTable m_levels{};                        // of the table, for each grey
  std::array<std::vector<float>, 3> m_errors;  // of this row and the next two, with room beyond both ends
};
