// What is written is judged by qpdf, poppler and Ghostscript.
#include "document/objects/ObjectCollect.h"
#include "formats/pdf/VyrnObjectExporterPdf.h"
#include "raster/codecs/ImageFormats.h"
#include "tests/core/Outside.h"
#include "tests/formats/pdf/Pages.h"
#include "tests/formats/svg/Stripes.h"

namespace {

using testing::HasSubstr;
using testing::Not;

CZR_Image Load(const CZR_Path& picture) { return ZR_DecodeImage(picture.ReadWholeFile().value()).value(); }

CZR_Image Render(const CZR_Path& pdf) {
  Call({"qpdf", "--check", pdf.GetPath()});
  return DrawByPoppler(pdf);
}

void CallGhostscript(const CZR_Path& pdf, const std::string& device, const CZR_Path& to) {
  Call({"gs", "-q", "-dPDFSTOPONERROR", "-r96", "-dGraphicsAlphaBits=4", "-sDEVICE=" + device, "-o", to.GetPath(),
        pdf.GetPath()});
}

class PdfExport : public ExportedPage {
 protected:
  void Lay(const std::string& body) {
    page.RemoveAllObjects();
    page.AddObject(Read(body));
  }
  CZR_VyrnObject& Leaf(std::size_t index) { return *Leaves(page.GetRoot().GetChildren()[0]).at(index); }
  std::string Export(CZR_VyrnExportOptions options = {}) {
    EXPECT_TRUE(CZR_VyrnObjectExporterPdf().Export(page, file, options));
    return ContentOf(file);
  }

  const CZR_Path file = Scratch("design.pdf");
};

constexpr std::string_view kRamp = "<stop offset='.2' stop-color='red'/><stop offset='.5' stop-color='lime'/>";
const std::string kGradients = fmt::format(
    "<linearGradient id='l' x2='.8' y2='.4'>{0}<stop offset='.8' stop-color='blue'/></linearGradient>"
    "<radialGradient id='r' fx='.3'>{0}<stop offset='1' stop-color='blue' stop-opacity='0'/></radialGradient>"
    "<rect y='200' width='288' height='30'/>"
    "<rect x='10' y='10' width='200' height='120' fill='url(#l)' stroke='black' stroke-width='6'/>"
    "<circle cx='150' cy='200' r='80' fill='url(#r)' fill-opacity='.7'/>",
    kRamp);
const std::string kClips =
    "<clipPath id='a'><circle cx='90' cy='90' r='80'/></clipPath>"
    "<clipPath id='b'><rect width='100' height='280'/><circle cx='110' cy='200' r='70'/></clipPath>"
    "<mask id='m'><rect y='150' width='288' height='99' fill='#888'/><circle cx='99' cy='199' r='30' "
    "fill='white'/></mask>"
    "<g clip-path='url(#b)'><rect x='20' y='20' width='250' height='110' fill='red' clip-path='url(#a)'/>"
    "<g mask='url(#m)'><rect x='20' y='140' width='250' height='130' fill='blue'/></g></g>"
    "<rect x='220' y='220' width='50' height='50' fill='green'/>";

}  // namespace

TEST_F(PdfExport, LooksLikeThePage) {
  const std::pair<const char*, std::string> cases[] = {
      {"strokes",
       "<path d='M20 20h200v200h-200zM60 60h99v99h-99z' fill-rule='evenodd' fill='gold' stroke='red' stroke-width='8'/>"
       "<circle cx='200' cy='200' r='70' fill='blue' fill-opacity='.5'/>"
       "<path d='M10 260C90 160 190 360 280 260' fill='none' stroke='black' stroke-width='6' stroke-dasharray='20 "
       "9'/>"},
      {"gradients", kGradients},
      {"clips", kClips},
      {"pictures", "<rect y='30' width='288' height='20'/>" +
                       ImageOf("a.png", {"-alpha", "set", "-channel", "A", "-fx", "i/w"}, "x='10' y='10'") +
                       ImageOf("b.jpg", {}, "transform='translate(180 60) rotate(30)' opacity='.6'") +
                       ImageOf("c.jpg", {"-colorspace", "Gray"}, "x='10' y='100'") +
                       ImageOf("d.jpg", {"-colorspace", "CMYK"}, "x='10' y='200'")}};
  for (const auto& [name, body] : cases) {
    Lay(body);
    Export();
    const CZR_Image expected = Draw(), rendered = Render(file);
    EXPECT_EQ(rendered.GetRect(), expected.GetRect()) << name;
    EXPECT_LT(CountDifferences(rendered, expected), 150) << name;
    CallGhostscript(file, "png16m", Scratch("gs.png"));
    EXPECT_LT(CountDifferences(Load(Scratch("gs.png")), expected), 1500) << name;  // its edges are fatter

    Lay("<rect width='288' height='288' fill='white'/>" + body);
    Export();
    EXPECT_LT(CountDifferences(DrawFrom(*ImportedPdf(file).group), Draw()), 150) << name << ", read again";
  }
  EXPECT_THAT(Export(), HasSubstr(ZR_AsText(Scratch("b.jpg").ReadWholeFile().value()))) << "not as it is";
}

