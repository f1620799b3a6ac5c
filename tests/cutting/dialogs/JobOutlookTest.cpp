// What the windows before a cut say of a job.
#include "cutting/dialogs/cut/JobOutlook.h"

#include "document/cut/Doubts.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/VyrnObjectGroupPath.h"
#include "document/style/VyrnStrokePattern.h"
#include "draw/VyrnGradient.h"
#include "raster/VyrnObjectImage.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/cutting/dialogs/Workspace.h"
#include "tests/document/objects/Objects.h"
#include "tests/text/Letters.h"

namespace {

struct Shop : Workshop {
  explicit Shop(const char* brand) : Workshop(BrandNamed(brand), SIZE_MAX, false) {}

  CZR_VyrnObject& AddLine(Point from, Point to) {
    CZR_VyrnObject& line = Add({{from, to}}, PathEnd::Open);
    line.SetFillType(FillType::None);
    return line;
  }
  CZR_VyrnObject& AddText(std::string_view text, Point at) {
    CZR_VyrnObject& object = *page.AddObject(ZR_MakeText(text, {.font = InstalledFont()}, TextKind::Straight));
    object.SetPosition(at.x, at.y);
    return object;
  }
  void AddTextWithoutRoom() {
    CZR_VyrnObject& group = *page.AddObject(std::make_unique<CZR_VyrnObjectGroupPath>());
    group.AddChild(Line(2, 2, 2.01, 2));
    ZR_AsTextObject(group.AddChild(ZR_MakeText("Ann", {.font = InstalledFont()}, TextKind::OnPath)))->Layout();
  }
  void DrawPrintedCards() {
    session.jobs.plan.isPrinted = true;
    const auto dashes = std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{6, 6});
    for (const double y : {1., 5.}) {
      Add({{{1, y}, {5, y}, {5, y + 3}, {1, y + 3}}}).SetFillColor({200, 0, 0});
      CZR_VyrnObject& fold = AddLine({1, y + 1.5}, {5, y + 1.5});
      fold.SetDashPattern(dashes);
      fold.SetFillType(FillType::Color);  // as the pen gives it
    }
    CZR_VyrnObject& border = Add({Square(2, 1.2, 1)});
    border.SetFillType(FillType::None);
    border.SetDashPattern(dashes);
  }
  void DrawPrintedTag() {
    session.jobs.plan.isPrinted = true;
    Add({Square(1, 1, 4)}).SetFillColor({0, 0, 200});
    Add({Square(2, 1.2, 0.5)}).SetFillColor({255, 255, 255});
    Add({Square(2, 3, 1)}).SetFillColor({255, 255, 255});
    AddText("Ann", {2.1, 3.2});
    AddLine({1, 2}, {5, 2}).SetFillType(FillType::Color);  // as the pen gives it
  }
  void DrawSignWithoutWhite() {
    Add({Square(1, 1, 4)}).SetFillColor({200, 0, 0});
    for (const Polyline& white : {Square(2, 2, 1), Square(3.2, 2, 1), Square(6, 1, 1)})
      Add({white}).SetFillColor({255, 255, 255});
    session.jobs.plan.colors = {{.name = "#FFFFFF", .isCut = false}};
    session.jobs.plan.jobs.byColor = true;
  }
  void DrawStampCard() {
    session.jobs.plan.isPrinted = true;
    for (const Polyline& outline : {Square(1, 1, 4), Square(2, 2, 0.5), Square(3, 2, 0.5)})
      Add({outline}).SetFillType(FillType::None);
  }
  void SetMat(Point size, DocumentMat::Orientation orientation) {
    DocumentMat mat;
    mat.SetMatSize(size);
    mat.SetOrientation(orientation);
    document.SetMat(mat);
    document.UpdateUsableArea();
  }
  void SetCopies(long columns) {
    session.jobs.offersCopies = true;
    session.jobs.plan.copies = {.isOn = true, .columns = columns, .spacing = {0.1, 0.1}};
  }
  JobOutlook Look() {
    session.jobs.PrepareFromDocument(page);
    session.SetSheet(sheet);
    session.BuildJobs(session.jobs.plan.jobs);
    return ZR_FindOutlook(session, ZR_FindPieces(session.jobs, session.cutter));
  }

