// Bluetooth through Qt. Nothing of it is started before it is asked for.
#pragma once

#include "cutting/transports/Radio.h"

std::unique_ptr<Radio> ZR_MakeQtRadio();
