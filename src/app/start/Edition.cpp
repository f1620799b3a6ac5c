#include "app/start/Edition.h"

#include <langinfo.h>

#include <clocale>

#include "core/settings/SharedSettings.h"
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
  settings.user_grid_hdistance = 100 / 25.4;  // inches
  settings.user_grid_hsubdivisions = 5;
}

bool IsMetricCountry() {
  constexpr char kMetric = 1;
  const char* const country = std::setlocale(LC_MEASUREMENT, "");
  const bool isKnown = country && *country != 'C' && std::string_view(country) != "POSIX";
  return isKnown && *nl_langinfo(_NL_MEASUREMENT_MEASUREMENT) == kMetric;
}

}  // namespace

void ZR_ApplyEdition(const InstallerSetup& setup, AppSettingsValues& settings) {
  ZR_SetMatLimitsOfEdition(int(setup.bundle));
  switch (setup.bundle) {
    case InstallerBundle::Kov:
      if (!settings.first_run) return;
      settings.last_mat_units = setup.units;
      settings.simplify_thresh = 10;  // the usual value, even if the settings for all users of the machine differ
      return;
    case InstallerBundle::Trelwick:
      if (!settings.first_run) return;
      SetMatToA3(settings);
      settings.last_mat_units = setup.units;
      SetGridToCentimetres(settings);
      return;
    case InstallerBundle::Roskfeld:  // has always got its mat and unit back at every start, whatever the user chose
      SetMatToA3(settings);
      settings.last_mat_units = setup.units;
      if (settings.first_run) SetGridToCentimetres(settings);
      return;
    default:  // a classroom's settings have the unit that its teacher chose
      if (settings.first_run && IsMetricCountry() && !ZR_GetMachineSettings().FileExists())
        settings.last_mat_units = Unit::Millimetre;
  }
}