  SheetPtr sheet{};  // that Print and Cut cuts

  Workspace workspace{document};
  CutSession session{workspace, document, cutter};
};

// What spoils the job is in capitals here.
std::string Tell(const JobOutlook& outlook) {
  std::string line;
  for (const OutlookPart& part : outlook.parts)
    line += std::string(line.empty() ? "" : " · ") + (part.spoilsJob ? "! " : "") + part.text;
  return line;
}

struct Case {
  const char* name;
  const char* cutter;
  std::function<void(Shop&)> draw;
  const char* line;
};

const Case kCases[] = {
    {"tags with a hole, names set to Draw", "silhouette_cameo3",
     [](Shop& shop) {
       shop.settings.GetTool(0).drawsFirst = false;
       for (const double y : {1., 4.}) {
         shop.Add({Square(1, y, 2)}), shop.Add({Square(1.2, y + 0.2, 0.3)});
         shop.AddText("Anna", {1.6, y + 1}).SetCutDrawType(CutDrawType::Draw);
       }
     },
     "! 2 texts left out: set to Draw · 2 in across the cutter × 5 in along · 2 pieces, 2 holes · not mirrored"},
    {"cards to be cut, in two holders with pens", "silhouette_cameo3",
     [](Shop& shop) {
       for (const long slot : {0, 1}) {
         shop.settings.SetToolKind(slot, ToolKind::Draw);
         shop.Add({Square(1, 1 + 3. * double(slot), 2)}).SetTool(slot);
       }
       shop.Add({Square(5, 1, 2)}).SetCutDrawType(CutDrawType::Draw);
     },
     "! 1 shape left out: tool 1 only draws · ! 1 shape left out: tool 2 only draws · 2 in across the "
     "cutter × 2 in along · 1 shape drawn · not mirrored"},
    {"a ring with a loose middle, and a dot in the corner of an L's box", "silhouette_cameo3",
     [](Shop& shop) {
       for (const Polyline& outline :
            {Square(4, 1, 2), Square(4.5, 1.5, 1), Square(4.8, 1.8, 0.3),
             Polyline{{1, 5}, {1.3, 5}, {1.3, 7}, {3, 7}, {3, 7.3}, {1, 7.3}}, Square(2, 5.5, 0.3)})
         shop.Add({outline}).SetFillType(FillType::None);
     },
     "5 in across the cutter × 6.30 in along · 3 pieces, 1 hole, 1 loose middle · not mirrored"},
    {"a sail in two tiles", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 4)});
       shop.session.jobs.plan.inTiles = true;
       shop.page.tiling.tiles = {{.area = {0, 0, 288, 480}}, {.area = {288, 0, 576, 480}}};
     },
     "2 tiles, together 4 × 4 in · 1 piece · not mirrored"},
    {"cards whose lines are all drawn", "silhouette_cameo3",
     [](Shop& shop) {
       shop.settings.GetTool(0).drawsFirst = false;
       shop.Add({Square(1, 1, 2)}).SetCutDrawType(CutDrawType::Draw);
     },
     "! There is nothing to cut: all lines are set to Draw."},
    {"a card whose lines are all cut, for a pen", "silhouette_portrait",
     [](Shop& shop) {
       shop.settings.GetTool(0).holder = ToolKind::Draw;
       shop.Add({Square(1, 1, 2)});
     },
     "! There is nothing to draw: all lines are set to Cut. Choose “Cut line: Draw” in the Style panel for some of "
     "them, or “All lines” under Lines."},
    {"a box with folds for the second tool, one of them dashed", "silhouette_cameo3",
     [](Shop& shop) {
       shop.settings.GetTool(1).holder = ToolKind::Cut;
       shop.Add({Square(1, 1, 4)});
       for (const double x : {2., 4.}) shop.AddLine({x, 1}, {x, 5}).SetTool(1);
       shop.AddLine({3, 1}, {3, 5})
           .SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{6, 6}));
     },
     "4 in across the cutter × 4 in along · 1 piece · 2 lines by tool 2 · 1 line cut in dashes · not mirrored"},
    {"a card without a fill, with a line across that looks like its edge", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 4)}).SetFillType(FillType::None);
       shop.AddLine({3, 1}, {3, 5});
     },
     "4 in across the cutter × 4 in along · 2 pieces · 1 line cut through · cut the folds in dashes · not mirrored"},
    {"a lantern with thick slits", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 4)});
       for (const double x : {2., 3.}) shop.AddLine({x, 2}, {x, 4}).SetStrokeWidth(5);
     },
     "4 in across the cutter × 4 in along · 1 piece · 2 lines cut through · not mirrored"},
    {"a pinstripe", "plottergeneric",
     [](Shop& shop) {
       shop.AddLine({1, 2}, {9, 2}).SetStrokeWidth(8);
     },
     "! 1 thick line: only the middle is cut · cut thick lines as they look · "
     "8 in across the cutter × 0 in along · 1 line cut through · not mirrored"},
    {"a logo: a disc in a thick ring, and thick steam in another color on it", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(2, 2, 4)});
       CZR_VyrnObject& ring = shop.Add({Square(1, 1, 6)});
       ring.SetFillType(FillType::None);
       ring.SetStrokeWidth(8);
       CZR_VyrnObject& steam = shop.AddLine({3, 3}, {3, 5});
       steam.SetStrokeWidth(8);
       steam.SetStrokeColor(CZR_Color(0x99CCFF));
     },
     "! 2 thick lines: only the middle is cut · cut thick lines as they look · 6 in across the cutter × 6 in along · "
     "1 piece, 1 hole · 1 line cut through · not mirrored · 2 colors in one job · a job for each color"},
    {"a scale's mark, drawn with the pen, whose fill is not seen", "plottergeneric",
     [](Shop& shop) {
       shop.Add({{{1, 2}, {9, 2}}}, PathEnd::Open).SetStrokeWidth(8);
     },
     "! 1 thick line: only the middle is cut · cut thick lines as they look · "
     "8 in across the cutter × 0 in along · 1 line cut through · not mirrored"},
    {"a white flame with a thick black edge, and a black one, seen larger than its cut", "plottergeneric",
     [](Shop& shop) {
       for (const double x : {1., 6.}) {
         CZR_VyrnObject& flame = shop.Add({Square(x, 1, 4)});
         flame.SetStrokeWidth(8);
         flame.SetFillColor(x == 1 ? CZR_Color(0xFFFFFF) : flame.GetStrokeColor().value);
       }
     },
     "! 2 thick lines: only the middle is cut · cut thick lines as they look · 9 in across the cutter × 4 in along · "
     "2 pieces · not mirrored · 2 colors in one job · a job for each color"},
    {"the same flame, a pinstripe and a fold by the second tool, cut as they look", "plottergeneric",
     [](Shop& shop) {
       CZR_VyrnObject& flame = shop.Add({Square(1, 1, 4)});
       flame.SetStrokeWidth(8);
       flame.SetFillColor({255, 255, 255});
       shop.AddLine({1, 6}, {9, 6}).SetStrokeWidth(8);
       CZR_VyrnObject& fold = shop.AddLine({1, 8}, {9, 8});
       fold.SetStrokeWidth(8);
       fold.SetTool(1);
       ZR_SetCutsStripes(shop.session.jobs.plan, true);
     },
     "cut only the middle of thick lines · 8.04 in across the cutter × 7.04 in along · 2 pieces, 1 hole · "
     "1 line cut through · not mirrored · 2 colors in one job · cut only around the outside · a job for each color"},
    {"two letters, made bolder until they meet, cut as they look", "plottergeneric",
     [](Shop& shop) {
       for (const double x : {1., 3.05}) {
         CZR_VyrnObject& letter = shop.Add({Square(x, 1, 2)});
         letter.SetStrokeWidth(9.6);
         letter.SetFillColor(letter.GetStrokeColor().value);
       }
       ZR_SetCutsStripes(shop.session.jobs.plan, true);
     },
     "cut only the middle of thick lines · 4.15 in across the cutter × 2.10 in along · 1 piece · not mirrored"},
    {"each color of it for itself", "plottergeneric",
     [](Shop& shop) {
       CZR_VyrnObject& flame = shop.Add({Square(1, 1, 4)});
       flame.SetStrokeWidth(8);
       flame.SetFillColor({255, 255, 255});
       ZR_SetCutsStripes(shop.session.jobs.plan, true);
       shop.session.jobs.plan.jobs.byColor = true;
     },
     "cut only the middle of thick lines · 4.08 in across the cutter × 4.08 in along · 2 pieces, 1 hole · "
     "not mirrored · 2 jobs, one after the other · all colors as one job"},
    {"a black badge that lies on white twice, each color for itself", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 7)}).SetFillColor({255, 255, 255});
       for (int i = 0; i < 2; ++i) shop.Add({Square(2, 2, 2)}).SetFillColor({0, 0, 0});
       shop.session.jobs.plan.jobs.byColor = true;
     },
     "7 in across the cutter × 7 in along · 2 pieces · not mirrored · 2 jobs, one after the other · all colors as one "
     "job"},
    {"a number on its contour, in two reds that nobody tells apart", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 4)}).SetFillColor({255, 255, 255});
       for (const int red : {200, 204}) shop.Add({Square(red / 100., 2, 1)}).SetFillColor({red, 0, 0});
     },
     "4 in across the cutter × 4 in along · 1 piece, 2 holes · not mirrored · 2 colors in one job · "
     "cut only around the outside · a job for each color"},
    {"the same beside a blue one, of which only the outside is wanted: a job for each color would take that back",
     "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 4)}).SetFillColor({255, 255, 255});
       shop.Add({Square(2, 2, 1)}).SetFillColor({200, 0, 0});
       shop.Add({Square(6, 1, 1)}).SetFillColor({0, 0, 200});
       ZR_SetCutsOnlyOutside(shop.session.jobs.plan, true);
     },
     "6 in across the cutter × 4 in along · 2 pieces · not mirrored · cut what is inside, too"},
    {"a red sign with white letters and a white dot beside it, without white film", "plottergeneric",
     [](Shop& shop) { shop.DrawSignWithoutWhite(); },
     "4 in across the cutter × 4 in along · 1 piece, 2 holes · not mirrored · "
     "2 shapes left out, leaving gaps in other colors · 1 shape left out"},
    {"the same, whose letters lie under a black plate on the same sheet", "plottergeneric",
     [](Shop& shop) {
       shop.DrawSignWithoutWhite();
       shop.Add({{{1.5, 1.5}, {4.5, 1.5}, {4.5, 3.5}, {1.5, 3.5}}}).SetFillColor({0, 0, 0});
       shop.session.jobs.plan.jobs.byColor = false;
     },
     "4 in across the cutter × 4 in along · 1 piece, 1 hole · not mirrored · 2 colors in one job · "
     "cut only around the outside · a job for each color · 3 shapes left out"},
    {"a red card that a pen draws, under a blue one with a white window, which have no ticks", "silhouette_cameo3",
     [](Shop& shop) {
       shop.settings.SetToolKind(0, ToolKind::Draw);
       for (const auto& [outline, color] : {std::pair(Square(1, 1, 2), CZR_Color(200, 0, 0)),
                                            {Square(2, 1.5, 2), {0, 0, 200}},
                                            {Square(2.5, 2, 0.5), {255, 255, 255}}}) {
         CZR_VyrnObject& card = shop.Add({outline});
         card.SetFillColor(color);
         card.SetCutDrawType(CutDrawType::Draw);
       }
       shop.session.jobs.plan.colors = {{.name = "#0000C8", .isCut = false}, {.name = "#FFFFFF", .isCut = false}};
     },
     "2 in across the cutter × 2 in along · 1 shape drawn · not mirrored · "
     "1 shape left out, leaving gaps in other colors · 1 shape left out"},
    {"a balloon with a shine, which is no film unless the user wants it", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 4)}).SetFillColor({200, 0, 0});
       CZR_VyrnObject& shine = shop.Add({Square(2, 2, 1)});
       shine.SetStrokeType(StrokeType::None);
       shine.SetFillType(FillType::Gradient);
       CZR_VyrnGradient fading;
       fading.SetStartEndStops({255, 255, 255}, {255, 255, 255}, 1, 0);
       shine.SetGradient(std::make_shared<CZR_VyrnGradient>(fading));
       shop.session.jobs.plan.jobs.byColor = true;
     },
     "4 in across the cutter × 4 in along · 1 piece · not mirrored · 1 shape left out"},
    {"a tree whose tiers have gradients, two of them alike", "plottergeneric",
     [](Shop& shop) {
       for (const unsigned dark : {0x004400u, 0x004400u, 0x000044u}) {
         const auto gradient = std::make_shared<CZR_VyrnGradient>();
         gradient->AddStop(CZR_Color(dark), 0);
         gradient->AddStop(CZR_Color(0xFFFFFF), 1);
         CZR_VyrnObject& tier = shop.Add({Square(1 + 3. * shop.page.GetRoot().GetChildren().size(), 1, 2)});
         tier.SetFillType(FillType::Gradient);
         tier.SetGradient(gradient);
       }
     },
     "8 in across the cutter × 2 in along · 3 pieces · not mirrored · 2 colors in one job · a job for each color"},
    {"a banner on a mat that is fed by its long side", "silhouette_cameo3",
     [](Shop& shop) {
       shop.SetMat({12, 30}, DocumentMat::Vertical);
       shop.Add({{{1, 1}, {23, 1}, {23, 4}, {1, 4}}});
     },
     "3 in across the cutter × 22 in along · turned: put the mat in by its short side · do not turn · 1 piece · not "
     "mirrored"},
    {"the same, as the user wants it", "silhouette_cameo3",
     [](Shop& shop) {
       shop.SetMat({12, 30}, DocumentMat::Vertical);
       shop.Add({{{1, 1}, {23, 1}, {23, 4}, {1, 4}}});
       ZR_SetFeedSide(shop.session.jobs.plan, FeedSide::AsOnMat);
     },
     "! too wide: reaches 23 in, the cutter takes 12 in · 22 in across the cutter × 3 in along · turn the mat · 1 "
     "piece · not mirrored"},
    {"a banner on film whose length was typed as its width", "plottergeneric",
     [](Shop& shop) {
       shop.SetMat({12, 30}, DocumentMat::Vertical);
       shop.Add({{{1, 1}, {23, 1}, {23, 4}, {1, 4}}});
     },
     "3 in across the cutter × 22 in along · turned, to fit the film · do not turn · 1 piece · not mirrored"},
    {"a chequered strip by copies, longer than the film is wide", "plottergeneric",
     [](Shop& shop) {
       shop.SetMat({12, 30}, DocumentMat::Vertical);
       shop.Add({Square(1, 1, 2)});
       shop.SetCopies(13);
     },
     "13 copies of 2 × 2 in · 2 in across the cutter × 27.20 in along · turned, to fit the film · do not turn · 13 "
     "pieces · not mirrored"},
    {"a sign on a piece of film that is wider than long", "plottergeneric",
     [](Shop& shop) {
       shop.SetMat({12, 24}, DocumentMat::Vertical);
       shop.Add({{{1, 1}, {23, 1}, {23, 4}, {1, 4}}});
     },
     "22 in across the cutter × 3 in along · turn the mat · 1 piece · not mirrored"},
    {"a name that fits on that piece as it lies", "plottergeneric",
     [](Shop& shop) {
       shop.SetMat({12, 24}, DocumentMat::Vertical);
       shop.Add({{{1, 1}, {11, 1}, {11, 4}, {1, 4}}});
     },
     "10 in across the cutter × 3 in along · 1 piece · not mirrored"},
    {"the same, which the user has turned", "plottergeneric",
     [](Shop& shop) {
       shop.SetMat({12, 24}, DocumentMat::Vertical);
       shop.Add({{{1, 1}, {11, 1}, {11, 4}, {1, 4}}});
       ZR_SetFeedSide(shop.session.jobs.plan, FeedSide::Other);
     },
     "3 in across the cutter × 10 in along · turned, to fit the film · do not turn · 1 piece · not mirrored"},
    {"a sign that a cutter for film of two feet may not reach across", "plottergeneric",
     [](Shop& shop) {
       shop.SetMat({24, 33}, DocumentMat::Vertical);
       shop.Add({{{0.2, 1}, {23.4, 1}, {23.4, 4}, {0.2, 4}}});
     },
     "23.20 in across the cutter × 3 in along · turn the mat · 1 piece · not mirrored"},
    {"a photograph", "plottergeneric", [](Shop& shop) { shop.page.AddObject(std::make_unique<CZR_VyrnObjectImage>()); },
     "! There is nothing to cut: pictures are only printed. Draw a line to cut along, or use File › Trace Image."},
    {"a name at the top of a mat, for a cutter whose user wants it there", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 2)});
       shop.settings.cutMode = CutMode::Wysiwyg;
     },
     "2 in across the cutter × 2 in along · begins 9 in into the film · 1 piece · not mirrored"},
    {"one copy", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 2)});
       shop.SetCopies(1);
     },
     "2 in across the cutter × 2 in along · 1 piece · not mirrored"},
    {"the same, fed by its short side", "silhouette_cameo3",
     [](Shop& shop) {
       shop.SetMat({30, 12}, DocumentMat::Horizontal);
       shop.Add({{{1, 1}, {23, 1}, {23, 4}, {1, 4}}});
     },
     "3 in across the cutter × 22 in along · 1 piece · not mirrored"},
    {"digits on a mat that is wider than its cutter", "silhouette_portrait",
     [](Shop& shop) {
       shop.Add({{{1, 1}, {10, 1}, {10, 4}, {1, 4}}});
     },
     "! too wide: reaches 10 in, the cutter takes 8 in · 9 in across the cutter × 3 in along · 1 piece · not mirrored"},
    {"a ring that is larger than any mat of its cutter", "brother",
     [](Shop& shop) {
       shop.SetMat({24, 24}, DocumentMat::Vertical);
       shop.Add({Square(1, 1, 20)});
     },
     "! too large: the cutter’s largest mat is 12 × 24 in · 20 in across the cutter × 20 in along · 1 piece · not "
     "mirrored"},
    {"a green label on a printed sheet, whose hole is black", "plottergeneric",
     [](Shop& shop) {
       shop.session.jobs.plan.isPrinted = true;
       CZR_VyrnObject& label = shop.Add({Square(1, 1, 4)});
       label.SetFillType(FillType::Color);
       label.SetStrokeColor({0, 200, 0});
       shop.Add({Square(2, 2, 1)}).SetFillType(FillType::None);
     },
     "4 in across the cutter × 4 in along · 1 piece · not mirrored · "
     "1 shape printed, not cut · cut your own lines, too"},
    {"a blue tag with a white hole, a line to tear it at, and a white field with a name", "plottergeneric",
     [](Shop& shop) { shop.DrawPrintedTag(); },
     "4 in across the cutter × 4 in along · 1 piece · not mirrored · 2 objects printed, not cut · cut your own lines, "
     "too"},
    {"the same, whose user wants them", "plottergeneric",
     [](Shop& shop) {
       shop.DrawPrintedTag();
       ZR_SetCutsPrintedLines(shop.session.jobs.plan, true);
     },
     "4 in across the cutter × 4 in along · 1 piece, 1 hole · 1 line cut in dashes · cut the folds through · not "
     "mirrored · only print your own lines"},
    {"a printed card without a fill, whose user wants its fold", "plottergeneric",
     [](Shop& shop) {
       shop.session.jobs.plan.isPrinted = true;
       shop.Add({Square(1, 1, 4)}).SetFillType(FillType::None);
       shop.AddLine({3, 1}, {3, 5});
       ZR_SetCutsPrintedLines(shop.session.jobs.plan, true);
     },
     "4 in across the cutter × 4 in along · 1 piece · 1 line cut in dashes · cut the folds through · not mirrored · "
     "only print your own lines"},
    {"a printed card with places for stamps, which look like holes", "plottergeneric",
     [](Shop& shop) { shop.DrawStampCard(); },
     "4 in across the cutter × 4 in along · 1 piece, 2 holes · not mirrored · only print the holes"},
    {"the same, whose user has said what they are", "plottergeneric",
     [](Shop& shop) {
       shop.DrawStampCard();
       ZR_SetPrintsHoles(shop.session.jobs.plan, true);
     },
     "4 in across the cutter × 4 in along · 1 piece · not mirrored · cut the holes"},
    {"printed tent cards with a fold, and a coupon's border", "plottergeneric",
     [](Shop& shop) { shop.DrawPrintedCards(); },
     "4 in across the cutter × 7 in along · 2 pieces · not mirrored · 2 folds stay printed · cut the folds in dashes · "
     "1 shape printed, not cut · cut your own lines, too"},
    {"the same, whose user wants the folds", "plottergeneric",
     [](Shop& shop) {
       shop.DrawPrintedCards();
       ZR_SetCutsPrintedFolds(shop.session.jobs.plan, true);
     },
     "4 in across the cutter × 7 in along · 2 pieces · 2 lines cut in dashes · not mirrored · only print the folds · "
     "1 shape printed, not cut · cut your own lines, too"},
    {"stickers by copies, more than the mat holds", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 2)});
       shop.SetCopies(10);
     },
     "! copies do not fit · 10 copies of 2 × 2 in · 20.90 in across the cutter × 2 in along · 10 pieces · not "
     "mirrored"},
    {"the same by its marks, which only one has", "plottergeneric",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 2)});
       shop.SetCopies(10);
       shop.sheet = std::make_shared<PrintedSheet>();
     },
     "printed once (for more on the sheet, choose Edit › Duplicate…) · 2 in across the cutter × 2 in along · 1 piece · "
     "not mirrored"},
    {"tags by copies, with a name by pen", "silhouette_cameo3",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 4)}).SetFillType(FillType::None);
       shop.AddText("Anna", {1.6, 2}).SetCutDrawType(CutDrawType::Draw);
       shop.SetCopies(2);
     },
     "2 copies of 4 × 4 in · 8.10 in across the cutter × 4 in along · 2 pieces · 2 texts drawn · not mirrored · "
     "2 jobs, one after the other"},
    {"a label with a name that is too long for its curve", "silhouette_cameo3",
     [](Shop& shop) {
       shop.Add({Square(1, 1, 2)});
       shop.AddTextWithoutRoom();
     },
     "! 1 text: the curve has no room for the last letters · 2 in across the cutter × 2 in along · 1 piece · "
     "not mirrored"},
    {"the same, and only the label is selected", "silhouette_cameo3",
     [](Shop& shop) {
       shop.page.GetSelection().Add(shop.Add({Square(1, 1, 2)}));
       shop.AddTextWithoutRoom();
       shop.session.jobs.onlySelected = true;
     },
     "2 in across the cutter × 2 in along · 1 piece · not mirrored"},
};

}  // namespace

TEST(JobOutlook, TellsWhatComesOut) {
  for (const Case& its : kCases) {
    Shop shop(its.cutter);
    its.draw(shop);
    EXPECT_EQ(Tell(shop.Look()), its.line) << its.name;
  }
}
