#include "pathops/nest/VyrnObjectUtilsNest.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <unordered_map>

#include "core/threads/Job.h"
#include "core/threads/Parallel.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/TreeDrawing.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "document/verbs/VyrnObjectList.h"
#include "geometry/Hull.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"
#include "pathops/nest/Holders.h"
#include "pathops/nest/Placement.h"
#include "raster/OpaquePixels.h"
#include "raster/VyrnObjectImage.h"
#include "text/VyrnObjectGlyph.h"

namespace {

constexpr int kMostRuns = 20;
constexpr std::chrono::seconds kMostTime{5};
constexpr double kLargestSheet = 20000;          // inches: for a larger one, all stay where they are
constexpr int kConcaveFrom = 20, kFinest = 100;  // of the accuracy

// Gives the points that an object reaches to. None: it is out of reach. A picture counts by its frame, as it would be
// printed over its neighbours. With a cut line, only what is opaque counts.
std::vector<Point> GatherPoints(const CZR_VyrnObject& object) {
  std::vector<Point> points;
  const bool hasCutLine = ZR_IsPrintAndCut(object);
  for (const CZR_VyrnObject* piece : ZR_GetPieces(object)) {
    if (const CZR_VyrnObjectImage* const image = hasCutLine ? ZR_AsImage(*piece) : nullptr) {
      std::ranges::copy(ZR_GetOpaqueExtremes(*image), std::back_inserter(points));
      continue;
    }
    const CZR_VyrnPathList& paths = piece->GetRenderPathList(RenderFlags::All);
    if (!ZR_IsInReach(paths)) return {};
    const CZR_DoubleRect& box = paths.GetCurveBounds();
    // Units. Below a square of 10 by 10 (2.6 mm), 5 would be coarse. Along a huge outline, some 2000 steps are enough.
    const double usual = box.Width() * box.Height() < 10 * 10 ? 2 : 5;
    const double step = std::max(usual, std::max(box.Width(), box.Height()) / 2000);
    for (const auto& path : paths.GetPaths()) {
      std::ranges::copy(path->Flatten({.step = step, .apart = 0, .splitLines = true}), std::back_inserter(points));
    }
  }
  return points;
}

// A hull in steps; empty when it has next to no area.
IntPolygon ToPolygon(const std::vector<Point>& hull) {
  IntPolygon ring;
  for (const Point at : hull) ring.emplace_back(std::llround(at.x * kNestScale), std::llround(at.y * kNestScale));
  ClipperLib::CleanPolygon(ring);
  return ring;
}

// The hull of points, grown by half the spacing. Empty: they have none.
IntPolygon BuildOutline(const std::vector<Point>& points, int accuracy, double spacing) {
  const bool isConvex = accuracy < kConcaveFrom;
  // The more accurate, the shorter are the hull's edges that are still bent in: from 90 units down to 20.
  IntPolygon ring = ToPolygon(isConvex ? ZR_ConvexHull(points) : ZR_ConcaveHull(points, std::min(120 - accuracy, 90)));
  if (ring.empty()) {  // a line takes some room, too
    std::vector<Point> thick;
    for (const Point at : points) thick.insert(thick.end(), {at + Point{-1, -1}, at + Point{1, -1}, at + Point{0, 1}});
    ring = ToPolygon(ZR_ConvexHull(thick));
  }
  const auto grown = ClipperBridge::Grow({{ring}}, {spacing / 2 * kUnitsPerInch * kNestScale, OffsetJoin::Miter});
  ring = grown ? ClipperBridge::Largest(grown->closed) : IntPolygon{};
  ClipperLib::CleanPolygon(ring);
  return ring;
}

std::ptrdiff_t CountGaps(const NestLayout& layout) {
  return std::ranges::count(layout, false, &NestLayout::value_type::has_value);
}

using PointLists = std::vector<std::vector<Point>>;  // of each part, what its outline goes around; none: it is held
using GoOn = std::function<bool(std::size_t done)>;

// Keeps the best of many attempts.
class LayoutSearch {
 public:
  LayoutSearch(const PointLists& points, const CZR_VyrnNestOptions& options, std::mt19937& random, const GoOn& goOn)
      : m_points(points), m_options(options), m_random(random), m_goOn(goOn), m_best(points.size()) {}

  // Gives none when it is cancelled. If something finds no place with the rough outlines that the user has chosen,
  // finer ones are tried.
  std::optional<NestLayout> Run() {
    const IntPolygons chosen = BuildOutlines(m_options.hullAccuracy);
    m_hopeless = std::ranges::count_if(chosen, [](const IntPolygon& outline) { return outline.size() < 3; });
    const std::optional<NestLayout> rows = ZR_PlaceInRows(chosen, GetSheet(), m_options.rotations);
    const bool isFineEnough = rows || m_options.hullAccuracy >= kFinest;
    if (!Try(chosen, isFineEnough ? kMostRuns : 1)) return std::nullopt;
    if (!isFineEnough && !FitsAll() && !Try(BuildOutlines(kFinest), kMostRuns)) return std::nullopt;
    // Equal parts, as fifty labels, often lie closest in rows.
    const bool areRowsBetter =
        rows && (!FitsAll() || ZR_GetRoomTaken(chosen, *rows) < ZR_GetRoomTaken(chosen, m_best) * 0.999);
    return areRowsBetter ? *rows : m_best;
  }

