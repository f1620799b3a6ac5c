/*
 * Collects keywords, joins them to one text, and supplies the categories that a tag can be chosen
 * from.
 */
#include "library/Tags.h"

#include <algorithm>

// Empty keywords are dropped here, so callers can pass on the text of unused boxes unchecked.
void Tags::AddKeyword(std::string_view keyword) {
  if (!keyword.empty()) keywords.emplace_back(keyword);
}

CZR_String Tags::GetKeywordsText() const {
  CZR_String text;
  for (const CZR_String& keyword : keywords) text += (text.empty() ? "" : " ") + keyword;
  return text;
}

// RemoveSuffix strips the star and tells whether there was one. "Baby" is in both lists, while
// "Computer*" is left out of the short one and becomes "Computer" in that of the store.
std::vector<CZR_String> ZR_FillCategoryList(CategoryList which) {
  // Categories with a star are not in the short list.
  constexpr const char* kAll =
      "<Select a Category>,Alphabets,Anatomy,Animals,Architecture,Arts & Crafts*,Astronomy*,Baby,Birthday,"
      "Boxes & Bags,Borders & Frames,Cards,Celebration,Christmas,Clothing,Computer*,Easter,Electronics*,Fabric,"
      "Family*,Fantasy,Flowers,Food,Games*,Garden*,Geography*,Graduation,Halloween,History,Holidays,Household,Kids,"
      "Kitchen,Love,Medical*,Miscellaneous,Money*,Music,Nature,Objects,Office,Party*,People,Photography*,Phrases,"
      "Places,Plants*,Religion,Reptiles & Bugs,Seasons,School,Sci Fi*,Science*,Shapes,Signs*,Sports,Stencils,"
      "Swirls & Flourishes,Symbols*,Tools,Transportation,Valentine,Wearables*,Weather,Wedding,Work*";
  std::vector<CZR_String> list;
  for (CZR_String& name : CZR_String(kAll).Split(",")) {
    if (!name.RemoveSuffix("*") || which == CategoryList::Store) list.push_back(std::move(name));
  }
  return list;
}

// An unknown or empty category gives 0, the place of "<Select a Category>". An index is valid only
// for the list it was found in, as the two differ in length.
int ZR_FindCategoryIndex(const std::vector<CZR_String>& list, std::string_view category) {
  const auto found = std::ranges::find(list, category);
  return found == list.end() ? 0 : int(found - list.begin());
}
