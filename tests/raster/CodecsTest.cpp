/*
 * Checks the image codecs against ImageMagick in both directions: files that it writes are decoded
 * here and compared with the pixels it reads from them, and files encoded here are read back by
 * both. What ImageMagick does not write is made by patching bytes at fixed places of an encoded
 * file. The steps hand files on by name through the test directory, so a file must be written
 * before a later command or ReadByMagick names it. The last test turns to input that must be
 * refused: files cut short and headers that claim huge sizes.
 */
#include <lcms2.h>

#include "raster/Picture.h"
#include "raster/codecs/ImageFormats.h"
#include "tests/raster/Pictures.h"

namespace {

// A row has 69 * 3 = 207 bytes, which a BMP fills up to 208.
const std::string kPhoto = "rose: -crop 69x45+0+0 +repage ";  // rows need padding
// The first nine columns have alpha 0, the others go from 0 in the top row to 44/45 in the last,
// so no pixel is fully opaque.
const std::string kFading = kPhoto + "-alpha set -channel A -fx 'i<9?0:j/h' +channel ";
// These have a palette already: to find one takes ImageMagick half a second.
const std::string kDrawing = "logo: -crop 201x145+330+90 +repage ", kStone = "granite: -crop 69x45+0+0 +repage ";
const std::string kHoles = kDrawing + "-transparent white ";
const std::string kNoKey = "-define png:exclude-chunk=bKGD ";
// The inks.jpg case needs this profile to be installed on the machine.
const std::string kInks = "/usr/share/color/icc/ghostscript/default_cmyk.icc";

// Overwrites in place and does not grow the vector: the caller sees to it that all the values fit
// behind the offset.
void Put(Bytes& bytes, std::size_t at, std::initializer_list<std::uint8_t> values) {
  std::ranges::copy(values, bytes.begin() + static_cast<long>(at));
}

// A JPEG with a first directory of EXIF fields: tag, type, value.
Bytes WithExif(Bytes jpeg, std::vector<std::array<unsigned, 3>> fields) {
  // The marker, two bytes of length that are filled in at the end, the Exif name, and a
  // little-endian TIFF header, which starts at byte 10 and says that the directory follows 8 bytes
  // after its own start.
  Bytes exif = ZR_AsBytes({"\xFF\xE1\0\0Exif\0\0II*\0\x08\0\0\0", 18}), ratios;
  const auto add = [](Bytes& to, std::size_t value, int count) {
    for (int i = 0; i < count; ++i) to.push_back(std::uint8_t(value >> 8 * i));
  };
  add(exif, fields.size(), 2);
  for (const auto [tag, type, value] : fields) {
    // Tag and type have two bytes each; written as one number of four, the tag comes first.
    add(exif, tag | type << 16, 4);
    add(exif, 1, 4);
    // A ratio does not fit into the entry, so the entry holds its offset from the TIFF header: 8
    // bytes of header, 2 for the count, 12 for each field and 4 for the end. With two fields the
    // first ratio is at 38 and the second at 46.
    add(exif, type == 5 ? 14 + 12 * fields.size() + ratios.size() : value, 4);
    // The numerator comes first: 300 is written as 600/2, so a reader that ignores the denominator
    // gets twice the value.
    if (type == 5) add(ratios, 2 * value | 2ul << 32, 8);
  }
  add(exif, 0, 4);
  exif.insert(exif.end(), ratios.begin(), ratios.end());
  // The length counts itself but not the marker, and has its high byte first. Only the low byte is
  // set, so the segment must stay below 258 bytes; three fields with two ratios take 76.
  exif[3] = std::uint8_t(exif.size() - 2);
  // The segment goes right behind the two bytes that start a JPEG.
  jpeg.insert(jpeg.begin() + 2, exif.begin(), exif.end());
  return jpeg;
}

}  // namespace

