#include "panels/sections/VyrnPropertiesSectionUI4PosSize.h"

#include <cmath>

#include "canvas/SelectionEdits.h"
#include "canvas/VyrnControlMatUI.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/selection/Editable.h"
#include "geometry/PageUnits.h"
#include "panels/CommonValues.h"
#include "ui/Arrows.h"
#include "ui/Theme.h"
#include "workspace/CommandCodes.h"

namespace Text {
constexpr TextId kToPage{1304}, kToSelection{1305};
constexpr TextId kKeepProportions{14001}, kScaleStrokes{14025};
}  // namespace Text

namespace {

constexpr double kLargest = 99999;  // in any unit

// A button does one of three things.
struct ButtonRow {
  Code code;
  Code command = 0;
  Point nudge{};
  double degrees = 0;
};
constexpr ButtonRow kButtons[] = {
    {.code = "bNdl"_code, .nudge = {-1, 0}},
    {.code = "bNdr"_code, .nudge = {1, 0}},
    {.code = "bNdu"_code, .nudge = {0, -1}},
    {.code = "bNdd"_code, .nudge = {0, 1}},
    {.code = "bRcw"_code, .degrees = -45},
    {.code = "bRcc"_code, .degrees = 45},
    {"sHLf"_code, "mOlL"_code},
    {"sHCn"_code, "mOlH"_code},
    {"sHRt"_code, "mOlR"_code},
    {"sVTp"_code, "mOlT"_code},
    {"sVCn"_code, "mOlV"_code},
    {"sVBt"_code, "mOlB"_code},
    {"bFlh"_code, "mOth"_code},
    {"bFlv"_code, "mOtv"_code},
};

Point ReferenceOf(const CZR_DoubleRect& bounds) {
  const Point share = CZR_VyrnControlPropertiesPosition::GetShare();
  return {bounds.left + share.x * bounds.Width(), bounds.top + share.y * bounds.Height()};
}

}  // namespace

void CZR_VyrnControlPropertiesPosition::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Theme theme = ZR_GetTheme();
  const CZR_DoubleRect frame = ZR_Inset(GetClientRect(), 6.5);
  context.SetLineWidth(1);
  context.StrokeRect(frame, theme.line);
  for (const double y : {0.0, 0.5, 1.0}) {
    for (const double x : {0.0, 0.5, 1.0}) {
      const bool isChosen = Point{x, y} == s_share;
      context.AddCircle(frame.left + x * frame.Width(), frame.top + y * frame.Height(), isChosen ? 5 : 2.5);
      context.SetColor(isChosen && IsEnabled() ? theme.accent : theme.faintText);
      context.Fill();
    }
  }
}

void CZR_VyrnControlPropertiesPosition::OnMouseDown(const MouseEvent& event) {
  const auto third = [](double at, long length) {
    return std::clamp(std::floor(3 * at / double(length)), 0.0, 2.0) / 2;
  };
  Choose({third(event.at.x, GetClientRect().Width()), third(event.at.y, GetClientRect().Height())});
}

bool CZR_VyrnControlPropertiesPosition::OnKeyDown(const KeyEvent& event) {
  const std::optional<Point> step = ZR_GetArrowDirection(event.key);
  if (step) Choose({std::clamp(s_share.x + step->x / 2, 0., 1.), std::clamp(s_share.y + step->y / 2, 0., 1.)});
  return step.has_value();
}

void CZR_VyrnControlPropertiesPosition::Choose(Point share) {
  GetDialog()->GetNative().FinishEdit();  // a typed position is that of the old reference point
  s_share = share;
  Redraw();
  TellDialog();
}

void CZR_VyrnPropertiesSectionUI4PosSize::InitControls() {
  AttachControls({{"ePsx"_code, &m_x},
                  {"ePsy"_code, &m_y},
                  {"ePsw"_code, &m_width},
                  {"ePsh"_code, &m_height},
                  {"uPsa"_code, &m_reference},
                  {"cRat"_code, &m_keepProportions},
                  {"cSst"_code, &m_scaleStroke},
                  {"mAlp"_code, &m_alignTo}});
  static_assert(std::size(kButtons) == std::tuple_size_v<decltype(m_buttons)>);
  for (std::size_t i = 0; i < m_buttons.size(); ++i) AttachControls({{kButtons[i].code, &m_buttons[i]}});
}

