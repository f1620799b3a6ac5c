// Edits of a page of 100,000 shapes with 10 nodes each, beside what they cannot do without: moving the bare path lists,
// and writing as many bytes.
#include <benchmark/benchmark.h>

#include "bench/document/Shapes.h"
#include "document/VyrnDocument.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "document/verbs/Arrange.h"
#include "document/verbs/Grouping.h"
#include "tests/document/undo/ExactCodec.h"

namespace {

struct Drawing {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));

  explicit Drawing(int shapes = kShapes) {
    ExactCodec::Install();
    for (int i = 0; i < shapes; ++i) page.AddObject(MakeShape(i));
  }

  std::size_t BytesOfLastAction() {
    return document.GetUndoManager().GetUndoAction()->GetFile().ReadWholeFile()->size();
  }
};

void WriteBytes(const CZR_Path& file, std::size_t count) {
  static const std::string piece(4096, 'x');
  CZR_XmlWriter writer;
  writer.Open(file, {.bFlush = false});
  for (std::size_t written = 0; written < count; written += piece.size()) writer.WriteText(piece);
  writer.Close();
}

CZR_Path FloorFile() { return CZR_Path().SetInTemporaryFolder("bench-floor"); }

// Beside MoveAllAsOneEdit.
void ArrangeAll(benchmark::State& state) {
  Drawing drawing;
  drawing.page.SelectAll();
  drawing.document.GetUndoManager().Autosave();
  double width = 100;
  for (auto _ : state) {
    EditScope edit(drawing.document, "Align");
    if (state.range(0))
      ZR_Distribute(drawing.page.GetSelection(), Axis::X, Edge::Gaps, {0, 0, ++width, 1}, false);
    else
      ZR_Align(drawing.page.GetSelection(), Axis::X, Edge::End, {0, 0, ++width, 1});
    edit.Commit();
  }
}

// Up to 15 steps go without an autosave.
void MoveAllAsOneEdit(benchmark::State& state) {
  Drawing drawing;
  drawing.page.SelectAll();
  drawing.document.GetUndoManager().Autosave();
  for (auto _ : state) {
    EditScope edit(drawing.document, "Move");
    edit.GetAction().RecordTransforms(drawing.page.GetSelection().GetObjects());
    drawing.page.GetSelection().Move(0.25, 0.125);
    edit.Commit();
  }
  state.counters["bytes"] = static_cast<double>(drawing.BytesOfLastAction());
}

void MoveBarePathListsAndWrite(benchmark::State& state) {
  const auto lists = MakeBarePathLists();
  CZR_Matrix matrix;
  for (auto _ : state) {
    matrix.Translate(24, 12);
    for (const auto& list : lists) list->TransformFromOriginals(matrix);
    WriteBytes(FloorFile(), 4096);  // more than the edit above
  }
}

// One edit, then its undo, then its redo; what is in between is not measured.
enum Step { Edit, Undo, Redo };

template <class Prepare, class Change>
void MeasureStep(benchmark::State& state, Prepare prepare, Change change) {
  Drawing drawing;
  CZR_UndoManager_Vyrn& history = drawing.document.GetUndoManager();
  history.Autosave();
  const auto run = [&](int step) {
    if (step != Edit) return void(step == Undo ? history.Undo() : history.Redo());
    EditScope edit(drawing.document, "Edit");
    change(drawing.page);
    edit.Commit();
  };
  for (auto _ : state) {
    state.PauseTiming();
    prepare(drawing.page);
    history.Autosave();
    for (int step = Edit; step < state.range(0); ++step) run(step);
    state.ResumeTiming();
    run(static_cast<int>(state.range(0)));
    state.PauseTiming();
    if (state.range(0) != Undo) {
      state.counters["bytes"] = static_cast<double>(drawing.BytesOfLastAction());
      history.Undo();
    }
    state.ResumeTiming();
  }
}

void SelectAll(CZR_VyrnPage& page) { page.SelectAll(); }

void GroupAll(benchmark::State& state) { MeasureStep(state, SelectAll, ZR_GroupSelection); }

void UngroupAll(benchmark::State& state) {
  const auto group = [](CZR_VyrnPage& page) {
    if (page.GetRoot().GetChildren().size() == 1) return;
    page.SelectAll();
    ZR_GroupSelection(page);
  };
  MeasureStep(state, group, ZR_UngroupSelection);
}

void DeleteAll(benchmark::State& state) {
  MeasureStep(state, SelectAll, [](CZR_VyrnPage& page) { page.DeleteObjects(page.GetSelection().GetObjects()); });
}

