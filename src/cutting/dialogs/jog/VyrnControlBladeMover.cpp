#include "cutting/dialogs/jog/VyrnControlBladeMover.h"

#include "cutting/dialogs/DeviceTalk.h"
#include "geometry/PageUnits.h"
#include "ui/Arrows.h"
#include "ui/Theme.h"

namespace {

using enum JogStep;

struct PadRow {
  enum Center { Silent, AtPress, AtRelease, AsReport };

  std::array<JogDirection, 4> directions;  // the directions of the keys left, up, right and down
  std::array<JogStep, 4> steps;            // plain, with Shift, with Command, with both
  JogStep withOption = Normal;
  Center center = AtPress;
  bool tellsOfJogs = false, takesReturn = false;
  bool asksPosition = false;  // of the cutter; else the head is where it was sent
  bool doubleClickIsFast = false, keysBeginJob = false;
};

constexpr std::array kAlongAxes{JogDirection::Up, JogDirection::Left, JogDirection::Down, JogDirection::Right};
constexpr std::array kAsShown{JogDirection::Left, JogDirection::Up, JogDirection::Right, JogDirection::Down};
constexpr std::array kMatMoves{JogDirection::Left, JogDirection::Down, JogDirection::Right, JogDirection::Up};

constexpr PadRow EclipsRow(bool takesReturn) {
  return {.directions = kMatMoves,
          .steps = {Normal, Fast, Fast, Fast},
          .center = PadRow::AtRelease,
          .takesReturn = takesReturn,
          .asksPosition = true,
          .doubleClickIsFast = true};
}

// The rows stand in the order of PadKind.
constexpr PadRow kRows[] = {
    {.directions = kAlongAxes, .steps = {Normal, Fast, Small, Tiny}, .tellsOfJogs = true, .takesReturn = true},
    EclipsRow(true),
    EclipsRow(false),
    {.directions = kAlongAxes,
     .steps = {Normal, Fast, Small, Tiny},
     .withOption = Inch,
     .center = PadRow::AsReport,
     .takesReturn = true,
     .asksPosition = true,
     .keysBeginJob = true},
    {.directions = kAsShown, .steps = {Normal, Normal, Normal, Normal}},
    {.directions = kAlongAxes, .steps = {Normal, Fast, Small, Small}, .center = PadRow::Silent},
};

const PadRow& RowOf(PadKind kind) { return kRows[std::size_t(kind)]; }

JogStep StepOf(const PadRow& row, unsigned modifiers) {
  const std::size_t held = (modifiers & kShift ? 1 : 0) + (modifiers & kCommand ? 2 : 0);
  return held == 0 && (modifiers & kOption) ? row.withOption : row.steps[held];
}

struct Arrow {
  PadEvent event;
  Key key;
  const char* icon;
};
constexpr Arrow kArrows[] = {{PadEvent::Left, Key::Left, "nudge_left.svg"},
                             {PadEvent::Up, Key::Up, "nudge_up.svg"},
                             {PadEvent::Right, Key::Right, "nudge_right.svg"},
                             {PadEvent::Down, Key::Down, "nudge_down.svg"}};

std::optional<PadEvent> ArrowOf(Key key) {
  const Arrow* const found = std::ranges::find(kArrows, key, &Arrow::key);
  return found == std::end(kArrows) ? std::nullopt : std::optional(found->event);
}

// Shares of the radius: how far the center's button reaches, and where the arrows begin.
constexpr double kHub = 0.36, kRing = 0.42;

double RadiusOf(const CZR_Rect& view) { return double(std::min(view.Width(), view.Height())) / 2 - 1; }

// The arrow's button that points right, between two arcs of 86 degrees.
void AddSector(CZR_DrawContext& context, double radius) {
  // The corners lie 43 degrees above and below the middle. The control points bend the curve into an arc.
  const Point corner = Point{0.7314, 0.682} * radius, control = Point{1.0896, 0.2979} * radius;
  const Point innerCorner = corner * kRing, innerControl = control * kRing;
  context.MoveTo(corner.x, -corner.y);
  context.CurveTo(control.x, -control.y, control.x, control.y, corner.x, corner.y);
  context.LineTo(innerCorner.x, innerCorner.y);
  context.CurveTo(innerControl.x, innerControl.y, innerControl.x, -innerControl.y, innerCorner.x, -innerCorner.y);
  context.ClosePath();
}

}  // namespace

