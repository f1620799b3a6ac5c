// Two windows over the controller: the change of a tool, and trying an eclips' moves.
#pragma once

#include "core/Code.h"

class CZR_VyrnDevice;
class CZR_VyrnDocument;

Code ZR_ReplaceTool(CZR_VyrnDevice& device, const CZR_VyrnDocument& document);
void ZR_TestController(CZR_VyrnDevice& device);  // the device is connected
