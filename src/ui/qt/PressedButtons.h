// The desktop's style, but for buttons that stay pressed: they have the selection's colour. Qt's own tenth less light is
// not seen on a dark desktop.
#pragma once

#include <QProxyStyle>

class PressedButtons : public QProxyStyle {
 public:
  void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
};
