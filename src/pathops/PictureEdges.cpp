#include "pathops/PictureEdges.h"

#include "document/objects/VyrnObject.h"

ObjectPtr ZR_PairWithCutLine(const CZR_VyrnObject& printed, ObjectPtr line) {
  ObjectPtr pair = ZR_NewContainer(ObjectKind::Group);
  pair->SetName(printed.GetName().value);
  pair->AddChild(ZR_CopyAsSeen(printed))->SetCutDrawType(CutDrawType::PrintCutPrint);
  line->SetCutDrawType(CutDrawType::PrintCutCut);
  line->SetName("Cut");
  pair->AddChild(std::move(line));
  pair->SetPrintCutGroup(true);
  return pair;
}

ObjectList ZR_CutAlongEdges(std::span<CZR_VyrnObject* const> pictures) {
  Replacements changes;
  for (CZR_VyrnObject* const picture : pictures) {
    ObjectPtr edge = ZR_NewShape();
    ZR_AddOutline(*picture, *edge);
    edge->SetFillType(FillType::None);
    edge->SetStrokeType(StrokeType::None);  // it would be printed along the edge
    changes.Replace(*picture, ZR_PairWithCutLine(*picture, std::move(edge)));
  }
  return changes.Apply();
}
