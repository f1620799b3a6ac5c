// What is read is judged by poppler.
#include "formats/base/Formats.h"
#include "formats/pdf/PdfFormats.h"
#include "formats/postscript/PostscriptFormats.h"
#include "geometry/PageUnits.h"
#include "raster/VyrnObjectImage.h"
#include "tests/formats/pdf/Pages.h"
#include "tests/formats/svg/Boxes.h"

namespace {

const std::string kPaper = "q 1 g 0 0 216 216 re f Q ";  // so that the drawing's corner is the page's
const std::string kRamp = "<< /FunctionType 2 /Domain [0 1] /C0 [1 0 0] /C1 [0 0 1] /N 1 >>";

std::string Image(int width, int height, int bits, std::string_view entries, std::string_view hex) {
  return Stream(fmt::format("/Subtype /Image /Width {} /Height {} /BitsPerComponent {} /Filter /ASCIIHexDecode {}",
                            width, height, bits, entries),
                hex);
}

const std::pair<const char*, Page> kPages[] = {
    {"paths",
     {"1 0 0 rg 10 10 m 90 10 l 90 90 l f q .8 .6 -.6 .8 150 10 cm 0 0 50 30 re f Q "
      "q 2 0 0 2 10 100 cm 3 w [5.5 2.5 1] 0 d .5 G 0 1 0 rg 0 0 m 40 0 l S [] 0 d 5 10 m 20 40 40 10 v 30 5 20 5 y b "
      "Q "
      "BT 0 0 1 rg ET 120 120 80 80 re 140 140 20 20 re f 1 1 0 rg 120 70 80 40 re 140 80 20 20 re f* 0 0 216 99 re "
      "n"}},
    {"forms",
     {"/Half gs /Half gs /A Do 10 10 40 40 re f /A Do",
      "/XObject << /A 5 0 R >> /ExtGState 7 0 R",
      {Form("/BBox [0 0 50 50] /Matrix [2 0 0 2 60 60] /Group << /S /Transparency >> /Resources << /XObject << /A 6 0 R"
            " >> /ColorSpace << /C /DeviceRGB >> /ExtGState 7 0 R >>",
            "/C cs 1 0 0 sc 20 -20 99 40 re f /Half gs /A Do Q Q q 3 0 0 3 0 0 cm"),
       Form("/BBox [-999 -999 999 999] /Matrix [.8 .6 -.6 .8 12 22]", "0 0 1 rg 0 0 20 15 re f"),
       "<< /Half << /ca .5 >> >>"}}},
    {"clips and gradients",
     {"q 10 10 m 200 10 l 100 140 l W n 0 1 0 rg 0 0 216 50 re f q 60 0 80 216 re W n /Two sh Q 0 20 216 9 re f Q "
      "q 10 150 60 60 re W n /Round sh Q q 80 150 60 60 re W n /Sampled sh Q q 150 150 60 60 re W n /Computed sh Q",
      "/Shading << /Two << /ShadingType 2 /ColorSpace /DeviceRGB /Coords [60 0 140 0] /Function 5 0 R >>"
      "/Round << /ShadingType 3 /ColorSpace /DeviceRGB /Coords [40 180 0 40 180 45] /Function << /FunctionType 3"
      " /Domain [0 1] /Bounds [.4] /Encode [0 1 1 0] /Functions [5 0 R 5 0 R] >> >>"
      "/Sampled << /ShadingType 2 /ColorSpace /DeviceRGB /Coords [80 0 140 0] /Function 6 0 R >>"
      "/Computed << /ShadingType 2 /ColorSpace /DeviceRGB /Coords [0 150 0 210] /Function 7 0 R >> >>",
      {kRamp,
       Stream("/FunctionType 0 /Domain [0 1] /Range [0 1 0 1 0 1] /Size [3] /BitsPerSample 4 /Filter /ASCIIHexDecode",
              "F000F000F0>"),
       Stream("/FunctionType 4 /Domain [0 1] /Range [0 1 0 1 0 1]", "{ dup dup mul 0 }")}}},
    {"masks",
     {"q /Light gs 1 0 0 rg 0 0 216 60 re f 0 0 150 216 re W n /Off gs 0 70 216 20 re f Q "
      "q /Alpha gs 0 0 1 rg 0 100 216 99 re f Q",
      "/ExtGState << /Light << /SMask << /S /Luminosity /G 5 0 R >> >> /Off << /SMask /None >>"
      " /Alpha << /SMask << /S /Alpha /G 6 0 R >> >> /Half << /ca .5 >> >>"
      "/Shading << /S << /ShadingType 2 /ColorSpace /DeviceGray /Coords [0 0 216 0] /Function << /FunctionType 2"
      " /Domain [0 1] /N 1 >> >> >>",
      {Form("/BBox [0 9 216 216] /Group << /S /Transparency /CS /DeviceGray >>", "/S sh"),
       Form("/BBox [0 0 216 216] /Group << /S /Transparency >>", "20 120 50 50 re f /Half gs 99 120 50 50 re f")}}},
    {"inks",
     {"0 1 0 0 k 0 0 70 70 re f /Spot cs 1 scn 72 0 70 70 re f .4 scn 144 0 70 70 re f /Lab cs 1 scn 0 72 70 70 re f "
      "/Rgb cs .5 scn 72 72 70 70 re f /Icc cs 0 .5 1 sc 144 72 70 70 re f",
      "/ColorSpace << /Spot [/Separation /A /DeviceCMYK 5 0 R] /Rgb [/Separation /B /DeviceRGB 6 0 R]"
      " /Lab [/Separation /C [/Lab << /WhitePoint [.9505 1 1.089] >>] << /FunctionType 2 /Domain [0 1] /N 1"
      " /C0 [100 0 0] /C1 [50 40 20] >>] /Icc [/ICCBased 7 0 R] >>",
      {Stream("/FunctionType 4 /Domain [0 1] /Range [0 1 0 1 0 1 0 1]", "{ dup 0 exch 0 }"), kRamp,
       Stream("/N 3", "none")}}},
    {"patterns",
     {"/Pattern cs /P scn 10 10 m 200 10 l 100 100 l f /Bare cs 0 .6 0 /Q scn 18 126 180 72 re f",
      "/Pattern << /P 5 0 R /Q 6 0 R >> /ColorSpace << /Bare [/Pattern /DeviceRGB] >>",
      {Stream("/PatternType 1 /PaintType 1 /TilingType 1 /BBox [0 0 12 12] /XStep 18 /YStep 18 /Resources << >>"
              " /Matrix [1.5 0 0 1.5 3 6]",
              "1 0 0 rg 0 0 30 6 re f"),
       Stream("/PatternType 1 /PaintType 2 /TilingType 1 /BBox [0 0 18 18] /XStep 18 /YStep 18 /Resources << >>",
              "0 0 9 9 re f")}}},
};

// 96 rows of 96 bits; the left half lets the colour through.
std::string StencilRows() {
  std::string rows;
  for (int row = 0; row < 96; ++row) rows.append(6, '\0').append(6, '\xFF');
  return rows;
}

const std::pair<const char*, Page> kColorPages[] = {
    {"stencils",
     {"0 .5 0 rg q 72 0 0 72 9 9 cm /M Do Q 1 0 0 rg q 0 72 -72 0 99 99 cm /M Do Q /Lab cs 60 50 -50 sc "
      "q 72 0 0 72 108 108 cm /N Do Q 108 9 60 60 re f",
      "/XObject << /M 5 0 R /N 6 0 R >> /ColorSpace << /Lab [/Lab << /WhitePoint [.9505 1 1.089] >>] >>",
      {Stream("/Subtype /Image /ImageMask true /Width 96 /Height 96", StencilRows()),
       Stream("/Subtype /Image /ImageMask true /Width 96 /Height 96 /BitsPerComponent 1 /Decode [1 0]",
              StencilRows())}}},
    {"gradients as colours",
     {"/Pattern cs /P scn 10 10 m 200 10 l 100 100 l f q .5 0 0 .5 100 100 cm 0 0 180 99 re f Q "
      "/Round scn 10 110 80 80 re f 0 0 1 rg 0 200 216 16 re f",
      "/Pattern << /P << /PatternType 2 /Matrix [2 0 0 2 20 0] /Shading << /ShadingType 2 /ColorSpace /DeviceRGB"
      " /Coords [0 0 80 0] /Extend [true true] /Function 5 0 R >> >> /Round << /PatternType 2 /Shading << /ShadingType"
      " 3 /ColorSpace /DeviceRGB /Coords [50 150 0 50 150 50] /Extend [true true] /Function 5 0 R >> >> >>",
      {kRamp}}},
    {"mixed inks",
     {"/Mixed cs 1 0 scn 0 0 70 70 re f .5 1 scn 72 0 70 70 re f /Grid cs 0 1 scn 144 0 70 70 re f 1 .5 scn "
      "0 72 70 70 re f /Rgb cs .9 .5 .1 scn 72 72 70 70 re f /Gray cs .5 scn 144 72 70 70 re f",
      "/ColorSpace << /Mixed [/DeviceN [/Sea /Sun] /DeviceRGB 5 0 R] /Grid [/DeviceN [/Sea /Sun] /DeviceRGB 6 0 R]"
      " /Rgb [/CalRGB << /WhitePoint [.9505 1 1.089] /Gamma [2.2 2.2 2.2] /Matrix [.4124 .2126 .0193 .3576 .7152 .1192"
      " .1805 .0722 .9505] >>] /Gray [/CalGray << /WhitePoint [.9505 1 1.089] /Gamma 2.2 >>] >>",
      {Stream("/FunctionType 4 /Domain [0 1 0 1] /Range [0 1 0 1 0 1]", "{ 0 }"),
       Stream("/FunctionType 0 /Domain [0 1 0 1] /Range [0 1 0 1 0 1] /Size [2 2] /BitsPerSample 8 /Filter"
              " /ASCIIHexDecode",
              "FFFFFF FF0000 00FF00 0000FF>")}}},
    {"lines",
     {"10 w 1 J 20 20 m 90 20 l S 2 J 20 50 m 90 50 l S 0 J 1 j 20 80 m 90 80 l 20 120 l S 2 j 20 140 m 90 140 l 20 180"
      " l S 0 j 2 M 120 80 m 190 80 l 120 120 l S 10 M 120 140 m 190 140 l 120 180 l S"}},
    {"a pattern that shows nothing",
     {"1 0 0 rg 0 0 99 99 re f /Pattern cs /P scn 50 50 99 99 re f",
      "/Pattern << /P 5 0 R >> ",
      {Stream("/PatternType 1 /PaintType 1 /TilingType 1 /BBox [0 0 18 18] /XStep 18 /YStep 18 /Resources << /XObject"
              " << /X 6 0 R >> >>",
              "q /X Do Q"),
       Form("/BBox [0 0 18 18]", " ")}}},
    {"what a point lets through", {"1 0 0 rg q 50 50 m W n 0 0 99 99 re f Q 110 0 99 99 re f"}}};

void ExpectAsPoppler(const CZR_Path& file, std::string_view name, long most) {
  const ImportedPdf read(file);
  ASSERT_TRUE(read.group) << name;
  EXPECT_EQ(read.report.problem, TextId{}) << name;
  EXPECT_EQ(read.report.others, 0) << name;
  EXPECT_LE(CountDifferences(DrawFrom(*read.group), DrawByPoppler(file), {}, 40), most) << name;
}

std::string Describe(const CZR_VyrnObject& object) {
  std::string text(object.GetOwn(Attributes::Name));
  if (!object.IsGroup()) return text + (object.CanBeCut() ? "+" : "-");
  text += ZR_IsClipping(object) ? "[" : "(";
  for (const ObjectPtr& child : object.GetChildren()) text += Describe(*child);
  return text + ")";
}

}  // namespace

