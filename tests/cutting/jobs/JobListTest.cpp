#include <gmock/gmock.h>

#include <random>

#include "core/MoveToGap.h"
#include "core/threads/Stopping.h"
#include "cutting/jobs/Tiles.h"
#include "cutting/jobs/VyrnCutJobList.h"
#include "cutting/models/VyrnPenManager.h"
#include "document/cut/Doubts.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectGroup.h"
#include "document/style/VyrnPen.h"
#include "draw/VyrnGradient.h"
#include "generators/stones/Settings.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "tests/cutting/Designs.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

const CZR_Color kRed(255, 0, 0), kBlue(0, 0, 255);

struct Jobs : Design {
  explicit Jobs(const ModelTraits& its = {}) : traits(its) {
    const CutPresetPtr vinyl = std::make_shared<Preset>(*cutter.GetSettings().GetMaterialPresets().InsertUserPreset(
        ZR_MakeMaterialPreset("Vinyl/thin", 7, 77, Preset::Cut)));
    AddNamed("a", kRed, CutDrawType::Cut, 0).SetCutPreset(vinyl);
    AddNamed("k", kBlue, CutDrawType::ColorLayerKeyCut, 0);
    AddNamed("b", kBlue, CutDrawType::Cut, 7);
    AddNamed("c", kRed, CutDrawType::Draw, 1);
    AddNamed("d", kBlue, CutDrawType::Draw, 0);
    AddNamed("p", kRed, CutDrawType::PrintCutPrint, 0);
    list.PrepareFromDocument(page);
  }
  CZR_VyrnObject& AddNamed(const char* name, const CZR_Color& color, CutDrawType type, long tool) {
    CZR_VyrnObject& object = Add({Square(1 + double(page.GetRoot().GetChildren().size()) * 2, 1, 1)});
    object.SetName(name);
    object.SetFillColor(color);
    object.SetStrokeColor(color);
    object.SetCutDrawType(type);
    object.SetTool(tool);
    return object;
  }
  // Each job: its name and pen, then its objects; "'" for one of the second tool.
  std::string Describe() const {
    std::string text;
    for (const CZR_VyrnCutJob& job : list.GetJobs()) {
      text += "[" + job.name + (job.pen ? job.pen->name : "") + ":";
      for (const CZR_VyrnObject* object : job.objects)
        text += object->GetName().value.substr(0, 1) + (job.GetToolFor(*object).slot ? "'" : "");
      text += "]";
    }
    return text;
  }
  std::string Build(const JobOptions& options = {}) { return list.BuildJobs(options, cutter), Describe(); }

  ModelTraits traits;
  CutterModel model{"Model", &traits};
  CutterBrand brand{"Maker", "maker", 1, 1, {&model, 1}, {MatLook::Plain}};
  CZR_VyrnCutter cutter{brand};
  CZR_VyrnCutJobList list;
};

// Each color: whether it is ticked, and its objects.
std::string DescribeColors(const CZR_VyrnCutJobList& list) {
  std::string groups;
  for (const CUT_COLOR_GROUP& group : list.colorGroups.groups) {
    groups += groups.empty() ? "" : " ";
    groups += group.selected ? "+" : "-";
    for (const CZR_VyrnObject* const object : group.objects) groups += object->GetName().value;
  }
  return groups;
}

// The inches of each job's lines, rounded.
std::string MeasureJobs(const CZR_VyrnCutJobList& list) {
  std::string lengths;
  for (const CZR_VyrnCutJob& job : list.GetJobs()) {
    double length = 0;
    for (const CutPath& each : ZR_ListCutPaths(job.objects)) length += each.path->GetLength() / 96;
    lengths += (lengths.empty() ? "" : " ") + std::to_string(std::lround(length));
  }
  return lengths;
}

}  // namespace

TEST(JobList, OneToolTakesWhatItIsSetFor) {
  Jobs jobs;
  CZR_VyrnCutterSettings& settings = jobs.cutter.GetSettings();
  settings.cutMode = CutMode::Origin;
  EXPECT_EQ(jobs.Build(), "[:akb]");
  EXPECT_EQ(jobs.Build({.byColor = true}), "[ Color #FF0000:ak][ Color #0000FF:kb]");
  EXPECT_EQ(jobs.list.GetPlacedBox(jobs.list.GetJobs()[0], jobs.cutter), jobs.list.GetBounds());
  settings.SetToolKind(0, Preset::Draw);
  EXPECT_EQ(jobs.Build(), "[:cd]");
  settings.SetToolKind(0, Preset::Cut);
  settings.GetTool(0).takesAllLines = settings.separatePens = true;
  const std::uint64_t stamp = jobs.page.GetRoot().GetChangeStamp();
  EXPECT_EQ(jobs.Build(), "[Red:c][Blue:d][:akb]");
  for (const CZR_VyrnCutJob& job : jobs.list.GetJobs()) EXPECT_EQ(job.tools[0].Draws(), job.pen != nullptr);
  EXPECT_EQ(jobs.page.GetRoot().GetChangeStamp(), stamp);
  ZR_MoveToGap(jobs.list.colorGroups.groups, 0, 2);
  EXPECT_EQ(jobs.Build({.byColor = true}),
            "[ Color #0000FFBlue:d][ Color #0000FF:kb][ Color #FF0000Red:c][ Color #FF0000:ak]");
  EXPECT_EQ(jobs.list.CountJobStops(), 4u);

  jobs.page.GetRoot().GetChild(2)->SetSelected(true);
  jobs.list.onlySelected = true;
  jobs.traits.flags = ModelFlags::CutSelectionBox;
  EXPECT_EQ(jobs.Build(), "[:b]");
  EXPECT_EQ(jobs.list.GetBounds(), (CZR_DoubleRect{480, 96, 576, 192}));
  for (CUT_COLOR_GROUP& group : jobs.list.colorGroups.groups) group.selected = false;
  EXPECT_EQ(jobs.Build(), "");
}

TEST(JobList, TwoToolsWorkWithoutAStop) {
  Jobs jobs({.toolCount = 2});
  EXPECT_EQ(jobs.Build(), "[:akbc']");
  EXPECT_EQ(jobs.Build({.byColor = true}), "[ Color #FF0000:akc'][ Color #0000FF:kb]");
}

// Cards are numbered, and then cut out.
TEST(JobList, OneHolderHasThePenFirstAndThenTheBlade) {
  Jobs jobs;
  jobs.cutter.GetSettings().GetTool(0).DrawThenCut();
  const auto areAskedFor = [&jobs] { return std::ranges::all_of(jobs.list.GetJobs(), &CZR_VyrnCutJob::waitsForUser); };
  EXPECT_EQ(jobs.Build(), "[:cd][:akb]");
  EXPECT_TRUE(areAskedFor() && jobs.list.GetJobs()[0].draws && jobs.list.GetJobs()[0].tools[0].Draws());
  EXPECT_EQ(jobs.Build({.byColor = true}),
            "[ Color #FF0000:c][ Color #FF0000:ak][ Color #0000FF:d][ Color #0000FF:kb]");
  EXPECT_TRUE(areAskedFor());
  jobs.cutter.GetSettings().separatePens = true;
  EXPECT_EQ(jobs.Build(), "[Red:c][Blue:d][:akb]");

  const auto turnTo = [&jobs](CutDrawType type) {
    for (const ObjectPtr& each : jobs.page.GetRoot().GetChildren()) each->SetCutDrawType(type);
    jobs.list.PrepareFromDocument(jobs.page);
    return jobs.Build();
  };
  EXPECT_EQ(turnTo(CutDrawType::Cut), "[:akbcdp]");
  EXPECT_FALSE(areAskedFor());
  jobs.cutter.GetSettings().separatePens = false;
  EXPECT_EQ(turnTo(CutDrawType::Draw), "[:akbcdp]");
  EXPECT_TRUE(areAskedFor()) << "the blade may still be in the cutter";
}

