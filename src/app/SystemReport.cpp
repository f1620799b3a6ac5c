// The support's tools read this report. So its headings, names and order stay as they have always been, even where they
// no longer fit.
#include "app/SystemReport.h"

#include <fstream>

#include "app/VyrnWorkspaceDialog.h"
#include "core/MessageBox.h"
#include "core/ProgramVersion.h"
#include "core/files/AtomicFile.h"
#include "core/platform/RunProgram.h"
#include "core/platform/System.h"
#include "core/settings/VyrnAppSettings.h"
#include "core/text/SharedTexts.h"
#include "core/text/Unicode.h"
#include "core/threads/Job.h"
#include "cutting/models/VyrnCutterList.h"
#include "cutting/transports/Attached.h"

namespace Text {
constexpr TextId kSystemInformation{3048}, kReportWritten{3049};
}  // namespace Text

namespace {

struct Report {
  template <class... Args>
  void Line(FormatFor<std::type_identity_t<Args>...> format, const Args&... args) {
    text += ZR_FormatText(format, args...) + "\n";
  }
  void Heading(std::string_view name) { Line("\n[%s]", name); }
  // Writes the name of a value, or no line if it has none.
  void Choice(std::string_view label, long value, std::initializer_list<const char*> names) {
    if (value >= 0 && value < std::ssize(names)) Line("%s: %s", label, names.begin()[value]);
  }

  std::string text;
};

// "VYRN_32" and the letters of the volumes mean nothing here: the support's tools expect them. An entry in the list of
// hosts may be why the program does not reach its web pages.
void WriteSysInfoSystem(Report& report, const CZR_Rect& screen) {
  report.Heading("SYSTEM");
  report.Line("System: %s", CZR_System::Describe());
  report.Line("%s\nVYRN_32", sizeof(void*) == 8 ? "WIN64" : "WIN32");
  report.Line("HW: %f Ghz\nCPU: %d", CZR_System::GetCpuFrequencyGHz(), CZR_System::GetHardwareModelCode());
  report.Line("Processors: %d\nRAM: %d MB", CZR_System::GetProcessorCount(), CZR_System::GetPhysicalMemoryMB());
  report.Line("Temp: %s", CZR_Path().SetInTemporaryFolder("vyrntemp").GetFolder().GetPath());
  report.Heading("HOST");
  std::ifstream hosts("/etc/hosts");
  for (std::string line; std::getline(hosts, line);) {
    if (!line.starts_with('#')) report.Line("%s", line);
  }
  report.Heading("SCREEN");
  report.Line("Screen: %d, %d (%dx%d)", screen.left, screen.top, screen.Width(), screen.Height());
  report.Heading("DRIVE");
  const std::vector<CZR_VolumeInfo> volumes = CZR_System::ListVolumes();
  report.Line("Total volumes: %d", volumes.size());
  for (int i = 0; const auto& [name, total, free] : volumes) {
    // Volumes have the letters from B to Z, and then from B again.
    report.Line("%d: %c; (%f, %f), %s", i, 'B' + i % 25, free, total, name);
    ++i;
  }
}

// Two lines have always been called "cut color": their values differ.
void WriteSysInfoPrefs(Report& report, const AppSettingsValues& settings, const CZR_VyrnDocument* document) {
  report.Heading("PREFS");
  report.Choice("units", long(settings.last_mat_units), {"in", "mm", "cm"});
  for (const auto& [name, frame] : {std::pair("work", settings.lstwnd_work), {"lib", settings.lstwnd_shape}})
    report.Line("%s: %d,%d, %dx%d", name, frame.x, frame.y, frame.width, frame.height);
  report.Line("outline: %d\nwork alpha: %d", settings.outlines_only, settings.workspace_alpha_fill);
  report.Line("ratio: %d", settings.keep_proportions_by_default);
  report.Line("ratio transform: %d", settings.keep_proportions_free_transform);
  if (!document) return;
  const CutPlan& plan = document->GetCutPlan();
  report.Choice("cut color", plan.jobs.byColor, {"single", "sep"});
  report.Choice("cut color", plan.byStroke, {"fill", "stroke"});
  report.Line("material preset: %d", plan.jobs.byMaterial);
  report.Choice("cut material", !plan.jobs.gathersCuts, {"single", "sep"});
  report.Line("tiles: %d", plan.inTiles);
}

void WriteSysInfoData(Report& report, const CZR_VyrnCutter* cutter, const CZR_VyrnDocument* document) {
  // By the numbers of PortKind; null: the report has no line for such a port.
  static constexpr std::array<const char*, kPortKindCount> kPortNames = {
      "USB", "Serial", "BT", "Parallel", "Printer", "Local", "AirPrint", "TCPIP", "BTLE", nullptr, "ZAZA DEVO Rudeze"};
  report.Heading("DATA");
  if (!cutter) return report.Line("CUTTER: NA");
  report.Line("CUTTER: %s, %s", cutter->GetCompanyName(), cutter->GetModelName());
  const CZR_VyrnCutterSettings& settings = cutter->GetSettings();
  const CZR_VyrnDevicePort& port = settings.GetPort();
  if (const char* const kind = kPortNames[std::size_t(settings.portKind)])
    report.Line("%s: %d; %s; %s", kind, port.number, port.name, port.path);
  report.Line("Baud: %d", settings.line.baud);
  constexpr bool kMeetsOthers = false;  // the job does not have to fit a print, or a tile beside it
  report.Choice("Cut", long(settings.GetCutMode(kMeetsOthers)), {"wysiwyg", "origin", "center"});
  if (!document) return;
  const CutPlan& plan = document->GetCutPlan();
  report.Line("Cut Selction: 0 Mirror: %d, %d", plan.mirror.x, plan.mirror.y);  // the first is chosen for each cut
  const DocumentMat& mat = document->GetMat();
  // Width by height of the upright mat; the document has the size of the mat that lies on its side.
  report.Line("MAT: %f x %f, %s", mat.GetMatSize().y, mat.GetMatSize().x,
              mat.GetOrientation() == DocumentMat::Horizontal ? "H" : "V");
}

CZR_String OutputOf(const std::vector<CZR_String>& program) {
  return ZR_RunProgram(program, std::chrono::seconds(10)).value_or(ProgramResult()).output;
}

void WriteSysInfoPrinters(Report& report) {
  const CZR_String devices = OutputOf({"/usr/sbin/lpinfo", "-h", "127.0.0.1:631", "--timeout", "3", "-v"});
  const CZR_String queues = OutputOf({"lpstat", "-p", "-d"});
  for (const char* const heading : {"USBPRINT", "USB"}) {
    report.Heading(heading);
    report.Line("\n%s\n\n%s", devices, queues);
  }
}

void WriteSysInfoAttached(Report& report) {
  const std::vector<Attached> attached = ZR_ListAttached();
  report.Heading("MAC USB");
  report.Line("\nDev: %s", OutputOf({"ls", "/dev"}));
  for (const Attached& device : attached) {
    if (device.kind == Attached::UsbDevice)
      report.Line("%x, %x\nProduct: %s\n", device.id.vendor, device.id.product, device.name);
  }
  report.Heading("MAC USB IO");
  for (const Attached& node : attached) {
    if (node.kind != Attached::SerialNode) continue;
    report.Line("Dev: %s", node.path);
    if (node.IsUsb()) report.Line("Product: %s\nvid: %d\npid: %d", node.name, node.id.vendor, node.id.product);
  }
}

}  // namespace

