#include "printcut/dialogs/Photographs.h"

#include "core/MessageBox.h"
#include "geometry/Matrix.h"
#include "geometry/PageUnits.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"
#include "raster/dialogs/ImageFilePanel.h"
#include "ui/WaitCursor.h"

namespace Text {
constexpr TextId kNoPicture{27000};
}

std::optional<Photograph> ZR_ChoosePhotograph() {
  const CZR_PathList files = ZR_ChooseImageFiles();
  if (files.empty()) return std::nullopt;
  std::optional<CZR_Image> image;
  {
    const CZR_WaitCursor wait;
    image = ZR_LoadImage(files[0]);
  }
  if (!image) {
    ZR_MessageBoxById(Text::kNoPicture, files[0].GetFilename());
    return std::nullopt;
  }
  image->SetAlphaAll(1);  // white paper is the background colour of many a PNG
  return Photograph{files[0].GetFilename(), std::move(*image)};
}

ObjectPtr ZR_MakeScanObject(const CZR_Image& image, std::string_view name, const CZR_DoubleRect& inches) {
  auto object = std::make_unique<CZR_VyrnObjectImage>();
  std::optional<Bytes> file = ZR_EncodeImage(image, ImageFormat::Jpeg, 95);
  if (!file || !object->SetPicture(Picture::FromBytes(std::move(*file)))) return nullptr;
  object->SetName(CZR_String(name));
  const Point pixel = Point{inches.Width() / double(image.GetWidth()), inches.Height() / double(image.GetHeight())};
  object->SetMatrix(CZR_Matrix::Affine(pixel.x * kUnitsPerInch, 0, 0, pixel.y * kUnitsPerInch,
                                       inches.left * kUnitsPerInch, inches.top * kUnitsPerInch),
                    TransformFlags::Store);
  return object;
}
