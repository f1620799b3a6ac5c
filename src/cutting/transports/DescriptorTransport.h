// What serial lines, printer nodes and sockets share: a descriptor that never blocks.
#pragma once

#include "cutting/transports/Transport.h"

class DescriptorTransport : public Transport {
 public:
  DescriptorTransport(int descriptor, Medium medium) : m_descriptor(descriptor), m_medium(medium) {}
  DescriptorTransport(const DescriptorTransport&) = delete;
  DescriptorTransport& operator=(const DescriptorTransport&) = delete;
  ~DescriptorTransport() override;

  Medium GetMedium() const override { return m_medium; }
  std::optional<std::size_t> Write(std::string_view bytes, std::chrono::milliseconds wait) override;
  std::optional<std::size_t> Read(std::span<char> into, std::chrono::milliseconds wait) override;
  std::optional<bool> Drain(std::chrono::milliseconds wait) override;
  WriteResult Finish() override {
    m_isFinished = true;
    return {};
  }

  std::optional<bool> WaitFor(short events, std::chrono::milliseconds wait) const;  // poll's events; nothing: broken

 protected:
  const int m_descriptor;
  bool m_isFinished = false;  // else what the line still holds is dropped, or a cancelled job would be cut on

 private:
  Medium m_medium;
};

// The node is open for this program alone. Below 0: the problem says why it could not be opened.
int ZR_OpenNode(const CZR_String& path, PortProblem& problem);
