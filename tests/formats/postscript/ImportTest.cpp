#include "document/style/VyrnStrokePattern.h"
#include "draw/VyrnGradient.h"
#include "formats/base/Formats.h"
#include "formats/postscript/PostscriptFormats.h"
#include "raster/VyrnObjectImage.h"
#include "tests/formats/postscript/Programs.h"

namespace {

// A shape: its fill and stroke, and the nodes of each sub-path, with "z" if it is closed. An image: its pixels.
std::string Describe(const CZR_VyrnObject& object) {
  std::vector<std::string> parts;
  for (const ObjectPtr& child : object.GetChildren()) parts.push_back(Describe(*child));
  if (object.IsGroup())
    return fmt::format("{}({})", object.GetParent() ? object.GetOwn(Attributes::Name).c_str() : "",
                       fmt::join(parts, ", "));
  if (const CZR_VyrnObjectImage* const image = ZR_AsImage(object)) {
    const CZR_Image pixels = image->LoadImageFile().value();
    return fmt::format("image {:02x}", fmt::join(pixels.GetPixels(), ""));
  }
  const FillType fill = object.GetOwn(Attributes::FillType);
  if (fill == FillType::Color) parts.push_back(ZR_ColorToHexText(object.GetOwn(Attributes::FillColor).GetPacked()));
  if (fill == FillType::Gradient)
    parts.push_back(fmt::format("{} stops", object.GetOwn(Attributes::Gradient)->GetStops().size()));
  if (object.GetOwn(Attributes::StrokeType) != StrokeType::None)
    parts.push_back("line" + ZR_ColorToHexText(object.GetStrokeColor().value.GetPacked()));
  for (const auto& path : object.GetPathList().GetPaths())
    parts.push_back(fmt::format("{}{}", path->GetNodeCount(), path->IsClosed() ? "z" : ""));
  return fmt::format("{}", fmt::join(parts, " "));
}

std::string Describe(const Imported& imported) {
  const ImportReport& report = imported.report;
  return (imported.group ? Describe(*imported.group) : "nothing") +
         (report.problem == Text::kFileDamaged ? " damaged" : "") +
         (report.texts ? fmt::format(" texts {}", report.texts) : "") +
         (report.others ? fmt::format(" others {}", report.others) : "");
}

// Of what is painted, without what clips it.
CZR_DoubleRect GetInk(const ObjectPtr& group) {
  std::optional<CZR_DoubleRect> ink;
  for (const CZR_VyrnObject* leaf : Leaves(group)) {
    if (leaf->GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutPrint) continue;
    ink = ink.value_or(leaf->GetBounds());
    ink->Include(leaf->GetBounds());
  }
  return *ink;
}

}  // namespace

TEST(PostscriptImport, FilesHaveTheSizeAndTheLookThatGhostscriptGivesThem) {
  const CZR_Path cairo = Scratch("cairo.eps"), pdf = Scratch("a.pdf"), poppler = Scratch("poppler.eps");
  Call({"rsvg-convert", "-f", "eps", "-o", cairo.GetPath(), Fixture("shapes.svg").GetPath()});
  Call({"rsvg-convert", "-f", "pdf", "-o", pdf.GetPath(), Fixture("shapes.svg").GetPath()});
  Call({"pdftocairo", "-eps", pdf.GetPath(), poppler.GetPath()});
  const std::string logos = "/usr/share/tcltk/tk8.6/images/";
  for (const CZR_Path& file :
       {cairo, poppler, Fixture("drawn.eps"), CZR_Path(logos + "logo.eps"), CZR_Path(logos + "pwrdLogo.eps")}) {
    SCOPED_TRACE(file.GetPath());
    const Imported imported(ContentOf(file));
    ASSERT_TRUE(imported.group);
    EXPECT_EQ(imported.report.problem, TextId{});
    EXPECT_EQ(imported.report.others, 0);
    const CZR_DoubleRect expected = MeasureByGhostscript(file), ink = GetInk(imported.group);
    EXPECT_NEAR(ink.Width() * 0.75, expected.Width(), 0.25);
    EXPECT_NEAR(ink.Height() * 0.75, expected.Height(), 0.25);
    const CZR_Image ours = DrawFrom(*imported.group, {ink.left, ink.top}),
                    theirs = DrawByGhostscript(file, {expected.left, expected.bottom});
    EXPECT_LT(CountDifferences(ours, theirs, {}, kEdges), 300);  // it makes small letters bolder
  }
}

