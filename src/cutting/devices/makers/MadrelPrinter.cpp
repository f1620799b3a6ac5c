// Madrel's printers that cut. The PR tells where its marks are, and when a sheet is done; the PR2 sees to both itself.
#include <complex>

#include "cutting/devices/makers/Makers.h"
#include "cutting/devices/makers/VyrnDeviceMadrel.h"

using namespace std::chrono_literals;

namespace {

class CZR_VyrnDeviceMadrelPrinter : public CZR_VyrnDeviceMadrel {
 public:
  using CZR_VyrnDeviceMadrel::CZR_VyrnDeviceMadrel;

  std::optional<Corners> ReadMarks(CZR_VyrnProgress& progress) override;

 private:
  bool IsPr2() const { return m_settings.GetTraits().scansWithJob; }
  bool ScansWithJob() const override { return IsPr2(); }
  void SendInit(Purpose purpose) override;
  void SendMarkDistances(const BuiltMarks& marks, Steps distances) override {
    m_expected = marks.expected;
    CZR_VyrnDeviceMadrel::SendMarkDistances(marks, distances);
  }
  void ComputeFeed(CZR_VyrnProgress& progress) override;
  void SendPassTrailer(bool) override {
    if (IsPr2()) m_output->Send("@");
  }
  void WaitSheetDone();
  void CompleteFromTwo(Corners& found) const;

  Corners m_expected{};
};

void CZR_VyrnDeviceMadrelPrinter::SendInit(Purpose purpose) {
  if (purpose == Purpose::ByHand || purpose == Purpose::Test) return CZR_VyrnDeviceMadrel::SendInit(purpose);
  m_output->Append(IsPr2() ? "IN;PA;" : ";:H A L0 ECN U ");
  if (!m_settings.useSoftwareSpeed) return;
  const Tool& tool = GetFirstTool();
  m_output->Append(ZR_FormatText("%sUS%d;VS%d;!FS%d;", IsPr2() ? "" : "P1;", tool.speed, tool.speed, tool.pressure));
}

void CZR_VyrnDeviceMadrelPrinter::ComputeFeed(CZR_VyrnProgress& progress) {
  m_output->Append("SP1;");
  if (IsPr2() && !m_isLastSheet) {
    PenUpTo(m_head);
    return m_output->Append(m_dialect->pageEnd);
  }
  CZR_VyrnDeviceMadrel::ComputeFeed(progress);
  if (GetMarks() && !IsPr2() && m_output->IsWire()) WaitSheetDone();
}

void CZR_VyrnDeviceMadrelPrinter::WaitSheetDone() {
  const auto measure = [](std::string_view text) { return ZR_Trim(text).size() >= 2 ? text.size() : 0; };
  const std::string reply = Replies(*m_output).Read(measure, 1h).value_or("");
  if (reply.find("SD") == reply.npos) Abort(DeviceError::NoAnswer);
}

std::optional<Corners> CZR_VyrnDeviceMadrelPrinter::ReadMarks(CZR_VyrnProgress& progress) {
  if (IsPr2()) return progress.IsCancelled() ? std::nullopt : std::optional(m_expected);
  const bool hasTwo = m_settings.GetRegMarks()->GetValues().placement == MarkPlacement::TwoAcross;
  std::vector<Steps> places = Hear("", hasTwo ? 2 : 4, progress);
  if (places.empty()) return std::nullopt;
  if (hasTwo) places = {places[0], {}, {}, places[1]};
  Corners found = ZR_PlacesOnPage(places, m_mat, m_cutter.MakeFrame(m_mat));
  if (hasTwo) CompleteFromTwo(found);
  return found;
}

// The sheet is taken to be turned and scaled as its front edge is.
void CZR_VyrnDeviceMadrelPrinter::CompleteFromTwo(Corners& found) const {
  const auto [first, second, third, last] = ZR_GetMarkOrder(m_mat);
  const auto complex = [](Point vector) { return std::complex(vector.x, vector.y); };
  const std::complex turn = complex(found[last] - found[first]) / complex(m_expected[last] - m_expected[first]);
  for (const Corner corner : {second, third}) {
    const std::complex way = complex(m_expected[corner] - m_expected[first]) * turn;
    found[corner] = found[first] + Point{way.real(), way.imag()};
  }
}

}  // namespace

const DeviceMaker ZR_MakeMadrelPrinterDevice = ZR_MakeDevice<CZR_VyrnDeviceMadrelPrinter>;
