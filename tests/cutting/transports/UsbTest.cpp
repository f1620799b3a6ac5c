// Cutters on the USB: the kernel's folders are made up, and this file stands for libusb.
#include <gmock/gmock.h>
#include <libusb.h>

#include <filesystem>
#include <fstream>

#include "cutting/transports/Attached.h"
#include "cutting/transports/Ports.h"
#include "tests/cutting/StandIns.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace {

constexpr UsbId kCutter{0x0F0B, 0x8002}, kBridge{0x0403, 0x6001}, kMouse{0x046D, 0xC077};

struct {
  int openError, claimError, transferError;
  int contexts, handles, claimed;  // claimed: the interface, from 1
  bool detaches;
  std::string bytes;
} g_usb;

libusb_device* g_devices[] = {reinterpret_cast<libusb_device*>(const_cast<UsbId*>(&kMouse)),
                              reinterpret_cast<libusb_device*>(const_cast<UsbId*>(&kCutter))};

class Usb : public testing::Test {
 protected:
  Usb() {
    g_usb = {};
    fs::remove_all(root);
    ZR_SystemRoot() = CZR_Path(root.native());
    Plug("1-1", kCutter, "Calder", "usbmisc", "lp0");
    Plug("1-2", kBridge, "Bridge", "tty", "ttyUSB0");
    Plug("1-3", kMouse, "Mouse");
    for (const auto& [name, type] : {std::pair("ttyS0", "4"), {"ttyS1", "0"}}) {
      fs::create_directories(root / "sys/class/tty" / name / "device");
      std::ofstream(root / "sys/class/tty" / name / "type") << type << "\n";
    }
    fs::create_directories(root / "sys/class/tty/tty1");
  }
  ~Usb() override {
    ZR_SystemRoot() = CZR_Path("/");
    EXPECT_EQ(g_usb.contexts + g_usb.handles + g_usb.claimed, 0);
  }

  void Plug(const char* place, UsbId id, const char* name, const char* nodeClass = nullptr, const char* node = nullptr,
            const char* serial = "") {
    const fs::path device = root / "sys/bus/usb/devices" / place;
    fs::create_directories(device / "interface");
    std::ofstream(device / "idVendor") << ZR_FormatText("%04x\n", id.vendor);
    std::ofstream(device / "idProduct") << ZR_FormatText("%04x\n", id.product);
    std::ofstream(device / "product") << name << "\n";
    std::ofstream(device / "serial") << serial << "\n";
    if (!node) return;
    fs::create_directories(root / "sys/class" / nodeClass / node);
    fs::create_directory_symlink(device / "interface", root / "sys/class" / nodeClass / node / "device");
  }
  // All bridges anew, as after a start: the socket, the serial number, the node.
  void PlugBridges(const std::vector<std::array<const char*, 3>>& bridges) {
    fs::remove_all(root / "sys/bus/usb/devices");
    fs::remove_all(root / "sys/class");
    for (const auto& [socket, serial, node] : bridges) Plug(socket, kBridge, "Bridge", "tty", node, serial);
  }
  CZR_VyrnDevicePort Port(const char* node, const char* name) {
    return {PortKind::Serial, (root / "dev" / node).native(), name};
  }
  std::vector<std::string> Meant(const CZR_VyrnDevicePort& port) {
    std::vector<std::string> labels;
    for (const CZR_VyrnDevicePort& each : ZR_FindMeantPorts(port, {&kBridge, 1}))
      labels.push_back(Shorten(each.GetLabel()));
    return labels;
  }
  std::string Shorten(CZR_String label) { return label.ReplaceAll(root.native(), ""), label; }
  void MakeNode(const char* path) {
    fs::create_directories((root / path).parent_path());
    fs::create_symlink("/dev/null", root / path);
  }
  std::vector<std::string> Labels(PortKind kind) {
    std::vector<std::string> labels;
    for (const CZR_VyrnDevicePort& port : ZR_ListPorts(kind, {&kCutter, 1})) labels.push_back(Shorten(port.GetLabel()));
    return labels;
  }
  OpenedPort Open(const CZR_String& chosen = {}) {
    return ZR_OpenPort({PortKind::Usb, chosen}, {}, {&kCutter, 1}, Watcher());
  }

  const fs::path root = CZR_Path().SetInTemporaryFolder("root").GetPath().c_str();
};

}  // namespace

