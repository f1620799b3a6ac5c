// Jobs over real descriptors: a socket, a pseudo-terminal, and a program that stands for the print system.
#include <sys/resource.h>
#include <sys/stat.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <future>
#include <thread>

#include "core/threads/LineWatcher.h"
#include "core/threads/MainQueue.h"
#include "cutting/transports/Attached.h"
#include "cutting/transports/Ports.h"
#include "tests/cutting/devices/Peer.h"
#include "tests/cutting/devices/Workshop.h"

using namespace std::chrono_literals;

namespace {

// Its job is more than any buffer on the way holds.
class Wires : public testing::Test, public Workshop {
 protected:
  // The sixty sizes run from 0.5 to 3.45. The job is recorded before the opener is taken away;
  // from then on jobs go to the port in the settings.
  Wires() : Workshop(BrandNamed("kov")) {
    for (int i = 0; i < 60; ++i) AddCircle({6, 6}, 0.5 + i * 0.05);
    expected = Cut();
    device->SetOpener({});
  }
  void Choose(const CZR_VyrnDevicePort& port) {
    settings.portKind = port.kind;
    settings.ApplyConnection(port);
  }
  // The settings are changed before the thread starts, so the two never touch them at once. The
  // future comes from std::async and waits for the job when destroyed, so a test must read, leave
  // or cancel, or it hangs.
  std::future<bool> Start(const CZR_VyrnDevicePort& port) {
    Choose(port);
    return std::async(std::launch::async, [this] { return device->CutJob({document, jobs}, watcher); });
  }
  void ExpectProblem(PortProblem::Reason reason, const CZR_String& port) {
    EXPECT_NE(device->GetError(), DeviceError::None);
    EXPECT_EQ(device->GetPortProblem().reason, reason);
    EXPECT_EQ(device->GetPortProblem().port, port);
  }

  std::string expected;
};

// One object serves as both watchers, so a job that is given it can also report a held line. The
// flag is atomic because the job's thread may set it while the test reads it, and mutable because
// SetHeld is const.
struct HeldWatcher : Watcher, LineWatcher {
  mutable std::atomic<bool> isHeld = false;
  void SetHeld(bool held) const override { isHeld = held; }
};

}  // namespace

TEST_F(Wires, APeerThatHoldsTheLineGetsTheLastByte) {
  for (const PortKind kind : {PortKind::Serial, PortKind::Tcp}) {
    Peer peer(kind);
    std::future<bool> job = Start(peer.GetPort());
    std::string got = peer.Take(100);
    if (kind == PortKind::Serial) {
      // This is XOFF, which stops a serial sender. What was already on its way still arrives,
      // hence the short read that follows; it must end before the whole job is through.
      peer.Say('\x13');
      got += peer.Take(expected.size(), 200ms);
      EXPECT_LT(got.size(), expected.size());
    }
    // The job may not report success while part of it is still unread.
    EXPECT_EQ(job.wait_for(150ms), std::future_status::timeout);
    peer.Say('\x11');  // on a socket: a word that nobody reads
    got += peer.Take(expected.size() - got.size());
    // A surplus byte would be added here and spoil the comparison below. The peer must leave
    // before the result is awaited.
    if (kind == PortKind::Tcp) got += peer.Take(1), peer.Leave();
    EXPECT_TRUE(job.get());
    EXPECT_TRUE(got == expected) << got.size() << " of " << expected.size();
  }
}

