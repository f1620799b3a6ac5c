// A page whose sheet was printed earlier: what of it lies there, and where.
#pragma once

#include <memory>
#include <vector>

#include "document/cut/PrintedSheet.h"
#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

PrintedSheet::Item ZR_DescribePlace(const CZR_VyrnObject& object);

bool ZR_HasChangedSince(const PrintedSheet::Item& printed, const PrintedSheet::Item& now);
// Inches. None: the object has another size or shape since, was flipped or turned, or lies where it did.
std::optional<Point> ZR_FindWayBack(const PrintedSheet::Item& printed, const PrintedSheet::Item& now);

// Its members may be moved, or lie in another one by now.
bool ZR_IsPlainGroup(const CZR_VyrnObject& object);
// With what is on the page now in place of what has gone from it: an object of the same shape that is newer than the
// print, as Cut and Paste or Convert to Path leave it.
PrintedSheet ZR_WithSuccessors(const CZR_VyrnPage& page, PrintedSheet sheet);

// With all that was only moved where it was printed. The page's objects are numbered, and those of the copy likewise.
// Null: there is no such.
std::unique_ptr<CZR_VyrnPage> ZR_CopyAsPrinted(CZR_VyrnPage& page, const PrintedSheet& sheet);

void ZR_KeepPrinted(const CZR_VyrnPage& page, const PrintedSheet& sheet, std::vector<CZR_VyrnObject*>& objects);