void RecolorAll(benchmark::State& state) {
  MeasureStep(state, SelectAll, [](CZR_VyrnPage& page) {
    page.GetSelection().SetFillColor(CZR_Color(255, 0, 0));
    page.GetSelection().SetStrokeWidth(2);
  });
}

// These two must take as long for each shape or node, however many there are.
void DuplicateAll(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    Drawing drawing(int(state.range(0)));
    state.ResumeTiming();
    for (long i = 0; i < state.range(0); ++i) drawing.page.DuplicateObject(*drawing.page.GetRoot().GetChild(i));
  }
}

void SelectAllNodes(benchmark::State& state) {
  CZR_VyrnObjectShape shape;
  for (long i = 0; i < state.range(0); ++i) shape.GetPathList().LineTo(double(i), double(i % 7));
  const CZR_VyrnPath& path = *shape.GetPathList().EndPath(PathEnd::Open);
  CZR_VyrnNodeSelection nodes;
  for (auto _ : state) {
    nodes.Clear();
    for (CZR_VyrnPathPoint* node : path.GetPoints()) nodes.AddNode(shape, *node, NodePick::AnchorsOnly);
  }
}

void SelectAllOfThem(benchmark::State& state) {
  Drawing drawing;
  for (auto _ : state) drawing.page.SelectAll();
}

void WriteAsManyBytesAsGrouping(benchmark::State& state) {
  for (auto _ : state) WriteBytes(FloorFile(), 4096);
}

void UndoAndRedoTheMove(benchmark::State& state) {
  Drawing drawing;
  drawing.page.SelectAll();
  EditScope edit(drawing.document, "Move");
  edit.GetAction().RecordTransforms(drawing.page.GetSelection().GetObjects());
  drawing.page.GetSelection().Move(0.25, 0.125);
  edit.Commit();
  for (auto _ : state) {
    drawing.document.GetUndoManager().Undo();
    drawing.document.GetUndoManager().Redo();
  }
}

void AddOneShape(benchmark::State& state) {
  Drawing drawing;
  drawing.document.GetUndoManager().Autosave();
  for (auto _ : state) {
    EditScope edit(drawing.document, "Add");
    drawing.page.AddObject(std::make_unique<CZR_VyrnObjectShape>());
    edit.Commit();
  }
}

// Among 1,000 shapes, then among 100,000.
void HitAPoint(benchmark::State& state) {
  Drawing drawing(static_cast<int>(state.range(0)));
  drawing.page.FindObjectAtPoint({0, 0}, 0);
  double at = 0;
  for (auto _ : state) {
    at = at < 8 ? at + 0.01 : 0;
    benchmark::DoNotOptimize(drawing.page.FindObjectAtPoint({at, at / 10}, 2));
  }
}

void SelectAnArea(benchmark::State& state) {
  Drawing drawing(static_cast<int>(state.range(0)));
  drawing.page.FindObjectAtPoint({0, 0}, 0);
  for (auto _ : state) {
    CZR_VyrnSelection found;
    drawing.page.SelectObjectsInArea(found, {0, 0, 4, 0.8}, PickFlags::None);
    benchmark::DoNotOptimize(found.GetCount());
  }
}

BENCHMARK(MoveBarePathListsAndWrite)->Iterations(12)->Unit(benchmark::kMillisecond);
BENCHMARK(ArrangeAll)->ArgName("distribute")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK(MoveAllAsOneEdit)->Iterations(12)->Unit(benchmark::kMillisecond);
BENCHMARK(WriteAsManyBytesAsGrouping)->Iterations(12)->Unit(benchmark::kMillisecond);
BENCHMARK(GroupAll)->DenseRange(Edit, Redo)->Iterations(12)->Unit(benchmark::kMillisecond);
BENCHMARK(UngroupAll)->DenseRange(Edit, Redo)->Iterations(12)->Unit(benchmark::kMillisecond);
BENCHMARK(RecolorAll)->DenseRange(Edit, Redo)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(DeleteAll)->DenseRange(Edit, Redo)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(DuplicateAll)->Arg(2000)->Arg(8000)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(SelectAllNodes)->Arg(10000)->Arg(40000)->Unit(benchmark::kMillisecond);
BENCHMARK(SelectAllOfThem)->Iterations(12)->Unit(benchmark::kMillisecond);
BENCHMARK(UndoAndRedoTheMove)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(AddOneShape)->Iterations(12)->Unit(benchmark::kMillisecond);
BENCHMARK(HitAPoint)->Arg(1000)->Arg(kShapes);
BENCHMARK(SelectAnArea)->Arg(1000)->Arg(kShapes);

}  // namespace
