// The buttons and places that lead from folder to folder in Qt's own file panel. Qt reads a folder on the main thread
// before it shows it, and one on a server that has gone would block the program: here each way first waits, with a
// Cancel, until the folder answers.
#pragma once

#include <QFileDialog>

class QAbstractButton;
class QModelIndex;

class FolderWays : public QObject {
 public:
  explicit FolderWays(QFileDialog& panel);

  // True when the folders of the typed path have answered, even if the answer was that there is none.
  bool HasAnswered(const QString& typed) const;

 private:
  bool HasAnswered(const QModelIndex& item) const;
  bool eventFilter(QObject* target, QEvent* event) override;
  void GuardPlaces();
  void GuardButtons();

  void Enter(const QString& folder);  // empty: the level above all folders
  void Return(qsizetype place);
  void OnShown(const QString& folder);

  QFileDialog& m_panel;
  QAbstractButton *m_back, *m_forward, *m_up;
  QStringList m_shown;    // the folders that the panel has shown so far
  qsizetype m_place = 0;  // in that list: the folder that it shows now
};
