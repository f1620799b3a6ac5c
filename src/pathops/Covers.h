// Finds what hides each of many shapes. Areas that lie on the same shapes are united only once.
#pragma once

#include <deque>
#include <mutex>

#include "pathops/ClipperBridge.h"

class Covers {
 public:
  // The areas come from the back, and must have been made by Unite. They must not change meanwhile. Null: a shape that
  // hides nothing.
  explicit Covers(std::vector<const IntPolygons*> areas);
  // Gives a few areas that hide the same as all wanted ones do at a place. `near` are the numbers of all areas that
  // hide something there, in rising order. May be called on any thread.
  std::vector<const IntPolygons*> Find(std::span<const std::size_t> near,
                                       const std::function<bool(std::size_t)>& isWanted) const;
  // Gives what the covers leave of an area. They come from Find, or are parts of such areas by ZR_GetNear. None: it has
  // failed.
  static std::optional<IntPolygons> Subtract(const IntPolygons& area, const std::vector<IntPolygons>& covers);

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
