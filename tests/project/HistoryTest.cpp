// Undo, redo and recovery over the real codec: no work gets lost.
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "tests/core/FullDisk.h"
#include "tests/document/undo/History.h"

#include "document/DocumentHooks.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "tests/document/objects/Objects.h"
#include "tests/document/undo/RandomEdits.h"

namespace {

// A page with a pierced square, a blackout, and a layer with a folder in it.
class Sample {
 public:
  Sample() {
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    document.AddPage(std::make_unique<CZR_VyrnPage>(document));
    Page().AddObject(Box(1, 1, 1.5, 1.5))->SetEffect(pierce);
    Page().AddObject(Box(3, 3, 4, 4))->SetStyle(OutlineStyle::Blackout);
    CZR_VyrnObject& layer = *Page().AddObject(std::make_unique<CZR_VyrnObjectGroupFolder>());
    layer.AddChild(std::make_unique<CZR_VyrnObjectGroupFolder>())->AddChild(Box(5, 5, 6, 6));
  }
  CZR_VyrnPage& Page() { return *document.GetCurrentPage(); }
  CZR_VyrnObject& At(std::size_t index) { return *Page().GetRoot().GetChild(index); }
  CZR_UndoAction_Vyrn& Action() { return *document.GetOpenAction(); }
  void Edit(const std::function<void(Sample&)>& change) {
    history.Do("an edit", [&] {
      EditScope edit(document, "Edit");
      change(*this);
      EXPECT_TRUE(edit.Commit());
    });
  }
  std::string Recovered() {
    CZR_VyrnDocument recovered;
    CZR_VyrnAutosave::RebuildDocument(recovered, document.GetUndoManager().GetFolder());
    return FirstDifference(ZR_ReportDocument(document), ZR_ReportDocument(recovered));
  }

