// The outline that is drawn, measured, cut or printed for an object: its own, or that of a result built from it.
#pragma once

#include <functional>
#include <vector>

#include "document/objects/ObjectFlags.h"
#include "geometry/VyrnPathList.h"

class CZR_VyrnObject;
class CZR_VyrnPrintCommands;

bool ZR_IsPlainKind(const CZR_VyrnObject& object);  // false: stones, an image or piercing
// True: of that outline, what lies inside other sub-paths is neither drawn nor cut. An effect's result keeps its holes.
bool ZR_IsBlackout(const CZR_VyrnObject& object, RenderFlags flags = RenderFlags::Style);
// How overlapping sub-paths are filled. Results are filled by even and odd, and only where they are closed.
bool ZR_FillsByWinding(const CZR_VyrnObject& object, RenderFlags flags);
// Copies how the outline is filled; `target` has a copy of it.
void ZR_CopyFillingTo(const CZR_VyrnObject& object, CZR_VyrnObject& target, RenderFlags flags);
void ZR_VisitDrawnPaths(const CZR_VyrnObject& object, const std::function<void(const CZR_VyrnPath& path)>& visit);

void ZR_CollectCutPaths(const CZR_VyrnObject& object, std::vector<CutPath>& paths);  // adds to the list

void ZR_SetPathList(CZR_VyrnObject& object, const CZR_VyrnPathList& paths, PathCopy flags);
// Also reverses the paths of all objects below it.
void ZR_ReversePaths(CZR_VyrnObject& object);
void ZR_ClosePaths(CZR_VyrnObject& object);
void ZR_RemoveInnerPaths(CZR_VyrnObject& object);

struct PrintFrame {              // where a printer puts a page
  int rotation = 0;              // 0; 180: upside down; below 0: a quarter clockwise; above 0: a quarter the other way
  double width = 0, height = 0;  // of the page, in inches
  Point resolution{96, 96};      // dots an inch
  Point offset{};                // dots
};
void ZR_BuildPrintCommands(const CZR_VyrnObject& object, std::vector<CZR_VyrnPrintCommands>& outlines,
                           const PrintFrame& frame);
