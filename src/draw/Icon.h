// A small picture of the interface: from res/icons/, or of one colour. Sharp at every size; for the main thread.
#pragma once

#include <string_view>
#include <vector>

#include "draw/Image.h"

class CZR_Icon {
 public:
  CZR_Icon() = default;
  explicit CZR_Icon(std::string_view name) { LoadFromFile(name); }   // "zandrel.svg"
  static CZR_Icon CreateSolidColorIcon(unsigned packed, long size);  // 0x00BBGGRR

  bool LoadFromFile(std::string_view name);  // false: the file is missing or damaged, and nothing will be drawn
  const CZR_Image& GetImage(long width, long height) const;  // in pixels; valid until the next call

 private:
  CZR_Path m_path{};            // empty: the icon is m_image alone
  mutable CZR_Image m_image{};  // at the size that was last asked for
};
using CZR_IconList = std::vector<CZR_Icon>;