void CZR_VyrnControlBladeMover::SetDevice(CZR_VyrnDevice* device, std::optional<PadKind> kind) {
  Release(false);
  m_device = device;
  m_hasJob = false;
  if (device) m_kind = kind.value_or(device->GetCutter().GetTraits().pad);
  Redraw();
}

void CZR_VyrnControlBladeMover::SetPadMode(Mode mode) {
  if (std::exchange(m_mode, mode) != mode) Redraw();
}

void CZR_VyrnControlBladeMover::EnablePad(bool enabled) {
  if (!enabled) Release(false);
  m_isEnabled = enabled;
  Enable(enabled);
}

bool CZR_VyrnControlBladeMover::LearnPosition() {
  if (!RowOf(m_kind).asksPosition) return true;
  const auto isKnown = std::make_shared<bool>();
  if (IsLive()) ZR_TalkTo(*m_device, [device = m_device, isKnown] { *isKnown = device->QueryPosition(); });
  return *isKnown;
}

void CZR_VyrnControlBladeMover::ReportPosition() {
  if (m_device && m_mode != Plain && LearnPosition()) m_OnPosition.Fire(PadEvent::Report);
}

bool CZR_VyrnControlBladeMover::BeginDeviceJob() {
  if (!ZR_ConnectDevice(*m_device, nullptr)) return false;
  ZR_TalkTo(*m_device, [device = m_device] { device->BeginJob(); });
  m_hasJob = true;
  return true;
}

std::optional<PadEvent> CZR_VyrnControlBladeMover::HitTest(Point at) const {
  const CZR_Rect view = GetClientRect();
  const Point from = (at - Point{double(view.Width()), double(view.Height())} * 0.5) * (1 / RadiusOf(view));
  const double distance = std::hypot(from.x, from.y);
  if (distance <= kHub) return PadEvent::Center;
  if (distance < kRing || distance > 1) return std::nullopt;
  if (std::abs(from.x) > std::abs(from.y)) return from.x < 0 ? PadEvent::Left : PadEvent::Right;
  return from.y < 0 ? PadEvent::Up : PadEvent::Down;
}

void CZR_VyrnControlBladeMover::OnMouseDown(const MouseEvent& event) {
  const std::optional<PadEvent> hit = HitTest(event.at);
  if (!IsLive() || event.button != 0 || !hit || (hit == PadEvent::Center && !HasCenter())) return;
  const PadRow& row = RowOf(m_kind);
  Press(*hit, event.clicks == 2 && row.doubleClickIsFast ? Fast : StepOf(row, event.modifiers), true);
}

void CZR_VyrnControlBladeMover::Press(PadEvent button, JogStep step, bool byMouse) {
  const bool wasConnected = m_device->IsConnected();
  if (!byMouse && RowOf(m_kind).keysBeginJob && !m_hasJob && !BeginDeviceJob()) return;
  if (button == PadEvent::Report) return ReportPosition();
  if (m_filter && !m_filter()) return;
  if (button == PadEvent::Center) return PressCenter();
  PressArrow(button, step);
  if (!wasConnected && m_device->IsConnected()) Release(byMouse);  // the wait window has got the release
}

void CZR_VyrnControlBladeMover::PressCenter() {
  Release(false);
  m_pressed = PadEvent::Center;
  Redraw();
  if (RowOf(m_kind).center == PadRow::AtPress) return m_OnPosition.Fire(PadEvent::Center);
  if (RowOf(m_kind).center == PadRow::AsReport) ReportPosition();
}

