#include "pathops/Crop.h"

#include <algorithm>

#include "document/objects/Copies.h"
#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "geometry/Segments.h"
#include "pathops/ClipperBridge.h"
#include "pathops/PlainShapes.h"
#include "raster/VyrnObjectImage.h"

namespace {

ObjectPtr NewRectangle(const CZR_DoubleRect& rect) {
  ObjectPtr shape = ZR_NewShape();
  shape->GetPathList().AddRect(rect);
  return shape;
}

void AddPartsInside(const CZR_VyrnPath& path, const CZR_DoubleRect& rect, CZR_VyrnPathList& inside) {
  constexpr double kRounding = 1e-7;
  const CZR_DoubleRect area = ZR_Inset(rect, -kRounding);
  const CZR_DoubleRect& box = path.GetCurveBounds();
  if (!area.Overlaps(box)) return;
  if (area.Contains(box)) {
    inside.AddPath(path.Clone());
    return;
  }
  if (path.pierce)
    return ZR_AddHolesInside(
        path, [&area](Point at) { return area.Contains(at); }, inside);
  OutlineSegments all = ZR_GetSegments(path);
  for (const double x : {rect.left, rect.right}) all = ZR_SplitAtLine(all, {x, box.top - 1}, {x, box.bottom + 1});
  for (const double y : {rect.top, rect.bottom}) all = ZR_SplitAtLine(all, {box.left - 1, y}, {box.right + 1, y});
  // Two places of a curve are asked, as it may just touch the rectangle at one of them.
  const auto isInside = [&area](const OutlineSegment& segment) {
    return area.Contains(segment.curve.PointAt(0.4)) && area.Contains(segment.curve.PointAt(0.7));
  };
  // A closed path that leaves the rectangle is begun outside it, so that no part is divided at the first node.
  if (path.IsClosed()) std::ranges::rotate(all, std::ranges::find_if_not(all, isInside));
  for (auto from = all.begin(); (from = std::find_if(from, all.end(), isInside)) != all.end();) {
    const auto to = std::find_if_not(from, all.end(), isInside);
    CZR_VyrnPath& part = inside.AddPath(ZR_MakePath({from, to}));
    if (path.IsClosed() && from == all.begin() && to == all.end()) part.Close();
    from = to;
  }
}

ObjectPtr CropOutline(const CZR_VyrnObject& object, const CZR_DoubleRect& rect) {
  const ObjectPtr whole = ZR_NewShape();
  for (const CZR_VyrnObject* piece : ZR_GetPieces(object)) ZR_AddOutline(*piece, *whole);
  if (!ZR_IsInReach(whole->GetPathList())) return nullptr;
  ObjectPtr shape =
      object.GetKind() == ObjectKind::Dash ? object.CreateInstance() : ZR_NewShape();  // cutters ask for dashes
  for (const auto& path : whole->GetPathList().GetPaths()) AddPartsInside(*path, rect, shape->GetPathList());
  if (shape->GetPathList().GetPaths().empty()) return nullptr;
  ZR_MergeDataIds(*shape, *whole);
  ZR_CopyLook(object, *shape, CopyFlags::Stroke | CopyFlags::Fill);
  ZR_CopyFillingTo(*whole, *shape, RenderFlags::None);
  return shape;
}

// The whole pixels around the part of the picture that lies in the rectangle.
CZR_Rect PixelsIn(const CZR_VyrnObjectImage& image, const CZR_DoubleRect& rect) {
  const CZR_DoubleRect all{0, 0, double(image.GetPicture()->GetWidth()), double(image.GetPicture()->GetHeight())};
  const CZR_DoubleRect box = ZR_Intersect(all, ZR_MapBox(image.GetImageMatrix().GetInverse(), rect));
  return {std::lround(box.left), std::lround(box.top), std::lround(box.right), std::lround(box.bottom)};
}

// A turned picture has pixels in that box which lie outside the rectangle: they become transparent. Null: none is
// inside.
ObjectPtr PartOfPicture(const CZR_VyrnObjectImage& image, CZR_Image pixels, const CZR_DoubleRect& rect) {
  const CZR_Matrix toPage = image.GetImageMatrix();
  const CZR_Rect kept = PixelsIn(image, rect);
  bool hasAny = false;
  for (long y = kept.top; y < kept.bottom; ++y) {
    for (long x = kept.left; x < kept.right; ++x) {
      if (rect.Contains(toPage.TransformPoint({double(x) + 0.5, double(y) + 0.5}))) {
        hasAny = true;
        continue;
      }
      pixels.AddAlpha();  // the first time; it leaves a picture that has alpha as it is
      pixels.SetHasAlpha(true);
      pixels.GetPixelAddress(x, y)[3] = 0;
    }
  }
  if (!hasAny) return nullptr;
  ObjectPtr part = image.Duplicate(DuplicateFlags::None);
  if (!ZR_AsImage(*part)->SetPicture(Picture::FromImage(pixels, &kept))) return ZR_CopyAsSeen(image);
  part->Transform(CZR_Matrix::Multiply(CZR_Matrix::Translation(double(kept.left), double(kept.top)), toPage),
                  TransformFlags::Store);
  return part;
}

// Takes away all that lies outside a rectangle. Plan notes what becomes of each object; Run then makes all changes.
class Chopper {
 public:
  explicit Chopper(const CZR_DoubleRect& rect) : m_rect(rect), m_area(ClipperBridge::Read(*NewRectangle(rect))) {}

