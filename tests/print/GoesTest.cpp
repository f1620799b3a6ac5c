// A sheet that is sent in several goes: color after color, a selection again, the rest on the next day. On a cutter of
// each kind, and on a laser, the goes together must do what one job does, to a step.
#include <map>

#include "core/files/VyrnAppFolders.h"
#include "document/DocumentHooks.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "engrave/VyrnDeviceKovEngraver.h"
#include "print/PrintedMarks.h"
#include "project/ProjectFile.h"
#include "project/ProjectPageCodec.h"
#include "tests/cutting/devices/Decoders.h"
#include "tests/engrave/Burner.h"
#include "tests/text/Letters.h"
#include "text/TextItems.h"

namespace {

// Sends one sheet to a cutter or laser in several goes, and compares what is cut with the lines of
// a single job. A Way lists the goes; Trial fits the shared Workshop to a setting and makes a new
// Sheet for the single job and another for the goes. Sheet changes the document as a Go asks,
// builds the jobs, and turns the bytes sent back into lines in millimetres. Trial then asks
// whether the lines of each side lie on those of the other. Use must come first for each setting,
// as it resets the machine and drops the lines kept from the last one.
enum class Paint : unsigned { Red = 0x0000FF, Blue = 0xFF0000 };  // packed
using enum Paint;

enum class Before { Nothing, Reopen, Undo, Move };

// What one sending takes from the sheet, and what happens to the document just before it. An empty
// Go sends all of it.
struct Go {
  std::optional<Paint> color{}, selected{}, layer{};  // none: all
  bool byColor = false, inTiles = false;
  std::optional<std::size_t> tile{};
  std::optional<ToolKind> tool{};  // that is in the cutter; a laser engraves what is drawn
  Before before = Before::Nothing;

  // Whether only some of the shapes are sent, which matters where a part is placed by its own
  // bounds. Layers and tiles do not count here.
  bool IsParted() const { return color || selected; }
};

struct Way {
  const char* name;
  std::vector<Go> goes;
};
// The goes of a way must cover the sheet between them. CanGo and Expect look at the first go for
// tiles and parts, and CanGo at the last one for what happens before it, so goes that differ in
// these would be judged wrongly. Lines cut twice, as by pass after pass, do no harm.
const Way kWays[] = {
    {"pass after pass", {{}, {}}},
    {"color after color", {{.color = Blue}, {.color = Red}}},
    {"a job for each color", {{.byColor = true}}},
    {"layer after layer", {{.layer = Blue}, {.layer = Red}}},
    {"selection after selection", {{.selected = Red}, {.selected = Blue}}},
    {"tool after tool", {{.tool = ToolKind::Draw}, {.tool = ToolKind::Cut}}},
    {"tile after tile", {{.inTiles = true, .tile = 0}, {.inTiles = true, .tile = 1}}},
    {"colors in tiles", {{.color = Red, .inTiles = true}, {.color = Blue, .inTiles = true}}},
    {"selections in tiles", {{.selected = Red, .inTiles = true}, {.selected = Blue, .inTiles = true}}},
    {"reopened", {{.color = Red}, {.color = Blue, .before = Before::Reopen}}},
    {"undone", {{.selected = Red}, {.selected = Blue, .before = Before::Undo}}},
    {"moved since the print", {{}, {.before = Before::Move}}},
};

// These are indexes into Settings and into kNames, so both lists must keep one order.
enum Setting {
  Plain,
  Mirrored,
  Turned,
  FromOrigin,
  Centred,
  Copied,
  Joined,
  Weeded,
  Beyond,
  Marked,
  Calibrated,
  kSettings
};
constexpr const char* kNames[] = {"plain",          "mirrored", "turned",         "from the origin",
                                  "centred",        "copied",   "joined letters", "weeded",
                                  "beyond the mat", "marked",   "calibrated"};
using Settings = std::array<bool, kSettings>;

struct Line {
  Point from, to;  // millimetres on the material
};
using Lines = std::vector<Line>;

// Neighbours in one list mostly are neighbours in the other.
bool AreOn(const Lines& lines, const Lines& others, double within) {
  // Kept from point to point: each search starts at the line that was hit last and goes round at
  // most once. With no lines to search, no point is on them.
  std::size_t last = 0;
  const auto isOn = [&](Point at) {
    for (std::size_t i = 0; i < others.size(); ++i, last = (last + 1) % others.size())
      if (ZR_DistanceToSegment(at, others[last].from, others[last].to) <= within) return true;
    return false;
  };
  // Each line is tried at both ends and at 0.4 of its length, so a line that only bridges two
  // others is noticed. An empty first list passes; Judge looks for that itself.
  return std::ranges::all_of(lines, [&](const Line& line) {
    return isOn(line.from) && isOn(ZR_Lerp(line.from, line.to, 0.4)) && isOn(line.to);
  });
}

bool Is(const CZR_VyrnObject& object, Paint paint) { return object.GetFillColor().value == CZR_Color(unsigned(paint)); }

// The design with its document and what is done to it between goes. One Sheet lives through all
// goes of a way, so undo history, moved shapes and the reopened document carry over to the next
// go.
class Sheet : Design {
 public:
  Sheet(Workshop& shop, const Settings& has);

