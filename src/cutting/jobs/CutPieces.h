// What comes out of the material, and what falls out of that.
#pragma once

#include "cutting/jobs/VyrnCutJobList.h"
#include "sweep/Faces.h"

struct CutPiece {
  enum Kind { Piece, Hole, LooseMiddle };  // the last one lies in a hole, and falls out with it
  static constexpr std::size_t kColors = 8;

  Sweep::Face face{};  // units of the page
  CZR_DoubleRect box{};
  Kind kind = Piece;
  std::size_t color = 0;  // that no other one near it has, if there are enough
  friend bool operator==(const CutPiece&, const CutPiece&) = default;
};

// By what lies inside what on each sheet, whoever has drawn it. Open lines divide a piece if the tool that cuts its
// edge goes along them from edge to edge; dashes and what is drawn do not. White between two parts of one colour is a
// gap, and no piece. With a job: of that alone.
std::vector<CutPiece> ZR_FindPieces(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutter& cutter,
                                    const CZR_VyrnCutJob* only = nullptr);

bool ZR_IsByPen(const CZR_VyrnObject& object, const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter);  // not cut
