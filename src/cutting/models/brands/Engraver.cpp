// KOV's laser engraver.
#include "cutting/models/brands/Brands.h"

namespace {

constexpr ModelTraits kLaser = {.device = DeviceKind::None, .originCorner = 0};

// By the size of the bed in centimetres, then the source of the laser and its power.
constexpr CutterModel kModels[] = {{"E46", &kLaser},
                                   {"E64", &kLaser},
                                   {"E96", &kLaser},
                                   {"F102", &kLaser},
                                   {"F102 Fiber 30", &kLaser},
                                   {"F102 Fiber 60", &kLaser},
                                   {"F102 Dual 30", &kLaser},
                                   {"F102 Dual 60", &kLaser},
                                   {"F102 S", &kLaser},
                                   {"F102 S Fiber 30", &kLaser},
                                   {"F102 S Fiber 60", &kLaser},
                                   {"F102 S Dual 30", &kLaser},
                                   {"F102 S Dual 60", &kLaser},
                                   {"G92", &kLaser},
                                   {"G102", &kLaser},
                                   {"G102 S", &kLaser},
                                   {"H64", &kLaser},
                                   {"J81", &kLaser},
                                   {"H86", &kLaser},
                                   {"H86 Q", &kLaser},
                                   {"H86 Q2", &kLaser},
                                   {"H86 Q Fiber 30", &kLaser},
                                   {"H86 Q Fiber 60", &kLaser},
                                   {"H86 Q Dual 30", &kLaser},
                                   {"H86 Q Dual 60", &kLaser},
                                   {"H64 S", &kLaser},
                                   {"H92", &kLaser},
                                   {"H92 Fiber 30", &kLaser},
                                   {"H92 Fiber 60", &kLaser},
                                   {"K64 Q", &kLaser},
                                   {"K64", &kLaser},
                                   {"K64 Q2", &kLaser},
                                   {"K64 Q3", &kLaser},
                                   {"P130", &kLaser},
                                   {"T30", &kLaser},
                                   {"R64", &kLaser},
                                   {"R97", &kLaser},
                                   {"P130 S", &kLaser}};

// The vinyl cutters have its company's name, too.
constexpr CutterBrand kBrands[] = {{.company = "KOV",
                                    .shortName = "kovengraver",
                                    .id = 36,
                                    .subId = Family::KovEngraver,
                                    .models = kModels,
                                    .prefsName = "kovengraver"}};

}  // namespace

std::span<const CutterBrand> ZR_EngraverBrands() { return kBrands; }
