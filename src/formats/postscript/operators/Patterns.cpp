// Patterns and shadings. Axial and radial ones become gradients; all others are left out.
#include "core/io/BitReaderLittleEndian.h"
#include "draw/VyrnGradient.h"
#include "formats/postscript/ShadingFunction.h"
#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

// Read compares these with the number in a function's dictionary. Any other number, such as 4,
// gives an empty function.
enum FunctionType { kSampled = 0, kExponential = 2, kStitching = 3 };
enum ShadingType { kAxial = 2, kRadial = 3 };
// Limits how deep functions may hold functions, so that a dictionary that holds itself cannot
// recurse forever.
constexpr int kDeepestFunction = 8;
constexpr std::size_t kFunctionSteps = 200, kNumberSteps = 8;

// Turns function dictionaries into functions that give m_components values each. Whatever cannot
// be read becomes an empty ShadingFunction, whose "at" is unset; ReadAll tests for that.
class FunctionReader {
 public:
  FunctionReader(VM& vm, std::size_t components) : m_vm(vm), m_components(components) {}

  ShadingFunction Read(const Value& function, int depth = 0) {
    if (depth > kDeepestFunction || !m_vm.Spend(kFunctionSteps)) return {};
    // For three components, an array of three functions is read by a reader for one component, and
    // the three are joined. Only the outermost function may be such an array.
    if (function.type == Type::Array && depth == 0 && function.length == m_components) {
      return ZR_JoinedFunction(FunctionReader(m_vm, 1).ReadAll(function, depth));
    }
    const Value type = m_vm.Get(function, "FunctionType");
    if (type.type != Type::Integer) return {};
    const Interval domain = GetInterval(function, "Domain");
    if (type.integer == kSampled) return ZR_SampledFunction(domain, ReadEncode(function), ReadSamples(function));
    if (type.integer == kExponential) {
      return ZR_ExponentialFunction(domain, GetColor(function, "C0", 0), GetColor(function, "C1", 1),
                                    m_vm.Get(function, "N").GetReal());
    }
    if (type.integer != kStitching) return {};
    return ZR_StitchingFunction(domain, GetNumbers(function, "Bounds"), GetIntervals(function, "Encode"),
                                ReadAll(m_vm.Get(function, "Functions"), depth));
  }

  // Pays before it copies the numbers. When the steps run out, the result is empty, just as for an
  // empty array.
  std::vector<double> GetNumbers(const Value& dictionary, std::string_view key) {
    const Value numbers = m_vm.Get(dictionary, key);
    return m_vm.Spend(numbers.length * kNumberSteps) ? numbers.GetReals() : std::vector<double>();
  }

  Interval GetInterval(const Value& dictionary, std::string_view key, Interval usual = {}) {
    const std::vector<Interval> all = GetIntervals(dictionary, key);
    return all.empty() ? usual : all[0];
  }

