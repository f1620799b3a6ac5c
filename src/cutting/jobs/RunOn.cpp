#include "cutting/jobs/RunOn.h"

#include "cutting/models/VyrnCutterSettings.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/LineEnds.h"
#include "geometry/PageUnits.h"
#include "output/CutResult.h"
#include "pathops/Crop.h"
#include "pathops/Inputs.h"

// Units. Some cutters see to their overcut by themselves, at closed outlines only.
static double OvercutOf(const CZR_VyrnObject& object, const CZR_VyrnCutJob& job,
                        const CZR_VyrnCutterSettings& settings) {
  constexpr double kUsual = 0.04 * kUnitsPerInch;
  const CZR_VyrnCutterSettingsToolData& tool = job.GetToolFor(object);
  const bool isCut = ZR_GetPlainCut(object.GetOwn(Attributes::CutDrawType)) == CutDrawType::Cut;
  if (!isCut || tool.Draws() || object.GetKind() == ObjectKind::Dash) return 0;
  if (!HasAny(settings.GetTraits().flags, ModelFlags::OvercutBox)) return kUsual;
  return std::max(tool.overcut, 0.) / double(std::max(settings.stepsPerInch.x, 1L)) * kUnitsPerInch;
}

std::vector<ObjectPtr> ZR_LetCutsRunOn(CZR_VyrnCutJob& job, const CZR_VyrnCutterSettings& settings,
                                       const std::function<bool(const CZR_VyrnObject*)>& isRest) {
  std::vector<ObjectPtr> made;
  if (std::ranges::none_of(job.objects, isRest)) return made;
  struct Group {
    std::vector<EndingLine> lines{};
    std::vector<std::size_t> owners{};
  };
  std::map<std::size_t, Group> groups;
  AlikeCuts alike([&job](const CZR_VyrnObject& object) { return job.NameToolFor(object); });
  for (std::size_t i = 0; i < job.objects.size(); ++i) {
    const CZR_VyrnObject& object = *job.objects[i];
    const double overcut = isRest(&object) ? OvercutOf(object, job, settings) : 0;
    Group& group = groups[alike.NumberOf(object)];
    std::vector<CutPath> paths;
    object.Walk([&paths](const CZR_VyrnObject& each) { ZR_CollectCutPaths(each, paths); });
    for (const CutPath& each : paths) {
      group.lines.push_back({each.path, overcut});
      group.owners.push_back(i);
    }
  }
  constexpr double kNear = 0.4;  // units, a tenth of a millimetre: it ends there
  std::map<std::size_t, std::vector<std::unique_ptr<CZR_VyrnPath>>> longer;
  for (const auto& [number, group] : groups) {
    std::vector<std::unique_ptr<CZR_VyrnPath>> its = ZR_RunOnAlongOthers(group.lines, kNear);
    for (std::size_t i = 0; i < its.size(); ++i) longer[group.owners[i]].push_back(std::move(its[i]));
  }
  for (auto& [owner, paths] : longer) {
    if (std::ranges::all_of(paths, [](const auto& path) { return !path; })) continue;
    CZR_VyrnObject*& object = job.objects[owner];
    std::vector<CutPath> had;
    ZR_CollectCutPaths(*object, had);
    ObjectPtr& with = made.emplace_back(ZR_NewShape());
    for (std::size_t i = 0; i < paths.size(); ++i)
      with->GetPathList().AddPath(paths[i] ? std::move(paths[i]) : had[i].path->Clone());
    ZR_TakePlaceOf(*object, *with);
    object = with.get();
  }
  return made;
}
