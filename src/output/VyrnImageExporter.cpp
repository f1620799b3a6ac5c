#include "output/VyrnImageExporter.h"

#include <cairo.h>

#include <cmath>

#include "core/files/AtomicFile.h"
#include "core/threads/Stopping.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "output/ExportedMarks.h"
#include "pathops/ClipWindow.h"
#include "raster/filters/Blur.h"

namespace {

constexpr DrawFlags kAsOutlines =
    DrawFlags::Stroke | DrawFlags::OutlineAll | DrawFlags::CallerStroke | DrawFlags::Hairline | DrawFlags::SkipScored;

bool IsCutLine(const CZR_VyrnObject& object) {
  return object.GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutCut || ZR_IsWeeding(object);
}

bool IsCutLineOrAlongEdge(const CZR_VyrnObject& object) { return IsCutLine(object) || ZR_GoesAlongEdge(object); }

long WholePixels(double pixels) {  // 8.27 x 100 is a hair below 827
  return pixels > 0 ? static_cast<long>(std::min(pixels + 1e-6, 1e9)) : 0;
}

}  // namespace

CZR_VyrnImageExporter::CZR_VyrnImageExporter(const CZR_VyrnPage& page, CZR_VyrnImageExportOptions options)
    : m_options(std::move(options)), m_colors{.previewFill = 1, .openPathsApart = m_options.openPathsApart} {
  static const CZR_Color black;
  if (m_options.outlinesOnly) m_colors.stroke = &black;
  m_prep.AddPrintableObjects(&page);
  m_prep.Process({.weld = false, .crop = false, .dash = false});  // as on the mat: these are for cutters
  std::vector<CZR_VyrnObject*> objects;
  m_prep.CollectPaths(
      objects, OutputFilter::NoOnlyCut | (m_options.selectionOnly ? OutputFilter::OnlySelected : OutputFilter::None));
  std::erase_if(objects, [](const CZR_VyrnObject* object) { return ZR_IsWeeding(*object); });
  m_objects.assign(objects.begin(), objects.end());
  LayOut(page);
}

void CZR_VyrnImageExporter::LayOut(const CZR_VyrnPage& page) {
  const DocumentMat& mat = page.GetDocument().GetMat();
  const auto dpi = static_cast<double>(m_options.dpi);
  const bool isTurned = m_options.turnsMat && mat.GetOrientation() == DocumentMat::Horizontal;
  const CZR_Matrix fromInches = isTurned ? CZR_Matrix::Affine(0, dpi, -dpi, 0, 0, 0) : CZR_Matrix::Scaling(dpi, dpi);
  m_toPixels = CZR_Matrix::Multiply(CZR_Matrix::Scaling(1 / kUnitsPerInch, 1 / kUnitsPerInch), fromInches);
  const Point inches = mat.GetOrientedMatSize();
  const CZR_DoubleRect whole = ZR_MapBox(fromInches, {0, 0, inches.x, inches.y});
  CZR_DoubleRect frame = m_options.clip ? ZR_MapBox(fromInches, *m_options.clip) : whole;
  m_size = {WholePixels(std::min(frame.Width(), whole.Width())), WholePixels(std::min(frame.Height(), whole.Height()))};
  if (m_options.crop) {
    frame = ZR_MapBox(m_toPixels, ZR_UniteBoxes(m_objects, &CZR_VyrnObject::GetBounds));
    // Along one axis: the shadow has room on the side to which it falls, and on the other if its soft edge gets there.
    const auto widen = [&](double& start, double length, double border, double shadowOffset) {
      const long softEdge = WholePixels(3 * m_options.shadow.blur), shift = WholePixels(std::abs(shadowOffset) * dpi);
      long ahead = 0, behind = 0;
      if (m_options.hasShadow) {
        ahead = shift + std::max(softEdge, WholePixels(m_options.shadow.blur + 2));  // a hard one gets 2 pixels
        behind = std::max(softEdge - shift, 0L);
      }
      start -= border * dpi + static_cast<double>(shadowOffset < 0 ? ahead : behind);
      return WholePixels(length + 2 * border * dpi) + ahead + behind;
    };
    m_size.x = widen(frame.left, frame.Width(), m_options.border.x, m_options.shadow.offset.x);
    m_size.y = widen(frame.top, frame.Height(), m_options.border.y, m_options.shadow.offset.y);
  }
  m_size = {std::max(m_size.x, 1L), std::max(m_size.y, 1L)};
  m_toPixels.Translate(-frame.left, -frame.top);
}

