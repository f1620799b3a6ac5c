// Pixels: the one raster picture of the program, and PNG files.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "core/Bytes.h"
#include "core/color/Color.h"
#include "core/files/Path.h"
#include "geometry/Point.h"

// Rows run from the top without gaps. 32 bits a pixel: red, green, blue, alpha; 24: red, green, blue; 8: grey, or an
// index into the palette. Packed colours are 0xAABBGGRR.
class CZR_Image {
 public:
  CZR_Image() = default;
  CZR_Image(long width, long height, int bitsPerPixel) { Create(width, height, bitsPerPixel); }

  // All bytes 0. False, and empty: no such depth, or no memory for that size. Resolution and palette stay.
  bool Create(long width, long height, int bitsPerPixel);
  void FreePixels();  // and the palette

  bool IsEmpty() const { return m_pixels.empty(); }
  long GetWidth() const { return m_width; }
  long GetHeight() const { return m_height; }
  int GetBitsPerPixel() const { return m_bitsPerPixel; }
  long GetBytesPerPixel() const { return m_bitsPerPixel / 8; }
  long GetRowBytes() const { return m_width * GetBytesPerPixel(); }
  CZR_Rect GetRect() const { return {0, 0, m_width, m_height}; }
  const Bytes& GetPixels() const { return m_pixels; }

  // No check of the range.
  std::uint8_t* GetPixelAddress(long x, long y) { return m_pixels.data() + (x + y * m_width) * GetBytesPerPixel(); }
  const std::uint8_t* GetPixelAddress(long x, long y) const {
    return m_pixels.data() + (x + y * m_width) * GetBytesPerPixel();
  }
  std::optional<unsigned> GetPixel(long x, long y) const;  // packed, always opaque; none outside
  std::uint8_t GetAlphaAt(long x, long y) const;           // 0 outside, and without alpha

  void FillPacked(unsigned packed);  // opaque, whatever its alpha; a grey picture stays
  void FillColor(const CZR_Color& color) { FillPacked(color.GetPacked()); }
  void SetAlphaAll(double level);  // 0 to 1
  void AddAlpha();                 // 32 bits a pixel from now on, opaque

  // With keepAspect, the largest size that fits.
  void Resize(long width, long height, bool keepAspect);
  CZR_Image ResizedCopy(long width, long height, bool keepAspect) const;
  void Sharpen();

  void FlipVertical();
  void FlipHorizontal();
  void Rotate(int degrees);  // clockwise by quarter turns; other angles, and grey pictures, stay

  // A picture in which opaque pixels are black and transparent ones white, to find a cut around it: each byte is
  // 255 - alpha, and 255 where that is above the threshold. All are 0 without alpha. `rect`: a part; null: the whole.
  CZR_Image ExtractAlphaMask(int bitsPerPixel, const CZR_Rect* rect, int threshold) const;
  void DrawImageInRect(const CZR_Image& source, const CZR_Rect& rect, double opacity);  // blended; our alpha stays
  void CopyInto(CZR_Image& target, long x, long y) const;                               // colours alone

  // Colours may be multiplied by alpha already, as those of decoded PNGs are. Functions that write or
  // paint a picture look at this.
  bool IsPremultiplied() const { return m_isPremultiplied; }
  void MarkPremultiplied() { m_isPremultiplied = m_bitsPerPixel == 32; }  // call it after filling in such pixels
  void Premultiply();
  void Unpremultiply();
  bool HasAlpha() const { return m_hasAlpha; }  // false: the alpha bytes mean nothing
  void SetHasAlpha(bool hasAlpha) { m_hasAlpha = hasAlpha; }
  const std::vector<ZR_RGBA>& GetPalette() const { return m_palette; }
  void SetPalette(std::vector<ZR_RGBA> palette) { m_palette = std::move(palette); }

  std::optional<Bytes> EncodePng(int effort = 9) const;  // zlib's, 1 to 9; none for an empty picture
  bool SavePng(const CZR_Path& path) const;              // without its resolution; the whole file, or the old one stays

  long m_nDpiX = 72, m_nDpiY = 72;

 private:
  CZR_Point<long> FittedSize(long width, long height, bool keepAspect) const;
  void MapPixels(long width, long height, auto map);
  std::optional<Bytes> WritePng(bool withResolution, int effort = 9) const;

  Bytes m_pixels{};
  long m_width = 0, m_height = 0;
  int m_bitsPerPixel = 0;
  bool m_hasAlpha = false, m_isPremultiplied = false;
  std::vector<ZR_RGBA> m_palette{};
};

// Gives the colours as the file has them, 24 or 32 bits a pixel; none: it is no PNG, or damaged. `background` gets the
// colour that the file names to be shown behind it, if any.
std::optional<CZR_Image> ZR_DecodePng(std::span<const std::uint8_t> png, std::optional<ZR_RGBA>* background = nullptr);

// A picture that is read from a PNG. It has 32 bits a pixel, premultiplied, if the file has alpha or the caller
// asks for them; otherwise 24.
class CZR_ImagePng : public CZR_Image {
 public:
  bool Decode(std::span<const std::uint8_t> png, int bitsPerPixel = 0);  // false: the picture has not changed
  bool LoadPngFile(const CZR_Path& path);
};
