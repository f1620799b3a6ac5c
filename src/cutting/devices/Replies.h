// The one way to wait for a cutter's answer. Nothing comes back when it is too late or too long, the line is broken, or
// the job was cancelled. What follows a reply is kept for the next one.
#pragma once

#include "cutting/devices/Output.h"

inline constexpr std::chrono::seconds kLongestMarkSearch{300};
inline constexpr std::chrono::hours kWhileItWorks{24};  // Cancel is the way out

class Replies {
 public:
  // Asked between two looks at the line; false gives up. The time that it takes does not count.
  explicit Replies(Output& output, std::function<bool()> goesOn = {}) : m_output(output), m_goesOn(std::move(goesOn)) {}

  // The measure gives the length of the first whole reply in what has come, or 0.
  std::optional<std::string> Read(const std::function<std::size_t(std::string_view)>& measure,
                                  std::chrono::seconds limit);
  // The reply up to the first of these characters, and with it.
  std::optional<std::string> ReadUntil(std::string_view ends, std::chrono::seconds limit);
  void SkipAll();      // what comes until the line is quiet
  void DropArrived();  // without waiting: what comes late is no answer to the next question

  // During a search for marks: asks again and again, until the judge has decided on a reply.
  struct Poll {
    // Gives what to ask. `begun` is what has come of a reply: while the result is on its way, nothing is asked.
    std::function<std::string_view(std::string_view begun)> question;
    std::chrono::milliseconds pause;
    std::string_view ends;
    std::function<std::optional<bool>(std::string_view reply)> judge;
  };
  bool Await(const Poll& poll);

 private:
  bool Listen(std::chrono::milliseconds& spent);

  Output& m_output;
  std::function<bool()> m_goesOn;
  std::string m_received;
  bool m_isOver = false;  // the last wait has failed, and not for lack of time
};
