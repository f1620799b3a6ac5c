// A key in the middle of 2,000 letters, beside bare cairo filling them once; and how long texts grow.
#include <benchmark/benchmark.h>
#include <cairo.h>
#include <malloc.h>

#include "bench/canvas/Scene.h"
#include "core/files/VyrnAppFolders.h"
#include "document/DocumentHooks.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "tests/tools/ToolWindow.h"
#include "text/SelectionText.h"
#include "text/TextItems.h"
#include "text/Typing.h"

namespace {

// Has to come before a Scene or a document is made, since these work with the application, the
// hooks and the text style set here.
void Start() {
  StartApplication();
  // New memory costs more than the work: all runs use what the first leaves behind.
  mallopt(M_TRIM_THRESHOLD, 2'000'000'000);
  mallopt(M_MMAP_THRESHOLD, 2'000'000'000);
  ZR_InitTemporaryFolder();
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  ZR_DocumentHooks().textItem = ZR_MakeTextItem;
  ZR_TextStyle().font.SetSystemFont("Liberation Sans");
  ZR_TextStyle().size = 0.25;
}

// Repeats a line of 72 characters until there are enough, then cuts it to the exact number. For
// 2,000 letters that is 28 lines, or 2,016 characters, less the last 16. The text may therefore
// end within a word.
std::string Lines(long letters) {
  std::string words;
  while (long(words.size()) < letters)
    words += "Pack my box with five dozen liquor jugs, and then let the brown fox go.\n";
  return words.substr(0, std::size_t(letters));
}

struct Scene : ToolWindow {
  Scene() {
    mat.Refresh();
    mat.ZoomToFit();
    SelectTool(2);
    Click({1, 1});
    ZR_TypeText(GetPage(), Lines(2000), TextKind::Straight);
    // The caret goes to the middle, so that half of the letters come after each key.
    ZR_GetSingleText(GetSelection())->SetCaret(1000);
    screen.CreateSurface(1000, 700, SurfaceKind::Argb);
    // The first frame is painted here, outside the timing.
    Paint();
  }
  void Paint() { mat.Paint(screen, mat.GetGeometry().GetVisible()); }
  CZR_DrawContext screen;
};

void KeyInTheMiddle(benchmark::State& state) {
  Start();
  Scene scene;
  // Typing and deleting take turns, so the text has 2,000 or 2,001 letters however many rounds
  // there are.
  bool types = true;
  for (auto _ : state) {
    types ? scene.Type(Qt::Key_A, "a") : scene.Type(Qt::Key_Backspace);
    types = !types;
    scene.Paint();
  }
}

// Collects all paths of a letter before it fills them once. Filled one by one, the hole of an "o"
// would be painted over. Each path needs at least one anchor, since its start is read without a
// check.
void Fill(cairo_t* cairo, const CZR_VyrnObject& letter) {
  const CZR_Matrix matrix = letter.GetAccumulatedMatrix();
  for (const auto& path : letter.GetPathList().GetPaths()) {
    const Point start = matrix.TransformPoint(path->GetAnchor(0)->position);
    cairo_move_to(cairo, start.x, start.y);
    for (const PathSegment segment : path->GetSegments()) {
      const Point end = matrix.TransformPoint(segment.end->position);
      if (segment.IsCurve()) {
        // The control points are read for curves only; a straight segment needs no more than its
        // end.
        const Point a = matrix.TransformPoint(segment.control1->position),
                    b = matrix.TransformPoint(segment.control2->position);
        cairo_curve_to(cairo, a.x, a.y, b.x, b.y, end.x, end.y);
      } else {
        cairo_line_to(cairo, end.x, end.y);
      }
    }
  }
  // Closes open paths for the filling and then empties cairo's path, so the next letter starts
  // with none.
  cairo_fill(cairo);
}

void FloorOfFilling(benchmark::State& state) {
  Start();
  Scene scene;
  cairo_surface_t* const surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, 1000, 700);
  cairo_t* const cairo = cairo_create(surface);
  // With the zoom of the scene and a surface of the same size, cairo fills letters as large as
  // those in KeyInTheMiddle.
  cairo_scale(cairo, scene.mat.GetGeometry().GetZoom(), scene.mat.GetGeometry().GetZoom());
  for (auto _ : state) {
    for (const CZR_VyrnObjectGlyph& letter : ZR_GetSingleText(scene.GetSelection())->GetLetters()) {
      Fill(cairo, letter);
    }
  }
  cairo_destroy(cairo);
  cairo_surface_destroy(surface);
}

std::unique_ptr<CZR_VyrnDocument> Paste(const benchmark::State& state) {
  auto document = std::make_unique<CZR_VyrnDocument>();
  CZR_VyrnPage& page = document->AddPage(std::make_unique<CZR_VyrnPage>(*document));
  // Text on a path needs a path to follow, so an ellipse is added and selected before the typing.
  if (TextKind(state.range(0)) == TextKind::OnPath) {
    auto ellipse = std::make_unique<CZR_VyrnObjectShape>();
    ellipse->GetPathList().AddEllipse({100, 100, 700, 500});
    page.GetSelection().Add(*page.AddObject(std::move(ellipse)));
  }
  ZR_TypeText(page, Lines(state.range(1)), TextKind(state.range(0)));
  return document;
}

void PasteText(benchmark::State& state) {
  Start();
  // The document returned is destroyed at once, so its end is timed together with the typing.
  for (auto _ : state) Paste(state);
}

void OpenText(benchmark::State& state) {
  Start();
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("text.vyrp5");
  // The text is typed and saved once, before the loop; only opening the file is timed.
  CZR_VyrnVyrpWriter().Write(file, *Paste(state));
  for (auto _ : state) {
    CZR_VyrnDocument document;
    benchmark::DoNotOptimize(CZR_VyrnVyrpReader().Read(file, document));
  }
}

}  // namespace

// Real time decides how many rounds are run, while the CPU time covers all threads of the process.
BENCHMARK(KeyInTheMiddle)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(FloorOfFilling)->Unit(benchmark::kMillisecond);
// Each of the four kinds is run with 1,000 and with 10,000 letters. A time that grows much more
// than tenfold shows a cost that rises faster than the text.
BENCHMARK(PasteText)->ArgsProduct({{0, 1, 2, 3}, {1000, 10000}})->Unit(benchmark::kMillisecond);
BENCHMARK(OpenText)->ArgsProduct({{0, 1, 2, 3}, {1000, 10000}})->Unit(benchmark::kMillisecond);
