#include "output/HeldParts.h"

#include <algorithm>
#include <map>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "pathops/ClipperBridge.h"
#include "pathops/DrawnCurves.h"

namespace {

using ClipperBridge::CombinedArea, ClipperBridge::GrownArea;

constexpr double kTouch = 0.4;  // units, a tenth of a millimetre: parts without a line that are nearer touch
constexpr double kHold = 2;     // units, how far a bridge reaches into the parts

struct Part {
  const DrawnPart* of = nullptr;
  double halfLine = 0;
  IntPolygons printed{}, piece{};  // the part's area with its line; the piece that the part gives, without holes
};

bool Overlap(const IntPolygon& a, const IntPolygon& b) { return !CombinedArea({a}, {b}, BoolOp::Intersection).empty(); }

// Units.
CZR_DoubleRect BoxOf(const IntPolygon& ring) {
  const auto [left, right] = std::ranges::minmax(ring, {}, &ClipperLib::IntPoint::X);
  const auto [top, bottom] = std::ranges::minmax(ring, {}, &ClipperLib::IntPoint::Y);
  return ZR_ScaledBox({double(left.X), double(top.Y), double(right.X), double(bottom.Y)}, 1 / kClipperScale);
}

// Keeps the outer polygons of a union. They run the positive way round, and holes the other way.
IntPolygons UniteWithoutHoles(const std::vector<IntPolygons>& areas) {
  auto united = ClipperBridge::Unite(areas);
  if (!united) return {};
  std::erase_if(*united, [](const IntPolygon& ring) { return !ClipperLib::Orientation(ring); });
  return std::move(*united);
}

// Gives the bridges of printed lines between pieces; `united` is the area of all pieces. A gap that is narrower than
// the lines closes when everything grows by half their width and shrinks again. Corners within a piece are filled by
// that, too: such bridges are left out.
IntPolygons BridgeGaps(const IntPolygons& united, const IntPolygons& pieces, const std::vector<Part>& parts) {
  std::vector<IntPolygons> printed;
  for (const Part& part : parts) printed.push_back(part.printed);
  const double widest = std::ranges::max(parts, {}, &Part::halfLine).halfLine;
  const auto ink = ClipperBridge::Unite(printed);
  if (!ink) return {};
  const IntPolygons closed = GrownArea(GrownArea(united, widest), -widest);
  const IntPolygons held = CombinedArea(closed, *ink, BoolOp::Intersection);
  const IntPolygons gaps = CombinedArea(held, united, BoolOp::Difference);
  // Each bridge reaches into the pieces beside its gap, so that they become one.
  IntPolygons bridges = CombinedArea(GrownArea(gaps, kHold), held, BoolOp::Intersection);
  std::vector<CZR_DoubleRect> boxes;
  for (const IntPolygon& piece : pieces) boxes.push_back(BoxOf(piece));
  const BoxTree tree(boxes);
  std::erase_if(bridges, [&](const IntPolygon& bridge) {
    ZR_StopIfAsked();
    const auto reaches = [&](std::size_t i) { return Overlap(bridge, pieces[i]); };
    return std::ranges::count_if(tree.FindOverlapping(BoxOf(bridge)), reaches) < 2;
  });
  return bridges;
}

// Joins the pieces of one drawing where its printed lines hold them. `whole` stays null if they hold none.
HeldParts Hold(const std::vector<Part>& parts) {
  HeldParts held;
  std::vector<IntPolygons> areas;
  IntPolygons pieces;
  PieceList drawn;
  for (const Part& part : parts) {
    if (!part.of->piece) continue;
    held.outlines.push_back(part.of->outline);
    drawn.push_back(part.of->piece);
    areas.push_back(part.piece);
    std::ranges::copy(part.piece, std::back_inserter(pieces));
  }
  if (pieces.size() < 2) return held;
  const IntPolygons united = UniteWithoutHoles(areas);
  IntPolygons wholes = UniteWithoutHoles({united, BridgeGaps(united, pieces, parts)});
  if (wholes.empty() || wholes.size() >= pieces.size()) return held;  // nothing is joined
  const DrawnCurves curves(drawn, RenderFlags::All);
  held.whole = ClipperBridge::NewShape({std::move(wholes), {}}, Smoothing(true), drawn, &curves);
  return held;
}

}  // namespace

std::vector<HeldParts> ZR_HoldParts(const std::vector<DrawnPart>& parts) {
  // Drawings with a single outline are left out: nothing can hold it.
  std::map<const CZR_VyrnObject*, std::size_t> outlines;
  for (const DrawnPart& part : parts)
    outlines[part.drawing] += part.piece ? part.piece->GetRenderPathList(RenderFlags::All).GetPaths().size() : 0;
  std::vector<Part> read(parts.size());
  ZR_RunInParallel(parts.size(), [&](std::size_t i) {
    const DrawnPart& part = parts[i];
    if (outlines.at(part.drawing) < 2) return;
    const auto area = ClipperBridge::ReadUnited({part.outline});
    std::optional<IntFigure> piece = IntFigure();
    if (part.piece) piece = part.piece == part.outline ? area : ClipperBridge::ReadUnited({part.piece});
    if (!area || !piece) return;
    const double halfLine = std::max(part.halfLine, kTouch);
    read[i] = {&part, halfLine, GrownArea(area->closed, halfLine), UniteWithoutHoles({piece->closed})};
  });
  std::map<const CZR_VyrnObject*, std::vector<Part>> drawings;
  for (Part& part : read) {
    if (part.of) drawings[part.of->drawing].push_back(std::move(part));
  }
  std::vector<HeldParts> held;
  for (const auto& [drawing, partsOfDrawing] : drawings) {
    if (HeldParts joined = Hold(partsOfDrawing); joined.whole) held.push_back(std::move(joined));
  }
  return held;
}
