#include "formats/postscript/VyrnObjectExporterEps.h"

#include <fmt/format.h>

#include "core/codec/Ascii85.h"
#include "core/files/AtomicFile.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectShape.h"
#include "draw/DrawContext.h"
#include "draw/VyrnGradient.h"
#include "formats/base/ExportWalk.h"
#include "formats/postscript/Filters.h"
#include "formats/postscript/FlatScene.h"
#include "geometry/PageUnits.h"
#include "pathops/Booleans.h"
#include "pathops/Offset.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/JpegSamples.h"

namespace {

// What the file defines for its own use: short names of operators; `pen` sets a line's look, `ramp` makes the part of a
// gradient between two colours, and `picture` paints the data that follow it.
constexpr std::string_view kProlog = R"(%%BeginProlog
20 dict begin
/m {moveto} bind def /l {lineto} bind def /c {curveto} bind def /h {closepath} bind def
/pen {setdash setmiterlimit setlinejoin setlinecap setlinewidth} bind def
/ramp {/C1 exch def /C0 exch def << /FunctionType 2 /Domain [0 1] /N 1 /C0 C0 /C1 C1 >>} bind def
/picture {
  /Packing exch def /N exch def /H exch def /W exch def /Smooth exch def
  /text currentfile /ASCII85Decode filter def /data text Packing filter def
  gsave concat N 1 eq {/DeviceGray} {/DeviceRGB} ifelse setcolorspace
  << /ImageType 1 /Width W /Height H /BitsPerComponent 8 /Decode [N {0 1} repeat] /ImageMatrix [W 0 0 H 0 0]
     /DataSource data /Interpolate Smooth >> image
  data flushfile text flushfile grestore
} bind def
%%EndProlog
%%Page: 1 1
)";

double Rounded(double number) { return std::round(number * 1e4) / 1e4 + 0.0; }

// The colour as it is with a byte for each channel.
Rgb ToRgb(const CZR_Color& color) { return CZR_Color(color.GetPacked()).GetRGB(); }

// Rounded up, for readers that cut it down to a byte.
std::string ToText(const Rgb& color) {
  const auto share = [](double level) { return std::min(std::ceil(level * 1e4 - 1e-6) / 1e4 + 0.0, 1.0); };
  return fmt::format("{} {} {}", share(color.red), share(color.green), share(color.blue));
}

// How far its line may reach beyond a sub-path, in half widths.
double GetReach(const CZR_VyrnObject& object) {
  const bool isPointed = object.GetOwn(Attributes::StrokeJoin) == StrokeJoin::Miter;
  const bool isSquare = object.GetOwn(Attributes::StrokeCap) == StrokeCap::Square;
  return std::max(isSquare ? std::numbers::sqrt2 : 1, isPointed ? object.GetOwn(Attributes::StrokeMiter) : 1);
}

// The stops in their order, with one at either end.
std::vector<CZR_VyrnGradientStop> ListStops(const CZR_VyrnGradient& gradient) {
  std::vector<CZR_VyrnGradientStop> stops = gradient.GetStops();
  if (stops.empty()) stops.emplace_back();
  std::ranges::stable_sort(stops, {}, &CZR_VyrnGradientStop::m_fOffset);
  if (stops.front().m_fOffset > 0) stops.insert(stops.begin(), {0, stops.front().m_color});
  if (stops.back().m_fOffset < 1 || stops.size() == 1) stops.push_back({1, stops.back().m_color});
  return stops;
}

class EpsTarget : public ExportTarget {
 public:
  EpsTarget(const ExportSheet& sheet, double dpi)
      : m_toPoints(CZR_Matrix::Affine(kPointsPerUnit, 0, 0, -kPointsPerUnit, -sheet.area.left * kPointsPerUnit,
                                      sheet.area.bottom * kPointsPerUnit)),
        m_dpi(dpi) {}

  void BeginGroup(const CZR_String&) override {}
  void EndGroup() override {}

