// Nodes, and the free lists that they live in.
#include "geometry/VyrnPathPoint.h"

#include <cmath>
#include <mutex>
#include <new>
#include <utility>

#include "core/LargePages.h"

namespace {

// Nodes change threads (a worker imports, the window closes the drawing), so each thread keeps one batch at most, and
// hands others to all. Nodes freed from the last to the first come back in the order of memory. A batch is as large as
// the system's large pages: walking a big drawing is up to twice as fast.
constexpr std::size_t kBatch = kLargePage / sizeof(CZR_VyrnPathPoint);

#ifdef __SANITIZE_ADDRESS__
constexpr bool kPooled = false;  // the sanitizer sees the use of a deleted node only without the pool
#else
constexpr bool kPooled = true;
#endif

struct FreeNode {
  FreeNode* next;
  FreeNode* nextBatch{};  // in a batch's first node only, as is its size
  std::size_t size{};
};

struct Batch {
  FreeNode* first;
  std::size_t size;
};
constinit thread_local Batch own{};

struct Depot {
  std::mutex mutex;
  FreeNode* batches = nullptr;

  void Put(Batch& batch) {
    if (!batch.first) return;
    const std::scoped_lock lock(mutex);
    *batch.first = {batch.first->next, batches, batch.size};
    batches = batch.first;
    batch = {};
  }
  Batch Take() {
    const std::scoped_lock lock(mutex);
    if (!batches) return MakeBatch();
    FreeNode* const first = std::exchange(batches, batches->nextBatch);
    return {first, first->size};
  }

 private:
  static Batch MakeBatch() {
    char* const memory = static_cast<char*>(::operator new(kLargePage, std::align_val_t(kLargePage)));
    ZR_UseLargePages(memory, kLargePage);
    FreeNode* next = nullptr;
    for (std::size_t i = kBatch; i-- > 0;) next = new (memory + i * sizeof(CZR_VyrnPathPoint)) FreeNode{next};
    return {next, kBatch};
  }
};
constinit Depot depot;

// Has the nodes that this thread keeps go to all when it ends.
void ReturnAtThreadEnd() {
  struct Return {
    ~Return() { depot.Put(own); }
  };
  static thread_local Return atEnd;
}

}  // namespace

void* CZR_VyrnPathPoint::operator new(std::size_t size) {
  if (!kPooled) return ::operator new(size);
  if (!own.first) {
    ReturnAtThreadEnd();
    own = depot.Take();
  }
  --own.size;
  return std::exchange(own.first, own.first->next);
}

void CZR_VyrnPathPoint::operator delete(void* memory) {
  if (!kPooled) return ::operator delete(memory);
  if (!own.first) ReturnAtThreadEnd();
  own.first = new (memory) FreeNode{own.first};
  if (++own.size == kBatch) depot.Put(own);
}

void CZR_VyrnPathPoint::SetNodeType(NodeType type) {
  m_type = type;
  for (CZR_VyrnPathPoint* handle : {GetIncomingHandle(), GetOutgoingHandle()}) {
    if (handle) handle->shown = type != NodeType::Corner;
  }
}

CZR_VyrnPathPoint* CZR_VyrnPathPoint::GetPreviousAnchor() const {
  CZR_VyrnPathPoint* node = m_previous;
  while (node && node->IsControlPoint()) node = node->m_previous;
  return node;
}

CZR_VyrnPathPoint* CZR_VyrnPathPoint::GetNextAnchor() const {
  CZR_VyrnPathPoint* node = m_next;
  while (node && node->IsControlPoint()) node = node->m_next;
  return node;
}

bool CZR_VyrnPathPoint::HasHandles() const {
  const CZR_VyrnPathPoint *before = GetIncomingHandle(), *after = GetOutgoingHandle();
  return (before && after) || (before && before->GetIncomingHandle()) || (after && after->GetOutgoingHandle());
}

bool CZR_VyrnPathPoint::HitTest(Point at) const {
  return std::abs(at.x - position.x) <= 3 && std::abs(at.y - position.y) <= 3;
}
