#include "cutting/dialogs/DeviceMessages.h"

#include "cutting/devices/VyrnDevice.h"
#include "cutting/dialogs/setup/CutterChoosers.h"
#include "cutting/models/VyrnCutterList.h"
#include "cutting/transports/Ports.h"
#include "ui/FieldsDialog.h"

namespace Text {
constexpr TextId kMatIsLoaded{1125};
constexpr TextId kNoMatTitle{3159};
constexpr TextId kNoMat{3160};
constexpr TextId kJobCancelled{3000};
constexpr TextId kCannotStart{3002};
constexpr TextId kNotReady{3003};
constexpr TextId kMarksNotFound{3009};
constexpr TextId kCutterError{3083};
constexpr TextId kCannotConnect{3204};
constexpr TextId kPortIsBusy{16001};
constexpr TextId kJoinGroup{16002};
constexpr TextId kAddUdevRule{16003};
constexpr TextId kForbidden{16004};
constexpr TextId kNoSuchBaudRate{16005};
constexpr TextId kConnectionLost{16006};
constexpr TextId kQueueRefuses{16007};
constexpr TextId kBadResolution{16008};
constexpr TextId kBadCoordinates{16009};
constexpr TextId kTakesFilesOnly{16010};
constexpr TextId kCancelledWithin{16015};
constexpr TextId kPlainHpgl{21000}, kPlainHpglTools{21011};
constexpr TextId kNoAnswer{21002};
constexpr TextId kNoAdapter{21003};
constexpr TextId kRadioIsOff{21004};
constexpr TextId kNoAvahi{21005};
constexpr TextId kNotFound{3107}, kLookedAt{20208};
}  // namespace Text

namespace {

constexpr long kNotPrepared = 12, kEclipsNotFound = 18;  // makers' own

// Of any other error the user sees the number.
constexpr std::pair<long, TextId> kMessages[] = {
    {DeviceError::CannotStart, Text::kCannotStart},
    {DeviceError::NoPosition, Text::kCannotStart},
    {kNotPrepared, Text::kCannotStart},
    {DeviceError::NotReady, Text::kNotReady},
    {DeviceError::NothingToCut, Text::kNothingToCut},
    {DeviceError::MarksNotFound, Text::kMarksNotFound},
    {DeviceError::MarksRefused, Text::kMarksNotFound},
    {DeviceError::NoAnswer, Text::kNoAnswer},
    {DeviceError::CannotOpen, Text::kCannotConnect},
    {DeviceError::BadResolution, Text::kBadResolution},
    {DeviceError::BadCoordinates, Text::kBadCoordinates},
    {DeviceError::FileOnly, Text::kTakesFilesOnly},
};

constexpr std::pair<PortProblem::Reason, TextId> kPortProblems[] = {
    {PortProblem::Busy, Text::kPortIsBusy},       {PortProblem::NoPermission, Text::kForbidden},
    {PortProblem::Broken, Text::kConnectionLost}, {PortProblem::NoSuchSpeed, Text::kNoSuchBaudRate},
    {PortProblem::Refused, Text::kQueueRefuses},  {PortProblem::NoAdapter, Text::kNoAdapter},
    {PortProblem::RadioOff, Text::kRadioIsOff},   {PortProblem::NoBrowser, Text::kNoAvahi},
};

void ReportPortProblem(const PortProblem& problem) {
  if (problem.reason == PortProblem::Unwritable) return ZR_TellNotWritten(CZR_Path(problem.port), problem.file);
  if (problem.usb != UsbId{}) return ZR_MessageBoxById(Text::kAddUdevRule, problem.port, ZR_MakeUdevRule(problem.usb));
  if (!problem.group.empty()) return ZR_MessageBoxById(Text::kJoinGroup, problem.port, problem.group);
  const auto* const message =
      std::ranges::find(kPortProblems, problem.reason, &std::pair<PortProblem::Reason, TextId>::first);
  ZR_MessageBoxById(message->second, problem.port);
}

// What to check for that kind of connection, and where the cutter was looked for, if a port was chosen.
class NotFoundDialog : public FieldsDialog {
 public:
  NotFoundDialog(const CZR_String& cutter, const CZR_String& port) : m_cutter(cutter), m_port(port) {}

 private:
  void InitControls() override {
    AddText("sMsg"_code, [this] { return ZR_FormatText(CZR_String(Text::kNotFound), m_cutter); });
    AddText("sPrt"_code, [this] { return CZR_String(ZR_FormatText(CZR_String(Text::kLookedAt), m_port)); });
    ShowWhen("sPrt"_code, [this] { return !m_port.empty(); });
  }

  const CZR_String &m_cutter, &m_port;
};

void ShowNotFound(const CZR_String& port) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  const PortKind kind = cutter ? cutter->GetSettings().portKind : PortKind::Usb;
  const char* const usual = cutter ? cutter->GetTraits().notFoundWindow : ModelTraits().notFoundWindow;
  NotFoundDialog(cutter ? ZR_GetFullName(*cutter) : "cutter", port)
      .DoModal(kind == PortKind::Tcp       ? "CZRNS_VyrnCutterNotFoundTcpWindowController"
               : kind == PortKind::Printer ? "CZRNS_VyrnCutterNotFoundPrinterWindowController"
                                           : usual);
}

}  // namespace

std::optional<TextId> ZR_GetSupportNote(const CZR_VyrnCutter& cutter) {
  switch (cutter.GetSupport()) {
    case Support::PlainHpgl:
      return cutter.GetTraits().toolCount > 1 ? Text::kPlainHpglTools : Text::kPlainHpgl;
    case Support::FileOnly:
      return Text::kTakesFilesOnly;
    case Support::None:
      return Text::kCannotDrive;
    default:
      return std::nullopt;
  }
}

void ZR_TellNotKept(TextId what, const CZR_Path& file, const WriteResult& why) {
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONERROR,
                 .title = CZR_String(Text::kCutter),
                 .text = CZR_String(what) + "\n\n" + file.GetPath() + "\n" + ZR_SayWhyNot(why)}
      .Show();
}

Code ZR_AskAboutMat() {
  return CZR_MessageBox{.flags = ZR_MB_YESNOCANCEL | ZR_MB_ICONWARNING,
                        .title = CZR_String(Text::kNoMatTitle),
                        .text = CZR_String(Text::kNoMat),
                        .ok = CZR_String(Text::kMatIsLoaded),
                        .no = CZR_String(Text::kLoadMat)}
      .Show();
}

void ZR_ReportDeviceError(long error, const PortProblem& problem) {
  if (error == DeviceError::None) return;
  if (error == DeviceError::Cancelled) return ZR_TellOfCutter(Text::kJobCancelled);
  if (error == DeviceError::CancelledWithin) return ZR_TellOfCutter(Text::kCancelledWithin);
  const bool isNotFound = problem.reason == PortProblem::None || problem.reason == PortProblem::NotFound;
  if (!isNotFound) return ReportPortProblem(problem);
  if (error == DeviceError::NotFound || error == kEclipsNotFound) return ShowNotFound(problem.port);
  const auto* const message = std::ranges::find(kMessages, error, &std::pair<long, TextId>::first);
  if (message == std::end(kMessages)) return ZR_MessageBoxById(Text::kCutterError, error);
  ZR_MessageBoxById(message->second);
}
