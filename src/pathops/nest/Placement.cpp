#include "pathops/nest/Placement.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <limits>
#include <tuple>

#include "core/threads/Parallel.h"
#include "geometry/Boxes.h"
#include "pathops/nest/NoFit.h"

CZR_Matrix CZR_VyrnNestPosition::GetMatrix() const {
  return CZR_Matrix::Multiply(CZR_Matrix::Rotation(-rotation), CZR_Matrix::Translation(shift.x, shift.y));
}

namespace {

using ClipperLib::IntPoint;

Point ToPoint(IntPoint at) { return {double(at.X), double(at.Y)}; }

struct Turned {
  int rotation = 0;
  IntPolygon outline{};
  CZR_DoubleRect box{};

  Turned(const IntPolygon& part, int degrees) : rotation(degrees) {
    const CZR_Matrix turn = CZR_VyrnNestPosition{degrees}.GetMatrix();
    for (const IntPoint corner : part) {
      const Point at = turn.TransformPoint(ToPoint(corner));
      const IntPoint rounded(std::llround(at.x), std::llround(at.y));
      if (outline.empty() || (outline.back() != rounded && outline.front() != rounded)) outline.push_back(rounded);
    }
    box = ClipperBridge::BoxOf(outline);
  }
  CZR_DoubleRect BoxAt(Point by) const { return ZR_MovedBox(box, by); }
};

// The part at a random one of the angles at which it fits the sheet. Without any, it stays as it is.
Turned DrawRotation(const IntPolygon& part, Point sheet, int rotations, std::mt19937& random) {
  std::vector<int> angles;
  for (int i = 0; i < rotations; ++i) angles.push_back(i * 360 / rotations);
  std::ranges::shuffle(angles, random);
  for (const int angle : angles) {
    Turned turned(part, angle);
    if (turned.box.Width() < sheet.x && turned.box.Height() < sheet.y) return turned;
  }
  return {part, 0};
}

class CZR_VyrnNestPlacer {
 public:
  explicit CZR_VyrnNestPlacer(Point sheet) : m_sheet(sheet) {}

  // Gives the shift of the part to its place, in steps.
  std::optional<Point> Place(const Turned& part, const std::function<bool()>& goOn) {
    const auto left = ClipperLib::cInt(-part.box.left), top = ClipperLib::cInt(-part.box.top);
    const auto right = ClipperLib::cInt(m_sheet.x - part.box.right),
               bottom = ClipperLib::cInt(m_sheet.y - part.box.bottom);
    if (right < left || bottom < top) return std::nullopt;
    const std::optional<IntPoint> shift =
        m_placed.empty() ? IntPoint(left, top)
                         : FindRoom(part, {{left, top}, {right, top}, {right, bottom}, {left, bottom}}, goOn);
    if (!shift) return std::nullopt;
    if (m_placed.empty()) m_taken = part.BoxAt(ToPoint(*shift));
    m_taken.Include(part.BoxAt(ToPoint(*shift)));
    for (IntPoint& corner : m_placed.emplace_back(part.outline)) corner = {corner.X + shift->X, corner.Y + shift->Y};
    return ToPoint(*shift);
  }

 private:
  // Gives the place for a part at which the box around all parts grows least. None: there is no room.
  std::optional<IntPoint> FindRoom(const Turned& part, const IntPolygon& onSheet, const std::function<bool()>& goOn) {
    IntPolygons forbidden(m_placed.size());
    std::atomic<bool> hasFailed = false;
    ZR_RunInParallel(m_placed.size(), [&](std::size_t i) {
      if (hasFailed) return;
      if (goOn()) forbidden[i] = ZR_NoFitPolygon(m_placed[i], part.outline);
      if (forbidden[i].empty()) hasFailed = true;
    });
    if (hasFailed) return std::nullopt;
    const auto allowed = ClipperBridge::Clip({onSheet}, forbidden, BoolOp::Difference, ClipperBridge::Filled::NonZero);
    if (!allowed) return std::nullopt;
    std::optional<IntPoint> best;
    std::tuple<double, ClipperLib::cInt, ClipperLib::cInt> least;
    for (const IntPolygon& room : *allowed) {
      if (std::abs(ClipperLib::Area(room)) < 1) continue;
      for (const IntPoint shift : room) {
        CZR_DoubleRect all = m_taken;
        all.Include(part.BoxAt(ToPoint(shift)));
        // Width counts double, so parts rather come to lie below each other than side by side.
        const std::tuple measure(2 * all.Width() + all.Height(), shift.X, shift.Y);
        if (!best || measure < least) {
          best = shift;
          least = measure;
        }
      }
    }
    return best;
  }

