// The outline that stands for an object when it is drawn, measured, cut or printed.
#pragma once

#include <functional>
#include <vector>

#include "document/objects/ObjectFlags.h"
#include "geometry/VyrnPathList.h"

class CZR_VyrnObject;
class CZR_VyrnPrintCommands;

bool ZR_IsPlainKind(const CZR_VyrnObject& object);  // not stones, an image or piercing
bool ZR_IsBlackout(const CZR_VyrnObject& object);   // drawn and cut without holes
// How its outline is filled: results by even and odd, and only where they are closed.
bool ZR_FillsByWinding(const CZR_VyrnObject& object, RenderFlags flags);
void ZR_CopyFillingTo(const CZR_VyrnObject& object, CZR_VyrnObject& target,
                      RenderFlags flags);  // which gets a copy of it
void ZR_VisitDrawnPaths(const CZR_VyrnObject& object, const std::function<void(const CZR_VyrnPath& path)>& visit);

void ZR_CollectCutPaths(const CZR_VyrnObject& object, std::vector<CutPath>& paths);  // adds to them

void ZR_SetPathList(CZR_VyrnObject& object, const CZR_VyrnPathList& paths, PathCopy flags);
// With all below it.
void ZR_ReversePaths(CZR_VyrnObject& object);
void ZR_ClosePaths(CZR_VyrnObject& object);
void ZR_RemoveInnerPaths(CZR_VyrnObject& object);

struct PrintFrame {              // where a printer puts a page
  int rotation = 0;              // degrees: 0, 180, below 0 or above 0
  double width = 0, height = 0;  // of the page
  Point resolution{96, 96};      // dots an inch
  Point offset{};                // dots
};
void ZR_BuildPrintCommands(const CZR_VyrnObject& object, std::vector<CZR_VyrnPrintCommands>& outlines,
                           const PrintFrame& frame);
