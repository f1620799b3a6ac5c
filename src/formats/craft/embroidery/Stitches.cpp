#include "formats/craft/embroidery/Stitches.h"

#include "document/objects/VyrnObject.h"
#include "formats/craft/ShapeBuilder.h"
#include "geometry/PageUnits.h"

static void BeginThread(ShapeBuilder& out, const CZR_Color& color) {
  CZR_VyrnObject& shape = out.BeginShape();
  shape.SetFillType(FillType::None);
  shape.SetStrokeColor(color);
  shape.SetStrokeWidth(0.8);  // about as broad as a thread
  shape.SetStrokeMiter(0.1);  // no points where the thread turns back
}

// The first stitch of a block, or after a move, begins the line: it is where the needle goes down. Others on the same
// spot only fasten the thread.
static void Draw(const Stitches& stitches, ShapeBuilder& out) {
  Point needle;
  std::size_t blocks = 0;
  bool hasBegun = false;
  for (const Stitches::Step& step : stitches.steps) {
    needle = needle + Point{double(step.dx), double(step.dy)};
    if (step.beginsBlock) {
      if (out.HasStopped()) return;
      out.EndShape();
      ++blocks;
    }
    if (!step.isStitch) out.EndPath(PathEnd::CloseIfMeeting);
    if (step.beginsBlock || !step.isStitch) hasBegun = false;
    if (!step.isStitch || (hasBegun && step.dx == 0 && step.dy == 0)) continue;
    if (!out.GetShape()) BeginThread(out, blocks <= stitches.colors.size() ? stitches.colors[blocks - 1] : CZR_Color());
    out.LineTo(needle);
    hasBegun = true;
  }
}

ObjectPtr ZR_ReadEmbroidery(const EmbroideryFormat& format, std::string_view file, CZR_VyrnObjectImporter& importer) {
  constexpr double kScale = kUnitsPerInch / 254;  // of a tenth of a millimetre
  ShapeBuilder out(importer, ObjectKind::Folder, CZR_Matrix::Scaling(kScale, format.isUpward ? -kScale : kScale));
  const std::optional<Stitches> stitches = format.decode(file);
  if (!stitches || !stitches->isWhole) out.GetReport().problem = Text::kFileDamaged;
  if (stitches) Draw(*stitches, out);
  return out.Finish();
}
