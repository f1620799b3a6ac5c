// A button that acts as soon as it is pressed. Held for a moment, or clicked with the right button, it opens more.
#pragma once

#include <QTimer>
#include <QToolButton>
#include <functional>

class ToolButton : public QToolButton {
 public:
  explicit ToolButton(QWidget* parent = nullptr);
  void SetOnHold(std::function<void()> more);  // a mark in the corner tells of it; null: there is no more

 protected:
  void mousePressEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void paintEvent(QPaintEvent* event) override;

 private:
  std::function<void()> m_more;
  QTimer m_hold;
};
