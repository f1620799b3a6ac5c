// A traced line has a contour on each side, and would be cut twice.
#pragma once

class CZR_VyrnPathList;

// Of two sub-paths whose boxes agree within the tolerance on all four sides, the narrower one goes. The tolerance is in
// the paths' own measure: pixels, when a picture has just been traced.
void ZR_RemoveDoubleLines(CZR_VyrnPathList& paths, double tolerance);
