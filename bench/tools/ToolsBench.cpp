// A move of the pointer with its frame, among 100 and among 10,000 objects of 100 nodes each; and early and late in a
// brush stroke. The first of each pair is the other's floor.
#include <benchmark/benchmark.h>

#include "bench/canvas/Scene.h"
#include "project/ProjectPageCodec.h"
#include "tools/Tools.h"
#include "tools/Trail.h"

namespace {

constexpr int kNodeTool = 1, kPen = 9, kBrush = 16;

class ToolScene : public Scene {
 public:
  // The comma makes StartApplication() run before the base class is built. In the constructor's
  // body it would come too late, as bases are built first.
  ToolScene(int columns, int tool) : Scene((StartApplication(), columns)) {
    ZR_DocumentHooks().codec = ZR_MakePageCodec;
    mat.SetTools(ZR_MakeTools(mat));
    mat.SetTool(tool);
    Paint();
  }
  MouseEvent At(Point inches) const {
    return {.at = mat.GetGeometry().DocToView(inches) + mat.GetGeometry().GetScrollPosition(), .clicks = 1};
  }
  void MoveAndPaint(Point inches) {
    mat.OnMouseMove(At(inches));
    Paint();
  }
};

// Both coordinates stay between 3 and 27 inches. Their speeds differ, so the pointer does not run
// up and down one line.
Point Wander(int step) { return {15 + 12 * std::sin(step * 0.011), 15 + 12 * std::sin(step * 0.0073)}; }

void Hover(benchmark::State& state) {
  ToolScene scene(int(state.range(1)), int(state.range(0)));
  scene.GetCurrentPage()->GetSelection().Add(*scene.GetCurrentPage()->GetRoot().GetChild(50));
  int step = 0;
  for (auto _ : state) scene.MoveAndPaint(Wander(++step));
}

void DragNode(benchmark::State& state) {
  ToolScene scene(int(state.range(0)), kNodeTool);
  const CZR_VyrnObject& star = *scene.GetCurrentPage()->GetRoot().GetChild(50);
  // Presses on a node and does not let go, so that the moves below drag it. Positions have 96
  // units to the inch and At() takes inches: 480 becomes 5.
  scene.mat.OnMouseDown(scene.At(star.GetPathList().GetPath(0)->GetAnchor(1)->position * (1. / 96)));
  int step = 0;
  for (auto _ : state) scene.MoveAndPaint(Wander(++step));
}

void BrushMoveAfter(benchmark::State& state) {
  ToolScene scene(10, kBrush);
  int step = 0;
  scene.mat.OnMouseDown(scene.At(Wander(step)));
  while (step < state.range(0)) scene.mat.OnMouseMove(scene.At(Wander(++step)));
  // The moves so far were not painted. Without this frame, the first timed one would have to make
  // up for them.
  scene.Paint();
  for (auto _ : state) scene.MoveAndPaint(Wander(++step));
}

// What the user waits for at the release: 5,000 moves over 12 x 12 inches.
void TraceStroke(benchmark::State& state) {
  std::vector<Point> trail;
  // The 24 inches that Wander covers become 1152 units, which are 12 inches at 96 units each.
  for (int step = 0; step < 5000; ++step) trail.push_back(Wander(step) * 48);
  for (auto _ : state) benchmark::DoNotOptimize(ZR_TrailToArea(trail, {}));
}

}  // namespace

// The first argument is the tool and the second the number of columns, so this makes four runs.
BENCHMARK(Hover)->ArgsProduct({{kNodeTool, kPen}, {10, 100}})->Unit(benchmark::kMillisecond)->Iterations(200);
BENCHMARK(DragNode)->Arg(10)->Arg(100)->Unit(benchmark::kMillisecond)->Iterations(200);
// The number of rounds is fixed because each one makes the stroke longer: the first run times
// moves 51 to 100, the second 5001 to 5050.
BENCHMARK(BrushMoveAfter)->Arg(50)->Arg(5000)->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK(TraceStroke)->Unit(benchmark::kMillisecond)->Iterations(1);
