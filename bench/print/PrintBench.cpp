// The print file of 10,000 objects with 1,000,000 nodes, beside bare cairo writing the same paths to a PDF.
#include <benchmark/benchmark.h>
#include <cairo-pdf.h>

#include <cmath>
#include <numbers>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectShape.h"
#include "print/PrintPage.h"

namespace {

// Writes 10,000 filled stars to a PDF, once through ZR_WritePrintFile and once with bare cairo.
// Both take their nodes from NodeOf and write to the path from Target. The nodes are made before
// the loops, so the writing alone is timed, and the size of the last file is reported beside it.
constexpr int kObjects = 10'000, kNodes = 100;

// Of stars, in units.
Point NodeOf(int object, int node) {
  // Even nodes lie at 3.5 and odd ones at 2, which makes 50 points. A star is at most 7 wide, less
  // than the 7.5 between columns.
  const double angle = 2 * std::numbers::pi * node / kNodes, radius = node % 2 ? 2 : 3.5;
  return {30 + object % 100 * 7.5 + radius * std::cos(angle), 30 + object / 100 * 9.5 + radius * std::sin(angle)};
}

CZR_Path Target() {
  ZR_InitTemporaryFolder();
  return CZR_Path().SetInTemporaryFolder("print.pdf");
}

void PrintFile(benchmark::State& state) {
  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  for (int i = 0; i < kObjects; ++i) {
    auto star = std::make_unique<CZR_VyrnObjectShape>();
    star->GetPathList().MoveTo(PathEnd::Open, NodeOf(i, 0).x, NodeOf(i, 0).y);
    // Goes one past the last node, and the remainder brings it back to node 0, so the outline ends
    // where it began.
    for (int node = 1; node <= kNodes; ++node)
      star->GetPathList().LineTo(NodeOf(i, node % kNodes).x, NodeOf(i, node % kNodes).y);
    star->GetPathList().EndPath(PathEnd::Close);
    star->SetFillColor(CZR_Color(i % 256, 90, 90));
    star->SetStrokeType(StrokeType::None);
    page.AddObject(std::move(star));
  }
  for (auto _ : state) ZR_WritePrintFile(page, {}, {}, Target());
  state.counters["bytes"] = double(Target().ReadWholeFile()->size());
}

void PrintFileFloor(benchmark::State& state) {
  std::vector<Point> nodes;
  for (int i = 0; i < kObjects * kNodes; ++i) nodes.push_back(NodeOf(i / kNodes, i % kNodes));
  for (auto _ : state) {
    cairo_surface_t* const surface = cairo_pdf_surface_create(Target().GetPath().c_str(), 612, 792);
    cairo_t* const cairo = cairo_create(surface);
    // 612 x 792 points become 816 x 1056 units, and the last star ends near (776, 974), inside the
    // page.
    cairo_scale(cairo, 0.75, 0.75);
    cairo_set_fill_rule(cairo, CAIRO_FILL_RULE_EVEN_ODD);
    for (int i = 0; i < kObjects; ++i) {
      // After a fill there is no current point, so the first cairo_line_to of a star acts as a
      // move.
      for (const Point node : std::span(nodes).subspan(i * kNodes, kNodes)) cairo_line_to(cairo, node.x, node.y);
      cairo_close_path(cairo);
      cairo_set_source_rgb(cairo, i % 256 / 255.0, 90 / 255.0, 90 / 255.0);
      cairo_fill(cairo);
    }
    cairo_destroy(cairo);
    // The PDF is completed when its surface goes, so this belongs in the timed loop.
    cairo_surface_destroy(surface);
  }
  state.counters["bytes"] = double(Target().ReadWholeFile()->size());
}

}  // namespace

BENCHMARK(PrintFile)->Unit(benchmark::kMillisecond)->Iterations(2);
BENCHMARK(PrintFileFloor)->Unit(benchmark::kMillisecond)->Iterations(2);