 private:
  Point GetSheet() const { return m_options.sheet * kUnitsPerInch; }
  bool FitsAll() const { return CountGaps(m_best) <= m_hopeless; }
  bool IsLate() const { return std::chrono::steady_clock::now() - m_start > kMostTime; }

  IntPolygons BuildOutlines(int accuracy) const {
    IntPolygons outlines(m_points.size());
    ZR_RunInParallel(m_points.size(),
                     [&](std::size_t i) { outlines[i] = BuildOutline(m_points[i], accuracy, m_options.spacing); });
    return outlines;
  }

  // Gives false when it is cancelled. The first attempt may take as long as it needs while all finds room.
  bool Try(const IntPolygons& outlines, int runs) {
    if (m_options.rotations <= 1) runs = 1;
    for (int run = 0; run < runs && !FitsAll() && !(m_hasTried && IsLate()); ++run) {
      std::atomic<bool> isCancelled = false;
      const auto goOn = [&](std::size_t done, std::size_t leftOver) {
        if (!m_goOn(done)) isCancelled = true;
        return !isCancelled && ((!m_hasTried && leftOver == 0) || !IsLate());
      };
      const NestLayout layout = ZR_PlaceParts(outlines, GetSheet(), m_options.rotations, m_random, goOn);
      if (isCancelled) return false;
      if (CountGaps(layout) < CountGaps(m_best)) m_best = layout;
      m_hasTried = true;
    }
    return true;
  }

  const PointLists& m_points;
  const CZR_VyrnNestOptions& m_options;
  std::mt19937& m_random;
  const GoOn& m_goOn;
  const std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
  NestLayout m_best;
  std::ptrdiff_t m_hopeless = 0;  // the number of parts without an outline
  bool m_hasTried = false;
};

// Whether a group is nested as one part: its members would not be the same without it.
bool IsWhole(const CZR_VyrnObject& group) {
  return ZR_IsPrintAndCut(group) || group.GetOwn(Attributes::ClipMode) != ClipMode::None;
}

}  // namespace

CZR_VyrnObjectUtilsNest::CZR_VyrnObjectUtilsNest(CZR_VyrnPage& page, const CZR_VyrnNestOptions& options)
    : m_options(options), m_mat(page.GetDocument().GetMat().GetOrientedMatSize()) {
  const ObjectList chosen = options.selectionOnly
                                ? ZR_SortedFromBack(ZR_WithWholeTexts(page.GetSelection().GetObjects()))
                                : ZR_GetMembers(page.GetRoot());
  for (CZR_VyrnObject* top : chosen) {
    top->Walk([this](CZR_VyrnObject& object) {
      if (!object.IsVisible()) return false;
      const bool isWhole = ZR_IsPrintAndCut(object) || (!m_options.ungroup && ZR_IsFromFile(object));
      if (object.GetKind() == ObjectKind::Folder && !isWhole) return true;
      m_inputs.push_back(&object);
      return false;
    });
  }
  for (CZR_VyrnObject* input : m_inputs) AddParts(*input);
}

void CZR_VyrnObjectUtilsNest::AddParts(CZR_VyrnObject& input) {
  input.Walk([this](CZR_VyrnObject& object) {
    if (!object.IsVisible() || (m_options.ungroup && ZR_CarriesText(object))) return false;
    if (m_options.ungroup && object.IsGroup() && !IsWhole(object)) return true;
    if (!object.IsEmpty()) m_parts.push_back({&object});
    return false;
  });
}

bool CZR_VyrnObjectUtilsNest::Run(std::mt19937& random, CZR_VyrnProgress* progress) {
  const GoOn goOn = [&](std::size_t done) {
    if (progress) progress->SetProgress(long(done), long(m_parts.size()));
    return !progress || !progress->IsCancelled();
  };
  if (!(m_options.sheet.x <= kLargestSheet && m_options.sheet.y <= kLargestSheet)) return true;
  ObjectList objects;
  for (const Part& part : m_parts) objects.push_back(part.object);
  const Holders holders = ZR_FindHolders(objects, m_options.ungroup);
  PointLists points(m_parts.size());
  for (std::size_t i = 0; i < m_parts.size(); ++i) {
    if (!goOn(0)) return false;
    m_parts[i].holder = holders[i];
    const std::size_t holder = holders[i].value_or(i);  // holes and letters of a plate count for the plate
    const CZR_DoubleRect& box = m_parts[i].object->GetBounds();
    // What lies in the box of its holder adds nothing to the outline of both.
    if (holder != i && m_parts[holder].object->GetBounds().Contains(box)) continue;
    std::ranges::copy(GatherPoints(*m_parts[i].object), std::back_inserter(points[holder]));
  }
  const std::optional<NestLayout> layout = LayoutSearch(points, m_options, random, goOn).Run();
  if (!layout) return false;
  const Point corner = m_options.corner * kUnitsPerInch;
  for (std::size_t i = 0; i < m_parts.size(); ++i) {
    const std::optional<CZR_VyrnNestPosition>& position = (*layout)[i];
    m_parts[i].isPlaced = position.has_value();
    if (position)
      m_parts[i].move = CZR_Matrix::Multiply(position->GetMatrix(), CZR_Matrix::Translation(corner.x, corner.y));
  }
  LayAside();
  for (Part& part : m_parts) {
    if (part.holder) part.move = m_parts[*part.holder].move;
  }
  return true;
}