// Else the next job would be sent at once.
TEST(JobList, WhatTheUserChangesIsAStop) {
  for (const auto& [device, stops] :
       {std::pair(DeviceKind::Plotter, 2u), {DeviceKind::PlainHpgl, 3u}, {DeviceKind::Kov, 3u}}) {
    Jobs jobs({.device = device, .toolCount = 2});
    jobs.Build({.byColor = true});
    EXPECT_EQ(jobs.list.CountJobStops(), stops) << jobs.Describe();
  }
  Jobs jobs;
  jobs.list.colorGroups.groups[1].selected = false;
  EXPECT_EQ(jobs.Build({.byColor = true, .byMaterial = true}),
            "[ Color #FF0000_< Custom Draw Preset >:c][ Color #FF0000_Vinyl/thin:ak]")
      << "weeding lines are cut once";
  EXPECT_EQ(jobs.list.CountJobStops(), 2u) << "a pen, then the blade";
}

// Also where only a part of an object lies there, and unless the user wants it otherwise.
TEST(JobList, LinesOnOthersAreCutOnceWhereTheToolIsTheSame) {
  Design design;
  const auto add = [&design](const std::vector<Polyline>& outlines, CutDrawType type = CutDrawType::Cut) {
    CZR_VyrnObject& shape = design.Add(outlines);
    shape.SetCutDrawType(type);
    shape.SetFillType(FillType::None);
  };
  add({Square(1, 1, 4), Square(2, 2, 1)});
  add({Square(2, 2, 1)});
  add({Square(2, 2, 1)}, CutDrawType::Score);
  add({Square(1, 1, 4), Square(3, 3, 1)});
  add({Square(1.01, 1.01, 4)});
  const auto countPaths = [](const CZR_VyrnCutJobList& list) {
    std::vector<CutPath> paths;
    for (const CZR_VyrnObject* const object : list.GetJobs()[0].objects) ZR_CollectCutPaths(*object, paths);
    return paths.size();
  };
  const ModelTraits traits;
  const CutterModel model{"Model", &traits};
  const CutterBrand brand{"Maker", "maker", 1, 1, {&model, 1}, {MatLook::Plain}};
  const CZR_VyrnCutter cutter{brand};
  CZR_VyrnCutJobList list;
  list.PrepareFromDocument(design.page);
  list.BuildJobs({}, cutter);
  EXPECT_EQ(countPaths(list), 5u);
  list.plan.asSeen = false;
  EXPECT_TRUE(list.TakeAnswers(cutter));
  EXPECT_EQ(countPaths(list), 7u);
}

// A drag knife would not free the corner.
TEST(JobList, WhatEndsOnAnotherCutRunsOnAlongThat) {
  constexpr double kInch = 96, kOvercut = 0.05;
  for (const auto& [flags, draws, overcut] : {std::tuple(ModelFlags::OvercutBox, false, kOvercut),
                                              {ModelFlags::OvercutBox, true, 0},
                                              {ModelFlags{}, false, 0.04}}) {
    Jobs jobs({.flags = flags});
    jobs.page.RemoveAllObjects();
    for (const Point at : {Point{1, 1}, {2, 1}, {4, 4}, {4.5, 4.5}}) {
      CZR_VyrnObject& square = jobs.Add({Square(at.x, at.y, 1)});
      square.SetFillColor(at.x == 1 || at.x == 4 ? kRed : kBlue);
      if (draws) square.SetCutDrawType(CutDrawType::Draw);
    }
    CZR_VyrnCutterSettings& settings = jobs.cutter.GetSettings();
    settings.SetToolKind(0, draws ? Preset::Draw : Preset::Cut);
    settings.GetTool(0).overcut = kOvercut * double(settings.stepsPerInch.x);
    jobs.list.PrepareFromDocument(jobs.page);
    jobs.Build();
    double length = 0;
    for (const CZR_VyrnObject* const object : jobs.list.GetJobs()[0].objects) {
      for (const auto& path : object->GetPathList().GetPaths()) {
        length += path->GetLength() / kInch;
        for (const Point at : path->Flatten({.step = 1})) {
          const auto isCut = [at](double left, double top) {
            const Polyline corners = Square(left * kInch, top * kInch, kInch);
            double nearest = kInch;
            for (std::size_t i = 0; i < 4; ++i)
              nearest = std::min(nearest, ZR_DistanceToSegment(at, corners[i], corners[(i + 1) % 4]));
            return nearest < 0.5;
          };
          EXPECT_TRUE(isCut(1, 1) || isCut(2, 1) || isCut(4, 4) || isCut(4.5, 4.5)) << at.x << ", " << at.y;
        }
      }
    }
    EXPECT_NEAR(length, 14 + 4 * overcut, 0.01);
  }
}

TEST(JobList, APenThatDrawsNothingIsNotPutIn) {
  for (const Polyline& above : {Square(0.5, 0.5, 2), Square(1, 1, 1)}) {
    Jobs hidden;
    hidden.page.RemoveAllObjects();
    hidden.AddNamed("under", kRed, CutDrawType::Draw, 0);
    CZR_VyrnObject& cover = hidden.Add({above});
    cover.SetCutDrawType(CutDrawType::Draw);
    cover.SetFillColor(kRed);
    hidden.cutter.GetSettings().GetTool(0).DrawThenCut();
    hidden.cutter.GetSettings().separatePens = true;
    hidden.list.PrepareFromDocument(hidden.page);
    hidden.Build();
    EXPECT_EQ(hidden.list.GetJobs().size(), 1u);
  }

  // The next pen takes its place in the holder.
  Jobs layers({.flags = ModelFlags::CutSelectionBox});
  layers.page.RemoveAllObjects();
  for (const auto& [name, kind] : {std::pair("Card", Preset::Cut), {"Pen 1", Preset::Draw}, {"Pen 2", Preset::Draw}}) {
    CZR_VyrnObject& shape = layers.AddNamed(name, kRed, CutDrawType::Cut, 0);
    shape.SetCutPreset(std::make_shared<Preset>(ZR_MakeMaterialPreset(name, 7, 77, kind)));
    shape.SetSelected(shape.GetName().value != "Pen 1");
  }
  layers.list.onlySelected = true;
  layers.list.PrepareFromDocument(layers.page);
  std::ranges::sort(layers.list.materialGroups.groups, {}, [](const auto& group) { return group.preset.name; });
  EXPECT_EQ(layers.Build({.byMaterial = true}), "[Card:C][Pen 2:P]");
  EXPECT_TRUE(layers.list.GetJobs()[1].waitsForUser);
}

