// Documents in the main window, from the first object to the closed file, and what a killed program leaves.
#include <gmock/gmock.h>

#include <sys/stat.h>

#include <QDir>
#include <QFileDialog>
#include <QLabel>
#include <QProcess>
#include <QTemporaryDir>
#include <deque>
#include <filesystem>
#include <iostream>

#include "app/VyrnWorkspaceDialog.h"
#include "app/dialogs/VyrnImportDialog.h"
#include "app/documents/Export.h"
#include "app/documents/Import.h"
#include "app/documents/Pages.h"
#include "app/documents/Recovery.h"
#include "app/documents/Save.h"
#include "canvas/SelectionEdits.h"
#include "core/MessageBox.h"
#include "core/files/AtomicFile.h"
#include "core/files/VyrnAppFolders.h"
#include "core/platform/Platform.h"
#include "core/settings/groups/MatSettings.h"
#include "core/threads/Job.h"
#include "cutting/models/CutterCatalogue.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/DocumentHooks.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/EditScope.h"
#include "document/undo/RecoveryMark.h"
#include "document/undo/UndoFolder.h"
#include "document/undo/UndoManager.h"
#include "formats/base/Formats.h"
#include "generators/VyrnLatticeSettings.h"
#include "generators/VyrnLineFill.h"
#include "generators/VyrnPatternFill.h"
#include "generators/stones/Settings.h"
#include "library/FileTags.h"
#include "library/VyrnMyLibraryManager.h"
#include "project/FileFormats.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "raster/VyrnObjectImage.h"
#include "tests/KeptSettings.h"
#include "tests/document/undo/History.h"
#include "tests/raster/Pictures.h"
#include "tests/ui/FilePanel.h"
#include "tests/ui/Modal.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

class Documents : public testing::Test {
 protected:
  Documents() {
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    ZR_DocumentHooks().saveProject = [](const CZR_VyrnDocument& document, const CZR_Path& path) {
      return bool(CZR_VyrnVyrpWriter().Write(path, document, WriteFlags::Recovered));
    };
    GetAppFolders().CreateFolders();
    ZR_Platform().messageBox = [this](const CZR_MessageBox& box) {
      asked.push_back(box.text);
      if (answers.empty()) return "not!"_code;
      const Code answer = answers.front();
      answers.pop_front();
      return answer;
    };
    EXPECT_TRUE(window.Open());
    QApplication::processEvents();
  }
  ~Documents() override { ZR_Platform().messageBox = m_messageBox; }

  // The menus know of a change when it is over.
  bool Command(Code code) {
    const bool isKnown = window.OnCommand(code);
    QApplication::processEvents();
    return isKnown;
  }
  void Draw(double x, double y) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    shape->GetPathList().AddRect({0, 0, 192.5, 96.125});
    shape->SetName("Card");
    EXPECT_TRUE(window.AddObjectToPage(std::move(shape), {.where = Placing::AtPoint, .point = {x, y}}));
  }
  void NewDrawing() {
    window.NewDocument();
    Draw(1, 2);
  }
  std::string Report() {
    return window.GetDocument() ? ZR_ReportDocument(*window.GetDocument(), ReportIds::Hidden) : "none";
  }
  std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const ObjectPtr& object : window.GetCurrentPage()->GetRoot().GetChildren())
      names.push_back(object->GetName().value);
    return names;
  }
  CZR_Path PathOf(const char* name) const { return CZR_Path(folder.filePath(name).toStdString()); }

  QTemporaryDir folder;
  std::deque<Code> answers;
  std::vector<std::string> asked;
  const std::shared_ptr<void> m_settings = KeepSettings();
  CZR_VyrnWorkspaceDialog window;

 private:
  const std::function<Code(const CZR_MessageBox&)> m_messageBox = ZR_Platform().messageBox;
};

}  // namespace

TEST_F(Documents, SavedClosedAndOpenedAgainTheyAreTheSame) {
  NewDrawing();
  Draw(4.25, 3);
  AnswerFilePanel(folder.filePath("card"));
  Command("save"_code);
  EXPECT_EQ(window.GetDocument()->GetFilePath(), PathOf("card.vyrp5"));
  Draw(6, 6);
  window.SelectTool(21);
  Command("save"_code);  // in its place
  const std::string report = Report();
  Command("clos"_code);
  EXPECT_FALSE(window.GetDocument());
  EXPECT_TRUE(Command(5000));  // the recent one
  EXPECT_EQ(Report(), report);
  EXPECT_EQ(window.GetDocument()->GetName(), "card");
  EXPECT_EQ(window.GetDocument()->toolData.tool, 0);
  EXPECT_THAT(asked, IsEmpty());
}

TEST_F(Documents, ChangedOnesAreAskedForAndEachAnswerDoesWhatItSays) {
  NewDrawing();
  answers = {"not!"_code};
  Command("clos"_code);
  EXPECT_TRUE(window.GetDocument());

  // A cancelled save panel ends the closing for good.
  answers = {"ok  "_code};
  CancelFilePanel();
  Command("clos"_code);
  EXPECT_TRUE(window.GetDocument());
  AnswerFilePanel(folder.filePath("a"));
  Command("save"_code);
  ASSERT_TRUE(window.GetDocument());
  EXPECT_EQ(asked.size(), 2u);

  Command("undV"_code);  // is a change, too
  answers = {"ok  "_code};
  Command("clos"_code);
  EXPECT_FALSE(window.GetDocument());
  EXPECT_EQ(asked.size(), 3u);

  NewDrawing();
  answers = {"No!!"_code};
  Command("clos"_code);
  EXPECT_FALSE(window.GetDocument());

  // Also what is no edit is a change.
  for (const Code code : {"mSz3"_code, "mMoH"_code, "mObL"_code}) {
    ASSERT_TRUE(window.OpenFile(PathOf("a.vyrp5")));
    Command(code);
    answers = {"No!!"_code};
    Command("clos"_code);
    EXPECT_TRUE(answers.empty()) << ZR_CodeText(code);
  }
  window.NewDocument();
  Command("mSz3"_code);
  Command("clos"_code);
  EXPECT_FALSE(window.GetDocument());  // nothing to lose

  ASSERT_TRUE(window.OpenFile(PathOf("a.vyrp5")));
  EXPECT_THAT(Names(), IsEmpty());
}