TEST(PdfImport, PagesLookAsPopplerDrawsThem) {
  using Pages = std::span<const std::pair<const char*, Page>>;
  for (const auto pages : {Pages(kPages), Pages(kColorPages)}) {
    for (auto [name, page] : pages) {
      page.content = kPaper + page.content;
      const CZR_Path file = Written("page.pdf", page.ToFile());
      ExpectAsPoppler(file, name, 300);
    }
  }
}

TEST(PdfImport, TurnedPagesStandAsViewersShowThem) {
  Page page = kPages[4].second;
  page.content = kPaper + page.content;
  const CZR_Path plain = Written("plain.pdf", page.ToFile()), turned = Scratch("turned.pdf");
  for (const char* option : {"--rotate=+90", "--rotate=+180", "--rotate=+270"}) {
    Call({"qpdf", option, plain.GetPath(), turned.GetPath()});
    ExpectAsPoppler(turned, option, 300);
  }
}

TEST(PdfImport, WordProcessorsShapesAreOneWithTheirLines) {
  const std::string heart = "99 9 m 9 120 l 6 160 60 170 99 150 c 140 170 190 160 189 120 c 99 9 l ";
  const ImportedPdf read(Page{"q 1 .4 .4 rg " + heart + "99 9 l h f* .75 0 0 RG q 1.4 w 1 j " + heart + "h S Q Q"});
  ASSERT_EQ(Leaves(read.group).size(), 1u);
  EXPECT_EQ(Leaves(read.group)[0]->GetOwn(Attributes::FillType), FillType::Color);
  EXPECT_EQ(Leaves(read.group)[0]->GetOwn(Attributes::StrokeType), StrokeType::Color);
}