// Be it one pen or several, of one color and preset or each of its own. What is cut neither hides it nor ends there,
// and neither does what is not selected.
TEST(JobList, PensDrawWhatIsSeen) {
  struct Case {
    const char* wanted;
    JobOptions options{};
    bool separatePens = false, onlyOutside = false, onlySelected = false;
  };
  for (const auto& [wanted, options, separatePens, onlyOutside, onlySelected] : {Case{"11 12"},
                                                                                 {"3 8 12", {}, true},
                                                                                 {"3 8 12", {}, true, true},
                                                                                 {"3 8 12", {.byMaterial = true}},
                                                                                 {"3 8 12", {.byColor = true}},
                                                                                 {"4", {}, false, false, true}}) {
    Jobs jobs({.flags = ModelFlags::CutSelectionBox});
    jobs.page.RemoveAllObjects();
    for (const auto& [left, side, pen] : {std::tuple(1., 1., kRed), {1.5, 2., kBlue}, {0.2, 3., CZR_Color()}}) {
      CZR_VyrnObject& square = jobs.Add({Square(left, left, side)});
      square.SetFillColor(CZR_Color(9, 99, int(99 * left)));
      square.SetStrokeType(StrokeType::Color);
      square.SetStrokeColor(pen);
      const Preset preset{.name = std::to_string(left), .type = side < 3 ? Preset::Draw : Preset::Cut};
      square.SetCutPreset(std::make_shared<Preset>(preset));
    }
    jobs.cutter.GetSettings().GetTool(0).DrawThenCut();
    jobs.cutter.GetSettings().separatePens = separatePens;
    ZR_SetCutsOnlyOutside(jobs.list.plan, onlyOutside);
    jobs.list.onlySelected = onlySelected;
    jobs.page.GetSelection().Add(*jobs.page.GetRoot().GetChild(0));
    jobs.list.PrepareFromDocument(jobs.page);
    jobs.Build(options);
    EXPECT_EQ(MeasureJobs(jobs.list), wanted);
  }
}

// Though two black squares look like one. Where they meet, the upper one has the line; if its pen is left out, the
// lower.
TEST(JobList, EachPenDrawsItsOwnShapes) {
  for (const auto& [leftOut, wanted] : {std::pair("", "3 4"), {"broad", "4"}, {"fine", "4"}}) {
    Jobs jobs;
    jobs.page.RemoveAllObjects();
    for (const auto& [name, at] : {std::pair("broad", 1.), {"fine", 1.5}}) {
      const Preset preset{.name = name, .type = Preset::Draw};
      jobs.Add({Square(at, at, 1)}).SetCutPreset(std::make_shared<Preset>(preset));
    }
    jobs.list.PrepareFromDocument(jobs.page);
    for (auto& group : jobs.list.materialGroups.groups) group.SetSelected(group.preset.name != leftOut);
    jobs.Build({.byMaterial = true});
    EXPECT_EQ(MeasureJobs(jobs.list), wanted);
  }
}

// Blue glass on a black square ends at another black one. Both squares are one piece without an edge there, so the line
// is the blue pen's.
TEST(JobList, APenDrawsAnEdgeThatNoOtherOneDraws) {
  Jobs jobs;
  jobs.page.RemoveAllObjects();
  for (const auto& [at, side] : {std::pair(1., 6.), {2., 3.}, {3., 5.}}) {
    CZR_VyrnObject& square = jobs.Add({Square(at, at, side)});
    square.SetCutDrawType(CutDrawType::Draw);
    square.SetStrokeType(StrokeType::None);
    if (side > 3) continue;
    square.SetFillColor(kBlue);
    square.SetFillAlpha(0.5);
  }
  jobs.cutter.GetSettings().GetTool(0).DrawThenCut();
  jobs.list.PrepareFromDocument(jobs.page);
  jobs.Build({.byColor = true});
  EXPECT_EQ(MeasureJobs(jobs.list), "28 12");
}

// A red bar lies across a black square, and has no tick. So black ends there in a line, also under blue glass, whose
// pen draws only the glass's own green line.
TEST(JobList, APenDrawsTheEdgeOfWhatIsLeftOut) {
  Jobs jobs;
  jobs.page.RemoveAllObjects();
  const auto add = [&jobs](const CZR_DoubleRect& box, const CZR_Color& color) -> CZR_VyrnObject& {
    CZR_VyrnObject& shape =
        jobs.Add({{{box.left, box.top}, {box.right, box.top}, {box.right, box.bottom}, {box.left, box.bottom}}});
    shape.SetCutDrawType(CutDrawType::Draw);
    shape.SetStrokeType(StrokeType::None);
    shape.SetFillColor(color);
    return shape;
  };
  add({1, 1, 7, 7}, CZR_Color());
  CZR_VyrnObject& glass = add({0, 2, 8, 6}, kBlue);
  glass.SetFillAlpha(0.5);
  glass.SetStrokeType(StrokeType::Color);
  glass.SetStrokeColor(CZR_Color(0, 255, 0));
  add({3, 0, 4, 9}, kRed);
  jobs.cutter.GetSettings().GetTool(0).DrawThenCut();
  jobs.list.PrepareFromDocument(jobs.page);
  jobs.list.colorGroups.groups.back().selected = false;
  jobs.Build({.byColor = true});
  EXPECT_EQ(MeasureJobs(jobs.list), "34 22");
}

// Neither where two letters or shapes of a logo nearly touch, nor where the spacing is small.
TEST(JobList, NoHoleForAStoneRunsIntoAnother) {
  const auto stones = std::make_shared<CZR_VyrnRhinestoneSettings>();
  stones->m_dSpacing = 0.1;
  Design design;
  for (const double left : {1., 3.05, 3.1}) design.Add({Square(left, 1, 2)}).SetEffect(stones);
  CZR_VyrnCutJobList list;
  list.PrepareFromDocument(design.page);
  list.BuildJobs({}, Jobs().cutter);
  std::vector<CutPath> holes;
  for (const CZR_VyrnObject* const object : list.GetJobs()[0].objects) ZR_CollectCutPaths(*object, holes);
  EXPECT_GT(holes.size(), 100u);
  double nearest = INFINITY;
  for (std::size_t i = 0; i < holes.size(); ++i) {
    for (std::size_t k = 0; k < i; ++k) {
      nearest = std::min(
          nearest, ZR_Distance(holes[i].path->GetCurveBounds().Center(), holes[k].path->GetCurveBounds().Center()));
    }
  }
  EXPECT_GT(nearest, stones->GetDiameter() - 0.3);
}

// As on the next day, for the next sheet, or after another page. What is new is cut.
TEST(JobList, WhatWasTickedAndGivenToLayersIsInThePlan) {
  Jobs jobs;
  CUT_MATERIAL_PRESET_GROUPS& materials = jobs.list.materialGroups;
  const Preset vinyl = materials.groups[3].preset;
  materials.groups[0].SetSelected(false);
  materials.Refile(1, {}, vinyl);
  jobs.list.colorGroups.groups[0].selected = false;
  constexpr JobOptions kVariants[] = {{}, {.byColor = true}, {.byMaterial = true}, {true, true}};
  const auto build = [&jobs, &kVariants] {
    std::vector<std::string> built;
    for (const JobOptions& options : kVariants) built.push_back(jobs.Build(options));
    return built;
  };
  const std::vector<std::string> before = build();
  jobs.list.KeepChoices();
  const CutPlan plan = jobs.list.plan;
  jobs.list.PrepareFromDocument(jobs.page);
  EXPECT_EQ(build(), before);
  jobs.list.KeepChoices();
  EXPECT_TRUE(jobs.list.plan == plan);
  Design other;
  other.Add({Square(1, 1, 1)}).SetFillColor(CZR_Color(0, 255, 0));
  jobs.list.PrepareFromDocument(other.page);
  jobs.list.KeepChoices();
  EXPECT_TRUE(jobs.list.plan == plan);

  jobs.page.GetRoot().GetChild(0)->SetFillColor(CZR_Color(0, 255, 0));
  jobs.list.PrepareFromDocument(jobs.page);
  EXPECT_THAT(jobs.Build({.byColor = true}), testing::HasSubstr("#00FF00:ak"));
}

