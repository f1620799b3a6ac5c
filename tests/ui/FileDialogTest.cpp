/*
 * Runs the save and open panels with answers prepared in advance, since ZR_SaveFile and
 * ZR_OpenFiles block until the panel closes. AnswerFilePanel or CancelFilePanel therefore comes
 * before the call it is meant for. The fixture gives each test an empty temporary folder and two
 * filters, svg at index 0 and jpg at index 1.
 */
#include "ui/windows/FileDialog.h"

#include <gmock/gmock.h>

#include <QFileDialog>
#include <QLabel>
#include <QTemporaryDir>
#include <fstream>
#include <future>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "core/threads/MainQueue.h"
#include "draw/Image.h"
#include "tests/ui/FilePanel.h"

namespace {

using testing::ElementsAre;

class FileDialog : public testing::Test {
 protected:
  FileDialog() {
    params.folder = CZR_Path(folder.path().toStdString());
    params.filters.AddFilter("*.svg");
    params.filters.AddFilter("*.jpg");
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
  AnswerFilePanel("Card 1.5");
  // The ".5" is no ending of a known format, so it stays part of the name and ".svg" is added.
  EXPECT_THAT(Names(ZR_SaveFile(params)), ElementsAre("Card 1.5.svg"));
  AnswerFilePanel("photo.JPEG");
  const CZR_FileDialogResult photo = ZR_SaveFile(params);
  EXPECT_THAT(Names(photo), ElementsAre("photo.JPEG"));
  // The typed ending picks the filter, whatever its case, and is kept as typed.
  EXPECT_EQ(photo.filter, 1);
  params.name = "Untitled.svg";
  // No name is typed, so the proposed one stands; choosing filter 1 swaps its ending for ".jpg".
  AnswerFilePanel({}, 1);
  EXPECT_THAT(Names(ZR_SaveFile(params)), ElementsAre("Untitled.jpg"));
}

// With the ending that the panel adds, too.
TEST_F(FileDialog, AFileIsReplacedOnlyAfterAQuestion) {
  std::ofstream(folder.filePath("Anton.svg").toStdString()) << "last week's";
  std::vector<std::string> asked;
  const auto messageBox = std::exchange(ZR_Platform().messageBox, [&](const CZR_MessageBox& box) {
    asked.push_back(box.text);
    // After a "No!!" the panel opens again within the same ZR_SaveFile, so its next answer has to
    // be ready before this returns. Berta.svg does not exist and raises no question.
    if (asked.size() == 1) AnswerFilePanel("Berta");
    return asked.size() == 1 ? "No!!"_code : "ok  "_code;
  });
  AnswerFilePanel("Anton");
  EXPECT_THAT(Names(ZR_SaveFile(params)), ElementsAre("Berta.svg"));
  AnswerFilePanel("Anton");
  EXPECT_THAT(Names(ZR_SaveFile(params)), ElementsAre("Anton.svg"));
  EXPECT_THAT(asked, ElementsAre(testing::HasSubstr("Anton.svg"), testing::HasSubstr("Anton.svg")));
  ZR_Platform().messageBox = messageBox;
}

TEST_F(FileDialog, BeginsWhereTheLastFileWas) {
  params.folder = {};
  AnswerFilePanel(folder.filePath("typed.svg"));
  ZR_SaveFile(params);
  AnswerFilePanel("next");
  // Only the bare name is typed and no folder is given, so the folder must come from the save
  // before.
  EXPECT_EQ(ZR_SaveFile(params).paths.at(0).GetPath(), folder.filePath("next.svg").toStdString());
}

TEST_F(FileDialog, OpensSeveralFilesOrNone) {
  for (const char* const name : {"a.svg", "b.svg"}) std::ofstream(folder.filePath(name).toStdString()) << "<svg/>";
  params.multiple = true;
  AnswerFilePanel("\"a.svg\" \"b.svg\"");
  EXPECT_THAT(Names(ZR_OpenFiles(params)), ElementsAre("a.svg", "b.svg"));
  CancelFilePanel();
  EXPECT_TRUE(ZR_OpenFiles(params).paths.empty());
}

TEST_F(FileDialog, APreviewThatDoesNotComeKeepsNobodyWaiting) {
  std::promise<void> answer;
  // One preview waits until the end of the test, so previews must not run on the main thread. A
  // shared future keeps the lambda copyable.
  params.preview = [silent = answer.get_future().share()](const CZR_Path& file, long side) {
    if (file.GetFilename() == "silent.svg") silent.wait();
    CZR_Image red(side, side, 24);
    // Red sits in the lowest byte of a packed colour.
    red.FillPacked(0x0000FF);
    return red;
  };
  QColor seen;
  ZR_PostToMain([&] {
    auto* const panel = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
    const auto* const view = panel->findChild<QLabel*>("preview");
    for (const char* const name : {"silent.svg", "a.svg"}) emit panel->currentChanged(folder.filePath(name));
    // Lets the finished picture reach the panel; the one for a.svg has to appear although
    // silent.svg, asked for first, is still waiting.
    ZR_RunMainUntil([&] { return !view->pixmap().isNull(); });
    seen = view->pixmap().toImage().pixelColor(9, 9);
    Press(panel, Qt::Key_Escape);
  });
  EXPECT_TRUE(ZR_OpenFiles(params).paths.empty());
  EXPECT_EQ(seen, QColor(Qt::red));
  // Set only after the panel has closed, which shows that closing does not wait for the preview
  // either.
  answer.set_value();
}
