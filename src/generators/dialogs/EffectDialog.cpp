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

TextId EffectDialog::FindObstacle() {
  const auto objects = GetPage().GetSelection().GetObjects();
  if (!ZR_CanTakeEffects(objects)) return Text::kNoOutline;
  m_made = MakeEffect();
  return ZR_GetEffectWork(objects, *m_made) <= 1 ? TextId() : Text::kTooMuch;
}

bool EffectDialog::Prepare() {
  const TextId obstacle = FindObstacle();
  return obstacle == TextId() || ZR_Refuse(obstacle);
}

bool EffectDialog::Apply() {
  const auto objects = GetPage().GetSelection().GetObjects();
  ZR_GiveEffect(objects, m_made);
  return true;
}

// While the window opens, nobody has asked for what cannot be done.
void EffectDialog::UpdatePreview() {
  const TextId obstacle = FindObstacle();
  if (obstacle == TextId()) return PreviewByApplying();
  TakeBackPreview();
  if (IsVisible()) ZR_Refuse(obstacle);
}
