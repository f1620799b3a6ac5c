// A page as straight moves: for a cutting plotter, or a machine that takes G-code.
#include <fmt/format.h>

#include "core/files/AtomicFile.h"
#include "core/threads/Stopping.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/verbs/Arrange.h"
#include "formats/craft/CutOutlines.h"
#include "formats/craft/Writers.h"
#include "geometry/BoxTree.h"
#include "geometry/PageUnits.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

// The outlines from back to front or, if the user has chosen so, from front to back. Those that lie in another one come
// before it, since after that its piece is loose. His other orders count only in jobs.
std::vector<CutPath> ListOutlines(const CutDrawing& drawing, const CZR_VyrnPage& page) {
  std::vector<CutPath> outlines = ZR_GetCutOutlines(drawing.GetObjects());
  const CZR_VyrnCutOrderOptions& order = page.GetDocument().GetCutPlan().order;
  if (order.sort == CZR_VyrnCutOrderOptions::FrontToBack) std::ranges::reverse(outlines);
  if (!order.innerFirst) return outlines;
  std::vector<CZR_DoubleRect> boxes;
  for (const CutPath& outline : outlines) boxes.push_back(outline.path->GetCurveBounds());
  const auto sizeOf = [&boxes](std::size_t i) { return std::pair(boxes[i].Width() * boxes[i].Height(), i); };
  const BoxTree tree(boxes);
  std::vector<CutPath> ordered;
  std::vector<char> isTaken(outlines.size());
  for (std::size_t next = 0; next < outlines.size(); ++next) {
    if (isTaken[next]) continue;
    std::vector<std::size_t> inside = tree.FindOverlapping(boxes[next]);
    std::erase_if(inside, [&](std::size_t i) { return i == next || isTaken[i] || !boxes[next].Contains(boxes[i]); });
    std::ranges::sort(inside, {}, sizeOf);
    inside.push_back(next);
    for (const std::size_t i : inside) {
      ordered.push_back(outlines[i]);
      isTaken[i] = true;
    }
  }
  return ordered;
}

// Calls move(isDown, point) for each straight move. A curve becomes at least three pieces, of about the length `step`.
// Of a path that pierces, each node is a hole.
void WalkOutlines(std::span<const CutPath> outlines, double step, auto move) {
  for (const CutPath& outline : outlines) {
    ZR_StopIfAsked();
    const CZR_VyrnPath& path = *outline.path;
    const Point start = path.GetFirstPoint()->position;
    move(false, start);
    if (path.pierce) move(true, start);
    for (const PathSegment& segment : path.GetSegments()) {
      const Point end = segment.end->position;
      if (path.pierce) move(false, end);
      if (segment.IsCurve()) {
        const CZR_CubicBezier curve = segment.GetCurve();
        const long pieces = std::max(3L, long(curve.GetLength() / step));
        for (long i = 1; i < pieces; ++i) move(true, curve.PointAt(double(i) / double(pieces)));
      }
      move(true, end);
    }
    if (path.IsClosed() && path.GetLastPoint()->position != start) move(true, start);
  }
}

// Rounds towards 0. A whole number stays the same if its last digits are slightly off.
long Truncate(double steps) { return long(steps + std::copysign(1e-6, steps)); }

}  // namespace

WriteResult ZR_WritePlt(const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers& answers) {
  using enum PlotOptions::Origin;
  const PlotOptions& plot = answers.plot;
  const double scale = plot.units / kUnitsPerInch;
  // The length of the lines that make up a curve, in the plotter's units.
  const double step = plot.resolution == PlotOptions::High ? 10 : plot.resolution == PlotOptions::Normal ? 30 : 40;
  const Point extent = page.GetDocument().GetMat().GetOrientedMatSize() * plot.units;
  const bool isFromRight = plot.origin == TopRight || plot.origin == BottomRight;
  const bool isFromBottom = plot.origin == BottomLeft || plot.origin == BottomRight;

  const CutDrawing drawing(page);
  // IN: begins anew. VS: the speed. PW: the pen's width. PU and PD: moves with the pen up or down. !PG: the page ends.
  // P0 has always stood in these files.
  std::string text = fmt::format("IN;VS{},1;PW{:.3f},1;P0;", long(plot.penVelocity), plot.penWidth);
  WalkOutlines(ListOutlines(drawing, page), step / scale, [&](bool isDown, Point to) {
    const long x = Truncate(to.x * scale), y = Truncate(to.y * scale);
    fmt::format_to(std::back_inserter(text), "P{}{},{};", isDown ? 'D' : 'U', isFromRight ? Truncate(extent.x) - x : x,
                   isFromBottom ? Truncate(extent.y) - y : y);
  });
  return ZR_WriteFile(file, text + "PU0,0;!PG;");
}

WriteResult ZR_WriteGCode(const CZR_VyrnPage& page, const CZR_Path& file, const ExportAnswers&) {
  constexpr double kMillimetres = 25.4 / kUnitsPerInch;
  // Millimetres. Both are the same, as nothing is known of machine and material: who needs others puts them in the
  // file.
  constexpr double kTravelHeight = 2, kCuttingHeight = 2;
  constexpr int kFeedRate = 1000;  // millimetres a minute
  const CutDrawing drawing(page);
  const std::vector<CutPath> outlines = ListOutlines(drawing, page);
  const CZR_DoubleRect box = ZR_BoundsOfPaths(outlines);
  std::string text = "( Zandrel )\nG54\nG21\nG90\n";  // the first work zero, millimetres, absolute positions
  WalkOutlines(outlines, 1, [&](bool isDown, Point to) {
    const std::string place =
        fmt::format("X{:.3f} Y{:.3f}", (to.x - box.left) * kMillimetres, (box.bottom - to.y) * kMillimetres);
    text +=
        isDown ? fmt::format("G01 {}\n", place)
               : fmt::format("G00 Z{:.3f}\nG00 {}\nG01 Z{:.3f} F{}\n", kTravelHeight, place, kCuttingHeight, kFeedRate);
  });
  return ZR_WriteFile(file, text + "M05\nM30\n");  // the spindle stops, the program ends
}
