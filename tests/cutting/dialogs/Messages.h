// Keeps what message boxes say while it lives, and answers them.
#pragma once

#include <QTimer>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "tests/ui/Modal.h"

// The same for the window of a cutter that is not found.
class NotFoundWatch : public QObject {
 public:
  explicit NotFoundWatch(std::vector<std::string>& told) : m_told(told) { qApp->installEventFilter(this); }

 private:
  bool eventFilter(QObject* object, QEvent* event) override {
    if (event->type() != QEvent::Show || event->spontaneous() || !object->isWidgetType()) return false;
    if (!object->objectName().startsWith("CZRNS_VyrnCutterNotFound")) return false;
    auto* const window = static_cast<QWidget*>(object);
    QStringList texts;
    for (const Code code : {"sMsg"_code, "sPrt"_code}) {
      if (const QWidget* const label = FindShown(window, code)) texts << label->property("text").toString();
    }
    m_told.push_back(texts.join(' ').toStdString());
    QTimer::singleShot(0, window, &QWidget::close);
    return true;  // no older watch is to answer it too
  }

  std::vector<std::string>& m_told;
};

// The same for the window of doubts: each is told, and all are answered at once.
class DoubtsWatch : public QObject {
 public:
  DoubtsWatch(std::vector<std::string>& told, const Code& answer) : m_told(told), m_answer(answer) {
    qApp->installEventFilter(this);
  }

 private:
  bool eventFilter(QObject* object, QEvent* event) override {
    if (event->type() != QEvent::Show || event->spontaneous() || !object->isWidgetType()) return false;
    if (object->objectName() != "CZRNS_VyrnDoubtsWindowController") return false;
    QTimer::singleShot(0, object, [this, window = static_cast<QWidget*>(object)] { Answer(window); });
    return true;
  }

  void Answer(QWidget* window) {
    for (Code row = 0; QWidget* const text = FindShown(window, "sDb0"_code + row); ++row)
      m_told.push_back(text->property("text").toString().toStdString());
    Click(FindShown(window, m_answer == "ok  "_code ? m_answer : "not!"_code));
  }

  std::vector<std::string>& m_told;
  const Code& m_answer;
};

struct Messages {
  ~Messages() { ZR_Platform().messageBox = before; }

  std::vector<std::string> told;
  NotFoundWatch notFound{told};
  Code answer = "ok  "_code;
  DoubtsWatch doubts{told, answer};
  decltype(Platform::messageBox) before = std::exchange(ZR_Platform().messageBox, [this](const CZR_MessageBox& box) {
    told.push_back(box.text);
    return answer;
  });
};
