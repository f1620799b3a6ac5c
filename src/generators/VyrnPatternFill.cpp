#include "generators/VyrnPatternFill.h"

#include "core/io/BitReaderLittleEndian.h"
#include "core/io/BitStreamLittleEndian.h"
#include "document/objects/VyrnObject.h"
#include "generators/GeneratedEffect.h"

namespace {

enum : std::uint8_t { kNoData, kJpegData, kPngData };

// The pattern within an object. It has the look and the size that the object has when it is drawn.
class CZR_VyrnObjectPattern : public CZR_VyrnObject {
 public:
  CZR_VyrnObjectPattern() : CZR_VyrnObject(ObjectKind::Image) {}
  ObjectPtr CreateInstance() const override { return std::make_unique<CZR_VyrnObjectPattern>(); }
  bool CanBeCut() const override { return false; }
  void DrawExtra(CZR_DrawContext& context, DrawFlags flags) const override {
    const CZR_VyrnObject& owner = *GetEffectOwner();
    CZR_VyrnPatternFill::Of(owner)->Render(
        context, owner.GetSize() * kUnitsPerInch,
        {.opacity = owner.GetOwn(Attributes::FillAlpha), .fullResolution = HasAny(flags, DrawFlags::FullResolution)});
  }
};

}  // namespace

bool PatternLayout::IsSensible() const {
  constexpr double kSmallestTile = 0.001;  // inches
  const auto isWithin = [](double limit, std::initializer_list<double> values) {
    return std::ranges::all_of(values, [limit](double value) { return std::abs(value) <= limit; });
  };
  return size.x >= kSmallestTile && size.y >= kSmallestTile && isWithin(kWidestAngle, {rotation, skew}) &&
         isWithin(kLongestSetting, {size.x, size.y, origin.x, origin.y, pan.x, pan.y, offset});
}

PatternPtr CZR_VyrnPatternFill::FromPicture(PicturePtr picture, const PatternLayout& layout, Source source) {
  if (!picture || !layout.IsSensible()) return nullptr;
  return std::make_shared<CZR_VyrnPatternFill>(CZR_VyrnPatternFill(std::move(picture), layout, std::move(source)));
}

PatternPtr CZR_VyrnPatternFill::FromBytes(Bytes file, const PatternLayout& layout) {
  return FromPicture(Picture::FromBytes(std::move(file)), layout);
}

const CZR_VyrnPatternFill* CZR_VyrnPatternFill::Of(const CZR_VyrnObject& object) {
  return dynamic_cast<const CZR_VyrnPatternFill*>(object.GetOwn(Attributes::PatternFill).get());
}

PatternPtr CZR_VyrnPatternFill::ReadBinary(CZR_BitReaderLittleEndian& reader) {
  PatternLayout layout;
  reader.ReadUInt32();  // nothing that is used
  for (double* value : {&layout.origin.x, &layout.origin.y, &layout.size.x, &layout.size.y})
    *value = reader.ReadFloat();
  layout.offsetKind = PatternOffset(reader.ReadUInt8());
  for (double* value : {&layout.offset, &layout.rotation, &layout.skew}) *value = reader.ReadFloat();
  for (bool* flag : {&layout.transformSync, &layout.mirrorV, &layout.mirrorH}) *flag = reader.ReadUInt8() != 0;
  reader.ReadUInt32();  // the picture's width and height, 16 bits each: the file below tells them, too
  const std::uint8_t type = reader.ReadUInt8();
  Bytes file = reader.ReadBytes(reader.ReadUInt32());
  return type == kNoData ? nullptr : FromBytes(std::move(file), layout);
}

void CZR_VyrnPatternFill::WriteBinary(CZR_BitStreamLittleEndian& stream) const {
  const PatternLayout& layout = m_layout;
  stream.WriteUInt32(0);  // nobody reads it
  for (const double value : {layout.origin.x, layout.origin.y, layout.size.x, layout.size.y})
    stream.WriteFloat(float(value));
  stream.WriteUInt8(std::uint8_t(layout.offsetKind));
  for (const double value : {layout.offset, layout.rotation, layout.skew}) stream.WriteFloat(float(value));
  for (const bool flag : {layout.transformSync, layout.mirrorV, layout.mirrorH}) stream.WriteUInt8(flag);
  for (const long pixels : {m_picture->GetWidth(), m_picture->GetHeight()}) stream.WriteUInt16(std::uint16_t(pixels));
  stream.WriteUInt8(m_picture->IsJpeg() ? kJpegData : kPngData);
  const Bytes file = m_picture->ReadBytes().value_or(Bytes{});
  stream.WriteUInt32(std::uint32_t(file.size()));
  stream.WriteBytes(ZR_AsText(file));
}

bool CZR_VyrnPatternFill::Equals(const EffectSettings& other) const {
  const auto* const pattern = dynamic_cast<const CZR_VyrnPatternFill*>(&other);
  return pattern && pattern->m_picture == m_picture && pattern->m_layout == m_layout &&
         pattern->m_source.kind == m_source.kind;
}

ObjectPtr CZR_VyrnPatternFill::Build(CZR_VyrnObject&) const {
  auto pattern = std::make_unique<CZR_VyrnObjectPattern>();
  pattern->GetPathList().AddRect({0, 0, m_layout.size.x * kUnitsPerInch, m_layout.size.y * kUnitsPerInch});
  return pattern;
}
