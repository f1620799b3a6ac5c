// Painting beside its floor: the same done by bare cairo, or by touching the same bytes once.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <cmath>
#include <numeric>

#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "draw/FontFace.h"
#include "draw/Image.h"
#include "geometry/VyrnPathList.h"

namespace {

constexpr int kPaths = 2000;

// Rings of 25 curves each.
CZR_VyrnPathList& Rings() {
  static CZR_VyrnPathList list;
  if (!list.GetPaths().empty()) return list;
  for (int path = 0; path < kPaths; ++path) {
    const auto at = [path](double angle) {
      return Point{path % 50 * 30 + 15 + 14 * std::cos(angle), path / 50 * 30 + 15 + 14 * std::sin(angle)};
    };
    list.MoveTo(PathEnd::Close, at(0).x, at(0).y);
    for (int i = 0; i < 25; ++i) {
      const Point a = at(i * 0.24 + 0.08), b = at(i * 0.24 + 0.16), c = at(i * 0.24 + 0.24);
      list.CurveTo(a.x, a.y, b.x, b.y, c.x, c.y);
    }
  }
  list.EndPath(PathEnd::Close);
  return list;
}

void AddBare(cairo_t* cairo, const CZR_VyrnPath& path) {
  const auto points = path.GetPoints();
  cairo_move_to(cairo, points[0]->position.x, points[0]->position.y);
  for (std::size_t i = 1; i + 2 < points.size(); i += 3)
    cairo_curve_to(cairo, points[i]->position.x, points[i]->position.y, points[i + 1]->position.x,
                   points[i + 1]->position.y, points[i + 2]->position.x, points[i + 2]->position.y);
  cairo_close_path(cairo);
}

template <class Add>
void FillAll(benchmark::State& state, Add add) {
  CZR_DrawContext context;
  context.CreateSurface(1500, 1200, SurfaceKind::Argb);
  for (auto _ : state)
    for (const auto& path : Rings().GetPaths()) {
      add(context, *path);
      context.Fill();
    }
}

void FillPaths(benchmark::State& state) { FillAll(state, ZR_AddPath); }
void FillPathsFloor(benchmark::State& state) {
  FillAll(state, [](CZR_DrawContext& context, const CZR_VyrnPath& path) { AddBare(context.GetCairo(), path); });
}

constexpr const char* kText = "The quick brown fox jumps over the lazy dog";

void DrawLines(benchmark::State& state) {
  CZR_DrawContext context;
  context.CreateSurface(600, 600, SurfaceKind::Rgb);
  context.SelectFont({});
  for (auto _ : state)
    for (int y = 10; y < 600; y += 12) context.DrawText(kText, 5, y);
}

void DrawLinesFloor(benchmark::State& state) {
  CZR_DrawContext context;
  context.CreateSurface(600, 600, SurfaceKind::Rgb);
  context.SelectFont({});
  FontFace::Line line = FontFace::Find({}).Shape(kText, 12, 5, 0);
  for (auto _ : state)
    for (int y = 10; y < 600; y += 12) {
      for (cairo_glyph_t& glyph : line.runs[0].glyphs) glyph.y = y;
      cairo_show_glyphs(context.GetCairo(), line.runs[0].glyphs.data(), int(line.runs[0].glyphs.size()));
    }
}

void ShrinkPhoto(benchmark::State& state) {
  const CZR_Image photo(4000, 3000, 32);
  for (auto _ : state) benchmark::DoNotOptimize(photo.ResizedCopy(1000, 750, false));
}

void ShrinkPhotoFloor(benchmark::State& state) {
  const CZR_Image photo(4000, 3000, 32);
  for (auto _ : state)
    benchmark::DoNotOptimize(std::accumulate(photo.GetPixels().begin(), photo.GetPixels().end(), 0u));
}

BENCHMARK(FillPathsFloor)->Unit(benchmark::kMillisecond);
BENCHMARK(FillPaths)->Unit(benchmark::kMillisecond);
BENCHMARK(DrawLinesFloor)->Unit(benchmark::kMillisecond);
BENCHMARK(DrawLines)->Unit(benchmark::kMillisecond);
BENCHMARK(ShrinkPhotoFloor)->Unit(benchmark::kMillisecond);
BENCHMARK(ShrinkPhoto)->Unit(benchmark::kMillisecond);

}  // namespace
