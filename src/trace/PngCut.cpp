#include "trace/PngCut.h"

#include <array>

#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObjectGroup.h"
#include "raster/VyrnObjectImage.h"
#include "trace/TracedShape.h"

namespace {
constexpr int kMostTransparency = 120;  // of 255: what has more lies outside the contour
}

ObjectPtr ZR_ImportPngCut(const CZR_Path& file, bool withPicture, const CZR_VyrnProgress* progress) {
  auto picture = std::make_unique<CZR_VyrnObjectImage>();
  if (!picture->LoadFromFile(file)) return nullptr;
  const Picture& pixels = *picture->GetPicture();
  // Without holes, all of a picture lies inside: it is not decoded again for that.
  const std::optional<CZR_Image> image =
      pixels.HasHoles() ? picture->LoadImageFile() : CZR_Image(pixels.GetWidth(), pixels.GetHeight(), 8);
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

CZR_VyrnObject* ZR_FindPicturesPair(const CZR_VyrnObject& picture) {
  CZR_VyrnObject* above = picture.GetParent();
  while (above && !above->GetOwn(Attributes::PrintCutGroup)) above = above->GetParent();
  return above;
}

// A cropped picture's outline is cut. A clip that also holds a drawing belongs to that, too.
static bool CropsOnlyPictures(const CZR_VyrnObject& group) {
  bool hasOthers = false;
  group.Walk([&hasOthers](const CZR_VyrnObject& each) {
    hasOthers |= !each.IsGroup() && each.GetKind() != ObjectKind::Image && !ZR_GetGroupClippedBy(each);
  });
  return ZR_IsClipping(group) && !hasOthers;
}

void ZR_TakeCutFromPicture(CZR_VyrnPage& page, const CZR_VyrnObject& picture) {
  for (CZR_VyrnObject* above = picture.GetParent(); above; above = above->GetParent()) {
    if (CropsOnlyPictures(*above)) above->SetCutDrawType(CutDrawType::PrintCutPrint);
  }
  CZR_VyrnObject* const pair = ZR_FindPicturesPair(picture);
  if (!pair) return;
  std::vector<CZR_VyrnObject*> lines;
  for (const ObjectPtr& member : pair->GetChildren()) {
    if (member->GetCutDrawType().value == CutDrawType::PrintCutCut) lines.push_back(member.get());
  }
  pair->SetPrintCutGroup(false);
  page.DeleteObjects(lines);
}

// The picture with what holds nothing else: what crops it alone, and groups around that.
static CZR_VyrnObject& FindWhole(CZR_VyrnObject& picture) {
  CZR_VyrnObject* whole = &picture;
  for (CZR_VyrnObject* above = picture.GetParent(); above->GetKind() == ObjectKind::Group; above = above->GetParent()) {
    int pictures = 0;
    above->Walk([&pictures](const CZR_VyrnObject& each) { pictures += each.GetKind() == ObjectKind::Image; });
    if (above->GetChildren().size() > 1 && !(pictures == 1 && CropsOnlyPictures(*above))) break;
    whole = above;
  }
  return *whole;
}

void ZR_ReplacePicture(CZR_VyrnPage& page, CZR_VyrnObject& picture, bool isPart) {
  CZR_VyrnObject& whole = FindWhole(picture);
  const std::vector<CZR_VyrnObject*> others(page.GetSelection().GetObjects().begin(),
                                            page.GetSelection().GetObjects().end());
  page.MoveSelectionInto(*whole.GetParent(), &whole);
  page.GetSelection().Add(others);
  if (isPart)
    whole.SetVisible(false);
  else
    page.DeleteObjects(std::array{&whole});
}
