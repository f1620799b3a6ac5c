#include "document/FeedSide.h"

DocumentMat ZR_FedByOtherSide(const DocumentMat& mat) {
  const MatSize size = mat.GetMatSizeUnits(), material = mat.GetMaterialSizeUnits();
  DocumentMat other = mat;
  other.SetMatSizeUnits({size.height, size.width});
  other.SetMaterialSizeUnits({material.height, material.width});
  other.SetOrientation(mat.GetOrientation() == DocumentMat::Vertical ? DocumentMat::Horizontal : DocumentMat::Vertical);
  return other;
}
