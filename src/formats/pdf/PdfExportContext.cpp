/*
 * Builds a one-page PDF in one forward pass: objects go to the file as soon as their text is
 * complete, and their offsets are kept for the table at the end. Drawing operators collect as text
 * on the stack m_contents, with the page at the bottom and open forms above it. The Add functions
 * write an object, or find it among those written, and give the name to put into the content.
 * Closing a form or the page searches its text for such names to list its resources. EndDocument
 * comes last, since it writes page, table and trailer.
 */
#include "formats/pdf/PdfExportContext.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <set>

#include "draw/Image.h"
#include "draw/VyrnGradient.h"
#include "formats/postscript/Filters.h"
#include "raster/Picture.h"
#include "raster/codecs/JpegSamples.h"

namespace {

// Empty: readers of PDF need not know this kind of JPEG.
std::string_view GetJpegColorSpace(const Bytes& file) {
  const std::size_t components = ZR_CountPlainJpegComponents(file);
  return components == 1 ? "/DeviceGray" : components == 3 ? "/DeviceRGB" : "";
}

std::string DescribeImage(long width, long height, std::string_view colorSpace) {
  return fmt::format("/Subtype /Image /Width {} /Height {} /ColorSpace {} /BitsPerComponent 8", width, height,
                     colorSpace);
}

}  // namespace

CZR_PdfExportContext::CZR_PdfExportContext(const CZR_Path& path) : m_file(path) {
  Emit("%PDF-1.4\n%\xE2\xE3\xCF\xD3\n");
}

WriteResult CZR_PdfExportContext::EndDocument(Point size) {
  const std::string resources = ListResources(m_contents.front());
  // The page names its parent and the parent lists the page, so the parent's number is reserved
  // before either is written.
  const Reference content = AddDeflated("", m_contents.front()), pages = Reserve();
  const Reference page = AddObject(Join("<< /Type /Page /Parent", pages, "/MediaBox [0 0", size, "] /Resources",
                                        resources, "/Contents", content, ">>"));
  WriteObject(pages, {Join("<< /Type /Pages /Kids [", page, "] /Count 1 >>")});
  const Reference catalog = AddObject(Join("<< /Type /Catalog /Pages", pages, ">>"));

  // The table begins after the bytes written so far. Entry 0 heads the free objects, hence one
  // more than there are offsets, and each entry must be exactly 20 bytes long, which the space
  // before the line feed completes.
  const std::size_t table = m_size, count = m_offsets.size() + 1;
  Emit(fmt::format("xref\n0 {}\n0000000000 65535 f \n", count));
  for (const std::size_t offset : m_offsets) Emit(fmt::format("{:010} 00000 n \n", offset));
  Emit(fmt::format("trailer\n<< /Size {} /Root {}>>\nstartxref\n{}\n%%EOF\n", count, Join(catalog), table));
  return m_file.Commit();
}

std::string CZR_PdfExportContext::AddSpotColor(std::string_view name, const Cmyk& fullTint) {
  const auto [cyan, magenta, yellow, black] = fullTint;
  return m_colorSpaces.Add(
      AddObject(Join("[ /Separation", fmt::format("/{}", name), "/DeviceCMYK << /C0 [0 0 0 0] /C1 [", cyan, magenta,
                     yellow, black, "] /Domain [0 1] /FunctionType 2 /N 1 /Range [0 1 0 1 0 1 0 1] >> ]")));
}

std::string CZR_PdfExportContext::AddShading(const CZR_VyrnGradient& gradient, Ramp ramp) {
  std::vector<CZR_VyrnGradientStop> stops = gradient.GetStops();
  if (stops.empty()) return {};
  // Stable, so two stops at one offset keep their order, which decides the colours on either side
  // of a hard edge.
  std::ranges::stable_sort(stops, {}, &CZR_VyrnGradientStop::m_fOffset);
  const auto value = [&](std::size_t index) {
    const CZR_VyrnGradientStop& stop = stops[std::min(index, stops.size() - 1)];
    return ramp == Ramp::Colors ? Join(stop.m_color) : Join(double(stop.m_fOpacity));
  };
  // A piece between each two stops, and a plain one at either end: `value` gives the last stop again after the end.
  std::string bounds, encode, pieces;
  // Stops at 0.25 and 0.75 give the bounds 0.25 and 0.75 and three pieces: first to first, first
  // to second, second to second. A stitching function needs one bound fewer than pieces, so the
  // last round adds a piece but no bound.
  for (std::size_t i = 0; i <= stops.size(); ++i) {
    if (i < stops.size()) Put(bounds, std::clamp(double(stops[i].m_fOffset), 0.0, 1.0));
    Put(encode, "0 1");
    pieces +=
        Join("<< /C0 [", value(i == 0 ? 0 : i - 1), "] /C1 [", value(i), "] /Domain [0 1] /FunctionType 2 /N 1 >>");
  }
  const GradientPoints& at = gradient.m_displayed;
  const GradientPoints::Circles circles = at.GetCircles();
  const std::string shape =
      gradient.m_nType == CZR_VyrnGradient::kLinear
          ? Join("2 /Coords [", at.start, at.end, "]")
          : Join("3 /Coords [", circles.start, circles.startRadius, circles.end, circles.endRadius, "]");
  return m_shadings.Add(AddObject(Join(
      "<< /ShadingType", shape, "/AntiAlias false /ColorSpace", ramp == Ramp::Colors ? "/DeviceRGB" : "/DeviceGray",
      "/Domain [0 1] /Extend [true true] /Function << /Bounds [", bounds, "] /Domain [0 1] /Encode [", encode,
      "] /FunctionType 3 /Functions [", pieces, "] >> >>")));
}

