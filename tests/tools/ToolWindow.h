// The mat view with all tools, used with the mouse and keys as Qt delivers them.
#pragma once

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>

#include "document/undo/UndoManager.h"
#include "tests/KeptSettings.h"
#include "tests/canvas/MatWindow.h"
#include "tools/Tools.h"

class ToolWindow : public MatWindow {
 public:
  ToolWindow() { mat.SetTools(ZR_MakeTools(mat)); }

  CZR_VyrnPage& GetPage() { return *GetCurrentPage(); }
  CZR_VyrnSelection& GetSelection() { return GetPage().GetSelection(); }
  CZR_VyrnObject& GetObject(std::size_t index) { return *GetPage().GetRoot().GetChild(index); }
  std::size_t CountObjects() { return GetPage().GetRoot().GetChildren().size(); }

  // Points in inches.
  void Mouse(QEvent::Type type, Point inches, Qt::KeyboardModifiers held = Qt::NoModifier) {
    const Point at = mat.GetGeometry().DocToView(inches) + mat.GetGeometry().GetScrollPosition();
    const QPointF place(at.x, at.y);
    const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    const Qt::MouseButtons buttons = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, place, GetWidget().mapToGlobal(place), button, buttons, held);
    QApplication::sendEvent(&GetWidget(), &event);
  }
  void Press(Point at, Qt::KeyboardModifiers held = {}) { Mouse(QEvent::MouseButtonPress, at, held); }
  void Move(Point at, Qt::KeyboardModifiers held = {}) { Mouse(QEvent::MouseMove, at, held); }
  void Release(Point at, Qt::KeyboardModifiers held = {}) { Mouse(QEvent::MouseButtonRelease, at, held); }
  void Drag(Point from, Point to, Qt::KeyboardModifiers held = {}) {
    Press(from, held);
    Move((from + to) * 0.5, held);
    Move(to, held);
    Release(to, held);
  }
  void Click(Point at, Qt::KeyboardModifiers held = {}) {
    Press(at, held);
    Release(at, held);
  }
  void Type(int key, const QString& text = {}, Qt::KeyboardModifiers held = {}) {
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
      QKeyEvent event(type, key, held, text);
      QApplication::sendEvent(&GetWidget(), &event);
    }
  }
  void HoldKey(int key, bool isDown) {
    QKeyEvent event(isDown ? QEvent::KeyPress : QEvent::KeyRelease, key, Qt::NoModifier);
    QApplication::sendEvent(&GetWidget(), &event);
  }
  // The middle of a grip, from the top left corner on clockwise.
  Point GetGrip(std::size_t index) {
    const MatGeometry& geometry = mat.GetGeometry();
    const CZR_DoubleRect frame = ZR_GetSelectionFrame(geometry, GetSelection().GetBoundsInches());
    return geometry.ViewToDoc(ZR_GetGripBoxes(frame, ZR_GetGripStyle(mat.GetGripMode()))[index].Center());
  }

 private:
  const std::shared_ptr<void> m_settings = KeepSettings();
};