// A card's film, which has a gradient, had the name of that for its black symbols.
TEST(JobList, AGradientHasAJobWithANameOfItsOwn) {
  Jobs jobs;
  jobs.page.GetRoot().GetChild(0)->SetFillColor(CZR_Color(0, 0, 0));
  CZR_VyrnObject& card = *jobs.page.GetRoot().GetChild(2);
  card.SetFillType(FillType::Gradient);
  ZR_FitGradient(card, std::make_shared<CZR_VyrnGradient>(), nullptr);
  jobs.list.PrepareFromDocument(jobs.page);
  EXPECT_THAT(jobs.Build({.byColor = true}), testing::StartsWith("[ Color #000000:ak][ Gradient from #000000:kb]"));
}

// Each copy has a gradient of its own, which earlier plans name; who has left out one of them gets no more than then.
TEST(JobList, CopiesWithOneGradientAreOneColorUnlessThePlanTellsThemApart) {
  Design design;
  for (const char* const name : {"a", "b", "c"}) {
    CZR_VyrnObject& object = design.Add({Square(1 + 2 * double(name[0] - 'a'), 1, 1)});
    object.SetName(name);
    object.SetFillType(FillType::Gradient);
    ZR_FitGradient(object, std::make_shared<CZR_VyrnGradient>(), nullptr);
  }
  using Plan = std::vector<PlannedColor>;
  const std::pair<Plan, const char*> kCases[] = {
      {{}, "+abc"},
      {{{"gradient 2/3", false}}, "+ac -b"},
      {{{"gradient 1/3", false}, {"gradient 2/3", false}, {"gradient 3/3", false}}, "-abc"},
      {{{"gradient 3/3", true, true}, {"gradient 1/3", false, true}, {"gradient 2/3", false, true}}, "+c -ab"},
      {{{"gradient 1/2", false}}, "+abc"}};
  for (const auto& [plan, expected] : kCases) {
    CZR_VyrnCutJobList list;
    list.plan.colors = plan;
    for (const char* const time : {"first", "again"}) {
      list.PrepareFromDocument(design.page);
      EXPECT_EQ(DescribeColors(list), expected) << time;
      list.KeepChoices();
    }
    const bool isOfOthers = plan.empty() || plan[0].name == "gradient 1/2";
    EXPECT_TRUE(!isOfOthers || list.plan.colors == plan);
  }

  // One that was left out stays so, whatever is drawn later.
  CZR_VyrnCutJobList list;
  list.PrepareFromDocument(design.page);
  list.colorGroups.groups.at(0).selected = false;
  list.KeepChoices();
  EXPECT_EQ(list.plan.colors.size(), 1u);
  for (const bool isRadial : {false, true}) {
    CZR_VyrnObject& object = design.Add({Square(1, 5 + 2 * double(isRadial), 1)});
    object.SetFillType(FillType::Gradient);
    CZR_VyrnGradient gradient;
    if (isRadial) gradient.m_nType = CZR_VyrnGradient::kRadial;
    ZR_FitGradient(object, std::make_shared<CZR_VyrnGradient>(gradient), nullptr);
  }
  list.PrepareFromDocument(design.page);
  ASSERT_EQ(list.colorGroups.groups.size(), 2u);
  for (const CUT_COLOR_GROUP& group : list.colorGroups.groups) EXPECT_EQ(group.selected, group.objects.size() == 1);
}

// Whole, the shine on a ladybird would hide its spots. On one sheet, no piece is made of it anyway.
TEST(JobList, AShineBeginsWithoutItsTickAsAFilmAndKeepsWhatTheUserMakesOfThat) {
  Jobs jobs;
  jobs.page.RemoveAllObjects();
  const auto add = [&jobs](const char* name, const Polyline& outline, const CZR_Color& color) -> CZR_VyrnObject& {
    CZR_VyrnObject& shape = jobs.Add({outline});
    shape.SetName(name);
    shape.SetFillColor(color);
    shape.SetStrokeType(StrokeType::None);
    return shape;
  };
  add("body", Square(1, 1, 4), kRed);
  add("spot", Square(2, 2, 1), {});
  CZR_VyrnObject& shine = add("shine", Square(1.5, 1.5, 2), {});
  shine.SetFillType(FillType::Gradient);
  CZR_VyrnGradient gradient;
  gradient.SetStartEndStops({}, {}, 1, 0);
  ZR_FitGradient(shine, std::make_shared<CZR_VyrnGradient>(gradient), nullptr);
  const auto open = [&jobs](bool byColor) {  // the next window
    jobs.list.KeepChoices();
    jobs.list.PrepareFromDocument(jobs.page);
    jobs.Build({.byColor = byColor});
    return DescribeColors(jobs.list);
  };
  jobs.list.PrepareFromDocument(jobs.page);
  EXPECT_EQ(open(true), "+body +spot -shine");
  for (const CZR_VyrnCutJob& job : jobs.list.GetJobs())
    EXPECT_EQ(ZR_ListCutPaths(CutObjects(job.objects)).size(), 1u) << "a hole below the shine";
  for (const auto& [isWanted, asFilms] : {std::pair(true, "+body +spot +shine"), {false, "+body +spot -shine"}}) {
    jobs.list.colorGroups.groups[2].selected = isWanted;
    EXPECT_EQ(open(true), asFilms);
    EXPECT_EQ(open(false), "+body +spot +shine");
    jobs.list.plan.isPrinted = true;
    open(true);
    jobs.list.plan.isPrinted = false;
    EXPECT_EQ(open(true), asFilms);
  }
  for (CUT_COLOR_GROUP& group : jobs.list.colorGroups.groups) group.selected = false;
  EXPECT_EQ(open(false), "-body -spot -shine") << "alone on its sheet, it would be cut";
  open(true);
  jobs.list.colorGroups.SelectAll();
  EXPECT_EQ(DescribeColors(jobs.list), "+body +spot -shine");
  EXPECT_EQ(jobs.list.colorGroups.GetUsualCount(), 2u);
}

