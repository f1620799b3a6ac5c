// The shadows of letters keep their distance when a text is stretched; those of other outlines stretch with them.
#pragma once

class CZR_Matrix;
class CZR_VyrnSelection;

// What stretches the outlines so that they fill, with their shadows built anew, the box that `change` asks for. Turned
// ones, and boxes that are all shadow, get the change as it is.
CZR_Matrix ZR_LeaveRoomForShadows(const CZR_VyrnSelection& objects, const CZR_Matrix& change);
