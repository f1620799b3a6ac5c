#include "core/text/UniqueNames.h"

CZR_String UniqueNames::MakeUniqueName(std::string_view name) {
  const auto [taken, isFree] = m_taken.try_emplace(std::string(name), 1);
  if (isFree) return taken->first;
  long& next = taken->second;  // stays where it is when names are added
  for (;;) {
    const std::string candidate = std::string(name) + "_" + std::to_string(next++);
    if (m_taken.try_emplace(candidate, 1).second) return candidate;
  }
}
