/*
 * Leads the user from one registration mark to the next and turns the points he shows into four
 * corners of the page. The order of corners is fixed at construction; each step is mapped to a
 * page corner, under which both expected and measured places are kept. Predict relies on the
 * earlier steps being recorded, GetMeasured on all of them.
 */
#include "printcut/MarkWalk.h"

namespace {

constexpr Corner kAround[] = {TopLeft, TopRight, BottomRight, BottomLeft}, kTwo[] = {TopLeft, BottomRight};
constexpr Corner kBottom[] = {TopLeft, BottomLeft, BottomRight};
constexpr Corner kTopBackwards[] = {BottomRight, TopRight, TopLeft};
constexpr Corner kBottomBackwards[] = {BottomRight, BottomLeft, TopLeft};

std::span<const Corner> OrderOf(CorrectionKind correction, MarkPlacement placement) {
  if (correction == CorrectionKind::FourMarks) return kAround;
  if (correction == CorrectionKind::Falling || correction == CorrectionKind::Rising) return kTwo;
  if (placement == MarkPlacement::ThreeBottom) return kBottom;
  if (placement == MarkPlacement::ThreeTopBackwards) return kTopBackwards;
  if (placement == MarkPlacement::ThreeBottomBackwards) return kBottomBackwards;
  return std::span(kAround).first(3);
}

}  // namespace

MarkWalk::MarkWalk(const BuiltMarks& marks, MarkPlacement placement, bool isVertical, std::optional<Point> origin)
    : m_order(OrderOf(marks.correction, placement)),
      m_expected(marks.expected),
      m_isVertical(isVertical),
      m_origin(origin) {}

// After the first mark, each is expected at its printed distance from one that was found before.
Point MarkWalk::Predict(std::size_t step) const {
  const Point expected = m_expected[OnPage(step)];
  // With an origin at (0, 0), a bottom right mark expected at (10, 20) and a first mark at (1, 2),
  // this gives (-9, -18).
  if (step == 0) return m_origin ? *m_origin + expected - m_expected[ToPage(BottomRight)] : expected;
  // Walks from the top left measure from that first mark, the backward ones from the mark just
  // before.
  const Corner known = OnPage(m_order[0] == TopLeft ? 0 : step - 1);
  return m_measured[known] + expected - m_expected[known];
}

Corners MarkWalk::GetMeasured() const {
  Corners all = m_measured;
  // Three marks make a parallelogram, whose fourth corner is opposite to the second.
  if (m_order.size() == 3) all[(OnPage(1) + 2) % 4] = all[OnPage(0)] + all[OnPage(2)] - all[OnPage(1)];
  return all;
}
