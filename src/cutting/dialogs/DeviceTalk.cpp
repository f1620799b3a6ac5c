#include "cutting/dialogs/DeviceTalk.h"

#include <deque>

#include "core/text/SharedTexts.h"
#include "core/threads/UnseenJobWindow.h"
#include "cutting/devices/VyrnDevice.h"
#include "cutting/dialogs/DeviceMessages.h"

bool ZR_ConnectDevice(CZR_VyrnDevice& device, const CZR_VyrnDocument* document) {
  if (device.IsConnected()) return device.Connect(document);
  ZR_RunJob(CZR_String(Text::kConnecting),
            [&](CZR_VyrnProgress& progress) { return device.Connect(document, &progress); });
  if (device.IsConnected()) return true;
  if (device.GetError() != DeviceError::Cancelled) {
    ZR_ReportDeviceError(device.GetError() ? device.GetError() : DeviceError::NotFound, device.GetPortProblem());
  }
  return false;
}

void ZR_TalkTo(CZR_VyrnDevice& device, const std::function<void()>& talk) {
  const PortKind kind = device.GetCutter().GetSettings().portKind;
  if (kind != PortKind::Bluetooth && kind != PortKind::BluetoothLE) return talk();
  static std::deque<std::function<void()>> talks;  // the first one is under way
  talks.push_back(talk);
  if (talks.size() > 1) return;
  for (; !talks.empty(); talks.pop_front()) {
    // A window would take the focus, and with it the release of the button that is held.
    UnseenJobWindow window(UnseenJobWindow::Input::Held);
    ZR_RunJob(window, [next = talks.front()](CZR_VyrnProgress&) {
      next();
      return true;
    });
  }
}
