// The one self-drawn view: hands painting, the mouse, keys and drops to its ViewClient.
#pragma once

#include <QImage>
#include <QWidget>
#include <functional>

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
  void UpdateInputMethod();
  void DrawFocusFrame(QPainter& painter) const;

  ViewClient* m_client = nullptr;
  QImage m_pixels;  // as large as the largest part drawn so far
  bool m_showsFocus = false;
};

// Draws with cairo what a painter needs of a part of its widget, in the widget's coordinates. The pixels are kept by
// the caller from paint to paint.
void ZR_PaintPart(QPainter& painter, const QRect& part, QImage& pixels,
                  const std::function<void(CZR_DrawContext&)>& draw, bool isOpaque = false);

QCursor ZR_LoadCursor(const CZR_Cursor& cursor);