// Lays the parts that have found no place beside the sheet, in columns. At their old places they would be cut across
// the others.
void CZR_VyrnObjectUtilsNest::LayAside() {
  const double gap = std::max(m_options.spacing, 0.1) * kUnitsPerInch;
  const Point end = m_options.corner + m_options.sheet;
  const double foot = std::max(m_mat.y, end.y) * kUnitsPerInch;
  Point at{std::max(m_mat.x, end.x) * kUnitsPerInch + gap, 0};
  double width = 0;
  for (Part& part : m_parts) {
    if (part.isPlaced || part.holder) continue;
    CZR_DoubleRect box = part.object->GetBounds();
    box.Include(part.object->GetVisualBounds());
    if (!ZR_IsFinite(box)) continue;
    if (at.y > 0 && at.y + box.Height() > foot) at = {at.x + std::exchange(width, 0) + gap, 0};
    part.move = CZR_Matrix::Translation(at.x - box.left, at.y - box.top);
    at.y += box.Height() + gap;
    width = std::max(width, box.Width());
  }
}

std::size_t CZR_VyrnObjectUtilsNest::CountUnplaced() const {
  return std::size_t(std::ranges::count_if(m_parts, [](const Part& part) { return !part.isPlaced && !part.holder; }));
}

PieceList CZR_VyrnObjectUtilsNest::BuildPreview() const {
  PieceList copies;
  for (const Part& part : m_parts) {
    ObjectPtr copy = ZR_CopyAsSeen(*part.object);
    copy->Transform(part.move, TransformFlags::Store);
    copies.Keep(std::move(copy));
  }
  return copies;
}

void CZR_VyrnObjectUtilsNest::CopyToNewPage() {
  if (m_parts.empty()) return;
  CZR_VyrnDocument& document = m_inputs.front()->GetPage()->GetDocument();
  auto page = std::make_unique<CZR_VyrnPage>(document);
  const std::vector<Part> originals = std::exchange(m_parts, {});
  for (CZR_VyrnObject*& input : m_inputs) {
    input = page->GetRoot().AddChild(ZR_CopyAsSeen(*input));
    input->RebuildEffects();
    AddParts(*input);
  }
  // The copies have the same parts, in the same order.
  for (std::size_t i = 0; i < std::min(m_parts.size(), originals.size()); ++i) m_parts[i].move = originals[i].move;
  document.AddPage(std::move(page));
}

// Takes groups apart, though not the groups in them: these may stay, as their members move by themselves. Folders were
// opened before, so no input is one. Letters cannot leave their text, so shapes take their place.
void CZR_VyrnObjectUtilsNest::Ungroup() {
  std::unordered_map<const CZR_VyrnObject*, CZR_VyrnObject*> shapes;
  Replacements changes;
  CZR_VyrnObjectList groups;
  for (CZR_VyrnObject* input : m_inputs) {
    if (input->GetKind() == ObjectKind::Group && !IsWhole(*input)) groups.push_back(input);
    input->Walk([&](CZR_VyrnObject& object) {
      const CZR_VyrnObject* const text = object.IsVisible() ? ZR_TextOf(object) : nullptr;
      if (!text) return !IsWhole(object);
      ObjectPtr letters = ZR_NewContainerFor(*text, ObjectKind::Folder);
      for (const ObjectPtr& letter : text->GetChildren())
        if (!ZR_IsBeyondPath(*letter)) shapes[letter.get()] = letters->AddChild(ZR_PlainShape(*letter));
      changes.Replace(object, std::move(letters));
      return false;
    });
  }
  for (Part& part : m_parts) {
    if (const auto shape = shapes.find(part.object); shape != shapes.end()) part.object = shape->second;
  }
  changes.Apply();
  groups.Ungroup();
}

void CZR_VyrnObjectUtilsNest::Apply() {
  if (m_parts.empty()) return;
  CZR_VyrnPage& page = *m_parts.front().object->GetPage();
  page.GetSelection().Clear();
  if (CZR_UndoAction_Vyrn* action = page.GetDocument().GetOpenAction()) action->RecordTransforms(m_inputs);
  if (m_options.ungroup) Ungroup();
  for (const Part& part : std::exchange(m_parts, {})) {
    part.object->SetOwn(Attributes::RotationCenter, {});
    part.object->Transform(part.move, TransformFlags::Store);
    part.object->RebuildEffects();
  }
}
