#include <zlib.h>

#include "core/threads/Job.h"
#include "tests/core/Impatient.h"
#include "tests/formats/pdf/Pages.h"

namespace {

const std::string kBox = " 0 0 9 9 re f ";

// That many megabytes of one character, deflated.
std::string Bomb(int megabytes, char filler) {
  std::string plain(1 << 20, filler), piece(1 << 14, '\0'), all = "\x78\x01";
  z_stream stream{};
  deflateInit2(&stream, 9, Z_DEFLATED, -MAX_WBITS, 8, Z_DEFAULT_STRATEGY);
  stream.next_in = reinterpret_cast<Bytef*>(plain.data());
  stream.avail_in = uInt(plain.size());
  stream.next_out = reinterpret_cast<Bytef*>(piece.data());
  stream.avail_out = uInt(piece.size());
  deflate(&stream, Z_FULL_FLUSH);
  piece.resize(stream.total_out);
  deflateEnd(&stream);
  while (megabytes-- > 0) all += piece;
  return all;
}

// Each of thirty forms draws the next one four times.
Page Avalanche() {
  Page page{kBox + "/F Do", "/XObject << /F 5 0 R >>"};
  for (int i = 0; i < 30; ++i) {
    page.objects.push_back(
        Form(fmt::format("/Resources << /XObject << /F {} 0 R >> >>", i + 6), "/F Do /F Do /F Do /F Do"));
  }
  return page;
}

}  // namespace

TEST(PdfBadInput, AFileThatGivesNothingSaysWhy) {
  const std::string good = Page{kBox}.ToFile();
  Call({"qpdf", "--encrypt", "u", "o", "256", "--", Written("a.pdf", good).GetPath(), Scratch("b.pdf").GetPath()});
  const std::pair<std::string, TextId> cases[] = {
      {"", Text::kNotPdf},
      {std::string(1025, ' ') + good, Text::kNotPdf},
      {ContentOf(Scratch("b.pdf")), Text::kPdfHasPassword},
      {good.substr(0, good.size() / 2), Text::kPdfIsCutOff},
      {std::string(good).insert(9, "% every offset is wrong from here on\n"), Text::kPdfHasWrongTable},
      {std::string(good).replace(good.find("[3 0 R]"), 7, "[2 0 R]"), Text::kNothingToImport},
      {std::string(good).replace(good.find("4 0 R"), 5, "9 0 R"), Text::kPdfHasWrongTable},
      {Page{"0 0 9 9 re n"}.ToFile(), Text::kNothingToImport},
      {Page{Bomb(250, ' '), "", {}, "/Filter /FlateDecode"}.ToFile(), Text::kTooComplex},
      {Page{kBox, "", {Stream("/Type /ObjStm /Filter /FlateDecode", Bomb(250, ' '))}}.ToFile(), Text::kTooComplex}};
  for (int i = 0; const auto& [file, problem] : cases) {
    SCOPED_TRACE(i++);
    const ImportedPdf read(Written("bad.pdf", file));
    EXPECT_FALSE(read.group);
    EXPECT_EQ(read.report.problem, problem);
  }
}

TEST(PdfBadInput, WhatCameBeforeAFaultStays) {
  std::string saves;
  for (int i = 0; i < 20'000; ++i) saves += "q ";
  const std::pair<Page, TextId> cases[] = {
      {{kBox + "/a 0 m" + kBox}, Text::kFileDamaged},
      {{kBox + "(never closed" + kBox}, Text::kFileDamaged},
      {{kBox + std::string(99'999, '[')}, Text::kFileDamaged},
      {{std::string("\x78\x01\x01\xFF\x00\x00\xFF", 7) + kBox, "", {}, "/Filter /FlateDecode"}, Text::kFileDamaged},
      {{kBox + saves}, Text::kTooDeep},
      {Avalanche(), Text::kTooComplex},
      {{"Q Q 1 m unknown << /a [(>>)] >> BDC 7 7" + kBox}, {}}};
  for (int i = 0; const auto& [page, problem] : cases) {
    SCOPED_TRACE(i++);
    const ImportedPdf read(page);
    EXPECT_EQ(Leaves(read.group).size(), 1);
    EXPECT_EQ(read.report.problem, problem);
  }
}

TEST(PdfBadInput, ABadResourceCostsOnlyItself) {
  const std::string image = "/Subtype /Image /BitsPerComponent 8 /Width 9 /Height 9 ";
  const std::string tiles = "/PatternType 1 /BBox [0 0 9 9] /YStep 9 ",
                    shading = "<< /ShadingType 2 /Coords [0 0 9 9] ";
  const std::pair<const char*, std::string> cases[] = {
      {"/X Do", Form("", "/X Do")},
      {"/X Do", "5 0 R"},
      {"/X Do", "<< /Subtype [ nonsense >>"},
      {"/X Do", "<< /Subtype /Form /Length /none >>\nstream\nq\nendstream"},
      {"/X Do", Stream(image + "/ColorSpace /DeviceRGB", "short")},
      {"/X Do", Stream(image + "/ColorSpace /Loop", std::string(81, 'a'))},
      {"/X Do", Stream(image + "/ImageMask true", "aaaa")},
      {"/X Do", Stream(image + "/ColorSpace /DeviceGray /Filter /JPXDecode", std::string(81, 'a'))},
      {"/X Do", Stream(image + "/ColorSpace /DeviceGray /Filter /DCTDecode", "\xFF\xD8\xFF")},
      {"/X Do", Stream("/Subtype /Image /Width 999999 /Height 999999 /ColorSpace /DeviceGray", "a")},
      {"BI /W 1 /H 1 ID (\xFF EI \xFF\nEI", "null"},
      {"/Masked gs", Form("", "/Masked gs")},
      {"/Pattern cs /X scn", Stream(tiles + "/XStep 0", kBox)},
      {"/Pattern cs /X scn", Stream(tiles + "/XStep .00001", kBox)},
      {"/X sh", "<< /ShadingType 4 /ColorSpace /DeviceRGB >>"},
      {"/X sh", shading + "/ColorSpace /DeviceRGB /Function 5 0 R /FunctionType 3 /Functions [5 0 R 5 0 R] >>"}};
  for (const auto& [content, object] : cases) {
    const ImportedPdf read(Page{content + kBox,
                                "/XObject << /X 5 0 R >> /Pattern << /X 5 0 R >> /Shading << /X 5 0 R >>"
                                "/ExtGState << /Masked << /SMask << /S /Alpha /G 5 0 R >> >> >>"
                                "/ColorSpace << /Loop [/Indexed /Loop 1 (ab)] >>",
                                {object}});
    EXPECT_EQ(Leaves(read.group).size(), 1) << object;
    EXPECT_EQ(read.report.problem, TextId{}) << object;
    EXPECT_EQ(read.report.others, 1) << object;
  }
}

TEST(PdfBadInput, CancelEndsALongRun) {
  Impatient user(9);
  EXPECT_FALSE(ImportedPdf(Avalanche(), {}, &user).group);
  EXPECT_EQ(user.asked, 10);
}
