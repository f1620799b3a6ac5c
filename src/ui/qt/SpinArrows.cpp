#include "ui/qt/SpinArrows.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QStyleOption>
#include <QStylePainter>

SpinArrows::SpinArrows(QWidget* parent) : QAbstractSlider(parent) {
  setRange(-1, 1);
  setPageStep(1);
  setOrientation(Qt::Vertical);
  setFocusPolicy(Qt::StrongFocus);
  setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void SpinArrows::LiveIn(QLineEdit& edit) {
  setParent(&edit);
  setFocusPolicy(Qt::NoFocus);
  setCursor(Qt::ArrowCursor);
  QMargins margins = edit.textMargins();
  margins.setRight(margins.right() + sizeHint().width());
  edit.setTextMargins(margins);
  edit.installEventFilter(this);
  Place();
  show();
}

void SpinArrows::Place() {
  const QRect room = parentWidget()->rect().adjusted(0, 2, -2, -2);
  setGeometry(room.right() + 1 - sizeHint().width(), room.top(), sizeHint().width(), room.height());
}

bool SpinArrows::eventFilter(QObject*, QEvent* event) {
  if (event->type() == QEvent::Resize) Place();
  if (event->type() != QEvent::KeyPress) return false;
  const int key = static_cast<QKeyEvent*>(event)->key();
  if (key != Qt::Key_Up && key != Qt::Key_Down) return false;
  triggerAction(key == Qt::Key_Up ? SliderSingleStepAdd : SliderSingleStepSub);
  return true;
}

QRect SpinArrows::HalfOf(bool up) const {
  const int middle = height() / 2;
  return up ? QRect(0, 0, width(), middle) : QRect(0, middle, width(), height() - middle);
}

void SpinArrows::paintEvent(QPaintEvent*) {
  QStylePainter painter(this);
  if (hasFocus()) {
    QStyleOptionFocusRect option;
    option.initFrom(this);
    painter.drawPrimitive(QStyle::PE_FrameFocusRect, option);
  }
  for (const bool up : {true, false}) {
    QStyleOption option;
    option.initFrom(this);
    option.rect = HalfOf(up);
    if (m_pressed == (up ? 1 : -1)) painter.fillRect(option.rect, palette().midlight());
    const int size = std::min(option.rect.width(), option.rect.height()) - 2;
    option.rect = QStyle::alignedRect(layoutDirection(), Qt::AlignCenter, {size, size}, option.rect);
    painter.drawPrimitive(up ? QStyle::PE_IndicatorArrowUp : QStyle::PE_IndicatorArrowDown, option);
  }
}

// Turning the wheel over a window must not change what it happens to meet.
void SpinArrows::wheelEvent(QWheelEvent* event) {
  const QWidget* const typed = focusPolicy() == Qt::NoFocus ? parentWidget() : this;
  if (typed->hasFocus())
    QAbstractSlider::wheelEvent(event);
  else
    event->ignore();
}

void SpinArrows::mousePressEvent(QMouseEvent* event) {
  if (event->button() != Qt::LeftButton) return;
  m_pressed = HalfOf(true).contains(event->position().toPoint()) ? 1 : -1;
  const SliderAction step = m_pressed > 0 ? SliderSingleStepAdd : SliderSingleStepSub;
  setRepeatAction(step);  // repeats the step while the arrow is held
  update();
  triggerAction(step);
}

void SpinArrows::mouseReleaseEvent(QMouseEvent*) { Release(); }

// A step may open a message box, which gets the release of the button.
void SpinArrows::timerEvent(QTimerEvent* event) {
  const bool held = QGuiApplication::mouseButtons() & Qt::LeftButton && window()->isActiveWindow();
  if (held)
    QAbstractSlider::timerEvent(event);
  else
    Release();
}

void SpinArrows::Release() {
  m_pressed = 0;
  setRepeatAction(SliderNoAction);
  update();
}
