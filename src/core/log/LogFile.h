// A log of one run, such as that of a cutter: each line is on the disk at once.
#pragma once

#include <chrono>

#include "core/files/Path.h"

// Failures are not reported: if the folder is missing, there is no log.
class CZR_LogFile {
 public:
  const CZR_Path& GetPath() const { return m_path; }
  void SetPath(const CZR_Path& path);  // a new run: the next line replaces the old file
  // Goes on in the file, or with `create` replaces it at once; false when that failed.
  bool SetPathNow(const CZR_Path& path, bool create);
  // Call it after an error, to keep the log: the next line first moves the file to a name with the time.
  // Works once for each log.
  void RequestKeep();

  // With printf's formats.
  template <class... Args>
  void Printf(FormatFor<std::type_identity_t<Args>...> format, const Args&... args) {
    WriteText(ZR_FormatText(format, args...) + "\n");
  }
  template <class... Args>
  void Write(FormatFor<std::type_identity_t<Args>...> format, const Args&... args) {  // without a new line
    WriteText(ZR_FormatText(format, args...));
  }
  template <class... Args>
  void PrintLine(FormatFor<std::type_identity_t<Args>...> format,
                 const Args&... args) {  // waits for Printf or Write to begin a new file
    WriteLater(ZR_FormatText(format, args...) + "\n");
  }
  void PrintElapsed(bool restart);  // seconds, to a hundredth, since the last restart; before one, since 2001

 private:
  using Moment = std::chrono::sys_time<std::chrono::duration<long, std::centi>>;

  void WriteText(std::string_view text);
  void WriteLater(std::string_view text);
  void PrepareWrite();
  void Keep();

  CZR_Path m_path{};
  bool m_isNew = false, m_isKept = false, m_wantsKeep = false;
  std::string m_pending{};  // lines that wait for the new file
  Moment m_start = std::chrono::sys_days{std::chrono::January / 1 / 2001};
};
