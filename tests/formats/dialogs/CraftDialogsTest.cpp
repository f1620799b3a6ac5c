#include <gtest/gtest.h>

#include <QApplication>
#include <QCheckBox>
#include <QDropEvent>
#include <QLabel>
#include <QMimeData>

#include "core/settings/groups/FileSettings.h"
#include "document/objects/VyrnObject.h"
#include "formats/dialogs/VyrnBatchFcmDialog.h"
#include "formats/dialogs/VyrnImportDxfDialog.h"
#include "tests/ui/Modal.h"

static std::string TextOf(QWidget* dialog, Code code) {
  return static_cast<QLabel*>(FindShown(dialog, code))->text().toStdString();
}

static void Tick(QWidget* dialog, Code box) { static_cast<QCheckBox*>(FindShown(dialog, box))->click(); }

TEST(DxfDialog, TellsTheSizeThatTheImportWillHave) {
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("a.dxf");
  file.WriteWholeFile("0\nSECTION\n2\nENTITIES\n0\nCIRCLE\n40\n12.7\n0\nENDSEC\n0\nEOF\n");
  InNextDialog(
      [](QWidget* dialog) {
        EXPECT_EQ(TextOf(dialog, "sSz1"_code), "25.40 x 25.40 \" (645.16 x 645.16 mm)");
        Press(FindShown(dialog, "mUni"_code), Qt::Key_End);
        Press(FindShown(dialog, "mScl"_code), Qt::Key_End);
        EXPECT_EQ(TextOf(dialog, "sSz0"_code), "1.00 x 1.00 \" (25.40 x 25.40 mm)");
        EXPECT_EQ(TextOf(dialog, "sSz1"_code), "10.00 x 10.00 \" (254.00 x 254.00 mm)");
      },
      "ok  "_code);
  CZR_VyrnObjectImporterDxf importer;
  ASSERT_TRUE(CZR_VyrnImportDxfDialog(file).Ask(importer));
  EXPECT_NEAR(importer.Import(file, {})->GetWidth(), 10, 1e-9);
}

// What was chosen for a file that states none is the next such file's.
TEST(DxfDialog, AStatedUnitCountsWhateverWasChosenLast) {
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("a.dxf");
  const auto askFor = [&](const std::string& header) {
    file.WriteWholeFile(header + "0\nSECTION\n2\nENTITIES\n0\nCIRCLE\n40\n12.7\n0\nENDSEC\n0\nEOF\n");
    InNextDialog([](QWidget*) {}, "ok  "_code);
    CZR_VyrnObjectImporterDxf importer;
    EXPECT_TRUE(CZR_VyrnImportDxfDialog(file).Ask(importer));
    return importer.Import(file, {})->GetWidth();
  };
  ZR_Settings<FileSettings>().import_dxf_scale = 4;  // 1:1
  ZR_Settings<FileSettings>().import_dxf_units = int(DxfUnits::Millimetres);
  EXPECT_NEAR(askFor("0\nSECTION\n2\nHEADER\n9\n$INSUNITS\n70\n1\n0\nENDSEC\n"), 25.4, 1e-9);
  EXPECT_NEAR(askFor("0\nSECTION\n2\nHEADER\n9\n$INSUNITS\n70\n0\n0\nENDSEC\n"), 1, 1e-9);
  EXPECT_NEAR(askFor(""), 1, 1e-9);
}

TEST(BatchFcmDialog, ConvertsADroppedFolderOntoTheDesktop) {
  const CZR_Path folder = CZR_Path().SetInTemporaryFolder("dropped"), below = CZR_Path().SetInFolder("below", folder);
  folder.CreateFolder(), below.CreateFolder();
  CZR_Path().SetInFolder("a.svg", below).WriteWholeFile("<svg><circle r='20'/></svg>");
  InNextDialog(
      [&](QWidget* dialog) {
        for (const Code box : {"cSub"_code, "cStr"_code}) Tick(dialog, box);
        QMimeData data;
        data.setUrls({QUrl::fromLocalFile(folder.GetPath().c_str())});
        constexpr Qt::DropActions kOffered = Qt::CopyAction | Qt::MoveAction;
        QDragEnterEvent enter({5, 5}, kOffered, &data, Qt::LeftButton, Qt::ShiftModifier);  // which asks for a move
        QDropEvent drop({5, 5}, kOffered, &data, Qt::LeftButton, Qt::ShiftModifier);
        for (QEvent* const event : std::array<QEvent*, 2>{&enter, &drop})
          QApplication::sendEvent(FindShown(dialog, "uDrp"_code), event);
        EXPECT_EQ(enter.dropAction(), Qt::CopyAction);
        EXPECT_EQ(drop.dropAction(), Qt::CopyAction) << "the source would delete the folder";
        ZR_RunMainUntil([&] { return !TextOf(dialog, "sSta"_code).empty(); });
        EXPECT_EQ(TextOf(dialog, "sSta"_code), "Done: 1 of 1 converted.");
      },
      "not!"_code);
  CZR_VyrnBatchFcmDialog().Run();
  EXPECT_TRUE(CZR_Path().SetOnDesktop("below/a.fcm").FileExists());
}
