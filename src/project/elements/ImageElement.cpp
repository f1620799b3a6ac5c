#include "project/elements/ImageElement.h"

#include "core/crypto/Digest.h"
#include "core/files/RelativePath.h"
#include "core/files/VyrnAppFolders.h"
#include "core/files/WaitForFile.h"
#include "raster/VyrnObjectImage.h"

namespace {

using Source = CZR_VyrnObjectImage::Source;

constexpr std::pair<std::string_view, long CZR_Rect::*> kCrop[] = {{"img_cropl", &CZR_Rect::left},
                                                                   {"img_cropr", &CZR_Rect::right},
                                                                   {"img_cropt", &CZR_Rect::top},
                                                                   {"img_cropb", &CZR_Rect::bottom}};

// Whether a project may link to the file. Working copies and temporary files are deleted when the program ends.
bool CanBeLinked(const CZR_Path& file) {
  const auto isBelow = [&file](CZR_Path folder) {
    return file.GetPath().starts_with(folder.EnsureTrailingSlash().GetPath());
  };
  return ZR_AnswersAtOnce(file) && file.FileExists() && !isBelow(GetAppFolders()[AppFolder::Assets].GetFolder()) &&
         !isBelow(CZR_Path().SetInTemporaryFolder(""));
}

// A picture that is missing stays linked: its file may come back.
void WriteData(const CZR_VyrnObjectImage& image, FieldWriter& fields) {
  const CZR_Path& source = image.GetSource().file;
  fields("img_data_type", image.GetPicture()->IsJpeg() ? "jpg" : "png");
  const bool isLinked = image.IsMissing() ? !source.IsEmpty() : fields.linksImages && CanBeLinked(source);
  if (isLinked && fields.Has(kFrom5)) return fields("rel", ZR_MakeRelativePath(fields.file, source));
  const std::optional<Bytes> bytes = image.GetPicture()->ReadBytes();
  if (!bytes && !image.IsMissing()) throw PictureIsLost{image.GetName().value};
  fields("img_data_sz", bytes ? bytes->size() : 0);
  if (bytes) fields("img_data", *bytes);
}

Point SizeOf(const Picture& picture) {
  return {static_cast<double>(picture.GetWidth()), static_cast<double>(picture.GetHeight())};
}

class ImageReader {
 public:
  ImageReader(CZR_VyrnObjectImage& image, FieldReader& fields, CZR_VyrnVyrpState& state)
      : m_image(image), m_fields(fields), m_state(state) {
    fields("img_w", m_size.x);
    fields("img_h", m_size.y);
    fields("img_src_tmp", m_workingCopy);
  }

  // The outline is the picture's rectangle, whatever the file says.
  void Read() {
    if (m_fields.Find("img_src")) return ReadFirstForm();
    m_fields("img_src2", m_source.file);
    if (m_fields.Has(kFrom5)) ReadCrop();
    if (m_fields.IsExact()) {
      Take(Picture::FromWorkingFile(m_workingCopy), m_source.file);
    } else if (!TakeEmbedded() && !TakeFromFiles()) {
      TakeNone();
    }
  }

 private:
  void ReadCrop() {
    CZR_Rect crop;
    for (const auto& [name, side] : kCrop) {
      if (!m_fields.Find(name)) return;
      m_fields(name, crop.*side);
    }
    m_source.crop = {std::max(crop.left, 0L), std::max(crop.top, 0L), crop.right, crop.bottom};
  }

  void Take(const PicturePtr& picture, const CZR_Path& file) {
    constexpr double kMostPixels = 1e6;
    if (std::min(m_size.x, m_size.y) < 1 || std::max(m_size.x, m_size.y) > kMostPixels)
      m_size = picture ? SizeOf(*picture) : Point{1, 1};
    m_image.Restore(picture, m_size, {file, m_source.crop});
    m_image.ResetToImageSize();
  }

  // Shows the placeholder. The user is asked for a linked file; any other picture counts as left out.
  void TakeNone() {
    Take(nullptr, m_source.file);
    if (m_fields.Has(kFrom5) && !m_source.file.IsEmpty()) {
      m_state.missingImages.insert(m_image.GetId());
    } else {
      ++m_state.leftOut;
    }
  }

  bool TakeEmbedded() {
    const CZR_String text = m_fields.Find("img_data").GetText();
    const PicturePtr picture = text.empty() ? nullptr : m_state.SharePicture(ZR_Sha256Hex(text), [&] {
      return Picture::FromBytes(ZR_Base64Decode(text));
    });
    // Only in version 6 may the element name another size than the PNG in it has.
    if (picture) Take(m_fields.Has(Format::V6) && !picture->IsJpeg() ? Adapted(picture) : picture, {});
    return picture != nullptr;
  }

