// Images in ASCII85 or between binary comments, with a byte for each component, and the files that feed them.
#include "draw/Image.h"
#include "formats/postscript/Filters.h"
#include "formats/postscript/PostscriptTokenizer.h"
#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

constexpr std::size_t kMostFilters = 8;
constexpr std::int64_t kLongestSide = 1 << 20;

struct Layout {
  std::size_t width = 0, height = 0;  // 0: it cannot be read
  std::size_t components = 0;
  std::size_t bands = 0;  // of each row, when that has its components one after the other; 0: each pixel has them all
  Value matrix{};         // from user space to its pixels
};

Layout ReadLayout(VM& vm, const Value& dictionary) {
  const auto get = [&](std::string_view key, std::string_view other) {
    const Value value = vm.Get(dictionary, key);
    return value.type == Type::Null ? vm.Get(dictionary, other) : value;
  };
  const std::int64_t width = get("W", "Width").GetInteger(), height = get("H", "Height").GetInteger();
  const Value bits = get("BitPerComponent", "BitsPerComponent");
  if (std::min(width, height) < 1 || std::max(width, height) > kLongestSide ||
      (bits.IsNumber() && bits.GetInteger() != 8))
    return {};
  const ColorSpace space = ReadColorSpace(vm.graphics.colorSpace);
  return {std::size_t(width), std::size_t(height), space.IsDevice() ? space.components : 0, 0, get("M", "ImageMatrix")};
}

std::optional<std::string> Decode(VM& vm, std::string_view data, std::span<const Filter> filters) {
  std::optional<std::string> bytes;
  for (const Filter filter : filters) {
    if ((filter != Filter::Ascii85 && filter != Filter::RunLength) || !vm.Afford(data.size(), 4)) return std::nullopt;
    bytes = filter == Filter::Ascii85 ? ZR_DecodeAscii85Text(data) : ZR_DecodeRunLength(data, vm.GetFreeBytes() / 2);
    if (!bytes || !vm.Spend(bytes->size() / 16)) return std::nullopt;
    data = *bytes;
  }
  return bytes;
}

void ConvertRow(const Layout& layout, const std::uint8_t* from, std::uint8_t* to) {
  const std::size_t next = layout.bands ? layout.width : 1;  // component
  for (std::size_t x = 0; x < layout.width; ++x, from += layout.bands ? 1 : layout.components) {
    if (layout.components == 4) {
      const Rgb rgb =
          ZR_CMYKToRGB({from[0] / 255.0, from[next] / 255.0, from[2 * next] / 255.0, from[3 * next] / 255.0});
      for (const double channel : {rgb.red, rgb.green, rgb.blue}) *to++ = std::uint8_t(channel * 255);
    } else {
      for (std::size_t c = 0; c < 3; ++c) *to++ = from[layout.components == 3 ? c * next : 0];
    }
  }
}

// Rows that are missing stay white, unless most are.
void AddImage(VM& vm, const Layout& layout, const std::optional<std::string>& data) {
  const std::size_t rowBytes = layout.width * std::max(layout.components, layout.bands);
  const std::size_t rows = data && rowBytes > 0 ? std::min(layout.height, data->size() / rowBytes) : 0;
  if (rows * 2 <= layout.height || layout.components == 0 || layout.components == 2) return LeaveOut(vm, nullptr);
  if (!vm.Afford(layout.width * layout.height, 8)) return;
  const double width = double(layout.width), height = double(layout.height);
  CZR_Image image(long(layout.width), long(layout.height), 24);
  if (image.IsEmpty()) return LeaveOut(vm, nullptr);
  image.FillPacked(0xFFFFFF);
  for (std::size_t y = 0; y < rows; ++y) {
    if (!vm.Spend(layout.width / 4)) return;
    ConvertRow(layout, reinterpret_cast<const std::uint8_t*>(data->data()) + y * rowBytes,
               image.GetPixelAddress(0, long(y)));
  }
  const CZR_Matrix toPixels =
      layout.matrix.IsMatrix() ? layout.matrix.GetMatrix() : CZR_Matrix::Affine(width, 0, 0, -height, 0, height);
  vm.page.AddImage(vm.graphics.place, image, CZR_Matrix::Multiply(toPixels.GetInverse(), vm.graphics.ctm));
}

