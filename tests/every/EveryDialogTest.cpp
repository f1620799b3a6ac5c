// The driver inspects each dialog that a command or a script opens, as it is filled. Here are all layouts as they are
// drawn, also of dialogs that only other dialogs open. ZR_PICTURES=FOLDER leaves a picture of each.
#include <gmock/gmock.h>

#include <QWidget>

#include "core/files/VyrnAppFolders.h"
#include "tests/driver/Widgets.h"
#include "tests/every/Program.h"

TEST(EveryDialog, OfTheStartIsWhole) {
  Program& program = Program::Get();
  program.OpenSample({});
  program.Run("command mZmf");
  QWidget& window = *program.GetWindow().GetNative().GetWidget();
  EXPECT_THAT(ZR_InspectWindow(window), testing::IsEmpty());
  ZR_LeavePicture(window, "main");
  for (const CZR_Path& log : GetAppFolders()[AppFolder::Logs].GetChildPaths())
    EXPECT_FALSE(CZR_String(ZR_AsText(*log.ReadWholeFile())).Contains(" has no control "));
}

TEST(EveryDialog, HasALayoutThatShowsItsTexts) {
  Program::Get();
  for (const CZR_Path& layout : CZR_Path("res/en.lproj").GetChildPaths()) {
    if (layout.GetExtension() != "ui") continue;
    CZR_String name = layout.GetFilename();
    name.RemoveSuffix(".ui");
    CZR_Dialog dialog;
    ASSERT_TRUE(dialog.CreateWindow(name)) << name;
    dialog.Show(true);
    QWidget& window = *dialog.GetNative().GetWidget();
    auto faults = ZR_InspectWindow(window);
    // No cutter has all of their controls; the cut dialogs' tests look at each model's keys.
    if (name.Contains("CutSettingsPane_General") || name.Contains("MaterialControls") ||
        name.Contains("CutterSettings"))
      std::erase_if(faults, [](const std::string& fault) { return fault.find("key taken") != std::string::npos; });
    EXPECT_THAT(faults, testing::IsEmpty());
    ZR_LeavePicture(window, "layout " + name);
  }
}
