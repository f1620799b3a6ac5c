#include "ui/qt/PressedButtons.h"

#include <QPainter>
#include <QStyleOption>

void PressedButtons::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                                   const QWidget* widget) const {
  const auto* const button = qstyleoption_cast<const QStyleOptionButton*>(option);
  if (element == PE_PanelButtonCommand && button && widget && widget->property("leads").toBool()) {
    QStyleOptionButton leading = *button;
    leading.features |= QStyleOptionButton::DefaultButton;
    return QProxyStyle::drawPrimitive(element, &leading, painter, widget);
  }
  const bool isButton = element == PE_PanelButtonTool || element == PE_PanelButtonCommand;
  if (!isButton || !(option->state & State_On)) return QProxyStyle::drawPrimitive(element, option, painter, widget);
  constexpr double kFill = 0.35, kRound = 2;
  QColor color = option->palette.color(QPalette::Highlight);
  painter->save();
  painter->setRenderHint(QPainter::Antialiasing);
  painter->setPen(color);
  color.setAlphaF(kFill);
  painter->setBrush(color);
  painter->drawRoundedRect(QRectF(option->rect).adjusted(0.5, 0.5, -0.5, -0.5), kRound, kRound);
  painter->restore();
}
