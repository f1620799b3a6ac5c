// Views inside a scroll area: it keeps them as large as itself at least.
#include <QCoreApplication>
#include <QEvent>
#include <QScrollArea>
#include <QScrollBar>

#include "ui/Peer.h"

namespace {
QScrollArea* AreaOf(const QWidget* content) {
  QWidget* const viewport = content ? content->parentWidget() : nullptr;
  return viewport ? qobject_cast<QScrollArea*>(viewport->parentWidget()) : nullptr;
}
}  // namespace

void CZRNS_Control_Impl::SetContentSize(long width, long height) {
  QScrollArea* const area = AreaOf(GetWidget());
  if (!area) return;
  GetWidget()->setMinimumSize(int(width), int(height));
  area->setWidgetResizable(true);
  QEvent now(QEvent::LayoutRequest);  // or the bars learn of it too late for ScrollTo
  QCoreApplication::sendEvent(area, &now);
}

void CZRNS_Control_Impl::ScrollTo(long x, long y) {
  const QScrollArea* const area = AreaOf(GetWidget());
  if (!area) return;
  area->horizontalScrollBar()->setValue(int(x));
  area->verticalScrollBar()->setValue(int(y));
}

CZR_Rect CZRNS_Control_Impl::GetVisibleRect() const {
  const QScrollArea* const area = AreaOf(GetWidget());
  if (!area) return GetWidget() ? CZR_Rect{0, 0, GetWidget()->width(), GetWidget()->height()} : CZR_Rect{};
  const QPoint at = -GetWidget()->pos();
  return {at.x(), at.y(), at.x() + area->viewport()->width(), at.y() + area->viewport()->height()};
}
