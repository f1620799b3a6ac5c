// Where features of a job meet: for each pair of them, on every model, what is sent is read back. It must draw each
// line of the design once for each pass, copy and sheet, in its place, and nothing else. ZR_THOROUGH=1 tries any three.
#include <map>
#include <numeric>

#include "geometry/Boxes.h"
#include "tests/cutting/devices/Decoders.h"

namespace {

// The order is that of kNames, since a value is the index there and in m_has; kAll is their
// number.
enum Feature {
  Copies,
  Marks,
  Segments,
  Tiles,
  Sections,
  Passes,
  Colours,
  TwoTools,
  Horizontal,
  FromOrigin,
  Centred,
  Mirrored,
  Language,
  Doubled,  // each line lies there once more, drawn the other way
  kAll
};
constexpr const char* kNames[] = {"copies",  "marks",    "segments",       "tiles",      "sections",
                                  "passes",  "colours",  "two tools",      "horizontal", "from origin",
                                  "centred", "mirrored", "other language", "doubled"};

struct Line {
  Point from, to;
};
using Lines = std::vector<Line>;

CZR_DoubleRect BoxOf(const Lines& lines) {
  return ZR_UniteBoxes(lines, [](const Line& line) { return ZR_BoxBetween(line.from, line.to); });
}

double LengthOf(const Lines& lines) {
  double length = 0;
  for (const auto& [from, to] : lines) length += ZR_Distance(from, to);
  return length;
}

// To 2.5 steps. Nearly all lines are far from a point, which plain comparisons tell soonest.
bool IsOn(const Line& line, Point at) {
  constexpr double kNear = 2.5;
  const auto& [from, to] = line;
  if (from.x < at.x - kNear && to.x < at.x - kNear) return false;
  if (from.x > at.x + kNear && to.x > at.x + kNear) return false;
  if (from.y < at.y - kNear && to.y < at.y - kNear) return false;
  if (from.y > at.y + kNear && to.y > at.y + kNear) return false;
  return ZR_DistanceToSegment(at, from, to) < kNear;
}

// All of one colour, or of all, in inches on the page.
struct Shape {
  Polyline points;
  PathEnd end;
  bool isRed, isForSecondTool;
};
// The four shapes cover the four combinations of colour and tool. Together they span (1, 1) to
// (4.5, 4), numbers that Expect has written out, so a change here must be made there too.
const Shape kDesign[] = {{{{1, 1}, {2.5, 1}, {2.5, 2.2}, {1, 2.2}}, PathEnd::Close, true, false},
                         {{{1.3, 2.6}, {2.1, 4}, {4.5, 2.9}}, PathEnd::Open, true, true},
                         {{{3, 1.2}, {4.1, 1.4}, {3.6, 2.3}}, PathEnd::Close, false, false},
                         {{{2.8, 3.9}, {4.4, 3.7}}, PathEnd::Open, false, true}};
constexpr CZR_Rect kTiles[] = {{0, 0, 1152, 307}, {0, 307, 1152, 1152}};  // they share an open line

// What was sent between one status and the next: each sheet has as many.
struct Parts : CZR_VyrnProgress {
  explicit Parts(std::string& its) : bytes(its) {}
  // The bytes belong to the wire, and taking them out leaves it empty for the next part. What
  // comes after the last status stays there until SetStatus is called once more.
  void SetStatus(std::string_view) override { parts.push_back(std::exchange(bytes, {})); }
  void SetProgress(long, long) override {}
  bool IsCancelled() const override { return false; }