TEST(PdfImport, AUnitMayBeLargerThanAPoint) {
  std::string file = Page{"0 0 72 36 re f"}.ToFile();
  file.replace(file.find("/MediaBox [0 0 216 216]"), 23, "/UserUnit 2.5          ");
  EXPECT_EQ(BoxOf(*ImportedPdf(Written("large.pdf", file)).group), "0,0 240,120");
}

TEST(PdfImport, LayersAndInksSayWhatAShapeIsFor) {
  const std::string inks = [] {
    std::string all = "/Properties << /L 6 0 R >> /ExtGState << /Soft << /BM /SoftLight >> >> /ColorSpace << ";
    for (const char* name : {"CREASE", "All", "None", "Black", "Cut#20contour"})
      all += fmt::format("/{0} [/Separation /{0} /DeviceCMYK 5 0 R] ", name);
    return all + ">>";
  }();
  const std::string page =
      "0 0 72 72 re f /OC /L BDC 0 0 9 9 re f /CREASE CS 1 SCN 9 9 m 99 9 l S /Black CS 1 SCN 0 1 m 9 1 l S EMC "
      "/All CS 1 SCN 0 0 m 9 0 l S /None CS 1 SCN 0 0 m 9 2 l S /None cs 1 scn 5 5 9 9 re f 0 g 0 G "
      "/Artifact << /Type /Page >> BDC 0 5 m 9 5 l S EMC /Artifact << /Type /Pagination >> BDC 0 5 m 9 5 l S EMC "
      "q /Soft gs 0 0 99 99 re f Q ";
  const auto describe = [&](const std::string& content) {
    const ImportedPdf read(Page{content,
                                inks,
                                {Stream("/FunctionType 4 /Domain [0 1] /Range [0 1 0 1 0 1 0 1]", "{ dup 0 exch 0 }"),
                                 "<< /Type /OCG /Name <FEFF0053006800F6006E> >>"}});
    std::string text;
    for (const CZR_VyrnObject* leaf : Leaves(read.group)) {
      const CutDrawType type = leaf->GetOwn(Attributes::CutDrawType);
      text += leaf->GetOwn(Attributes::Name) + (type == CutDrawType::Cut             ? "+ "
                                                : type == CutDrawType::PrintCutPrint ? "- "
                                                                                     : "! ");
    }
    return text + std::to_string(read.report.others);
  };
  EXPECT_EQ(describe(page), "+ Shön+ CREASE+ Shön+ - - + 1");
  EXPECT_EQ(describe(page + "/Cut#20contour CS 1 SCN 1 0 0 rg 3 3 50 50 re B"),
            "- Shön- CREASE! Shön- - - - - Cut contour! 1");
  EXPECT_EQ(describe("/Cut#20contour CS 0 SCN 0 0 m 9 0 l S /Cut#20contour cs 0 scn 0 0 9 9 re B"), "+ 0")
      << "without any tint, no line is printed, and no purpose is told";
  EXPECT_EQ(describe("/Cut#20contour CS 1 SCN 9 9 50 50 re S /CREASE CS 1 SCN [4] 0 d 9 9 m 59 9 l S"),
            "Cut contour! CREASE! 0")
      << "a fold in dashes is cut, not printed";
}

