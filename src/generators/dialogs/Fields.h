// What the generators' dialogs share.
#pragma once

#include "core/MessageBox.h"
#include "ui/FieldsDialog.h"

// A value that `fit` corrects before it is stored.
template <class Value, class Fit>
FieldValue ZR_FittedField(Value& value, Fit fit) {
  return {[&value] { return double(value); },
          [&value, fit](double next) {
            value = Value(fit(next));
            return true;
          }};
}

// A value for a slider that counts in such steps.
inline FieldValue ZR_StepsField(double& value, double step) {
  return {[&value, step] { return value / step + 0.5; },  // the slider takes off the fraction
          [&value, step](double steps) {
            value = steps * step;
            return true;
          }};
}

struct Arrows {  // for a length's box: step and limits of its arrows, in the shown unit
  double min, max, step;
};

// A length below `least`, or above 1000 inches, is refused.
inline FieldRange ZR_LengthRange(Unit unit, const Arrows& arrows, double least, int decimals = 3) {
  const double perInch = ZR_GetUnitInfo(unit).perInch;
  return {.min = std::max(arrows.min / perInch, least),
          .max = arrows.max / perInch,
          .step = arrows.step,
          .decimals = decimals,
          .least = least,
          .most = 1000};
}
// `byUnit` has the arrows for inches, millimetres and centimetres.
inline FieldRange ZR_LengthRange(Unit unit, const std::array<Arrows, 3>& byUnit, double least) {
  return ZR_LengthRange(unit, byUnit[std::size_t(unit)], least);
}

inline bool ZR_Refuse(TextId why) {
  ZR_MessageBoxById(why);
  return false;
}