// A ladybird has spots in four blacks, and people load black film once.
TEST(JobList, ColorsThatNobodyTellsApartAreOneFilmUnlessThePlanTellsThemApart) {
  struct Case {
    std::vector<unsigned> colors;  // 0xBBGGRR
    std::vector<PlannedColor> plan;
    const char* expected;
    bool isFaint = false;  // the last one
  };
  const std::vector<unsigned> blacks{0x000000, 0x000500, 0x0000FF, 0x010000, 0x010100};
  const Case kCases[] = {
      {blacks, {}, "+abde +c"},
      {blacks, {}, "+abd +c +e", true},
      {{0x808080, 0x848484, 0x888888, 0xFFFFFF, 0xFBFBFB}, {}, "+a +b +c +de"},  // a row of grays
      {blacks, {{"#000500", false}}, "+ade -b +c"},
      {blacks, {{"#000000", false}, {"#000500", false}, {"#000001", false}, {"#000101", false}}, "-abde +c"},
      {{0x000000, 0x000500, 0x0000FF},
       {{"#000500", true, true}, {"#FF0000", true, true}, {"#000000", true, true}},
       "+b +c +a"},
      {{0x000000, 0x000500, 0x0000FF},
       {{"#FF0000", true, true}, {"#000500", true, true}, {"#000000", true, true}},
       "+c +ba"}};
  for (const auto& [colors, plan, expected, isFaint] : kCases) {
    Design design;
    for (const unsigned color : colors) {
      const std::size_t number = design.page.GetRoot().GetChildren().size();
      CZR_VyrnObject& object = design.Add({Square(1 + 2 * double(number), 1, 1)});
      object.SetName(std::string(1, char('a' + number)));
      object.SetFillColor(CZR_Color(color));
      if (isFaint && number + 1 == colors.size()) object.SetFillAlpha(0.4);
    }
    CZR_VyrnCutJobList list;
    list.plan.colors = plan;
    for (const char* const time : {"first", "again"}) {
      list.PrepareFromDocument(design.page);
      EXPECT_EQ(DescribeColors(list), expected) << time;
      list.KeepChoices();
    }
  }
}

TEST(JobList, AColorKeepsItsForceWhenAnotherBladeIsPutIn) {
  Jobs jobs({.flags = ModelFlags::ForceSlider});
  jobs.model.pressures = {1, 100};
  jobs.Build({.byColor = true});
  CZR_VyrnCutterSettingsToolData tool = jobs.list.GetJobs()[1].tools[0];
  tool.pressure = 50;
  ZR_GiveTool(jobs.list.colorGroups.groups[1], jobs.cutter, tool);
  jobs.cutter.GetSettings().GetTool(0).bladeOffset = 9;
  jobs.Build({.byColor = true});
  for (const CZR_VyrnCutJob& job : jobs.list.GetJobs()) EXPECT_EQ(job.tools[0].bladeOffset, 9);
  EXPECT_EQ(jobs.list.GetJobs()[1].tools[0].pressure, 50);
}

// Plain vinyl would be cut through its liner with the force for reflective film.
TEST(JobList, AColorKeepsItsForceWhereThatOfTheOthersIsAdjustedOrTheirPresetIsMissing) {
  Jobs jobs({.flags = ModelFlags::ForceSlider});
  jobs.model.pressures = {1, 200};
  CZR_VyrnCutterSettings& settings = jobs.cutter.GetSettings();
  const auto choose = [&settings](const char* name, long force) {
    const Preset preset = ZR_MakeMaterialPreset(name, 7, force, Preset::Cut);
    settings.SetMaterialPreset(settings.GetTool(0), *settings.GetMaterialPresets().InsertUserPreset(preset));
  };
  const auto getForce = [&jobs] {
    jobs.Build({.byColor = true});
    return jobs.list.GetJobs()[1].tools[0].pressure;
  };
  choose("Reflective", 140);
  EXPECT_EQ(getForce(), 140);
  CZR_VyrnCutterSettingsToolData own = settings.GetTool(0);
  own.pressure = 30;
  ZR_GiveTool(jobs.list.colorGroups.groups[1], jobs.cutter, own);

  const CZR_String planned = settings.DescribeMaterial();
  settings.DeleteMaterialPreset("Reflective");
  settings.TakeMaterial(planned);
  EXPECT_EQ(settings.GetTool(0).pressure, 140);
  EXPECT_EQ(getForce(), 30) << "on another computer";
  settings.GetTool(0).pressure = 150;
  settings.TakeMaterial(settings.DescribeMaterial());
  EXPECT_EQ(getForce(), 30) << "adjusted, and opened again";
  choose("Card", 100);
  settings.GetTool(0).pressure = 110;
  settings.GetTool(0).LeaveMaterialPreset();
  EXPECT_EQ(getForce(), 110) << "another material";
}

TEST(JobList, LayersAreCutWithTheirPresetsAsTheyAreNowOrAsLastTimeWhereTheyAreMissing) {
  Jobs jobs({.flags = ModelFlags::ForceSlider});
  jobs.model.pressures = {1, 100};
  CZR_VyrnCutterSettings& settings = jobs.cutter.GetSettings();
  const auto getForce = [&jobs] {
    jobs.Build({.byMaterial = true});
    return jobs.list.GetJobs()[3].tools[0].pressure;
  };
  EXPECT_EQ(getForce(), 77);
  jobs.list.KeepToolsOfLayers(jobs.cutter, settings);
  settings.DeleteMaterialPreset("Vinyl/thin");
  EXPECT_EQ(getForce(), 77) << "on another computer";
  EXPECT_EQ(jobs.list.NamePresetsNotHere(jobs.cutter), "");
  settings.GetMaterialPresets().InsertUserPreset(ZR_MakeMaterialPreset("Vinyl/thin", 7, 99, Preset::Cut));
  EXPECT_EQ(getForce(), 99);
  jobs.list.plan.materials.clear();
  settings.DeleteMaterialPreset("Vinyl/thin");
  EXPECT_NE(getForce(), 99);
  EXPECT_EQ(jobs.list.NamePresetsNotHere(jobs.cutter), "Vinyl/thin");
}

TEST(JobList, MaterialsBringTheirValues) {
  Jobs jobs;
  CUT_MATERIAL_PRESET_GROUPS& materials = jobs.list.materialGroups;
  EXPECT_EQ(jobs.Build({.byMaterial = true}),
            "[< Custom Draw Preset >:c][< Custom Draw Preset >:d][< Custom Cut Preset >:kb][Vinyl/thin:ak]");
  EXPECT_EQ(jobs.list.GetJobs()[3].tools[0].pressure, 77);
  EXPECT_TRUE(jobs.list.GetJobs()[0].tools[0].Draws());
  jobs.list.savePath = CZR_Path("/x/cut.plt");
  EXPECT_EQ(jobs.list.GetJobFile(3).GetPath(), "/x/cut_J4Vinyl-thin.plt");
  EXPECT_EQ(jobs.list.GetJobFile(2).GetPath(), "/x/cut_J3Custom Cut Preset.plt");

  materials.groups[0].SetSelected(false);
  materials.groups[2].entries[1].selected = false;
  EXPECT_EQ(materials.Refile(1, {}, Preset(materials.groups[3].preset)), 2u);
  EXPECT_EQ(materials.Refile(2, 0, {.name = "Card"}), 2u);
  EXPECT_EQ(jobs.Build({.byColor = true, .byMaterial = true}),
            "[ Color #FF0000_Card:a][ Color #FF0000_Vinyl/thin:k][ Color #0000FF_< Custom Cut Preset >:b][ Color "
            "#0000FF_Vinyl/thin:kd]");
  jobs.traits.gathersCuts = true;
  EXPECT_EQ(jobs.Build({.byMaterial = true}), "[< Custom Cut Preset >:akb][Vinyl/thin:d]");
  EXPECT_EQ(jobs.Build({.byMaterial = true, .pensFirst = true}), "[Vinyl/thin:d][< Custom Cut Preset >:akb]");
}

