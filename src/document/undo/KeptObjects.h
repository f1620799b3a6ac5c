// The objects that an edit has only deleted or only added, kept as they are while they are off their page: to bring
// back very many of them from a file takes seconds.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectPtr.h"

class CZR_VyrnDocument;

class KeptObjects {
 public:
  void Delete(CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children);
  void NoteAdded(CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children);  // which stay on the page
  bool IsEmpty() const { return m_parts.empty(); }
  std::size_t GetCount() const { return m_parts.size(); }  // of calls of those two

  // The document is as the edit left it, or as it was before.
  void PutBack(CZR_VyrnDocument& document);
  void TakeOut(CZR_VyrnDocument& document);

 private:
  struct Part {  // of one parent
    std::int64_t page, parent;
    std::vector<std::int64_t> ids{};
    std::vector<std::size_t> places{};  // that they have among its children
    std::vector<ObjectPtr> children{};  // none: they are on the page
  };
  std::vector<Part> m_parts;
};