TEST_F(PdfExport, OutlinesComeBackAsTheyWere) {
  Lay("<path d='M0 0L201.2345 3.3333C250 90.7 99.99 270.1 7.77 150.5zM50 50h30.03v40.04z' fill='#0181fe'/>"
      "<path d='M10 260C90 160 190 360 280 260' fill='none' stroke='black' stroke-width='2.5' stroke-dasharray='7.5 "
      "3'/>");
  Export();
  const ImportedPdf read(file);
  const auto list = [](const CZR_VyrnObject& shape) {
    std::vector<double> numbers;
    for (const auto& path : shape.GetPathList().GetPaths()) {
      for (const auto [start, first, second, end] : path->GetSegments()) {
        for (const auto* const node : {start, first, second, end}) {
          if (node) numbers.insert(numbers.end(), {node->position.x, node->position.y});
        }
      }
      numbers.push_back(path->IsClosed());
    }
    return numbers;
  };
  ASSERT_EQ(Leaves(read.group).size(), 2);
  for (const std::size_t i : {0, 1}) {
    EXPECT_THAT(list(*Leaves(read.group)[i]), testing::Pointwise(testing::DoubleNear(0.001), list(Leaf(i))));
  }
  EXPECT_EQ(Leaves(read.group)[0]->GetFillColor().value.GetPacked(), Leaf(0).GetFillColor().value.GetPacked());
}

// Viewers need time for all of a mask's area.
TEST_F(PdfExport, MasksAreAsLargeAsWhatTheyHide) {
  const std::string fading =
      "<linearGradient id='g'><stop stop-color='red'/><stop offset='1' stop-opacity='0'/>"
      "</linearGradient>";
  Lay(fading +
      "<rect x='20' y='30' width='40' height='50' fill='url(#g)'/>"
      "<rect x='-90' y='30' width='40' height='50' fill='url(#g)'/>");
  const std::string written = Export();
  EXPECT_THAT(written, HasSubstr("/BBox [ 0 0 50 60 ]"));
  EXPECT_EQ(written.find("/SMask", written.find("/SMask") + 1), written.npos) << "what lies off the sheet is there";
}

TEST_F(PdfExport, APatternFillsItsShape) {
  Lay("<circle cx='140' cy='140' r='120' stroke='red' stroke-width='4'/>");
  Leaf(0).SetFillType(FillType::Pattern);
  Leaf(0).SetPatternFill(std::make_shared<Stripes>());
  Export();
  EXPECT_LT(CountDifferences(Render(file), Draw()), 150);
}

TEST_F(PdfExport, CutLinesAreAloneOnTheirPlate) {
  const std::string line = "<circle cx='140' cy='140' r='120' stroke='black' stroke-width='4' fill='none'/>";
  Lay(line);
  const CZR_Image alone = Draw();
  Lay("<rect x='99' y='99' width='80' height='80' fill='magenta' stroke='blue'/>" + line);
  Leaf(1).SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutCut);
  EXPECT_THAT(Export(), Not(HasSubstr("CutContour")));

  Leaf(1).SetFillType(FillType::Color);
  Leaf(1).SetStrokeType(StrokeType::None);
  Export({.m_bCutContour = true});
  CallGhostscript(file, "tiffsep", Scratch("plate.tif"));
  EXPECT_LT(CountDifferences(Load(Scratch("plate(CutContour).tif")), alone), 600);
  EXPECT_EQ(ZR_RGBA(*Render(file).GetPixel(60, 140)).green, 255) << "it is filled";
}

