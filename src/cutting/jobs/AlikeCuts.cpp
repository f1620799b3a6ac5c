#include "cutting/jobs/AlikeCuts.h"

#include "cutting/models/VyrnCutterSettings.h"
#include "document/objects/VyrnObject.h"

std::size_t AlikeCuts::NumberOf(const CZR_VyrnObject& object) {
  const CZR_VyrnCutterSettingsToolData& tool = m_job.GetToolFor(object);
  const bool isOwn = &tool != &m_job.tools[0] && &tool != &m_job.tools[1];
  const bool hasStroke = object.GetStrokeType().value != StrokeType::None;
  const Doing doing{
      isOwn ? CZR_VyrnCutterSettings::DescribeTool(tool) : CZR_String(&tool == &m_job.tools[0] ? "1" : "2"),
      ZR_GetPlainCut(object.GetCutDrawType().value), m_presets.Of(object.GetOwn(Attributes::CutPreset)),
      m_isLaser ? object.GetStrokeColor().value.GetRGBValue() << 1 | unsigned(hasStroke) : 0,
      object.GetKind() == ObjectKind::Dash};
  return m_numbers.try_emplace(doing, m_numbers.size()).first->second;
}
