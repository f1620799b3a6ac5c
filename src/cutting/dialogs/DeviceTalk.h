// How dialogs speak to a cutter while they are open.
#pragma once

#include <functional>

class CZR_VyrnDevice;
class CZR_VyrnDocument;

// Behind a wait window, unless it is connected already. False: it is not, and the user has been told why. The device
// takes over the document's mat, by which it looks for marks; null: it keeps the one that it has.
bool ZR_ConnectDevice(CZR_VyrnDevice& device, const CZR_VyrnDocument* document);

// Sends a few commands on the open line, without a window, and comes back when they are sent. With Bluetooth `talk`
// runs on a worker, as the main thread must be free for the radio's events: it may touch no control. What a timer or a
// lost focus asks for meanwhile follows after it.
void ZR_TalkTo(CZR_VyrnDevice& device, const std::function<void()>& talk);