  void Hide(Paint paint) {
    // Shapes that were hidden before stay hidden.
    for (const ObjectPtr& each : page.GetRoot().GetChildren()) each->SetVisible(each->IsVisible() && !Is(*each, paint));
  }
  Lines Send(const Go& go);

 private:
  void Color(CZR_VyrnObject& object, Paint paint);
  void Prepare(const Go& go);
  void SetPens(const Go& go, CutPlan& plan);
  void Read(std::string bytes, Lines& lines) const;

  // Must stay declared before m_isLaser, which is set from it.
  Workshop& m_shop;
  const Settings m_has;
  const bool m_isLaser = m_shop.cutter.GetBrand().IsLaser();
  // Empty until a go asks to reopen; from then on Send takes its shapes and plan from here.
  std::unique_ptr<CZR_VyrnDocument> m_reopened{};
};

Sheet::Sheet(Workshop& shop, const Settings& has) : m_shop(shop), m_has(has) {
  DocumentMat mat;
  mat.SetMatSizeUnits({12000, 12000});
  mat.SetOrientation(has[Turned] ? DocumentMat::Horizontal : DocumentMat::Vertical);
  mat.UpdateUsableArea(shop.cutter.Describe());
  document.SetMat(mat);
  document.GetCutPlan().mirror.x = has[Mirrored];
  // In inches: the letter that starts at 1 from the left then starts at -0.5, outside the mat.
  const Point by = has[Beyond] ? Point{-1.5, 9} : Point{};
  const auto add = [&](Paint paint, Polyline points, PathEnd end = PathEnd::Close) {
    for (Point& at : points) at = at + by;
    Color(Add({points}, end), paint);
  };
  // The letter must be added first, since the weed box below takes child 0 for it.
  add(Red, LetterF({1, 1}));
  add(Blue, Square(2.6, 1.3, 0.4));
  add(Blue, {{1.3, 3.3}, {2.1, 3.9}, {3.9, 3.5}}, PathEnd::Open);
  add(Red, Square(4, 4.1, 0.3));
  if (has[Weeded]) {  // around the letter alone
    CZR_VyrnObjectWeedBox weeding;
    const CZR_VyrnObject* const letter = page.GetRoot().GetChildren()[0].get();
    EXPECT_TRUE(weeding.Build({&letter, 1}, {0.2, 0.2}));
    Color(*page.AddObject(weeding.CreateWeedShape()), Red);
  }
  if (has[Joined]) {
    CZR_VyrnObject& word =
        *page.AddObject(ZR_MakeText("noon", {.font = InstalledFont(), .size = 1, .tracking = 0.8}, TextKind::Straight));
    word.SetPosition(1, 5);
    Color(word, Blue);
  }
  // In units: 3.2 * 96 = 307.2 gives 307, and with the shapes moved down by 9 inches, 12.2 * 96
  // gives 1171. The tiles meet here without overlap, and begin at -96, so they still hold shapes
  // that stick out to the left.
  const long edge = std::lround((3.2 + by.y) * 96);  // through the line
  page.tiling.columns.overlaps = page.tiling.rows.overlaps = false;
  page.tiling.tiles = {{{-96, 0, 1152, edge}}, {{-96, edge, 1152, edge + 500}}};
  if (has[Marked]) ZR_KeepPrint(page, shop.cutter, ZR_BuildPageMarks(shop.cutter, page).value());
}

void Sheet::Color(CZR_VyrnObject& object, Paint paint) {
  const auto felt = std::make_shared<CZR_VyrnCutMaterialPreset>(CZR_VyrnCutMaterialPreset{.name = "Felt"});
  object.Walk([&](CZR_VyrnObject& each) {
    each.SetFillColor(CZR_Color(unsigned(paint))), each.SetStrokeColor(CZR_Color(unsigned(paint)));
    each.SetFillType(FillType::Color), each.SetStrokeType(StrokeType::Color);
    // Only blue gets a material, so that red and blue fall into different material groups and can
    // be sent as layers.
    if (paint == Blue) each.SetCutPreset(felt);
  });
}

void Sheet::Prepare(const Go& go) {
  if (go.before == Before::Reopen) {
    const CZR_Path file = CZR_Path().SetInTemporaryFolder("sheet.vyrp5");
    m_reopened = std::make_unique<CZR_VyrnDocument>();
    EXPECT_TRUE(CZR_VyrnVyrpWriter().Write(file, document, WriteFlags::NoPreview));
    EXPECT_TRUE(CZR_VyrnVyrpReader().Read(file, *m_reopened));
    // Set after reading, so that the reopened document does not go by the mat of the file.
    m_reopened->SetMat(document.GetMat());  // with what this cutter reaches
  }
  if (go.before == Before::Undo || go.before == Before::Move) {
    EditScope edit(document, "Move");
    for (const ObjectPtr& each : page.GetRoot().GetChildren()) {
      // Recorded before the move, so that undo has the old place to go back to.
      edit.GetAction().RecordObjects(*each);
      each->Transform(CZR_Matrix::Translation(50, 20), TransformFlags::Store);
    }
    edit.Commit();
  }
  CZR_UndoManager_Vyrn& history = document.GetUndoManager();
  if (go.before == Before::Undo) {
    // Ends with the move undone, so the shapes must be cut where they were at first. For Move they
    // stay moved, and yet the lines wanted are the old ones, as printed.
    EXPECT_TRUE(history.Undo() && history.Redo() && history.Undo());
  }
  // With no tool named, the shapes keep the cut type they have. A laser gets its choice of tool in
  // SetPens.
  if (!go.tool || m_isLaser) return;
  // Stays in the settings of the shop after this go, until the next go with a tool or Trial::Use
  // changes it.
  m_shop.settings.SetToolKind(0, *go.tool);
  for (const ObjectPtr& each : page.GetRoot().GetChildren())
    each->SetCutDrawType(Is(*each, Blue) ? CutDrawType::Draw : CutDrawType::Cut);
}

// A laser has pens in place of colors and tools.
void Sheet::SetPens(const Go& go, CutPlan& plan) {
  CZR_VyrnEngravePreset preset{.markMode = MarkMode::ByColor, .resolutionIndex = 0, .mirror = m_has[Mirrored]};
  if (m_has[FromOrigin]) preset.position = EngravePosition::Relative;
  if (m_has[Centred]) preset.position = EngravePosition::Center;
  if (m_has[Calibrated]) preset.scalingX = 10, preset.scalingY = -20;
  for (CZR_VyrnEngravePen& pen : preset.pens) {
    // Without a color all pens are on, else only the one with the same packed value.
    const bool isOn = !go.color || unsigned(*go.color) == pen.color;
    // Draw leaves engraving alone, Cut leaves lines alone, and no tool leaves both: an empty
    // optional differs from either kind.
    pen.rasterEnabled = isOn && go.tool != ToolKind::Cut;
    pen.vectorEnabled = isOn && go.tool != ToolKind::Draw;
  }
  ZR_SetLaserPreset(plan, m_shop.cutter, document.GetMat(), {{}, preset});
}

Lines Sheet::Send(const Go& go) {
  Prepare(go);
  CZR_VyrnDocument& its = m_reopened ? *m_reopened : document;
  CZR_VyrnPage& sheet = *its.GetPages()[0];
  // The same page is sent again and again, so the selection of the last go must not linger.
  sheet.GetSelection().Clear();
  for (const ObjectPtr& each : sheet.GetRoot().GetChildren())
    if (go.selected && Is(*each, *go.selected)) sheet.GetSelection().Add(*each);
  // Without a tile, value_or(i) gives i itself and both are active; with tile 1 only the second
  // is. Set each time, as the go before may have switched one off.
  for (std::size_t i = 0; i < 2; ++i) sheet.tiling.tiles[i].active = go.tile.value_or(i) == i;

  CZR_VyrnCutJobList jobs;
  jobs.plan = its.GetCutPlan();
  if (m_isLaser) SetPens(go, jobs.plan);
  jobs.onlySelected = go.selected.has_value();
  jobs.offersCopies = true;
  jobs.plan.copies = {.isOn = m_has[Copied], .columns = 2, .rows = 2, .spacing = {0.1, 0.1}};
  jobs.SetSplitsIntoTiles(go.inTiles);
  // The plan, the selection and the tiles are set before this. The groups are chosen from after it
  // and before BuildJobs, which makes the jobs.
  jobs.PrepareFromDocument(sheet);
  jobs.SetPrinted(sheet.printed);
  // The first object speaks for its group, as the shapes of a color group share their paint.
  for (CUT_COLOR_GROUP& group : jobs.colorGroups.groups) group.selected = !go.color || Is(*group.objects[0], *go.color);
  for (CUT_MATERIAL_PRESET_GROUP& group : jobs.materialGroups.groups)
    group.SetSelected(!go.layer || Is(*group.entries[0].object, *go.layer));
  const auto marks = sheet.printed ? PrintedMarks(m_shop.cutter, sheet, sheet.printed, false).Build() : std::nullopt;
  jobs.BuildJobs({.byColor = go.byColor, .byMaterial = go.layer.has_value()}, m_shop.cutter);
  jobs.BuildJobsForPage(sheet, marks.has_value());

  Lines lines;
  CutRequest request{its, jobs};
  request.marks = marks ? &*marks : nullptr;
  // With marks the job may not be mirrored.
  request.mayMirror = !marks;
  // One go can make several jobs, by color or by tile; their lines are gathered in one list.
  for (; request.job < jobs.GetJobs().size(); ++request.job) Read(m_shop.Cut(request), lines);
  return lines;
}

void Sheet::Read(std::string bytes, Lines& lines) const {
  if (m_isLaser) {
    const Burner burner(bytes);
    const Point dot{25.4 / burner.dpi.x, 25.4 / burner.dpi.y};
    for (const auto& [place, power] : burner.dots) {
      // A dot is keyed by row, then column, hence second for x. Dots that follow on one another
      // grow into one line: at 254 dpi, columns 3, 4 and 5 give a line from 0.3 to 0.6 mm.
      const Point from{double(place.second) * dot.x, double(place.first) * dot.y}, to = from + Point{dot.x, 0};
      const bool goesOn = !lines.empty() && ZR_IsNear(lines.back().to, from, dot.x / 4);
      goesOn ? void(lines.back().to = to) : lines.push_back({from, to});
    }
    Point at{burner.vectorStart.x * dot.x, burner.vectorStart.y * dot.y}, way;
    for (const CZR_String& command : CZR_String(burner.hpgl).Split(";")) {
      char pen = 0;
      // Only pen commands with a pair of numbers pass; a bare PU or another command is skipped and
      // moves nothing.
      if (std::sscanf(command.c_str(), "P%c%lf,%lf", &pen, &way.x, &way.y) != 3) continue;
      // Moves are relative, in steps of 25.4 / 1016 = 0.025 mm, with y pointing up: PD40,-80 goes
      // 1 mm right and 2 mm down. Moves with the pen up must be followed too, or all later lines
      // would start in the wrong place.
      const Point from = std::exchange(at, at + Point{way.x, -way.y} * (25.4 / 1016));
      if (pen == 'D') lines.push_back({from, at});
    }
    return;
  }
  const CZR_VyrnCutterSettings& settings = m_shop.settings;
  const auto onMaterial = [&settings](Point steps) {
    return Point{settings.FromDeviceX(Unit::Millimetre, steps.x), settings.FromDeviceY(Unit::Millimetre, steps.y)};
  };
  for (const Polyline& stroke : DecodeStrokes(settings.GetTraits().device, bytes, m_has[Marked])) {
    // A stroke of a single point gives no line.
    for (std::size_t i = 1; i < stroke.size(); ++i) lines.push_back({onMaterial(stroke[i - 1]), onMaterial(stroke[i])});
  }
}

// One machine with its usual settings, which judges way after way under the setting given to Use.
class Trial {
 public:
  Trial(const CutterBrand& brand, std::size_t model) : m_shop(brand, model), m_usual(m_shop.settings) {
    m_shop.wire.medium = Medium::Spool;
  }

