// What only some kinds of controls can do: typing, choosing, ticking, turning pages.

#include <QAbstractItemView>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QIconEngine>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QSignalBlocker>
#include <QSlider>
#include <QTabWidget>
#include <QValidator>
#include <algorithm>

#include "draw/DrawContext.h"
#include "ui/Peer.h"
#include "ui/qt/ControlPeers.h"
#include "ui/qt/SpinArrows.h"
#include "ui/qt/ThemedIcon.h"

namespace {

QString FromText(std::string_view text) { return QString::fromUtf8(text.data(), qsizetype(text.size())); }

// Looks at what is being inserted, never at what was there: the program may show texts that nobody could type.
class TypingLimit : public QValidator {
 public:
  TypingLimit(QLineEdit& edit, std::function<bool(char16_t)> allowed, long maxLength)
      : QValidator(&edit), m_edit(edit), m_allowed(std::move(allowed)), m_maxLength(maxLength), m_last(edit.text()) {}

  // A text that is set while the field's signals are blocked counts as the program's and is taken
  // whatever it holds. Each accepted text becomes m_last, against which the next one is compared;
  // a refused one leaves it alone.
  State validate(QString& text, int&) const override {
    const bool byProgram = m_edit.signalsBlocked();
    if (!byProgram && !IsAllowed(text)) return Invalid;  // refused as a whole
    m_last = text;
    return Acceptable;
  }

 private:
  // Finds what is new between the letters that stayed at the start and at the end, and asks
  // m_allowed about these alone. From "12.5" to "12a.5", "12" and ".5" have stayed, so only "a" is
  // looked at. Where letters were only removed, nothing is left to ask about.
  bool IsAllowed(const QString& text) const {
    // A text that is already too long may still shrink: with a limit of 5, going from 8 letters to
    // 7 is accepted. A limit of 0 means none.
    if (m_maxLength > 0 && text.size() > m_maxLength && text.size() > m_last.size()) return false;
    const auto [start, old] = std::ranges::mismatch(text, m_last);
    qsizetype same = 0;  // letters at the end that have stayed
    // Both bounds keep the end from overlapping the start: from "11" to "111" the start takes two
    // letters, and the third "1" is still checked as new.
    while (same < text.end() - start && same < m_last.cend() - old &&
           text[text.size() - 1 - same] == m_last[m_last.size() - 1 - same])
      ++same;
    return std::all_of(start, text.end() - same, [this](QChar c) { return m_allowed(c.unicode()); });
  }

  QLineEdit& m_edit;
  std::function<bool(char16_t)> m_allowed;
  long m_maxLength;
  // Mutable, because Qt declares validate as const.
  mutable QString m_last;
};

// Has the program paint one item anew for each size and scale, so that no finished picture is
// stretched.
class PaintedIcon : public QIconEngine {
 public:
  PaintedIcon(ItemPainter paint, int item) : m_paint(std::move(paint)), m_item(item) {}

  void paint(QPainter* painter, const QRect& rect, QIcon::Mode mode, QIcon::State) override {
    painter->drawPixmap(rect, Draw(rect.size(), painter->device()->devicePixelRatioF(), mode));
  }
  QPixmap pixmap(const QSize& size, QIcon::Mode mode, QIcon::State) override { return Draw(size, 1, mode); }
  QPixmap scaledPixmap(const QSize& pixels, QIcon::Mode mode, QIcon::State, qreal scale) override {
    // The size comes in pixels, while Draw wants points: 64 x 32 at scale 2 is painted as 32 x 16
    // with two pixels to a point.
    return Draw((QSizeF(pixels) / scale).toSize(), scale, mode);
  }
  QIconEngine* clone() const override { return new PaintedIcon(*this); }

