// The current cutter's registration marks, if the user has asked for them in exports. On any thread.
#pragma once

#include "core/settings/groups/FileSettings.h"
#include "document/Neighbours.h"
#include "document/objects/VyrnObject.h"

class ExportedMarks {
 public:
  explicit ExportedMarks(const CZR_VyrnPage& page, bool withNumbers = false) {
    if (ZR_Settings<FileSettings>().export_reg_marks && ZR_Neighbours().regMarks)
      m_shapes = ZR_Neighbours().regMarks(page, withNumbers);
  }

  std::vector<const CZR_VyrnObject*> List() const {
    std::vector<const CZR_VyrnObject*> list;
    for (const ObjectPtr& shape : m_shapes) list.push_back(shape.get());
    return list;
  }

 private:
  std::vector<ObjectPtr> m_shapes;
};
