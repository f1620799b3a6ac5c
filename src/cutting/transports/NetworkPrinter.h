// Services that are announced on the local network, as printers are.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "core/text/String.h"
#include "core/threads/Job.h"

struct NetworkService {
  CZR_String name{}, host{};
  long port = 0;
};

// Finds the services of a type such as "_ipp._tcp", within a few seconds. None: the network cannot be browsed.
using ServiceBrowser =
    std::function<std::optional<std::vector<NetworkService>>(const char* type, const CZR_VyrnProgress&)>;
ServiceBrowser& ZR_ServiceBrowser();  // Avahi's; tests put in their own
