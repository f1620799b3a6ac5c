// The desktop's style, but buttons that stay pressed have the selection's colour. Qt only makes them a tenth darker,
// which cannot be seen on a dark desktop.
#pragma once

#include <QProxyStyle>

class PressedButtons : public QProxyStyle {
 public:
  void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
};
