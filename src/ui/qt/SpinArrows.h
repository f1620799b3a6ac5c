// Two small arrows, one above the other. A click, or a key, moves the value off 0 by one step; who hears of it puts the
// value back.
#pragma once

#include <QAbstractSlider>

class SpinArrows : public QAbstractSlider {
 public:
  explicit SpinArrows(QWidget* parent = nullptr);
  QSize sizeHint() const override { return {16, 22}; }

  void LiveIn(class QLineEdit& edit);  // at its right end; the edit's Up and Down keys step, too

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
