// A path list of 1,000,000 nodes in 20,000 sub-paths. Each row stands beside its floor: the bare loop, or cairo.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <cmath>

#include "geometry/VyrnPathList.h"

namespace {

// Times the building, transforming and flattening of one large set of paths, in the program's own
// list and in cairo or a plain array. Build makes the geometry and hands it to three callbacks, so
// that BuildList and Cairo::BuildPath receive the same nodes in the same order. The rows for
// transforming and flattening have their input ready before the loop. Rates are in nodes handled,
// but in points made where curves are flattened.
constexpr int kPaths = 20000;
constexpr int kNodes = 50 * kPaths;

// Rosettes of 13 lines and 12 curves.
template <class MoveTo, class LineTo, class CurveTo>
void Build(MoveTo moveTo, LineTo lineTo, CurveTo curveTo) {
  // Each instantiation of the template has its own table, filled at its first call. Both build
  // rows make that call before their loop, which keeps the sines and cosines out of the timing.
  static const std::vector<Point> rosette = [] {
    std::vector<Point> points;
    for (int i = 0; i < 50; ++i) {
      // 50 steps of 0.1256 make 6.28, about one full turn.
      const double angle = i * 0.1256;
      points.push_back({(30 + i % 3) * std::cos(angle), (30 + i % 3) * std::sin(angle)});
    }
    return points;
  }();
  for (int path = 0; path < kPaths; ++path) {
    // 200 to a row, 70 apart: path 201 lies at (70, 70). A rosette is at most 64 wide, so
    // neighbors do not touch.
    const Point at{path % 200 * 70.0, path / 200 * 70.0};
    const auto node = [&](int i) { return rosette[i] + at; };
    moveTo(node(0));
    // Twelve rounds of four nodes take 1 to 48. With the first node and the last line that makes
    // the 50 that kNodes counts on.
    for (int i = 1; i < 49; i += 4) {
      lineTo(node(i));
      curveTo(node(i + 1), node(i + 2), node(i + 3));
    }
    lineTo(node(49));
  }
}

void BuildList(CZR_VyrnPathList& list) {
  Build([&](Point p) { list.MoveTo(PathEnd::Open, p.x, p.y); }, [&](Point p) { list.LineTo(p.x, p.y); },
        [&](Point a, Point b, Point c) { list.CurveTo(a.x, a.y, b.x, b.y, c.x, c.y); });
  list.EndPath(PathEnd::Open);
}

struct Cairo {
  // The context is created from the surface, so the surface must stay declared first. One pixel is
  // enough, as nothing is painted.
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1);
  cairo_t* context = cairo_create(surface);
  ~Cairo() {
    cairo_destroy(context);
    cairo_surface_destroy(surface);
  }
  void BuildPath() {
    Build([&](Point p) { cairo_move_to(context, p.x, p.y); }, [&](Point p) { cairo_line_to(context, p.x, p.y); },
          [&](Point a, Point b, Point c) { cairo_curve_to(context, a.x, a.y, b.x, b.y, c.x, c.y); });
  }
};

void BuildPathList(benchmark::State& state) {
  CZR_VyrnPathList list;
  BuildList(list);
  for (auto _ : state) {
    state.PauseTiming();
    // Emptying is left out of the timing. The build before the loop gives the first round a full
    // list to empty, like the later ones.
    list.Clear();
    state.ResumeTiming();
    BuildList(list);
  }
  state.SetItemsProcessed(state.iterations() * kNodes);
}

void BuildCairo(benchmark::State& state) {
  Cairo cairo;
  cairo.BuildPath();
  for (auto _ : state) {
    state.PauseTiming();
    cairo_new_path(cairo.context);
    state.ResumeTiming();
    cairo.BuildPath();
  }
  state.SetItemsProcessed(state.iterations() * kNodes);
}

const CZR_Matrix kTurn = CZR_Matrix::Affine(0.8, 0.6, -0.6, 0.8, 10, 20);

void TransformPathList(benchmark::State& state) {
  CZR_VyrnPathList list;
  BuildList(list);
  for (auto _ : state) list.TransformFromOriginals(kTurn);
  state.SetItemsProcessed(state.iterations() * kNodes);
}

void TransformArray(benchmark::State& state) {
  struct Record {
    Point position, original;
    // Pads the record to the size of a real path point, so that both transform rows step through
    // memory at the same stride.
    char rest[sizeof(CZR_VyrnPathPoint) - 2 * sizeof(Point)];
  };
  std::vector<Record> records(kNodes, Record{{}, {3, 4}, {}});
  for (auto _ : state) {
    for (Record& record : records) record.position = kTurn.TransformPoint(record.original);
    // Makes the compiler carry out the writes, which nothing reads afterwards.
    benchmark::ClobberMemory();
  }
  state.SetItemsProcessed(state.iterations() * kNodes);
}

void FlattenPathList(benchmark::State& state) {
  CZR_VyrnPathList list;
  BuildList(list);
  std::int64_t made = 0;
  for (auto _ : state) {
    for (const auto& path : list.GetPaths()) made += path->Flatten({.step = 5}).size();
  }
  state.SetItemsProcessed(made);
}

void FlattenCairo(benchmark::State& state) {
  Cairo cairo;
  cairo.BuildPath();
  std::int64_t made = 0;
  for (auto _ : state) {
    cairo_path_t* path = cairo_copy_path_flat(cairo.context);
    // In a flattened path each move or line takes two entries, a header and a point. No sub-path
    // is closed here, so half the entries are points.
    made += path->num_data / 2;
    cairo_path_destroy(path);
  }
  state.SetItemsProcessed(made);
}

}  // namespace

BENCHMARK(BuildPathList)->Unit(benchmark::kMillisecond);
BENCHMARK(BuildCairo)->Unit(benchmark::kMillisecond);
BENCHMARK(TransformPathList)->Unit(benchmark::kMillisecond);
BENCHMARK(TransformArray)->Unit(benchmark::kMillisecond);
BENCHMARK(FlattenPathList)->Unit(benchmark::kMillisecond);
BENCHMARK(FlattenCairo)->Unit(benchmark::kMillisecond);
