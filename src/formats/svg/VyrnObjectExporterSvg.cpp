#include "formats/svg/VyrnObjectExporterSvg.h"

#include <fmt/format.h>

#include "core/codec/Base64.h"
#include "core/color/ColorName.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "draw/VyrnGradient.h"
#include "formats/base/ExportWalk.h"
#include "formats/svg/SvgWriter.h"
#include "geometry/PageUnits.h"
#include "raster/VyrnObjectImage.h"

namespace {

using svgout::CZR_SvgWriter;

constexpr double kFixedDpi = 72;
constexpr std::string_view kOnlyPrinted = ".P2CP";  // at a name's end: SvgBuilder reads it

struct OutputUnit {
  std::string_view name;
  double perInch;
  double viewBoxFactor;  // how many user units make one; 0: as many as the resolution
};
// Programs differ in what a pixel is: the sheet's size is never given in them.
constexpr OutputUnit kOutputUnits[] = {{"in", 1, 0}, {"in", 1, 1000}, {"cm", 2.54, 1000}, {"mm", 25.4, 1000}};

// An object that is called like a clip or a gradient of the file would be taken for it.
CZR_String IdFor(const CZR_String& name) {
  const std::size_t digits = name.find_last_not_of("0123456789") + 1;
  const std::string_view kind = std::string_view(name).substr(0, digits);
  const bool isOfFile = digits < name.size() && (kind == "CLIP" || kind == "MASK" || kind == "grad");
  return isOfFile ? CZR_String(name + "_") : name;
}

CZR_String ToHex(const CZR_Color& color) { return ZR_NameColor(color.GetPacked()); }

class SvgTarget : public ExportTarget {
 public:
  SvgTarget(CZR_SvgWriter& out, const ExportSheet& sheet, const CZR_VyrnExportOptions& options, double factor)
      : m_out(out), m_sheet(sheet), m_options(options), m_factor(factor) {}

  void BeginGroup(const CZR_String& name) override { m_out.BeginGroup(IsReduced() ? CZR_String() : IdFor(name)); }
  void EndGroup() override { m_out.EndGroup(); }

  void BeginClipping(ClipMode how, const CZR_VyrnObject& group) override {
    m_inClipPath = how == ClipMode::Path;
    m_out.BeginGroup("");
    m_clipIds.push_back(m_inClipPath ? fmt::format("CLIP{}", ++m_clips) : fmt::format("MASK{}", ++m_masks));
    m_out.Write("<defs>\n<", m_inClipPath ? "clipPath" : "mask", " id=\"", m_clipIds.back(), "\"");
    if (!m_inClipPath) WriteMaskArea(ZR_GetPaintedBox(*group.GetChildren().back()));
    m_out.Write(">\n");
  }

  void BeginClipped(ClipMode how) override {
    const bool clips = how == ClipMode::Path;
    m_out.Write(clips ? "</clipPath>" : "</mask>", "\n</defs>\n");
    m_out.BeginGroup("", fmt::format(" {}=\"url(#{})\"", clips ? "clip-path" : "mask", m_clipIds.back()));
    m_clipIds.pop_back();
    m_inClipPath = false;
  }

  void EndClipped() override {
    m_out.EndGroup();
    m_out.EndGroup();
  }

  void AddShape(const ExportShape& shape) override {
    const bool clipsEvenOdd = shape.paths.size() > 1 && !ZR_FillsByWinding(shape.object, RenderFlags::All);
    if (m_inClipPath) return WritePath(shape, "#000000", clipsEvenOdd ? "evenodd" : "nonzero");
    const bool isPatterned = shape.GetFillType() == FillType::Pattern && !IsReduced();
    if (isPatterned) WritePattern(shape);
    if (!isPatterned || shape.HasStroke()) WritePath(shape, isPatterned ? "none" : PrepareFill(shape));
  }

