// The desktop's style, but buttons that stay pressed have the selection's colour. Qt only makes them a tenth darker,
// which cannot be seen on a dark desktop. One that "leads" in its layout looks as if Return pressed it: it does what
// its window is for, but by a click alone.
#pragma once

#include <QProxyStyle>

class PressedButtons : public QProxyStyle {
 public:
  void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
};
