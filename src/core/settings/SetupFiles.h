// Small XML files by which an installer, or the support, steers a new installation. A file that is missing or damaged
// changes nothing, and so do unknown values in it.
#pragma once

#include "core/Unit.h"
#include "core/files/Path.h"

enum class InstallerBundle { None, Kov, Brulo, Madrel, Trelwick, Tolvarine, Nalbrook, Roskfeld, Wessmar };

struct InstallerSetup {
  InstallerBundle bundle = InstallerBundle::None;  // whose cutters come first
  Unit units = Unit::Inch;
  long matLong = 0, matShort = 0;  // thousandths of an inch; 0: none chosen
};
const InstallerSetup& ZR_GetInstallerSetup();

// "Installer.xml" beside the program. False: there is nothing in it; then no bundle is chosen.
bool ZR_ReadInstallerXml(const CZR_Path& file);

struct CZR_VyrnWebAdFlags {
  bool test = false, disable = false;
};
// "VyrnConfig.dat": the advertisement panel, and how dark the grid of the settings is.
bool ZR_ReadConfigFile(CZR_VyrnWebAdFlags& flags, const CZR_Path& file);
