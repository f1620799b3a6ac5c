/*
 * Turns the colour spaces that a page names, or spells out as arrays, into converters from
 * component values to RGB. Find settles the device names itself and hands the others to Parse,
 * which reads an array once into m_known; the reader for its family may call Parse again for a
 * base or alternate space. Converters keep plain pointers to such spaces, so the entries of
 * m_known must outlive whatever uses the results. ToRgb runs a converter on a padded array, while
 * ToPaint prefers the profile if there is one.
 */
#include "formats/pdf/PDFParser_ColorSpace.h"

#include "core/Bytes.h"
#include "core/text/Numbers.h"
#include "formats/pdf/PdfFilters.h"
#include "formats/pdf/PdfFunction.h"
#include "raster/codecs/ColorProfileTransform.h"

namespace pdf {

namespace {

using Components = ColorSpace::Components;
using Inks = std::array<double, 4>;

// Bounds chains of names and arrays. m_known stops arrays that contain themselves, but names are
// not entered there: a resource A whose value is the name A would go from Find to Parse and back
// without end. Each round adds 1, and Parse gives null at 9.
constexpr int kDeepest = 8;

double Share(double value) { return value > 0 ? std::min(value, 1.0) : 0; }

// Rounded down; but a level that was written with four decimals comes back as it was.
std::uint8_t ToByte(double value) { return std::uint8_t(Share(value) * 255 + 0.02); }

Rgb InksToRgb(const double* inks) {
  return ZR_CMYKToRGB({Share(inks[0]), Share(inks[1]), Share(inks[2]), Share(inks[3])});
}

// By the formulas of CIE and sRGB: from L*a*b* through XYZ to linear RGB, and to that of screens.
Rgb LabToRgb(const Components& lab, std::span<const double> white) {
  // Undoes the cube root in L*a*b*, with a straight piece near black. L = 0 makes `middle` 16/116,
  // whose cube of about 0.0026 is below the limit, so the straight piece applies and gives 0.
  const auto linear = [](double f) { return f * f * f > 0.008856 ? f * f * f : (f - 16.0 / 116) / 7.787; };
  const auto shown = [](double c) { return c > 0.0031308 ? 1.055 * std::pow(c, 1 / 2.4) - 0.055 : 12.92 * c; };
  const double middle = (lab[0] + 16) / 116;
  const double x = linear(middle + lab[1] / 500) * white[0], y = linear(middle) * white[1],
               z = linear(middle - lab[2] / 200) * white[2];
  return {shown(3.240479 * x - 1.53715 * y - 0.498535 * z), shown(-0.969256 * x + 1.875992 * y + 0.041556 * z),
          shown(0.055648 * x - 0.204043 * y + 1.057311 * z)};
}

// Lab colours are read for fills, lines and spot colours, but not for pictures, whose samples have other ranges.
ColorSpace ParseLab(const Object& settings) {
  std::vector<double> white = settings["WhitePoint"].GetNumbers();
  // A missing or short WhitePoint is filled up with zeros, because LabToRgb reads three values
  // without a check.
  white.resize(3);
  return {ColorSpace::Lab, 3, [white](const Components& lab) { return LabToRgb(lab, white); }};
}

// Reads inks from a name such as "C=0 M=100 Y=0 K=0" or "R=255 G=0 B=0". None: any other name.
std::optional<Inks> ReadColorantName(std::string_view name) {
  constexpr std::string_view kKeys = "CMYKRGB";
  std::array<double, kKeys.size()> values{};
  std::size_t last = kKeys.npos;
  for (const CZR_String& pair : CZR_String(name).Split(" \t")) {
    const std::string_view text = pair;
    // Clearing bit 0x20 makes a small letter a capital, so "m=50" counts as "M=50". Words of
    // another form are skipped, not refused.
    const std::size_t key = text.size() > 2 && text[1] == '=' ? kKeys.find(char(text[0] & ~0x20)) : kKeys.npos;
    if (key == kKeys.npos) continue;
    // Inks are percentages, the others go up to 255: "M=50" gives 0.5, and "R=51" gives 0.2.
    values[key] = Share(double(ZR_StringToLong(text.substr(2))) / (key < 4 ? 100 : 255));
    last = key;
  }
  if (last == kKeys.npos) return std::nullopt;
  // The last pair that was understood decides between inks and RGB; letters that were not given
  // stay 0.
  if (last < 4) return Inks{values[0], values[1], values[2], values[3]};
  const auto [cyan, magenta, yellow, black] = ZR_RGBToCMYK({values[4], values[5], values[6]});
  return Inks{cyan, magenta, yellow, black};
}

// Makes a colour space of inks whose names tell their colours. A process colour sets its own ink. Spot colours have
// never been mixed with others: the last one with a tint above 0 sets all four inks. None: some name does not tell its
// colour.
std::optional<ColorSpace> ParseNamedInks(const Object& names) {
  static constexpr std::string_view kProcess[] = {"Cyan", "Magenta", "Yellow", "Black"};
  std::vector<std::variant<std::size_t, Inks>> colorants;
  for (const Object& name : names.GetElements()) {
    const std::size_t ink = std::ranges::find(kProcess, name.GetName()) - kProcess;
    const std::optional<Inks> spot = ReadColorantName(name.GetName());
    if (ink == std::size(kProcess) && !spot) return std::nullopt;
    if (ink < std::size(kProcess))
      colorants.emplace_back(ink);
    else
      colorants.emplace_back(*spot);
  }
  if (colorants.empty() || colorants.size() > ColorSpace::kMostComponents) return std::nullopt;
  const auto convert = [colorants](const Components& tints) {
    Inks inks{};
    for (std::size_t i = 0; i < colorants.size(); ++i) {
      if (const Inks* const spot = std::get_if<Inks>(&colorants[i]); !spot) {
        inks[std::get<std::size_t>(colorants[i])] = tints[i];
      } else if (tints[i] > 0) {
        // Replaces all that earlier colorants set. Cyan at 0.4, followed by "C=0 M=100 Y=0 K=0" at
        // 0.5, ends as 0, 0.5, 0, 0. In the reverse order Cyan is set last, and the result is 0.4,
        // 0.5, 0, 0.
        std::ranges::transform(*spot, inks.begin(), [&](double ink) { return ink * tints[i]; });
      }
    }
    return InksToRgb(inks.data());
  };
  return ColorSpace{.components = colorants.size(), .convert = convert};
}

// Takes over the base's components, converter and profile, so that a pattern without colours can
// be painted in the base. Without a base there are 0 components.
ColorSpace MakePatternSpace(const ColorSpace* base) {
  ColorSpace space = base ? *base : ColorSpace{.convert = [](const Components&) { return Rgb(); }};
  space.kind = ColorSpace::Pattern;
  return space;
}

}  // namespace

Rgb ColorSpace::ToRgb(std::span<const double> values) const {
  Components all{};
  std::ranges::copy(values.first(std::min(values.size(), all.size())), all.begin());
  const Rgb rgb = convert(all);
  return {Share(rgb.red), Share(rgb.green), Share(rgb.blue)};
}

CZR_Color ColorSpace::ToPaint(std::span<const double> values) const {
  // A wrong number of values goes the way without the profile. ParseProfile sets a profile only
  // for 3 or 4 components, so a matching number also fits into `pixel`.
  if (!profile || values.size() != components) {
    const Rgb rgb = ToRgb(values);
    return {ToByte(rgb.red), ToByte(rgb.green), ToByte(rgb.blue)};
  }
  std::uint8_t pixel[4], rgb[3];
  std::ranges::transform(values, pixel, ToByte);
  profile->Convert(pixel, rgb, 1);
  return {rgb[0], rgb[1], rgb[2]};
}

const ColorSpace& GetDeviceSpace(std::size_t components) {
  static const ColorSpace gray{ColorSpace::Device, 1, [](const Components& c) { return Rgb{c[0], c[0], c[0]}; }};
  static const ColorSpace rgb{ColorSpace::Device, 3, [](const Components& c) { return Rgb{c[0], c[1], c[2]}; }};
  static const ColorSpace inks{ColorSpace::Device, 4, [](const Components& c) { return InksToRgb(c.data()); }};
  return components == 1 ? gray : components == 4 ? inks : rgb;
}

const ColorSpace* ColorSpaces::Find(std::string_view name, int depth) {
  static const ColorSpace pattern = MakePatternSpace(nullptr);
  // These names are compared before the resources are searched, so a resource that has one of them
  // is not looked at.
  if (name == "DeviceGray") return &GetDeviceSpace(1);
  if (name == "DeviceRGB") return &GetDeviceSpace(3);
  if (name == "DeviceCMYK") return &GetDeviceSpace(4);
  return name == "Pattern" ? &pattern : Parse(m_resources.Find("ColorSpace", name), depth + 1);
}

const ColorSpace* ColorSpaces::Parse(const Object& space, int depth) {
  if (!space || depth > kDeepest) return nullptr;
  if (!space.IsArray()) return Find(space.GetName(), depth);
  // A colour space that refers to itself finds only this empty entry.
  const auto [known, isNew] = m_known.try_emplace(space.GetIdentity());
  // Nested spaces may add entries during this call. A std::map leaves its nodes in place, so
  // `known` and the pointers given out earlier stay valid.
  if (isNew) known->second = ParseArray(space.GetElements(), depth + 1);
  return known->second ? &*known->second : nullptr;
}

std::optional<ColorSpace> ColorSpaces::ParseArray(std::vector<Object> array, int depth) {
  const std::size_t count = array.size();
  // Pads a short array with empty objects, so that array[1] to array[3] can be read; `count` keeps
  // the real length.
  array.resize(4);
  const std::string_view family = array[0].GetName();
  if (family == "ICCBased") return ParseProfile(array[1]);
  if (family == "Indexed" && count == 4) return ParseIndexed(array, depth);
  if (family == "Separation" && count >= 4) return ParseSeparation(array, depth);
  if (family == "DeviceN") return ParseDeviceN(array, depth);
  if (family == "Lab") return ParseLab(array[1]);
  if (family == "CalGray") return GetDeviceSpace(1);
  if (family == "CalRGB") return GetDeviceSpace(3);
  if (family == "Pattern") return MakePatternSpace(Parse(array[1], depth));
  return std::nullopt;
}

std::optional<ColorSpace> ColorSpaces::ParseProfile(const Object& stream) {
  constexpr std::size_t kTransformBytes = 200'000;
  if (!stream.IsDictionary()) return std::nullopt;
  const auto [known, isNew] = m_known.try_emplace(stream.GetIdentity());  // many arrays may name one profile
  if (!isNew) return known->second;
  ColorSpace space = GetDeviceSpace(std::size_t(std::clamp(stream["N"].GetNumber(), 0.0, 5.0)));
  // Grey gets no profile. If the budget refuses, or the data hold no profile, the plain device
  // space is kept.
  if (space.components > 1 && m_budget.Hold(kTransformBytes)) {
    const auto profile = std::make_shared<CZR_ColorProfileTransform>(
        space.components == 3 ? PixelKind::Rgb : PixelKind::Cmyk, ZR_AsBytes(DecodeStream(stream, m_budget).bytes));
    if (profile->HasProfile()) space.profile = profile;
  }
  known->second = space;
  return known->second;
}

// Indices beyond the table are black.
std::optional<ColorSpace> ColorSpaces::ParseIndexed(std::span<const Object> array, int depth) {
  const ColorSpace* const base = Parse(array[1], depth);
  // Table bytes are scaled to 0 to 1 below, which does not fit Lab, whose L goes up to 100. A
  // Pattern space without a base has 0 components, and the loop divides by that number.
  if (!base || base->kind == ColorSpace::Pattern || base->kind == ColorSpace::Lab) return std::nullopt;
  const std::string table = array[3].IsDictionary() ? DecodeStream(array[3], m_budget).bytes : array[3].GetString();
  std::vector<Rgb> palette(std::size_t(std::clamp(array[2].GetNumber(), 0.0, 255.0)) + 1);
  std::vector<double> entry(base->components);
  // Only whole entries are read: 700 bytes with 3 components fill 233 places of a palette of 256.
  for (std::size_t i = 0; i < std::min(palette.size(), table.size() / entry.size()); ++i) {
    for (std::size_t c = 0; c < entry.size(); ++c) entry[c] = std::uint8_t(table[i * entry.size() + c]) / 255.0;
    palette[i] = base->ToRgb(entry);
  }
  // Fractions are cut off, and an index outside the palette takes its nearest end: with 4 entries,
  // 9 gives entry 3.
  return ColorSpace{ColorSpace::Indexed, 1, [palette](const Components& index) {
                      return palette[std::size_t(std::clamp(index[0], 0.0, double(palette.size() - 1)))];
                    }};
}

std::optional<ColorSpace> ColorSpaces::ParseDeviceN(std::span<const Object> array, int depth) {
  const std::size_t count = array[1].GetElements().size();
  if (std::optional<ColorSpace> named = ParseNamedInks(array[1])) return named;
  if (count == 0 || count > ColorSpace::kMostComponents) return std::nullopt;
  const ColorSpace* const alternate = Parse(array[2], depth);
  // The function is read once here, not for each colour. `first(count)` relies on the check above
  // that count is at most 32.
  const auto convert = [count, alternate, mix = ReadColorFunction(array[3], m_budget)](const Components& tints) {
    return alternate && mix ? alternate->ToRgb(mix(std::span(tints).first(count))) : Rgb();
  };
  return ColorSpace{.components = count, .convert = convert};
}

// If the space has no function for the ink's colour, the ink is black.
ColorSpace ColorSpaces::ParseSeparation(std::span<const Object> array, int depth) {
  const ColorSpace* const alternate = Parse(array[2], depth);
  // Without an alternate space or a function, the tint is turned round into grey: 1 gives 0, and
  // 0.25 gives 0.75.
  const auto convert = [alternate, tint = ReadFunction(array[3], m_budget).at](const Components& c) {
    return alternate && tint ? alternate->ToRgb(tint(Share(c[0]))) : Rgb{1 - c[0], 1 - c[0], 1 - c[0]};
  };
  return {.components = 1, .convert = convert, .ink = std::string(array[1].GetName())};
}

}  // namespace pdf
