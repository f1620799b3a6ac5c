// How fast a small cutter can be written to.
#pragma once

#include <chrono>
#include <optional>

struct WritePolicy {
  struct Pace {  // small chunks, with pauses that grow to 50 ms and begin again
    std::size_t chunk = 20;
    // Milliseconds. Each pause is `pause`, and `growth` to a power that rises by 0.01 each time.
    double pause = 20, growth = 1;
  };

  std::size_t chunk = 32;
  std::chrono::milliseconds pause{10};  // after each whole chunk
  std::size_t usbChunk = 0;             // on a USB device itself; 0: the same
  bool defersMoves = false;             // they wait until a chunk is full
  std::optional<Pace> pace{};
};
