#include "ui/qt/ToolButton.h"

#include <QMouseEvent>
#include <QPainter>

#include "ui/Peer.h"

ToolButton::ToolButton(QWidget* parent) : QToolButton(parent) {
  setAutoRaise(true);
  setCheckable(true);
  setFocusPolicy(Qt::NoFocus);
  m_hold.setSingleShot(true);
  m_hold.setInterval(300);
  QObject::connect(&m_hold, &QTimer::timeout, this, [this] { m_more(); });
}

void ToolButton::SetOnHold(std::function<void()> more) {
  m_more = std::move(more);
  update();
}

void ToolButton::mousePressEvent(QMouseEvent* event) {
  if (event->button() != Qt::LeftButton) return;
  if (m_more) m_hold.start();
  emit clicked();
}

void ToolButton::mouseReleaseEvent(QMouseEvent* event) {
  m_hold.stop();
  if (event->button() == Qt::RightButton && m_more && rect().contains(event->position().toPoint())) m_more();
}

void ToolButton::paintEvent(QPaintEvent* event) {
  QToolButton::paintEvent(event);
  if (!m_more) return;
  constexpr int kMark = 4, kEdge = 3;
  const QPoint corner = rect().bottomRight() - QPoint(kEdge - 1, kEdge - 1);
  QPainter painter(this);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(palette().color(isEnabled() ? QPalette::Active : QPalette::Disabled, QPalette::ButtonText));
  painter.drawPolygon(QPolygon{corner, corner - QPoint(kMark, 0), corner - QPoint(0, kMark)});
}

void CZRNS_Control_Impl::SetOnHold(std::function<void()> more) {
  if (auto* const button = dynamic_cast<ToolButton*>(GetWidget())) button->SetOnHold(std::move(more));
}