  void Use(const Settings& has);
  bool CanGo(const Way& way) const;
  std::string Judge(const Way& way);  // what is wrong; empty: nothing

 private:
  Lines Expect(const Go& go);

  Workshop m_shop;
  // A copy taken before anything is changed; it must stay declared after m_shop.
  const CZR_VyrnCutterSettings m_usual;
  const bool m_isLaser = m_shop.cutter.GetBrand().IsLaser();
  Settings m_has{};
  // Lines of the single job, by whether it is in tiles and whether the parts are placed alone.
  // They hold for one setting only.
  std::map<std::pair<bool, bool>, Lines> m_expected{};
};

void Trial::Use(const Settings& has) {
  m_has = has;
  m_expected.clear();
  // Starts from the usual settings again, so that nothing of the last setting or of a tool change
  // remains.
  CZR_VyrnCutterSettings& settings = m_shop.settings = m_usual;
  settings.cutMode = has[FromOrigin] ? CutMode::Origin : has[Centred] ? CutMode::Center : CutMode::Wysiwyg;
  for (long slot = 0; slot < settings.GetToolCount(); ++slot) {
    for (const ToolKind kind : {ToolKind::Cut, ToolKind::Draw})
      settings.GetTool(slot, kind).bladeOffset = settings.GetTool(slot, kind).overcut = 0;
  }
  settings.originOffset = has[Calibrated] ? Steps{30, 50} : Steps{};
  if (has[Calibrated])
    settings.stepsPerInch = {settings.stepsPerInch.x * 101 / 100, settings.stepsPerInch.y * 98 / 100};
}

bool Trial::CanGo(const Way& way) const {
  const ModelTraits& traits = m_shop.cutter.GetTraits();
  const Go& first = way.goes.front();
  const Before before = way.goes.back().before;
  const bool followsPrint = before == Before::Move, isKept = before == Before::Reopen || before == Before::Undo;
  if (isKept && !m_isLaser && traits.device != DeviceKind::Plotter) return false;  // files know nothing of the cutter
  // For a laser, tiles, layers, a job per color and copies are left out.
  if (m_isLaser && (first.inTiles || first.layer || first.byColor || m_has[Copied])) return false;
  if (first.inTiles && first.IsParted() && m_has[Copied]) return false;  // the tile lies by all, its copies do not
  if (first.selected && !HasAny(traits.flags, ModelFlags::CutSelectionBox)) return false;
  if (m_has[Centred] && !m_isLaser && !HasAny(traits.flags, ModelFlags::CenterCutMode)) return false;
  // Marked sheets need a machine that has registration marks. Ways that follow a print make sense
  // on marked sheets alone.
  return m_has[Marked] ? m_shop.settings.GetRegMarks() != nullptr : !followsPrint;
}

// As on the mat, all fits, and so do the films of one design. Else each part is placed as if the others were not there.
// A laser knows of colors that are left out for now.
Lines Trial::Expect(const Go& go) {
  const bool isPlaced = m_has[FromOrigin] || m_has[Centred] || m_has[Copied];
  // Centred, for example, red sent by itself is put in the middle by its own bounds, not by those
  // of the sheet. For a laser this holds only for a centred selection.
  const bool isAlone = m_isLaser ? m_has[Centred] && go.selected : isPlaced && go.IsParted();
  Lines& lines = m_expected[{go.inTiles, isAlone}];
  // An empty entry means not yet computed. The key holds all that the result takes from the go.
  if (!lines.empty()) return lines;
  if (!isAlone) return lines = Sheet(m_shop, m_has).Send({.inTiles = go.inTiles});
  // Hiding one paint leaves the other, so the two sendings together give each part as if it were
  // alone.
  for (const Paint other : {Red, Blue}) {
    Sheet sheet(m_shop, m_has);
    sheet.Hide(other);
    std::ranges::copy(sheet.Send({.inTiles = go.inTiles}), std::back_inserter(lines));
  }
  return lines;
}

std::string Trial::Judge(const Way& way) {
  const Lines wanted = Expect(way.goes.front());
  Lines cut;
  Sheet sheet(m_shop, m_has);
  for (const Go& go : way.goes) std::ranges::copy(sheet.Send(go), std::back_inserter(cut));
  // For a cutter with 1016 steps to the inch this is 2.5 * 25.4 / 1016 = 0.0625 mm.
  const double within = m_isLaser ? 0.21 : 2.5 * 25.4 / double(m_shop.settings.stepsPerInch.x);  // a dot; steps
  // Asked first, because an empty list would pass the next check. Then both directions are needed:
  // one finds lines left out, the other lines in the wrong place.
  if (wanted.empty()) return "nothing is cut";
  if (!AreOn(wanted, cut, within)) return "something is not cut";
  return AreOn(cut, wanted, within) ? "" : "something is cut beside it";
}

using Kind = std::tuple<DeviceKind, int, decltype(ModelTraits::axes), bool, bool>;

// One for each protocol, and each way to count.
std::vector<std::pair<const CutterBrand*, std::size_t>> ListKinds() {
  std::map<Kind, std::pair<const CutterBrand*, std::size_t>> kinds;
  for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
    if (cutter->GetSupport() == Support::None || cutter->GetSupport() == Support::FileOnly) continue;
    const CutterBrand& brand = cutter->GetBrand();
    for (std::size_t model = 0; model < brand.models.size(); ++model) {
      const ModelTraits& its = *brand.models[model].traits;
      // Keeps the first model of a kind; later ones with the same five traits are passed over.
      kinds.try_emplace({its.device, its.originCorner, its.axes, its.copiesRunAlongX, its.takesMatSideways}, &brand,
                        model);
    }
  }
  std::vector<std::pair<const CutterBrand*, std::size_t>> models;
  for (const auto& [kind, model] : kinds) models.push_back(model);
  return models;
}

}  // namespace

