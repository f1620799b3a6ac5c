// Drawings from files, each with what a rule has once done wrong: what is cut of them is what is seen.
#include "formats/base/Formats.h"
#include "project/FileFormats.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/raster/Pictures.h"
#include "tests/text/Letters.h"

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

// On a bar of its colour, which ends at 5 inches.
void AddWord(Workshop& shop, double top) {
  shop.Add({{{2, 3}, {9, 3}, {9, 5}, {2, 5}}}).SetFillColor({});
  CZR_VyrnObject& word =
      *shop.page.AddObject(ZR_MakeText("Peggy", {.font = InstalledFont(), .size = 1.75}, TextKind::Straight));
  word.SetPosition(2.5, top);
  word.SetFillColor({});
}

}  // namespace

TEST(Drawings, AreCutAsTheyAreSeenFromAnyKindOfFile) {
  ZR_AddFileFormats();
  const struct {
    const char* name;
    double whole, films;  // inches
  } cases[] = {{"mirrored-ring", 17.6, 17.6},  {"puzzle", 32.1, 32.1},
               {"star-on-a-flag", 33.7, 53.2}, {"thin-outlines", 20.5, 20.5},
               {"white-stripe", 28, 44},       {"patches", 36, 36},
               {"white-card", 28, 28},         {"disc-under-a-picture", 7.54, 7.54},
               {"dashed-frame", 29.1, 29.1}};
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

// In the midst of it, and with the tails of its letters at its edge.
TEST(Drawings, AWordOnABarIsCutOutOfIt) {
  for (const auto& [top, inches] : {std::pair{3.3, 49.15}, {3.45, 48.38}}) {
    Workshop shop;
    shop.UseBlade(0, 0);
    AddWord(shop, top);
    EXPECT_NEAR(LengthOf(Strokes(shop.Cut())) / 1016, inches, 0.1);
    for (const char* const ending : {"svg", "pdf", "eps"}) {
      const CZR_Path file = TestFile(CZR_String("word.") + ending);
      ASSERT_TRUE(ZR_FindExporter(file)->write(shop.page, file, {}));
      EXPECT_NEAR(CutFile(file), inches, 0.1) << file.GetFilename();
    }
  }
}

// The first piece was cut from another film, and from a larger mat.
TEST(Drawings, APieceLiesWhereTheMatShowsItWhateverWasCutBefore) {
  Workshop shop;
  shop.UseBlade(0, 0);
  CZR_VyrnObject& first = shop.Add({Square(1, 1, 2)});
  CZR_VyrnObject& second = shop.Add({LetterF({5, 5})});
  shop.jobs.onlySelected = true;
  shop.page.GetSelection().Add(first);
  ExpectSameOutline(Strokes(shop.Cut()).at(0), OnDevice(Square(1, 1, 2)), 2);
  shop.page.GetSelection().Clear();
  shop.page.GetSelection().Add(second);
  DocumentMat mat = shop.document.GetMat();
  EXPECT_TRUE(mat.SetMatSize({10, 10}));
  mat.UpdateUsableArea(shop.cutter.Describe());
  shop.document.SetMat(mat);
  const std::vector<Polyline> strokes = Strokes(shop.Cut());
  ASSERT_EQ(strokes.size(), 1u);
  ExpectSameOutline(strokes[0], OnDevice(LetterF({7, 7})), 2);  // a mat of 10 inches ends 2 before one of 12
}
