// The importer that gives a PNG its contour, unless it is asked for as a picture.
#pragma once

void ZR_AddTraceFormats();  // after the rows of pictures