std::string CZR_PdfExportContext::AddImage(const CZR_Image& image) {
  if (image.IsEmpty()) return {};
  // The viewer multiplies colours by the soft mask itself, so premultiplied ones would come out
  // too dark where the image is translucent.
  if (image.IsPremultiplied()) {
    CZR_Image plain = image;
    plain.Unpremultiply();
    return AddImage(plain);
  }
  const long width = image.GetWidth(), height = image.GetHeight();
  std::string colors, alphas;
  colors.reserve(std::size_t(width * height) * 3);
  for (long y = 0; y < height; ++y) {
    for (long x = 0; x < width; ++x) {
      const ZR_RGBA pixel(*image.GetPixel(x, y));
      colors.append({char(pixel.red), char(pixel.green), char(pixel.blue)});
      if (image.HasAlpha()) alphas += char(image.GetAlphaAt(x, y));
    }
  }
  std::string entries = DescribeImage(width, height, "/DeviceRGB");
  // A mask is written only if some pixel is not opaque; without alpha the text is empty and
  // nothing is found. It goes before the image, which needs its number.
  if (alphas.find_first_not_of('\xFF') != std::string::npos) {
    entries = Join(entries, "/SMask", AddDeflated(DescribeImage(width, height, "/DeviceGray"), alphas));
  }
  return m_forms.Add(AddDeflated(entries, colors));
}

std::string CZR_PdfExportContext::AddImage(const Picture& picture) {
  // Pictures are told apart by address, so each must stay alive and unchanged until the document
  // ends. A failed one keeps its empty name and is not decoded again.
  const auto [known, isNew] = m_pictures.try_emplace(&picture);
  if (!isNew) return known->second;
  const Bytes file = picture.IsJpeg() ? picture.ReadPlainBytes().value_or(Bytes()) : Bytes();
  if (const std::string_view colorSpace = GetJpegColorSpace(file); !colorSpace.empty()) {
    const std::string entries = DescribeImage(picture.GetWidth(), picture.GetHeight(), colorSpace);
    known->second = m_forms.Add(AddStream(entries, "/DCTDecode", ZR_AsText(file)));
    return known->second;
  }
  known->second = AddImage(picture.Decode().value_or(CZR_Image()));
  return known->second;
}

std::string CZR_PdfExportContext::AddOpacity(double stroke, double fill) {
  std::string& name = m_opacities[{stroke, fill}];
  if (name.empty()) name = m_states.Add(AddObject(Join("<< /Type /ExtGState /CA", stroke, "/ca", fill, ">>")));
  return name;
}

std::string CZR_PdfExportContext::EndGroup(const CZR_DoubleRect& box) { return m_forms.Add(EndForm(box, "")); }

std::string CZR_PdfExportContext::EndMask(const CZR_DoubleRect& box) {
  constexpr std::size_t kSmall = 1000;  // bytes; larger masks are hardly ever equal
  const std::string& content = m_contents.back();
  // The key is a copy, since EndForm removes the content. Large masks get the empty key, which is
  // never stored and so never found.
  const std::string key = content.size() < kSmall ? Join(box, content) : "";
  const auto known = m_known.find(key);
  const Reference form = known != m_known.end() ? known->second : EndForm(box, "/CS /DeviceRGB");
  // EndForm has already removed the content of a new mask; for a known one that must be done here,
  // or later operators would land in it.
  if (known != m_known.end()) {
    m_contents.pop_back();
  } else if (!key.empty()) {
    m_known.emplace(key, form);
  }
  return m_states.Add(AddObject(Join("<< /Type /ExtGState /SMask << /S /Luminosity /G", form, ">> >>")));
}

auto CZR_PdfExportContext::EndForm(const CZR_DoubleRect& box, std::string_view groupEntries) -> Reference {
  // The content is read twice, for its resources and its bytes, so it leaves the stack only
  // afterwards.
  const Reference form = AddDeflated(Join("/Subtype /Form /BBox", box, "/Resources", ListResources(m_contents.back()),
                                          "/Group << /S /Transparency", groupEntries, ">>"),
                                     m_contents.back());
  m_contents.pop_back();
  return form;
}

