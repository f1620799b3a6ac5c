#include "pathops/Booleans.h"

#include <array>
#include <set>

#include "core/threads/Parallel.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "pathops/ClipperBridge.h"
#include "pathops/DrawnCurves.h"
#include "pathops/NearParts.h"
#include "pathops/PlainShapes.h"
#include "pathops/Simplify.h"

// Of a group whose members have several colors, the first member's look is taken.
static const CZR_VyrnObject& LookOf(const CZR_VyrnObject& object, const PieceList& pieces) {
  return object.GetChildren().empty() ? object : *pieces.front();
}

// Corners and straight lines stay as they were drawn, however small, unless the user wants fewer nodes than usual.
static std::optional<DrawnCurves> FindCurves(const PieceList& pieces, Smoothing smoothing,
                                             RenderFlags read = kOutlineOfRemains) {
  return smoothing == Smoothing(true) ? std::optional<DrawnCurves>(std::in_place, pieces, read) : std::nullopt;
}

ObjectPtr ZR_Combine(const CZR_VyrnObject& a, const CZR_VyrnObject& b, BoolOp op, Smoothing smoothing) {
  PieceList pieces = ZR_GetPieces(a);
  const PieceList others = ZR_GetPieces(b);
  const auto first = ClipperBridge::ReadUnited(pieces), second = ClipperBridge::ReadUnited(others);
  auto figure = first && second ? ClipperBridge::Combine(*first, *second, op) : std::nullopt;
  if (!figure) return nullptr;
  pieces.insert(pieces.end(), others.begin(), others.end());
  const auto curves = FindCurves(pieces, smoothing);
  ObjectPtr shape = ClipperBridge::NewShape(std::move(*figure), smoothing, pieces, curves ? &*curves : nullptr);
  if (shape) ZR_CopyLook(LookOf(a, pieces), *shape, CopyFlags::Stroke | CopyFlags::Fill);
  return shape;
}

// A hole that is left of a gap between pieces which all but touch: the blade would only stab there, or tear what is
// around it. Long slits may have been drawn.
static bool IsSpeck(const IntPolygon& ring) {
  constexpr double kMillimetre = kUnitsPerInch / 25.4 * kClipperScale;
  const CZR_DoubleRect box = ClipperBridge::BoxOf(ring);
  const double area = ClipperLib::Area(ring);  // of a hole it is negative
  const double girth = ClipperBridge::LengthOf(ClipperBridge::AsLines({{ring}}));
  const bool isNarrow = -2 * area < 0.12 * kMillimetre * girth;
  return area < 0 && isNarrow && std::max(box.Width(), box.Height()) < 3 * kMillimetre;
}

// Smaller than a square of a tenth of a millimetre: nobody has drawn it, it comes of an outline that crosses itself.
static bool IsPoint(const IntPolygon& ring) {
  constexpr double kSide = kUnitsPerInch / 254 * kClipperScale;
  return std::abs(ClipperLib::Area(ring)) < kSide * kSide;
}

static std::array<double, 4> SidesOf(const IntPolygon& ring) {
  const CZR_DoubleRect box = ClipperBridge::BoxOf(ring);
  return {box.left, box.top, box.right, box.bottom};
}

// A piece keeps the narrow holes that it has of its own, as the cuts along which a card is torn.
static void CloseSpecks(IntPolygons& united, const PieceList& pieces, RenderFlags read) {
  if (std::ranges::none_of(united, IsSpeck)) return;
  std::set<std::array<double, 4>> own;  // there may be 100,000 of them
  for (const CZR_VyrnObject* const piece : pieces) {
    const auto figure = ClipperBridge::ReadUnited({piece}, {.read = read});
    for (const IntPolygon& ring : figure ? figure->closed : IntPolygons()) {
      if (IsSpeck(ring) && !IsPoint(ring)) own.insert(SidesOf(ring));
    }
  }
  std::erase_if(united, [&own](const IntPolygon& ring) { return IsSpeck(ring) && !own.contains(SidesOf(ring)); });
}

enum class Specks { Stay, Go };

static ObjectPtr Unite(const PieceList& pieces, Smoothing smoothing, RenderFlags read, CopyFlags look, Specks specks) {
  auto figure = ClipperBridge::ReadUnited(pieces, {.read = read});
  if (!figure) return nullptr;
  if (specks == Specks::Go) CloseSpecks(figure->closed, pieces, read);
  const auto curves = FindCurves(pieces, smoothing, read);
  ObjectPtr shape = ClipperBridge::NewShape(std::move(*figure), smoothing, pieces, curves ? &*curves : nullptr);
  if (shape) ZR_CopyLook(*pieces.front(), *shape, look);
  return shape;
}

ObjectPtr ZR_Unite(ObjectSpan objects, Smoothing smoothing, RenderFlags read) {
  return Unite(ZR_GetPieces(objects, read), smoothing, read, CopyFlags::Stroke | CopyFlags::Fill, Specks::Stay);
}

