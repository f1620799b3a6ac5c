// For a view that leaves out what a running job may be reading, when it is painted meanwhile.
#pragma once

#include "core/threads/Job.h"
#include "ui/Dialog.h"
#include "ui/controls/Control.h"

inline void ZR_RedrawAfterJob(CZR_Control& view) {
  view.GetDialog()->After(std::chrono::milliseconds(100),
                          [&view] { ZR_IsJobRunning() ? ZR_RedrawAfterJob(view) : view.Redraw(); });
}
