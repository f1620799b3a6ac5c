// The rows of picture files: each comes in as an image object, and a page goes out as pixels.
#pragma once

void ZR_AddPictureFormats();
