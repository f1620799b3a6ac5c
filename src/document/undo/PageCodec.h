// Writes and reads pages and objects as XML, exactly and completely, for undo and autosave. The class is in project/.
//
// Objects that are read have the ids that were written, and groups may be empty. A page comes with its results
// (BuildResults); those of a single object are built when it is in its place (StaleResults.h). Children are inserted by
// PutBackChildren, since InsertChild would give them their layer's colour.
#pragma once

#include <string_view>

#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "document/objects/ObjectPtr.h"

class CZR_VyrnPage;
struct CutPlan;

class PageCodec {
 public:
  virtual ~PageCodec() = default;
  virtual void WritePage(const CZR_VyrnPage& page, CZR_XmlWriter& writer) = 0;
  virtual bool ReadPage(CZR_VyrnPage& page, const CZR_XmlElement& element) = 0;
  // Writes the whole object, to its end, with all objects below it. Its name is as old as the program's files.
  virtual void WriteObjectsBegin(const CZR_VyrnObject& object, CZR_XmlWriter& writer) = 0;
  // Reads such an object. `name` is the element's, which tells the kind of object.
  virtual ObjectPtr ReadObjectOfKind(std::string_view name, const CZR_XmlElement& element) = 0;
  virtual CZR_String WriteCutPlan(const CutPlan&) { return {}; }
  virtual void ReadCutPlan(const CZR_String&, CutPlan&) {}
};
