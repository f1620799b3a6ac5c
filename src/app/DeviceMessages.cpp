#include "app/DeviceMessages.h"

#include <algorithm>

#include "core/MessageBox.h"

namespace {

struct DeviceMessage {
  long error;
  unsigned long text;
};

// All others are told by their number.
constexpr DeviceMessage kMessages[] = {
    {1, 3002},  {5, 3002},  {12, 3002},  // it cannot begin
    {3, 3003},                           // it is not ready
    {18, 3008}, {19, 3008},              // nobody answers
    {22, 3093},                          // nothing to cut
    {28, 3009},                          // no registration marks seen
    {30, 3204},                          // its output cannot be opened
};

constexpr long kCancelled = 6;  // no error: the user has asked for it

}  // namespace

void ZR_ReportDeviceError(long error) {
  if (error == 0) return;
  if (error == kCancelled) {
    CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONINFO, .title = CZR_String(3005UL), .text = CZR_String(3000UL)}.Show();
    return;
  }
  const auto* const message = std::ranges::find(kMessages, error, &DeviceMessage::error);
  if (message == std::end(kMessages)) return ZR_MessageBoxById(10000, 3083, error);
  ZR_MessageBoxById(10000, message->text);
}