  void AddImage(const CZR_VyrnObjectImage& image) override {
    CZR_Matrix matrix = image.GetImageMatrix();
    matrix.Translate(-m_sheet.area.left, -m_sheet.area.top);
    matrix.Scale(m_factor, m_factor);
    m_out.Write("<image");
    WriteImageBox({}, {double(image.GetPicture()->GetWidth()), double(image.GetPicture()->GetHeight())});
    WriteMatrix("transform", matrix);
    if (const double alpha = image.GetOwn(Attributes::FillAlpha); alpha != 1) m_out.WriteAttribute("opacity", alpha);
    EndImage(image.GetStoredBytes());
  }

 private:
  bool IsReduced() const { return m_options.m_bFixedOutput; }
  Point Place(Point at) const { return Point{at.x - m_sheet.area.left, at.y - m_sheet.area.top} * m_factor; }
  void WriteMatrix(std::string_view name, const CZR_Matrix& matrix) {
    const auto& m = matrix.m;
    m_out.WriteAttribute(name, "matrix(", m[0][0], ",", m[0][1], ",", m[1][0], ",", m[1][1], ",", m[2][0], ",", m[2][1],
                         ")");
  }
  void WritePlace(std::string_view x, std::string_view y, Point at) {
    m_out.WriteAttribute(x, Place(at).x);
    m_out.WriteAttribute(y, Place(at).y);
  }

  // By default, a mask ends a little beyond the box of its outlines, and would cut wide lines off.
  void WriteMaskArea(const CZR_DoubleRect& units) {
    m_out.Write(" maskUnits=\"userSpaceOnUse\"");
    WritePlace("x", "y", {units.left, units.top});
    m_out.WriteAttribute("width", units.Width() * m_factor);
    m_out.WriteAttribute("height", units.Height() * m_factor);
  }

  // Gives the value of the property "fill". A gradient is written here, as it must be defined before.
  std::string PrepareFill(const ExportShape& shape) {
    switch (shape.GetFillType()) {
      case FillType::Color:
        return ToHex(shape.object.GetOwn(Attributes::FillColor));
      case FillType::Pattern:
        return "#000000";
      case FillType::Gradient: {
        const CZR_VyrnGradient& gradient = *shape.object.GetOwn(Attributes::Gradient);
        if (IsReduced()) return ToHex(gradient.GetStops().empty() ? CZR_Color() : gradient.GetStops()[0].m_color);
        WriteGradient(gradient);
        return fmt::format("url(#grad{})", m_gradients);
      }
      default:
        return IsReduced() && !m_sheet.isTile && !shape.isDashed ? "#FFFFFF" : "none";
    }
  }

  void WriteGradient(const CZR_VyrnGradient& gradient) {
    const GradientPoints& points = gradient.m_displayed;
    const bool isLinear = gradient.m_nType == CZR_VyrnGradient::kLinear;
    const std::string_view element = isLinear ? "linearGradient" : "radialGradient";
    m_out.Write("<", element, " id=\"grad", ++m_gradients, "\" gradientUnits=\"userSpaceOnUse\"");
    double inner = 0;
    if (isLinear) {
      WritePlace("x1", "y1", points.start);
      WritePlace("x2", "y2", points.end);
    } else {
      inner = WriteCircles(points);
    }
    m_out.Write(">");
    for (const CZR_VyrnGradientStop& stop : gradient.GetStops()) {
      const ZR_RGBA rgb(stop.m_color.GetPacked());
      m_out.Write("<stop offset=\"", inner + (1 - inner) * stop.m_fOffset,
                  "\" style=\"stop-color:", fmt::format("rgb({},{},{})", rgb.red, rgb.green, rgb.blue),
                  ";stop-opacity:", double(stop.m_fOpacity), "\" />");
    }
    m_out.Write("</", element, ">");
  }

