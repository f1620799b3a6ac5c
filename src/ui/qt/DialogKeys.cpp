#include "ui/qt/DialogKeys.h"

#include <QDialogButtonBox>
#include <QKeyEvent>
#include <QProxyStyle>
#include <QPushButton>
#include <QSplitter>
#include <QTabBar>
#include <algorithm>

namespace {

QWidgetList GetChildrenAsRead(const QWidget& widget) {
  QWidgetList children;
  if (const auto* const splitter = qobject_cast<const QSplitter*>(&widget)) {
    for (int i = 0; i < splitter->count(); ++i) children << splitter->widget(i);
    return children;
  }
  children = widget.findChildren<QWidget*>(Qt::FindDirectChildrenOnly);
  children.removeIf([](const QWidget* child) { return child->isWindow(); });
  std::ranges::stable_partition(children, [](QWidget* child) { return qobject_cast<QTabBar*>(child) != nullptr; });
  return children;
}

void AddTabStops(QWidget& widget, QWidgetList& stops) {
  if ((widget.focusPolicy() & Qt::TabFocus) && !widget.focusProxy()) stops << &widget;
  for (QWidget* const child : GetChildrenAsRead(widget)) AddTabStops(*child, stops);
}

class ReturnKey : public QObject {
 public:
  explicit ReturnKey(QPushButton& button) : QObject(&button), m_button(button) { button.installEventFilter(this); }

 private:
  bool eventFilter(QObject*, QEvent* event) override {
    if (event->type() == QEvent::FocusIn) OnFocus(static_cast<QFocusEvent*>(event)->reason());
    if (event->type() != QEvent::KeyPress || !m_isReachedByKey) return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (key != Qt::Key_Return && key != Qt::Key_Enter) return false;
    m_button.click();  // this may delete the button, and this filter with it
    return true;
  }

  void OnFocus(Qt::FocusReason why) {
    if (why == Qt::ActiveWindowFocusReason) return;  // the window is active again, and its focus is as it was before
    // A dialog that opens pretends a Tab, before anything has the focus.
    m_isReachedByKey = (why == Qt::TabFocusReason || why == Qt::BacktabFocusReason) && m_button.hasFocus();
  }

  QPushButton& m_button;
  bool m_isReachedByKey = false;
};

class OurButtons : public QProxyStyle {
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* more) const override {
    if (hint == SH_DialogButtonLayout) return QDialogButtonBox::GnomeLayout;
    return QProxyStyle::styleHint(hint, option, widget, more);
  }
};

}  // namespace

void ZR_OrderTabs(QWidget& window) {
  QWidgetList stops;
  AddTabStops(window, stops);
  for (qsizetype i = 1; i < stops.size(); ++i) QWidget::setTabOrder(stops[i - 1], stops[i]);
}

void ZR_PlaceFirstFocus(QWidget& window) {
  if (window.focusWidget()) return;
  QWidgetList stops;
  AddTabStops(window, stops);
  std::ranges::stable_partition(stops, [](const QWidget* stop) { return stop->property("firstFocus").toBool(); });
  stops.removeIf([&](const QWidget* stop) { return !stop->isEnabled() || !stop->isVisibleTo(&window); });
  if (stops.empty() || qobject_cast<QPushButton*>(stops.front())) return;  // Qt gives the focus to the default button
  stops.front()->setFocus();
}

void ZR_HearReturn(QPushButton& button) {
  button.setAutoDefault(false);
  new ReturnKey(button);
}

void ZR_ArrangeButtons(QWidget& panel) {
  auto* const box = panel.findChild<QDialogButtonBox*>();
  if (!box) return;  // the desktop draws the panel
  auto* const style = new OurButtons;
  style->setParent(box);
  box->setStyle(style);
  for (QAbstractButton* const button : box->buttons()) button->setIcon({});
}