// Two machines at bridges of one make, found in another order after a start: what was chosen once stays so.
TEST_F(Wires, OfTwoCuttersOnlyTheOneThatWasChosenCuts) {
  namespace fs = std::filesystem;
  const fs::path root = CZR_Path().SetInTemporaryFolder("bridges").GetPath().c_str();
  // From here on devices are looked up in a made-up tree, until the old root is put back at the
  // end.
  const CZR_Path system = std::exchange(ZR_SystemRoot(), CZR_Path(root.native()));
  Peer machines[] = {Peer(PortKind::Serial), Peer(PortKind::Serial)};
  // The position in the list is the machine, the number its node: {1, 0} puts the first machine at
  // ttyUSB1 and the second at ttyUSB0. The serial numbers No0 and No1 stay with their machines.
  const auto plugIn = [&](std::initializer_list<int> nodes) {
    fs::remove_all(root);
    fs::create_directories(root / "dev");
    for (int machine = 0; const int node : nodes) {
      const std::string name = ZR_FormatText("ttyUSB%d", node), serial = ZR_FormatText("No%d", machine);
      const fs::path bridge = root / "sys/devices" / serial, entry = root / "sys/class/tty" / name;
      // Both bridges get the same vendor and product, so only the serial number tells them apart.
      const UsbId id = cutter.ListUsbIds().front();
      fs::create_directories(bridge / "port");
      fs::create_directories(entry);
      for (const auto& [file, text] : {std::pair("idVendor", ZR_FormatText("%04x", id.vendor)),
                                       {"idProduct", ZR_FormatText("%04x", id.product)},
                                       {"serial", serial}})
        std::ofstream(bridge / file) << text;
      // The link leads to the port folder, while the identity files lie one level above it, so the
      // search has to climb.
      fs::create_directory_symlink(bridge / "port", entry / "device");
      fs::create_symlink(machines[machine++].GetPort().path.c_str(), root / "dev" / name);
    }
  };
  int asked = 0;
  std::optional<CZR_VyrnDevicePort> answer;
  ZR_PortQuestion() = [&](const std::vector<CZR_VyrnDevicePort>& ports) {
    // Every question is counted. An empty answer means cancel; one that is set only says yes, and
    // the second port is taken whatever it holds.
    return ++asked, answer ? ports.at(1) : answer;
  };
  const auto cut = [&] {
    std::atomic<bool> isOver = false;
    const auto listen = [&isOver](Peer& machine) {
      std::string got;
      while (!isOver) got += machine.Take(SIZE_MAX, 20ms);
      // A last read fetches what came between the previous one and the end of the job.
      return got + machine.Take(SIZE_MAX, 20ms);
    };
    auto first = std::async(std::launch::async, listen, std::ref(machines[0]));
    auto second = std::async(std::launch::async, listen, std::ref(machines[1]));
    auto job = std::async(std::launch::async, [&] {
      const bool isSent = device->CutJob({document, jobs}, watcher);
      // The end is posted as a task, so this thread, which serves the main queue meanwhile, sees
      // it there.
      ZR_PostToMain([&isOver] { isOver = true; });
      return isSent;
    });
    ZR_RunMainUntil([&isOver] { return isOver.load(); });
    return std::tuple(job.get(), first.get() == expected, second.get() == expected);
  };
  Choose({PortKind::Usb});
  plugIn({0, 1});
  EXPECT_EQ(cut(), std::tuple(false, false, false)) << "cancelled";
  answer = CZR_VyrnDevicePort();
  EXPECT_EQ(cut(), std::tuple(true, false, true));
  // The nodes are swapped, yet the second machine still gets the job: the choice holds to the
  // machine and not to its node name.
  plugIn({1, 0});
  EXPECT_EQ(cut(), std::tuple(true, false, true));
  // The other machine now has the very node at which the chosen one was last found, and still must
  // not cut.
  plugIn({0});
  EXPECT_EQ(cut(), std::tuple(false, false, false)) << "only the other one is there";
  // One question was cancelled and one answered; the two later jobs asked nothing.
  EXPECT_EQ(asked, 2);
  ZR_PortQuestion() = {};
  ZR_SystemRoot() = system;
}

TEST_F(Wires, TheUserLearnsThatTheLineIsHeldAndTheJobGoesOn) {
  // A shorter limit on silence brings the report of a held line soon enough for a test.
  const auto usual = std::exchange(ZR_LongestSilence(), 300ms);
  Peer peer(PortKind::Serial);
  Choose(peer.GetPort());
  HeldWatcher window;
  std::future<bool> job = std::async(std::launch::async, [&] { return device->CutJob({document, jobs}, window); });
  std::string got = peer.Take(100);
  EXPECT_FALSE(window.isHeld);
  peer.Say('\x13');
  got += peer.Take(expected.size(), 200ms);
  // The wait is at most 1000 times 10 ms, so a report that never comes fails the test after about
  // ten seconds instead of hanging it.
  for (int i = 0; i < 1000 && !window.isHeld; ++i) std::this_thread::sleep_for(10ms);
  EXPECT_TRUE(window.isHeld);
  peer.Say('\x11');
  got += peer.Take(expected.size() - got.size());
  EXPECT_TRUE(job.get());
  EXPECT_FALSE(window.isHeld);
  EXPECT_TRUE(got == expected);
  ZR_LongestSilence() = usual;
}

