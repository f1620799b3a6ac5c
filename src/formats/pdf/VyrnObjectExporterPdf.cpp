#include "formats/pdf/VyrnObjectExporterPdf.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "document/objects/ObjectOutput.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "draw/Image.h"
#include "draw/VyrnGradient.h"
#include "formats/base/ExportWalk.h"
#include "formats/pdf/PdfExportContext.h"
#include "geometry/PageUnits.h"
#include "output/CutLines.h"
#include "raster/VyrnObjectImage.h"

namespace {

constexpr double kPointsPerInch = 72;

// The end of operators that fill or clip: "*" for the even-odd rule.
std::string_view StarOf(const CZR_VyrnObject& object) { return ZR_FillsByWinding(object, RenderFlags::All) ? "" : "*"; }

// Writes the page, in its own units.
class PdfTarget : public ExportTarget {
 public:
  PdfTarget(CZR_PdfExportContext& out, const CZR_VyrnPage& page, const ExportSheet& sheet,
            const CZR_VyrnExportOptions& options)
      : m_out(out), m_area(sheet.area), m_options(options) {
    // A matrix from page units to points, which turns y upward.
    m_out.Write(kPointsPerUnit, "0 0", -kPointsPerUnit, Point{-m_area.left, m_area.bottom} * kPointsPerUnit, "cm");
    if (options.m_bCutContour) m_cutLines.emplace(page, options.m_bSelectionOnly);
  }

  void BeginGroup(const CZR_String&) override {}
  void EndGroup() override {}

  // By this, readers know that registration marks are no part of the drawing.
  void BeginMarks() override {
    m_areMarks = true;
    m_out.Write("/Artifact << /Type /Page >> BDC\n");
  }
  void EndMarks() override { m_out.Write("EMC\n"); }

  void BeginClipping(ClipMode how, const CZR_VyrnObject&) override {
    m_inClipPath = how == ClipMode::Path;
    if (!m_inClipPath) BeginForm();
  }

  // A single outline becomes a clipping path, all else a mask.
  void BeginClipped(ClipMode how) override {
    m_inClipPath = false;
    const std::vector<ObjectPtr> outlines = std::exchange(m_clipOutlines, {});
    m_isMasked.push_back(how == ClipMode::Mask || outlines.size() != 1);
    if (!m_isMasked.back()) {
      m_out.Write("q");
      WriteOutline(*outlines[0]);
      return m_out.Write(fmt::format("W{} n", StarOf(*outlines[0])));
    }
    if (how == ClipMode::Path) {  // a clipping path cannot unite shapes
      BeginForm();
      m_out.Write("1 g");  // white, which shows what it masks
      for (const ObjectPtr& outline : outlines) {
        outline->GetPathList().RecomputeBounds();
        Include(outline->GetPathList().GetCurveBounds());
        WriteOutline(*outline);
        m_out.Write(fmt::format("f{}", StarOf(*outline)));
      }
    }
    BeginMasked();
  }

  void EndClipped() override {
    if (m_isMasked.back())
      EndMasked();
    else
      m_out.Write("Q");
    m_isMasked.pop_back();
  }

  void AddShape(const ExportShape& shape) override {
    if (m_inClipPath) return KeepClipOutline(shape);
    const CZR_VyrnObject& object = shape.object;
    if (!Include(ZR_GetPaintedBox(object))) return;
    const bool isOnlyCut = object.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut;
    // The spot colour by which a print shop's cutter knows its lines; empty: the shape is not cut there.
    const std::string_view ink = m_cutLines && !m_areMarks ? m_cutLines->GetInk(object) : std::string_view();
    // The simpler form has always filled all shapes, also those that are only lines, and printed weeding lines.
    const bool fillsAll = m_options.m_bFixedOutput && !shape.isDashed;
    const FillType fill = fillsAll ? FillType::Color : shape.GetFillType();
    const bool isWeeding = ZR_IsWeeding(object) && !m_options.m_bFixedOutput;
    // If there are marks, the page is printed and then cut: lines that are only to be cut would show at the edges.
    const bool isPrinted =
        ink.empty() ? !isOnlyCut || m_options.m_regMarks.empty() : !isOnlyCut && fill != FillType::None;
    if (isPrinted && !isWeeding) Paint(shape, fill);
    if (ink.empty()) return;
    // The cut line is drawn in the ink, with a full tint.
    m_out.Write("q", NeedInk(ink), "CS 1 SCN", object.GetOwn(Attributes::StrokeWidth), "w");
    WriteEnds(object);
    if (!shape.dashes.empty()) m_out.Write(shape.dashes, "0 d");
    WriteOutline(shape);
    m_out.Write("S Q\n");
  }

