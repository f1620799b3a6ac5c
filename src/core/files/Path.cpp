// The text of a path.
#include "core/files/Path.h"

#include <algorithm>

#include "core/text/Ascii.h"

namespace {
std::string_view WithoutSlash(std::string_view text) {
  // Takes one '/' only, so /a/ equals /a but /a// does not; "/" stays.
  if (text.size() > 1 && text.ends_with('/')) text.remove_suffix(1);
  return text;
}

std::string_view WithoutSlashes(std::string_view text) {
  while (text.size() > 1 && text.ends_with('/')) text.remove_suffix(1);
  return text;
}

// Where the extension's '.' is; a name that begins with its only '.' has no extension to take away.
std::size_t FindDot(std::string_view name) {
  // In "a.tar.gz" this is 5, so only ".gz" counts; ".bashrc" gives npos.
  const std::size_t dot = name.rfind('.');
  return dot == 0 ? std::string_view::npos : dot;
}
}  // namespace

bool CZR_Path::operator==(const CZR_Path& other) const { return WithoutSlash(m_text) == WithoutSlash(other.m_text); }

bool CZR_Path::IsRelative() const { return !m_text.empty() && m_text[0] != '/' && m_text[0] != '\\'; }

CZR_String CZR_Path::GetFilename() const {
  const std::string_view text = WithoutSlashes(m_text);
  // Without a '/' rfind gives npos, and adding 1 wraps to 0, so a bare name stays whole. "/" would
  // be cut to nothing.
  return CZR_String(text == "/" ? text : text.substr(text.rfind('/') + 1));
}

CZR_String CZR_Path::GetStem() const {
  CZR_String name = GetFilename();
  if (const std::size_t dot = FindDot(name); dot != name.npos) name.resize(dot);
  return name;
}

CZR_String CZR_Path::GetExtension() const {
  const CZR_String name = GetFilename();
  // Unlike in FindDot a leading '.' counts: .bashrc has the extension bashrc, while GetStem keeps
  // the whole name.
  const std::size_t dot = name.rfind('.');
  return dot == name.npos ? CZR_String() : CZR_String(name.substr(dot + 1));
}

CZR_Path CZR_Path::GetFolder() const {
  const std::string_view text = WithoutSlashes(m_text);
  const std::size_t slash = text.rfind('/');
  if (slash == text.npos) return CZR_Path();
  // The '/' is kept in the cut so that /a gives "/" and not the empty path; from /a/b it goes
  // again.
  return CZR_Path(WithoutSlashes(text.substr(0, slash + 1)));
}

CZR_Path& CZR_Path::SetInFolder(std::string_view name, const CZR_Path& folder) {
  // The folder may be this path itself, as EnsureTrailingSlash passes it, so m_text changes only
  // at the end.
  CZR_String text = folder.m_text;
  if (!text.empty()) text = CZR_String(WithoutSlashes(text));
  if (!text.empty() && !text.ends_with('/')) text += '/';
  text += name;
  m_text = std::move(text);
  return *this;
}

CZR_Path& CZR_Path::SetExtension(std::string_view extension) {
  if (m_text.empty()) return *this;
  std::string text(WithoutSlashes(m_text));
  const std::size_t name = text.rfind('/') + 1;
  // The dot is counted from the start of the name, so that one in a folder is not found: in
  // /a.b/c.txt name is 5 and dot is 1, and the text is cut at 6.
  if (const std::size_t dot = FindDot(std::string_view(text).substr(name)); dot != text.npos) text.resize(name + dot);
  if (!extension.empty() && !extension.starts_with('.')) text += '.';
  text += extension;
  m_text = std::move(text);
  return *this;
}

CZR_Path& CZR_Path::ReplaceFilename(std::string_view name) {
  return SetInFolder(name, m_text.ends_with('/') ? *this : GetFolder());
}

CZR_Path& CZR_Path::EnsureTrailingSlash() { return m_text.empty() ? *this : SetInFolder("", *this); }

void ZR_SortByFileName(CZR_PathList& paths) {
  // Stable, so that names which differ only in case keep their order.
  std::ranges::stable_sort(
      paths, [](const CZR_Path& a, const CZR_Path& b) { return ZR_IsBeforeNoCase(a.GetFilename(), b.GetFilename()); });
}
