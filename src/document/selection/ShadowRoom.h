// Scaling of objects with shadow layers: a letter's shadow keeps its distance, those of other
// outlines are scaled with them.
#pragma once

class CZR_Matrix;
class CZR_VyrnSelection;

// Gives the matrix by which to scale the outlines so that, with their shadows built anew, they fill the box that
// `change` asks for. It is `change` itself for turned objects, and for boxes that only a shadow fills.
CZR_Matrix ZR_LeaveRoomForShadows(const CZR_VyrnSelection& objects, const CZR_Matrix& change);
