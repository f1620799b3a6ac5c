#include "app/documents/Reach.h"

#include <condition_variable>
#include <fstream>
#include <mutex>
#include <thread>

#include "app/documents/Texts.h"
#include "core/threads/Job.h"

namespace {

class Answer {
 public:
  void Give() {
    const std::lock_guard lock(m_lock);
    m_isThere = true;
    m_change.notify_all();
  }
  bool WaitFor(std::chrono::milliseconds time) {
    std::unique_lock lock(m_lock);
    return m_change.wait_for(lock, time, [this] { return m_isThere; });
  }

 private:
  std::mutex m_lock;
  std::condition_variable m_change;
  bool m_isThere = false;
};

}  // namespace

bool ZR_IsWithinReach(const CZR_Path& file) {
  constexpr std::chrono::milliseconds kUnnoticed{300}, kSlice{50};
  const auto answer = std::make_shared<Answer>();
  std::thread([answer, file] {
    std::ifstream(file.GetPath()).peek();
    answer->Give();
  }).detach();
  if (answer->WaitFor(kUnnoticed)) return true;
  const auto wait = [&](CZR_VyrnProgress& progress) {
    while (!answer->WaitFor(kSlice)) {
      if (progress.IsCancelled()) return false;
    }
    return true;
  };
  return ZR_RunJob(CZR_String(Text::kWaitingForFile), wait) == JobEnd::Done;
}
