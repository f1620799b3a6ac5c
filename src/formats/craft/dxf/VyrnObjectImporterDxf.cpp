#include "formats/craft/dxf/VyrnObjectImporterDxf.h"

#include <map>
#include <numbers>
#include <numeric>
#include <ranges>

#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokePattern.h"
#include "formats/craft/ShapeBuilder.h"
#include "formats/craft/dxf/DxfDrawing.h"
#include "formats/craft/dxf/DxfHatch.h"
#include "geometry/Arc.h"
#include "geometry/BSpline.h"
#include "geometry/PageUnits.h"
#include "pathops/Join.h"
#include "pathops/PlainShapes.h"

namespace {

using std::numbers::pi;
using Records = std::span<const DxfRecord>;

// Codes that mean the same in all records. Others stand in the functions that use them.
constexpr int kName = 2, kDashScale = 48, kPoint = 10, kSecondPoint = 11, kBulge = 42, kPaperSpace = 67, kFlags = 70;
constexpr int kExtrusionZ = 230;  // below 0: the entity lies in a plane that is seen from behind
constexpr int kIsClosed = 1;      // a bit of kFlags

// The way from one angle to another, counter-clockwise. It is a whole turn where both are the same, and also where
// files have rounded 2 pi up.
double SweepOf(double start, double end) {
  constexpr double kRounding = 1e-6;
  if (end - start >= 2 * pi && end - start < 2 * pi + kRounding) return 2 * pi;
  const double sweep = std::fmod(end - start, 2 * pi);
  return sweep > 1e-9 ? sweep : sweep + 2 * pi;
}

bool IsOnPaper(const DxfRecord& entity) { return entity.GetInt(kPaperSpace) == 1; }
bool IsPartOfAnother(const DxfRecord& entity) {
  return entity.type == "VERTEX" || entity.type == "ATTRIB" || entity.type == "SEQEND";
}

class Painter {
 public:
  // `factor`: how many units of the page make one of the drawing.
  Painter(DxfDrawing& drawing, double factor, ShapeBuilder& out) : m_drawing(drawing), m_factor(factor), m_out(out) {}

  void Paint() {
    const CZR_Matrix toUnits = CZR_Matrix::Scaling(m_factor, -m_factor);
    const Records all = m_drawing.entities;
    if (CountObjects(all, 0) > ShapeBuilder::kMostObjects) m_out.Fail(Text::kTooComplex);
    // The sheet that a model is printed on, with its frame and title, is no part of it.
    const bool hasModel = std::ranges::any_of(
        all, [](const DxfRecord& entity) { return !IsOnPaper(entity) && !IsPartOfAnother(entity); });
    for (std::size_t i = 0; i < all.size() && !m_out.HasStopped(); ++i) {
      if (!hasModel || !IsOnPaper(all[i])) Add(all.subspan(i), toUnits);
    }
  }

 private:
  DxfBlock* FindBlock(const DxfRecord& insert) const {
    const auto found = m_drawing.blocks.find(insert.GetText(kName));
    return found == m_drawing.blocks.end() ? nullptr : &found->second;
  }

  // An insert may repeat its block in columns (x) and rows (y).
  static CZR_Point<int> GetGrid(const DxfRecord& insert) {
    constexpr int kColumns = 70, kRows = 71;
    return {std::max(1, insert.GetInt(kColumns)), std::max(1, insert.GetInt(kRows))};
  }

  // Objects are counted before any is made: a few blocks within each other can multiply into billions.
  double CountObjects(Records entities, std::size_t depth) {
    if (depth > ShapeBuilder::kDeepest) m_out.Fail(Text::kTooDeep);
    double count = 0;
    for (const DxfRecord& entity : entities) {
      if (entity.type != "VERTEX") ++count;
      DxfBlock* const block = entity.type == "INSERT" && !m_out.HasStopped() ? FindBlock(entity) : nullptr;
      if (!block) continue;
      if (!block->objects) block->objects = CountObjects(block->entities, depth + 1);
      count += (1 + *block->objects) * GetGrid(entity).x * GetGrid(entity).y;
    }
    return count;
  }

