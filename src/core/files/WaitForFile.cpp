#include "core/files/WaitForFile.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <map>
#include <mutex>
#include <system_error>

#include "core/threads/Job.h"
#include "core/threads/PatientCall.h"

namespace Text {
constexpr TextId kWaitingForFile{10549};
}

namespace {

constexpr std::chrono::milliseconds kUnnoticed{300}, kSlice{50};

// Gives the system's error; 0: there is none.
int TryReading(const CZR_Path& path) {
  const int file = open(path.GetPath().c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return errno;
  char first = 0;
  const int error = read(file, &first, 1) < 0 ? errno : 0;
  close(file);
  return error;
}

void Touch(const CZR_Path& path) {
  if (path.IsDirectory())
    path.GetChildPaths();
  else
    TryReading(path);
}

using Clock = std::chrono::steady_clock;

struct Question {
  std::shared_ptr<PatientCall> call{};
  Clock::time_point asked = Clock::now();

  bool IsOver() const { return call->WaitFor({}); }
  bool IsOverSoon() const {
    return call->WaitFor(std::chrono::ceil<std::chrono::milliseconds>(asked + kUnnoticed - Clock::now()));
  }
};

// Questions to the disk that have not been answered yet.
class Questions {
 public:
  Question Ask(const CZR_Path& path) {
    const std::lock_guard guard(m_lock);
    std::erase_if(m_open, [](const auto& each) { return each.second.IsOver(); });
    Question& question = m_open[path.GetPath()];
    if (!question.call) question.call = std::make_shared<PatientCall>([path] { Touch(path); });
    return question;
  }
  // Whether a question about this folder still waits. Then nothing else there will be answered soon.
  bool IsSilent(const CZR_Path& folder) {
    const std::lock_guard guard(m_lock);
    return std::ranges::any_of(m_open, [&](const auto& each) {
      const bool isThere = CZR_Path(each.first) == folder || CZR_Path(each.first).GetFolder() == folder;
      return isThere && Clock::now() > each.second.asked + kUnnoticed && !each.second.IsOver();
    });
  }

 private:
  std::mutex m_lock;
  std::map<CZR_String, Question> m_open;
};

Questions& GetQuestions() {
  static Questions questions;
  return questions;
}

}  // namespace

bool ZR_AnswersAtOnce(const CZR_Path& path) {
  if (path.IsEmpty()) return true;
  return !GetQuestions().IsSilent(path.GetFolder()) && GetQuestions().Ask(path).IsOverSoon();
}

static bool WaitFor(const Question& question) {
  if (question.IsOverSoon()) return true;
  const auto wait = [&question](CZR_VyrnProgress& progress) {
    while (!question.call->WaitFor(kSlice)) {
      if (progress.IsCancelled()) return false;
    }
    return true;
  };
  return ZR_RunJob(CZR_String(Text::kWaitingForFile), wait) == JobEnd::Done;
}

bool ZR_WaitForFile(const CZR_Path& path) { return path.IsEmpty() || WaitFor(GetQuestions().Ask(path)); }

bool ZR_WaitForFiles(const CZR_PathList& files) {
  return WaitFor({std::make_shared<PatientCall>([files] { std::ranges::for_each(files, Touch); })});
}

bool ZR_IsPlainFile(const CZR_Path& path) {
  std::error_code error;
  return std::filesystem::is_regular_file(path.GetPath().c_str(), error);
}

CZR_String ZR_SayWhyUnreadable(const CZR_Path& file) {
  const int error = TryReading(file);
  return error ? CZR_String(std::generic_category().message(error) + ".") : CZR_String();
}

bool ZR_HasGoneForGood(const CZR_Path& file) { return !file.FileExists() && !file.GetFolder().GetChildPaths().empty(); }