void CZR_VyrnControlBladeMover::PressArrow(PadEvent arrow, JogStep step) {
  if (m_isRunning && m_pressed == arrow) return;  // the key repeats
  Release(false);
  m_pressed = arrow;
  Redraw();
  if (m_mode == Forward) return m_OnForward.Fire(arrow);
  const JogDirection direction =
      RowOf(m_kind).directions[std::size_t(std::ranges::find(kArrows, arrow, &Arrow::event) - kArrows)];
  // Shared, as ZR_TalkTo may return before the talk has begun: when a timer presses the arrow during another talk.
  const auto runs = std::make_shared<bool>();
  m_hasJob = m_isRunning = true;  // a release during the talk stops the head
  ZR_TalkTo(*m_device, [device = m_device, direction, step, runs] {
    if (!device->IsConnected()) return;
    *runs = device->BeginContinuousMove(direction, step);
    if (!*runs) device->Jog(direction, step);
  });
  m_isRunning = m_isRunning && *runs;
  if (!*runs && RowOf(m_kind).tellsOfJogs) m_OnPosition.Fire(arrow);
}

void CZR_VyrnControlBladeMover::Release(bool byMouse) {
  const std::optional<PadEvent> pressed = std::exchange(m_pressed, {});
  if (!pressed) return;
  Redraw();
  // After a click on an arrow the head is told to stop in any case, also if it only jogs.
  if (!std::exchange(m_isRunning, false) && !(byMouse && pressed != PadEvent::Center)) return;
  ZR_TalkTo(*m_device, [device = m_device] {
    if (device->IsConnected()) device->EndContinuousMove();
  });
}

void CZR_VyrnControlBladeMover::OnMouseUp(const MouseEvent& event) {
  if (event.button != 0) return;
  const bool confirms = m_pressed == PadEvent::Center && HitTest(event.at) == PadEvent::Center &&
                        RowOf(m_kind).center == PadRow::AtRelease;
  Release(true);
  if (confirms && LearnPosition()) m_OnPosition.Fire(PadEvent::Center);
}

bool CZR_VyrnControlBladeMover::OnKeyDown(const KeyEvent& event) {
  const PadRow& row = RowOf(m_kind);
  const std::optional<PadEvent> arrow = ArrowOf(event.key);
  if (!IsLive() || !(arrow || (event.key == Key::Return && row.takesReturn))) return false;
  Press(arrow.value_or(PadEvent::Report), StepOf(row, event.modifiers), false);
  return true;
}

bool CZR_VyrnControlBladeMover::OnKeyUp(const KeyEvent& event) {
  const std::optional<PadEvent> arrow = ArrowOf(event.key);
  if (arrow && arrow == m_pressed) Release(false);
  return arrow.has_value();
}

void CZR_VyrnControlBladeMover::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Theme theme = ZR_GetTheme();
  const CZR_Rect view = GetClientRect();
  const Point center{double(view.Width()) / 2, double(view.Height()) / 2};
  const double radius = RadiusOf(view);
  const bool isLive = IsLive() && IsEnabled();
  const auto fillButton = [&](PadEvent button, const char* icon, Point at) {
    const bool isPressed = m_pressed == button;
    context.SetColor(isPressed ? theme.selection : isLive ? theme.base : theme.window);
    context.Fill(true);
    context.SetColor(isPressed ? theme.accent : theme.line);
    context.SetLineWidth(1);
    context.Stroke();
    ZR_DrawThemedIcon(context, icon, ZR_SquareAround(at, radius * 0.4), isLive ? 1 : 0.4);
  };
  if (HasCenter()) {
    context.AddCircle(center.x, center.y, radius * kHub);
    fillButton(PadEvent::Center, m_mode == Cut ? "cut.svg" : "confirm.svg", center);
  }
  for (const Arrow& arrow : kArrows) {
    const Point way = *ZR_GetArrowDirection(arrow.key);
    context.Save();
    context.Translate(center.x, center.y);
    context.Rotate(std::atan2(way.y, way.x) / kDegree);
    AddSector(context, radius);
    context.Restore();  // the path stays as it was drawn
    fillButton(arrow.event, arrow.icon, center + way * (radius * 0.72));
  }
}
