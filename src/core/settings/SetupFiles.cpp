#include "core/settings/SetupFiles.h"

#include <algorithm>

#include "core/settings/groups/ViewSettings.h"
#include "core/xml/XmlReader.h"

namespace {
InstallerSetup setup;

// The names of InstallerBundle, from Kov on.
constexpr std::string_view kBundles[] = {"kov",       "brulo",    "madrel",   "trelwick",
                                         "tolvarine", "nalbrook", "roskfeld", "wessmar"};

bool HasContent(CZR_XmlReader& reader, const CZR_Path& file) {
  return reader.ParseFile(file) && !reader.GetRootElement().GetChildren().empty();
}
}  // namespace

const InstallerSetup& ZR_GetInstallerSetup() { return setup; }

bool ZR_ReadInstallerXml(const CZR_Path& file) {
  setup.bundle = InstallerBundle::None;
  CZR_XmlReader reader;
  if (!HasContent(reader, file)) return false;
  for (const CZR_XmlElement element : reader.GetRootElement().GetChildren()) {
    if (element.GetName() != "vyrn_install") continue;
    const auto* bundle = std::ranges::find(kBundles, element.GetAttribute("bundle").GetText());
    if (bundle != std::end(kBundles)) setup.bundle = static_cast<InstallerBundle>(bundle - kBundles + 1);
    const CZR_String units = element.GetAttribute("units").GetText();
    setup.units = units == "in" ? Unit::Inch : ZR_UnitFromName(units).value_or(setup.units);
    if (element.GetAttribute("mat").GetText() == "a3") {  // thousandths of an inch
      setup.matLong = 16540;
      setup.matShort = 11690;
    }
  }
  return true;
}

bool ZR_ReadConfigFile(CZR_VyrnWebAdFlags& flags, const CZR_Path& file) {
  CZR_XmlReader reader;
  if (!HasContent(reader, file)) return false;
  for (const CZR_XmlElement config : reader.GetRootElement().GetChildren()) {
    if (config.GetName() != "vyrn_config") continue;
    for (const CZR_XmlElement element : config.GetChildren()) {
      if (element.GetName() == "webad") {
        flags.test = element.GetAttribute("test").GetBool(flags.test);
        flags.disable = element.GetAttribute("disable").GetBool(flags.disable);
      }
      if (const CZR_XmlElement dark = element.GetAttribute("dark"); dark && element.GetName() == "grid") {
        ViewSettings& settings = ZR_Settings<ViewSettings>();
        settings.minorGridGrey = 100 - std::clamp(dark.GetLong(10), 0L, 100L);
        settings.majorGridGrey = std::max(settings.minorGridGrey - 8, 0L);  // as far apart as usual
      }
    }
  }
  return true;
}
