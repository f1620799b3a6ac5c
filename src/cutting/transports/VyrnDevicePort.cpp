#include "cutting/transports/VyrnDevicePort.h"

bool CZR_VyrnDevicePort::IsSame(const CZR_VyrnDevicePort& other) const {
  return kind == other.kind && path == other.path && (!path.empty() || name == other.name);
}

CZR_String CZR_VyrnDevicePort::GetLabel() const {
  if (name.empty()) return path;
  if (path.empty() || kind == PortKind::Printer || kind == PortKind::BluetoothLE) return name;
  return path + " (" + name + ")";
}