  void AddAll(Records entities, const CZR_Matrix& toUnits) {
    for (; !entities.empty() && !m_out.HasStopped(); entities = entities.subspan(1)) Add(entities, toUnits);
  }

  // Adds the first of the entities. Those after it may be parts of it, as the vertices of a polyline.
  void Add(Records entities, const CZR_Matrix& toUnits) {
    const DxfRecord& entity = entities.front();
    const std::string_view type = entity.type;
    if (IsPartOfAnother(entity) && type != "ATTRIB") return;  // an attribute is a text, and counted as left out
    m_look = m_drawing.layers.GetLook(entity, m_block);
    const double dashScale = entity.GetNumber(kDashScale, 1);
    m_dashes = m_look.linetype ? DashesOf(*m_look.linetype, dashScale > 0 ? dashScale : 1) : nullptr;
    // An insert on a layer that is off still shows what its block has on others.
    const bool showsBlock = type == "INSERT" && !m_look.layer.isFrozen && !m_look.isInvisible;
    if (m_look.isHidden && !showsBlock) {
      ++m_out.GetReport().others;
      return;
    }
    m_out.SetMatrix(toUnits);
    if (type == "LINE") return AddLines({{entity.GetPoint(kPoint), entity.GetPoint(kSecondPoint)}}, false);
    if (type == "SPLINE") return AddSpline(entity);
    if (type == "ELLIPSE") return AddEllipse(entity);
    if (type == "LEADER") return AddLeader(entity);
    AddInPlane(entities, toUnits);
  }

  // Adds an entity that lies in a plane of its own, which may be seen from behind.
  void AddInPlane(Records entities, const CZR_Matrix& toUnits) {
    const DxfRecord& entity = entities.front();
    const std::string_view type = entity.type;
    constexpr int kIsInSpace = 8;
    const bool isInSpace = type == "POLYLINE" && entity.GetInt(kFlags) & kIsInSpace;
    const double side = entity.GetNumber(kExtrusionZ) < 0 && !isInSpace ? -1 : 1;
    const CZR_Matrix plane = CZR_Matrix::Multiply(CZR_Matrix::Scaling(side, 1), toUnits);
    m_out.SetMatrix(plane);
    if (type == "ARC") return AddArc(entity);
    if (type == "CIRCLE") return AddCircle(entity);
    if (type == "LWPOLYLINE") return AddLightPolyline(entity);
    if (type == "POLYLINE") return AddPolyline(entity, entities.subspan(1));
    if (type == "INSERT") return AddInsert(entity, plane);
    if (type == "HATCH" && m_drawing.takesHatches) return AddHatch(entity);
    CountLeftOut(type);
  }

  void CountLeftOut(std::string_view type) {
    constexpr std::string_view kTexts[] = {"TEXT", "MTEXT", "ATTRIB"};
    // Construction points and lines, and the frames of a printed sheet, are nothing that anybody misses.
    constexpr std::string_view kNotShown[] = {"POINT", "XLINE", "RAY", "ATTDEF", "VIEWPORT"};
    const bool isText = std::ranges::count(kTexts, type) > 0;
    m_out.GetReport().texts += isText;
    m_out.GetReport().others += !isText && std::ranges::count(kNotShown, type) == 0;
  }

  CZR_VyrnObject& BeginShape() {
    CZR_VyrnObject& shape = m_out.BeginShape();
    shape.SetOwn(Attributes::FillType, FillType::None);
    shape.SetOwn(Attributes::StrokeColor, m_look.color);
    shape.SetOwn(Attributes::DashPattern, m_dashes);
    if (!m_look.layer.name.empty()) shape.SetOwn(Attributes::Name, m_look.layer.name);
    return shape;
  }

