#include "print/PrintPage.h"

#include <cairo-pdf.h>

#include "core/files/AtomicFile.h"
#include "core/threads/Stopping.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "draw/DrawContext.h"
#include "output/VyrnImageExporter.h"

namespace {

constexpr long kPointsPerInch = 72;

cairo_status_t Write(void* file, const unsigned char* data, unsigned length) {
  try {
    static_cast<AtomicFile*>(file)->Write({reinterpret_cast<const char*>(data), length});
    return CAIRO_STATUS_SUCCESS;  // the file remembers a failure
  } catch (const WorkStopped&) {  // cairo cannot pass it on
    return CAIRO_STATUS_WRITE_ERROR;
  }
}

void Draw(const CZR_VyrnPage& page, const PageFormat& format, const PrintOptions& options, CZR_DrawContext& context) {
  const CZR_VyrnImageExporter renderer(page, {.dpi = kPointsPerInch,
                                              .openPathsApart = options.openPathsApart,
                                              .selectionOnly = options.selectionOnly,
                                              .turnsMat = true,
                                              .outlinesOnly = options.outlinesOnly});
  if (format.landscape && page.GetDocument().GetMat().GetOrientation() == DocumentMat::Horizontal)
    context.Transform(CZR_Matrix::Affine(0, -1, 1, 0, 0, format.paper.y * kPointsPerInch));  // turned back
  renderer.DrawPage(context);
  if (!options.drawMarks) return;
  context.Transform(renderer.GetTransform());
  options.drawMarks(context);
}

}  // namespace

WriteResult ZR_WritePrintFile(const CZR_VyrnPage& page, const PageFormat& format, const PrintOptions& options,
                              const CZR_Path& file) {
  AtomicFile pdf(file, true);
  const Point size = format.paper * kPointsPerInch;
  const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
      cairo_pdf_surface_create_for_stream(Write, &pdf, size.x, size.y), cairo_surface_destroy);
  const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo(cairo_create(surface.get()), cairo_destroy);
  CZR_DrawContext context(cairo.get());
  Draw(page, format, options, context);
  context.ReleaseSurface();
  cairo_show_page(cairo.get());
  const bool isDrawn = cairo_status(cairo.get()) == CAIRO_STATUS_SUCCESS;
  cairo_surface_finish(surface.get());
  const bool isWhole = isDrawn && cairo_surface_status(surface.get()) == CAIRO_STATUS_SUCCESS;
  return isWhole ? pdf.Commit(false) : WriteResult::kNotMade;
}
