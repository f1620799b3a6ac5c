// The objects of an edit that only deletes, or only adds, kept in memory while they are off their page. Reading them
// back from the edit's file would take seconds when there are very many.
#pragma once

#include <span>
#include <vector>

#include "document/objects/ObjectPtr.h"

class CZR_VyrnDocument;

class KeptObjects {
 public:
  void Delete(CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children);
  void NoteAdded(CZR_VyrnObject& parent, std::span<CZR_VyrnObject* const> children);  // they stay on the page
  bool IsEmpty() const { return m_parts.empty(); }
  std::size_t GetCount() const { return m_parts.size(); }  // how often Delete and NoteAdded were called

  // Undoes or redoes the edit. The document must be as the edit left it, or as it was before.
  void PutBack(CZR_VyrnDocument& document);
  void TakeOut(CZR_VyrnDocument& document);

 private:
  struct Part {  // the objects of one parent
    std::int64_t page, parent;
    std::vector<std::int64_t> ids{};
    std::vector<std::size_t> places{};  // their places among the parent's children
    std::vector<ObjectPtr> children{};  // empty while they are on the page
  };
  std::vector<Part> m_parts;
};
