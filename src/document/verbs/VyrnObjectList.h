// Grouping and ungrouping. Whatever order objects were clicked in, they cover each other as before.
#pragma once

#include <vector>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnObjectList : public std::vector<CZR_VyrnObject*> {
 public:
  using std::vector<CZR_VyrnObject*>::vector;

  // By the numbers of their page's order (NumberObjects). The objects leave their parents; null: there are none.
  ObjectPtr Group(Leaving how = Leaving::InPlace);
  // Members of groups take their place at the front of the group's parent. Texts break up: see text/.
  void Ungroup();
};
