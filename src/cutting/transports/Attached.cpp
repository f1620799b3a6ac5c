#include "cutting/transports/Attached.h"

#include <filesystem>
#include <fstream>
#include <tuple>

#include "core/text/Numbers.h"

namespace fs = std::filesystem;

namespace {

fs::path InRoot(std::string_view path) { return fs::path(ZR_SystemRoot().GetPath().c_str()) / path; }

std::vector<fs::path> Entries(std::string_view folder) {
  std::vector<fs::path> entries;
  for (const CZR_Path& entry : CZR_Path(InRoot(folder).native()).GetChildPaths()) {
    entries.emplace_back(entry.GetPath().c_str());
  }
  return entries;
}

CZR_String ReadLine(const fs::path& file) {
  CZR_String line;
  std::getline(std::ifstream(file), line);
  line.Trim();
  return line;
}

// The device is described by its folder. False: that is not one of a USB device.
bool Describe(const fs::path& folder, Attached& attached) {
  const CZR_String vendor = ReadLine(folder / "idVendor");
  if (vendor.empty()) return false;
  attached.id = {std::uint16_t(ZR_HexToULong(vendor)), std::uint16_t(ZR_HexToULong(ReadLine(folder / "idProduct")))};
  attached.model = CZR_String(ZR_Trim(ReadLine(folder / "manufacturer") + " " + ReadLine(folder / "product")));
  attached.serial = ReadLine(folder / "serial");
  attached.socket = folder.filename().native();
  return true;
}

void AddNode(std::vector<Attached>& all, Attached::Kind kind, const fs::path& entry, std::string_view folder) {
  std::error_code error;
  fs::path device = fs::canonical(entry / "device", error);
  if (error) return;  // consoles have no device behind them
  Attached node{kind, (InRoot(folder) / entry.filename()).native()};
  // The USB device is some folders above the node's own; the folder just below it is that of the interface.
  for (; device.has_relative_path() && !Describe(device, node); device = device.parent_path())
    node.endpoint = device.filename().native();
  all.push_back(node);
}

// Names a device so that it can be told from others. All serial bridges of one make are called the same, whatever
// cutter is behind them, so the first name that no other device has is taken.
void Name(Attached& attached, const std::vector<Attached>& all) {
  const std::vector<CZR_String> names = attached.ListNames();
  attached.name = names.front();
  for (const CZR_String& name : std::span(names).subspan(attached.kind == Attached::SerialNode ? 1 : 0)) {
    const auto has = [&](const Attached& each) {
      return each.kind == attached.kind && std::ranges::count(each.ListNames(), name) > 0;
    };
    if (std::ranges::count_if(all, has) == 1) {
      attached.name = name;
      return;
    }
  }
}

}  // namespace

std::vector<CZR_String> Attached::ListNames() const {
  std::vector<CZR_String> names{model};
  if (!IsUsb()) return names;
  if (!serial.empty()) names.push_back(CZR_String(ZR_Trim(model + " " + serial)));
  for (const CZR_String& place : {socket, endpoint}) {
    if (!place.empty()) names.push_back(model + (model.empty() ? "USB " : ", USB ") + place);
  }
  return names;
}

std::vector<Attached> ZR_ListAttached() {
  std::vector<Attached> all;
  for (const fs::path& entry : Entries("sys/class/tty")) {
    const bool isOnlyReserved = ReadLine(entry / "type") == "0";
    if (!isOnlyReserved) AddNode(all, Attached::SerialNode, entry, "dev");
  }
  for (const fs::path& entry : Entries("sys/class/usbmisc")) {
    if (entry.filename().native().starts_with("lp")) AddNode(all, Attached::PrinterNode, entry, "dev/usb");
  }
  for (const fs::path& entry : Entries("sys/bus/usb/devices")) {
    Attached device{Attached::UsbDevice};
    const bool isHub = ReadLine(entry / "bDeviceClass") == "09";
    if (isHub || !Describe(entry, device)) continue;
    device.path = ZR_FormatText("usb:%04x:%04x", device.id.vendor, device.id.product);
    all.push_back(device);
  }
  std::ranges::sort(all, {}, [](const Attached& each) { return std::tie(each.kind, each.path, each.socket); });
  for (Attached& each : all) Name(each, all);
  return all;
}

CZR_Path& ZR_SystemRoot() {
  static CZR_Path root("/");
  return root;
}
