#include "document/undo/StaleResults.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"

// Whether an object has results, or has had them and must lose them.
static bool NeedsResults(const CZR_VyrnObject& object, StaleResults::Which which) {
  if (object.IsGroup()) return false;
  const bool hasStyle = object.GetOwn(Attributes::Style) != OutlineStyle::Normal || object.GetStyleObject();
  // A letter's shadow is as wide at any size, so it is built anew with the effects.
  if (object.GetOwn(Attributes::Effect) || (hasStyle && object.GetKind() == ObjectKind::Glyph)) return true;
  return which == StaleResults::Which::All &&
         (hasStyle || object.GetOwn(Attributes::PatternFill) || object.GetPatternObject());
}

void StaleResults::Add(const CZR_VyrnObject& object, Which which) {
  object.Walk([&](const CZR_VyrnObject& each) {
    if (NeedsResults(each, which) && each.GetPage()) Add({each.GetPage()->GetNumber(), each.GetId()}, which);
  });
}

void StaleResults::Add(const StaleResults& others) {
  for (const auto& [key, which] : others.m_objects) Add(key, which);
}

void StaleResults::Add(Key key, Which which) {
  Which& listed = m_objects.try_emplace(key, which).first->second;
  if (which == Which::All) listed = which;
}

void StaleResults::Build(CZR_VyrnDocument& document) const {
  for (const auto& [key, which] : m_objects) {
    CZR_VyrnPage* const page = document.FindPageByNumber(key.first);
    CZR_VyrnObject* const object = page ? page->FindObjectBySerial(key.second) : nullptr;
    if (!object) continue;
    if (which == Which::All)
      object->BuildResults();
    else
      object->RebuildEffects();
    object->SetModified();
  }
}
