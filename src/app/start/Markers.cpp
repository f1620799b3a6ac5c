#include "app/start/Markers.h"

#include <filesystem>

#include "core/MessageBox.h"
#include "core/ProgramVersion.h"
#include "core/log/LogFile.h"
#include "core/platform/System.h"
#include "core/settings/VyrnAppSettings.h"
#include "core/text/SharedTexts.h"
#include "ui/HeldKeys.h"

namespace Text {
constexpr TextId kInitLog{22050}, kLogWillBeMade{22051}, kLoadDefaults{22052}, kDefaultsWillBeLoaded{22053};
}  // namespace Text

namespace {

std::optional<CZR_LogFile> g_log;

bool TakeMarker(std::string_view name) {
  const CZR_Path marker = CZR_Path().SetInFolder(name, CZR_System::FindDesktop());
  if (!marker.FileExists() || marker.IsDirectory()) return false;
  marker.DeleteFile();
  return true;
}

void Announce(TextId title, TextId text) {
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONINFO, .title = CZR_String(title), .text = CZR_String(text)}.Show();
}

void WriteHeader(CZR_LogFile& log) {
  std::error_code error;
  const CZR_Path program(std::filesystem::read_symlink("/proc/self/exe", error).native());
  log.Printf("VYRN %d;%d", kProgramVersion.major, kProgramVersion.minor);
  log.Printf("System: %s", CZR_System::Describe());
  log.Printf("HW: %f, %d", CZR_System::GetCpuFrequencyGHz(), CZR_System::GetPhysicalMemoryMB());
  log.Printf("User: %s", CZR_System::GetUserName());
  log.Printf("App: %s", program.GetPath());
  log.Printf("Dir: %s", program.GetFolder().GetPath());
  log.Printf("---------------------");
}

}  // namespace

void ZR_CheckLogMarker() {
  if (!TakeMarker("DoVyrnLog.txt") && !ZR_IsOptionKeyHeld()) return;
  Announce(Text::kInitLog, Text::kLogWillBeMade);
  g_log.emplace().PrintElapsed(true);  // only starts the clock, as the log has no file yet
  const CZR_Path file = CZR_Path().SetOnDesktop("VYRNLog.txt");
  if (g_log->SetPathNow(file, true)) return WriteHeader(*g_log);
  g_log.reset();
  ZR_MessageBoxById(Text::kNotOnDesktop, file.GetPath());
}

void ZR_LogStartStep(std::string_view step) {
  if (!g_log) return;
  g_log->PrintElapsed(false);
  g_log->Printf("%s", step);
}

void ZR_EndStartLog() { g_log.reset(); }

void ZR_CheckResetMarker() {
  if (!TakeMarker("DoVyrnReset.txt")) return;
  Announce(Text::kLoadDefaults, Text::kDefaultsWillBeLoaded);
  ZR_AppSettings().LoadDefaults();
}
