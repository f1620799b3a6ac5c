// Pictures, whose samples come from files, strings or procedures.
#include "draw/Image.h"
#include "formats/postscript/Filters.h"
#include "formats/postscript/PostscriptFiles.h"
#include "formats/postscript/PostscriptVM_Tokenizer.h"
#include "formats/postscript/operators/Operators.h"

namespace postscript {

namespace {

constexpr std::int64_t kLongestSide = 1 << 20;

struct Samples {
  std::int64_t width = 0, height = 0, bits = 8;
  Value matrix{};                // from user space to the picture's pixels
  std::vector<double> range{};   // two numbers for each component: what its lowest and highest samples mean
  std::vector<Value> sources{};  // one source, or one for each component
  Value space{};                 // the color space of the samples
  std::size_t components = 1;
  bool isPlanar = false;  // a single source has each row's components one after the other

  bool IsSound() const {
    return std::min(width, height) >= 1 && std::max(width, height) <= kLongestSide && bits >= 1 && bits <= 16 &&
           components >= 1;
  }
  std::size_t GetRowBytes() const {
    return (std::size_t(width) * (sources.size() > 1 ? 1 : components) * std::size_t(bits) + 7) / 8;
  }
};

// Reads the next piece of data from a source. A string gives all of itself each time.
std::string_view ReadOnce(VM& vm, const Value& source, std::size_t most) {
  if (source.type == Type::File) return TakeBytes(vm, *source.file, most);
  if (source.type == Type::String) return source.GetString();
  if (!source.IsProcedure()) return {};
  const std::size_t depth = vm.operands.size();
  vm.Execute(source);
  const Value given = vm.operands.size() > depth ? vm.operands.back() : Value();
  vm.operands.resize(std::min(depth, vm.operands.size()));
  return given.GetString();
}

// Reads from the sources in turn, since all may read the same file, until one gives nothing.
std::vector<std::string> ReadAll(VM& vm, const Samples& samples) {
  const std::size_t wanted = samples.GetRowBytes() * std::size_t(samples.height);
  std::vector<std::string> data(samples.sources.size());
  if (wanted > vm.GetFreeBytes() / 8 / data.size()) {
    // Too large. All is read to its end, as the program goes on behind its data.
    for (const Value& source : samples.sources) ReadOnce(vm, source, kLongestSide * kLongestSide);
    return {};
  }
  for (bool isMore = true; isMore && vm.Spend(1);) {
    isMore = false;
    for (std::size_t i = 0; i < data.size(); ++i) {
      if (data[i].size() >= wanted) continue;
      const std::string_view piece = ReadOnce(vm, samples.sources[i], wanted - data[i].size());
      if (piece.empty() || !vm.Spend(1 + piece.size() / 16)) return data;
      data[i] += piece;
      isMore = true;
    }
  }
  return data;
}

class PixelReader {
 public:
  PixelReader(VM& vm, const Samples& samples, std::vector<std::string> data)
      : m_vm(vm),
        m_samples(samples),
        m_data(std::move(data)),
        m_drop(samples.bits > 8 ? unsigned(samples.bits) - 8 : 0),
        m_most((1u << (unsigned(samples.bits) - m_drop)) - 1),
        m_space(ReadColorSpace(samples.space)),
        m_values(samples.components) {
    const bool isIndexed = m_space.name == "Indexed";
    m_range = samples.range;
    for (std::size_t i = m_range.size() / 2; i < samples.components; ++i) {
      m_range.resize(2 * i);
      m_range.insert(m_range.end(), {0, isIndexed ? double(m_most) : 1});
    }
  }

  std::size_t CountRows() const {
    std::size_t rows = std::size_t(m_samples.height);
    for (const std::string& each : m_data) rows = std::min(rows, each.size() / m_samples.GetRowBytes());
    return m_data.empty() ? 0 : rows;
  }

