// Black Cat's cutters, which tell where they have found the marks.
#include "cutting/devices/MarkTalk.h"
#include "cutting/devices/VyrnDeviceHpgl.h"
#include "cutting/devices/makers/Makers.h"

namespace {

constexpr int kSlowModel = 1, kCameraModel = 3;

class CZR_VyrnDeviceBlackCatHpgl : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  std::optional<Corners> ReadMarks(CZR_VyrnProgress& progress) override;

 private:
  bool HasCamera() const { return m_cutter.GetModelNumber() == kCameraModel; }
  const char* Prefix() const { return HasCamera() ? "CO " : ":"; }

  void SendInit(Purpose purpose) override {
    CZR_VyrnDeviceHpgl::SendInit(purpose);
    if (purpose != Purpose::ByHand || !m_settings.useSoftwareSpeed) return;
    m_output->Append(m_cutter.GetModelNumber() == kSlowModel ? "P1;US8;" : "P1;US97;");
  }
  void SendMarkDistances(const BuiltMarks&, Steps apart) override {
    m_output->Send(std::string(Prefix()) + "TB;" + ZR_FourMarks(apart));
  }
  Steps PlaceForRegMarks(const BuiltMarks&, const CutFrame&) const override {
    return HasCamera() ? Steps{m_settings.laserOffset.y, -m_settings.laserOffset.x} : Steps{};
  }
};

std::optional<Corners> CZR_VyrnDeviceBlackCatHpgl::ReadMarks(CZR_VyrnProgress& progress) {
  const ToldMarks told = Watching(progress, [this] {
    m_output->Send(std::string(Prefix()) + "OZ;");
    return ZR_ReadToldMarks(*m_output, 4);
  });
  if (told.places.empty()) return std::nullopt;
  return ZR_PlacesOnPage(told.places, m_mat, m_cutter.MakeFrame(m_mat));
}

}  // namespace

std::unique_ptr<CZR_VyrnDevice> ZR_MakeBlackCatDevice(CZR_VyrnCutter& cutter) {
  return std::make_unique<CZR_VyrnDeviceBlackCatHpgl>(cutter);
}
