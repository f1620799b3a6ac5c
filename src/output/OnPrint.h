// A sticker is printed, and cut out along a line of its own. What was laid on it without a word, such as a name,
// belongs to the print.
#pragma once

#include <cstdint>
#include <unordered_set>
#include <vector>

class CZR_VyrnObject;
class CZR_VyrnPage;

struct OnPrint {
  std::vector<const CZR_VyrnObject*> objects{};
  std::unordered_set<std::int64_t> places{};  // theirs in the page's order; a text has one, however many letters it has
};
// Of those to be cut, the plain ones inside the lines of others that are cut around a print, and those that lie on one
// of the printed objects inside any other cut line. A text that has a letter there belongs there as a whole. Lines
// drawn around parts of pictures, by their places, count as those around a print.
OnPrint ZR_FindOnPrint(const CZR_VyrnPage& page, const std::vector<CZR_VyrnObject*>& objects,
                       const std::vector<CZR_VyrnObject*>& printed,
                       const std::unordered_set<std::int64_t>& aroundPictures = {});
// Of a sheet on which nothing says what is printed: the plain texts inside closed lines that are cut, as the names of
// labels are, and the filled shapes and pictures beside them or on a filled ground. A line around all is the sheet's
// edge, unless it is the only one around a text: then it is a single label. One that has no more than stickers in it
// may be an edge, too.
OnPrint ZR_FindLabelsInCuts(const CZR_VyrnPage& page, const std::vector<CZR_VyrnObject*>& objects);
