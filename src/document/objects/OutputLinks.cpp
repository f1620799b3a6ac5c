#include "document/objects/OutputLinks.h"

void OutputLinks::SetJobPiece(const CZR_VyrnObject& object, const CZR_VyrnCutJob& job, ObjectPtr piece) {
  if (piece) {
    m_links[&object].pieces[&job] = std::move(piece);
  } else {
    m_links[&object].pieces.erase(&job);
  }
}

const OutputLinks::Links& OutputLinks::LinksOf(const CZR_VyrnObject& object) const {
  static const Links none;
  const auto found = m_links.find(&object);
  return found == m_links.end() ? none : found->second;
}

static CZR_VyrnObject& DashesOr(CZR_VyrnObject& object) {
  CZR_VyrnObject* dashes = object.GetDashObject();
  return dashes ? *dashes : object;
}

CZR_VyrnObject* OutputLinks::Find(CZR_VyrnObject& object, Flags flags, const CZR_VyrnCutJob* job,
                                  const CZR_VyrnCutJob* parent) const {
  const Links& links = LinksOf(object);
  for (const CZR_VyrnCutJob* each : {job, parent}) {
    const auto piece = links.pieces.find(each);
    if (piece != links.pieces.end()) return piece->second.get();
  }
  if (object.IsOutsideArea() && links.crop) return &DashesOr(*links.crop);
  if (object.GetWeld().value && links.weld) {
    if (links.weld == &object) return &object;
    CZR_VyrnObject* crop = LinksOf(*links.weld).crop;
    return &DashesOr(crop ? *crop : *links.weld);
  }
  if (object.GetDashObject()) return object.GetDashObject();
  if (object.GetWeld().value || object.IsOutsideArea()) return nullptr;
  const int type = object.GetCutDrawType().value;
  if (HasAny(flags, Flags::SkipOnlyPrinted) && type == CutDrawType::PrintCutPrint) return nullptr;
  if (HasAny(flags, Flags::SkipOnlyCut) && type == CutDrawType::PrintCutCut) return nullptr;
  return &object;
}

CZR_VyrnObject* OutputLinks::ResolveOutputObject(CZR_VyrnObject& object, Flags flags, const CZR_VyrnCutJob* job,
                                                 const CZR_VyrnCutJob* parent) const {
  CZR_VyrnObject* output = Find(object, flags, job, parent);
  if (!output || output == &object) return output;
  output->SetSelected(object.IsSelected());
  output->SetTreeOrder(object.GetTreeOrder());
  return output;
}