  // The picture in the size that the element names. If that would take much more memory, it is only shown in that size.
  PicturePtr Adapted(const PicturePtr& picture) const {
    const Point own = SizeOf(*picture);
    const bool isSensible = m_size.x >= 1 && m_size.y >= 1 && m_size.x * m_size.y <= 16 * own.x * own.y;
    std::optional<CZR_Image> image = isSensible && m_size != own ? picture->Decode() : std::nullopt;
    if (!image) return picture;
    image->Premultiply();
    image->Resize(static_cast<long>(m_size.x), static_cast<long>(m_size.y), false);
    return Picture::FromImage(*image);
  }

  bool TakeFromFiles() {
    if (!m_fields.Has(kFrom5)) return TakeFile(m_workingCopy, false) || TakeFile(m_source.file, true);
    const CZR_Path absolute = m_source.file, relative(m_fields.Find("rel").GetText());
    if (!relative.IsEmpty()) m_source.file = ZR_MakeAbsolutePath(relative, m_state.file);
    return TakeFile(m_source.file, true) || TakeFile(absolute, true) || TakeFile(m_workingCopy, false);
  }

  // A working copy is cropped already. A linked file may have got another size since.
  bool TakeFile(const CZR_Path& file, bool isSource) {
    const CZR_Rect* const crop = isSource && m_source.crop ? &*m_source.crop : nullptr;
    const PicturePtr picture = m_state.ReadPicture(file, crop);
    if (!picture) return false;
    if (m_fields.Has(kFrom5)) m_size = SizeOf(*picture);
    Take(picture, isSource ? file : CZR_Path());
    return true;
  }

  // The oldest elements have bare pixels, and their outline only tells the picture's place.
  void ReadFirstForm() {
    m_fields("img_src", m_source.file);
    m_image.UpdateTransform();
    const Point position = m_image.GetPosition();
    const bool hasOutline = !m_image.IsEmpty();
    if (const PicturePtr picture = ZR_ReadBarePixels(m_fields)) {
      Take(picture, {});
    } else if (!TakeFile(m_workingCopy, false) && !TakeFile(m_source.file, true)) {
      TakeNone();
    }
    if (hasOutline) m_image.SetPosition(position.x, position.y);
  }

  CZR_VyrnObjectImage& m_image;
  FieldReader& m_fields;
  CZR_VyrnVyrpState& m_state;
  Point m_size{};
  Source m_source;
  CZR_Path m_workingCopy;
};

}  // namespace

void ZR_WriteImage(const CZR_VyrnObjectImage& image, FieldWriter& fields) {
  const Picture& picture = *image.GetPicture();
  const auto& [source, crop] = image.GetSource();
  fields("img_src2", source.IsEmpty() && !fields.IsExact() ? picture.GetFile() : source);
  fields("thumb_src", "");
  fields("img_src_tmp", picture.GetFile());
  fields("img_w", image.GetImageSize().x);
  fields("img_h", image.GetImageSize().y);
  fields("img_dpix", picture.GetResolution().x);
  fields("img_dpiy", picture.GetResolution().y);
  if (crop && fields.Has(kFrom5))
    for (const auto& [name, side] : kCrop) fields(name, *crop.*side);
  if (!fields.IsExact()) WriteData(image, fields);
}

void ZR_ReadImage(CZR_VyrnObjectImage& image, FieldReader& fields, CZR_VyrnVyrpState& state) {
  if (image.GetOwn(Attributes::CutDrawType) != CutDrawType::None)  // a photographed mat has None, and keeps it
    image.SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutPrint);
  image.SetOwn(Attributes::Weld, false);
  image.SetOwn(Attributes::Style, OutlineStyle::Normal);
  image.SetOwn(Attributes::DashPattern, nullptr);
  ImageReader(image, fields, state).Read();
}

PicturePtr ZR_ReadBarePixels(FieldReader& fields) {
  Point size{1, 1};
  int bits = 1;
  fields("img_w", size.x);
  fields("img_h", size.y);
  fields("img_d", bits);
  const Bytes pixels = ZR_Base64Decode(fields.Find("img_data").GetText());
  CZR_Image image;
  const int bytesPerPixel = bits / 8;
  const bool fits = !pixels.empty() && size.x * size.y * bytesPerPixel == static_cast<double>(pixels.size());
  const bool isMade = fits && image.Create(static_cast<long>(size.x), static_cast<long>(size.y), bits);
  if (!isMade || image.GetPixels().size() != pixels.size()) return nullptr;
  std::ranges::copy(pixels, image.GetPixelAddress(0, 0));
  return Picture::FromImage(image);
}
