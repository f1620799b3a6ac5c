// The current cutter's registration marks, if they are wanted in an export. On any thread.
#pragma once

#include "document/DocumentHooks.h"
#include "document/objects/ObjectPtr.h"

class ExportedMarks {
 public:
  ExportedMarks(const CZR_VyrnPage& page, bool areWanted, bool withNumbers = false) {
    if (areWanted && ZR_DocumentHooks().regMarks) m_shapes = ZR_DocumentHooks().regMarks(page, withNumbers);
  }

  std::vector<const CZR_VyrnObject*> List() const {
    std::vector<const CZR_VyrnObject*> list;
    for (const ObjectPtr& shape : m_shapes) list.push_back(shape.get());
    return list;
  }

 private:
  std::vector<ObjectPtr> m_shapes;
};
