#include "document/objects/VyrnObjectCanvas.h"

void CZR_VyrnObjectCanvas::ApplyCanvasSettings(const CZR_VyrnCanvasSource& source) {
  m_source = source;
  SetRotationCenter({});
  Rotate(-m_appliedRotation);
  SetKeepAspectRatio(source.keepRatio);
  SetSize(source.width, source.height);
  SetPosition(source.x, source.y);
  Rotate(source.angle);
  m_appliedRotation = source.angle;
  SetFillType(source.useFillColor ? FillType::Color : FillType::None);
  if (source.useFillColor) SetFillColor(source.fillColor);
}

void CZR_VyrnObjectCanvas::RestoreCanvasSource(const CZR_VyrnCanvasSource& source) {
  m_source = source;
  m_appliedRotation = source.angle;
}