 private:
  std::vector<Interval> GetIntervals(const Value& dictionary, std::string_view key) {
    const std::vector<double> numbers = GetNumbers(dictionary, key);
    std::vector<Interval> intervals;
    // A last number without a partner is dropped: five numbers give two intervals.
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2) intervals.push_back({numbers[i], numbers[i + 1]});
    return intervals;
  }

  std::vector<double> GetColor(const Value& function, std::string_view key, double usual) {
    std::vector<double> color = GetNumbers(function, key);
    // Cuts or pads to one number for each component: for three components, [0.2] with a usual 1
    // becomes 0.2, 1, 1.
    color.resize(m_components, usual);
    return color;
  }

  // Stops after the first function that cannot be read, which stays as the last in the list.
  std::vector<ShadingFunction> ReadAll(const Value& functions, int depth) {
    std::vector<ShadingFunction> all;
    for (const Value& function : functions.GetElements()) {
      all.push_back(Read(function, depth + 1));
      m_vm.Spend(all.back().breaks.size() * kNumberSteps);
      if (!all.back().at) break;
    }
    return all;
  }

  double GetSize(const Value& function) { return GetColor(function, "Size", 0)[0]; }
  // Without Encode, the domain spans all samples: a size of 256 gives 0 to 255.
  Interval ReadEncode(const Value& function) { return GetInterval(function, "Encode", {0, GetSize(function) - 1}); }

  // Reads as many samples as the function's string holds.
  std::vector<std::vector<double>> ReadSamples(const Value& function) {
    const Value source = m_vm.Get(function, "DataSource");
    const std::int64_t bits = m_vm.Get(function, "BitsPerSample").GetInteger();
    // Zero bits would make both the count and the scale below divide by zero.
    if (source.type != Type::String || bits < 1 || bits > 32) return {};
    std::vector<Interval> decode = GetIntervals(function, "Decode");
    if (decode.empty()) decode = GetIntervals(function, "Range");
    decode.resize(m_components);
    // A string of 300 bytes with 8 bits and three components holds 100 samples, so 100 are read
    // even if Size says 256.
    const double count =
        std::min(GetSize(function), std::floor(source.length * 8.0 / double(bits) / double(m_components)));
    CZR_BitReaderLittleEndian reader(source.GetString());  // it takes single bits from the highest on, as is right here
    std::vector<std::vector<double>> samples;
    while (double(samples.size()) < count && m_vm.Spend(4 * kNumberSteps)) {
      samples.emplace_back();
      for (const auto [from, to] : decode) {
        // The largest raw number gives "to" and 0 gives "from": with 8 bits, 51 in the interval 0
        // to 1 becomes 0.2.
        samples.back().push_back(from +
                                 (to - from) * double(reader.ReadBits(unsigned(bits))) / double((1l << bits) - 1));
      }
    }
    return samples;
  }

  VM& m_vm;
  const std::size_t m_components;
};

// Gives null when the shading cannot be shown.
std::shared_ptr<const CZR_VyrnGradient> ReadShading(VM& vm, const Value& shading, const CZR_Matrix& toDevice) {
  const std::int64_t type = vm.Get(shading, "ShadingType").GetInteger();
  const Value space = vm.Get(shading, "ColorSpace");
  const auto [name, components] = ReadColorSpace(space);
  if ((type != kAxial && type != kRadial) || name == "Indexed" || name == "Pattern") return nullptr;
  FunctionReader reader(vm, components);
  // The color procedure refers to the local "space", so it must not be called after this method
  // returns.
  Shading read{reader.GetNumbers(shading, "Coords"), reader.GetInterval(shading, "Domain"),
               reader.Read(vm.Get(shading, "Function")), [&](std::span<const double> color) {
                 return ToRgb(vm, space, color).value_or(Rgb{1, 1, 1});
               }};
  if (name != "DeviceGray" && name != "DeviceRGB") read.BendThroughInks();
  // An axial shading has two points, thus four numbers; a radial one adds a radius to each, thus
  // six.
  if (read.coordinates.size() != (type == kAxial ? 4 : 6) || !vm.Spend(read.function.breaks.size() * 4 * kNumberSteps))
    return nullptr;
  return ZR_MakeGradient(read, toDevice);
}

// The entries go into a new dictionary, so the matrix and the gradient never touch the one that
// was given.
void MakePattern(VM& vm, Args a) {
  constexpr std::int64_t kShadingPattern = 2;
  Dictionary* const pattern = vm.NewDictionary();
  for (const auto& [key, value] : a[0].dictionary->entries) vm.Put(*pattern, key, value);
  // Fixes the pattern to the ctm of this moment; later changes of the ctm do not move it. Must be
  // set before ReadShading, which gets it.
  pattern->matrix = CZR_Matrix::Multiply(a[1].GetMatrix(), vm.graphics.ctm);
  if (vm.Get(a[0], "PatternType").GetInteger() == kShadingPattern) {
    pattern->gradient = ReadShading(vm, vm.Get(a[0], "Shading"), pattern->matrix);
  }
  if (pattern->gradient) vm.Hold(sizeof(CZR_VyrnGradient) + std::span(pattern->gradient->GetStops()).size_bytes());
  vm.Push(pattern);
}

