// A DXF file, text or binary, as its pairs of code and value, parted into records at each code 0. Only the
// codes that shapes depend on are kept.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "geometry/Point.h"

struct DxfTag {
  int code = 0;       // says which of the values it has
  double number = 0;  // NaN: the file has something else there
  std::string_view text{};
};

// Of each code the first tag counts.
struct DxfRecord {
  std::string_view type;
  std::span<const DxfTag> tags;

  double GetNumber(int code, double standard = 0) const;
  int GetInt(int code, int standard = 0) const;
  std::string_view GetText(int code) const;
  Point GetPoint(int code) const { return {GetNumber(code), GetNumber(code + 10)}; }
  std::vector<double> GetAllNumbers(int code) const;
  std::vector<Point> GetAllPoints(int code) const;
};

class DxfTags {
 public:
  explicit DxfTags(std::string_view file);  // which must outlive it
  DxfTags(const DxfTags&) = delete;

  std::span<const DxfRecord> GetRecords() const { return m_records; }  // those that are whole
  bool IsWhole() const { return m_isWhole; }                           // its end mark was reached

 private:
  std::vector<DxfTag> m_tags;
  std::vector<DxfRecord> m_records;
  bool m_isWhole = false;
};