 private:
  // In a selected row it has the color of the text there.
  QPixmap Draw(QSize size, double scale, QIcon::Mode mode) const {
    CZR_DrawContext context;
    if (!context.CreateSurface(size.width(), size.height(), SurfaceKind::Argb, scale)) return {};
    m_paint(context, m_item);
    context.Flush();
    QImage image(context.GetPixelData(), int(context.GetPixelWidth()), int(context.GetPixelHeight()),
                 context.GetStride(), QImage::Format_ARGB32_Premultiplied);
    // With the ratio set, the painter below works in points, and a rectangle of `size` covers the
    // whole picture.
    image.setDevicePixelRatio(scale);
    if (mode == QIcon::Selected) {
      QPainter painter(&image);
      // Keeps the drawing's opacity and replaces its colors.
      painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
      painter.fillRect(QRect({}, size), QApplication::palette().highlightedText());
    }
    return QPixmap::fromImage(image.copy());  // the pixels go with the context
  }

  ItemPainter m_paint;
  int m_item;
};

}  // namespace

void CZRNS_Control_Impl::SetIcon(std::string_view name) {
  if (auto* const button = qobject_cast<QAbstractButton*>(GetWidget())) button->setIcon(ZR_LoadIcon(name));
}

// The target "#" only makes the text a link. The text is escaped, so that "<" or "&" in it is
// shown as such.
void CZRNS_Control_Impl::SetLink(std::string_view text) {
  auto* const label = qobject_cast<QLabel*>(GetWidget());
  if (!label) return;
  label->setTextFormat(Qt::RichText);
  label->setTextInteractionFlags(Qt::LinksAccessibleByMouse | Qt::LinksAccessibleByKeyboard);
  label->setText("<a href=\"#\">" + FromText(text).toHtmlEscaped() + "</a>");
}

// Takes 0 for off, 1 for on and 2 for mixed; GetCheckState gives the same numbers back. Signals
// are blocked, so a state set here is not reported as a change.
void CZRNS_Control_Impl::SetCheckState(int state) {
  auto* const box = qobject_cast<QCheckBox*>(GetWidget());
  if (!box) return;
  const QSignalBlocker silent(box);
  box->setTristate(state == 2);
  // While the box has three states, a click on "mixed" leads to "checked"; after that it only goes
  // between on and off.
  if (state == 2)  // "mixed" cannot be chosen: the first click ends it
    QObject::connect(
        box, &QCheckBox::clicked, box, [box] { box->setTristate(false); },
        Qt::ConnectionType(Qt::AutoConnection | Qt::SingleShotConnection));
  box->setCheckState(state == 2 ? Qt::PartiallyChecked : state == 1 ? Qt::Checked : Qt::Unchecked);
}

int CZRNS_Control_Impl::GetCheckState() const {
  const auto* const box = qobject_cast<QCheckBox*>(GetWidget());
  if (!box || box->checkState() == Qt::Unchecked) return 0;
  return box->checkState() == Qt::Checked ? 1 : 2;
}

// An empty item becomes a separator, which takes up a row as well, so rows and items keep the same
// numbers.
void CZRNS_Control_Impl::SetItems(const std::vector<CZR_String>& items) {
  auto* const box = qobject_cast<QComboBox*>(GetWidget());
  if (!box) return;
  const QSignalBlocker silent(box);
  // clear() also empties the line of an editable box, so what was typed is put back afterwards.
  const QString typed = box->isEditable() ? box->currentText() : QString();
  box->clear();
  for (const CZR_String& item : items) {
    if (item.empty())
      box->insertSeparator(box->count());
    else
      box->addItem(FromText(item));
  }
  if (box->isEditable())
    box->setEditText(typed);
  else
    box->setCurrentIndex(0);
  // Qt shows no more than maxVisibleItems rows of a list with a style sheet, but hides the scroll bar, as if all were
  // seen.
  if (box->count() > box->maxVisibleItems() && !box->styleSheet().isEmpty())
    box->view()->setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);
  constexpr char kNoneChosen[] = "---------";  // unless the layout has a text for that
  // The dashes from an earlier call may be replaced or taken away; any other text is the layout's
  // own and stays.
  if (box->placeholderText().isEmpty() || box->placeholderText() == kNoneChosen)
    box->setPlaceholderText(items.empty() || box->isEditable() ? "" : kNoneChosen);
}

