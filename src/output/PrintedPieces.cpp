#include "output/PrintedPieces.h"

#include <array>
#include <unordered_map>
#include <unordered_set>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectDash.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/Polyline.h"
#include "output/CoveredGaps.h"
#include "output/HeldParts.h"
#include "output/LinesOnOthers.h"
#include "pathops/ClipperBridge.h"
#include "pathops/Crop.h"
#include "pathops/CutLook.h"
#include "pathops/NearParts.h"
#include "pathops/SeenShapes.h"

namespace {

constexpr double kOnLine = 1;  // units, a quarter of a millimetre

using CutInsteadOf = std::unordered_map<const CZR_VyrnObject*, ObjectPtr>;  // null: it stays printed
using Polygon = std::vector<Point>;
enum class Kind { Drawn, Text, Drawing, Picture };  // Drawing: from a file; Picture: also the line that goes with one

// Whether the object is in a group that clips it, or that is print and cut: then the edge of that group is cut.
bool HasEdge(const CZR_VyrnObject& object) {
  const CZR_VyrnObject* above = object.GetParent();
  while (above && !ZR_IsClipping(*above) && !above->GetOwn(Attributes::PrintCutGroup)) above = above->GetParent();
  return above;
}

struct Origin {
  Kind kind = Kind::Drawn;
  const CZR_VyrnObject* text = nullptr;     // the text that a letter belongs to
  const CZR_VyrnObject* drawing = nullptr;  // the drawing from a file that a part belongs to
  bool isFold = false;
};

// Closed dashed lines do not count: they are borders, like that of a coupon. Neither does the fill that the pen gives
// its lines, as it is not seen.
bool IsDashedLine(const CZR_VyrnObject& object) {
  return !object.IsGroup() && ZR_GetDashes(object) && !ZR_IsCutArea(object) &&
         std::ranges::none_of(object.GetRenderPathList(RenderFlags::All).GetPaths(), &CZR_VyrnPath::IsClosed);
}

// Gives the origins by the tree order of the objects. What is made of an object has the same tree order.
std::unordered_map<std::int64_t, Origin> FindOrigins(const CZR_VyrnPage& page) {
  std::unordered_map<std::int64_t, Origin> origins;
  page.GetRoot().Walk([&origins](const CZR_VyrnObject& object) {
    const CZR_VyrnObject* const parent = object.GetParent();
    const CZR_VyrnObject* const clipped = ZR_GetGroupClippedBy(object);
    const bool isEdge = (parent && parent->GetOwn(Attributes::PrintCutGroup)) || (clipped && ZR_IsPicture(*clipped));
    Origin origin = parent ? origins[parent->GetTreeOrder()] : Origin();  // members have that of their group
    origin.isFold = IsDashedLine(object);
    if (isEdge || object.GetKind() == ObjectKind::Image) {
      origin.kind = Kind::Picture;
    } else if (origin.kind == Kind::Drawn && object.IsText()) {
      origin.kind = Kind::Text;
      origin.text = &object;
    } else if (origin.kind == Kind::Drawn && ZR_IsFromFile(object)) {
      origin.kind = Kind::Drawing;
      origin.drawing = &object;
    }
    origins[object.GetTreeOrder()] = origin;
  });
  return origins;
}

struct Outline {
  std::vector<Polygon> lines{};  // all lines of the object, in short steps
  std::vector<Polygon> rings{};  // those that go around it
  std::vector<const CZR_VyrnPath*> holes{};

