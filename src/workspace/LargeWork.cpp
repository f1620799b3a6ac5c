#include "workspace/LargeWork.h"

#include "core/threads/Stopping.h"
#include "document/objects/VyrnObject.h"
#include "ui/WaitCursor.h"

namespace Text {
constexpr TextId kBuildingOutlines{31310};
}

JobEnd ZR_RunStoppable(std::string_view title, const std::function<void()>& work) {
  return ZR_RunJob(title, [&work](CZR_VyrnProgress& progress) {
    try {
      const StopScope scope([&progress] { return progress.IsCancelled(); });
      work();
    } catch (const WorkStopped&) {
      return false;
    }
    return !progress.IsCancelled();
  });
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
  return ZR_RunStoppable(CZR_String(Text::kBuildingOutlines), work) == JobEnd::Done;
}