void SetPattern(VM& vm, Args a) {
  if (a[0].type == Type::Dictionary) vm.graphics.pattern = a[0].dictionary;
}

void ShadingFill(VM& vm, Args a) {
  const Paint paint{.gradient = ReadShading(vm, a[0], vm.graphics.ctm)};
  if (paint.gradient)
    vm.page.FillClip(vm.graphics.place, paint);
  else
    LeaveOut(vm, a);
}

void ExecForm(VM& vm, Args a) {
  RunPaintProc(vm, a[0], CZR_Matrix::Multiply(vm.Get(a[0], "Matrix").GetMatrix(), vm.graphics.ctm));
}

constexpr Operator kRows[] = {{"makepattern", "dm", MakePattern},
                              {"setpattern", "x", SetPattern},
                              {"shfill", "d", ShadingFill},
                              {"execform", "d", ExecForm}};

}  // namespace

// Runs a pattern's procedure, which gets the pattern's dictionary and paints within its box.
void RunPaintProc(VM& vm, const Value& dictionary, const CZR_Matrix& toDevice) {
  const Value save = vm.Save();
  const std::size_t depth = vm.operands.size();
  vm.graphics.ctm = toDevice;
  vm.graphics.path.Clear();
  // Else the procedure would start with the very pattern that is being tiled.
  vm.graphics.pattern = nullptr;
  if (const std::vector<double> box = vm.Get(dictionary, "BBox").GetReals(); box.size() == 4) {
    PaintedPath frame;
    frame.AddRect({box[0], box[1], box[2], box[3]}, toDevice);
    vm.graphics.place = vm.page.Clip(vm.graphics.place, frame, PaintedPage::ClipKind::Frame);
  }
  vm.Push(dictionary);
  vm.Execute(vm.Get(dictionary, "PaintProc"));
  // Drops what the procedure left behind, the dictionary too if it was not popped. If it popped
  // more than it got, the stack just stays shorter.
  vm.operands.resize(std::min(depth, vm.operands.size()));
  vm.Restore(save);
}

// Runs the pattern's procedure once for each tile that reaches into the path, which clips them.
bool FillWithTiles(VM& vm, bool isEvenOdd) {
  constexpr std::size_t kTileSteps = 200;
  const Value pattern = vm.graphics.pattern;
  const std::vector<double> cell = vm.Get(pattern, "BBox").GetReals();
  const CZR_Matrix toDevice = pattern.dictionary->matrix;
  // The path's box in the pattern's own space, where cells are upright and evenly spaced even if
  // the matrix turns them.
  const CZR_DoubleRect area = ZR_GetBox(vm.graphics.path, toDevice.GetInverse());
  if (cell.size() != 4 || !vm.Get(pattern, "PaintProc").IsProcedure()) return false;
  const TileRange columns(area.left, area.right, cell[0], cell[2], vm.Get(pattern, "XStep").GetReal());
  const TileRange rows(area.top, area.bottom, cell[1], cell[3], vm.Get(pattern, "YStep").GetReal());
  if (!(columns.count >= 1 && rows.count >= 1 && columns.count * rows.count <= kMostTiles)) return false;
  const PaintedPage::Place outer = vm.graphics.place;
  // A frame, whatever its shape: it is not cut, and goes where it hides nothing.
  vm.graphics.place = vm.page.Clip(outer, vm.graphics.path, PaintedPage::ClipKind::Frame, isEvenOdd);
  // Goes row by row: with three columns, tile 4 is in column 1 of row 1. When the steps run out,
  // the rest is not drawn, yet the result is true.
  for (int tile = 0; tile < int(columns.count * rows.count) && vm.Spend(kTileSteps); ++tile) {
    const Point offset{columns.GetOffset(tile % int(columns.count)), rows.GetOffset(tile / int(columns.count))};
    RunPaintProc(vm, pattern, CZR_Matrix::Multiply(CZR_Matrix::Translation(offset.x, offset.y), toDevice));
  }
  // RunPaintProc restores only to the path's clip, as it saves after that was set.
  vm.graphics.place = outer;
  return true;
}

Operators PatternOperators() { return kRows; }

}  // namespace postscript
