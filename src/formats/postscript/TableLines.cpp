/*
 * Finds thin filled boxes among the objects, chains those that touch end to end into lines, and
 * puts stroked shapes in their place. The same chaining serves both directions, since upright
 * boxes are turned on their side first. Only lines that meet one of the other direction are
 * replaced; the rest stay as they were. The steps pass raw pointers to objects, paths and pieces,
 * so the object list stays unchanged until all lines are made.
 */
#include "formats/postscript/TableLines.h"

#include <unordered_set>

#include "document/objects/VyrnObjectShape.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

namespace {

// The greatest thickness of a piece, the least length of a line after joining, and the tolerance
// for edges that should coincide, in document units.
constexpr double kWidest = 1.5 * kUnitsPerPoint, kShortest = 15 * kUnitsPerPoint, kRounding = 0.1;

struct Piece {
  CZR_DoubleRect box;
  const CZR_VyrnObject* object;
  const CZR_VyrnPath* path;
};

// Points into the vector of pieces, which must outlive it and not grow. The first piece stands for
// all in colour and attributes.
struct Line {
  CZR_DoubleRect box;
  std::vector<const Piece*> pieces;
};

// Every point must be a corner of the bounds, so curve handles and slanted sides rule a path out.
bool IsBox(const CZR_VyrnPath& path, const CZR_DoubleRect& box) {
  return path.IsClosed() && path.GetPoints().size() >= 4 &&
         std::ranges::all_of(path.GetPoints(), [&box](const CZR_VyrnPathPoint* node) {
           const auto [x, y] = node->position;
           return node->IsAnchor() && (x == box.left || x == box.right) && (y == box.top || y == box.bottom);
         });
}

std::vector<Piece> FindPieces(const std::vector<ObjectPtr>& objects) {
  std::vector<Piece> pieces;
  for (const ObjectPtr& object : objects) {
    if (object->GetKind() != ObjectKind::Shape || object->GetOwn(Attributes::FillType) != FillType::Color ||
        object->GetOwn(Attributes::StrokeType) != StrokeType::None)
      continue;
    for (const auto& path : object->GetPathList().GetPaths()) {
      const CZR_DoubleRect box = path->GetCurveBounds();
      if (std::min(box.Width(), box.Height()) <= kWidest && IsBox(*path, box))
        pieces.push_back({box, object.get(), path.get()});
    }
  }
  return pieces;
}

// Swaps the axes, so a second call with the same flag restores the box.
CZR_DoubleRect Turn(const CZR_DoubleRect& box, bool isUpright) {
  return isUpright ? CZR_DoubleRect{box.top, box.left, box.bottom, box.right} : box;
}

// Of pieces that follow each other.
std::vector<Line> FindLines(const std::vector<Piece>& pieces, bool areUpright) {
  std::vector<const Piece*> inOrder;
  for (const Piece& piece : pieces) {
    // A tiny square passes in both directions, and so may belong to a line across and to an
    // upright one.
    if (Turn(piece.box, areUpright).Height() <= kWidest) inOrder.push_back(&piece);
  }
  const auto getPlace = [&](const Piece* piece) {
    const CZR_DoubleRect box = Turn(piece->box, areUpright);
    // Rounding lets nearly equal edges tie, so that the left edge decides: tops of 5.01 and 5.04
    // both give 50.
    return std::tuple(std::round(box.top / kRounding), std::round(box.bottom / kRounding), box.left);
  };
  std::ranges::sort(inOrder, {}, getPlace);
  std::vector<Line> lines;
  for (const Piece* const piece : inOrder) {
    const CZR_DoubleRect box = Turn(piece->box, areUpright);
    Line* const last = lines.empty() ? nullptr : &lines.back();
    // After a piece from 0 to 40, one that starts at 40.05 goes on, but one at 40.2 begins a new
    // line.
    const bool goesOn =
        last && std::abs(last->box.top - box.top) < 2 * kRounding &&
        std::abs(last->box.bottom - box.bottom) < 2 * kRounding && box.left <= last->box.right + kRounding &&
        last->pieces[0]->object->GetOwn(Attributes::FillColor) == piece->object->GetOwn(Attributes::FillColor);
    if (!goesOn) lines.push_back({box, {}});
    // The maximum matters where a piece ends inside the one before it.
    lines.back().box.right = std::max(lines.back().box.right, box.right);
    lines.back().pieces.push_back(piece);
  }
  // Must follow the joining, as cells may give pieces shorter than the limit, and precede turning
  // back, while width still means length.
  std::erase_if(lines, [](const Line& line) { return line.box.Width() < kShortest; });
  for (Line& line : lines) line.box = Turn(line.box, areUpright);
  return lines;
}

// The bars of a bar code meet no other line.
std::vector<Line> FindMeeting(const std::vector<Line>& lines, const std::vector<Line>& others) {
  std::vector<CZR_DoubleRect> boxes;
  // Grown a little, so that lines which just fail to touch still meet.
  for (const Line& other : others) boxes.push_back(ZR_Inset(other.box, -kRounding));
  const BoxTree tree(boxes);
  std::vector<Line> meeting;
  std::ranges::copy_if(lines, std::back_inserter(meeting),
                       [&tree](const Line& line) { return !tree.FindOverlapping(line.box).empty(); });
  return meeting;
}

// Runs along the middle of the box, with its thickness as stroke width: a box from 10 to 12 in
// height gives a line at 11, 2 wide.
ObjectPtr MakeLine(const Line& line) {
  ObjectPtr shape = std::make_unique<CZR_VyrnObjectShape>();
  const auto& [left, top, right, bottom] = line.box;
  const bool isUpright = line.box.Height() > line.box.Width();
  const Point middle{(left + right) / 2, (top + bottom) / 2};
  CZR_VyrnPathList& outline = shape->GetPathList();
  outline.MoveTo(PathEnd::Open, isUpright ? middle.x : left, isUpright ? top : middle.y);
  outline.LineTo(isUpright ? middle.x : right, isUpright ? bottom : middle.y);
  outline.EndPath(PathEnd::Open);
  outline.RecomputeBounds();
  shape->RecomputeBoundsFromPaths();
  const CZR_VyrnObject& area = *line.pieces[0]->object;
  shape->SetOwn(Attributes::Name, area.GetOwn(Attributes::Name));
  shape->SetOwn(Attributes::CutDrawType, area.GetOwn(Attributes::CutDrawType));
  shape->SetOwn(Attributes::FillType, FillType::None);
  shape->SetOwn(Attributes::StrokeType, StrokeType::Color);
  shape->SetOwn(Attributes::StrokeColor, area.GetOwn(Attributes::FillColor));
  shape->SetOwn(Attributes::StrokeAlpha, area.GetOwn(Attributes::FillAlpha));
  shape->SetOwn(Attributes::StrokeWidth, std::min(line.box.Width(), line.box.Height()));
  return shape;
}

}  // namespace

