// Closed sub-paths that cross, as the contours of letters do: their common outline, with its curves as they were.
#pragma once

class CZR_VyrnPathList;

// What becomes of a sub-path that crosses no other. Join: it goes if the area around it is filled, too.
enum class Nested { Stay, Join };

// Before, areas are filled by winding; afterwards the even-odd rule fills the same. If no two sub-paths cross, nothing
// changes, whatever `nested` says.
void ZR_UniteContours(CZR_VyrnPathList& paths, Nested nested);
