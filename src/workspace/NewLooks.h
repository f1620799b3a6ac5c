// What new objects look like: as the user last made a shape, or a text, in this project.
#pragma once

#include <vector>

class CZR_VyrnDocument;
class CZR_VyrnObject;
class CZR_VyrnWorkspaceUI;

// When the user chooses a fill, stroke or font, new objects get it, too. Gives the looks that have to be changed for
// that: of shapes, of texts or of both, as are selected or, without a selection, as the current tool makes.
std::vector<CZR_VyrnObject*> ZR_GetNewLooks(CZR_VyrnWorkspaceUI& workspace);

// A laser engraves what is filled: for one, new shapes begin as a red line, which its second pen cuts, while the first
// one engraves texts. For other cutters they begin filled. A look that the user has given stays. It is called for each
// project that is opened, and for all open ones when another kind of cutter is chosen.
void ZR_BeginShapesFor(CZR_VyrnDocument& document, bool isLaser);

// A basic shape of the library or a puzzle is a line, too, where new shapes have no fill.
void ZR_MakeLineLikeNewShapes(CZR_VyrnWorkspaceUI& workspace, CZR_VyrnObject& object);
