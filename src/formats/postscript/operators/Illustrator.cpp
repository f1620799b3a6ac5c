// Illustrator's short operators, for files that only name the procsets which define them.
#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

using enum ColorTarget;

void MoveTo(VM& vm, Args a) { vm.graphics.path.MoveTo(ToDevice(vm, a)); }
void LineTo(VM& vm, Args a) { vm.graphics.path.LineTo(ToDevice(vm, a)); }
void ClosePath(VM& vm, Args) { vm.graphics.path.Close(); }

// The places of its three points among the operands; below 0: the current point.
template <int kControl1, int kControl2, int kEnd>
void CurveTo(VM& vm, Args a) {
  PaintedPath& path = vm.graphics.path;
  const auto point = [&](int place) { return place < 0 ? path.GetCurrentPoint() : ToDevice(vm, a + 2 * place); };
  path.CurveTo(point(kControl1), point(kControl2), point(kEnd));
}

enum : unsigned { kClose = 1, kFill = 2, kStroke = 4 };

template <unsigned kSteps>
void Render(VM& vm, Args) {
  if (kSteps & kClose) vm.graphics.path.Close();
  Dictionary* const pattern = std::exchange(vm.graphics.pattern, nullptr);  // Illustrator's operators know no patterns
  vm.PaintPath((kSteps & kFill) != 0, (kSteps & kStroke) != 0, vm.graphics.isEvenOdd);
  vm.graphics.pattern = pattern;
}

template <ColorTarget kTarget, std::size_t kComponents>
void Color(VM& vm, Args a) {
  SetColor(vm.graphics, kTarget, DeviceToRgb(a, kComponents));
}

// Sets a spot colour. The number behind the ink's name says how much of the ink is missing.
template <ColorTarget kTarget>
void SpotColor(VM& vm, Args a) {
  const auto [red, green, blue] = DeviceToRgb(a, 4);
  const double white = std::clamp(a[5].GetReal(), 0.0, 1.0);
  const auto mixed = [white](double channel) { return channel + (1 - channel) * white; };
  SetColor(vm.graphics, kTarget, {mixed(red), mixed(green), mixed(blue)}, a[4].GetString());
}

// clang-format off
constexpr Operator kRows[] = {
    {"m", "xx", MoveTo},
    {"l", "xx", LineTo},                      {"L", "xx", LineTo},
    {"c", "xxxxxx", CurveTo<0, 1, 2>},        {"C", "xxxxxx", CurveTo<0, 1, 2>},
    {"v", "xxxx", CurveTo<-1, 0, 1>},         {"V", "xxxx", CurveTo<-1, 0, 1>},
    {"y", "xxxx", CurveTo<0, 1, 1>},          {"Y", "xxxx", CurveTo<0, 1, 1>},
    {"h", "", ClosePath},                     {"H", "", ClosePath},
    {"n", "", Render<kClose>},                {"N", "", Render<0>},
    {"f", "", Render<kClose | kFill>},        {"F", "", Render<kFill>},
    {"s", "", Render<kClose | kStroke>},      {"S", "", Render<kStroke>},
    {"b", "", Render<kClose | kFill | kStroke>}, {"B", "", Render<kFill | kStroke>},
    {"g", "n", Color<Fill, 1>},               {"G", "n", Color<Stroke, 1>},
    {"Xa", "nnn", Color<Fill, 3>},            {"XA", "nnn", Color<Stroke, 3>},
    {"k", "nnnn", Color<Fill, 4>},            {"K", "nnnn", Color<Stroke, 4>},
    {"x", "nnnnxn", SpotColor<Fill>},         {"X", "nnnnxn", SpotColor<Stroke>},
    {"*u", "", [](VM& vm, Args) { vm.BeginCompound(); }},
    {"*U", "", [](VM& vm, Args) { vm.EndCompound(); }},
    {"XR", "x", [](VM& vm, Args a) { vm.graphics.isEvenOdd = a[0].GetInteger() == 1; }},
    {"w", "", nullptr, "setlinewidth"}, {"j", "", nullptr, "setlinejoin"}, {"J", "", nullptr, "setlinecap"},
    {"M", "", nullptr, "setmiterlimit"}, {"i", "", nullptr, "setflat"}, {"d", "", nullptr, "setdash"},
    {"Ln", "s", [](VM& vm, Args a) { vm.page.SetLayer(std::string(a[0].GetString())); }},
    {"LB", "", [](VM& vm, Args) { vm.page.SetLayer({}); }},
    // Locks and settings for printing change nothing.
    {"Lb", "xxxxxxxxx"}, {"Np"},
    {"A", "x"}, {"Ap", "x"}, {"Ar", "x"}, {"D", "x"}, {"O", "x"}, {"R", "x"},
    {"XI", "axxxxxxxxxxxx", LeaveOut}, {"Tx", "x", LeaveOutText}, {"Tj", "x", LeaveOutText},
};
// clang-format on

}  // namespace

Operators IllustratorOperators() { return kRows; }

}  // namespace postscript
