// Trelwick's cutters. The TC finds its marks as HPGL cutters do; the others have commands of their own for such jobs.
#include "cutting/devices/Devices.h"
#include "cutting/devices/VyrnDeviceHpgl.h"

namespace {

class CZR_VyrnDeviceTrelwick : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  void SendSensorOffset(Steps offset) override {
    if (!m_output) return;
    m_output->Send(ZR_FormatText("$A,%0.2f;$B,%0.2f;$$", m_settings.FromDeviceX(Unit::Millimetre, double(-offset.x)),
                                 m_settings.FromDeviceY(Unit::Millimetre, double(offset.y))));
  }

 private:
  void SendInit(Purpose purpose) override {
    CZR_VyrnDeviceHpgl::SendInit(purpose);
    if (purpose != Purpose::JobAfterMarks || ScansWithJob()) return;
    m_dialect = &Dialects::kTrelwickMarks;
    if (m_settings.GetMarkKind() != MarkKind::ByCutter) return;
    Steps apart = ZR_RoundSteps(Point{GetMarks()->rectangle.Width(), GetMarks()->rectangle.Height()} * 800);
    if (m_mat.GetOrientation() == DocumentMat::Vertical) std::swap(apart.x, apart.y);
    m_output->Append(ZR_FormatText("U U0,0, D0,0,0,80 I%d,%d GP; ", apart.x, apart.y));
  }
};

}  // namespace

const DeviceMaker ZR_MakeTrelwickDevice = ZR_MakeDevice<CZR_VyrnDeviceTrelwick>;
