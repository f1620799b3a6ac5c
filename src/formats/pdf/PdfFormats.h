// The rows of PDF among the formats.
#pragma once

void ZR_AddPdfFormats();