// What follows in the program for a source that reads text from it. It is no program, even if it is not shown.
std::optional<std::string_view> TakeData(VM& vm, const Value& source) {
  if (!vm.input || source.type != Type::File) return std::nullopt;
  const bool isHex = std::ranges::count(source.file->filters, Filter::Hex) > 0;
  if (!isHex && !std::ranges::count(source.file->filters, Filter::Ascii85)) return std::nullopt;
  const std::optional<std::string_view> text = vm.input->TakeUntil(isHex ? ">" : "~>");
  if (!text) vm.Fail(Error::Syntax);
  return text;
}

void SkipImageDictionary(VM& vm, const Value& dictionary) {
  TakeData(vm, vm.Get(dictionary, "DataSource"));
  LeaveOut(vm, nullptr);
}

void ReadImageDictionary(VM& vm, const Value& dictionary) {
  if (const Value masked = vm.Get(dictionary, "DataDict"); masked.type == Type::Dictionary)
    return SkipImageDictionary(vm, masked);
  Layout layout = ReadLayout(vm, dictionary);
  if (vm.Get(dictionary, "MultipleDataSources").IsSame(true)) layout.bands = layout.components;
  const Value source = vm.Get(dictionary, "DataSource");
  const std::optional<std::string_view> text = TakeData(vm, source);
  AddImage(vm, layout, text ? Decode(vm, *text, source.file->filters) : std::nullopt);
}

// Its last source is taken; below that are the others, the matrix, the depth and the size.
void SkipImage(VM& vm, const Value& source, std::int64_t sources = 1) {
  for (std::int64_t i = 0; i < sources + 3; ++i) vm.Pop();
  if (!vm.HasFailed()) TakeData(vm, source);
  LeaveOut(vm, nullptr);
}

void Image(VM& vm, Args a) { a[0].type == Type::Dictionary ? ReadImageDictionary(vm, a[0]) : SkipImage(vm, a[0]); }

void ColorImage(VM& vm, Args a) {
  if (a[0].type == Type::Dictionary) return ReadImageDictionary(vm, a[0]);
  const bool hasSeveral = vm.Pop().IsSame(true);
  SkipImage(vm, vm.Pop(), hasSeveral ? std::clamp<std::int64_t>(a[0].GetInteger(), 1, 4) : 1);
}

void ImageMask(VM& vm, Args a) { a[0].type == Type::Dictionary ? SkipImageDictionary(vm, a[0]) : SkipImage(vm, a[0]); }

// What a procedure, or several in turn, read of the data; until they read no more.
std::string RunSource(VM& vm, const Value& source, std::string_view data) {
  File& file = *(vm.currentFile = vm.NewFile(data));
  const std::size_t depth = vm.operands.size();
  for (std::size_t before = 0; !file.unread.empty() && file.unread.size() != before && vm.Absorb();) {
    before = file.unread.size();
    if (source.executable) vm.Execute(source);
    for (std::size_t i = 0; i < source.length && !source.executable && vm.Spend(1); ++i)
      vm.Execute(source.GetElement(i));
    vm.operands.resize(std::min(depth, vm.operands.size()));
  }
  vm.Absorb();
  vm.currentFile = nullptr;
  return std::move(file.consumed);
}

