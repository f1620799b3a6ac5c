// Steps of some megabytes are read on all cores, behind a window with Cancel. They are as exact as small ones, and
// whatever hinders them changes nothing.
#include "core/platform/Platform.h"
#include "core/threads/Stopping.h"
#include "core/threads/UnseenJobWindow.h"
#include "document/DocumentHooks.h"
#include "document/objects/Copies.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/undo/EditScope.h"
#include "generators/VyrnPatternFill.h"
#include "project/ProjectPageCodec.h"
#include "tests/core/FullDisk.h"
#include "tests/document/undo/History.h"
#include "tests/project/Samples.h"
#include "tests/raster/Pictures.h"
#include "tests/text/Letters.h"
#include "text/TextItems.h"
#include "text/Typing.h"

namespace {

// Cancel is pressed when the job has asked for it that many times, or there is no more memory.
class Impatient : public UnseenJobWindow {
 public:
  // Static, because the windows are made by a hook deep inside the job and the tests never hold
  // one. Several threads may ask at once, hence the atomic.
  static inline std::atomic<int> patience = 0;
  static inline bool hasMemory = true;
  Impatient() : UnseenJobWindow(Input::Held) {}
  // With a patience of 2 the first two questions are answered with no and the third with yes. The
  // count goes on below zero, so the answer stays yes. Without memory the same moment throws out
  // of the question itself, in the middle of the work.
  bool IsCancelled() const override {
    if (patience-- > 0) return false;
    return hasMemory ? (m_hasTold = true) : throw std::bad_alloc();
  }
  bool HasToldOfCancel() const override { return m_hasTold; }

 private:
  mutable std::atomic<bool> m_hasTold = false;
};

class LargeSteps : public testing::Test {
 protected:
  // The hooks come first, then one page with a text and a shape filled with a picture, so that the
  // steps carry more than plain outlines.
  LargeSteps() {
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    ZR_DocumentHooks().textItem = ZR_MakeTextItem;
    ZR_Platform().jobWindow = [](std::string_view) { return std::make_unique<Impatient>(); };
    CZR_VyrnPage& page = AddFullPage(document);
    page.AddObject(
        ZR_MakeText("Süd & Öl", CZR_VyrnTextStyle({.font = InstalledFont(), .size = 0.5}), TextKind::Straight));
    CZR_VyrnObject& tiles = *page.AddObject(MakeShape(300, 500));
    tiles.SetPatternFill(CZR_VyrnPatternFill::FromPicture(Picture::FromImage(Quarters(8, 8)), {.size = {0.25, 0.25}}));
    tiles.SetFillType(FillType::Pattern);
    // The sample is taken before copying starts, so each round adds the same number of objects and
    // the page grows evenly to 401 times its first content.
    std::vector<const CZR_VyrnObject*> sample;
    for (const ObjectPtr& object : page.GetRoot().GetChildren()) sample.push_back(object.get());
    for (int i = 0; i < 400; ++i) page.GetRoot().AddChildren(ZR_DuplicateAll(sample, DuplicateFlags::Geometry));
    page.GetRoot().BuildResults();
  }
  // The hook is global and would otherwise hand impatient windows to whatever test runs next.
  ~LargeSteps() override { ZR_Platform().jobWindow = nullptr; }

  CZR_VyrnPage& Page() { return *document.GetCurrentPage(); }
  // Takes the first top-level object and then every nth: with n = 2 and five objects those at 0, 2
  // and 4. The pointers end with the objects, so callers ask again after a deletion.
  std::vector<CZR_VyrnObject*> EachOf(std::size_t n) {
    std::vector<CZR_VyrnObject*> objects;
    for (std::size_t i = 0; i < Page().GetRoot().GetChildren().size(); i += n)
      objects.push_back(Page().GetRoot().GetChild(i));
    return objects;
  }
  std::string Report() const { return ZR_ReportDocument(document); }

  // Tries the next undo or redo while something hinders it and compares the whole document
  // afterwards. It expects a step that was stored in a file, and it leaves the history where it
  // was, so that the caller can then make the same move for real.
  void ExpectHarmless(UndoDirection direction) {
    const std::string before = Report();
    const auto move = [&] { return direction == UndoDirection::Undo ? history.Undo() : history.Redo(); };
    const CZR_UndoAction_Vyrn* const action =
        direction == UndoDirection::Undo ? history.GetUndoAction() : history.GetRedoAction();
    for (const int patience : {0, 2}) {
      Impatient::patience = patience;
      // The move gives true even when it was cancelled, so its result does not tell whether
      // anything was done. The report does.
      EXPECT_TRUE(move());
      EXPECT_EQ(FirstDifference(before, Report()), "") << "Cancel after " << patience;
    }
    // The first question still passes, so the lack of memory shows after the job has begun.
    Impatient::patience = 1;
    Impatient::hasMemory = false;
    EXPECT_THROW(move(), std::bad_alloc);
    EXPECT_EQ(FirstDifference(before, Report()), "") << "no memory";
    Impatient::hasMemory = true;
    // More patience than a job uses up, so that the caller's own move is not cancelled.
    Impatient::patience = 1 << 30;
    // The same action is still next, so neither a cancelled nor a failed move has shifted the
    // position in the history.
    EXPECT_EQ(action, direction == UndoDirection::Undo ? history.GetUndoAction() : history.GetRedoAction());

    const Bytes bytes = *action->GetFile().ReadWholeFile();
    const CZR_Path damaged = CZR_Path().SetInTemporaryFolder("damaged");
    for (const int tenth : {4, 9}) {
      // The step's file is cut to 40 and to 90 percent. In the longer one much can be read before
      // the end is missed, and still nothing may have been applied.
      damaged.WriteWholeFile(ZR_AsText(bytes).substr(0, bytes.size() * tenth / 10));
      EXPECT_FALSE(CZR_UndoAction_Vyrn::ReplayFile(document, damaged, direction));
      EXPECT_EQ(FirstDifference(before, Report()), "") << "without its end from " << tenth << " tenths on";
    }
  }

