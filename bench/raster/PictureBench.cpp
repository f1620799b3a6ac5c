// A large photo from its file to its first paint, beside bare libjpeg; what copies cost; the filters beside a copy.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cmath>
#include <cstdio>
// It needs <cstdio> before it.
#include <jpeglib.h>

#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"
#include "raster/filters/Blur.h"
#include "raster/filters/Quantize.h"
#include "raster/filters/Tone.h"

namespace {

// Waves with some grain: it packs as a photo does.
CZR_Image MakePhoto(long width, long height) {
  CZR_Image photo(width, height, 24);
  // The grain starts from a fixed number and wraps around at 32 bits, so each call with the same
  // size makes the same picture.
  unsigned grain = 1;
  for (long y = 0; y < height; ++y)
    for (long i = 0; i < 3 * width; ++i) {
      grain = grain * 1664525 + 1013904223;
      // The index runs over bytes, three to a pixel. The remainder of i by 3 gives each channel
      // its own wave down the picture, with divisors of 90, 160 and 230. The shift leaves 0 to 15
      // of grain, so values stay between 30 and 225 and fit into a byte.
      photo.GetPixelAddress(0, y)[i] =
          std::uint8_t(120 + 90 * std::sin(i / 900.0 + y / (90.0 + i % 3 * 70)) + (grain >> 28));
    }
  return photo;
}

// Each call writes over the same photo.jpg. FirstPaintFloor counts on the 6000 x 4000 pixels given
// here.
CZR_Path WritePhoto(long dpi) {
  CZR_Image photo = MakePhoto(6000, 4000);
  photo.m_nDpiX = photo.m_nDpiY = dpi;
  ZR_InitTemporaryFolder();
  const CZR_Path file = CZR_Path().SetInTemporaryFolder("photo.jpg");
  file.WriteWholeFile(ZR_AsText(*ZR_EncodeImage(photo, ImageFormat::Jpeg, 90)));
  return file;
}

void FirstPaint(benchmark::State& state) {
  const CZR_Path file = WritePhoto(state.range());
  CZR_DrawContext screen;
  screen.CreateSurface(1200, 800, SurfaceKind::Rgb);
  for (auto _ : state) {
    // A new image in each round, so that none starts with what an earlier one has decoded.
    CZR_VyrnObjectImage image;
    image.LoadFromFile(file);
    ZR_DrawFitted(image, screen, screen.GetRect(), DrawFlags::PreviewFill, {});
    // The next round loads the photo again, so the file deleted here has to be the picture's own
    // and not that one.
    image.GetPicture()->GetFile().DeleteFile();
  }
}

void FirstPaintFloor(benchmark::State& state) {
  const CZR_Path file = WritePhoto(300);
  for (auto _ : state) {
    // The library reads straight from these bytes, so they must live until the last row is
    // decoded.
    const Bytes bytes = *file.ReadWholeFile();
    jpeg_decompress_struct jpeg;
    jpeg_error_mgr errors;
    // The error handler has to be in place before the decompressor is created, which may already
    // report through it. The standard one ends the process at a fatal error.
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg_start_decompress(&jpeg);
    // Plain make_unique would first set all 72,000,000 bytes to zero, and the floor would include
    // that.
    const auto pixels = std::make_unique_for_overwrite<JSAMPLE[]>(6000 * 4000 * 3);
    for (JSAMPROW row = pixels.get(); jpeg.output_scanline < jpeg.output_height; row += 6000 * 3)
      jpeg_read_scanlines(&jpeg, &row, 1);
    jpeg_destroy_decompress(&jpeg);
  }
}

double TakenBytes() {
  // Large blocks are mapped outside the heap and counted in hblkhd alone; the sum covers both
  // kinds.
  const struct mallinfo2 memory = mallinfo2();
  return double(memory.uordblks + memory.hblkhd);
}

void HundredCopies(benchmark::State& state) {
  const CZR_Path file = WritePhoto(300);
  const double empty = TakenBytes();
  CZR_VyrnObjectImage image;
  image.LoadFromFile(file);
  const double one = TakenBytes();
  for (auto _ : state) {
    std::vector<ObjectPtr> copies;
    for (int i = 0; i < 100; ++i) copies.push_back(image.Duplicate(DuplicateFlags::Geometry));
    // Taken while the copies are still alive; the storage of the vector itself is counted too.
    state.counters = {{"copies_bytes", TakenBytes() - one}, {"picture_bytes", one - empty}};
  }
  image.GetPicture()->GetFile().DeleteFile();
}

void Filter(benchmark::State& state, CZR_Image (*filter)(const CZR_Image&)) {
  const CZR_Image photo = MakePhoto(3000, 2000);
  for (auto _ : state) benchmark::DoNotOptimize(filter(photo));
}

}  // namespace

// Counts the CPU time of the whole process. By default only the benchmark's own thread counts, and
// work handed to other threads would look free.
#define ALL_CORES MeasureProcessCPUTime()->Unit(benchmark::kMillisecond)
BENCHMARK(FirstPaint)->Arg(72)->Arg(300)->ALL_CORES;
BENCHMARK(FirstPaintFloor)->ALL_CORES;
BENCHMARK(HundredCopies)->Iterations(1);
BENCHMARK_CAPTURE(Filter, Floor, [](const CZR_Image& photo) { return photo; })->ALL_CORES;
BENCHMARK_CAPTURE(Filter, Grey, [](const CZR_Image& photo) { return ZR_Grayscale(photo); })->ALL_CORES;
BENCHMARK_CAPTURE(Filter, Stucki, [](const CZR_Image& photo) {
  return ZR_BlackWhite(photo, 127, {DitherMethod::Stucki});
})->ALL_CORES;
BENCHMARK_CAPTURE(Filter, Blur, [](const CZR_Image& photo) { return ZR_GaussianBlur(photo); })->ALL_CORES;
BENCHMARK_CAPTURE(Filter, Quantize, [](const CZR_Image& photo) { return ZR_Quantize(photo, 16); })->ALL_CORES;