TEST_F(Documents, EachHasAFileOfItsOwn) {
  NewDrawing();
  AnswerFilePanel(folder.filePath("a"));
  Command("save"_code);
  PathOf("a.vyrp5").DeleteFile();  // or the panel asks whether to replace it
  NewDrawing();
  AnswerFilePanel(folder.filePath("a"));
  Command("svas"_code);
  EXPECT_THAT(asked, ElementsAre(testing::StartsWith("“a.vyrp5” is open")));
  EXPECT_TRUE(window.GetDocument()->GetFilePath().IsEmpty());
}

TEST_F(Documents, QuittingAsksForAllAtOnce) {
  bool hasQuit = false;
  window.m_OnQuit.Add([&](int) { hasQuit = true; });
  for (int i = 0; i < 3; ++i) NewDrawing();
  InNextDialog([](QWidget*) {}, "not!"_code);
  EXPECT_FALSE(window.OnClose());
  EXPECT_EQ(window.GetDocuments().GetDocuments().size(), 3u);
  EXPECT_FALSE(hasQuit);
  InNextDialog([](QWidget*) {}, "No!!"_code);
  EXPECT_TRUE(window.OnClose());
  EXPECT_TRUE(hasQuit);
}

TEST_F(Documents, WhatOthersHaveSavedIsNotOverwrittenWithoutAQuestion) {
  NewDrawing();
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("a.vyrp5")));
  const auto change = [this](std::string_view text) { EXPECT_TRUE(PathOf("a.vyrp5").WriteWholeFile(text)); };
  const auto is = [this](std::string_view text) {
    return ZR_AsText(PathOf("a.vyrp5").ReadWholeFile().value()) == text;
  };
  change("theirs");
  answers = {"not!"_code};
  EXPECT_FALSE(ZR_Save(window));
  EXPECT_TRUE(is("theirs"));
  answers = {"ok  "_code};  // as Return does
  AnswerFilePanel({});
  EXPECT_TRUE(ZR_Save(window));
  EXPECT_TRUE(is("theirs"));
  EXPECT_EQ(window.GetDocument()->GetFilePath(), PathOf("a 2.vyrp5"));
  EXPECT_TRUE(ZR_Save(window)) << "nobody else has changed that one";

  ASSERT_TRUE(ZR_SaveTo(window, PathOf("a.vyrp5")));
  change("theirs");
  answers = {"No!!"_code};
  EXPECT_TRUE(ZR_Save(window));
  EXPECT_FALSE(is("theirs"));
  EXPECT_EQ(asked.size(), 3u);

  // The library writes there, too, for the same user.
  EXPECT_TRUE(ZR_WriteProjectTags(PathOf("a.vyrp5"), {.title = "Birthday", .keywords = {"cake"}}));
  EXPECT_TRUE(ZR_Save(window));
  EXPECT_EQ(asked.size(), 3u);
  EXPECT_EQ(ZR_ReadProjectTags(PathOf("a.vyrp5"))->tags.title, "Birthday");
  EXPECT_EQ(ZR_ReadProjectTags(PathOf("a.vyrp5"))->tags.GetKeyword(0), "cake");

  // But not for others: their work stays theirs.
  change(ZR_AsText(PathOf("a 2.vyrp5").ReadWholeFile().value()));
  EXPECT_TRUE(ZR_WriteProjectTags(PathOf("a.vyrp5"), {.title = "Birthday"}));
  EXPECT_FALSE(ZR_Save(window));
  EXPECT_EQ(asked.size(), 4u);
}

TEST_F(Documents, AreReadAgainWhereOthersHaveSaved) {
  NewDrawing();
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("theirs.vyrp5")));
  const std::string theirs = Report();
  Draw(5, 5);
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("a.vyrp5")));
  for (const bool reverts : {true, false}) {
    ASSERT_TRUE(PathOf("a.vyrp5").WriteWholeFile(ZR_AsText(PathOf("theirs.vyrp5").ReadWholeFile().value())));
    reverts ? void(Command("rvrt"_code)) : void(window.OpenFile(PathOf("a.vyrp5")));
    EXPECT_EQ(Report(), theirs);
    Draw(7, 7);
    ASSERT_TRUE(ZR_SaveTo(window, PathOf("a.vyrp5")));
  }
  EXPECT_THAT(asked, IsEmpty());
}

TEST_F(Documents, FollowTheirFileWhenTheLibraryMovesIt) {
  NewDrawing();
  ASSERT_TRUE(QDir(folder.path()).mkdir("cards"));
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("cards/a.vyrp5")));
  CZR_VyrnMyLibraryManager& library = ZR_Library(Library::Projects);
  ASSERT_TRUE(library.Move(PathOf("cards/a.vyrp5"), PathOf("cards/b.vyrp5")));
  EXPECT_EQ(window.GetDocument()->GetName(), "b");
  ASSERT_TRUE(library.Move(PathOf("cards"), PathOf("old cards")));
  Draw(5, 5);
  EXPECT_TRUE(ZR_Save(window));
  EXPECT_EQ(window.GetDocument()->GetFilePath(), PathOf("old cards/b.vyrp5"));
  EXPECT_THAT(asked, IsEmpty());
}

