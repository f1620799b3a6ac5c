// Finding and opening the ports of cutters.
#pragma once

#include <vector>

#include "core/files/Path.h"
#include "core/threads/Job.h"
#include "cutting/transports/Transport.h"

// USB: the serial and printer nodes on it, and devices with one of the ids. Kinds that are typed in have no list.
std::vector<CZR_VyrnDevicePort> ZR_ListPorts(PortKind kind, std::span<const UsbId> ids);

struct FoundPorts {
  std::vector<CZR_VyrnDevicePort> ports{};
  PortProblem::Reason problem = PortProblem::None;  // why none could be looked for
};
// Over Bluetooth and on the network, which takes seconds: a worker's.
FoundPorts ZR_SearchPorts(PortKind kind, const CZR_VyrnProgress& progress);

// On USB and serial lines. A chosen device as it is called now, whatever node it has got; where none is chosen, those
// with one of the ids, and all printer queues. More than one, or a queue, which may be any printer's: the user must say
// which, or the job goes to another machine.
std::vector<CZR_VyrnDevicePort> ZR_FindMeantPorts(const CZR_VyrnDevicePort& port, std::span<const UsbId> ids);

// Asks that, on the main thread; none: cancelled. The start fills it in.
using PortQuestion = std::function<std::optional<CZR_VyrnDevicePort>(const std::vector<CZR_VyrnDevicePort>&)>;
PortQuestion& ZR_PortQuestion();

// The chosen port; where none is chosen, on USB and serial lines a device with one of the ids.
OpenedPort ZR_OpenPort(const CZR_VyrnDevicePort& port, const LineSettings& line, std::span<const UsbId> ids,
                       const CZR_VyrnProgress& progress);
OpenedPort ZR_OpenPlotFile(const CZR_Path& file);  // it gets a job whole, or stays as it was

CZR_String ZR_MakeUdevRule(UsbId id);  // one line: whoever sits at the machine may use that device
