// Cameras, through Video4Linux.
#include <fcntl.h>
#include <linux/videodev2.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <thread>

#include "printcut/Camera.h"
#include "raster/codecs/ImageFormats.h"

namespace {

// Numbers may have gaps, so a node that fails to open does not end the search.
constexpr int kNodes = 64;

// One video node, opened for a look at its name or for streaming. Start fills the format and the
// buffers before the thread exists, and they stay unchanged while it runs, so they need no lock.
class V4lCamera : public Camera {
 public:
  explicit V4lCamera(int node)
      : m_file(open(ZR_FormatText("/dev/video%d", node).c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC)) {}
  V4lCamera(const V4lCamera&) = delete;
  V4lCamera& operator=(const V4lCamera&) = delete;
  ~V4lCamera() override;

  std::optional<CZR_String> GetName() const;  // none: it takes no pictures
  bool Start(Receiver receiver);

 private:
  // A call that a signal interrupts is repeated. After a failure errno is still that of the ioctl,
  // which Deliver relies on.
  bool Ask(unsigned long request, void* argument) const {
    return TEMP_FAILURE_RETRY(ioctl(m_file, request, argument)) == 0;
  }
  static v4l2_buffer MakeBuffer(unsigned index = 0);
  bool ChooseFormat();
  bool MapBuffers();
  bool Deliver(const Receiver& receiver) const;  // false: the camera has gone

  const int m_file;
  v4l2_pix_format m_format{};
  std::vector<std::span<std::uint8_t>> m_buffers;
  std::jthread m_thread;
};

V4lCamera::~V4lCamera() {
  // Assigning an empty thread requests a stop and joins. This must come first, as Deliver may
  // still be reading the mapped buffers. For the same reason a receiver must not destroy its own
  // camera: the thread would have to join itself.
  m_thread = {};
  for (const std::span<std::uint8_t> buffer : m_buffers) munmap(buffer.data(), buffer.size());
  if (m_file >= 0) close(m_file);
}

std::optional<CZR_String> V4lCamera::GetName() const {
  constexpr unsigned kNeeded = V4L2_CAP_VIDEO_CAPTURE | V4L2_CAP_STREAMING;
  v4l2_capability its{};
  if (m_file < 0 || !Ask(VIDIOC_QUERYCAP, &its)) return std::nullopt;
  // The general capabilities cover the whole device, those in device_caps just this node. Without
  // the distinction, a camera's metadata node would be listed as a second camera.
  const unsigned can = its.capabilities & V4L2_CAP_DEVICE_CAPS ? its.device_caps : its.capabilities;
  if ((can & kNeeded) != kNeeded) return std::nullopt;
  return CZR_String(std::string(std::begin(its.card), std::ranges::find(its.card, 0)));
}

v4l2_buffer V4lCamera::MakeBuffer(unsigned index) {
  v4l2_buffer buffer{};
  buffer.type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
  buffer.memory = V4L2_MEMORY_MMAP;
  buffer.index = index;
  return buffer;
}

bool V4lCamera::ChooseFormat() {
  for (const unsigned wanted : {V4L2_PIX_FMT_YUYV, V4L2_PIX_FMT_MJPEG}) {
    v4l2_format format{};
    format.type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
    format.fmt.pix.width = 640;
    format.fmt.pix.height = 480;
    format.fmt.pix.pixelformat = wanted;
    // The driver may accept the request and yet put in another pixel format or size. Another pixel
    // format is refused here; the size is taken as the driver returns it.
    if (!Ask(VIDIOC_S_FMT, &format) || format.fmt.pix.pixelformat != wanted) continue;
    m_format = format.fmt.pix;
    return true;
  }
  return false;
}

bool V4lCamera::MapBuffers() {
  v4l2_requestbuffers request{};
  request.count = 3;
  request.type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
  request.memory = V4L2_MEMORY_MMAP;
  if (!Ask(VIDIOC_REQBUFS, &request)) return false;
  // The driver has written into count how many buffers it really grants, which may differ from
  // three.
  for (unsigned index = 0; index < request.count; ++index) {
    v4l2_buffer buffer = MakeBuffer(index);
    if (!Ask(VIDIOC_QUERYBUF, &buffer)) return false;
    void* const bytes = mmap(nullptr, buffer.length, PROT_READ | PROT_WRITE, MAP_SHARED, m_file, buffer.m.offset);
    if (bytes == MAP_FAILED) return false;
    // Stored before the next request can fail, so that the destructor unmaps it in any case.
    m_buffers.emplace_back(static_cast<std::uint8_t*>(bytes), buffer.length);
    if (!Ask(VIDIOC_QBUF, &buffer)) return false;
  }
  return !m_buffers.empty();
}

bool V4lCamera::Start(Receiver receiver) {
  int type = V4L2_BUF_TYPE_VIDEO_CAPTURE;
  // The buffers are queued before streaming starts. After a failure at any step, the destructor
  // releases what was acquired.
  if (!ChooseFormat() || !MapBuffers() || !Ask(VIDIOC_STREAMON, &type)) return false;
  m_thread = std::jthread([this, receiver = std::move(receiver)](const std::stop_token& stop) {
    while (!stop.stop_requested() && Deliver(receiver)) continue;
    if (!stop.stop_requested()) receiver({});  // otherwise the user would go on measuring in the last picture
  });
  return true;
}

bool V4lCamera::Deliver(const Receiver& receiver) const {
  pollfd waiting{m_file, POLLIN, 0};
  // The short wait lets the thread notice a stop request within about 100 ms; a timeout does not
  // mean that the camera has gone.
  if (poll(&waiting, 1, 100) <= 0) return true;
  v4l2_buffer buffer = MakeBuffer();
  // The file is non-blocking, so EAGAIN only says that no frame is ready. Other errors end the
  // thread's loop.
  if (!Ask(VIDIOC_DQBUF, &buffer)) return errno == EAGAIN;
  if (buffer.index >= m_buffers.size()) return false;
  const std::span<std::uint8_t> all = m_buffers[buffer.index];
  const std::span<const std::uint8_t> bytes = all.first(std::min<std::size_t>(buffer.bytesused, all.size()));
  std::optional<CZR_Image> frame = m_format.pixelformat == V4L2_PIX_FMT_YUYV
                                       ? ZR_DecodeYuyv(bytes, m_format.width, m_format.height, m_format.bytesperline)
                                       : ZR_DecodeImage(bytes);
  if (frame) receiver(std::move(*frame));
  // The buffer goes back only after decoding, since the driver may then overwrite it. It goes back
  // after an undecodable frame, too, or the driver would run out of buffers.
  return Ask(VIDIOC_QBUF, &buffer);
}

std::vector<CZR_String> ListCameras() {
  std::vector<CZR_String> names;
  for (int node = 0; node < kNodes; ++node) {
    if (std::optional<CZR_String> name = V4lCamera(node).GetName()) names.push_back(std::move(*name));
  }
  return names;
}

std::unique_ptr<Camera> StartCamera(std::string_view name, Camera::Receiver receiver) {
  for (int node = 0; node < kNodes; ++node) {
    auto camera = std::make_unique<V4lCamera>(node);
    // The first camera of that name decides: if it fails to start, later nodes are not tried.
    if (camera->GetName() == CZR_String(name)) return camera->Start(std::move(receiver)) ? std::move(camera) : nullptr;
  }
  return nullptr;
}

}  // namespace

