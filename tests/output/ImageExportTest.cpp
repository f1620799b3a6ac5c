#include <cairo-pdf.h>

#include <ctime>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/objects/VyrnPierceSettings.h"
#include "document/verbs/Grouping.h"
#include "draw/DrawContext.h"
#include "output/VyrnImageExporter.h"
#include "raster/VyrnObjectImage.h"
#include "tests/raster/Pictures.h"

namespace {

using Options = CZR_VyrnImageExportOptions;
constexpr unsigned kRed = 0x0000FF, kBlue = 0xFF0000, kWhite = 0xFFFFFF, kGrey = 0x808080;

ObjectPtr Box(const CZR_DoubleRect& inches, unsigned color, CutDrawType cutDrawType = CutDrawType::Cut) {
  auto box = std::make_unique<CZR_VyrnObjectShape>();
  box->GetPathList().AddRect({inches.left * 96, inches.top * 96, inches.right * 96, inches.bottom * 96});
  box->SetFillColor(CZR_Color(color));
  box->SetStrokeType(StrokeType::None);
  box->SetCutDrawType(cutDrawType);
  return box;
}

struct Probe {
  long x, y;
  unsigned color;
  int alpha = 255;
};

void ExpectPixels(const CZR_Image& image, const std::vector<Probe>& probes, int tolerance = 1) {
  for (const auto& [x, y, color, alpha] : probes) {
    const ZR_RGBA seen(image.GetPixel(x, y).value()), wanted(color);
    EXPECT_LE(Difference(ImageOf(1, 32, {wanted.red, wanted.green, wanted.blue, std::uint8_t(alpha)}),
                         ImageOf(1, 32, {seen.red, seen.green, seen.blue, image.GetAlphaAt(x, y)})),
              tolerance)
        << "at " << x << ", " << y << ": " << std::hex << seen.ToPacked();
  }
}

class ImageExport : public testing::Test {
 protected:
  ImageExport() { document.SetMatSizeUnits({3000, 4000}); }  // upright: 4 inches wide, 3 high

  CZR_VyrnDocument document;
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
};

}  // namespace

TEST_F(ImageExport, WhatIsPrintedGoesOutInEachFormat) {
  CZR_Image stripes(3000, 16, 8);  // more than the screen keeps
  for (long i = 0; i < 3000 * 16; i += 2) *stripes.GetPixelAddress(i, 0) = 255;
  auto photo = std::make_unique<CZR_VyrnObjectImage>();
  photo->SetImage(stripes);
  ZR_Scale(*photo, 0.96, 0.96);
  page.AddObject(std::move(photo));
  for (const auto& [mode, top] : {std::pair(ClipMode::Path, 1.0), {ClipMode::Mask, 2.0}}) {
    auto group = std::make_unique<CZR_VyrnObjectGroup>();
    group->AddChild(Box({0, top, 4, top + 1}, kBlue));
    group->AddChild(Box({0, top, 1, top + 1}, kRed, CutDrawType::PrintCutCut));
    group->AddChild(Box({0, top, 2, top + 1}, kGrey));
    group->SetClipMode(mode);
    page.AddObject(std::move(group));
  }
  page.AddObject(Box({3, 1, 4, 3}, kRed, CutDrawType::PrintCutCut));
  page.AddObject(Box({3, 1, 4, 3}, kRed))->SetName("<Weeding> 2");
  for (const auto& [format, name] : {std::pair(ImageFormat::Png, "page.png"),
                                     {ImageFormat::Bmp, "page.bmp"},
                                     {ImageFormat::Tiff, "page.tif"},
                                     {ImageFormat::Jpeg, "page.jpg"}}) {
    SCOPED_TRACE(name);
    ASSERT_TRUE(ZR_ExportPicture(format, page, TestFile(name), {.dpi = 100, .transparent = true}));
    const CZR_Image read = ReadByMagick(name, "-background white -flatten");
    ASSERT_EQ(read.GetRect(), (CZR_Rect{0, 0, 400, 300}));
    ExpectPixels(
        read,
        {{200, 4, kWhite}, {201, 4, 0}, {50, 150, kBlue}, {250, 150, kWhite}, {50, 250, 0xFF7F7F}, {350, 250, kWhite}},
        format == ImageFormat::Jpeg ? 12 : 1);
    EXPECT_EQ(ZR_LoadImage(TestFile(name))->m_nDpiX, format == ImageFormat::Bmp ? 72 : 100);
    EXPECT_EQ(ZR_LoadImage(TestFile(name))->GetAlphaAt(350, 250), format == ImageFormat::Tiff ? 255 : 0);
  }
  EXPECT_FALSE(ZR_ExportPicture(ImageFormat::Png, page, TestFile("no folder/page.png"), {}));
  EXPECT_FALSE(ZR_ExportPicture(ImageFormat::Png, page, TestFile("page.png"), {.dpi = 9000}));
  EXPECT_EQ(ZR_LoadImage(TestFile("page.png"))->GetWidth(), 400);
}

