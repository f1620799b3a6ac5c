// Menus over Qt's. Menu bars and menus are both widgets that hold actions; an action's data is its command.
#include <QAbstractEventDispatcher>
#include <QAction>
#include <QActionGroup>
#include <QApplication>
#include <QCursor>
#include <QIcon>
#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QPainter>
#include <QPointer>
#include <QProxyStyle>
#include <QShortcut>
#include <QStyleOptionMenuItem>

#include "draw/DrawContext.h"
#include "ui/Dialog.h"
#include "ui/Menu.h"
#include "ui/qt/CanvasView.h"
#include "ui/qt/ControlPeers.h"
#include "ui/qt/ThemedIcon.h"

namespace {

constexpr const char* kIcon = "iconFile";

QString ToTitle(std::string_view title, bool marksLetter = false) {
  QString text = QString::fromUtf8(title);
  return marksLetter ? text : text.replace('&', "&&");
}

// A long menu scrolls: columns would leave the screen.
class ScrollingItems : public QProxyStyle {
 public:
  static QStyle* Shared() {
    static QPointer<QStyle> style;
    if (!style) (style = new ScrollingItems)->setParent(qApp);
    return style;
  }

  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* more) const override {
    return hint == SH_Menu_Scrollable ? 1 : QProxyStyle::styleHint(hint, option, widget, more);
  }
};

// Paints a menu's items with the program's own routine.
class DrawnItems : public ScrollingItems {
 public:
  DrawnItems(QMenu* menu, QSize size, std::function<void(const ZR_MENU_DRAWITEM&)> draw)
      : m_menu(menu), m_size(size), m_draw(std::move(draw)) {
    setParent(menu);
  }

  QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                         const QWidget* widget) const override {
    return IsOurs(type == CT_MenuItem, option) ? m_size : QProxyStyle::sizeFromContents(type, option, size, widget);
  }

  void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                   const QWidget* widget) const override {
    const QAction* const action = m_menu->actionAt(option->rect.center());
    if (!action || !IsOurs(element == CE_MenuItem, option))
      return QProxyStyle::drawControl(element, option, painter, widget);
    const bool highlighted = option->state & State_Selected;
    painter->fillRect(option->rect, option->palette.color(highlighted ? QPalette::Highlight : QPalette::Window));
    ZR_PaintPart(*painter, option->rect, m_pixels, option->rect.topLeft(), [&](CZR_DrawContext& context) {
      context.Translate(option->rect.x(), option->rect.y());
      m_draw(
          {context, action->data().toUInt(), double(option->rect.width()), double(option->rect.height()), highlighted});
    });
  }

 private:
  static bool IsOurs(bool isItem, const QStyleOption* option) {
    const auto* const item = isItem ? qstyleoption_cast<const QStyleOptionMenuItem*>(option) : nullptr;
    return item && item->menuItemType != QStyleOptionMenuItem::Separator;
  }

  QMenu* m_menu;
  QSize m_size;
  std::function<void(const ZR_MENU_DRAWITEM&)> m_draw;
  mutable QImage m_pixels;
};

// Alt alone is a modifier on the mat; Alt with a letter still opens a menu.
class BarStyle : public QProxyStyle {
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* more) const override {
    return hint == SH_MenuBar_AltKeyNavigation ? 0 : QProxyStyle::styleHint(hint, option, widget, more);
  }
};

}  // namespace

class CZRNS_Menu_Impl {
 public:
  explicit CZRNS_Menu_Impl(QWidget* owner) : widget(owner) {}
  ~CZRNS_Menu_Impl() {
    menus.clear();
    if (auto* const menu = qobject_cast<QMenu*>(widget)) menu->deleteLater();  // we may be inside its own signal
  }

  QAction* Find(Code command) const {
    if (!widget) return nullptr;
    for (QAction* const action : widget->actions())
      if (!action->isSeparator() && !action->menu() && action->data().toUInt() == command) return action;
    for (const auto& [tag, menu] : menus)
      if (QAction* const action = menu->m_impl->Find(command)) return action;
    return nullptr;
  }

