/*
 * Resizes the selection by turning the typed sizes or percentages into a pair of factors and
 * stretching each object by them. m_values holds inches or factors, and m_valuesMode says which,
 * so a change of mode has to convert them. Ending an edit in a box updates the values and, where
 * proportions are kept, may propose the other side. Transform then scales the objects as one block
 * from a common corner, or each from its own, and OK can carry this to the other pages.
 */
#include "tools/dialogs/VyrnObjectScaleDialog.h"

#include "core/settings/groups/ArrangeSettings.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/RoundCorners.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/Editable.h"
#include "document/verbs/Arrange.h"
#include "geometry/Lines.h"

namespace Text {
constexpr TextId kSize{1188}, kPercent{1189};
}  // namespace Text

namespace {

constexpr double kMeasurable = 0.0001;  // inches; shorter sides are not stretched

// A side too short to measure gets the factor 1, which also avoids dividing by zero; 2 inches that
// should be 4 give 2.
double Ratio(double wanted, double side) { return side > kMeasurable ? wanted / side : 1; }

bool IsOne(Point factors) { return ZR_IsNear(factors, {1, 1}, 1e-9); }

}  // namespace

CZR_VyrnObjectScaleDialog::CZR_VyrnObjectScaleDialog(CZR_VyrnWorkspaceUI& workspace)
    : TransformDialog(workspace, Text::kResize, "bOsa"_code),
      m_start(m_selection.GetSize()),
      m_mode(ZR_Settings<ArrangeSettings>().last_scale_mode),
      m_values(m_start),
      m_keepsProportions(ZR_KeepProportions(m_selection.GetObjects())) {
  // The values start as inches, so a remembered percent mode needs them converted, which gives
  // factors of 1.
  OnModeChanged();
}

void CZR_VyrnObjectScaleDialog::InitControls() {
  AddList("mOst"_code, m_mode, {Text::kSize, Text::kPercent}, [this] { OnModeChanged(); });
  AddCheck("cOsp"_code, m_keepsProportions);
  AddCheck("cAll"_code, m_allPages);
  AddCheck("cInd"_code, m_individually);
  AttachControls({{"eOsw"_code, &m_width}, {"eOsh"_code, &m_height}});
  for (CZR_ControlEditBoxMeasure* box : {&m_width, &m_height}) box->AddSpinArrows(1, 1000, 1);
}

void CZR_VyrnObjectScaleDialog::UpdateControlsFromData() {
  TransformDialog::UpdateControlsFromData();
  const bool isSize = m_mode == ScaleMode::Size;
  // Factors are shown as percentages, so 1.5 reads 150.
  const Point shown = m_values * (isSize ? ZR_GetUnitInfo(GetUnit()).perInch : 100);
  for (const auto& [box, value] : {std::pair{&m_width, shown.x}, {&m_height, shown.y}}) {
    box->SetUnit(isSize ? ZR_ToMeasureUnit(GetUnit()) : MeasureUnit::Percent);
    box->SetRange(isSize ? 0.1 : 1, 1000, isSize ? GetLengthStep() : 5);
    box->SetSpinPrecision(isSize ? 3 : 2);
    box->SetDouble(value, isSize ? 3 : 2);
  }
}

void CZR_VyrnObjectScaleDialog::OnModeChanged() {
  if (m_mode == m_valuesMode) return;
  // GetFactors reads m_valuesMode, so that may change only after the conversion. Without kept
  // proportions, a start of 2 x 4 with 4 x 4 typed becomes the factors (2, 1), and switching back
  // gives 4 x 4 again.
  m_values = m_mode == ScaleMode::Percent ? GetFactors(m_start) : Point{m_values.x * m_start.x, m_values.y * m_start.y};
  m_valuesMode = m_mode;
}

