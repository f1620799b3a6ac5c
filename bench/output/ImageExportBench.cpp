// A mat of 12 inches at 300 dots an inch: as a PNG beside bare cairo with its libpng, and with shadows.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <numbers>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectShape.h"
#include "output/VyrnImageExporter.h"

namespace {

// Renders a page of 400 discs at 300 dots an inch, to a PNG file and with drop shadows, with bare
// cairo beside the PNG. ForEachDisc is the one source of places and colors, so the page and the
// floor show the same discs. Discs builds its page at the first call and returns that page from
// then on, so the first round that asks for it also pays for building it.
void ForEachDisc(auto visit) {
  for (int i = 0; i < 400; ++i)
    visit(Point{i % 20 * 56.0 + 40, i / 20 * 56.0 + 40}, CZR_Color(i % 256, i * 7 % 256, 90));
}

const CZR_VyrnPage& Discs() {
  // Never deleted, so no destructor runs at exit. Its page count tells whether the page has been
  // built.
  static CZR_VyrnDocument& document = *new CZR_VyrnDocument;
  if (document.GetPageCount() > 0) return *document.GetPage(0);
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  ForEachDisc([&](Point at, const CZR_Color& color) {
    auto disc = std::make_unique<CZR_VyrnObjectShape>();
    disc->GetPathList().AddEllipse({at.x - 30, at.y - 30, at.x + 30, at.y + 30});
    disc->SetFillColor(color);
    disc->SetStrokeType(StrokeType::None);
    page.AddObject(std::move(disc));
  });
  return page;
}

CZR_Path Target() {
  ZR_InitTemporaryFolder();
  return CZR_Path().SetInTemporaryFolder("page.png");
}

void ExportPng(benchmark::State& state) {
  for (auto _ : state)
    CZR_VyrnImageExporter(Discs(), {.dpi = 300, .transparent = true}).Export(Target(), ImageFormat::Png);
}

void ExportPngFloor(benchmark::State& state) {
  for (auto _ : state) {
    cairo_surface_t* const surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, 3600, 3600);
    cairo_t* const cairo = cairo_create(surface);
    // 3600 pixels are then 1152 units. The discs reach from 10 to 1134, so none is cut off.
    cairo_scale(cairo, 300 / 96.0, 300 / 96.0);
    ForEachDisc([&](Point at, const CZR_Color& color) {
      // cairo_fill clears the path, so each arc starts afresh and no line joins it to the disc
      // before.
      cairo_arc(cairo, at.x, at.y, 30, 0, 2 * std::numbers::pi);
      cairo_set_source_rgb(cairo, color.fRed, color.fGreen, color.fBlue);
      cairo_fill(cairo);
    });
    cairo_surface_write_to_png(surface, Target().GetPath().c_str());
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
  }
}

// The blur, and whether each object has a shadow of its own.
void RenderShadow(benchmark::State& state) {
  const DropShadow shadow{.blur = double(state.range(0)), .perLayer = state.range(1) != 0};
  for (auto _ : state)
    benchmark::DoNotOptimize(
        CZR_VyrnImageExporter(Discs(), {.dpi = 300, .hasShadow = true, .shadow = shadow}).Render());
}

}  // namespace

// Rounds are slow here, so each row runs for at least two seconds to get a steadier mean.
BENCHMARK(ExportPng)->Unit(benchmark::kMillisecond)->MinTime(2);
BENCHMARK(ExportPngFloor)->Unit(benchmark::kMillisecond)->MinTime(2);
BENCHMARK(RenderShadow)->Args({5, 0})->Args({100, 0})->Args({5, 1})->Unit(benchmark::kMillisecond);
