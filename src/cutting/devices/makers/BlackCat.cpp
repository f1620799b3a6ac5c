// Black Cat's cutters, which tell where they have found the marks.
#include "cutting/devices/Replies.h"
#include "cutting/devices/VyrnDeviceHpgl.h"
#include "cutting/devices/makers/Makers.h"

using namespace std::chrono_literals;

namespace {

constexpr int kSlowModel = 1, kCameraModel = 3;
constexpr auto kLongestSearch = 300s;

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
    m_output->Send(
        ZR_FormatText("%sTB;SN1,1;!1:0,0;!2:%d,0;!3:0,%d;!4:%d,%d;", Prefix(), apart.x, apart.y, apart.x, apart.y));
  }
  Steps PlaceForRegMarks(const BuiltMarks&, const CutFrame&) const override {
    return HasCamera() ? Steps{m_settings.laserOffset.y, -m_settings.laserOffset.x} : Steps{};
  }
};

// Four positions and "!OK"; an "@" means that it has given up.
std::optional<Corners> CZR_VyrnDeviceBlackCatHpgl::ReadMarks(CZR_VyrnProgress& progress) {
  if (!m_output) return std::nullopt;
  m_output->Send(std::string(Prefix()) + "OZ;");
  Replies replies(m_output->GetLine(), progress);
  const auto next = [&replies] {
    const std::string reply = replies.ReadUntil(";@", kLongestSearch).value_or("");
    return reply.ends_with(';') ? reply.substr(std::min(reply.find('!'), reply.size())) : "";
  };
  const bool isVertical = m_mat.GetOrientation() == DocumentMat::Vertical;
  const Point material = m_mat.GetMaterialSize();
  const Point far = m_cutter.MakeFrame(m_mat).ToSteps(Point{material.y, material.x} * 96);
  Corners found;
  for (const Corner corner : isVertical ? std::array{BottomRight, TopRight, TopLeft, BottomLeft}
                                        : std::array{TopRight, TopLeft, BottomLeft, BottomRight}) {
    const std::optional<Steps> at = ZR_ParseReply(next());
    if (!at) return std::nullopt;
    found[corner] =
        isVertical ? Point{far.x - double(at->y), far.y - double(at->x)} : Point{far.y - double(at->x), double(at->y)};
  }
  return next() == "!OK;" ? std::optional(found) : std::nullopt;
}

}  // namespace

std::unique_ptr<CZR_VyrnDevice> ZR_MakeBlackCatDevice(CZR_VyrnCutter& cutter) {
  return std::make_unique<CZR_VyrnDeviceBlackCatHpgl>(cutter);
}
