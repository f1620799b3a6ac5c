// Errors of cutters reach the user in words, or at least by their number.
#include "cutting/dialogs/DeviceMessages.h"

#include <gmock/gmock.h>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"

TEST(DeviceMessages, EachErrorIsTold) {
  std::vector<std::string> told;
  const auto messageBox = std::exchange(ZR_Platform().messageBox, [&](const CZR_MessageBox& box) {
    told.push_back(box.text);
    return "ok  "_code;
  });
  for (const long error : {0, 6, 19, 7}) ZR_ReportDeviceError(error);
  EXPECT_THAT(told, testing::ElementsAre("The job was cancelled.", testing::StartsWith("The cutter was not found"),
                                         "The cutter has reported an error (7)."));
  ZR_Platform().messageBox = messageBox;
}