TEST_F(Documents, TheLastCopyIsNotClosedWithoutAQuestion) {
  NewDrawing();
  ASSERT_TRUE(QDir(folder.path()).mkdir("stick"));
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("stick/a.vyrp5")));
  PathOf("stick").DeleteFile();
  Command("clos"_code);
  EXPECT_TRUE(window.GetDocument());
  EXPECT_FALSE(ZR_SaveTo(window, PathOf("stick/a.vyrp5")));
  EXPECT_THAT(asked,
              ElementsAre(testing::HasSubstr("save your changes"), testing::HasSubstr("Its folder is not there")));
}

// Somebody has cut, changed nothing, and goes home.
TEST_F(Documents, WhatACutHasNotedIsSavedWithoutAQuestionUnlessTheFileIsAnother) {
  const auto cut = [this] {
    window.GetDocument()->GetCutPlan().mirror.x ^= true;
    ZR_MarkNoted(*window.GetDocument());
    EXPECT_FALSE(window.GetDocument()->GetUndoManager().HasUnsavedChanges());
  };
  NewDrawing();
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("a.vyrp5")));
  cut();
  NewDrawing();
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("b.vyrp5")));
  EXPECT_TRUE(window.OnClose());
  EXPECT_THAT(asked, IsEmpty());
  ASSERT_TRUE(window.OpenFile(PathOf("a.vyrp5")));
  EXPECT_TRUE(window.GetDocument()->GetCutPlan().mirror.x);

  const auto before = PathOf("a.vyrp5").ReadWholeFile();
  cut();
  Command("clos"_code);
  EXPECT_FALSE(window.GetDocument());
  EXPECT_EQ(PathOf("a.vyrp5").ReadWholeFile(), before) << "it was only opened here";

  ASSERT_TRUE(window.OpenFile(PathOf("a.vyrp5")));
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("a.vyrp5")));
  cut();
  ASSERT_TRUE(PathOf("a.vyrp5").WriteWholeFile("theirs"));
  Command("clos"_code);
  EXPECT_TRUE(window.GetDocument());
  EXPECT_THAT(asked, ElementsAre(testing::HasSubstr("save your changes")));
  EXPECT_EQ(ZR_AsText(PathOf("a.vyrp5").ReadWholeFile().value()), "theirs");

  ASSERT_TRUE(ZR_SaveTo(window, PathOf("a.vyrp5")));
  cut();
  Draw(5, 5);
  Command("clos"_code);
  EXPECT_EQ(asked.size(), 2u) << "for the drawing";
}

TEST_F(Documents, ANameThatIsNoneForFilesIsProposedAsOne) {
  NewDrawing();
  window.GetDocument()->SetName("Cards 5/7");
  for (const Code code : {"save"_code, "svas"_code}) {
    QString proposed;
    ZR_PostToMain([&proposed] {
      auto* const panel = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
      proposed = QFileInfo(panel->selectedFiles().value(0)).fileName();
      panel->reject();
    });
    Command(code);
    EXPECT_EQ(proposed, "Cards 5-7.vyrp5");
  }
}

TEST_F(Documents, AFileThatNeverAnswersIsLeftBehind) {
  struct Impatient : JobWindow {
    void SetStatus(std::string_view) override {}
    void SetProgress(long, long) override {}
    bool IsCancelled() const override { return hasTold = true; }
    bool HasToldOfCancel() const override { return hasTold; }
    void RunModal() override {
      ZR_RunMainUntil([this] { return hasEnded; });
    }
    void End() override { hasEnded = true; }
    mutable std::atomic<bool> hasTold = false;
    bool hasEnded = false;
  };
  const auto before =
      std::exchange(ZR_Platform().jobWindow, [](std::string_view) { return std::make_unique<Impatient>(); });
  for (const char* const name : {"a.vyrp5", "a.svg"}) {
    ASSERT_EQ(mkfifo(PathOf(name).GetPath().c_str(), 0600), 0);
    EXPECT_FALSE(window.OpenFile(PathOf(name)));
  }
  ZR_Platform().jobWindow = before;
  EXPECT_THAT(asked, IsEmpty());
}

TEST_F(Documents, EachOfManyFilesThatCannotBeReadIsNamed) {
  ZR_AddFileFormats();
  NewDrawing();
  CZR_PathList files;
  std::vector<testing::Matcher<const std::string&>> names;
  for (int pupil = 0; pupil < 30; ++pupil) {
    const char* const content = pupil % 3 == 0 ? "" : pupil % 3 == 1 ? "<svg><text>Mia</text></svg>" : "<html/>";
    files.push_back(PathOf(ZR_FormatText("pupil %d.%s", pupil, pupil % 4 == 0 ? "webp" : "svg").c_str()));
    files.back().WriteWholeFile(std::string_view(content));
    names.push_back(testing::HasSubstr(files.back().GetFilename()));
  }
  window.OpenFiles(files);
  ASSERT_EQ(asked.size(), 1u);
  EXPECT_THAT(asked[0], testing::AllOfArray(names));
  EXPECT_LT(std::ranges::count(asked[0], '\n'), 45);  // on a screen
}

TEST_F(Documents, RevertKeepsTheDocumentUntilItsFileIsRead) {
  NewDrawing();
  AnswerFilePanel(folder.filePath("a"));
  Command("save"_code);
  const std::string saved = Report();
  const std::optional<Bytes> file = PathOf("a.vyrp5").ReadWholeFile();
  NewDrawing();
  Command(4000);
  Draw(5, 5);
  const std::string changed = Report();

  ASSERT_TRUE(PathOf("a.vyrp5").WriteWholeFile("damaged"));
  answers = {"ok  "_code};
  Command("rvrt"_code);
  EXPECT_EQ(Report(), changed);

  ASSERT_TRUE(PathOf("a.vyrp5").WriteWholeFile(ZR_AsText(*file)));
  answers = {"ok  "_code};
  Command("rvrt"_code);
  EXPECT_EQ(Report(), saved);
  EXPECT_EQ(window.GetDocuments().GetAt(0), window.GetDocument());
  EXPECT_EQ(window.GetDocuments().GetDocuments().size(), 2u);

  // Without a file it is emptied.
  Command(4001);
  const std::string drawn = Report();
  answers = {"ok  "_code};
  Command("rvrt"_code);
  EXPECT_THAT(Names(), IsEmpty());
  Command("undV"_code);
  EXPECT_EQ(Report(), drawn);
}

