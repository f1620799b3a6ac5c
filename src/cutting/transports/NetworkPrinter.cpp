/*
 * Finds printers announced on the local network and opens one of them by name over TCP. Listing
 * and opening both go through Browse, which asks the replaceable ZR_ServiceBrowser for two service
 * types and merges the answers; opening therefore browses afresh instead of relying on an address
 * from an earlier listing. By default Avahi does the search: its callbacks fill one Browsing
 * record while a loop drives the poll until everything is resolved, time is up or the user
 * cancels.
 */
#include "cutting/transports/NetworkPrinter.h"

#include <avahi-client/lookup.h>
#include <avahi-common/simple-watch.h>

#include "cutting/transports/Openers.h"

using namespace std::chrono_literals;

namespace {

// Reached by the callbacks through their data pointer. It needs no lock, since they run on the
// thread that drives the poll.
struct Browsing {
  AvahiClient* client = nullptr;  // it owns browser and resolvers
  std::vector<NetworkService> services{};
  int unresolved = 0;
  bool hasAll = false, hasFailed = false;
};

void OnResolved(AvahiServiceResolver*, AvahiIfIndex, AvahiProtocol, AvahiResolverEvent event, const char* name,
                const char*, const char*, const char*, const AvahiAddress* address, std::uint16_t port,
                AvahiStringList*, AvahiLookupResultFlags, void* data) {
  Browsing& browsing = *static_cast<Browsing*>(data);
  // Failures count down too, or one service that cannot be resolved would hold the loop until its
  // deadline.
  --browsing.unresolved;
  char host[AVAHI_ADDRESS_STR_MAX];
  if (event == AVAHI_RESOLVER_FOUND && address && avahi_address_snprint(host, sizeof host, address)) {
    browsing.services.push_back({name, host, port});
  }
}

// An announcement carries only a name, so each new service gets a resolver that asks for its IPv4
// address and port.
void OnService(AvahiServiceBrowser*, AvahiIfIndex interface, AvahiProtocol protocol, AvahiBrowserEvent event,
               const char* name, const char* type, const char* domain, AvahiLookupResultFlags, void* data) {
  Browsing& browsing = *static_cast<Browsing*>(data);
  if (event == AVAHI_BROWSER_ALL_FOR_NOW) browsing.hasAll = true;
  if (event == AVAHI_BROWSER_FAILURE) browsing.hasFailed = true;
  // The client frees the resolver.
  if (event == AVAHI_BROWSER_NEW && avahi_service_resolver_new(browsing.client, interface, protocol, name, type, domain,
                                                               AVAHI_PROTO_INET, {}, OnResolved, data)) {
    // Counted only if the resolver exists, since otherwise no OnResolved would ever count it down.
    ++browsing.unresolved;
  }
}

std::optional<std::vector<NetworkService>> BrowseWithAvahi(const char* type, const CZR_VyrnProgress& progress) {
  const std::unique_ptr<AvahiSimplePoll, void (*)(AvahiSimplePoll*)> poll(avahi_simple_poll_new(),
                                                                          avahi_simple_poll_free);
  if (!poll) return std::nullopt;
  Browsing browsing;
  // Declared after poll and browsing, so it is freed before them: the client uses the poll, and
  // its callbacks write to browsing.
  const std::unique_ptr<AvahiClient, void (*)(AvahiClient*)> client(
      avahi_client_new(avahi_simple_poll_get(poll.get()), {}, nullptr, nullptr, nullptr), avahi_client_free);
  browsing.client = client.get();
  if (!client || !avahi_service_browser_new(client.get(), AVAHI_IF_UNSPEC, AVAHI_PROTO_UNSPEC, type, nullptr, {},
                                            OnService, &browsing)) {
    return std::nullopt;
  }
  // Running out of time or being cancelled is no failure: whatever has been resolved by then is
  // returned. The limit holds for one type, so the two searches of Browse may take about eight
  // seconds together.
  const auto deadline = std::chrono::steady_clock::now() + 4s;
  while (!(browsing.hasAll && browsing.unresolved <= 0) && std::chrono::steady_clock::now() < deadline &&
         !progress.IsCancelled()) {
    // Each turn waits 100 ms at most, so that a cancellation or the deadline is noticed soon even
    // when the network is silent.
    if (avahi_simple_poll_iterate(poll.get(), 100) != 0 || browsing.hasFailed) return std::nullopt;
  }
  return browsing.services;
}

// Each printer is listed once, by its name. One that does not tell where it takes raw jobs has the usual port.
std::optional<std::vector<NetworkService>> Browse(const CZR_VyrnProgress& progress) {
  std::vector<NetworkService> all;
  // The order matters, since the first entry of a name wins. A printer announced under both types
  // keeps the port from its raw service; one found only as _ipp._tcp with port 631 is listed with
  // 9100, because 631 expects IPP and not raw data.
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

ServiceBrowser& ZR_ServiceBrowser() {
  static ServiceBrowser browser = BrowseWithAvahi;
  return browser;
}

FoundPorts ZR_FindNetworkPrinters(const CZR_VyrnProgress& progress) {
  const auto services = Browse(progress);
  if (!services) return {.problem = PortProblem::NoBrowser};
  FoundPorts found;
  for (const NetworkService& service : *services) {
    // The number is the place in the list, 0 for the first, and not a TCP port; opening goes by
    // the name.
    found.ports.push_back({.kind = PortKind::AirPrint, .name = service.name, .number = std::ssize(found.ports)});
  }
  return found;
}

OpenedPort ZR_OpenNetworkPrinter(const CZR_String& name, const CZR_VyrnProgress& progress) {
  const auto services = Browse(progress);
  if (!services) return OpenedPort::Failed(PortProblem::NoBrowser, name);
  // With an empty list begin() equals end(), so the check below also covers a missing name.
  const auto service = name.empty() ? services->begin() : std::ranges::find(*services, name, &NetworkService::name);
  if (service == services->end()) return OpenedPort::Failed(PortProblem::NotFound, name);
  // Success and failure alike then carry the service's name in place of what ZR_OpenTcp filled in
  // for the address.
  OpenedPort opened = ZR_OpenTcp(service->host, service->port, progress);
  (opened.transport ? opened.label : opened.problem.port) = service->name;
  return opened;
}
