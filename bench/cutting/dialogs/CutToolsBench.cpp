// A weeding line beside one walk over the nodes; the cut order's list, and a step of its animation, among few and many
// paths.
#include <benchmark/benchmark.h>

#include <QSlider>

#include "bench/canvas/Scene.h"
#include "cutting/dialogs/layout/VyrnCutPathSorterDialog.h"
#include "cutting/models/CutterCatalogue.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "tests/ui/Modal.h"

namespace {

// Times adding a weeding line, with a plain walk over the nodes as its measure, and the cut order
// dialog's sorting and animation. The first two use the scene at its full size. The other two make
// an Order, which prepares the jobs for a chosen number of stars, and run their whole timing loop
// inside the open dialog through Order::Open.
void BM_WalkNodes(benchmark::State& state) {
  StartApplication();
  Scene scene;
  for (auto _ : state) {
    double sum = 0;
    scene.GetCurrentPage()->GetRoot().Walk([&](const CZR_VyrnObject& object) {
      for (const auto& path : object.GetPathList().GetPaths())
        for (const CZR_VyrnPathPoint* node : path->GetPoints()) sum += node->position.y;
    });
    benchmark::DoNotOptimize(sum);
  }
}

void BM_WeedingLine(benchmark::State& state) {
  StartApplication();
  Scene scene;
  CZR_VyrnObjectWeedBox box;
  box.Build(std::array<const CZR_VyrnObject*, 1>{&scene.GetCurrentPage()->GetRoot()}, {1, 1});
  // Clearing within the iteration makes each line the first one in its box.
  for (auto _ : state) box.AddLine(CZR_VyrnWeedLine::Detail, true, {15.1, 15.1}), box.ClearLines();
}

struct Order : Scene {
  // The argument is the stars in a row: 10 gives 100 objects, 100 gives 10,000.
  explicit Order(long columns) : Scene(int(columns)) {
    DocumentMat all = document.GetMat();
    all.UpdateUsableArea({});
    document.SetMat(all);
    jobs.PrepareFromDocument(*GetCurrentPage());
    jobs.BuildJobs({}, cutter);
  }
  // Opens the window, does that in it, and cancels it.
  void Open(std::function<void(QWidget* window)> act) {
    // Has to be set up before the dialog is opened, because the call below returns only when the
    // dialog is closed.
    InNextDialog(std::move(act), "not!"_code);
    ZR_ChooseCutOrder(document, cutter, jobs);
  }

  // A reference into the catalogue, not a copy, so changes to this cutter would outlast the Order.
  CZR_VyrnCutter& cutter = *ZR_GetCatalogue(InstallerBundle::None)[0];
  CZR_VyrnCutJobList jobs;
};

void BM_CutOrderSortAndFill(benchmark::State& state) {
  StartApplication();
  Order order(state.range(0));
  order.Open([&](QWidget* window) {
    // Looked up once before the loop, so the search isn't part of the time.
    QWidget* const compound = FindShown(window, "cCmp"_code);
    for (auto _ : state) Click(compound);  // each choice sorts anew
  });
  state.counters["objects"] = double(order.jobs.GetJobs()[0].objects.size());
}

void BM_CutOrderStep(benchmark::State& state) {
  StartApplication();
  Order order(state.range(0));
  order.Open([&](QWidget* window) {
    auto* const slider = static_cast<QSlider*>(FindShown(window, "slPl"_code));
    for (auto _ : state) {
      // Turns back one step early: with a maximum of 10 it goes Home from 9, so the slider isn't
      // stepped onto its end.
      Press(slider, slider->value() + 1 < slider->maximum() ? Qt::Key_Right : Qt::Key_Home);
      // Lets the work that the new position has queued run within the timed step.
      QApplication::processEvents();
    }
  });
}

BENCHMARK(BM_WalkNodes)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_WeedingLine)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_CutOrderSortAndFill)->Arg(50)->Arg(100)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_CutOrderStep)->Arg(10)->Arg(100)->Unit(benchmark::kMillisecond);

}  // namespace
