// A page of 100,000 shapes with 10 nodes each, beside its path lists alone.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "bench/document/Shapes.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectRoot.h"

namespace {

// Times changes to a page of many shapes and counts the memory it takes. The benchmarks each build
// their own page outside the timed loop, except the one that counts bytes, where building is the
// thing examined. MoveBarePathLists is the floor for MoveAll: it applies the same steps to the
// same outlines without any objects around them.
struct Page {
  CZR_VyrnObjectRoot root;
  Page() {
    for (int i = 0; i < kShapes; ++i) root.AddChild(MakeShape(i));
  }
};

const CZR_Matrix& Step(int kind) {
  // The benchmark's argument picks the step: 0 moves by one unit each way, 1 turns by a small
  // angle.
  static const CZR_Matrix steps[] = {CZR_Matrix::Translation(1, 1), CZR_Matrix::Rotation(0.001)};
  return steps[kind];
}

void MoveAll(benchmark::State& state) {
  Page page;
  for (auto _ : state) {
    page.root.Transform(Step(state.range(0)), TransformFlags::Store);
    // Asking for the bounds after each move includes their cost in the time.
    benchmark::DoNotOptimize(page.root.GetBounds());
  }
}

void MoveBarePathLists(benchmark::State& state) {
  const auto lists = MakeBarePathLists();
  CZR_Matrix matrix;
  for (auto _ : state) {
    // The matrix gathers all steps so far, because the lists are transformed from their original
    // points: after three moves it shifts by 3, 3.
    matrix.Concat(Step(state.range(0)));
    for (const auto& list : lists) list->TransformFromOriginals(matrix);
  }
}

void MoveOneOfThem(benchmark::State& state) {
  Page page;
  // One child among 100,000, to show whether its siblings add to the cost.
  for (auto _ : state) page.root.GetChild(5)->Transform(Step(0), TransformFlags::Store);
}

void FillAll(benchmark::State& state) {
  Page page;
  unsigned color = 0;
  for (auto _ : state) {
    // The count goes on across iterations, so a shape never gets the color it already has.
    for (const ObjectPtr& child : page.root.GetChildren()) child->SetFillColor(CZR_Color(++color));
  }
}

void TakeOutAndPutBackAll(benchmark::State& state) {
  Page page;
  for (auto _ : state) {
    CZR_VyrnObjectGroup group;
    page.root.MoveChildrenTo(group);
    // Moving them back fills the page again for the next iteration and leaves the group empty when
    // it is destroyed.
    group.MoveChildrenTo(page.root);
  }
}

// The nodes' memory is there already, from a page before.
void BytesBesideTheNodes(benchmark::State& state) {
  for (auto _ : state) {
    // This page is destroyed at the end of the statement, before the first reading.
    std::make_unique<Page>();
    const auto used = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const std::size_t before = used();
    const Page page;
    // Read while the second page still lives, and divided into bytes for each shape.
    state.counters["bytes"] = static_cast<double>(used() - before) / kShapes;
  }
}

BENCHMARK(MoveBarePathLists)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(MoveAll)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(MoveOneOfThem)->Unit(benchmark::kMicrosecond);
BENCHMARK(FillAll)->Unit(benchmark::kMillisecond);
BENCHMARK(TakeOutAndPutBackAll)->Unit(benchmark::kMillisecond);
BENCHMARK(BytesBesideTheNodes)->Iterations(1);

}  // namespace
