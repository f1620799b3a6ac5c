// How dialogs speak to a cutter while they are open.
#pragma once

#include <functional>

class CZR_VyrnDevice;
class CZR_VyrnDocument;

// Behind a wait window, unless it is connected already. False: it is not, and the user has been told why.
bool ZR_ConnectDevice(CZR_VyrnDevice& device, const CZR_VyrnDocument* document);

// A few commands on the open line, without a window; back when they are sent. Bluetooth needs the main thread, so there
// they are a worker's: they touch no control. What a timer or a lost focus asks for meanwhile follows after them.
void ZR_TalkTo(CZR_VyrnDevice& device, const std::function<void()>& talk);