TEST(PdfImport, AWhiteSheetOfPaperStaysOutAndAWhiteCardIsACard) {
  const std::string card = " 1 1 1 rg 100 100 200 100 re f 1 0 0 rg 120 120 20 20 re f";
  const struct {
    const char *box, *content;
    bool isSheet;
  } cases[] = {{"[0 0 595.3 842]", "1 1 1 rg 0 0 595 842 re f", true},
               {"[0 0 792 612]", "q 0 0 792 612 re W n 1 g 0 0 792 612 re f Q", true},
               {"[0 0 595.3 842]", "1 .9 1 rg 0 0 595 842 re f", false},
               {"[0 0 595.3 842]", "1 1 1 rg 0 0 595 800 re f", false},
               {"[0 0 595.3 842]", "0 g 0 0 9 9 re f 1 g 0 0 595 842 re f", false},  // it hides something
               {"[0 0 400 300]", "1 g 0 0 400 300 re f", false}};
  for (const auto& [box, content, isSheet] : cases) {
    const ImportedPdf read(Page{.content = content + card, .box = box});
    EXPECT_EQ(read.report.hadSheet, isSheet) << box << content;
    EXPECT_EQ(ZR_DescribeImport(CZR_Path("flyer.pdf"), read.report), "") << "nothing is missing";
    EXPECT_EQ(ZR_NoteImport(read.report, {}, Unit::Inch).Contains("white paper"), isSheet);
    EXPECT_EQ(std::lround(read.group->GetBounds().Width() * kPointsPerUnit) == 200, isSheet) << content;
  }
}

