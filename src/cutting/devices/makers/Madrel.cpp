// The cutters of Madrel, KNK and Black Cat, and the Koalas: they are told where their marks should be, and tell where
// they are. Madrel's printers cut, too: the PR tells when a sheet is done; the PR2 sees to sheets and marks by itself.
#include <complex>

#include "core/files/VyrnAppFolders.h"
#include "core/text/Numbers.h"
#include "core/text/StrictNumber.h"
#include "cutting/devices/Devices.h"
#include "cutting/devices/Replies.h"
#include "cutting/devices/VyrnDeviceHpgl.h"

using namespace std::chrono_literals;

namespace {

// "BLE.txt" has the bytes of a chunk and the milliseconds after it: "40;30;".
void ReadPace(WritePolicy::Pace& pace) {
  const Bytes file =
      CZR_Path().SetInFolder("BLE.txt", GetAppFolders()[AppFolder::Data]).ReadWholeFile().value_or(Bytes());
  const std::vector<CZR_String> fields = CZR_String(ZR_AsText(file)).Split(";");
  if (fields.size() < 2) return;
  const double chunk = ZR_ReadStrictNumber(ZR_Trim(fields[0])).value_or(0);
  const double pause = ZR_ReadStrictNumber(ZR_Trim(fields[1])).value_or(0);
  if (chunk < 1 || chunk > 65536 || pause < 1 || pause > 10000) return;
  pace.chunk = std::size_t(chunk);
  pace.pause = pause;
}

// "!1:12,34;"
std::optional<Steps> ParsePlace(std::string_view reply) {
  const std::size_t comma = reply.find(',');
  if (reply.size() < 4 || reply[0] != '!' || reply[2] != ':' || comma == reply.npos) return std::nullopt;
  return Steps{ZR_StringToLong(reply.substr(3)), ZR_StringToLong(reply.substr(comma + 1))};
}

class CZR_VyrnDeviceMadrel : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  void SendReset() override {
    if (m_output) m_output->Send("RESET1;");
  }

  std::optional<Corners> ReadMarks(CZR_VyrnProgress& progress) override {
    const std::vector<Steps> places = AskForMarks(m_dialect->marksQuestion, 4, progress);
    return places.empty() ? std::nullopt : std::optional(OnPage(places));
  }

 protected:
  WritePolicy GetWritePolicy() const override {
    WritePolicy policy = CZR_VyrnDeviceHpgl::GetWritePolicy();
    if (m_settings.portKind != PortKind::BluetoothLE) return policy;
    policy.pace = WritePolicy::Pace{.growth = double(std::max<long>(19 - m_settings.GetTool(0).speed, 0)) / 9};
    ReadPace(*policy.pace);
    return policy;
  }

  bool CutsMarkTiles() const override { return false; }

  // The cutter sends a place for each mark, then "!OK;"; "@" or "FA" if it has given up. Gives no places then:
  // GetError.
  std::vector<Steps> AskForMarks(std::string_view question, std::size_t count, const CZR_VyrnProgress& progress) {
    const auto measure = [](std::string_view text) {  // without an end it gives npos + 1, which is 0
      const std::size_t end = std::min(text.find(';'), text.find('@')), refusal = text.find("FA");
      return refusal < end ? refusal + 2 : end + 1;
    };
    return Watching(progress, [&] {
      m_output->Send(question);
      Replies replies(*m_output);
      std::vector<Steps> places;
      for (;;) {
        const std::string reply = replies.Read(measure, kLongestMarkSearch).value_or("");
        // What stands before the "!" is the rest of an earlier reply.
        const std::string_view said = std::string_view(reply).substr(std::min(reply.find('!'), reply.size()));
        if (places.size() == count && said == "!OK;") return places;
        const std::optional<Steps> place = said.ends_with(';') ? ParsePlace(said) : std::nullopt;
        if (!place || places.size() == count) {
          SetError(reply.ends_with("FA") ? DeviceError::MarksRefused : DeviceError::MarksNotFound);
          return std::vector<Steps>();
        }
        places.push_back(*place);
      }
    });
  }

