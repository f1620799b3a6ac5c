// What the user is told when a cutter could not do its job.
#pragma once

void ZR_ReportDeviceError(long error);  // as the device has set it; 0: there is none
