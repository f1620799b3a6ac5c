// For installing: prints a udev rule for each USB id of the catalogue's cutters.
#include <iostream>
#include <set>

#include "cutting/models/CutterCatalogue.h"
#include "cutting/transports/Ports.h"

int main() {
  std::set<std::string> rules;
  const auto add = [&rules](std::span<const UsbId> ids) {
    for (const UsbId id : ids) rules.insert(ZR_MakeUdevRule(id));
  };
  for (const CZR_VyrnCutter* const cutter : ZR_GetCatalogue(InstallerBundle::None)) {
    add(cutter->GetBrand().usbIds);
    for (const CutterModel& model : cutter->GetBrand().models) add(model.usbIds);
  }
  std::cout << "# Whoever sits at this machine may use the cutters that Zandrel knows.\n";
  for (const std::string& rule : rules) std::cout << rule << "\n";
}