void ZR_WriteSystemInfoFile(CZR_VyrnWorkspaceDialog& window) {
  const CZR_Path file = CZR_Path().SetOnDesktop("VYRN_SysInfo.txt");
  Report report;
  report.Line("VYRN: %d;%d", kProgramVersion.major, kProgramVersion.minor);
  report.Line("[App]: %s", CZR_Path().SetInApplicationFolder("zandrel").GetFolder().GetPath());
  report.Line("[Desktop] %s\n[Documents] %s", file.GetFolder().GetPath(), CZR_Path().SetInDocuments("").GetPath());
  WriteSysInfoSystem(report, window.GetNative().GetScreen());
  WriteSysInfoPrefs(report, ZR_AppSettings(), window.GetDocument());
  WriteSysInfoData(report, ZR_UserCutters().GetCurrent(), window.GetDocument());
  WriteResult result = WriteResult::kNotMade;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kSystemInformation), [&](CZR_VyrnProgress&) {
    // The support's tools look for all headings, also for those below which there is nothing on this system.
    report.Heading("FTDI");
    report.Heading("COM");
    WriteSysInfoPrinters(report);
    report.Heading("BLUETOOTH");
    WriteSysInfoAttached(report);
    result = ZR_WriteFile(file, ZR_ValidUtf8(report.text) + "\n[END]");
    return bool(result);
  });
  if (end == JobEnd::Failed) return ZR_TellNotWritten(file, result);
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONINFO,
                 .title = CZR_String(Text::kSystemInformation),
                 .text = CZR_String(Text::kReportWritten)}
      .Show();
  CZR_System::OpenFile(file.GetFolder());
}
