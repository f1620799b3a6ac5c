// One model over the toolkit's rows serves every list and tree.
#include <QAbstractItemModel>
#include <QApplication>
#include <QHash>
#include <QHeaderView>
#include <QIcon>
#include <QKeyEvent>
#include <QMimeData>
#include <QPointer>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTreeView>
#include <algorithm>

#include "draw/Image.h"
#include "ui/ItemPeer.h"
#include "ui/qt/ControlPeers.h"
#include "ui/qt/ThemedIcon.h"

namespace {

constexpr int kProgress = Qt::UserRole;

QString FromText(std::string_view text) { return QString::fromUtf8(text.data(), qsizetype(text.size())); }

QImage ToQt(CZR_Image picture) {
  picture.AddAlpha();
  const QImage::Format format = !picture.HasAlpha()         ? QImage::Format_RGBX8888
                                : picture.IsPremultiplied() ? QImage::Format_RGBA8888_Premultiplied
                                                            : QImage::Format_RGBA8888;
  return QImage(picture.GetPixels().data(), int(picture.GetWidth()), int(picture.GetHeight()), format).copy();
}

QFont InBold(QFont font) {
  font.setBold(true);
  return font;
}

class CellPainter : public QStyledItemDelegate {
  using QStyledItemDelegate::QStyledItemDelegate;

  // A swatch keeps its colour in a selected row.
  void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
    QStyledItemDelegate::initStyleOption(option, index);
    const QVariant picture = index.data(Qt::DecorationRole);
    if (picture.typeId() == QMetaType::QImage)
      option->icon.addPixmap(QPixmap::fromImage(picture.value<QImage>()), QIcon::Selected);
  }

  QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override {
    return QStyledItemDelegate::sizeHint(option, index).expandedTo({0, option.fontMetrics.height() + 6});
  }

  void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override {
    QStyledItemDelegate::paint(painter, option, index);
    const QVariant progress = index.data(kProgress);
    if (!progress.isValid()) return;
    QStyleOptionProgressBar bar;
    bar.initFrom(option.widget);
    bar.rect = option.rect.adjusted(3, 2, -3, -2);
    bar.state = option.state | QStyle::State_Horizontal;
    bar.maximum = 100;
    bar.progress = progress.toInt();
    bar.text = QString::number(bar.progress) + " %";
    bar.textVisible = true;
    option.widget->style()->drawControl(QStyle::CE_ProgressBar, &bar, painter, option.widget);
  }
};

}  // namespace

class CZRNS_Items_Impl::Model : public QAbstractItemModel {
 public:
  Model(QTreeView& view, ItemNode& root, ItemEvents events, const std::vector<ZR_LVCOLUMN>& columns)
      : m_view(&view), m_root(root), m_events(std::move(events)), m_columns(columns) {
    view.setModel(this);
    view.setItemDelegate(new CellPainter(&view));
    view.setUniformRowHeights(true);
    view.setRootIsDecorated(bool(m_events.expand));
    ShowColumns();
    Listen();
    if (m_events.dropType.empty()) return;
    view.setDragDropMode(QAbstractItemView::DropOnly);
    view.setDragDropOverwriteMode(true);  // things are dropped on rows, not between them
    view.setAutoExpandDelay(700);
  }

  ~Model() override {
    if (m_view) m_view->setModel(nullptr);
  }

  QTreeView* GetView() const { return m_view; }

  // The columns have changed already: the view is told to look at them anew.
  void ShowColumns() {
    beginResetModel();
    endResetModel();
    if (!m_view) return;
    m_view->setHeaderHidden(m_columns.empty());
    for (int i = 0; i < std::ssize(m_columns); ++i)  // with large letters a heading may need more
      m_view->setColumnWidth(i, std::max(m_columns[std::size_t(i)].width, m_view->header()->sectionSizeHint(i)));
  }

  ItemNode& NodeOf(const QModelIndex& index) const {
    return index.isValid() ? *static_cast<ItemNode*>(index.internalPointer()) : m_root;
  }

  QModelIndex IndexOf(const ItemNode& node, int column = 0) const {
    if (!node.parent) return {};
    const auto& siblings = node.parent->children;
    const auto place = std::ranges::find(siblings, &node, &std::unique_ptr<ItemNode>::get);
    return createIndex(int(place - siblings.begin()), column, &node);
  }

  QModelIndex index(int row, int column, const QModelIndex& parent) const override {
    const auto& children = NodeOf(parent).children;
    if (row < 0 || row >= std::ssize(children) || column < 0 || column >= columnCount({})) return {};
    return createIndex(row, column, children[std::size_t(row)].get());
  }

  QModelIndex parent(const QModelIndex& index) const override {
    return index.isValid() ? IndexOf(*NodeOf(index).parent) : QModelIndex();
  }

  int rowCount(const QModelIndex& parent) const override {
    return parent.column() > 0 ? 0 : int(NodeOf(parent).children.size());
  }

  int columnCount(const QModelIndex&) const override { return std::max(1, int(m_columns.size())); }

