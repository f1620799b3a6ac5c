// A drag of the crop rectangle, by a handle or from inside it. Points are in the picture's pixels.
#pragma once

#include <array>
#include <optional>

#include "geometry/Point.h"

class CropDrag {
 public:
  using Handle = CZR_Point<int>;  // the sides that a handle moves: -1 is left or top, 1 right or bottom
  static constexpr std::array<Handle, 8> kHandles{
      {{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}}};
  static constexpr double kHandleSize = 8;  // points on the screen
  static Point PlaceOf(Handle handle, const CZR_Rect& crop);

  // None: the press is outside the rectangle and its handles.
  static std::optional<CropDrag> Begin(const CZR_Rect& crop, Point press, double zoom);
  CZR_Rect DragTo(Point at, const CZR_Rect& picture);  // if two sides have crossed, they are swapped
  Handle GetHandle() const { return m_handle; }        // 0, 0: the rectangle is moved

 private:
  CropDrag(const CZR_Rect& crop, Point press, double zoom, Handle handle)
      : m_crop(crop), m_press(press), m_zoom(zoom), m_handle(handle) {}

  CZR_Rect m_crop;  // at the press
  Point m_press;
  double m_zoom;
  Handle m_handle;
  bool m_hasStarted = false;
};
