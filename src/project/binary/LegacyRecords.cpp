// The two older records, which hold no matrix and no paint.
#include "document/objects/VyrnObjectGroup.h"
#include "document/objects/VyrnObjectShape.h"
#include "geometry/PageUnits.h"
#include "project/binary/ObjectStream.h"
#include "project/binary/RecordHead.h"

namespace {

constexpr double kPointsPerInch = 72;

bool Fits(const CZR_VyrnObject& object, int depth) {
  return depth <= kDeepestRecord &&
         std::ranges::all_of(object.GetChildren(), [depth](const ObjectPtr& child) { return Fits(*child, depth + 1); });
}

void Write(const CZR_VyrnObject& object, CZR_BitStreamLittleEndian& stream, std::uint32_t key) {
  const RecordOffsets offsets = ZR_WriteRecordHead(object, key, stream);
  stream.WriteUInt32(std::uint32_t(object.GetChildren().size()) + offsets.OfChildCount());
  ZR_WriteEmSize(object, offsets, stream);
  std::vector<CutPath> paths;
  object.GetPathList().AddPathsTo(paths, false);
  ZR_WritePathBlock(paths, object.GetAccumulatedMatrix(), kLegacyBlock, offsets, stream);
  for (const ObjectPtr& child : object.GetChildren()) Write(*child, stream, key);
}

// `scale` multiplies the outlines. The first record has none yet: its own em size becomes the scale, also for all
// records below it. A group's em size is in points, and only its width counts.
ObjectPtr Read(CZR_BitReaderLittleEndian& reader, std::uint32_t key, std::optional<Point> scale, int depth) {
  const RecordHead head = ZR_ReadRecordHead(key, reader);
  const std::uint32_t children = reader.ReadUInt32() - head.offsets.OfChildCount();
  const std::optional<Point> em = ZR_ReadEmSize(head.offsets, reader);
  if (!em || children > reader.GetRemaining() || depth > kDeepestRecord) return nullptr;
  if (!scale) scale = children == 0 ? *em : Point{em->x, em->x} * (kUnitsPerInch / kPointsPerInch);

  ObjectPtr object = std::make_unique<CZR_VyrnObjectShape>();
  if (!ZR_ReadPathBlock(object->GetPathList(), *scale, kLegacyBlock, head.offsets, reader)) return nullptr;
  if (children > 0) {
    ObjectPtr own = std::exchange(object, std::make_unique<CZR_VyrnObjectGroup>());
    if (!own->GetPathList().GetPaths().empty()) object->AddChild(std::move(own));
  }
  object->SetOwn(Attributes::Name, head.name);
  for (std::uint32_t i = 0; i < children; ++i) {
    ObjectPtr child = Read(reader, key, scale, depth + 1);
    if (!child) return nullptr;
    object->AddChild(std::move(child));
  }
  return object;
}

}  // namespace

bool ZR_WriteLegacyObjectTree(const CZR_VyrnObject& object, CZR_BitStreamLittleEndian& stream, std::uint32_t key) {
  if (!Fits(object, 0)) return false;
  Write(object, stream, key);
  return true;
}

ObjectPtr ZR_ReadBinaryV1(CZR_BitReaderLittleEndian& reader, std::uint32_t key) {
  return Read(reader, key, std::nullopt, 0);
}

ObjectPtr ZR_ReadPlainShapeRecord(CZR_BitReaderLittleEndian& reader) {
  const std::optional<Point> em = ZR_ReadEmSize({}, reader);
  reader.ReadDouble();  // not used
  const double unitsPerInch = reader.ReadDouble(), scale = kUnitsPerInch / unitsPerInch;
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  if (!em || !(scale > 0) || !ZR_ReadPathBlock(shape->GetPathList(), {scale, scale}, kPlainBlock, {}, reader))
    return nullptr;
  ZR_SetEmSize(*shape, *em);
  return shape;
}
