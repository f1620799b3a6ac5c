// Texts in installed fonts, and where their letters are seen.
#pragma once

#include <gmock/gmock.h>

#include "geometry/Lines.h"
#include "text/Typing.h"

inline constexpr TextKind kTextKinds[] = {TextKind::Straight, TextKind::Vertical, TextKind::OnPath, TextKind::Arch};

inline CZR_VyrnFontRef InstalledFont(const char* name = "Liberation Sans") {
  CZR_VyrnFontRef font;
  EXPECT_TRUE(font.SetSystemFont(name)) << name;
  return font;
}

// The boxes of the letters that show something, in the order of the tree.
inline std::vector<CZR_DoubleRect> LettersIn(const CZR_VyrnObject& root) {
  std::vector<CZR_DoubleRect> boxes;
  root.Walk([&](const CZR_VyrnObject& each) {
    if (each.GetKind() == ObjectKind::Glyph && !each.IsEmpty()) boxes.push_back(each.GetBounds());
  });
  return boxes;
}

inline testing::AssertionResult StandAlike(std::span<const CZR_DoubleRect> wanted,
                                           std::span<const CZR_DoubleRect> found, double within = 1e-6) {
  if (wanted.size() != found.size())
    return testing::AssertionFailure() << found.size() << " letters, not " << wanted.size();
  for (std::size_t i = 0; i < wanted.size(); ++i) {
    const CZR_DoubleRect &a = wanted[i], &b = found[i];
    if (ZR_IsNear({a.left, a.top}, {b.left, b.top}, within) &&
        ZR_IsNear({a.right, a.bottom}, {b.right, b.bottom}, within))
      continue;
    return testing::AssertionFailure() << "letter " << i << " lies in " << b.left << " " << b.top << " " << b.right
                                       << " " << b.bottom << ", not in " << a.left << " " << a.top << " " << a.right
                                       << " " << a.bottom;
  }
  return testing::AssertionSuccess();
}
