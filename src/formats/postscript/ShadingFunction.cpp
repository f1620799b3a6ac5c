/*
 * Turns the functions of a shading into gradients. Each function pairs a closure, which gives
 * values at a place in its domain, with breaks, the places where a gradient needs stops. Stitching
 * and joining combine functions and carry the breaks of their parts along; a part without a
 * closure makes the whole one empty, too. ZR_MakeGradient samples the finished function at its
 * breaks and at both ends of the domain, then leaves out stops that would not show.
 */
#include "formats/postscript/ShadingFunction.h"

#include "draw/VyrnGradient.h"
#include "formats/postscript/PostscriptVM.h"
#include "geometry/Lines.h"

namespace {

using Stops = std::vector<CZR_VyrnGradientStop>;

// The part of the domain that a hard step takes, as a gradient keeps one stop at each offset.
constexpr double kHardStep = 1e-5;
constexpr std::size_t kCurveSteps = 32, kMostSteps = 256;

// A NaN fails the comparison and becomes the least value, which keeps indexes and colours in
// range.
double Limited(double value, double least, double most) { return value > least ? std::min(value, most) : least; }
// For an empty interval the quotient is NaN or infinite, which gives 0 or 1. A reversed one works
// as well: from 1 to 0, the value 0.25 has the share 0.75.
double Share(Interval of, double value) { return Limited((value - of.from) / (of.to - of.from), 0, 1); }
double At(Interval of, double share) { return of.from + (of.to - of.from) * share; }

std::vector<double> EvenSteps(Interval domain, std::size_t count) {
  std::vector<double> places;
  for (std::size_t i = 1; i < count; ++i) places.push_back(At(domain, double(i) / double(count)));
  return places;
}

std::vector<double> Blend(std::vector<double> from, std::span<const double> to, double share) {
  for (std::size_t i = 0; i < std::min(from.size(), to.size()); ++i) from[i] = At({from[i], to[i]}, share);
  return from;
}

// Leaves out the stops that the even change between their neighbours shows as well.
Stops Thinned(const Stops& all) {
  constexpr double kUnseen = 0.5 / 255;
  constexpr Interval kAny{-HUGE_VAL, HUGE_VAL};
  constexpr double CZR_Color::*kChannels[] = {&CZR_Color::fRed, &CZR_Color::fGreen, &CZR_Color::fBlue};
  Stops kept{all.front()};
  // For each channel, the slopes from the last stop kept that pass near all stops since then. Once the next stop lies
  // on none of them, the present one is needed.
  std::array<Interval, 3> slopes{kAny, kAny, kAny};
  for (std::size_t i = 1; i + 1 < all.size(); ++i) {
    bool isNeeded = false;
    for (std::size_t c = 0; c < 3; ++c) {
      const auto slope = [&](const CZR_VyrnGradientStop& to, double error) {
        return (to.m_color.*kChannels[c] + error - kept.back().m_color.*kChannels[c]) /
               (to.m_fOffset - kept.back().m_fOffset);
      };
      // With red 0, 0.5, 1 at offsets 0, 0.5, 1, slopes from 0.996 to 1.004 remain; the slope to
      // the last stop is 1, so the middle one is left out. With red 0, 1, 1 they lie near 2, and
      // it is kept.
      slopes[c] = {std::max(slopes[c].from, slope(all[i], -kUnseen)), std::min(slopes[c].to, slope(all[i], kUnseen))};
      isNeeded |= slope(all[i + 1], 0) < slopes[c].from || slope(all[i + 1], 0) > slopes[c].to;
    }
    if (!isNeeded) continue;
    kept.push_back(all[i]);
    slopes.fill(kAny);
  }
  kept.push_back(all.back());
  return kept;
}

Stops MakeStops(const Shading& shading) {
  std::vector<double> shares{0, 1};
  for (const double place : shading.function.breaks) shares.push_back(Share(shading.domain, place));
  std::ranges::sort(shares);
  Stops stops;
  for (const double share : shares) {
    // Offsets are stored as floats, so shares are compared as floats. Two equal offsets would make
    // Thinned divide by zero.
    if (!stops.empty() && stops.back().m_fOffset == float(share)) continue;
    const Rgb rgb = shading.toRgb(shading.function.at(At(shading.domain, share)));
    stops.push_back(
        {float(share), CZR_Color(Limited(rgb.red, 0, 1), Limited(rgb.green, 0, 1), Limited(rgb.blue, 0, 1))});
  }
  return Thinned(stops);
}

}  // namespace

ShadingFunction ZR_ExponentialFunction(Interval domain, std::vector<double> start, std::vector<double> end,
                                       double exponent) {
  // The power is of t itself, limited to the domain, not of its share. With exponent 1 the change
  // is even and needs no inner stops.
  return {[=](double t) { return Blend(start, end, std::pow(At(domain, Share(domain, t)), exponent)); },
          EvenSteps(domain, exponent == 1 ? 1 : kCurveSteps)};
}

ShadingFunction ZR_SampledFunction(Interval domain, Interval encode, std::vector<std::vector<double>> samples) {
  if (samples.empty()) return {};
  const std::size_t last = samples.size() - 1;
  return {[=, all = std::move(samples)](double t) {
            // With three samples, encode from 0 to 2 and t at three quarters of the domain, place
            // is 1.5, halfway between the last two. At the last sample, its neighbour is itself.
            const double place = Limited(At(encode, Share(domain, t)), 0, double(last));
            const auto before = std::size_t(place);
            return Blend(all[before], all[std::min(before + 1, last)], place - double(before));
          },
          EvenSteps(domain, std::min(last, kMostSteps))};
}

