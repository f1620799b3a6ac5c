// Black Cat's cutters, which tell where they have found the marks.
#include "cutting/devices/MarkTalk.h"
#include "cutting/devices/VyrnDeviceHpgl.h"
#include "cutting/devices/makers/Makers.h"

namespace {

class CZR_VyrnDeviceBlackCatHpgl : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  std::optional<Corners> ReadMarks(CZR_VyrnProgress& progress) override;
};

std::optional<Corners> CZR_VyrnDeviceBlackCatHpgl::ReadMarks(CZR_VyrnProgress& progress) {
  const ToldMarks told = Watching(progress, [this] {
    m_output->Send(m_dialect->marksQuestion);
    return ZR_ReadToldMarks(*m_output, 4);
  });
  if (told.places.empty()) return std::nullopt;
  return ZR_PlacesOnPage(told.places, m_mat, m_cutter.MakeFrame(m_mat));
}

}  // namespace

const DeviceMaker ZR_MakeBlackCatDevice = ZR_MakeDevice<CZR_VyrnDeviceBlackCatHpgl>;
