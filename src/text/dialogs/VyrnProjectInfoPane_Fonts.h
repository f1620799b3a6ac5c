// A pane of the project information: the fonts of a page or of all, and how many characters each has.
#pragma once

#include "workspace/TallyPane.h"

class CZR_VyrnProjectInfoPane_Fonts : public TallyPane {
 public:
  static constexpr const char* kLayout = "CZRNS_VyrnProjectInfoFontsViewController";

  explicit CZR_VyrnProjectInfoPane_Fonts(const CZR_VyrnDocument& document);

 private:
  long Count(Roots roots, std::vector<CZR_ListViewRow>& rows) const override;
};
