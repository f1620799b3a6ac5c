// Groups and ungroups a list of objects. They cover each other as before, in whatever order they were clicked.
#pragma once

#include <vector>

#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnObjectList : public std::vector<CZR_VyrnObject*> {
 public:
  using std::vector<CZR_VyrnObject*>::vector;

  // Gives a group of the objects, in the order of their page (NumberObjects). They leave their
  // parents; null: there are none.
  ObjectPtr Group(Leaving how = Leaving::InPlace);
  // Puts the members of groups in front of all else in the groups' parents. Texts are broken up: see text/.
  void Ungroup();
};
