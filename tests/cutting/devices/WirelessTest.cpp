// Jobs through a stand-in for the radio, and to a printer that a stand-in has found on the network.
#include <future>

#include "core/files/VyrnAppFolders.h"
#include "cutting/transports/NetworkPrinter.h"
#include "cutting/transports/Ports.h"
#include "cutting/transports/Radio.h"
#include "tests/cutting/devices/Peer.h"
#include "tests/cutting/devices/Workshop.h"

using testing::ElementsAre;

namespace {

const CZR_VyrnDevicePort kCutter{PortKind::BluetoothLE, "00:11", "Cutter"};

// The fixture is itself the radio: its constructor puts it behind ZR_Radio(), so a scan or a
// connection made by the tested code ends up here, and each link writes to the one wire that the
// tests look at.
class Bluetooth : public testing::Test, public Workshop, public Radio {
 protected:
  struct RecordingLink : Link {
    RecordingLink(Wire& its, LinkEvents& theirs) : wire(its), events(theirs) {}
    void Send(std::string_view bytes) override {
      // The limit is compared before the bytes are added, so with 40 a write that begins at 39
      // still goes in whole and the next one loses the link.
      if (wire.bytes.size() >= wire.breaksAfter) return events.OnLost();
      wire.bytes += bytes;
      events.OnSent(wire.writes.emplace_back(bytes.size()));
      // The exchange leaves the answers empty, so a prepared answer arrives once, with the first
      // write after it was set.
      events.OnReceived(std::exchange(wire.answers, {}));
    }
    Wire& wire;
    LinkEvents& events;
  };

  Bluetooth() : Workshop(BrandNamed("madrel_tamber")) {
    ZR_Radio() = this;
    device->SetOpener({});
    settings.portKind = kCutter.kind;
    settings.ApplyConnection(kCutter);
    Add({Square(1, 1, 1)});
  }
  // The radio is a global pointer and would dangle after the test.
  ~Bluetooth() override { ZR_Radio() = nullptr; }

  PortProblem::Reason GetProblem() override { return problem; }
  std::shared_ptr<void> StartScan(PortKind kind, std::function<void(const CZR_VyrnDevicePort&)> found,
                                  std::function<void()> ended) override {
    // Of these four reports two are to be listed: one device has no name, and the cutter comes
    // twice. All calls happen before the return, so the handle can be null.
    for (const CZR_VyrnDevicePort& port : {kCutter, {kind, "00:22"}, {kind, "00:33", "Lamp"}, kCutter}) found(port);
    ended();
    return nullptr;
  }
  std::unique_ptr<Link> Connect(const CZR_VyrnDevicePort& port, LinkEvents& events) override {
    // The outcome is told before the link is returned, so the listener must bear a call while
    // Connect still runs.
    port.path == kCutter.path ? events.OnConnected(isUnconfirmed) : events.OnLost();
    return std::make_unique<RecordingLink>(wire, events);
  }

  PortProblem::Reason problem = PortProblem::None;
  bool isUnconfirmed = false;
};

}  // namespace

TEST_F(Bluetooth, AScanListsNamedDevicesOnceAndLeavesALinkAlone) {
  const OpenedPort opened = ZR_OpenPort(kCutter, {}, {}, watcher);
  const FoundPorts found = ZR_SearchPorts(PortKind::BluetoothLE, watcher);
  ASSERT_EQ(found.ports.size(), 2u);
  EXPECT_EQ(found.ports[1].name, "Lamp");
  // The 25 bytes come as one piece; a read of 10 leaves 15, which must be kept for the next read.
  wire.answers = std::string(25, 'a');
  EXPECT_EQ(opened.transport->Write("x", 0ms), 1u);
  char into[40];
  EXPECT_EQ(opened.transport->Read({into, 10}, 0ms), 10u);
  EXPECT_EQ(opened.transport->Read(into, 0ms), 15u);
}

