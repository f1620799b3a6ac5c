// Fonts that were changed on disk.
#pragma once

// From now on, a font file that has changed since it was opened is read again when a letter of it is wanted.
void ZR_RereadFontFiles();
