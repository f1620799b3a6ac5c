// 100,000 paths written as PDF, beside cairo's PDF surface on the same paths; and read, beside PoDoFo's bare
// tokenizing plus making the same shapes from numbers.
#include <benchmark/benchmark.h>
#include <cairo-pdf.h>
#include <podofo/podofo.h>

#include "bench/document/Shapes.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectShaping.h"
#include "formats/pdf/VyrnObjectExporterPdf.h"
#include "formats/pdf/VyrnObjectImporterPdf.h"

namespace {

struct Drawing {
  Drawing() {
    for (int i = 0; i < kShapes; ++i) ZR_Move(*page.AddObject(MakeShape(i)), 0.0123, 0.0456);
  }
  ~Drawing() { file.DeleteFile(); }

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("bench.pdf");
};

void BM_Export(benchmark::State& state) {
  Drawing drawing;
  CZR_VyrnExportOptions options;
  for (auto _ : state)
    benchmark::DoNotOptimize(CZR_VyrnObjectExporterPdf().Export(drawing.page, drawing.file, options));
}
BENCHMARK(BM_Export)->Unit(benchmark::kMillisecond)->MinTime(1);

void AddPath(cairo_t* cairo, const CZR_VyrnPath& path) {
  for (const auto [start, first, second, end] : path.GetSegments()) {
    const Point from = start->position, to = end->position;
    if (!cairo_has_current_point(cairo)) cairo_move_to(cairo, from.x, from.y);
    if (first) {
      cairo_curve_to(cairo, first->position.x, first->position.y, second->position.x, second->position.y, to.x, to.y);
    } else {
      cairo_line_to(cairo, to.x, to.y);
    }
  }
}

void BM_ExportFloor(benchmark::State& state) {
  Drawing drawing;
  for (auto _ : state) {
    cairo_surface_t* const surface = cairo_pdf_surface_create(drawing.file.GetPath().c_str(), 17000, 11000);
    cairo_t* const cairo = cairo_create(surface);
    for (const ObjectPtr& shape : drawing.page.GetRoot().GetChildren()) {
      AddPath(cairo, *shape->GetPathList().GetPath(0));
      cairo_fill_preserve(cairo);
      cairo_stroke(cairo);
    }
    cairo_destroy(cairo);
    cairo_surface_destroy(surface);
  }
}
BENCHMARK(BM_ExportFloor)->Unit(benchmark::kMillisecond)->MinTime(1);

struct Exported : Drawing {
  Exported() {
    // An open path that is filled and stroked would come back as two.
    for (const ObjectPtr& shape : page.GetRoot().GetChildren()) ZR_ClosePaths(*shape);
    CZR_VyrnExportOptions options;
    CZR_VyrnObjectExporterPdf().Export(page, file, options);
  }
};

void BM_Import(benchmark::State& state) {
  const Exported exported;
  for (auto _ : state) benchmark::DoNotOptimize(CZR_VyrnObjectImporterPdf().Import(exported.file, {}));
}
BENCHMARK(BM_Import)->Unit(benchmark::kMillisecond)->Iterations(4);

void BM_ImportFloor(benchmark::State& state) {
  const Exported exported;
  for (auto _ : state) {
    PoDoFo::PdfMemDocument document(exported.file.GetPath().c_str());
    PoDoFo::PdfContentsTokenizer tokens(document.GetPage(0));
    PoDoFo::EPdfContentsType type;
    const char* keyword = nullptr;
    for (PoDoFo::PdfVariant operand; tokens.ReadNext(type, keyword, operand);) benchmark::DoNotOptimize(keyword);
    std::vector<ObjectPtr> shapes;
    for (int i = 0; i < kShapes; ++i) shapes.push_back(MakeShape(i));
  }
}
BENCHMARK(BM_ImportFloor)->Unit(benchmark::kMillisecond)->Iterations(4);

}  // namespace
