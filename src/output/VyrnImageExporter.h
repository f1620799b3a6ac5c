// What is printed of a page, as pixels.
#pragma once

#include "core/files/WriteResult.h"
#include "document/objects/ObjectFlags.h"
#include "geometry/Matrix.h"
#include "output/VyrnImageExportOptions.h"
#include "output/VyrnOutputPrep.h"
#include "raster/codecs/ImageFormats.h"

class CZR_DrawContext;

// It only reads the page, which must stay as it is meanwhile.
class CZR_VyrnImageExporter {
 public:
  static constexpr long kLongestSide = 32767;  // pixels

  CZR_VyrnImageExporter(const CZR_VyrnPage& page, CZR_VyrnImageExportOptions options);

  CZR_Point<long> GetPixelSize() const { return m_size; }
  const CZR_Matrix& GetTransform() const { return m_toPixels; }  // from the page's units
  bool IsTooLarge() const { return std::max(m_size.x, m_size.y) > kLongestSide; }

  // Objects and marks alone, in the picture's pixels, also onto a printer's page.
  void DrawPage(CZR_DrawContext& context) const;
  std::optional<CZR_Image> Render() const;                             // none: too large, or no memory
  WriteResult Export(const CZR_Path& file, ImageFormat format) const;  // failed: a file of that name is as it was

 private:
  void LayOut(const CZR_VyrnPage& page);
  void Draw(std::span<const CZR_VyrnObject* const> objects, CZR_DrawContext& context) const;
  bool PaintShadow(std::span<const CZR_VyrnObject* const> objects, CZR_DrawContext& picture) const;

  CZR_VyrnImageExportOptions m_options;
  DrawColors m_colors;
  CZR_VyrnOutputPrep m_prep;
  std::vector<const CZR_VyrnObject*> m_objects;
  CZR_Point<long> m_size;
  CZR_Matrix m_toPixels;
};

// Only a PNG can be transparent.
WriteResult ZR_ExportPicture(ImageFormat format, const CZR_VyrnPage& page, const CZR_Path& file,
                             CZR_VyrnImageExportOptions options);