  // Gives null when the dashes are too short to be told from each other. Equal patterns are shared.
  DashPtr DashesOf(const DxfLinetype& linetype, double scale) {
    constexpr double kDot = 1, kLeast = 1;  // units
    const auto [known, isNew] = m_allDashes.try_emplace({&linetype, scale});
    const auto first = std::ranges::find_if(linetype, [](double length) { return length >= 0; });
    if (!isNew || first == linetype.end()) return known->second;
    // A pattern begins with a dash, so the gaps before the first one go to the end.
    DxfLinetype fromDash(first, linetype.end());
    fromDash.insert(fromDash.end(), linetype.begin(), first);
    CZR_VyrnStrokePattern::Lengths lengths{};
    std::size_t count = 0;
    for (const double length : fromDash) {
      // Two dashes or two gaps in a row are one.
      const bool goesOn = count > 0 && (length < 0) == (count % 2 == 0);
      if (!goesOn && count == lengths.size()) break;
      lengths[goesOn ? count - 1 : count++] +=
          length == 0 ? kDot : std::abs(length) * scale * m_drawing.dashScale * m_factor;
    }
    if (count % 2 == 1) lengths[0] += std::exchange(lengths[--count], 0);  // the last dash goes on in the first
    const double all = std::accumulate(lengths.begin(), lengths.end(), 0.);
    if (count > 0 && all > kLeast && std::isfinite(all))
      known->second = std::make_shared<CZR_VyrnStrokePattern>(lengths);
    return known->second;
  }

  static PathEnd EndOf(bool isClosed) { return isClosed ? PathEnd::Close : PathEnd::Open; }

  void AddLines(std::span<const Point> points, bool isClosed) {
    BeginShape();
    m_out.AddPolyline(points, EndOf(isClosed));
  }

  void AddSpline(const DxfRecord& entity) {
    constexpr int kStepsPerSpan = 30, kDegree = 71, kKnot = 40, kWeight = 41;
    const BSpline spline{entity.GetInt(kDegree), entity.GetAllPoints(kPoint), entity.GetAllNumbers(kKnot),
                         entity.GetAllNumbers(kWeight)};
    if (spline.points.size() > ShapeBuilder::kMostPoints / kStepsPerSpan) return m_out.Fail(Text::kTooComplex);
    const std::vector<Point> samples = ZR_SampleSpline(spline, kStepsPerSpan);
    if (!samples.empty()) return AddLines(samples, entity.GetInt(kFlags) & kIsClosed);
    ++m_out.GetReport().others;
  }

  void AddEllipse(const DxfRecord& entity) {
    constexpr int kRatio = 40, kStart = 41, kEnd = 42;
    const Point axis = entity.GetPoint(kSecondPoint);  // the longer half axis
    const double ratio = entity.GetNumber(kRatio, 1) * (entity.GetNumber(kExtrusionZ) < 0 ? -1 : 1);
    const Ellipse ellipse{entity.GetPoint(kPoint), Point{1, ratio} * ZR_Length(axis), std::atan2(axis.y, axis.x)};
    const double start = entity.GetNumber(kStart), sweep = SweepOf(start, entity.GetNumber(kEnd));
    if (!std::isfinite(sweep)) {
      BeginShape();
      return m_out.FailShape();
    }
    const bool isWhole = std::abs(start) + std::abs(sweep - 2 * pi) < 1e-8;
    BeginShape();
    const double from = isWhole ? pi / 2 : start;  // a whole one begins at the shorter axis
    m_out.AddCurves(ZR_ArcToCubics(ellipse, from, sweep));
    m_out.EndPath(PathEnd::Open);
  }

