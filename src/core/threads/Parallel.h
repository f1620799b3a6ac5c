// Short work in parts, on all cores while the caller waits. For long work there is ZR_RunJob.
#pragma once

#include <cstddef>
#include <functional>

// Calls work(0) to work(count - 1), in no order and several at once; back when all are done. Once a part throws, no
// further one is begun, and the caller gets the exception.
void ZR_RunInParallel(std::size_t count, const std::function<void(std::size_t part)>& work);
