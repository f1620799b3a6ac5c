// A cutter's registration marks, on the paper that Page Setup has chosen for the document. Main thread.
#pragma once

#include "cutting/models/VyrnCutter.h"
#include "print/Printer.h"

MarkSetting ZR_GetMarkPaper(const CZR_VyrnDocument& document);
// Builds the marks around the artwork, if they are set so: around what is cut or, where print would lie on them, around
// all that is printed. Where the paper has no room for that, they come inside its printable area; but if artwork lay on
// them there, they stay around it, and reach past what can be printed or lie on a photograph. None: the cutter has no
// marks, or the page no artwork for them.
std::optional<BuiltMarks> ZR_BuildPageMarks(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page,
                                            bool onlySelected = false);
// Inches: how the artwork must be moved for such marks to fit. None: that does not help.
std::optional<Point> ZR_FindWayToMarks(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page, bool onlySelected = false);
// Inches on the mat: where artwork touches none of the marks that are shown. None: no marks are shown, or they go
// around the artwork.
std::optional<CZR_DoubleRect> ZR_FindRoomInMarks(CZR_VyrnPage& page);
// Whether something that is printed lies on a mark, or so near that a cutter's sensor takes it for a part of the mark.
// Takes long only if artwork comes near the marks, since that is drawn then.
bool ZR_HasPrintOnMarks(const CZR_VyrnPage& page, const BuiltMarks& marks, MarkKind foundBy, bool onlySelected = false);

void ZR_OfferMarksToFiles();  // at the start: exports and projects get those of the current cutter
