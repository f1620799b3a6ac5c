// Closed sub-paths that cross, as the contours of letters do: their common outline, with its curves as they were.
#pragma once

class CZR_VyrnPathList;

enum class Nested { Stay, Join };  // a sub-path that crosses none: Join takes it away where another one fills around it

// Afterwards even and odd fill what winding has filled before. Without crossings nothing changes.
void ZR_UniteContours(CZR_VyrnPathList& paths, Nested nested);
