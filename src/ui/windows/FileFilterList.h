// What a file dialog offers: each entry has a description and the patterns of the files that it shows.
#pragma once

#include <limits>
#include <vector>

#include "core/text/String.h"

struct CZR_FileFilter {
  CZR_String description{};
  std::vector<CZR_String> patterns{};  // "*.jpg"; "*.*" for every file

  std::vector<CZR_String> GetExtensions() const;  // "jpg", "jpeg"; "*" for every file
  CZR_String GetFirstExtension() const;           // what a saved file gets; empty: none
  bool Matches(std::string_view extension) const;
};

class CZR_FileFilterList {
 public:
  static constexpr long kEnd = std::numeric_limits<long>::max();

  // A position below 0 is the front, one past the end the end. An empty description comes from the first pattern's
  // type.
  void AddFilter(std::string_view pattern, long position = kEnd) { AddFilterPatterns({}, {pattern}, position); }
  void AddFilterPatterns(std::string_view description, const std::vector<std::string_view>& patterns,
                         long position = kEnd);
  void AddAllFiles(long position = kEnd) { AddFilterPatterns("All Files", {"*.*"}, position); }
  void AddAllReadable(long position = kEnd);  // one entry with the patterns of all that are there

  const std::vector<CZR_FileFilter>& GetFilters() const { return m_filters; }
  const CZR_FileFilter* GetFilter(long index) const;  // null: no such entry

 private:
  void Insert(CZR_FileFilter filter, long position);
  std::vector<CZR_FileFilter> m_filters{};
};
