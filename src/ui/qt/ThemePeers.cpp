// The desktop's colours, font and icons for self-drawn views.
#include <cairo.h>

#include <QFontInfo>
#include <QGuiApplication>
#include <QIcon>
#include <QPalette>
#include <cmath>
#include <map>
#include <tuple>

#include "ui/Theme.h"
#include "ui/qt/ControlPeers.h"
#include "ui/qt/ThemedIcon.h"

namespace {

Rgb Mix(const QColor& from, const QColor& to, double share) {
  const auto mix = [share](double a, double b) { return a + (b - a) * share; };
  return {mix(from.redF(), to.redF()), mix(from.greenF(), to.greenF()), mix(from.blueF(), to.blueF())};
}

Theme MakeTheme(const QPalette& palette) {
  const auto color = [&palette](QPalette::ColorRole role) { return palette.color(QPalette::Active, role); };
  const QColor window = color(QPalette::Window), base = color(QPalette::Base), text = color(QPalette::WindowText);
  const QFontInfo font(QGuiApplication::font());
  return {.window = Mix(window, window, 0),
          .base = Mix(base, base, 0),
          .recess = Mix(window, Qt::black, window.lightness() < text.lightness() ? 0.18 : 0.06),
          .text = Mix(text, text, 0),
          .faintText = Mix(window, text, 0.55),
          .line = Mix(window, text, 0.18),
          .accent = Mix(base, color(QPalette::Highlight), 1),
          .selection = Mix(base, color(QPalette::Highlight), 0.28),
          .font = {.size = font.pixelSize(), .face = font.family().toStdString()}};
}

}  // namespace

Theme ZR_GetTheme() {
  static std::pair<qint64, Theme> last{-1, {}};
  const QPalette palette = QGuiApplication::palette();
  if (palette.cacheKey() != last.first) last = {palette.cacheKey(), MakeTheme(palette)};
  return last.second;
}

void ZR_DrawThemedIcon(CZR_DrawContext& context, std::string_view name, const CZR_DoubleRect& rect, double opacity) {
  static std::map<std::tuple<std::string, int, QRgb>, QImage> drawn;
  const int side = int(std::lround(rect.Width() * context.GetDeviceScale()));
  QImage& image = drawn[{std::string(name), side, QGuiApplication::palette().color(QPalette::Window).rgb()}];
  if (image.isNull())
    image = ZR_LoadIcon(name).pixmap({side, side}, 1.0).toImage().convertToFormat(QImage::Format_ARGB32_Premultiplied);
  if (image.isNull()) return;

  cairo_surface_t* const surface = cairo_image_surface_create_for_data(image.bits(), CAIRO_FORMAT_ARGB32, image.width(),
                                                                       image.height(), int(image.bytesPerLine()));
  cairo_surface_set_device_scale(surface, image.width() / rect.Width(), image.height() / rect.Height());
  context.Save();
  cairo_set_source_surface(context.GetCairo(), surface, std::round(rect.left), std::round(rect.top));
  cairo_paint_with_alpha(context.GetCairo(), opacity);
  context.Restore();
  cairo_surface_destroy(surface);
}