// The command that the message names, as it stands there.
TEST(PdfImport, TextsThatGhostscriptHasOutlinedComeIn) {
  Page page{"BT /F 40 Tf 20 20 Td (iL) Tj ET 9 9 5 5 re f",
            "/Font << /F << /Type /Font /Subtype /Type1 /BaseFont /Helvetica >> >>"};
  const CZR_Path logo = Written("logo.pdf", page.ToFile());
  const ImportedPdf plain(logo);
  EXPECT_EQ(plain.report.texts, 1);
  const CZR_String told = ZR_DescribeImport(logo, plain.report);
  const std::string command = told.substr(std::min(told.find("gs -o "), told.size()));
  Call({"sh", "-c", "cd '" + logo.GetFolder().GetPath() + "' && " + command.substr(0, command.find('\n'))});
  const ImportedPdf outlined(Scratch("outlines.pdf"));
  EXPECT_EQ(outlined.report.texts, 0);
  EXPECT_EQ(Leaves(outlined.group).size(), 3u);
}

TEST(PdfImport, LayersThatAreOffStayOut) {
  const std::string box = " 20 20 40 40 re f ";
  Page page{"/OC /Off BDC" + box + "/Span BMC" + box + "EMC EMC /OC /On BDC" + box + "EMC /OC /All BDC" + box +
                "EMC /F Do" + box,
            "/Properties << /Off 5 0 R /On 6 0 R /All 7 0 R >> /XObject << /F 8 0 R >>",
            {"<< /Type /OCG /Name (Guides) >>", "<< /Type /OCG /Name (Art) >>",
             "<< /Type /OCMD /OCGs [5 0 R 6 0 R] /P /AllOn >>", Form("/BBox [0 0 99 99] /OC 5 0 R", box)}};
  std::string file = page.ToFile();
  const std::string catalog = "<< /Type /Catalog /Pages 2 0 R >>";
  const auto import = [&](std::string_view layers) {
    std::string changed = file;  // a new catalog behind the rest, which the trailer names
    const std::size_t start = changed.find("xref\n");
    changed.insert(start,
                   fmt::format("9 0 obj\n<< /Type /Catalog /Pages 2 0 R /OCProperties << /OCGs [5 0 R 6 0 R] /D << {} "
                               ">> >> >>\nendobj\n",
                               layers));
    const std::size_t table = changed.find("xref\n");
    changed.insert(changed.find("trailer"), fmt::format("9 1\n{:010} 00000 n \n", start));
    changed.replace(changed.find("/Size 9 /Root 1"), 15, "/Size 10 /Root 9");
    const std::size_t end = changed.rfind("startxref\n") + 10;
    changed.replace(end, changed.find('\n', end) - end, std::to_string(table));
    const ImportedPdf read(Written("layers.pdf", changed));
    return fmt::format("{} {}", read.group ? std::ssize(Leaves(read.group)) : 0,
                       fmt::join(read.report.hiddenLayers, ","));
  };
  EXPECT_EQ(import(""), "6 ");
  EXPECT_EQ(import("/OFF [5 0 R]"), "2 Guides");
  EXPECT_EQ(import("/BaseState /OFF /ON [5 0 R]"), "4 Art");
}

TEST(PdfImport, OnlyDecodeInvertsAPhotographInInks) {
  Call({"convert-im6", "-size", "64x64", "xc:white", "-fill", "black", "-draw", "rectangle 0,0 31,63", "-colorspace",
        "CMYK", Scratch("inks.jpg").GetPath()});
  for (const char* decode : {"", "/Decode [1 0 1 0 1 0 1 0]"}) {
    const Page page{
        kPaper + "180 0 0 180 9 9 cm /I Do",
        "/XObject << /I 5 0 R >>",
        {Stream(fmt::format("/Subtype /Image /Width 64 /Height 64 /BitsPerComponent 8 /ColorSpace /DeviceCMYK"
                            " /Filter /DCTDecode {}",
                            decode),
                ContentOf(Scratch("inks.jpg")))}};
    ExpectAsPoppler(Written("page.pdf", page.ToFile()), decode, 300);
  }
}

TEST(PdfImport, AJpegHasTheColorsThatThePageSays) {
  Call({"convert-im6", "-size", "64x64", "xc:rgb(0,255,0)", Scratch("green.jpg").GetPath()});
  const auto import = [](const char* space) {
    return ImportedPdf(
        Page{"72 0 0 72 0 0 cm /I Do",
             "/XObject << /I 5 0 R >>",
             {Stream(fmt::format("/Subtype /Image /Width 64 /Height 64 /BitsPerComponent 8 /ColorSpace {}"
                                 " /Filter /DCTDecode",
                                 space),
                     ContentOf(Scratch("green.jpg")))}});
  };
  const ImportedPdf inks = import("[/DeviceN [/Cyan /Magenta /Yellow] /DeviceCMYK null]");
  ASSERT_TRUE(inks.group);
  const CZR_Image pixels = ZR_AsImage(*inks.group->GetChild(0))->LoadImageFile().value();
  const std::uint8_t* const at = pixels.GetPixelAddress(32, 32);
  EXPECT_TRUE(at[0] > 200 && at[1] < 50) << "magenta";
  const ImportedPdf lab = import("[/Lab << /WhitePoint [.9505 1 1.089] >>]");
  EXPECT_FALSE(lab.group);
  EXPECT_EQ(lab.report.others, 1) << "it is told of";
}

