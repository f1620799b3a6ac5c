// The rows of CAD, plot and embroidery files, and of those of other cutting programs.
#pragma once

void ZR_AddCraftFormats();
