#include "cutting/jobs/CopyGrid.h"

// There is no spacing behind the last copy.
static long CountFitting(double room, double size, double spacing) {
  const double each = size + spacing;
  return each > 0 ? long(std::clamp<double>((room + spacing + CopyGrid::kRounding) / each, 1, CopyGrid::kMost)) : 1;
}

// A project may be a stranger's.
CopyGrid::CopyGrid(const PlannedCopies& plan, Point designSize, Point matSize)
    : isOn(plan.isOn),
      columns(std::clamp(plan.columns, 1L, kMost)),
      rows(std::clamp(plan.rows, 1L, kMost)),
      spacing{std::max(0., plan.spacing.x), std::max(0., plan.spacing.y)},
      design(designSize),
      media(!plan.onMat && plan.material.x >= 1 && plan.material.y >= 1 ? plan.material : matSize) {
  if (!plan.fit) return;
  columns = CountFitting(media.x, design.x, spacing.x);
  rows = CountFitting(media.y, design.y, spacing.y);
}

Point CopyGrid::GetSize() const {
  return {design.x * double(columns) + spacing.x * double(columns - 1),
          design.y * double(rows) + spacing.y * double(rows - 1)};
}