  std::string& bytes;
  std::vector<std::string> parts{};
};

// Tries combinations of features on one model, with one page for all of them. Try picks the
// features, SetUp brings settings, objects and mat into their state, MakeRequest builds the jobs,
// and Judge compares for each sheet what Expect computes with what Read decodes. Settings, page
// and plan outlive a try, so whatever a feature changes has to be set anew, on or off, for the
// next one.
class Crossing : Workshop {
 public:
  Crossing(const CutterBrand& brand, std::size_t model) : Workshop(brand, model), m_usual(settings) {
    wire.medium = Medium::Spool;
    // The first four objects are the design, the other four the same lines backwards. The latter
    // are shown just for Doubled, and the expected lines do not change with them: a line that lies
    // there twice still has to be cut once for each pass.
    for (const bool isAgain : {false, true}) {
      for (const Shape& shape : kDesign) {
        const Polyline reversed(shape.points.rbegin(), shape.points.rend());
        CZR_VyrnObject& object = Add({isAgain ? reversed : shape.points}, shape.end);
        object.SetFillColor(shape.isRed ? CZR_Color(255, 0, 0) : CZR_Color(0, 0, 255));
        m_objects.push_back(&object);
      }
    }
  }

  // What is wrong; empty: nothing, or the model has no such feature.
  std::string Try(std::initializer_list<int> features) {
    m_has = {};
    for (const int feature : features) m_has[std::size_t(feature)] = true;
    if (m_has[Colours] && m_has[TwoTools]) m_has[FromOrigin] = true;  // there each colour's own size counts
    // Has to follow the line above, which may have switched FromOrigin on: colours, two tools and
    // centred are therefore skipped when they meet.
    if (m_has[Centred] && (m_has[FromOrigin] || !HasAny(m_usual.GetTraits().flags, ModelFlags::CenterCutMode)))
      return {};
    if (m_has[TwoTools] && m_usual.GetToolCount() < 2) return {};
    if ((m_has[Marks] || m_has[Segments]) && !m_usual.GetRegMarks()) return {};
    if (m_has[Language] && m_usual.GetTraits().languages.empty()) return {};
    SetUp();
    // Needs SetUp first, as the marks are built from the page that it prepares. The request merely
    // points to them, so they have to live until Judge is done.
    const auto marks = m_has[Marks] || m_has[Segments] ? cutter.BuildMarks(page) : std::nullopt;
    CutRequest request = MakeRequest(marks.has_value());
    request.marks = marks ? &*marks : nullptr;
    request.mayMirror = !marks;
    return Judge(request);
  }

 private:
  void SetUp() {
    settings = m_usual;
    settings.originOffset = settings.laserOffset = settings.secondToolOffset = {};
    if (m_has[Language]) settings.language = CommandLanguage::Hpgl, settings.SetResolution(1016);
    settings.cutMode = m_has[FromOrigin] ? CutMode::Origin : m_has[Centred] ? CutMode::Center : CutMode::Wysiwyg;
    for (long slot = 0; slot < settings.GetToolCount(); ++slot) {
      CZR_VyrnCutterSettings::Tool& tool = settings.GetTool(slot);
      // Without offset and overcut the strokes that are sent are the lines of the design and can
      // be compared directly.
      tool.bladeOffset = tool.overcut = 0;
      settings.GetTool(slot, ToolKind::Cut).bladeOffset = 0;  // pens make room for it, too
      tool.multiCut = m_has[Passes] ? 2 : 1;
    }
    for (std::size_t i = 0; i < m_objects.size(); ++i) {
      m_objects[i]->SetVisible(i < std::size(kDesign) || m_has[Doubled]);
      const bool isSecond = m_has[TwoTools] && kDesign[i % std::size(kDesign)].isForSecondTool;
      m_objects[i]->SetTool(isSecond);
      m_objects[i]->SetCutDrawType(settings.GetTool(isSecond).Draws() ? CutDrawType::Draw : CutDrawType::Cut);
    }
    DocumentMat mat;
    mat.SetMatSizeUnits({16000, 12000});
    mat.SetOrientation(m_has[Horizontal] ? DocumentMat::Horizontal : DocumentMat::Vertical);
    mat.UpdateUsableArea(cutter.Describe());
    document.SetMat(mat);
    jobs.plan.order.inSections = m_has[Sections];
    jobs.plan.order.bandHeight = 1;
    jobs.plan.mirror = {.x = m_has[Mirrored]};
    page.SetRegMarks({});
    if (m_has[Segments]) {
      // The marks stand around a square of two inches inside the design, so some lines lie outside
      // them and are expected nonetheless.
      page.SetRegMarks({PageRegMarks::Corners, {}, {2, 1.5}, {4, 1.5}, {4, 3.5}, {2, 3.5}, true, true, 25.4, 25.4});
      settings.GetRegMarks()->SetUseSegmentsX(true), settings.GetRegMarks()->SetUseSegmentsY(true);
      settings.GetRegMarks()->SetSegmentX(25.4), settings.GetRegMarks()->SetSegmentY(25.4);
    }
  }

