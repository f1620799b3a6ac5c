#include "formats/postscript/VyrnObjectExporterEps.h"

#include <fmt/format.h>

#include "core/codec/Ascii85.h"
#include "core/files/AtomicFile.h"
#include "core/settings/VyrnAppSettings.h"
#include "document/objects/VyrnObjectShape.h"
#include "draw/VyrnGradient.h"
#include "formats/base/ExportWalk.h"
#include "geometry/PageUnits.h"
#include "pathops/Booleans.h"
#include "raster/VyrnObjectImage.h"

namespace {

constexpr std::string_view kProlog = R"(%%BeginProlog
10 dict begin
/m {moveto} bind def /l {lineto} bind def /c {curveto} bind def /h {closepath} bind def
/pen {setdash setmiterlimit setlinejoin setlinecap setlinewidth} bind def
/ramp {/C1 exch def /C0 exch def << /FunctionType 2 /Domain [0 1] /N 1 /C0 C0 /C1 C1 >>} bind def
/picture {
  /H exch def /W exch def /data currentfile /ASCII85Decode filter def
  gsave concat /DeviceRGB setcolorspace
  << /ImageType 1 /Width W /Height H /BitsPerComponent 8 /Decode [0 1 0 1 0 1] /ImageMatrix [W 0 0 H 0 0]
     /DataSource data >> image
  data flushfile grestore
} bind def
%%EndProlog
%%Page: 1 1
)";

double Rounded(double number) { return std::round(number * 1e4) / 1e4 + 0.0; }

constexpr Rgb kWhite{1, 1, 1};

// There is no opacity in these files.
Rgb Mix(const CZR_Color& color, double opacity, const Rgb& ground) {
  const ZR_RGBA rgb(color.GetRGBValue());
  opacity = std::clamp(opacity, 0.0, 1.0);
  const auto share = [opacity](int byte, double below) { return byte * opacity / 255 + below * (1 - opacity); };
  return {share(rgb.red, ground.red), share(rgb.green, ground.green), share(rgb.blue, ground.blue)};
}

// Rounded up, for readers that cut it down to a byte.
std::string ToText(const Rgb& color) {
  const auto share = [](double level) { return std::min(std::ceil(level * 1e4 - 1e-6) / 1e4, 1.0); };
  return fmt::format("{} {} {}", share(color.red), share(color.green), share(color.blue));
}

// How far its line may reach beyond a sub-path, in half widths.
double GetReach(const CZR_VyrnObject& object) {
  const bool isPointed = object.GetOwn(Attributes::StrokeJoin) == StrokeJoin::Miter;
  const bool isSquare = object.GetOwn(Attributes::StrokeCap) == StrokeCap::Square;
  return std::max(isSquare ? std::numbers::sqrt2 : 1, isPointed ? object.GetOwn(Attributes::StrokeMiter) : 1);
}

class EpsTarget : public ExportTarget {
 public:
  EpsTarget(const ExportSheet& sheet, double dpi)
      : m_toPoints(CZR_Matrix::Affine(kPointsPerUnit, 0, 0, -kPointsPerUnit, -sheet.area.left * kPointsPerUnit,
                                      sheet.area.bottom * kPointsPerUnit)),
        m_dpi(dpi) {}

  void BeginGroup(const CZR_String&) override {}
  void EndGroup() override {}

  // A mask clips by its outlines.
  void BeginClipping(ClipMode) override {
    if (m_clipping++ == 0) Write("gsave\n");
  }
  void BeginClipped(ClipMode) override {
    if (--m_clipping > 0) return;
    std::vector<CZR_VyrnObject*> outlines;
    for (const ObjectPtr& outline : m_clipOutlines) outlines.push_back(outline.get());
    if (ObjectPtr united = outlines.size() > 1 ? ZR_Unite(outlines, false) : nullptr) {
      m_clipOutlines.clear();
      m_clipOutlines.push_back(std::move(united));
    }
    for (const ObjectPtr& outline : std::exchange(m_clipOutlines, {})) {
      for (const auto& path : outline->GetPathList().GetPaths()) WritePath(*path);
    }
    Write("eoclip newpath\n");
  }
  void EndClipped() override {
    if (m_clipping == 0) Write("grestore\n");
  }

  void AddShape(const ExportShape& shape) override {
    if (m_clipping == 1) KeepClipOutline(shape.paths);
    if (m_clipping > 0) return;
    const Rgb ground = IsOpaque(shape) ? kWhite : FindGround(shape.object);
    if (shape.GetFillType() != FillType::None && !WouldHideMore(shape)) Fill(shape, ground);
    if (shape.HasStroke()) Stroke(shape, ground);
  }

