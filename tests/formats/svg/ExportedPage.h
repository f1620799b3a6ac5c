// A page of three inches, and what compares it with another program's picture of its export.
#pragma once

#include "core/codec/Base64.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "tests/core/Outside.h"
#include "tests/formats/svg/Drawings.h"

inline CZR_Path Scratch(std::string_view name) { return CZR_Path().SetInTemporaryFolder(name); }

// The pixels of `part` that are clearly unlike those of `whole` from a corner on.
inline long CountDifferences(const CZR_Image& part, const CZR_Image& whole, CZR_Point<long> corner = {},
                             int tolerance = 48) {
  long count = 0;
  for (long y = 0; y < part.GetHeight(); ++y) {
    for (long x = 0; x < part.GetWidth(); ++x) {
      const ZR_RGBA a(*part.GetPixel(x, y)), b(whole.GetPixel(x + corner.x, y + corner.y).value_or(0xFFFFFF));
      count += std::max({std::abs(a.red - b.red), std::abs(a.green - b.green), std::abs(a.blue - b.blue)}) > tolerance;
    }
  }
  return count;
}

// An element for a picture that ImageMagick makes: red above blue.
inline std::string ImageOf(const std::string& name, std::vector<CZR_String> changes, std::string_view attributes) {
  changes.insert(changes.begin(), {"convert-im6", "-size", "96x64", "gradient:red-blue", "-depth", "8"});
  changes.push_back(Scratch(name).GetPath());
  Call(changes);
  return fmt::format("<image width='96' height='64' {} xlink:href='data:image/{};base64,{}'/>", attributes,
                     name.ends_with("png") ? "png" : "jpeg",
                     ZR_Base64Encode(ZR_AsText(Scratch(name).ReadWholeFile().value())));
}

// Each kind of line in a mask, above each kind of line that a mask acts on.
inline std::string MaskedLines() {
  constexpr std::string_view kMasks[] = {
      "<circle cx='20' cy='20' r='12' fill='white'/>",
      "<circle cx='20' cy='20' r='12' fill='white' stroke='black' stroke-width='8'/>",
      "<circle cx='20' cy='20' r='12' fill='white' stroke='white' stroke-width='8'/>",
      "<path d='M5 35V10h30' fill='none' stroke='white' stroke-width='9'/>",
      "<path d='M5 20H35' stroke='gray' stroke-width='30' stroke-dasharray='8 4'/>"};
  constexpr std::string_view kMasked[] = {"<rect width='40' height='40' fill='green'/>",
                                          "<path d='M0 20H40' stroke='blue' stroke-width='20'/>",
                                          "<path d='M20 0V40' stroke='red' stroke-width='16' stroke-dasharray='9 3'/>"};
  std::string cells;
  for (std::size_t column = 0; column < std::size(kMasks); ++column) {
    cells += fmt::format("<mask id='m{}' maskUnits='userSpaceOnUse' width='40' height='40'>{}</mask>", column,
                         kMasks[column]);
    for (std::size_t row = 0; row < std::size(kMasked); ++row)
      cells += fmt::format("<g transform='translate({} {})'><g mask='url(#m{})'>{}</g></g>", 4 + 47 * column,
                           4 + 47 * row, column, kMasked[row]);
  }
  return Svg(cells);
}

class ExportedPage : public testing::Test {
 protected:
  ExportedPage() { document.SetMatSizeUnits({3000, 3000}); }

  void Open(const CZR_Path& svg) {
    page.RemoveAllObjects();
    page.AddObject(CZR_VyrnObjectImporterSvg().Import(svg, kAsWritten));
  }
  CZR_Image Draw() {
    CZR_DrawContext context;
    context.CreateSurface(288, 288, SurfaceKind::Rgb);
    context.FillAll(0xFFFFFFu);
    const DrawFlags flags = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members | DrawFlags::PreviewFill;
    ZR_DrawTree(page.GetRoot(), context, flags, {.previewFill = 1});
    return context.CreateImage();
  }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
};
