#include "ui/qt/ThemedIcon.h"

#include <spdlog/spdlog.h>

#include <QApplication>
#include <QIconEngine>
#include <QImageReader>
#include <QPainter>
#include <QPalette>
#include <QPixmapCache>
#include <QStyle>
#include <QStyleOption>
#include <algorithm>

#include "core/files/Path.h"
#include "ui/Peer.h"

bool ZR_IsDarkDesktop() {
  const QPalette palette = QGuiApplication::palette();
  return palette.color(QPalette::Window).lightness() < palette.color(QPalette::WindowText).lightness();
}

namespace {

bool IsInk(QRgb pixel) {
  const auto [low, high] = std::minmax({qRed(pixel), qGreen(pixel), qBlue(pixel)});
  return high < 0x80 && high - low < 0x20;
}

// The icons' own blue, #2878d0, give or take what smooth edges round.
bool IsAccent(QRgb pixel) {
  return std::abs(qRed(pixel) - 0x28) + std::abs(qGreen(pixel) - 0x78) + std::abs(qBlue(pixel) - 0xd0) < 0x30;
}

void LightenInk(QImage& image, bool isGreyed) {
  for (int y = 0; y < image.height(); ++y) {
    auto* const line = reinterpret_cast<QRgb*>(image.scanLine(y));
    for (int x = 0; x < image.width(); ++x) {
      if (isGreyed || IsInk(line[x]))
        line[x] = qRgba(0xd4, 0xda, 0xe0, qAlpha(line[x]) / (isGreyed ? 3 : 1));
      else if (IsAccent(line[x]))
        line[x] = qRgba(0x74, 0xb8, 0xfa, qAlpha(line[x]));
    }
  }
}

// Draws an icon in one color, for selected rows, on which neither its ink nor its blue can be seen.
QPixmap InTextColor(const QPixmap& icon) {
  QImage image = icon.toImage().convertToFormat(QImage::Format_ARGB32_Premultiplied);
  QPainter painter(&image);
  painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
  painter.fillRect(image.rect(), QGuiApplication::palette().color(QPalette::HighlightedText));
  painter.end();
  return QPixmap::fromImage(image);
}

// Reads its file when it is first shown, and keeps what it has drawn. QIcon's own engine reads at once.
class ThemedIcon : public QIconEngine {
 public:
  explicit ThemedIcon(const QString& file) : m_file(file) {}

  QIconEngine* clone() const override { return new ThemedIcon(m_file); }

  void paint(QPainter* painter, const QRect& rect, QIcon::Mode mode, QIcon::State state) override {
    painter->drawPixmap(rect, pixmap(rect.size() * painter->device()->devicePixelRatioF(), mode, state));
  }

  QPixmap scaledPixmap(const QSize& size, QIcon::Mode mode, QIcon::State state, qreal) override {
    return pixmap(size, mode, state);  // `size` is in pixels already
  }

  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State) override {
    const QString key = m_file + QString::asprintf(" %d %d %d %lld", size.width(), size.height(), int(mode),
                                                   QGuiApplication::palette().cacheKey());
    QPixmap drawn;
    if (QPixmapCache::find(key, &drawn)) return drawn;
    drawn = Draw(size, mode);
    QPixmapCache::insert(key, drawn);
    return drawn;
  }

 private:
  QPixmap Draw(const QSize& size, QIcon::Mode mode) const {
    QImageReader reader(m_file, "svg");
    reader.setScaledSize(reader.size().scaled(size, Qt::KeepAspectRatio));
    QPixmap drawn = QPixmap::fromImage(reader.read());
    if (drawn.isNull()) {
      spdlog::warn("The icon {} is damaged", m_file.toStdString());
      return {};
    }
    if (mode == QIcon::Selected) return InTextColor(drawn);
    QStyleOption option;
    option.palette = QGuiApplication::palette();
    if (mode != QIcon::Normal) drawn = QApplication::style()->generatedIconPixmap(mode, drawn, &option);
    if (!ZR_IsDarkDesktop()) return drawn;
    QImage image = drawn.toImage().convertToFormat(QImage::Format_ARGB32);
    LightenInk(image, mode == QIcon::Disabled);
    return QPixmap::fromImage(image);
  }

  QString m_file;
};

}  // namespace

QIcon ZR_LoadIcon(std::string_view name) {
  if (name.empty()) return {};
  CZR_Path file;
  if (file.SetToResource("icons/" + std::string(name)))
    return QIcon(new ThemedIcon(QString::fromStdString(file.GetPath())));
  spdlog::warn("The icon {} is missing", name);
  return {};
}
