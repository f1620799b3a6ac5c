// A named colour that a plotter pen or marker draws with. Objects share pens, so nobody edits one in place.
#pragma once

#include <atomic>
#include <cstdint>

#include "core/color/Color.h"

struct CZR_VyrnPen {
  CZR_Color color{};
  CZR_String name{};
  CZR_String setName{};  // the set to which it was added; empty: none
  std::int64_t id = NextId();
  std::int64_t setId = 0;  // 0: in no set

  // Two pens that the user has made alike are still two, by their ids. `setId` follows from the set's name.
  friend bool operator==(const CZR_VyrnPen& a, const CZR_VyrnPen& b) {
    return a.color == b.color && a.name == b.name && a.setName == b.setName && a.id == b.id;
  }

 private:
  static std::int64_t NextId() {  // unique while the program runs; of files, only undo's have it
    static std::atomic<std::int64_t> last = 0;
    return ++last;
  }
};
