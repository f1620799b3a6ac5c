// The mat view with 10,000 objects of 0.3 inch, 1,000,000 nodes in all, spread over 30 x 30 inches. The view has
// 2000 x 1400 pixels. Beside each figure its floor: the same paths drawn by bare cairo, or the view's pixels copied.
#include <benchmark/benchmark.h>
#include <cairo.h>

#include <cmath>
#include <cstring>
#include <memory>

#include "bench/canvas/Scene.h"
#include "canvas/SelectionEdits.h"
#include "canvas/render/Overlay.h"

namespace {

// Times the painting of one large scene under full redraws, edits, scrolling, dragging and far
// zoom, with plain cairo drawing and plain copying as floors. The benchmarks share the scene from
// GetScene, which is built once on first use, so each sets the zoom it needs or relies on what the
// one before left, and clears its own selection. Short actions are timed by the library's own
// loop. Those where single frames count go through Frames, which times 200 of them and reports the
// median as the iteration's time.
Scene& GetScene() {
  StartApplication();
  // Never deleted, so no widget is destroyed during the exit of the process, when Qt's own statics
  // may be gone.
  static auto& scene = *new Scene;
  return scene;
}

void RedrawAll(benchmark::State& state) {
  Scene& scene = GetScene();
  for (auto _ : state) scene.PaintAnew();
}

void FloorOfDrawing(benchmark::State& state) {
  Scene& scene = GetScene();
  const MatGeometry geometry = scene.mat.GetGeometry();
  cairo_surface_t* const surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, kWidth, kHeight);
  cairo_t* const cairo = cairo_create(surface);
  const Point zero = geometry.DocToView({0, 0});
  // The shift is in pixels, so it has to come before the scaling; from then on cairo takes
  // document units.
  cairo_translate(cairo, zero.x, zero.y);
  cairo_scale(cairo, geometry.GetZoom(), geometry.GetZoom());
  cairo_set_line_width(cairo, 1);
  for (auto _ : state) {
    for (const ObjectPtr& object : scene.GetCurrentPage()->GetRoot().GetChildren()) {
      const auto& path = *object->GetPathList().GetPaths().front();
      const Point start = path.GetAnchor(0)->position;
      cairo_move_to(cairo, start.x, start.y);
      for (const PathSegment segment : path.GetSegments())
        cairo_line_to(cairo, segment.end->position.x, segment.end->position.y);
      cairo_close_path(cairo);
      cairo_set_source_rgba(cairo, 1, 0, 0, 0.8);
      // Preserve keeps the path for the outline; the stroke then clears it, so the next object
      // starts with an empty path.
      cairo_fill_preserve(cairo);
      cairo_set_source_rgb(cairo, 0, 0, 0);
      cairo_stroke(cairo);
    }
  }
  cairo_destroy(cairo);
  cairo_surface_destroy(surface);
}

void EditOneObject(benchmark::State& state) {
  Scene& scene = GetScene();
  // Brings the view up to date before the clock runs, so the first iteration doesn't pay for
  // changes still pending.
  scene.mat.Refresh();
  scene.Paint();
  // With 100 columns, child 5050 is row 50, column 50: a star in the middle of the mat with
  // neighbours on all sides.
  CZR_VyrnObject& object = *scene.GetCurrentPage()->GetRoot().GetChild(5050);
  double step = 0.01;
  for (auto _ : state) {
    object.SetPosition(object.GetPosition().x + step, object.GetPosition().y);
    // Back and forth, so the object doesn't wander off however many iterations run.
    step = -step;
    scene.mat.Refresh();
    scene.Paint();
  }
}

