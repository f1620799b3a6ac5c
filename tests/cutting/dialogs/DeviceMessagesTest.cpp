// Errors of cutters reach the user in words, or at least by their number; what is forbidden comes with the remedy.
#include "cutting/dialogs/DeviceMessages.h"

#include <gmock/gmock.h>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"

TEST(DeviceMessages, EachErrorIsTold) {
  using testing::HasSubstr;
  std::vector<std::string> told;
  const auto messageBox = std::exchange(ZR_Platform().messageBox, [&](const CZR_MessageBox& box) {
    told.push_back(box.text);
    return "ok  "_code;
  });
  for (const long error : {0, 6, 19, 7}) ZR_ReportDeviceError(error);
  ZR_ReportDeviceError(19, {PortProblem::NoPermission, "/dev/ttyUSB0", "uucp"});
  ZR_ReportDeviceError(19, {.reason = PortProblem::NoPermission, .port = "Calder", .usb = {0x0F0B, 0x8002}});
  EXPECT_THAT(told, testing::ElementsAre("The job was cancelled.", testing::StartsWith("The cutter was not found"),
                                         "The cutter has reported an error (7).", HasSubstr("usermod -aG uucp"),
                                         HasSubstr("==\"8002\"")));
  ZR_Platform().messageBox = messageBox;
}