  CutRequest MakeRequest(bool isPrinted) {
    // Repeat computes with the same columns, rows and spacing, written out there once more.
    jobs.plan.copies = {.isOn = m_has[Copies], .columns = 2, .rows = 3, .spacing = {0.25, 0.5}};
    jobs.SetSplitsIntoTiles(m_has[Tiles]);
    // With overlaps, lines at the border of the two tiles would be cut in both, whereas Expect
    // clips them exactly there.
    page.tiling.columns.overlaps = page.tiling.rows.overlaps = false;
    page.tiling.tiles = {{kTiles[0]}, {kTiles[1]}};
    jobs.PrepareFromDocument(page);
    jobs.BuildJobs({.byColor = m_has[Colours]}, cutter);
    jobs.BuildJobsForPage(page, isPrinted);
    return {document, jobs};
  }

  // In steps, from the corner of the mat where the cutter has its origin.
  Point OnDevice(Point inches) const {
    // A coordinate of the corner above 0 means that the origin is at the far side, so distances
    // count back from it. With the corner at (12, 0), the point (1, 2) becomes (11, 2); with (0,
    // 0) it becomes (2, 1), as the axes are exchanged there, unless the model turns them the other
    // way.
    const Point corner = document.GetMat().GetCutterOriginOnMat(cutter.Describe().originCorner);
    Point at{corner.x > 0 ? corner.x - inches.x : inches.x, corner.y > 0 ? corner.y - inches.y : inches.y};
    const bool isMirrored =
        settings.GetTraits().device == DeviceKind::KnkForce || cutter.GetModelName() == "JanomeArtisticCut (BL)";
    if (((corner.x > 0) == (corner.y > 0)) != isMirrored) std::swap(at.x, at.y);
    return {settings.ToDeviceX(Unit::Inch, at.x), settings.ToDeviceY(Unit::Inch, at.y)};
  }

  const CZR_VyrnCutterSettings m_usual;
  std::vector<CZR_VyrnObject*> m_objects;
  std::array<bool, kAll> m_has{};

