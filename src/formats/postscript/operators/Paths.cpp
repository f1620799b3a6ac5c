// Building paths, painting them, and clipping.
#include <numbers>

#include "formats/postscript/operators/Operators.h"
#include "geometry/Arc.h"
#include "geometry/Lines.h"

namespace postscript {

namespace {

using std::numbers::pi;

Point FromCurrent(const VM& vm, Args xy) {
  return vm.graphics.path.GetCurrentPoint() + vm.graphics.ctm.TransformVector(ToPoint(xy));
}

Point GetCurrentPoint(const VM& vm) {
  return vm.graphics.ctm.GetInverse().TransformPoint(vm.graphics.path.GetCurrentPoint());
}

// Draws a line to a point, unless the path is there already.
void Reach(VM& vm, Point user) {
  PaintedPath& path = vm.graphics.path;
  const Point to = vm.graphics.ctm.TransformPoint(user);
  if (path.IsEmpty()) return path.MoveTo(to);
  if (!ZR_IsNear(path.GetCurrentPoint(), to, 1e-9)) path.LineTo(to);
}

void AddArc(VM& vm, Point center, double radius, double start, double sweep) {
  const CZR_Matrix& ctm = vm.graphics.ctm;
  vm.Spend(16);
  Reach(vm, center + Point{std::cos(start), std::sin(start)} * radius);
  for (const CZR_CubicBezier& curve : ZR_ArcToCubics({center, {radius, radius}}, start, sweep)) {
    vm.graphics.path.CurveTo(ctm.TransformPoint(curve.control1), ctm.TransformPoint(curve.control2),
                             ctm.TransformPoint(curve.end));
  }
}

// Draws an arc. If it has several full turns, one is drawn.
template <int kDirection>
void Arc(VM& vm, Args a) {
  const double start = a[3].GetReal(), turn = kDirection * (a[4].GetReal() - start), rest = std::fmod(turn, 360);
  const auto add = [&](double degrees) {
    AddArc(vm, ToPoint(a), a[2].GetReal(), start * pi / 180, kDirection * degrees * pi / 180);
  };
  if (turn >= 360) add(360);
  add(rest < 0 ? rest + 360 : rest);
}

// Rounds the corner between the current point and a third one. Gives the points where the arc touches its sides.
std::array<Point, 2> RoundCorner(VM& vm, Args a) {
  const Point corner = ToPoint(a), back = GetCurrentPoint(vm) - corner, on = ToPoint(a + 2) - corner;
  const Point u = back * (1 / ZR_Length(back)), v = on * (1 / ZR_Length(on));  // the directions of the corner's sides
  const double radius = std::abs(a[4].GetReal()), sine = ZR_Cross(u, v),
               angle = std::atan2(std::abs(sine), ZR_Dot(u, v));
  if (!(std::abs(sine) > 1e-9) || radius == 0) {
    Reach(vm, corner);
    return {corner, corner};
  }
  const double distance = radius / std::tan(angle / 2);  // from the corner to where the arc touches
  const double side = sine > 0 ? 1 : -1;
  const Point first = corner + u * distance, inward = Point{-u.y, u.x} * side;
  AddArc(vm, first + inward * radius, radius, std::atan2(-inward.y, -inward.x), -side * (pi - angle));
  return {first, corner + v * distance};
}

void ArcTo(VM& vm, Args a) {
  for (const Point touch : RoundCorner(vm, a)) vm.Push(touch.x, touch.y);
}

// Clips what is painted from now on. In the end, PaintedPage drops clips that are rectangles and hide nothing.
void Clip(VM& vm, const PaintedPath& path, bool isEvenOdd = false) {
  if (!path.IsEmpty() && vm.Spend(64 + path.GetNodes().size()))
    vm.graphics.place = vm.page.Clip(vm.graphics.place, path, PaintedPage::ClipKind::Frame, isEvenOdd);
}
// Clips by the current path, which stays. If the path was begun by "clippath", it becomes a hole in the clip: programs
// do so to end lines where their arrowheads begin.
template <bool kEvenOdd>
void ClipToPath(VM& vm, Args) {
  constexpr CZR_DoubleRect kEverywhere{-1e6, -1e6, 1e6, 1e6};
  const PaintedPath& path = vm.graphics.path;
  if (path.IsEmpty() || !path.IsInClip()) return Clip(vm, path, kEvenOdd);
  PaintedPath around;
  around.AddRect(vm.page.GetClipBox(vm.graphics.place).value_or(kEverywhere), {});
  around.Append(path);
  Clip(vm, around, kEvenOdd);
}

// Takes one rectangle as four numbers, or an array with four numbers for each.
PaintedPath TakeRectangles(VM& vm, const Value& top) {
  std::vector<double> numbers = top.GetReals();
  for (int i = 0; i < 3 && top.IsNumber(); ++i) numbers.insert(numbers.begin(), vm.Pop().GetReal());
  if (!top.IsNumber() && top.type != Type::Array) vm.Fail(Error::TypeCheck);
  PaintedPath path;
  if (!vm.Afford(numbers.size(), 8 * sizeof(PaintedPath::Node))) return path;
  for (std::size_t i = 0; i + 4 <= numbers.size(); i += 4) {
    path.AddRect({numbers[i], numbers[i + 1], numbers[i] + numbers[i + 2], numbers[i + 1] + numbers[i + 3]},
                 vm.graphics.ctm);
  }
  return path;
}

// The current path stays. A matrix on top, which would shape the pen, is ignored.
template <bool kFills>
void PaintRectangles(VM& vm, Args a) {
  PaintedPath path = TakeRectangles(vm, !kFills && a[0].length == 6 ? vm.Pop() : a[0]);
  std::swap(path, vm.graphics.path);
  vm.PaintPath(kFills, !kFills);
  std::swap(path, vm.graphics.path);
}

void RectClip(VM& vm, Args a) {
  Clip(vm, TakeRectangles(vm, a[0]));
  vm.graphics.path.Clear();
}

// The box of the path in user space, with all control points. Without a path, as clippath leaves it, it is the box of
// what can be painted on.
void PathBox(VM& vm, Args) {
  constexpr CZR_DoubleRect kPaper{0, 0, 612, 792};
  const CZR_Matrix toUser = vm.graphics.ctm.GetInverse();
  CZR_DoubleRect box = ZR_GetBox(vm.graphics.path, toUser);
  const auto nodes = vm.graphics.path.GetNodes();
  if (nodes.empty()) {
    const CZR_DoubleRect clip = vm.page.GetClipBox(vm.graphics.place).value_or(kPaper);
    for (const Point corner :
         {Point{clip.left, clip.top}, {clip.right, clip.top}, {clip.left, clip.bottom}, {clip.right, clip.bottom}})
      box.Include(toUser.TransformPoint(corner));
  }
  vm.Spend(nodes.size() / 4);
  vm.Push(box.left, box.top, box.right, box.bottom);
}

// Four procedures get the points of what they stand for: moveto, lineto, curveto and closepath.
void PathForAll(VM& vm, Args a) {
  const Value &onMove = a[0], &onLine = a[1], &onCurve = a[2], &onClose = a[3];
  const PaintedPath path = vm.graphics.path;
  const CZR_Matrix toUser = vm.graphics.ctm.GetInverse();
  auto node = path.GetNodes().begin();
  // The loop's own procedure is empty: each turn runs one of the four.
  Loop(vm, vm.NewArray({}).WithExecutable(true), [&] {
    if (node == path.GetNodes().end()) return false;
    using enum PaintedPath::Step;
    const int count = node->step == Control ? 3 : node->step == Close ? 0 : 1;
    const Value& procedure = count == 3 ? onCurve : count == 0 ? onClose : node->step == Move ? onMove : onLine;
    for (int i = 0; i < count; ++i) {
      const Point at = toUser.TransformPoint(node[i].at);
      vm.Push(at.x, at.y);
    }
    node += std::max(count, 1);
    vm.Execute(procedure);
    return !vm.HasFailed();
  });
  vm.Absorb();  // an error in a procedure ends this loop alone, not the drawing
}

void NewPath(VM& vm, Args) { vm.graphics.path.Clear(); }
template <bool kEvenOdd>
void Fill(VM& vm, Args) {
  vm.PaintPath(true, false, kEvenOdd);
}

// Replaces the path by the outline of its line. Long paths are left out, as each part may cross all others.
void StrokePath(VM& vm, Args) {
  constexpr std::size_t kMostNodes = 1000;
  PaintedPath& path = vm.graphics.path;
  const std::size_t nodes = path.GetNodes().size();
  if (nodes > kMostNodes) {
    ++vm.othersLeftOut;
    return;
  }
  if (nodes == 0 || !vm.Spend(100 * nodes + 5 * nodes * nodes)) return;
  Paint stroke;
  vm.page.SetLine(stroke, vm.graphics.line, vm.graphics.ctm);
  path = vm.page.GetStrokeArea(path, stroke);
  vm.Spend(path.GetNodes().size());
}

void InFill(VM& vm, Args a) {
  if (a[0].IsNumber()) vm.Pop();
}

constexpr Operator kRows[] = {
    {"newpath", "", NewPath},
    {"moveto", "xx", [](VM& vm, Args a) { vm.graphics.path.MoveTo(ToDevice(vm, a)); }},
    {"rmoveto", "xx", [](VM& vm, Args a) { vm.graphics.path.MoveTo(FromCurrent(vm, a)); }},
    {"lineto", "xx", [](VM& vm, Args a) { vm.graphics.path.LineTo(ToDevice(vm, a)); }},
    {"rlineto", "xx", [](VM& vm, Args a) { vm.graphics.path.LineTo(FromCurrent(vm, a)); }},
    {"curveto", "xxxxxx",
     [](VM& vm, Args a) { vm.graphics.path.CurveTo(ToDevice(vm, a), ToDevice(vm, a + 2), ToDevice(vm, a + 4)); }},
    {"rcurveto", "xxxxxx",
     [](VM& vm, Args a) {
       vm.graphics.path.CurveTo(FromCurrent(vm, a), FromCurrent(vm, a + 2), FromCurrent(vm, a + 4));
     }},
    {"arc", "xxxxx", Arc<1>},
    {"arcn", "xxxxx", Arc<-1>},
    {"arct", "xxxxx", [](VM& vm, Args a) { RoundCorner(vm, a); }},
    {"arcto", "xxxxx", ArcTo},
    {"closepath", "", [](VM& vm, Args) { vm.graphics.path.Close(); }},
    {"currentpoint", "", [](VM& vm, Args) { vm.Push(GetCurrentPoint(vm).x, GetCurrentPoint(vm).y); }},
    {"clippath", "", [](VM& vm, Args) { vm.graphics.path.Clear(true); }},
    {"clip", "", ClipToPath<false>},
    {"eoclip", "", ClipToPath<true>},
    {"rectclip", "x", RectClip},
    {"pathbbox", "", PathBox},
    {"pathforall", "pppp", PathForAll},
    {"fill", "", Fill<false>},
    {"eofill", "", Fill<true>},
    {"strokepath", "", StrokePath},
    {"stroke", "", [](VM& vm, Args) { vm.PaintPath(false, true); }},
    {"rectfill", "x", PaintRectangles<true>},
    {"rectstroke", "x", PaintRectangles<false>},
    {"infill", "x", InFill, "false"},
    {"ineofill", "x", InFill, "false"},
    {"showpage", "", [](VM& vm, Args) { vm.isPageShown = true; }},
};

}  // namespace

Operators PathOperators() { return kRows; }

}  // namespace postscript