void CZR_VyrnPropertiesSectionUI4PosSize::SetupControls() {
  for (NumberBox* const box : {&m_x, &m_y, &m_width, &m_height}) box->AddSpinArrows(0, kLargest, 0.25);
  m_alignTo.SetItems({CZR_String(Text::kToPage), CZR_String(Text::kToSelection)});
}

void CZR_VyrnPropertiesSectionUI4PosSize::ShowBounds(const CZR_DoubleRect& inches) {
  const double step = GetUnit() == Unit::Millimetre ? 1 : 0.25;
  for (NumberBox* const box : {&m_x, &m_y}) box->SetRange(-kLargest, kLargest, step);
  for (NumberBox* const box : {&m_width, &m_height}) box->SetRange(0.1, kLargest, step);
  m_x.ShowLength(ReferenceOf(inches).x, GetUnit(), 3);
  m_y.ShowLength(ReferenceOf(inches).y, GetUnit(), 3);
  m_width.ShowLength(inches.Width(), GetUnit(), 3);
  m_height.ShowLength(inches.Height(), GetUnit(), 3);
}

void CZR_VyrnPropertiesSectionUI4PosSize::ShowDragged(const std::optional<CZR_DoubleRect>& inches) {
  const bool wasDragged = std::exchange(m_dragged, inches).has_value();
  if (inches) return ShowBounds(*inches);
  if (wasDragged) Refresh();
}

void CZR_VyrnPropertiesSectionUI4PosSize::UpdateControlsFromData() {
  const CZR_VyrnSelection* const selection = GetSelection();
  m_alignTo.SetCurSel(ZR_Settings<ArrangeSettings>().align_obj_page ? 0 : 1);
  if (selection && !ZR_Settings<ArrangeSettings>().scale_stroke)
    ZR_ShowCommon(m_scaleStroke, selection->Get(Attributes::ScalesStroke));
  else
    m_scaleStroke.SetCheck(ZR_Settings<ArrangeSettings>().scale_stroke);
  for (CZR_Control* const control :
       std::initializer_list<CZR_Control*>{&m_x, &m_y, &m_width, &m_height, &m_alignTo, &m_keepProportions})
    control->Enable(selection);
  for (std::size_t i = 0; i < m_buttons.size(); ++i)
    m_buttons[i].Enable(selection && (!kButtons[i].command || m_workspace.IsEnabled(kButtons[i].command)));
  if (!selection && !m_dragged)
    for (NumberBox* const box : {&m_x, &m_y, &m_width, &m_height}) box->SetText("");
  if (!selection) return;
  ShowBounds(m_dragged ? *m_dragged : selection->GetBoundsInches());
  m_keepProportions.SetCheck(ZR_KeepProportions(selection->GetObjects()));
}

// With the tick, all strokes grow with their objects. Without it, only those of drawings from files do; if the user
// takes the tick away while such a drawing is selected, its strokes no longer grow either.
void CZR_VyrnPropertiesSectionUI4PosSize::ScaleStrokes(bool scales) {
  ZR_Settings<ArrangeSettings>().scale_stroke = scales;
  if (!scales) SetOnSelection(Text::kScaleStrokes, Attributes::ScalesStroke, false);
}

// The choice also holds for new shapes.
void CZR_VyrnPropertiesSectionUI4PosSize::KeepProportions(bool keeps) {
  SetOnSelection(Text::kKeepProportions, Attributes::KeepAspectRatio, keeps);
  m_workspace.GetDocument()->newLooks.shapes.keepsProportions = keeps;
}