TEST_F(Documents, AFileWithMoreThanCanBeShownIsNotSavedOver) {
  NewDrawing();
  AnswerFilePanel(folder.filePath("a"));
  Command("save"_code);
  Command("clos"_code);
  std::string text(ZR_AsText(PathOf("a.vyrp5").ReadWholeFile().value()));
  text.insert(text.find("</objects>"), "<hologram depth=\"3\"><layer /></hologram>");
  PathOf("a.vyrp5").WriteWholeFile(text);

  ASSERT_TRUE(window.OpenFile(PathOf("a.vyrp5")));
  EXPECT_THAT(asked, ElementsAre(testing::HasSubstr("“a.vyrp5” holds objects that are not supported here")));
  EXPECT_THAT(Names(), ElementsAre("Card"));
  AnswerFilePanel(folder.filePath("b"));
  Command("save"_code);
  EXPECT_EQ(window.GetDocument()->GetFilePath(), PathOf("b.vyrp5"));
  EXPECT_EQ(ZR_AsText(PathOf("a.vyrp5").ReadWholeFile().value()), text);
}

TEST_F(Documents, ObjectsAreCutCopiedAndPastedAlsoIntoOthers) {
  NewDrawing();
  const std::string drawn = Report();
  Command("copy"_code);
  Command("past"_code);
  Command("mLyc"_code);
  EXPECT_THAT(Names(), ElementsAre("Card", "Card (1)", "Card (1)"));
  Command("sall"_code);
  Command("cut "_code);
  EXPECT_THAT(Names(), IsEmpty());
  for (int i = 0; i < 3; ++i) Command("undV"_code);
  EXPECT_EQ(Report(), drawn);
  for (int i = 0; i < 3; ++i) Command("redV"_code);
  EXPECT_THAT(Names(), IsEmpty());
  window.NewDocument();
  Command("mPst"_code);
  EXPECT_THAT(Names(), ElementsAre("Card", "Card (1)", "Card (1)"));

  for (const Code orientation : {"mMoV"_code, "mMoH"_code}) {
    window.NewDocument();
    Command("mSz3"_code);  // twice as long as wide
    Command(orientation);
    Command("mPsf"_code);
    const Point mat = window.GetDocument()->GetMat().GetOrientedMatSize();
    const CZR_VyrnObject& copies = *window.GetCurrentPage()->GetRoot().GetChild(0);
    EXPECT_LT(copies.GetPosition().x + copies.GetWidth(), mat.x);
    EXPECT_GT(copies.GetPosition().x + copies.GetWidth(), mat.x - 3);
    EXPECT_LT(copies.GetPosition().y + copies.GetHeight(), mat.y);
    EXPECT_GT(copies.GetPosition().y + copies.GetHeight(), mat.y - 3);
  }
}

TEST_F(Documents, PagesComeAreRenamedAndGo) {
  const auto name = [](const char* text) {
    ZR_PostToMain([text] {
      QWidget* const dialog = QApplication::activeModalWidget();
      auto* const edit = dialog->findChild<QLineEdit*>();
      edit->selectAll();
      Type(edit, text);
      Press(edit, Qt::Key_Return);
    });
  };
  NewDrawing();
  const std::string drawn = Report();
  name("Back");
  Command("mPgn"_code);
  EXPECT_EQ(window.GetCurrentPage()->GetName(), "Back");
  name("Inside");
  Command("mPgp"_code);
  EXPECT_EQ(window.GetDocument()->GetPage(1)->GetName(), "Inside");
  answers = {"No!!"_code, "ok  "_code, "ok  "_code};
  for (int i = 0; i < 3; ++i) Command("mPgd"_code);
  EXPECT_EQ(window.GetDocument()->GetPageCount(), 1u);  // a new one
  EXPECT_THAT(Names(), IsEmpty());
  for (int i = 0; i < 4; ++i) Command("undV"_code);
  EXPECT_EQ(Report(), drawn);
  window.GetCurrentPage()->GetSnapGuides().AddGuide({});
  window.GetCurrentPage()->tiling.tiles = {{{0, 0, 96, 96}}, {{96, 0, 192, 96}}};
  ZR_DuplicatePage(*window.GetDocument());
  EXPECT_EQ(window.GetCurrentPage()->GetSnapGuides().CopyGuides().size(), 1u);
  EXPECT_EQ(window.GetCurrentPage()->tiling.tiles.size(), 2u) << "it would be cut in one piece";
  EXPECT_EQ(window.GetCurrentPage()->GetName(), "Page 1 (Copy)");
  ZR_DuplicatePage(*window.GetDocument());
  EXPECT_EQ(window.GetCurrentPage()->GetName(), "Page 1 (Copy 2)");
  EXPECT_THAT(Names(), ElementsAre("Card"));
  Command("mSz3"_code);
  ZR_CopyPageToNewDocument(window);
  EXPECT_EQ(window.GetDocument()->GetName(), "Untitled-2");
  EXPECT_EQ(window.GetDocument()->GetPageCount(), 1u);
  EXPECT_EQ(window.GetCurrentPage()->GetName(), "Page 1 (Copy 2)");
  EXPECT_THAT(Names(), ElementsAre("Card"));
  EXPECT_EQ(window.GetDocument()->GetMat(), window.GetDocuments().GetAt(0)->GetMat());
}

