#include "ui/qt/ControlPeers.h"

#include <QAbstractButton>
#include <QAbstractSlider>
#include <QApplication>
#include <QButtonGroup>
#include <QComboBox>
#include <QElapsedTimer>
#include <QEvent>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMetaProperty>
#include <QPlainTextEdit>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QShortcut>
#include <QSignalBlocker>
#include <QSlider>
#include <QSplitter>
#include <QTabWidget>
#include <QTimer>
#include <QToolTip>
#include <QVariant>
#include <algorithm>
#include <climits>
#include <initializer_list>

#include "ui/controls/Control.h"
#include "ui/qt/CanvasView.h"

namespace {

// The kinds of widgets name the same thing differently.
constexpr std::initializer_list<const char*> kTexts = {"plainText", "text", "title", "currentText"};
constexpr std::initializer_list<const char*> kValues = {"checked", "value", "currentIndex"};

const char* PropertyOf(const QWidget* widget, std::initializer_list<const char*> names) {
  if (!widget) return nullptr;
  for (const char* const name : names)
    if (widget->metaObject()->indexOfProperty(name) >= 0) return name;
  return nullptr;
}

void Set(QWidget* widget, std::initializer_list<const char*> names, const QVariant& value) {
  const char* const name = PropertyOf(widget, names);
  if (!name) return;
  const QSignalBlocker silent(widget);  // the dialog is told only of what the user changes
  widget->setProperty(name, value);
}

QVariant Get(const QWidget* widget, std::initializer_list<const char*> names) {
  const char* const name = PropertyOf(widget, names);
  return name ? widget->property(name) : QVariant();
}

// A plain widget may stand for the checkable buttons in it: its value is the position of the one that is down.
QList<QAbstractButton*> SegmentsOf(const QWidget* widget) {
  if (!widget || widget->metaObject() != &QWidget::staticMetaObject) return {};
  QList<QAbstractButton*> buttons = widget->findChildren<QAbstractButton*>(Qt::FindDirectChildrenOnly);
  buttons.removeIf([](const QAbstractButton* button) { return !button->isCheckable() || ZR_CodeOf(*button) != 0; });
  return buttons;
}

int ToInt(long value) { return int(std::clamp<long>(value, INT_MIN, INT_MAX)); }

// Releases a pressed button. Of buttons that exclude each other, Qt would keep it pressed.
void Release(QAbstractButton& button) {
  const QSignalBlocker silent(&button);
  QButtonGroup* const group = button.group();
  const bool wasExclusive = group ? group->exclusive() : button.autoExclusive();
  const auto setExclusive = [&](bool is) {
    if (group)
      group->setExclusive(is);
    else
      button.setAutoExclusive(is);
  };
  setExclusive(false);
  button.setChecked(false);
  setExclusive(wasExclusive);
}

void SelectSegment(const QList<QAbstractButton*>& segments, long index) {
  for (int i = 0; i < segments.size(); ++i) {
    segments[i]->setAutoExclusive(true);
    if (i == index)
      Set(segments[i], kValues, true);
    else
      Release(*segments[i]);
  }
}

// A splitter's value is the size of its first area.
void SetFirstSize(QSplitter& splitter, long size) {
  QList<int> sizes = splitter.sizes();
  if (sizes.size() < 2) return;
  sizes[1] += sizes[0] - int(size);
  sizes[0] = int(size);
  const QSignalBlocker silent(&splitter);
  splitter.setSizes(sizes);
}

void LimitFirstSize(const QSplitter& splitter, long min, long max) {
  QWidget* const first = splitter.widget(0);
  if (!first) return;
  const bool across = splitter.orientation() == Qt::Horizontal;
  if (across) {
    first->setMinimumWidth(int(min));
    first->setMaximumWidth(int(max));
  } else {
    first->setMinimumHeight(int(min));
    first->setMaximumHeight(int(max));
  }
}

constexpr int kLineFrame = 8;

// Scrolls to the start: of a number that is too long for its box, the first digits matter.
void ShowBeginning(QLineEdit& edit) {
  const int room = edit.contentsRect().marginsRemoved(edit.textMargins()).width() - kLineFrame;
  if (edit.fontMetrics().horizontalAdvance(edit.text()) <= room) return;
  const int length = int(edit.text().size());
  if (!edit.hasFocus()) edit.setCursorPosition(0);
  if (edit.hasFocus() && edit.selectedText().size() == length) edit.setSelection(length, -length);
}

// Selects the whole number after a double click: to Qt, "3.485" is two words.
void SelectWholeNumber(QLineEdit& edit) {
  static const QRegularExpression kNumber("^[-+]?[0-9]*[.,]?[0-9]+(?![0-9.,])");
  const QRegularExpressionMatch number = kNumber.match(edit.text());
  if (number.hasMatch() && edit.hasSelectedText() && edit.selectionStart() < number.capturedEnd())
    edit.setSelection(0, int(number.capturedEnd()));
}

// Whether a key in a text box is the main window's: Ctrl+Z if the box has no typing to take back, and Ctrl+E, K and U
// if they are commands. Qt's own use of those, to go to the end of a line or delete it, is hardly known.
bool IsForOthers(const QLineEdit& edit, const QKeyEvent& key) {
  const bool isLetter = key.modifiers() == Qt::ControlModifier && key.key() >= Qt::Key_A && key.key() <= Qt::Key_Z;
  return (key.matches(QKeySequence::Undo) && !edit.isUndoAvailable()) ||
         (key.matches(QKeySequence::Redo) && !edit.isRedoAvailable()) ||
         (isLetter && (key.matches(QKeySequence::MoveToEndOfLine) || key.matches(QKeySequence::DeleteEndOfLine) ||
                       key.matches(QKeySequence::DeleteCompleteLine)));
}

class LineGuard : public QObject {
 public:
  explicit LineGuard(QLineEdit& edit) : QObject(&edit) { edit.installEventFilter(this); }
  bool eventFilter(QObject* watched, QEvent* event) override {
    auto* const edit = static_cast<QLineEdit*>(watched);
    if (event->type() == QEvent::FocusOut || event->type() == QEvent::FocusIn)  // once Qt has selected it all, or none
      QTimer::singleShot(0, edit, [edit] { ShowBeginning(*edit); });
    if (event->type() == QEvent::MouseButtonDblClick)  // once Qt has selected a word
      QTimer::singleShot(0, edit, [edit] { SelectWholeNumber(*edit); });
    return event->type() == QEvent::ShortcutOverride && IsForOthers(*edit, *static_cast<QKeyEvent*>(event));
  }
};

// Turning the wheel over a window must not change what it happens to meet.
class WheelGuard : public QObject {
 public:
  explicit WheelGuard(QWidget& widget) : QObject(&widget) {
    if (widget.focusPolicy() == Qt::WheelFocus) widget.setFocusPolicy(Qt::StrongFocus);
    widget.installEventFilter(this);
  }

