// A list of handlers that are told of a value.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Handlers run in the order in which they were added. A handler may add others, which run from the next Fire on. If it
// clears or destroys the event, no further one is called, since what they work on may be gone. A Fire from a handler is
// ignored if there are several, so that two that answer each other come to an end; a lone handler may fire again.
template <class T>
class TZR_Event {
 public:
  TZR_Event() = default;
  TZR_Event(const TZR_Event&) = delete;
  TZR_Event& operator=(const TZR_Event&) = delete;
  ~TZR_Event() { m_handlers->list.clear(); }

  void Add(std::function<void(T)> handler) { m_handlers->list.push_back(std::move(handler)); }
  void Clear() {
    m_handlers->list.clear();
    m_handlers = std::make_shared<Handlers>();
  }

  void Fire(T value) {
    const std::shared_ptr<Handlers> running = m_handlers;
    const std::size_t count = running->list.size();
    if (running->isFiring && count > 1) return;
    const Firing firing(running->isFiring);
    // A handler may add others, which moves those in the list: run a copy.
    for (std::size_t i = 0; i < count && !running->list.empty(); ++i) {
      const std::function<void(T)> handler = running->list[i];
      handler(value);
    }
  }

 private:
  struct Handlers {
    std::vector<std::function<void(T)>> list{};
    bool isFiring = false;
  };
  // True while it lives, also when a handler throws.
  class Firing {
   public:
    explicit Firing(bool& flag) : m_flag(flag), m_before(std::exchange(flag, true)) {}
    ~Firing() { m_flag = m_before; }
    Firing(const Firing&) = delete;
    Firing& operator=(const Firing&) = delete;

   private:
    bool& m_flag;
    const bool m_before;
  };

  std::shared_ptr<Handlers> m_handlers = std::make_shared<Handlers>();
};