TEST_F(ImageExport, EachOptionDoesWhatItSays) {
  page.AddObject(Box({1, 1, 2, 2}, kRed));
  page.GetSelection().Add(*page.AddObject(Box({2, 1, 3, 1.5}, kBlue)));
  const ObjectPtr mark = Box({0, 0, 0.2, 0.2}, 0);
  const DropShadow toTheLeft{.offset = {-0.2, 0}, .blur = 0}, soft{.offset = {0.5, 0.1}, .opacity = 1};
  DropShadow layered = toTheLeft;
  layered.perLayer = true;
  const struct {
    Options options;
    CZR_Point<long> size;
    std::vector<Probe> probes;
    DocumentMat::Orientation orientation = DocumentMat::Vertical;
  } kCases[] = {
      {{.background = CZR_Color(kGrey)}, {400, 300}, {{99, 99, kGrey}, {100, 100, kRed}}},
      {{.transparent = true, .regMarks = {mark.get()}}, {400, 300}, {{99, 99, 0, 0}, {9, 9, 0}}},
      {{.selectionOnly = true}, {400, 300}, {{150, 150, kWhite}, {250, 120, kBlue}}},
      {{.crop = true, .border = {0.25, 0.1}}, {250, 120}, {{24, 10, kWhite}, {25, 10, kRed}, {25, 9, kWhite}}},
      {{.crop = true, .selectionOnly = true}, {100, 50}, {{0, 0, kBlue}, {99, 49, kBlue}}},
      {{.clip = CZR_DoubleRect{1.5, 1, 9, 2}}, {400, 100}, {{49, 0, kRed}, {50, 0, kBlue}}},
      {{}, {300, 400}, {{100, 100, kRed}, {299, 149, kBlue}, {299, 150, kWhite}}, DocumentMat::Horizontal},
      {{.turnsMat = true},
       {400, 300},
       {{200, 100, kRed}, {299, 299, kBlue}, {249, 299, kWhite}},
       DocumentMat::Horizontal},
      {{.crop = true, .border = {0.25, 0.1}, .turnsMat = true},
       {150, 220},
       {{25, 10, kRed}, {124, 209, kBlue}},
       DocumentMat::Horizontal},
      {{.hasShadow = true, .shadow = toTheLeft}, {400, 300}, {{90, 150, kGrey}, {190, 120, kRed}, {79, 150, kWhite}}},
      {{.hasShadow = true, .shadow = layered}, {400, 300}, {{90, 150, kGrey}, {190, 120, 0x000080}}},
      {{.crop = true, .hasShadow = true, .shadow = toTheLeft}, {222, 102}, {{2, 0, kGrey}, {22, 0, kRed}}},
      {{.transparent = true, .crop = true, .hasShadow = true, .shadow = soft},
       {265, 130},
       {{230, 40, 0}, {230, 64, 0, 138}, {230, 69, 0, 48}, {230, 85, 0, 0}}},
  };
  for (const auto& row : kCases) {
    SCOPED_TRACE(testing::Message() << "row " << &row - kCases);
    Options options = row.options;
    options.dpi = 100;
    document.SetOrientation(row.orientation, false);
    const CZR_Image image = *CZR_VyrnImageExporter(page, options).Render();
    ASSERT_EQ(image.GetRect(), (CZR_Rect{0, 0, row.size.x, row.size.y}));
    ExpectPixels(image, row.probes, 2);
  }
}