ObjectPtr ZR_UniteToCut(ObjectSpan objects, Smoothing smoothing) {
  const PieceList pieces = ZR_GetPieces(objects, kOutlineOfRemains);
  return Unite(pieces, smoothing, kOutlineOfRemains, CopyFlags::Stroke | CopyFlags::Fill, Specks::Go);
}

ObjectPtr ZR_UniteNear(ObjectSpan objects, const std::function<ObjectPtr(const CZR_VyrnObject& object)>& make) {
  std::vector<ObjectPtr> shapes(objects.size());
  ZR_RunInParallel(objects.size(), [&](std::size_t i) { shapes[i] = make(*objects[i]); });
  ObjectList members;
  for (const ObjectPtr& shape : shapes) {
    if (!shape) return nullptr;
    members.push_back(shape.get());
  }
  return ZR_Unite(members, false);
}

void ZR_SimplifyUnion(CZR_VyrnObject& shape) {
  ZR_ReplacePaths(shape.GetPathList(), [](const CZR_VyrnPath& path, CZR_VyrnPathList& paths) {
    ZR_AddSimplified(path, Smoothing::kUsual, paths);
  });
  shape.RecomputeBoundsFromPaths();
}

// Whether both rules fill the same is told by the size of the areas: rings that lie on each other make it differ.
ObjectPtr ZR_ForEvenOdd(const CZR_VyrnObject& piece) {
  constexpr double kSlivers = kClipperScale * kClipperScale;  // steps: a square unit
  if (!ZR_FillsByWinding(piece, RenderFlags::All)) return nullptr;
  const auto lines = ClipperBridge::Read(piece, {.read = RenderFlags::All, .asLines = true});
  const auto filled = ClipperBridge::Read(piece, {.read = RenderFlags::All});
  const auto other = lines ? ClipperBridge::Unite({&lines->closed, 1}) : std::nullopt;
  if (!filled || !other || std::abs(ClipperBridge::AreaOf(filled->closed) - ClipperBridge::AreaOf(*other)) < kSlivers)
    return nullptr;
  return ClipperBridge::NewShape(*filled, true, {&piece});
}

using Paths = std::span<const std::unique_ptr<CZR_VyrnPath>>;

static bool AreTwins(Paths first, Paths second) {
  const auto isSame = [](const auto& a, const auto& b) {
    const auto place = &CZR_VyrnPathPoint::position;
    return std::ranges::equal(a->GetPoints(), b->GetPoints(), {}, place, place);
  };
  return !first.empty() && std::ranges::equal(first, second, isSame);
}

ObjectPtr ZR_Merge(ObjectSpan objects) {
  const PieceList pieces = ZR_JoinLetters(ZR_GetPieces(objects));
  if (pieces.empty()) return nullptr;
  ObjectPtr shape = ZR_NewShape();
  CZR_VyrnPathList& outline = shape->GetPathList();
  std::size_t last = 0;  // where the last piece begins
  // A piece that lies on another becomes its hole, whichever way round it runs.
  for (const CZR_VyrnObject* piece : pieces) {
    const ObjectPtr resolved = pieces.size() > 1 ? ZR_ForEvenOdd(*piece) : nullptr;
    const std::size_t next = outline.GetPaths().size();
    ZR_AddOutline(resolved ? *resolved : *piece, *shape);
    // An imported outline that is filled and dashed is two equal shapes: one would be the hole of the other.
    if (AreTwins(outline.GetPaths().subspan(last, next - last), outline.GetPaths().subspan(next))) {
      while (outline.GetPaths().size() > next) outline.RemovePath(*outline.GetPaths().back());
    } else {
      last = next;
    }
  }
  if (pieces.size() > 1) shape->SetOwn(Attributes::FillRule, FillRule::EvenOdd);
  ZR_CopyLook(LookOf(*objects.front(), pieces), *shape, kLook);
  shape->SetName("<Merge>");
  return shape;
}