// Lists only resources that the content uses: viewers look through all resources of each form.
std::string CZR_PdfExportContext::ListResources(std::string_view content) const {
  std::string list = "<< ";
  for (const Resources* kind : {&m_colorSpaces, &m_shadings, &m_states, &m_forms}) {
    std::set<std::size_t> used;
    for (std::size_t at = 0; (at = content.find(kind->prefix, at)) != content.npos;) {
      at += kind->prefix.size();
      std::size_t number = 0;
      std::from_chars(content.data() + at, content.data() + content.size(), number);
      // The number stays 0 if no digits follow the prefix, so such a word is passed over, as is a
      // number beyond the list.
      if (number > 0 && number <= kind->objects.size()) used.insert(number);
    }
    if (used.empty()) continue;
    list += Join(kind->key, "<<");
    for (const std::size_t number : used)
      list += Join(fmt::format("{}{}", kind->prefix, number), kind->objects[number - 1]);
    list += Join(">>");
  }
  return list + ">>";
}

std::string CZR_PdfExportContext::Resources::Add(Reference object) {
  // Places count from 1: the second state is /GS2. An object added again gets its old name.
  const auto [place, isNew] = places.try_emplace(object.number, objects.size() + 1);
  if (isNew) objects.push_back(object);
  return fmt::format("{}{}", prefix, place->second);
}

// The offset 0 only holds the place: WriteObject must follow for this number, or the table would
// point to the file's start.
auto CZR_PdfExportContext::Reserve() -> Reference {
  m_offsets.push_back(0);
  return {m_offsets.size()};
}

auto CZR_PdfExportContext::AddObject(std::string_view value) -> Reference {
  const auto [known, isNew] = m_known.try_emplace(std::string(value), Reference{});
  if (isNew) known->second = WriteObject(Reserve(), {value});
  return known->second;
}

auto CZR_PdfExportContext::WriteObject(Reference object, std::initializer_list<std::string_view> pieces) -> Reference {
  // Must come before the first Emit, which moves m_size past the object's beginning.
  m_offsets[object.number - 1] = m_size;
  Emit(fmt::format("{} 0 obj\n", object.number));
  for (const std::string_view piece : pieces) Emit(piece);
  Emit("\nendobj\n");
  return object;
}

auto CZR_PdfExportContext::AddStream(std::string_view entries, std::string_view filter, std::string_view bytes)
    -> Reference {
  const std::string head = fmt::format("<< {} /Filter {} /Length {} >>\nstream\n", entries, filter, bytes.size());
  return WriteObject(Reserve(), {head, bytes, "\nendstream"});
}

auto CZR_PdfExportContext::AddDeflated(std::string_view entries, std::string_view bytes) -> Reference {
  return AddStream(entries, "/FlateDecode", ZR_Deflate(bytes));
}

void CZR_PdfExportContext::Emit(std::string_view bytes) {
  m_file.Write(bytes);
  m_size += bytes.size();
}

void CZR_PdfExportContext::Put(std::string& to, std::string_view word) { to.append(word).append(" "); }

// Four decimals at most. PDF has no exponents, and no whole numbers of more than 32 bits.
void CZR_PdfExportContext::Put(std::string& to, double number) {
  constexpr double kLargest = 2e9;
  constexpr long long kParts = 10'000;
  // Works in ten-thousandths: -1.25 becomes -12500, that is 1 and a rest of 2500. The number is
  // limited first, so the product stays within 2e13 and fits; what is no number becomes 0.
  const long long parts = std::isnan(number) ? 0 : std::llround(std::clamp(number, -kLargest, kLargest) * kParts);
  char text[24] = {'-'};
  // The minus sign is already there; a number that is not negative overwrites it. Something
  // rounded to 0 thus has no sign.
  char* end = std::to_chars(text + (parts < 0), std::end(text), std::abs(parts) / kParts).ptr;
  long long rest = std::abs(parts) % kParts;
  if (rest != 0) *end++ = '.';
  // Ends with the last digit that is not 0: a rest of 2500 gives 25, and 500 gives 05.
  for (long long digit = kParts / 10; rest != 0; rest %= digit, digit /= 10) *end++ = char('0' + rest / digit);
  Put(to, std::string_view(text, end));
}

void CZR_PdfExportContext::Put(std::string& to, Point at) {
  Put(to, at.x);
  Put(to, at.y);
}

void CZR_PdfExportContext::Put(std::string& to, std::span<const double> array) {
  Put(to, "[");
  for (const double number : array) Put(to, number);
  Put(to, "]");
}

void CZR_PdfExportContext::Put(std::string& to, const CZR_DoubleRect& box) {
  to += Join("[", box.left, box.top, box.right, box.bottom, "]");
}

void CZR_PdfExportContext::Put(std::string& to, const CZR_Matrix& matrix) {
  for (const auto& row : matrix.m) Put(to, Point{row[0], row[1]});
}

void CZR_PdfExportContext::Put(std::string& to, const CZR_Color& color) {
  const ZR_RGBA rgb(color.GetPacked());
  // Alpha is left out here; level 128 becomes 0.502.
  for (const int level : {rgb.red, rgb.green, rgb.blue}) Put(to, level / 255.0);
}

void CZR_PdfExportContext::Put(std::string& to, Reference object) { to += fmt::format("{} 0 R ", object.number); }
