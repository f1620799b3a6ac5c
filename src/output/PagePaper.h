// Many programs save a white rectangle behind all of a page. On the mat nobody sees it, and it would be cut as a frame.
#pragma once

#include <vector>

class CZR_VyrnObject;
class CZR_VyrnPage;

// Of what is cut. None where the page is printed: its edge may be a card's.
std::vector<const CZR_VyrnObject*> ZR_FindPagePaper(const CZR_VyrnPage& page,
                                                    const std::vector<CZR_VyrnObject*>& objects);
