// Many programs save a white rectangle behind all of a page. On the mat nobody sees it, and it would be cut as a frame.
#pragma once

#include <span>
#include <vector>

class CZR_VyrnObject;
class CZR_VyrnPage;

// Of what is cut. None where the page is printed: its edge may be a card's; nor where nothing else is cut.
std::vector<const CZR_VyrnObject*> ZR_FindPagePaper(const CZR_VyrnPage& page,
                                                    std::span<const CZR_VyrnObject* const> objects);