TEST_F(Documents, FilesAreImportedByTheirKind) {
  ZR_Importers()["fcm"] = ZR_ImporterOf([](const CZR_Path& file, ImportFlags, CZR_VyrnObjectImporter&) -> ObjectPtr {
    if (!file.FileExists()) return nullptr;
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    shape->GetPathList().AddRect({0, 0, 96, 96});
    shape->SetName("Imported");
    return shape;
  });
  EXPECT_FALSE(window.OpenFile(PathOf("missing.FCM")));
  EXPECT_FALSE(window.OpenFile(PathOf("drawing.art")));  // nobody reads them
  EXPECT_FALSE(window.OpenFile(PathOf("letter.doc")));
  EXPECT_FALSE(window.OpenFile(PathOf("missing.vyrp5")));
  EXPECT_EQ(asked.size(), 4u);
  EXPECT_FALSE(window.GetDocument());

  PathOf("a.FCM").WriteWholeFile("");
  EXPECT_TRUE(window.OpenFile(PathOf("a.FCM")));
  EXPECT_THAT(Names(), ElementsAre("Imported"));
  ZR_Importers().erase("fcm");
}

TEST_F(Documents, OpenAndImportShowDrawingsAndBeginAProjectWithThem) {
  ZR_AddFileFormats();
  PathOf("card.svg")
      .WriteWholeFile(
          R"(<svg xmlns="http://www.w3.org/2000/svg" width="1in" height="1in"><rect width="100%" height="100%" fill="lime"/></svg>)");
  for (const Code command : {"open"_code, "mImp"_code}) {
    QColor seen;
    ZR_PostToMain([&] {
      auto* const panel = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
      const auto* const view = panel->findChild<QLabel*>("preview");
      emit panel->currentChanged(folder.filePath("card.svg"));
      ZR_RunMainUntil([&] { return !view->pixmap().isNull(); });
      seen = view->pixmap().toImage().pixelColor(99, 99);
      AnswerFilePanel(folder.filePath("card.svg"));
    });
    Command(command);
    EXPECT_EQ(seen, QColor(Qt::green));
    ASSERT_TRUE(window.GetCurrentPage());
    EXPECT_NEAR(window.GetCurrentPage()->GetRoot().GetWidth(), 1, 1e-6);
    AnswerFilePanel({});  // under the name that is proposed
    Command("save"_code);
    EXPECT_EQ(window.GetDocument()->GetFilePath().GetFilename(), "card.vyrp5");
    window.GetDocument()->GetFilePath().DeleteFile();
    answers = {"No!!"_code};
    Command("clos"_code);
    ASSERT_FALSE(window.GetDocument());
  }
}

TEST_F(Documents, AFormatIsOfferedReadAndWrittenByItsRowAlone) {
  ZR_Importers()["new"] = ZR_ImporterOf(
      [](const CZR_Path&, ImportFlags, CZR_VyrnObjectImporter&) { return std::make_unique<CZR_VyrnObjectShape>(); });
  ZR_Exporters()["new"].write = [](const CZR_VyrnPage&, const CZR_Path& file, const ExportAnswers&) {
    return ZR_WriteFile(file, "card");
  };
  CZR_FileFilterList offered;
  CZR_VyrnImportDialog::AddFilters(offered);
  EXPECT_THAT(offered.GetFilters(), Contains(Field(&CZR_FileFilter::description, "NEW (*.new)")));
  NewDrawing();
  AnswerFilePanel(folder.filePath("card.NEW"));
  Command("mExp"_code);
  EXPECT_EQ(ZR_AsText(PathOf("card.NEW").ReadWholeFile().value()), "card");
  EXPECT_TRUE(window.OpenFile(PathOf("card.NEW")));
  EXPECT_EQ(Names().size(), 2u);
  ZR_Importers().erase("new");
  ZR_Exporters().erase("new");
}

TEST_F(Documents, AnImportIsOneStepWithItsMarksAndDashesAndSaysWhatItLeftOut) {
  ZR_AddFileFormats();
  PathOf("card.svg").WriteWholeFile(R"(<svg><rect id="x.REGMARKS" width="144" height="144"/><text>Hello</text>
      <path id="fold.PERF.7.2" d="M36 36H72V72"/><path d="M36 72H72" fill="none" stroke="red" stroke-dasharray="5 1.5"/><path d="M)");
  NewDrawing();
  const std::string before = Report();
  EXPECT_TRUE(window.OpenFile(PathOf("card.svg")));
  EXPECT_THAT(asked, ElementsAre(testing::ContainsRegex("card.svg.*damaged.*Texts were left out: 1")));
  const PageRegMarks marks{.kind = PageRegMarks::Rectangle, .rectangle = {0.5, 0.5, 1, 1}};
  EXPECT_EQ(window.GetCurrentPage()->GetRegMarks(), marks);
  const std::string after = Report();
  Command("undV"_code);
  EXPECT_EQ(Report(), before);
  EXPECT_EQ(window.GetCurrentPage()->GetRegMarks(), PageRegMarks{});
  Command("redV"_code);
  EXPECT_EQ(Report(), after);
  EXPECT_EQ(window.GetCurrentPage()->GetRegMarks(), marks);

  AnswerFilePanel(folder.filePath("card"));
  Command("save"_code);
  EXPECT_TRUE(ZR_ExportTo(window, PathOf("out.svg")));
  EXPECT_FALSE(ZR_ExportTo(window, PathOf("no folder/out.svg")));
  EXPECT_FALSE(window.GetDocument()->GetUndoManager().HasUnsavedChanges());
  Command("clos"_code);
  EXPECT_TRUE(window.OpenFile(PathOf("card.vyrp5")));
  const CZR_VyrnObject& imported = *window.GetCurrentPage()->GetRoot().GetChild(1);
  for (const ObjectPtr& shape : imported.GetChildren()) EXPECT_TRUE(shape->GetDashPattern().value);
}

TEST_F(Documents, NoEmptyFileIsWrittenWithoutAWord) {
  ZR_AddFileFormats();
  NewDrawing();
  CZR_VyrnObject& shape = *window.GetCurrentPage()->GetRoot().GetChild(0);
  const std::shared_ptr<void> settings = KeepSettings();
  const auto writes = [&](const char* name, ExportParts parts = ExportParts::All) {
    PathOf(name).DeleteFile();
    asked.clear();
    const bool isWritten = ZR_ExportTo(window, PathOf(name), parts);
    EXPECT_EQ(PathOf(name).FileExists(), isWritten) << name;
    EXPECT_EQ(asked.size(), isWritten ? 0 : 1) << name;
    return isWritten;
  };
  for (const char* name : {"a.plt", "a.nc", "a.fcm"}) {
    EXPECT_TRUE(writes(name));
    shape.SetVisible(false);
    EXPECT_FALSE(writes(name)) << "hidden";
    shape.SetVisible(true);
    shape.SetCutDrawType(CutDrawType::PrintCutPrint);
    EXPECT_FALSE(writes(name)) << "only printed";
    shape.SetCutDrawType(CutDrawType::Cut);
    const Point place = shape.GetPosition();
    shape.SetPosition(-50, place.y);
    EXPECT_FALSE(writes(name)) << "beside the mat";
    shape.SetPosition(place.x, place.y);
  }
  for (const char* name : {"a.svg", "a.pdf", "a.eps", "a.png"}) {
    window.GetCurrentPage()->GetSelection().Clear();
    EXPECT_FALSE(writes(name, ExportParts::Selected));
    window.GetCurrentPage()->GetSelection().Add(shape);
    EXPECT_TRUE(writes(name, ExportParts::Selected));
  }
}

// What a clip hides may hang over.
TEST_F(Documents, AnImportLiesOnTheMatWithAllThatIsSeenOfIt) {
  ZR_AddFileFormats();
  PathOf("window.svg").WriteWholeFile(R"svg(<svg width="11in" height="11in" viewBox="0 0 11 11">
      <clipPath id="c"><rect id="seen" width="11" height="11"/></clipPath>
      <g clip-path="url(#c)"><rect x="-2" y="-2" width="15" height="15"/></g></svg>)svg");
  NewDrawing();
  EXPECT_TRUE(window.OpenFile(PathOf("window.svg")));
  const Point mat = window.GetDocument()->GetMat().GetOrientedMatSize() * kUnitsPerInch;
  CZR_DoubleRect seen{-1, -1, -1, -1};
  window.GetCurrentPage()->GetRoot().Walk([&seen](const CZR_VyrnObject& each) {
    if (each.GetOwn(Attributes::Name) == "seen") seen = each.GetBounds();
  });
  EXPECT_TRUE((CZR_DoubleRect{-0.01, -0.01, mat.x + 0.01, mat.y + 0.01}.Contains(seen)));
}

TEST_F(Documents, ObjectsThatTurnWithTheMatAreAStepOfTheHistory) {
  NewDrawing();
  History history(*window.GetDocument());
  history.Do("move", [&] { ZR_NudgeSelection(*window.GetDocument(), {1, 0}); });
  answers = {"ok  "_code};
  const bool isVertical = window.GetDocument()->GetMat().GetOrientation() == DocumentMat::Vertical;
  history.Do("turn", [&] { Command(isVertical ? "mMoH"_code : "mMoV"_code); });
  for (const Code code : {"mSz3"_code, "mPz1"_code}) history.Do(ZR_CodeText(code), [&] { Command(code); });
  history.UndoAndRedoAll();
}

TEST_F(Documents, AFileIsOpenOnceUnderAllItsNames) {
  NewDrawing();
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("card.vyrp5")));
  ASSERT_TRUE(QFile::link(folder.filePath("card.vyrp5"), folder.filePath("link.vyrp5")));
  EXPECT_TRUE(window.OpenFile(PathOf("link.vyrp5")));
  EXPECT_EQ(window.GetDocuments().GetDocuments().size(), 1u);
}

