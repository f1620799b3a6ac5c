// The pieces that come out of the material, their holes, and what falls out with those.
#pragma once

#include "cutting/jobs/VyrnCutJobList.h"
#include "sweep/Faces.h"

struct CutPiece {
  enum Kind { Piece, Hole, LooseMiddle };  // a loose middle lies in a hole, and falls out with it
  static constexpr std::size_t kColors = 8;

  Sweep::Face face{};  // units of the page
  CZR_DoubleRect box{};
  Kind kind = Piece;
  std::size_t color = 0;  // one that no piece near it has, if there are enough
  // The color of the material. None: it is no plain one, or all colors are cut from one sheet.
  std::optional<CZR_Color> film{};
  friend bool operator==(const CutPiece&, const CutPiece&) = default;
};

// The pieces of all jobs, or of only one. What lies inside what on a sheet decides, whatever objects the lines are of.
// Open lines divide a piece if they run from edge to edge, and the tool that cuts the edge cuts them, too; dashes and
// drawn lines do not. White between two parts of one colour is a gap, and no piece.
std::vector<CutPiece> ZR_FindPieces(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutter& cutter,
                                    const CZR_VyrnCutJob* only = nullptr);

bool ZR_IsByPen(const CZR_VyrnObject& object, const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter);  // not cut
