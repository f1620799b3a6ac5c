// Where pictures come from, and their files.
#include "raster/Picture.h"

#include <atomic>
#include <map>
#include <mutex>

#include "core/color/Random.h"
#include "core/files/VyrnAppFolders.h"
#include "core/files/WaitForFile.h"
#include "raster/codecs/ImageFormats.h"

namespace {

constexpr int kWorkingEffort = 3;  // of packing a PNG: the user waits for it

// The pictures in use, by their files. So an object that undo brings back shares the pixels of its copies.
class LivingPictures {
 public:
  static LivingPictures& Get() {
    static LivingPictures all;
    return all;
  }
  PicturePtr Find(const CZR_Path& file) {
    const std::lock_guard lock(m_lock);
    const auto found = m_pictures.find(file.GetPath());
    return found == m_pictures.end() ? nullptr : found->second.lock();
  }
  // A picture whose file could not be written stays in memory: undo could not read it again.
  PicturePtr Add(const CZR_Path& file, PicturePtr picture, bool isWritten = true) {
    const std::lock_guard lock(m_lock);
    m_pictures[file.GetPath()] = picture;
    if (!isWritten) m_unwritten.push_back(picture);
    return picture;
  }

 private:
  std::mutex m_lock;
  std::map<CZR_String, std::weak_ptr<const Picture>> m_pictures;
  std::vector<PicturePtr> m_unwritten;
};

const CZR_Path& AssetsFolder() { return GetAppFolders()[AppFolder::Assets]; }

// No file of an earlier run is replaced: one that was killed may have documents that are still to be recovered.
CZR_Path NameNewFile(std::string_view ending) {
  static std::atomic<long> serial = 0;
  CZR_Path file;
  do {
    file.SetInFolder(ZR_FormatText("img_%d_%d.%s", ++serial, ZR_RandRange(999999, 1), ending), AssetsFolder());
  } while (file.FileExists());
  return file;
}

// A file on a server that does not answer counts as missing: projects may name one.
std::optional<Bytes> ReadRegularFile(const CZR_Path& file) {
  return ZR_AnswersAtOnce(file) && ZR_IsPlainFile(file) ? file.ReadWholeFile() : std::nullopt;
}

CZR_Image Cropped(const CZR_Image& image, const CZR_Rect& crop) {
  const long left = std::clamp(crop.left, 0L, image.GetWidth()), top = std::clamp(crop.top, 0L, image.GetHeight());
  CZR_Image part(std::clamp(crop.right, left, image.GetWidth()) - left,
                 std::clamp(crop.bottom, top, image.GetHeight()) - top, image.GetBitsPerPixel());
  part.m_nDpiX = image.m_nDpiX;
  part.m_nDpiY = image.m_nDpiY;
  for (long y = 0; y < part.GetHeight(); ++y)
    std::copy_n(image.GetPixelAddress(left, top + y), part.GetRowBytes(), part.GetPixelAddress(0, y));
  return part;
}

// Makes an image of cairo's pixels.
CZR_Image MakeImage(const std::uint32_t* pixels, long width, long height, bool isOpaque) {
  CZR_Image image(width, height, isOpaque ? 24 : 32);
  image.SetHasAlpha(!isOpaque);
  image.MarkPremultiplied();
  std::uint8_t* to = image.GetPixelAddress(0, 0);
  for (const std::uint32_t pixel : std::span(pixels, static_cast<std::size_t>(width * height))) {
    for (const int shift : {16, 8, 0}) *to++ = static_cast<std::uint8_t>(pixel >> shift);
    if (!isOpaque) *to++ = static_cast<std::uint8_t>(pixel >> 24);
  }
  return image;
}

}  // namespace

PicturePtr Picture::Store(const CZR_Image& image, Bytes file, bool isPlain) {
  Picture picture(image);
  picture.m_isJpeg = ZR_FindImageFormat(file) == ImageFormat::Jpeg;
  picture.m_isPlain = isPlain;
  const CZR_Path path = picture.m_file = NameNewFile(picture.m_isJpeg ? "jpg" : "png");
  if (!AssetsFolder().IsDirectory()) GetAppFolders().CreateFolders();
  const bool isWritten = path.WriteWholeFile(ZR_AsText(file));
  if (!isWritten) picture.m_unwritten = std::move(file);
  return LivingPictures::Get().Add(path, std::make_shared<Picture>(std::move(picture)), isWritten);
}

