// The ports of cutters: which there are, which one is meant, and how it is opened.
#pragma once

#include <vector>

#include "core/files/Path.h"
#include "core/threads/Job.h"
#include "cutting/transports/Transport.h"

// For USB: its serial and printer nodes, and devices with one of the ids. Kinds that are typed in have no list.
std::vector<CZR_VyrnDevicePort> ZR_ListPorts(PortKind kind, std::span<const UsbId> ids);

struct FoundPorts {
  std::vector<CZR_VyrnDevicePort> ports{};
  PortProblem::Reason problem = PortProblem::None;  // why the search was not possible
};
// Searches over Bluetooth or on the network, which takes seconds: only workers call it.
FoundPorts ZR_SearchPorts(PortKind kind, const CZR_VyrnProgress& progress);

// The ports that a job may go to: a chosen device as it is called now, whatever node it has got; where none is chosen,
// devices with one of the ids, or all printer queues. Of several, or of queues, which may be any printer's, the user
// must choose one, or the job goes to another machine.
std::vector<CZR_VyrnDevicePort> ZR_FindMeantPorts(const CZR_VyrnDevicePort& port, std::span<const UsbId> ids);

// Asks the user for one of these ports, on the main thread. None: cancelled. The start fills it in.
using PortQuestion = std::function<std::optional<CZR_VyrnDevicePort>(const std::vector<CZR_VyrnDevicePort>&)>;
PortQuestion& ZR_PortQuestion();

// Opens the chosen port; where none is chosen, on USB and serial lines a device with one of the ids.
OpenedPort ZR_OpenPort(const CZR_VyrnDevicePort& port, const LineSettings& line, std::span<const UsbId> ids,
                       const CZR_VyrnProgress& progress);
OpenedPort ZR_OpenPlotFile(const CZR_Path& file);  // it gets a job whole, or stays as it was

CZR_String ZR_MakeUdevRule(UsbId id);  // one line: whoever sits at the machine may use that device
