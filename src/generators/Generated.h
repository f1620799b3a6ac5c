// The result of a generator: objects that are on no page, or the reason why there are none.
#pragma once

#include "core/text/String.h"
#include "document/objects/ObjectPtr.h"

struct Generated {
  Generated(ObjectPtr made) : object(std::move(made)) {}
  Generated(TextId why) : problem(why) {}

  ObjectPtr object;
  TextId problem{};  // a text without placeholders
};

namespace Text {
inline constexpr TextId kTooMuch{23000};
}

inline constexpr double kMostGeneratedObjects = 100000, kMostGeneratedNodes = 4e6;  // of one result; handles count
