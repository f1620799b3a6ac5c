#include "core/files/Path.h"

#include <fstream>
#include <iterator>

CZR_Path& CZR_Path::SetInFolder(std::string_view name, const CZR_Path& folder) {
  m_text = folder.m_text;
  if (!m_text.empty() && !m_text.ends_with('/')) m_text += '/';
  m_text += name;
  return *this;
}

std::optional<Bytes> CZR_Path::ReadWholeFile() const {
  std::ifstream file(m_text, std::ios::binary);
  if (!file) return std::nullopt;
  return Bytes(std::istreambuf_iterator<char>(file), {});
}
