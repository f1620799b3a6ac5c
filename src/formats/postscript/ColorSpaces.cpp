// Colours of all spaces as RGB: of inks by their alternate ones, of palettes, and of those that are measured.
#include "formats/postscript/PostscriptVM.h"

namespace postscript {

namespace {

using VM = CZR_PostscriptVM;
using Numbers = std::vector<double>;

constexpr int kDeepest = 4;

// Runs a procedure on the given numbers. Gives as many results as are wanted, or none if it fails.
Numbers Run(VM& vm, const Value& procedure, std::span<const double> given, std::size_t wanted) {
  const std::size_t depth = vm.operands.size();
  for (const double each : given) vm.Push(each);
  vm.Execute(procedure);
  Numbers results;
  if (!vm.HasFailed() && vm.operands.size() >= depth + wanted) {
    for (std::size_t i = vm.operands.size() - wanted; i < vm.operands.size(); ++i)
      results.push_back(vm.operands[i].GetReal());
  }
  vm.operands.resize(std::min(depth, vm.operands.size()));
  vm.Absorb();
  return results;
}

// Changes each number by the procedure in its place, where there is one.
void Decode(VM& vm, const Value& procedures, Numbers& numbers) {
  const std::span<const Value> all = procedures.IsProcedure() ? std::span(&procedures, 1) : procedures.GetElements();
  for (std::size_t i = 0; i < std::min(all.size(), numbers.size()); ++i) {
    const Numbers decoded = Run(vm, all[i], {&numbers[i], 1}, 1);
    if (!decoded.empty()) numbers[i] = decoded[0];
  }
}

// Multiplies by a matrix that is written by columns: what the first number adds to all three comes first.
void Multiply(const Value& matrix, Numbers& numbers) {
  Numbers columns = matrix.GetReals();
  if (numbers.size() == 1 && columns.size() != 3) columns = {1, 1, 1};
  if (columns.size() != 3 * numbers.size()) return;
  Numbers product(3);
  for (std::size_t i = 0; i < columns.size(); ++i) product[i % 3] += numbers[i / 3] * columns[i];
  numbers = product;
}

// Relative to white. The matrix and the curve are those of sRGB.
Rgb XyzToRgb(double x, double y, double z) {
  const auto shown = [](double c) { return c > 0.0031308 ? 1.055 * std::pow(c, 1 / 2.4) - 0.055 : 12.92 * c; };
  return {shown(3.0799 * x - 1.5372 * y - 0.5427 * z), shown(-0.9210 * x + 1.8760 * y + 0.0452 * z),
          shown(0.0529 * x - 0.2040 * y + 1.1511 * z)};
}

// For spaces that describe colours by measured ones: procedures and matrices, which the dictionary has, lead to XYZ.
Rgb MeasuredToRgb(VM& vm, const Value& space, Numbers numbers) {
  const Value& dictionary = space.GetElements()[1];
  const bool isGray = numbers.size() == 1;
  Decode(vm, vm.Get(dictionary, isGray ? "DecodeA" : "DecodeABC"), numbers);
  Multiply(vm.Get(dictionary, isGray ? "MatrixA" : "MatrixABC"), numbers);
  Decode(vm, vm.Get(dictionary, "DecodeLMN"), numbers);
  Multiply(vm.Get(dictionary, "MatrixLMN"), numbers);
  Numbers white = vm.Get(dictionary, "WhitePoint").GetReals();
  if (white.size() != 3 || std::ranges::min(white) <= 0) white = {1, 1, 1};
  numbers.resize(3);
  return XyzToRgb(numbers[0] / white[0], numbers[1] / white[1], numbers[2] / white[2]);
}

// An array begins with the name of its family. What comes next depends on that: for a palette ("Indexed") the space of
// its entries, their number, and the table or a procedure; for inks ("Separation", "DeviceN") their names, the space
// that shows them, and the procedure that leads there.
std::optional<Rgb> Convert(VM& vm, const Value& space, Numbers numbers, int depth) {
  const ColorSpace read = ReadColorSpace(space);
  const std::span<const Value> elements = space.GetElements();
  numbers.resize(read.components);
  // These two have tables, which are not read: their colours are taken for RGB and CMYK.
  const bool hasTable = read.name == "CIEBasedDEF" || read.name == "CIEBasedDEFG";
  if (read.name.starts_with("CIEBased") && !hasTable && elements.size() > 1)
    return MeasuredToRgb(vm, space, std::move(numbers));
  if (read.IsDevice() || read.name.starts_with("CIEBased")) return DeviceToRgb(numbers);
  if (elements.size() < 4 || depth > kDeepest || !vm.Spend(1)) return Rgb();
  if (read.name == "Indexed") {
    const std::size_t count = ReadColorSpace(elements[1]).components;
    const double index = std::clamp(std::floor(numbers[0]), 0.0, elements[2].GetReal());
    if (elements[3].IsProcedure()) return Convert(vm, elements[1], Run(vm, elements[3], {&index, 1}, count), depth + 1);
    const std::string_view table = elements[3].GetString();
    Numbers entry;
    for (std::size_t at = std::size_t(index) * count; entry.size() < count && at < table.size(); ++at)
      entry.push_back(std::uint8_t(table[at]) / 255.0);
    return Convert(vm, elements[1], std::move(entry), depth + 1);
  }
  const std::span<const Value> names = read.name == "DeviceN" ? elements[1].GetElements() : elements.subspan(1, 1);
  if (std::ranges::all_of(names, [](const Value& name) { return name.GetString() == "None"; })) return std::nullopt;
  const std::size_t count = ReadColorSpace(elements[2]).components;
  return Convert(vm, elements[2], Run(vm, elements[3], numbers, count), depth + 1);
}

}  // namespace

ColorSpace ReadColorSpace(const Value& space) {
  constexpr ColorSpace kWithSeveral[] = {{"DeviceRGB", 3},   {"DeviceCMYK", 4},   {"CIEBasedABC", 3},
                                         {"CIEBasedDEF", 3}, {"CIEBasedDEFG", 4}, {"DeviceN", 3}};
  if (space.type == Type::Null) return {"DeviceGray", 1};
  const std::span<const Value> elements = space.GetElements();
  const std::string_view name = (elements.empty() ? space : elements[0]).GetString();
  if (name == "DeviceN" && elements.size() > 1 && elements[1].type == Type::Array) return {name, elements[1].length};
  const ColorSpace* const known = std::ranges::find(kWithSeveral, name, &ColorSpace::name);
  return {name, known == std::end(kWithSeveral) ? 1 : known->components};
}

Rgb DeviceToRgb(std::span<const double> c) {
  if (c.size() == 3) return {c[0], c[1], c[2]};
  if (c.size() != 4) return c.empty() ? Rgb() : Rgb{c[0], c[0], c[0]};
  const auto share = [&c](int i) { return c[i] > 0 ? std::min(c[i], 1.0) : 0; };
  return ZR_CMYKToRGB({share(0), share(1), share(2), share(3)});  // as printed, and as from a PDF
}

std::optional<Rgb> ToRgb(VM& vm, const Value& space, std::span<const double> components) {
  return Convert(vm, space, {components.begin(), components.end()}, 0);
}

}  // namespace postscript