PicturePtr Picture::FromBytes(Bytes file, const CZR_Rect* crop) {
  bool isPlain = true;
  const std::optional<CZR_Image> image = ZR_DecodeImage(file, &isPlain);
  if (!image) return nullptr;
  if (crop) return FromImage(*image, crop);
  const std::optional<ImageFormat> format = ZR_FindImageFormat(file);
  const bool isKept = format == ImageFormat::Jpeg || (format == ImageFormat::Png && isPlain);
  return isKept ? Store(*image, std::move(file), isPlain) : FromImage(*image);
}

PicturePtr Picture::FromFile(const CZR_Path& file, const CZR_Rect* crop) {
  std::optional<Bytes> bytes = ReadRegularFile(file);
  return bytes ? FromBytes(std::move(*bytes), crop) : nullptr;
}

PicturePtr Picture::FromImage(const CZR_Image& image, const CZR_Rect* crop) {
  if (crop) return FromImage(Cropped(image, *crop));
  std::optional<Bytes> png = image.EncodePng(kWorkingEffort);
  return png ? Store(image, std::move(*png), true) : nullptr;
}

PicturePtr Picture::ForPreview(const CZR_Image& image) {
  return image.IsEmpty() ? nullptr : std::make_shared<Picture>(Picture(image));
}

PicturePtr Picture::FromWorkingFile(const CZR_Path& file) {
  if (PicturePtr living = LivingPictures::Get().Find(file)) return living;
  if (file.GetFolder() != AssetsFolder()) {  // that folder may go at any time
    PicturePtr copy = FromFile(file);
    return copy ? LivingPictures::Get().Add(file, std::move(copy)) : nullptr;
  }
  const Bytes bytes = ReadRegularFile(file).value_or(Bytes{});
  bool isPlain = true;
  const std::optional<CZR_Image> image = ZR_DecodeImage(bytes, &isPlain);
  if (!image) return nullptr;
  Picture picture(*image);
  picture.m_isJpeg = ZR_FindImageFormat(bytes) == ImageFormat::Jpeg;
  picture.m_isPlain = isPlain;
  picture.m_file = file;
  return LivingPictures::Get().Add(file, std::make_shared<Picture>(std::move(picture)));
}

const PicturePtr& Picture::Placeholder() {
  static const PicturePtr placeholder = [] {
    CZR_Image pixel(1, 1, 32);
    pixel.FillPacked(0xC0C0C0);
    pixel.SetAlphaAll(0.5);
    return ForPreview(pixel);
  }();
  return placeholder;
}

// If the file is gone, as after somebody has tidied the folder, the pixels in memory are packed again.
std::optional<Bytes> Picture::ReadBytes() const {
  constexpr int kQuality = 95;
  if (!m_unwritten.empty()) return m_unwritten;
  std::optional<Bytes> bytes = m_file.ReadWholeFile();
  const Level& shown = m_levels.front();
  if (bytes || m_file.IsEmpty() || shown.width != m_width || shown.height != m_height) return bytes;
  CZR_Image image = MakeImage(shown.pixels.get(), m_width, m_height, m_isOpaque);
  image.m_nDpiX = m_resolution.x;
  image.m_nDpiY = m_resolution.y;
  return ZR_EncodeImage(image, m_isJpeg ? ImageFormat::Jpeg : ImageFormat::Png, kQuality);
}

std::optional<Bytes> Picture::ReadPlainBytes() const {
  if (m_isPlain) return ReadBytes();
  const std::optional<CZR_Image> image = Decode();
  return image ? image->EncodePng(kWorkingEffort) : std::nullopt;
}

std::optional<CZR_Image> Picture::Decode() const {
  const std::optional<Bytes> bytes = ReadBytes();
  return bytes ? ZR_DecodeImage(*bytes) : std::nullopt;
}
