// What a drawing has that would be cut otherwise than it is meant. It is mended, unless the user has said no to that.
#pragma once

#include <optional>

#include "document/cut/Doubts.h"
#include "output/LinesOnOthers.h"
#include "output/VyrnOutputPrep.h"

struct Remedied {
  Doubt doubt;
  bool isDone;
};

using OutputObjects = std::span<const CZR_VyrnObject* const>;

// What crosses the edge of the cutter's reach is only told.
namespace Text {
inline constexpr TextId kOpenAtEdge{31210};
}
Doubt ZR_DoubtOpenAtEdge(OutputObjects crossing);

// None: there is no such thing. Copies that take the place of objects are added to `made`.
std::optional<Remedied> ZR_LeaveOutStrayWeeding(std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made,
                                                const DoubtAnswers& answers);
