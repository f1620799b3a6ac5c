// The loader of layouts, and the modal run.
#include <QAbstractButton>
#include <QCoreApplication>
#include <QFile>
#include <QKeyEvent>
#include <QLabel>
#include <QLayout>
#include <QLineEdit>
#include <QMainWindow>
#include <QPointer>
#include <QPushButton>
#include <QScreen>
#include <QSignalBlocker>
#include <QTabWidget>
#include <QUiLoader>
#include <algorithm>
#include <map>
#include <optional>
#include <vector>

#include "core/MessageBox.h"
#include "core/resources/Resources.h"
#include "ui/Dialog.h"
#include "ui/qt/CanvasView.h"
#include "ui/qt/ControlPeers.h"
#include "ui/qt/DialogKeys.h"
#include "ui/qt/Hairline.h"
#include "ui/qt/ModalRun.h"
#include "ui/qt/Notice.h"
#include "ui/qt/SmallScreen.h"
#include "ui/qt/SpinArrows.h"
#include "ui/qt/ThemedIcon.h"
#include "ui/qt/ToolButton.h"

namespace {

// Any widget class of ours in a layout is a self-drawn view.
class LayoutLoader : public QUiLoader {
  QWidget* createWidget(const QString& className, QWidget* parent, const QString& name) override {
    if (className == "CZRNS_Stepper") return new SpinArrows(parent);
    if (className == "CZRNS_Hairline") return new Hairline(parent);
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

// Widens labels for large letters. Those that have one width in their layout, as they stand above one another, keep
// one.
void WidenLabels(const QWidget& window) {
  std::map<int, std::vector<QLabel*>> columns;
  for (auto* const label : window.findChildren<QLabel*>())
    if (label->buddy() && label->minimumWidth() > 0) columns[label->minimumWidth()].push_back(label);
  for (const auto& [width, labels] : columns) {
    int widest = width;
    for (const QLabel* const label : labels) widest = std::max(widest, label->sizeHint().width());
    for (QLabel* const label : labels) label->setMinimumWidth(widest);
  }
}

// Widens, for large letters, what the layout limits to a width. With more than kMost it would take the room of others.
void WidenForLetters(const QWidget& layout) {
  constexpr double kUsualHeight = 16, kMost = 1.3;
  const double factor = std::clamp(layout.fontMetrics().height() / kUsualHeight, 1.0, kMost);
  for (auto* const held : layout.findChildren<QWidget*>()) {
    if (!held->property("growsWithLetters").toBool()) continue;
    held->setMaximumWidth(int(held->maximumWidth() * factor));
    held->resize(held->maximumWidth(), held->height());
  }
}

// Moves spin arrows into the text box that the layout names for them.
void PutArrowsIntoBoxes(const QWidget& layout) {
  for (auto* const each : layout.findChildren<QAbstractSlider*>()) {
    auto* const arrows = dynamic_cast<SpinArrows*>(each);
    const QString box = each->property("insideOf").toString();
    if (arrows && !box.isEmpty()) arrows->LiveIn(*layout.findChild<QLineEdit*>(box));
  }
}

// Widgets that the layout marks keep their room while they are hidden, so that nothing below them moves.
void KeepPlaces(const QWidget& layout) {
  for (auto* const each : layout.findChildren<QWidget*>()) {
    if (!each->property("keepsPlace").toBool()) continue;
    QSizePolicy policy = each->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    each->setSizePolicy(policy);
  }
}

QWidget* LoadLayout(std::string_view layout) {
  CZR_Path found = CZR_Path(layout).SetExtension("ui");  // stays so if the layout is not in res/: it has its own path
  ZR_FindNib(layout, found);
  const QString path = QString::fromUtf8(found.GetPath());
  QFile file(path);
  if (!file.open(QIODevice::ReadOnly)) {
    TellOfBadLayout(path, file.errorString());
    return nullptr;
  }
  const std::unique_ptr<QUiLoader> loader = MakeLoader();
  QWidget* const widget = loader->load(&file);
  if (!widget) {
    TellOfBadLayout(path, loader->errorString());
    return nullptr;
  }
  for (auto* const button : widget->findChildren<QAbstractButton*>())  // a layout names its icons as "bold.svg"
    button->setIcon(ZR_LoadIcon(button->property("drawing").toString().toStdString()));
  PutArrowsIntoBoxes(*widget);
  KeepPlaces(*widget);
  WidenForLetters(*widget);
  // The menus' keys work in a floating window.
  if (widget->property("floating").toBool()) widget->setWindowFlags(Qt::Tool);
  if (widget->property("splash").toBool()) widget->setWindowFlags(Qt::SplashScreen);
  return widget;
}

constexpr char kHasPanes[] = "hasPanes";  // a window's property

// Lays a window out again with the panes that were added to it after it was loaded: it would be centred by its size
// without them.
void LayOutAnew(QWidget& widget) {
  for (QWidget* const child : widget.findChildren<QWidget*>(Qt::FindDirectChildrenOnly)) {
    if (!child->isWindow()) LayOutAnew(*child);
  }
  if (QLayout* const layout = widget.layout()) {
    layout->invalidate();
    layout->activate();
  }
  widget.updateGeometry();
}

QPointer<QWidget> g_mainWindow;  // from its layout's loading until its dialog goes

CZR_Rect ToRect(const QRect& rect) { return {rect.x(), rect.y(), rect.x() + rect.width(), rect.y() + rect.height()}; }

}  // namespace

// Passes the widgets' events on to the dialog. It is deleted with the dialog, after which widgets may still send some.
class CZRNS_Dialog_Impl::Window : public QObject {
 public:
  Window(QWidget* widget, CZR_Dialog& dialog) : m_widget(widget), m_dialog(dialog) {
    widget->installEventFilter(this);
    // Qt deletes the widget together with its owner.
    QObject::connect(widget, &QObject::destroyed, this, [this] { EndRun(Answer::kCancel); });
    Hear(*widget);
    for (QWidget* const child : widget->findChildren<QWidget*>()) Hear(*child);
  }

