#include "ui/windows/FileFilterList.h"

#include <algorithm>

#include "core/FileTypes.h"

namespace {

// "*.jpg" and ".jpg" name the ending "jpg", "*.*" names "*".
std::string_view ToEnding(std::string_view pattern) {
  if (pattern.starts_with('*')) pattern.remove_prefix(1);
  if (pattern.starts_with('.')) pattern.remove_prefix(1);
  return pattern;
}

// "DXF (*.dxf)", where the table of types has no name of its own.
CZR_String Describe(std::string_view pattern) {
  const std::string_view ending = ToEnding(pattern);
  if (const FileType* const type = ZR_FindFileType(ending)) return CZR_String(type->description);
  CZR_String name(ending);
  name.MakeUpper();
  return ZR_FormatText("%s (*.%s)", name, ending);
}

}  // namespace

std::vector<CZR_String> CZR_FileFilter::GetExtensions() const {
  std::vector<CZR_String> endings;
  for (const CZR_String& pattern : patterns) {
    const std::string_view ending = ToEnding(pattern);
    const FileType* const known = ZR_FindFileType(ending);
    for (const std::string_view one : (known ? *known : FileType{ending, {}}).GetEndings()) endings.emplace_back(one);
  }
  return endings;
}

CZR_String CZR_FileFilter::GetFirstExtension() const {
  const std::vector<CZR_String> endings = GetExtensions();
  return endings.empty() ? CZR_String() : endings.front();
}

bool CZR_FileFilter::Matches(std::string_view extension) const {
  return std::ranges::any_of(GetExtensions(), [&](const CZR_String& own) {
    return own.empty() || own == "*" || ZR_IsEqualNoCase(own, extension);
  });
}

void CZR_FileFilterList::AddFilterPatterns(std::string_view description, const std::vector<std::string_view>& patterns,
                                           long position) {
  if (patterns.empty()) return;
  CZR_FileFilter filter{.description = description.empty() ? Describe(patterns.front()) : CZR_String(description)};
  for (const std::string_view pattern : patterns) filter.patterns.emplace_back(pattern);
  Insert(std::move(filter), position);
}

void CZR_FileFilterList::AddAllReadable(long position) {
  CZR_FileFilter all{.description = "All Readable Files"};
  for (const CZR_FileFilter& filter : m_filters)
    all.patterns.insert(all.patterns.end(), filter.patterns.begin(), filter.patterns.end());
  Insert(std::move(all), position);
}

const CZR_FileFilter* CZR_FileFilterList::GetFilter(long index) const {
  return index >= 0 && index < std::ssize(m_filters) ? &m_filters[std::size_t(index)] : nullptr;
}

void CZR_FileFilterList::Insert(CZR_FileFilter filter, long position) {
  m_filters.insert(m_filters.begin() + std::clamp(position, 0L, long(std::ssize(m_filters))), std::move(filter));
}