  void AddImage(const CZR_VyrnObjectImage& image) override {
    if (m_clipping == 1) KeepClipOutline(std::array{CutPath{image.GetPathList().GetPath(0)}});
    std::optional<CZR_Image> pixels = m_clipping > 0 ? std::nullopt : image.LoadImageFile();
    if (!pixels) return;
    const CZR_Matrix toPixels = CZR_Matrix::Stretching(double(pixels->GetWidth()), double(pixels->GetHeight()));
    WriteImage(std::move(*pixels), CZR_Matrix::Multiply(toPixels, image.GetImageMatrix()),
               image.GetOwn(Attributes::FillAlpha));
    Include(image.GetBounds(), 0);
  }

  std::string_view GetText() const { return {m_text.data(), m_text.size()}; }
  CZR_DoubleRect GetBox() const { return m_box.value_or(CZR_DoubleRect{0, 0, 1, 1}); }  // points; its top is below

 private:
  template <class... Values>
  void Write(fmt::format_string<Values...> format, Values&&... values) {
    fmt::format_to(std::back_inserter(m_text), format, std::forward<Values>(values)...);
  }
  void WritePair(Point pair) { Write("{} {} ", Rounded(pair.x), Rounded(pair.y)); }
  void WritePoint(Point units) { WritePair(m_toPoints.TransformPoint(units)); }

  void Include(const CZR_DoubleRect& units, double margin) {
    const Point low = m_toPoints.TransformPoint({units.left - margin, units.bottom + margin});
    const Point high = m_toPoints.TransformPoint({units.right + margin, units.top - margin});
    if (!m_box) m_box = CZR_DoubleRect{low.x, low.y, low.x, low.y};
    m_box->Include(CZR_DoubleRect{low.x, low.y, high.x, high.y});
  }

  void WritePath(const CZR_VyrnPath& path) {
    bool hasBegun = false;
    for (const PathSegment& segment : path.GetSegments()) {
      if (!std::exchange(hasBegun, true)) {
        WritePoint(segment.start->position);
        Write("m\n");
      }
      for (const CZR_VyrnPathPoint* node : {segment.control1, segment.control2, segment.end}) {
        if (node) WritePoint(node->position);
      }
      Write("{}\n", segment.IsCurve() ? 'c' : 'l');
    }
    if (hasBegun && path.IsClosed()) Write("h\n");
  }

  void WritePaths(const ExportShape& shape, bool closedOnly, double margin) {
    for (const CutPath& each : shape.paths) {
      if (closedOnly && !each.path->IsClosed()) continue;
      WritePath(*each.path);
      Include(each.path->GetCurveBounds(), margin);
    }
  }

  void KeepClipOutline(std::span<const CutPath> paths) {
    CZR_VyrnPathList& kept = m_clipOutlines.emplace_back(std::make_unique<CZR_VyrnObjectShape>())->GetPathList();
    for (const CutPath& each : paths) kept.AddPathCopy(*each.path, PathCopy::ResetOriginals);
    kept.CloseAllPaths();
  }

  // Open sub-paths have an area only if the mat gives them one.
  void Fill(const ExportShape& shape, const Rgb& ground) {
    const CZR_VyrnObject& object = shape.object;
    const std::string_view rule = object.FillsByWinding(RenderFlags::All) ? "" : "eo";
    WritePaths(shape, ZR_AppSettings().fill_closed_only && !object.GetOwn(Attributes::FillsOpen), 0);
    if (shape.GetFillType() == FillType::Pattern) {
      const CZR_DoubleRect& box = object.GetBounds();
      Write("gsave {}clip newpath\n", rule);
      WriteImage(ZR_RenderPatternFill(object, m_dpi),
                 CZR_Matrix::Affine(box.Width(), 0, 0, box.Height(), box.left, box.top));
      return Write("grestore newpath\n");
    }
    if (shape.GetFillType() == FillType::Gradient) {
      WriteGradient(object, ground);
    } else {
      const Rgb color = Mix(object.GetOwn(Attributes::FillColor), object.GetOwn(Attributes::FillAlpha), ground);
      Write("{} setrgbcolor ", ToText(color));
      m_grounds.push_back({&object, color});
    }
    Write("{}fill\n", rule);
  }

  void Stroke(const ExportShape& shape, const Rgb& ground) {
    const CZR_VyrnObject& object = shape.object;
    const double width = object.GetOwn(Attributes::StrokeWidth);
    WritePaths(shape, false, width / 2 * GetReach(object));
    Write("{} {} {} {} [", Rounded(width * kPointsPerUnit), std::clamp(object.GetOwn(Attributes::StrokeCap), 0, 2),
          std::clamp(object.GetOwn(Attributes::StrokeJoin), 0, 2),
          Rounded(std::max(1.0, object.GetOwn(Attributes::StrokeMiter))));
    for (const double length : shape.dashes) Write("{} ", Rounded(length * kPointsPerUnit));
    Write("] 0 pen {} setrgbcolor stroke\n",
          ToText(Mix(object.GetStrokeColor().value, object.GetOwn(Attributes::StrokeAlpha), ground)));
  }

