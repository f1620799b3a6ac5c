#include "ui/qt/Application.h"

#include <QAbstractEventDispatcher>
#include <QDesktopServices>
#include <QIcon>
#include <QImageReader>
#include <QLabel>
#include <QTimer>
#include <QUrl>
#include <clocale>
#include <csignal>

#include "core/files/Path.h"
#include "core/platform/Platform.h"
#include "core/resources/Resources.h"
#include "ui/qt/MessagePanel.h"
#include "ui/qt/PressedButtons.h"
#include "ui/windows/PleaseWaitDialog.h"

namespace {
Bytes RenderPicture(const CZR_Path& drawing, long width, long height) {
  QImageReader reader(QString::fromStdString(drawing.GetPath()));
  reader.setScaledSize(QSize(static_cast<int>(width), static_cast<int>(height)));
  const QImage image = reader.read().convertToFormat(QImage::Format_RGBA8888);
  return Bytes(image.constBits(), image.constBits() + image.sizeInBytes());
}

// Some dark desktops name no color for the hints in empty fields, and Qt's own is dark.
void SetHintColor() {
  QPalette palette = QApplication::palette();
  QColor color = palette.color(QPalette::Active, QPalette::Text);
  color.setAlpha(0x80);
  if (palette.color(QPalette::Active, QPalette::PlaceholderText) == color) return;
  palette.setColor(QPalette::PlaceholderText, color);
  QApplication::setPalette(palette);
}

// Qt draws frames in a darker shade of the window, which on a dark desktop leaves nothing of an empty check box.
void ShowFrames() {
  constexpr int kDarkest = 64;
  const QPalette palette = QApplication::palette();
  const QColor window = palette.color(QPalette::Window), text = palette.color(QPalette::WindowText);
  const auto halfway = [](int a, int b) { return (a + b) / 2; };
  const QColor between(halfway(window.red(), text.red()), halfway(window.green(), text.green()),
                       halfway(window.blue(), text.blue()));
  const QColor ground = window.lightness() < kDarkest ? between : window;
  for (const char* const kind : {"QCheckBox", "QRadioButton", "QLineEdit"}) {
    QPalette adapted = QApplication::palette(kind);
    if (adapted.color(QPalette::Window) == ground) continue;
    adapted.setColor(QPalette::Window, ground);
    QApplication::setPalette(adapted, kind);
  }
}
}  // namespace

void QtMainQueue::Post(std::chrono::milliseconds delay, std::function<void()> call) {
  if (delay.count() <= 0) {
    QMetaObject::invokeMethod(qApp, std::move(call), Qt::QueuedConnection);
    return;
  }
  // A timer belongs to the thread that starts it.
  QMetaObject::invokeMethod(
      qApp, [delay, call = std::move(call)] { QTimer::singleShot(delay, qApp, call); }, Qt::QueuedConnection);
}

void QtMainQueue::RunUntil(std::function<bool()> done) {
  while (!done()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

void QtMainQueue::RunHoldingInputUntil(std::function<bool()> done) {
  while (!done()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents | QEventLoop::ExcludeUserInputEvents);
}

QString LayoutTranslator::translate(const char*, const char* text, const char*, int) const {
  const CZR_String translated = ZR_TranslateText(text);
  return translated == text ? QString() : QString::fromUtf8(translated);
}

bool PlainLabels::eventFilter(QObject* target, QEvent* event) {
  if (event->type() != QEvent::Polish) return false;
  auto* const label = qobject_cast<QLabel*>(target);
  if (label && label->textFormat() == Qt::AutoText) label->setTextFormat(Qt::PlainText);
  return false;
}

Application::Application(int& argc, char** argv) : QApplication(argc, argv) {
  std::setlocale(LC_NUMERIC, "C");  // or "1.5" reads as 1 in a German session
  std::signal(SIGXFSZ, SIG_IGN);    // or a limit on the size of files ends the program, where a full disk is told
  setStyle(new PressedButtons);
  SetHintColor();
  ShowFrames();
  installTranslator(&m_translator);
  installEventFilter(&m_plainLabels);
  setDesktopFileName("zandrel");
  const CZR_Path icon = CZR_Path().SetInFolder("icons/zandrel.svg", CZR_Path().SetToResourceFolder());
  setWindowIcon(QIcon(QString::fromStdString(icon.GetPath())));
  ZR_SetMainQueue(&m_queue);
  ZR_Platform().openUrl = [](std::string_view address) {
    return QDesktopServices::openUrl(QUrl(QString::fromUtf8(address.data(), qsizetype(address.size()))));
  };
  ZR_Platform().messageBox = ZR_ShowMessageBox;
  ZR_Platform().clipboard = &m_clipboard;
  ZR_Platform().renderPicture = RenderPicture;
  ZR_Platform().jobWindow = [](std::string_view title) { return std::make_unique<CZR_PleaseWaitDialog>(title); };
}

bool Application::event(QEvent* event) {
  if (event->type() == QEvent::ApplicationPaletteChange) {
    SetHintColor();
    ShowFrames();
  }
  return QApplication::event(event);
}

Application::~Application() {
  ZR_SetMainQueue(nullptr);
  ZR_Platform() = {};
}