TEST(Codecs, FilesGiveThePixelsThatImageMagickSees) {
  // The inks.jpg case names this profile in its commands, so it has to be on the disk before the
  // loop.
  const cmsHPROFILE srgb = cmsCreate_sRGBProfile();
  cmsSaveProfileToFile(srgb, TestFile("srgb.icc").GetPath().c_str());
  cmsCloseProfile(srgb);
  const std::string frames =
      kDrawing + "'(' " + kStone + "-repage +5+7 ')' '(' holes.gif -crop 90x70+0+0 +repage -repage +11+3 ')' ";
  const struct {
    std::string make, name, form{};
    // The largest difference that passes: 0 where nothing is lost, more for JPEG, for 16-bit
    // colours and for the way through the inks and back.
    int tolerance = 0;
    // What ImageMagick does to the file before the comparison. Deleting 0--2 leaves the last
    // composed frame, which is what a GIF without delays must give; deleting 1--1 leaves the
    // first, for the animated one. For bare_inks.jpg the expected colour replaces the picture: red
    // is 255 - 200 - 100, cut to 0, and green and blue are 255 - 100 = 155.
    std::string read{};
  } kCases[] = {
      {kPhoto, "oldest.bmp", "bmp2:"},
      {kDrawing, "oldest8.bmp", "bmp2:"},
      {kPhoto, "old.bmp", "bmp3:"},
      {kPhoto, "new.bmp"},
      {kFading, "alpha.bmp"},
      {kPhoto + "-define bmp:subtype=RGB565", "16.bmp", "", 1},
      {kDrawing + "-compress RLE", "runs.bmp", "bmp3:"},
      {kDrawing + "-compress None", "8.bmp"},
      {kStone, "4.bmp"},
      {"pattern:bricks", "1.bmp"},
      {"logo:", "long.gif"},
      {kDrawing + "-interlace GIF", "interlaced.gif"},
      {kHoles, "holes.gif"},
      {frames, "frames.gif", "", 0, "-coalesce -delete 0--2"},
      {frames + "-set dispose '%[fx:t==1?3:1]'", "restored.gif", "", 0, "-coalesce -delete 0--2"},
      {frames + "-set dispose '%[fx:t==1?2:1]'", "cleared.gif", "", 0, "-coalesce -delete 0--2"},
      {frames + "-set delay 10", "animated.gif", "", 0, "-coalesce -delete 1--1"},
      {"xc:'cmyk(200,0,0,100)' -colorspace CMYK", "bare_inks.jpg", "", 2, "-delete 0 xc:'rgb(0,155,155)'"},
      {kPhoto + "-colorspace Gray", "grey.jpg", "", 2},
      {kPhoto + "-interlace JPEG", "progressive.jpg", "", 2},
      {kPhoto + "-profile srgb.icc -profile " + kInks, "inks.jpg", "", 8, "-profile srgb.icc"},
      {kPhoto + kNoKey, "16.png", "png48:"},
      {kHoles + kNoKey, "palette.png", "png8:"},
      {kFading, "alpha.png"},
      {"-size 40x30 xc:navy -fill white -draw 'rectangle 0,0 9,9 rectangle 20,9 29,19'", "keyed.png", "png24:", 0,
       "-alpha set -fill none -draw 'color 0,0 floodfill'"},  // what lies inside is no background
      {kPhoto + "-define tiff:tile-geometry=16x16", "tiled.tif"},
      {kFading + "-compress LZW", "lzw.tif"},
      {"pattern:bricks -compress Group4", "fax.tif"},
      {kPhoto + "-orient RightTop", "turned.tif", "", 0, "-auto-orient"},
  };
  // The order of the rows matters: the ones with frames read holes.gif, which an earlier row
  // writes.
  for (const auto& [make, name, form, tolerance, read] : kCases) {
    const std::optional<CZR_Image> image = ZR_LoadImage(Magick(make, name, form));
    // A file that does not load counts as an empty picture, so the test names it and goes on with
    // the next.
    EXPECT_LE(Difference(image.value_or(CZR_Image()), ReadByMagick(name, read)), tolerance) << name;
  }
}

// Many programs know no other, and libtiff, which does, reads both.
TEST(Codecs, ATiffHasTheBitsOfEachByteInTheUsualOrder) {
  const Bytes file = *ZR_EncodeImage(ImageOf(1, 24, {1, 2, 1}), ImageFormat::Tiff);
  // The directory entry for the fill order, as tag, type and count; its value follows at once.
  constexpr std::string_view kFillOrder{"\x0A\x01\x03\0\x01\0\0\0", 8};
  const std::size_t at = ZR_AsText(file).find(kFillOrder);
  // An absent entry is as good, since 1, the highest bit first, is the default.
  EXPECT_TRUE(at == std::string::npos || file[at + kFillOrder.size()] == 1);
  // The pixel must be there as it is: with the bits turned round it would be 0x80, 0x40, 0x80.
  EXPECT_NE(ZR_AsText(file).find("\x01\x02\x01"), std::string::npos);
}

