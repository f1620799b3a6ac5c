// Icons are drawings: the windows' side renders them at the size in which they are shown.
#include "draw/Icon.h"

#include <algorithm>

#include "core/platform/Platform.h"

namespace {
CZR_Image Render(const CZR_Path& path, long width, long height) {
  CZR_Image image;
  const auto& render = ZR_Platform().renderPicture;
  const Bytes pixels = render ? render(path, width, height) : Bytes{};
  if (image.Create(width, height, 32) && pixels.size() == image.GetPixels().size())
    std::ranges::copy(pixels, image.GetPixelAddress(0, 0));
  else
    image.FreePixels();
  return image;
}
}  // namespace

CZR_Icon CZR_Icon::CreateSolidColorIcon(unsigned packed, long size) {
  CZR_Icon icon;
  icon.m_image.Create(size, size, 24);
  icon.m_image.FillPacked(packed);
  return icon;
}

bool CZR_Icon::LoadFromFile(std::string_view name) {
  m_path.SetInFolder(name, CZR_Path().SetInFolder("icons", CZR_Path().SetToResourceFolder()));
  m_image = Render(m_path, 16, 16);
  return !m_image.IsEmpty();
}

const CZR_Image& CZR_Icon::GetImage(long width, long height) const {
  const bool isAsked = m_image.GetWidth() == width && m_image.GetHeight() == height;
  if (!isAsked && !m_path.IsEmpty() && !m_image.IsEmpty()) m_image = Render(m_path, width, height);
  return m_image;
}