TEST(PostscriptImport, PrologsOfOtherConverters) {
  const CZR_Path pdf = Scratch("a.pdf"), eps = Scratch("a.eps");
  Call({"rsvg-convert", "-f", "pdf", "-o", pdf.GetPath(), Fixture("shapes.svg").GetPath()});
  const auto byPoppler = [&](const char* level) {
    Call({"pdftops", "-eps", level, pdf.GetPath(), eps.GetPath()});
    return Describe(Imported(ContentOf(eps)));
  };
  EXPECT_EQ(byPoppler("-level3"), byPoppler("-level2"));
  Call({"gs", "-q", "-sDEVICE=eps2write", "-o", eps.GetPath(), pdf.GetPath()});
  EXPECT_EQ(Imported(ContentOf(eps)).report.problem, Text::kIsOfGhostscript);
}

TEST(PostscriptImport, IllustratorFilesNeedNoProcsets) {
  const std::string plain = ContentOf(Fixture("layers.ai"));
  std::string returns = plain, header("\xC5\xD0\xD3\xC6\x1E\0\0\0", 8);
  std::ranges::replace(returns, '\n', '\r');
  const std::string unended = plain.substr(0, plain.find("%%Trailer"));
  header += {char(unended.size()), char(unended.size() >> 8)};
  header.resize(30);
  for (const std::string& file : {plain, returns, header + unended + "II*\x01>>(\xFF"}) {
    const Imported imported(file);
    ASSERT_EQ(Describe(imported), "(#00acef 4z 4z, #ff0000 line#7f7f7f 3z, line#0000ff 2)");
    EXPECT_EQ(imported.group->GetOwn(Attributes::Name), "drawing.eps");
    EXPECT_EQ(imported.group->GetBounds(), (CZR_DoubleRect{0, 0, 192, 96}));
    std::vector<Point> nodes;
    for (const auto* node : imported.group->GetChild(1)->GetPathList().GetPath(0)->GetPoints())
      nodes.push_back(node->position);
    EXPECT_EQ(nodes, (std::vector<Point>{
                         {96, 96}, {96, 96}, {120, 48}, {144, 96}, {168, 48}, {192, 96}, {192, 96}, {96, 96}}));
  }
}

