// The one way to wait for a cutter's answer.
#pragma once

#include "core/threads/Job.h"
#include "cutting/transports/Transport.h"

class Replies {
 public:
  Replies(Transport& line, const CZR_VyrnProgress& progress) : m_line(line), m_progress(progress) {}

  // Up to and with the first of those bytes; what follows is kept for the next call. Nothing: too late, too long,
  // broken or cancelled.
  std::optional<std::string> ReadUntil(std::string_view ends, std::chrono::seconds limit);

 private:
  Transport& m_line;
  const CZR_VyrnProgress& m_progress;
  std::string m_received;
};
