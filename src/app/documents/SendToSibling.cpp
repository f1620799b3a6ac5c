#include "app/documents/SendToSibling.h"

#include "app/documents/Texts.h"
#include "core/MessageBox.h"
#include "core/platform/Process.h"
#include "core/platform/RunProgram.h"
#include "core/threads/Job.h"
#include "project/VyrnObjectExporterVyrn2.h"

namespace Text {
constexpr TextId kSiblingNotRunning{3154}, kSiblingNotTold{22044};
}  // namespace Text

static bool Notify() {
  const auto result = ZR_RunProgram({"dbus-send", "--session", "--type=signal", "/", "com.brenvik.vyrn2.sendimport"},
                                    std::chrono::seconds(5));
  return result && result->status == 0;
}

bool ZR_SendToVyrn2Program(const CZR_VyrnPage& page) {
  if (ZR_FindProcesses("Zandrel 2").empty()) {
    ZR_MessageBoxById(Text::kSiblingNotRunning);
    return false;
  }
  const CZR_Path folder = CZR_Path().SetInApplicationSupport("Brenvik/Import");
  const CZR_Path file = CZR_Path().SetInFolder("vyrn2.vyrp2", folder);
  WriteResult result;
  const JobEnd end = ZR_RunJob(CZR_String(Text::kExporting), [&](CZR_VyrnProgress&) {
    if (folder.GetFolder().CreateFolder()) folder.CreateFolder();
    result = CZR_VyrnObjectExporterVyrn2().Export(page, file);
    return result && Notify();
  });
  if (end != JobEnd::Done) result ? ZR_MessageBoxById(Text::kSiblingNotTold) : ZR_TellNotWritten(file, result);
  return end == JobEnd::Done;
}
