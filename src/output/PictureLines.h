// A picture may bring a line of its own to be cut out along. Who draws others over it has those in mind.
#pragma once

#include <cstdint>
#include <unordered_set>
#include <vector>

class CZR_VyrnObject;
class CZR_VyrnPage;

struct PictureLines {
  std::vector<const CZR_VyrnObject*> own{};  // of pictures, with lines that were drawn instead of them
  std::unordered_set<std::int64_t> drawn{};  // the places of these in the page's order
};
// Of what is cut. Drawn lines are closed and not filled. They lie inside a picture whose own line is only its frame, as
// cards do in their bleed, or across the line of a cut-out one, as a puzzle does. A small hole replaces no line.
PictureLines ZR_FindPictureLines(const CZR_VyrnPage& page, const std::vector<CZR_VyrnObject*>& objects);
// Of what is cut, the edges of pictures, and of colors without a line, on pieces that are drawn around them: the walls
// of a card kit with its glue tabs. They run along folds, take up a part of the piece, or are its bleed: cut, too, they
// would part it.
std::vector<const CZR_VyrnObject*> ZR_FindAreasOfPieces(const CZR_VyrnPage& page,
                                                        const std::vector<CZR_VyrnObject*>& objects);
