// The current record of an object, and that of a picture.
#include "project/binary/ObjectStream.h"

#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/style/VyrnStrokeManager.h"
#include "generators/VyrnPatternFill.h"
#include "geometry/Lines.h"
#include "project/binary/RecordHead.h"
#include "project/elements/Fields.h"
#include "raster/VyrnObjectImage.h"

namespace {

constexpr std::uint32_t kMarker = 0xAABBCCDD;  // ends a fill and a stroke; readers pass over it
constexpr std::size_t kMostPaths = 0xFFFF, kDashLengths = 8;
enum ImageData : std::uint8_t { kNoData, kJpegData, kPngData };

// The object whose outline is shown: the given one, or the result of its effect or style.
const CZR_VyrnObject& ShownFor(const CZR_VyrnObject& object) {
  const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::All);
  if (&outline == &object.GetPathList()) return object;
  return object.GetEffectObject() ? *object.GetEffectObject() : *object.GetStyleObject();
}

class Writer {
 public:
  explicit Writer(std::uint32_t key) : m_key(key) {}
  const Bytes& GetBytes() { return m_stream.GetByteVector(); }

  bool Write(const CZR_VyrnObject& object, int depth) {
    if (depth > kDeepestRecord) return false;
    if (const CZR_VyrnObjectImage* const image = ZR_AsImage(object)) return WriteImage(*image);
    // Stones and lattices have a name and colours of their own, which go with their outline.
    const CZR_VyrnObject* const result = object.GetEffectObject();
    const CZR_VyrnObject& source = result && object.GetOwn(Attributes::Effect)->BecomesOutline() ? *result : object;
    const RecordOffsets offsets = ZR_WriteRecordHead(source, m_key, m_stream);
    m_stream.WriteUInt8(std::uint8_t(source.GetKind()));
    // The path that carries a text is not cut. A record does not say that it carries one, so it says "not cut".
    m_stream.WriteUInt8(
        std::uint8_t(ZR_CarriesText(object) ? CutDrawType::None : source.GetOwn(Attributes::CutDrawType)));
    WriteFill(source);
    WriteStroke(source);
    WriteMatrix(object.GetTransform());
    m_stream.WriteUInt32(std::uint32_t(object.GetChildren().size()) + offsets.OfChildCount());
    return WriteOutline(object, offsets) && std::ranges::all_of(object.GetChildren(), [&](const ObjectPtr& child) {
             m_stream.WriteUInt8(std::uint8_t(child->GetKind()));  // first, as pictures have another record
             return Write(*child, depth + 1);
           });
  }

 private:
  bool WriteImage(const CZR_VyrnObjectImage& image) {
    const Picture& picture = *image.GetPicture();
    const std::optional<Bytes> bytes = image.IsMissing() ? Bytes{} : picture.ReadBytes();
    if (!bytes || bytes->size() > UINT32_MAX) return false;
    m_stream.WriteUInt32(0);  // not used
    const RecordOffsets offsets = ZR_WriteRecordHead(image, m_key, m_stream);
    m_stream.WriteUInt32(std::uint32_t(picture.GetWidth()));
    m_stream.WriteUInt32(std::uint32_t(picture.GetHeight()));
    m_stream.WriteUInt8(image.IsMissing() ? kNoData : picture.IsJpeg() ? kJpegData : kPngData);
    m_stream.WriteUInt32(std::uint32_t(bytes->size()));
    m_stream.WriteBytes(ZR_AsText(*bytes));
    WriteMatrix(image.GetTransform());
    return WriteOutline(image, offsets);
  }

  void WriteFill(const CZR_VyrnObject& object) {
    const FillType type = object.GetOwn(Attributes::FillType);
    const CZR_VyrnPatternFill* const pattern = type == FillType::Pattern ? CZR_VyrnPatternFill::Of(object) : nullptr;
    m_stream.WriteUInt8(std::uint8_t(pattern || type == FillType::None ? type : FillType::Color));
    m_stream.WriteUInt32(object.GetOwn(Attributes::FillColor).GetPacked());
    m_stream.WriteFloat(float(object.GetOwn(Attributes::FillAlpha)));
    m_stream.WriteUInt32(kMarker);
    if (pattern) pattern->WriteBinary(m_stream);
  }

  void WriteStroke(const CZR_VyrnObject& object) {
    m_stream.WriteUInt8(std::uint8_t(object.GetOwn(Attributes::StrokeType)));
    m_stream.WriteUInt32(object.GetOwn(Attributes::StrokeColor).GetPacked());
    m_stream.WriteFloat(float(object.GetOwn(Attributes::StrokeAlpha)));
    m_stream.WriteFloat(float(object.GetOwn(Attributes::StrokeWidth)));
    m_stream.WriteUInt8(std::uint8_t(object.GetOwn(Attributes::StrokeCap)));
    m_stream.WriteUInt8(std::uint8_t(object.GetOwn(Attributes::StrokeJoin)));
    const DashPtr& dashes = object.GetOwn(Attributes::DashPattern);
    const std::size_t count = dashes ? dashes->GetLengths().size() : 0;
    m_stream.WriteUInt16(std::uint16_t(count));
    if (count > 0) {
      m_stream.WriteUInt8(dashes->IsCustom());
      for (std::size_t i = 0; i < kDashLengths; ++i) m_stream.WriteDouble(dashes->GetAllLengths()[i]);
    }
    m_stream.WriteUInt32(kMarker);
  }

