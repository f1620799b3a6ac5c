#include "cutting/marks/Layouts.h"

namespace {

// In the order of MarkLayoutId.
constexpr MarkLayout kLayouts[] = {
    {},
};

}  // namespace

const MarkLayout& ZR_GetMarkLayout(MarkLayoutId id) { return kLayouts[int(id)]; }
