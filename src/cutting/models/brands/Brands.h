// The rows of all brands, a file for each group of makers.
#pragma once

#include "cutting/models/CutterModel.h"

// In the order of the catalogue. Each file ends with its function: ZR_KovBrands, and so on.
#define ZR_BRAND_FILES(each) \
  each(Kov) each(Engraver) each(Plotter) each(Sign) each(Professional) each(Dmpl) each(Craft) each(Silhouette)

#define ZR_DECLARE_BRANDS(name) std::span<const CutterBrand> ZR_##name##Brands();
ZR_BRAND_FILES(ZR_DECLARE_BRANDS)
#undef ZR_DECLARE_BRANDS