  void WriteMatrix(const CZR_Matrix& matrix) {
    for (const auto& row : matrix.m) {
      for (const double cell : row) m_stream.WriteDouble(cell);
    }
  }

  // The result of an effect has a matrix of its own, which leads to the coordinates of the object.
  bool WriteOutline(const CZR_VyrnObject& object, const RecordOffsets& offsets) {
    const CZR_VyrnObject& shown = ShownFor(object);
    m_paths.clear();
    shown.GetPathList().AddPathsTo(m_paths, ZR_IsBlackout(object, RenderFlags::All));
    ZR_WriteEmSize(object, offsets, m_stream);
    ZR_WritePathBlock(m_paths, &shown == &object ? CZR_Matrix{} : shown.GetTransform(), kCurrentBlock, offsets,
                      m_stream);
    return m_paths.size() <= kMostPaths;
  }

  std::uint32_t m_key;
  CZR_BitStreamLittleEndian m_stream;
  std::vector<CutPath> m_paths;  // of the present object
};

class Reader {
 public:
  Reader(CZR_BitReaderLittleEndian& reader, std::uint32_t key) : m_reader(reader), m_key(key) {}

  ObjectPtr Read(ObjectKind kind, int depth) {
    if (depth > kDeepestRecord) return nullptr;
    if (kind == ObjectKind::Image) return ReadImage();
    ObjectPtr object = std::make_unique<CZR_VyrnObjectShape>();
    const RecordHead head = ZR_ReadRecordHead(m_key, m_reader);
    object->SetOwn(Attributes::Name, head.name);
    m_reader.ReadUInt8();  // the object's kind, once more
    ReadChoice(*object, Attributes::CutDrawType, CutDrawType::None);
    ReadFill(*object);
    ReadStroke(*object);
    const CZR_Matrix matrix = ReadMatrix();
    const std::uint32_t children = m_reader.ReadUInt32() - head.offsets.OfChildCount();
    if (!ReadOutline(*object, head.offsets) || children > m_reader.GetRemaining()) return nullptr;
    if (children > 0 || kind == ObjectKind::Group || kind == ObjectKind::Folder)
      object = GroupFor(std::move(object), kind);
    object->SetMatrix(matrix, TransformFlags::Store | TransformFlags::MatrixOnly);
    for (std::uint32_t i = 0; i < children; ++i) {
      ObjectPtr child = Read(ObjectKind(m_reader.ReadUInt8()), depth + 1);
      if (!child) return nullptr;
      object->AddChild(std::move(child));
    }
    return object;
  }

 private:
  // A record with children becomes a group, also if it was a text. Its own outline becomes the first member.
  static ObjectPtr GroupFor(ObjectPtr record, ObjectKind kind) {
    ObjectPtr group = std::make_unique<CZR_VyrnObjectGroup>();
    if (kind == ObjectKind::Folder) group = std::make_unique<CZR_VyrnObjectGroupFolder>();
    group->SetOwn(Attributes::Name, record->GetOwn(Attributes::Name));
    if (!record->GetPathList().GetPaths().empty()) group->AddChild(std::move(record));
    return group;
  }

  // A picture's outline is its rectangle, which may be stretched.
  ObjectPtr ReadImage() {
    constexpr double kRounding = 1e-6;
    auto image = std::make_unique<CZR_VyrnObjectImage>();
    m_reader.ReadUInt32();  // not used
    const RecordHead head = ZR_ReadRecordHead(m_key, m_reader);
    m_reader.ReadUInt32();  // the picture tells its own width
    m_reader.ReadUInt32();  // and height
    const bool hasData = m_reader.ReadUInt8() != kNoData;
    Bytes file = m_reader.ReadBytes(m_reader.ReadUInt32());
    const CZR_Matrix matrix = ReadMatrix();
    image->ClearPaths();
    if (!ReadOutline(*image, head.offsets)) return nullptr;
    const CZR_DoubleRect box = image->GetPathList().GetOriginalBounds();
    if (!ZR_IsNear({box.left, box.top}, {}, kRounding)) return nullptr;  // not at 0,0: damaged, or another key
    const PicturePtr picture = hasData ? Picture::FromBytes(std::move(file)) : Picture::Placeholder();
    if (!picture) return nullptr;
    const Point pixels{double(picture->GetWidth()), double(picture->GetHeight())}, size{box.right, box.bottom};
    const bool isStretched = size.x > 0 && size.y > 0 && !ZR_IsNear(size, pixels, kRounding);
    image->Restore(picture, isStretched ? size : pixels, {});
    image->ResetToImageSize();
    image->SetOwn(Attributes::Name, head.name);
    image->SetMatrix(matrix, TransformFlags::Store | TransformFlags::MatrixOnly);
    return image;
  }

