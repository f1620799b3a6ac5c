// The one self-drawn view: hands painting, the mouse, keys and drops to its ViewClient. While a job runs in front of
// it, it stays as it was last seen, and the client hears of nothing.
#pragma once

#include <QImage>
#include <QWidget>
#include <functional>

#include "core/threads/BehindJobs.h"
#include "ui/View.h"

class CanvasView : public QWidget {
 public:
  explicit CanvasView(QWidget* parent = nullptr);
  void SetClient(ViewClient* client);  // not owned; null: nothing is drawn
  bool StartDrag(const DragContent& content);

 protected:
  bool event(QEvent* event) override;
  void paintEvent(QPaintEvent* event) override;
  void resizeEvent(QResizeEvent* event) override;
  void moveEvent(QMoveEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void keyReleaseEvent(QKeyEvent* event) override;
  void leaveEvent(QEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;
  void inputMethodEvent(QInputMethodEvent* event) override;
  QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;
  void dragEnterEvent(QDragEnterEvent* event) override;
  void dropEvent(QDropEvent* event) override;
  bool focusNextPrevChild(bool next) override;

 private:
  bool HandleHeld(QEvent* event);
  void CatchUp();
  void UpdateInputMethod();
  void DrawFocusFrame(QPainter& painter) const;
  void PassFocusOn(bool toNext);

  ViewClient* m_client = nullptr;
  QPointF m_doubleClickAt;
  quint64 m_doubleClickTime = 0;  // a press soon after it is the third of a triple click
  quint64 m_pressTime = 0;
  bool m_isLateClick = false;  // the double click's first press has opened this view: it is not told of the second
  QImage m_pixels;             // what the view shows
  bool m_showsFocus = false;
  const BehindJobs m_jobs;
  bool m_catchesUp = false, m_hasResized = false, m_hasLostFocus = false;  // while a job's window is in front
};

// Draws a part of a widget with cairo, in the widget's coordinates. `pixels`, which begin at `corner`, get that part
// and keep all others: with them the caller can show the whole widget again while nothing may be drawn.
void ZR_PaintPart(QPainter& painter, const QRect& part, QImage& pixels, QPoint corner,
                  const std::function<void(CZR_DrawContext&)>& draw, bool isOpaque = false);

QCursor ZR_LoadCursor(const CZR_Cursor& cursor);
