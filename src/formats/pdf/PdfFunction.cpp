/*
 * Turns the function objects of a PDF into callables, by two paths. ReadFunction gives functions
 * of one number for shadings, through a Reader that descends into stitched parts;
 * ReadColorFunction takes several numbers, and hands the types it does not treat itself to the
 * first path. What cannot be read gives an empty callable, so callers must test it before use.
 * Memory is charged to the Budget while reading; calculators and sample grids also spend steps at
 * each call and keep a reference to the Budget, which must outlive them.
 */
#include "formats/pdf/PdfFunction.h"

#include "formats/pdf/PdfFilters.h"

namespace pdf {

namespace {

constexpr std::size_t kMostOutputs = 32, kMostSamples = 1 << 16, kMostParts = 2048;
// Ends the descent into a stitching function that lists itself, directly or through its parts.
constexpr int kDeepest = 8;

std::vector<Interval> ReadIntervals(const Object& array) {
  const std::vector<double> numbers = array.GetNumbers();
  std::vector<Interval> intervals;
  for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) intervals.push_back({numbers[i], numbers[i + 1]});
  return intervals;
}

// Makes the function's results stay within their ranges.
ShadingFunction Within(std::vector<Interval> range, ShadingFunction function) {
  if (range.empty() || !function.at) return function;
  range.resize(std::min(range.size(), kMostOutputs));
  function.at = [range, at = std::move(function.at)](double t) {
    std::vector<double> values = at(t);
    for (std::size_t i = 0; i < std::min(values.size(), range.size()); ++i) {
      // Not std::clamp, which is undefined for a range that runs backwards. In this order of
      // arguments, what is no number becomes the range's start.
      values[i] = std::max(range[i].from, std::min(values[i], range[i].to));
    }
    return values;
  };
  return function;
}

ColorFunction ReadCalculator(const Object& function, Budget& budget) {
  constexpr std::size_t kMachineBytes = 100'000, kBytesPerByte = 16, kCallSteps = 100, kFailureSteps = 100'000;
  const std::string program = DecodeStream(function, budget).bytes;
  if (!budget.Hold(kMachineBytes + program.size() * kBytesPerByte)) return {};
  ColorFunction calculator = ZR_Calculator(program);
  if (!calculator) return {};
  // Each call pays for the program's length. When the steps run out, the calculator is not run and
  // the result is empty.
  return [&budget, steps = kCallSteps + program.size(), calculator](std::span<const double> given) {
    const std::vector<double> values = budget.Spend(steps) ? calculator(given) : std::vector<double>();
    if (values.empty()) budget.Spend(kFailureSteps);  // a program that fails may have run in circles
    return values;
  };
}

// A grid of samples with an axis for each number, the first one changing fastest. Between samples, values change
// evenly.
struct SampleGrid {
  // Domain, encode and size have one entry for each axis, decode one for each output. IsSound must
  // hold before a call.
  std::vector<Interval> domain{}, encode{}, decode{};
  std::vector<double> size{};
  std::string data{};
  unsigned bits = 8;

