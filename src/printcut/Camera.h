// Cameras on this computer, through which the user looks at marks.
#pragma once

#include <functional>
#include <memory>

#include "core/text/String.h"
#include "draw/Image.h"

// A camera that is on: destroying it switches it off.
class Camera {
 public:
  using Receiver = std::function<void(CZR_Image frame)>;  // on the camera's own thread; empty: it was pulled out
  virtual ~Camera() = default;
};

// The computer's cameras, by Video4Linux; tests put in others.
struct Cameras {
  std::function<std::vector<CZR_String>()> list;
  // The first one of exactly that name. Null: there is none, or it is in use.
  std::function<std::unique_ptr<Camera>(std::string_view name, Camera::Receiver receiver)> start;
};
Cameras& ZR_Cameras();

// A frame as most cameras send it. None: it has too few bytes.
std::optional<CZR_Image> ZR_DecodeYuyv(std::span<const std::uint8_t> frame, long width, long height, long rowBytes);
