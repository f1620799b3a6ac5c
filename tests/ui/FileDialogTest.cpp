#include "ui/FileDialog.h"

#include <gmock/gmock.h>

#include <QComboBox>
#include <QFileDialog>
#include <QLineEdit>
#include <QTemporaryDir>
#include <fstream>

#include "core/threads/MainQueue.h"
#include "tests/ui/Input.h"

namespace {

using testing::ElementsAre;

class FileDialog : public testing::Test {
 protected:
  FileDialog() {
    params.folder = CZR_Path(folder.path().toStdString());
    params.filters.AddFilter("*.svg");
    params.filters.AddFilter("*.jpg");
  }
  // Types a name into the panel that opens next, and presses Return.
  void Answer(const QString& name, int format = -1) {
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
  std::vector<std::string> Names(const CZR_FileDialogResult& result) {
    std::vector<std::string> names;
    for (const CZR_Path& path : result.paths) names.push_back(path.GetFilename());
    return names;
  }
  QTemporaryDir folder;
  CZR_FileDialogParams params;
};

}  // namespace

TEST_F(FileDialog, ASavedFileGetsTheEndingOfItsFormat) {
  Answer("Card 1.5");
  EXPECT_THAT(Names(ZR_SaveFile(params)), ElementsAre("Card 1.5.svg"));
  Answer("photo.JPEG");
  const CZR_FileDialogResult photo = ZR_SaveFile(params);
  EXPECT_THAT(Names(photo), ElementsAre("photo.JPEG"));
  EXPECT_EQ(photo.filter, 1);
  params.name = "Untitled.svg";
  Answer({}, 1);
  EXPECT_THAT(Names(ZR_SaveFile(params)), ElementsAre("Untitled.jpg"));
}

TEST_F(FileDialog, OpensSeveralFilesOrNone) {
  for (const char* const name : {"a.svg", "b.svg"}) std::ofstream(folder.filePath(name).toStdString()) << "<svg/>";
  params.multiple = true;
  Answer("\"a.svg\" \"b.svg\"");
  EXPECT_THAT(Names(ZR_OpenFiles(params)), ElementsAre("a.svg", "b.svg"));
  ZR_PostToMain([] { Press(QApplication::activeModalWidget(), Qt::Key_Escape); });
  EXPECT_TRUE(ZR_OpenFiles(params).paths.empty());
}