std::optional<CZR_DoubleRect> CZR_VyrnPropertiesSectionUI4PosSize::BeginEdit(Code command) {
  m_workspace.GetMatView().FinishToolActions(command);
  const CZR_VyrnSelection* const selection = GetSelection();
  return selection ? std::optional(selection->GetBoundsInches()) : std::nullopt;
}

// The top left corner stays in its place, also when another reference point is chosen.
void CZR_VyrnPropertiesSectionUI4PosSize::Resize(const CZR_DoubleRect& bounds, bool isWidth, double inches) {
  constexpr double kMeasurable = 0.0001, kInPlaceOfNothing = 0.01;  // inches; a typed 0 becomes the last
  const double now = isWidth ? bounds.Width() : bounds.Height();
  if (now < kMeasurable) return;
  const double factor = (inches > 0 ? std::max(inches, 2 * kMeasurable) : kInPlaceOfNothing) / now;
  const double other = m_keepProportions.GetCheck() ? factor : 1;
  TrackedStep step{.change = CZR_Matrix::Translation(-bounds.left * kUnitsPerInch, -bounds.top * kUnitsPerInch)};
  step.change.Scale(isWidth ? factor : other, isWidth ? other : factor);
  step.change.Translate(bounds.left * kUnitsPerInch, bounds.top * kUnitsPerInch);
  m_workspace.GetMatView().GetCurrentTool()->Resize(
      [&] { return ZR_TransformSelection(*m_workspace.GetDocument(), step, Text::kResize, Transformed::Selection); });
}

void CZR_VyrnPropertiesSectionUI4PosSize::Rotate(double degrees) {
  const std::optional<CZR_DoubleRect> bounds = BeginEdit();
  if (!bounds) return;
  TrackedStep step{.angle = degrees, .center = bounds->Center()};
  step.change.RotateAbout(degrees, bounds->Center() * kUnitsPerInch);
  ZR_TransformSelection(*m_workspace.GetDocument(), step, Text::kRotate, Transformed::Selection);
}

void CZR_VyrnPropertiesSectionUI4PosSize::OnEditEnd(CZR_Control& control) {
  constexpr double kUnchanged = 1e-9;
  const std::optional<double> typed = static_cast<NumberBox&>(control).GetTyped(-kLargest, kLargest);
  const std::optional<CZR_DoubleRect> bounds = typed ? BeginEdit(kSideBarEdit) : std::nullopt;
  if (!bounds) return Refresh();
  const double inches = *typed / ZR_GetUnitInfo(GetUnit()).perInch;
  if (&control == &m_x || &control == &m_y) {
    const Point from = ReferenceOf(*bounds);
    const Point by = &control == &m_x ? Point{inches - from.x, 0} : Point{0, inches - from.y};
    if (std::abs(by.x + by.y) > kUnchanged) ZR_NudgeSelection(*m_workspace.GetDocument(), by);
  } else if (std::abs(inches - (&control == &m_width ? bounds->Width() : bounds->Height())) > kUnchanged) {
    Resize(*bounds, &control == &m_width, inches);
  }
  Refresh();
}

bool CZR_VyrnPropertiesSectionUI4PosSize::OnCommand(Code command) {
  const auto* const button = std::ranges::find(kButtons, command, &ButtonRow::code);
  if (command == m_keepProportions.GetCode())
    KeepProportions(m_keepProportions.GetCheck());
  else if (command == m_scaleStroke.GetCode())
    ScaleStrokes(m_scaleStroke.GetCheck());
  else if (command == m_alignTo.GetCode())
    m_workspace.OnCommand(m_alignTo.GetCurSel() == 0 ? CommandCode::kAlignToPage : CommandCode::kAlignToSelection);
  else if (command == m_reference.GetCode())
    Refresh();
  else if (button == std::end(kButtons))
    return false;
  else if (button->command)
    m_workspace.OnCommand(button->command);
  else if (button->degrees != 0)
    Rotate(button->degrees);
  else if (BeginEdit())
    ZR_NudgeSelection(*m_workspace.GetDocument(),
                      button->nudge * ZR_GetLength(&ArrangeSettings::nudge_increment, GetUnit()));
  return true;
}