int libusb_init(libusb_context** context) {
  return *context = reinterpret_cast<libusb_context*>(&g_usb), ++g_usb.contexts, 0;
}
void libusb_exit(libusb_context*) { --g_usb.contexts; }
ssize_t libusb_get_device_list(libusb_context*, libusb_device*** list) {
  return *list = g_devices, std::size(g_devices);
}
std::uint8_t libusb_get_bus_number(libusb_device*) { return 1; }
int libusb_get_port_numbers(libusb_device* device, std::uint8_t* ports, int) {
  return *ports = device == g_devices[0] ? 3 : 1, 1;
}
void libusb_free_device_list(libusb_device**, int) {}
int libusb_get_device_descriptor(libusb_device* device, libusb_device_descriptor* is) {
  is->idVendor = reinterpret_cast<UsbId*>(device)->vendor;
  is->idProduct = reinterpret_cast<UsbId*>(device)->product;
  return 0;
}

// A disk, then a printer.
int libusb_get_active_config_descriptor(libusb_device*, libusb_config_descriptor** config) {
  static libusb_endpoint_descriptor ends[3];
  static libusb_interface_descriptor settings[2];
  static const libusb_interface interfaces[] = {{&settings[0], 1}, {&settings[1], 1}};
  static libusb_config_descriptor all;
  for (int i = 0; i < 3; ++i)
    ends[i].bEndpointAddress = std::array<std::uint8_t, 3>{0x01, 0x82, 0x03}[i],
    ends[i].bmAttributes = LIBUSB_TRANSFER_TYPE_BULK;
  for (std::uint8_t i = 0; i < 2; ++i) {
    settings[i].bInterfaceNumber = i;
    settings[i].bInterfaceClass = i ? LIBUSB_CLASS_PRINTER : LIBUSB_CLASS_MASS_STORAGE;
    settings[i].endpoint = ends + i;
    settings[i].bNumEndpoints = i + 1;
  }
  all.interface = interfaces;
  all.bNumInterfaces = 2;
  return *config = &all, 0;
}
void libusb_free_config_descriptor(libusb_config_descriptor*) {}
int libusb_open(libusb_device* device, libusb_device_handle** handle) {
  if (g_usb.openError) return g_usb.openError;
  return *handle = reinterpret_cast<libusb_device_handle*>(device), ++g_usb.handles, 0;
}
void libusb_close(libusb_device_handle*) { --g_usb.handles; }
int libusb_set_auto_detach_kernel_driver(libusb_device_handle*, int on) { return g_usb.detaches = on, 0; }
int libusb_claim_interface(libusb_device_handle*, int interface) {
  if (g_usb.claimError || !g_usb.detaches) return LIBUSB_ERROR_BUSY;
  return g_usb.claimed = interface + 1, 0;
}
int libusb_release_interface(libusb_device_handle*, int) { return g_usb.claimed = 0; }

// It takes four bytes in time, and answers with one packet.
int libusb_bulk_transfer(libusb_device_handle*, unsigned char end, unsigned char* data, int length, int* count,
                         unsigned) {
  if (g_usb.transferError) return g_usb.transferError;
  if (end == 0x82) return length < 64 ? LIBUSB_ERROR_OVERFLOW : (*count = 3, std::memcpy(data, "OK;", 3), 0);
  EXPECT_EQ(end, 0x03);
  g_usb.bytes.append(reinterpret_cast<char*>(data), std::size_t(*count = std::min(length, 4)));
  return *count < length ? LIBUSB_ERROR_TIMEOUT : 0;
}

TEST_F(Usb, ListsTheNodesAndTheBrandsDevices) {
  using testing::ElementsAre;
  EXPECT_THAT(Labels(PortKind::Usb),
              ElementsAre("/dev/ttyUSB0 (Bridge, USB 1-2)", "usb:0f0b:8002 (Calder)", "/dev/usb/lp0 (Calder)"));
  EXPECT_THAT(Labels(PortKind::Serial), ElementsAre("/dev/ttyS0", "/dev/ttyUSB0 (Bridge, USB 1-2)"));
  EXPECT_THAT(Labels(PortKind::UsbReal), ElementsAre("usb:046d:c077 (Mouse)", "usb:0f0b:8002 (Calder)"));
}

