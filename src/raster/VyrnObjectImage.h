// A picture on a page. It is printed, never cut. Its outline is the picture's rectangle, a unit a pixel, and its matrix
// is never baked into that. FillAlpha is its opacity.
#pragma once

#include "document/objects/VyrnObject.h"
#include "raster/Picture.h"

class CZR_VyrnObjectImage : public CZR_VyrnObject {
 public:
  struct Source {                    // where the picture came from, so that it can be loaded again
    CZR_Path file{};                 // empty: from nowhere, as after an effect
    std::optional<CZR_Rect> crop{};  // the part of that file that is shown
  };

  CZR_VyrnObjectImage();  // shows the placeholder
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectImage>(); }
  ObjectPtr Duplicate(DuplicateFlags what, CopyFlags properties = CopyFlags::All) const override;  // shares the picture

  // False: nothing has changed. With sizeByResolution the matrix scales the picture to its size in
  // inches; otherwise it stays.
  bool LoadFromFile(const CZR_Path& file, const CZR_Rect* crop = nullptr);  // sized by resolution; named after the file
  bool ReloadFromFile(const CZR_Path& file);                                // with the same crop
  bool SetImage(const CZR_Image& image, bool sizeByResolution = false);
  bool SetPicture(PicturePtr picture, bool sizeByResolution = false);
  void ReplacePicture(PicturePtr picture);  // stretched to the object's present rectangle
  // For readers, which set outline and matrix themselves.
  void Restore(PicturePtr picture, Point imageSize, Source source);
  void ResetToImageSize();  // gives the outline that size

  const PicturePtr& GetPicture() const { return m_picture; }  // never null
  bool IsMissing() const { return m_picture == Picture::Placeholder(); }
  const Source& GetSource() const { return m_source; }
  // The size of the object's rectangle: the picture's pixels, unless the picture was replaced.
  Point GetImageSize() const { return m_imageSize; }
  CZR_Matrix GetImageMatrix() const;  // from the picture's pixels to the page, in units
  std::optional<CZR_Image> LoadImageFile() const { return m_picture->Decode(); }       // all pixels
  std::optional<Bytes> GetStoredBytes() const { return m_picture->ReadPlainBytes(); }  // JPEG or PNG, to be embedded

  bool CanBeCut() const override { return false; }
  void ApplyMatrix(const CZR_Matrix& matrix, TransformFlags flags) override;
  void BakeTransform() override {}
  void MapPoints(const std::function<Point(Point)>&, TransformFlags) override {}  // does nothing: pixels do not bend

  // DrawFlags::PreviewFill makes it paler, and DrawFlags::FullResolution is for output.
  void Draw(CZR_DrawContext& context, DrawFlags flags, const DrawColors& colors) const override;

 protected:
  void Show(const CZR_Matrix& own, const CZR_Matrix& outer) override;

 private:
  PicturePtr m_picture = Picture::Placeholder();
  Point m_imageSize{1, 1};
  Source m_source;
  CZR_Matrix m_shown;  // the matrix through which it is seen; during a drag it differs from the stored ones
};

// False: the file says 72 dots an inch, or nothing, as cameras and screens do whatever a picture shows.
bool ZR_StatesSize(const CZR_Image& image);
// For an import, which shrinks a picture to the mat if its file states no size: the size in inches that it got by 72
// dots an inch. None: the file states one. `picture` may also be a cut line with the picture as its child, which is
// seen only within it; then the size is still that of the whole picture.
std::optional<Point> ZR_GetUnstatedSize(const CZR_VyrnObject& picture);

// Null: the object is no image. Check it by this: patterns have the same kind.
inline const CZR_VyrnObjectImage* ZR_AsImage(const CZR_VyrnObject& object) {
  return object.GetKind() == ObjectKind::Image ? dynamic_cast<const CZR_VyrnObjectImage*>(&object) : nullptr;
}
inline CZR_VyrnObjectImage* ZR_AsImage(CZR_VyrnObject& object) {
  return const_cast<CZR_VyrnObjectImage*>(ZR_AsImage(std::as_const(object)));
}
