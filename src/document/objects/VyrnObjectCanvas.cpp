#include "document/objects/VyrnObjectCanvas.h"

#include <cmath>

#include "document/objects/ObjectShaping.h"

void CZR_VyrnCanvasSource::SetAngle(double degrees) { angle = std::fmod(std::fmod(degrees, 360) + 360, 360); }

void CZR_VyrnCanvasSource::SetSize(double across, double down) {
  width = across;
  height = down;
  flipHorizontal = flipVertical = false;
}

bool CZR_VyrnCanvasSource::SetSide(double& side, double& other, double inches) const {
  if (!(inches >= 0.1)) return false;
  if (keepRatio && side > 0) other *= inches / side;
  side = inches;
  return true;
}

void CZR_VyrnObjectCanvas::ApplyCanvasSettings(const CZR_VyrnCanvasSource& source) {
  m_source = source;
  SetRotationCenter({});
  ZR_Rotate(*this, -m_appliedRotation);
  SetKeepAspectRatio(source.keepRatio);
  ZR_SetSize(*this, source.width, source.height);
  SetPosition(source.x, source.y);
  ZR_Rotate(*this, source.angle);
  m_appliedRotation = source.angle;
  SetFillType(source.useFillColor ? FillType::Color : FillType::None);
  if (source.useFillColor) SetFillColor(source.fillColor);
}

void CZR_VyrnObjectCanvas::RestoreCanvasSource(const CZR_VyrnCanvasSource& source) {
  m_source = source;
  m_appliedRotation = source.angle;
}
