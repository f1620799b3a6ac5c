#include "cutting/transports/Openers.h"

#include <asm/termbits.h>  // not <termios.h>, which has no 14400 or 28800 baud
#include <sys/ioctl.h>

#include "cutting/transports/DescriptorTransport.h"

namespace {

class SerialTransport : public DescriptorTransport {
 public:
  SerialTransport(int descriptor, const LineSettings& line)
      : DescriptorTransport(descriptor, Medium::Serial), m_line(line) {}
  ~SerialTransport() override {
    if (!m_isFinished) ioctl(m_descriptor, TCFLSH, TCOFLUSH);  // else closing would wait until the cutter has taken all
  }

  PortProblem::Reason SetUp();
  std::optional<std::size_t> Write(std::string_view bytes, std::chrono::milliseconds wait) override;
  std::size_t TakeBack() override;

 private:
  bool IsDataSetReady() const;

  LineSettings m_line;
};

PortProblem::Reason SerialTransport::SetUp() {
  termios2 mode{};
  if (ioctl(m_descriptor, TCGETS2, &mode) != 0) return PortProblem::NotFound;
  mode.c_iflag = m_line.flow & LineSettings::XonXoff ? IXON : 0;
  mode.c_oflag = mode.c_lflag = 0;
  // CLOCAL: no carrier is needed; BOTHER: the speed is given as a number, not as one of the usual ones.
  mode.c_cflag = CREAD | CLOCAL | BOTHER | (m_line.dataBits == 7 ? CS7 : CS8);
  if (m_line.parity != LineSettings::NoParity) mode.c_cflag |= PARENB;
  if (m_line.parity == LineSettings::Odd) mode.c_cflag |= PARODD;
  if (m_line.stopBits != LineSettings::One) mode.c_cflag |= CSTOPB;
  if (m_line.flow & LineSettings::RtsCts) mode.c_cflag |= CRTSCTS;
  mode.c_ispeed = mode.c_ospeed = speed_t(m_line.baud);
  mode.c_cc[VSTART] = cc_t(m_line.xon);
  mode.c_cc[VSTOP] = cc_t(m_line.xoff);
  mode.c_cc[VMIN] = 1;
  mode.c_cc[VTIME] = 0;
  if (m_line.baud <= 0 || ioctl(m_descriptor, TCSETS2, &mode) != 0) return PortProblem::NoSuchSpeed;

  const int raised = TIOCM_RTS | TIOCM_DTR;
  ioctl(m_descriptor, TIOCMBIS, &raised);  // lines without them report an error, which does no harm
  ioctl(m_descriptor, TCFLSH, TCIFLUSH);
  ioctl(m_descriptor, TCXONC, TCOOFF);  // off and on again: an XOFF that ended an earlier job is forgotten
  ioctl(m_descriptor, TCXONC, TCOON);
  return PortProblem::None;
}

bool SerialTransport::IsDataSetReady() const {
  int lines = 0;
  return ioctl(m_descriptor, TIOCMGET, &lines) != 0 || (lines & TIOCM_DSR);
}

// The kernel knows no DTR/DSR flow control: a few bytes at a time, and only while the cutter holds the line up.
std::optional<std::size_t> SerialTransport::Write(std::string_view bytes, std::chrono::milliseconds wait) {
  if (!(m_line.flow & LineSettings::DtrDsr)) return DescriptorTransport::Write(bytes, wait);
  const std::optional<bool> isDrained = Drain(wait);
  if (!isDrained) return std::nullopt;
  if (!*isDrained) return 0;
  if (IsDataSetReady()) return DescriptorTransport::Write(bytes.substr(0, 32), wait);
  return WaitFor(0, wait) ? std::optional<std::size_t>(0) : std::nullopt;
}

// The line is held while its bytes are counted and dropped, or some would still go. Letting it go on also ends an
// XOFF, so that a last word gets through.
std::size_t SerialTransport::TakeBack() {
  int unsent = 0;
  ioctl(m_descriptor, TCXONC, TCOOFF);
  if (ioctl(m_descriptor, TIOCOUTQ, &unsent) == 0 && unsent > 0) ioctl(m_descriptor, TCFLSH, TCOFLUSH);
  ioctl(m_descriptor, TCXONC, TCOON);
  return std::size_t(std::max(unsent, 0));
}

}  // namespace

OpenedPort ZR_OpenSerial(const CZR_String& path, const LineSettings& line) {
  PortProblem problem;
  const int descriptor = ZR_OpenNode(path, problem);
  if (descriptor < 0) return {.problem = problem};
  auto transport = std::make_unique<SerialTransport>(descriptor, line);
  if (const PortProblem::Reason reason = transport->SetUp()) return OpenedPort::Failed(reason, path);
  return {std::move(transport), path};
}
