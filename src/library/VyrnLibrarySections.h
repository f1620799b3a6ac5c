// The user's library has an index for each of its sections; these questions go to all that know the types asked for.
#pragma once

#include "library/VyrnLibraryDb.h"

class CZR_VyrnLibrarySections {
 public:
  bool OpenAll(const CZR_Path& folder);  // false: one of them cannot be opened or made

  // In each section; they end with the first error.
  bool RemoveMissingFiles(unsigned types);
  bool GetFileIds(LibraryFileIds& ids, unsigned types) const;
  bool KeepExistingIds(LibraryFileIds& ids, unsigned types) const;  // takes out what is there; true: nothing is left

  bool RemoveMissingProjects() { return m_projects.PurgeMissing(LibraryProjects); }
  bool GetProjectIds(LibraryFileIds& ids) const { return m_projects.GetFileIds(ids, LibraryProjects); }

 private:
  template <class Call>
  static bool ForEachType(auto& sections, unsigned types, const Call& call);

  CZR_VyrnLibraryDb m_designs{"Designs"}, m_projects{"Projects"}, m_fonts{"Fonts"}, m_patterns{"Patterns"},
      m_mats{"Mats"};
};

CZR_VyrnLibrarySections& ZR_LibrarySections();
