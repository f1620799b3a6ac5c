/*
 * Reads the file once, keeps the parsed document, and runs a page of it through a parser that
 * collects the shapes in a group. On request, that group is then drawn into a single image.
 * GetPageCount must come first, as it loads the document and resets m_report; ImportPage sees to
 * this itself.
 */
#include "formats/pdf/VyrnObjectImporterPdf.h"

#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"
#include "formats/pdf/PDFParser.h"
#include "geometry/PageUnits.h"
#include "raster/VyrnObjectImage.h"

namespace {

// Draws the group, whose corner lies at the origin, as a picture on white. Null: there is no memory for it.
ObjectPtr MakePicture(const CZR_VyrnObject& group) {
  constexpr double kDpi = 300, kLongestSide = 32'000, kMostPixels = 1e8;
  const CZR_DoubleRect& box = group.GetBounds();
  const double width = std::max(box.Width(), 1.0), height = std::max(box.Height(), 1.0);
  // The tightest of three limits wins. A square of 40 inches would have 12,000 pixels a side at
  // 300 dpi, which is more than 1e8 in all, so it gets 10,000 and thus 250 dpi.
  const double scale =
      std::min({kDpi / kUnitsPerInch, kLongestSide / std::max(width, height), std::sqrt(kMostPixels / width / height)});
  const long columns = std::max(1L, std::lround(width * scale)), rows = std::max(1L, std::lround(height * scale));
  CZR_DrawContext context;
  if (!context.CreateSurface(columns, rows, SurfaceKind::Rgb)) return nullptr;
  context.FillAll(0xFFFFFFu);
  // Taken from the rounded counts, not from the scale, so that the drawing fills the surface
  // exactly.
  const CZR_Matrix toPixels = CZR_Matrix::Scaling(double(columns) / width, double(rows) / height);
  context.Transform(toPixels);
  ZR_DrawTree(group, context, kAsExported, {.previewFill = 1});
  CZR_Image pixels = context.CreateImage();
  pixels.m_nDpiX = pixels.m_nDpiY = std::max(1L, std::lround(scale * kUnitsPerInch));
  auto image = std::make_unique<CZR_VyrnObjectImage>();
  if (!image->SetImage(pixels)) return nullptr;
  // Undoes the scaling, so that the image is as large as the group was.
  image->Transform(toPixels.GetInverse(), TransformFlags::Store);
  image->SetName(group.GetName().value);
  return image;
}

}  // namespace

long CZR_VyrnObjectImporterPdf::GetPageCount(const CZR_Path& path) {
  m_report = {};
  if (!m_document) {
    const std::optional<Bytes> file = path.ReadWholeFile();
    if (!file) return 0;
    m_document.emplace(ZR_AsText(*file));
  }
  m_report.problem = m_document->GetProblem();
  return std::ssize(m_document->GetPages());
}

ObjectPtr CZR_VyrnObjectImporterPdf::ImportPage(const CZR_Path& path, long page, ImportFlags flags) {
  // The count is asked for first, even if the page is negative; beyond this line, m_document is
  // set.
  if (page >= GetPageCount(path) || page < 0) return nullptr;
  pdf::CZR_PDFParser parser(m_document->GetFileSize(), flags, [this] { return IsCancelled(); });
  parser.RunPage(*m_document, std::size_t(page));
  if (parser.IsCancelled()) return nullptr;
  m_report = parser.GetReport();
  ObjectPtr group = parser.page.Finish(path);
  // A problem that the parser has reported says more, and is kept.
  if (!group && m_report.problem == TextId{}) m_report.problem = Text::kNothingToImport;
  if (!group || !HasAny(flags, ImportFlags::AsPicture)) return group;
  ObjectPtr picture = MakePicture(*group);
  if (!picture) m_report.problem = Text::kTooComplex;
  return picture;
}
