// Commands for binary protocols: whole steps, and two runs of bytes that a protocol fills in.
#pragma once

#include <array>
#include <vector>

#include "core/Bytes.h"
#include "cutting/models/CutFrame.h"
#include "cutting/models/CutterValues.h"
#include "geometry/VyrnPath.h"

struct CZR_VyrnCommand {
  // A path becomes a LiftBladeForMove, a RandSeed, a Move, its cuts, and Finished. Protocols add all others by
  // themselves.
  enum Type {
    Move = 1,
    CutLine,
    CutCurve,
    LiftBlade,
    LiftBlade2,
    Finished,
    LiftBladeForMove,
    CurveMove,
    Sleep,
    RandSeed  // before each path, for protocols that scramble their bytes: the scrambler begins anew
  };
  enum Role { Plain, LeadIn, Overcut };

  Type type;
  std::array<Steps, 4> points{};  // all of a curve's; else the first is where it goes
  Role segmentRole = Plain;
  Bytes bytesA{}, bytesB{};

  void Prepare();           // before it is sent: fills in the bytes of LiftBlade, which are the same in all protocols
  CZR_String Dump() const;  // a curve's second bytes in one line; empty for other commands
};
using ByteCommands = std::vector<CZR_VyrnCommand>;

void ZR_AppendByteCommands(const CZR_VyrnPath& path, const CutFrame& frame, ByteCommands& commands);
const CZR_VyrnCommand* ZR_FindLastMoveCommand(const ByteCommands& commands);  // null: there is none
