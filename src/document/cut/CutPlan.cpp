#include "document/cut/CutPlan.h"

#include "core/text/Numbers.h"
#include "document/VyrnDocument.h"
#include "document/undo/UndoManager.h"

// "brand/model", "brand/model#page" or "brand/model/slot/preset".
CZR_String PlanKey::ToText() const {
  if (slot >= 0) return ZR_FormatText("%s/%d/%s", model, slot, preset);
  return page > 0 ? CZR_String(ZR_FormatText("%s#%d", model, page)) : model;
}

PlanKey PlanKey::FromText(const CZR_String& text) {
  const std::size_t name = text.find('/'), tool = name == text.npos ? name : text.find('/', name + 1);
  if (tool != text.npos) {
    const std::size_t with = std::min(text.find('/', tool + 1), text.size() - 1);
    return {text.substr(0, tool), ZR_StringToLong(text.substr(tool + 1, with - tool - 1)), text.substr(with + 1)};
  }
  const std::size_t sheet = text.rfind('#');
  return sheet == text.npos ? PlanKey(text) : PlanKey(text.substr(0, sheet), ZR_StringToLong(text.substr(sheet + 1)));
}

bool CutPlan::IsMirroredForOther(const PlanKey& page) const {
  if (mirror == CutMirror() || heldBack == page || mirrors.contains(page)) return false;
  return !mirrors.empty() || !materials.contains(page.model);
}

void ZR_MarkNoted(CZR_VyrnDocument& document) {
  document.GetCutPlan().isNoted = true;
  if (!document.GetOpenAction()) document.GetUndoManager().Autosave();
}
