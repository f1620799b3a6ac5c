#include "online/VersionCheck.h"

#include <charconv>

#include "core/net/Url.h"

std::optional<VersionCheck> VersionCheck::Query(std::string_view server, CZR_VyrnProgress* progress) {
  constexpr long kProduct = 6980;  // this program, as the server numbers them
  constexpr std::size_t kLongestAnswer = 65536;
  if (server.ends_with('/')) server.remove_suffix(1);
  const CZR_Url url(ZR_FormatText("%s/update/version?product=%d", server, kProduct));
  const std::optional<Bytes> answer = url.Get(kLongestAnswer, progress);
  if (!answer) return std::nullopt;

  const std::string_view text = ZR_Trim(ZR_AsText(*answer));
  VersionCheck check;
  const auto [dot, error] = std::from_chars(text.begin(), text.end(), check.latest.major);
  if (error != std::errc() || dot == text.end() || *dot != '.') return std::nullopt;
  if (std::from_chars(dot + 1, text.end(), check.latest.minor).ec != std::errc()) return std::nullopt;
  return check;
}
