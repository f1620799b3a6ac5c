// What the user is told of a cutter.
#pragma once

#include "cutting/transports/Transport.h"

namespace Text {
inline constexpr TextId kCutter{3005};  // the title of what is no error
}

void ZR_ReportDeviceError(long error, const PortProblem& problem = {});  // as the device has set them; 0: there is none
void ZR_TellOfCutter(TextId text);
