#include "project/binary/RecordHead.h"

#include "core/color/Random.h"
#include "core/text/Unicode.h"
#include "document/objects/VyrnObject.h"

RecordOffsets ZR_WriteRecordHead(const CZR_VyrnObject& object, std::uint32_t key, CZR_BitStreamLittleEndian& stream) {
  const auto first = std::uint32_t(ZR_Rand()), second = std::uint32_t(ZR_Rand());
  stream.WriteUInt32(first);
  stream.WriteString16(object.GetOwn(Attributes::Name));
  stream.WriteUInt32(second);
  return {first, second, key};
}

RecordHead ZR_ReadRecordHead(std::uint32_t key, CZR_BitReaderLittleEndian& reader) {
  const std::uint32_t first = reader.ReadUInt32();
  CZR_String name = ZR_ValidUtf8(reader.ReadString16());
  return {std::move(name), {first, reader.ReadUInt32(), key}};
}

void ZR_WriteEmSize(const CZR_VyrnObject& object, const RecordOffsets& offsets, CZR_BitStreamLittleEndian& stream) {
  stream.WriteDouble(object.GetOwn(Attributes::EmWidth) + offsets.OfEm().x);
  stream.WriteDouble(object.GetOwn(Attributes::EmHeight) + offsets.OfEm().y);
}

std::optional<Point> ZR_ReadEmSize(const RecordOffsets& offsets, CZR_BitReaderLittleEndian& reader) {
  const Point size = Point{reader.ReadDouble(), reader.ReadDouble()} - offsets.OfEm();
  return std::isfinite(size.x + size.y) ? std::optional(size) : std::nullopt;
}

void ZR_SetEmSize(CZR_VyrnObject& object, Point size) {
  object.SetOwn(Attributes::EmWidth, size.x);
  object.SetOwn(Attributes::EmHeight, size.y);
}