// As many as a stranger's file may have: they took over a minute.
TEST_F(ImageExport, OutlinesOnOneAnotherLookLikeOne) {
  const auto draw = [this](int outlines) {
    ObjectPtr box = Box({1, 1, 2, 2}, kRed);
    for (int i = 1; i < outlines; ++i) box->GetPathList().AddRect({96, 96, 192, 192});
    box->SetFillType(FillType::None);
    box->SetStrokeType(StrokeType::Color);
    box->SetStrokeWidth(5);
    CZR_VyrnObject* const added = page.AddObject(std::move(box));
    const CZR_Image image = *CZR_VyrnImageExporter(page, {.dpi = 100}).Render();
    page.DeleteObjects(std::array{added});
    return image;
  };
  const std::clock_t start = std::clock();
  EXPECT_EQ(Difference(draw(50'000), draw(1)), 0);
  EXPECT_LT(std::clock() - start, 10 * CLOCKS_PER_SEC);
}

TEST_F(ImageExport, PiercedShapesHaveTheirHolesAlongTheClip) {
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  group->AddChild(Box({0.5, 0.5, 3, 2}, kRed));
  group->AddChild(Box({1, 1, 3.5, 2.5}, kRed));
  group->SetClipMode(ClipMode::Path);
  group->SetEffect(std::make_shared<CZR_VyrnPierceSettings>(0.25));
  page.AddObject(std::move(group));
  const CZR_Image image = *CZR_VyrnImageExporter(page, {.dpi = 100}).Render();
  std::string seen;  // at two corners that the clip has made, inside, and where the shape's own corner is hidden
  for (const auto& [x, y] : {std::pair(100, 100), {300, 200}, {112, 112}, {50, 50}}) {
    bool isWhite = true;
    for (int i = 0; i < 25; ++i)
      isWhite = isWhite && (image.GetPixel(x - 2 + i % 5, y - 2 + i / 5).value() & kWhite) == kWhite;
    seen += isWhite ? '-' : 'o';
  }
  EXPECT_EQ(seen, "oo--");
}

TEST_F(ImageExport, APrintersPageGetsAPictureOnceAndAsFineAsCanBePrinted) {
  auto photo = std::make_unique<CZR_VyrnObjectImage>();
  photo->SetImage(Quarters(3000, 40));
  for (const double scale : {0.1, 0.1, 0.1, 0.03, 0.03}) {  // 960 and 3200 dots an inch
    ObjectPtr copy = photo->Duplicate(DuplicateFlags::Geometry);
    ZR_Scale(*copy, scale, scale);
    copy->SetPosition(0.1, 0.3 * double(page.GetRoot().GetChildren().size()));
    page.AddObject(std::move(copy));
  }
  cairo_surface_t* const paper = cairo_pdf_surface_create(TestFile("page.pdf").GetPath().c_str(), 288, 216);
  cairo_t* const cairo = cairo_create(paper);
  CZR_DrawContext context(cairo);
  CZR_VyrnImageExporter(page, {}).DrawPage(context);
  cairo_destroy(cairo);
  cairo_surface_finish(paper);
  cairo_surface_destroy(paper);
  std::vector<CZR_String> widths = CZR_String(ZR_AsText(*TestFile("page.pdf").ReadWholeFile())).Split("\n");
  std::erase_if(widths, [](const CZR_String& line) { return !line.starts_with("   /Width "); });
  EXPECT_EQ(widths, (std::vector<CZR_String>{"   /Width 3000", "   /Width 750"}));
}
