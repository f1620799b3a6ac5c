// The rows of EPS and Illustrator files.
#pragma once

void ZR_AddPostscriptFormats();
