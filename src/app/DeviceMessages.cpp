#include "app/DeviceMessages.h"

#include <algorithm>

#include "core/MessageBox.h"

namespace Text {
constexpr TextId kJobCancelled{3000};
constexpr TextId kCannotStart{3002};
constexpr TextId kNotReady{3003};
constexpr TextId kCutter{3005};
constexpr TextId kCutterNotFound{3008};
constexpr TextId kMarksNotFound{3009};
constexpr TextId kCutterError{3083};
constexpr TextId kNothingToCut{3093};
constexpr TextId kCannotConnect{3204};
}  // namespace Text

namespace {

struct DeviceMessage {
  long error;
  TextId text;
};

// All others are told by their number.
constexpr DeviceMessage kMessages[] = {
    {1, Text::kCannotStart},     {5, Text::kCannotStart},     {12, Text::kCannotStart},  // it cannot begin
    {3, Text::kNotReady},                                                                // it is not ready
    {18, Text::kCutterNotFound}, {19, Text::kCutterNotFound},                            // nobody answers
    {22, Text::kNothingToCut},                                                           // nothing to cut
    {28, Text::kMarksNotFound},                                                          // no registration marks seen
    {30, Text::kCannotConnect},                                                          // its output cannot be opened
};

constexpr long kCancelled = 6;  // no error: the user has asked for it

}  // namespace

void ZR_ReportDeviceError(long error) {
  if (error == 0) return;
  if (error == kCancelled) {
    CZR_MessageBox{
        .flags = ZR_MB_OK | ZR_MB_ICONINFO, .title = CZR_String(Text::kCutter), .text = CZR_String(Text::kJobCancelled)}
        .Show();
    return;
  }
  const auto* const message = std::ranges::find(kMessages, error, &DeviceMessage::error);
  if (message == std::end(kMessages)) return ZR_MessageBoxById(Text::kCutterError, error);
  ZR_MessageBoxById(message->text);
}
