// Where the selected objects lie: order, alignment, distribution, flips.
#include "app/commands/CommandTable.h"
#include "workspace/Needs.h"

Commands ZR_ArrangeCommands() {
  static constexpr Command rows[] = {
      {"mOaF"_code, nullptr, NeedsSelection},
      {"mOaf"_code, nullptr, NeedsSelection},
      {"mOab"_code, nullptr, NeedsSelection},
      {"mOaB"_code, nullptr, NeedsSelection},
      {"mLy0"_code, nullptr, NeedsSelection},
      {"mLy1"_code, nullptr, NeedsSelection},
      {"mLy2"_code, nullptr, NeedsSelection},
      {"mLy3"_code, nullptr, NeedsSelection},

      {"mOlP"_code, Choose<&AppSettingsValues::align_obj_page>, NeedsPage, IsChosen<&AppSettingsValues::align_obj_page>,
       true},
      {"mOlS"_code, Choose<&AppSettingsValues::align_obj_page>, NeedsPage, IsChosen<&AppSettingsValues::align_obj_page>,
       false},
      {"mOlL"_code, nullptr, NeedsSelection},
      {"mOlH"_code, nullptr, NeedsSelection},
      {"mOlR"_code, nullptr, NeedsSelection},
      {"mOlT"_code, nullptr, NeedsSelection},
      {"mOlV"_code, nullptr, NeedsSelection},
      {"mOlB"_code, nullptr, NeedsSelection},
      {"mOlC"_code, nullptr, NeedsSelection},

      {"mODp"_code, Choose<&AppSettingsValues::distribute_obj_to>, NeedsPage,
       IsChosen<&AppSettingsValues::distribute_obj_to>, 0},
      {"mODs"_code, Choose<&AppSettingsValues::distribute_obj_to>, NeedsPage,
       IsChosen<&AppSettingsValues::distribute_obj_to>, 1},
      {"mODB"_code, Choose<&AppSettingsValues::distribute_obj_to>, NeedsPage,
       IsChosen<&AppSettingsValues::distribute_obj_to>, 2},
      {"mODl"_code, nullptr, NeedsSeveral},
      {"mODh"_code, nullptr, NeedsSeveral},
      {"mODr"_code, nullptr, NeedsSeveral},
      {"mODx"_code, nullptr, NeedsSeveral},
      {"mODt"_code, nullptr, NeedsSeveral},
      {"mODv"_code, nullptr, NeedsSeveral},
      {"mODb"_code, nullptr, NeedsSeveral},
      {"mODy"_code, nullptr, NeedsSeveral},

      {"mOth"_code, nullptr, NeedsSelection},
      {"mOtv"_code, nullptr, NeedsSelection},
      {"mOtF"_code, nullptr, NeedsSelection},
      {"mOtm"_code, nullptr, NeedsSelection},
      {"mOts"_code, nullptr, NeedsSelection},
      {"mOtr"_code, nullptr, NeedsSelection},
  };
  return rows;
}
