// The questions before a cut: each with a job that would ruin a sheet, and none without that fault.
#include "cutting/dialogs/CutDoubts.h"

#include "cutting/dialogs/CutSession.h"
#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "tests/cutting/devices/Workshop.h"
#include "tests/cutting/dialogs/Workspace.h"
#include "tests/text/Letters.h"
#include "text/Typing.h"

namespace {

// Runs a table of spoiled jobs through the doubt finder, one fresh fixture per row. The fixture
// stubs two cut dialogs for its lifetime and rebuilds the jobs from the page each time it is
// asked. A row first has to raise no doubt on a plain job, then exactly one after its spoil
// function has changed the page, document, cutter or plan.
struct Asked : Workshop {
  explicit Asked(const char* brand) : Workshop(BrandNamed(brand), SIZE_MAX, false) {
    for (const CutDialog each : {CutDialog::PrintCut, CutDialog::PrintCutMarks})
      ZR_CutDialogs()[each] = [](CutSession&) { return Code(); };
  }
  ~Asked() { ZR_CutDialogs() = dialogs; }

  // Jobs are rebuilt on every call, so a change made by a spoil function, such as setting
  // plan.inTiles, takes effect only at the next Ask.
  std::vector<Doubt> Ask(bool isPrinted = false) {
    session.jobs.SetSplitsIntoTiles(session.jobs.plan.inTiles);
    session.jobs.PrepareFromDocument(page);
    session.jobs.BuildJobs(session.jobs.plan.jobs, cutter);
    return ZR_FindDoubts(session, isPrinted);
  }

  // Copied before the constructor body puts in its stubs, so the destructor can hand back the
  // table as it was.
  std::map<CutDialog, std::function<Code(CutSession&)>> dialogs = ZR_CutDialogs();
  Workspace workspace{document};
  CutSession session{workspace, document, cutter};
};

// Zigzag of 40 points: x advances by 0.01 while y swaps between 5 and 4, so ToAndFro(2) runs from
// (2, 5) to (2.39, 4).
Polyline ToAndFro(double left) {
  Polyline line;
  for (int i = 0; i < 40; ++i) line.push_back({left + i * 0.01, i % 2 ? 4. : 5.});
  return line;
}

struct Case {
  const char* question;
  const char* brand;
  // Part of the expected text, which tells apart the rows that share a question name, as those for
  // "fit" do.
  const char* tells;
  std::function<void(Asked&)> spoil;
};

const Case kCases[] = {
    {"marks", "kov", "cut beside its print", [](Asked& its) { its.page.printed = std::make_shared<PrintedSheet>(); }},
    {"fit", "plottergeneric", "the shapes stay open", [](Asked& its) { its.Add({Square(10, 4, 4)}); }},
    {"fit", "brother", "largest mat, 12 × 24 in",
     [](Asked& its) {
       its.document.SetMatSizeUnits({30000, 30000}), its.Add({Square(1, 1, 25)});
     }},
    {"fit", "knk", "across the cutter, which takes 15 in",
     [](Asked& its) {
       its.cutter.SelectModelByName("Zing");

       its.document.SetMatSizeUnits({30000, 30000}), its.Add({Square(1, 1, 25)});
     }},
    {"fit", "plottergeneric", "Tile 1 does not fit",
     [](Asked& its) {
       its.Add({Square(4, 4, 16)});
       its.session.jobs.plan.inTiles = true;
       its.page.tiling.tiles = {{{0, 0, 96 * 20, 96 * 20}}};
     }},
    {"lacking", "plottergeneric", "missing in their font",
     [](Asked& its) {
       its.page.AddObject(ZR_MakeText("a\uE123", {.font = InstalledFont(), .size = 1}, TextKind::Straight))
           ->SetPosition(4, 4);
     }},
    {"stitches", "plottergeneric", "to shreds",
     [](Asked& its) { its.Add({ToAndFro(4)}, PathEnd::Open).SetFillType(FillType::None); }},
    {"presets", "plottergeneric", "Vinyl/thin",
     [](Asked& its) {
       its.session.jobs.plan.jobs.byMaterial = true;
       its.Add({Square(4, 4, 1)})
           .SetCutPreset(std::make_shared<CZR_VyrnCutMaterialPreset>(CZR_VyrnCutMaterialPreset{.name = "Vinyl/thin"}));
     }},
};

TEST(CutDoubts, EachIsAskedOfAJobThatItWouldSpoil) {
  // A question added to the list without a row in kCases fails here.
  for (const CutQuestion& each : ZR_ListCutQuestions())
    EXPECT_TRUE(std::ranges::count(kCases, std::string_view(each.name), &Case::question)) << each.name;
  for (const auto& [question, brand, tells, spoil] : kCases) {
    Asked its(brand);
    its.Add({Square(1, 1, 1)});
    its.Add({ToAndFro(2)}).SetFillType(FillType::None);  // a picture's cut line, around feathers
    EXPECT_TRUE(its.Ask().empty()) << question;
    spoil(its);
    const std::vector<Doubt> doubts = its.Ask();
    EXPECT_EQ(doubts.size(), 1u) << question << ": " << tells;
    // EXPECT_EQ does not stop the test, so an empty result must skip the reads of doubts[0].
    if (doubts.empty()) continue;
    EXPECT_EQ(doubts[0].name, std::string_view(question));
    EXPECT_THAT(doubts[0].text, testing::HasSubstr(tells));
  }
}

}  // namespace
