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

static bool IsForLaser() {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return cutter && cutter->GetBrand().IsLaser();
}

// A laser burns a horizontal mat turned by 90°: its projects begin upright, whatever was chosen for another cutter.
static DocumentMat::Orientation GetFirstOrientation() {
  return IsForLaser() ? DocumentMat::Vertical : GetChosenOrientation();
}

// The mat stays as wide and as high on the screen.
static DocumentMat Fed(const DocumentMat& mat, DocumentMat::Orientation wanted) {
  return mat.GetOrientation() == wanted ? mat : ZR_FedByOtherSide(mat);
}

void ZR_KeepOrientation(DocumentMat::Orientation chosen) {
  if (!IsForLaser()) ZR_Settings<MatSettings>().last_mat_orientation = chosen == DocumentMat::Horizontal;
}

DocumentMat ZR_GetMatForNext(const CZR_VyrnDocument& document) {
  return Fed(document.GetMat(), GetChosenOrientation());
}

NewProject NewProject::FromSettings() {
  const MatSettings& settings = ZR_Settings<MatSettings>();
  NewProject project{.unit = settings.last_mat_units};
  if (!settings.remember_last_mat_size) return project;
  project.mat.SetMatSizeUnits(
      {settings.last_mat_xu * 10 + settings.last_mat_rest_x, settings.last_mat_yu * 10 + settings.last_mat_rest_y});
  project.mat.SetMaterialSizeUnits({settings.last_material_wu, settings.last_material_hu});
  project.mat.SetOrientation(GetChosenOrientation());
  project.mat = Fed(project.mat, GetFirstOrientation());
  return project;
}

// A new project gets the last one's mat. After a round piece (a cup on a laser's rotary, whose mat is the cup's side
// rolled out) it gets the last flat one.
static void TakeMat(const CZR_VyrnDocument& document, DocumentMat& mat) {
  const CutPlan& plan = document.GetCutPlan();
  const bool isRound = plan.laser.rotary.has_value();
  const std::optional<Point> flat =
      isRound && IsForLaser() ? ZR_GetLaserPreset(plan, *ZR_UserCutters().GetCurrent()).flat : std::nullopt;
  DocumentMat last = document.GetMat();
  if (flat) last.SetMatSizeUnits({ZR_ToThousandths(flat->y), ZR_ToThousandths(flat->x)});
  if (flat || !isRound) mat.SetMatSizeUnits(Fed(last, GetFirstOrientation()).GetMatSizeUnits());
  mat.SetOrientation(GetFirstOrientation());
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
