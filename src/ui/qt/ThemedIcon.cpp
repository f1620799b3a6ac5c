#include "ui/qt/ThemedIcon.h"

#include <QApplication>
#include <QIconEngine>
#include <QImageReader>
#include <QPainter>
#include <QPalette>
#include <QStyle>
#include <QStyleOption>
#include <algorithm>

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

class ThemedIcon : public QIconEngine {
 public:
  explicit ThemedIcon(const QIcon& icon) : m_icon(icon) {}

  QIconEngine* clone() const override { return new ThemedIcon(m_icon); }
  bool isNull() override { return m_icon.isNull(); }

  void paint(QPainter* painter, const QRect& rect, QIcon::Mode mode, QIcon::State state) override {
    const double scale = painter->device()->devicePixelRatioF();
    painter->drawPixmap(rect, scaledPixmap(rect.size() * scale, mode, state, scale));
  }

  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State state) override {
    return scaledPixmap(size, mode, state, 1);
  }

  QPixmap scaledPixmap(const QSize& size, QIcon::Mode mode, QIcon::State state, qreal) override {
    const QPixmap drawn = m_icon.pixmap(size, 1.0, mode, state);  // `size` is in pixels already
    if (!ZR_IsDarkDesktop()) return drawn;
    QImage image = drawn.toImage().convertToFormat(QImage::Format_ARGB32);
    LightenInk(image, mode == QIcon::Disabled);
    return QPixmap::fromImage(image);
  }

 private:
  QIcon m_icon;
};

// QIcon's own engine reads a drawing once to know that it can, and again to draw it.
class DrawnIcon : public QIconEngine {
 public:
  explicit DrawnIcon(const QString& file) : m_file(file) {}

  QIconEngine* clone() const override { return new DrawnIcon(m_file); }

  void paint(QPainter* painter, const QRect& rect, QIcon::Mode mode, QIcon::State state) override {
    painter->drawPixmap(rect, pixmap(rect.size(), mode, state));
  }

  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State) override {
    QImageReader reader(m_file);
    reader.setScaledSize(reader.size().scaled(size, Qt::KeepAspectRatio));
    const QPixmap drawn = QPixmap::fromImage(reader.read());
    if (mode == QIcon::Normal || drawn.isNull()) return drawn;
    QStyleOption option;
    option.palette = QGuiApplication::palette();
    return QApplication::style()->generatedIconPixmap(mode, drawn, &option);
  }

 private:
  QString m_file;
};

}  // namespace

QIcon ZR_MakeThemed(const QString& file) { return ZR_MakeThemed(QIcon(new DrawnIcon(file))); }

QIcon ZR_MakeThemed(const QIcon& icon) { return icon.isNull() ? icon : QIcon(new ThemedIcon(icon)); }
