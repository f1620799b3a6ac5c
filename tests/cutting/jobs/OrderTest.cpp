// The sorter against its rules, spelled out without any index.
#include <gmock/gmock.h>

#include <list>
#include <random>

#include "cutting/jobs/VyrnCutJob.h"
#include "cutting/jobs/VyrnCutPathSorter.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"
#include "tests/cutting/Designs.h"

namespace {

using Options = CZR_VyrnCutOrderOptions;
using Paths = std::vector<const CZR_VyrnPath*>;

struct Node {
  const CZR_VyrnPath* path;
  std::list<Node> inside{};
  Point Start() const { return path->GetFirstPoint()->position; }
};

void Insert(std::list<Node>& level, const CZR_VyrnPath* path) {
  for (Node& node : level) {
    if (node.path->ContainsPath(*path)) return Insert(node.inside, path);
  }
  Node added{path};
  for (auto node = level.begin(); node != level.end();) {
    if (const auto it = node++; path->ContainsPath(*it->path)) added.inside.splice(added.inside.end(), level, it);
  }
  level.push_back(std::move(added));
}

// Kinds: down, up, right, left.
std::list<Node>::iterator PickFirst(std::list<Node>& level, int kind, int preference, const CZR_DoubleRect& window,
                                    double band) {
  auto best = level.end();
  if (kind % 2 == 1) {
    const Point corner{preference == 1 ? window.left : window.right, window.bottom};
    for (double top = window.top - (band ? band : 1); best == level.end(); top -= band ? band : 1) {
      for (auto it = level.begin(); it != level.end(); ++it) {
        if (it->Start().y >= top &&
            (best == level.end() || ZR_Distance(corner, it->Start()) < ZR_Distance(corner, best->Start())))
          best = it;
      }
    }
    return best;
  }
  for (auto it = best = level.begin(); it != level.end(); ++it) {
    const auto [x, y] = it->Start() - best->Start();
    if (kind == 0 && (std::abs(y) < (band ? band : 96) ? (preference == 0 ? x > 0 : x < 0) : y < 0)) best = it;
    if (kind == 2 && (std::abs(x) < 2 ? (preference == 3 ? y > 0 : y < 0) : x < 0)) best = it;
  }
  return best;
}

void Emit(std::list<Node> level, int kind, int preference, double band, Paths& order) {
  if (level.empty()) return;
  CZR_DoubleRect window{-50, -50, 1202, 1202};
  double& edge = *std::array{&window.bottom, &window.top, &window.right, &window.left}[std::size_t(kind)];
  if (band) edge = kind % 2 ? 1202 - band : band;
  for (auto next = PickFirst(level, kind, preference, window, band);;) {
    const Point at = next->Start();
    Emit(next->inside, kind, preference, band, order);
    order.push_back(next->path);
    level.erase(next);
    if (level.empty()) return;
    while (std::ranges::none_of(level, [&](const Node& node) { return window.Contains(node.Start()); }))
      edge += kind % 2 ? -band : band;
    next = std::ranges::min_element(level, {}, [&](const Node& node) {
      return window.Contains(node.Start()) ? ZR_Distance(at, node.Start()) : INFINITY;
    });
  }
}

struct Sorting : Design {
  ModelTraits traits;
  CutterModel model{"Model", &traits};
  CutterBrand brand{"Maker", "maker", 1, 1, {&model, 1}, {MatLook::Plain}};
  CZR_VyrnCutter cutter{brand};
  CZR_VyrnCutPathSorter::Test scores{};

  std::vector<OrderedPath> Sort(const Options& options) {
    page.NumberObjects();
    const CZR_VyrnObject* const root = &page.GetRoot();
    return CZR_VyrnCutPathSorter(document.GetMat(), cutter, scores).Sort({&root, 1}, options);
  }
  // Each path by the name of its object; inner ones in lower case.
  std::string Spell(const Options& options) {
    std::string word;
    for (const OrderedPath& path : Sort(options))
      word += char(path.object->GetName().value[0] + (path.isInner ? 'a' - 'A' : 0));
    return word;
  }
};

}  // namespace

