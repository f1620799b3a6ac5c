#include "trace/PngCut.h"

#include "document/objects/VyrnObjectGroup.h"
#include "raster/VyrnObjectImage.h"
#include "trace/TracedShape.h"

namespace {
constexpr int kMostTransparency = 120;  // of 255: what has more lies outside the contour
}

ObjectPtr ZR_ImportPngCut(const CZR_Path& file, bool withPicture, const CZR_VyrnProgress* progress) {
  auto picture = std::make_unique<CZR_VyrnObjectImage>();
  const std::optional<CZR_Image> image = picture->LoadFromFile(file) ? picture->LoadImageFile() : std::nullopt;
  if (!image) return nullptr;
  ObjectPtr contour = ZR_TraceShape(ZR_InkOf(image->ExtractAlphaMask(8, nullptr, kMostTransparency)), {}, progress);
  if (!contour) return withPicture ? std::move(picture) : nullptr;
  contour->ApplyMatrix(picture->GetImageMatrix(), TransformFlags::Bake);
  const CZR_String name = picture->GetName().value;
  if (!withPicture) {
    contour->SetName(name);
    return contour;
  }

  picture->SetName("Print");
  picture->SetCutDrawType(CutDrawType::PrintCutPrint);
  contour->SetName("Cut");
  contour->SetCutDrawType(CutDrawType::PrintCutCut);
  contour->SetFillType(FillType::None);
  contour->SetStrokeType(StrokeType::None);
  auto pair = std::make_unique<CZR_VyrnObjectGroup>();  // no folder: whoever drags the picture takes its cut along
  pair->SetName(name);
  pair->SetPrintCutGroup(true);
  pair->AddChild(std::move(picture));
  pair->AddChild(std::move(contour));
  return pair;
}
