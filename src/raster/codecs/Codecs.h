// What the readers and writers of picture formats share.
#pragma once

#include "raster/codecs/ImageFormats.h"

using FileBytes = std::span<const std::uint8_t>;

struct DecodedImage {
  CZR_Image image{};
  bool isPlain = true;  // any other program sees the same pixels, too
};

std::optional<DecodedImage> ZR_DecodeBmp(FileBytes file);
std::optional<DecodedImage> ZR_DecodeGif(FileBytes file);
std::optional<DecodedImage> ZR_DecodeJpeg(FileBytes file);
std::optional<DecodedImage> ZR_DecodeTiff(FileBytes file);

// The image must not be empty or premultiplied.
std::optional<Bytes> ZR_EncodeBmp(const CZR_Image& image);
std::optional<Bytes> ZR_EncodeMonoBmp(const CZR_Image& image);
std::optional<Bytes> ZR_EncodeJpeg(const CZR_Image& image, int quality);
std::optional<Bytes> ZR_EncodeTiff(const CZR_Image& image);

// False: the file is too short for the pixels that its header claims. `pixelsPerByte` is the most that
// the format packs into one.
bool ZR_CanHold(FileBytes file, long width, long height, long pixelsPerByte);
void ZR_SetResolution(CZR_Image& image, double x, double y);  // dots an inch; a value that makes no sense becomes 72
void ZR_TurnUpright(CZR_Image& image, int orientation);       // 1 to 8, as in TIFF and EXIF
void ZR_CopyRowAsRgb(const CZR_Image& image, long y, std::uint8_t* rgb);

// Little-endian; what lies beyond the end reads as 0.
inline std::uint32_t ZR_ReadLittle(FileBytes file, std::size_t at, std::size_t count) {
  std::uint32_t value = 0;
  for (std::size_t i = 0; i < count && at + i < file.size(); ++i) value |= std::uint32_t{file[at + i]} << 8 * i;
  return value;
}