// The median of 200 frames is what counts.
void Frames(benchmark::State& state, const std::function<void(int)>& frame) {
  for (auto _ : state) {
    std::vector<double> times;
    for (int i = 0; i < 200; ++i) {
      const auto start = std::chrono::steady_clock::now();
      frame(i);
      times.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(times);
    // times[100] of the 200 sorted values, the upper of the two middle ones. The counter below is
    // overwritten each time, so it shows the worst frame of the last iteration.
    state.SetIterationTime(times[times.size() / 2]);
    state.counters["worst_ms"] = times.back() * 1000;
  }
}

void Scroll(benchmark::State& state) {
  Scene& scene = GetScene();
  scene.mat.ZoomAtPoint(1, {15, 15});
  scene.Paint();
  Frames(state, [&](int i) {
    // Sideways from 400 to 900 at frame 100 and back to 405 at frame 199, while the height runs
    // steadily from 300 to 1693.
    scene.mat.ScrollTo(400 + (i < 100 ? i : 200 - i) * 5, 300 + i * 7);
    scene.Paint();
  });
}

void DragSelection(benchmark::State& state) {
  Scene& scene = GetScene();
  scene.mat.ZoomToFit();
  CZR_VyrnSelection& selection = scene.GetCurrentPage()->GetSelection();
  for (int i = 0; i < state.range(0); ++i) selection.Add(*scene.GetCurrentPage()->GetRoot().GetChild(i));
  DragPicture picture(selection.GetObjects());
  scene.mat.ShowSelection(CZR_VyrnControlMatUI::SelectionLook::Hidden);  // as the tool does
  Frames(state, [&](int i) {
    scene.Paint();
    picture.Draw(scene.GetScreen(), scene.mat.GetGeometry(), CZR_Matrix::Translation(i, i * 0.5));
  });
  // The scene outlives this benchmark, so the selection must not stay for the next one.
  selection.Clear();
}

// The objects themselves, as the tool shows them when they are few.
void MoveSelection(benchmark::State& state) {
  Scene& scene = GetScene();
  scene.mat.ZoomToFit();
  CZR_VyrnSelection& selection = scene.GetCurrentPage()->GetSelection();
  for (int i = 0; i < state.range(0); ++i) selection.Add(*scene.GetCurrentPage()->GetRoot().GetChild(i));
  // Saved before the first frame and restored after the last, so the moves of the benchmark don't
  // stay in the shared scene.
  selection.SaveTransformState();
  Frames(state, [&](int i) {
    ZR_ShowTransformed(selection, {.change = CZR_Matrix::Translation(i, i * 0.5)});
    scene.Paint();
  });
  selection.RestoreTransformState();
  selection.Clear();
}

void FloorOfFrames(benchmark::State& state) {
  CZR_DrawContext from, to;
  for (CZR_DrawContext* context : {&from, &to}) {
    // Filling touches all pixels of both surfaces, so the first copy doesn't pay for fresh memory
    // pages.
    context->CreateSurface(kWidth, kHeight, SurfaceKind::Argb);
    context->FillAll(0x123456);
  }
  Frames(state, [&](int) {
    // 2000 x 1400 pixels of four bytes are 11,200,000 bytes in one piece, which relies on rows
    // without padding.
    std::memcpy(to.GetPixelData(), from.GetPixelData(), std::size_t(kWidth) * kHeight * 4);
    // Makes the compiler treat the copied bytes as read, so it can't drop the copy.
    benchmark::ClobberMemory();
  });
}

// Far in, little is seen and little is drawn.
void RedrawFarIn(benchmark::State& state) {
  Scene& scene = GetScene();
  scene.mat.ZoomAtPoint(static_cast<double>(state.range(0)), {15.1, 15.1});
  for (auto _ : state) scene.PaintAnew();
  // Back to the whole mat, because the next benchmark starts with the zoom it finds.
  scene.mat.ZoomToFit();
}

}  // namespace

// "CPU" is that of all threads: on idle cores the time is an eighth of it.
BENCHMARK(RedrawAll)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(FloorOfDrawing)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(EditOneObject)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(RedrawFarIn)->Unit(benchmark::kMillisecond)->UseRealTime()->Arg(4)->Arg(20)->Arg(100);
// Manual time takes what Frames passes to SetIterationTime; 15 iterations are 3,000 frames.
BENCHMARK(Scroll)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(15);
BENCHMARK(DragSelection)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(15);
BENCHMARK(MoveSelection)->Arg(1)->Arg(100)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(15);
BENCHMARK(FloorOfFrames)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(15);