std::optional<std::string> ReadInlineData(VM& vm, const Value& dictionary, std::string_view data) {
  if (const Value procset = vm.Get(vm.GetPermanent("userdict"), "Adobe_AGM_Image"); procset.type == Type::Dictionary) {
    Value file = vm.Get(procset, "AGMIMG_fl");
    if (file.type != Type::File) file = vm.Get(procset, "AGMIMG_filter");
    return file.type == Type::File ? Decode(vm, data, file.file->filters) : std::nullopt;
  }
  const Value source = vm.Get(dictionary, "DataSource");
  return source.type == Type::Array ? std::optional(RunSource(vm, source, data)) : std::nullopt;
}

void AddFilter(VM& vm, Args a) {
  const bool hasParameters =
      a[0].type == Type::Dictionary && !vm.operands.empty() && vm.operands.back().type == Type::File;
  const Value source = hasParameters ? vm.Pop() : a[0];
  vm.Push(source);
  if (source.type != Type::File) return;
  std::vector<Filter>& filters = source.file->filters;
  const std::string_view name = filters.size() < kMostFilters ? a[1].GetString() : "";
  filters.resize(std::min(filters.size(), kMostFilters));
  filters.push_back(name == "ASCII85Decode"     ? Filter::Ascii85
                    : name == "RunLengthDecode" ? Filter::RunLength
                    : name == "ASCIIHexDecode"  ? Filter::Hex
                                                : Filter::Unknown);
}

std::string TakeBytes(std::string_view& unread, std::size_t count) {
  const std::string_view bytes = unread.substr(0, count);
  unread.remove_prefix(bytes.size());
  return std::string(bytes);
}

std::string TakeHexBytes(std::string_view& unread, std::size_t count) {
  std::string digits;
  for (; !unread.empty() && digits.size() < 2 * count; unread.remove_prefix(1)) {
    if (std::isxdigit(std::uint8_t(unread[0]))) digits += unread[0];
  }
  return *ZR_DecodeHexText(digits);
}

template <std::string (*kTake)(std::string_view&, std::size_t)>
void ReadString(VM& vm, Args a) {
  if (a[0].type != Type::File || a[1].type != Type::String) return vm.Fail(Error::StackUnderflow);
  const Value bytes = vm.NewString(kTake(a[0].file->unread, a[1].length));
  a[0].file->consumed += bytes.GetString();
  vm.Push(bytes, bytes.length == a[1].length);
}

constexpr Operator kRows[] = {
    {"image", "x", Image},
    {"colorimage", "x", ColorImage},
    {"imagemask", "x", ImageMask},
    {"file", "xx", [](VM& vm, Args) { vm.Push(vm.NewFile()); }},
    {"currentfile", "", [](VM& vm, Args) { vm.Push(vm.currentFile ? vm.currentFile : vm.NewFile()); }},
    {"filter", "xx", AddFilter},
    {"readstring", "xx", ReadString<TakeBytes>},
    {"readhexstring", "xx", ReadString<TakeHexBytes>},
};

}  // namespace

// Each row has its components one after the other. Unless they are RGB or CMYK, the amount of data tells their number.
void ReadInlineImage(VM& vm, std::string_view command, std::string_view data) {
  if (command != "img" && command != "beginimage") return LeaveOut(vm, nullptr);
  const Value dictionary = vm.Pop();
  Layout layout = ReadLayout(vm, dictionary);
  if (layout.width == 0) return LeaveOut(vm, nullptr);
  const std::optional<std::string> bytes = ReadInlineData(vm, dictionary, data);
  layout.bands = layout.components;
  if (bytes && layout.components < 3) {
    layout.bands = bytes->size() / (layout.width * layout.height);
    layout.components = std::min<std::size_t>(layout.bands, 4);
    const Value* const band = layout.components == 4 ? vm.Lookup(vm.Intern("band")) : nullptr;
    if (band && band->type == Type::Integer && band->integer < kLongestSide) {
      layout.bands = std::size_t(std::max(band->integer, std::int64_t(layout.bands)));
    }
  }
  AddImage(vm, layout, bytes);
}

Operators ImageOperators() { return kRows; }

}  // namespace postscript