TEST(Codecs, BitmapsThatImageMagickDoesNotWrite) {
  Bytes topDown = *ZR_EncodeImage(Quarters(4, 2), ImageFormat::Bmp);
  // The height becomes -2, which says that the rows go from top to bottom. The rows themselves
  // stay where they are, so the picture comes out upside down.
  Put(topDown, 22, {0xFE, 0xFF, 0xFF, 0xFF});
  CZR_Image upsideDown = Quarters(4, 2);
  upsideDown.FlipVertical();
  EXPECT_EQ(Difference(*ZR_DecodeImage(topDown), upsideDown), 0);

  // Black and white, four bits each: a run, a move, and three pixels as they are, the last beyond the palette.
  Bytes runs = *ZR_EncodeImage(Quarters(4, 2), ImageFormat::MonoBmp);
  // Sets four bits a pixel and the compression by runs of such pixels.
  Put(runs, 28, {4, 0, 2});
  // 14 and 40 bytes of headers and two palette entries of 4 make 62; the old pixels go.
  runs.resize(62);
  // The bottom row comes first: three pixels that alternate 1, 0, 1, then the end of the line,
  // with the fourth left at 0. In the top row the move skips one pixel, then 1, 1 and 9 follow; 9
  // has no colour and gives black.
  runs.insert(runs.end(), {3, 0x10, 0, 0, 0, 2, 1, 0, 0, 3, 0x11, 0x90, 0, 1});
  EXPECT_EQ(Difference(*ZR_DecodeImage(runs), ImageOf(4, 8, {0, 255, 255, 0, 255, 0, 255, 0})), 0);
}

TEST(Codecs, PhotosAreTurnedUpright) {
  const Bytes jpeg = *Magick(kPhoto, "photo.jpg").ReadWholeFile();
  for (unsigned orientation = 1; orientation <= 8; ++orientation) {
    const Bytes turned = WithExif(jpeg, {{274, 3, orientation}});
    TestFile("turned.jpg").WriteWholeFile(ZR_AsText(turned));
    bool isPlain = false;
    EXPECT_LE(Difference(*ZR_DecodeImage(turned, &isPlain), ReadByMagick("turned.jpg", "-auto-orient")), 2)
        << orientation;
    // Only orientation 1 leaves the pixels as they lie in the file.
    EXPECT_EQ(isPlain, orientation == 1);
    if (orientation == 6) {  // other programs get it upright
      TestFile("embedded").WriteWholeFile(ZR_AsText(*Picture::FromBytes(turned)->ReadPlainBytes()));
      // ImageMagick is not told to turn anything here, so the bytes must be upright by themselves,
      // and no second loss may be added.
      EXPECT_EQ(Difference(ReadByMagick("embedded"), *ZR_DecodeImage(turned)), 0);
    }
  }
}

TEST(Codecs, ResolutionsAreDotsAnInch) {
  for (const char* const ending : {"bmp", "jpg", "png", "tif"}) {
    // 118 dots a centimetre are 299.72 an inch, so the result has to be rounded, not cut off.
    for (const char* const density : {"300 -units PixelsPerInch", "118 -units PixelsPerCentimeter"}) {
      const CZR_Image image = *ZR_LoadImage(Magick(kPhoto + "-density " + density, std::string("dense.") + ending));
      EXPECT_EQ(std::pair(image.m_nDpiX, image.m_nDpiY), std::pair(300L, 300L)) << ending << " " << density;
    }
  }
  const Bytes bare = *ZR_EncodeImage(Quarters(2, 2), ImageFormat::Jpeg);
  // Tags 282 and 283 are the two resolutions, and 296 with the value 3 makes them dots a
  // centimetre; without it they count as dots an inch. A resolution of zero, none at all, or a
  // bare ratio without a unit gives 72.
  const std::pair<Bytes, long> kCases[] = {
      {bare, 72},
      {WithExif(bare, {{282, 5, 300}, {283, 5, 300}}), 300},
      {WithExif(bare, {{282, 5, 118}, {283, 5, 118}, {296, 3, 3}}), 300},
      {WithExif(bare, {{282, 5, 0}, {283, 5, 0}}), 72},
      {*ZR_EncodeImage(Quarters(2, 2), ImageFormat::Bmp), 72},
      {*Magick(kPhoto + "-set units Undefined -density 1x1", "shape.png").ReadWholeFile(), 72},
  };
  for (const auto& row : kCases) EXPECT_EQ(ZR_DecodeImage(row.first)->m_nDpiX, row.second) << &row - kCases;
}

