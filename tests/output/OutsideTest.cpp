#include "output/Outside.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/Doubts.h"
#include "document/style/VyrnStrokePattern.h"
#include "output/CutResult.h"
#include "pathops/Inputs.h"
#include "tests/document/objects/Objects.h"

namespace {

constexpr unsigned kRed = 0x0000FF, kWhite = 0xFFFFFF, kBlack = 0;

class Sheet {
 public:
  CZR_VyrnObject& Add(unsigned color, ObjectPtr shape) { return AddTo(m_page.GetRoot(), color, std::move(shape)); }
  CZR_VyrnObject& AddToDrawing(unsigned color, ObjectPtr shape) {
    if (!m_drawing) {
      m_drawing = m_page.AddObject(ZR_NewContainer(ObjectKind::Folder));
      m_drawing->SetOwn(Attributes::Library, CZR_String("sheep.svg"));
    }
    return AddTo(*m_drawing, color, std::move(shape));
  }

  // Inches of closed and of open lines that are cut.
  std::pair<double, double> Cut(bool onlyOutside) {
    ZR_SetCutsOnlyOutside(m_document.GetCutPlan(), onlyOutside);
    const CutSheet sheet(m_page, m_document.GetCutPlan(), {});
    CutFilm film = sheet.MakeFilm();
    film.onlyOutside = onlyOutside;
    const CutResult result(film);
    hasInside = result.HasInside();
    std::pair<double, double> lengths;
    for (const CutPath& cut : ZR_ListCutPaths(result.GetObjects()))
      (cut.path->IsClosed() ? lengths.first : lengths.second) += cut.path->GetLength() / 96;
    return lengths;
  }

  bool hasInside = false;

 private:
  static CZR_VyrnObject& AddTo(CZR_VyrnObject& parent, unsigned color, ObjectPtr shape) {
    shape->SetFillType(FillType::Color);
    shape->SetFillColor(CZR_Color(color));
    shape->SetStrokeColor(CZR_Color(color));
    return *parent.AddChild(std::move(shape));
  }

  CZR_VyrnDocument m_document;
  CZR_VyrnPage& m_page = m_document.AddPage(std::make_unique<CZR_VyrnPage>(m_document));
  CZR_VyrnObject* m_drawing = nullptr;
};

void DrawSheep(Sheet& its) {
  its.AddToDrawing(kWhite, Box(2, 2, 6, 4));
  its.AddToDrawing(kBlack, Box(5, 1, 7, 3));
  its.AddToDrawing(kWhite, Box(6, 1.5, 6.5, 2));
  its.AddToDrawing(kRed, Line(3, 2.5, 4, 3)).SetFillType(FillType::None);
}

}  // namespace

TEST(Outside, IsAllThatIsCutOfADrawing) {
  constexpr double kSheep = 16;
  const struct {
    const char* what;
    std::function<void(Sheet&)> draw;
    double closed, open;
  } cases[] = {
      {"a sheep with an eye and a curl", DrawSheep, kSheep, 0},
      {"the same with a hole for the thread, a name by pen and a dashed fold",
       [](Sheet& its) {
         DrawSheep(its);
         its.Add(kRed, Box(4.9, 2.2, 5.2, 2.5));
         its.Add(kBlack, Box(3, 3, 4, 3.5)).SetCutDrawType(CutDrawType::Draw);
         its.AddToDrawing(kRed, Line(2.5, 2, 2.5, 4))
             .SetDashPattern(std::make_shared<CZR_VyrnStrokePattern>(CZR_VyrnStrokePattern::Lengths{48, 48}));
       },
       kSheep + 1.2 + 3, 1},
      {"the same as a window in a card",
       [](Sheet& its) {
         its.Add(kBlack, Box(1, 0.5, 8, 5));
         DrawSheep(its);
       },
       kSheep + 23, 0},
      {"a crown of four bars, and the opening between them",
       [](Sheet& its) {
         for (ObjectPtr& bar : std::array{Box(1, 1, 5, 2), Box(1, 4, 5, 5), Box(1, 2, 2, 4), Box(4, 2, 5, 4)})
           its.AddToDrawing(kRed, std::move(bar));
       },
       16 + 8, 0},
      {"a face of two halves, whose white slit lies under a black line, and a window under none",
       [](Sheet& its) {
         for (ObjectPtr& part : std::array{Box(1, 1, 2, 3), Box(2.03, 1, 3, 3), Box(3, 1, 4, 1.5), Box(3, 2.5, 4, 3),
                                           Box(3.5, 1.5, 4, 2.5)})
           its.AddToDrawing(kRed, std::move(part));
         its.AddToDrawing(kBlack, Line(2.015, 1, 2.015, 3)).SetStrokeWidth(6);
       },
       10 + 3, 0},
      {"a wall of nine tiles whose joints lie under lines, and a spot",
       [](Sheet& its) {
         for (const double x : {1., 2., 3.}) {
           for (const double y : {1., 2., 3.}) its.AddToDrawing(kRed, Box(x, y, x + 0.97, y + 0.97));
         }
         for (const double at : {1.985, 2.985}) {
           its.AddToDrawing(kBlack, Line(at, 1, at, 3.97)).SetStrokeWidth(6);
           its.AddToDrawing(kBlack, Line(1, at, 3.97, at)).SetStrokeWidth(6);
         }
         its.AddToDrawing(kBlack, Box(1.2, 1.2, 1.5, 1.5));
       },
       4 * 2.97, 0},
      {"halves below a notch, and far from them a line as broad as that",
       [](Sheet& its) {
         for (ObjectPtr& part :
              std::array{Box(1, 1, 2, 3), Box(2.03, 1, 3, 3), Box(1, 0.5, 1.9, 1), Box(2.13, 0.5, 3, 1)})
           its.AddToDrawing(kRed, std::move(part));
         its.AddToDrawing(kBlack, Line(2.015, 1, 2.015, 3)).SetStrokeWidth(6);
         its.AddToDrawing(kBlack, Line(5, 5, 7, 5)).SetStrokeWidth(40);
       },
       10, 2},
      {"the user's own snowman, with a black eye, and a white hole for the thread",
       [](Sheet& its) {
         its.Add(kWhite, Box(1, 3, 5, 6));
         its.Add(kWhite, Box(2, 1, 4, 3));
         its.Add(kBlack, Box(2.5, 1.5, 3, 2));
         its.Add(kWhite, Box(3.5, 1.2, 3.7, 1.4));
       },
       18 + 0.8, 0},
  };
  for (const auto& [what, draw, closed, open] : cases) {
    Sheet sheet;
    draw(sheet);
    const auto all = sheet.Cut(false);
    EXPECT_TRUE(sheet.hasInside) << what;
    const auto outside = sheet.Cut(true);
    EXPECT_NEAR(outside.first, closed, 0.01) << what;
    EXPECT_NEAR(outside.second, open, 0.01) << what;
    EXPECT_NE(all, outside) << what;
  }
}

TEST(Outside, IsNotOfferedWhereNothingIsInside) {
  Sheet tag;
  tag.Add(kBlack, Box(1, 1, 5, 3));
  tag.Add(kBlack, Box(1.2, 1.2, 1.5, 1.5));
  tag.Add(kRed, Box(6, 1, 7, 2));
  const auto all = tag.Cut(false);
  EXPECT_FALSE(tag.hasInside);
  EXPECT_EQ(tag.Cut(true), all);
}
