#include <gtest/gtest.h>

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QDropEvent>
#include <QLabel>
#include <QMimeData>

#include "document/objects/VyrnObject.h"
#include "formats/dialogs/VyrnBatchFcmDialog.h"
#include "formats/dialogs/VyrnImportDxfDialog.h"
#include "tests/ui/Modal.h"

static std::string TextOf(QWidget* dialog, Code code) {
  return static_cast<QLabel*>(FindShown(dialog, code))->text().toStdString();
}

static void Tick(QWidget* dialog, Code box) { static_cast<QCheckBox*>(FindShown(dialog, box))->click(); }

// And nothing of it is there for the next drawing.
TEST(DxfDialog, TellsTheUnitAndTheSizeThatTheImportWillHave) {
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("a.dxf");
  file.WriteWholeFile("0\nSECTION\n2\nENTITIES\n0\nCIRCLE\n40\n12.7\n0\nENDSEC\n0\nEOF\n");
  const std::string inch = "1 × 1 in (25.40 × 25.40 mm)";
  const auto ask = [&](void (*choose)(QWidget * dialog)) {
    InNextDialog(
        [&](QWidget* dialog) {
          const auto* const units = qobject_cast<QComboBox*>(FindShown(dialog, "mUni"_code));
          EXPECT_EQ(units->currentText(), "Automatic (mm)") << "as the document";
          EXPECT_EQ(TextOf(dialog, "sSz1"_code), inch);
          choose(dialog);
        },
        "ok  "_code);
    CZR_VyrnObjectImporterDxf importer;
    importer.m_place.unit = Unit::Centimetre;
    EXPECT_TRUE(CZR_VyrnImportDxfDialog(file).Ask(importer));
    return importer.Import(file, {})->GetWidth();
  };
  const double chosen = ask([](QWidget* dialog) {
    Press(FindShown(dialog, "mUni"_code), Qt::Key_Down);
    EXPECT_EQ(TextOf(dialog, "sSz0"_code), "25.40 × 25.40 in (645.16 × 645.16 mm)");
    Press(FindShown(dialog, "mScl"_code), Qt::Key_End);
    EXPECT_EQ(TextOf(dialog, "sSz1"_code), "254 × 254 in (6451.60 × 6451.60 mm)");
  });
  EXPECT_NEAR(chosen, 254, 1e-9);
  EXPECT_NEAR(ask([](QWidget*) {}), 1, 1e-9);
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
