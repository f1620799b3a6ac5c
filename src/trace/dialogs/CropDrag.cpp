/*
 * Turns pointer movement into a crop rectangle. Begin finds what the press took hold of, trying
 * the handles before the inside. DragTo works from the rectangle at the press each time, so
 * rounding does not add up, and once the drag has started it stays so even if the pointer comes
 * back.
 */
#include "trace/dialogs/CropDrag.h"

#include <cmath>

#include "geometry/Lines.h"

namespace {

constexpr double kLeastDrag = 4;  // on the screen

long PlaceBetween(long low, long high, int side) { return side < 0 ? low : side > 0 ? high : (low + high) / 2; }

void MoveSide(long& low, long& high, int side, long by, long limit) {
  if (side == 0) return;
  long& moved = side < 0 ? low : high;
  // Moving a low side of 10 by 35 past a high side of 30 gives 45, and the swap makes that 30 to
  // 45.
  moved = std::clamp(moved + by, 0L, limit);
  if (low > high) std::swap(low, high);
}

// Limits the step rather than the sides, so the size is kept. The rectangle must not be larger
// than the limit.
void MoveBoth(long& low, long& high, long by, long limit) {
  by = std::clamp(by, -low, limit - high);
  low += by;
  high += by;
}

}  // namespace

Point CropDrag::PlaceOf(Handle handle, const CZR_Rect& crop) {
  return {double(PlaceBetween(crop.left, crop.right, handle.x)), double(PlaceBetween(crop.top, crop.bottom, handle.y))};
}

std::optional<CropDrag> CropDrag::Begin(const CZR_Rect& crop, Point press, double zoom) {
  for (const Handle handle : kHandles) {
    // Measured on the screen, so handles stay equally easy to hit at any zoom.
    const Point off = (press - PlaceOf(handle, crop)) * zoom;
    if (std::max(std::abs(off.x), std::abs(off.y)) <= kHandleSize / 2) return CropDrag(crop, press, zoom, handle);
  }
  if (!CZR_DoubleRect(crop).Contains(press)) return std::nullopt;
  return CropDrag(crop, press, zoom, {});
}

CZR_Rect CropDrag::DragTo(Point at, const CZR_Rect& picture) {
  m_hasStarted = m_hasStarted || !ZR_IsNear(at, m_press, (kLeastDrag - 0.01) / m_zoom);
  CZR_Rect crop = m_crop;
  if (!m_hasStarted) return crop;
  const long dx = std::lround(at.x - m_press.x), dy = std::lround(at.y - m_press.y);
  if (m_handle == Handle{}) {
    MoveBoth(crop.left, crop.right, dx, picture.right);
    MoveBoth(crop.top, crop.bottom, dy, picture.bottom);
  } else {
    MoveSide(crop.left, crop.right, m_handle.x, dx, picture.right);
    MoveSide(crop.top, crop.bottom, m_handle.y, dy, picture.bottom);
  }
  return crop;
}