  std::size_t Run(ObjectSpan objects) {
    for (CZR_VyrnObject* object : objects) object->Walk([this](CZR_VyrnObject& each) { return Plan(each); });
    if (!m_area || m_count == 0) return 0;
    m_changes.Apply();
    return m_count;
  }

 private:
  // Gives true when the object's members are to be planned, too.
  bool Plan(CZR_VyrnObject& object) {
    const CZR_VyrnObject* const text = ZR_TextOf(object);
    const bool isOpened = !text && !object.GetChildren().empty();
    // A clipping group goes as a whole with what clips it: its members would come to light.
    const CZR_VyrnObject& edge = ZR_IsClipping(object) ? *object.GetChildren().back() : object;
    const bool goesAsAWhole = &edge != &object || !isOpened;
    if (goesAsAWhole && !m_rect.Overlaps(edge.GetBounds())) {
      m_changes.Replace(object, nullptr);
      return false;
    }
    if (isOpened) return true;
    ++m_count;  // what is left, whole or in part
    if (m_rect.Contains(object.GetBounds())) return false;
    if (const CZR_VyrnObjectImage* const image = ZR_AsImage(object)) {
      std::optional<CZR_Image> pixels = image->IsMissing() ? std::nullopt : image->LoadImageFile();
      if (pixels) m_changes.Replace(object, PartOfPicture(*image, std::move(*pixels), m_rect));
    } else if (text) {
      m_changes.Replace(object, ChopText(*text));
    } else if (ObjectPtr part = PartOf(object)) {
      m_changes.SetOutline(object, std::move(part), kOutlineOfRemains);
    } else {
      m_changes.Replace(object, nullptr);
    }
    return false;
  }

  ObjectPtr ChopText(const CZR_VyrnObject& text) {
    ObjectPtr group = ZR_NewContainerFor(text, ObjectKind::Group);
    for (const CZR_VyrnObject* const letter : ZR_GetLetters(text)) {
      if (ObjectPtr part = PartOf(*letter)) ZR_CopyLook(*letter, *group->AddChild(std::move(part)), kLookOfRemains);
    }
    return group->GetChildren().empty() ? nullptr : std::move(group);
  }

  ObjectPtr PartOf(const CZR_VyrnObject& leaf) {
    const auto figure = ClipperBridge::Read(leaf);
    const auto part = figure && m_area ? ClipperBridge::Combine(*figure, *m_area, BoolOp::Intersection) : std::nullopt;
    if (!part) m_area.reset();
    return part ? ClipperBridge::NewShape(*part, true, {&leaf}) : nullptr;
  }

  CZR_DoubleRect m_rect;
  std::optional<IntFigure> m_area;  // none: something has failed
  Replacements m_changes;
  std::size_t m_count = 0;
};

}  // namespace

ObjectPtr ZR_Crop(const CZR_VyrnObject& object, const CZR_DoubleRect& units, bool closed) {
  if (!units.Overlaps(object.GetBounds()) && !ZR_HasEffects(object)) return nullptr;
  const bool isInside = std::ranges::all_of(ZR_GetPieces(object), [&units](const CZR_VyrnObject* piece) {
    return units.Contains(piece->GetRenderPathList(RenderFlags::All).GetCurveBounds());
  });
  ObjectPtr result = closed && !isInside ? ZR_CombinePieces(object, *NewRectangle(units), BoolOp::Intersection, true,
                                                            ObjectKind::Folder)
                                         : CropOutline(object, units);
  if (!result) return nullptr;
  if (result->IsGroup()) result->SetName("<Intersection>");
  ZR_CutAsPartOf(object, *result);
  return result;
}

std::optional<ObjectPtr> ZR_CropIfBeyond(const CZR_VyrnObject& object, const CZR_DoubleRect& units) {
  constexpr double kRounding = 0.01;  // units
  const bool isInside =
      ZR_Inset(units, -kRounding).Contains(object.GetRenderPathList(RenderFlags::All).GetCurveBounds());
  return isInside ? std::nullopt : std::optional(ZR_Crop(object, units, false));
}

void ZR_TakePlaceOf(const CZR_VyrnObject& object, CZR_VyrnObject& part) {
  ZR_CopyLook(object, part, CopyFlags::Stroke | CopyFlags::Fill);
  ZR_CutAsPartOf(object, part);
  part.SetSelected(object.IsSelected());
  part.SetTreeOrder(object.GetTreeOrder());
}

void ZR_CutAsPartOf(const CZR_VyrnObject& object, CZR_VyrnObject& part) {
  ZR_CopyToolAndPresetTo(object, part);
  part.SetCutDrawType(object.GetCutDrawType().value);  // the preset has just set its own
  // The effect stays as a mark: the outline is that of the stones already.
  const EffectPtr& effect = object.GetOwn(Attributes::Effect);
  if (effect && effect->BecomesOutline()) {
    part.Walk([&effect](CZR_VyrnObject& each) { each.SetOwn(Attributes::Effect, effect); });
  }
}

void ZR_AddHolesInside(const CZR_VyrnPath& pierced, const std::function<bool(Point)>& isInside,
                       CZR_VyrnPathList& paths) {
  auto holes = std::make_unique<CZR_VyrnPath>();
  holes->pierce = true;
  for (const CZR_VyrnPathPoint* node : pierced.GetPoints()) {
    if (isInside(node->position)) holes->AddPoint(node->position);
  }
  if (holes->GetPointCount() > 0) paths.AddPath(std::move(holes));
}

std::size_t ZR_Chop(ObjectSpan objects, const CZR_DoubleRect& inches) {
  return Chopper(ZR_ScaledBox(inches, kUnitsPerInch)).Run(objects);
}
