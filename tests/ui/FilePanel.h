// Answers the panels in which files are chosen.
#pragma once

#include <QComboBox>
#include <QLineEdit>

#include "core/threads/MainQueue.h"
#include "tests/ui/Input.h"

// Types a name into the panel that opens next, and presses Return. A null name leaves what is there; format: how many
// rows down in the list of formats.
inline void AnswerFilePanel(const QString& name, int format = -1) {
  ZR_PostToMain([=] {
    QWidget* const panel = QApplication::activeModalWidget();
    auto* const formats = panel->findChild<QComboBox*>("fileTypeCombo");
    auto* const edit = panel->findChild<QLineEdit*>("fileNameEdit");
    ZR_RunMainUntil([&] { return edit->hasFocus(); });
    if (!name.isNull()) {
      edit->selectAll();
      Type(edit, name);
    }
    for (int i = 0; i < format; ++i) Press(formats, Qt::Key_Down);
    Press(edit, Qt::Key_Return);
  });
}

inline void CancelFilePanel() {
  ZR_PostToMain([] { Press(QApplication::activeModalWidget(), Qt::Key_Escape); });
}
