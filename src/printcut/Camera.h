// Cameras on this computer, through which the user looks at marks.
#pragma once

#include <functional>
#include <memory>

#include "core/text/String.h"
#include "draw/Image.h"

// It runs for as long as it lives.
class Camera {
 public:
  using Receiver = std::function<void(CZR_Image frame)>;  // on a thread of the camera's; empty: it has gone
  virtual ~Camera() = default;
};

// Those of Video4Linux; tests put in others.
struct Cameras {
  std::function<std::vector<CZR_String>()> list;
  // The first one of exactly that name. Null: there is none, or it is in use.
  std::function<std::unique_ptr<Camera>(std::string_view name, Camera::Receiver receiver)> start;
};
Cameras& ZR_Cameras();

// None: there are too few bytes.
std::optional<CZR_Image> ZR_DecodeYuyv(std::span<const std::uint8_t> frame, long width, long height, long rowBytes);