// Their memory sticks are called alike, too.
TEST_F(Documents, TwoPeoplesProjectsOfOneNameAreBothOpen) {
  NewDrawing();
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("name.vyrp5")));
  Draw(4, 4);
  const std::string first = Report();
  NewDrawing();
  for (const int at : {3, 5, 7}) Draw(at, at);
  const std::string second = Report();
  ASSERT_TRUE(ZR_SaveTo(window, PathOf("other.vyrp5")));
  Command("clos"_code);
  ASSERT_EQ(std::rename(PathOf("other.vyrp5").GetPath().c_str(), PathOf("name.vyrp5").GetPath().c_str()), 0);
  EXPECT_TRUE(window.OpenFile(PathOf("name.vyrp5")));
  EXPECT_EQ(Report(), second);
  ASSERT_EQ(window.GetDocuments().GetDocuments().size(), 2u);
  window.SelectDocument(0);
  EXPECT_EQ(Report(), first);
  EXPECT_TRUE(window.GetDocument()->GetFilePath().IsEmpty()) << "it would overwrite the other";
  EXPECT_EQ(window.GetDocument()->GetName(), "name 2") << "questions and Save As go by it";
  EXPECT_THAT(asked, ElementsAre());
}

TEST_F(Documents, TheUserIsToldOnceThatNothingCanBeKept) {
  window.NewDocument();
  QApplication::processEvents();  // the mat is fitted
  const CZR_Path& undo = window.GetDocument()->GetUndoManager().GetFolder();
  std::filesystem::create_directories(undo.GetFolder().GetPath().c_str());
  ASSERT_TRUE(undo.WriteWholeFile("in the way"));
  const std::string empty = Report();
  Draw(1, 1);
  Command("undV"_code);
  EXPECT_EQ(Report(), empty);
  Command("redV"_code);
  EXPECT_THAT(asked, ElementsAre(testing::HasSubstr("the disk may be full")));
  undo.DeleteFile();
}

