// Picture files, from and into memory: BMP, GIF, JPEG, PNG and TIFF.
#pragma once

#include <optional>
#include <span>

#include "draw/Image.h"

enum class ImageFormat { Png, Jpeg, Tiff, Bmp, MonoBmp, Gif };

std::optional<ImageFormat> ZR_FindImageFormat(std::span<const std::uint8_t> file);  // by its first bytes

// By content: upright, 24 or 32 bits a pixel, alpha not premultiplied, with its resolution. None: no picture, damaged,
// or cut off. isPlain: any other reader sees the same pixels; not so in a JPEG that is turned or in inks, or in a PNG
// whose background colour became transparent.
std::optional<CZR_Image> ZR_DecodeImage(std::span<const std::uint8_t> file, bool* isPlain = nullptr);
std::optional<CZR_Image> ZR_LoadImage(const CZR_Path& file);

// By the header of a PNG: what is shown of a file before anybody opens it must not take long.
bool ZR_IsTooLargeForPreview(std::span<const std::uint8_t> file);
// By the size that a PNG or a BMP claims: its pixels would take gigabytes, and it is not decoded.
bool ZR_IsImageTooLarge(std::span<const std::uint8_t> file);

// From any depth; JPEG and BMP drop alpha. None: an empty picture, one too large for the format, or GIF.
std::optional<Bytes> ZR_EncodeImage(const CZR_Image& image, ImageFormat format, int quality = 80);
