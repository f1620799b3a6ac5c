// The rules by which all windows look like one program, and work by keyboard alone.
#include <QAbstractButton>
#include <QComboBox>
#include <QDialog>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRegularExpression>
#include <QScreen>
#include <QSlider>
#include <QStyleOption>
#include <QTabBar>
#include <set>

#include "core/resources/Resources.h"
#include "tests/driver/Widgets.h"
#include "ui/qt/ControlPeers.h"

namespace {

// A text that the tables lack shows its number.
bool IsMissing(const QString& text) {
  static const QRegularExpression number("^[1-9][0-9]{3,4}$");
  return number.match(text).hasMatch() && CZR_String(TextId{text.toULong()}) == text.toStdString();
}

QString TextOf(const QWidget& widget) { return widget.property("text").toString(); }

QString NameOf(const QWidget& widget) {
  const Code code = ZR_CodeOf(widget);
  return code ? QString::fromStdString(ZR_CodeText(code)) : widget.objectName();
}

bool IsCutOff(const QWidget& widget) {
  const auto* const label = qobject_cast<const QLabel*>(&widget);
  if (label && label->wordWrap()) return label->height() < label->heightForWidth(label->width());
  if (widget.sizePolicy().horizontalPolicy() == QSizePolicy::Ignored) return false;  // meant to give way
  if (label) return label->width() < label->sizeHint().width();
  return widget.width() < widget.fontMetrics().size(Qt::TextShowMnemonic, TextOf(widget)).width();
}

// Names of files, fonts and the like may be of any length: their lists say how much room they want.
bool IsChoiceCutOff(const QComboBox& list) {
  if (list.isEditable() || list.sizeAdjustPolicy() == QComboBox::AdjustToMinimumContentsLengthWithIcon) return false;
  QStyleOptionComboBox option;
  option.initFrom(&list);
  const QRect room = list.style()->subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, &list);
  return room.width() < list.fontMetrics().horizontalAdvance(list.currentText());
}

bool IsField(const QWidget* widget) {
  return qobject_cast<const QLineEdit*>(widget) || qobject_cast<const QComboBox*>(widget) ||
         qobject_cast<const QSlider*>(widget);
}

class Inspection {
 public:
  explicit Inspection(QWidget& window) : m_window(window) {
    for (QWidget* const widget : window.findChildren<QWidget*>())
      if (widget->isVisible() && widget->window() == &window) m_shown.push_back(widget);
  }

  std::vector<std::string> Run() {
    CheckTexts();
    CheckMnemonics();
    if (qobject_cast<QDialog*>(&m_window)) {
      CheckSize();
      CheckFieldsHaveKeys();
      CheckTabOrder();
      CheckTabReachesAll();
      CheckButtons();
    }
    return m_faults;
  }

 private:
  void Note(const char* what, const QString& text) {
    m_faults.emplace_back(m_window.objectName().toStdString() + ": " + what + " \"" + text.toStdString() + "\"");
  }

  QRect PlaceOf(const QWidget& widget) const { return {widget.mapTo(&m_window, QPoint()), widget.size()}; }

  void CheckTexts() {
    if (IsMissing(m_window.windowTitle())) Note("no text", m_window.windowTitle());
    for (const QWidget* const widget : m_shown) {
      const auto* const list = qobject_cast<const QComboBox*>(widget);
      if (list && IsChoiceCutOff(*list)) Note("cut off", list->currentText());
      const bool isButton = qobject_cast<const QAbstractButton*>(widget);
      if (!isButton && !qobject_cast<const QLabel*>(widget)) continue;
      const QString text = TextOf(*widget);
      const bool mayBeValue = !isButton && ZR_CodeOf(*widget) != 0;
      if (IsMissing(text) && !mayBeValue) Note("no text", text);
      const QIcon icon = widget->property("icon").value<QIcon>();
      const QString drawing = widget->property("drawing").toString();
      if (!drawing.isEmpty() && icon.pixmap(16).isNull()) Note("no icon", drawing);
      const bool showsIconOnly = widget->inherits("QToolButton") && !icon.isNull();
      if (!text.isEmpty() && !showsIconOnly && IsCutOff(*widget)) Note("cut off", text);
    }
  }

  void CheckMnemonics() {
    const auto take = [&](const QString& text) {
      const QKeySequence key = QKeySequence::mnemonic(text);
      if (!key.isEmpty() && !m_mnemonics.insert(key).second) Note("key taken", text);
      return !key.isEmpty();
    };
    const auto check = [&](const QString& text, const QWidget* target) {
      if (take(text) && (!target || target->focusPolicy() == Qt::NoFocus)) Note("key leads nowhere", text);
    };
    for (const QWidget* const widget : m_shown) {
      if (qobject_cast<const QAbstractButton*>(widget)) check(TextOf(*widget), widget);
      if (const auto* const group = qobject_cast<const QGroupBox*>(widget)) take(group->title());
      if (const auto* const tabs = qobject_cast<const QTabBar*>(widget))
        for (int i = 0; i < tabs->count(); ++i) check(tabs->tabText(i), tabs);
      const auto* const label = qobject_cast<const QLabel*>(widget);
      if (label && (label->buddy() || ZR_CodeOf(*label) == 0)) check(label->text(), label->buddy());  // or a value
    }
  }