TEST_F(PdfExport, TheSpotColorHasAllThatIsCutThroughAndNothingElse) {
  Lay("<rect id='tag' width='99' height='99' fill='red'/><rect id='name' x='9' y='9' width='50' height='9'/>"
      "<path id='fold' d='M0 150H99' stroke='green' stroke-dasharray='6'/><path id='slit' d='M0 180H99' stroke='blue'/>"
      "<path id='pen' d='M0 200H99' stroke='black'/>");
  const ObjectPtr mark = Read("<path d='M0 280H9' stroke='black'/>");
  Leaf(4).SetOwn(Attributes::CutDrawType, CutDrawType::Draw);
  CZR_VyrnObject& hidden = *page.AddObject(Read("<path d='M0 0H9' stroke='red'/>"));
  Leaves(page.GetRoot().GetChildren()[1])[0]->SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutCut);
  hidden.SetOwn(Attributes::Visible, false);
  const auto describe = [&](const CZR_VyrnExportOptions& options) {
    Export(options);
    std::string text;
    const ObjectPtr back = ImportedPdf(file).group;
    for (const CZR_VyrnObject* leaf : Leaves(back)) {
      const CutDrawType type = leaf->GetOwn(Attributes::CutDrawType);
      text += ZR_ColorToHexText(
                  (ZR_HasVisibleFill(*leaf) ? leaf->GetFillColor() : leaf->GetStrokeColor()).value.GetPacked()) +
              (type == CutDrawType::PrintCutCut ? "! "
               : type == CutDrawType::Cut       ? "+ "
                                                : "- ");
    }
    return text;
  };
  EXPECT_EQ(describe({.m_bCutContour = true}), "#ff0000- #ec008c! #000000- #ec008c! #00adef! #ec008c! #000000- ");
  EXPECT_EQ(describe({.m_bCutContour = true, .m_regMarks = {mark->GetChild(0)}}),
            "#ff0000- #ec008c! #000000- #ec008c! #00adef! #ec008c! #000000- #000000- ");
  Leaf(0).SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutCut);
  EXPECT_EQ(describe({.m_bCutContour = true}), "#ec008c! #000000- #00adef! #0000ff- #000000- ")
      << "others are cut where no line is set to be cut of the print";
  EXPECT_EQ(describe({.m_regMarks = {mark->GetChild(0)}}), "#000000+ #008000+ #0000ff+ #000000+ #000000- ")
      << "cut lines are not printed";
  Leaf(3).SetName("<Weeding>");
  EXPECT_EQ(describe({}), "#ff0000+ #000000+ #008000+ #000000+ ");
  EXPECT_EQ(describe({.m_bCutContour = true}), "#ec008c! #000000- #00adef! #ec008c! #000000- ");
}

// The print shop's knife would cut the box apart.
TEST_F(PdfExport, FoldsAndPerforationsHaveInksOfTheirOwn) {
  Lay("<g fill='none' stroke='blue'><path id='box' d='M9 9H199V99H9Z'/><path id='Crease' d='M99 9V99'/>"
      "<path id='tear' d='M9 50H99' stroke-dasharray='6'/></g>");
  for (std::size_t i = 0; i < 3; ++i) Leaf(i).SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutCut);
  const ObjectPtr mark = Read("<path d='M0 280H9' stroke='black'/>");
  Export({.m_bCutContour = true, .m_regMarks = {mark->GetChild(0)}});
  const ObjectPtr back = ImportedPdf(file).group;
  std::string text;
  for (const CZR_VyrnObject* leaf : Leaves(back)) {
    text += leaf->GetOwn(Attributes::Name) + (leaf->GetOwn(Attributes::DashPattern) ? " in dashes" : "") +
            (leaf->GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut ? ", " : " printed, ");
  }
  EXPECT_EQ(text, "CutContour, Crease, Perforation in dashes,  printed, ");
}

TEST_F(PdfExport, TilesShowTheirPartOfThePage) {
  page.tiling = {.columns = {.overlaps = true, .overlap = 0.25},
                 .tiles = {{{0, 0, 100, 232}}, {{100, 0, 232, 232}}, {{0, 232, 288, 288}}}};
  for (const std::string& body : {kGradients, kClips}) {
    Lay(body);
    Leaf(1).SetStrokeType(StrokeType::None);  // it would follow the tile's edge
    Export({.m_bTiles = true});
    for (int i = 0; const char* name : {"design.pdf", "design_T02.pdf", "design_T03.pdf"}) {
      const CZR_Rect area = page.tiling.GetCutRect(page.tiling.tiles[i++]);
      const CZR_Image tile = Render(Scratch(name));
      EXPECT_EQ(tile.GetRect(), (CZR_Rect{0, 0, area.Width(), area.Height()}));
      EXPECT_LT(CountDifferences(tile, Draw(), {area.left, area.top}), 100) << name;
    }
  }
}

TEST_F(PdfExport, TheFlatFormFillsAllAndHasNoPictures) {
  const std::string dashes = "<path d='M10 260h270' stroke='black' stroke-width='6' stroke-dasharray='20 9'/>";
  Lay("<circle cx='99' cy='99' r='80' fill='red'/>" + dashes);
  const CZR_Image expected = Draw();
  Lay("<circle cx='99' cy='99' r='80' fill='red'/>" + dashes + ImageOf("a.png", {}, "x='180'"));
  Leaf(0).SetFillType(FillType::None);
  Export({.m_bFixedOutput = true});
  EXPECT_LT(CountDifferences(Render(file), expected), 100);
}

TEST_F(PdfExport, SaysWhenTheFileCannotBeWritten) {
  Lay(kClips);
  CZR_VyrnExportOptions options;
  for (const char* name : {"/dev/null/design.pdf", "/proc/design.pdf"}) {
    EXPECT_FALSE(CZR_VyrnObjectExporterPdf().Export(page, CZR_Path(name), options)) << name;
  }
}