  explicit Outline(const CZR_VyrnObject& object) {
    const CZR_VyrnPathList& paths = object.GetRenderPathList(RenderFlags::All);
    const bool fillsOpen = object.GetOwn(Attributes::FillsOpen) && ZR_HasVisibleFill(object);
    std::vector<CutPath> outer;
    constexpr bool kSkipInner = true;
    paths.AddPathsTo(outer, kSkipInner);
    for (const auto& path : paths.GetPaths()) {
      if (path->GetPointCount() < 2 || !ZR_IsFinite(path->GetCurveBounds())) continue;
      lines.push_back(path->Flatten({.step = 5, .splitLines = true}));
      if (!path->IsClosed() && !fillsOpen) continue;
      if (std::ranges::count(outer, path.get(), &CutPath::path) == 0)
        holes.push_back(path.get());
      else
        rings.push_back(path->Flatten({.step = 2}));
    }
  }
  bool Holds(const Polygon& line) const {  // true: one of the rings has the whole line in it
    return std::ranges::any_of(rings, [&line](const Polygon& ring) {
      return std::ranges::all_of(
          line, [&ring](Point at) { return ZR_PolygonContains(ring, at) || ZR_IsOnRing(ring, at, kOnLine); });
    });
  }
  bool LiesIn(const Outline& other) const {
    return std::ranges::all_of(lines, [&other](const Polygon& line) { return other.Holds(line); });
  }
  bool ReachesInto(const Polygon& ring) const {
    return std::ranges::any_of(lines, [&ring](const Polygon& line) {
      return std::ranges::any_of(
          line, [&ring](Point at) { return ZR_PolygonContains(ring, at) && !ZR_IsOnRing(ring, at, kOnLine); });
    });
  }
  bool Overlaps(const Outline& other) const {
    const auto isIn = [](const Outline& a, const Outline& b) {
      return std::ranges::any_of(b.rings, [&a](const Polygon& ring) { return a.ReachesInto(ring); });
    };
    return isIn(*this, other) || isIn(other, *this);
  }
};

// False: the object has a preset or another tool, so the user wants more than a cut along its line.
bool IsPlain(const CZR_VyrnObject& object) {
  return !object.GetCutPreset().value && object.GetTool().value == 0 && !ZR_IsWeeding(object);
}

// Gives the area that a broad line covers: the stem of a flower belongs to its piece as the leaves do. Null: the line
// is thin.
ObjectPtr MakeAreaOf(const CZR_VyrnObject& line) {
  constexpr double kBroad = kUnitsPerInch / 25.4;  // 1 mm
  const double width = line.GetOwn(Attributes::StrokeWidth);
  const bool isLine = width >= kBroad && ZR_HasVisibleStroke(line) && line.GetKind() != ObjectKind::Dash &&
                      IsPlain(line) && line.GetCutDrawType().value == CutDrawType::Cut && Outline(line).rings.empty();
  const auto figure = isLine ? ClipperBridge::Read(line, {.read = RenderFlags::All, .asLines = true}) : std::nullopt;
  const auto band = figure ? ClipperBridge::Grow(*figure, {.distance = width / 2 * kClipperScale,
                                                           .join = OffsetJoin::Round,
                                                           .isStroke = true,
                                                           .cap = line.GetOwn(Attributes::StrokeCap)})
                           : std::nullopt;
  ObjectPtr area = band ? ClipperBridge::NewShape(*band, Smoothing(true), {&line}) : nullptr;
  if (!area) return nullptr;
  ZR_TakePlaceOf(line, *area);
  area->SetFillType(FillType::Color);
  area->SetStrokeType(StrokeType::None);
  return area;
}

// An object that is cut or printed, and what is found out about it.
struct Thing {
  CZR_VyrnObject* object;
  Origin origin;
  bool isCut = true;     // else only printed
  bool isSheet = false;  // it is the edge of a sheet of pieces, as stickers are
  CZR_DoubleRect box = object->GetRenderPathList(RenderFlags::All).GetCurveBounds();
  Outline outline{*object};
  std::vector<std::size_t> around{};  // the pieces that the thing lies on

  // Whether the user has set in the Style panel what is done with it.
  bool IsSet() const {
    return !IsPlain(*object) || (object->GetCutDrawType().value != CutDrawType::Cut && origin.kind != Kind::Picture);
  }
  bool IsPiece() const {
    return !isSheet && !outline.rings.empty() && !ZR_IsWeeding(*object) &&
           (isCut ? ZR_GetPlainCut(object->GetCutDrawType().value) == CutDrawType::Cut : origin.kind == Kind::Picture);
  }
  bool IsClosedAndDrawn() const { return origin.kind == Kind::Drawn && outline.rings.size() == outline.lines.size(); }
  bool IsEmptyLine() const { return IsClosedAndDrawn() && !ZR_HasVisibleFill(*object); }
};

bool HaveSameLine(const CZR_VyrnObject& a, const CZR_VyrnObject& b) {
  if (!ZR_HasVisibleStroke(a) || !ZR_HasVisibleStroke(b)) return ZR_HasVisibleStroke(a) == ZR_HasVisibleStroke(b);
  return a.GetOwn(Attributes::StrokeType) == b.GetOwn(Attributes::StrokeType) &&
         a.GetOwn(Attributes::StrokeColor) == b.GetOwn(Attributes::StrokeColor) &&
         std::abs(a.GetOwn(Attributes::StrokeWidth) - b.GetOwn(Attributes::StrokeWidth)) < 0.01;
}

class Sheet {
 public:
  Sheet(const CZR_VyrnPage& page, const std::vector<CZR_VyrnObject*>& objects);
  CutInsteadOf Find(PrintedWays ways);
  PrintedLines TakePrinted() { return std::move(m_printed); }