  static bool IsOpaque(const ExportShape& shape) {
    const CZR_VyrnObject& object = shape.object;
    if (object.GetOwn(Attributes::FillAlpha) < 1 || object.GetOwn(Attributes::StrokeAlpha) < 1) return false;
    return shape.GetFillType() != FillType::Gradient ||
           std::ranges::none_of(object.GetOwn(Attributes::Gradient)->GetStops(),
                                [](const CZR_VyrnGradientStop& stop) { return stop.m_fOpacity < 1; });
  }

  static double GetFillOpacity(const ExportShape& shape) {
    const double opacity = shape.object.GetOwn(Attributes::FillAlpha);
    if (shape.GetFillType() != FillType::Gradient) return opacity;
    const auto& stops = shape.object.GetOwn(Attributes::Gradient)->GetStops();
    double sum = 0;
    for (const CZR_VyrnGradientStop& stop : stops) sum += stop.m_fOpacity;
    return stops.empty() ? opacity : opacity * sum / double(stops.size());
  }

  // A gloss or a shadow over several colours: as one solid colour it would hide the drawing below it, which is worse
  // than to go without.
  bool WouldHideMore(const ExportShape& shape) const {
    constexpr double kFaint = 0.5, kAlike = 0.1;
    if (IsOpaque(shape) || GetFillOpacity(shape) >= kFaint) return false;
    const Rgb middle = FindGround(shape.object);
    for (const Point part : {Point{0.3, 0.3}, {0.7, 0.3}, {0.3, 0.7}, {0.7, 0.7}}) {
      const Rgb other = FindGround(shape.object, part);
      if (std::abs(other.red - middle.red) + std::abs(other.green - middle.green) + std::abs(other.blue - middle.blue) >
          kAlike)
        return true;
    }
    return false;
  }

  // What lies below its middle, or another part of its box, and shows through all of it; white is the paper.
  Rgb FindGround(const CZR_VyrnObject& object, Point part = {0.5, 0.5}) const {
    const CZR_DoubleRect& box = object.GetBounds();
    const Point at{std::lerp(box.left, box.right, part.x), std::lerp(box.top, box.bottom, part.y)};
    const auto isBelow = [at](const Ground& ground) {
      return ground.object->GetBounds().Contains(at) && ground.object->HitTestPaths(at * (1 / kUnitsPerInch), 0);
    };
    const auto top = std::find_if(m_grounds.rbegin(), m_grounds.rend(), isBelow);
    return top == m_grounds.rend() ? kWhite : top->color;
  }

  void WriteGradient(const CZR_VyrnObject& object, const Rgb& ground) {
    const CZR_VyrnGradient& gradient = *object.GetOwn(Attributes::Gradient);
    const double opacity = object.GetOwn(Attributes::FillAlpha);
    std::vector<CZR_VyrnGradientStop> stops = gradient.GetStops();
    if (stops.empty()) stops.emplace_back();
    std::ranges::stable_sort(stops, {}, &CZR_VyrnGradientStop::m_fOffset);
    if (stops.front().m_fOffset > 0) stops.insert(stops.begin(), {0, stops.front().m_color, stops.front().m_fOpacity});
    if (stops.back().m_fOffset < 1 || stops.size() == 1)
      stops.push_back({1, stops.back().m_color, stops.back().m_fOpacity});
    const GradientPoints& points = gradient.m_displayed;
    const bool isRadial = gradient.m_nType == CZR_VyrnGradient::kRadial;
    Write("<< /PatternType 2 /Shading << /ShadingType {} /ColorSpace /DeviceRGB /Extend [true true]\n/Coords [",
          isRadial ? 3 : 2);
    CZR_Matrix matrix;  // of a pattern; that of circles turns them into ellipses
    const GradientPoints::Circles circles =
        isRadial ? points.GetCircles() : GradientPoints::Circles{points.start, points.end};
    if (!circles.matrix.IsIdentity())
      matrix = CZR_Matrix::Multiply(m_toPoints.GetInverse(), CZR_Matrix::Multiply(circles.matrix, m_toPoints));
    for (const auto& [center, radius] :
         {std::pair(circles.start, circles.startRadius), {circles.end, circles.endRadius}}) {
      WritePoint(center);
      if (isRadial) Write("{} ", Rounded(radius * kPointsPerUnit));
    }
    Write("]\n/Function << /FunctionType 3 /Domain [0 1] /Functions [\n");
    std::vector<Rgb> colors;
    Rgb mean{};
    for (const CZR_VyrnGradientStop& stop : stops) {
      const Rgb& color = colors.emplace_back(Mix(stop.m_color, opacity * stop.m_fOpacity, ground));
      const double share = 1 / double(stops.size());
      mean = {mean.red + color.red * share, mean.green + color.green * share, mean.blue + color.blue * share};
    }
    m_grounds.push_back({&object, mean});
    for (std::size_t i = 1; i < stops.size(); ++i) Write("[{}] [{}] ramp\n", ToText(colors[i - 1]), ToText(colors[i]));
    Write("] /Bounds [\n");
    for (std::size_t i = 1; i + 1 < stops.size(); ++i) Write("{}\n", std::clamp(stops[i].m_fOffset, 0.f, 1.f));
    Write("] /Encode [{} {{0 1}} repeat] >> >> >> ", stops.size() - 1);
    const auto& m = matrix.m;
    if (matrix.IsIdentity()) {
      Write("matrix");
    } else {
      Write("[{:g} {:g} {:g} {:g} {:g} {:g}]", m[0][0], m[0][1], m[1][0], m[1][1], m[2][0], m[2][1]);
    }
    Write(" makepattern setpattern\n");
  }

