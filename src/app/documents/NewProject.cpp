#include "app/documents/NewProject.h"

#include <algorithm>

#include "app/VyrnWorkspaceDialog.h"
#include "app/dialogs/VyrnNewProjectDialog.h"
#include "core/settings/groups/MatSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "engrave/LaserPlan.h"
#include "workspace/DisplayUnit.h"

// For which cutter the last new project was made. Empty: for none yet.
static CZR_String& CutterOfNewest() {
  static CZR_String key;
  return key;
}

CZR_String ZR_NameCutterOfMat(const CZR_VyrnDocument& document) {
  const auto& materials = document.GetCutPlan().materials;
  const CZR_VyrnCutter* const current = ZR_UserCutters().GetCurrent();
  const CZR_String key = current ? current->GetPlanKey() : CZR_String();
  if (materials.contains(key)) return key;
  // Those of pages and layers are also there when a question has held the job back.
  const auto cut = std::ranges::find_if(materials, [&key](const auto& each) {
    return each.first.find('#') == key.npos && !each.first.starts_with(key + "/");
  });
  return cut == materials.end() ? CutterOfNewest() : cut->first;
}

static bool IsForCurrentCutter(const CZR_String& key) {
  const CZR_VyrnCutter* const current = ZR_UserCutters().GetCurrent();
  return !current || key.empty() || key == current->GetPlanKey();
}

static DocumentMat GetMatOfCurrentCutter() {
  return ZR_UserCutters().GetCurrent()->GetSettings().lastMat.value_or(DocumentMat());
}

NewProject NewProject::FromSettings() {
  const MatSettings& settings = ZR_Settings<MatSettings>();
  NewProject project{.unit = settings.last_mat_units};
  if (!settings.remember_last_mat_size) return project;
  if (!IsForCurrentCutter(settings.last_mat_cutter)) {
    project.mat = GetMatOfCurrentCutter();
    return project;
  }
  project.mat.SetMatSizeUnits(
      {settings.last_mat_xu * 10 + settings.last_mat_rest_x, settings.last_mat_yu * 10 + settings.last_mat_rest_y});
  project.mat.SetMaterialSizeUnits({settings.last_material_wu, settings.last_material_hu});
  project.mat.SetOrientation(settings.last_mat_orientation ? DocumentMat::Horizontal : DocumentMat::Vertical);
  return project;
}

// That of a round piece is as high as it is around: then the last flat one counts.
static void TakeMat(const CZR_VyrnDocument& document, DocumentMat& mat) {
  const CutPlan& plan = document.GetCutPlan();
  if (!plan.laser.rotary) {
    mat.SetMatSizeUnits(document.GetMat().GetMatSizeUnits());
  } else if (const CZR_VyrnCutter* const laser = ZR_UserCutters().GetCurrent(); laser && laser->GetBrand().IsLaser()) {
    if (const std::optional<Point> flat = ZR_GetLaserPreset(plan, *laser).flat)
      mat.SetMatSizeUnits({ZR_ToThousandths(flat->y), ZR_ToThousandths(flat->x)});
  }
  mat.SetOrientation(document.GetMat().GetOrientation());
}

void ZR_AskForNewProject(CZR_VyrnWorkspaceDialog& window) {
  NewProject project = NewProject::FromSettings();
  project.name = window.GetDocuments().GetNextUntitledName();
  if (const CZR_VyrnDocument* const current = window.GetDocument()) {
    if (IsForCurrentCutter(ZR_NameCutterOfMat(*current)))
      TakeMat(*current, project.mat);
    else
      project.mat = GetMatOfCurrentCutter();
    project.unit = ZR_GetDisplayUnit(window);
  }
  if (!CZR_VyrnNewProjectDialog(project).Run()) return;
  if (const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent()) CutterOfNewest() = cutter->GetPlanKey();
  window.NewDocument(project);
}