// A card with a window that is a line, as a filled one would be a film; a fold that is longer than it, and a line for
// the pen in the second holder.
TEST(JobList, NothingIsDoneOnAPieceThatHasBeenCutOut) {
  for (int variant = 0; variant < 8; ++variant) {
    const JobOptions options{.byColor = (variant & 1) != 0, .byMaterial = (variant & 2) != 0};
    Jobs jobs({.device = variant & 4 ? DeviceKind::PlainHpgl : DeviceKind::Plotter, .toolCount = 2});
    jobs.page.RemoveAllObjects();
    const auto add = [&](CZR_VyrnObject& object, const char* name, const CZR_Color& color) -> CZR_VyrnObject& {
      object.SetName(name);
      object.SetFillColor(color);
      object.SetCutPreset(std::make_shared<Preset>(Preset{.name = name, .type = Preset::Cut}));
      return object;
    };
    add(jobs.Add({Square(1, 1, 4)}), "card", kRed);
    CZR_VyrnObject& window = add(jobs.Add({Square(2, 2, 1)}), "window", kBlue);
    window.SetFillType(FillType::None);
    window.SetStrokeColor(kBlue);
    add(jobs.Add({{{0.5, 3.5}, {5.5, 3.5}}}, PathEnd::Open), "fold", CZR_Color(0, 255, 0));
    CZR_VyrnObject& line = add(jobs.Add({{{2, 4}, {4, 4}}}, PathEnd::Open), "line", kBlue);
    line.SetCutPreset(std::make_shared<Preset>(Preset{.name = "pen", .type = Preset::Draw}));
    line.SetCutDrawType(CutDrawType::Draw);
    line.SetTool(1);
    jobs.list.PrepareFromDocument(jobs.page);
    const std::string built = jobs.Build(options);
    std::string done;
    for (const CZR_VyrnCutJob& job : jobs.list.GetJobs()) {
      for (const CZR_VyrnObject* const object : job.objects) done += object->GetName().value[0];
    }
    EXPECT_THAT(done, testing::UnorderedElementsAre('c', 'w', 'f', 'l')) << built;
    EXPECT_THAT(jobs.list.GetJobs().back().objects, testing::Contains(jobs.page.GetRoot().GetChild(0))) << built;

    jobs.list.plan.order.sort = CZR_VyrnCutOrderOptions::BackToFront;
    jobs.list.PrepareFromDocument(jobs.page);
    jobs.Build({.byColor = true});
    EXPECT_EQ(jobs.list.GetJobs()[0].color, kRed) << "the user's own order";
  }
}

// A flower of red petals and a yellow middle, with a black ring between them: no fill makes it a hole.
TEST(JobList, ARingOfItsOwnColorIsAFilmAmongOthers) {
  Jobs jobs({.device = DeviceKind::PlainHpgl});
  jobs.page.RemoveAllObjects();
  jobs.Add({Square(1, 1, 4)}).SetFillColor(kRed);
  CZR_VyrnObject& ring = jobs.Add({Square(2, 2, 2)});
  ring.SetFillType(FillType::None);
  ring.SetStrokeColor({});
  jobs.Add({Square(2, 2, 2)}).SetFillColor({255, 255, 0});
  jobs.list.PrepareFromDocument(jobs.page);
  jobs.Build({.byColor = true});
  EXPECT_EQ(jobs.list.GetJobs().front().color, kRed);
}

// Most drawings are fills with black on top. A little black below them does not change that.
TEST(JobList, AColorIsLaidOnThoseOnWhichItLies) {
  struct Case {
    // Shapes from the back: color, left, top and side. R is a see-through red, o a black outline without a fill, t one
    // around the upper left half, q a black ring, and n and m are blacks that nobody tells from k.
    const char *what, *shapes, *films;
  };
  constexpr Case kCases[] = {
      {"a sign", "k 0.8 0.8 1 y 1 1 4 k 1.5 1.5 1.5 k 3.2 1.5 1.5 k 1.5 3.2 1.5", "yk"},
      {"a silhouette, seen through its fill", "y 7 7 0.2 k 1 1 4 y 1.2 1.2 3.6 k 1.5 1.5 1.4 k 3.2 1.5 1.4 k 3 3 1.7",
       "ky"},
      {"side by side: as they were met", "y 1 1 2 k 3 1 2 y 5 1 1", "yk"},
      {"a red spot would vanish under its card", "y 1 1 2 R 1.5 1.5 1 r 4 4 4 y 4.5 4.5 3", "yr"},
      {"a black outline would cover what it is around", "k 7 7 0.2 y 1 1 4 o 1 1 4 k 2 2 1", "ky"},
      {"so would a black frame behind all", "y 8 8 0.2 o 1 1 4 y 1.2 1.2 3.6 k 2 2 1", "ky"},
      {"or in front, however much text the sign has",
       "y 1.2 1.2 3.6 k 1.3 1.3 1.6 k 3 1.3 1.6 k 1.3 3 1.6 k 3 3 1.6 o 1 1 4", "ky"},
      {"but a ring goes on under nothing", "q 0.9 0.9 4.2 y 1 1 4 k 2 2 1", "yk"},
      {"a triangle covers nothing that lies beside it", "k 1.2 7 0.2 r 3.5 3.5 1 k 3.7 3.7 0.5 t 1 1 4", "rk"},
      {"a black outline on its own area would cover that", "r 1 1 4 o 1 1 4 y 2 2 1", "kry"},
      {"the same with an eye, whose outline may vanish", "y 1 1 4 o 1 1 4 r 2 2 1 o 2 2 1", "kyr"},
      {"the same with a see-through spot, which is not on the outline", "y 1 1 4 r 7 7 1 o 1 1 4 R 2 2 1", "kyr"},
      {"a dot below a red one", "k 1 1 2 r 7 7 1 n 4 4 2 r 4.5 4.5 1", "kr"},
      {"a dot below a shadow, under which it would vanish", "k 1 1 2 r 7 7 1 n 4 4 2 R 4.5 4.5 1", "krn"},
      {"an outline on a black one", "n 7 1 1 r 7 7 1 m 1 1 4 o 2 2 1", "nr"},
      {"each lies on the next one, the last one least", "y 8 8 0.2 k 1 1 3 r 2 2 3.2 y 3.5 3.5 3 k 5.5 5.5 1.5",
       "kry"}};
  const std::map<char, CZR_Color> colors = {
      {'k', {}},  {'o', {}}, {'t', {}}, {'q', {}}, {'m', {5, 0, 0}}, {'n', {0, 5, 0}}, {'y', {255, 255, 0}},
      {'r', kRed}};
  for (const auto& [what, shapes, films] : kCases) {
    Design design;
    std::istringstream words(shapes);
    char color = 0;
    for (double left, top, side; words >> color >> left >> top >> side;) {
      std::vector<Polyline> outlines{Square(left, top, side)};
      if (color == 't') outlines[0].erase(outlines[0].begin() + 2);
      if (color == 'q') outlines.push_back(Square(left + 0.2, top + 0.2, side - 0.4));
      CZR_VyrnObject& shape = design.Add(outlines);
      shape.SetFillColor(colors.at(char(std::tolower(color))));
      if (color == 'R') shape.SetFillAlpha(0.5);
      if (color != 'o' && color != 't') continue;
      shape.SetFillType(FillType::None);
      shape.SetStrokeColor({});
    }
    CZR_VyrnCutJobList list;
    const auto prepare = [&] {
      list.PrepareFromDocument(design.page);
      std::string names;
      for (const CUT_COLOR_GROUP& group : list.colorGroups.groups)
        names += std::ranges::find(colors, group.color, &std::pair<const char, CZR_Color>::second)->first;
      return names;
    };
    EXPECT_EQ(prepare(), films) << what;
    std::ranges::reverse(list.colorGroups.groups);  // as the user drags them
    for (CUT_COLOR_GROUP& group : list.colorGroups.groups) group.isPlaced = true;
    list.KeepChoices();
    std::string dragged = films;
    std::ranges::reverse(dragged);
    EXPECT_EQ(prepare(), dragged) << what;
  }
}

