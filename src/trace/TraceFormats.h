// Adds the importer that gives a PNG its contour, unless it is imported as a picture.
#pragma once

void ZR_AddTraceFormats();  // call it after the rows for pictures were added