// Ghostscript packs them as fax machines do, unless they are small.
TEST(PdfImport, PicturesOfOneBitAPixelArePackedInTheirOwnWay) {
  constexpr int kPixels = 512;
  std::string rows;
  for (int y = 0; y < kPixels; ++y)
    rows.append(std::size_t(y / 16), '\0').append(std::size_t(kPixels / 8 - y / 16), '\xFF');
  const std::string image = fmt::format("/Subtype /Image /Width {0} /Height {0} /BitsPerComponent 1", kPixels),
                    gray = image + " /ColorSpace /DeviceGray";
  const Page page{
      kPaper +
          "q 90 0 0 90 9 9 cm /Plain Do Q q 90 0 0 90 9 110 cm /Masked Do Q 0 0 1 rg q 90 0 0 90 110 9 cm /Stencil "
          "Do Q /Alpha gs 1 0 0 rg 110 110 90 90 re f",
      "/XObject << /Plain 5 0 R /Masked 6 0 R /Stencil 7 0 R >> /ExtGState << /Alpha << /SMask << /S /Alpha /G 8 0 R "
      ">> >> >>",
      {Stream(gray, rows), Stream(gray + " /Decode [1 0] /SMask 5 0 R", rows), Stream(image + " /ImageMask true", rows),
       Form("/BBox [0 0 216 216] /Group << /S /Transparency >> /Resources << /XObject << /M 6 0 R >> >>",
            "80 0 0 80 115 115 cm /M Do")}};
  const CZR_Path anew = Scratch("anew.pdf");
  Ghostscript({"-sDEVICE=pdfwrite", "-o", anew.GetPath(), Written("page.pdf", page.ToFile()).GetPath()});
  EXPECT_THAT(ContentOf(anew), testing::HasSubstr("/CCITTFaxDecode"));
  ExpectAsPoppler(anew, "one bit", 300);
}

TEST(PdfImport, ReadsWhatOtherProgramsWrite) {
  Call({"convert-im6", "-size", "96x64", "gradient:red-blue", Scratch("a.jpg").GetPath()});
  Call({"convert-im6", Scratch("a.jpg").GetPath(), "-alpha", "set", "-channel", "A", "-fx", "i/w", "-depth", "8",
        Scratch("a.png").GetPath()});
  const CZR_Path svg = Written("a.svg", Svg("<rect width='288' height='288' fill='#ffe'/>"
                                            "<clipPath id='c'><circle cx='90' cy='190' r='70'/></clipPath>"
                                            "<mask id='m'><circle cx='220' cy='200' r='50' fill='#aaa'/></mask>"
                                            "<rect y='150' width='200' height='99' fill='red' clip-path='url(#c)'/>"
                                            "<rect x='170' y='150' width='99' height='70' mask='url(#m)'/>"
                                            "<path d='M9 99h270' stroke='blue' stroke-width='8' opacity='.5'/>"
                                            "<image x='8' y='8' width='96' height='64' xlink:href='a.jpg'/>"
                                            "<image x='120' y='8' width='96' height='64' xlink:href='a.png'/>",
                                            "width='288' height='288'"));
  Call({"rsvg-convert", "-f", "pdf", "-o", Scratch("cairo.pdf").GetPath(), svg.GetPath()});
  Ghostscript({"-sDEVICE=pdfwrite", "-o", Scratch("gs.pdf").GetPath(), Scratch("cairo.pdf").GetPath()});
  for (const char* name : {"cairo.pdf", "gs.pdf"}) {
    ExpectAsPoppler(Scratch(name), name, 500);
    EXPECT_EQ(BoxOf(*ImportedPdf(Scratch(name)).group), "0,0 288,288");
  }
}

TEST(PdfImport, ReadsLongLzwStreamsAndProfiles) {
  std::string content = kPaper + "/Wide cs .4 .8 .2 scn ";
  for (int i = 0; i < 4000; ++i) content += fmt::format("{} {} 3 3 re f\n", i * 37 % 71 * 3, i * 11 % 67 * 3);
  const std::string plain = Written("plain", content).GetPath(), packed = Scratch("packed").GetPath();
  Ghostscript({"-dNODISPLAY", "-dNOSAFER", "-c",
               fmt::format("({}) (w) file dup /LZWEncode filter dup ({}) (r) file {} string readstring pop writestring "
                           "closefile closefile",
                           packed, plain, content.size())});
  const Page page{ContentOf(CZR_Path(packed)),
                  "/ColorSpace << /Wide [/ICCBased 5 0 R] >>",
                  {Stream("/N 3", ContentOf(CZR_Path("/usr/share/color/icc/ghostscript/a98.icc")))},
                  "/Filter /LZWDecode"};
  ExpectAsPoppler(Written("page.pdf", page.ToFile()), "LZW", 0);
}

