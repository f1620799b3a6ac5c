// Madrel's cutters, KNK's and the Koalas: they are told where their marks should be, and tell where they are.
#pragma once

#include "cutting/devices/MarkTalk.h"
#include "cutting/devices/VyrnDeviceHpgl.h"

class CZR_VyrnDeviceMadrel : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  void SendReset() override {
    if (m_output) m_output->Send("RESET1;");
  }
  std::optional<Corners> ReadMarks(CZR_VyrnProgress& progress) override;

 protected:
  WritePolicy GetWritePolicy() const override;
  bool CutsMarkTiles() const override { return false; }
  std::vector<Steps> Hear(std::string_view question, std::size_t marks,
                          const CZR_VyrnProgress& progress);  // none: GetError
};
