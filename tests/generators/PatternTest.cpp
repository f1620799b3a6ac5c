#include "core/io/BitReaderLittleEndian.h"
#include "core/io/BitStreamLittleEndian.h"
#include "document/objects/VyrnObject.h"
#include "generators/VyrnPatternFill.h"
#include "tests/generators/Looks.h"
#include "tests/pathops/Figures.h"
#include "tests/raster/Pictures.h"

namespace {

constexpr unsigned kRed = 0x0000FF, kGreen = 0x00FF00, kBlue = 0xFF0000, kYellow = 0x00FFFF;

ObjectPtr Patterned(const PatternPtr& pattern) {
  ObjectPtr box = Rect(1000, 500, 1192, 692);
  box->SetFillType(FillType::Pattern);
  box->SetStrokeType(StrokeType::None);
  box->SetPatternFill(pattern);
  return box;
}

// Small tiles are repeated as a block, large ones painted one by one.
TEST(Pattern, TilesAreShiftedMirroredAndTurnedAtAnyZoom) {
  const PicturePtr picture = Picture::FromImage(Quarters(64, 64));
  const struct {
    PatternLayout layout;
    std::array<unsigned, 4> seen;  // in the top left quarter of each square inch
  } cases[] = {
      {{}, {kRed, kRed, kRed, kRed}},
      {{.origin = {0.5, 0}}, {kGreen, kGreen, kGreen, kGreen}},
      {{.pan = {0, -2.5}}, {kBlue, kBlue, kBlue, kBlue}},
      {{.size = {2, 2}}, {kRed, kGreen, kBlue, kYellow}},
      {{.mirrorH = true, .mirrorV = true}, {kRed, kGreen, kBlue, kYellow}},
      {{.offset = 0.5, .offsetKind = PatternOffset::Rows}, {kRed, kRed, kGreen, kGreen}},
      {{.offset = 0.5, .offsetKind = PatternOffset::Columns}, {kRed, kBlue, kRed, kBlue}},
      {{.rotation = 810}, {kBlue, kBlue, kBlue, kBlue}},
  };
  for (const auto& [layout, seen] : cases) {
    const ObjectPtr box =
        Patterned(CZR_VyrnPatternFill::FromPicture(picture, layout))->Duplicate(DuplicateFlags::Geometry);
    for (const double zoom : {0.3, 2.1}) {
      const CZR_Image image = Shot(*box, box->GetBounds(), zoom);
      for (int i = 0; i < 4; ++i)
        EXPECT_EQ(ColorAt(image, (i % 2 * 96 + 24) * zoom, (i / 2 * 96 + 24) * zoom), seen[i])
            << &layout - &cases[0].layout;
    }
  }
}

TEST(Pattern, HasNoSeamsAndTakesTheOpacityOfItsShape) {
  CZR_Image black(8, 8, 24);
  const ObjectPtr box = Patterned(
      CZR_VyrnPatternFill::FromPicture(Picture::FromImage(black), {.size = {0.77, 0.53}, .rotation = 17, .skew = 9}));
  box->SetFillAlpha(0.4);
  for (const double zoom : {0.5, 3.}) {
    const CZR_Image image = Shot(*box, box->GetBounds(), zoom);
    CZR_Image even = image;
    even.FillPacked(0x999999);
    EXPECT_LE(Difference(image, even), 1) << zoom;
  }
}

TEST(Pattern, ComesBackFromItsBinaryForm) {
  const PatternLayout layout{{0.25, 0.5}, {}, {2, 3}, 30, 15, 0.75, PatternOffset::Columns, false, true, true};
  const PatternPtr pattern = CZR_VyrnPatternFill::FromBytes(*Quarters(8, 8).EncodePng(), layout);
  CZR_BitStreamLittleEndian stream;
  pattern->WriteBinary(stream);
  Bytes bytes = stream.GetByteVector();
  CZR_BitReaderLittleEndian reader(bytes);
  const PatternPtr read = CZR_VyrnPatternFill::ReadBinary(reader);
  EXPECT_EQ(read->GetLayout(), layout);
  EXPECT_EQ(read->GetPicture()->ReadBytes(), pattern->GetPicture()->ReadBytes());
  EXPECT_FALSE(read->Equals(*pattern)) << "another picture";
  EXPECT_TRUE(pattern->With(layout)->Equals(*pattern));
  bytes.resize(60);
  CZR_BitReaderLittleEndian cut(bytes);
  EXPECT_FALSE(CZR_VyrnPatternFill::ReadBinary(cut));
}

}  // namespace