  void CheckSize() {
    constexpr QSize kLargest(1366, 730);  // with its title bar, on a screen 768 high
    if (m_window.minimumHeight() > kLargest.height()) Note("too high", QString::number(m_window.minimumHeight()));
    if (m_window.minimumWidth() > kLargest.width()) Note("too wide", QString::number(m_window.minimumWidth()));
    constexpr int kTitleBar = 38;
    const QSize screen = m_window.screen()->availableSize();
    if (m_window.height() + kTitleBar > screen.height())
      Note("higher than the screen", QString::number(m_window.height()));
    const bool isWide = screen.width() >= 1280;  // that of most tests is not
    if (isWide && m_window.width() > screen.width()) Note("wider than the screen", QString::number(m_window.width()));
  }

  // Null: nothing is to its right.
  const QWidget* FindBeside(const QWidget& label) const {
    const QRect place = PlaceOf(label);
    const QWidget* nearest = nullptr;
    for (const QWidget* const other : m_shown) {
      const QRect there = PlaceOf(*other);
      if (there.left() <= place.right() || !there.contains(there.left(), place.center().y())) continue;
      if (!nearest || there.left() < PlaceOf(*nearest).left()) nearest = other;
    }
    return nearest;
  }

  void CheckFieldsHaveKeys() {
    // A cutter's values: there may be more of them than letters.
    if (Has("mMat"_code) || Has("mClt"_code) || Has("mStp"_code)) return;
    for (const QWidget* const widget : m_shown) {
      const auto* const label = qobject_cast<const QLabel*>(widget);
      if (!label || !label->text().endsWith(':') || !QKeySequence::mnemonic(label->text()).isEmpty()) continue;
      const bool hasFreeLetter = std::ranges::any_of(label->text(), [this](QChar c) {
        return c.isLetter() && !m_mnemonics.contains(QKeySequence::mnemonic(QString("&") + c));
      });
      if (hasFreeLetter && IsField(FindBeside(*label))) Note("no key", label->text());
    }
  }

  std::vector<QWidget*> GetTabStops() const {
    std::vector<QWidget*> stops;
    for (QWidget* each = m_window.nextInFocusChain(); each != &m_window; each = each->nextInFocusChain()) {
      const bool isStop = (each->focusPolicy() & Qt::TabFocus) && !each->focusProxy();
      if (isStop && std::ranges::count(m_shown, each) > 0) stops.push_back(each);
    }
    return stops;
  }

  // As the eye reads: along a row, down, or up into the next column; and once from the end to the start.
  void CheckTabOrder() {
    const std::vector<QWidget*> stops = GetTabStops();
    QStringList returns;
    for (std::size_t i = 0; i < stops.size(); ++i) {
      const QWidget &stop = *stops[i], &next = *stops[(i + 1) % stops.size()];
      const QRect from = PlaceOf(stop), to = PlaceOf(next);
      const bool goesOn = to.top() > from.center().y() || to.left() > from.center().x() || from.contains(to);
      if (!goesOn) returns << NameOf(stop) + " to " + NameOf(next);
    }
    if (returns.size() > 1) Note("Tab leads back", returns.join(", "));
  }

  void CheckTabReachesAll() {
    for (const QWidget* const widget : m_shown) {
      const bool isInput = qobject_cast<const QAbstractButton*>(widget) || IsField(widget);
      const bool mayBeTyped = qobject_cast<const QSlider*>(widget);  // into the box beside it
      if (isInput && !mayBeTyped && ZR_CodeOf(*widget) != 0 && !(widget->focusPolicy() & Qt::TabFocus))
        Note("mouse only", NameOf(*widget));
      const QVariant letsGo = widget->property("tabChangesFocus");
      const bool takesTab = letsGo.isValid() && !letsGo.toBool() && !widget->property("readOnly").toBool();
      if (takesTab || widget->property("tabKeyNavigation").toBool()) Note("keeps Tab", NameOf(*widget));
    }
  }

  // The last row is in one place in all dialogs, and one that ends with OK has it last and presses it by Return.
  void CheckButtons() {
    const QPushButton* last = nullptr;
    for (const QWidget* const widget : m_shown) {
      const auto* const button = qobject_cast<const QPushButton*>(widget);
      const auto order = [this](const QWidget* each) { return std::pair(PlaceOf(*each).y(), PlaceOf(*each).x()); };
      if (button && (!last || order(button) > order(last))) last = button;
    }
    if (!Has("ok  "_code) && !Has("not!"_code)) return;
    constexpr int kMargin = 11;
    if (m_window.rect().bottomRight() - PlaceOf(*last).bottomRight() != QPoint(kMargin, kMargin))
      Note("out of its corner", last->text());
    if (!Has("ok  "_code)) return;
    if (ZR_CodeOf(*last) != "ok  "_code) Note("stands after OK", last->text());
    if (std::ranges::none_of(m_shown, [](const QWidget* each) { return each->property("default").toBool(); }))
      Note("Return does not press", last->text());
  }

  bool Has(Code code) const {
    return std::ranges::any_of(m_shown, [code](const QWidget* each) { return ZR_CodeOf(*each) == code; });
  }

  QWidget& m_window;
  std::vector<QWidget*> m_shown;
  std::set<QKeySequence> m_mnemonics;
  std::vector<std::string> m_faults;
};

}  // namespace

std::vector<std::string> ZR_InspectWindow(QWidget& window) { return Inspection(window).Run(); }
