// Nodes, and the free lists that they live in.
#include "geometry/VyrnPathPoint.h"

#include <cmath>
#include <mutex>
#include <new>
#include <utility>

namespace {

bool IsHandle(const CZR_VyrnPathPoint* node) { return node && node->IsControlPoint(); }

// Nodes change threads (a worker imports, the window closes the drawing), so each thread keeps up to two batches and
// hands further ones to all. Nodes freed from the last to the first come back in the order of memory.
constexpr std::size_t kBatch = 1024;

struct FreeNode {
  FreeNode* next;
  FreeNode* nextBatch;  // in a batch's first node only, as is its size
  std::size_t size;
};

// Fresh memory comes in regions as large as the system's large pages: walking a big drawing is up to twice as fast.
constexpr std::size_t kNodeSize = sizeof(CZR_VyrnPathPoint);
constexpr std::size_t kRegion = std::size_t{2} << 20;

struct Depot {
  std::mutex mutex;
  FreeNode* batches = nullptr;
  char* fresh = nullptr;  // what is left of the last region
  std::size_t freshSize = 0;

  void Put(FreeNode* batch, std::size_t size) {
    if (!batch) return;
    const std::scoped_lock lock(mutex);
    batch->size = size;
    batch->nextBatch = batches;
    batches = batch;
  }
  FreeNode* Take() {
    const std::scoped_lock lock(mutex);
    if (!batches) return MakeBatch();
    return std::exchange(batches, batches->nextBatch);
  }

 private:
  FreeNode* MakeBatch() {
    if (freshSize == 0) {
      fresh = static_cast<char*>(::operator new(kRegion, std::align_val_t(kRegion)));
      freshSize = kRegion;
    }
    freshSize -= kBatch * kNodeSize;
    char* memory = std::exchange(fresh, fresh + kBatch * kNodeSize);
    FreeNode* next = nullptr;
    for (std::size_t i = kBatch; i-- > 0;) next = new (memory + i * kNodeSize) FreeNode{next, nullptr, kBatch};
    return next;
  }
};
constinit Depot depot;

struct Cache {
  FreeNode* free;
  std::size_t size;
  FreeNode* spare;  // a whole batch, or none
};
constinit thread_local Cache cache{};

struct ReturnAtThreadEnd {
  ~ReturnAtThreadEnd() {
    depot.Put(cache.free, cache.size);
    depot.Put(cache.spare, kBatch);
    cache = {};
  }
};

void Refill() {
  static thread_local ReturnAtThreadEnd atEnd;
  if (cache.spare) {
    cache = {cache.spare, kBatch, nullptr};
    return;
  }
  FreeNode* batch = depot.Take();
  cache = {batch, batch->size, nullptr};
}

void StoreBatch() {
  static thread_local ReturnAtThreadEnd atEnd;
  depot.Put(cache.spare, kBatch);
  cache = {nullptr, 0, cache.free};
}

}  // namespace

#ifdef __SANITIZE_ADDRESS__  // it sees the use of a deleted node only without the pool
void* CZR_VyrnPathPoint::operator new(std::size_t size) { return ::operator new(size); }
void CZR_VyrnPathPoint::operator delete(void* memory) { ::operator delete(memory); }
#else
void* CZR_VyrnPathPoint::operator new(std::size_t) {
  if (!cache.free) Refill();
  FreeNode* node = cache.free;
  cache.free = node->next;
  --cache.size;
  return node;
}

void CZR_VyrnPathPoint::operator delete(void* memory) {
  cache.free = new (memory) FreeNode{cache.free, nullptr, 0};
  if (++cache.size == kBatch) StoreBatch();
}
#endif

void CZR_VyrnPathPoint::SetNodeType(NodeType type) {
  type_ = type;
  const bool handlesShown = type != NodeType::Corner;
  if (IsHandle(previous_)) previous_->shown = handlesShown;
  if (IsHandle(next_)) next_->shown = handlesShown;
}

CZR_VyrnPathPoint* CZR_VyrnPathPoint::GetPreviousAnchor() const {
  CZR_VyrnPathPoint* node = previous_;
  while (IsHandle(node)) node = node->previous_;
  return node;
}

CZR_VyrnPathPoint* CZR_VyrnPathPoint::GetNextAnchor() const {
  CZR_VyrnPathPoint* node = next_;
  while (IsHandle(node)) node = node->next_;
  return node;
}

bool CZR_VyrnPathPoint::HasHandles() const {
  const bool before = IsHandle(previous_);
  const bool after = IsHandle(next_);
  return (before && after) || (after && IsHandle(next_->next_)) || (before && IsHandle(previous_->previous_));
}

bool CZR_VyrnPathPoint::HitTest(Point at) const {
  return std::abs(at.x - position.x) <= 3 && std::abs(at.y - position.y) <= 3;
}