Cameras& ZR_Cameras() {
  static Cameras cameras{ListCameras, StartCamera};
  return cameras;
}

// Two pixels share their colour: Y, U, Y, V. The factors are those of BT.601, in 256ths.
std::optional<CZR_Image> ZR_DecodeYuyv(std::span<const std::uint8_t> frame, long width, long height, long rowBytes) {
  CZR_Image image;
  width -= width % 2;
  // An odd last column is dropped, as it has no complete pair. A row length below two bytes a
  // pixel, such as 0, is raised to that.
  rowBytes = std::max(rowBytes, 2 * width);
  // Dividing the frame's size avoids the overflow that height times rowBytes could bring; the
  // width is checked first, so the divisor is not 0.
  if (width <= 0 || height <= 0 || std::ssize(frame) / rowBytes < height || !image.Create(width, height, 24)) return {};
  for (long y = 0; y < height; ++y) {
    const std::uint8_t* const row = frame.data() + y * rowBytes;
    for (long x = 0; x < width; ++x) {
      // For x = 5 the bytes are Y at 10, U at 9 and V at 11. With U and V at 128, Y = 235 gives
      // 65390, which is 255 after the shift, and Y = 16 gives 0.
      const int light = 298 * (row[2 * x] - 16) + 128, u = row[x / 2 * 4 + 1] - 128, v = row[x / 2 * 4 + 3] - 128;
      std::uint8_t* pixel = image.GetPixelAddress(x, y);
      for (const int level : {light + 409 * v, light - 100 * u - 208 * v, light + 516 * u}) {
        *pixel++ = std::uint8_t(std::clamp(level >> 8, 0, 255));
      }
    }
  }
  return image;
}
