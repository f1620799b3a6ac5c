#include "workspace/LargeWork.h"

#include "core/threads/Stopping.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "ui/WaitCursor.h"

namespace Text {
constexpr TextId kBuildingOutlines{31310};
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

JobEnd ZR_RunStoppable(std::string_view title, const std::function<void()>& work) {
  return ZR_RunJob(title, [&work](CZR_VyrnProgress& progress) {
    return ZR_WorkUntilCancelled(progress, [&work] { return work(), true; }) && !progress.IsCancelled();
  });
}

std::size_t& ZR_ManyNodes() {
  static std::size_t many = 20000;  // some tenths of a second
  return many;
}

static bool HaveManyNodes(ObjectSpan objects) {
  std::size_t nodes = 0;
  for (const CZR_VyrnObject* object : objects) nodes += object->CountRenderAnchors();
  return nodes >= ZR_ManyNodes();
}

bool ZR_RunForNodes(ObjectSpan objects, const std::function<void()>& work, std::string_view title) {
  if (HaveManyNodes(objects))
    return ZR_RunStoppable(title.empty() ? CZR_String(Text::kBuildingOutlines) : title, work) == JobEnd::Done;
  const CZR_WaitCursor wait;
  work();
  return true;
}

JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, const std::function<bool()>& change) {
  CZR_VyrnPage* const page = document.GetCurrentPage();
  return ZR_RunEdit(document, name, page ? page->GetSelection().GetObjects() : ObjectSpan(), change);
}

JobEnd ZR_RunEdit(CZR_VyrnDocument& document, std::string_view name, ObjectSpan objects,
                  const std::function<bool()>& change) {
  if (!HaveManyNodes(objects)) {
    const CZR_WaitCursor wait;
    EditScope edit(document, name);
    if (!change()) return JobEnd::Failed;
    edit.Commit();
    return JobEnd::Done;
  }
  JobEnd end = JobEnd::Failed;
  ZR_RunJob(name, [&](CZR_VyrnProgress& progress) {
    progress.SetCanCancel(true);
    EditScope edit(document, name);
    try {
      // Neither putting things back nor writing the step may stop half-way.
      const StopScope scope([&progress] { return progress.IsCancelled(); });
      if (!change()) return false;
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
  return end;
}