  // Reads the colors of one row, in which neighbors are mostly the same.
  void Read(std::size_t row, std::uint8_t* to) {
    std::vector<unsigned> levels(m_samples.components);
    for (std::size_t x = 0; x < std::size_t(m_samples.width); ++x, to += 3) {
      for (std::size_t c = 0; c < levels.size(); ++c) levels[c] = GetLevel(row, x, c);
      if (m_space.name == "DeviceRGB") {
        std::ranges::copy(Convert(levels), to);
        continue;
      }
      const auto [color, isNew] = FindColor(levels);
      if (isNew) *color = Convert(levels);
      std::ranges::copy(*color, to);
    }
  }

  double GetValue(std::size_t component, unsigned level) const {
    const double from = m_range[2 * component], to = m_range[2 * component + 1];
    return from + (to - from) * level / m_most;
  }
  unsigned GetLevel(std::size_t row, std::size_t x, std::size_t component) const {
    const bool hasOne = m_data.size() == 1;
    const std::size_t rowBytes = m_samples.GetRowBytes();
    const std::size_t at = !hasOne              ? x
                           : m_samples.isPlanar ? component * std::size_t(m_samples.width) + x
                                                : x * m_samples.components + component;
    const std::string_view line = std::string_view(m_data[hasOne ? 0 : component]).substr(row * rowBytes, rowBytes);
    return ZR_GetSample(line, at, unsigned(m_samples.bits)) >> m_drop;
  }

 private:
  using Pixel = std::array<std::uint8_t, 3>;

  // Gives the place for the colour of these levels, and whether it is still to be filled.
  std::pair<Pixel*, bool> FindColor(const std::vector<unsigned>& levels) {
    constexpr std::size_t kMostKnown = 1 << 16;
    std::uint64_t key = 0;
    for (const unsigned level : levels) key = key * 257 + level;
    if (m_last && key == m_lastKey) return {m_last, false};
    if (m_known.size() > kMostKnown) m_known.clear();
    const auto [known, isNew] = m_known.try_emplace(key);
    m_lastKey = key;
    m_last = &known->second;
    return {m_last, isNew};
  }

  Pixel Convert(const std::vector<unsigned>& levels) {
    for (std::size_t c = 0; c < levels.size(); ++c) m_values[c] = GetValue(c, levels[c]);
    const Rgb rgb = ToRgb(m_vm, m_samples.space, m_values).value_or(Rgb{1, 1, 1});
    const auto byte = [](double share) { return std::uint8_t(Share(share) * 255 + 0.5); };
    return {byte(rgb.red), byte(rgb.green), byte(rgb.blue)};
  }
  static double Share(double value) { return value > 0 ? std::min(value, 1.0) : 0; }

