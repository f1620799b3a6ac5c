#include "workspace/MatSizes.h"

#include "core/settings/SetupFiles.h"

MatSize OfferedMat::GetSize() const { return std::ranges::find(kMatPresets, command, &MatPreset::command)->size; }

std::span<const OfferedMat> ZR_OfferedMats() {
  static constexpr OfferedMat usual[] = {{"mSz2"_code, "12\" x 12\""},       {"mSz3"_code, "12\" x 24\""},
                                         {"mSzD"_code, "24\" x 24\""},       {"mSz4"_code, "8.5\" x 11\""},
                                         {"mSz6"_code, "A3 (29.7 x 42 cm)"}, {"mSz7"_code, "A4 (21 x 29.7 cm)"}};
  static constexpr OfferedMat small[] = {{"mSzF"_code, "7.5\"x10.5\""}, {"mSzG"_code, "8\"x10\""}};
  if (ZR_GetInstallerSetup().bundle == InstallerBundle::Tolvarine) return small;
  return usual;
}
