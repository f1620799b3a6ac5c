// The name of a file or folder, and what is done with it.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/Bytes.h"
#include "core/text/String.h"

// A value; compares exactly, but for one trailing '/'.
class CZR_Path {
 public:
  CZR_Path() = default;
  explicit CZR_Path(std::string_view text) : m_text(text) {}

  const CZR_String& GetPath() const { return m_text; }
  CZR_Path& SetInFolder(std::string_view name, const CZR_Path& folder);

  std::optional<Bytes> ReadWholeFile() const;  // an empty file is empty bytes

 private:
  CZR_String m_text{};
};
using CZR_PathList = std::vector<CZR_Path>;
