// Drawings from files, each with what a rule has once done wrong: what is cut of them is what is seen.
#include "formats/base/Formats.h"
#include "project/FileFormats.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/raster/Pictures.h"

namespace {

// The inches of all lines; the drawing lies an inch from the corner of the mat.
double CutFile(const CZR_Path& file, const JobOptions& options = {}) {
  Workshop shop;
  shop.UseBlade(0, 0);
  const auto importer = ZR_FindImporter(file)->make();
  ObjectPtr drawing = importer->Import(file, ImportFlags::None);
  if (!drawing) return 0;
  const CZR_DoubleRect box = drawing->GetBounds();
  drawing->Transform(CZR_Matrix::Translation(96 - box.left, 96 - box.top), TransformFlags::Store);
  shop.page.AddObject(std::move(drawing));
  const CutRequest request = shop.Request(options);
  double inches = 0;
  for (std::size_t i = 0; i < shop.jobs.GetJobs().size(); ++i) {
    CutRequest job = request;
    job.job = i;
    inches += LengthOf(Strokes(shop.Cut(job))) / 1016;
  }
  return inches;
}

}  // namespace

TEST(Drawings, AreCutAsTheyAreSeenFromAnyKindOfFile) {
  ZR_AddFileFormats();
  const struct {
    const char* name;
    double whole, films;  // inches
  } cases[] = {{"mirrored-ring", 17.6, 17.6},  {"puzzle", 32.1, 32.1},
               {"star-on-a-flag", 33.7, 45.7}, {"thin-outlines", 20.5, 20.5},
               {"white-stripe", 28, 44},       {"patches", 36, 36},
               {"white-card", 28, 28},         {"disc-under-a-picture", 7.54, 7.54}};
  for (const auto& [name, whole, films] : cases) {
    const CZR_Path svg(CZR_String(ZR_FIXTURES) + "/seen/" + name + ".svg");
    Workshop shop;
    shop.page.AddObject(ZR_FindImporter(svg)->make()->Import(svg, ImportFlags::None));
    for (const char* const ending : {"svg", "pdf", "eps"}) {
      const CZR_Path file = TestFile(CZR_String(name) + "." + ending);
      ASSERT_TRUE(ZR_FindExporter(file)->write(shop.page, file, {}));
      // Only there the picture keeps the shape that clips it, which is cut as its edge.
      const double edge =
          name == std::string_view("disc-under-a-picture") && ending == std::string_view("svg") ? 14 : 0;
      for (const bool byColor : {false, true}) {
        EXPECT_NEAR(CutFile(file, {.byColor = byColor}) - edge, byColor ? films : whole, 0.1) << file.GetFilename();
      }
    }
  }
}