TEST(PdfImport, TheFormOfTheFilePlaysNoPart) {
  const CZR_Path plain = Written("plain.pdf", kPages[2].second.ToFile()), changed = Scratch("changed.ai");
  const CZR_Image expected = DrawFrom(*ImportedPdf(plain).group);
  ZR_AddPdfFormats();
  ZR_AddPostscriptFormats();
  const auto expectSame = [&](std::string_view name) {
    const ObjectPtr group = ZR_FindImporter(changed)->make()->Import(changed, {});
    EXPECT_TRUE(group && DrawFrom(*group).GetPixels() == expected.GetPixels()) << name;
  };
  for (const char* options : {"--object-streams=generate", "--linearize", "--encrypt '' o 40 --",
                              "--encrypt '' o 128 --use-aes=n --", "--encrypt '' o 128 --use-aes=y --",
                              "--encrypt '' o 256 --", "--object-streams=generate --encrypt '' o 256 --"}) {
    Call({"sh", "-c",
          fmt::format("qpdf --allow-weak-crypto {} '{}' '{}'", options, plain.GetPath(), changed.GetPath())});
    expectSame(options);
  }
  const std::string before(1000, 'x');
  changed.WriteWholeFile(before + ContentOf(plain));
  expectSame("bytes before its start");
  std::string counted = before + ContentOf(plain);
  const std::size_t table = counted.rfind("xref\n", counted.rfind("startxref") - 1);
  for (std::size_t at = table; (at = counted.find(" 00000 n", at)) != counted.npos; ++at)
    counted.replace(at - 10, 10, fmt::format("{:010}", std::stoul(counted.substr(at - 10, 10)) + before.size()));
  counted.replace(counted.rfind("startxref") + 10, counted.npos, fmt::format("{}\n%%EOF\n", table));
  changed.WriteWholeFile(counted);
  expectSame("bytes before its start, which its table counts");
  std::string narrow = ContentOf(plain);
  for (std::size_t at = 0; (at = narrow.find(" n \n", at)) != narrow.npos;) narrow.erase(at + 2, 1);
  changed.WriteWholeFile(narrow);
  expectSame("entries of 19 bytes");
  std::string open = ContentOf(plain);
  open.replace(open.find("endobj"), 7, 7, ' ');
  changed.WriteWholeFile(open);
  expectSame("an object without its end");
}

TEST(PdfImport, ClipsAndMasksBecomeGroups) {
  const std::string box = " 20 20 40 40 re f ";
  const std::pair<std::string, const char*> cases[] = {
      {"0 0 216 216 re W n 0 0 216 216 re W n" + box, "(+)"},
      {"0 0 30 30 re W n" + box + "q 0 0 25 25 re W* n" + box + "Q" + box,
       "(<clipped 1>[+<clipped 2>[+<ClipPath>(clippath+))+<ClipPath>(clippath+)))"},
      {"0 0 m 99 0 l 99 99 l W n" + box, "(<clipped 1>[+<ClipPath>(clippath+)))"},
      {"0 0 30 30 re W S" + box, "(+<clipped 1>[+<ClipPath>(clippath-)))"},
      {"q /Alpha gs" + box + "Q" + box, "(<masked 1>[+<ClipMask>(--))+)"},
      {"/S sh 0 0 9 9 re n" + box, "(+)"}};
  for (const auto& [content, expected] : cases) {
    Page page = kPages[3].second;
    page.content = content;
    EXPECT_EQ(Describe(*ImportedPdf(page).group), std::string("page.pdf") + expected) << content;
  }
}