  // EPS has no masks, so what is masked is clipped by the outlines of the mask. If the mask is not wholly white,
  // EndClipped paints a picture of the result over that.
  void BeginClipping(ClipMode how, const CZR_VyrnObject& group) override {
    if (m_clipping++ > 0) return;
    Write("gsave\n");
    m_clips.push_back({group, how == ClipMode::Mask, m_scene.GetCount()});
  }
  void BeginClipped(ClipMode) override {
    if (--m_clipping > 0) return;
    std::vector<CZR_VyrnObject*> outlines;
    for (const ObjectPtr& outline : m_clipOutlines) outlines.push_back(outline.get());
    if (ObjectPtr united = outlines.size() > 1 ? ZR_Unite(outlines, false) : nullptr) {
      m_clipOutlines.clear();
      m_clipOutlines.push_back(std::move(united));
    }
    m_scene.EnterClip(m_clipOutlines);
    for (const ObjectPtr& outline : m_clipOutlines) {
      for (const auto& path : outline->GetPathList().GetPaths()) WritePath(*path);
    }
    m_clipOutlines.clear();
    Write("eoclip newpath\n");
  }
  void EndClipped() override {
    if (m_clipping > 0) return;
    const IntPolygons inside = m_scene.LeaveClip();
    Write("grestore\n");
    if (m_clips.back().isSoft) PaintMasked(m_clips.back(), inside);
    m_clips.pop_back();
  }

  void AddShape(const ExportShape& shape) override {
    if (m_clipping == 1) KeepClipArea(shape);
    if (m_clipping > 0) return NoteSoftness(shape);
    const FillType fill = shape.GetFillType();
    if (fill == FillType::Pattern) {
      FillWithPattern(shape);
    } else if (fill != FillType::None) {
      Fill(shape);
    }
    if (shape.HasStroke()) Stroke(shape);
  }

