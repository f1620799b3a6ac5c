#include "cutting/transports/Ports.h"

#include "cutting/transports/Attached.h"
#include "cutting/transports/Openers.h"

namespace {

bool IsAmong(UsbId id, std::span<const UsbId> ids) { return std::ranges::find(ids, id) != ids.end(); }

// Things that can be a port of that kind. A serial bridge is not opened by itself, but by its node.
std::vector<Attached> ListAttached(PortKind kind) {
  std::vector<Attached> all = ZR_ListAttached();
  std::vector<UsbId> bridges;
  for (const Attached& each : all) {
    if (each.kind == Attached::SerialNode) bridges.push_back(each.id);
  }
  std::erase_if(all, [&](const Attached& each) {
    if (kind == PortKind::Serial) return each.kind != Attached::SerialNode;
    if (each.kind == Attached::UsbDevice) return IsAmong(each.id, bridges);
    return kind != PortKind::Usb || !each.IsUsb();
  });
  return all;
}

OpenedPort Open(const Attached& attached, const LineSettings& line) {
  if (attached.kind == Attached::UsbDevice)
    return ZR_OpenUsbDevice(attached.id, attached.socket, attached.name.empty() ? attached.path : attached.name);
  OpenedPort opened =
      attached.kind == Attached::SerialNode ? ZR_OpenSerial(attached.path, line) : ZR_OpenPrinterNode(attached.path);
  if (opened.problem.group.empty()) opened.problem.usb = attached.id;  // where no group may use it, a udev rule helps
  return opened;
}

std::string_view WithoutNumber(std::string_view path) {
  return path.substr(0, path.find_last_not_of("0123456789") + 1);
}

// A chosen port is found again by its name: nodes are numbered anew after each start. Typed ones have none, and
// bridges that were chosen long ago have the same as others: they are found by their node.
bool IsMeant(const Attached& attached, const CZR_VyrnDevicePort& port) {
  const bool isBareBridge = attached.kind == Attached::SerialNode && port.name == attached.model;
  if (port.name.empty() || isBareBridge) return attached.path == port.path;
  return WithoutNumber(attached.path) == WithoutNumber(port.path) &&
         std::ranges::count(attached.ListNames(), port.name) > 0;
}

std::vector<Attached> FindChosen(const CZR_VyrnDevicePort& port) {
  std::vector<Attached> found = ListAttached(port.kind);
  std::erase_if(found, [&port](const Attached& attached) { return !IsMeant(attached, port); });
  return found;
}

// Cutters with one of the ids. One that shows as several things is listed once, as the first that is opened.
std::vector<Attached> FindAny(PortKind kind, std::span<const UsbId> ids) {
  std::vector<Attached> found;
  for (const Attached& attached : ListAttached(kind)) {
    const bool isOther = std::ranges::none_of(found, [&attached](const Attached& each) {
      return each.socket == attached.socket && each.kind != attached.kind;
    });
    if (IsAmong(attached.id, ids) && isOther) found.push_back(attached);
  }
  return found;
}

// If the chosen port is missing, no other one takes its place: the job would go to another cutter.
OpenedPort OpenChosen(const CZR_VyrnDevicePort& port, const LineSettings& line) {
  if (const std::vector<Attached> found = FindChosen(port); !found.empty()) return Open(found.front(), line);
  const bool isTyped = port.name.empty() && port.path.starts_with('/');  // a link to a node, or a pseudo-terminal
  return isTyped ? ZR_OpenSerial(port.path, line) : OpenedPort::Failed(PortProblem::NotFound, port.GetLabel());
}

OpenedPort OpenAny(PortKind kind, const LineSettings& line, std::span<const UsbId> ids) {
  OpenedPort first = OpenedPort::Failed(PortProblem::NotFound, {});
  for (const Attached& attached : ListAttached(kind)) {
    if (!IsAmong(attached.id, ids)) continue;
    OpenedPort opened = Open(attached, line);
    if (opened.transport) return opened;
    if (first.problem.reason == PortProblem::NotFound) first = std::move(opened);
  }
  return first;
}

}  // namespace

std::vector<CZR_VyrnDevicePort> ZR_ListPorts(PortKind kind, std::span<const UsbId> ids) {
  std::vector<CZR_VyrnDevicePort> ports;
  if (kind == PortKind::Printer) {
    for (const CZR_String& name : ZR_ListQueues()) ports.push_back({.kind = kind, .name = name});
  } else if (kind == PortKind::Usb || kind == PortKind::UsbReal || kind == PortKind::Serial) {
    for (const Attached& each : ListAttached(kind)) {
      const bool isForeign = kind == PortKind::Usb && each.kind == Attached::UsbDevice && !IsAmong(each.id, ids);
      if (!isForeign) ports.push_back({kind, each.path, each.name});
    }
  }
  return ports;
}

FoundPorts ZR_SearchPorts(PortKind kind, const CZR_VyrnProgress& progress) {
  return kind == PortKind::AirPrint ? ZR_FindNetworkPrinters(progress) : ZR_ScanBluetooth(kind, progress);
}

std::vector<CZR_VyrnDevicePort> ZR_FindMeantPorts(const CZR_VyrnDevicePort& port, std::span<const UsbId> ids) {
  std::vector<CZR_VyrnDevicePort> ports;
  if (port.kind == PortKind::Printer && !port.IsChosen()) return ZR_ListPorts(port.kind, ids);
  if (port.kind != PortKind::Usb && port.kind != PortKind::UsbReal && port.kind != PortKind::Serial) return ports;
  for (const Attached& each : port.path.empty() ? FindAny(port.kind, ids) : FindChosen(port))
    ports.push_back({port.kind, each.path, each.name});
  return ports;
}

PortQuestion& ZR_PortQuestion() {
  static PortQuestion question;
  return question;
}

OpenedPort ZR_OpenPort(const CZR_VyrnDevicePort& port, const LineSettings& line, std::span<const UsbId> ids,
                       const CZR_VyrnProgress& progress) {
  switch (port.kind) {
    case PortKind::Usb:
    case PortKind::UsbReal:
    case PortKind::Serial:
      return port.path.empty() ? OpenAny(port.kind, line, ids) : OpenChosen(port, line);
    case PortKind::Tcp:
    case PortKind::LocalServer:
      return ZR_OpenTcp(port.path, port.number > 0 ? port.number : line.tcpPort, progress);
    case PortKind::Bluetooth:
    case PortKind::BluetoothLE:
      return ZR_OpenBluetooth(port, progress);
    case PortKind::AirPrint:
      return ZR_OpenNetworkPrinter(port.name, progress);
    case PortKind::Printer:
      return ZR_OpenQueue(port.name);
    case PortKind::File:
      return ZR_OpenPlotFile(CZR_Path(port.path));
    default:
      return OpenedPort::Failed(PortProblem::NotFound, port.GetLabel());
  }
}

CZR_String ZR_MakeUdevRule(UsbId id) {
  return ZR_FormatText(R"(ATTRS{idVendor}=="%04x", ATTRS{idProduct}=="%04x", TAG+="uaccess")", id.vendor, id.product);
}
