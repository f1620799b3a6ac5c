// The text of an SVG file, written as it comes.
#pragma once

#include <unordered_set>
#include <vector>

#include "core/files/AtomicFile.h"
#include "geometry/Point.h"

namespace svgout {

struct CZR_SvgHeader {
  Point size{};
  std::string_view unit = "in";
  double viewBoxFactor = 1;  // user units in one of these
  bool onlyViewBox = false;
  long dpi = 72;
};

class CZR_SvgWriter {
 public:
  explicit CZR_SvgWriter(const CZR_Path& path) : m_file(path) {}
  bool IsOpen() const { return m_file.IsOpen(); }
  void WriteHeader(const CZR_SvgHeader& header);
  WriteResult Close();  // failed, or never called: a file of that name is as it was

  // Texts as they are, whole numbers, and others with six digits.
  template <class... Parts>
  void Write(const Parts&... parts) {
    (Put(parts), ...);
  }
  template <class... Parts>
  void WriteAttribute(std::string_view name, const Parts&... value) {
    Write(" ", name, "=\"", value..., "\"");
  }
  static std::string Escaped(std::string_view text);  // ASCII; without what XML cannot hold

  // Its id is none of those of the groups around it; `attributes` is ready-made text.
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