  // Writes where a radial gradient lies. An ellipse is a circle with a matrix, which then also leads to user units.
  // Gives the share of the radius where the ramp starts: SVG's ramps start in the focus, so the stops are moved
  // outward.
  double WriteCircles(const GradientPoints& points) {
    auto [start, end, startRadius, endRadius, matrix] = points.GetCircles();
    const bool isEllipse = !matrix.IsIdentity();
    if (isEllipse) {
      matrix.Translate(-m_sheet.area.left, -m_sheet.area.top);
      matrix.Scale(m_factor, m_factor);
      WriteMatrix("gradientTransform", matrix);
    }
    const auto write = [&](std::string_view x, std::string_view y, Point at) {
      if (!isEllipse) return WritePlace(x, y, at);
      m_out.WriteAttribute(x, at.x);
      m_out.WriteAttribute(y, at.y);
    };
    write("cx", "cy", end);
    m_out.WriteAttribute("r", endRadius * (isEllipse ? 1 : m_factor));
    if (start != end) write("fx", "fy", start);
    return startRadius < endRadius ? startRadius / endRadius : 0;
  }

  void WritePattern(const ExportShape& shape) {
    m_out.Write("<clipPath id=\"CLIP", ++m_clips, "\">\n");
    WritePath(shape, "#000000", ZR_FillsByWinding(shape.object, RenderFlags::All) ? "nonzero" : "evenodd");
    m_out.Write("</clipPath>\n<image clip-path=\"url(#CLIP", m_clips, ")\"");
    const CZR_DoubleRect& box = shape.object.GetBounds();
    WriteImageBox(Place({box.left, box.top}), Point{box.Width(), box.Height()} * m_factor);
    EndImage(ZR_RenderPatternFill(shape.object, m_options.m_dDpi).EncodePng());
  }

  void WriteImageBox(Point at, Point size) {
    m_out.Write(" x=\"", at.x, "\" y=\"", at.y, "\" width=\"", size.x, "\" height=\"", size.y,
                "\" preserveAspectRatio=\"none\"");
  }

  void EndImage(const std::optional<Bytes>& file) {
    m_out.Write(" xlink:href=\"");
    if (file) {
      const std::string_view bytes = ZR_AsText(*file);
      m_out.Write("data:image/", bytes.starts_with("\xFF\xD8") ? "jpeg" : "png", ";base64,", ZR_Base64Encode(bytes));
    }
    m_out.Write("\"/>\n");
  }

  // `clipRule` is "nonzero" for plain outlines in a clip: some programs join all outlines of a clip to one path, and by
  // "evenodd" there would be holes where they overlap.
  void WritePath(const ExportShape& shape, std::string_view fill, std::string_view clipRule = {}) {
    m_out.Write("<path");
    CZR_String name = shape.object.GetOwn(Attributes::Name);
    if (!m_inClipPath && shape.object.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutPrint)
      name += kOnlyPrinted;
    if (!IsReduced() && !name.empty()) m_out.WriteAttribute("id", CZR_SvgWriter::Escaped(IdFor(name)));
    WriteStyle(shape, fill, clipRule);
    m_out.Write(" d=\"");
    for (const CutPath& each : shape.paths) WriteCommands(*each.path);
    m_out.Write("\"/>\n");
  }

  void WriteStyle(const ExportShape& shape, std::string_view fill, std::string_view clipRule) {
    const CZR_VyrnObject& object = shape.object;
    const auto writeOpacity = [&](std::string_view name, const Attribute<double>& alpha) {
      if (object.GetOwn(alpha) != 1) m_out.Write(name, object.GetOwn(alpha), ";");
    };
    // In a clip only clip-rule counts, and fill-rule has always been "evenodd".
    const bool winds = ZR_FillsByWinding(object, RenderFlags::All) && clipRule.empty();
    m_out.Write(" style=\"fill-rule:", winds ? "nonzero;" : "evenodd;");
    if (!clipRule.empty()) m_out.Write("clip-rule:", clipRule, ";");
    m_out.Write("fill:", fill, ";");
    writeOpacity("fill-opacity:", Attributes::FillAlpha);
    m_out.Write("stroke:", shape.HasStroke() ? ToHex(object.GetStrokeColor().value) : "none", ";");
    writeOpacity("stroke-opacity:", Attributes::StrokeAlpha);
    if (shape.HasStroke() && !IsReduced()) {  // programs that read the reduced form cut along lines of any width
      m_out.Write("stroke-width:", object.GetOwn(Attributes::StrokeWidth) * m_factor, ";");
      WriteEnds(object);
    }
    for (std::size_t i = 0; i < shape.dashes.size(); ++i) {
      m_out.Write(i == 0 ? "stroke-dasharray:" : ",", shape.dashes[i] * m_factor);
    }
    m_out.Write(shape.dashes.empty() ? "\"" : ";\"");
  }

