// The rows of picture files. They are imported as image objects, and a page is exported as pixels.
#pragma once

void ZR_AddPictureFormats();