 private:
  bool eventFilter(QObject* watched, QEvent* event) override {
    if (event->type() != QEvent::Wheel || static_cast<QWidget*>(watched)->hasFocus()) return false;
    event->ignore();  // a view around the widget may scroll instead
    return true;
  }
};

// Keeps the focus in a closed list while somebody chooses by typing a name, though the choice may move the focus.
class ListKeys : public QObject {
 public:
  explicit ListKeys(QComboBox& box) : QObject(&box), m_box(&box) { box.installEventFilter(this); }

  void Choose(const std::function<void()>& tell) const {
    const QPointer<QComboBox> typedInto = m_isKey && !m_box->isEditable() ? m_box : nullptr;
    tell();
    if (typedInto && typedInto->isVisible()) typedInto->setFocus();
  }

 private:
  bool eventFilter(QObject*, QEvent* event) override {
    m_isKey = event->type() == QEvent::KeyPress;  // an open list takes the focus, and has keys of its own
    if (!m_isKey || m_box->isEditable()) return false;
    auto& key = *static_cast<QKeyEvent*>(event);
    const bool isLetter = !key.text().isEmpty() && key.text()[0].isPrint();
    // A letter with Alt is meant for a button. Here it would choose another item, a material for instance.
    if (isLetter && key.modifiers().testFlag(Qt::AltModifier)) {
      key.ignore();
      return true;
    }
    return isLetter && GoesOnWithName(key);
  }

