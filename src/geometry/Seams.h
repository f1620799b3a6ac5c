// Areas with holes that were drawn in one stroke: along a seam to the hole, around it, and back along the same seam.
#pragma once

class CZR_VyrnPathList;

// Parts the sub-paths at such seams, so that nothing is cut along them. What is filled stays the same. Open sub-paths
// are left alone.
void ZR_PartSeams(CZR_VyrnPathList& outline);
