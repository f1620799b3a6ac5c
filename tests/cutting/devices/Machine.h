// A cutter that answers, at the other end of a real line.
#pragma once

#include <map>
#include <thread>

#include "tests/cutting/devices/Peer.h"
#include "tests/cutting/devices/Workshop.h"

// After each byte that it hears it may answer, a byte at a time.
class Machine {
 public:
  using Mind = std::function<std::string(const std::string& heard)>;

  Machine(Workshop& shop, Mind mind, PortKind kind = PortKind::Serial) : Machine(shop.settings, mind, kind) {
    shop.device->SetOpener({});
  }
  Machine(CZR_VyrnCutterSettings& settings, Mind mind, PortKind kind = PortKind::Serial) : m_peer(kind) {
    settings.line.flow = LineSettings::NoFlow;
    settings.portKind = kind;
    settings.ApplyConnection(m_peer.GetPort());
    m_thread = std::jthread([this, mind](const std::stop_token& stop) {
      for (bool isOver = false; !isOver;) {
        isOver = stop.stop_requested();
        for (std::string byte; !(byte = m_peer.Take(1, 5ms)).empty();) {
          for (const char answer : mind(m_heard += byte)) m_peer.Say(answer), std::this_thread::yield();
        }
      }
    });
  }

  std::string End() {
    m_thread = {};
    return m_heard;
  }

 private:
  Peer m_peer;
  std::string m_heard;
  std::jthread m_thread;
};

// To each question its answers, one after the other; the last one stays.
inline Machine::Mind Script(std::map<std::string, std::vector<std::string>> answers) {
  return [left = std::make_shared<decltype(answers)>(answers)](const std::string& heard) -> std::string {
    for (auto& [question, its] : *left) {
      if (!heard.ends_with(question)) continue;
      const std::string answer = its.front();
      if (its.size() > 1) its.erase(its.begin());
      return answer;
    }
    return "";
  };
}

// A sensor that is led along lines, over four corners with arms of 800 steps.
inline Machine::Mind SagaSensor(const Corners& corners) {
  const auto isInk = [corners](Point at) {
    for (std::size_t i = 0; i < 8; ++i) {
      const Point corner = corners[i / 2], next = corners[(i / 2 + (i % 2 ? 1 : 3)) % 4];
      if (ZR_DistanceToSegment(at, corner, ZR_PointAlong(corner, next, corner, 800)) <= 5) return true;
    }
    return false;
  };
  return [isInk](const std::string& heard) -> std::string {
    Point from, to;
    if (!heard.ends_with("MS;")) return "";
    std::sscanf(heard.c_str() + heard.rfind("MK"), "MK%lf,%lf,%lf,%lf", &from.x, &from.y, &to.x, &to.y);
    for (double way = 0; way <= ZR_Distance(from, to); ++way) {
      if (const Point at = ZR_PointAlong(from, to, from, way); isInk(at))
        return ZR_FormatText("MROK %.0f, %.0f;", at.x, at.y);
    }
    return "MRNG;";
  };
}