  // A space opens the list, but within a name that is being typed it belongs to that.
  bool GoesOnWithName(const QKeyEvent& key) {
    const bool isTyping = m_lastLetter.isValid() && !m_lastLetter.hasExpired(QApplication::keyboardInputInterval());
    if (key.key() == Qt::Key_Space && !isTyping) return false;
    m_lastLetter.start();
    if (key.key() != Qt::Key_Space) return false;
    QKeyEvent letter(QEvent::KeyPress, Qt::Key_unknown, key.modifiers(), key.text());
    QApplication::sendEvent(m_box, &letter);
    return true;
  }

  QComboBox* const m_box;
  bool m_isKey = false;
  QElapsedTimer m_lastLetter{};
};

// Qt's own keys fail while a drop list has the focus, or a control outside the pages.
void TurnPagesByKeys(QTabWidget& tabs, QObject& owner) {
  for (const auto& [keys, step] : {std::pair(Qt::CTRL | Qt::Key_Tab, 1), {Qt::CTRL | Qt::SHIFT | Qt::Key_Tab, -1}}) {
    auto* const shortcut = new QShortcut(QKeySequence(keys), &tabs);
    QObject::connect(shortcut, &QShortcut::activated, &owner, [&tabs, by = step] {
      if (tabs.count() > 1) tabs.setCurrentIndex((tabs.currentIndex() + tabs.count() + by) % tabs.count());
    });
  }
}

bool HasShortcutInText(const QWidget* widget) {
  return qobject_cast<const QAbstractButton*>(widget) || qobject_cast<const QGroupBox*>(widget);
}

QRect ToQt(const CZR_Rect& rect) { return {int(rect.left), int(rect.top), int(rect.Width()), int(rect.Height())}; }

CZR_Rect FromQt(const QRect& rect) { return {rect.x(), rect.y(), rect.x() + rect.width(), rect.y() + rect.height()}; }

}  // namespace

Code ZR_CodeOf(const QWidget& widget) {
  const QByteArray text = widget.property("code").toByteArray().leftJustified(4, ' ');
  if (text.isEmpty() || text == "    ") return 0;
  Code code = 0;
  for (int i = 0; i < 4; ++i) code = code << 8 | static_cast<unsigned char>(text[i]);
  return code;
}

// Widens a line for the longest text that its layout names, in any font.
static void MakeRoomForLongest(QLineEdit& edit) {
  const QString longest = edit.property("longest").toString();
  const int room = edit.fontMetrics().horizontalAdvance(longest) + 2 * kLineFrame;
  if (!longest.isEmpty()) edit.setMinimumWidth(std::max(edit.minimumWidth(), room));
}

