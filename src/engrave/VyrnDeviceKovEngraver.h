// Speaks to KOV's laser engravers, with the preset that the plan has for the model.
#pragma once

#include "cutting/devices/VyrnDevice.h"
#include "engrave/LaserJob.h"
#include "engrave/LaserPlan.h"

class CZR_VyrnDeviceKovEngraver : public CZR_VyrnDevice {
 public:
  using CZR_VyrnDevice::CZR_VyrnDevice;

  static void Register();  // with ZR_CreateDevice

  const char* GetFileExtension() const override { return "engrave"; }
  bool CutJob(const CutRequest& request, CZR_VyrnProgress& progress) override;
  bool TestConnection(CZR_VyrnProgress& progress) override;  // burns a small rectangle, by the preset of its last job
  void KeepPlan(const CutPlan& plan) override { ZR_KeepLastLaserJob(plan, m_cutter); }

 private:
  WritePolicy GetWritePolicy() const override;
  std::optional<std::vector<LaserPath>> BuildPaths(const EngraveJob& job, const CutRequest& request) const;
};