TEST(PdfImport, ImagesHaveTheirPixels) {
  const std::string rgb = "/ColorSpace /DeviceRGB", gray = "/ColorSpace /DeviceGray";
  const auto filtered = [&](std::string_view filter, std::string_view parameters, std::string_view hex) {
    return Stream(fmt::format("/Subtype /Image /Width 2 /Height 2 /BitsPerComponent 8 {} /Filter [/ASCIIHexDecode /{}]"
                              " /DecodeParms [null << {} >>]",
                              gray, filter, parameters),
                  hex);
  };
  const std::pair<std::string, const char*> cases[] = {
      {Image(2, 1, 8, rgb + "/SMask 6 0 R", "FF000000FF00"), "ff0000:40 00ff00:ff"},
      {Image(1, 1, 16, rgb + "/SMask 6 0 R", "80FF4000FF01"), "8040ff:40 8040ff:ff"},
      {Image(1, 2, 1, gray, "8000"), "ffffff 000000"},
      {Image(3, 1, 2, "/ColorSpace [/Indexed /DeviceRGB 1 <FEFF000000FF>]", "1C"), "feff00 0000ff 0000ff"},
      {Image(2, 1, 8, "/ColorSpace [/Separation /A /DeviceRGB " + kRamp + "]", "00FF"), "ff0000 0000ff"},
      {Image(1, 1, 8, "/ColorSpace /DeviceCMYK", "000000FF"), "231f20"},
      {Image(2, 1, 8, "/ColorSpace [/DeviceN [/Black /C=0#20M=100] /DeviceCMYK null]", "FF0000FF"), "231f20 ec008c"},
      {Image(1, 3, 8, gray, "1020"), "101010 202020 ffffff"},
      {filtered("RunLengthDecode", "", "FE100020"), "101010 101010 101010 202020"},
      {filtered("LZWDecode", "", "800B6050220C0C8501"), "2d2d2d 2d2d2d 2d2d2d 2d2d2d"},
      {filtered("FlateDecode", "/Predictor 15 /Columns 2", "7801010600F9FF031010041001"),
       "101010 181818 202020 212121"},
      {filtered("FlateDecode", "/Predictor 2 /Columns 2", "7801010400FBFF10F82001"), "101010 080808 202020 212121"}};
  for (const auto& [image, expected] : cases) {
    const ImportedPdf read(
        Page{"72 0 0 36 0 0 cm /I Do", "/XObject << /I 5 0 R >>", {image, Image(2, 1, 8, gray, "40FF")}});
    ASSERT_TRUE(read.group) << image;
    EXPECT_EQ(BoxOf(*read.group), "0,0 96,48");
    const CZR_Image pixels = ZR_AsImage(*read.group->GetChild(0))->LoadImageFile().value();
    std::vector<std::string> shown;
    for (long i = 0; i < pixels.GetWidth() * pixels.GetHeight(); ++i) {
      const std::uint8_t* const at = pixels.GetPixelAddress(i, 0);
      shown.push_back(fmt::format("{:02x}", fmt::join(at, at + 3, "")) +
                      (pixels.HasAlpha() ? fmt::format(":{:02x}", at[3]) : ""));
    }
    EXPECT_EQ(fmt::format("{}", fmt::join(shown, " ")), expected) << image;
    EXPECT_FALSE(ImportedPdf(Scratch("page.pdf"), ImportFlags::Preview).group);
  }
}

TEST(PdfImport, TellsOfTextThatWouldBeSeen) {
  const std::pair<const char*, long> cases[] = {{"(a\\)) Tj (b) Tj ET BT [( ) 9 (c)] TJ", 2},
                                                {"( \\040) Tj", 0},
                                                {"3 Tr (scanned) Tj", 0},
                                                {"/Named 9 Tf (AZ) Tj", 0},
                                                {"/Named 9 Tf ( ) '", 1},
                                                {"/Mapped 9 Tf <000300110006> Tj", 0},
                                                {"/Mapped 9 Tf <0012> Tj", 1},
                                                {"/Japan 9 Tf <0279> Tj", 0},
                                                {"/Japan 9 Tf <020e> Tj", 1}};
  for (const auto& [text, count] : cases) {
    const ImportedPdf read(
        Page{fmt::format("BT {} ET 0 0 9 9 re f", text),
             "/Font << /Named << /Subtype /Type1 /Encoding << /Differences [32 /a 65 /space 90 /space] >> >>"
             " /Mapped << /Subtype /Type0 /ToUnicode 5 0 R >> /Japan << /Subtype /Type0 /DescendantFonts"
             " [<< /CIDSystemInfo << /Registry (Adobe) /Ordering (Japan1) >> >>] >> >>",
             {Stream("",
                     "1 begincodespacerange <0000><FFFF> endcodespacerange 1 beginbfchar <0003> <0020> endbfchar "
                     "2 beginbfrange <0010> <0012> <001F> <0005> <0007> [<0061> <0020>] endbfrange")}});
    EXPECT_EQ(read.report.texts, count) << text;
  }
}

TEST(PdfImport, APageComesAsAPictureOfItsSize) {
  const ImportedPdf shapes(kPages[4].second), picture(kPages[4].second, ImportFlags::AsPicture);
  ASSERT_TRUE(picture.group && ZR_AsImage(*picture.group));
  EXPECT_EQ(BoxOf(*picture.group), BoxOf(*shapes.group));
  EXPECT_EQ(ZR_AsImage(*picture.group)->GetPicture()->GetWidth(), std::lround(214.0 / 72 * 300));
  EXPECT_LT(CountDifferences(DrawFrom(*picture.group), DrawFrom(*shapes.group)), 300);
}
