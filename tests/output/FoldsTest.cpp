// Folds that a drawing does not name.
#include "output/FoldsCutThrough.h"

#include <gmock/gmock.h>

#include "document/objects/VyrnObjectShape.h"
#include "document/style/VyrnStrokeManager.h"

namespace {

constexpr unsigned kRed = 0x0000FF, kBlue = 0xFF0000, kBlack = 0;

struct Sheet {
  CZR_VyrnObject& Add(unsigned color, const std::vector<Point>& points, PathEnd end = PathEnd::Open) {
    CZR_VyrnObject& shape = *objects.emplace_back(std::make_unique<CZR_VyrnObjectShape>());
    for (const Point at : points) shape.GetPathList().LineTo(at.x, at.y);
    shape.GetPathList().EndPath(end);
    shape.GetPathList().RecomputeBounds();
    shape.SetFillType(FillType::None);
    shape.SetStrokeType(StrokeType::Color);
    shape.SetStrokeColor(CZR_Color(color));
    return shape;
  }
  CZR_VyrnObject& AddBox(unsigned color, double left, double top, double width, double height) {
    const double right = left + width, bottom = top + height;
    return Add(color, {{left, top}, {right, top}, {right, bottom}, {left, bottom}}, PathEnd::Close);
  }
  std::size_t CountFolds(const std::function<CZR_String(const CZR_VyrnObject&)>& nameBlade = [](const auto&) {
    return "blade";
  }) const {
    std::vector<CZR_VyrnObject*> all;
    for (const ObjectPtr& each : objects) all.push_back(each.get());
    const Folds folds = ZR_PerforateFolds(all, nameBlade);
    for (const auto& [line, dashes] : folds.dashed) EXPECT_GT(dashes->GetPathCount(), line->GetPathCount());
    return folds.dashed.size();
  }