  // On white.
  void WriteImage(CZR_Image image, CZR_Matrix fromUnitSquare, double opacity = 1) {
    if (image.IsEmpty() || !std::isnormal(fromUnitSquare.GetDeterminant())) return;
    fromUnitSquare.Concat(m_toPoints);
    Write("[");
    for (const double* row : fromUnitSquare.m) WritePair({row[0], row[1]});
    Write("] {} {} picture\n", image.GetWidth(), image.GetHeight());
    image.AddAlpha();
    image.Premultiply();
    Bytes line;
    for (const std::uint8_t* pixel = image.GetPixels().data(); pixel != std::to_address(image.GetPixels().end());
         pixel += 4) {
      for (int c = 0; c < 3; ++c) line.push_back(std::uint8_t(255 - std::lround((pixel[3] - pixel[c]) * opacity)));
      if (line.size() == kBytesPerLine) WriteDataLine(line);
    }
    WriteDataLine(line);
    Write("~>\n");
  }

  // Indented, so that it never begins like a comment. It is empty then.
  void WriteDataLine(Bytes& line) {
    std::array<char, kBytesPerLine / 4 * 5> text;
    Write(" {}\n", std::string_view(text.data(), std::size_t(ZR_Ascii85Encode(line, text))));
    line.clear();
  }

  static constexpr std::size_t kBytesPerLine = 60;

  const CZR_Matrix m_toPoints;
  const double m_dpi;  // of patterns
  fmt::memory_buffer m_text;
  std::optional<CZR_DoubleRect> m_box;
  struct Ground {
    const CZR_VyrnObject* object;
    Rgb color;
  };
  std::vector<Ground> m_grounds;  // what was filled
  int m_clipping = 0;             // clips whose outlines are being told; what clips those is passed over
  std::vector<ObjectPtr> m_clipOutlines;
};

bool WriteSheet(const CZR_VyrnPage& page, const ExportSheet& sheet, const CZR_Path& path,
                const CZR_VyrnExportOptions& options) {
  AtomicFile file(path);
  if (!file.IsOpen()) return false;
  EpsTarget target(sheet, options.m_dDpi);
  ZR_WalkForExport(page, sheet, options, {}, target);
  const CZR_DoubleRect box = target.GetBox();
  const double left = Rounded(box.left), low = Rounded(box.top), right = Rounded(box.right), high = Rounded(box.bottom);
  file.Write(
      fmt::format("%!PS-Adobe-3.0 EPSF-3.0\n%%Creator: Zandrel\n%%LanguageLevel: 3\n%%Pages: 1\n"
                  "%%BoundingBox: {} {} {} {}\n%%HiResBoundingBox: {} {} {} {}\n%%EndComments\n",
                  long(std::floor(left)), long(std::floor(low)), long(std::ceil(right)), long(std::ceil(high)), left,
                  low, right, high));
  file.Write(kProlog);
  file.Write(target.GetText());
  file.Write("showpage\n%%Trailer\nend\n%%EOF\n");
  return file.Commit();
}

}  // namespace

bool CZR_VyrnObjectExporterEps::Export(const CZR_VyrnPage& page, const CZR_Path& path, CZR_VyrnExportOptions& options) {
  options.m_bTiles = false;  // it is one file
  return ZR_ExportSheets(page, options,
                         [&](const ExportSheet& sheet, int) { return WriteSheet(page, sheet, path, options); });
}
