// The way from mark to mark when the user points at each. Places are steps in the page's directions.
#pragma once

#include "cutting/marks/VyrnRegMarks.h"

class MarkWalk {
 public:
  // `placement` says which corners have a mark, and in which order the user goes to them. Where he has set the cutter's
  // origin, the sheet is taken to lie with its bottom right mark there; without one, as it lies on the page.
  MarkWalk(const BuiltMarks& marks, MarkPlacement placement, bool isVertical, std::optional<Point> origin);

  std::size_t GetLength() const { return m_order.size(); }
  Corner GetCorner(std::size_t step) const { return m_order[step]; }  // of the upright sheet, as the user sees it
  Point Predict(std::size_t step) const;  // where to look, by the marks that were recorded before it
  void Record(std::size_t step, Point at) { m_measured[OnPage(step)] = at; }
  Point GetRecorded(std::size_t step) const { return m_measured[OnPage(step)]; }
  Corners GetMeasured() const;  // once all marks are recorded; a fourth corner without one follows from the three
  void SetMeasured(const Corners& measured) { m_measured = measured; }

 private:
  // A horizontal mat goes in upright: its page lies on the sheet turned by a quarter.
  Corner ToPage(Corner onSheet) const { return m_isVertical ? onSheet : Corner((onSheet + 3) % 4); }
  Corner OnPage(std::size_t step) const { return ToPage(m_order[step]); }

  std::span<const Corner> m_order;   // of the upright sheet
  Corners m_expected, m_measured{};  // by the page's corners
  bool m_isVertical;
  std::optional<Point> m_origin;
};
