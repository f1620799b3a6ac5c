// What hides many shapes: areas that lie on the same ones are united once for all of these.
#pragma once

#include <deque>
#include <mutex>

#include "pathops/ClipperBridge.h"

class Covers {
 public:
  // From the back; null hides nothing. They must come from Unite, and stay as they are.
  explicit Covers(std::vector<const IntPolygons*> areas);
  // Few areas that hide at a place what the wanted ones do. `near` are all that hide something there, by rising
  // numbers. Any thread.
  std::vector<const IntPolygons*> Find(std::span<const std::size_t> near,
                                       const std::function<bool(std::size_t)>& isWanted) const;
  // What such areas, or parts of them from ZR_GetNear, leave of one. None: it has failed.
  static std::optional<IntPolygons> Subtract(const IntPolygons& area, std::vector<IntPolygons> covers);

 private:
  struct Union {  // made when it is asked for
    std::once_flag once{};
    std::optional<IntPolygons> area{};
  };
  struct Search;

  const IntPolygons* Unite(std::size_t level, std::size_t number) const;

  std::vector<const IntPolygons*> m_areas;
  mutable std::vector<std::deque<Union>> m_unions;  // of some areas each, then of some of those, up to one of all
};
