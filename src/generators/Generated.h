// What a generator gives: objects on no page, or the reason why there are none.
#pragma once

#include "core/text/String.h"
#include "document/objects/ObjectPtr.h"

struct Generated {
  Generated(ObjectPtr made) : object(std::move(made)) {}
  Generated(TextId why) : problem(why) {}

  ObjectPtr object;
  TextId problem{};  // a sentence without arguments
};

namespace Text {
inline constexpr TextId kTooMuch{23000};
}

inline constexpr double kMostGeneratedObjects = 100000, kMostGeneratedNodes = 4e6;  // handles count, too
