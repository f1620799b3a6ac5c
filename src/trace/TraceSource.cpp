#include "trace/TraceSource.h"

#include <cmath>

#include "document/VyrnPage.h"
#include "draw/DrawContext.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"
#include "trace/PngCut.h"

namespace {

// What is transparent is paper, whatever colour the file hides there.
void PutOnWhite(CZR_Image& image) {
  if (image.GetBitsPerPixel() != 32) return;
  bool hasAlpha = false;
  for (long y = 0; y < image.GetHeight(); ++y)
    for (long x = 0; x < image.GetWidth(); ++x) {
      std::uint8_t* const pixel = image.GetPixelAddress(x, y);
      if (pixel[3] == 255) continue;
      hasAlpha = true;
      for (int i = 0; i < 3; ++i) pixel[i] = std::uint8_t(255 - (255 - pixel[i]) * pixel[3] / 255);
    }
  image.SetHasAlpha(hasAlpha);
}

CZR_Matrix PixelsToUnits(long dpiX, long dpiY) {
  return CZR_Matrix::Scaling(kUnitsPerInch / std::max(dpiX, 1L), kUnitsPerInch / std::max(dpiY, 1L));
}

}  // namespace

std::optional<TraceSource> TraceSource::FromFile(const CZR_Path& file) {
  std::optional<CZR_Image> image = ZR_LoadImage(file);
  if (!image) return std::nullopt;
  PutOnWhite(*image);
  const CZR_Matrix toPage = PixelsToUnits(image->m_nDpiX, image->m_nDpiY);
  return TraceSource{std::move(*image), toPage, file.GetFilename(), file};
}

// The dots an inch that a picture is traced with. A picture that was made smaller on the page has more than it states,
// so that none of its pixels is lost.
static CZR_Point<long> FindDensity(const CZR_VyrnObjectImage& picture) {
  constexpr double kLongestSide = 30'000;  // a surface has 32,767 pixels at most
  const CZR_Matrix toUnits = picture.GetImageMatrix();
  const Point corner = toUnits.TransformPoint({});
  const double pixel = std::min(ZR_Distance(toUnits.TransformPoint({1, 0}), corner),
                                ZR_Distance(toUnits.TransformPoint({0, 1}), corner));
  const double longest = std::max(picture.GetWidth(), picture.GetHeight());
  const long own = std::lround(std::min(kUnitsPerInch / std::max(pixel, 1e-6), kLongestSide / std::max(longest, 1e-3)));
  const CZR_Point<long> stated = picture.GetPicture()->GetResolution();
  return {std::max(stated.x, own), std::max(stated.y, own)};
}

std::optional<TraceSource> TraceSource::FromObject(const CZR_VyrnObject& object) {
  const auto* const picture = ZR_AsImage(object);
  if (!picture || picture->IsMissing()) return std::nullopt;
  const auto [dpiX, dpiY] = FindDensity(*picture);
  const long width = std::lround(object.GetWidth() * dpiX), height = std::lround(object.GetHeight() * dpiY);
  CZR_Matrix toPage = PixelsToUnits(dpiX, dpiY);
  toPage.Translate(object.GetBounds().left, object.GetBounds().top);

  CZR_DrawContext context;
  if (!context.CreateSurface(width, height, SurfaceKind::Rgb) || context.GetPixelWidth() < width ||
      context.GetPixelHeight() < height)
    return std::nullopt;
  context.SetResolution(dpiX, dpiY);
  context.FillAll(0xFFFFFF);
  context.Transform(toPage.GetInverse());
  object.Draw(context, DrawFlags::Fill | DrawFlags::Hidden | DrawFlags::FullResolution, {});
  // The pair of a picture and its cut line has the file's name.
  const CZR_VyrnObject* const pair = ZR_FindPicturesPair(object);
  TraceSource source{context.CreateImage(), toPage, (pair ? *pair : object).GetName().value, {}, object.GetId()};
  source.image.SetHasAlpha(false);
  ObjectPtr original = object.Duplicate(DuplicateFlags::Geometry);
  original->SetMatrix(object.GetAccumulatedMatrix(), TransformFlags::Store);
  source.original = std::move(original);
  return source.image.IsEmpty() ? std::nullopt : std::optional(std::move(source));
}

ObjectPtr TraceSource::MakeImageObject(const CZR_Rect& pixels) const {
  if (original && pixels == image.GetRect()) return original->Duplicate(DuplicateFlags::Geometry);
  auto object = std::make_unique<CZR_VyrnObjectImage>();
  if (IsFile()) {
    if (!object->LoadFromFile(file, pixels == image.GetRect() ? nullptr : &pixels)) return nullptr;
  } else {
    CZR_Image part(pixels.Width(), pixels.Height(), 24);
    part.m_nDpiX = image.m_nDpiX;
    part.m_nDpiY = image.m_nDpiY;
    image.CopyInto(part, -pixels.left, -pixels.top);
    if (!object->SetImage(part, true)) return nullptr;
  }
  const Point corner = toPage.TransformPoint({double(pixels.left), double(pixels.top)});
  object->SetPosition(corner.x / kUnitsPerInch, corner.y / kUnitsPerInch);
  return object;
}

const CZR_VyrnObject* ZR_FindBackgroundPicture(const CZR_VyrnPage& page) {
  if (page.GetScanBackground()) return page.GetScanBackground().get();
  const CZR_VyrnObject* const canvas = page.GetCanvasBackground().get();
  return canvas && canvas->IsGroup() ? canvas->GetChild(0) : canvas;
}
