// The loader of layouts, and the modal run.
#include <QAbstractButton>
#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QKeyEvent>
#include <QLayout>
#include <QMainWindow>
#include <QPointer>
#include <QPushButton>
#include <QScreen>
#include <QSignalBlocker>
#include <QTabWidget>
#include <QUiLoader>

#include "core/MessageBox.h"
#include "core/resources/Resources.h"
#include "ui/Dialog.h"
#include "ui/qt/CanvasView.h"
#include "ui/qt/ControlPeers.h"
#include "ui/qt/ModalRun.h"
#include "ui/qt/SpinArrows.h"
#include "ui/qt/ThemedIcon.h"
#include "ui/qt/ToolButton.h"

namespace {

// Any widget class of ours in a layout is a self-drawn view.
class LayoutLoader : public QUiLoader {
  QWidget* createWidget(const QString& className, QWidget* parent, const QString& name) override {
    if (className == "CZRNS_Stepper") return new SpinArrows(parent);
    if (className == "CZRNS_VyrnToolNSButton") return new ToolButton(parent);
    if (!className.startsWith("CZRNS_")) return QUiLoader::createWidget(className, parent, name);
    auto* const view = new CanvasView(parent);
    view->setObjectName(name);
    return view;
  }
};

std::unique_ptr<QUiLoader> MakeLoader() {
  // Without this it loads the designer's plugins, and QtQuick with them: 15 ms of the program's start.
  const QStringList plugins = QCoreApplication::libraryPaths();
  QCoreApplication::setLibraryPaths({});
  auto loader = std::make_unique<LayoutLoader>();
  QCoreApplication::setLibraryPaths(plugins);
  return loader;
}

// Not from the numbered texts: their table may be what is missing.
void TellOfBadLayout(const QString& path, const QString& why) {
  CZR_MessageBox box{.flags = ZR_MB_OK | ZR_MB_ICONERROR, .title = "Zandrel"};
  box.text =
      ("This window cannot be opened, because its layout is missing or damaged:\n" + path + "\n" + why).toStdString();
  box.Show();
}

QWidget* LoadLayout(std::string_view layout) {
  CZR_Path found = CZR_Path(layout).SetExtension("ui");  // elsewhere: as given
  ZR_FindNib(layout, found);
  const QString path = QString::fromUtf8(found.GetPath());
  QFile file(path);
  if (!file.open(QIODevice::ReadOnly)) {
    TellOfBadLayout(path, file.errorString());
    return nullptr;
  }
  const std::unique_ptr<QUiLoader> loader = MakeLoader();
  loader->setWorkingDirectory(QFileInfo(path).dir());  // a layout names its icons as "../icons/bold.svg"
  QWidget* const widget = loader->load(&file);
  if (!widget) {
    TellOfBadLayout(path, loader->errorString());
    return nullptr;
  }
  for (auto* const button : widget->findChildren<QAbstractButton*>()) button->setIcon(ZR_MakeThemed(button->icon()));
  if (widget->property("splash").toBool()) widget->setWindowFlags(Qt::SplashScreen);
  return widget;
}

CZR_Rect ToRect(const QRect& rect) { return {rect.x(), rect.y(), rect.x() + rect.width(), rect.y() + rect.height()}; }

}  // namespace

// Hears the widgets for the dialog; gone with it, while the widgets themselves may still be sending.
class CZRNS_Dialog_Impl::Window : public QObject {
 public:
  Window(QWidget* widget, CZR_Dialog& dialog) : m_widget(widget), m_dialog(dialog) {
    widget->installEventFilter(this);
    QObject::connect(widget, &QObject::destroyed, this, [this] { EndRun("not!"_code); });  // with its owner
    Hear(*widget);
    for (QWidget* const child : widget->findChildren<QWidget*>()) Hear(*child);
  }

  ~Window() override {
    EndRun("not!"_code);
    if (!m_widget) return;
    m_widget->hide();
    m_widget->deleteLater();  // we may be inside its own button's signal
  }

  QWidget* Get() const { return m_widget; }

  std::shared_ptr<ModalRun> StartRun() {
    return m_run = std::make_shared<ModalRun>([this] { return m_dialog.OnClose(); });
  }

  void EndRun(Code result) {
    if (m_run) m_run->End(result);
    m_run.reset();
  }

  void SetSilent(bool silent) { m_silent = silent; }
  bool IsSilent() const { return m_silent; }

 private:
  void Hear(QWidget& widget) {
    if (auto* const button = qobject_cast<QPushButton*>(&widget)) button->setAutoDefault(false);
    const Code code = ZR_CodeOf(widget);
    if (code == 0) return;
    ZR_TellOf(widget, *this,
              {.action = [this, code] { m_dialog.m_impl.Send(code); },
               .editEnd =
                   [this, code] {
                     if (!m_silent) m_dialog.OnEdited(code);
                   }});
  }

  bool eventFilter(QObject* watched, QEvent* event) override {
    if (watched != m_widget || m_silent) return false;
    const bool escape = event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape &&
                        !qobject_cast<QMainWindow*>(watched);
    if (m_widget->isWindow() && (event->type() == QEvent::Close || escape)) {
      event->setAccepted(escape);  // the dialog itself decides whether it closes
      m_dialog.OnClose();
      return true;
    }
    if (qobject_cast<QMainWindow*>(watched) && event->type() == QEvent::KeyPress) {
      const int key = static_cast<QKeyEvent*>(event)->key();
      if (key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Escape) m_dialog.OnTypingDone();
    }
    if (event->type() == QEvent::Resize) m_dialog.OnSize(m_widget->width(), m_widget->height());
    return false;
  }