  void ReadFill(CZR_VyrnObject& object) {
    ReadChoice(object, Attributes::FillType, FillType::Gradient);
    object.SetOwn(Attributes::FillColor, CZR_Color(m_reader.ReadUInt32()));
    object.SetOwn(Attributes::FillAlpha, std::clamp(Checked(m_reader.ReadFloat()), 0.0, 1.0));
    m_reader.ReadUInt32();  // the marker
    if (object.GetOwn(Attributes::FillType) != FillType::Pattern) return;
    const PatternPtr pattern = CZR_VyrnPatternFill::ReadBinary(m_reader);
    object.SetOwn(Attributes::PatternFill, pattern);
    m_isDamaged |= !pattern;
  }

  void ReadStroke(CZR_VyrnObject& object) {
    constexpr double kShortestDash = 0.01;  // shorter ones cannot be seen, and take forever to draw
    ReadChoice(object, Attributes::StrokeType, StrokeType::Pen);  // the pen is lost, and its colour follows
    object.SetOwn(Attributes::StrokeColor, CZR_Color(m_reader.ReadUInt32()));
    object.SetOwn(Attributes::StrokeAlpha, std::clamp(Checked(m_reader.ReadFloat()), 0.0, 1.0));
    if (const double width = Checked(m_reader.ReadFloat()); width > 0) object.SetOwn(Attributes::StrokeWidth, width);
    ReadChoice(object, Attributes::StrokeCap, StrokeCap::Square);
    ReadChoice(object, Attributes::StrokeJoin, StrokeJoin::Bevel);
    if (m_reader.ReadUInt16() > 0) {
      const bool isCustom = m_reader.ReadUInt8() != 0;
      CZR_VyrnStrokePattern::Lengths lengths{};
      for (double& length : std::span(lengths).first(kDashLengths)) {
        length = Checked(m_reader.ReadDouble());
        if (length < kShortestDash) length = 0;
      }
      object.SetOwn(Attributes::DashPattern, std::make_shared<const CZR_VyrnStrokePattern>(lengths, isCustom));
    }
    m_reader.ReadUInt32();  // the marker
  }

  CZR_Matrix ReadMatrix() {
    CZR_Matrix matrix;
    for (auto& row : matrix.m) {
      for (double& cell : row) cell = Checked(m_reader.ReadDouble());
    }
    return matrix;
  }

  // False: it, or anything before it, is damaged.
  bool ReadOutline(CZR_VyrnObject& object, const RecordOffsets& offsets) {
    const std::optional<Point> em = ZR_ReadEmSize(offsets, m_reader);
    if (!em || m_isDamaged) return false;
    ZR_SetEmSize(object, *em);
    return ZR_ReadPathBlock(object.GetPathList(), {1, 1}, kCurrentBlock, offsets, m_reader);
  }

  // `last`: the highest value that the attribute can have.
  template <class T>
  void ReadChoice(CZR_VyrnObject& object, const Attribute<T>& attribute, std::type_identity_t<T> last) {
    const auto value = T(m_reader.ReadUInt8());
    m_isDamaged |= value > last;
    object.SetOwn(attribute, value);
  }

  // Gives the number as it was read, and notes when no object can have it.
  double Checked(double value) {
    m_isDamaged |= !(std::abs(value) <= kLargestNumber);
    return value;
  }

  CZR_BitReaderLittleEndian& m_reader;
  std::uint32_t m_key;
  bool m_isDamaged = false;
};

// Adds dashes to the user's list. Call it when all is read: a damaged stream must leave nothing in the list.
void TakeUsersDashes(CZR_VyrnObject& object) {
  if (object.GetOwn(Attributes::CutDrawType) == CutDrawType::Score) {
    object.SetOwn(Attributes::CutDrawType, CutDrawType::Cut);
    object.SetOwn(Attributes::DashPattern, ZR_GetStrokeManager().GetAt(1));  // the first dashes
  } else if (const DashPtr& dashes = object.GetOwn(Attributes::DashPattern)) {
    object.SetOwn(Attributes::DashPattern, ZR_GetStrokeManager().Share(*dashes));
  }
}

}  // namespace

bool ZR_WriteBinary(const CZR_VyrnObject& object, CZR_BitStreamLittleEndian& stream, std::uint32_t key) {
  Writer writer(key);
  if (!writer.Write(object, 0)) return false;
  stream.WriteBytes(ZR_AsText(writer.GetBytes()));
  return true;
}

ObjectPtr ZR_ReadBinary(CZR_BitReaderLittleEndian& reader, std::uint32_t key, ObjectKind top) {
  ObjectPtr object = Reader(reader, key).Read(top, 0);
  if (!object) return nullptr;
  object->Walk(TakeUsersDashes);
  object->UpdateTransform();
  object->BuildResults();
  return object;
}
