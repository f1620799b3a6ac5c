// Cutters on the network.
#pragma once

#include "core/threads/Job.h"
#include "cutting/transports/Transport.h"

// "host", "host:port" or "[v6]:port"; the number counts where the address has none. Cancel ends the attempt.
OpenedPort ZR_OpenTcp(std::string_view address, long port, const CZR_VyrnProgress& progress);