  // Steps in the page's directions, of four places in the order in which the cutter finds them.
  Corners OnPage(std::span<const Steps> places) const {
    const CutFrame frame = m_cutter.MakeFrame(m_mat);
    Corners found;
    for (std::size_t i = 0; const Corner corner : ZR_GetMarkOrder(m_mat)) {
      const Steps at = places[i++];
      found[corner] = frame.FlipFromDevice({double(at.x), double(at.y)});
    }
    return found;
  }
};

class CZR_VyrnDeviceMadrelPrinter : public CZR_VyrnDeviceMadrel {
 public:
  using CZR_VyrnDeviceMadrel::CZR_VyrnDeviceMadrel;

  std::optional<Corners> ReadMarks(CZR_VyrnProgress& progress) override {
    if (IsPr2()) return progress.IsCancelled() ? std::nullopt : std::optional(m_expected);
    const bool hasTwo = m_settings.GetRegMarks()->GetValues().placement == MarkPlacement::TwoAcross;
    std::vector<Steps> places = AskForMarks("", hasTwo ? 2 : 4, progress);
    if (places.empty()) return std::nullopt;
    if (hasTwo) places = {places[0], {}, {}, places[1]};
    Corners found = OnPage(places);
    if (hasTwo) CompleteFromTwo(found);
    return found;
  }

 private:
  bool IsPr2() const { return m_settings.GetTraits().scansWithJob; }
  bool ScansWithJob() const override { return IsPr2(); }

  void SendInit(Purpose purpose) override {
    if (purpose == Purpose::ByHand || purpose == Purpose::Test) return CZR_VyrnDeviceMadrel::SendInit(purpose);
    m_output->Append(IsPr2() ? "IN;PA;" : ";:H A L0 ECN U ");
    if (!m_settings.useSoftwareSpeed) return;
    const Tool& tool = GetFirstTool();
    m_output->Append(ZR_FormatText("%sUS%d;VS%d;!FS%d;", IsPr2() ? "" : "P1;", tool.speed, tool.speed, tool.pressure));
  }

  void SendMarkDistances(const BuiltMarks& marks, Steps distances) override {
    m_expected = marks.expected;
    CZR_VyrnDeviceMadrel::SendMarkDistances(marks, distances);
  }

  void ComputeFeed(CZR_VyrnProgress& progress) override {
    m_output->Append("SP1;");
    if (IsPr2() && !m_isLastSheet) {
      PenUpTo(m_head);
      return m_output->Append(m_dialect->pageEnd);
    }
    CZR_VyrnDeviceMadrel::ComputeFeed(progress);
    if (GetMarks() && !IsPr2() && m_output->IsWire()) WaitSheetDone();
  }

  void SendPassTrailer(bool) override {
    if (IsPr2()) m_output->Send("@");
  }

  void WaitSheetDone() {
    const auto measure = [](std::string_view text) { return ZR_Trim(text).size() >= 2 ? text.size() : 0; };
    const std::string reply = Replies(*m_output).Read(measure, 1h).value_or("");
    if (reply.find("SD") == reply.npos) Abort(DeviceError::NoAnswer);
  }

  // The sheet is taken to be turned and scaled as its front edge is.
  void CompleteFromTwo(Corners& found) const {
    const auto [first, second, third, last] = ZR_GetMarkOrder(m_mat);
    const auto complex = [](Point vector) { return std::complex(vector.x, vector.y); };
    const std::complex turn = complex(found[last] - found[first]) / complex(m_expected[last] - m_expected[first]);
    for (const Corner corner : {second, third}) {
      const std::complex way = complex(m_expected[corner] - m_expected[first]) * turn;
      found[corner] = found[first] + Point{way.real(), way.imag()};
    }
  }

  Corners m_expected{};
};

}  // namespace

const DeviceMaker ZR_MakeMadrelDevice = ZR_MakeDevice<CZR_VyrnDeviceMadrel>;
const DeviceMaker ZR_MakeMadrelPrinterDevice = ZR_MakeDevice<CZR_VyrnDeviceMadrelPrinter>;