  QVariant data(const QModelIndex& index, int role) const override {
    ZR_LVITEM* const cell = CellOf(index);
    if (!cell) return {};
    if (role == Qt::DecorationRole && cell->makePicture)
      cell->picture = std::make_shared<CZR_Image>(std::exchange(cell->makePicture, {})());
    if (role == Qt::DisplayRole) return FromText(cell->text);
    if (role == Qt::DecorationRole && cell->picture) return ToQt(*cell->picture);
    if (role == Qt::DecorationRole && !cell->icon.empty()) return IconOf(cell->icon);
    if (role == Qt::FontRole && cell->isBold) return InBold(m_view->font());
    if (role == Qt::CheckStateRole && cell->check) return *cell->check ? Qt::Checked : Qt::Unchecked;
    if (role == kProgress && cell->progress) return std::clamp(*cell->progress, 0, 100);
    return {};
  }

  bool setData(const QModelIndex& index, const QVariant& value, int role) override {
    ZR_LVITEM* const cell = CellOf(index);
    if (!cell || role != Qt::CheckStateRole) return false;
    cell->check = value.toInt() == Qt::Checked;
    emit dataChanged(index, index);
    if (m_events.check) m_events.check();
    return true;
  }

  Qt::ItemFlags flags(const QModelIndex& index) const override {
    const ZR_LVITEM* const cell = CellOf(index);
    const Qt::ItemFlags usual = Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsDropEnabled;
    return cell && cell->check ? usual | Qt::ItemIsUserCheckable : usual;
  }

  QStringList mimeTypes() const override { return {FromText(m_events.dropType)}; }

  bool dropMimeData(const QMimeData* mime, Qt::DropAction, int, int, const QModelIndex& on) override {
    if (on.isValid()) m_events.drop(NodeOf(on), mime->data(mimeTypes().front()).toStdString());
    return on.isValid();
  }

  QVariant headerData(int section, Qt::Orientation, int role) const override {
    if (role != Qt::DisplayRole || section >= std::ssize(m_columns)) return {};
    return FromText(m_columns[std::size_t(section)].title);
  }

  void Reset(const std::function<void()>& change) {
    const QModelIndexList selected = m_view ? m_view->selectionModel()->selectedRows() : QModelIndexList();
    std::vector<int> rows;
    for (const QModelIndex& row : selected) rows.push_back(row.row());
    const int scrolled = m_view ? m_view->verticalScrollBar()->value() : 0;
    beginResetModel();
    change();
    endResetModel();
    if (!m_view) return;
    for (const int row : rows) SelectRow(index(row, 0, {}));
    m_view->verticalScrollBar()->setValue(scrolled);
  }

  void SelectRow(const QModelIndex& row) {
    QItemSelectionModel& selection = *m_view->selectionModel();
    if (!row.isValid()) return;
    selection.setCurrentIndex(row, QItemSelectionModel::NoUpdate);
    selection.select(row, QItemSelectionModel::Select | QItemSelectionModel::Rows);
  }

  using QAbstractItemModel::beginInsertRows;
  using QAbstractItemModel::beginRemoveRows;
  using QAbstractItemModel::endInsertRows;
  using QAbstractItemModel::endRemoveRows;

  bool m_quiet = false;  // the program changes rows, not the user: nobody is told

 private:
  ZR_LVITEM* CellOf(const QModelIndex& index) const {
    auto& cells = NodeOf(index).row.cells;
    return index.isValid() && index.column() < std::ssize(cells) ? &cells[std::size_t(index.column())] : nullptr;
  }

  QIcon IconOf(const CZR_String& name) const {
    const auto known = m_icons.constFind(FromText(name));
    return known != m_icons.constEnd() ? *known : *m_icons.insert(FromText(name), ZR_LoadIcon(name));
  }

  void Listen() {
    connect(m_view->selectionModel(), &QItemSelectionModel::selectionChanged, this, [this] {
      if (!m_quiet && !m_isKeyDown && m_events.select) m_events.select();
    });
    connect(m_view, &QTreeView::clicked, this, [this] {
      if (m_wasSelected && m_events.clickAgain) m_events.clickAgain();
    });
    connect(m_view, &QTreeView::doubleClicked, this, [this](const QModelIndex& index) {
      if (m_events.doubleClick) m_events.doubleClick(NodeOf(index));
    });
    connect(m_view, &QTreeView::expanded, this, [this](const QModelIndex& index) {
      if (m_events.expand) m_events.expand(NodeOf(index));
    });
    m_view->installEventFilter(this);
    if (!m_events.contextMenu) return;
    m_view->viewport()->installEventFilter(this);
    m_view->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(m_view, &QTreeView::customContextMenuRequested, this, [this](const QPoint& at) {
      if (const QModelIndex index = m_view->indexAt(at); index.isValid()) m_events.contextMenu(NodeOf(index));
    });
  }

