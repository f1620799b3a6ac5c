#include "cutting/marks/MarkFrame.h"

#include "document/ObjectsBounds.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"

namespace {

std::optional<CZR_DoubleRect> ArtworkArea(CZR_VyrnPage& page, bool selectedOnly) {
  std::vector<CZR_VyrnObject*> objects;
  page.GetRoot().CollectCuttable(objects);
  if (selectedOnly) std::erase_if(objects, [](const CZR_VyrnObject* object) { return !object->IsSelected(); });
  const std::optional<CZR_DoubleRect> box = GetObjectsBounds(objects);
  return box ? std::optional(ZR_ScaleRect(*box, 1. / 96)) : std::nullopt;
}

// On a horizontal mat the sheet lies turned.
CZR_DoubleRect PrintableArea(const DocumentMat& mat, const CZR_DoubleRect& printable) {
  if (mat.GetOrientation() != DocumentMat::Horizontal) return printable;
  const double height = mat.GetOrientedMatSize().y;
  return {printable.top, height - printable.right, printable.bottom, height - printable.left};
}

}  // namespace

std::optional<Corners> ZR_FindMarkCorners(CZR_VyrnPage& page, const MarkValues& values, const MarkSetting& setting) {
  const PageRegMarks& own = page.GetRegMarks();
  if (own.kind == PageRegMarks::Corners) return Corners{own.topLeft, own.topRight, own.bottomRight, own.bottomLeft};

  const DocumentMat& mat = page.GetDocument().GetMat();
  std::optional area = CZR_DoubleRect{0, 0, mat.GetOrientedMatSize().x, mat.GetOrientedMatSize().y};
  if (values.offsetType == MarkOffsetType::InsidePage) area = PrintableArea(mat, setting.printable);
  if (values.offsetType == MarkOffsetType::AroundArtwork) area = ArtworkArea(page, setting.selectedOnly);
  if (!area) return std::nullopt;

  const double all = values.offset, outward = values.offsetType == MarkOffsetType::AroundArtwork ? 1 : -1;
  const CZR_DoubleRect margins =
      ZR_ScaleRect(own.kind == PageRegMarks::Rectangle ? own.rectangle : CZR_DoubleRect{all, all, all, all}, outward);
  const double left = area->left - margins.left, top = area->top - margins.top;
  const double right = area->right + margins.right, bottom = area->bottom + margins.bottom;
  return Corners{{{left, top}, {right, top}, {right, bottom}, {left, bottom}}};
}