  // Writes caps and joins that are not SVG's defaults.
  void WriteEnds(const CZR_VyrnObject& object) {
    const StrokeCap cap = object.GetOwn(Attributes::StrokeCap);
    const StrokeJoin join = object.GetOwn(Attributes::StrokeJoin);
    const double limit = std::max(1.0, object.GetOwn(Attributes::StrokeMiter));
    if (cap == StrokeCap::Round || cap == StrokeCap::Square)
      m_out.Write("stroke-linecap:", cap == StrokeCap::Round ? "round;" : "square;");
    if (join == StrokeJoin::Round || join == StrokeJoin::Bevel)
      m_out.Write("stroke-linejoin:", join == StrokeJoin::Round ? "round;" : "bevel;");
    if (join == StrokeJoin::Miter && limit != 4) m_out.Write("stroke-miterlimit:", limit, ";");
  }

  // A sub-path begins with the first segment that leaves its start.
  void WriteCommands(const CZR_VyrnPath& path) {
    const auto write = [this](std::string_view command, const auto*... nodes) {
      m_out.Write(command);
      (m_out.Write(Place(nodes->position).x, " ", Place(nodes->position).y, " "), ...);
    };
    bool hasBegun = false;
    for (const PathSegment& segment : path.GetSegments()) {
      if (!hasBegun && !segment.IsCurve() && segment.start->position == segment.end->position) continue;
      if (!std::exchange(hasBegun, true)) write("M ", segment.start);
      if (segment.IsCurve()) {
        write("C ", segment.control1, segment.control2, segment.end);
      } else {
        write("L ", segment.end);
      }
    }
    if (hasBegun && path.IsClosed()) m_out.Write("z");
  }

  CZR_SvgWriter& m_out;
  const ExportSheet& m_sheet;
  const CZR_VyrnExportOptions& m_options;
  const double m_factor;  // user units in one of the page's
  long m_gradients = 0, m_clips = 0, m_masks = 0;
  std::vector<std::string> m_clipIds;  // being defined
  bool m_inClipPath = false;
};

WriteResult WriteSheet(const CZR_VyrnPage& page, const ExportSheet& sheet, const CZR_Path& path,
                       const CZR_VyrnExportOptions& options) {
  CZR_SvgWriter writer(path);
  if (!writer.IsOpen()) return writer.Close();
  const bool isFull = !options.m_bFixedOutput;
  // The reduced form names no unit, and is read as pixels.
  const OutputUnit& unit = kOutputUnits[std::size_t(isFull ? options.m_nUnit : ExportUnit::Pixel)];
  const double factor = unit.viewBoxFactor > 0 ? unit.viewBoxFactor : options.m_dDpi;
  writer.WriteHeader({sheet.GetInches() * unit.perInch, unit.name, factor, !isFull, long(options.m_dDpi)});
  SvgTarget target(writer, sheet, options, unit.perInch * factor / kUnitsPerInch);
  ZR_WalkForExport(page, sheet, options, {.dashes = isFull, .images = isFull, .clipping = isFull}, target);
  return writer.Close();
}

}  // namespace

WriteResult CZR_VyrnObjectExporterSvg::Export(const CZR_VyrnPage& page, const CZR_Path& path,
                                              CZR_VyrnExportOptions& options) {
  if (options.m_bFixedOutput || !(options.m_dDpi > 0)) options.m_dDpi = kFixedDpi;
  return ZR_ExportSheets(page, options, [&](const ExportSheet& sheet, int number) {
    const CZR_Path tile(ZR_FormatText("%s_T%02d.svg", path.GetPath(), number));
    return WriteSheet(page, sheet, number == 1 ? path : tile, options);
  });
}
