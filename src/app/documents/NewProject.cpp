#include "app/documents/NewProject.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/dialogs/VyrnNewProjectDialog.h"
#include "core/settings/groups/MatSettings.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/FeedSide.h"
#include "document/VyrnDocument.h"
#include "engrave/LaserPlan.h"
#include "workspace/DisplayUnit.h"

static DocumentMat::Orientation GetChosenOrientation() {
  return ZR_Settings<MatSettings>().last_mat_orientation ? DocumentMat::Horizontal : DocumentMat::Vertical;
}

DocumentMat ZR_GetMatForNext(const CZR_VyrnDocument& document) {
  const DocumentMat& mat = document.GetMat();
  return mat.GetOrientation() == GetChosenOrientation() ? mat : ZR_FedByOtherSide(mat);
}

NewProject NewProject::FromSettings() {
  const MatSettings& settings = ZR_Settings<MatSettings>();
  NewProject project{.unit = settings.last_mat_units};
  if (!settings.remember_last_mat_size) return project;
  project.mat.SetMatSizeUnits(
      {settings.last_mat_xu * 10 + settings.last_mat_rest_x, settings.last_mat_yu * 10 + settings.last_mat_rest_y});
  project.mat.SetMaterialSizeUnits({settings.last_material_wu, settings.last_material_hu});
  project.mat.SetOrientation(GetChosenOrientation());
  return project;
}

// A new project gets the last one's mat. After a round piece (a cup on a laser's rotary, whose mat is the cup's side
// rolled out) it gets the last flat one.
static void TakeMat(const CZR_VyrnDocument& document, DocumentMat& mat) {
  const CutPlan& plan = document.GetCutPlan();
  if (!plan.laser.rotary) {
    mat.SetMatSizeUnits(ZR_GetMatForNext(document).GetMatSizeUnits());
  } else if (const CZR_VyrnCutter* const laser = ZR_UserCutters().GetCurrent(); laser && laser->GetBrand().IsLaser()) {
    if (const std::optional<Point> flat = ZR_GetLaserPreset(plan, *laser).flat)
      mat.SetMatSizeUnits({ZR_ToThousandths(flat->y), ZR_ToThousandths(flat->x)});
  }
  mat.SetOrientation(GetChosenOrientation());
}

void ZR_AskForNewProject(CZR_VyrnWorkspaceDialog& window) {
  NewProject project = NewProject::FromSettings();
  project.name = window.GetDocuments().GetNextUntitledName();
  if (const CZR_VyrnDocument* const current = window.GetDocument()) {
    TakeMat(*current, project.mat);
    project.unit = ZR_GetDisplayUnit(window);
  }
  if (CZR_VyrnNewProjectDialog(project).Run()) window.NewDocument(project);
}