TEST_F(Wires, CancelFreesAJobThatStallsAndTheNextOneWorks) {
  for (const PortKind kind : {PortKind::Serial, PortKind::Tcp}) {
    Peer peer(kind);
    std::future<bool> job = Start(peer.GetPort());
    peer.Take(100);
    // A socket stalls by itself once nobody reads; the serial line is stopped by XOFF. No XON
    // follows, so the next job must get through without one.
    if (kind == PortKind::Serial) peer.Say('\x13');
    EXPECT_EQ(job.wait_for(150ms), std::future_status::timeout);
    watcher.isCancelled = true;
    EXPECT_FALSE(job.get());
    // It begins the next job with whatever half a command it has, unless it has got the end of that.
    EXPECT_EQ(device->GetError(), kind == PortKind::Serial ? DeviceError::Cancelled : DeviceError::CancelledWithin);
    EXPECT_LT(watcher.done, watcher.of);  // it was not far ahead of the cutter

    watcher.isCancelled = false;
    // The rest of the job would be exactly this many bytes, so fewer show that its tail was never
    // sent.
    EXPECT_LT(peer.Take(expected.size(), 100ms).size(), expected.size() - 100);
    if (kind == PortKind::Tcp) peer.Leave();
    job = Start(peer.GetPort());
    EXPECT_TRUE(peer.Take(expected.size()) == expected);
    if (kind == PortKind::Tcp) peer.Take(1), peer.Leave();
    EXPECT_TRUE(job.get());
  }
}

TEST_F(Wires, AfterCancelASlowCutterStillHearsThatItsToolIsLifted) {
  for (const PortKind kind : {PortKind::Serial, PortKind::Tcp}) {
    Peer peer(kind);
    std::future<bool> job = Start(peer.GetPort());
    std::string got = peer.Take(2000);
    EXPECT_EQ(job.wait_for(150ms), std::future_status::timeout);
    watcher.isCancelled = true;
    const auto start = std::chrono::steady_clock::now();
    // The peer reads again only after the cancel, so the job has to wait a little for room to send
    // the lift.
    got += peer.Take(SIZE_MAX, 700ms);
    if (kind == PortKind::Tcp) peer.Leave();
    EXPECT_FALSE(job.get());
    EXPECT_LT(std::chrono::steady_clock::now() - start, 2s);
    watcher.isCancelled = false;
    const std::size_t lift = got.rfind("PU"), last = got.rfind("PD");
    // The lift must name the place where the tool already is: in "PD10,20;PU10,20;" both sides of
    // the comparison are "10,20;". Anything else would move the tool.
    EXPECT_EQ(got.substr(lift + 2), got.substr(last + 2, lift - last - 2));
    // All that precedes the lift must be an unbroken beginning of the job, with no bytes lost or
    // repeated.
    EXPECT_TRUE(expected.starts_with(got.substr(0, lift))) << got.substr(lift - 40);
  }
}

TEST_F(Wires, APeerThatLeavesIsAnError) {
  for (const auto& [kind, count] : {std::pair(PortKind::Serial, 100ul), {PortKind::Tcp, 100ul}}) {
    Peer peer(kind);
    std::future<bool> job = Start(peer.GetPort());
    peer.Take(count);
    peer.Leave();
    EXPECT_FALSE(job.get());
    ExpectProblem(PortProblem::Broken, peer.GetPort().path);
  }
}