  void AddArc(const DxfRecord& entity) {
    constexpr int kRadius = 40, kStart = 50, kEnd = 51;  // the angles are in degrees
    constexpr double kPiece = pi / 16, kLeast = 1e-5;    // kPiece: from node to node
    const Ellipse circle{entity.GetPoint(kPoint), Point{1, 1} * entity.GetNumber(kRadius)};
    const double start = entity.GetNumber(kStart) * pi / 180, end = entity.GetNumber(kEnd) * pi / 180;
    // An arc that ends where it starts is nothing. Only from 0 to 0 it is a whole circle.
    const double sweep = end != 0 && end >= start && end - start <= kLeast ? 0 : SweepOf(start, end);
    if (!std::isfinite(sweep)) {
      BeginShape();
      return m_out.FailShape();
    }
    if (sweep <= kLeast) return;
    BeginShape();
    for (double done = 0; sweep - done > kLeast; done += kPiece)
      m_out.AddCurves(ZR_ArcToCubics(circle, start + done, std::min(kPiece, sweep - done)));
    m_out.EndPath(PathEnd::Open);
  }

  void AddCircle(const DxfRecord& entity) {
    constexpr int kRadius = 40;
    BeginShape();
    m_out.AddEllipse(entity.GetPoint(kPoint), Point{1, 1} * entity.GetNumber(kRadius));
  }

  void AddLightPolyline(const DxfRecord& entity) {
    std::vector<DxfVertex> vertices;
    for (const DxfTag& tag : entity.tags) {
      if (tag.code == kPoint) vertices.push_back({{tag.number, 0}});
      if (tag.code == kPoint + 10 && !vertices.empty()) vertices.back().at.y = tag.number;
      if (tag.code == kBulge && !vertices.empty()) vertices.back().bulge = tag.number;
    }
    AddVertices(vertices, entity.GetInt(kFlags) & kIsClosed);
  }

  // `following`: the records after the entity, which begin with its vertices.
  void AddPolyline(const DxfRecord& entity, Records following) {
    constexpr int kIsMesh = 16 | 64, kOnlySteersSpline = 16;  // bits of the polyline's flags, and of a vertex's
    if (entity.GetInt(kFlags) & kIsMesh) {
      ++m_out.GetReport().others;
      return;
    }
    std::vector<DxfVertex> vertices;
    for (const DxfRecord& vertex : following) {
      if (vertex.type != "VERTEX") break;
      if (!(vertex.GetInt(kFlags) & kOnlySteersSpline))
        vertices.push_back({vertex.GetPoint(kPoint), vertex.GetNumber(kBulge)});
    }
    AddVertices(vertices, entity.GetInt(kFlags) & kIsClosed);
  }

  void AddVertices(std::span<const DxfVertex> vertices, bool isClosed) {
    if (vertices.size() < 2) return;
    BeginShape();
    AddOutline(vertices, isClosed);
  }

  void AddOutline(std::span<const DxfVertex> vertices, bool isClosed) {
    m_out.MoveTo(vertices.front().at);
    for (std::size_t i = 1; i < vertices.size(); ++i) AddSegment(vertices[i - 1], vertices[i].at);
    if (isClosed) AddSegment(vertices.back(), vertices.front().at);
    m_out.EndPath(EndOf(isClosed));
  }

  // A line, or an arc by the vertex's bulge: the tangent of a quarter of its angle, below 0 for a clockwise one.
  void AddSegment(const DxfVertex& from, Point to) {
    const double bulge = std::abs(from.bulge);
    if (from.at == to) return;
    if (bulge < 1e-6) return m_out.LineTo(to);
    const double radius = ZR_Distance(from.at, to) * (1 + bulge * bulge) / (4 * bulge);
    const auto curves = ZR_ArcToCubics(
        {.from = from.at, .to = to, .radii = {radius, radius}, .large = bulge > 1, .rising = from.bulge > 0});
    if (curves.empty())
      m_out.LineTo(to);
    else
      m_out.AddCurves(curves);
  }