  QPointer<QWidget> m_widget;
  CZR_Dialog& m_dialog;
  std::shared_ptr<ModalRun> m_run;
  bool m_silent = false;  // ended: late events reach nobody
};

CZRNS_Dialog_Impl::CZRNS_Dialog_Impl(CZR_Dialog& dialog) : m_dialog(dialog) {}
CZRNS_Dialog_Impl::~CZRNS_Dialog_Impl() = default;

QWidget* CZRNS_Dialog_Impl::GetWidget() const { return m_window ? m_window->Get() : nullptr; }

bool CZRNS_Dialog_Impl::LoadWindow(std::string_view layout) {
  QWidget* const widget = LoadLayout(layout);
  if (!widget) return false;
  QWidget* const front = ZR_FrontWindow();
  if (front && !qobject_cast<QMainWindow*>(widget)) widget->setParent(front, widget->windowFlags() | Qt::Dialog);
  if (widget->layout()) widget->layout()->activate();  // or every control is 100 x 30 at 0, 0
  m_window = std::make_unique<Window>(widget, m_dialog);
  return true;
}

bool CZRNS_Dialog_Impl::LoadView(std::string_view layout, CZRNS_Dialog_Impl& parent, Code place) {
  QWidget* const room = place ? parent.FindWidget(place) : parent.GetWidget();
  QWidget* const widget = room ? LoadLayout(layout) : nullptr;
  if (!widget) return false;
  widget->setParent(room, Qt::Widget);
  if (auto* const tabs = qobject_cast<QTabWidget*>(room)) {
    const QSignalBlocker silent(tabs);
    tabs->setCurrentIndex(tabs->addTab(widget, widget->windowTitle()));
  } else if (room->layout()) {
    room->layout()->addWidget(widget);
  }
  if (widget->layout()) widget->layout()->activate();
  m_window = std::make_unique<Window>(widget, m_dialog);
  widget->show();
  return true;
}

Code CZRNS_Dialog_Impl::RunModal(CZRNS_Dialog_Impl& dialog, std::chrono::milliseconds delay) {
  const std::shared_ptr<ModalRun> run = dialog.m_window->StartRun();
  return run->Run(delay, [&dialog] {
    dialog.GetWidget()->setWindowModality(Qt::ApplicationModal);
    dialog.GetWidget()->show();
  });
}

void CZRNS_Dialog_Impl::End(Code result) {
  if (!m_window) return;
  m_window->SetSilent(true);
  Show(false);
  m_window->EndRun(result);
}

QWidget* CZRNS_Dialog_Impl::FindWidget(Code code) const {
  if (!GetWidget()) return nullptr;
  for (QWidget* const child : GetWidget()->findChildren<QWidget*>())
    if (ZR_CodeOf(*child) == code) return child;
  return nullptr;
}

void CZRNS_Dialog_Impl::Show(bool shown) {
  QWidget* const widget = GetWidget();
  if (!widget) return;
  if (shown) m_window->SetSilent(false);  // a window that was closed may come back
  widget->setVisible(shown);
}

bool CZRNS_Dialog_Impl::IsVisible() const { return GetWidget() && GetWidget()->isVisible(); }

void CZRNS_Dialog_Impl::BringToFront() {
  if (!GetWidget()) return;
  GetWidget()->window()->raise();
  GetWidget()->window()->activateWindow();
}

void CZRNS_Dialog_Impl::SetTitle(std::string_view title) {
  if (GetWidget()) GetWidget()->setWindowTitle(QString::fromUtf8(title));
}

void CZRNS_Dialog_Impl::Enable(bool enabled) {
  if (GetWidget()) GetWidget()->setEnabled(enabled);
}

CZR_Rect CZRNS_Dialog_Impl::GetFrame() const { return GetWidget() ? ToRect(GetWidget()->geometry()) : CZR_Rect(); }

CZR_Rect CZRNS_Dialog_Impl::GetNormalFrame() const {
  if (!GetWidget()) return {};
  return ToRect(IsMaximised() ? GetWidget()->normalGeometry() : GetWidget()->geometry());
}

CZR_Rect CZRNS_Dialog_Impl::GetScreen() const {
  return GetWidget() ? ToRect(GetWidget()->screen()->availableGeometry()) : CZR_Rect();
}

void CZRNS_Dialog_Impl::Maximise(bool maximised) {
  if (!GetWidget() || maximised == IsMaximised()) return;
  GetWidget()->setWindowState(GetWidget()->windowState() ^ Qt::WindowMaximized);
}

bool CZRNS_Dialog_Impl::IsMaximised() const { return GetWidget() && GetWidget()->isMaximized(); }

void CZRNS_Dialog_Impl::SetFrame(const CZR_Rect& frame) {
  if (GetWidget()) GetWidget()->setGeometry(int(frame.left), int(frame.top), int(frame.Width()), int(frame.Height()));
}

void CZRNS_Dialog_Impl::FinishEdit() {
  if (GetWidget()) ZR_FinishEdit(GetWidget()->window()->focusWidget());
}

void CZRNS_Dialog_Impl::Send(Code command) {
  const QPointer<Window> window(m_window.get());
  if (!window || window->IsSilent()) return;
  FinishEdit();
  if (window && !window->IsSilent()) m_dialog.OnAction(command);  // the value may have closed the dialog
}
