// Two windows over the controller: the change of a tool, and trying an eclips' moves.
#pragma once

#include "core/Code.h"

class CZR_VyrnDevice;
class CZR_VyrnDocument;

// Answer::kOk: the user has put in the tool; kCancel. The cut's window opens again after either.
Code ZR_ReplaceTool(CZR_VyrnDevice& device, const CZR_VyrnDocument& document);
void ZR_TestController(CZR_VyrnDevice& device);  // the device is connected
