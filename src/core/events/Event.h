// A list of handlers that are told of a value.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Handlers run in the order of adding; one may add others (they run from the next Fire on), clear or destroy the event.
template <class T>
class TZR_Event {
 public:
  void Add(std::function<void(T)> handler) { m_handlers->push_back(std::move(handler)); }
  void Clear() { m_handlers = std::make_shared<Handlers>(); }

  void Fire(T value) {
    const std::shared_ptr<Handlers> running = m_handlers;
    // A handler may add others, which moves those in the list: run a copy.
    for (std::size_t i = 0, count = running->size(); i < count; ++i) {
      const std::function<void(T)> handler = (*running)[i];
      handler(value);
    }
  }

 private:
  using Handlers = std::vector<std::function<void(T)>>;
  std::shared_ptr<Handlers> m_handlers = std::make_shared<Handlers>();
};
