// Smooth shadings of PostScript and PDF: functions from a number to a colour's components, and gradients of them.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/color/Color.h"
#include "geometry/Matrix.h"

class CZR_VyrnGradient;

struct Interval {
  double from = 0, to = 1;
};

struct ShadingFunction {
  std::function<std::vector<double>(double)> at{};  // empty: it is none
  std::vector<double> breaks{};                     // where stops must lie; it is as good as straight between them
};

ShadingFunction ZR_ExponentialFunction(Interval domain, std::vector<double> start, std::vector<double> end,
                                       double exponent);
// `encode` is in places among the samples, each of which has all its components.
ShadingFunction ZR_SampledFunction(Interval domain, Interval encode, std::vector<std::vector<double>> samples);
// There is one bound fewer than parts, and each part has an interval to which its piece is mapped.
ShadingFunction ZR_StitchingFunction(Interval domain, std::vector<double> bounds, std::vector<Interval> encode,
                                     std::vector<ShadingFunction> parts);
ShadingFunction ZR_JoinedFunction(std::vector<ShadingFunction> components);
// A procedure in braces. What it leaves on the stack; nothing when it fails. For one thread.
using ColorFunction = std::function<std::vector<double>(std::span<const double>)>;
ColorFunction ZR_Calculator(std::string_view program);  // of several numbers; empty: it is none
ShadingFunction ZR_CalculatorFunction(Interval domain, std::string_view program);

struct Shading {
  std::vector<double> coordinates{};  // axial: two points; radial: two centres, each followed by its radius
  Interval domain{};
  ShadingFunction function{};
  std::function<Rgb(std::span<const double>)> toRgb{};

  void BendThroughInks();  // a straight way through them is a bent one in RGB
};
// Through the matrix. Null: it has no extent, or no function.
std::shared_ptr<const CZR_VyrnGradient> ZR_MakeGradient(const Shading& shading, const CZR_Matrix& matrix);
