#include "generators/dialogs/EffectDialog.h"

#include "document/VyrnPage.h"
#include "generators/Generated.h"
#include "generators/dialogs/Fields.h"

namespace Text {
constexpr TextId kNoOutline{23019};
}

EffectPtr EffectDialog::FindEffect(const std::type_info& kind) const {
  return GetPage().GetSelection().GetCommonEffect(kind).value;
}

bool EffectDialog::Prepare() {
  const auto objects = GetPage().GetSelection().GetObjects();
  if (!ZR_CanTakeEffects(objects)) return ZR_Refuse(Text::kNoOutline);
  m_made = MakeEffect();
  return ZR_GetEffectWork(objects, *m_made) <= 1 || ZR_Refuse(Text::kTooMuch);
}

bool EffectDialog::Apply() {
  const auto objects = GetPage().GetSelection().GetObjects();
  ZR_GiveEffect(objects, m_made);
  return true;
}

void EffectDialog::UpdatePreview() {
  if (Prepare()) PreviewByApplying();
}
