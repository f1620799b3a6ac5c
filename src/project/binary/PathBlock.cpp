#include "project/binary/PathBlock.h"

#include "project/elements/Fields.h"

namespace {

void WriteWhole(std::uint32_t value, int bytes, CZR_BitStreamLittleEndian& stream) {
  if (bytes == 2)
    stream.WriteUInt16(std::uint16_t(value));
  else
    stream.WriteUInt32(value);
}

std::uint32_t ReadWhole(int bytes, CZR_BitReaderLittleEndian& reader) {
  return bytes == 2 ? reader.ReadUInt16() : reader.ReadUInt32();
}

// The nodes of a path without halves of curves at its ends, for which a record has no place.
std::span<CZR_VyrnPathPoint* const> WholeSegments(const CZR_VyrnPath& path) {
  std::span<CZR_VyrnPathPoint* const> nodes = path.GetPoints();
  while (!nodes.empty() && nodes.front()->IsControlPoint()) nodes = nodes.subspan(1);
  while (!nodes.empty() && nodes.back()->IsControlPoint()) nodes = nodes.first(nodes.size() - 1);
  return nodes;
}

std::unique_ptr<CZR_VyrnPath> ReadPath(std::uint32_t index, Point scale, const PathBlockForm& form,
                                       const RecordOffsets& offsets, CZR_BitReaderLittleEndian& reader) {
  const std::uint32_t count = reader.ReadUInt32();
  if (reader.Failed() || count > reader.GetRemaining() / (2 * form.coordinate + form.kind)) return nullptr;
  const Point offset = offsets.OfPoints(index);
  const std::uint32_t kindOffset = offsets.OfKinds(index, form.kindOffsetBits);
  const auto coordinate = [&] { return form.coordinate == 8 ? reader.ReadDouble() : double(reader.ReadFloat()); };
  auto path = std::make_unique<CZR_VyrnPath>();
  // A control point begins a curve: the next point is a control point, too, and the third its end, whatever they say.
  int leftOfCurve = 0;
  for (std::uint32_t i = 0; i < count; ++i) {
    const Point at{(coordinate() - offset.x) * scale.x, (coordinate() - offset.y) * scale.y};
    const bool isControl = ((ReadWhole(form.kind, reader) - kindOffset) & unsigned(PointKind::Control)) != 0;
    if (!(std::abs(at.x) <= kLargestNumber && std::abs(at.y) <= kLargestNumber)) return nullptr;
    leftOfCurve = leftOfCurve > 0 ? leftOfCurve - 1 : i > 0 && isControl ? 2 : 0;
    path->AddPoint(at, leftOfCurve > 0 ? PointKind::Control : PointKind::Anchor);
  }
  return leftOfCurve == 0 ? std::move(path) : nullptr;
}

}  // namespace

void ZR_WritePathBlock(std::span<const CutPath> paths, const CZR_Matrix& matrix, const PathBlockForm& form,
                       const RecordOffsets& offsets, CZR_BitStreamLittleEndian& stream) {
  auto index = std::uint32_t(paths.size());
  WriteWhole(index, form.count, stream);
  for (const CutPath& each : paths) {
    const Point offset = offsets.OfPoints(--index);
    const std::uint32_t kindOffset = offsets.OfKinds(index, form.kindOffsetBits);
    const auto nodes = WholeSegments(*each.path);
    stream.WriteUInt32(std::uint32_t(nodes.size()));
    for (const CZR_VyrnPathPoint* node : nodes) {
      const Point at = matrix.TransformPoint(node->original) + offset;
      stream.WriteDouble(at.x);
      stream.WriteDouble(at.y);
      WriteWhole(std::uint32_t(node->GetKind()) + kindOffset, form.kind, stream);
    }
  }
}

bool ZR_ReadPathBlock(CZR_VyrnPathList& paths, Point scale, const PathBlockForm& form, const RecordOffsets& offsets,
                      CZR_BitReaderLittleEndian& reader) {
  for (std::uint32_t index = ReadWhole(form.count, reader); index-- > 0;) {
    std::unique_ptr<CZR_VyrnPath> path = ReadPath(index, scale, form, offsets, reader);
    if (!path) return false;
    if (path->GetPointCount() == 0) continue;
    path->CloseIfEndsMeet();
    paths.AddPath(std::move(path));
  }
  return !reader.Failed();
}