// A dog with a black outline: its yellow ear lies on a black one, but its black eye on yellow.
TEST(JobList, FilmsAreLaidOnEachOtherAsTheyAreCut) {
  constexpr double kHead = 4 * 4, kFace = 4 * 3, kEar = 4 * 1, kEye = 4 * 0.5;  // inches around each
  Design design;
  const auto add = [&design](double at, double size, const CZR_Color& color) {
    CZR_VyrnObject& shape = design.Add({Square(at, at, size)});
    shape.SetFillColor(color);
    shape.SetStrokeColor(color);
  };
  const CZR_Color yellow(255, 255, 0);
  add(1, 4, CZR_Color());
  add(1.5, 3, yellow);
  add(2, 1, CZR_Color());
  add(2.25, 0.5, yellow);
  Jobs jobs;
  jobs.list.PrepareFromDocument(design.page);
  const auto measure = [&jobs] {
    jobs.Build({.byColor = true});
    std::vector<double> lengths;
    for (const CZR_VyrnCutJob& job : jobs.list.GetJobs()) {
      double& length = lengths.emplace_back();
      for (const CutPath& each : ZR_ListCutPaths(CutObjects(job.objects))) length += each.path->GetLength() / 96;
    }
    return lengths;
  };
  using testing::DoubleNear, testing::ElementsAre;
  EXPECT_THAT(measure(), ElementsAre(DoubleNear(kHead, 0.1), DoubleNear(kFace + kEar + kEye, 0.1)))
      << "black, whose ear is the head seen through yellow, then yellow, which ends at the black ear";
  ZR_MoveToGap(jobs.list.colorGroups.groups, 0, 2);
  EXPECT_THAT(measure(), ElementsAre(DoubleNear(kFace, 0.1), DoubleNear(kHead + kFace + kEar + kEye, 0.1)))
      << "yellow, then black, which ends at the yellow face and eye";
  jobs.list.colorGroups.groups[0].selected = false;
  EXPECT_THAT(measure(), ElementsAre(DoubleNear(kHead + kFace + kEar + kEye, 0.1))) << "no yellow is laid";
}

// However many jobs each holder has: the card is cut out last, and the user is asked for each pen.
TEST(JobList, TwoHoldersShareACard) {
  std::mt19937 random(7);
  const auto pick = [&random](int count) { return int(random() % unsigned(count)); };
  for (int turn = 0; turn < 500; ++turn) {
    Jobs jobs({.device = pick(3) ? DeviceKind::Plotter : DeviceKind::PlainHpgl, .toolCount = 2});
    CZR_VyrnCutterSettings& settings = jobs.cutter.GetSettings();
    settings.separatePens = pick(2);
    for (long slot = 0; slot < 2; ++slot) settings.GetTool(slot).takesAllLines = true;
    jobs.page.RemoveAllObjects();
    for (int i = 0; i < 6; ++i) {
      CZR_VyrnObject& object = jobs.Add({i == 0 ? Square(1, 1, 8) : Square(i * 1.2, 2, 1)});
      const CutDrawType type = i > 0 && pick(2) ? CutDrawType::Draw : CutDrawType::Cut;
      const Preset preset{.name = pick(2) ? "thin" : "thick",
                          .type = type == CutDrawType::Draw ? Preset::Draw : Preset::Cut};
      object.SetStrokeColor(std::array{kRed, kBlue, CZR_Color(0, 255, 0)}[std::size_t(pick(3))]);
      object.SetCutPreset(std::make_shared<Preset>(preset));
      object.SetCutDrawType(type);
      object.SetTool(pick(2));
    }
    jobs.list.plan.byStroke = true;
    jobs.list.PrepareFromDocument(jobs.page);
    jobs.Build({.byColor = pick(2) == 1, .byMaterial = pick(2) == 1});
    ASSERT_THAT(jobs.list.GetJobs().back().objects, testing::Contains(jobs.page.GetRoot().GetChild(0))) << turn;
    for (const CZR_VyrnCutJob& job : jobs.list.GetJobs()) {
      for (const CZR_VyrnObject* const object : job.objects) {
        if (object->GetCutDrawType().value != CutDrawType::Draw || !settings.separatePens) continue;
        ASSERT_EQ(job.pen, ZR_PenManager().FindNearestPen(object->GetStrokeColor().value)) << turn;
      }
    }
  }
}

TEST(JobList, TilesFollowTheDesignAndThoseSwitchedOffAreNotCut) {
  Jobs jobs;
  CZR_VyrnTilingData& tiling = jobs.page.tiling;
  ZR_UpdateTilingArea(tiling, jobs.page);
  ASSERT_EQ(tiling.tiles, (std::vector<CZR_VyrnTilingData_Tile>{{{87, 87, 1161, 201}}}));
  tiling.tiles = {{{37, 87, 100, 201}, false}, {{100, 87, 1111, 201}}};
  ZR_UpdateTilingArea(tiling, jobs.page);
  EXPECT_EQ(tiling.tiles[1].area.left, 150);
  EXPECT_EQ(ZR_TileAt(tiling, {2, 1}), 1u);
  for (const auto& [right, follows] : {std::pair(1300L, 1300L), {1100L, 1161L}}) {  // the border was dragged
    CZR_VyrnTilingData byHand = tiling;
    byHand.columns.split = CZR_VyrnTilingData::Custom;
    byHand.tiles[1].area.right = right;
    ZR_UpdateTilingArea(byHand, jobs.page);
    ASSERT_EQ(byHand.tiles.size(), 2u);
    EXPECT_EQ(byHand.tiles[1].area, (CZR_Rect{150, 87, follows, 201}));
  }

  EXPECT_FALSE(jobs.list.SetSplitsIntoTiles(true));
  jobs.Build();
  jobs.list.BuildJobsForPage(jobs.page);
  EXPECT_EQ(jobs.Describe(), "[ Tile 2:<kb]");
  EXPECT_EQ(jobs.list.GetJobs()[0].objects[0]->GetBounds(), (CZR_DoubleRect{150, 96, 192, 192}));
  tiling.tiles[1].active = false;
  jobs.Build();
  jobs.list.BuildJobsForPage(jobs.page);
  EXPECT_EQ(jobs.Describe(), "");

  jobs.list.plan.copies = {.isOn = true, .fit = true, .spacing = {0.1, 0.1}};  // of 9 x 1 inches
  EXPECT_EQ(std::pair(jobs.list.GetCopies().columns, jobs.list.GetCopies().rows), std::pair(1L, 11L));
}

TEST(Copies, HaveSpacingOnlyBetweenThem) {
  const CopyGrid copies({.fit = true, .spacing = {0.1, 0.1}}, {3.92, 4.3}, {12, 12});
  EXPECT_EQ(std::pair(copies.columns, copies.rows), std::pair(3L, 2L));
  EXPECT_NEAR(ZR_Distance(copies.GetSize(), {11.96, 8.7}), 0, 1e-9);
}