  const EffectPtr pierce = std::make_shared<CZR_VyrnPierceSettings>();
  CZR_VyrnDocument document;
  History history{document};
};

void Draw(Sample& s) { s.Page().AddObject(Box(7, 7, 8, 8)); }
void LayGradient(Sample& s, const CZR_DoubleRect& over) {
  s.At(0).SetFillType(FillType::Gradient);
  ZR_FitGradient(s.At(0), std::make_shared<CZR_VyrnGradient>(), &over);
}
void DeletePage(Sample& s) { s.document.DeletePage(s.Page()); }
void Resize(Sample& s) {
  ZR_Scale(s.At(0), 2, 2);
  s.At(0).RebuildEffects();
}

TEST(History, BringsBackWhatWasThere) {
  using Edit = std::function<void(Sample&)>;
  const Edit import = [](Sample& s) {
    const CZR_Path path = CZR_Path().SetInTemporaryFolder("imported.vyrp5");
    ASSERT_TRUE(CZR_VyrnVyrpWriter().Write(path, Sample().document, WriteFlags::NoPreview));
    ASSERT_TRUE(CZR_VyrnVyrpReader().Read(path, s.document, ReadFlags::IntoOpenDocument | ReadFlags::ReplaceEmptyPage));
  };
  const std::pair<const char*, std::vector<Edit>> cases[] = {
      {"a project in place of the empty page", {DeletePage, import, Draw, Draw}},
      {"a flattened layer", {[](Sample& s) { static_cast<CZR_VyrnObjectGroupFolder&>(s.At(2)).Flatten(); }}},
      {"a replaced object",
       {[](Sample& s) { s.Page().GetRoot().InsertChild(Box(0, 0, 1, 1), 1), ZR_RemoveFromParent(s.At(0)); }}},
      {"a layer and what lies deep in it, restacked",
       {[](Sample& s) { s.At(2).GetChild(0)->AddChild(Box(0, 0, 1, 1)); },
        [](Sample& s) {
          ZR_Restack(*s.At(2).GetChild(0)->GetChild(0), Stacking::Front), ZR_Restack(s.At(2), Stacking::Back);
        }}},
      {"an effect, resized whole", {[](Sample& s) { s.Action().RecordObjects(s.At(0)), Resize(s); }}},
      {"an effect, resized by its matrix", {[](Sample& s) { s.Action().RecordTransforms(s.At(0)), Resize(s); }}},
      {"a gradient that is laid anew, and then moves",
       {[](Sample& s) {
          LayGradient(s, {0, 0, 96, 96});
        },
        [](Sample& s) {
          s.Action().RecordTransforms(s.At(1)), LayGradient(s, {0, 0, 960, 96});
          s.Action().RecordTransforms(s.At(0)), Resize(s);
        }}},
      {"a deleted effect", {[](Sample& s) { s.Page().DeleteObjects(std::array{&s.At(0)}); }, Draw}},
      {"an effect on a blackout", {[](Sample& s) { s.At(1).SetEffect(s.pierce); }}},
  };
  for (const auto& [name, edits] : cases) {
    SCOPED_TRACE(name);
    Sample sample;
    for (const Edit& edit : edits) sample.Edit(edit);
    sample.history.UndoAndRedoAll();
    EXPECT_EQ(sample.Recovered(), "");
  }
}

TEST(History, BakingBetweenTwoEditsLeavesTheirStepsWhole) {
  Sample sample;
  sample.Edit([](Sample& s) { s.Action().RecordTransforms(s.At(0)), Resize(s); });
  sample.history.Do("baking", [&] { sample.At(0).ApplyMatrix({}, TransformFlags::Bake); });
  sample.history.UndoAndRedoAll();
}

TEST(History, RandomSequencesAreUndoneAndRedone) {
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  for (unsigned seed = 1; seed <= CountSequences(15) && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    CZR_VyrnDocument document;
    History history(document);
    RandomEdits edits(document, seed, RandomEdits::Effects::Some);
    edits.BuildPages(2);
    for (int step = 0; step < 20; ++step) history.Do("step " + std::to_string(step), [&] { edits.EditOnce(); });
    history.UndoAndRedoAll();
  }
}

TEST(History, AFullDiskCostsNoStep) {
  Sample sample;
  CZR_UndoManager_Vyrn& manager = sample.document.GetUndoManager();
  sample.Edit(Draw);
  EXPECT_FALSE(manager.TakeDiskWarning());
  {
    const FullDisk full;
    sample.Edit(DeletePage);
    EXPECT_TRUE(manager.TakeDiskWarning());
    sample.Edit(Draw);
    sample.history.UndoAndRedoAll();
    EXPECT_FALSE(manager.TakeDiskWarning());
  }
  sample.Edit(Draw);
  EXPECT_EQ(sample.Recovered(), "");
  for (int step = 0; step < 3; ++step) manager.Undo();  // also those that have no file
  EXPECT_EQ(sample.Recovered(), "");
}

TEST(History, GuidesTilesAndTheScannedSheetStayWithTheirPage) {
  Sample sample;
  const auto dress = [&sample](double at) {
    sample.Page().GetSnapGuides().AddGuide({.at = {at, at}});
    sample.Page().tiling.tiles.push_back({.area = {0, 0, long(at), 96}});
    sample.Page().SetScanBackground(Box(at, at, 9, 9));
    ZR_MarkChanged(sample.document);
  };
  const auto describe = [&sample] {
    const CZR_VyrnPage& page = sample.Page();
    return std::tuple(page.GetSnapGuides().CopyGuides().size(), page.tiling.tiles.size(),
                      page.GetScanBackground() ? page.GetScanBackground()->GetPosition().x : 0);
  };
  CZR_UndoManager_Vyrn& history = sample.document.GetUndoManager();
  dress(1);
  sample.Edit([](Sample& s) { s.Action().RecordPage(s.Page()), Draw(s); });
  dress(2);
  history.Undo();
  EXPECT_EQ(describe(), std::tuple(2, 2, 2)) << "a page that was recorded whole";
  history.Redo();
  EXPECT_EQ(describe(), std::tuple(2, 2, 2));

  sample.Edit([](Sample& s) { s.document.AddPage(std::make_unique<CZR_VyrnPage>(s.document)); });
  dress(3);
  sample.Edit(Draw);
  history.Undo(), history.Undo();
  EXPECT_EQ(describe(), std::tuple(2, 2, 2));
  history.Redo(), history.Redo();
  EXPECT_EQ(describe(), std::tuple(1, 1, 3)) << "a page that was added";

  sample.Edit(DeletePage);
  history.Undo();
  EXPECT_EQ(describe(), std::tuple(1, 1, 3)) << "a page that was deleted";
  EXPECT_EQ(sample.Recovered(), "");
}

TEST(History, WhatIsNoEditIsRecoveredAndOutlastsUndo) {
  Sample sample;
  sample.Edit([](Sample& s) { s.document.SetOrientation(DocumentMat::Horizontal, true); });
  sample.At(0).SetVisible(false);
  sample.At(1).SetLocked(true);
  sample.document.SetMatSizeUnits({24000, 12000});
  ZR_MarkChanged(sample.document);
  EXPECT_EQ(sample.Recovered(), "");
  sample.document.GetUndoManager().Undo();
  EXPECT_EQ(sample.document.GetMat().GetOrientation(), DocumentMat::Vertical);
  EXPECT_EQ(sample.document.GetMat().GetMatSizeUnits(), (MatSize{24000, 12000}));
}

}  // namespace