  void AddHatch(const DxfRecord& entity) {
    const auto contours = ZR_ReadHatch(entity);
    if (contours.empty()) {
      ++m_out.GetReport().others;
      return;
    }
    FillShape(BeginShape());
    for (const std::vector<DxfVertex>& contour : contours) {
      if (contour.size() > 1) AddOutline(contour, true);
    }
  }

  void FillShape(CZR_VyrnObject& shape) {
    shape.SetFillType(FillType::Color);
    shape.SetFillColor(m_look.color);
    shape.SetStrokeType(StrokeType::None);
  }

  void AddLeader(const DxfRecord& entity) {
    constexpr int kHasArrowhead = 71, kStyle = 3;
    const std::vector<Point> points = entity.GetAllPoints(kPoint);
    if (points.size() < 2) return;
    m_out.BeginGroup();
    AddLines(points, false);
    if (entity.GetInt(kHasArrowhead, 1) != 0) {
      const auto style = m_drawing.arrowSizes.find(entity.GetText(kStyle));
      AddArrowhead(points[0], points[1], style == m_drawing.arrowSizes.end() ? kUsualDxfArrow : style->second);
    }
    m_out.EndGroup();
  }

  void AddArrowhead(Point tip, Point from, double size) {
    // The size that a style states is shorter than the sides, by cos 0.65: an angle that the head does not have.
    constexpr double kHalfAngle = 0.165;
    const double side = size / std::cos(0.65), angle = std::atan2(tip.y - from.y, tip.x - from.x);
    const auto corner = [&](double turn) { return tip - Point{std::cos(angle + turn), std::sin(angle + turn)} * side; };
    FillShape(BeginShape());
    m_out.AddPolyline({{tip, corner(kHalfAngle), corner(-kHalfAngle)}}, PathEnd::Close);
  }

  void AddInsert(const DxfRecord& entity, const CZR_Matrix& plane) {
    constexpr int kScaleX = 41, kScaleY = 42, kSpacingX = 44, kSpacingY = 45, kDegrees = 50;
    const DxfBlock* const block = FindBlock(entity);
    if (!block) return;
    const Point at = entity.GetPoint(kPoint), spacing{entity.GetNumber(kSpacingX), entity.GetNumber(kSpacingY)};
    const auto [columns, rows] = GetGrid(entity);
    const CZR_String name = ZR_GetDxfTitle(entity, kName);
    const DxfLook look = m_look;  // which changes with each member
    const DxfLook* const outer = std::exchange(m_block, &look);
    for (int cell = 0; cell < columns * rows && !m_out.HasStopped(); ++cell) {
      CZR_Matrix placed = CZR_Matrix::Translation(-block->base.x, -block->base.y);
      placed.Scale(entity.GetNumber(kScaleX, 1), entity.GetNumber(kScaleY, 1));
      placed.Translate(cell % columns * spacing.x, cell / columns * spacing.y);
      placed.Rotate(-entity.GetNumber(kDegrees));  // y still runs upward
      placed.Translate(at.x, at.y);
      m_out.BeginGroup(name);
      AddAll(block->entities, CZR_Matrix::Multiply(placed, plane));
      m_out.EndGroup();
    }
    m_block = outer;
  }

