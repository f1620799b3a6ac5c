// One drag of the crop rectangle, by a handle or by its inside. Points are in the picture's pixels.
#pragma once

#include <array>
#include <optional>

#include "geometry/Point.h"

class CropDrag {
 public:
  using Handle = CZR_Point<int>;  // the sides that it moves: -1 left or top, 1 right or bottom
  static constexpr std::array<Handle, 8> kHandles{
      {{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}}};
  static constexpr double kHandleSize = 8;  // on the screen
  static Point PlaceOf(Handle handle, const CZR_Rect& crop);

  // None: the press is beside the rectangle and its handles.
  static std::optional<CropDrag> Begin(const CZR_Rect& crop, Point press, double zoom);
  CZR_Rect DragTo(Point at, const CZR_Rect& picture);  // sides that have crossed are swapped
  Handle GetHandle() const { return m_handle; }        // 0, 0: the inside

 private:
  CropDrag(const CZR_Rect& crop, Point press, double zoom, Handle handle)
      : m_crop(crop), m_press(press), m_zoom(zoom), m_handle(handle) {}

  CZR_Rect m_crop;  // as it was
  Point m_press;
  double m_zoom;
  Handle m_handle;
  bool m_hasStarted = false;
};
