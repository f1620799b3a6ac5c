// Nodes, and the free lists that they live in.
#include "geometry/VyrnPathPoint.h"

#include <sys/mman.h>

#include <cmath>
#include <mutex>
#include <new>
#include <utility>

namespace {

// Nodes change threads (a worker imports, the window closes the drawing), so each thread keeps one batch at most, and
// hands others to all. Nodes freed from the last to the first come back in the order of memory.
constexpr std::size_t kBatch = 1024;

#ifdef __SANITIZE_ADDRESS__
constexpr bool kPooled = false;  // it sees the use of a deleted node only without the pool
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

// Fresh memory comes in regions as large as the system's large pages: walking a big drawing is up to twice as fast.
constexpr std::size_t kNodeSize = sizeof(CZR_VyrnPathPoint);
constexpr std::size_t kRegion = std::size_t{2} << 20;

struct Depot {
  std::mutex mutex;
  FreeNode* batches = nullptr;
  char* fresh = nullptr;  // what is left of the last region
  std::size_t freshSize = 0;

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
  Batch MakeBatch() {
    if (freshSize == 0) {
      fresh = static_cast<char*>(::operator new(kRegion, std::align_val_t(kRegion)));
      madvise(fresh, kRegion, MADV_HUGEPAGE);
      freshSize = kRegion;
    }
    freshSize -= kBatch * kNodeSize;
    char* memory = std::exchange(fresh, fresh + kBatch * kNodeSize);
    FreeNode* next = nullptr;
    for (std::size_t i = kBatch; i-- > 0;) next = new (memory + i * kNodeSize) FreeNode{next};
    return {next, kBatch};
  }
};
constinit Depot depot;

struct ReturnAtThreadEnd {
  ~ReturnAtThreadEnd() { depot.Put(own); }
};

void Refill() {
  static thread_local ReturnAtThreadEnd atEnd;
  own = depot.Take();
}

}  // namespace

void* CZR_VyrnPathPoint::operator new(std::size_t size) {
  if (!kPooled) return ::operator new(size);
  if (!own.first) Refill();
  --own.size;
  return std::exchange(own.first, own.first->next);
}

void CZR_VyrnPathPoint::operator delete(void* memory) {
  if (!kPooled) return ::operator delete(memory);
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