TEST(PostscriptImport, ProgramsBecomeObjects) {
  const std::string start = "/t {newpath 0 0 moveto 9 0 lineto 9 9 lineto} def /box {0 0 9 9} def\n";
  const std::string ramp =
      "<< /ShadingType 2 /ColorSpace /DeviceGray /Coords [0 0 9 0] /Function << /FunctionType 2 /N 1 >> >> ";
  const std::string image = "<< /Width 2 /Height 1 /DataSource currentfile /ASCII85Decode filter ";
  const std::pair<std::string, std::string_view> cases[] = {
      // Shapes and clips
      {"t gsave fill grestore stroke", "(#000000 line#000000 3)"},
      {"t gsave fill grestore 5 5 moveto 6 6 lineto stroke", "(#000000 3z, line#000000 3 2)"},
      {"0 0 moveto 9 0 lineto gsave fill grestore stroke", "(line#000000 2)"},  // as plots have their ticks
      {"t fill box rectfill t stroke", "(#000000 3z, #000000 4z, line#000000 3)"},
      {"t stroke t fill", "(line#000000 3, #000000 3z)"},
      {"t closepath 0 0 moveto fill 5 5 moveto stroke t 0 0 lineto stroke", "(#000000 line#000000 3z)"},
      {"2 setlinewidth 0 0 moveto 9 0 lineto strokepath fill", "(#000000 4z)"},
      {"t B box rectstroke", "(#000000 line#000000 3, line#000000 4z)"},
      {"gsave t clip t fill t clip t fill grestore t fill t clip",
       "(<clipped>(#000000 3z, <clipped>(#000000 3z, <ClipMask>(#ffffff 3z)), <ClipMask>(#ffffff 3z)), #000000 3z)"},
      {"box rectclip t fill 0 0 5 5 rectclip t fill", "(#000000 3z, <clipped>(#000000 3z, <ClipMask>(#ffffff 4z)))"},
      {"t fill 1e9 1e9 scale t fill (a) show (b) Tx", "(#000000 3z) texts 2 others 1"},
      {"t clip", "nothing"},
      {"0 0 8.9 9 rectclip t fill 0 0 8 9 rectclip t fill",
       "(#000000 3z, <clipped>(#000000 3z, <ClipMask>(#ffffff 4z)))"},
      {"gsave clippath 6 0 moveto 9 0 lineto 9 3 lineto closepath eoclip t stroke grestore t fill",  // an arrow's line
       "(<clipped>(line#000000 3, <ClipMask>(#ffffff 4z 3z)), #000000 3z)"},
      {"t gsave clip fill grestore", "(<clipped>(#000000 3z, <ClipMask>(#ffffff 3z)))"},
      {"-999 -999 moveto 999 0 rlineto 0 1999 rlineto -999 0 rlineto closepath clip t fill",
       "(<clipped>(#000000 3z, <ClipMask>(#ffffff 4z)))"},
      {"-999 -999 moveto 1999 0 rlineto 0 1999 rlineto -1999 0 rlineto closepath clip t fill", "(#000000 3z)"},
      {"/F findfont dup maxlength dict begin {def} forall /FontName /G def currentdict end /G exch definefont pop t "
       "fill",
       "(#000000 3z)"},
      // Gradients
      {"<< /PatternType 2 /Shading " + ramp + ">> matrix makepattern setpattern t fill 1 setgray t fill",
       "(2 stops 3z, #ffffff 3z)"},
      {ramp + "dup shfill t clip shfill", "(2 stops 3z) others 1"},
      {"gsave t clip " + ramp + "shfill grestore t closepath stroke", "(2 stops line#000000 3z)"},
      {"1 0 0 setrgbcolor << /PatternType 2 /Shading " + ramp + ">> matrix makepattern setpattern t stroke",
       "(line#7f7f7f 3)"},
      {"/s " + ramp +
           "def s /ColorSpace [/Separation (Sea) /DeviceRGB {1 exch sub dup 1}] put << /PatternType 2 "
           "/Shading s >> matrix makepattern setpattern t stroke",
       "(line#8080ff 3)"},
      {"<< /PatternType 1 >> matrix makepattern setpattern t fill", "(#000000 3z) others 1"},
      // Images
      {"t fill /DeviceRGB setcolorspace " + image + ">> image rr<$!rr<~>", "(#000000 3z, image ff000000ff00)"},
      {"/DeviceRGB setcolorspace " + image + "/MultipleDataSources true >> image rr<$!rr<~>", "(image ff00ff000000)"},
      {"/DeviceCMYK setcolorspace " + image + ">> image z!!!$!~>", "(image ffffff231f20)"},
      {"/f currentfile /ASCII85Decode filter def << /Width 1 /Height 1 /DataSource f /FlateDecode filter >> image\n"
       "(>{~> f status {f flushfile} if t fill",
       "(#000000 3z) others 1"},
      {"<< /ImageType 3 /DataDict " + image + ">> >> image (>{~> t fill", "(#000000 3z) others 1"},
      {"/DeviceRGB setcolorspace << /ImageType 3 /InterleaveType 2 /DataDict << /Width 1 /Height 2 /DataSource "
       "<00ff000080ffffff> >> /MaskDict << /Width 1 /Height 2 /BitsPerComponent 1 >> >> image",
       "(image ff0000ffffffff00)"},
      {"1 1 8 matrix currentfile /ASCIIHexDecode filter image\nff>\nt fill", "(image ffffff, #000000 3z)"},
      {"/s 1 string def 1 2 8 matrix {currentfile s readstring pop} image\n({t fill",
       "(image 2828287b7b7b, #000000 3z)"},
      {"/s 3 string def 2 1 4 matrix {currentfile s readhexstring pop} false 3 colorimage f0 00 f0 t fill",
       "(image ff000000ff00, #000000 3z)"},
      {"1 1 8 matrix <ff> <00> <ff> true 3 colorimage", "(image ff00ff)"},
      {"[/Indexed /DeviceRGB 1 <00ff000000ff>] setcolorspace << /Width 2 /Height 1 /BitsPerComponent 1 /DataSource "
       "<40> "
       ">> image",
       "(image 00ff000000ff)"},
      {"/DeviceRGB setcolorspace << /Width 1 /Height 1 /Decode [1 0 1 0 1 0] /DataSource <ff00ff> >> image",
       "(image 00ff00)"},
      {"1 0 0 setrgbcolor 2 1 true matrix <40> imagemask", "(image ffffff00ff0000ff)"},
      // Colours
      {"[/Separation (Sea) /DeviceRGB {1 exch sub dup 1}] setcolorspace t fill 0 setcolor t fill t stroke",
       "(#0000ff 3z, #ffffff 3z)"},
      {"[/DeviceN [/Sea /Sun] [/Separation /All /DeviceGray {1 exch sub}] {pop}] setcolorspace 1 0 setcolor t fill",
       "(#000000 3z)"},
      {"[/Separation /None /DeviceGray {}] setcolorspace t fill 1 setgray t fill", "(#ffffff 3z)"},
      {"[/Indexed /DeviceRGB 1 <00ff000000ff>] setcolorspace 1 setcolor t fill", "(#0000ff 3z)"},
      {"[/CIEBasedABC << /WhitePoint [0.9 1 1.1] /MatrixLMN [0.9 0 0 0 1 0 0 0 1.1] >>] setcolorspace "
       "0 0 0 setcolor t fill [/CIEBasedA << /WhitePoint [0.9 1 1.1] /MatrixA [0.9 1 1.1] >>] setcolorspace "
       "1.01 setcolor t fill",
       "(#000000 3z, #ffffff 3z)"},
      {"1 0 0 0 (Sea) 0.5 x t f", "(#7fd5f7 3z)"},
      {"<< /W 2 /H 2 /DataSource {currentfile 2 string readstring pop} >>\n%%BeginBinary: "
       "1\r\nimg\r\n\r\n\x01\x02\n%%EndBinary",
       "(image 0d0d0d0a0a0a010101020202)"},
      {"/DeviceRGB setcolorspace userdict /Adobe_AGM_Image << /AGMIMG_fl currentfile /ASCII85Decode filter >> put\n"
       "<< /W 2 /H 1 >>\n%%BeginBinary: 1\nimg\nrr<$!rr<~>\n%%EndBinary",
       "(image ff00ff000000)"},
      {"<< /W 9 /H 1 /BitsPerComponent 1 /DataSource {currentfile 2 string readstring pop} >>\n%%BeginBinary: "
       "1\nimg\nU\x80\n%%EndBinary",
       "(image 000000ffffff000000ffffff000000ffffff000000ffffffffffff)"},
      {"<< /W 2 /H 1 /BitsPerComponent 16 /DataSource {currentfile 4 string readstring pop} >>\n%%BeginBinary: "
       "1\nimg\n0a@b\n%%EndBinary",
       "(image 303030404040)"},
      {"<< /W 1 /H 1 /DataSource {} >>\n%%BeginBinary: 1\nimg\nab\n%%EndBinary\n%AI5_BeginRaster\n(\n%AI5_EndRaster",
       "nothing others 2"},
      // Structure
      {"currentfile /ASCIIHexDecode filter cvx exec\n742066696c6c>\nt stroke", "(#000000 line#000000 3)"},
      {"%%BeginProlog\n%%BeginResource: a\n/a load /mo {} def\n%%EndResource\n%%EndProlog\n%%BeginSetup\nt "
       "fill\n%%EndSetup\n"
       "1 0 0 rgb 0 0 mo 9 0 li 9 9 5 9 0 9 cv cp ef",
       "(#ff0000 3z)"},
      {"%%BeginProlog\n/a load\n%%EndProlog\nt fill", "nothing damaged"},
      {"%%Page: 1 1\nt fill /a load t fill", "(#000000 3z) damaged"},
      {"%%Page: 1 1\n%%BeginDocument: a\n%%Page: 1 1\nt fill\n%%Trailer\n%%EOF\n%%EndDocument\nt stroke\n%%Trailer\nt "
       "fill",
       "(#000000 line#000000 3)"},
      {"%%LanguageLevel: 1\nlanguagelevel 3 eq {t fill} if", "(#000000 3z)"},
      {"%%Page: 1 1\nsave t fill restore", "(#000000 3z)"},
  };
  for (const auto& [body, expected] : cases) EXPECT_EQ(Describe(Imported(Eps(start + body))), expected) << body;
  EXPECT_TRUE(Imported(Eps("%%LanguageLevel: 2\n0 0 languagelevel 2 eq {9 9 rectfill} if")).group);
}