  Point m_sheet;
  IntPolygons m_placed;
  CZR_DoubleRect m_taken;  // the box around m_placed
};

// Equal parts in rows and columns, all at one angle.
struct Grid {
  std::vector<std::pair<std::size_t, Turned>> parts{};  // the parts, with their places in the layout
  Point cell{};
  std::size_t columns = 0;
  double room = std::numeric_limits<double>::infinity();

  Grid(const IntPolygons& outlines, int rotation, Point sheet) {
    for (std::size_t i = 0; i < outlines.size(); ++i) {
      if (outlines[i].size() <= 2) continue;
      const CZR_DoubleRect& box = parts.emplace_back(i, Turned(outlines[i], rotation)).second.box;
      cell = {std::max(cell.x, box.Width()), std::max(cell.y, box.Height())};
    }
    for (std::size_t count = 1; count <= parts.size() && double(count) * cell.x <= sheet.x; ++count) {
      const std::size_t rows = (parts.size() + count - 1) / count;
      const double taken = double(count) * cell.x * double(rows) * cell.y;
      if (double(rows) * cell.y <= sheet.y && taken < room) {
        columns = count;
        room = taken;
      }
    }
  }

  NestLayout Lay(std::size_t all) const {
    NestLayout layout(all);
    for (std::size_t i = 0; i < parts.size(); ++i) {
      const auto& [index, part] = parts[i];
      const Point at{double(i % columns) * cell.x - part.box.left, double(i / columns) * cell.y - part.box.top};
      layout[index] = {part.rotation, at * (1 / kNestScale)};
    }
    return layout;
  }
};

}  // namespace

std::optional<NestLayout> ZR_PlaceInRows(const IntPolygons& parts, Point sheetUnits, int rotations) {
  const Point sheet = sheetUnits * kNestScale;
  Grid best(parts, 0, sheet);
  if (rotations > 0 && rotations % 4 == 0) {
    Grid turned(parts, 90, sheet);
    if (turned.room < best.room) best = std::move(turned);
  }
  return best.columns > 0 ? std::optional(best.Lay(parts.size())) : std::nullopt;
}

double ZR_GetRoomTaken(const IntPolygons& parts, const NestLayout& layout) {
  std::optional<CZR_DoubleRect> all;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (!layout[i]) continue;
    const CZR_DoubleRect box = Turned(parts[i], layout[i]->rotation).BoxAt(layout[i]->shift * kNestScale);
    if (all)
      all->Include(box);
    else
      all = box;
  }
  return all ? all->Width() * all->Height() : 0;
}

NestLayout ZR_PlaceParts(const IntPolygons& parts, Point sheetUnits, int rotations, std::mt19937& random,
                         const std::function<bool(std::size_t done, std::size_t leftOver)>& goOn) {
  std::vector<std::pair<double, std::size_t>> order;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (parts[i].size() > 2) order.emplace_back(-ClipperLib::Area(parts[i]), i);
  }
  std::ranges::sort(order);
  const Point sheet = sheetUnits * kNestScale;
  CZR_VyrnNestPlacer placer(sheet);
  NestLayout layout(parts.size());
  std::size_t leftOver = 0;
  for (std::size_t done = 0; done < order.size() && goOn(done, leftOver); ++done) {
    const std::size_t index = order[done].second;
    const Turned part = DrawRotation(parts[index], sheet, std::min(rotations, 360), random);
    const std::optional<Point> shift = placer.Place(part, [&] { return goOn(done, leftOver); });
    if (shift)
      layout[index] = {part.rotation, *shift * (1 / kNestScale)};
    else
      ++leftOver;
  }
  return layout;
}
