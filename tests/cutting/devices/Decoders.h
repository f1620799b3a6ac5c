// What a job's bytes make the tool do, in all the makers' languages.
#pragma once

#include "tests/cutting/devices/Workshop.h"

// HPGL, DMPL and GP-GL alike: a letter and a pair, which more pairs may follow.
inline std::vector<Polyline> DecodeText(const std::string& bytes) {
  std::vector<Polyline> strokes;
  for (const char* text = bytes.c_str(); *text; ++text) {
    long x = 0, y = 0;
    int length = 0;
    if (!std::strchr("UMD", *text) || std::sscanf(text + 1, "%ld,%ld%n", &x, &y, &length) != 2) continue;
    if (*text != 'D') strokes.emplace_back();
    do {
      strokes.back().push_back({double(x), double(y)});
      text += length;
    } while (std::sscanf(text + 1, " ,%ld,%ld%n", &x, &y, &length) == 2);
  }
  return strokes;
}

inline std::vector<Polyline> DecodeFrames(std::string_view bytes) {
  const auto word = [&](std::size_t at) { return std::uint8_t(bytes.at(at)) + 256 * std::uint8_t(bytes.at(at + 1)); };
  std::vector<Polyline> strokes;
  for (std::size_t at = 16, count = 0; at < bytes.size(); at += 2 + 2 * count) {
    const int kind = word(at) >> 11;
    count = word(at) & 0x3FF;
    if (kind == 2) strokes.emplace_back();
    for (std::size_t i = 0; (kind == 2 || kind == 3) && i < count; i += 2) {
      strokes.back().push_back({double(word(at + 2 + 2 * i)), double(word(at + 4 + 2 * i))});
    }
  }
  return strokes;
}

// The runs with the tool down, in steps.
inline std::vector<Polyline> DecodeStrokes(DeviceKind kind, std::string bytes, bool followsMarks = false) {
  if (followsMarks && kind == DeviceKind::Trelwick) {  // its language for such jobs
    if (const std::size_t head = bytes.find("GP; "); head != std::string::npos) bytes.erase(0, head);
    std::ranges::replace(bytes, 'K', 'D');
  }
  std::vector<Polyline> strokes = kind == DeviceKind::Pazzles ? DecodeFrames(bytes) : DecodeText(bytes);
  std::erase_if(strokes, [](const Polyline& stroke) { return stroke.size() < 2; });
  return strokes;
}