  void AddImage(const CZR_VyrnObjectImage& image) override {
    const std::array outline{CutPath{image.GetPathList().GetPath(0)}};
    if (m_clipping == 1) KeepClipOutline(outline);
    if (m_clipping > 0) m_clips.back().isSoft = m_clips.back().isMask;
    if (m_clipping > 0 || image.IsMissing()) return;
    const Picture& picture = *image.GetPicture();
    const CZR_Matrix toPixels = CZR_Matrix::Scaling(double(picture.GetWidth()), double(picture.GetHeight()));
    const CZR_Matrix toUnits = CZR_Matrix::Multiply(toPixels, image.GetImageMatrix());
    const FlatLayer layer{.picture = &image, .opacity = image.GetOwn(Attributes::FillAlpha)};
    Include(image.GetBounds(), 0);
    if (!IsSeen(toUnits)) return;
    if (layer.opacity >= 1 && WritePhotograph(picture, toUnits)) return m_scene.Add({outline, false}, layer);
    if (std::optional<CZR_Image> pixels = picture.Decode())
      PaintImage(std::move(*pixels), toUnits, {outline, false}, layer);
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

  void WritePaths(const ExportShape& shape) {
    for (const CutPath& each : shape.paths) WritePath(*each.path);
  }

  void KeepClipOutline(std::span<const CutPath> paths) {
    CZR_VyrnPathList& kept = m_clipOutlines.emplace_back(std::make_unique<CZR_VyrnObjectShape>())->GetPathList();
    for (const CutPath& each : paths) kept.AddPathCopy(*each.path, PathCopy::ResetOriginals);
    kept.CloseAllPaths();
  }

  // Adds a shape to the clip. A mask also shows what its lines cover, and without a fill only that.
  void KeepClipArea(const ExportShape& shape) {
    const bool isMask = m_clips.back().isMask;
    if (!isMask || shape.GetFillType() != FillType::None) KeepClipOutline(shape.paths);
    if (!isMask || !shape.HasStroke()) return;
    const IntFigure line{FlatScene::GetArea(FlatScene::Outline(shape))};
    if (ObjectPtr area = ClipperBridge::NewShape(line, false, {})) m_clipOutlines.push_back(std::move(area));
  }

  struct Clip {
    const CZR_VyrnObject& group;
    bool isMask;
    std::size_t before;  // how many areas the scene had before the group
    bool isSoft = false;
  };

  // Notes masks that are not wholly white: they would let colours through only in part.
  void NoteSoftness(const ExportShape& shape) {
    const CZR_VyrnObject& object = shape.object;
    const bool isWhite = shape.GetFillType() == FillType::Color && object.GetOwn(Attributes::FillAlpha) >= 1 &&
                         object.GetOwn(Attributes::FillColor).IsWhite();
    const bool hasWhiteLine = object.GetOwn(Attributes::StrokeAlpha) >= 1 && object.GetStrokeColor().value.IsWhite();
    const bool showsAll = (isWhite || shape.GetFillType() == FillType::None) && (hasWhiteLine || !shape.HasStroke());
    m_clips.back().isSoft |= m_clips.back().isMask && !showsAll;
  }

  // The picture is painted a little beyond the mask's edge, or a rim would be left of what is below it.
  void PaintMasked(const Clip& clip, const IntPolygons& inside) {
    constexpr double kDpi = 300, kFewest = 64, kMost = 1024;  // pixels a side
    m_scene.ReturnTo(clip.before);
    const auto grown = ClipperBridge::Grow({inside}, {1.5 * kClipperScale, OffsetJoin::Round});
    ObjectPtr outline = grown ? ClipperBridge::NewShape(*grown, false, {}) : nullptr;
    if (!outline) return;
    std::vector<CutPath> paths;
    outline->GetPathList().AddPathsTo(paths, false);
    m_keptOutlines.push_back(std::move(outline));
    const std::vector<FlatScene::Piece> pieces = m_scene.AddTranslucent({paths, false}, {.picture = &clip.group});
    Write("gsave ");
    WritePolygons(grown->closed);
    Write("eoclip newpath\n");
    WriteDrawn(pieces, FlatScene::GetBox(pieces[0].area), kDpi, kFewest, kMost);
    Write("grestore newpath\n");
  }

  static std::string_view GetRule(const CZR_VyrnObject& object) {
    return ZR_FillsByWinding(object, RenderFlags::All) ? "" : "eo";
  }
  static FlatScene::Outline GetArea(const ExportShape& shape) {
    return {shape.paths, ZR_FillsByWinding(shape.object, RenderFlags::All)};
  }

  void Fill(const ExportShape& shape) {
    const CZR_VyrnObject& object = shape.object;
    FlatLayer layer{.color = ToRgb(object.GetOwn(Attributes::FillColor)),
                    .opacity = object.GetOwn(Attributes::FillAlpha)};
    if (shape.GetFillType() == FillType::Gradient) layer.gradient = object.GetOwn(Attributes::Gradient);
    Paint(shape, GetArea(shape), layer, 0, fmt::format("{}fill", GetRule(object)));
  }

  void FillWithPattern(const ExportShape& shape) {
    Include(shape.object.GetBounds(), 0);
    WritePaths(shape);
    Write("gsave {}clip newpath\n", GetRule(shape.object));
    const CZR_DoubleRect& box = shape.object.GetBounds();
    PaintImage(ZR_RenderPatternFill(shape.object, m_dpi),
               CZR_Matrix::Affine(box.Width(), 0, 0, box.Height(), box.left, box.top), GetArea(shape),
               {.picture = &shape.object});
    Write("grestore newpath\n");
  }

  void Stroke(const ExportShape& shape) {
    const CZR_VyrnObject& object = shape.object;
    const double width = object.GetOwn(Attributes::StrokeWidth);
    std::string how = fmt::format("{} {} {} {} [", Rounded(width * kPointsPerUnit),
                                  std::clamp(int(object.GetOwn(Attributes::StrokeCap)), 0, 2),
                                  std::clamp(int(object.GetOwn(Attributes::StrokeJoin)), 0, 2),
                                  Rounded(std::max(1.0, object.GetOwn(Attributes::StrokeMiter))));
    for (const double length : shape.dashes) how += fmt::format("{} ", Rounded(length * kPointsPerUnit));
    Paint(shape, FlatScene::Outline(shape),
          {.color = ToRgb(object.GetStrokeColor().value), .opacity = object.GetOwn(Attributes::StrokeAlpha)},
          width / 2 * GetReach(object), how + "] 0 pen stroke");
  }

  static bool IsOpaque(const FlatLayer& layer) {
    return layer.opacity >= 1 &&
           (!layer.gradient ||
            std::ranges::all_of(layer.gradient->GetStops(), [](const auto& stop) { return stop.m_fOpacity >= 1; }));
  }

  // Paints an area or a line. A translucent one is divided into a piece for each colour below it, of which the first is
  // the whole shape, for those who edit or cut the file. `margin`: how far the paint reaches beyond the paths. `how`:
  // the operators that paint them.
  void Paint(const ExportShape& shape, FlatScene::Outline outline, const FlatLayer& layer, double margin,
             std::string_view how) {
    for (const CutPath& each : shape.paths) Include(each.path->GetCurveBounds(), margin);
    if (IsBelowPicture()) return PaintUnseen(shape, std::move(outline), how);
    if (IsOpaque(layer)) {
      WritePaths(shape);
      SetPaint(layer);
      Write("{}\n", how);
      return m_scene.Add(std::move(outline), layer);
    }
    const bool isLine = outline.line != nullptr;
    bool isFirst = true;
    for (const FlatScene::Piece& piece : m_scene.AddTranslucent(std::move(outline), layer)) {
      // Few programs read lines with a ramp.
      const bool isWhole =
          std::exchange(isFirst, false) && piece.paint.size() == 1 && (!isLine || piece.paint[0].IsPlain());
      if (isWhole)
        WritePaths(shape);
      else
        WritePolygons(piece.area);
      if (piece.paint.size() == 1) {
        SetPaint(piece.paint[0]);
        Write("{}\n", isWhole ? how : "eofill");
      } else {
        Write("gsave eoclip newpath\n");
        WriteIntricate(piece);
        Write("grestore newpath\n");
      }
    }
  }

  bool IsBelowPicture() const { return std::ranges::any_of(m_clips, &Clip::isSoft); }

  // Writes a shape that a picture will cover, for those who edit or cut the file. Its rim may be seen, so it gets the
  // colour below it.
  void PaintUnseen(const ExportShape& shape, FlatScene::Outline outline, std::string_view how) {
    const std::vector<FlatScene::Piece> pieces = m_scene.AddTranslucent(std::move(outline), {.opacity = 0});
    if (pieces[0].paint.size() > 1 || !pieces[0].paint[0].IsPlain()) return;
    WritePaths(shape);
    SetPaint(pieces[0].paint[0]);
    Write("{}\n", how);
  }

  void SetPaint(const FlatLayer& layer) {
    if (layer.gradient)
      WriteGradient(*layer.gradient);
    else
      Write("{} setrgbcolor ", ToText(layer.color));
  }

  void WritePolygons(const IntPolygons& polygons) {
    for (const IntPolygon& polygon : polygons) {
      char step = 'm';
      for (const ClipperLib::IntPoint& at : polygon) {
        WritePoint(Point{double(at.X), double(at.Y)} * (1 / kClipperScale));
        Write("{}\n", std::exchange(step, 'l'));
      }
      Write("h\n");
    }
  }

  // Writes gradients that lie above each other as a picture. It is smooth, and needs few pixels.
  void WriteIntricate(const FlatScene::Piece& piece) {
    constexpr double kDpi = 72, kFewest = 32, kMost = 400;  // pixels a side
    WriteDrawn({&piece, 1}, FlatScene::GetBox(piece.area), kDpi, kFewest, kMost);
  }

  // Draws the pieces as a picture of `fewest` to `most` pixels a side, and writes that.
  void WriteDrawn(std::span<const FlatScene::Piece> pieces, const CZR_DoubleRect& box, double dpi, double fewest,
                  double most) {
    const auto pixels = [&](double units) { return std::clamp(std::ceil(units / kUnitsPerInch * dpi), fewest, most); };
    CZR_DrawContext context;
    if (!(box.Width() * box.Height() > 0) ||
        !context.CreateSurface(long(pixels(box.Width())), long(pixels(box.Height())), SurfaceKind::Rgb))
      return;
    const CZR_Matrix toUnits = CZR_Matrix::Affine(box.Width(), 0, 0, box.Height(), box.left, box.top);
    FlatScene::Draw(pieces, context, toUnits);
    WriteImage(context.CreateImage(), toUnits, true);
  }

  // Sets the gradient as a pattern: where it lies, and a function that is made of a ramp between each two stops.
  void WriteGradient(const CZR_VyrnGradient& gradient) {
    const std::vector<CZR_VyrnGradientStop> stops = ListStops(gradient);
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
    for (std::size_t i = 1; i < stops.size(); ++i)
      Write("[{}] [{}] ramp\n", ToText(ToRgb(stops[i - 1].m_color)), ToText(ToRgb(stops[i].m_color)));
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

  bool IsSeen(const CZR_Matrix& pictureToUnits) const {
    return std::isnormal(pictureToUnits.GetDeterminant()) && !IsBelowPicture();
  }

  // Paints the image over what lies below it. Where that shows through, it is drawn into the image's pixels first.
  void PaintImage(CZR_Image image, const CZR_Matrix& toUnits, FlatScene::Outline outline, const FlatLayer& layer) {
    if (image.IsEmpty() || !IsSeen(toUnits)) return;
    image.AddAlpha();
    image.Premultiply();
    bool isOpaque = layer.opacity >= 1;
    for (std::size_t i = 3; i < image.GetPixels().size() && isOpaque; i += 4) isOpaque = image.GetPixels()[i] == 255;
    if (isOpaque) {
      m_scene.Add(std::move(outline), layer);
    } else {
      std::vector<FlatScene::Piece> below = m_scene.AddTranslucent(std::move(outline), layer);
      for (FlatScene::Piece& piece : below) piece.paint.pop_back();  // the image itself
      CZR_DrawContext context;
      if (!context.CreateSurface(image.GetWidth(), image.GetHeight(), SurfaceKind::Rgb)) return;
      FlatScene::Draw(below, context, toUnits);
      LayOver(context.CreateImage(), layer.opacity, image);
    }
    WriteImage(image, toUnits, false);
  }

  static void LayOver(const CZR_Image& ground, double opacity, CZR_Image& image) {
    for (long y = 0; y < image.GetHeight(); ++y) {
      for (long x = 0; x < image.GetWidth(); ++x) {
        std::uint8_t* const pixel = image.GetPixelAddress(x, y);
        const double through = 1 - pixel[3] / 255.0 * opacity;
        for (int c = 0; c < 3; ++c) {
          const double level = pixel[c] * opacity + ground.GetPixelAddress(x, y)[c] * through;
          pixel[c] = std::uint8_t(std::lround(std::min(level, 255.0)));
        }
      }
    }
  }

  void WriteImage(const CZR_Image& image, const CZR_Matrix& fromUnitSquare, bool isSmooth) {
    std::string colors;
    colors.reserve(std::size_t(image.GetWidth() * image.GetHeight()) * 3);
    for (const std::uint8_t* pixel = image.GetPixels().data(); pixel != std::to_address(image.GetPixels().end());
         pixel += image.GetBytesPerPixel())
      colors.append(pixel, pixel + 3);
    BeginPicture(fromUnitSquare);
    Write("{} {} {} 3 /FlateDecode picture\n", isSmooth, image.GetWidth(), image.GetHeight());
    WriteData(ZR_AsBytes(ZR_Deflate(colors)));
  }

  // Writes a photograph as its file has it, since its pixels take ten times as much. False: not
  // every reader knows that kind.
  bool WritePhotograph(const Picture& picture, const CZR_Matrix& fromUnitSquare) {
    const Bytes file = picture.IsJpeg() ? picture.ReadPlainBytes().value_or(Bytes()) : Bytes();
    const std::size_t components = ZR_CountPlainJpegComponents(file);
    if (components == 0) return false;
    BeginPicture(fromUnitSquare);
    Write("false {} {} {} /DCTDecode picture\n", picture.GetWidth(), picture.GetHeight(), components);
    WriteData(file);
    return true;
  }

  void BeginPicture(CZR_Matrix fromUnitSquare) {
    fromUnitSquare.Concat(m_toPoints);
    Write("[");
    for (const double* row : fromUnitSquare.m) WritePair({row[0], row[1]});
    Write("] ");
  }

  // Indented, so that no line begins like a comment.
  void WriteData(const Bytes& bytes) {
    constexpr std::size_t kBytesPerLine = 60;
    for (std::size_t at = 0; at < bytes.size(); at += kBytesPerLine) {
      std::array<char, kBytesPerLine / 4 * 5> text;
      const std::span line = std::span(bytes).subspan(at, std::min(kBytesPerLine, bytes.size() - at));
      Write(" {}\n", std::string_view(text.data(), std::size_t(ZR_Ascii85Encode(line, text))));
    }
    Write("~>\n");
  }

  const CZR_Matrix m_toPoints;
  const double m_dpi;  // of patterns
  fmt::memory_buffer m_text;
  std::optional<CZR_DoubleRect> m_box;
  FlatScene m_scene;   // there is no opacity in these files
  int m_clipping = 0;  // how many clips are telling their outlines; clips within clips are ignored
  std::vector<ObjectPtr> m_clipOutlines, m_keptOutlines;  // the second are the scene's
  std::vector<Clip> m_clips;                              // that are open
};

WriteResult WriteSheet(const CZR_VyrnPage& page, const ExportSheet& sheet, const CZR_Path& path,
                       const CZR_VyrnExportOptions& options) {
  AtomicFile file(path);
  if (!file.IsOpen()) return file.Commit();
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

WriteResult CZR_VyrnObjectExporterEps::Export(const CZR_VyrnPage& page, const CZR_Path& path,
                                              CZR_VyrnExportOptions& options) {
  options.m_bTiles = false;  // an EPS is always one file
  return ZR_ExportSheets(page, options,
                         [&](const ExportSheet& sheet, int) { return WriteSheet(page, sheet, path, options); });
}
