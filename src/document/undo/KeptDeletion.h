// Deleted objects, kept as they are until the next edit: to bring back very many of them from a file takes seconds.
#pragma once

#include <span>
#include <vector>

#include "document/objects/VyrnObject.h"

class CZR_VyrnDocument;

class KeptDeletion {
 public:
  void Delete(CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children);
  bool IsEmpty() const { return m_parts.empty(); }
  std::size_t GetCount() const { return m_parts.size(); }  // of calls of Delete

  // The document is as the deletion left it, or as it was before.
  void Undo(CZR_VyrnDocument& document);
  void Redo(CZR_VyrnDocument& document);

 private:
  struct Part {  // of one parent
    std::int64_t page, parent;
    std::vector<std::size_t> places;  // that its children had before
    std::vector<ObjectPtr> children;  // none: they are back
  };
  std::vector<Part> m_parts;
};