// Also gives the widget what Qt's own ones lack. What is made with `new` here belongs to the widget, and goes with it.
void ZR_ConnectEvents(QWidget& widget, QObject& listener, const WidgetEvents& events) {
  if (auto* const button = qobject_cast<QAbstractButton*>(&widget))
    QObject::connect(button, &QAbstractButton::clicked, &listener, events.action);
  if (auto* const box = qobject_cast<QComboBox*>(&widget)) {
    const auto* const keys = new ListKeys(*box);
    QObject::connect(box, &QComboBox::activated, &listener, [keys, tell = events.action] { keys->Choose(tell); });
    box->setInsertPolicy(QComboBox::NoInsert);
    new WheelGuard(*box);
  }
  if (auto* const slider = qobject_cast<QAbstractSlider*>(&widget))
    QObject::connect(slider, &QAbstractSlider::valueChanged, &listener, events.action);
  if (auto* const slider = qobject_cast<QSlider*>(&widget)) {
    new WheelGuard(*slider);
    if (slider->property("tellsRelease").toBool())
      QObject::connect(slider, &QSlider::sliderReleased, &listener, events.action);
  }
  if (auto* const tabs = qobject_cast<QTabWidget*>(&widget)) {
    QObject::connect(tabs, &QTabWidget::currentChanged, &listener, events.action);
    TurnPagesByKeys(*tabs, listener);
  }
  if (auto* const splitter = qobject_cast<QSplitter*>(&widget))
    QObject::connect(splitter, &QSplitter::splitterMoved, &listener, events.action);
  if (auto* const label = qobject_cast<QLabel*>(&widget))
    QObject::connect(label, &QLabel::linkActivated, &listener, events.action);
  for (QAbstractButton* const segment : SegmentsOf(&widget))
    QObject::connect(segment, &QAbstractButton::clicked, &listener, events.action);
  // In a text of several lines, each letter counts: Return begins a new line there, and does not complete the text.
  if (auto* const lines = qobject_cast<QPlainTextEdit*>(&widget))
    QObject::connect(lines, &QPlainTextEdit::textChanged, &listener, events.editEnd);
  if (auto* const edit = qobject_cast<QLineEdit*>(&widget)) {
    new LineGuard(*edit);
    MakeRoomForLongest(*edit);
  }
  if (QLineEdit* const edit = ZR_LineOf(&widget))
    QObject::connect(edit, &QLineEdit::editingFinished, &listener, [edit, editEnd = events.editEnd] {
      if (!edit->isModified()) return;  // also after ZR_FinishEdit
      edit->setModified(false);
      editEnd();
    });
}

QString ZR_WithoutMarks(QString title) { return title.replace("&&", "\x1").remove('&').replace('\x1', '&'); }

QLineEdit* ZR_LineOf(QWidget* widget) {
  if (auto* const box = qobject_cast<QComboBox*>(widget)) return box->lineEdit();
  return qobject_cast<QLineEdit*>(widget);
}

bool ZR_FinishEdit(QWidget* widget) {
  QLineEdit* const edit = ZR_LineOf(widget);
  if (!edit || !edit->isModified()) return false;
  emit edit->editingFinished();
  return true;
}

CZRNS_Control_Impl::CZRNS_Control_Impl() : m_widget(std::make_unique<QPointer<QWidget>>()) {}
CZRNS_Control_Impl::~CZRNS_Control_Impl() { Detach(); }

void CZRNS_Control_Impl::Attach(QWidget* widget, CZR_Control& control) {
  Detach();
  *m_widget = widget;
  if (auto* const view = dynamic_cast<CanvasView*>(widget)) view->SetClient(dynamic_cast<ViewClient*>(&control));
}

void CZRNS_Control_Impl::Detach() {
  if (auto* const view = dynamic_cast<CanvasView*>(GetWidget())) view->SetClient(nullptr);
  m_widget->clear();
}

QWidget* CZRNS_Control_Impl::GetWidget() const { return m_widget->data(); }

void CZRNS_Control_Impl::Show(bool shown) {
  if (QWidget* const widget = GetWidget()) widget->setVisible(shown);
}

bool CZRNS_Control_Impl::IsVisible() const {
  const QWidget* const widget = GetWidget();
  // Until its window is shown, every widget is hidden, but not by anybody's wish.
  return widget && !(widget->isHidden() && widget->testAttribute(Qt::WA_WState_ExplicitShowHide));
}

void CZRNS_Control_Impl::Enable(bool enabled) {
  if (QWidget* const widget = GetWidget()) widget->setEnabled(enabled);
}

bool CZRNS_Control_Impl::IsEnabled() const { return GetWidget() && GetWidget()->isEnabled(); }

void CZRNS_Control_Impl::SetFocus() {
  if (QWidget* const widget = GetWidget()) widget->setFocus();
}