TEST_F(Usb, ACutterIsFoundByItsIdAndTakesWhatItHasRoomFor) {
  const OpenedPort port = Open();
  ASSERT_TRUE(port.transport);
  EXPECT_EQ(g_usb.claimed, 2);
  EXPECT_EQ(port.transport->Write("IN;PA;", 10ms), 4u);
  EXPECT_EQ(g_usb.bytes, "IN;P");
  char answer[3];
  EXPECT_EQ(port.transport->Read({answer, 2}, 10ms), 2u);
  EXPECT_EQ(port.transport->Read({answer + 2, 1}, 10ms), 1u);
  EXPECT_EQ(std::string(answer, 3), "OK;");
  g_usb.transferError = LIBUSB_ERROR_NO_DEVICE;
  EXPECT_EQ(port.transport->Write("A;", 10ms), std::nullopt);
}

TEST_F(Usb, NoOtherCutterGetsAJobUnasked) {
  for (const CZR_String gone : {"/dev/ttyGone", "usb:0f0b:8003"})
    EXPECT_EQ(Open(gone).problem.reason, PortProblem::NotFound) << gone;
}

// Most cheap cutters have the same bridge, and a start may number them the other way round.
TEST_F(Usb, ABridgeIsFoundAgainWhateverItsNodeAndNoOtherTakesItsPlace) {
  using testing::ElementsAre;
  PlugBridges({{"1-1", "A1", "ttyUSB0"}, {"1-2", "B2", "ttyUSB1"}});
  EXPECT_THAT(Meant({PortKind::Usb}), ElementsAre("/dev/ttyUSB0 (Bridge A1)", "/dev/ttyUSB1 (Bridge B2)"));
  EXPECT_THAT(Meant(Port("ttyUSB1", "Bridge")), ElementsAre("/dev/ttyUSB1 (Bridge B2)"));  // chosen long ago
  EXPECT_THAT(Meant(Port("ttyUSB1", "")), ElementsAre("/dev/ttyUSB1 (Bridge B2)"));        // typed
  PlugBridges({{"1-1", "B2", "ttyUSB0"}, {"1-2", "A1", "ttyUSB1"}});
  EXPECT_THAT(Meant(Port("ttyUSB1", "Bridge B2")), ElementsAre("/dev/ttyUSB0 (Bridge B2)"));
  PlugBridges({{"1-2", "A1", "ttyUSB1"}});
  EXPECT_THAT(Meant(Port("ttyUSB1", "Bridge B2")), ElementsAre());
  EXPECT_THAT(Meant({PortKind::Usb}), ElementsAre("/dev/ttyUSB1 (Bridge A1)"));

  // Without a number of their own they go by the socket; one that was the only one then may now be either.
  PlugBridges({{"1-1", "0001", "ttyUSB1"}, {"1-2", "0001", "ttyUSB0"}, {"1-3", "", "ttyUSB2"}});
  EXPECT_THAT(Meant(Port("ttyUSB0", "Bridge, USB 1-1")), ElementsAre("/dev/ttyUSB1 (Bridge, USB 1-1)"));
  EXPECT_THAT(Meant(Port("ttyUSB0", "Bridge, USB 1-3")), ElementsAre("/dev/ttyUSB2 (Bridge, USB 1-3)"));
  EXPECT_THAT(Meant(Port("ttyUSB0", "Bridge 0001")),
              ElementsAre("/dev/ttyUSB0 (Bridge, USB 1-2)", "/dev/ttyUSB1 (Bridge, USB 1-1)"));
}

TEST_F(Usb, TheChosenPortComesFirstAndForbiddenIsNotMissing) {
  g_usb.claimError = LIBUSB_ERROR_BUSY;
  EXPECT_EQ(Open().problem.reason, PortProblem::Busy);
  g_usb.openError = LIBUSB_ERROR_ACCESS;
  const PortProblem problem = Open().problem;
  EXPECT_EQ(problem.reason, PortProblem::NoPermission);
  EXPECT_EQ(ZR_MakeUdevRule(problem.usb), R"(ATTRS{idVendor}=="0f0b", ATTRS{idProduct}=="8002", TAG+="uaccess")");

  MakeNode("dev/usb/lp0");
  const CZR_String node = (root / "dev/usb/lp0").native();
  EXPECT_EQ(Open().label, node);
  EXPECT_EQ(Open("usb:0f0b:8002").problem.reason, PortProblem::NoPermission);
  g_usb.openError = g_usb.claimError = 0;
  EXPECT_EQ(Open(node).label, node);
  EXPECT_EQ(Open().label, "Calder");
}
