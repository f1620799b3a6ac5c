#include "workspace/LargeWork.h"

#include "core/threads/Job.h"
#include "core/threads/Stopping.h"
#include "document/objects/VyrnObject.h"
#include "ui/WaitCursor.h"

namespace Text {
constexpr TextId kBuildingOutlines{31310};
}

bool ZR_RunForNodes(ObjectSpan objects, const std::function<void()>& work) {
  constexpr std::size_t kMany = 20000;  // some tenths of a second
  std::size_t nodes = 0;
  for (const CZR_VyrnObject* object : objects) nodes += object->CountRenderAnchors();
  if (nodes < kMany) {
    const CZR_WaitCursor wait;
    work();
    return true;
  }
  const JobEnd end = ZR_RunJob(CZR_String(Text::kBuildingOutlines), [&work](CZR_VyrnProgress& progress) {
    try {
      const StopScope scope([&progress] { return progress.IsCancelled(); });
      work();
    } catch (const WorkStopped&) {
      return false;
    }
    return !progress.IsCancelled();
  });
  return end == JobEnd::Done;
}
