/*
 * Passes questions about the user's library to the indexes that hold the types asked for, and
 * collects the answers in one list. Projects are asked through their own methods, and mats take
 * part only in OpenAll, which has to come first.
 */
#include "library/VyrnLibrarySections.h"

// Calls once for each requested bit, so a section can be asked twice, as m_designs is for
// NewDesigns | OlderDesigns. The type of `sections` is deduced, which lets const and other methods
// share the table.
template <class Call>
bool CZR_VyrnLibrarySections::ForEachType(auto& sections, unsigned types, const Call& call) {
  const std::pair<unsigned, decltype(&sections.m_designs)> places[] = {{NewDesigns, &sections.m_designs},
                                                                       {OlderDesigns, &sections.m_designs},
                                                                       {LibraryFonts, &sections.m_fonts},
                                                                       {LibraryPatterns, &sections.m_patterns},
                                                                       {OtherPatterns, &sections.m_patterns}};
  for (const auto& [type, section] : places) {
    if (types & type && !call(*section, type)) return false;
  }
  return true;
}

bool CZR_VyrnLibrarySections::OpenAll(const CZR_Path& folder) {
  bool all = true;
  for (CZR_VyrnLibraryDb* const section : {&m_designs, &m_projects, &m_fonts, &m_patterns, &m_mats}) {
    // Open stands before `&& all`, so that the other sections are still opened after one has
    // failed.
    all = section->Open(folder) && all;
  }
  return all;
}

bool CZR_VyrnLibrarySections::RemoveMissingFiles(unsigned types) {
  return ForEachType(*this, types,
                     [](CZR_VyrnLibraryDb& section, unsigned type) { return section.PurgeMissing(type); });
}

bool CZR_VyrnLibrarySections::GetFileIds(LibraryFileIds& ids, unsigned types) const {
  return ForEachType(*this, types, [&](const auto& section, unsigned type) { return section.GetFileIds(ids, type); });
}

bool CZR_VyrnLibrarySections::KeepExistingIds(LibraryFileIds& ids, unsigned types) const {
  ForEachType(*this, types, [&](const auto& section, unsigned type) { return section.FilterIds(ids, type); });
  return ids.empty();
}

CZR_VyrnLibrarySections& ZR_LibrarySections() {
  static CZR_VyrnLibrarySections sections;
  return sections;
}
