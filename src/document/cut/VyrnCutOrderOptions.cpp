#include "document/cut/VyrnCutOrderOptions.h"

#include "core/settings/VyrnAppSettings.h"

CZR_VyrnCutOrderOptions CZR_VyrnCutOrderOptions::FromSettings() {
  const CZR_VyrnAppSettings& settings = ZR_AppSettings();
  return {.sort = Sort(settings.cutsort_sort),
          .bandHeight = settings.cutsort_min_roll_inch,
          .keepCompoundPaths = settings.cusort_keep_cpth,
          .innerFirst = settings.cutsort_inner,
          .minimizeRoller = settings.cutsort_min_roll,
          .inSections = settings.cutsort_step};
}

void CZR_VyrnCutOrderOptions::StoreInSettings() const {
  CZR_VyrnAppSettings& settings = ZR_AppSettings();
  settings.cutsort_sort = int(sort);
  settings.cutsort_min_roll_inch = bandHeight;
  settings.cusort_keep_cpth = keepCompoundPaths;
  settings.cutsort_inner = innerFirst;
  settings.cutsort_min_roll = minimizeRoller;
  settings.cutsort_step = inSections;
}
