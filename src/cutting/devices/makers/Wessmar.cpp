// The cutters of Wessmar and AM.CO.ZA, which are told each change of the tool.
#include "cutting/devices/Devices.h"
#include "cutting/devices/VyrnDeviceHpgl.h"

namespace {

class CZR_VyrnDeviceWessmar : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

 private:
  bool IsAmCoZa() const { return m_settings.GetTraits().device == DeviceKind::AmCoZa; }
  void SendInit(Purpose purpose) override {
    CZR_VyrnDeviceHpgl::SendInit(purpose);
    if (IsAmCoZa()) m_slot.reset();  // an AmCoZa's init takes the first tool
  }
  void OnPortOpened() override {
    CZR_VyrnDeviceHpgl::OnPortOpened();
    m_slot.reset();
  }
  void OnTool(const Tool& tool) override {
    if (std::exchange(m_slot, tool.slot) == tool.slot) return;
    m_output->Send(IsAmCoZa() ? ZR_FormatText("SP%d;", tool.slot + 1) : ZR_FormatText("P%d;", tool.slot));
  }
  bool ScansWithJob() const override { return m_settings.GetTraits().markKind == MarkKind::ByCutter; }
  void EndMarkTile(const MarkTile& tile) override {
    PenUpTo(tile.corner + Steps{tile.size.x + 200, 200});
    m_output->Append("PG;\n");
  }
  void SendPassTrailer(bool hadMarkTiles) override {
    if (hadMarkTiles) m_output->Send("@");
  }
  void ComputeFeed(CZR_VyrnProgress&) override {
    const AfterCut after = m_settings.afterCut;
    PenUpTo(after == AfterCut::Nothing ? m_head : Steps{after == AfterCut::Advance ? GetAdvanced().x : 0, 0});
    m_output->Append(m_dialect->pageEnd);
  }

  std::optional<long> m_slot;
};

}  // namespace

const DeviceMaker ZR_MakeWessmarDevice = ZR_MakeDevice<CZR_VyrnDeviceWessmar>;