  CZR_VyrnDocument document;
  CZR_UndoManager_Vyrn& history = document.GetUndoManager();
};

TEST_F(LargeSteps, AreExactAndWhateverHindersThemChangesNothing) {
  const auto stretch = [this](CZR_UndoAction_Vyrn& action) {
    // The outlines are recorded before they are scaled, as the old ones could not be had
    // afterwards.
    action.RecordObjects(EachOf(1));
    for (CZR_VyrnObject* object : EachOf(1)) ZR_Scale(*object, 1.5, 0.5);
    Page().GetRoot().BuildResults();
  };
  struct Case {
    const char* name;
    std::function<void(CZR_UndoAction_Vyrn&)> change;
    bool isDiskFull = false;
  };
  const Case cases[] = {
      {"some leave, others come and move",
       [this](CZR_UndoAction_Vyrn&) {
         for (int i = 0; i < 50; ++i) ZR_Restack(*Page().GetRoot().GetChild(0), Stacking::Front);
         const std::vector<CZR_VyrnObject*> sources = EachOf(3);
         // Copies are made before the deletion, because both lists contain objects such as the
         // first and the seventh, and their pointers would no longer be valid.
         std::vector<ObjectPtr> copies = ZR_DuplicateAll({sources.begin(), sources.end()}, DuplicateFlags::Geometry);
         Page().DeleteObjects(EachOf(2));
         Page().GetRoot().AddChildren(std::move(copies));
       }},
      {"outlines", stretch},
      {"outlines, and the disk is full", stretch, true},
      {"a page that goes", [this](CZR_UndoAction_Vyrn&) { document.DeletePage(Page()); }},
  };
  Impatient::patience = 1 << 30;
  for (const auto& [name, change, isDiskFull] : cases) {
    SCOPED_TRACE(name);
    const std::string before = Report();
    {
      // The disk is full for this block only. The edit is declared later and so ends first, while
      // there is still no room.
      std::optional<FullDisk> full;
      if (isDiskFull) full.emplace();
      EditScope edit(document, name);
      change(edit.GetAction());
      ASSERT_TRUE(edit.Commit());
    }
    const std::string after = Report();
    // A step that finds no room on the disk has no file. It is kept all the same and has to be
    // undone and redone like the others.
    ASSERT_EQ(history.GetUndoAction()->GetFile().IsEmpty(), isDiskFull);
    if (!isDiskFull) ExpectHarmless(UndoDirection::Undo);
    ASSERT_TRUE(history.Undo());
    ASSERT_EQ(FirstDifference(before, Report()), "") << "undone";
    if (!isDiskFull) ExpectHarmless(UndoDirection::Redo);
    ASSERT_TRUE(history.Redo());
    ASSERT_EQ(FirstDifference(after, Report()), "") << "redone";
    CZR_VyrnDocument recovered;
    ASSERT_TRUE(CZR_VyrnAutosave::RebuildDocument(recovered, history.GetFolder()));
    ASSERT_EQ(FirstDifference(after, ZR_ReportDocument(recovered)), "") << "recovered";
    // Back to the start, so that each case begins with the same document.
    ASSERT_TRUE(history.Undo());
  }
}

// As the commands run them: within work that may be stopped at any time, but never half-way.
TEST_F(LargeSteps, AreTakenBackWholeOrNotAtAll) {
  Impatient::patience = 1 << 30;
  // A patience of n lets n questions pass and stops the work at the next one. The difference at
  // the end is the number of questions asked, also when it went below zero.
  const auto undo = [this](int patience) {  // gives how often the work has asked whether it is to stop
    std::atomic<int> left = patience;
    ZR_RunJob("Undo", [&](CZR_VyrnProgress&) {
      const StopScope scope([&left] { return left-- <= 0; });
      return history.Undo();
    });
    return patience - left;
  };
  for (const bool isKept : {true, false}) {  // in memory
    const std::string before = Report();
    EditScope edit(document, "Edit");
    Page().DeleteObjects(EachOf(2));
    if (!isKept) Page().AddObject(MakeShape(1, 1));
    edit.Commit();
    const std::string after = Report();
    // A first run without any stop counts the questions. The loop then stops at the first one, at
    // the last one, and grants as many as were counted.
    const int asked = undo(1 << 30);
    for (const int patience : {0, asked - 1, asked}) {
      SCOPED_TRACE(std::to_string(patience) + " of " + std::to_string(asked) + (isKept ? ", kept" : ""));
      // If the last round did undo the step, it is done again, so that each round starts from the
      // edited document.
      if (!history.CanUndo()) history.Redo();
      ZR_MarkChanged(document);
      Page().showGuides = !Page().showGuides;  // the copy for recovery is written anew
      undo(patience);
      // There is one step in the history, so CanUndo tells which of the two whole states is due.
      // Either is right, a mixture is not.
      const std::string& expected = history.CanUndo() ? after : before;
      ASSERT_TRUE(Report() == expected) << FirstDifference(expected, Report());
      CZR_VyrnDocument recovered;
      // The files for recovery have to agree with the document in memory, whether the undo was
      // stopped or not.
      ASSERT_TRUE(CZR_VyrnAutosave::RebuildDocument(recovered, history.GetFolder()));
      EXPECT_EQ(FirstDifference(Report(), ZR_ReportDocument(recovered)), "") << "recovered";
    }
    while (history.CanUndo()) history.Undo();
  }
}

}  // namespace