  template <class Call>
  bool With(Code command, const Call& call) const {
    QAction* const action = Find(command);
    if (action) call(*action);
    return action != nullptr;
  }

  template <class Call>
  void Each(const Call& call) const {
    for (QAction* const action : widget->actions()) call(*action);
  }

  QAction* Make(const MenuItem& item) {
    auto* const action = new QAction(ToTitle(item.title, item.marksLetter), widget);
    action->setData(item.command);
    if (!item.shortcut.empty()) action->setShortcuts(QKeySequence::listFromString(QString::fromUtf8(item.shortcut)));
    if (!item.icon.empty()) action->setProperty(kIcon, QString::fromUtf8(item.icon));
    if (item.isChoice) MarkWithDot(*action);
    QObject::connect(action, &QAction::triggered, [action, send = send](bool checked) {
      if (action->isCheckable()) action->setChecked(!checked);  // the command decides
      if (*send) (*send)(action->data().toUInt());
    });
    return action;
  }

  // Qt draws a dot for members of an exclusive group. Each item is alone in a group, so that here, too, only the
  // command decides which one is checked.
  static void MarkWithDot(QAction& action) {
    auto* const group = new QActionGroup(&action);
    group->setExclusionPolicy(QActionGroup::ExclusionPolicy::ExclusiveOptional);
    group->addAction(&action);
  }

  // Icons cost time at start: they wait for the menu to open.
  void LoadIcons() {
    Each([](QAction& action) {
      const QString icon = action.property(kIcon).toString();
      if (!icon.isEmpty() && action.icon().isNull()) action.setIcon(ZR_LoadIcon(icon.toStdString()));
    });
  }

  QPointer<QWidget> widget;  // a QMenu, ours, or the window's menu bar
  std::vector<std::pair<Code, std::unique_ptr<CZR_Menu>>> menus;
  std::shared_ptr<std::function<void(Code)>> send = std::make_shared<std::function<void(Code)>>();
  std::function<void()> onOpening;
};

CZR_Menu::CZR_Menu() {
  auto* const menu = new QMenu;
  menu->setStyle(ScrollingItems::Shared());
  m_impl = std::make_unique<CZRNS_Menu_Impl>(menu);
  QObject::connect(menu, &QMenu::aboutToShow, [impl = m_impl.get()] {
    if (impl->onOpening) impl->onOpening();
    impl->LoadIcons();
  });
}

CZR_Menu::~CZR_Menu() = default;

void CZR_Menu::AppendItem(Code command, std::string_view title) {
  AppendItem({.command = command, .title = CZR_String(title)});
}

void CZR_Menu::AppendItem(const MenuItem& item) { m_impl->widget->addAction(m_impl->Make(item)); }

void CZR_Menu::InsertItem(Code before, const MenuItem& item) {
  m_impl->widget->insertAction(m_impl->Find(before), m_impl->Make(item));
}

void CZR_Menu::AppendSeparator() {
  auto* const separator = new QAction(m_impl->widget);
  separator->setSeparator(true);
  m_impl->widget->addAction(separator);
}

CZR_Menu& CZR_Menu::AppendMenu(std::string_view title, Code tag) {
  return AppendMenu({.command = tag, .title = CZR_String(title)});
}

CZR_Menu& CZR_Menu::AppendMenu(const MenuItem& item) {
  auto menu = std::make_unique<CZR_Menu>();
  menu->m_impl->send = m_impl->send;
  auto* const native = static_cast<QMenu*>(menu->m_impl->widget.data());
  native->setTitle(ToTitle(item.title, item.marksLetter));
  m_impl->widget->addAction(native->menuAction());
  return *m_impl->menus.emplace_back(item.command, std::move(menu)).second;
}