  void AddImage(const CZR_VyrnObjectImage& image) override {
    if (image.IsMissing() || !Include(image.GetBounds())) return;
    const Picture& picture = *image.GetPicture();
    m_out.Write("q");
    SetOpacity(image);
    PlaceImage(m_out.AddImage(picture), {0, 0, double(picture.GetWidth()), double(picture.GetHeight())},
               image.GetImageMatrix());
    m_out.Write("Q\n");
  }

 private:
  void Paint(const ExportShape& shape, FillType fill) {
    const CZR_VyrnObject& object = shape.object;
    if (fill == FillType::Gradient) FillWithGradient(shape);
    if (fill == FillType::Pattern) FillWithPattern(shape);
    const bool fills = fill == FillType::Color, strokes = shape.HasStroke();
    if (!fills && !strokes) return;
    m_out.Write("q");
    SetOpacity(object);
    if (fills) m_out.Write(object.GetOwn(Attributes::FillColor), "rg");
    if (strokes) {
      m_out.Write(object.GetStrokeColor().value, "RG", object.GetOwn(Attributes::StrokeWidth), "w");
      WriteEnds(object);
      if (!shape.dashes.empty()) m_out.Write(shape.dashes, "0 d");
    }
    WriteOutline(shape);
    m_out.Write(fills ? fmt::format("{}{}", strokes ? "B" : "f", StarOf(object)) : "S", "Q\n");
  }

  // A form's box is no larger than what is painted in it, as viewers need time and memory for all of its area.
  void BeginForm() {
    m_out.BeginForm();
    m_painted.emplace_back();
  }
  CZR_DoubleRect TakeBox() {
    const CZR_DoubleRect box = m_painted.back().value_or(CZR_DoubleRect{});
    m_painted.pop_back();
    return OnSheet(box);
  }
  CZR_DoubleRect OnSheet(const CZR_DoubleRect& box) const {
    return {std::max(box.left, m_area.left), std::max(box.top, m_area.top), std::min(box.right, m_area.right),
            std::min(box.bottom, m_area.bottom)};
  }
  // Adds the box to what is painted in all open forms. False: it lies off the sheet.
  bool Include(const CZR_DoubleRect& box) {
    if (!m_area.Overlaps(box)) return false;
    for (std::optional<CZR_DoubleRect>& painted : m_painted) {
      if (!painted) painted = box;
      painted->Include(box);
    }
    return true;
  }

  // Ends the form that is the mask, and begins one for what it masks: else a mask in there would replace this one.
  void BeginMasked() {
    const std::string mask = m_out.EndMask(TakeBox());
    m_out.Write("q", mask, "gs");
    BeginForm();
  }
  void EndMasked() {
    const std::string group = m_out.EndGroup(TakeBox());
    m_out.Write(group, "Do Q\n");
  }

  void KeepClipOutline(const ExportShape& shape) {
    CZR_VyrnObject& kept = *m_clipOutlines.emplace_back(std::make_unique<CZR_VyrnObjectShape>());
    for (const CutPath& each : shape.paths) kept.GetPathList().AddPathCopy(*each.path, PathCopy::ResetOriginals);
    ZR_CopyFillingTo(shape.object, kept, RenderFlags::All);
  }

  const std::string& NeedInk(std::string_view name) {
    const auto [ink, isNew] = m_inks.try_emplace(name);
    if (isNew) ink->second = m_out.AddSpotColor(name, name == "CutContour" ? Cmyk{0, 1, 0, 0} : Cmyk{1, 0, 0, 0});
    return ink->second;
  }

  // Writes caps and joins that differ from those with which a page begins.
  void WriteEnds(const CZR_VyrnObject& object) {
    const StrokeCap cap = object.GetOwn(Attributes::StrokeCap);
    const StrokeJoin join = object.GetOwn(Attributes::StrokeJoin);
    const double limit = std::max(1.0, object.GetOwn(Attributes::StrokeMiter));
    if (cap == StrokeCap::Round || cap == StrokeCap::Square) m_out.Write(double(cap), "J");
    if (join == StrokeJoin::Round || join == StrokeJoin::Bevel) m_out.Write(double(join), "j");
    constexpr double kUsualLimit = 10;
    if (join == StrokeJoin::Miter && limit != kUsualLimit) m_out.Write(limit, "M");
  }

  void SetOpacity(const CZR_VyrnObject& object) {
    const double stroke = object.GetOwn(Attributes::StrokeAlpha), fill = object.GetOwn(Attributes::FillAlpha);
    if (stroke < 1 || fill < 1) m_out.Write(m_out.AddOpacity(stroke, fill), "gs");
  }

