// What the writers of this folder put out: the sub-paths that a cutter would follow.
#pragma once

#include "document/cut/Doubts.h"
#include "geometry/VyrnPathList.h"
#include "output/CutResult.h"

// A page's objects, back to front, welded, dashed, kept within the mat's usable area, and mended as the project's plan
// has it: a cutter has no more questions.
class CutDrawing {
 public:
  enum class Pieces { Fixed, Movable };  // the user can move the second at the machine: each keeps all of its edge

  explicit CutDrawing(const CZR_VyrnPage& page, Pieces pieces = Pieces::Fixed);  // which must stay as it is

  const std::vector<CZR_VyrnObject*>& GetObjects() const { return m_result.GetObjects(); }
  std::vector<Doubt> FindDoubts() const;

 private:
  CutSheet m_sheet;
  CutResult m_result;
};

bool ZR_HasAnythingToCut(const CZR_VyrnPage& page);  // there; welding and dashes change nothing of that

// What machines that take drawings can move and leave out by itself: an object at the top of the page, or in a folder
// there, as imports are.
std::vector<CZR_VyrnObject*> ZR_ListPieces(const CZR_VyrnObject& root);

struct CutOutline {
  const CZR_VyrnObject& object;
  const CZR_VyrnPath& path;  // has two nodes or more
};
// With their effects; a blackout has no holes.
std::vector<CutOutline> ZR_GetCutOutlines(std::span<CZR_VyrnObject* const> objects);
CZR_DoubleRect ZR_BoundsOf(std::span<const CutOutline> outlines);
