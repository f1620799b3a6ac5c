#include "raster/filters/Despeckle.h"

#include <algorithm>
#include <cmath>

namespace {

// Pixels go by their number, row by row.
class Despeckler {
 public:
  explicit Despeckler(CZR_Image& image) : m_image(image), m_count(image.GetWidth() * image.GetHeight()) {}

  void RunPass(std::size_t sizeLimit, int tolerance) {
    m_state.assign(static_cast<std::size_t>(m_count), Fresh);
    for (long start = 0; start < m_count; ++start) {
      if (m_state[start] != Fresh) continue;
      const bool isSmall = Flood(start, sizeLimit);
      for (const long pixel : m_patch) m_state[pixel] = isSmall ? Small : Large;
      if (!isSmall || m_nearest < 0 || std::sqrt(Distance(start, m_nearest) / 3.0) > tolerance) continue;
      for (const long pixel : m_patch) std::copy_n(At(m_nearest), m_image.GetBytesPerPixel(), At(pixel));
    }
  }

 private:
  enum State : std::uint8_t { Fresh, InPatch, Small, Large };

  std::uint8_t* At(long pixel) const { return m_image.GetPixelAddress(0, 0) + pixel * m_image.GetBytesPerPixel(); }

  int Distance(long a, long b) const {  // squared
    int sum = 0;
    for (long i = 0; i < m_image.GetBytesPerPixel(); ++i) sum += (At(a)[i] - At(b)[i]) * (At(a)[i] - At(b)[i]);
    return sum;
  }

  // Flood fill: finds the patch of one colour around a pixel, and the most similar pixel beside it. False: the patch is
  // not smaller than the limit. A small patch that got this colour in the same pass may join it to a large one, which
  // was filled before: then it is large, too, and that one is not walked again.
  bool Flood(long start, std::size_t sizeLimit) {
    m_patch.assign(1, start);
    m_state[start] = InPatch;
    m_nearest = -1;
    bool touchesLarge = false;
    const auto visit = [&](long pixel) {
      if (m_state[pixel] == InPatch) return;
      if (const int distance = Distance(start, pixel); distance > 0) {
        if (m_nearest < 0 || distance < Distance(start, m_nearest)) m_nearest = pixel;
      } else if (m_state[pixel] == Large) {
        touchesLarge = true;
      } else {
        m_state[pixel] = InPatch;
        m_patch.push_back(pixel);
      }
    };
    const long width = m_image.GetWidth();
    for (std::size_t i = 0; i < m_patch.size(); ++i) {
      const long pixel = m_patch[i];
      if (pixel % width > 0) visit(pixel - 1);
      if (pixel % width < width - 1) visit(pixel + 1);
      if (pixel >= width) visit(pixel - width);
      if (pixel + width < m_count) visit(pixel + width);
    }
    return !touchesLarge && m_patch.size() < sizeLimit;
  }

  CZR_Image& m_image;
  const long m_count;
  std::vector<State> m_state;
  std::vector<long> m_patch;
  long m_nearest = -1;
};

}  // namespace

CZR_Image ZR_Despeckle(CZR_Image image) {
  constexpr int kPasses = 20;
  if (image.GetBitsPerPixel() == 32) return image;
  Despeckler despeckler(image);
  for (int pass = 1; pass < kPasses; ++pass) despeckler.RunPass(std::size_t{1} << pass, 256 / (pass + 1));
  return image;
}
