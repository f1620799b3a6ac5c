// The smooth shadings of PostScript and PDF: functions that give the colours along them, and gradients made of these.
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
  std::function<std::vector<double>(double)> at{};  // gives a colour's components; empty: there is no function
  // Numbers at which a gradient needs a stop; between them colours change evenly.
  std::vector<double> breaks{};
};

ShadingFunction ZR_ExponentialFunction(Interval domain, std::vector<double> start, std::vector<double> end,
                                       double exponent);
// Each sample holds all components of one colour. `encode` tells which samples the domain's ends mean.
ShadingFunction ZR_SampledFunction(Interval domain, Interval encode, std::vector<std::vector<double>> samples);
// `bounds` divide the domain among the parts. Each part gets its piece mapped to its interval in `encode`.
ShadingFunction ZR_StitchingFunction(Interval domain, std::vector<double> bounds, std::vector<Interval> encode,
                                     std::vector<ShadingFunction> parts);
ShadingFunction ZR_JoinedFunction(std::vector<ShadingFunction> components);
// Gives the numbers that a procedure leaves on the stack, or nothing if it fails. Only one thread may call it.
using ColorFunction = std::function<std::vector<double>(std::span<const double>)>;
ColorFunction ZR_Calculator(std::string_view program);  // of a procedure in braces; empty: it is none
ShadingFunction ZR_CalculatorFunction(Interval domain, std::string_view program);

struct Shading {
  std::vector<double> coordinates{};  // along a line: x and y of two points; between circles: x, y and radius of both
  Interval domain{};
  ShadingFunction function{};
  std::function<Rgb(std::span<const double>)> toRgb{};

  void BendThroughInks();  // adds stops: an even change of inks is no even change of RGB
};
// The matrix leads from the shading's coordinates to those of the result. Null: it has no length, or no function.
std::shared_ptr<const CZR_VyrnGradient> ZR_MakeGradient(const Shading& shading, const CZR_Matrix& matrix);