 private:
  using Things = std::vector<const Thing*>;

  void FindPieces(bool outerIsSheet);
  void SetSheetsAside();
  bool IsOnPicture(const Thing& thing) const;
  bool IsHole(const Thing& thing) const;
  bool HasColorOfGround(const Thing& thing) const;
  bool IsEmpty(const Polygon& ring, const Thing& owner) const;  // true: no other thing reaches into the owner's ring
  bool IsEmpty(const Thing& thing) const {
    return std::ranges::all_of(thing.outline.rings, [&](const Polygon& ring) { return IsEmpty(ring, thing); });
  }
  bool IsOwnLine(const Thing& thing) const;
  bool LiesAcross(const Thing& thing) const;
  std::unordered_set<const CZR_VyrnObject*> FindTextsOnPieces() const;
  bool IsPrintedBesidePieces(const Thing& thing, bool isTextOnPiece) const;
  CutPaths FindPrintedPaths(const Thing& piece, bool isJoined) const;
  void Join(const Things& pieces, CutInsteadOf& instead, bool joinsParts);
  void HoldParts(const Things& pieces, const std::vector<CZR_VyrnObject*>& shapes, SeenShapes& seen, bool joinsParts);

  std::vector<Thing> m_things;
  std::optional<BoxTree> m_tree;
  PrintedLines m_printed{};
};

Sheet::Sheet(const CZR_VyrnPage& page, const std::vector<CZR_VyrnObject*>& objects) {
  std::unordered_map<std::int64_t, Origin> origins = FindOrigins(page);
  const auto add = [&](CZR_VyrnObject* object, bool isCut) {
    if (ZR_IsFinite(object->GetBounds())) m_things.push_back({object, origins[object->GetTreeOrder()], isCut});
  };
  for (CZR_VyrnObject* const object : objects) add(object, true);
  // What is only printed may be a piece that others lie on.
  std::vector<CZR_VyrnObject*> others;
  ZR_CollectVisibleObjects(const_cast<CZR_VyrnPage&>(page).GetRoot(), others);
  for (CZR_VyrnObject* const object : others) {
    if (object->IsGroup() || HasEdge(*object)) continue;
    if (object->GetKind() == ObjectKind::Image || object->GetCutDrawType().value == CutDrawType::PrintCutPrint)
      add(object, false);
  }
  std::vector<CZR_DoubleRect> boxes;
  for (const Thing& thing : m_things) boxes.push_back(thing.box);
  m_tree.emplace(boxes);
}

// Finds the pieces that each thing lies on. If several things have the same outline, the first one counts as the
// lowest.
void Sheet::FindPieces(bool outerIsSheet) {
  for (std::size_t i = 0; i < m_things.size(); ++i) {
    ZR_StopIfAsked();
    Thing& thing = m_things[i];
    for (const std::size_t k : m_tree->FindOverlapping(thing.box)) {
      const Thing& piece = m_things[k];
      if (k == i || !piece.IsPiece() || !ZR_Inset(piece.box, -kOnLine).Contains(thing.box)) continue;
      if (!thing.outline.LiesIn(piece.outline)) continue;
      const bool areSame = ZR_Inset(thing.box, -kOnLine).Contains(piece.box) && piece.outline.LiesIn(thing.outline);
      if (!areSame || !thing.IsPiece() || k < i) thing.around.push_back(k);
    }
  }
  if (outerIsSheet) SetSheetsAside();
}

// Outermost pieces that have others in them are only the edges of sheets: what lies on them counts by itself.
void Sheet::SetSheetsAside() {
  std::unordered_set<std::size_t> sheets;
  for (const Thing& thing : m_things) {
    for (const std::size_t k : thing.around)
      if (m_things[k].around.empty()) sheets.insert(k);
  }
  for (const std::size_t k : sheets) m_things[k].isSheet = true;
  for (Thing& thing : m_things) std::erase_if(thing.around, [&sheets](std::size_t k) { return sheets.contains(k); });
}

bool Sheet::IsEmpty(const Polygon& ring, const Thing& owner) const {
  return std::ranges::none_of(m_tree->FindOverlapping(owner.box), [&](std::size_t i) {
    return &m_things[i] != &owner && m_things[i].outline.ReachesInto(ring);
  });
}

// Whether a thing that lies on a piece lies on a picture that stands by itself.
bool Sheet::IsOnPicture(const Thing& thing) const {
  return std::ranges::all_of(thing.around, [this](std::size_t k) {
    return !m_things[k].around.empty() || m_things[k].origin.kind == Kind::Picture;
  });
}

// Whether a thing that lies on a piece is a hole in it. It is if it has the color of its ground, or only a line like
// that of the piece, as the hole of a tag has.
bool Sheet::IsHole(const Thing& thing) const {
  const bool isFilled = ZR_HasVisibleFill(*thing.object);
  if (!thing.IsClosedAndDrawn() || (isFilled && !HasColorOfGround(thing))) return false;
  const bool isUnseen = isFilled && !ZR_HasLineOfItsOwn(*thing.object);
  const auto isLikeEdge = [&](std::size_t k) {
    return m_things[k].around.empty() && HaveSameLine(*m_things[k].object, *thing.object);
  };
  return (isUnseen || std::ranges::any_of(thing.around, isLikeEdge)) && IsEmpty(thing);
}

// Whether the thing has the same color as what is right behind it.
bool Sheet::HasColorOfGround(const Thing& thing) const {
  const std::optional<unsigned> color = ZR_GetOnlyColor(*thing.object);
  const CZR_VyrnObject* ground = nullptr;
  for (const std::size_t k : thing.around) {
    const CZR_VyrnObject& piece = *m_things[k].object;
    const bool isBehind = ZR_HasVisibleFill(piece) && piece.GetTreeOrder() < thing.object->GetTreeOrder();
    if (isBehind && (!ground || piece.GetTreeOrder() > ground->GetTreeOrder())) ground = &piece;
  }
  return color && ground && ZR_GetOnlyColor(*ground) == color;
}

// Whether a thing that is printed on a piece may be a line that the user wants cut: see PrintedLines::own.
bool Sheet::IsOwnLine(const Thing& thing) const {
  const CZR_VyrnObject& object = *thing.object;
  if (thing.origin.kind != Kind::Drawn) return false;
  if (thing.IsEmptyLine()) return true;
  if (thing.outline.rings.empty()) return !ZR_IsCutArea(object);
  return (ZR_GetOnlyColor(object) == CZR_Color(StandardColor::White).GetPacked() || HasColorOfGround(thing)) &&
         IsEmpty(thing);
}

// Whether a thing overlaps a piece. Letters of one text do not count for each other.
bool Sheet::LiesAcross(const Thing& thing) const {
  return std::ranges::any_of(m_tree->FindOverlapping(thing.box), [&](std::size_t i) {
    const Thing& piece = m_things[i];
    const bool isOther = &piece != &thing && !(thing.origin.text && thing.origin.text == piece.origin.text);
    return isOther && piece.IsPiece() && thing.outline.Overlaps(piece.outline);
  });
}

// Finds the texts of which at least one letter lies on a piece. Their other letters are printed, too.
std::unordered_set<const CZR_VyrnObject*> Sheet::FindTextsOnPieces() const {
  std::unordered_set<const CZR_VyrnObject*> texts;
  for (const Thing& thing : m_things) {
    const CZR_VyrnObject* const text = thing.origin.text;
    if (text && !texts.contains(text) && (!thing.around.empty() || LiesAcross(thing))) texts.insert(text);
  }
  return texts;
}

// Joins those parts of a drawing that only its printed lines hold together, or notes that there are some. `shapes` has
// one for each piece, and `seen` those that are joined already.
void Sheet::HoldParts(const Things& pieces, const std::vector<CZR_VyrnObject*>& shapes, SeenShapes& seen,
                      bool joinsParts) {
  std::vector<DrawnPart> parts;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    const CZR_VyrnObject& object = *pieces[i]->object;
    const auto joined = seen.instead.find(shapes[i]);
    if (pieces[i]->origin.drawing)
      parts.push_back({.drawing = pieces[i]->origin.drawing,
                       .outline = shapes[i],
                       .halfLine = ZR_HasVisibleStroke(object) ? object.GetOwn(Attributes::StrokeWidth) / 2 : 0,
                       .piece = joined == seen.instead.end() ? shapes[i] : joined->second.get()});
  }
  std::vector<HeldParts> held = ZR_HoldParts(parts);
  m_printed.haveHeldParts = !held.empty();
  if (!joinsParts) return;
  for (HeldParts& ofDrawing : held) {
    for (const CZR_VyrnObject* const outline : ofDrawing.outlines) seen.instead[outline] = nullptr;
    seen.instead[ofDrawing.outlines[0]] = std::move(ofDrawing.whole);
  }
}