// Both passes add to one list: 45 bytes with a chunk of 64 go as 20, 20 and 5 while unconfirmed,
// then as a single 45.
TEST_F(Bluetooth, WhatIsNotConfirmedGoesInSmallPackets) {
  for (const bool unconfirmed : {true, false}) {
    isUnconfirmed = unconfirmed;
    CZR_LogFile log;
    Output(ZR_OpenPort(kCutter, {}, {}, watcher), {.chunk = 64}, log).Send(std::string(45, 'x'));
  }
  EXPECT_THAT(wire.writes, ElementsAre(20, 20, 5, 45));
}

TEST_F(Bluetooth, AFileSetsThePaceUnlessItIsRubbish) {
  GetAppFolders().CreateFolders();
  const CZR_Path file = CZR_Path().SetInFolder("BLE.txt", GetAppFolders()[AppFolder::Data]);
  // The first number is the packet size, the second the pause. One bad number discards both:
  // "12;0;" gives 20 and 20, although 12 alone would do.
  for (const auto& [text, chunk, pause] :
       {std::tuple("12; 30;\n", 12u, 30), {"0;30;", 20u, 20}, {"12;0;", 20u, 20}, {"many;", 20u, 20}}) {
    ASSERT_TRUE(file.WriteWholeFile(text));
    wire.writes.clear(), pauses.clear();
    EXPECT_THAT(Cut(), testing::EndsWith("!PG;"));
    EXPECT_EQ(wire.writes.at(0), chunk) << text;
    EXPECT_NEAR(pauses.at(0), pause, 1) << text;
  }
  // The file outlives the fixture and would set the pace of later tests.
  file.DeleteFile();
}

TEST_F(Bluetooth, WhatGoesWrongIsTold) {
  const auto failure = [this] {
    return device->CutJob(Request(), watcher) ? PortProblem::None : device->GetPortProblem().reason;
  };
  wire.breaksAfter = 40;
  EXPECT_EQ(failure(), PortProblem::Broken);
  settings.ApplyConnection({PortKind::BluetoothLE, "00:44", "Gone"});
  EXPECT_EQ(failure(), PortProblem::NotFound);
  // The unknown path is still chosen, so the radio's own problem must win over a device that is
  // not found.
  problem = PortProblem::RadioOff;
  EXPECT_EQ(failure(), PortProblem::RadioOff);
  problem = PortProblem::NoAdapter;
  EXPECT_EQ(ZR_SearchPorts(PortKind::Bluetooth, watcher).problem, PortProblem::NoAdapter);
}

TEST(NetworkPrinter, IsFoundByItsNameAndGetsTheJob) {
  Workshop shop(BrandNamed("kovlisk"));
  shop.Add({Square(1, 1, 1)});
  const std::string expected = shop.Cut();
  Peer peer(PortKind::Tcp);
  // Only the second service leads to the peer. Its port number is what follows the first ten
  // characters of the peer's path, as many as "localhost:" has.
  const ServiceBrowser avahi = std::exchange(ZR_ServiceBrowser(), [&](const char*, const CZR_VyrnProgress&) {
    return std::vector<NetworkService>{{"Office", "localhost", 1},
                                       {"Lisk", "localhost", std::stol(peer.GetPort().path.substr(10))}};
  });
  const FoundPorts found = ZR_SearchPorts(PortKind::AirPrint, shop.watcher);
  ASSERT_EQ(found.ports.size(), 2u);
  shop.device->SetOpener({});
  shop.settings.portKind = PortKind::AirPrint;
  shop.settings.ApplyConnection(found.ports[1]);
  auto job = std::async(std::launch::async, [&] {
    return shop.device->CutJob({shop.document, shop.jobs}, shop.watcher);
  });
  // Asking for one byte more than expected lets a surplus byte show up.
  EXPECT_EQ(peer.Take(expected.size() + 1), expected);
  peer.Leave();
  EXPECT_TRUE(job.get());

  // The printer is already chosen, yet the job fails without a browser: the service is looked up
  // again for each job.
  ZR_ServiceBrowser() = [](const char*, const CZR_VyrnProgress&) { return std::nullopt; };
  EXPECT_FALSE(shop.device->CutJob({shop.document, shop.jobs}, shop.watcher));
  EXPECT_EQ(shop.device->GetPortProblem().reason, PortProblem::NoBrowser);
  ZR_ServiceBrowser() = avahi;
}
