#include "cutting/commands/VyrnCommand.h"

void CZR_VyrnCommand::Prepare() {
  if (type != LiftBlade) return;
  bytesA = {0, 8, 'B', 'P'};
  bytesB = {0, 16, 'P', 'C', 'D', 'R', 'E', 'M'};  // begins with its own length, and is filled up with zeros
  bytesB.resize(16);
}

CZR_String CZR_VyrnCommand::Dump() const {
  if (type != CutCurve) return {};
  CZR_String line;
  for (const unsigned byte : bytesB) line += ZR_FormatText("%x ", byte);
  return line + "\n";
}

// Adds the commands of one path. If it begins with a line, the first seventh of that line is cut by itself, as the
// lead-in. The path's first cut is repeated at the end, as the overcut: that seventh, or all of a curve. These
// protocols have always had it so, however long line and curve are.
void ZR_AppendByteCommands(const CZR_VyrnPath& path, const CutFrame& frame, ByteCommands& commands) {
  using enum CZR_VyrnCommand::Type;
  if (!path.GetAnchor(0)) return;
  const auto map = [&](const CZR_VyrnPathPoint* node) {
    const Point at = frame.ToDevice(node->position);
    return Steps{std::lround(at.x), std::lround(at.y)};
  };
  commands.insert(commands.end(), {{LiftBladeForMove}, {RandSeed}, {Move, {map(path.GetAnchor(0))}}});
  const std::size_t first = commands.size();
  for (const auto& [start, control1, control2, end] : path.GetSegments()) {
    if (control1) {
      commands.push_back({CutCurve, {map(start), map(control1), map(control2), map(end)}});
      continue;
    }
    const Steps way = map(end) - map(start);
    if (commands.size() == first)
      commands.push_back({CutLine, {map(start) + Steps{way.x / 7, way.y / 7}}, CZR_VyrnCommand::LeadIn});
    commands.push_back({CutLine, {map(end)}});
  }
  if (commands.size() > first) commands.emplace_back(commands[first]).segmentRole = CZR_VyrnCommand::Overcut;
  commands.push_back({Finished});
}

const CZR_VyrnCommand* ZR_FindLastMoveCommand(const ByteCommands& commands) {
  const auto found =
      std::ranges::find(commands.rbegin(), commands.rend(), CZR_VyrnCommand::Move, &CZR_VyrnCommand::type);
  return found == commands.rend() ? nullptr : &*found;
}
