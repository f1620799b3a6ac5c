// What the writers of this folder put out: the sub-paths that a cutter would follow.
#pragma once

#include "document/cut/Doubts.h"
#include "output/CutResult.h"

// What is cut of a page's objects, back to front, by the project's plan: see CutResult.h for the steps.
class CutDrawing {
 public:
  enum class Pieces { Fixed, Movable };  // at the machine; movable ones keep all of their edges

  explicit CutDrawing(const CZR_VyrnPage& page, Pieces pieces = Pieces::Fixed);  // the page must stay as it is

  const std::vector<CZR_VyrnObject*>& GetObjects() const { return m_result.GetObjects(); }

 private:
  CutSheet m_sheet;
  CutResult m_result;
};

std::vector<Doubt> ZR_FindDrawingDoubts(const CZR_VyrnPage& page);

bool ZR_HasAnythingToCut(const CZR_VyrnPage& page);  // within reach. Quick: nothing is welded or dashed

// The pieces of a drawing that a user can move or leave out at the machine: the objects at the top of the page, or in a
// folder there, as imports are.
std::vector<CZR_VyrnObject*> ZR_ListPieces(const CZR_VyrnObject& root);

// What is cut of the objects, with their effects. An object in the style "Blackout" is cut without its holes. Each path
// has two nodes or more, or stands for single holes (CZR_VyrnPath::pierce).
std::vector<CutPath> ZR_GetCutOutlines(std::span<CZR_VyrnObject* const> objects);
