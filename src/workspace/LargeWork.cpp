#include "workspace/LargeWork.h"

#include <spdlog/spdlog.h>

#include "core/MessageBox.h"
#include "core/threads/Stopping.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/undo/EditScope.h"
#include "ui/WaitCursor.h"

namespace Text {
constexpr TextId kBuildingOutlines{31310}, kNotDone{31311};
}  // namespace Text

// Few nodes can want much memory, too: a program that ends by an exception takes the user's work with it.
static JobEnd RunAtOnce(const std::function<JobEnd()>& work) {
  try {
    const CZR_WaitCursor wait;
    return work();
  } catch (const std::exception& error) {
    spdlog::error("Work has failed: {}", error.what());
  }
  ZR_MessageBoxById(Text::kNotDone);
  return JobEnd::Failed;
}

bool ZR_WorkUntilCancelled(CZR_VyrnProgress& progress, const std::function<bool()>& work) {
  progress.SetCanCancel(true);
  try {
    const StopScope scope([&progress] { return progress.IsCancelled(); });
    return work();
  } catch (const WorkStopped&) {
    return false;
  }
}

JobEnd ZR_RunStoppable(std::string_view title, const std::function<void()>& work, std::chrono::milliseconds patience) {
  const auto job = [&work](CZR_VyrnProgress& progress) {
    return ZR_WorkUntilCancelled(progress, [&work] { return work(), true; }) && !progress.IsCancelled();
  };
  const JobEnd end = ZR_RunJob(title, job, patience);
  if (end == JobEnd::Failed) ZR_MessageBoxById(Text::kNotDone);
  return end;
}

std::size_t& ZR_ManyNodes() {
  static std::size_t many = 4000;  // some tenths of a second, unless most of them lie on one another
  return many;
}

static bool HaveManyNodes(ObjectSpan objects, std::size_t copies = 1) {
  std::size_t nodes = 0;
  for (const CZR_VyrnObject* object : objects) nodes += ZR_CountRenderAnchors(*object);
  return double(nodes) * double(copies) >= double(ZR_ManyNodes());
}

bool ZR_RunForNodes(ObjectSpan objects, const std::function<void()>& work, std::string_view title, std::size_t copies) {
  const std::chrono::milliseconds patience(HaveManyNodes(objects, copies) ? 0 : 200);
  return ZR_RunStoppable(title.empty() ? CZR_String(Text::kBuildingOutlines) : title, work, patience) == JobEnd::Done;
}

JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, const std::function<bool()>& change) {
  CZR_VyrnPage* const page = document.GetCurrentPage();
  return ZR_RunEdit(document, name, page ? page->GetSelection().GetObjects() : ObjectSpan(), change);
}

static JobEnd EditAtOnce(CZR_VyrnDocument& document, std::string_view name, const std::function<bool()>& change) {
  EditScope edit(document, name);
  if (!change()) return JobEnd::Failed;
  edit.Commit();
  return JobEnd::Done;
}

JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, ObjectSpan objects,
                  const std::function<bool()>& change) {
  // The edit that is open may run in a job, on its thread.
  if (document.GetOpenAction()) return EditAtOnce(document, name, change);
  if (!HaveManyNodes(objects)) return RunAtOnce([&] { return EditAtOnce(document, name, change); });
  JobEnd end = JobEnd::Failed;
  bool isRefused = false;
  ZR_RunJob(name, [&](CZR_VyrnProgress& progress) {
    progress.SetCanCancel(true);
    EditScope edit(document, name);
    try {
      // Neither putting things back nor writing the step may stop half-way.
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
  });
  if (end == JobEnd::Failed && !isRefused) ZR_MessageBoxById(Text::kNotDone);
  return end;
}