  std::string Judge(CutRequest& request);
  std::vector<Polyline> Read(const CutRequest& request);
  Lines Expect(const CZR_VyrnCutJob& job, const CutRequest& request) const;
  Lines Repeat(const Lines& lines, const CZR_DoubleRect& first) const;
  std::string Compare(const Lines& wanted, const std::vector<Polyline>& strokes) const;
};

// Of all jobs that share a sheet with that one.
Lines Crossing::Expect(const CZR_VyrnCutJob& job, const CutRequest& request) const {
  const CZR_DoubleRect tile =
      job.tile ? ZR_ScaledBox(CZR_DoubleRect(*job.tile), 1. / 96) : CZR_DoubleRect{0, 0, 99, 99};
  Lines lines;
  for (const auto& [points, end, isRed, isForSecondTool] : kDesign) {
    if (m_has[Colours] && (job.color == CZR_Color(255, 0, 0)) != isRed) continue;
    // An open outline has one line fewer than points: three points give two lines, while a closed
    // one goes on from its last point to its first.
    for (std::size_t i = 0; i + (end == PathEnd::Open) < points.size(); ++i) {
      const auto part = ZR_ClipSegment(points[i], points[(i + 1) % points.size()], tile);
      if (part) lines.push_back({part->first, part->second});
    }
  }
  const bool hasOwnSheet = m_has[Colours] && job.tile && (m_has[FromOrigin] || m_has[Centred]);
  // The box that mirroring, copies and placement go by. It is that of the whole design within the
  // tile, even for a job of one colour, except where a coloured tile is placed by its origin or
  // centre: there its own lines count.
  const CZR_DoubleRect box = hasOwnSheet ? BoxOf(lines) : ZR_Intersect({1, 1, 4.5, 4}, tile);
  // Mirrors about the middle of the box while still on the page: in a box from 1 to 4.5, x = 1
  // goes to 4.5.
  if (request.mayMirror && jobs.plan.mirror.x) {
    for (auto& [from, to] : lines) from.x = box.left + box.right - from.x, to.x = box.left + box.right - to.x;
  }
  for (auto& [from, to] : lines) from = OnDevice(from), to = OnDevice(to);
  // Marks fix the place on the sheet, so with them there are neither copies nor a shift.
  return request.marks ? lines
                       : Repeat(lines, ZR_BoxBetween(OnDevice({box.left, box.top}), OnDevice({box.right, box.bottom})));
}

Lines Crossing::Repeat(const Lines& lines, const CZR_DoubleRect& first) const {
  // The steps that an inch to the right and an inch down on the page make on the device. Their
  // signs tell which way the copies go, and their sizes serve to convert lengths.
  const Point across = OnDevice({6, 5}) - OnDevice({5, 5}), down = OnDevice({5, 6}) - OnDevice({5, 5});
  const auto onDevice = [&](Point inches) {
    return Point{std::abs(across.x) * inches.x + std::abs(down.x) * inches.y,
                 std::abs(across.y) * inches.x + std::abs(down.y) * inches.y};
  };
  const bool isTurned = onDevice({1, 0}).x == 0;
  const Point step = Point{first.Width(), first.Height()} + onDevice({0.25, 0.5});
  // Where the page's x runs along the device's y, the two columns and three rows change places.
  const int columns = !m_has[Copies] ? 1 : isTurned ? 3 : 2, rows = !m_has[Copies] ? 1 : isTurned ? 2 : 3;
  const Point more{step.x * (columns - 1), step.y * (rows - 1)}, end = Point{first.right, first.bottom} + more;
  const Point mat = onDevice(document.GetMat().GetOrientedMatSize());
  const Point way = across + down;  // copies follow the page's, but stay on the mat
  // Where the device counts against the page's direction, the block moves back by the room of the
  // added copies and is then held within the mat. The clamp needs a block that fits: two by three
  // copies take 7.25 by 10 inches, less than either side of the mat of 16 by 12.
  Point shift{std::clamp(way.x < 0 ? -more.x : 0, -first.left, mat.x - end.x),
              std::clamp(way.y < 0 ? -more.y : 0, -first.top, mat.y - end.y)};
  if (m_has[FromOrigin]) shift = Point{-first.left, -first.top};
  // Puts the middle of the block, from the first copy's corner to the end of the last, at 0, so
  // coordinates run to both sides of it.
  if (m_has[Centred]) shift = (Point{first.left, first.top} + end) * -0.5;
  Lines copies;
  for (int copy = 0; copy < columns * rows; ++copy) {
    const Point by = shift + Point{step.x * (copy % columns), step.y * (copy / columns)};
    for (const auto& [from, to] : lines) copies.push_back({from + by, to + by});
  }
  return copies;
}

// Between segment marks each sheet counts from its own.
std::vector<Polyline> Crossing::Read(const CutRequest& request) {
  wire.bytes.clear();
  Parts sent(wire.bytes);
  if (!device->CutJob(request, sent)) return {};
  // Moves out what has come since the last status; without it the last part would be missing.
  sent.SetStatus({});
  std::vector<MarkTile> tiles;
  if (request.marks) {
    const Point segment{request.marks->segment.x * request.marks->stepsPerInch.x,
                        request.marks->segment.y * request.marks->stepsPerInch.y};
    const DocumentMat::Orientation orientation = document.GetMat().GetOrientation();
    tiles = ZR_MakeMarkTiles(ZR_GetMarkDistances(*request.marks, orientation),
                             orientation == DocumentMat::Vertical ? Point{segment.y, segment.x} : segment);
  }
  std::vector<std::string> parts(sent.parts.begin() + 2, sent.parts.end());  // the first two are of the connection
  const std::size_t each = device->ScansWithJob() ? 2 : 1;                   // the search has a status, too
  // With fewer than two tiles, or parts that do not match them in number, the parts are joined
  // again and read as one sheet without a shift.
  if (tiles.size() < 2 || parts.size() != each * tiles.size()) {
    parts = {std::accumulate(sent.parts.begin(), sent.parts.end(), std::string())};
    tiles = {{}};
  }
  std::vector<Polyline> strokes;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    // With a search before each sheet, two parts belong to a tile: parts 0 and 1 to the first, 2
    // and 3 to the second.
    const Steps corner = tiles[i / each % tiles.size()].corner;
    for (Polyline& stroke : DecodeStrokes(settings.GetTraits().device, parts[i], request.marks)) {
      for (Point& at : stroke) at = at + Point{double(corner.x), double(corner.y)};
      strokes.push_back(std::move(stroke));
    }
  }
  return strokes;
}

