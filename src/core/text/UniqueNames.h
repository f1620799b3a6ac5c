// Names that must differ, such as the ids in a file.
#pragma once

#include <string_view>
#include <unordered_map>

#include "core/text/String.h"

class UniqueNames {
 public:
  // The name as it is, or with the first of "_1", "_2" and so on that is free; taken from now on.
  CZR_String MakeUniqueName(std::string_view name);

 private:
  std::unordered_map<std::string, long> m_taken;  // and the number to try next
};
