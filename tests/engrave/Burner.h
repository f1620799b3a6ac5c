// A laser for tests: it follows the head's moves, unpacks the rows, and keeps what is burnt.
#pragma once

#include <gtest/gtest.h>

#include <map>

#include "tests/cutting/Designs.h"

// Replays a job string and records its effect. The constructor cuts off one command after another,
// and Obey takes further bytes from the same view where a command has a payload. Position,
// resolution, row width and direction are kept between commands, so a row lands where the moves
// before it left the head.
class Burner {
 public:
  using Dot = std::pair<long, long>;  // y, x

  explicit Burner(std::string_view job) {
    while (!job.empty()) {
      EXPECT_EQ(job[0], '\x1B');
      if (job[0] != '\x1B') return;
      // In ESC*p+127X the capital X ends the command, so its name is *pX and its number +127;
      // digits behind the capital belong to what follows.
      const std::size_t end = job.find_first_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ"),
                        digits = job.find_first_of("+-0123456789");
      const std::string number(digits < end ? job.substr(digits, end - digits) : "");
      const std::string name = std::string(job.substr(1, std::min(digits, end) - 1)) + job[end];
      job.remove_prefix(end + 1);
      Obey(name, std::atol(number.c_str()), number.starts_with('+') || number.starts_with('-'), job);
    }
  }

  std::map<Dot, long> dots;  // the sum of their powers; a bit counts 1
  std::map<char, std::string> penTable;
  std::string hpgl;
  Point vectorStart, dpi, head;  // pixels
  long blocks = 0;

 private:
  void Obey(const std::string& name, long number, bool isSigned, std::string_view& job) {
    const auto take = [&](std::size_t count) { return std::exchange(job, job.substr(count)).substr(0, count); };
    if (name == "*tR") dpi.x = number;
    if (name == "&uD") dpi.y = number;
    if (name == "*pX") head.x = number + (isSigned ? head.x : 0);
    if (name == "*pY") head.y = number + (isSigned ? head.y : 0);
    if (name == "!rM") m_hasBits = number == 1;
    if (name == "!rB") m_isUp = number == 1;
    if (name == "*rS") m_width = number, ++blocks;
    if (name == "!mN" || name == "!rS") take(number);
    if (name.starts_with("!v")) penTable[name[2]] = take(number);
    if (name == "*bW") Burn(take(number));
    if (name == "%B") Draw(take(job.find('\x1B')));
  }

  // A byte above 0 repeats the next byte that often; a 0 announces plain bytes, counted two places
  // on. So 2 'a' 1 'b' 0 0 gives aab, and the last two zeros end the row.
  void Burn(std::string_view packed) {
    std::string row;
    for (std::size_t at = 0; packed.substr(at) != std::string_view("\0\0", 2);) {
      const std::uint8_t count = packed.at(packed.at(at) ? at : at + 2);
      packed[at] ? row.append(count, packed.at(at + 1)) : row.append(packed.substr(at + 3, count));
      at += packed[at] ? 2 : 3 + count;
    }
    ASSERT_EQ(std::ssize(row) * (m_hasBits ? 8 : 1), m_width);
    // Upwards, the row above the head is burnt: from 10 that is row 9, downwards it is row 10.
    const long y = long(m_isUp ? --head.y : head.y++);
    const auto* const bytes = reinterpret_cast<const std::uint8_t*>(row.data());
    for (long x = 0; x < m_width; ++x) {
      if (const long power = m_hasBits ? bytes[x / 8] >> (7 - x % 8) & 1 : bytes[x])
        dots[{y, long(head.x) + x}] += power;
    }
  }

  void Draw(std::string_view block) {
    hpgl = block;
    vectorStart = head;
    for (const CZR_String& command : CZR_String(block).Split(";")) {
      Point way;
      // Only PU and PD with coordinates pass; these are relative, 1016 to the inch, with y running
      // up.
      if (std::sscanf(command.c_str(), "P%*c%lf,%lf", &way.x, &way.y) != 2) continue;
      head = head + Point{way.x * dpi.x / 1016, -way.y * dpi.y / 1016};
    }
  }

  bool m_hasBits = true, m_isUp = false;
  long m_width = 0;
};
