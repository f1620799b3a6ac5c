// Reads and writes picture files in memory: BMP, GIF, JPEG, PNG and TIFF.
#pragma once

#include <optional>
#include <span>

#include "draw/Image.h"

enum class ImageFormat { Png, Jpeg, Tiff, Bmp, MonoBmp, Gif };

std::optional<ImageFormat> ZR_FindImageFormat(std::span<const std::uint8_t> file);  // by its first bytes

// Reads a picture by its content: upright, with 24 or 32 bits a pixel, alpha not premultiplied, and its resolution.
// None: it is no picture, damaged, or cut off. isPlain: any other program sees the same pixels. That is false for a
// JPEG that is turned or in inks, and for a PNG whose background colour became transparent.
std::optional<CZR_Image> ZR_DecodeImage(std::span<const std::uint8_t> file, bool* isPlain = nullptr);
std::optional<CZR_Image> ZR_LoadImage(const CZR_Path& file);

// True if the header of a PNG tells that decoding it would take long. Previews of files leave it out then.
bool ZR_IsTooLargeForPreview(std::span<const std::uint8_t> file);
// True if a PNG or BMP claims a size whose pixels would take gigabytes: it is not decoded.
bool ZR_IsImageTooLarge(std::span<const std::uint8_t> file);

// Takes any depth; JPEG and BMP lose alpha. None: the picture is empty or too large for the
// format, or the format is GIF.
std::optional<Bytes> ZR_EncodeImage(const CZR_Image& image, ImageFormat format, int quality = 80);
