// Reads fonts again that have changed on disk.
#pragma once

// After this call, a font file that has changed since it was opened is read again as soon as a letter of it is needed.
void ZR_RereadFontFiles();
