#include "core/files/ShownName.h"

#include <utf8.h>

#include <filesystem>

#include "core/net/Url.h"

namespace {

constexpr std::string_view kUnknown = "\xEF\xBF\xBD";

// Decoders write one or several U+FFFD for a sequence of invalid bytes. To compare names, each sequence counts as one.
std::string WithSingleSigns(std::string_view name) {
  std::string text;
  utf8::replace_invalid(name.begin(), name.end(), std::back_inserter(text));
  const std::string twice = std::string(kUnknown) + std::string(kUnknown);
  for (std::size_t at = 0; (at = text.find(twice, at)) != text.npos;) text.erase(at, kUnknown.size());
  return text;
}

}  // namespace

CZR_Path ZR_FindShownFile(std::string_view shown) {
  const CZR_Path path(shown);
  if (shown.find(kUnknown) == shown.npos || path.FileExists()) return path;
  const CZR_Path folder = ZR_FindShownFile(path.GetFolder().GetPath());
  const std::string name = WithSingleSigns(path.GetFilename());
  for (const CZR_Path& file : folder.GetChildPaths()) {
    if (WithSingleSigns(file.GetFilename()) == name) return file;
  }
  return path;
}

CZR_Path ZR_ReadFileArgument(std::string_view argument) {
  constexpr std::string_view kAddress = "file:";
  std::string path(argument);
  if (argument.starts_with(kAddress)) {
    argument.remove_prefix(kAddress.size());
    if (argument.starts_with("//")) argument.remove_prefix(std::min(argument.find('/', 2), argument.size()));  // a host
    path = CZR_Url::Decode(argument);
  }
  std::error_code error;
  return CZR_Path(std::filesystem::absolute(path, error).native());
}
