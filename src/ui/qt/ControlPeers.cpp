#include "ui/qt/ControlPeers.h"

#include <QAbstractButton>
#include <QAbstractSlider>
#include <QComboBox>
#include <QCursor>
#include <QLineEdit>
#include <QMetaProperty>
#include <QPointer>
#include <QSignalBlocker>
#include <QVariant>
#include <initializer_list>

#include "ui/Control.h"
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
  const QSignalBlocker silent(widget);  // the dialog hears of the user's doings only
  widget->setProperty(name, value);
}

QVariant Get(const QWidget* widget, std::initializer_list<const char*> names) {
  const char* const name = PropertyOf(widget, names);
  return name ? widget->property(name) : QVariant();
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

void ZR_TellOf(QWidget& widget, QObject& listener, const WidgetEvents& events) {
  if (auto* const button = qobject_cast<QAbstractButton*>(&widget))
    QObject::connect(button, &QAbstractButton::clicked, &listener, events.action);
  if (auto* const box = qobject_cast<QComboBox*>(&widget))
    QObject::connect(box, &QComboBox::activated, &listener, events.action);
  if (auto* const slider = qobject_cast<QAbstractSlider*>(&widget))
    QObject::connect(slider, &QAbstractSlider::valueChanged, &listener, events.action);
  if (auto* const edit = qobject_cast<QLineEdit*>(&widget))
    QObject::connect(edit, &QLineEdit::editingFinished, &listener, [edit, editEnd = events.editEnd] {
      if (!edit->isModified()) return;  // also after ZR_FinishEdit
      edit->setModified(false);
      editEnd();
    });
}

bool ZR_FinishEdit(QWidget* widget) {
  auto* const edit = qobject_cast<QLineEdit*>(widget);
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

bool CZRNS_Control_Impl::IsVisible() const { return GetWidget() && GetWidget()->isVisible(); }

void CZRNS_Control_Impl::Enable(bool enabled) {
  if (QWidget* const widget = GetWidget()) widget->setEnabled(enabled);
}

bool CZRNS_Control_Impl::IsEnabled() const { return GetWidget() && GetWidget()->isEnabled(); }

void CZRNS_Control_Impl::SetFocus() {
  if (QWidget* const widget = GetWidget()) widget->setFocus();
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

bool CZRNS_Control_Impl::IsMouseInside() const {
  const QWidget* const widget = GetWidget();
  return widget && widget->rect().contains(widget->mapFromGlobal(QCursor::pos()));
}

void CZRNS_Control_Impl::SetToolTip(std::string_view text) {
  if (QWidget* const widget = GetWidget()) widget->setToolTip(QString::fromUtf8(text.data(), qsizetype(text.size())));
}

void CZRNS_Control_Impl::SetCursor(const CZR_Cursor& cursor) {
  QWidget* const widget = GetWidget();
  if (!widget) return;
  if (!cursor.picture) return widget->unsetCursor();
  widget->setCursor(ZR_LoadCursor(cursor));
}

void CZRNS_Control_Impl::SetText(std::string_view text) {
  Set(GetWidget(), kTexts, QString::fromUtf8(text.data(), qsizetype(text.size())));
}

CZR_String CZRNS_Control_Impl::GetText() const { return Get(GetWidget(), kTexts).toString().toStdString(); }

void CZRNS_Control_Impl::SetValue(long value) { Set(GetWidget(), kValues, int(value)); }

long CZRNS_Control_Impl::GetValue() const { return Get(GetWidget(), kValues).toInt(); }

void CZRNS_Control_Impl::SetRange(long min, long max) {
  Set(GetWidget(), {"minimum"}, int(min));
  Set(GetWidget(), {"maximum"}, int(max));
}
