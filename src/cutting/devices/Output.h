// The bytes of a device on their way out: in chunks, with the pauses that small cutters need, until the first error.
// A full buffer is no error, since a cutter may hold the line for minutes: Cancel is the way out.
#pragma once

#include <deque>
#include <functional>

#include "core/log/LogFile.h"
#include "core/threads/Job.h"
#include "cutting/models/CutterValues.h"
#include "cutting/models/WritePolicy.h"
#include "cutting/transports/Transport.h"

// Every pause of a device goes through it; tests put in their own.
using Sleeper = std::function<void(std::chrono::milliseconds)>;
Sleeper& ZR_DeviceSleeper();
// After so long without a byte taken, the job's window says that the cutter holds the line. Tests have less patience.
std::chrono::milliseconds& ZR_LongestSilence();

class Output {
 public:
  // The log gets a copy of what goes over a wire.
  Output(OpenedPort port, const WritePolicy& policy, CZR_LogFile& log);
  ~Output() { WriteLog(); }

  // Null: nobody can cancel, so a line that takes nothing for two seconds counts as broken.
  void SetProgress(const CZR_VyrnProgress* progress) { m_progress = progress; }
  bool IsWatched() const { return m_progress; }
  void Unwatch();  // after Cancel, for a last word to the cutter; what was waiting is dropped
  // The same, but also drops what has not left this machine, and completes a command that has left by half. Gives where
  // the last move has led; none: there was none.
  std::optional<Steps> BreakOff();
  void Stop() { m_isStopped = true; }
  Transport& GetLine() { return *m_port.transport; }
  bool IsWire() const { return m_port.transport->GetMedium() != Medium::Spool; }
  bool IsCancelled() const { return m_progress && m_progress->IsCancelled(); }
  bool IsOk() const { return !m_isStopped; }  // false: bytes were lost, by an error or by Cancel
  const PortProblem& GetProblem() const { return m_port.problem; }

  void Append(std::string_view commands);  // takes whole commands only
  // For a command that moves the tool, to that place. With defersMoves, it waits until a chunk is full.
  void WriteMove(std::string_view bytes, std::optional<Steps> to = {});
  void Flush();  // sends all that is waiting; with a Pace, whole chunks only
  void Send(std::string_view bytes) {
    Append(bytes);
    Flush();
  }
  void Pause(std::chrono::milliseconds time);           // only on wires; Cancel ends it
  void WaitUntil(const std::function<bool()>& isOver);  // only on wires; Cancel ends it
  bool Drain();                                         // all has left this machine
  bool Finish();                                        // and the line is closed, the file there, the queue has it

 private:
  void WriteChunks(bool all);
  void WritePaced();
  void Write(std::size_t from, std::size_t count);
  bool MayGoOn(std::chrono::steady_clock::time_point lastProgress);
  void TellIfHeld(bool isHeld);
  void Break();
  void WriteLog();

  OpenedPort m_port;
  WritePolicy m_policy;
  CZR_LogFile& m_log;
  const CZR_VyrnProgress* m_progress = nullptr;
  struct Command {
    std::size_t end = 0;        // counted from the first byte of all
    std::optional<Steps> at{};  // where the tool is then
    std::string bytes{};
  };
  // The last commands on a wire, which may still hold some; the first entry is empty.
  std::deque<Command> m_commands{1};
  std::size_t m_sent = 0;

  std::string m_buffer, m_unlogged;
  double m_paceExponent = 0;  // see WritePolicy::Pace
  std::chrono::milliseconds m_pacePause{};
  bool m_isStopped = false, m_isHeld = false;
};
