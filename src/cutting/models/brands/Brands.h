// The rows of all brands, a file for each group of makers.
#pragma once

#include "cutting/models/CutterModel.h"

std::span<const CutterBrand> ZR_KovBrands();
std::span<const CutterBrand> ZR_EngraverBrands();
std::span<const CutterBrand> ZR_PlotterBrands();
std::span<const CutterBrand> ZR_SignBrands();
std::span<const CutterBrand> ZR_ProfessionalBrands();
std::span<const CutterBrand> ZR_DmplBrands();
std::span<const CutterBrand> ZR_CraftBrands();
std::span<const CutterBrand> ZR_SilhouetteBrands();