TEST(JobList, ATileWithNothingOfAColorIsNotWeeded) {
  Jobs jobs;
  for (long i = 0; i < 3; ++i) jobs.page.tiling.tiles.push_back({{i * 240, 0, i * 240 + 240, 480}});
  jobs.Add({{{0.5, 0.5}, {7, 0.5}, {7, 3}, {0.5, 3}}}).SetCutDrawType(CutDrawType::ColorLayerKeyCut);
  jobs.list.PrepareFromDocument(jobs.page);
  jobs.list.SetSplitsIntoTiles(true);
  jobs.Build({.byColor = true});
  jobs.list.BuildJobsForPage(jobs.page);
  std::vector<std::pair<CZR_String, std::size_t>> cut;
  for (const CZR_VyrnCutJob& job : jobs.list.GetJobs()) cut.emplace_back(job.name, job.objects.size());
  EXPECT_THAT(cut,
              testing::ElementsAre(std::pair(" Color #FF0000 Tile 1", 2u), std::pair(" Color #0000FF Tile 3", 2u)));
}

TEST(JobList, TilesBeyondTheMatAreMovedOntoIt) {
  Jobs jobs;
  jobs.cutter.GetSettings().cutMode = CutMode::Origin;
  jobs.page.RemoveAllObjects();
  jobs.Add({{{1, 1}, {21, 1}, {21, 2}, {1, 2}}});
  jobs.Add({Square(19, 3, 1)});
  jobs.list.PrepareFromDocument(jobs.page);
  EXPECT_TRUE(jobs.list.SetSplitsIntoTiles(true));
  const struct {
    std::vector<CZR_VyrnTilingData_Tile> tiles;
    std::vector<CZR_DoubleRect> cut;  // inches
    std::optional<std::size_t> outOfReach;
    bool isPrinted = false;
  } cases[] = {
      {{{{0, 0, 1056, 480}}, {{1056, 0, 2112, 480}}}, {{1, 1, 11, 2}, {2, 1, 12, 2}, {10, 3, 11, 4}}, {}},
      {{{{0, 0, 1056, 480}}, {{1056, 0, 2112, 480}}}, {{1, 1, 11, 2}, {11, 1, 12, 2}}, {}, true},
      {{{{0, 0, 384, 480}}, {{384, 0, 2112, 480}}}, {{1, 1, 4, 2}, {0, 1, 12, 2}}, 1},
      {{{{0, 0, 2112, 480}}}, {{1, 1, 12, 2}}, 0},
  };
  for (const auto& each : cases) {
    jobs.page.tiling.tiles = each.tiles;
    jobs.Build();
    EXPECT_EQ(jobs.list.GetBounds().right, 12 * 96);  // the test of the area goes around them
    EXPECT_EQ(jobs.list.FindTileOutOfReach(jobs.page.tiling), each.outOfReach);
    jobs.list.BuildJobsForPage(jobs.page, each.isPrinted);
    std::vector<CZR_DoubleRect> cut;
    for (const CZR_VyrnCutJob& job : jobs.list.GetJobs()) {
      for (const CZR_VyrnObject* const piece : job.objects) {
        const auto [left, top, right, bottom] = piece->GetBounds();
        cut.push_back({std::round(left) / 96, std::round(top) / 96, std::round(right) / 96, std::round(bottom) / 96});
        EXPECT_TRUE(ZR_Inset(jobs.list.GetPlacedBox(job, jobs.cutter), -0.1).Contains(piece->GetBounds()));
      }
    }
    EXPECT_EQ(cut, each.cut);
  }

  // The marks are asked for last, when the jobs are split already.
  jobs.page.tiling.tiles = cases[0].tiles;
  jobs.Build();
  for (const bool isPrinted : {false, true}) {
    jobs.list.BuildJobsForPage(jobs.page, isPrinted);
    EXPECT_EQ(jobs.list.GetJobs().back().tileShift == Point{}, isPrinted);
  }

  // Two that lie on the same part of the mat still have a sheet each.
  jobs.page.tiling.tiles = {{{1152, 0, 1536, 480}}, {{1536, 0, 1920, 480}}};
  jobs.Build({.byColor = true});
  jobs.list.BuildJobsForPage(jobs.page);
  ASSERT_EQ(jobs.list.GetJobs()[0].tile, jobs.list.GetJobs()[1].tile);
  EXPECT_EQ(jobs.list.GetPlacedBox(jobs.list.GetJobs()[0], jobs.cutter).bottom, 2 * 96);

  // Too wide by a hair, the tile would lose the design's right edge.
  jobs.page.GetRoot().GetChild(0)->SetPosition(1.003, 1);
  jobs.page.tiling.tiles = {{{0, 0, 864, 480}}, {{864, 0, 2112, 480}}};
  jobs.list.PrepareFromDocument(jobs.page);
  jobs.Build();
  EXPECT_EQ(jobs.list.FindTileOutOfReach(jobs.page.tiling), 1u);
}

TEST(JobList, APrintedSheetIsNotCutBetweenItsTiles) {
  Jobs jobs;
  jobs.page.RemoveAllObjects();
  jobs.Add({Square(1, 1, 4)});
  jobs.page.tiling.tiles = {{{0, 0, 288, 480}}, {{288, 0, 480, 480}}};
  jobs.page.tiling.columns.overlaps = true;
  jobs.page.tiling.columns.overlap = 0.5;
  jobs.list.PrepareFromDocument(jobs.page);
  jobs.list.SetSplitsIntoTiles(true);
  for (const auto& [isPrinted, length] : {std::pair(false, 26), {true, 16}}) {
    jobs.Build();
    jobs.list.BuildJobsForPage(jobs.page, isPrinted);
    double cut = 0;
    for (const CZR_VyrnCutJob& job : jobs.list.GetJobs()) {
      std::vector<CutPath> paths;
      for (const CZR_VyrnObject* const piece : job.objects)
        piece->Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
      for (const CutPath& each : paths) {
        for (const PathSegment& segment : each.path->GetSegments())
          cut += ZR_Distance(segment.start->position, segment.end->position) / 96;
      }
    }
    EXPECT_NEAR(cut, length, 0.01) << isPrinted;
  }
}

// All that takes long asks whether to stop. Who stops other jobs still has those that there were.
TEST(JobList, WorksOutNothingTwiceWhileItWouldBeTheSame) {
  Jobs it;
  const std::string before = it.Build();
  ASSERT_FALSE(before.empty());
  const StopScope scope([] { return true; });
  EXPECT_EQ(it.Build(), before);
  EXPECT_THROW(it.Build({.byColor = true}), WorkStopped);
  EXPECT_EQ(it.Describe(), before);
}

// What was prepared before is gone by then.
TEST(JobList, HasNothingToCutOnceItsPreparationWasStopped) {
  Jobs it;
  ASSERT_GT(it.list.BuildJobs({}, it.cutter), 0u);
  EXPECT_THROW(
      {
        const StopScope scope([] { return true; });
        it.list.SetPrinted(std::make_shared<PrintedSheet>());
      },
      WorkStopped);
  EXPECT_EQ(it.list.BuildJobs({}, it.cutter), 0u);
  it.list.SetPrinted(nullptr);
  EXPECT_GT(it.list.BuildJobs({}, it.cutter), 0u);
}
