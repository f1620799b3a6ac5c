#include "project/FileFormats.h"

#include "formats/base/Formats.h"

void ZR_AddFileFormats() {}
