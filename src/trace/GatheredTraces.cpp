#include "trace/GatheredTraces.h"

#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "formats/svg/VyrnObjectExporterSvg.h"

namespace Text {
constexpr TextId kImageLayer{1148};
}  // namespace Text

namespace {

void AddMember(CZR_VyrnObject& group, ObjectPtr member) {  // a group holds no folders
  auto* const folder = dynamic_cast<CZR_VyrnObjectGroupFolder*>(member.get());
  group.AddChild(folder ? folder->ConvertToGroup() : std::move(member));
}

ObjectPtr GroupForPrintAndCut(ObjectPtr picture, ObjectPtr traced) {
  picture->SetName(CZR_String(Text::kImageLayer));
  traced->SetFillType(FillType::None);
  traced->SetStrokeColor(CZR_Color(StandardColor::Black));  // layers of other colors would be taken for folds
  traced->SetCutDrawType(CutDrawType::PrintCutCut);
  auto group = std::make_unique<CZR_VyrnObjectGroup>();
  group->SetPrintCutGroup(true);
  group->AddChild(std::move(picture));
  AddMember(*group, std::move(traced));
  group->GetChild(1)->SetName(CZR_String(Text::kCut));
  return group;
}

}  // namespace

bool GatheredTraces::Add(ObjectPtr traced, const TraceRun& run) {
  const Mark mark{traced->GetBounds(), ZR_CountRenderAnchors(*traced)};
  if (run.GetSettings().m_bIncludeImage && (IsEmpty() || run.IsCropped())) {
    ObjectPtr picture = run.MakeImageObject();
    if (!picture) return false;
    traced = GroupForPrintAndCut(std::move(picture), std::move(traced));
  }
  m_traces.push_back(std::move(traced));
  m_last = mark;
  return true;
}

ObjectPtr GatheredTraces::Take(const TraceRun& run) {
  std::vector<ObjectPtr> traces = std::exchange(m_traces, {});
  ObjectPtr result;
  if (traces.size() == 1) {
    result = std::move(traces[0]);
  } else {
    result = std::make_unique<CZR_VyrnObjectGroup>();
    for (ObjectPtr& trace : traces) AddMember(*result, std::move(trace));
  }
  result->SetName(run.GetSource().name);
  result->SetLibrary(run.GetSource().name);
  return result;
}

WriteResult GatheredTraces::SaveSvgWith(ObjectPtr traced, const TraceRun& run, const CZR_Path& file) const {
  GatheredTraces copies;
  for (const ObjectPtr& trace : m_traces) copies.m_traces.push_back(trace->Duplicate(DuplicateFlags::Geometry));
  const bool isNew = m_last != Mark{traced->GetBounds(), ZR_CountRenderAnchors(*traced)};
  if (isNew && !copies.Add(std::move(traced), run)) return WriteResult::kNotMade;
  ObjectPtr result = copies.Take(run);
  CZR_DoubleRect area = result->GetBounds();  // a print-and-cut group does not count its picture
  result->Walk([&area](const CZR_VyrnObject& member) { area.Include(member.GetBounds()); });

  CZR_VyrnDocument document;
  document.InitDefaults();
  CZR_VyrnPage& page = document.AddPage(std::make_unique<CZR_VyrnPage>(document));
  page.AddObject(std::move(result));
  CZR_VyrnExportOptions options{.m_area = area};
  return CZR_VyrnObjectExporterSvg().Export(page, file, options);
}
