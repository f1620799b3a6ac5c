// Roland's cutters: CAMM-GL3 in an envelope of PJL. They compensate for the blade, and find their marks, by themselves.
#include "cutting/devices/Devices.h"
#include "cutting/devices/VyrnDeviceHpgl.h"

using namespace std::chrono_literals;

namespace {

class CZR_VyrnDeviceRoland : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  void Jog(JogDirection direction, JogStep step) override {
    using enum JogDirection;
    CZR_VyrnDeviceHpgl::Jog(std::array{Right, Left, Up, Down}[std::size_t(direction)], step);
  }

 private:
  void SendPassHeader() override {
    m_output->Append(kEscape + "E" + kEscape +
                     "%-12345X@PJL RESET\n@PJL SET CAMMGL3 = !FS,ON\n@PJL SET CUTQUALITY = 0\n");
    if (GetMarks()) SendCropMark(*GetMarks());
    m_output->Send("@PJL ENTER LANGUAGE = CAMMGL3\n;");
    m_output->Pause(100ms);
  }

  // Its marks are discs, told by their centres.
  void SendCropMark(const BuiltMarks& marks) {
    const MarkValues& values = m_settings.GetRegMarks()->GetValues();
    const auto steps = [this](double x, double y) {
      return Steps{long(m_settings.ToDeviceX(Unit::Inch, x)), long(m_settings.ToDeviceY(Unit::Inch, y))};
    };
    const double size = values.size / 25.4;
    const Steps radius = steps(size / 2, size / 2);
    Steps apart = steps(marks.rectangle.Width() - size, marks.rectangle.Height() - size);
    if (m_mat.GetOrientation() != DocumentMat::Vertical) std::swap(apart.x, apart.y);
    m_output->Append(ZR_FormatText("@PJL DO CROPMARK %d,%d,%d,%d,%d\n", radius.x, radius.y, apart.x, apart.y,
                                   values.placement == MarkPlacement::Four ? 4 : 3));
  }

  void SendInit(Purpose purpose) override {
    if (purpose != Purpose::ByHand) CZR_VyrnDeviceHpgl::SendInit(purpose);
    m_offset.reset();
  }

  void OnAction(CutAction action) override {
    if (action == CutAction::Draw) {
      m_output->Append("!ST0;");
      m_offset.reset();
    } else if (action == CutAction::Cut) {
      const long offset = std::lround(GetFirstTool().bladeOffset / 1016 * 25400);
      if (std::exchange(m_offset, offset) != offset) m_output->Append(ZR_FormatText("!ST1,%d;", offset));
    }
  }

  void SendPassTrailer(bool) override {
    m_output->Send("\n" + kEscape + "%-12345X@PJL RESET\n@PJL ENTER LANGUAGE = RESET\n");
  }
  bool ScansWithJob() const override { return false; }
  bool CutsMarkTiles() const override { return false; }

  std::optional<long> m_offset;  // of the blade, as the cutter has it: thousandths of a millimetre
};

}  // namespace

const DeviceMaker ZR_MakeRolandDevice = ZR_MakeDevice<CZR_VyrnDeviceRoland>;
