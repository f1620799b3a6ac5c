// A weeding line beside one walk over the nodes; the cut order's list, and a step of its animation, among few and many
// paths.
#include <benchmark/benchmark.h>

#include <QSlider>

#include "bench/canvas/Scene.h"
#include "cutting/dialogs/layout/VyrnCutPathSorterDialog.h"
#include "cutting/models/CutterCatalogue.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "tests/ui/Input.h"

namespace {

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
  for (auto _ : state) box.AddLine(CZR_VyrnWeedLine::Detail, true, {15.1, 15.1}), box.ClearLines();
}

struct Order : Scene {
  explicit Order(long columns) : Scene(int(columns)) {
    DocumentMat all = document.GetMat();
    all.UpdateUsableArea({});
    document.SetMat(all);
    jobs.PrepareFromDocument(*GetCurrentPage());
    jobs.BuildJobs({}, cutter);
    dialog.CreateWindow("CZRNS_VyrnCutOrderWindowController");
    dialog.Show(true);
  }
  CZR_VyrnCutter& cutter = *ZR_GetCatalogue(InstallerBundle::None)[0];
  CZR_VyrnCutJobList jobs;
  CZR_VyrnCutPathSorterDialog dialog{document, cutter, jobs};
};

void BM_CutOrderSortAndFill(benchmark::State& state) {
  StartApplication();
  Order order(state.range(0));
  for (auto _ : state) order.dialog.OnCommand("bRel"_code);
  state.counters["objects"] = double(order.jobs.GetJobs()[0].objects.size());
}

void BM_CutOrderStep(benchmark::State& state) {
  StartApplication();
  Order order(state.range(0));
  auto* const slider = static_cast<QSlider*>(order.dialog.GetNative().FindWidget("slPl"_code));
  QApplication::processEvents();
  for (auto _ : state) {
    Press(slider, slider->value() + 1 < slider->maximum() ? Qt::Key_Right : Qt::Key_Home);
    QApplication::processEvents();
  }
}

BENCHMARK(BM_WalkNodes)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_WeedingLine)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_CutOrderSortAndFill)->Arg(50)->Arg(100)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_CutOrderStep)->Arg(10)->Arg(100)->Unit(benchmark::kMillisecond);

}  // namespace
