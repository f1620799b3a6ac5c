// Converts pixels in the colours of an ICC profile, or in plain inks, to sRGB.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

// Channels are bytes. Without a profile, Cmyk subtracts the inks from white.
enum class PixelKind { Grey, Rgb, Cmyk };

class CZR_ColorProfileTransform {
 public:
  // A profile that is empty, damaged or made for other pixels is ignored.
  explicit CZR_ColorProfileTransform(PixelKind kind, std::span<const std::uint8_t> profile = {});
  bool HasProfile() const { return m_transform != nullptr; }
  void Convert(const std::uint8_t* pixels, std::uint8_t* rgb, std::size_t count) const;

 private:
  PixelKind m_kind;
  std::unique_ptr<void, void (*)(void*)> m_transform;
};
