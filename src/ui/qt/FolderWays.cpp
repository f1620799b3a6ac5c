#include "ui/qt/FolderWays.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QFileInfo>
#include <QFileSystemModel>
#include <QKeyEvent>
#include <QLineEdit>
#include <QToolButton>
#include <QUrl>
#include <QValidator>
#include <algorithm>
#include <utility>

#include "core/files/WaitForFile.h"

namespace {

constexpr int kUrlRole = Qt::UserRole + 1;  // of places

bool WaitFor(const QString& path) { return ZR_WaitForFile(CZR_Path(QDir::cleanPath(path).toStdString())); }

// Qt looks at what is typed or pasted at each letter. One that would name something on a server which has gone does
// not come in before that answers. The name of a selected folder comes in all the same: Qt does not hear of it.
class TypedPath : public QValidator {
 public:
  TypedPath(FolderWays& ways, QLineEdit& name) : QValidator(&ways), m_ways(ways), m_name(name) {}
  State validate(QString& text, int&) const override {
    if (m_ways.HasAnswered(text)) return Acceptable;
    m_name.blockSignals(true);
    QMetaObject::invokeMethod(
        &m_name, [&name = m_name] { name.blockSignals(false); }, Qt::QueuedConnection);
    return Invalid;
  }

 private:
  FolderWays& m_ways;
  QLineEdit& m_name;
};

// Whether a key only leads from one item to another.
bool IsOnward(int key) {
  constexpr int kKeys[] = {Qt::Key_Up, Qt::Key_Down, Qt::Key_Home, Qt::Key_End, Qt::Key_PageUp, Qt::Key_PageDown};
  return std::ranges::count(kKeys, key) > 0;
}

}  // namespace

FolderWays::FolderWays(QFileDialog& panel)
    : QObject(&panel),
      m_panel(panel),
      m_back(panel.findChild<QToolButton*>("backButton")),
      m_forward(panel.findChild<QToolButton*>("forwardButton")),
      m_up(panel.findChild<QToolButton*>("toParentButton")),
      m_shown(panel.directory().absolutePath()) {
  for (const char* const name : {"listView", "treeView"}) {
    auto* const list = panel.findChild<QAbstractItemView*>(name);
    list->installEventFilter(this);
    list->viewport()->installEventFilter(this);
  }
  panel.findChild<QToolButton*>("newFolderButton")->installEventFilter(this);
  GuardPlaces();
  GuardButtons();
  connect(panel.findChild<QFileSystemModel*>(), &QFileSystemModel::rootPathChanged, this, &FolderWays::OnShown);
  auto* const name = panel.findChild<QLineEdit*>("fileNameEdit");
  name->setValidator(new TypedPath(*this, *name));
}

// Several names stand in quotes: maybe thousands, of one folder.
bool FolderWays::HasAnswered(const QString& typed) const {
  bool hasFolder = false;
  return std::ranges::all_of(typed.split('"', Qt::SkipEmptyParts), [&](const QString& name) {
    if (!name.contains('/') && std::exchange(hasFolder, true)) return true;
    return WaitFor(name.startsWith("~/") ? QDir::homePath() + name.mid(1) : m_panel.directory().filePath(name));
  });
}

bool FolderWays::HasAnswered(const QModelIndex& item) const {
  return WaitFor(item.isValid() ? item.data(QFileSystemModel::FilePathRole).toString() : m_panel.directory().path());
}

void FolderWays::GuardPlaces() {
  auto* const places = m_panel.findChild<QAbstractItemView*>("sidebar");
  disconnect(places, SIGNAL(goToUrl(QUrl)), &m_panel,
             nullptr);  // the class is private to Qt: only the old syntax reaches its signal
  const auto enter = [this](const QModelIndex& place) { Enter(place.data(kUrlRole).toUrl().toLocalFile()); };
  connect(places, &QAbstractItemView::clicked, this, enter);
  connect(places, &QAbstractItemView::activated, this, enter);

  auto* const above = m_panel.findChild<QComboBox*>("lookInCombo");
  disconnect(above, &QComboBox::textActivated, &m_panel, nullptr);
  connect(above, &QComboBox::activated, this, [this, above](int row) {
    const QString folder = above->itemData(row, kUrlRole).toUrl().toLocalFile();
    above->setCurrentIndex(0);  // the folder that is shown, until another one is
    Enter(folder);
  });
}

void FolderWays::GuardButtons() {
  for (QAbstractButton* const button : {m_back, m_forward, m_up})
    disconnect(button, &QAbstractButton::clicked, &m_panel, nullptr);
  connect(m_back, &QAbstractButton::clicked, this, [this] { Return(m_place - 1); });
  connect(m_forward, &QAbstractButton::clicked, this, [this] { Return(m_place + 1); });
  connect(m_up, &QAbstractButton::clicked, this, [this] {
    const QString folder = m_panel.directory().absolutePath();
    Enter(folder == "/" ? QString() : QFileInfo(folder).path());
  });
}

// Before a click or a key opens anything, the item under the pointer or the current one must have answered, or else the
// folder that is shown. Keys by which Qt's lists go back or up press our buttons instead.
bool FolderWays::eventFilter(QObject* target, QEvent* event) {
  const auto type = event->type();
  if (type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick) {
    auto* const list = qobject_cast<QAbstractItemView*>(target->parent());
    const QPoint at = static_cast<const QMouseEvent&>(*event).position().toPoint();
    return !HasAnswered(list ? list->indexAt(at) : QModelIndex());
  }
  auto* const list = qobject_cast<QAbstractItemView*>(target);
  if (type != QEvent::KeyPress || !list) return false;
  const auto& key = static_cast<const QKeyEvent&>(*event);
  if (key.matches(QKeySequence::Cancel) || IsOnward(key.key())) return false;
  const bool isBack = key.key() == Qt::Key_Back || (key.key() == Qt::Key_Left && key.modifiers() == Qt::AltModifier);
  if (key.key() != Qt::Key_Backspace && !isBack) return !HasAnswered(list->currentIndex());
  (isBack ? m_back : m_up)->click();
  return true;
}

void FolderWays::Enter(const QString& folder) {
  if (!folder.isEmpty() && !WaitFor(folder)) return;
  m_panel.setDirectory(folder);
  if (m_panel.fileMode() == QFileDialog::Directory) m_panel.findChild<QLineEdit*>("fileNameEdit")->clear();
}

void FolderWays::Return(qsizetype place) {
  if (!WaitFor(m_shown.value(place))) return;
  m_place = place;
  m_panel.setDirectory(m_shown.value(place));
}

void FolderWays::OnShown(const QString& folder) {
  if (m_shown.value(m_place) != folder) {
    m_shown = m_shown.mid(0, m_place + 1) << folder;
    m_place = m_shown.size() - 1;
  }
  m_back->setEnabled(m_place > 0);
  m_forward->setEnabled(m_place + 1 < m_shown.size());
}
