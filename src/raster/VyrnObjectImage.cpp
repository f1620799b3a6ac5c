/*
 * Gives a shared picture an outline and a matrix, so that it is loaded, transformed and drawn as
 * an object of a page. New pixels pass through SetPicture and ReplacePicture to Restore, which
 * stores picture, size and source together. Show keeps the matrix that GetImageMatrix combines
 * with the picture's scale when Draw paints.
 */
#include "raster/VyrnObjectImage.h"

#include "document/objects/ObjectShaping.h"
#include "document/objects/TreeDrawing.h"
#include "geometry/PageUnits.h"

CZR_VyrnObjectImage::CZR_VyrnObjectImage() : CZR_VyrnObject(ObjectKind::Image) {
  SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutPrint);
}

ObjectPtr CZR_VyrnObjectImage::Duplicate(DuplicateFlags what, CopyFlags properties) const {
  ObjectPtr copy = CZR_VyrnObject::Duplicate(what, properties | CopyFlags::Names);
  auto& image = static_cast<CZR_VyrnObjectImage&>(*copy);
  image.Restore(m_picture, m_imageSize, m_source);
  if (HasAny(what, DuplicateFlags::Geometry)) image.m_shown = m_shown;
  return copy;
}

bool CZR_VyrnObjectImage::LoadFromFile(const CZR_Path& file, const CZR_Rect* crop) {
  if (!SetPicture(Picture::FromFile(file, crop), true)) return false;
  // Set after SetPicture, which empties m_source on its way through Restore. A failed load returns
  // earlier and keeps the old source.
  m_source = {file, crop ? std::optional(*crop) : std::nullopt};
  SetName(file.GetFilename());
  SetLibrary(file.GetFilename());
  return true;
}

bool CZR_VyrnObjectImage::ReloadFromFile(const CZR_Path& file) {
  // Copied first, since SetPicture empties the crop too.
  const std::optional<CZR_Rect> crop = m_source.crop;
  if (!SetPicture(Picture::FromFile(file, crop ? &*crop : nullptr))) return false;
  m_source = {file, crop};
  return true;
}

bool CZR_VyrnObjectImage::SetImage(const CZR_Image& image, bool sizeByResolution) {
  return SetPicture(Picture::FromImage(image), sizeByResolution);
}

bool CZR_VyrnObjectImage::SetPicture(PicturePtr picture, bool sizeByResolution) {
  if (!picture) return false;
  // Read before the picture is moved away. ReplacePicture keeps this size, and ResetToImageSize
  // builds the outline from it.
  m_imageSize = {static_cast<double>(picture->GetWidth()), static_cast<double>(picture->GetHeight())};
  ReplacePicture(std::move(picture));
  ResetToImageSize();
  const CZR_Point<long> dpi = m_picture->GetResolution();
  // 600 pixels at 300 dots an inch are a 600-unit outline, scaled by kUnitsPerInch / 300 to 2
  // inches. Neither divisor is 0, as Picture stores 72 for a resolution of 0 or less.
  if (sizeByResolution)
    ZR_Scale(*this, kUnitsPerInch / static_cast<double>(dpi.x), kUnitsPerInch / static_cast<double>(dpi.y));
  return true;
}

void CZR_VyrnObjectImage::ReplacePicture(PicturePtr picture) {
  Restore(std::move(picture), m_imageSize, {});
  SetModified();
}

void CZR_VyrnObjectImage::Restore(PicturePtr picture, Point imageSize, Source source) {
  // Null becomes the placeholder, so GetImageMatrix and Draw can use m_picture unchecked.
  m_picture = picture ? std::move(picture) : Picture::Placeholder();
  m_imageSize = imageSize;
  m_source = std::move(source);
}

void CZR_VyrnObjectImage::ResetToImageSize() {
  ClearPaths();
  CZR_VyrnPathList& outline = GetPathList();
  outline.MoveTo(PathEnd::Open, 0, 0);
  outline.LineTo(m_imageSize.x, 0);
  outline.LineTo(m_imageSize.x, m_imageSize.y);
  outline.LineTo(0, m_imageSize.y);
  outline.EndPath(PathEnd::Close);
  UpdateTransform();
}

CZR_Matrix CZR_VyrnObjectImage::GetImageMatrix() const {
  // If a picture 400 pixels wide replaced one of 800, the factor is 2: pixel 100 lies at 200 in
  // the outline, and m_shown takes it to the page.
  return CZR_Matrix::Multiply(CZR_Matrix::Scaling(m_imageSize.x / static_cast<double>(m_picture->GetWidth()),
                                                  m_imageSize.y / static_cast<double>(m_picture->GetHeight())),
                              m_shown);
}

void CZR_VyrnObjectImage::ApplyMatrix(const CZR_Matrix& matrix, TransformFlags flags) {
  CZR_VyrnObject::ApplyMatrix(matrix, flags & ~TransformFlags::CommitFirst);
}

void CZR_VyrnObjectImage::Show(const CZR_Matrix& own, const CZR_Matrix& outer) {
  CZR_VyrnObject::Show(own, outer);
  m_shown = CZR_Matrix::Multiply(own, outer);
}

void CZR_VyrnObjectImage::Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const {
  if (ZR_IsLeftOut(*this, flags)) return;
  if (HasAny(flags, DrawFlags::PathOnly)) return CZR_VyrnObject::Draw(context, flags, colors);
  if (HasAny(flags, DrawFlags::LayerColor | DrawFlags::OutlineAll)) {
    // These modes paint no pixels, at most the unfilled outline, and under a parent with
    // PrintCutGroup not even that.
    const bool hasContour = GetParent() && GetParent()->GetOwn(Attributes::PrintCutGroup);
    if (!hasContour) CZR_VyrnObject::Draw(context, flags & ~DrawFlags::Fill, colors);
    return;
  }
  const double paler = HasAny(flags, DrawFlags::PreviewFill) ? colors.previewFill : 1;
  m_picture->Paint(context, GetImageMatrix(),
                   {GetOwn(Attributes::FillAlpha) * paler, HasAny(flags, DrawFlags::FullResolution)});
}

// Programs and cameras that know none write 72 or 96.
static constexpr long kUsualDpi = 96;

bool ZR_StatesSize(const CZR_Image& image) { return image.m_nDpiX > kUsualDpi; }

std::optional<Point> ZR_GetUnstatedSize(const CZR_VyrnObject& picture) {
  const CZR_VyrnObjectImage* const image = ZR_AsImage(picture.GetChildren().empty() ? picture : *picture.GetChild(0));
  // An image without a resolution counts too, as Picture stores 72 for it. Exactly 96 is still
  // unstated, in step with ZR_StatesSize.
  const bool isUnstated = image && image->GetPicture()->GetResolution().x <= kUsualDpi;
  return isUnstated ? std::optional(image->GetSize()) : std::nullopt;
}
