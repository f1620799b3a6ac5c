// Pixels in the colours of an ICC profile, or in plain inks, as sRGB.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

// A byte a channel. Without a profile, Cmyk takes the inks away from white, and MeasuredCmyk goes by CZR_Color's.
enum class PixelKind { Grey, Rgb, Cmyk, MeasuredCmyk };

class CZR_ColorProfileTransform {
 public:
  // A profile that is empty, damaged or for other pixels counts as none.
  explicit CZR_ColorProfileTransform(PixelKind kind, std::span<const std::uint8_t> profile = {});
  bool HasProfile() const { return m_transform != nullptr; }
  void Convert(const std::uint8_t* pixels, std::uint8_t* rgb, std::size_t count) const;

 private:
  PixelKind m_kind;
  std::unique_ptr<void, void (*)(void*)> m_transform;
};
