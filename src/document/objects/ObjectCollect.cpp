#include "document/objects/ObjectCollect.h"

#include "document/objects/ObjectEffects.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"

bool CZR_VyrnObject::CanBeCut() const {
  if (ZR_CarriesText(*this) || !IsVisible() || GetOwn(Attributes::CutDrawType) == CutDrawType::PrintCutPrint)
    return false;
  const CZR_VyrnPathList& outline = GetRenderPathList(RenderFlags::All);
  return outline.HasDrawablePath() ||  // a single hole needs no line
         std::ranges::any_of(outline.GetPaths(), [](const auto& path) { return path->pierce; });
}

bool ZR_IsPrintable(const CZR_VyrnObject& object) {
  const CutDrawType type = object.GetOwn(Attributes::CutDrawType);
  const bool onlyCut = type == CutDrawType::PrintCutCut || type == CutDrawType::ColorLayerKeyCut;
  return !ZR_CarriesText(object) && object.IsVisible() && !onlyCut;
}

bool ZR_HasVisibleStroke(const CZR_VyrnObject& object) {
  if (object.GetKind() == ObjectKind::Image) return false;
  return !ZR_CarriesText(object) && object.IsVisible() && object.GetOwn(Attributes::StrokeType) != StrokeType::None;
}

bool ZR_HasVisibleFill(const CZR_VyrnObject& object) {
  if (object.GetKind() == ObjectKind::Image) return object.IsVisible();
  return !ZR_CarriesText(object) && object.IsVisible() && object.GetOwn(Attributes::FillType) != FillType::None;
}

using Test = bool (*)(const CZR_VyrnObject& object);

static void Collect(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list, Test test) {
  if (!object.IsVisible()) return;  // nothing of a hidden group is seen, whatever its members say
  if (test == &ZR_IsPrintable && ZR_IsClipping(object)) {  // it is printed as one: a member alone would not be clipped
    return list.push_back(&object);
  }
  for (const ObjectPtr& child : object.GetChildren()) Collect(*child, list, test);
  if (!object.IsGroup() && test(object)) list.push_back(&object);
}

void ZR_CollectCuttable(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list) {
  Collect(object, list, [](const CZR_VyrnObject& each) { return each.CanBeCut(); });
}

void ZR_CollectPrintable(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list) {
  Collect(object, list, &ZR_IsPrintable);
}

void ZR_CollectStroked(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list) {
  Collect(object, list, &ZR_HasVisibleStroke);
}

void ZR_CollectFilled(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list) {
  Collect(object, list, &ZR_HasVisibleFill);
}

void ZR_CollectVisibleImages(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list) {
  Collect(object, list,
          [](const CZR_VyrnObject& each) { return each.IsVisible() && each.GetKind() == ObjectKind::Image; });
}

void ZR_CollectVisibleObjects(CZR_VyrnObject& object, std::vector<CZR_VyrnObject*>& list, bool withImages) {
  if (withImages) return Collect(object, list, [](const CZR_VyrnObject& each) { return each.IsVisible(); });
  Collect(object, list,
          [](const CZR_VyrnObject& each) { return each.IsVisible() && each.GetKind() != ObjectKind::Image; });
}

OutlineSize ZR_CountOutline(const CZR_VyrnObject& object, bool recursive) {
  const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::All);
  OutlineSize size{.paths = outline.GetPaths().size(), .points = outline.GetPointCount()};
  for (const auto& path : outline.GetPaths()) size.segments += std::ranges::distance(path->GetSegments());
  if (!recursive) return size;
  for (const ObjectPtr& child : object.GetChildren()) {
    const OutlineSize more = ZR_CountOutline(*child, true);
    size = {size.paths + more.paths, size.points + more.points, size.segments + more.segments};
  }
  return size;
}

std::size_t ZR_CountRenderAnchors(const CZR_VyrnObject& object) {
  std::size_t count = object.IsGroup() ? 0 : object.GetRenderPathList(RenderFlags::Style).GetNodeCount();
  for (const ObjectPtr& child : object.GetChildren()) count += ZR_CountRenderAnchors(*child);
  return count;
}