CZR_Menu* CZR_Menu::GetSubMenu(Code tag) {
  for (const auto& [menuTag, menu] : m_impl->menus) {
    if (menuTag == tag) return menu.get();
    if (CZR_Menu* const deeper = menu->GetSubMenu(tag)) return deeper;
  }
  return nullptr;
}

bool CZR_Menu::DeleteItem(Code command) {
  return m_impl->With(command, [](QAction& action) { delete &action; });
}

void CZR_Menu::RemoveAllItems() {
  m_impl->menus.clear();
  m_impl->Each([this](QAction& action) {
    m_impl->widget->removeAction(&action);
    if (!action.menu()) delete &action;  // a menu takes its own along
  });
}

int CZR_Menu::GetItemCount() const { return int(m_impl->widget->actions().size()); }

bool CZR_Menu::ShowItem(Code command, bool show) {
  return m_impl->With(command, [show](QAction& action) { action.setVisible(show); });
}

bool CZR_Menu::EnableItem(Code command, bool enable) {
  return m_impl->With(command, [enable](QAction& action) { action.setEnabled(enable); });
}

bool CZR_Menu::IsItemEnabled(Code command) const {
  const QAction* const action = m_impl->Find(command);
  return action && action->isEnabled();
}

bool CZR_Menu::CheckItem(Code command, bool check) {
  return m_impl->With(command, [check](QAction& action) {
    action.setCheckable(true);
    action.setChecked(check);
  });
}

bool CZR_Menu::IsItemChecked(Code command) const {
  const QAction* const action = m_impl->Find(command);
  return action && action->isChecked();
}

void CZR_Menu::UncheckAll() {
  m_impl->Each([](QAction& action) { action.setChecked(false); });
}

bool CZR_Menu::SetItemText(Code command, std::string_view title) {
  return SetItemText({.command = command, .title = CZR_String(title)});
}

bool CZR_Menu::SetItemText(const MenuItem& item) {
  return m_impl->With(item.command, [&](QAction& action) { action.setText(ToTitle(item.title, item.marksLetter)); });
}

CZR_String CZR_Menu::GetItemText(Code command) const {
  const QAction* const action = m_impl->Find(command);
  return action ? ZR_WithoutMarks(action->text()).toStdString() : "";
}

void CZR_Menu::SetItemDrawer(long width, long height, std::function<void(const ZR_MENU_DRAWITEM&)> draw) {
  auto* const menu = qobject_cast<QMenu*>(m_impl->widget);
  if (menu) menu->setStyle(new DrawnItems(menu, QSize(int(width), int(height)), std::move(draw)));
}

void CZR_Menu::SetOnOpening(std::function<void()> update) { m_impl->onOpening = std::move(update); }

Code CZR_Menu::TrackPopup() { return TrackPopup({double(QCursor::pos().x()), double(QCursor::pos().y())}); }

Code CZR_Menu::TrackPopup(const Point& at) {
  auto* const menu = qobject_cast<QMenu*>(m_impl->widget);
  if (!menu) return 0;
  QAbstractEventDispatcher::instance()->wakeUp();
  const QAction* const chosen = menu->exec(QPoint(int(at.x), int(at.y)));
  return chosen ? chosen->data().toUInt() : 0;
}

CZR_MenuBar::CZR_MenuBar(CZR_Dialog& window) {
  auto* const main = qobject_cast<QMainWindow*>(window.GetNative().GetWidget());
  auto* const bar = main ? main->menuBar() : new QMenuBar;
  auto* const style = new BarStyle;
  style->setParent(bar);
  bar->setStyle(style);
  QObject::connect(new QShortcut(Qt::Key_F10, bar), &QShortcut::activated, bar,
                   [bar] { bar->setActiveAction(bar->actions().value(0)); });
  m_impl = std::make_unique<CZRNS_Menu_Impl>(bar);
  *m_impl->send = [&window](Code command) { window.GetNative().Send(command); };
}
