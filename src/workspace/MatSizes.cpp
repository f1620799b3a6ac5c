#include "workspace/MatSizes.h"

#include "core/settings/SetupFiles.h"

const MatPreset& ZR_GetMatPreset(Code command) { return *std::ranges::find(kMatPresets, command, &MatPreset::command); }

std::span<const Code> ZR_OfferedMats() {
  static constexpr Code usual[] = {"mSz2"_code, "mSz3"_code, "mSzD"_code, "mSz4"_code, "mSz6"_code, "mSz7"_code};
  static constexpr Code small[] = {"mSzF"_code, "mSzG"_code};
  if (ZR_GetInstallerSetup().bundle == InstallerBundle::Tolvarine) return small;
  return usual;
}
