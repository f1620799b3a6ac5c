// What a file dialog offers: each entry has a description and the patterns of the files that it shows.
#pragma once

#include <limits>
#include <vector>

#include "core/text/String.h"

struct CZR_FileFilter {
  CZR_String description{};
  std::vector<CZR_String> patterns{};  // "*.jpg"; "*.*" for every file

  std::vector<CZR_String> GetExtensions() const;  // "jpg", "jpeg"; "*" for every file
  CZR_String GetFirstExtension() const;           // the ending that a saved file gets; empty: none
  bool Matches(std::string_view extension) const;
};

class CZR_FileFilterList {
 public:
  static constexpr long kEnd = std::numeric_limits<long>::max();

  // Position 0 is the front; beyond the end means the end. An empty description is taken from the file
  // type of the first pattern.
  void AddFilter(std::string_view pattern, long position = kEnd) { AddFilterPatterns({}, {pattern}, position); }
  void AddFilterPatterns(std::string_view description, const std::vector<std::string_view>& patterns,
                         long position = kEnd);
  void AddAllFiles(long position = kEnd) { AddFilterPatterns("All Files", {"*.*"}, position); }
  void AddAllReadable(long position = kEnd);  // adds one entry with the patterns of all others

  const std::vector<CZR_FileFilter>& GetFilters() const { return m_filters; }
  const CZR_FileFilter* GetFilter(long index) const;  // null: no such entry

 private:
  void Insert(CZR_FileFilter filter, long position);
  std::vector<CZR_FileFilter> m_filters{};
};
