#include "formats/pdf/PdfShading.h"

#include "formats/pdf/PdfFunction.h"

namespace pdf {

Shading ReadShading(const Object& shading, ColorSpaces& spaces, Budget& budget) {
  constexpr double kAxial = 2, kRadial = 3;
  const double type = std::floor(shading["ShadingType"].GetNumber());
  const std::vector<double> coordinates = shading["Coords"].GetNumbers();
  const ColorSpace* const space = spaces.Parse(shading["ColorSpace"]);
  if (!space || !((type == kAxial && coordinates.size() == 4) || (type == kRadial && coordinates.size() == 6)))
    return {};
  Shading read{coordinates, ReadInterval(shading["Domain"]), ReadFunction(shading["Function"], budget),
               std::bind_front(&ColorSpace::ToRgb, space)};
  if (space->kind != ColorSpace::Device || space->components == 4) read.BendThroughInks();
  return read;
}

}  // namespace pdf