// Gives a black shape as large as the piece, without its holes.
ObjectPtr PaintBlack(const CZR_VyrnObject& piece) {
  ObjectPtr shape = ZR_NewShape();
  ZR_AddOutline(piece, *shape);
  ZR_ClosePaths(*shape);
  ZR_RemoveInnerPaths(*shape);
  shape->SetFillType(FillType::Color);
  shape->SetFillColor(CZR_Color(StandardColor::Black));
  shape->SetStrokeType(StrokeType::None);
  shape->SetTreeOrder(piece.GetTreeOrder());
  return shape;
}

// Finds the slits in a shape that nobody sees on the print: the narrow ones, and those that printed lines cover.
IntPolygons FindSlits(const CZR_VyrnObject& shape, const ObjectList& lines) {
  constexpr double kReach = 0.075 / 25.4 * kUnitsPerInch;  // slits are up to twice as wide
  const auto area = ClipperBridge::ReadUnited({&shape}, {.dropInner = true});
  if (!area) return {};
  const std::array found{ClipperBridge::FindGaps(area->closed, kReach), ZR_FindCoveredGaps(lines, area->closed)};
  return ClipperBridge::Unite(found).value_or(IntPolygons());
}

// Closes the slits between the parts of each piece: a blade would cut it apart there. One within a single shape of the
// user's own stays, as a hole in it does.
void CloseSlits(std::span<ObjectPtr* const> pieces, const ObjectList& drawnShapes, const ObjectList& lines) {
  constexpr double kHair = kJoinedGap / 4;  // gaps up to twice as wide come of rounding
  std::vector<CZR_DoubleRect> boxes;
  for (const CZR_VyrnObject* const line : lines) boxes.push_back(line->GetBounds());
  const BoxTree tree(boxes);
  std::vector<IntFigure> slits(pieces.size());
  ZR_RunInParallel(slits.size(), [&](std::size_t i) {
    ZR_StopIfAsked();
    ObjectList near;
    for (const std::size_t k : tree.FindOverlapping((*pieces[i])->GetBounds())) near.push_back(lines[k]);
    slits[i].closed = FindSlits(**pieces[i], near);
  });
  if (std::ranges::all_of(slits, &IntFigure::IsEmpty)) return;  // as mostly
  std::vector<IntPolygons> drawn(drawnShapes.size());
  ZR_RunInParallel(drawn.size(), [&](std::size_t i) {
    ZR_StopIfAsked();
    drawn[i] = FindSlits(*drawnShapes[i], {});
  });
  const IntPolygons kept = ClipperBridge::Unite(drawn).value_or(IntPolygons());
  ZR_ForEachNear(slits, {kept, {}}, [&](std::size_t i, const IntFigure& near) {
    ZR_StopIfAsked();
    using ClipperBridge::GrownArea;
    const IntPolygons closed = ClipperBridge::CombinedArea(slits[i].closed, near.closed, BoolOp::Difference);
    const ObjectPtr filling = ClipperBridge::NewShape({GrownArea(GrownArea(closed, -kHair), kHair), {}}, false, {});
    ObjectPtr whole = filling ? ZR_UniteToCut(std::array{pieces[i]->get(), filling.get()}, true) : nullptr;
    if (whole) *pieces[i] = std::move(whole);
  });
}

