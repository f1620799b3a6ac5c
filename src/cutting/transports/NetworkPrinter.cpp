#include "cutting/transports/NetworkPrinter.h"

#include "cutting/transports/ServiceBrowser.h"
#include "cutting/transports/TcpTransport.h"

namespace {

// Each name once. One that does not tell where it takes raw jobs is taken to have the usual port.
std::optional<std::vector<NetworkService>> Browse(const CZR_VyrnProgress& progress) {
  std::vector<NetworkService> all;
  for (const auto& [type, port] : {std::pair("_pdl-datastream._tcp", 0L), {"_ipp._tcp", 9100L}}) {
    const auto services = ZR_ServiceBrowser()(type, progress);
    if (!services) return std::nullopt;
    for (const NetworkService& service : *services) {
      if (std::ranges::count(all, service.name, &NetworkService::name) != 0) continue;
      all.push_back({service.name, service.host, port ? port : service.port});
    }
  }
  return all;
}

}  // namespace

FoundPorts ZR_FindNetworkPrinters(const CZR_VyrnProgress& progress) {
  const auto services = Browse(progress);
  if (!services) return {.problem = PortProblem::NoBrowser};
  FoundPorts found;
  for (const NetworkService& service : *services) {
    found.ports.push_back({.kind = PortKind::AirPrint, .name = service.name, .number = std::ssize(found.ports)});
  }
  return found;
}

OpenedPort ZR_OpenNetworkPrinter(const CZR_String& name, const CZR_VyrnProgress& progress) {
  const auto services = Browse(progress);
  if (!services) return OpenedPort::Failed(PortProblem::NoBrowser, name);
  const auto service = name.empty() ? services->begin() : std::ranges::find(*services, name, &NetworkService::name);
  if (service == services->end()) return OpenedPort::Failed(PortProblem::NotFound, name);
  OpenedPort opened = ZR_OpenTcp(service->host, service->port, progress);
  (opened.transport ? opened.label : opened.problem.port) = service->name;
  return opened;
}
