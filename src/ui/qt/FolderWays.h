// The ways from folder to folder in Qt's own file panel. Qt looks at a folder on the main thread before it shows it:
// here each way first waits until that one has answered, with a Cancel.
#pragma once

#include <QFileDialog>

class QAbstractButton;
class QModelIndex;

class FolderWays : public QObject {
 public:
  explicit FolderWays(QFileDialog& panel);

  // Whether all that is typed has answered, be it with "there is none".
  bool HasAnswered(const QString& typed) const;

 private:
  bool HasAnswered(const QModelIndex& item) const;
  bool eventFilter(QObject* target, QEvent* event) override;
  void GuardPlaces();
  void GuardButtons();

  void Enter(const QString& folder);  // empty: the one above all others
  void Return(qsizetype place);
  void OnShown(const QString& folder);

  QFileDialog& m_panel;
  QAbstractButton *m_back, *m_forward, *m_up;
  QStringList m_shown;    // the folders that the panel has shown so far
  qsizetype m_place = 0;  // in that list: the folder that it shows now
};
