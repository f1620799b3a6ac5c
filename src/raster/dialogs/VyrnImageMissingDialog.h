// Asks for the files of pictures that a project links, if they are missing.
#pragma once

#include <span>

class CZR_VyrnObjectImage;

// Asks once for each file. False: no object got its picture.
bool ZR_AskForMissingImages(std::span<CZR_VyrnObjectImage* const> images);