// Works on the rows that are there, so SetItems must come first, and a later SetItems drops the
// icons again.
void CZRNS_Control_Impl::SetItemPainter(long width, long height, ItemPainter paint) {
  auto* const box = qobject_cast<QComboBox*>(GetWidget());
  if (!box) return;
  constexpr int kScrollBar = 24;
  const QSize size{int(width), int(height)};
  // The first row decides for all. With texts, the closed box shows no picture, only the open list
  // does.
  const bool hasTexts = !box->itemText(0).trimmed().isEmpty();
  box->setIconSize(hasTexts ? QSize(0, 0) : size);
  box->view()->setIconSize(size);
  // Separators have no text and get no icon. A row that is only a picture therefore needs a blank
  // such as " " as its text: trimmed it counts as none, but it is not empty.
  for (int i = 0; i < box->count(); ++i)
    if (!box->itemText(i).isEmpty()) box->setItemIcon(i, QIcon(new PaintedIcon(paint, i)));
  // Measured after the icons are in, as they make the rows wider.
  if (hasTexts) box->view()->setMinimumWidth(box->view()->sizeHintForColumn(0) + kScrollBar);
}

void CZRNS_Control_Impl::LimitTyping(std::function<bool(char16_t)> allowed, long maxLength) {
  auto* const edit = qobject_cast<QLineEdit*>(GetWidget());  // a combo box takes anything
  if (!edit) return;
  const QValidator* const before = edit->validator();
  edit->setValidator(new TypingLimit(*edit, std::move(allowed), maxLength));
  // setValidator does not delete the one before. It goes only after the field has let go of it.
  delete before;
}

void CZRNS_Control_Impl::AddArrows(std::function<void(int)> step) {
  QLineEdit* const edit = ZR_LineOf(GetWidget());
  if (!edit) return;
  auto* const arrows = new SpinArrows();
  arrows->LiveIn(*edit);
  // The arrows return to 0 at once, so each value that arrives is one step, not a running sum.
  // Signals are blocked meanwhile, or the return would count as a step of 0.
  QObject::connect(arrows, &SpinArrows::valueChanged, arrows, [arrows, edit, step = std::move(step)](int delta) {
    arrows->blockSignals(true);
    arrows->setValue(0);
    arrows->blockSignals(false);
    step(delta);
    // Setting a line's text clears this flag. Set again, it makes the step count as typing, as
    // IsBeingTyped sees it.
    edit->setModified(true);
    // Must stay last: neither the line nor the arrows may be touched after it.
    ZR_FinishEdit(edit);  // the dialog may close
  });
}

void CZRNS_Control_Impl::SelectText() {
  if (QLineEdit* const edit = ZR_LineOf(GetWidget())) edit->selectAll();
}

// Qt sets the flag when the user edits and clears it when the program calls setText.
bool CZRNS_Control_Impl::IsBeingTyped() const {
  const QLineEdit* const edit = ZR_LineOf(GetWidget());
  return edit && edit->isModified();
}

bool CZRNS_Control_Impl::IsHeld() const {
  const auto* const slider = qobject_cast<QSlider*>(GetWidget());
  return slider && slider->isSliderDown();
}

int CZRNS_Control_Impl::GetPageCount() const {
  const auto* const tabs = qobject_cast<QTabWidget*>(GetWidget());
  return tabs ? tabs->count() : 0;
}

// The pages behind it move down by one, so several are best removed from the last to the first. Qt
// takes the page out of the tabs but does not delete its widget.
void CZRNS_Control_Impl::RemovePage(int index) {
  auto* const tabs = qobject_cast<QTabWidget*>(GetWidget());
  if (!tabs) return;
  const QSignalBlocker silent(tabs);
  tabs->removeTab(index);
}