  DxfDrawing& m_drawing;
  double m_factor;
  ShapeBuilder& m_out;
  std::map<std::pair<const DxfLinetype*, double>, DashPtr> m_allDashes;
  DxfLook m_look{};                  // of the entity that is being drawn
  DashPtr m_dashes;                  // of that entity
  const DxfLook* m_block = nullptr;  // of the insert whose block is being drawn
};

// Joining compares each end with all that are near it: with tens of thousands on one spot that would take hours.
bool IsTooCrowded(const CZR_VyrnObject& folder) {
  constexpr double kMostPairs = 1e8;
  // Each cell counts the ends in a square of one unit; squares far apart share a cell.
  constexpr long kSpread = 40503;  // any large odd number
  std::vector<unsigned> cells(1 << 16);
  double pairs = 0;
  folder.Walk([&](const CZR_VyrnObject& object) {
    const CZR_VyrnPath* const path = object.GetPathList().GetPath(0);
    if (!path || path->IsClosed()) return;
    for (const CZR_VyrnPathPoint* end : {path->GetFirstPoint(), path->GetLastPoint()})
      pairs += cells[std::size_t(long(end->position.x) * kSpread + long(end->position.y)) % cells.size()]++;
  });
  return pairs > kMostPairs;
}

// Joins only lines that look alike: a fold line that touches the outline stays a line of its own.
void JoinWithinLooks(const CZR_VyrnObject& folder) {
  constexpr int kMostLooks = 1000;  // each time the whole drawing is gone through
  std::map<std::pair<unsigned, DashPtr>, ObjectList> looks;
  for (CZR_VyrnObject* leaf : ZR_GetLeaves(ZR_GetMembers(folder)))
    looks[{leaf->GetOwn(Attributes::StrokeColor).GetPacked(), leaf->GetOwn(Attributes::DashPattern)}].push_back(leaf);
  for (const auto& [look, leaves] : looks | std::views::take(kMostLooks)) ZR_JoinPaths(leaves);
}

// Closes outlines whose ends meet, such as joined lines and whole ellipses: only closed ones are filled, welded and
// offset as areas.
void CloseLoops(CZR_VyrnObject& folder) {
  folder.Walk([](CZR_VyrnObject& object) {
    for (const auto& path : object.GetPathList().GetPaths()) ZR_CloseLoop(*path);
  });
}

}  // namespace

ObjectPtr CZR_VyrnObjectImporterDxf::Import(const CZR_Path& path, ImportFlags flags) {
  const std::optional<Bytes> bytes = path.ReadWholeFile();
  ObjectPtr object = bytes ? ImportData(ZR_AsText(*bytes), flags) : nullptr;
  if (!object) return nullptr;
  object->SetName(path.GetFilename());
  return object;
}

ObjectPtr CZR_VyrnObjectImporterDxf::ImportData(std::string_view file, ImportFlags flags) {
  const DxfTags tags(file);
  DxfDrawing drawing(tags.GetRecords());
  const auto paint = [&](const DxfUnit& unit) {
    m_report = {.problem = tags.IsWhole() ? TextId{} : Text::kFileDamaged};
    m_unit = unit;
    ShapeBuilder out(*this, ObjectKind::Folder, {});
    out.LeaveOutImpossible();
    Painter(drawing, unit.inches * kUnitsPerInch * m_scale, out).Paint();
    return out.Finish();
  };
  const auto paintIn = [&](const DxfUnit& unit) {
    ObjectPtr folder = paint(unit);
    if (folder || m_report.problem != Text::kNothingToImport || std::exchange(drawing.takesHatches, true))
      return folder;
    return paint(unit);  // hatches are read only where there is nothing else
  };
  // Units are settled before anything is joined or measured, as the size on the page counts for that.
  const bool isChosen = m_units != DxfUnits::Automatic;
  const bool isMetric = isChosen ? m_units == DxfUnits::Millimetres : m_place.unit != Unit::Inch;
  const DxfUnit& plain = isMetric ? kDxfMillimetre : kDxfInch;
  ObjectPtr folder = paintIn(isChosen ? plain : drawing.unit.value_or(plain));
  // The text stands for both too many objects and too large a drawing, such as a house in metres.
  const bool isTooLarge = !folder && m_report.problem == Text::kTooComplex;
  if (isTooLarge && !isChosen && !IsCancelled()) folder = paintIn(kDxfMillimetre);
  if (!folder) return nullptr;
  if (flags != ImportFlags::Preview) {
    if (!IsTooCrowded(*folder)) JoinWithinLooks(*folder);
    CloseLoops(*folder);
  }
  if (m_scale != 1) ZR_ScaleStrokeWidth(*folder, m_scale);
  return ZR_UnwrapLoneMember(std::move(folder));
}