TEST(Goes, DoTogetherWhatOneJobDoes) {
  GetAppFolders().CreateFolders();
  CZR_VyrnDeviceKovEngraver::Register();
  // Writing and reading the project file and making text items go through these hooks, so they are
  // set before any trial and emptied at the end for the tests that follow.
  ZR_DocumentHooks().codec = ZR_MakePageCodec;
  ZR_DocumentHooks().textItem = ZR_MakeTextItem;
  const bool triesAll = std::getenv("ZR_THOROUGH");  // not mirrored, too
  std::map<std::string, std::vector<std::string>> faults;
  for (const auto& [brand, model] : ListKinds()) {
    Trial trial(*brand, model);
    for (int setting = 0; setting < kSettings; ++setting) {
      for (const bool isMirrored : {false, true}) {
        // Mirroring is the inner loop, so it is no setting of its own here. Usually this leaves 11
        // rounds a model: ten settings mirrored, and plain unmirrored. With the variable set it is
        // 20.
        if (setting == Mirrored || (!isMirrored && setting != Plain && !triesAll)) continue;
        Settings has{};
        has[std::size_t(setting)] = true;
        has[Mirrored] = isMirrored;
        trial.Use(has);
        for (const Way& way : kWays) {
          if (!trial.CanGo(way)) continue;
          const std::string wrong = trial.Judge(way);
          if (wrong.empty()) continue;
          const std::string name = ZR_FormatText("%s, %s%s", way.name, kNames[setting], isMirrored ? ", mirrored" : "");
          // Gathered by way and setting, so that a fault shared by many models is reported once,
          // with their number and the first of them.
          faults[name].push_back(ZR_FormatText("%s %s: %s", brand->company, brand->models[model].name, wrong));
        }
      }
    }
  }
  ZR_DocumentHooks() = {};
  for (const auto& [name, models] : faults)
    ADD_FAILURE() << name << ", " << models.size() << " models, among them " << models.front();
}
