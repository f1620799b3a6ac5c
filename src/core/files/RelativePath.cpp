/*
 * Converts paths between absolute and relative as text, and checks where a file lies and whether a
 * name is plain. What follows the last '/' of a base counts as a file name, though
 * ZR_MakeAbsolutePath also asks the disk whether the base is a folder. ZR_IsFileBelow compares
 * resolved paths, so a link that leads out of the folder does not count.
 */
#include "core/files/RelativePath.h"

#include <algorithm>
#include <filesystem>

CZR_String ZR_MakeRelativePath(const CZR_Path& base, const CZR_Path& target) {
  const std::string_view from = base.GetPath(), to = target.GetPath();
  if (to.empty()) return CZR_String();

  const auto length = static_cast<std::size_t>(std::ranges::mismatch(from, to).in1 - from.begin());
  // With /a/b/c.txt and /a/bd/e the texts agree for 4 characters; going back to the '/' gives 3,
  // so no name is split. One '/' is left in b/c.txt, and the result is ../bd/e.
  const std::size_t shared = from.substr(0, length).rfind('/') + 1;  // none: 0
  const std::string_view rest = to.substr(shared);
  const auto levels = std::ranges::count(from.substr(shared), '/');

  CZR_String text;
  for (auto i = levels; i > 0; --i) text += "../";
  if (levels == 0) text = rest.empty() || rest.starts_with('/') ? "." : "./";
  text += rest;
  return text;
}

CZR_Path ZR_MakeAbsolutePath(const CZR_Path& relative, const CZR_Path& base) {
  if (!relative.IsRelative()) return relative;
  const bool isFolder = base.GetPath().ends_with('/') || base.IsDirectory();
  std::string text = isFolder ? base.GetPath() : base.GetFolder().GetPath();
  std::error_code error;
  if (!text.starts_with('/')) text = std::filesystem::current_path(error) / text;
  if (text.ends_with('/')) text.pop_back();

  std::string_view rest = relative.GetPath();
  while (!rest.empty()) {
    const std::size_t end = std::min(rest.find_first_of("/\\"), rest.size());
    const std::string_view piece = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (piece.empty() || piece == ".") continue;
    if (piece == "..") {
      // At the root the text is empty and rfind gives npos; min keeps it empty, so further ".." go
      // no higher.
      text.resize(std::min(text.rfind('/'), text.size()));
      continue;
    }
    text += '/';
    text += piece;
  }
  return CZR_Path(text.empty() ? "/" : text);
}

bool ZR_IsFileBelow(const CZR_Path& file, const CZR_Path& folder) {
  namespace fs = std::filesystem;
  std::error_code error;
  const fs::path base = fs::canonical(folder.IsEmpty() ? "." : folder.GetPath().c_str(), error);
  if (error) return false;
  const fs::path real = fs::canonical(file.GetPath().c_str(), error);
  return !error && std::ranges::mismatch(base, real).in1 == base.end() && fs::is_regular_file(real, error);
}

bool ZR_IsPlainName(std::string_view name) {
  // The length is given because the last character is a zero, at which a plain literal would end.
  constexpr std::string_view kForbidden("/\\\0", 3);
  return !name.empty() && name != "." && name != ".." && name.find_first_of(kForbidden) == name.npos;
}