// Where windows overlap, a few steps are cut twice.
std::string Crossing::Compare(const Lines& wanted, const std::vector<Polyline>& strokes) const {
  constexpr int kSamples = 23;
  const int times = m_has[Passes] ? 2 : 1;
  const double overlaps = m_has[Sections] || m_has[Segments] ? 0.02 + 100 / double(settings.stepsPerInch.x) : 0;
  // The total length finds strokes that lie off the wanted lines, which the samples below cannot
  // see. With two passes, 2000 steps wanted and 4000 cut give 1. A job that failed has no strokes
  // and gives 0.
  const double length = ::LengthOf(strokes) / (LengthOf(wanted) * times);
  if (length < 0.99) return ZR_FormatText("only %.2f of it is cut", length);
  if (length > 1.01 + overlaps) return ZR_FormatText("%.2f times as much is cut", length);
  Lines cut;
  for (const Polyline& stroke : strokes) {
    for (std::size_t k = 1; k < stroke.size(); ++k) cut.push_back({stroke[k - 1], stroke[k]});
  }
  int doubled = 0;
  for (const auto& [from, to] : wanted) {
    for (int i = 0; i < kSamples; ++i) {
      // The samples lie in the middle of 23 equal pieces, the first at about 2 percent of the way,
      // since at the very ends the neighbouring lines would be counted as well.
      const Point at = ZR_Lerp(from, to, (i + 0.5) / kSamples);
      int count = 0;
      for (const Line& line : cut) count += IsOn(line, at);
      if (count < times) return ZR_FormatText("at %.0f, %.0f it is cut %d times", at.x, at.y, count);
      doubled += count > times;
    }
  }
  // For ten lines at 1016 steps per inch, overlaps is 0.118, and 23 * (0.5 + 1.18), about 38
  // samples, may be found doubled. Without sections or segments none may.
  const double mayDouble = overlaps > 0 ? kSamples * (0.5 + overlaps * double(wanted.size())) : 0;  // one may run along
  return doubled > mayDouble ? ZR_FormatText("%d points are cut again", doubled) : "";
}

