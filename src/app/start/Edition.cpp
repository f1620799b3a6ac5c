#include "app/start/Edition.h"

#include "core/settings/VyrnAppSettings.h"
#include "document/DocumentMat.h"

namespace {

void SetMatToA3(AppSettingsValues& settings) {
  settings.last_mat_xu = 1654;  // hundredths of an inch
  settings.last_mat_yu = 1169;
  settings.last_mat_rest_x = settings.last_mat_rest_y = 0;
  settings.last_material_wu = 16540;  // thousandths
  settings.last_material_hu = 11690;
}

void SetGridToCentimetres(AppSettingsValues& settings) {
  settings.user_grid_hdistance = 100 / 25.4;
  settings.user_grid_hsubdivisions = 5;
}

}  // namespace

void ZR_ApplyEdition(const InstallerSetup& setup, AppSettingsValues& settings) {
  ZR_SetMatLimitsOfEdition(int(setup.bundle));
  switch (setup.bundle) {
    case InstallerBundle::Kov:
      if (!settings.first_run) return;
      settings.last_mat_units = setup.units;
      settings.simplify_thresh = 10;
      return;
    case InstallerBundle::Trelwick:
      if (!settings.first_run) return;
      SetMatToA3(settings);
      settings.last_mat_units = setup.units;
      SetGridToCentimetres(settings);
      return;
    case InstallerBundle::Roskfeld:  // at every start
      SetMatToA3(settings);
      settings.last_mat_units = setup.units;
      if (settings.first_run) SetGridToCentimetres(settings);
      return;
    default:
      return;
  }
}
