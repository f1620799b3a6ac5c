#include "generators/stones/Shapes.h"

#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "formats/svg/VyrnObjectImporterSvg.h"

namespace {

constexpr std::string_view kDefaultStone = "Stone Round.svg", kSquareStone = "Stone Sq.svg";

std::vector<StoneShape> LoadFolder() {
  CZR_Path folder;
  CZR_PathList files = folder.SetToResource("Rhinestones") ? folder.GetChildPaths() : CZR_PathList{};
  ZR_SortByFileName(files);
  const auto isDefault = [](const CZR_Path& file) { return file.GetFilename() == kDefaultStone; };
  std::ranges::stable_partition(files, isDefault);  // it comes first
  std::vector<StoneShape> shapes;
  for (const CZR_Path& file : files) {
    if (!ZR_IsEqualNoCase(file.GetExtension(), "svg")) continue;
    ObjectPtr drawing = CZR_VyrnObjectImporterSvg().Import(file, ImportFlags::None);
    if (drawing && drawing->GetWidth() > 0) shapes.emplace_back(file.GetFilename(), std::move(drawing));
  }
  return shapes;
}

unsigned Tinted(const CZR_Color& color, const CZR_Color* tint) {
  const unsigned own = color.GetPacked();
  if (!tint || color.IsWhite()) return own;
  const ZR_RGBA a(own), b(tint->GetPacked());
  return ZR_RGBA((a.red + b.red) / 2, (a.green + b.green) / 2, (a.blue + b.blue) / 2, 255).ToPacked();
}

}  // namespace

StoneShape::StoneShape(CZR_String name, ObjectPtr drawing) : m_name(std::move(name)), m_drawing(std::move(drawing)) {
  ZR_CollectLeaves(*m_drawing, m_facets, true, false);
}

// Draws each facet for all stones at once.
void StoneShape::Draw(CZR_DrawContext& context, std::span<const CZR_DoubleRect> holes, const CZR_Color* tint) const {
  const CZR_DoubleRect& box = m_drawing->GetBounds();
  // A square stone's corners touch the rim.
  const double size =
      m_name == kSquareStone ? std::hypot(box.Width(), box.Height()) : std::max(box.Width(), box.Height());
  for (const CZR_VyrnObject* facet : m_facets) {
    for (const CZR_DoubleRect& hole : holes) {
      const double scale = std::min(hole.Width(), hole.Height()) / size;
      if (!std::isnormal(scale * scale)) continue;  // after a matrix without an inverse, cairo draws nothing more
      const Point shift = hole.Center() - box.Center() * scale;
      context.Save();
      context.Transform(CZR_Matrix::Affine(scale, 0, 0, scale, shift.x, shift.y));
      for (const auto& path : facet->GetPathList().GetPaths()) ZR_AddPath(context, *path);
      context.Restore();
    }
    context.SetColor(Tinted(facet->GetOwn(Attributes::FillColor), tint));
    context.Fill();
  }
}

const std::vector<StoneShape>& ZR_GetStoneShapes() {
  static const std::vector<StoneShape> shapes = LoadFolder();
  return shapes;
}

const StoneShape* ZR_FindStoneShape(std::string_view name) {
  const std::vector<StoneShape>& shapes = ZR_GetStoneShapes();
  const auto found = std::ranges::find_if(shapes, [name](const StoneShape& shape) { return shape.GetName() == name; });
  if (found != shapes.end()) return &*found;
  return shapes.empty() ? nullptr : &shapes.front();
}