void CZRNS_Control_Impl::MakeDefault() {
  if (auto* const button = qobject_cast<QPushButton*>(GetWidget())) button->setDefault(true);
}

void CZRNS_Control_Impl::Redraw() {
  if (QWidget* const widget = GetWidget()) widget->update();
}

void CZRNS_Control_Impl::Redraw(const CZR_Rect& dirty) {
  if (QWidget* const widget = GetWidget()) widget->update(ToQt(dirty));
}

CZR_Rect CZRNS_Control_Impl::GetFrame() const { return GetWidget() ? FromQt(GetWidget()->geometry()) : CZR_Rect{}; }

void CZRNS_Control_Impl::SetFrame(const CZR_Rect& frame) {
  if (QWidget* const widget = GetWidget()) widget->setGeometry(ToQt(frame));
}

CZR_Rect CZRNS_Control_Impl::GetScreenRect() const {
  const QWidget* const widget = GetWidget();
  return widget ? FromQt({widget->mapToGlobal(QPoint()), widget->size()}) : CZR_Rect{};
}

void CZRNS_Control_Impl::SetToolTip(std::string_view text) {
  QWidget* const widget = GetWidget();
  const QString tip = QString::fromUtf8(text.data(), qsizetype(text.size()));
  if (!widget || widget->toolTip() == tip) return;
  widget->setToolTip(tip);
  if (widget->underMouse()) QToolTip::hideText();  // the pointer has left what it told of
}

void CZRNS_Control_Impl::SetCursor(const CZR_Cursor& cursor) {
  QWidget* const widget = GetWidget();
  if (!widget) return;
  if (!cursor.picture) return widget->unsetCursor();
  widget->setCursor(ZR_LoadCursor(cursor));
}

bool CZRNS_Control_Impl::StartDrag(const DragContent& content) {
  auto* const view = dynamic_cast<CanvasView*>(GetWidget());
  return view && view->StartDrag(content);
}

void CZRNS_Control_Impl::SetText(std::string_view text) {
  QString shown = QString::fromUtf8(text.data(), qsizetype(text.size()));
  if (HasShortcutInText(GetWidget())) shown.replace('&', "&&");
  if (auto* const label = qobject_cast<QLabel*>(GetWidget()))
    label->setTextFormat(Qt::PlainText);  // names of files may look like HTML
  Set(GetWidget(), kTexts, shown);
  if (auto* const edit = qobject_cast<QLineEdit*>(GetWidget())) ShowBeginning(*edit);
}

CZR_String CZRNS_Control_Impl::GetText() const {
  const QString text = Get(GetWidget(), kTexts).toString();
  return (HasShortcutInText(GetWidget()) ? ZR_WithoutMarks(text) : text).toStdString();
}

void CZRNS_Control_Impl::SetValue(long value) {
  if (auto* const splitter = qobject_cast<QSplitter*>(GetWidget())) return SetFirstSize(*splitter, value);
  if (const auto segments = SegmentsOf(GetWidget()); !segments.isEmpty()) return SelectSegment(segments, value);
  if (auto* const button = qobject_cast<QAbstractButton*>(GetWidget()); button && !value) return Release(*button);
  Set(GetWidget(), kValues, ToInt(value));
}

long CZRNS_Control_Impl::GetValue() const {
  if (const auto* const splitter = qobject_cast<QSplitter*>(GetWidget())) return splitter->sizes().value(0);
  const auto segments = SegmentsOf(GetWidget());
  for (int i = 0; i < segments.size(); ++i)
    if (segments[i]->isChecked()) return i;
  return segments.isEmpty() ? Get(GetWidget(), kValues).toInt() : -1;
}

void CZRNS_Control_Impl::SetRange(long min, long max) {
  if (const auto* const splitter = qobject_cast<QSplitter*>(GetWidget())) return LimitFirstSize(*splitter, min, max);
  Set(GetWidget(), {"minimum"}, ToInt(min));
  Set(GetWidget(), {"maximum"}, ToInt(max));
}
