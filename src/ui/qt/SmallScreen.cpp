#include "ui/qt/SmallScreen.h"

#include <QBoxLayout>
#include <QEvent>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>

namespace {

constexpr int kTitleBar = 40, kLeastHeight = 120;

// A scroll area that is as wide as its content.
class ScrolledPart : public QScrollArea {
 public:
  ScrolledPart(QWidget& window, QWidget* content) : QScrollArea(&window) {
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::NoFocus);  // the part scrolls to the widget in it that has the focus
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setWidgetResizable(true);
    setWidget(content);
    content->setAutoFillBackground(false);
    viewport()->setAutoFillBackground(false);
  }
  QSize sizeHint() const override { return Widened(widget()->sizeHint()); }
  QSize minimumSizeHint() const override {
    const QSize least = Widened(widget()->minimumSizeHint());
    return {least.width(), std::min(least.height(), kLeastHeight)};
  }

 private:
  QSize Widened(QSize size) const { return size + QSize(verticalScrollBar()->sizeHint().width(), 0); }
  bool eventFilter(QObject* watched, QEvent* event) override {
    if (event->type() == QEvent::LayoutRequest) updateGeometry();
    return QScrollArea::eventFilter(watched, event);
  }
};

// Takes `count` items out of a box, and puts them back as one that scrolls.
void ScrollItems(QWidget& window, QBoxLayout& box, int first, int count) {
  const int stretch = box.stretch(first);
  auto* const content = new QWidget(&window);
  auto* const column = new QVBoxLayout(content);
  column->setContentsMargins(0, 0, 0, 0);
  column->setSpacing(box.spacing());
  for (int i = 0; i < count; ++i) {
    const int itemStretch = box.stretch(first);
    QLayoutItem* const item = box.takeAt(first);
    if (QWidget* const widget = item->widget()) {
      column->addWidget(widget, itemStretch);
      delete item;
    } else if (QLayout* const layout = item->layout()) {
      column->addLayout(layout, itemStretch);
    } else {
      column->addItem(item);
    }
  }
  // Several items take all room that is left; a single one keeps its share.
  box.insertWidget(first, new ScrolledPart(window, content), count > 1 ? 1 : stretch);
}

// Columns that lie side by side scroll separately, so that a preview stays where it is.
void ScrollWhatIsAbove(QWidget& window, QBoxLayout& box, int excess) {
  int tallest = 0;
  for (int i = 1; i + 1 < box.count(); ++i) {
    if (box.itemAt(i)->minimumSize().height() > box.itemAt(tallest)->minimumSize().height()) tallest = i;
  }
  auto* const columns = qobject_cast<QHBoxLayout*>(box.itemAt(tallest)->layout());
  const int room = box.itemAt(tallest)->minimumSize().height() - excess;
  if (!columns || columns->count() < 2 || room < kLeastHeight) return ScrollItems(window, box, 0, box.count() - 1);
  for (int i = 0; i < columns->count(); ++i) {
    if (columns->itemAt(i)->minimumSize().height() > room) ScrollItems(window, *columns, i, 1);
  }
}

}  // namespace

void ZR_FitOntoScreen(QWidget& window) {
  auto* const box = qobject_cast<QVBoxLayout*>(window.layout());
  const QSize screen = window.screen()->availableGeometry().size() - QSize(0, kTitleBar);
  if (!box) return;
  if (const int excess = box->totalMinimumSize().height() - screen.height(); excess > 0 && box->count() > 1) {
    ScrollWhatIsAbove(window, *box, excess);
    box->setSizeConstraint(QLayout::SetDefaultConstraint);
    box->activate();
    window.resize(window.sizeHint().boundedTo(screen));
  }
  // Rows that come and go take the room that such a layout has to spare, so that its buttons stand still. By itself, Qt
  // opens no window higher than two thirds of the screen.
  if (!window.isVisible() && window.property("opensWithRoom").toBool())
    window.resize(window.sizeHint().boundedTo(screen));
  if (window.height() > screen.height()) window.resize(window.width(), screen.height());
}
