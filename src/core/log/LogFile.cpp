/*
 * Appends text to a file that is opened and closed for each piece, so none stays in a stream's
 * buffer. SetPath only notes a new run; the next WriteText has PrepareWrite empty or move the old
 * file before it appends. Until then WriteLater gathers its text in m_pending.
 */
#include "core/log/LogFile.h"

#include <fstream>

#include "core/time/Date.h"

namespace {

bool CreateEmpty(const CZR_Path& path) { return std::ofstream(path.GetPath(), std::ios::trunc).is_open(); }

void Append(const CZR_Path& path, std::string_view text) {
  std::ofstream(path.GetPath(), std::ios::app | std::ios::binary) << text;
}

}  // namespace

void CZR_LogFile::SetPath(const CZR_Path& path) {
  m_path = path;
  m_isNew = true;
  m_wantsKeep = false;
}

bool CZR_LogFile::SetPathNow(const CZR_Path& path, bool create) {
  m_path = path;
  m_isNew = m_wantsKeep = false;
  return !create || CreateEmpty(path);
}

void CZR_LogFile::RequestKeep() { m_wantsKeep = !m_isKept; }

void CZR_LogFile::PrepareWrite() {
  // A file that is to be kept is not emptied here, as Keep moves it with its content.
  if (m_isNew && !m_wantsKeep) CreateEmpty(m_path);
  m_isNew = false;
  if (m_wantsKeep) Keep();
}

void CZR_LogFile::Keep() {
  m_isKept = true;
  m_wantsKeep = false;
  const CZR_Date now = CZR_Date::Now();
  CZR_String name;
  name = ZR_FormatText("%s_%d-%d-%d-%d-%d-%d.%s", m_path.GetStem(), now.year, now.month, now.day, now.hour, now.minute,
                       now.second, m_path.GetExtension());
  CZR_Path kept = m_path;
  kept.ReplaceFilename(name);
  if (m_path.FileExists()) {
    m_path.MoveFileTo(kept, false);  // m_path becomes the new place; if the move fails, the log goes on where it is
  } else if (CreateEmpty(kept)) {
    m_path = kept;
  }
}

void CZR_LogFile::WriteText(std::string_view text) {
  PrepareWrite();
  // Append would create a missing file, so this check comes first; m_pending then stays for a
  // later call.
  if (!m_path.FileExists()) return;
  Append(m_path, m_pending.append(text));
  m_pending.clear();
}

void CZR_LogFile::WriteLater(std::string_view text) {
  if (m_isNew) {
    m_pending += text;
  } else if (m_path.FileExists()) {
    Append(m_path, text);
  }
}

void CZR_LogFile::PrintElapsed(bool restart) {
  // Rounded down to hundredths: 12.345 seconds after m_start are printed as 12.340000.
  const auto now = std::chrono::floor<Moment::duration>(std::chrono::system_clock::now());
  Printf("%f sec\n", std::chrono::duration<double>(now - m_start).count());
  if (restart) m_start = now;
}