  VM& m_vm;
  const Samples& m_samples;
  const std::vector<std::string> m_data;
  const unsigned m_drop, m_most;  // how many low bits of long samples are not used; the highest level without them
  const ColorSpace m_space;
  std::vector<double> m_values, m_range;
  std::unordered_map<std::uint64_t, Pixel> m_known;
  Pixel* m_last = nullptr;
  std::uint64_t m_lastKey = 0;
};

void Place(VM& vm, const Samples& samples, const CZR_Image& image) {
  const double width = double(samples.width), height = double(samples.height);
  const CZR_Matrix toPixels =
      samples.matrix.IsMatrix() ? samples.matrix.GetMatrix() : CZR_Matrix::Affine(width, 0, 0, -height, 0, height);
  vm.isPageShown = false;
  vm.page.AddImage(vm.graphics.place, image, CZR_Matrix::Multiply(toPixels.GetInverse(), vm.graphics.ctm));
}

// Skips the data of a picture that cannot be shown, so that they are not run as a program.
CZR_Image PassOver(VM& vm, const Samples& samples) {
  for (const Value& source : samples.sources) {
    if (source.type == Type::File && !source.file->isProgram) TakeBytes(vm, *source.file, std::string_view::npos);
  }
  return {};
}

// Missing rows stay white. Empty: most rows are missing, or the picture cannot be shown.
CZR_Image ReadImage(VM& vm, const Samples& samples) {
  if (!samples.IsSound()) return PassOver(vm, samples);
  PixelReader reader(vm, samples, ReadAll(vm, samples));
  const std::size_t rows = reader.CountRows();
  if (rows * 2 <= std::size_t(samples.height) || !vm.Afford(std::size_t(samples.width * samples.height), 8)) return {};
  CZR_Image image(long(samples.width), long(samples.height), 24);
  if (image.IsEmpty()) return {};
  image.FillPacked(0xFFFFFF);
  for (std::size_t y = 0; y < rows && vm.Spend(std::size_t(samples.width) / 4); ++y)
    reader.Read(y, image.GetPixelAddress(0, long(y)));
  return image;
}

// The pixels of a mask, which lets the colour through where its sample means 0.
CZR_Image ReadStencil(VM& vm, const Samples& samples) {
  if (!samples.IsSound()) return PassOver(vm, samples);
  const PixelReader reader(vm, samples, ReadAll(vm, samples));
  const std::size_t rows = reader.CountRows();
  if (rows == 0 || !vm.Afford(std::size_t(samples.width * samples.height), 8)) return {};
  CZR_Image image(long(samples.width), long(samples.height), 32);
  if (image.IsEmpty()) return {};
  image.FillColor(vm.GetFillColor());
  image.SetHasAlpha(true);
  for (std::size_t y = 0; y < std::size_t(samples.height) && vm.Spend(std::size_t(samples.width) / 4); ++y) {
    for (std::size_t x = 0; x < std::size_t(samples.width); ++x) {
      const bool isPainted = y < rows && reader.GetValue(0, reader.GetLevel(y, x, 0)) < 0.5;
      image.GetPixelAddress(long(x), long(y))[3] = isPainted ? 255 : 0;
    }
  }
  return image;
}

void Show(VM& vm, const Samples& samples, const CZR_Image& image) {
  if (image.IsEmpty())
    LeaveOut(vm, nullptr);
  else
    Place(vm, samples, image);
}

// Some programs write short keys, as in a PDF's inline images, or leave an "s" out.
Samples ReadDictionary(VM& vm, const Value& dictionary) {
  const auto get = [&](std::string_view key, std::string_view other) {
    const Value value = vm.Get(dictionary, key);
    return value.type == Type::Null ? vm.Get(dictionary, other) : value;
  };
  const Value bits = get("BitsPerComponent", "BitPerComponent"), source = get("DataSource", "");
  Samples samples{.width = get("Width", "W").GetInteger(),
                  .height = get("Height", "H").GetInteger(),
                  .bits = bits.IsNumber() ? bits.GetInteger() : 8,
                  .matrix = get("ImageMatrix", "M"),
                  .range = get("Decode", "").GetReals(),
                  .sources = {source},
                  .space = vm.graphics.colorSpace};
  const bool hasSeveral = get("MultipleDataSources", "").IsSame(true);
  samples.components = ReadColorSpace(samples.space).components;
  if (hasSeveral && source.type == Type::Array)
    samples.sources.assign(source.GetElements().begin(), source.GetElements().end());
  samples.isPlanar = hasSeveral && source.type == Type::File;
  return samples;
}

// Separates the rows of a picture from those of its mask. They come from one source in turn, those of the mask first.
// The finer of the two has several rows for each row of the other.
void PartRows(VM& vm, Samples& image, Samples& mask) {
  const std::int64_t fewer = std::min(image.height, mask.height);
  const std::size_t ofMask = mask.GetRowBytes() * std::size_t(mask.height / fewer);
  const std::size_t ofImage = image.GetRowBytes() * std::size_t(image.height / fewer);
  const std::vector<std::string> both = ReadAll(
      vm, {.width = std::int64_t(ofMask + ofImage), .height = fewer, .sources = std::exchange(image.sources, {})});
  std::string masks, rows;
  std::string_view rest = both.empty() ? std::string_view() : both[0];
  while (rest.size() >= ofMask + ofImage) {
    masks += rest.substr(0, ofMask);
    rows += rest.substr(ofMask, ofImage);
    rest.remove_prefix(ofMask + ofImage);
  }
  image.sources = {vm.NewFile(vm.NewString(std::move(rows)).GetString())};
  mask.sources = {vm.NewFile(vm.NewString(std::move(masks)).GetString())};
}

// Shows an image that has a mask of its own, which may be finer.
void ShowMasked(VM& vm, const Value& dictionary) {
  enum class Interleave : int { Samples = 1, Rows, Sources };
  const auto how = Interleave(vm.Get(dictionary, "InterleaveType").GetInteger());
  Samples samples = ReadDictionary(vm, vm.Get(dictionary, "DataDict"));
  Samples mask = ReadDictionary(vm, vm.Get(dictionary, "MaskDict"));
  mask.components = 1;
  mask.space = {};
  const bool areSound = samples.IsSound() && mask.IsSound() && samples.sources.size() == 1;
  if (how == Interleave::Rows && areSound) PartRows(vm, samples, mask);
  const CZR_Image image = ReadImage(vm, samples);
  const CZR_Image stencil = how == Interleave::Samples ? CZR_Image() : ReadStencil(vm, mask);
  if (image.IsEmpty() || stencil.IsEmpty()) return LeaveOut(vm, nullptr);
  const CZR_Image& finer = stencil.GetWidth() > image.GetWidth() ? stencil : image;
  CZR_Image both(finer.GetWidth(), finer.GetHeight(), 32);
  both.SetHasAlpha(true);
  for (long y = 0; y < both.GetHeight() && vm.Spend(std::size_t(both.GetWidth()) / 4); ++y) {
    for (long x = 0; x < both.GetWidth(); ++x) {
      const auto in = [&](const CZR_Image& each) {
        return each.GetPixelAddress(x * each.GetWidth() / both.GetWidth(), y * each.GetHeight() / both.GetHeight());
      };
      *std::copy_n(in(image), 3, both.GetPixelAddress(x, y)) = in(stencil)[3];
    }
  }
  Place(vm, &finer == &image ? samples : mask, both);
}

void ShowDictionary(VM& vm, const Value& dictionary) {
  if (vm.Get(dictionary, "DataDict").type == Type::Dictionary) return ShowMasked(vm, dictionary);
  const Samples samples = ReadDictionary(vm, dictionary);
  Show(vm, samples, ReadImage(vm, samples));
}

// Takes an image's other operands: below its sources are the matrix, the depth and the size.
Samples TakeSamples(VM& vm, std::vector<Value> sources, std::size_t components) {
  Samples samples{.sources = std::move(sources), .components = components};
  samples.matrix = vm.Pop();
  samples.bits = vm.Pop().GetInteger();
  samples.height = vm.Pop().GetInteger();
  samples.width = vm.Pop().GetInteger();
  if (components > 1) samples.space = vm.Intern(components == 3 ? "DeviceRGB" : "DeviceCMYK");
  return samples;
}

void Image(VM& vm, Args a) {
  if (a[0].type == Type::Dictionary) return ShowDictionary(vm, a[0]);
  const Samples samples = TakeSamples(vm, {a[0]}, 1);
  if (!vm.HasFailed()) Show(vm, samples, ReadImage(vm, samples));
}

void ColorImage(VM& vm, Args a) {
  if (a[0].type == Type::Dictionary) return ShowDictionary(vm, a[0]);
  const auto components = std::size_t(std::clamp<std::int64_t>(a[0].GetInteger(), 1, 4));
  std::vector<Value> sources(vm.Pop().IsSame(true) ? components : 1);
  for (auto each = sources.rbegin(); each != sources.rend(); ++each) *each = vm.Pop();
  const Samples samples = TakeSamples(vm, std::move(sources), components);
  if (!vm.HasFailed()) Show(vm, samples, ReadImage(vm, samples));
}

// In place of the depth, a mask has a boolean: true if samples of 1 are painted.
void ImageMask(VM& vm, Args a) {
  Samples samples = a[0].type == Type::Dictionary ? ReadDictionary(vm, a[0]) : TakeSamples(vm, {a[0]}, 1);
  if (a[0].type != Type::Dictionary && samples.bits) samples.range = {1, 0};
  samples.bits = samples.components = 1;
  samples.space = {};
  if (!vm.HasFailed()) Show(vm, samples, ReadStencil(vm, samples));
}

// Makes a file that decodes another one. On the stack are the source, the filter's parameters, if any, and its name.
// The parameters are a dictionary; "SubFileDecode" may have a count and an end mark instead.
void AddFilter(VM& vm, Args a) {
  const std::string_view name = a[1].GetString();
  File read{.filter = name};
  Value source = a[0];
  const Value parameters = source.type == Type::Dictionary ? source : Value();
  if (parameters.type == Type::Dictionary) {
    read.endMark = vm.Get(parameters, "EODString").GetString();
    read.endCount = std::size_t(std::max(vm.Get(parameters, "EODCount").GetInteger(), std::int64_t(0)));
    source = vm.Pop();
  } else if (name == "SubFileDecode") {
    read.endMark = source.GetString();
    read.endCount = std::size_t(std::max(vm.Pop().GetInteger(), std::int64_t(0)));
    source = vm.Pop();
  }
  if (source.type == Type::String) source = vm.NewFile(source.GetString());
  if (source.type != Type::File) return vm.Push(source);  // a procedure's data are taken as they are
  if (name == "ReusableStreamDecode") {
    GetUnread(vm, *source.file);  // decodes it now, as the program goes on behind its data; the file keeps the result
    return vm.Push(source);
  }
  read.source = source.file;
  File* const file = vm.NewFile();
  *file = read;
  vm.Push(file);
}

std::string TakeHexBytes(VM& vm, File& file, std::size_t count) {
  std::string digits;
  const std::string_view unread = GetUnread(vm, file);
  std::size_t at = 0;
  for (; at < unread.size() && digits.size() < 2 * count; ++at) {
    if (std::isxdigit(std::uint8_t(unread[at]))) digits += unread[at];
  }
  TakeBytes(vm, file, at);
  return *ZR_DecodeHexText(digits);
}

// Fills the string from the file, and pushes the part that was filled.
template <bool kHex>
void ReadString(VM& vm, Args a) {
  if (a[0].type != Type::File || a[1].type != Type::String) return vm.Fail(Error::StackUnderflow);
  const std::string bytes =
      kHex ? TakeHexBytes(vm, *a[0].file, a[1].length) : std::string(TakeBytes(vm, *a[0].file, a[1].length));
  vm.Spend(bytes.size() / 16);
  std::ranges::copy(bytes, a[1].characters);
  vm.Push(a[1].GetInterval(0, bytes.size()), bytes.size() == a[1].length);
}

void ReadLine(VM& vm, Args a) {
  if (a[0].type != Type::File || a[1].type != Type::String) return vm.Fail(Error::StackUnderflow);
  std::string_view rest = GetUnread(vm, *a[0].file);
  const std::size_t before = rest.size();
  const std::string_view line = TakeLine(rest);
  if (line.size() > a[1].length) return vm.Fail(Error::RangeCheck);
  std::ranges::copy(line, a[1].characters);
  TakeBytes(vm, *a[0].file, before - rest.size());
  vm.Push(a[1].GetInterval(0, line.size()), before > 0);
}

void ReadByte(VM& vm, Args a) {
  const std::string_view byte = a[0].type == Type::File ? TakeBytes(vm, *a[0].file, 1) : std::string_view();
  if (!byte.empty()) vm.Push(std::int64_t(std::uint8_t(byte[0])));
  vm.Push(!byte.empty());
}

// Reads a token from a file or a string. Of a string, the rest is pushed, too.
void Token(VM& vm, Args a) {
  const bool isFile = a[0].type == Type::File;
  const std::string_view text = isFile ? GetUnread(vm, *a[0].file) : a[0].GetString();
  CZR_PostscriptVM_Tokenizer tokenizer(vm, text);
  const std::optional<Value> token = tokenizer.NextToken();
  const std::size_t taken = text.size() - tokenizer.GetRest().size();
  if (!token) {
    if (!vm.HasFailed()) vm.Push(false);
    return;
  }
  if (isFile) TakeBytes(vm, *a[0].file, taken);
  if (!isFile) vm.Push(a[0].GetInterval(taken, text.size() - taken));
  vm.Push(*token, true);
}

// Skips the rest of the data that a filter decodes. The program's own file goes on.
void FlushFile(VM& vm, Args a) {
  if (a[0].type == Type::File && !a[0].file->isProgram) TakeBytes(vm, *a[0].file, std::string_view::npos);
}

void CurrentFile(VM& vm, Args) {
  File* const file = vm.NewFile();
  file->isProgram = true;
  vm.Push(file);
}

// Skips the encrypted part of a font, and drops its dictionary.
void Eexec(VM& vm, Args a) {
  constexpr std::string_view kEnd = "cleartomark";
  if (a[0].type != Type::File || !a[0].file->isProgram) return;
  const std::size_t end = GetUnread(vm, *a[0].file).find(kEnd);
  if (end == std::string_view::npos) return;
  TakeBytes(vm, *a[0].file, end + kEnd.size());
  if (!vm.operands.empty() && vm.operands.back().type == Type::Dictionary) vm.Pop();
}

constexpr Operator kRows[] = {
    {"image", "x", Image},
    {"colorimage", "x", ColorImage},
    {"imagemask", "x", ImageMask},
    {"file", "xx", [](VM& vm, Args) { vm.Push(vm.NewFile()); }},
    {"currentfile", "", CurrentFile},
    {"filter", "xx", AddFilter},
    {"readstring", "xx", ReadString<false>},
    {"readhexstring", "xx", ReadString<true>},
    {"readline", "xx", ReadLine},
    {"read", "x", ReadByte},
    {"token", "x", Token},
    {"flushfile", "x", FlushFile},
    {"eexec", "x", Eexec},
};

}  // namespace

// Shows the picture between the comments %%BeginBinary and %%EndBinary, for a command that the program does not define.
// Each row has its components one after the other. Unless they are RGB or CMYK, the amount of data tells their number.
void ReadInlineImage(VM& vm, std::string_view command, std::string_view data) {
  if (command != "img" && command != "beginimage") return LeaveOut(vm, nullptr);
  Samples samples = ReadDictionary(vm, vm.Pop());
  // Illustrator's procedures have made the filter that decodes the data, and keep it under one of two names.
  const Value procset = vm.Get(vm.GetPermanent("userdict"), "Adobe_AGM_Image");
  if (procset.type == Type::Dictionary) {
    const Value file = vm.Get(procset, "AGMIMG_fl");
    samples.sources = {file.type == Type::File ? file : vm.Get(procset, "AGMIMG_filter")};
  }
  if (!samples.IsSound() || samples.sources.size() != 1) return LeaveOut(vm, nullptr);
  vm.inlineData = vm.NewFile(data);
  std::string all;
  for (bool isMore = true; isMore && vm.Spend(1);) {
    const std::string_view piece = ReadOnce(vm, samples.sources[0], data.npos);
    isMore = !piece.empty() && vm.Afford(all.size() + piece.size(), 4);
    all += piece;
  }
  vm.inlineData = nullptr;
  if (samples.components < 3) {
    const auto bits = std::size_t(samples.width * samples.height * samples.bits);  // of one component
    samples.components = std::min<std::size_t>(8 * all.size() / bits, 4);
    if (samples.components >= 3) samples.space = vm.Intern(samples.components == 3 ? "DeviceRGB" : "DeviceCMYK");
  }
  samples.isPlanar = true;
  samples.sources = {vm.NewFile(vm.NewString(std::move(all)).GetString())};
  Show(vm, samples, ReadImage(vm, samples));
}

Operators ImageOperators() { return kRows; }

}  // namespace postscript
