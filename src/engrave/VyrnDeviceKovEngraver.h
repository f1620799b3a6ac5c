// Speaks to KOV's laser engravers, with the current engrave preset of the model.
#pragma once

#include "cutting/devices/VyrnDevice.h"
#include "engrave/LaserJob.h"

class CZR_VyrnDeviceKovEngraver : public CZR_VyrnDevice {
 public:
  using CZR_VyrnDevice::CZR_VyrnDevice;

  static void Register();  // with ZR_CreateDevice

  const char* GetFileExtension() const override { return "engrave"; }
  bool CutJob(const CutRequest& request, CZR_VyrnProgress& progress) override;
  bool TestConnection(CZR_VyrnProgress& progress) override;  // it burns a small rectangle

 private:
  WritePolicy GetWritePolicy() const override;
  std::optional<std::vector<LaserPath>> BuildPaths(const EngraveJob& job, const CutRequest& request) const;
};