  ~Window() override {
    EndRun(Answer::kCancel);
    if (!m_widget) return;
    if (g_mainWindow == m_widget) g_mainWindow.clear();
    m_result = Answer::kCancel;  // hiding the window ends what is being typed, but the dialog must hear nothing more
    m_widget->hide();
    m_widget->deleteLater();  // we may be inside its own button's signal
  }

  QWidget* Get() const { return m_widget; }

  std::shared_ptr<ModalRun> StartRun() {
    m_run = std::make_shared<ModalRun>([this] { return m_dialog.OnClose(); });
    return m_run;
  }

  void EndRun(Code result) {
    if (m_run) m_run->End(result);
    m_run.reset();
  }

  void SetResult(std::optional<Code> result) { m_result = result; }
  std::optional<Code> GetResult() const { return m_result; }

  QWidget* FindOwn(Code code) const {
    const auto found = m_own.find(code);
    return found == m_own.end() ? nullptr : found->second.data();
  }

  void FinishSetUp() {
    m_isSetUp = true;
    if (m_wasResized && m_widget && !m_result) m_dialog.OnSize(m_widget->width(), m_widget->height());
  }

 private:
  void Hear(QWidget& widget) {
    if (auto* const button = qobject_cast<QPushButton*>(&widget)) ZR_HearReturn(*button);
    const Code code = ZR_CodeOf(widget);
    if (code == 0) return;
    m_own.emplace(code, &widget);
    ZR_ConnectEvents(widget, *this,
                     {.action = [this, code] { m_dialog.m_impl.Send(code); },
                      .editEnd =
                          [this, code] {
                            if (!m_result) m_dialog.OnEdited(code);
                          }});
  }

  // A dialog in which controls came into sight may have grown off the screen.
  void FitSoon() {
    if (m_willFit || m_widget == g_mainWindow || !m_widget->isVisible()) return;
    m_willFit = true;
    const auto fit = [this] {
      m_willFit = false;
      if (m_widget) ZR_FitOntoScreen(*m_widget);
    };
    QMetaObject::invokeMethod(this, fit, Qt::QueuedConnection);
  }

  bool eventFilter(QObject* watched, QEvent* event) override {
    if (watched != m_widget || m_result) return false;
    const bool isMainWindow = qobject_cast<QMainWindow*>(watched);
    const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent*>(event)->key() : 0;
    const bool isEscape = key == Qt::Key_Escape && !isMainWindow;
    if (m_widget->isWindow() && (event->type() == QEvent::Close || isEscape)) {
      event->setAccepted(isEscape);  // the dialog itself decides whether it closes
      m_dialog.OnClose();
      return true;
    }
    if (isMainWindow && (key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Escape))
      m_dialog.OnTypingDone();
    if (event->type() == QEvent::LayoutRequest) FitSoon();
    if (event->type() != QEvent::Resize) return false;
    m_wasResized = true;
    if (m_isSetUp) m_dialog.OnSize(m_widget->width(), m_widget->height());
    return false;
  }

