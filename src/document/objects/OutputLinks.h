// What goes out in place of an object, while a job is being prepared: the result of welding, the piece inside the
// cutting area, the piece of a tile. The objects themselves stay as they are.
#pragma once

#include <map>
#include <unordered_map>

#include "document/objects/VyrnObject.h"

class CZR_VyrnCutJob;

class OutputLinks {
 public:
  enum class Flags : unsigned { None = 0, SkipOnlyCut = 2, SkipOnlyPrinted = 4 };

  // Results and crops belong to who prepares the job; pieces belong to this.
  void SetWeldResult(const CZR_VyrnObject& first, CZR_VyrnObject* result) { m_links[&first].weld = result; }
  void SetWeldAlone(CZR_VyrnObject& object) { m_links[&object].weld = &object; }  // nothing to weld it with
  void SetCropResult(const CZR_VyrnObject& object, CZR_VyrnObject* crop) { m_links[&object].crop = crop; }
  void SetJobPiece(const CZR_VyrnObject& object, const CZR_VyrnCutJob& job, ObjectPtr piece);  // null removes it

  // Null: nothing goes out. The parent is the job that a tile's job comes from. What is given takes the place of the
  // object in the page's order, and is selected when it is.
  CZR_VyrnObject* ResolveOutputObject(CZR_VyrnObject& object, Flags flags, const CZR_VyrnCutJob* job = nullptr,
                                      const CZR_VyrnCutJob* parent = nullptr) const;

 private:
  struct Links {
    CZR_VyrnObject* weld = nullptr;
    CZR_VyrnObject* crop = nullptr;
    std::map<const CZR_VyrnCutJob*, ObjectPtr> pieces{};
  };
  CZR_VyrnObject* Find(CZR_VyrnObject& object, Flags flags, const CZR_VyrnCutJob* job,
                       const CZR_VyrnCutJob* parent) const;
  const Links& LinksOf(const CZR_VyrnObject& object) const;

  std::unordered_map<const CZR_VyrnObject*, Links> m_links;
};
