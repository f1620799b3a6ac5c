#include "project/OwnProjects.h"

#include "core/Bytes.h"
#include "core/crypto/Digest.h"
#include "core/files/FileLock.h"

namespace {

constexpr std::size_t kMostNoted = 5000;

CZR_Path GetList() { return CZR_Path().SetInStateFolder("own-projects"); }

std::string ReadList() {
  const std::optional<Bytes> bytes = GetList().ReadWholeFile();
  return bytes ? std::string(ZR_AsText(*bytes)) : std::string();
}

// A line of the list.
std::string LineOf(const CZR_Path& file) {
  const std::optional<Bytes> bytes = file.ReadWholeFile();
  return bytes ? ZR_Sha256Hex(ZR_AsText(*bytes)) + "\n" : std::string();
}

}  // namespace

void ZR_NoteOwnProject(const CZR_Path& file) {
  const std::string line = LineOf(file);
  const FileLock lock(GetList());
  std::string list = ReadList();
  if (line.empty() || list.find(line) != list.npos) return;
  list += line;
  if (list.size() > kMostNoted * line.size()) list.erase(0, list.size() - kMostNoted * line.size());
  GetList().WriteWholeFile(list);
}

bool ZR_IsOwnProject(const CZR_Path& file) {
  const std::string list = ReadList(), line = list.empty() ? list : LineOf(file);
  return !line.empty() && list.find(line) != list.npos;
}
