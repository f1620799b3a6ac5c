#include "draw/CrowdedFill.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>
#include <vector>

#include "draw/DrawContext.h"
#include "geometry/Point.h"

namespace {

constexpr int kFine = 4;  // parts of a pixel, each way

// Winding numbers of an outline, for each part of each pixel. A line only notes where in a row the number changes, so
// lines may be added in any order.
class Windings {
 public:
  Windings(int width, int height)
      : m_columns(width * kFine + 1), m_rows(height * kFine), m_turns(std::size_t(m_columns) * std::size_t(m_rows)) {}

  void AddLine(Point from, Point to) {
    const int turn = from.y < to.y ? 1 : -1;
    if (turn < 0) std::swap(from, to);
    const int first = RowFrom(from.y), end = RowFrom(to.y);
    if (first >= end) return;
    const double step = (to.x - from.x) / (to.y - from.y);
    // Where the line crosses the middle of the first row; the number changes from the next part's middle on.
    double x = from.x + (first + 0.5 - from.y) * step + 0.5;
    for (int row = first; row < end; ++row, x += step)
      m_turns[std::size_t(row) * m_columns + std::size_t(std::clamp(x, 0.0, m_columns - 1.0))] += turn;
  }

  // How much of each pixel is inside: 0 to 255.
  void Write(unsigned char* mask, int stride, cairo_fill_rule_t rule) const {
    // The bits of the winding number that tell the inside: an odd number, or any but 0.
    const int inside = rule == CAIRO_FILL_RULE_EVEN_ODD ? 1 : -1;
    std::vector<int> parts(std::size_t(m_columns / kFine));
    for (int row = 0; row < m_rows; ++row) {
      const int* turn = &m_turns[std::size_t(row) * m_columns];
      int winding = 0;
      for (int& part : parts) {
        for (int i = 0; i < kFine; ++i) {
          winding += *turn++;
          part += (winding & inside) != 0;
        }
      }
      if (row % kFine < kFine - 1) continue;  // the row of pixels is not complete
      unsigned char* const line = mask + std::ptrdiff_t(row / kFine) * stride;
      for (std::size_t i = 0; i < parts.size(); ++i)
        line[i] = static_cast<unsigned char>(std::exchange(parts[i], 0) * 255 / (kFine * kFine));
    }
  }

 private:
  int RowFrom(double y) const { return int(std::ceil(std::clamp(y - 0.5, 0.0, double(m_rows)))); }  // cairo has no NaN

  int m_columns, m_rows;
  std::vector<int> m_turns;
};

using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;

struct Target {
  explicit Target(cairo_t* cairo) : surface(cairo_get_group_target(cairo)) {
    cairo_surface_get_device_scale(surface, &scale.x, &scale.y);
    cairo_surface_get_device_offset(surface, &offset.x, &offset.y);
    if (cairo_surface_get_type(surface) != CAIRO_SURFACE_TYPE_IMAGE) return;
    width = cairo_image_surface_get_width(surface);
    height = cairo_image_surface_get_height(surface);
  }
  Point ToParts(cairo_t* cairo, cairo_path_data_t data) const {
    cairo_user_to_device(cairo, &data.point.x, &data.point.y);
    return Point{data.point.x * scale.x + offset.x, data.point.y * scale.y + offset.y} * kFine;
  }

  cairo_surface_t* surface;
  Point scale{}, offset{};
  int width = 0, height = 0;  // 0: the surface is no picture
};

Windings Wind(cairo_t* cairo, const Target& target) {
  Windings windings(target.width, target.height);
  const std::unique_ptr<cairo_path_t, decltype(&cairo_path_destroy)> path(cairo_copy_path_flat(cairo),
                                                                          cairo_path_destroy);
  Point first{}, at{};
  for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
    const cairo_path_data_type_t type = path->data[i].header.type;
    const bool begins = type == CAIRO_PATH_MOVE_TO;
    const Point to = type == CAIRO_PATH_CLOSE_PATH ? first : target.ToParts(cairo, path->data[i + 1]);
    windings.AddLine(at, begins ? first : to);  // an open sub-path is filled as if it were closed
    at = to;
    if (begins) first = to;
  }
  windings.AddLine(at, first);
  return windings;
}

}  // namespace

bool ZR_HasMoreLinesThanPixels(CZR_DrawContext& context, std::size_t lines) {
  const Target target(context.GetCairo());
  return target.width > 0 && lines / std::size_t(target.width) >= std::size_t(target.height);
}

bool ZR_FillCrowded(CZR_DrawContext& context, bool keep) {
  constexpr int kLargest = 4096;  // pixels on a side: Windings takes 64 bytes for each pixel
  cairo_t* const cairo = context.GetCairo();
  const Target target(cairo);
  const bool isPicture = target.width > 0 && std::max(target.width, target.height) <= kLargest;
  if (!isPicture || cairo_get_operator(cairo) != CAIRO_OPERATOR_OVER) return false;
  const Surface mask(cairo_image_surface_create(CAIRO_FORMAT_A8, target.width, target.height), cairo_surface_destroy);
  if (cairo_surface_status(mask.get()) != CAIRO_STATUS_SUCCESS) return false;
  Wind(cairo, target)
      .Write(cairo_image_surface_get_data(mask.get()), cairo_image_surface_get_stride(mask.get()),
             cairo_get_fill_rule(cairo));
  cairo_surface_mark_dirty(mask.get());
  cairo_surface_set_device_scale(mask.get(), target.scale.x, target.scale.y);
  cairo_save(cairo);
  cairo_identity_matrix(cairo);  // the mask covers the target pixel by pixel
  cairo_mask_surface(cairo, mask.get(), -target.offset.x / target.scale.x, -target.offset.y / target.scale.y);
  cairo_restore(cairo);
  if (!keep) cairo_new_path(cairo);
  return true;
}