std::vector<ObjectPtr> ZR_CombineEach(ObjectSpan objects, const PieceList& others, BoolOp op, Smoothing smoothing,
                                      ObjectKind container) {
  struct Piece {
    std::size_t object;  // the number of the object that the piece belongs to
    const CZR_VyrnObject* outline;
    ObjectPtr left{};  // null: nothing is left
    bool hasFailed = false;
  };
  std::vector<ObjectPtr> results(objects.size());
  const auto cutter = ClipperBridge::ReadUnited(others);
  if (!cutter) return results;
  const ObjectPtr common = ZR_NewShape();  // has the data ids of `others`
  for (const CZR_VyrnObject* piece : others) ZR_MergeDataIds(*common, *piece);

  PieceList drawn = others;
  std::vector<PieceList> lists;
  std::vector<Piece> pieces;
  for (const CZR_VyrnObject* object : objects) {
    for (const CZR_VyrnObject* outline : lists.emplace_back(ZR_JoinLetters(ZR_GetPieces(*object)))) {
      pieces.push_back({lists.size() - 1, outline});
      drawn.push_back(outline);
    }
  }
  std::vector<IntFigure> figures(pieces.size());
  ZR_RunInParallel(pieces.size(), [&](std::size_t i) {
    auto figure = ClipperBridge::Read(*pieces[i].outline);
    pieces[i].hasFailed = !figure;
    if (figure) figures[i] = std::move(*figure);
  });
  const auto curves = FindCurves(drawn, smoothing);
  ZR_ForEachNear(figures, *cutter, [&](std::size_t i, const IntFigure& near) {  // leaves out empty figures
    Piece& piece = pieces[i];
    auto figure = ClipperBridge::Combine(std::exchange(figures[i], {}), near, op);
    piece.hasFailed = !figure;
    if (figure)
      piece.left = ClipperBridge::NewShape(std::move(*figure), smoothing, {common.get(), piece.outline},
                                           curves ? &*curves : nullptr);
  });
  for (ObjectPtr& result : results) result = ZR_NewContainer(container);
  for (auto& [object, outline, left, hasFailed] : pieces) {
    if (hasFailed) results[object] = nullptr;  // one piece has failed, and so has its object
    if (!results[object] || !left) continue;
    ZR_CopyLook(*outline, *left, kLook | CopyFlags::Holes);
    results[object]->AddChild(std::move(left));
  }
  for (ObjectPtr& result : results) {
    if (result && result->GetChildren().empty()) result = nullptr;
  }
  return results;
}

ObjectPtr ZR_CombinePieces(const CZR_VyrnObject& a, const CZR_VyrnObject& b, BoolOp op, Smoothing smoothing,
                           ObjectKind container) {
  CZR_VyrnObject* const object = const_cast<CZR_VyrnObject*>(&a);  // the object is only read
  return std::move(ZR_CombineEach({&object, 1}, ZR_GetPieces(b), op, smoothing, container).front());
}

Combined ZR_BuildWeld(ObjectSpan inputs, Smoothing smoothing) {
  const PieceList pieces = ZR_GetPieces(ZR_SortedFromBack(inputs));
  ObjectPtr shape =
      pieces.size() > 1 ? Unite(pieces, smoothing, kOutlineOfRemains, kLook | CopyFlags::Holes, Specks::Go) : nullptr;
  if (!shape) return {};
  shape->SetName("<Union>");
  return {std::move(shape), inputs.front()};
}

CZR_VyrnObject* ZR_MergeObjects(ObjectSpan objects) {
  const ObjectList inputs = ZR_WithoutPictures(objects);
  const bool isAlone = inputs.size() == 1 && ZR_HavePictures(objects);
  return inputs.empty() || isAlone ? nullptr : ZR_ReplaceWith(inputs, *inputs.front(), ZR_Merge(inputs));
}

// A folder counts as one object. If it is the only one, its members are combined.
static ObjectList GetOperands(ObjectSpan inputs) {
  ObjectList operands(inputs.begin(), inputs.end());
  const auto isEmpty = [](CZR_VyrnObject* input) { return ZR_OpenFolders({&input, 1}).empty(); };
  std::erase_if(operands, isEmpty);
  while (operands.size() == 1 && operands.front()->GetKind() == ObjectKind::Folder) {
    operands = ZR_GetMembers(*operands.front());
    std::erase_if(operands, isEmpty);
  }
  return operands;
}

Combined ZR_BuildCombined(ObjectSpan inputs, PairOp op, Smoothing smoothing) {
  static constexpr struct {
    const char* name;
    bool cutsFront;  // the result stands for the front object, else for the backmost
    BoolOp op;
    bool byPieces;  // each piece of that object keeps its look; else there is one shape
  } kRows[] = {{"<Intersection>", false, BoolOp::Intersection, true},
               {"<Exclude>", true, BoolOp::Xor, false},
               {"<F-B>", true, BoolOp::Difference, true},
               {"<B-F>", false, BoolOp::Difference, true}};
  const auto& row = kRows[int(op)];
  ObjectList others = ZR_SortedFromBack(GetOperands(inputs));
  if (others.size() < 2 || (others.size() > 2 && row.op != BoolOp::Difference)) return {};
  const auto place = row.cutsFront ? others.end() - 1 : others.begin();
  CZR_VyrnObject* const cut = *place;
  others.erase(place);
  ObjectPtr result =
      row.byPieces
          ? std::move(ZR_CombineEach({&cut, 1}, ZR_GetPieces(others), row.op, smoothing, ObjectKind::Folder).front())
          : ZR_Combine(*cut, *others.front(), row.op, smoothing);
  if (!result) return {};
  if (!row.byPieces) cut->CopyPropertiesTo(*result, CopyFlags::Layer | CopyFlags::Holes);
  result->SetName(row.name);
  return {std::move(result), cut};
}
