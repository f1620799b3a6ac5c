#include "formats/dialogs/VyrnImportPdfDialog.h"
#include "tests/ui/Modal.h"

using testing::ElementsAre;

TEST(PageDialog, StepsWithinTheFileAndPreviewsEachPageOnce) {
  struct Recorder : CZR_VyrnObjectImporter {
    explicit Recorder(std::vector<long>& list) : pages(list) {}
    ObjectPtr Import(const CZR_Path&, ImportFlags) override { return nullptr; }
    ObjectPtr ImportPage(const CZR_Path&, long page, ImportFlags flags) override {
      if (flags == ImportFlags::Preview) pages.push_back(page);
      return nullptr;
    }
    std::vector<long>& pages;
  };
  std::vector<long> previewed, read;
  std::vector<QString> shown;
  InNextDialog(
      [&](QWidget* dialog) {
        QWidget* const box = FindShown(dialog, "ePag"_code);
        const auto note = [&] { shown.push_back(ZR_LineOf(box)->text()); };
        const auto click = [&](Code code) { Click(FindShown(dialog, code)), note(); };
        EXPECT_EQ(dialog->windowTitle(), "Import MTC");
        for (const Code code : {"bPrv"_code, "bNxt"_code, "cPrv"_code, "bLst"_code, "bNxt"_code, "bBeg"_code})
          click(code);
        for (const char* typed : {"40", "0", "2"}) Enter(box, typed), note();
        click("ok  "_code);  // that page cannot be read
        click("bNxt"_code);
      },
      "ok  "_code);
  CZR_VyrnImportPdfDialog dialog(
      CZR_Path("a.mtc"), 12, [&] { return std::make_unique<Recorder>(previewed); },
      [&](long page, ImportFlags) { return read.push_back(page), page != 1; });
  EXPECT_TRUE(dialog.Ask());
  EXPECT_THAT(shown, ElementsAre("1", "2", "2", "12", "12", "1", "12", "1", "2", "2", "3"));
  EXPECT_THAT(previewed, ElementsAre(1, 11, 0, 2));
  EXPECT_THAT(read, ElementsAre(1, 2));
}