TEST_F(Documents, TheNextOneGetsTheLastMatToTheThousandth) {
  const std::shared_ptr<void> settings = KeepSettings();
  ZR_Settings<MatSettings>().remember_last_mat_size = true;
  window.NewDocument();
  for (const Code code : {"mSz9"_code, "clos"_code}) Command(code);
  window.NewDocument();
  EXPECT_EQ(window.GetDocument()->GetMat().GetMatSizeUnits(), (MatSize{8268, 11811}));
}

TEST_F(Documents, TheNextOneIsTurnedAsTheUserChoseAndNotAsOneJobWantedIt) {
  ZR_Settings<MatSettings>().remember_last_mat_size = true;
  for (const auto& [chosen, orientation] :
       {std::pair("mMoV"_code, DocumentMat::Vertical), std::pair("mMoH"_code, DocumentMat::Horizontal)}) {
    window.NewDocument();
    Command(chosen);
    window.GetDocument()->SetMatSizeUnits({20000, 12000});
    const Point seen = window.GetDocument()->GetMat().GetOrientedMatSize();
    Command("mMoL"_code);
    ASSERT_NE(window.GetDocument()->GetMat().GetOrientation(), orientation);
    Command("clos"_code);
    window.NewDocument();
    EXPECT_EQ(window.GetDocument()->GetMat().GetOrientation(), orientation);
    EXPECT_EQ(window.GetDocument()->GetMat().GetOrientedMatSize(), seen);
  }
}

TEST_F(Documents, AProjectForALaserBeginsUprightWhateverWasChosenForOthers) {
  ZR_Settings<MatSettings>().remember_last_mat_size = true;
  const auto all = ZR_GetCatalogue(InstallerBundle::None);
  CZR_VyrnCutter& laser = **std::ranges::find_if(all, [](const auto* each) { return each->GetBrand().IsLaser(); });
  window.NewDocument();
  Command("mMoH"_code);
  window.GetDocument()->SetMatSizeUnits({20000, 12000});
  const Point seen = window.GetDocument()->GetMat().GetOrientedMatSize();
  for (const bool isForLaser : {true, false}) {
    if (isForLaser) {
      ZR_UserCutters().AddUnique(laser);
      ZR_UserCutters().SetCurrent(&laser);
    } else {
      ZR_UserCutters().RemoveCutter(laser);
    }
    Command("clos"_code);
    window.NewDocument();
    EXPECT_EQ(window.GetDocument()->GetMat().GetOrientation(),
              isForLaser ? DocumentMat::Vertical : DocumentMat::Horizontal);
    EXPECT_EQ(window.GetDocument()->GetMat().GetOrientedMatSize(), seen);
  }
}

// Runs in a process of its own, which the next test kills.
TEST_F(Documents, DISABLED_WaitsToBeKilled) {
  NewDrawing();
  window.GetDocument()->projectHelp.notes = "Two\nlines";
  window.GetDocument()->GetUndoManager().Autosave();
  NewDrawing();
  Draw(4, 4);
  Command("undV"_code);
  Draw(5, 5);
  const GeneratedEffectPtr effects[] = {std::make_shared<CZR_VyrnRhinestoneSettings>(),
                                        std::make_shared<CZR_VyrnLineFill>(),
                                        std::make_shared<CZR_VyrnLatticeSettings>()};
  for (const GeneratedEffectPtr& effect : effects) {
    auto shape = std::make_unique<CZR_VyrnObjectShape>();
    shape->GetPathList().AddRect({0, 0, 90, 70});
    shape->SetPatternFill(CZR_VyrnPatternFill::FromPicture(Picture::FromImage(Quarters(2, 2)), {.rotation = 10}));
    ZR_GiveEffect(std::array<CZR_VyrnObject*, 1>{shape.get()}, effect);
    window.AddObjectToPage(std::move(shape));
  }
  auto picture = std::make_unique<CZR_VyrnObjectImage>();
  picture->SetImage(Quarters(4, 4));
  window.AddObjectToPage(std::move(picture));
  std::cout << Report() << "ready" << std::endl;
  ZR_RunMainUntil([] { return false; });
}

// Until the documents are rebuilt, a window with a bar is there.
static void ClickFirstRecovered() {
  ZR_AfterOnMain(std::chrono::milliseconds(5), [] {
    QWidget* const dialog = QApplication::activeModalWidget();
    QWidget* const thumbs = dialog ? FindShown(dialog, "uThb"_code) : nullptr;
    thumbs ? ClickAt(thumbs, {60, 60}) : ClickFirstRecovered();
  });
}