  std::vector<double> operator()(std::span<const double> given) const {
    std::vector<double> values(decode.size());
    std::vector<std::size_t> low(size.size());  // the sample before the place, on each axis
    std::vector<double> share(size.size());     // how far the place lies from there to the next sample
    for (std::size_t i = 0; i < size.size(); ++i) {
      const double at = i < given.size() ? given[i] : 0;
      // A domain of no length divides by 0; the next line turns the result into 0 or 1.
      const double inDomain = (at - domain[i].from) / (domain[i].to - domain[i].from);
      const double clamped = inDomain > 0 ? std::min(inDomain, 1.0) : 0;  // also of what is no number
      // On an axis of 5 samples, encoded as 0 to 4 from a domain of 0 to 1, 0.3 gives the place
      // 1.2: sample 1 and a share of 0.2.
      const double place = std::clamp(std::lerp(encode[i].from, encode[i].to, clamped), 0.0, size[i] - 1);
      low[i] = std::size_t(place);
      share[i] = place - double(low[i]);
    }
    // The place lies in a cell of the grid. Each of its corners counts by how near it is. A bit of the corner's number
    // says for each axis on which side it lies.
    for (std::size_t corner = 0; corner < std::size_t(1) << size.size(); ++corner) {
      // On axes of 3 and 4 samples with low at 1 and 2, corner 2 is high only on the second axis:
      // its index is 1 + 3 * 3 = 10, and its weight (1 - share[0]) * share[1].
      double weight = 1;
      std::size_t index = 0, step = 1;
      for (std::size_t i = 0; i < size.size(); ++i) {
        const bool isHigh = corner >> i & 1;
        weight *= isHigh ? share[i] : 1 - share[i];
        index += std::min(low[i] + isHigh, std::size_t(size[i]) - 1) * step;
        step *= std::size_t(size[i]);
      }
      for (std::size_t c = 0; weight > 0 && c < values.size(); ++c) {
        const double level = ZR_GetSample(data, index * values.size() + c, bits) / (std::exp2(bits) - 1);
        values[c] += weight * std::lerp(decode[c].from, decode[c].to, level);
      }
    }
    return values;
  }
};

// Whether all lists fit each other, and the data hold that many samples.
bool IsSound(const SampleGrid& grid) {
  constexpr std::size_t kMostAxes = 8;
  const std::size_t axes = grid.size.size();
  if (axes < 1 || axes > kMostAxes || grid.domain.size() != axes || grid.encode.size() != axes) return false;
  if (grid.decode.empty() || grid.decode.size() > kMostOutputs || grid.bits < 1 || grid.bits > 32) return false;
  double count = double(grid.decode.size());
  // Counted in doubles, so huge sides cannot overflow; a side out of range makes the count
  // infinite and fails the comparison below.
  for (const double side : grid.size) count *= side >= 1 && side < 1e6 ? std::floor(side) : HUGE_VAL;
  return count * grid.bits <= double(grid.data.size()) * 8;
}

ColorFunction ReadSampleGrid(const Object& function, Budget& budget) {
  // The bits are limited before the conversion, which is undefined for doubles that do not fit; 0
  // and 33 are then refused by IsSound.
  SampleGrid grid{.domain = ReadIntervals(function["Domain"]),
                  .encode = ReadIntervals(function["Encode"]),
                  .decode = ReadIntervals(function["Decode"] ? function["Decode"] : function["Range"]),
                  .size = function["Size"].GetNumbers(),
                  .data = DecodeStream(function, budget).bytes,
                  .bits = unsigned(std::clamp(function["BitsPerSample"].GetNumber(), 0.0, 33.0))};
  if (grid.encode.empty()) {
    for (const double side : grid.size) grid.encode.push_back({0, side - 1});
  }
  if (!IsSound(grid) || !budget.Hold(grid.data.size())) return {};
  return [&budget, grid = std::move(grid)](std::span<const double> given) {
    return budget.Spend(grid.decode.size() << grid.size.size()) ? grid(given) : std::vector<double>();
  };
}

// Reads functions of one number. One reader serves a whole tree, so that m_parts counts all its
// functions.
class Reader {
 public:
  explicit Reader(Budget& budget) : m_budget(budget) {}

  // Gives nothing when one of the functions cannot be read.
  std::vector<ShadingFunction> ReadAll(const Object& functions, int depth) {
    std::vector<ShadingFunction> all;
    for (const Object& each : functions.GetElements()) {
      // A part used in many places counts each time, so the limit also holds for a short list that
      // unfolds into a huge tree.
      if (depth > kDeepest || ++m_parts > kMostParts) return {};
      all.push_back(Within(ReadIntervals(each["Range"]), Read(each, depth)));
      // One unreadable function discards the list, since the others would no longer match their
      // bounds or outputs.
      if (!all.back().at || !m_budget.Hold(kFunctionBytes + all.back().breaks.size() * sizeof(double))) return {};
    }
    return all;
  }

 private:
  static constexpr std::size_t kFunctionBytes = 1000;

  ShadingFunction Read(const Object& function, int depth) {
    enum { kSampled = 0, kExponential = 2, kStitching = 3, kCalculator = 4 };
    // A missing type would otherwise read as 0 and pass for a sampled function.
    const double type = function["FunctionType"].IsInteger() ? function["FunctionType"].GetNumber() : -1;
    const Interval domain = ReadInterval(function["Domain"]);
    if (type == double(kSampled)) return ReadSampled(function, domain);
    if (type == double(kExponential)) return ReadExponential(function, domain);
    if (type == double(kStitching)) return ReadStitching(function, domain, depth);
    return type == double(kCalculator) ? ReadCalculator(function, domain) : ShadingFunction();
  }