  QPointer<QWidget> m_widget;
  CZR_Dialog& m_dialog;
  std::shared_ptr<ModalRun> m_run;
  std::map<Code, QPointer<QWidget>> m_own;  // the layout's own widgets, before any pane is in it
  std::optional<Code> m_result;             // set once the dialog has ended: later events are dropped
  bool m_isSetUp = false, m_wasResized = false, m_willFit = false;
};

CZRNS_Dialog_Impl::CZRNS_Dialog_Impl(CZR_Dialog& dialog) : m_dialog(dialog) {}
CZRNS_Dialog_Impl::~CZRNS_Dialog_Impl() = default;

QWidget* CZRNS_Dialog_Impl::GetWidget() const { return m_window ? m_window->Get() : nullptr; }

bool CZRNS_Dialog_Impl::LoadWindow(std::string_view layout, WindowKind kind) {
  QWidget* const widget = LoadLayout(layout);
  if (!widget) return false;
  m_window.reset();  // an earlier window must not become the owner
  if (qobject_cast<QMainWindow*>(widget))
    g_mainWindow = widget;
  else if (QWidget* const owner = kind == WindowKind::Modal ? ZR_FrontWindow() : g_mainWindow.data())
    widget->setParent(owner, widget->windowFlags() | Qt::Dialog);
  if (widget->layout()) widget->layout()->activate();  // or every control is 100 x 30 at 0, 0
  m_window = std::make_unique<Window>(widget, m_dialog);
  return true;
}

bool CZRNS_Dialog_Impl::LoadView(std::string_view layout, CZRNS_Dialog_Impl& parent, Code place) {
  QWidget* const room = place ? parent.FindOwnWidget(place) : parent.GetWidget();
  QWidget* const widget = room ? LoadLayout(layout) : nullptr;
  if (!widget) return false;
  widget->setParent(room, Qt::Widget);
  room->window()->setProperty(kHasPanes, true);
  if (auto* const tabs = qobject_cast<QTabWidget*>(room)) {
    const QSignalBlocker silent(tabs);
    tabs->setCurrentIndex(tabs->addTab(widget, widget->windowTitle()));
    tabs->updateGeometry();  // hidden pages do not: the window would be centred empty, then grow off the screen
  } else if (room->layout()) {
    room->layout()->addWidget(widget);
  }
  if (widget->layout()) widget->layout()->activate();
  m_window = std::make_unique<Window>(widget, m_dialog);
  widget->show();
  QWidget& window = *room->window();
  // The order in which Tab reaches the controls; a hidden window gets it when it is shown. In the main window, the mat
  // takes Tab.
  if (window.isVisible() && &window != g_mainWindow) ZR_OrderTabs(window);
  return true;
}

void CZRNS_Dialog_Impl::FinishSetUp() { m_window->FinishSetUp(); }

Code CZRNS_Dialog_Impl::RunModal(CZRNS_Dialog_Impl& dialog, std::chrono::milliseconds delay) {
  if (const std::optional<Code> result = dialog.m_window->GetResult()) return *result;
  const std::shared_ptr<ModalRun> run = dialog.m_window->StartRun();
  return run->Run(delay, [&dialog] {
    QWidget& window = *dialog.GetWidget();
    WidenLabels(window);
    if (window.property(kHasPanes).toBool()) {
      ZR_OrderTabs(window);
      LayOutAnew(window);
    }
    ZR_FitOntoScreen(window);
    ZR_PlaceFirstFocus(window);
    window.setWindowModality(Qt::ApplicationModal);
    window.show();
  });
}

void CZRNS_Dialog_Impl::End(Code result) {
  if (!m_window) return;
  m_window->SetResult(result);
  Show(false);
  m_window->EndRun(result);
}

bool CZRNS_Dialog_Impl::HasEnded() const { return m_window && m_window->GetResult(); }

QWidget* CZRNS_Dialog_Impl::FindOwnWidget(Code code) const { return m_window ? m_window->FindOwn(code) : nullptr; }

QWidget* CZRNS_Dialog_Impl::FindWidget(Code code) const {
  if (!GetWidget()) return nullptr;
  if (QWidget* const own = FindOwnWidget(code)) return own;
  for (QWidget* const child : GetWidget()->findChildren<QWidget*>())
    if (ZR_CodeOf(*child) == code) return child;
  return nullptr;
}

void CZRNS_Dialog_Impl::Show(bool shown) {
  QWidget* const widget = GetWidget();
  if (!widget) return;
  if (shown) m_window->SetResult(std::nullopt);  // a window that was closed may come back
  if (shown && widget->isWindow() && widget != g_mainWindow && widget->property(kHasPanes).toBool())
    ZR_OrderTabs(*widget);
  if (shown && widget->isWindow() && widget != g_mainWindow) ZR_FitOntoScreen(*widget);
  widget->setVisible(shown);
}

bool CZRNS_Dialog_Impl::IsVisible() const { return GetWidget() && GetWidget()->isVisible(); }

void CZRNS_Dialog_Impl::BringToFront() {
  if (!GetWidget()) return;
  GetWidget()->window()->raise();
  GetWidget()->window()->activateWindow();
}

void CZRNS_Dialog_Impl::SetTitle(std::string_view title) {
  QWidget* const widget = GetWidget();
  if (!widget) return;
  widget->setWindowTitle(QString::fromUtf8(title));
  QWidget* const pages = widget->isWindow() ? nullptr : widget->parentWidget();
  if (auto* const tabs = pages ? qobject_cast<QTabWidget*>(pages->parentWidget()) : nullptr)
    tabs->setTabText(tabs->indexOf(widget), widget->windowTitle());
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
  if (!window || HasEnded()) return;
  FinishEdit();
  if (!window || HasEnded()) return;  // the value may have closed the dialog
  const auto* const button = qobject_cast<const QPushButton*>(FindOwnWidget(command));
  if (button && button->isDefault() && ZR_TakeRefusal(*button->window())) return;
  m_dialog.OnAction(command);
}
