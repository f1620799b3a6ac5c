// A frame while a handle is dragged in a fitted view of 800 x 600: over a photograph of 4000 x 3000, and over its
// floor, one of the view's size.
#include <benchmark/benchmark.h>

#include "bench/canvas/Scene.h"
#include "printcut/dialogs/VyrnControlScanCutPreview.h"
#include "tests/printcut/ScanningSheet.h"

namespace {

struct Window : CZR_Dialog {
  void InitControls() override { AttachControls({{"uStv"_code, &view}, {"uSts"_code, &frame}}); }
  CZR_VyrnControlScanCutPreview view;
  CZR_Control frame;
};

void DragHandle(benchmark::State& state) {
  StartApplication();
  Window window;
  window.CreateWindow("CZRNS_VyrnScanCutWindowController");
  window.Show(true);
  window.frame.SetWindowRect({0, 0, 802, 602});
  window.view.SetImage(ScanningSheet{state.range(0)}.Photograph(), CZR_VyrnControlScanCutPreview::Handles::MatCorners);
  const CZR_Rect all = window.view.GetClientRect();
  CZR_DrawContext screen;
  screen.CreateSurface(all.Width(), all.Height(), SurfaceKind::Rgb);
  const Point handle = window.view.ToView(window.view.GetCorners()[TopLeft]);
  window.view.OnMouseDown({.at = handle});
  for (int step = 0; auto _ : state) {
    window.view.OnMouseMove({.at = handle + Point{5, 3} * (++step % 20)});
    window.view.Paint(screen, all);
  }
  state.SetLabel(ZR_FormatText("%d x %d", all.Width(), all.Height()));
}

}  // namespace

BENCHMARK(DragHandle)->Arg(600)->Arg(3000)->Unit(benchmark::kMillisecond);