void CZR_VyrnObjectScaleDialog::OnEditEnd(CZR_Control& control) {
  constexpr double kLargestSize = 1000, kLargestFactor = 100;
  const bool isWidth = &control == &m_width, isSize = m_mode == ScaleMode::Size;
  // Pointers to members let the same code serve both boxes, whichever side was edited.
  double Point::*const edited = isWidth ? &Point::x : &Point::y, Point::*const other = isWidth ? &Point::y : &Point::x;
  if (const std::optional<double> typed = (isWidth ? m_width : m_height).GetDouble()) {
    const double value = *typed / (isSize ? ZR_GetUnitInfo(GetUnit()).perInch : 100);
    // Zero or a negative entry falls back to this: the starting size, or a factor of 1.
    const double unchanged = isSize ? m_start.*edited : 1, before = m_values.*edited;
    m_values.*edited = value > 0 ? std::clamp(value, kMeasurable, isSize ? kLargestSize : kLargestFactor) : unchanged;
    // The lead passes to the edited side only if its value really changed, so passing through a
    // box with the same value does not alter which side sets the factors.
    if (std::abs(m_values.*edited - before) > kMeasurable / 2) m_heightLeads = !isWidth;
    // Objects that are scaled one by one may differ in their proportions: then no other size can be proposed.
    if (m_keepsProportions && !isSize)
      m_values.*other = m_values.*edited;
    else if (m_keepsProportions && !m_individually && m_start.*edited > kMeasurable)
      m_values.*other = m_start.*other * m_values.*edited / m_start.*edited;
  }
  UpdateControlsFromData();
}

// With kept proportions, the side that was typed last sets both factors; for a straight line, the side that is not 0.
Point CZR_VyrnObjectScaleDialog::GetFactors(Point size) const {
  const Point factors =
      m_valuesMode == ScaleMode::Percent ? m_values : Point{Ratio(m_values.x, size.x), Ratio(m_values.y, size.y)};
  if (!m_keepsProportions) return factors;
  // The leading side gives way when it is too short to measure: a vertical line of width 0 is
  // scaled by its height even if the width was typed last.
  const bool usesHeight = m_heightLeads ? size.y > kMeasurable : size.x <= kMeasurable;
  const double both = usesHeight ? factors.y : factors.x;
  return {both, both};
}

void CZR_VyrnObjectScaleDialog::Scale(CZR_UndoAction_Vyrn& action, const CZR_VyrnSelection& objects,
                                      Point blockFactors) const {
  action.RecordTransforms(objects.GetObjects());
  // Read once before the loop, so that the block keeps one fixed corner while its objects are
  // stretched.
  const Point corner = objects.GetPosition();
  for (CZR_VyrnObject* object : objects.GetObjects()) {
    const Point factors = m_individually ? GetFactors(object->GetSize()) : blockFactors;
    // The comparison also skips factors that are not numbers.
    if (IsOne(factors) || !(factors.x > 0 && factors.y > 0)) continue;
    const RoundCorners corners({&object, 1}, factors);
    // Only transforms were recorded above; an object with round corners is recorded itself too,
    // before the stretch and Restore change it.
    if (corners.AreAny()) action.RecordObjects(*object);
    ZR_Stretch(*object, factors, m_individually ? object->GetPosition() : corner,
               ZR_Settings<ArrangeSettings>().scale_stroke);
    corners.Restore();
  }
}

void CZR_VyrnObjectScaleDialog::Transform(CZR_UndoAction_Vyrn& action, bool isFinal) {
  const Point factors = GetFactors(m_start);
  if (!m_individually) {
    ZR_Settings<ArrangeSettings>().last_scale_mode = m_mode;
    // Puts the factors really used back into the values, so that the controls show them after
    // Apply: a start of 2 x 4 with width 3 and kept proportions becomes 3 x 6.
    m_values = m_mode == ScaleMode::Percent ? factors : Point{m_start.x * factors.x, m_start.y * factors.y};
    if (IsOne(factors)) return;
  }
  Scale(action, m_selection, factors);
  if (!isFinal || !m_allPages) return;
  // Another page has no selection to go by, so all children of its root are taken. As a block they
  // use the factors found for this page's selection, but their own top left corner.
  for (const auto& page : m_page.GetDocument().GetPages()) {
    if (page.get() == &m_page) continue;
    CZR_VyrnSelection all;
    for (const ObjectPtr& object : page->GetRoot().GetChildren()) all.Add(*object);
    Scale(action, all, factors);
  }
}
