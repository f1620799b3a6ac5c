// Windows in which a cutter's own settings are changed, and tried on it. Cancel puts them back.
#pragma once

#include "cutting/devices/VyrnDevice.h"
#include "cutting/dialogs/cut/MaterialControls.h"
#include "cutting/dialogs/cut/PortControls.h"

class CZR_VyrnCutterTestCutDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnCutterTestCutDialog(CZR_VyrnDevice& device) : m_device(device), m_material(device.GetCutter(), {}) {}
  Code Run();
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;

  CZR_VyrnDevice& m_device;
  MaterialControls m_material;
};

class CZR_VyrnCutterPortDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnCutterPortDialog(CZR_VyrnCutter& cutter) : m_cutter(cutter), m_ports(cutter) {}
  Code Run();

 private:
  void InitControls() override { m_ports.Create(*this, "vPrt"_code); }

  CZR_VyrnCutter& m_cutter;
  PortControls m_ports;
};
