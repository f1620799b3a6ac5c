// Colour spaces: convert components to RGB, for fills, gradients, palettes and pixels.
#pragma once

#include <map>
#include <span>

#include "core/color/Color.h"
#include "formats/pdf/PDFParser_Resources.h"
#include "formats/pdf/PdfBudget.h"

class CZR_ColorProfileTransform;

namespace pdf {

struct CZR_PDFParser_ColorSpace {
  static constexpr std::size_t kMostComponents = 32;
  using Components = std::array<double, kMostComponents>;
  enum Kind { Device, Indexed, Pattern, Lab, Other };  // a space with a profile counts as a Device one

  Rgb ToRgb(std::span<const double> values) const;  // missing values count as 0
  // For fills and lines. Only these go by the profile: for each pixel of a picture it would take too long.
  CZR_Color ToPaint(std::span<const double> values) const;

  Kind kind = Other;
  std::size_t components = 0;  // for Pattern: those of its base, which colour patterns without colours
  std::function<Rgb(const Components&)> convert{};
  std::shared_ptr<const CZR_ColorProfileTransform> profile{};
  std::string ink{};  // the name of a spot colour; "None" prints nothing
};
using ColorSpace = CZR_PDFParser_ColorSpace;

const ColorSpace& GetDeviceSpace(std::size_t components);  // 1: grey; 4: inks; any other number: RGB

// Reads each colour space once, and keeps it. Null: it is unknown or damaged.
class ColorSpaces {
 public:
  ColorSpaces(const CZR_PDFParser_Resources& resources, Budget& budget) : m_resources(resources), m_budget(budget) {}

  const ColorSpace* Find(std::string_view name, int depth = 0);
  const ColorSpace* Parse(const Object& space, int depth = 0);

 private:
  std::optional<ColorSpace> ParseArray(std::vector<Object> array, int depth);
  std::optional<ColorSpace> ParseProfile(const Object& stream);
  std::optional<ColorSpace> ParseIndexed(std::span<const Object> array, int depth);
  std::optional<ColorSpace> ParseDeviceN(std::span<const Object> array, int depth);
  ColorSpace ParseSeparation(std::span<const Object> array, int depth);

  const CZR_PDFParser_Resources& m_resources;
  Budget& m_budget;
  std::map<const void*, std::optional<ColorSpace>> m_known;
};

}  // namespace pdf
