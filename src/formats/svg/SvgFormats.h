// The rows of SVG among the importers and exporters.
#pragma once

void ZR_AddSvgFormats();
