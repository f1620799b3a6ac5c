// The open documents, in the order of the menu.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "document/VyrnDocument.h"

class CZR_VyrnDataList {
 public:
  std::span<const std::unique_ptr<CZR_VyrnDocument>> GetDocuments() const { return m_documents; }
  CZR_VyrnDocument* GetCurrent() const { return m_current; }  // null: none is open
  CZR_VyrnDocument* GetAt(std::size_t index) const;           // null past the end
  CZR_VyrnDocument* SetCurrentAt(std::size_t index);          // null past the end, and nothing changes
  CZR_VyrnDocument* FindByPath(const CZR_Path& path) const;   // also through a link

  enum class Naming { AsItIs, Untitled };
  CZR_VyrnDocument& AddDocument(std::unique_ptr<CZR_VyrnDocument> document, Naming naming, bool makeCurrent = true);
  CZR_String GetNextUntitledName() const;  // "Untitled-%d" with the lowest free number
  static bool IsUntitled(const CZR_VyrnDocument& document);
  // If it was the current one, the document before it becomes that, or else the new first one.
  std::unique_ptr<CZR_VyrnDocument> RemoveDocument(const CZR_VyrnDocument& document);
  bool MoveDocument(std::size_t from, std::size_t to);  // `to` counts the places before the move
  void Clear();

 private:
  std::vector<std::unique_ptr<CZR_VyrnDocument>> m_documents;
  CZR_VyrnDocument* m_current = nullptr;
};
