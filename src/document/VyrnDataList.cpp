/*
 * Owns the open documents and remembers which one is current. The current one is a plain pointer
 * to a document owned by the list, so whatever takes documents out must also see to that pointer.
 * Since the list holds pointers, documents keep their addresses when it grows or is reordered.
 */
#include "document/VyrnDataList.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "core/MoveToGap.h"
#include "core/files/WaitForFile.h"
#include "core/text/Numbers.h"
#include "document/VyrnPage.h"

static constexpr std::string_view kUntitled = "Untitled-";

CZR_VyrnDocument* CZR_VyrnDataList::GetAt(std::size_t index) const {
  return index < m_documents.size() ? m_documents[index].get() : nullptr;
}

CZR_VyrnDocument* CZR_VyrnDataList::SetCurrentAt(std::size_t index) {
  CZR_VyrnDocument* const document = GetAt(index);
  if (document) m_current = document;
  return document;
}

CZR_VyrnDocument* CZR_VyrnDataList::FindByPath(const CZR_Path& path) const {
  const auto found = std::ranges::find_if(m_documents, [&](const auto& each) {
    const CZR_Path& file = each->GetFilePath();
    // The file system is asked only if the paths differ.
    if (file == path) return true;
    std::error_code missing;
    // With an error code, a file that doesn't exist gives false instead of an exception.
    return !file.IsEmpty() && ZR_AnswersAtOnce(file) &&
           std::filesystem::equivalent(file.GetPath().c_str(), path.GetPath().c_str(), missing);
  });
  return found == m_documents.end() ? nullptr : found->get();
}

CZR_VyrnDocument& CZR_VyrnDataList::AddDocument(std::unique_ptr<CZR_VyrnDocument> document, Naming naming,
                                                bool makeCurrent) {
  // Named before it joins the list, so that its own old name doesn't count as taken.
  if (naming == Naming::Untitled) document->SetName(GetNextUntitledName());
  m_documents.push_back(std::move(document));
  if (makeCurrent) m_current = m_documents.back().get();
  return *m_documents.back();
}

// With 1, 2 and 4 taken, the result is 3. The prefix is found anywhere in a name, so "Copy of
// Untitled-3" takes 3 as well, though IsUntitled says no to it.
CZR_String CZR_VyrnDataList::GetNextUntitledName() const {
  std::set<long> taken;
  for (const auto& document : m_documents) {
    const std::string_view name = document->GetName();
    const auto at = name.find(kUntitled);
    if (at != name.npos) taken.insert(ZR_StringToLong(name.substr(at + kUntitled.size())));
  }
  long number = 1;
  while (taken.contains(number)) ++number;
  CZR_String name;
  name = ZR_FormatText("Untitled-%d", number);
  return name;
}

bool CZR_VyrnDataList::IsUntitled(const CZR_VyrnDocument& document) {
  return document.GetName().starts_with(kUntitled);
}

std::unique_ptr<CZR_VyrnDocument> CZR_VyrnDataList::RemoveDocument(const CZR_VyrnDocument& document) {
  const auto found = std::ranges::find(m_documents, &document, &std::unique_ptr<CZR_VyrnDocument>::get);
  if (found == m_documents.end()) return nullptr;
  const std::size_t index = found - m_documents.begin();
  // Moved out before the erase, which would otherwise destroy the document.
  std::unique_ptr<CZR_VyrnDocument> removed = std::move(*found);
  m_documents.erase(found);
  m_current = GetAt(index > 0 ? index - 1 : 0);
  return removed;
}

bool CZR_VyrnDataList::MoveDocument(std::size_t from, std::size_t to) {
  return from != to && ZR_MoveToGap(m_documents, from, to);
}

void CZR_VyrnDataList::Clear() {
  // Cleared first, so that it never points to a destroyed document.
  m_current = nullptr;
  m_documents.clear();
}