// Gives the piece's paths that are not cut: holes with something in them, those of pictures and of drawings from files,
// and the edge, if a joined piece has that.
CutPaths Sheet::FindPrintedPaths(const Thing& piece, bool isJoined) const {
  CutPaths printed;
  for (const auto& path : piece.object->GetRenderPathList(RenderFlags::All).GetPaths()) {
    const bool isHole = std::ranges::count(piece.outline.holes, path.get()) > 0;
    const bool isCutHole = isHole && piece.origin.kind == Kind::Drawn && IsEmpty(path->Flatten({.step = 2}), piece);
    if (isHole ? !isCutHole : isJoined) printed.insert(path.get());
  }
  return printed;
}

// Makes one piece of those that overlap. To find them, all are painted in one color: then they are seen as one.
void Sheet::Join(const Things& pieces, CutInsteadOf& instead, bool joinsParts) {
  std::vector<ObjectPtr> painted;
  std::vector<CZR_VyrnObject*> shapes;
  for (const Thing* const piece : pieces) shapes.push_back(painted.emplace_back(PaintBlack(*piece->object)).get());
  SeenShapes seen = ZR_FindSeenShapes(shapes, [](const CZR_VyrnObject&) { return 0; });
  HoldParts(pieces, shapes, seen, joinsParts);
  std::vector<ObjectPtr*> wholes;
  for (auto& [shape, whole] : seen.instead) {
    if (whole) wholes.push_back(&whole);
  }
  ObjectList drawn;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    if (pieces[i]->origin.kind == Kind::Drawn && seen.instead.contains(shapes[i])) drawn.push_back(shapes[i]);
  }
  ObjectList lines;
  for (const Thing& thing : m_things) {
    if (thing.origin.drawing && ZR_HasOpaqueLine(*thing.object)) lines.push_back(thing.object);
  }
  CloseSlits(wholes, drawn, lines);
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    const CZR_VyrnObject* const object = pieces[i]->object;
    const auto joined = seen.instead.find(shapes[i]);
    const bool isJoined = joined != seen.instead.end();
    const CutPaths printed = FindPrintedPaths(*pieces[i], isJoined);
    if (printed.empty()) continue;  // never of a piece that is joined with others
    ObjectPtr cut = ZR_CutWithout(*object, printed);
    if (isJoined && joined->second) {  // this one takes the place of all that are joined
      ObjectPtr whole = std::move(joined->second);
      ZR_RemoveInnerPaths(*whole);
      if (cut) cut->GetPathList().MovePathsTo(whole->GetPathList());
      ZR_TakePlaceOf(*object, *whole);
      cut = std::move(whole);
    }
    instead[object] = std::move(cut);
  }
}

