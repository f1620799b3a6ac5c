// A paint of the cut preview, whole and zoomed in, beside cairo stroking the same paths; and a step of a slider.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <QSlider>

#include "bench/canvas/Scene.h"
#include "cutting/dialogs/cut/VyrnCutSettings2Dialog.h"
#include "cutting/models/CutterCatalogue.h"
#include "document/objects/VyrnObject.h"
#include "tests/cutting/dialogs/Workspace.h"
#include "tests/ui/Input.h"

namespace {

// Sets up a cut settings dialog over the star scene and times its preview's painting and a
// slider's steps, with plain cairo strokes as the floor. Shown prepares the jobs and opens the
// dialog in its constructor, so the loops start with a window that is already on show. Each
// benchmark starts the application first and makes a Shown of its own, so changes to the dialog
// don't reach the next one.
struct Shown : Scene {
  Shown() {
    session.jobs.PrepareFromDocument(*GetCurrentPage());
    session.cutter.GetSettings().useSoftwareSpeed = true;
    dialog.CreateWindow("CZRNS_VyrnCutSettingsWindowController");
    dialog.Show(true);
    // Handles what showing the window has queued, so it doesn't fall into the first timed
    // iteration.
    QApplication::processEvents();
  }
  ::Workspace workspace{document};
  // The order of these members matters: the session takes the workspace, and the dialog takes the
  // session.
  CutSession session{workspace, document, *ZR_GetCatalogue(InstallerBundle::Kov)[0]};
  CZR_VyrnCutSettings2Dialog dialog{session};
};

void BM_CairoStrokes(benchmark::State& state) {
  StartApplication();
  Shown shown;
  cairo_t* const cairo = shown.GetScreen().GetCairo();
  // The positions are multiplied instead of scaling the context, so the line stays one unit wide
  // at this zoom.
  const double zoom = shown.dialog.GetPreview().GetZoom();
  cairo_set_line_width(cairo, 1);
  for (auto _ : state) {
    shown.GetCurrentPage()->GetRoot().Walk([&](const CZR_VyrnObject& object) {
      for (const auto& path : object.GetPathList().GetPaths())
        for (const CZR_VyrnPathPoint* node : path->GetPoints())
          cairo_line_to(cairo, node->position.x * zoom, node->position.y * zoom);
      // The stroke clears the path, so the next object's first cairo_line_to only sets the
      // starting point.
      cairo_stroke(cairo);
    });
  }
}

void BM_CutPreviewPaint(benchmark::State& state) {
  StartApplication();
  Shown shown;
  for (long step = 0; step < state.range(0); ++step) shown.dialog.OnCommand("bZmi"_code);
  QWidget* const view = shown.dialog.GetNative().FindWidget("uPrv"_code);
  // repaint paints at once, where update would merge several requests into one later paint.
  for (auto _ : state) view->repaint();
}

void BM_CutDialogSliderStep(benchmark::State& state) {
  StartApplication();
  Shown shown;
  auto* const slider = static_cast<QSlider*>(shown.dialog.GetNative().FindWidget("slPr"_code));
  for (auto _ : state) {
    // Home starts over at the maximum, where another step right would change nothing.
    Press(slider, slider->value() < slider->maximum() ? Qt::Key_Right : Qt::Key_Home);
    QApplication::processEvents();
  }
}

BENCHMARK(BM_CairoStrokes)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_CutPreviewPaint)->Arg(0)->Arg(10)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_CutDialogSliderStep)->Unit(benchmark::kMillisecond);

}  // namespace
