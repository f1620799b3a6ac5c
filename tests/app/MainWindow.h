// The main window with a new document, and the mouse in its self-drawn views.
#pragma once

#include <gtest/gtest.h>

#include "app/VyrnWorkspaceDialog.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoManager.h"
#include "project/ProjectPageCodec.h"
#include "tests/KeptSettings.h"
#include "tests/ui/Modal.h"

class MainWindow : public testing::Test {
 protected:
  MainWindow() {
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    Start();
  }

  void Start() {
    window.emplace();
    EXPECT_TRUE(window->Open());
    window->NewDocument();
    Settle();
  }
  static void Settle() {
    for (int i = 0; i < 3; ++i) QApplication::processEvents();
  }

  CZR_VyrnPage& Page() { return *window->GetCurrentPage(); }
  std::string Report() { return ZR_ReportDocument(*window->GetDocument()); }
  QWidget* Find(Code code) { return FindShown(window->GetNative().GetWidget(), code); }

  static void Mouse(QWidget* view, QEvent::Type type, QPointF at, Qt::KeyboardModifiers keys = {}) {
    const bool isMove = type == QEvent::MouseMove;
    QMouseEvent event(type, at, view->mapToGlobal(at), isMove ? Qt::NoButton : Qt::LeftButton,
                      type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, keys);
    QApplication::sendEvent(view, &event);
    Settle();
  }
  static void ClickIn(QWidget* view, QPointF at, Qt::KeyboardModifiers keys = {}) {
    for (const QEvent::Type type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) Mouse(view, type, at, keys);
  }
  static void DoubleClickIn(QWidget* view, QPointF at) {
    for (const QEvent::Type type : {QEvent::MouseButtonDblClick, QEvent::MouseButtonRelease}) Mouse(view, type, at);
  }
  static void Drag(QWidget* view, QPointF from, QPointF to) {
    Mouse(view, QEvent::MouseButtonPress, from);
    Mouse(view, QEvent::MouseMove, from + QPointF(0, 7));
    Mouse(view, QEvent::MouseMove, to);
    Mouse(view, QEvent::MouseButtonRelease, to);
  }

  std::optional<CZR_VyrnWorkspaceDialog> window;

 private:
  const std::shared_ptr<void> m_settings = KeepSettings();
};
