// Pages and objects as XML, exact and whole: what undo and autosave keep. project/ fills it in.
//
// What is read has the ids that were written, and groups may be empty. A page has its results (BuildResults); a single
// object gets them once it is in its place (StaleResults.h). Children come by PutBackChildren: InsertChild would give
// them the colour of their layer.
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
  virtual void WriteObjectsBegin(const CZR_VyrnObject& object, CZR_XmlWriter& writer) = 0;  // with its subtree
  virtual ObjectPtr ReadObjectOfKind(std::string_view name, const CZR_XmlElement& element) = 0;
  virtual CZR_String WriteCutPlan(const CutPlan&) { return {}; }
  virtual void ReadCutPlan(const CZR_String&, CutPlan&) {}
};
