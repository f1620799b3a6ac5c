// Bluetooth by Qt, loaded when it is first asked for: its libraries would hold up every start.
#pragma once

#include <dlfcn.h>

#include "cutting/transports/Radio.h"

class LateRadio : public Radio {
 public:
  // Whoever wants the radio asks this first, and does not call the others if there is a problem.
  PortProblem::Reason GetProblem() override {
    if (void* const module = m_radio ? nullptr : dlopen("libzandrel_radio.so", RTLD_NOW)) {
      if (void* const get = dlsym(module, "ZR_GetQtRadio")) m_radio = reinterpret_cast<Radio* (*)()>(get)();
    }
    return m_radio ? m_radio->GetProblem() : PortProblem::NoAdapter;
  }
  std::shared_ptr<void> StartScan(PortKind kind, std::function<void(const CZR_VyrnDevicePort&)> found,
                                  std::function<void()> ended) override {
    return m_radio->StartScan(kind, std::move(found), std::move(ended));
  }
  std::unique_ptr<Link> Connect(const CZR_VyrnDevicePort& port, LinkEvents& events) override {
    return m_radio->Connect(port, events);
  }

 private:
  Radio* m_radio = nullptr;
};
