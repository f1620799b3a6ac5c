// What the user is told of a cutter.
#pragma once

#include "core/MessageBox.h"
#include "cutting/transports/Transport.h"

namespace Text {
inline constexpr TextId kCutter{3005};  // the title of what is no error
inline constexpr TextId kLoadMat{1126};
inline constexpr TextId kCannotDrive{16011};
inline constexpr TextId kNothingToCut{3093};
}  // namespace Text

class CZR_VyrnCutter;

std::optional<TextId> ZR_GetSupportNote(const CZR_VyrnCutter& cutter);  // none: its model is driven in full

// Tells the user of the error that a device has set. After 0 all went well, and nothing is told.
void ZR_ReportDeviceError(long error, const PortProblem& problem = {});
template <class... Args>
void ZR_TellOfCutter(TextId text, const Args&... args) {
  ZR_Inform(Text::kCutter, text, args...);
}
// What the cutter keeps, and could not be written there.
void ZR_TellNotKept(TextId what, const CZR_Path& file, const WriteResult& why);
Code ZR_AskAboutMat();  // Answer::kOk: it is loaded; kNo: load it; or kCancel