TEST(Order, IsThatOfThePlainRules) {
  Sorting sorting;
  std::mt19937 random(16);
  std::list<Node> nested;
  const int count = std::getenv("ZR_THOROUGH") ? 2000 : 250;
  std::vector<std::pair<Point, double>> circles;
  while (std::ssize(circles) < count) {  // on a grid, so that many are equally near
    const Point center{1.5 + double(random() % 73) / 8, 1.5 + double(random() % 73) / 8};
    const double radius = std::array{0.0625, 0.0625, 0.125, 0.25, 0.5, 1.}[random() % (circles.size() % 8 ? 4 : 6)];
    const auto touches = [&](const auto& other) {  // from inside: that has a rule of its own
      return std::abs(ZR_Distance(center, other.first) - std::abs(radius - other.second)) < 0.03;
    };
    if (std::ranges::any_of(circles, touches)) continue;
    circles.emplace_back(center, radius);
    Insert(nested, sorting.AddCircle(center, radius).GetPathList().GetPath(0));
  }
  for (int variant = 0; variant < 32; ++variant) {
    const int corner = sorting.traits.originCorner = variant & 3;
    const bool isVertical = variant & 4, isFarthest = variant & 8, hasBands = variant & 16;
    sorting.document.SetOrientation(DocumentMat::Orientation(isVertical), false);
    const int kind = (isVertical ? 0 : 2) + ((corner >= 2) != isFarthest);
    const int preference = std::array{1, 1, 3, 0}[std::size_t(kind)] ^ (corner & 1) ^ isFarthest;
    Paths wanted, sorted;
    Emit(nested, kind, preference, hasBands ? 288 : 0, wanted);
    for (const OrderedPath& path : sorting.Sort({.sort = Options::Sort(isFarthest), .minimizeRoller = hasBands}))
      sorted.push_back(path.path.path);
    EXPECT_TRUE(sorted == wanted) << variant;
  }
}

TEST(Order, ByLayersCompoundsToolsAndStrays) {
  Sorting sorting;
  sorting.traits = {.originCorner = 0, .toolCount = 2};
  const auto add = [&](const char* name, const std::vector<Polyline>& outlines, CutDrawType type = CutDrawType::Cut) {
    CZR_VyrnObject& object = sorting.Add(outlines);
    object.SetName(name);
    object.SetCutDrawType(type);
  };
  add("S", {Square(-5, 2, 1)});  // off the mat
  add("F", {Square(0.1, 0.1, 0.2)}, CutDrawType::FlexCutKov);
  add("A", {Square(1, 0.5, 3), Square(7, 0.7, 1)});
  add("B", {Square(2, 2, 1)});
  add("C", {Square(4.5, 0.6, 1)});
  add("T", {Square(0.5, -3, 1)});  // off the mat, too, but the topmost
  add("D", {Square(9, 9, 1)}, CutDrawType::Draw);
  EXPECT_EQ(sorting.Spell({}), "DTbACASF");
  EXPECT_EQ(sorting.Spell({.bandHeight = 0}), "DTbACASF");
  EXPECT_EQ(sorting.Spell({.innerFirst = false, .minimizeRoller = false}), "DTABCASF");
  EXPECT_EQ(sorting.Spell({.sort = Options::BackToFront, .innerFirst = false}), "DSAABCTF");
  EXPECT_EQ(sorting.Spell({.sort = Options::FrontToBack}), "DTCbAASF");
  EXPECT_EQ(sorting.Spell({.sort = Options::BackToFront, .keepCompoundPaths = true}), "DSBCAATF");
}

// A fold line from edge to edge cannot be scored in a plate that has dropped out.
TEST(Order, WhatIsScoredComesBeforeAnythingIsCutFree) {
  for (const CutDrawType type : {CutDrawType::Score, CutDrawType::Creasing}) {
    Sorting sorting;
    sorting.traits.secondPressure = 5;
    sorting.Add({Square(1, 1, 4)}).SetName("P");
    sorting.Add({Square(2, 2, 1)}).SetName("H");
    CZR_VyrnObject& fold = sorting.Add({{{1, 3}, {5, 3}}});
    fold.SetName("F");
    fold.SetCutDrawType(type);
    EXPECT_EQ(sorting.Spell({}), "FhP");
    EXPECT_EQ(sorting.Spell({.sort = Options::BackToFront}), "hPF") << "the user's own order";
  }
}

