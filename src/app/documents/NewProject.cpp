#include "app/documents/NewProject.h"

#include "app/VyrnWorkspaceDialog.h"
#include "app/dialogs/VyrnNewProjectDialog.h"
#include "core/settings/groups/MatSettings.h"
#include "workspace/DisplayUnit.h"
#include "workspace/MatSizes.h"
#include "workspace/VyrnCustomMat.h"

// The settings have it in hundredths of an inch, which no metric size is; the material on it, which is usually as
// large, in thousandths.
static MatSize GetLastMatSize() {
  const MatSettings& settings = ZR_Settings<MatSettings>();
  const auto isIt = [&](MatSize size) {
    return size.width / 10 == settings.last_mat_xu && size.height / 10 == settings.last_mat_yu;
  };
  if (const MatSize material{settings.last_material_wu, settings.last_material_hu}; isIt(material)) return material;
  const auto& named = ZR_CustomMats().mats;
  if (const auto mat = std::ranges::find_if(kMatPresets, isIt, &MatPreset::size); mat != kMatPresets.end())
    return mat->size;
  if (const auto mat = std::ranges::find_if(named, isIt, &CZR_VyrnCustomMat::size); mat != named.end())
    return mat->size;
  return {settings.last_mat_xu * 10, settings.last_mat_yu * 10};
}

NewProject NewProject::FromSettings() {
  const MatSettings& settings = ZR_Settings<MatSettings>();
  NewProject project{.unit = settings.last_mat_units};
  if (!settings.remember_last_mat_size) return project;
  project.mat.SetMatSizeUnits(GetLastMatSize());
  project.mat.SetMaterialSizeUnits({settings.last_material_wu, settings.last_material_hu});
  project.mat.SetOrientation(settings.last_mat_orientation ? DocumentMat::Horizontal : DocumentMat::Vertical);
  return project;
}

void ZR_AskForNewProject(CZR_VyrnWorkspaceDialog& window) {
  NewProject project = NewProject::FromSettings();
  project.name = window.GetDocuments().GetNextUntitledName();
  if (const CZR_VyrnDocument* const current = window.GetDocument()) {
    project.mat.SetMatSizeUnits(current->GetMat().GetMatSizeUnits());
    project.mat.SetOrientation(current->GetMat().GetOrientation());
    project.unit = ZR_GetDisplayUnit(window);
  }
  if (CZR_VyrnNewProjectDialog(project).Run()) window.NewDocument(project);
}