  ShadingFunction ReadSampled(const Object& function, Interval domain) {
    const std::vector<Interval> decode = ReadIntervals(function["Decode"] ? function["Decode"] : function["Range"]);
    const std::vector<double> size = function["Size"].GetNumbers();
    const double bits = function["BitsPerSample"].GetNumber();
    if (size.size() != 1 || size[0] < 1 || size[0] > kMostSamples || bits < 1 || bits > 32) return {};
    const auto count = std::size_t(size[0]), outputs = decode.size();
    const std::string data = DecodeStream(function, m_budget).bytes;
    // 256 samples of 3 outputs at 8 bits need 768 bytes; the check keeps the loop below within the
    // data.
    if (outputs > kMostOutputs || data.size() * 8 < count * outputs * unsigned(bits)) return {};
    if (!m_budget.Hold(count * (outputs + 6) * sizeof(double))) return {};
    std::vector<std::vector<double>> samples(count);
    for (std::size_t i = 0; i < count * outputs; ++i) {
      // The outputs of one sample lie together: with 3 outputs, an i of 7 is output 1 of sample 2,
      // both counted from 0.
      const Interval to = decode[i % outputs];
      const double share = ZR_GetSample(data, i, unsigned(bits)) / (std::exp2(unsigned(bits)) - 1);
      samples[i / outputs].push_back(std::lerp(to.from, to.to, share));
    }
    return ZR_SampledFunction(domain, ReadInterval(function["Encode"], {0, size[0] - 1}), std::move(samples));
  }

  static ShadingFunction ReadExponential(const Object& function, Interval domain) {
    std::vector<double> start = function["C0"].GetNumbers(), end = function["C1"].GetNumbers();
    // The shorter list is filled up, and a missing one too: C0 [0.2 0.4] without C1 runs to [1 1].
    const std::size_t outputs = std::clamp<std::size_t>(std::max(start.size(), end.size()), 1, kMostOutputs);
    start.resize(outputs, 0);
    end.resize(outputs, 1);
    return ZR_ExponentialFunction(domain, std::move(start), std::move(end), function["N"].GetNumber(1));
  }

  ShadingFunction ReadStitching(const Object& function, Interval domain, int depth) {
    std::vector<ShadingFunction> parts = ReadAll(function["Functions"], depth + 1);
    std::vector<double> bounds = function["Bounds"].GetNumbers();
    std::vector<Interval> encode = ReadIntervals(function["Encode"]);
    // Three parts need two bounds and three encode intervals. If a part failed, ReadAll gave none,
    // which ends here too.
    if (bounds.size() + 1 != parts.size() || encode.size() != parts.size()) return {};
    return ZR_StitchingFunction(domain, std::move(bounds), std::move(encode), std::move(parts));
  }

  ShadingFunction ReadCalculator(const Object& function, Interval domain) {
    const ColorFunction calculate = ::pdf::ReadCalculator(function, m_budget);
    if (!calculate) return {};
    // Made of an empty program, only to get its steps: the calculation itself is replaced.
    ShadingFunction along = ZR_CalculatorFunction(domain, "{}");
    along.at = [calculate](double t) { return calculate({&t, 1}); };
    return along;
  }

  Budget& m_budget;
  std::size_t m_parts = 0;
};

}  // namespace

ShadingFunction ReadFunction(const Object& function, Budget& budget) {
  std::vector<ShadingFunction> all = Reader(budget).ReadAll(function, 0);
  if (all.empty() || all.size() > kMostOutputs) return {};
  return all.size() == 1 ? std::move(all[0]) : ZR_JoinedFunction(std::move(all));
}

ColorFunction ReadColorFunction(const Object& function, Budget& budget) {
  // An array of functions has no type, so it gives -1 and goes on to ReadFunction, which joins
  // them.
  const double type = function["FunctionType"].GetNumber(-1);
  if (type == 4) return ReadCalculator(function, budget);
  if (type == 0) return ReadSampleGrid(function, budget);
  const ShadingFunction plain = ReadFunction(function, budget);
  if (!plain.at) return {};
  // Only the first number counts; without one, 0 is taken.
  return [at = plain.at](std::span<const double> given) { return at(given.empty() ? 0 : given[0]); };
}

Interval ReadInterval(const Object& array, Interval otherwise) {
  const std::vector<Interval> all = ReadIntervals(array);
  return all.empty() ? otherwise : all[0];
}

}  // namespace pdf
