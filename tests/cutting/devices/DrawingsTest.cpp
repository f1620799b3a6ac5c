// Drawings from files, each with what a rule has once done wrong: what is cut of them is what is seen.
#include "formats/base/Formats.h"
#include "project/FileFormats.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/raster/Pictures.h"

namespace {

struct Lines {
  std::size_t strokes;
  double inches;
};

// As it comes from the file, an inch from the corner of the mat.
Lines CutFile(const CZR_Path& file, const JobOptions& options = {}) {
  Workshop shop;
  shop.UseBlade(0, 0);
  const auto importer = ZR_FindImporter(file)->make();
  ObjectPtr drawing = importer->Import(file, ImportFlags::None);
  if (!drawing) return {};
  const CZR_DoubleRect box = drawing->GetBounds();
  drawing->Transform(CZR_Matrix::Translation(96 - box.left, 96 - box.top), TransformFlags::Store);
  shop.page.AddObject(std::move(drawing));
  const CutRequest request = shop.Request(options);
  Lines all{};
  for (std::size_t i = 0; i < shop.jobs.GetJobs().size(); ++i) {
    CutRequest job = request;
    job.job = i;
    const std::vector<Polyline> strokes = Strokes(shop.Cut(job));
    all.strokes += strokes.size(), all.inches += LengthOf(strokes) / 1016;
  }
  return all;
}

}  // namespace

TEST(Drawings, AreCutAsTheyAreSeenFromAnyKindOfFile) {
  ZR_AddFileFormats();
  const struct {
    const char* name;
    double whole, films;  // inches
  } cases[] = {{"disc-under-a-picture", 0, 0}, {"mirrored-ring", 0, 0}, {"puzzle", 0, 0},   {"star-on-a-flag", 0, 0},
               {"thin-outlines", 0, 0},        {"white-stripe", 0, 0},  {"patches", 0, 0}, {"white-card", 0, 0}};
  for (const auto& [name, whole, films] : cases) {
    const CZR_Path svg(CZR_String(ZR_FIXTURES) + "/seen/" + name + ".svg");
    Workshop shop;
    shop.page.AddObject(ZR_FindImporter(svg)->make()->Import(svg, ImportFlags::None));
    for (const char* const ending : {"svg", "pdf", "eps"}) {
      const CZR_Path file = TestFile(CZR_String(name) + "." + ending);
      ASSERT_TRUE(ZR_FindExporter(file)->write(shop.page, file, {}));
      for (const bool byColor : {false, true}) {
        const Lines cut = CutFile(file, {.byColor = byColor});
        std::printf("%s %s %d: %zu %g\n", name, ending, byColor, cut.strokes, cut.inches);
        EXPECT_NEAR(cut.inches, byColor ? films : whole, 0.1) << file.GetFilename() << byColor;
      }
    }
  }
}
