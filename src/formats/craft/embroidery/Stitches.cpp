#include "formats/craft/embroidery/Stitches.h"

#include "document/objects/VyrnObject.h"
#include "formats/craft/ShapeBuilder.h"
#include "geometry/PageUnits.h"

static void BeginThread(ShapeBuilder& out, const CZR_Color& color) {
  CZR_VyrnObject& shape = out.BeginShape();
  shape.SetFillType(FillType::None);
  shape.SetStrokeColor(color);
  shape.SetStrokeWidth(0.8);
  shape.SetStrokeMiter(0.1);
}

// A block's first step only takes the needle there, and the first stitch after that, or after a move, begins the line.
static void Draw(const Stitches& stitches, ShapeBuilder& out) {
  Point needle;
  std::size_t blocks = 0;
  for (const Stitches::Step& step : stitches.steps) {
    needle = needle + Point{double(step.dx), double(step.dy)};
    if (step.beginsBlock) {
      if (out.HasStopped()) return;
      out.EndShape();
      ++blocks;
    } else if (!step.isStitch) {
      out.EndPath(PathEnd::CloseIfMeeting);
    } else {
      if (!out.GetShape())
        BeginThread(out, blocks <= stitches.colors.size() ? stitches.colors[blocks - 1] : CZR_Color());
      out.LineTo(needle);
    }
  }
}

ObjectPtr ZR_ReadEmbroidery(const EmbroideryFormat& format, std::string_view file, CZR_VyrnObjectImporter& importer) {
  constexpr double kScale = kUnitsPerInch / 254;
  ShapeBuilder out(importer, ObjectKind::Folder, CZR_Matrix::Stretching(kScale, format.isUpward ? -kScale : kScale));
  const std::optional<Stitches> stitches = format.decode(file);
  if (!stitches || !stitches->isWhole) out.GetReport().problem = Text::kFileDamaged;
  if (stitches) Draw(*stitches, out);
  return out.Finish();
}