  bool eventFilter(QObject*, QEvent* event) override {
    if (const auto* const mouse = dynamic_cast<QMouseEvent*>(event)) {
      if (event->type() == QEvent::MouseButtonPress)
        m_wasSelected = m_view->selectionModel()->isSelected(m_view->indexAt(mouse->pos()));
      // To select a row of a list is to use it: the right button only asks for its menu.
      return !m_events.expand && (mouse->button() == Qt::RightButton || mouse->buttons() == Qt::RightButton);
    }
    if (event->type() != QEvent::KeyPress) return false;
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (m_events.waitsForReturn && m_events.waitsForReturn()) {
      const bool isReturn = key == Qt::Key_Return || key == Qt::Key_Enter;
      if (isReturn && m_view->selectionModel()->hasSelection()) m_events.select();
      if (isReturn) return true;
      m_isKeyDown = true;  // until the view has served the key: the row that it selects is not used yet
      QMetaObject::invokeMethod(
          this, [this] { m_isKeyDown = false; }, Qt::QueuedConnection);
    }
    if (!m_events.deleteKey) return false;
    if (key != Qt::Key_Delete && key != Qt::Key_Backspace) return false;
    m_events.deleteKey();
    return true;
  }

  QPointer<QTreeView> m_view;
  bool m_isKeyDown = false;    // arrow keys mark rows, and do not use them as a click does
  bool m_wasSelected = false;  // the row under the mouse, before the button went down
  ItemNode& m_root;
  ItemEvents m_events;
  const std::vector<ZR_LVCOLUMN>& m_columns;
  mutable QHash<QString, QIcon> m_icons;
};

// While a Quiet lives, changes of rows are the program's own: the dialog is not told.
class CZRNS_Items_Impl::Quiet {
 public:
  explicit Quiet(Model& model) : m_model(model), m_before(std::exchange(model.m_quiet, true)) {}
  Quiet(const Quiet&) = delete;
  Quiet& operator=(const Quiet&) = delete;
  ~Quiet() { m_model.m_quiet = m_before; }

 private:
  Model& m_model;
  bool m_before;
};

CZRNS_Items_Impl::CZRNS_Items_Impl() = default;
CZRNS_Items_Impl::~CZRNS_Items_Impl() = default;

void CZRNS_Items_Impl::Attach(QWidget* widget, ItemNode& root, ItemEvents events) {
  auto* const view = qobject_cast<QTreeView*>(widget);
  m_model = view ? std::make_unique<Model>(*view, root, std::move(events), m_columns) : nullptr;
}

void CZRNS_Items_Impl::SetColumns(const std::vector<ZR_LVCOLUMN>& columns) {
  m_columns = columns;
  if (m_model) m_model->ShowColumns();
}

void CZRNS_Items_Impl::Reset(const std::function<void()>& change) {
  if (!m_model) return change();
  const Quiet quiet(*m_model);
  m_model->Reset(change);
}

void CZRNS_Items_Impl::Insert(ItemNode& parent, std::unique_ptr<ItemNode> node) {
  if (!m_model) return parent.children.push_back(std::move(node));
  const Quiet quiet(*m_model);
  const int last = int(parent.children.size());
  m_model->beginInsertRows(m_model->IndexOf(parent), last, last);
  parent.children.push_back(std::move(node));
  m_model->endInsertRows();
}

void CZRNS_Items_Impl::Remove(ItemNode& parent, long first, long count) {
  const auto from = parent.children.begin() + first;
  if (!m_model) {
    parent.children.erase(from, from + count);
    return;
  }
  const Quiet quiet(*m_model);
  m_model->beginRemoveRows(m_model->IndexOf(parent), int(first), int(first + count - 1));
  parent.children.erase(from, from + count);
  m_model->endRemoveRows();
}

void CZRNS_Items_Impl::Change(ItemNode& node, const std::function<void()>& change) {
  change();
  if (m_model) emit m_model->dataChanged(m_model->IndexOf(node), m_model->IndexOf(node, m_model->columnCount({}) - 1));
}

std::vector<ItemNode*> CZRNS_Items_Impl::GetSelected() const {
  std::vector<ItemNode*> nodes;
  if (!m_model || !m_model->GetView()) return nodes;
  QModelIndexList rows = m_model->GetView()->selectionModel()->selectedRows();
  std::ranges::sort(rows, [](const QModelIndex& a, const QModelIndex& b) { return a.row() < b.row(); });
  for (const QModelIndex& row : rows) nodes.push_back(&m_model->NodeOf(row));
  return nodes;
}

void CZRNS_Items_Impl::Select(const std::vector<ItemNode*>& nodes) {
  if (!m_model || !m_model->GetView()) return;
  const Quiet quiet(*m_model);
  m_model->GetView()->clearSelection();
  for (const ItemNode* const node : nodes) m_model->SelectRow(m_model->IndexOf(*node));
  if (!nodes.empty()) m_model->GetView()->scrollTo(m_model->IndexOf(*nodes.front()));
}

void CZRNS_Items_Impl::Expand(ItemNode& node, bool open) {
  if (m_model && m_model->GetView()) m_model->GetView()->setExpanded(m_model->IndexOf(node), open);
}