  // Coordinates count from the shape's own corner, so that thousands of equal shapes share one gradient and one mask.
  void FillWithGradient(const ExportShape& shape) {
    using enum CZR_PdfExportContext::Ramp;
    const CZR_DoubleRect box = ZR_GetPaintedBox(shape.object), seen = OnSheet(box);
    const Point corner{box.left, box.top};
    CZR_VyrnGradient gradient = *shape.object.GetOwn(Attributes::Gradient);
    gradient.m_displayed = gradient.m_displayed.Mapped(CZR_Matrix::Translation(-corner.x, -corner.y));
    const std::string colors = m_out.AddShading(gradient, Colors);
    if (colors.empty()) return;
    BeginFill(shape);
    m_out.Write("1 0 0 1", corner, "cm");
    if (std::ranges::any_of(gradient.GetStops(), [](const auto& stop) { return stop.m_fOpacity < 1; })) {
      m_out.BeginForm();
      EnterCircles(gradient);
      m_out.Write(m_out.AddShading(gradient, Opacities), "sh");
      m_out.Write(
          m_out.EndMask({seen.left - corner.x, seen.top - corner.y, seen.right - corner.x, seen.bottom - corner.y}),
          "gs");
    }
    SetOpacity(shape.object);
    EnterCircles(gradient);
    m_out.Write(colors, "sh Q\n");
  }

  void EnterCircles(const CZR_VyrnGradient& gradient) {
    const CZR_Matrix matrix = gradient.m_displayed.GetCircles().matrix;
    if (gradient.m_nType == CZR_VyrnGradient::kRadial && !matrix.IsIdentity()) m_out.Write(matrix, "cm");
  }

  void FillWithPattern(const ExportShape& shape) {
    BeginFill(shape);
    PlaceImage(m_out.AddImage(ZR_RenderPatternFill(shape.object, m_options.m_dDpi)), shape.object.GetBounds(), {});
    m_out.Write("Q\n");
  }

  void BeginFill(const ExportShape& shape) {
    m_out.Write("q");
    WriteOutline(shape);
    m_out.Write(fmt::format("W{} n", StarOf(shape.object)));
  }

  void PlaceImage(const std::string& name, const CZR_DoubleRect& box, const CZR_Matrix& toPage) {
    const CZR_Matrix toBox = CZR_Matrix::Affine(box.Width(), 0, 0, -box.Height(), box.left, box.bottom);
    if (!name.empty()) m_out.Write(CZR_Matrix::Multiply(toBox, toPage), "cm", name, "Do");
  }

  void WriteOutline(const ExportShape& shape) {
    for (const CutPath& each : shape.paths) WritePath(*each.path);
  }
  void WriteOutline(const CZR_VyrnObject& object) {
    for (const auto& path : object.GetPathList().GetPaths()) WritePath(*path);
  }

  void WritePath(const CZR_VyrnPath& path) {
    bool hasBegun = false;
    for (const PathSegment& segment : path.GetSegments()) {
      if (!std::exchange(hasBegun, true)) m_out.Write(segment.start->position, "m");
      if (segment.IsCurve()) m_out.Write(segment.control1->position, segment.control2->position);
      m_out.Write(segment.end->position, segment.IsCurve() ? "c" : "l");
    }
    if (!hasBegun) m_out.Write("0 0 m");  // nothing may be painted without a path
    if (hasBegun && path.IsClosed()) m_out.Write("h");
  }

  CZR_PdfExportContext& m_out;
  const CZR_DoubleRect m_area;
  const CZR_VyrnExportOptions& m_options;
  std::optional<CutLines> m_cutLines;
  std::map<std::string_view, std::string> m_inks;  // the page's names for the inks
  bool m_inClipPath = false, m_areMarks = false;
  std::vector<ObjectPtr> m_clipOutlines;
  std::vector<bool> m_isMasked;                          // or clipped, for each of the groups that are open
  std::vector<std::optional<CZR_DoubleRect>> m_painted;  // in each form that is open
};

WriteResult WriteSheet(const CZR_VyrnPage& page, const ExportSheet& sheet, const CZR_Path& path,
                       const CZR_VyrnExportOptions& options) {
  CZR_PdfExportContext context(path);
  if (!context.IsOpen()) return context.EndDocument({});
  PdfTarget target(context, page, sheet, options);
  const bool isFull = !options.m_bFixedOutput;
  ZR_WalkForExport(page, sheet, options, {.dashes = isFull, .images = isFull}, target);
  return context.EndDocument(sheet.GetInches() * kPointsPerInch);
}

}  // namespace

WriteResult CZR_VyrnObjectExporterPdf::Export(const CZR_VyrnPage& page, const CZR_Path& path,
                                              CZR_VyrnExportOptions& options) {
  return ZR_ExportSheets(page, options, [&](const ExportSheet& sheet, int number) {
    const CZR_Path tile(ZR_FormatText("%s_T%02d.pdf", CZR_Path(path).SetExtension("").GetPath(), number));
    return WriteSheet(page, sheet, number == 1 ? path : tile, options);
  });
}