// Whether a thing that lies on no piece stays printed.
bool Sheet::IsPrintedBesidePieces(const Thing& thing, bool isTextOnPiece) const {
  const bool isOpen = thing.outline.rings.empty();
  if (isOpen) return thing.origin.kind == Kind::Drawing || LiesAcross(thing);
  return isTextOnPiece && !LiesAcross(thing);  // a letter that reaches over the edge is joined with the piece
}

// Decides for each thing whether it is printed or cut. Things on a piece are printed, unless they are holes. Things on
// no piece are cut, except for lines across a piece, and letters of a text that lies on one in part.
CutInsteadOf Sheet::Find(PrintedWays ways) {
  CutInsteadOf instead;
  FindPieces(ways.outerIsSheet);
  const std::unordered_set<const CZR_VyrnObject*> texts = FindTextsOnPieces();
  Things pieces;
  for (const Thing& thing : m_things) {
    if (!thing.isCut || thing.isSheet || thing.IsSet()) continue;
    const bool isAlone = thing.around.empty();
    const bool isLineOnPicture = !isAlone && thing.IsEmptyLine() && IsOnPicture(thing);
    const bool isHole = !isAlone && !isLineOnPicture && IsHole(thing);
    bool isPrinted = !isLineOnPicture;
    if (isHole) isPrinted = ways.printsHoles;
    if (isAlone) isPrinted = IsPrintedBesidePieces(thing, texts.contains(thing.origin.text));
    const bool isFold = isPrinted && thing.origin.isFold;
    const bool isOwnLine = isPrinted && !isHole && !isFold && IsOwnLine(thing);
    if (isHole) m_printed.holes.push_back(thing.object);
    if (isFold) m_printed.folds.push_back(thing.object);
    if (isOwnLine) m_printed.own.push_back(thing.object);
    if (isPrinted && !(isFold && ways.cutsFolds) && !(isOwnLine && ways.cutsOwnLines))
      instead[thing.object] = nullptr;
    else if (isAlone && !thing.outline.rings.empty())
      pieces.push_back(&thing);
  }
  Join(pieces, instead, ways.joinsParts);
  return instead;
}

}  // namespace

PrintedLines ZR_KeepPrinted(const CZR_VyrnPage& page, std::vector<CZR_VyrnObject*>& objects,
                            std::vector<ObjectPtr>& made, PrintedWays ways) {
  for (CZR_VyrnObject*& object : objects) {
    if (ObjectPtr area = MakeAreaOf(*object)) object = made.emplace_back(std::move(area)).get();
  }
  Sheet sheet(page, objects);
  CutInsteadOf instead = sheet.Find(ways);
  for (CZR_VyrnObject*& object : objects) {
    const auto other = instead.find(object);
    if (other == instead.end()) continue;
    object = other->second.get();
    made.push_back(std::move(other->second));
  }
  std::erase(objects, nullptr);
  return sheet.TakePrinted();
}