  std::vector<ObjectPtr> objects;
};

struct Case {
  const char* name;
  std::size_t folds;
  std::function<void(Sheet&)> draw;
};

TEST(Folds, AreOpenLinesInsideAPieceThatLookUnlikeItsEdge) {
  const Case cases[] = {
      {"a folded card", 1,
       [](Sheet& its) {
         its.Add(kBlue, {{250, 100}, {250, 400}});
       }},
      {"a fold that ends a little off the edge", 1,
       [](Sheet& its) {
         its.Add(kBlue, {{250, 98}, {250, 401.5}});
       }},
      {"a thick line, whose width is seen", 0,
       [](Sheet& its) {
         its.Add(kBlue, {{250, 100}, {250, 400}}).SetStrokeWidth(4);
       }},
      {"a slit in the color of the edge", 0,
       [](Sheet& its) {
         its.Add(kRed, {{250, 100}, {250, 400}});
       }},
      {"the same for tool 2", 1,
       [](Sheet& its) {
         its.Add(kRed, {{250, 100}, {250, 400}}).SetTool(1);
       }},
      {"the same on a filled card, drawn by hand", 1,
       [](Sheet& its) {
         its.objects[0]->SetFillType(FillType::Color);
         its.Add(kRed, {{250, 90}, {251, 390}});
       }},
      {"three that the pen tool has joined, on a filled card", 1,
       [](Sheet& its) {
         its.objects[0]->SetFillType(FillType::Color);
         its.Add(kRed, {{250, 100}, {300, 150}, {400, 250}, {250, 400}, {100, 250}});  // with a node on the first one
       }},
      {"a line there that parts it, with corners inside", 0,
       [](Sheet& its) {
         its.objects[0]->SetFillType(FillType::Color);
         its.Add(kRed, {{100, 250}, {200, 150}, {300, 350}, {400, 250}});
       }},
      {"a bow there of short steps", 0,
       [](Sheet& its) {
         its.objects[0]->SetFillType(FillType::Color);
         std::vector<Point> bow;
         for (int i = 0; i <= 300; ++i) bow.push_back({100. + i, 250 + 40 * std::sin(i * std::numbers::pi / 300)});
         its.Add(kRed, bow);
       }},
      {"shading there by a single line, whose corners would take minutes to find", 0,
       [](Sheet& its) {
         its.objects[0]->SetFillType(FillType::Color);
         std::vector<Point> line;
         for (int i = 0; i < 200'000; ++i) line.push_back({i % 2 == 0 ? 100. : 400, 110 + i * 0.0014});
         its.Add(kRed, line);
       }},
      {"a plank between its frame, on a wall", 0,
       [](Sheet& its) {
         its.AddBox(kBlue, 50, 50, 400, 400).SetFillType(FillType::Color);
         its.Add(kBlack, {{250, 100}, {250, 400}});
       }},
      {"a line that runs on", 0,
       [](Sheet& its) {
         its.Add(kBlue, {{250, 50}, {250, 400}});
       }},
      {"beside it", 0,
       [](Sheet& its) {
         its.Add(kBlue, {{600, 100}, {600, 400}});
       }},
      {"perforated already", 0,
       [](Sheet& its) {
         its.Add(kBlue, {{250, 100}, {250, 400}}).SetDashPattern(ZR_GetStrokeManager().GetAt(2));
       }},
      {"folds around a panel, which a drawing's reader has joined", 1,
       [](Sheet& its) { its.AddBox(kBlue, 100, 200, 300, 100); }},
      {"the edge once more", 0, [](Sheet& its) { its.AddBox(kBlue, 100, 100, 300, 300); }},
      {"by its layer's name", 1,
       [](Sheet& its) {
         its.Add(kRed, {{250, 100}, {250, 400}}).SetName("FOLD");
       }},
      {"a smile on a face", 0,
       [](Sheet& its) {
         its.AddBox(kRed, 150, 150, 200, 200).SetFillType(FillType::Color);
         its.Add(kBlue, {{200, 200}, {250, 250}, {300, 200}});
       }},
      {"folds whose corners all lie on the edge, in one line", 1,
       [](Sheet& its) {
         std::vector<Point> points;
         for (int i = 0; i < 10; ++i) points.push_back({i % 2 ? 400. : 100., 110. + 30 * i});
         its.Add(kBlue, points);
       }},
      {"a window", 0, [](Sheet& its) { its.AddBox(kBlue, 200, 200, 50, 50); }},
      {"folds around two panels, and the one between them", 2,
       [](Sheet& its) {
         its.AddBox(kBlue, 100, 200, 300, 100);
         its.Add(kBlue, {{250, 200}, {250, 300}});
       }},
      {"the same well inside the piece", 2,
       [](Sheet& its) {
         its.AddBox(kBlue, 150, 200, 200, 100);
         its.Add(kBlue, {{250, 200}, {250, 300}});
       }},
      {"a slit and a window inside folds, both in the color of the edge", 1,
       [](Sheet& its) {
         its.AddBox(kBlue, 100, 200, 300, 100);
         its.Add(kRed, {{250, 220}, {250, 280}});
         its.AddBox(kRed, 300, 220, 50, 50);
       }},
      {"a window with a slit in what falls out", 0,
       [](Sheet& its) {
         its.AddBox(kBlue, 200, 200, 80, 80);
         its.Add(kBlue, {{220, 240}, {260, 240}});
       }},
      {"a drawn smile with a fill", 0,
       [](Sheet& its) {
         its.Add(kBlue, {{200, 200}, {250, 250}, {300, 200}}).SetFillType(FillType::Color);
       }},
  };
  for (const auto& [name, folds, draw] : cases) {
    Sheet sheet;
    sheet.AddBox(kRed, 100, 100, 300, 300);
    draw(sheet);
    EXPECT_EQ(sheet.CountFolds(), folds) << name;
  }
}

// Six squares of a cross, and flaps: the folds are the common sides.
TEST(Folds, OfABoxAreAllFound) {
  Sheet sheet;
  sheet.Add(kRed,
            {{100, 200},
             {200, 200},
             {200, 100},
             {300, 100},
             {300, 200},
             {500, 200},
             {500, 300},
             {300, 300},
             {300, 400},
             {200, 400},
             {200, 300},
             {100, 300}},
            PathEnd::Close);
  for (const auto& [from, to] : {std::pair(Point{200, 200}, Point{200, 300}),
                                 {{300, 200}, {300, 300}},
                                 {{400, 200}, {400, 300}},
                                 {{200, 200}, {300, 200}},
                                 {{200, 300}, {300, 300}}})
    sheet.Add(kBlack, {from, to});
  EXPECT_EQ(sheet.CountFolds(), 5u);
  EXPECT_EQ(sheet.CountFolds([](const auto&) { return ""; }), 0u) << "a pen draws them";
  const auto byColor = [](const CZR_VyrnObject& each) {
    return each.GetStrokeColor().value == CZR_Color(kBlack) ? "creasing tip" : "blade";
  };
  EXPECT_EQ(sheet.CountFolds(byColor), 0u);
}

}  // namespace
