#include "cutting/transports/Openers.h"

#include <libusb.h>

namespace {

constexpr std::size_t kLargestTransfer = 4096;

struct Pipes {
  int interface = 0, setting = 0;
  unsigned char out = 0, in = 0;  // 0: there is none
};

// Bulk pipes come before those for interrupts. The kernel takes bulk transfers for both.
Pipes PipesOf(const libusb_interface_descriptor& interface) {
  Pipes pipes{interface.bInterfaceNumber, interface.bAlternateSetting};
  for (const int type : {LIBUSB_TRANSFER_TYPE_BULK, LIBUSB_TRANSFER_TYPE_INTERRUPT}) {
    for (const libusb_endpoint_descriptor& end : std::span(interface.endpoint, interface.bNumEndpoints)) {
      unsigned char& pipe = end.bEndpointAddress & LIBUSB_ENDPOINT_IN ? pipes.in : pipes.out;
      if (!pipe && (end.bmAttributes & LIBUSB_TRANSFER_TYPE_MASK) == type) pipe = end.bEndpointAddress;
    }
  }
  return pipes;
}

// The pipes of the first interface that takes bytes and is no disk.
std::optional<Pipes> FindPipes(libusb_device* device) {
  libusb_config_descriptor* found = nullptr;
  if (libusb_get_active_config_descriptor(device, &found) != 0) return std::nullopt;
  const std::unique_ptr<libusb_config_descriptor, void (*)(libusb_config_descriptor*)> config(
      found, libusb_free_config_descriptor);
  for (const libusb_interface& interface : std::span(config->interface, config->bNumInterfaces)) {
    for (const auto& setting : std::span(interface.altsetting, std::size_t(interface.num_altsetting))) {
      const Pipes pipes = PipesOf(setting);
      if (pipes.out && setting.bInterfaceClass != LIBUSB_CLASS_MASS_STORAGE) return pipes;
    }
  }
  return std::nullopt;
}

// The socket's name as the kernel has it: "1-2.3".
std::string NameSocket(libusb_device* device) {
  std::uint8_t ports[7];
  const int count = libusb_get_port_numbers(device, ports, int(std::size(ports)));
  std::string name = std::to_string(libusb_get_bus_number(device));
  for (int i = 0; i < count; ++i) name += (i == 0 ? "-" : ".") + std::to_string(ports[i]);
  return name;
}

class UsbTransport : public Transport {
 public:
  UsbTransport() = default;
  UsbTransport(const UsbTransport&) = delete;
  UsbTransport& operator=(const UsbTransport&) = delete;
  ~UsbTransport() override {
    if (m_isClaimed) libusb_release_interface(m_handle, m_pipes.interface);
    if (m_handle) libusb_close(m_handle);
    if (m_context) libusb_exit(m_context);
  }

  int Open(UsbId id, std::string_view socket);  // libusb's errors
  Medium GetMedium() const override { return Medium::Usb; }
  std::optional<std::size_t> Write(std::string_view bytes, std::chrono::milliseconds wait) override {
    return Transfer(m_pipes.out, {const_cast<char*>(bytes.data()), bytes.size()}, wait);
  }
  std::optional<std::size_t> Read(std::span<char> into, std::chrono::milliseconds wait) override;

 private:
  int Claim(libusb_device* device);
  std::optional<std::size_t> Transfer(unsigned char pipe, std::span<char> bytes, std::chrono::milliseconds wait);

  libusb_context* m_context = nullptr;
  libusb_device_handle* m_handle = nullptr;
  Pipes m_pipes;
  bool m_isClaimed = false;
  std::string m_received;  // a packet must be taken whole, however little is asked for
};

int UsbTransport::Open(UsbId id, std::string_view socket) {
  if (const int error = libusb_init(&m_context)) return error;
  libusb_device** devices = nullptr;
  const ssize_t count = libusb_get_device_list(m_context, &devices);
  if (count < 0) return int(count);
  const std::span all(devices, std::size_t(count));
  const auto found = std::ranges::find_if(all, [&](libusb_device* device) {
    libusb_device_descriptor is{};
    return libusb_get_device_descriptor(device, &is) == 0 && UsbId{is.idVendor, is.idProduct} == id &&
           NameSocket(device) == socket;
  });
  const int error = found == all.end() ? LIBUSB_ERROR_NOT_FOUND : Claim(*found);
  libusb_free_device_list(devices, true);
  return error;
}

int UsbTransport::Claim(libusb_device* device) {
  const std::optional<Pipes> pipes = FindPipes(device);
  if (!pipes) return LIBUSB_ERROR_NOT_FOUND;
  m_pipes = *pipes;
  if (const int error = libusb_open(device, &m_handle)) return error;
  libusb_set_auto_detach_kernel_driver(m_handle, true);
  if (const int error = libusb_claim_interface(m_handle, m_pipes.interface)) return error;
  m_isClaimed = true;
  return m_pipes.setting == 0 ? 0 : libusb_set_interface_alt_setting(m_handle, m_pipes.interface, m_pipes.setting);
}

std::optional<std::size_t> UsbTransport::Read(std::span<char> into, std::chrono::milliseconds wait) {
  if (m_received.empty()) {
    char packets[1024];
    const auto count = m_pipes.in ? Transfer(m_pipes.in, packets, wait) : std::nullopt;
    if (!count) return std::nullopt;
    m_received.assign(packets, *count);
  }
  const std::size_t count = m_received.copy(into.data(), into.size());
  m_received.erase(0, count);
  return count;
}

// A cutter whose buffer is full takes a part, or nothing, until the time is up.
std::optional<std::size_t> UsbTransport::Transfer(unsigned char pipe, std::span<char> bytes,
                                                  std::chrono::milliseconds wait) {
  int count = 0;
  const int error = libusb_bulk_transfer(m_handle, pipe, reinterpret_cast<unsigned char*>(bytes.data()),
                                         int(std::min(bytes.size(), kLargestTransfer)), &count,
                                         unsigned(std::max(wait.count(), 1L)));  // 0 would be for ever
  if (error != 0 && error != LIBUSB_ERROR_TIMEOUT && error != LIBUSB_ERROR_INTERRUPTED) return std::nullopt;
  return std::size_t(count);
}

}  // namespace

OpenedPort ZR_OpenUsbDevice(UsbId id, std::string_view socket, const CZR_String& label) {
  auto transport = std::make_unique<UsbTransport>();
  const int error = transport->Open(id, socket);
  if (error == 0) return {std::move(transport), label};
  if (error == LIBUSB_ERROR_ACCESS) return {.problem = {.reason = PortProblem::NoPermission, .port = label, .usb = id}};
  return OpenedPort::Failed(error == LIBUSB_ERROR_BUSY ? PortProblem::Busy : PortProblem::NotFound, label);
}