// Jobs of the same colour and tile end up on one sheet, as when two holders get a job each, so
// their strokes are gathered before anything is compared. Expect gives the lines of the whole
// sheet, which is why they are assigned and not added to.
std::string Crossing::Judge(CutRequest& request) {
  std::map<std::pair<std::size_t, long>, std::pair<Lines, std::vector<Polyline>>> sheets;
  for (request.job = 0; request.job < jobs.GetJobs().size(); ++request.job) {
    const CZR_VyrnCutJob& job = jobs.GetJobs()[request.job];
    auto& [wanted, strokes] = sheets[{job.colorGroup, job.tile ? job.tile->top : -1}];
    wanted = Expect(job, request);
    std::ranges::move(Read(request), std::back_inserter(strokes));
  }
  for (auto& [key, sheet] : sheets) {
    std::string wrong = Compare(sheet.first, sheet.second);
    if (wrong.empty()) continue;
    if (!request.marks) return wrong;
    const CZR_DoubleRect& marks = request.marks->rectangle;  // some count from the mark that is nearest to their origin
    const CZR_DoubleRect onDevice =
        ZR_BoxBetween(OnDevice({marks.left, marks.top}), OnDevice({marks.right, marks.bottom}));
    // A second attempt with the same lines, moved so that the corner of the marks is at 0. The
    // sheet counts as right if either place fits.
    for (auto& [from, to] : sheet.first) {
      from = from - Point{onDevice.left, onDevice.top}, to = to - Point{onDevice.left, onDevice.top};
    }
    if (const std::string other = Compare(sheet.first, sheet.second); !other.empty()) return wrong + " or " + other;
  }
  return sheets.empty() ? "nothing is cut" : "";
}

}  // namespace

TEST(Crossings, EachLineIsCutOnceAndInItsPlaceWhateverMeets) {
  const bool triesThree = std::getenv("ZR_THOROUGH");
  std::map<std::string, std::vector<std::string>> faults;
  for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
    const bool cuts = cutter->GetSupport() != Support::None && cutter->GetSupport() != Support::FileOnly &&
                      !cutter->GetBrand().IsLaser();
    for (std::size_t model = 0; cuts && model < cutter->GetBrand().models.size(); ++model) {
      Crossing crossing(cutter->GetBrand(), model);
      const auto tryOut = [&](int one, int other, int third) {
        const std::string wrong = crossing.Try({one, other, third});
        if (wrong.empty()) return;
        std::string names = ZR_FormatText("%s and %s", kNames[one], kNames[other]);
        if (third != other) names += std::string(" and ") + kNames[third];
        faults[names].push_back(cutter->GetCompanyName() + " " + cutter->GetBrand().models[model].name + ": " + wrong);
      };
      // The inner loops begin at the outer value, so a single feature comes up as a pair with
      // itself: 14 features make 105 tries per model, or 560 with threes.
      for (int one = 0; one < kAll; ++one) {
        for (int other = one; other < kAll; ++other) {
          for (int third = other; third < (triesThree ? kAll : other + 1); ++third) tryOut(one, other, third);
        }
      }
    }
  }
  for (const auto& [pair, models] : faults) {
    ADD_FAILURE() << pair << ", " << models.size() << " models, among them " << models.front() << "; "
                  << models[models.size() / 2] << "; " << models.back();
  }
}

