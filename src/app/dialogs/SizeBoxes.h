// The two boxes of a mat's or a material's size. A side that the user has not typed keeps its exact value in any unit.
#pragma once

#include "document/DocumentMat.h"
#include "ui/controls/ControlEditBoxMeasure.h"

class SizeBoxes {
 public:
  explicit SizeBoxes(const MatLimits& limits) : m_limits(limits) {}

  // The dialog attaches them, and then calls SetUp. They show the size of an upright mat; a dialog that shows a mat on
  // its side gives, and gets, the size with its sides swapped.
  CZR_ControlEditBoxMeasure width, height;
  void SetUp(MatSize size, Unit unit);
  void SetUnit(Unit unit);
  void SetLimits(const MatLimits& limits);
  Unit GetUnit() const { return m_unit; }

  void SetSize(MatSize size);
  void Turn();                        // the sides change places
  MatSize GetSize() const;            // the size in the boxes, even if it is beyond the limits
  std::optional<MatSize> TakeSize();  // none: the size is beyond the limits, which the user was told

 private:
  MatLimits m_limits;
  MatSize m_shown{};
  Unit m_unit = Unit::Inch;
};