TEST(Codecs, ImageMagickReadsWhatIsWritten) {
  const CZR_Image opaque = Quarters(33, 18), holed = Quarters(33, 18, true);
  // 179 and 180 lie on both sides of the limit for black and white: the first becomes 0, the
  // second 255.
  const CZR_Image greys = ImageOf(5, 8, {0, 179, 180, 255, 9, 200, 0, 0, 255, 255});
  const struct {
    ImageFormat format;
    // What must come back can differ from what went in: BMP and JPEG drop the alpha and keep the
    // colour beneath it, so 200, 100, 50 with alpha 9 is not blended with anything.
    CZR_Image image, expected;
    int tolerance = 0;
  } kCases[] = {
      {ImageFormat::Png, holed, holed},
      {ImageFormat::Tiff, holed, holed},
      {ImageFormat::Tiff, greys, greys},
      {ImageFormat::Bmp, holed, opaque},
      {ImageFormat::Jpeg, ImageOf(1, 32, {200, 100, 50, 9}), ImageOf(1, 24, {200, 100, 50}), 2},
      {ImageFormat::MonoBmp, greys, ImageOf(5, 8, {0, 0, 255, 255, 0, 255, 0, 0, 255, 255})},
  };
  for (const auto& row : kCases) {
    const Bytes file = *ZR_EncodeImage(row.image, row.format);
    TestFile("written").WriteWholeFile(ZR_AsText(file));
    EXPECT_LE(Difference(ReadByMagick("written"), row.expected), row.tolerance) << &row - kCases;
    EXPECT_LE(Difference(*ZR_DecodeImage(file), row.expected), row.tolerance) << &row - kCases;
  }
}

TEST(Codecs, WhatIsCutOffOrClaimsTooMuchIsNoPicture) {
  // The text begins with the two letters of a BMP, so the signature alone must not be enough.
  EXPECT_FALSE(ZR_DecodeImage(ZR_AsBytes("BMW drivers of the world")));
  for (const auto& [name, make] : std::map<std::string, std::string>{{"a.bmp", "-compress None"},
                                                                     {"runs.bmp", ""},
                                                                     {"a.gif", ""},
                                                                     {"a.jpg", ""},
                                                                     {"b.jpg", "-interlace JPEG"},
                                                                     {"a.png", ""},
                                                                     {"a.tif", "-type TrueColor"}}) {
    const Bytes file = *Magick(kDrawing + make, name).ReadWholeFile();
    // The cuts go byte by byte up to 8 and then in steps that grow with the size, so headers are
    // tried densely. The last tenth is left out, as a file may be complete without its very end.
    for (std::size_t size = 0; size < file.size() * 9 / 10; size += 1 + size / 8)
      EXPECT_FALSE(ZR_DecodeImage(std::span(file).first(size))) << name << " " << size;
  }
  Bytes jpeg = *ZR_EncodeImage(Quarters(8, 8), ImageFormat::Jpeg);
  EXPECT_TRUE(ZR_DecodeImage(std::span(jpeg).first(jpeg.size() - 2)));  // only its last marker is missing

  // 20,000 pixels a side would fit into memory.
  Put(jpeg, ZR_AsText(jpeg).find("\xFF\xC0") + 5, {0x4E, 0x20, 0x4E, 0x20});
  Bytes gif = *Magick(kStone, "small.gif").ReadWholeFile();
  // 0x4E20 is 20,000. GIF has the low byte first, the JPEG above the high one.
  Put(gif, 6, {0x20, 0x4E, 0x20, 0x4E});
  Bytes runs = *ZR_EncodeImage(Quarters(2, 2), ImageFormat::MonoBmp);
  // Width, height, one plane, eight bits and compression by runs. The pixels then consist of the
  // end mark alone, so two bytes stand for 400 million pixels.
  Put(runs, 18, {0x20, 0x4E, 0, 0, 0x20, 0x4E, 0, 0, 1, 0, 8, 0, 1});
  Put(runs, 62, {0, 1});
  Bytes tiff = *ZR_EncodeImage(Quarters(2, 2), ImageFormat::Tiff);
  // The entries for width and height differ only in their first byte; the value comes 8 bytes
  // after the start of each.
  for (const std::string_view side : {std::string_view("\0\1\3\0\1\0\0\0", 8), {"\1\1\3\0\1\0\0\0", 8}})
    Put(tiff, ZR_AsText(tiff).find(side) + 8, {0x20, 0x4E});
  for (const Bytes& file : {jpeg, gif, runs, tiff}) EXPECT_FALSE(ZR_DecodeImage(file)) << file[0];

  Bytes png = *ZR_EncodeImage(Quarters(2, 2), ImageFormat::Png);
  png.resize(17'500);
  Put(png, 16, {0, 0, 0x13, 0x60, 0, 0, 0x1B, 0x68});  // as small as a black sheet of A4 at 600 dpi is packed
  EXPECT_FALSE(ZR_IsImageTooLarge(png));
  // The file keeps its 17,500 bytes while its claim grows from about 2,000 pixels a byte to about
  // 23,000.
  Put(png, 16, {0, 0, 0x4E, 0x20, 0, 0, 0x4E, 0x20});
  EXPECT_TRUE(ZR_IsImageTooLarge(png));
}