// A gradient needs a stop where a part begins, and one just before it ends, as the next may begin with another colour.
ShadingFunction ZR_StitchingFunction(Interval domain, std::vector<double> bounds, std::vector<Interval> encode,
                                     std::vector<ShadingFunction> parts) {
  const bool isWhole = std::ranges::all_of(parts, [](const ShadingFunction& part) { return bool(part.at); });
  if (!isWhole || parts.empty() || bounds.size() + 1 < parts.size() || encode.size() < parts.size()) return {};
  // Drops bounds that no part needs, then adds the ends of the domain, so that part i reaches from
  // bounds[i] to bounds[i + 1].
  bounds.resize(parts.size() - 1);
  bounds.insert(bounds.begin(), domain.from);
  bounds.push_back(domain.to);
  std::vector<double> breaks;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    const Interval piece{bounds[i], bounds[i + 1]};
    breaks.insert(breaks.end(), {piece.from, piece.to - kHardStep * (domain.to - domain.from)});
    // The breaks of a part are in its own domain; undoing encode brings them into the piece.
    for (const double place : parts[i].breaks) breaks.push_back(At(piece, Share(encode[i], place)));
  }
  return {[=, all = std::move(parts)](double t) {
            // Only the inner bounds are searched, so a t outside the domain goes to the first or
            // last part. With bounds 0, 0.5, 1, t = 0.5 belongs to the second part.
            const auto i = std::size_t(std::upper_bound(bounds.begin() + 1, bounds.end() - 1, t) - bounds.begin() - 1);
            return all[i].at(At(encode[i], Share({bounds[i], bounds[i + 1]}, t)));
          },
          std::move(breaks)};
}

ShadingFunction ZR_JoinedFunction(std::vector<ShadingFunction> components) {
  std::vector<double> breaks;
  for (const ShadingFunction& each : components) {
    if (!each.at) return {};
    breaks.insert(breaks.end(), each.breaks.begin(), each.breaks.end());
  }
  return {[all = std::move(components)](double t) {
            std::vector<double> values;
            for (const ShadingFunction& each : all) std::ranges::copy(each.at(t), std::back_inserter(values));
            return values;
          },
          std::move(breaks)};
}

ColorFunction ZR_Calculator(std::string_view program) {
  constexpr std::int64_t kStepsOfACall = 100'000;
  const auto vm = std::make_shared<postscript::CZR_PostscriptVM>(program.size());
  vm->RunText(program);
  if (vm->HasFailed() || vm->operands.size() != 1 || !vm->operands[0].IsProcedure()) return {};
  // The procedure lies in the storage of vm, so the closure keeps vm alive. Copies of the closure
  // share its one operand stack, so their calls must not overlap.
  return [vm, procedure = vm->operands[0]](std::span<const double> given) {
    vm->operands.assign(given.begin(), given.end());
    vm->AllowSteps(kStepsOfACall);
    vm->Execute(procedure);
    // Has to come before Absorb, which forgets the error: a failed call gives no values rather
    // than what was left on the stack.
    if (vm->HasFailed()) vm->operands.clear();
    vm->Absorb();
    std::vector<double> values;
    for (const postscript::Value& value : vm->operands) values.push_back(value.GetReal());
    return values;
  };
}

ShadingFunction ZR_CalculatorFunction(Interval domain, std::string_view program) {
  const ColorFunction calculate = ZR_Calculator(program);
  if (!calculate) return {};
  return {[calculate](double t) { return calculate({&t, 1}); }, EvenSteps(domain, kMostSteps)};
}

// Values that change evenly need not do so once toRgb has converted them, so 15 inner places get
// stops, too. Call it before ZR_MakeGradient, which reads the breaks.
void Shading::BendThroughInks() {
  constexpr int kSteps = 16;
  for (int i = 1; i < kSteps; ++i) function.breaks.push_back(std::lerp(domain.from, domain.to, double(i) / kSteps));
}

std::shared_ptr<const CZR_VyrnGradient> ZR_MakeGradient(const Shading& shading, const CZR_Matrix& matrix) {
  const std::vector<double>& c = shading.coordinates;
  const bool isAxial = c.size() == 4, isRadial = c.size() == 6;
  if (!shading.function.at || (!isAxial && !isRadial) || !CZR_Matrix(matrix).Invert()) return nullptr;
  const auto gradient = std::make_shared<CZR_VyrnGradient>();
  if (isRadial) {
    gradient->m_nType = CZR_VyrnGradient::kRadial;
    gradient->SetRadialCircles(c[0], c[1], c[2], c[3], c[4], c[5], matrix);
  } else {
    gradient->SetLinearPoints({c[0], c[1]}, {c[2], c[3]}, matrix);
  }
  const GradientPoints& points = gradient->m_base;
  // One test covers all parts, as an infinity or NaN in any of them leaves the sum not finite.
  if (!std::isfinite(ZR_Distance(points.start, points.end) + points.GetStartRadius() + points.GetEndRadius()))
    return nullptr;
  gradient->GetStops() = MakeStops(shading);
  return gradient;
}