// On a mat that was made as large as the banner. Along the feed, a roll has room for it, and each tile has its own.
TEST(Crossings, TilesOfABannerBeginWhereTheCutterReachesThem) {
  struct Case {
    DocumentMat::Orientation orientation = DocumentMat::Vertical;
    bool isMirrored = false, alongFeed = false;
    CutMode mode = CutMode::Wysiwyg;
  };
  constexpr Case cases[] = {{},
                            {.isMirrored = true},
                            {.orientation = DocumentMat::Horizontal},
                            {.alongFeed = true},
                            {.orientation = DocumentMat::Horizontal, .alongFeed = true},
                            {.mode = CutMode::Origin},
                            {.alongFeed = true, .mode = CutMode::Origin},
                            {.alongFeed = true, .mode = CutMode::Center}};
  const std::set<std::string_view> ofRolls{"graphtec", "summa", "Roland", "plottergeneric", "nalbrook", "mutoh"};
  const std::set<std::string_view> ofMats{"silhouette_cameo3", "silhouette_cameo", "silverbullet", "blackcat"};
  // Counts the brands found by these names; the check at the end fails if one of the names is not
  // in the catalogue.
  std::size_t known = 0;
  std::vector<std::string> faults;
  for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
    const bool cuts = cutter->GetSupport() != Support::None && cutter->GetSupport() != Support::FileOnly &&
                      !cutter->GetBrand().IsLaser();
    const bool feedsRoll = ofRolls.contains(cutter->GetBrand().shortName);
    const bool feedsMat = ofMats.contains(cutter->GetBrand().shortName);
    known += feedsRoll || feedsMat;
    for (std::size_t model = 0; cuts && model < cutter->GetBrand().models.size(); ++model) {
      for (const Case& each : cases) {
        if (each.alongFeed && !feedsRoll && !feedsMat) continue;
        Workshop shop(cutter->GetBrand(), model);
        shop.wire.medium = Medium::Spool;
        shop.settings.cutMode = each.mode;
        shop.settings.originOffset = shop.settings.secondToolOffset = {};
        DocumentMat mat;
        mat.SetMatSizeUnits(each.alongFeed ? MatSize{50000, 14000} : MatSize{14000, 50000});
        mat.SetOrientation(each.orientation);
        mat.UpdateUsableArea(shop.cutter.Describe());
        shop.document.SetMat(mat);
        const bool isUpright = (each.orientation == DocumentMat::Horizontal) != each.alongFeed;
        for (int i = 0; i < 11; ++i) {
          const double along = 3 + 4 * i;
          shop.Add({Square(isUpright ? 2 : along, isUpright ? along : 2, 3)});
        }
        shop.page.tiling.columns.overlaps = shop.page.tiling.rows.overlaps = true;
        shop.page.tiling.columns.overlap = shop.page.tiling.rows.overlap = 0.2;
        for (long i = 0; i < 4; ++i) {
          // At 96 units to the inch the tiles are 11.04 inches long and together run from 2.92 to
          // 47.08, around the whole row of squares from 3 to 46. The first border, at 13.96, goes
          // through the square from 11 to 14.
          const long from = 280 + i * 1060, to = from + 1060;
          shop.page.tiling.tiles.push_back({isUpright ? CZR_Rect{180, from, 500, to} : CZR_Rect{from, 180, to, 500}});
        }
        shop.jobs.SetSplitsIntoTiles(true);
        shop.jobs.plan.mirror.x = each.isMirrored;
        CutRequest request = shop.Request();
        request.mayMirror = true;
        ASSERT_EQ(shop.jobs.GetJobs().size(), 4u);
        const bool staysInPlace = each.alongFeed && feedsRoll && each.mode == CutMode::Wysiwyg;
        double first = INFINITY, last = -INFINITY;
        for (request.job = 0; request.job < 4; ++request.job) {
          // Starts inside out, so a tile with nothing cut keeps least above most and is reported
          // below.
          CZR_DoubleRect cut{INFINITY, INFINITY, -INFINITY, -INFINITY};  // inches
          for (const Polyline& stroke : DecodeStrokes(shop.settings.GetTraits().device, shop.Cut(request))) {
            for (const Point at : stroke)
              cut.Include(
                  Point{at.x / double(shop.settings.stepsPerInch.x), at.y / double(shop.settings.stepsPerInch.y)});
          }
          const bool isAlongX = cut.Width() > cut.Height();  // the squares of a tile are a row
          const double least = isAlongX ? cut.left : cut.top, most = isAlongX ? cut.right : cut.bottom;
          first = std::min(first, least), last = std::max(last, most);
          const double before = each.mode == CutMode::Center ? 6.1 : 0.3;
          // A tile has to begin near the origin and end before 12.1 inches; a centred one may
          // reach 6.1 to the other side. Tiles that stay in place on a roll are judged together
          // instead: their row, 43 inches long, has to span more than 40.
          if (staysInPlace || (least > -before && most < 12.1 && most > least)) continue;
          faults.push_back(ZR_FormatText("%s %s, case %d, tile %d: %.2f to %.2f", cutter->GetCompanyName(),
                                         shop.cutter.GetModelName(), &each - cases, request.job + 1, least, most));
        }
        if (staysInPlace && !(last - first > 40))
          faults.push_back(ZR_FormatText("%s, case %d: %.2f to %.2f, on each other", cutter->GetCompanyName(),
                                         &each - cases, first, last));
      }
    }
  }
  EXPECT_EQ(known, ofRolls.size() + ofMats.size());
  EXPECT_THAT(faults, testing::IsEmpty());
}
