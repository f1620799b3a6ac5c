// What came from somebody else's file may look like HTML, which names further files.
#include <gtest/gtest.h>

#include <QHelpEvent>
#include <QImage>
#include <QLabel>
#include <QMessageBox>
#include <QTemporaryDir>

#include "tests/ui/Controls.h"

namespace {

constexpr int kTall = 2000;

QWidget* FindTip() {
  for (QWidget* const window : QApplication::topLevelWidgets())
    if (window->isVisible() && window->objectName() == "qtooltip_label") return window;
  return nullptr;
}

}  // namespace

TEST(PlainText, NoTextShowsThePictureThatItNames) {
  const QTemporaryDir folder;
  QImage(4, kTall, QImage::Format_RGB32).save(folder.filePath("a.png"));
  const QString name = "<img src=\"" + folder.filePath("a.png") + "\">";

  Controls dialog;
  dialog.label.SetText(name.toStdString());
  EXPECT_LT(dialog.Find("sSta"_code)->sizeHint().height(), kTall);

  dialog.label.SetToolTip(name.toStdString());
  QWidget* const label = dialog.Find("sSta"_code);
  QHelpEvent hover(QEvent::ToolTip, QPoint(1, 1), label->mapToGlobal(QPoint(1, 1)));
  QApplication::sendEvent(label, &hover);
  ASSERT_TRUE(FindTip());
  EXPECT_LT(FindTip()->height(), kTall);
  EXPECT_EQ(qobject_cast<QLabel*>(FindTip())->text(), name);
  FindTip()->hide();

  int height = kTall;
  ZR_PostToMain([&height] {
    QWidget* const panel = QApplication::activeModalWidget();
    height = panel->height();
    panel->close();
  });
  QMessageBox::warning(nullptr, "Delete", name);  // as the file panel asks
  EXPECT_LT(height, kTall);
}
