// Makes the items of a list from texts whose numbers follow each other.
#pragma once

#include "core/text/String.h"

inline std::vector<TextId> ZR_TextsFrom(TextId first, int count) {
  std::vector<TextId> texts;
  for (int i = 0; i < count; ++i) texts.push_back(TextId(static_cast<long>(first) + i));
  return texts;
}