TEST_F(Documents, OneWhoseRecoveryEndsTheProgramIsOfferedInOtherWays) {
  namespace fs = std::filesystem;
  NewDrawing();
  auto picture = std::make_unique<CZR_VyrnObjectImage>();
  picture->SetImage(Quarters(4, 4));
  picture->SetName("Photo");
  window.AddObjectToPage(std::move(picture));
  auto mat = std::make_unique<CZR_VyrnObjectImage>();
  mat->SetImage(Quarters(3, 3));
  window.GetDocument()->GetCurrentPage()->SetScanBackground(std::move(mat));
  AnswerFilePanel(folder.filePath("card"));
  Command("save"_code);
  Draw(5, 5);
  const std::string kept = folder.filePath("kept").toStdString();
  fs::copy(window.GetDocument()->GetUndoManager().GetFolder().GetPath().c_str(), kept, fs::copy_options::recursive);
  window.CloseDocument();
  const auto offer = [&](const std::deque<Code>& replies) {
    const CZR_Path left = CZR_Path().SetInFolder("1", CZR_Path().SetInFolder("999999999", ZR_GetUndoRoot()));
    fs::create_directories(left.GetPath().c_str());
    CZR_Path(left.GetFolder()).SetInFolder("running", left.GetFolder()).WriteWholeFile("");  // no more
    fs::copy(kept, left.GetPath().c_str(), fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    ZR_BeginRecovery(left);  // and never ended
    answers = replies;
    answers.push_front("ok  "_code);
    ZR_OfferRecovery(window);
  };

  offer({"not!"_code});
  EXPECT_FALSE(window.GetDocument());
  offer({"No!!"_code, "No!!"_code});  // its file
  ASSERT_TRUE(window.GetDocument());
  EXPECT_EQ(window.GetDocument()->GetFilePath(), PathOf("card.vyrp5"));
  EXPECT_THAT(Names(), ElementsAre("Card", "Photo"));
  window.CloseDocument();
  EXPECT_EQ(CZR_VyrnAutosave::FindRecoverable().size(), 1u);

  ClickFirstRecovered();
  offer({"No!!"_code, "ok  "_code});  // without pictures, which are kept beside it
  EXPECT_THAT(Names(), ElementsAre("Card", "Card"));
  EXPECT_THAT(CZR_VyrnAutosave::FindRecoverable(), IsEmpty());
  EXPECT_TRUE(ZR_FindFailedRecovery(window.GetDocument()->GetUndoManager().GetFolder())) << "it is not painted yet";
  const auto isRemains = [](const CZR_Path& path) { return path.IsDirectory(); };
  const CZR_PathList files = GetAppFolders()[AppFolder::Recovery].GetChildPaths();
  const auto remains = std::ranges::find_if(files, isRemains);
  ASSERT_NE(remains, files.end());
  const CZR_PathList parts = remains->GetChildPaths();
  EXPECT_EQ(std::ranges::count_if(parts, [](const CZR_Path& part) { return Picture::FromFile(part) != nullptr; }), 2);
  EXPECT_FALSE(window.GetDocument()->GetCurrentPage()->GetScanBackground());
  window.CloseDocument();
  GetAppFolders()[AppFolder::Recovery].DeleteFolder(true);
  GetAppFolders().CreateFolders();

  ClickFirstRecovered();
  offer({"ok  "_code});  // once more
  EXPECT_THAT(Names(), ElementsAre("Card", "Photo", "Card"));
  GetAppFolders()[AppFolder::Recovery].DeleteFolder(true);
  GetAppFolders().CreateFolders();
}

TEST_F(Documents, AKilledProgramsDocumentsAreOfferedAtTheNextStart) {
  const auto run = [] {
    QProcess program;
    program.start(QApplication::applicationFilePath(),
                  {"--gtest_filter=*WaitsToBeKilled", "--gtest_also_run_disabled_tests", "--gtest_brief=1"});
    QByteArray output;
    while (!output.endsWith("ready\n") && program.waitForReadyRead()) output += program.readAllStandardOutput();
    program.kill();
    program.waitForFinished();
    return output.toStdString();
  };
  const std::string output = run();
  answers = {"not!"_code, "ok  "_code};
  ZR_OfferRecovery(window);  // later
  EXPECT_FALSE(window.GetDocument());
  GetAppFolders().DeleteStaleAssetFolders(ZR_HasLeftDocuments);
  const std::function<void()> openEach = [&] {
    ZR_AfterOnMain(std::chrono::milliseconds(5), [&] {
      QWidget* const dialog = QApplication::activeModalWidget();
      QWidget* const thumbs = dialog ? FindShown(dialog, "uThb"_code) : nullptr;
      if (thumbs) ClickAt(thumbs, {60, 60});
      if (window.GetDocuments().GetDocuments().size() < 2) openEach();
    });
  };
  openEach();
  ZR_OfferRecovery(window);  // one window for both
  ASSERT_EQ(window.GetDocuments().GetDocuments().size(), 2u);
  EXPECT_EQ(GetAppFolders()[AppFolder::Recovery].GetChildPaths().size(), 2u) << "they stay for the next start";
  const std::size_t noted = window.GetDocument()->projectHelp.notes.empty() ? 0 : 1;
  EXPECT_EQ(window.GetDocuments().GetAt(noted)->projectHelp.notes, "Two\nlines");
  window.SelectDocument(1 - noted);
  EXPECT_THAT(output, testing::HasSubstr(Report() + "ready"));
  const CZR_VyrnObjectImage& picture = *ZR_AsImage(*window.GetCurrentPage()->GetRoot().GetChildren().back());
  EXPECT_EQ(Difference(picture.LoadImageFile().value_or(CZR_Image()), Quarters(4, 4)), 0);
  GetAppFolders().DeleteStaleAssetFolders(ZR_HasLeftDocuments);
  EXPECT_EQ(GetAppFolders()[AppFolder::Assets].GetFolder().GetChildPaths().size(), 1u);
  EXPECT_TRUE(window.GetDocument()->GetFilePath().IsEmpty());
  EXPECT_TRUE(window.GetDocument()->GetUndoManager().HasUnsavedChanges());

  run();
  answers = {"No!!"_code, "not!"_code, "not!"_code};  // it was the button beside "Later"
  ZR_OfferRecovery(window);
  EXPECT_EQ(CZR_VyrnAutosave::FindRecoverable().size(), 2u);
  answers = {"No!!"_code, "ok  "_code};
  ZR_OfferRecovery(window);
  ZR_OfferRecovery(window);
  EXPECT_EQ(asked.size(), 7u);  // nothing is left to be asked for

  AnswerFilePanel(folder.filePath("kept"));
  Command("save"_code);
  EXPECT_EQ(GetAppFolders()[AppFolder::Recovery].GetChildPaths().size(), 1u) << "one is saved";
}
