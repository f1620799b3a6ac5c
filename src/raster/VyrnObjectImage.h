// A picture on a page: printed, never cut. Its outline is the picture's rectangle in pixels, and its matrix is never
// baked into that. FillAlpha is its opacity.
#pragma once

#include "document/objects/VyrnObject.h"
#include "raster/Picture.h"

class CZR_VyrnObjectImage : public CZR_VyrnObject {
 public:
  struct Source {                    // where the picture can be had again
    CZR_Path file{};                 // empty: nowhere, as after an effect
    std::optional<CZR_Rect> crop{};  // the pixels of that file that were kept
  };

  CZR_VyrnObjectImage();  // shows the placeholder
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectImage>(); }
  ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const override;  // shares the picture

  // False: it is as it was. The matrix stays; sizeByResolution scales it from a unit a pixel to the picture's inches.
  bool LoadFromFile(const CZR_Path& file, const CZR_Rect* crop = nullptr);  // sized by resolution, and named after it
  bool ReloadFromFile(const CZR_Path& file);                                // with the crop that it has
  bool SetImage(const CZR_Image& image, bool sizeByResolution = false);
  bool SetPicture(PicturePtr picture, bool sizeByResolution = false);
  void ReplacePicture(PicturePtr picture);  // stretched over the rectangle that it has
  // Readers: the outline and the matrix are theirs to set.
  void Restore(PicturePtr picture, Point imageSize, Source source);
  void ResetToImageSize();  // the outline

  const PicturePtr& GetPicture() const { return m_picture; }  // never null
  bool IsMissing() const { return m_picture == Picture::Placeholder(); }
  const Source& GetSource() const { return m_source; }
  Point GetImageSize() const { return m_imageSize; }  // of its rectangle: the picture's pixels, unless it is stretched
  CZR_Matrix GetImageMatrix() const;                  // from the picture's pixels to the page's units
  std::optional<CZR_Image> LoadImageFile() const { return m_picture->Decode(); }       // all its pixels
  std::optional<Bytes> GetStoredBytes() const { return m_picture->ReadPlainBytes(); }  // JPEG or PNG, to embed

  bool CanBeCut() const override { return false; }
  void ApplyMatrix(const CZR_Matrix& matrix, TransformFlags flags) override;
  void BakeTransform() override {}
  void MapPoints(const std::function<Point(Point)>&, TransformFlags) override {}  // pixels do not bend

  // DrawFlags::PreviewFill makes it paler, and DrawFlags::FullResolution is for output.
  void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const override;

 protected:
  void Show(const CZR_Matrix& own, const CZR_Matrix& outer) override;

 private:
  PicturePtr m_picture = Picture::Placeholder();
  Point m_imageSize{1, 1};
  Source m_source;
  CZR_Matrix m_shown;  // what the outline is seen through: during a drag that is more than the stored matrices
};

// Cameras and screens say 72 dots an inch, or nothing, whatever they show.
bool ZR_StatesSize(const CZR_Image& image);
// If it is so: that of the whole picture in inches, also where it has a cut line around what is seen of it.
std::optional<Point> ZR_GetUnstatedSize(const CZR_VyrnObject& picture);

// Null: it is none. Patterns have the kind of images, too.
inline const CZR_VyrnObjectImage* ZR_AsImage(const CZR_VyrnObject& object) {
  return object.GetKind() == ObjectKind::Image ? dynamic_cast<const CZR_VyrnObjectImage*>(&object) : nullptr;
}
inline CZR_VyrnObjectImage* ZR_AsImage(CZR_VyrnObject& object) {
  return const_cast<CZR_VyrnObjectImage*>(ZR_AsImage(std::as_const(object)));
}
