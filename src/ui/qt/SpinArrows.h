// Two small arrows, one above the other. The value rests at 0; a click or a key moves it by one step, and the listener
// puts it back to 0.
#pragma once

#include <QAbstractSlider>

class SpinArrows : public QAbstractSlider {
 public:
  explicit SpinArrows(QWidget* parent = nullptr);
  QSize sizeHint() const override { return {16, 22}; }

  void LiveIn(class QLineEdit& edit);  // at the right end of that edit, whose Up and Down keys then step, too

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void timerEvent(QTimerEvent* event) override;

 private:
  QRect HalfOf(bool up) const;
  void Place();
  void Release();
  int m_pressed = 0;  // up 1, down -1
};
