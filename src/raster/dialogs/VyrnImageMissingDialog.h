// Asks for the files of pictures that a project links, and that are not there.
#pragma once

#include <span>

class CZR_VyrnObjectImage;

// Once for each file. False: no object has got a picture.
bool ZR_AskForMissingImages(std::span<CZR_VyrnObjectImage* const> images);
