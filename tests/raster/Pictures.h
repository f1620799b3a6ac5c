// Pictures for tests, and ImageMagick as their maker and their judge.
#pragma once

#include <gtest/gtest.h>

#include <cstdlib>

#include "draw/Image.h"

inline CZR_Path TestFile(std::string_view name) {
  ZR_InitTemporaryFolder();
  return CZR_Path().SetInTemporaryFolder(name);
}

// Runs in the folder of the test files, and gives the one that it wrote. `form` is a prefix like "bmp3:".
inline CZR_Path Magick(const std::string& arguments, const std::string& name, const std::string& form = "") {
  const CZR_Path file = TestFile(name);
  const std::string command =
      "cd '" + file.GetFolder().GetPath() + "' && MAGICK_THREAD_LIMIT=1 convert-im6 " + arguments + " " + form + name;
  EXPECT_EQ(std::system(command.c_str()), 0) << command;
  return file;
}

// 32 bits a pixel.
inline CZR_Image ReadByMagick(const std::string& name, const std::string& steps = "") {
  const Bytes pam = *Magick(name + " " + steps + " -type TrueColorAlpha -depth 8", "read.pam").ReadWholeFile();
  long width = 0, height = 0;
  std::sscanf(std::string(ZR_AsText(pam).substr(0, 40)).c_str(), "P7 WIDTH %ld HEIGHT %ld", &width, &height);
  CZR_Image image(width, height, 32);
  std::copy(pam.end() - std::ssize(image.GetPixels()), pam.end(), image.GetPixelAddress(0, 0));
  return image;
}

// The largest in any channel; what is transparent has no colour. 256: another size.
inline int Difference(CZR_Image a, CZR_Image b) {
  if (a.IsEmpty() || a.GetRect() != b.GetRect()) return 256;
  a.AddAlpha();
  b.AddAlpha();
  int most = 0;
  const std::uint8_t *first = a.GetPixels().data(), *second = b.GetPixels().data();
  for (std::size_t i = 0, size = a.GetPixels().size(); i < size; ++i)
    if (i % 4 == 3 || first[i | 3] != 0) most = std::max(most, std::abs(first[i] - second[i]));
  return most;
}

inline CZR_Image ImageOf(long width, int bits, const Bytes& pixels) {
  CZR_Image image(width, std::ssize(pixels) / width / (bits / 8), bits);
  std::ranges::copy(pixels, image.GetPixelAddress(0, 0));
  return image;
}

// Red, green above; blue, and yellow or nothing, below.
inline CZR_Image Quarters(long width, long height, bool withHole = false) {
  constexpr std::uint8_t kColors[4][4] = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}, {255, 255, 0, 0}};
  CZR_Image image(width, height, withHole ? 32 : 24);
  for (long y = 0; y < height; ++y)
    for (long x = 0; x < width; ++x)
      std::copy_n(kColors[2 * y / height * 2 + 2 * x / width], image.GetBytesPerPixel(), image.GetPixelAddress(x, y));
  return image;
}
