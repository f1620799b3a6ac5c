#include "workspace/LargeWork.h"

#include "core/MessageBox.h"
#include "core/threads/Stopping.h"
#include "document/VyrnDocument.h"
#include "document/undo/EditScope.h"

namespace Text {
constexpr TextId kBuildingOutlines{31310}, kNotDone{31311};
}  // namespace Text

// Most edits are over by then. The others get their window, which itself waits a little before it shows.
static constexpr std::chrono::milliseconds kPatience{200};

bool ZR_WorkUntilCancelled(CZR_VyrnProgress& progress, const std::function<bool()>& work) {
  progress.SetCanCancel(true);
  try {
    const StopScope scope([&progress] { return progress.IsCancelled(); });
    return work();
  } catch (const WorkStopped&) {
    return false;
  }
}

bool ZR_RunStoppable(const std::function<void()>& work, std::string_view title) {
  const auto job = [&work](CZR_VyrnProgress& progress) {
    const auto run = [&work] {
      work();
      return true;
    };
    return ZR_WorkUntilCancelled(progress, run) && !progress.IsCancelled();
  };
  const JobEnd end = ZR_RunJob(title.empty() ? CZR_String(Text::kBuildingOutlines) : title, job, kPatience);
  if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kNotDone);
  return end == JobEnd::Done;
}

JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, const std::function<bool()>& change) {
  if (document.GetOpenAction()) {  // this may be the thread of a job
    EditScope part(document, name);
    if (!change()) return JobEnd::Failed;
    part.Commit();
    return JobEnd::Done;
  }
  JobEnd end = JobEnd::Failed;
  bool isRefused = false;  // by `change` itself: the user needs no message
  const auto job = [&](CZR_VyrnProgress& progress) {
    progress.SetCanCancel(true);
    EditScope edit(document, name);
    try {
      // Only the change itself can be cancelled, and neither the rollback nor the commit.
      const StopScope scope([&progress] { return progress.IsCancelled(); });
      isRefused = !change();
      if (isRefused) return false;
      ZR_StopIfAsked();
    } catch (const WorkStopped&) {
      end = JobEnd::Cancelled;
      return false;
    }
    progress.SetCanCancel(false);
    edit.Commit();
    end = JobEnd::Done;
    return true;
  };
  ZR_RunJob(name, job, kPatience);
  if (end == JobEnd::Failed && !isRefused) ZR_MessageBoxById(Text::kNotDone);
  return end;
}
