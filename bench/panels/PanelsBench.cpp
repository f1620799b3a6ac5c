// The layers list with few and with many rows, and the sections with 100,000 objects selected, beside a plain walk that
// reads the same attributes.
#include <benchmark/benchmark.h>

#include "bench/document/Shapes.h"
#include "panels/Sections.h"
#include "panels/layers/LayerPictures.h"
#include "panels/sections/VyrnPropertiesSectionUI4Appearance.h"
#include "tests/canvas/MatWindow.h"
#include "ui/qt/Application.h"

namespace {

struct Scene : MatWindow {
  explicit Scene(long shapes) {
    for (int i = 0; i < shapes; ++i) GetCurrentPage()->AddObject(MakeShape(i));
    Show(false);
  }

  std::unique_ptr<CZR_VyrnPropertiesSectionUI4> Open(Panel panel) {
    auto section = ZR_GetSection(panel).make(*this);
    section->CreateWindow(ZR_GetSection(panel).layout);
    section->SetWindowRect({0, 0, 300, 700});
    section->Show(true);
    QApplication::processEvents();
    return section;
  }
};

// Three rows further each time, from the middle on.
void BM_LayersScrollAndPaint(benchmark::State& state) {
  Scene scene(state.range(0));
  const auto layers = scene.Open(Panel::Layers);
  QWidget& list = *layers->GetNative().FindWidget("uLyv"_code);
  int step = 0;
  for (auto _ : state) {
    list.move(0, -(list.height() / 2 + step++ % 100 * 96));
    list.parentWidget()->repaint();
  }
}
BENCHMARK(BM_LayersScrollAndPaint)->Arg(1000)->Arg(kShapes)->Unit(benchmark::kMillisecond);

// The picture of one shape with so many specks, as a traced photograph has them.
void BM_LayerPicture(benchmark::State& state) {
  CZR_VyrnObjectShape shape;
  for (int i = 0; i < state.range(0); ++i) {
    const double x = i * 7 % 997, y = i * 13 % 751;
    shape.GetPathList().AddEllipse({x, y, x + 3, y + 3});
  }
  CZR_DrawContext context;
  context.CreateSurface(32, 32, SurfaceKind::Rgb);
  for (auto _ : state) LayerPictures().DrawPreview(context, shape, 0, 0);
}
BENCHMARK(BM_LayerPicture)->Arg(300)->Arg(30'000)->Unit(benchmark::kMillisecond);

// What the side bar does after each change: with Appearance and Layers shown.
void BM_Refresh(benchmark::State& state) {
  Scene scene(kShapes);
  scene.GetCurrentPage()->SelectAll();
  const auto appearance = scene.Open(Panel::Appearance), layers = scene.Open(Panel::Layers);
  for (auto _ : state) {
    scene.GetCurrentPage()->GetRoot().SetModified();
    appearance->Refresh();
    layers->Refresh();
  }
}
BENCHMARK(BM_Refresh)->Unit(benchmark::kMillisecond);

void BM_PlainWalk(benchmark::State& state) {
  Scene scene(kShapes);
  const Look attributes({});
  for (auto _ : state) {
    scene.GetCurrentPage()->GetRoot().Walk([&attributes](const CZR_VyrnObject& object) {
      attributes.ForEach([&object](const auto& attribute, const auto&) {
        auto value = object.GetOwn(attribute);
        benchmark::DoNotOptimize(value);
      });
    });
  }
}
BENCHMARK(BM_PlainWalk)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  const Application application(argc, argv);
  benchmark::RunSpecifiedBenchmarks();
}
