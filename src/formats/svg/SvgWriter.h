// Writes the text of an SVG file piece by piece.
#pragma once

#include <unordered_set>
#include <vector>

#include "core/files/AtomicFile.h"
#include "geometry/Point.h"

namespace svgout {

struct CZR_SvgHeader {
  Point size{};  // of the sheet, in `unit`
  std::string_view unit = "in";
  double viewBoxFactor = 1;  // how many user units make one `unit`
  bool onlyViewBox = false;  // the size is left out
  long dpi = 72;             // by which this program reads the file again
};

class CZR_SvgWriter {
 public:
  explicit CZR_SvgWriter(const CZR_Path& path) : m_file(path) {}
  bool IsOpen() const { return m_file.IsOpen(); }
  void WriteHeader(const CZR_SvgHeader& header);
  WriteResult Close();  // if this fails or is never called, a file of that name stays as it was

  // Writes texts unchanged, and numbers that are not whole with six digits.
  template <class... Parts>
  void Write(const Parts&... parts) {
    (Put(parts), ...);
  }
  template <class... Parts>
  void WriteAttribute(std::string_view name, const Parts&... value) {
    Write(" ", name, "=\"", value..., "\"");
  }
  static std::string Escaped(std::string_view text);  // gives ASCII, without the characters that XML forbids

  // If a group around has the same id, this one gets another. `attributes` is written unchanged.
  void BeginGroup(const std::string& id, std::string_view attributes = {});
  void EndGroup();

 private:
  void Put(std::string_view text);
  void Put(double value);
  void Put(long value) { Put(std::to_string(value)); }

  AtomicFile m_file;
  std::string m_text;  // not yet in the file
  std::vector<std::string> m_openGroups;
  std::unordered_set<std::string> m_openIds;
};

}  // namespace svgout