void ZR_JoinTableLines(std::vector<ObjectPtr>& objects) {
  const std::vector<Piece> pieces = FindPieces(objects);
  const std::vector<Line> across = FindLines(pieces, false), upright = FindLines(pieces, true);
  std::vector<ObjectPtr> lines;
  // Sets, because a square in two lines must count once when compared with the number of paths.
  std::unordered_map<const CZR_VyrnObject*, std::unordered_set<const CZR_VyrnPath*>> joined;
  for (const std::vector<Line>& meeting : {FindMeeting(across, upright), FindMeeting(upright, across)}) {
    for (const Line& line : meeting) {
      lines.push_back(MakeLine(line));
      for (const Piece* const piece : line.pieces) joined[piece->object].insert(piece->path);
    }
  }
  if (lines.empty()) return;
  std::vector<ObjectPtr> all;
  for (ObjectPtr& object : objects) {
    const auto its = joined.find(object.get());
    if (its == joined.end()) {
      all.push_back(std::move(object));
      continue;
    }
    // All lines go in where the first object that gave a piece stood. Clearing the list keeps
    // later objects from adding the emptied pointers again.
    std::ranges::move(lines, std::back_inserter(all));
    lines.clear();
    CZR_VyrnPathList& outline = object->GetPathList();
    // Nothing is left of this object, so it is dropped; otherwise it keeps its other paths.
    if (its->second.size() == outline.GetPaths().size()) continue;
    std::vector<CZR_VyrnPath*> paths;
    for (const auto& path : outline.GetPaths()) {
      if (its->second.contains(path.get())) paths.push_back(path.get());
    }
    outline.RemovePaths(paths);
    outline.RecomputeBounds();
    object->RecomputeBoundsFromPaths();
    all.push_back(std::move(object));
  }
  objects = std::move(all);
}