// Each change of the tool takes a cutter seconds, and a card that is loose cannot be folded.
TEST(Order, TheFoldsOfAllCardsComeBeforeTheirCuts) {
  Sorting sorting;
  sorting.traits.toolCount = 2;
  for (const double x : {1, 4, 7}) {
    sorting.Add({Square(x, 1, 2)}).SetName("C");
    CZR_VyrnObject& fold = sorting.Add({{{x, 2}, {x + 2, 2}}});
    fold.SetName("F");
    fold.SetTool(1);
  }
  CZR_VyrnCutJob job{.hasTwoTools = true};
  sorting.scores = ZR_FindScoredLines(job);
  EXPECT_NE(sorting.Spell({}), "FFFCCC") << "two blades";
  job.tools[1].holder = ToolKind::Draw;
  EXPECT_EQ(sorting.Spell({}), "FFFCCC") << "a scoring tip";
}

// As the lines of a puzzle, and folds that are cut as dashes.
TEST(Order, LinesAcrossAPieceComeBeforeItIsCutFree) {
  for (int corner = 0; corner < 4; ++corner) {
    Sorting sorting;
    sorting.traits.originCorner = corner;
    sorting.Add({Square(3, 3, 4)}).SetName("P");
    for (const double at : {3.5, 5., 6.5}) {
      sorting.Add({{{at, 3}, {at, 7}}}, PathEnd::Open).SetName("L");
      sorting.Add({{{2.9, at}, {4, at + 0.2}, {7.1, at}}}, PathEnd::Open).SetName("L");
      sorting.Add({{{at, 8}, {at, 6.5}}}, PathEnd::Open).SetName("O");  // it belongs to another piece
    }
    std::string word = sorting.Spell({});
    std::erase(word, 'O');
    EXPECT_EQ(word, "llllllP") << corner;
    EXPECT_EQ(sorting.Spell({.keepCompoundPaths = true}).size(), 10u);
  }
}

// Many templates have their folds so, and an overcut at both ends would close the gaps.
TEST(Order, KnowsDashesThatWereDrawnOneByOne) {
  Sorting sorting;
  sorting.traits.overcutStyle = OvercutStyle::BothEnds;
  const auto draw = [&sorting](const char* name, Point from, Point to) {
    sorting.Add({{from, to}}, PathEnd::Open).SetName(name);
  };
  for (const double x : {1., 1.3, 1.6}) draw("D", {x, 1}, {x + 0.2, 1});
  const auto onRing = [](double angle) { return Point{3 + 0.5 * std::cos(angle), 3 + 0.5 * std::sin(angle)}; };
  for (double angle = 0; angle < 6; angle += std::numbers::pi / 6) draw("D", onRing(angle), onRing(angle + 0.4));
  std::vector<Point> ring;  // with a gap that holds the piece
  for (double angle = 0; angle < 6.2; angle += 0.1) ring.push_back(onRing(angle) + Point{2, 0});
  sorting.Add({ring}, PathEnd::Open).SetName("D");
  draw("L", {4.9, 1}, {4.9, 2});  // a side of the outline before the next one
  draw("L", {4.5, 1}, {4.9, 1});
  draw("L", {5, 2}, {5, 1});
  draw("L", {5, 1}, {6, 1});  // two sides of an outline, one of them in two parts, and a line along it
  draw("L", {6, 1}, {7, 1});
  draw("L", {7, 1}, {7, 2});
  draw("L", {5, 1.1}, {7, 1.1});
  for (const OrderedPath& path : sorting.Sort({})) EXPECT_EQ(path.isDash, path.object->GetName().value == "D");
}

// A gate on the lower edge of its wall, and a window across it; but not what stands beside.
TEST(Order, WhatTouchesTheEdgeOfItsPieceComesBeforeItIsCutFree) {
  for (int corner = 0; corner < 4; ++corner) {
    Sorting sorting;
    sorting.traits.originCorner = corner;
    sorting.Add({Square(3, 3, 3)}).SetName("P");
    sorting.Add({Square(4.1, 5, 1)}).SetName("G");
    sorting.Add({{{3, 3.5}, {6, 3.5}, {6, 4}, {3, 4}}}).SetName("W");
    sorting.Add({Square(6, 4, 1)}).SetName("N");
    std::string word = sorting.Spell({});
    EXPECT_EQ(std::erase(word, 'N'), 1u) << corner;
    EXPECT_THAT(word, testing::AnyOf("gwP", "wgP")) << corner;
  }
}
