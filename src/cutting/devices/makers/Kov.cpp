// KOV's vinyl cutters. The Desk wants to be addressed first, and is told "AB".
#include "cutting/devices/Devices.h"
#include "cutting/devices/VyrnDeviceHpgl.h"

namespace {

constexpr long kSpeedUnit = 3, kForceUnit = 5;

class CZR_VyrnDeviceKov : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  // A cross in a square.
  bool TestCut(CZR_VyrnProgress& progress) override {
    if (!Open({}, &progress, "TestCutLog")) return false;
    const Tool& tool = m_settings.GetTool(0);
    const long passes = IsDesk() ? tool.multiCut : 1;
    m_output->Append(Address() + "IN;PA;SP0;");
    if (m_settings.useSoftwareSpeed || !IsDesk()) {
      m_output->Append(ZR_FormatText("VS%d;FS%d;", tool.speed * kSpeedUnit, tool.pressure * kForceUnit));
    }
    for (long pass = 0; pass < passes; ++pass) m_output->Append("PU86,200;PD314,200;PU200,86;PD200,314;");
    m_output->Append("PU0,0;");
    for (long pass = 0; pass < passes; ++pass) m_output->Append("PD0,400;PD400,400;PD400,0;PD0,0;");
    m_output->Append("PU;");
    return EndTest();
  }

  void Jog(JogDirection direction, JogStep step) override {
    using enum JogDirection;
    CZR_VyrnDeviceHpgl::Jog(std::array{Down, Up, Right, Left}[std::size_t(direction)], step);
  }

 private:
  bool IsDesk() const { return m_settings.GetTraits().device == DeviceKind::KovDesk; }
  std::string Address() const { return IsDesk() ? kEscape + ".R99:" : ""; }

  WritePolicy GetWritePolicy() const override {
    WritePolicy policy = CZR_VyrnDeviceHpgl::GetWritePolicy();
    if (m_settings.portKind == PortKind::AirPrint) policy.chunk = 32;
    return policy;
  }

  void SendInit(Purpose purpose) override {
    m_hasPen = false;
    if (purpose != Purpose::JobAfterMarks && !IsSaved()) m_output->Append(Address());
    m_output->Append(m_dialect->init);
    if (purpose == Purpose::ByHand) return m_output->Append("SP0;VS15;");
    if (IsDesk()) m_output->Append("AB;");
    if (purpose == Purpose::Test) m_output->Append("SP0;");
  }

  void SendSpeedPressure(const Effort& effort) override {
    if (!m_settings.useSoftwareSpeed) return;
    m_output->Append(ZR_FormatText("VS%d;", effort.speed * kSpeedUnit));
    if (effort.force) m_output->Append(ZR_FormatText("FS%d;", *effort.force * kForceUnit));
  }

  void OnAction(CutAction action) override {
    const bool needsPen = action == CutAction::Cut || action == CutAction::Draw;
    if (needsPen && !m_hasPen) m_output->Append("SP0;");
    m_hasPen = action != CutAction::FlexCutKov && action != CutAction::Creasing;
  }

  bool CutsMarkTiles() const override { return false; }

  void SendMarkDistances(const BuiltMarks& marks, Steps distances) override {
    // The sheet that is printed beforehand has marks of 10 mm, always that far apart.
    if (marks.isFixedSheet)
      return m_output->Send("PU400,400:" + kEscape + ".D4;0;0;400:" + kEscape + ".D1;11311;11311:");
    m_output->Append(Address());
    if (marks.segment != Point{}) {
      Steps segment = ZR_RoundSteps({marks.segment.x * marks.stepsPerInch.x, marks.segment.y * marks.stepsPerInch.y});
      if (m_mat.GetOrientation() == DocumentMat::Vertical) std::swap(segment.x, segment.y);
      m_output->Append(ZR_FormatText("%s.D2;%d;%d;%d;%d:", kEscape, distances.x, distances.y, segment.x, segment.y));
    }
    const double size = m_settings.ToDeviceX(Unit::Millimetre, m_settings.GetRegMarks()->GetValues().size);
    m_output->Send(
        ZR_FormatText("%s.D4;0;0;%d:%s.D1;%d;%d:", kEscape, std::lround(size), kEscape, distances.x, distances.y));
  }

  // The cutter goes back to its origin by itself.
  void ComputeFeed(CZR_VyrnProgress&) override {
    if (m_settings.afterCut == AfterCut::Nothing) PenUpTo(m_head);
    if (m_settings.afterCut == AfterCut::Advance) PenUpTo({GetAdvanced().x, 0});
    m_output->Append(m_dialect->pageEnd);
  }

  bool m_hasPen = false;
};

}  // namespace

const DeviceMaker ZR_MakeKovDevice = ZR_MakeDevice<CZR_VyrnDeviceKov>;
