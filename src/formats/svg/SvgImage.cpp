// The builder's pictures, embedded or beside the drawing.
#include <charconv>
#include <filesystem>

#include "core/codec/Base64.h"
#include "core/files/RelativePath.h"
#include "core/net/Url.h"
#include "formats/svg/SvgBuilder.h"
#include "geometry/Boxes.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"

namespace zrsvgparser {

namespace {

constexpr long kPixelsPerCost = 128;  // the same for bytes of the picture's file

bool TakePrefix(std::string_view& text, std::string_view prefix) {
  if (!ZR_IsEqualNoCase(text.substr(0, prefix.size()), prefix)) return false;
  text.remove_prefix(prefix.size());
  return true;
}

std::optional<Bytes> ReadBelow(const CZR_Path& folder, const std::string& name) {
  const CZR_Path file((std::filesystem::path(folder.GetPath().c_str()) / name).native());
  return ZR_IsFileBelow(file, folder) ? file.ReadWholeFile() : std::nullopt;
}

// The background colour of a picture file becomes transparent, but in a drawing it is a colour like others.
void DropBackground(Bytes& png) {
  constexpr std::size_t kSignature = 8, kAroundData = 12;
  const std::string_view text = ZR_AsText(png);
  if (!text.starts_with("\x89PNG")) return;
  for (std::size_t at = kSignature; at + kAroundData <= text.size();) {
    const std::size_t size =
        kAroundData + (std::size_t(png[at]) << 24 | png[at + 1] << 16 | png[at + 2] << 8 | png[at + 3]);
    const std::string_view type = text.substr(at + 4, 4);
    if (type == "IDAT" || size > text.size() - at) return;
    if (type == "bKGD") {
      png.erase(png.begin() + long(at), png.begin() + long(at + size));
      return;
    }
    at += size;
  }
}

std::optional<Bytes> ReadLink(std::string_view link, const CZR_Path& folder) {
  if (TakePrefix(link, "data:")) {
    link.remove_prefix(std::min(link.find(';'), link.size()));
    return TakePrefix(link, ";base64,") ? std::optional(ZR_Base64Decode(link)) : std::nullopt;
  }
  TakePrefix(link, "file://");
  std::optional<Bytes> bytes = ReadBelow(folder, std::string(link));
  return bytes ? std::move(bytes) : ReadBelow(folder, CZR_Url::Decode(link));
}

void Recolor(CZR_Image& image, Recoloring how) {
  if (image.GetBitsPerPixel() != 32) image.AddAlpha();
  image.Unpremultiply();
  for (long y = 0; y < image.GetHeight(); ++y) {
    for (long x = 0; x < image.GetWidth(); ++x) {
      std::uint8_t* const pixel = image.GetPixelAddress(x, y);
      for (int i = 0; i < 3; ++i) pixel[i] = how == Recoloring::White ? 255 : 255 - pixel[i];
    }
  }
}

// A preview leaves no working copy, which would stay on the disk until the program ends.
PicturePtr MakePicture(Bytes file, bool isPreview, Recoloring how) {
  if (!isPreview && how == Recoloring::None) return Picture::FromBytes(std::move(file));
  std::optional<CZR_Image> image = ZR_DecodeImage(file);
  if (!image) return nullptr;
  if (how != Recoloring::None) Recolor(*image, how);
  return isPreview ? Picture::ForPreview(*image) : Picture::FromImage(*image);
}

// Gives the part of the picture that is seen in the area. `toArea` leads the whole picture there, and in the end the
// part. Null: nothing is seen, or the picture cannot be cut.
ObjectPtr CutSlice(const CZR_VyrnObject& whole, CZR_Matrix& toArea, const CZR_DoubleRect& area) {
  const PicturePtr& picture = ZR_AsImage(whole)->GetPicture();
  const CZR_DoubleRect box = ZR_MapBox(toArea.GetInverse(), area), &all = whole.GetBounds();
  const double perUnit = double(picture->GetWidth()) / all.Width();
  const auto pixel = [perUnit](double at, double from, long most) {
    return std::clamp(std::lround((at - from) * perUnit), 0L, most);
  };
  const CZR_Rect kept{pixel(box.left, all.left, picture->GetWidth()), pixel(box.top, all.top, picture->GetHeight()),
                      pixel(box.right, all.left, picture->GetWidth()),
                      pixel(box.bottom, all.top, picture->GetHeight())};
  const std::optional<CZR_Image> pixels = kept.Width() > 0 && kept.Height() > 0 ? picture->Decode() : std::nullopt;
  auto slice = std::make_unique<CZR_VyrnObjectImage>();
  if (!pixels || !slice->SetPicture(Picture::FromImage(*pixels, &kept))) return nullptr;
  toArea = SvgFitViewBox(slice->GetBounds(), area, "none");
  return slice;
}

}  // namespace

const CZR_VyrnObject* SvgBuilder::LoadImage(const SvgNode& node, Recoloring recoloring) {
  const auto [known, isNew] = m_images.try_emplace({&node, recoloring});
  if (!isNew) return known->second.get();
  std::optional<Bytes> bytes = ReadLink(node.GetLink(), m_folder);
  if (bytes) DropBackground(*bytes);
  const bool isPreview = HasAny(m_flags, ImportFlags::Preview);
  const bool isRead = bytes && Spend(std::ssize(*bytes) / kPixelsPerCost);
  const PicturePtr picture = isRead ? MakePicture(std::move(*bytes), isPreview, recoloring) : nullptr;
  auto image = std::make_unique<CZR_VyrnObjectImage>();
  if (picture && Spend(picture->GetWidth() * picture->GetHeight() / kPixelsPerCost) && image->SetPicture(picture)) {
    known->second = std::move(image);
  }
  return known->second.get();
}

void SvgBuilder::AddImage(const SvgNode& node, const State& state, Objects& out) {
  const CZR_VyrnObject* const loaded = LoadImage(node, state.recoloring);
  if (!loaded) {
    ++m_unread;
    const bool isLink = !ZR_IsEqualNoCase(node.GetLink().substr(0, 5), "data:");
    if (isLink) {
      m_links.insert(&node);
    } else {
      LeaveOut(node, Text::kPictures);
    }
    return;
  }
  const CZR_DoubleRect whole = loaded->GetBounds();
  const Point at = state.ReadPoint(node, "x", "y");
  Point size = state.ReadPoint(node, "width", "height");
  if (size.x < 0 || size.y < 0) return;
  if (size.x == 0 || size.y == 0) size = {whole.Width(), whole.Height()};  // one side alone has never counted
  const CZR_DoubleRect area{at.x, at.y, at.x + size.x, at.y + size.y};
  const std::string_view fit = node.Get("preserveAspectRatio");
  CZR_Matrix matrix = SvgFitViewBox(whole, area, fit);
  // With "slice" the picture fills the area, and what lies beyond it is cut off.
  ObjectPtr image = fit.ends_with("slice") ? CutSlice(*loaded, matrix, area) : nullptr;
  if (!image) image = loaded->Duplicate(DuplicateFlags::Geometry);
  matrix.Concat(state.matrix);
  image->Transform(matrix, TransformFlags::Store);
  if (!std::isnormal(matrix.GetDeterminant()) || !SvgIsWithinReach(image->GetBounds()))
    return LeaveOut(node, Text::kPictures);
  image->SetOwn(Attributes::Visible, !state.hidden);
  image->SetOwn(Attributes::FillAlpha, state.opacity);
  out.push_back(std::move(image));
}

}  // namespace zrsvgparser
