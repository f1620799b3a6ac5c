// A line between two parts of a window: one point of the theme's colour, along its longer side.
#pragma once

#include <QPainter>
#include <QWidget>

#include "ui/Theme.h"

class Hairline : public QWidget {
 public:
  using QWidget::QWidget;
  QSize sizeHint() const override { return {1, 1}; }
  QSize minimumSizeHint() const override { return sizeHint(); }

 protected:
  void paintEvent(QPaintEvent*) override {
    const auto [red, green, blue] = ZR_GetTheme().line;
    const QRect line = width() > height() ? QRect(0, height() / 2, width(), 1) : QRect(width() / 2, 0, 1, height());
    QPainter(this).fillRect(line, QColor::fromRgbF(float(red), float(green), float(blue)));
  }
};
