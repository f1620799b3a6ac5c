#include "workspace/NewLooks.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/VyrnObject.h"
#include "workspace/ToolIds.h"
#include "workspace/VyrnWorkspaceUI.h"

std::vector<CZR_VyrnObject*> ZR_GetNewLooks(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnPage* const page = workspace.GetCurrentPage();
  if (!page) return {};
  NewLooks& looks = page->GetDocument().newLooks;
  const bool isNoneSelected = page->GetSelection().IsEmpty();
  bool ofTexts = isNoneSelected && ToolId::MakesText(page->GetDocument().toolData.tool), ofShapes = false;
  for (const CZR_VyrnObject* const selected : page->GetSelection().GetObjects()) {
    selected->Walk([&](const CZR_VyrnObject& object) {
      const bool isText = object.IsText() || ZR_GetTextAndPath(object).text;
      ofTexts = ofTexts || isText;
      ofShapes = ofShapes || !object.IsGroup();
      return !isText && !(ofTexts && ofShapes);
    });
  }
  std::vector<CZR_VyrnObject*> wanted;
  if (ofShapes || !ofTexts) wanted.push_back(&looks.shapes.Get());
  if (ofTexts) wanted.push_back(&looks.texts.Get());
  return wanted;
}