void CZR_VyrnImageExporter::Draw(std::span<const CZR_VyrnObject* const> objects, CZR_DrawContext& context) const {
  context.Save();
  context.Transform(m_toPixels);
  const DrawFlags flags = m_options.outlinesOnly ? kAsOutlines : kAsExported;
  for (const CZR_VyrnObject* const object : objects) {
    ZR_StopIfAsked();
    const PieceList alongEdges = object->IsGroup() ? ZR_GetSeenAlongEdges(*object) : PieceList();  // as on the mat
    ZR_DrawTree(*object, context, flags, m_colors, alongEdges.empty() ? IsCutLine : IsCutLineOrAlongEdge);
    for (const CZR_VyrnObject* const piece : alongEdges) {
      if (!IsCutLine(*piece)) piece->Draw(context, flags, m_colors);
    }
  }
  context.Restore();
}

void CZR_VyrnImageExporter::DrawPage(CZR_DrawContext& context) const {
  Draw(m_objects, context);
  Draw(m_options.regMarks, context);
}

// The soft shadow that the objects cast together. False: no memory.
bool CZR_VyrnImageExporter::PaintShadow(std::span<const CZR_VyrnObject* const> objects,
                                        CZR_DrawContext& picture) const {
  constexpr double kWidest = 1000;
  const DropShadow& shadow = m_options.shadow;
  const double deviation = shadow.blur > 0 ? std::min(shadow.blur, kWidest) : 0;
  // The blur weighs the neighbours by a triangle. With this radius, that has the same deviation as the bell curve.
  const double radius = std::round(std::sqrt(6 * deviation * deviation + 1) - 1);
  const Point offset = shadow.offset * static_cast<double>(m_options.dpi);
  const auto paintedBox = [](const CZR_VyrnObject* object) { return ZR_GetPaintedBox(*object); };
  const CZR_DoubleRect painted = ZR_MovedBox(ZR_MapBox(m_toPixels, ZR_UniteBoxes(objects, paintedBox)), offset);
  const CZR_DoubleRect area = ZR_Inset(ZR_Intersect<CZR_DoubleRect>(painted, picture.GetRect()), -radius - 1);
  if (!(area.left < area.right && area.top < area.bottom)) return true;
  const double left = std::floor(area.left), top = std::floor(area.top);
  CZR_DrawContext mask;
  if (!mask.CreateSurface(WholePixels(area.right - left) + 1, WholePixels(area.bottom - top) + 1, SurfaceKind::Mask))
    return false;
  mask.Translate(offset.x - left, offset.y - top);
  Draw(objects, mask);
  mask.Flush();
  std::uint8_t* const pixels = mask.GetPixelData();
  if (shadow.opacity < 1)  // then, as always, whatever is painted at all casts the same shadow
    std::replace_if(
        pixels, pixels + mask.GetPixelHeight() * mask.GetStride(), [](std::uint8_t alpha) { return alpha != 0; }, 255);
  const CZR_Image image = ZR_GaussianBlur(mask.CreateImage(), radius);
  for (long y = 0; y < image.GetHeight(); ++y)
    std::copy_n(image.GetPixelAddress(0, y), image.GetWidth(), pixels + y * mask.GetStride());
  mask.MarkDirty();
  picture.SetColorAlpha(shadow.color, shadow.opacity);
  cairo_mask_surface(picture.GetCairo(), cairo_get_target(mask.GetCairo()), left, top);
  return true;
}

std::optional<CZR_Image> CZR_VyrnImageExporter::Render() const {
  CZR_DrawContext picture;
  if (IsTooLarge() || !picture.CreateSurface(m_size.x, m_size.y, SurfaceKind::Argb)) return std::nullopt;
  picture.SetResolution(static_cast<double>(m_options.dpi), static_cast<double>(m_options.dpi));
  if (!m_options.transparent) picture.FillAll(m_options.background);
  const std::size_t together = m_options.hasShadow && m_options.shadow.perLayer ? 1 : m_objects.size();
  for (std::size_t first = 0; first < m_objects.size(); first += together) {
    const auto layer = std::span(m_objects).subspan(first, together);
    if (m_options.hasShadow && !PaintShadow(layer, picture)) return std::nullopt;
    Draw(layer, picture);
  }
  Draw(m_options.regMarks, picture);
  CZR_Image image = picture.CreateImage();
  return image.IsEmpty() ? std::nullopt : std::optional(std::move(image));
}

WriteResult CZR_VyrnImageExporter::Export(const CZR_Path& file, ImageFormat format) const {
  const std::optional<CZR_Image> image = Render();
  const std::optional<Bytes> bytes = image ? ZR_EncodeImage(*image, format) : std::nullopt;
  return bytes ? ZR_WriteFile(file, ZR_AsText(*bytes)) : WriteResult::kNotMade;
}

WriteResult ZR_ExportPicture(ImageFormat format, const CZR_VyrnPage& page, const CZR_Path& file,
                             CZR_VyrnImageExportOptions options) {
  constexpr bool kWithNumbers = true;
  const PieceList marks = ZR_MakeExportedMarks(page, options.wantsRegMarks, kWithNumbers);
  options.regMarks = marks;
  options.transparent &= format == ImageFormat::Png;
  return CZR_VyrnImageExporter(page, std::move(options)).Export(file, format);
}