TEST_F(Wires, PortsThatAreMissingOrTakenAreNamed) {
  // The temporary peer is gone at the end of this line, so the path leads to a socket where it no
  // longer listens.
  const CZR_VyrnDevicePort closed = Peer(PortKind::Tcp).GetPort();
  // An ordinary file can be opened but is no serial line, and counts as not found.
  const CZR_Path letter = CZR_Path().SetInTemporaryFolder("letter.txt");
  letter.WriteWholeFile("Dear");
  for (const CZR_VyrnDevicePort& port : {closed,
                                         {PortKind::Serial, "/dev/ttyNone"},
                                         {PortKind::Serial, letter.GetPath()},
                                         {PortKind::Parallel, "/dev/lp0"}}) {
    EXPECT_FALSE(Start(port).get());
    ExpectProblem(PortProblem::NotFound, port.path);
  }
  const Peer peer(PortKind::Serial);
  Choose(peer.GetPort());
  // The second device keeps the port open until the end of the test, so the job meets a port that
  // is taken within the same process.
  const auto other = ZR_CreateDevice(cutter);
  ASSERT_TRUE(other->Connect(nullptr));
  EXPECT_FALSE(Start(peer.GetPort()).get());
  ExpectProblem(PortProblem::Busy, peer.GetPort().path);
}

TEST_F(Wires, AQueueGetsTheJobRawAndMayRefuseIt) {
  const CZR_Path lp = CZR_Path().SetInTemporaryFolder("lp"), got = CZR_Path().SetInTemporaryFolder("lp.got");
  lp.WriteWholeFile(
      "#!/bin/sh\n[ \"$2 $3 $4\" = 'A; b -o raw' ] || exit 1\nfor last; do :; done\ncp \"$last\" \"$0.got\"\n");
  chmod(lp.GetPath().c_str(), 0700);
  // The text is copied because setenv may invalidate what getenv returned.
  const std::string path = std::getenv("PATH");
  setenv("PATH", (lp.GetFolder().GetPath() + ":" + path).c_str(), true);
  EXPECT_FALSE(Start({.kind = PortKind::Printer, .name = "Gone"}).get());
  ExpectProblem(PortProblem::Refused, "Gone");
  EXPECT_TRUE(Start({.kind = PortKind::Printer, .name = "A; b"}).get());
  EXPECT_TRUE(ZR_AsText(got.ReadWholeFile().value()) == expected);

  // Where none is chosen the user says which, though there is only one: it may be the office's.
  const CZR_Path list = CZR_Path().SetInTemporaryFolder("lpstat");
  list.WriteWholeFile("#!/bin/sh\necho 'A; b'\n");
  chmod(list.GetPath().c_str(), 0700);
  std::vector<std::string> asked;
  const PortQuestion question = std::exchange(ZR_PortQuestion(), [&asked](const auto& ports) {
    for (const CZR_VyrnDevicePort& port : ports) asked.push_back(port.GetLabel());
    return std::optional(ports[0]);
  });
  Choose({.kind = PortKind::Printer});
  // Each pass makes a new device, and still only the first one asks: the answer has to outlive the
  // device that asked.
  for (int time = 0; time < 2; ++time) EXPECT_TRUE(ZR_CreateDevice(cutter)->Connect(nullptr));
  EXPECT_EQ(asked, std::vector<std::string>{"A; b"});
  ZR_PortQuestion() = question;
  setenv("PATH", path.c_str(), true);
}

TEST_F(Wires, AFullDiskLeavesTheOldFile) {
  const CZR_Path folder = CZR_Path().SetInTemporaryFolder("full"), file = CZR_Path().SetInFolder("cut.plt", folder);
  ASSERT_TRUE(folder.CreateFolder() && file.WriteWholeFile("old"));
  rlimit room{};
  getrlimit(RLIMIT_FSIZE, &room);
  // Only the soft limit is lowered; with the hard one kept, the old limit can be set again.
  const rlimit little{10000, room.rlim_max};
  // By default this signal ends the process; ignored, it lets the write beyond 10000 bytes fail
  // with an error.
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &little);
  const bool isSaved = device->CutJob({document, jobs, 0, file}, watcher);
  // The limit holds for the whole process, so it is lifted before the checks, which may write
  // output of their own.
  setrlimit(RLIMIT_FSIZE, &room);
  std::signal(SIGXFSZ, handler);
  EXPECT_FALSE(isSaved);
  ExpectProblem(PortProblem::Unwritable, file.GetPath());
  EXPECT_EQ(ZR_AsText(file.ReadWholeFile().value()), "old");
  // The old file must be the only one left, with no partly written one beside it.
  EXPECT_THAT(folder.GetChildPaths(), testing::SizeIs(1));
}
