// The application object, and what the platform gives to portable code.
#pragma once

#include <QApplication>
#include <QTranslator>

#include "core/threads/MainQueue.h"
#include "ui/qt/SystemClipboard.h"

// Serves portable code's calls from the running event loop, nested ones included.
class QtMainQueue : public MainQueue {
 public:
  void Post(std::chrono::milliseconds delay, std::function<void()> call) override;
  void RunUntil(std::function<bool()> done) override;
  void RunHoldingInputUntil(std::function<bool()> done) override;
};

// Gives the texts of layouts in the user's language.
class LayoutTranslator : public QTranslator {
 public:
  QString translate(const char* context, const char* text, const char* disambiguation, int n) const override;
  bool isEmpty() const override { return false; }
};

// Qt takes any text that looks like HTML for it, and reads the files that it names. Texts have names in them, from
// other people's files: a label, tool tip or message shows them as they are, unless it says that it has HTML.
class PlainLabels : public QObject {
 public:
  bool eventFilter(QObject* target, QEvent* event) override;
};

// The one application object; fills in ZR_Platform() while it lives.
class Application : public QApplication {
 public:
  Application(int& argc, char** argv);
  ~Application() override;

 private:
  bool event(QEvent* event) override;

  QtMainQueue m_queue;
  LayoutTranslator m_translator;
  PlainLabels m_plainLabels;
  SystemClipboard m_clipboard;
};