TEST(PostscriptImport, LinesKeepTheirStyle) {
  const Imported imported(
      Eps("2 2 scale 3 setlinewidth 1 setlinecap 2 setlinejoin 4 setmiterlimit [6 3] 0 setdash 0 0 moveto 9 9 lineto "
          "stroke"));
  const CZR_VyrnObject& line = *imported.group->GetChild(0);
  EXPECT_DOUBLE_EQ(line.GetOwn(Attributes::StrokeWidth), 8);
  EXPECT_EQ(line.GetOwn(Attributes::StrokeCap), StrokeCap::Round);
  EXPECT_EQ(line.GetOwn(Attributes::StrokeJoin), StrokeJoin::Bevel);
  EXPECT_EQ(line.GetOwn(Attributes::StrokeMiter), 4);
  EXPECT_THAT(line.GetOwn(Attributes::DashPattern)->GetLengths(), testing::ElementsAre(16, 8));
}

TEST(PostscriptImport, WhatLiesOutsideTheBoundingBoxStaysOut) {
  const std::string body = "%%EndComments\n0 0 30 20 rectfill 0 -9 1 3 rectfill 10 10 20 9 rectfill\n";
  const auto import = [&](std::string_view box, std::string_view end) {
    return Describe(Imported(fmt::format("%!PS-Adobe-3.0 EPSF-3.0\n%%BoundingBox: {}\n{}{}", box, body, end)));
  };
  EXPECT_EQ(import("0 0 30 20", "%%EOF"), "(#000000 4z, #000000 4z) others 1");
  EXPECT_EQ(import("(atend)", "%%Trailer\n%%BoundingBox: 0 0 29 20\n"), "(#000000 4z, #000000 4z) others 1");
  EXPECT_EQ(import("0 0 20 20", "%%EOF"), "(<clipped>(#000000 4z, #000000 4z, <ClipMask>(#ffffff 4z))) others 1");
  EXPECT_EQ(import("90 90 99 99", "%%EOF"), "(#000000 4z, #000000 4z, #000000 4z)");
  EXPECT_EQ(import("10 0 1e9 1e9", "%%EOF"), "(#000000 4z, #000000 4z) others 1") << "larger than any page";
  EXPECT_EQ(import("0 0 30 20", "0 0 moveto 0 20 lineto stroke"), "(#000000 4z, #000000 4z, line#000000 2) others 1")
      << "a line on its edge";
  const Imported drawing(Eps("-999 0 1999 999 rectclip 0 -9 72 81 rectfill"));
  EXPECT_EQ(drawing.group->GetChild(0)->GetChildren().back()->GetBounds().Width(), 96) << "the paper's size counts";
}

TEST(PostscriptImport, WhatIsNoPostscriptGoesToTheReaderOfPdf) {
  ZR_AddPostscriptFormats();
  const auto import = [](std::string_view name, std::string_view content) {
    const CZR_Path file = Written(name, content);
    const auto importer = ZR_FindImporter(file)->make();
    return importer->Import(file, ImportFlags::None) ? TextId{} : importer->m_report.problem;
  };
  const std::string pdf = "%PDF-1.5\n" + Eps("0 0 9 9 rectfill");
  EXPECT_EQ(import("a.ai", pdf), Text::kIsPdf);
  ZR_Importers()["pdf"] = ZR_ImporterOf([](auto&&...) { return std::make_unique<CZR_VyrnObject>(); });
  EXPECT_EQ(import("a.eps", pdf), TextId{});
  EXPECT_EQ(import("a.ai", Eps("")), TextId{});
  EXPECT_EQ(import("a.eps", Eps("")), Text::kNothingToImport);
  EXPECT_EQ(import("a.eps", "%!PS\n0 0 9 9 rectfill"), Text::kNotPostScript);
}
