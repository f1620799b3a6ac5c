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
      ofShapes = ofShapes || !object.IsGroup();  // a text is a group, too: of its letters
      return !isText && !(ofTexts && ofShapes);
    });
  }
  std::vector<CZR_VyrnObject*> wanted;
  if (ofShapes || !ofTexts) wanted.push_back(&looks.shapes.Get());
  if (ofTexts) wanted.push_back(&looks.texts.Get());
  return wanted;
}

void ZR_BeginShapesFor(CZR_VyrnDocument& document, bool isLaser) {
  struct Beginning {
    FillType fill;
    CZR_Color stroke;
  };
  const Beginning filled{FillType::Color, CZR_Color(StandardColor::Black)},
      line{FillType::None, CZR_Color(StandardColor::Red)};
  const Beginning &other = isLaser ? filled : line, &wanted = isLaser ? line : filled;
  CZR_VyrnObject& look = document.newLooks.shapes.Get();
  // The user has chosen a look: it is no longer the one with which shapes for the other kind of machine begin.
  const bool isGiven = look.GetFillType().value != other.fill || look.GetStrokeType().value != StrokeType::Color ||
                       look.GetStrokeColor().value != other.stroke ||
                       look.GetFillColor().value != CZR_Color(StandardColor::Black);
  if (isGiven) return;
  look.SetFillType(wanted.fill);
  look.SetStrokeColor(wanted.stroke);
}

void ZR_MakeLineLikeNewShapes(CZR_VyrnWorkspaceUI& workspace, CZR_VyrnObject& object) {
  CZR_VyrnObjectStyle& shapes = workspace.GetDocument()->newLooks.shapes;
  const CZR_VyrnObject& look = shapes.Get();
  if (look.GetFillType().value == FillType::None && look.GetStrokeType().value != StrokeType::None)
    shapes.ApplyAsLineTo(object);
}
