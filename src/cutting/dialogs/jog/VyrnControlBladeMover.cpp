#include "cutting/dialogs/jog/VyrnControlBladeMover.h"

#include <numbers>

#include "cutting/dialogs/DeviceTalk.h"
#include "ui/Theme.h"

namespace {

using enum JogStep;

struct PadRow {
  enum Center { Silent, AtPress, AtRelease, AsReport };

  std::array<JogDirection, 4> directions;  // of left, up, right and down
  std::array<JogStep, 4> steps;            // plain, with Shift, with Command, with both
  JogStep withOption = Normal;
  Center center = AtPress;
  bool tellsOfJogs = false, takesReturn = false;
  bool asksPosition = false;  // else it is where it was sent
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

// In the order of PadKind.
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

constexpr struct {
  PadEvent arrow;
  Key key;
} kArrows[] = {
    {PadEvent::Left, Key::Left}, {PadEvent::Up, Key::Up}, {PadEvent::Right, Key::Right}, {PadEvent::Down, Key::Down}};

std::optional<PadEvent> ArrowOf(Key key) {
  const auto* const found = std::ranges::find_if(kArrows, [&](const auto& each) { return each.key == key; });
  return found == std::end(kArrows) ? std::nullopt : std::optional(found->arrow);
}

std::size_t PlaceOf(PadEvent arrow) {
  return std::size_t(std::ranges::find_if(kArrows, [&](const auto& each) { return each.arrow == arrow; }) - kArrows);
}

// The drawing has the radius 1.
constexpr double kHub = 0.36, kRing = 0.42;

double RadiusOf(const CZR_Rect& view) { return double(std::min(view.Width(), view.Height())) / 2 - 1; }

void AddArc(CZR_DrawContext& context, double radius, double from, double to, bool starts) {
  constexpr int kPieces = 16;
  for (int i = 0; i <= kPieces; ++i) {
    const double angle = std::lerp(from, to, double(i) / kPieces);
    const Point at{radius * std::cos(angle), radius * std::sin(angle)};
    starts&& i == 0 ? context.MoveTo(at.x, at.y) : context.LineTo(at.x, at.y);
  }
}

// The one that points right.
void AddSector(CZR_DrawContext& context) {
  constexpr double kHalf = std::numbers::pi / 4, kGap = 0.03;
  AddArc(context, 1, kGap - kHalf, kHalf - kGap, true);
  AddArc(context, kRing, kHalf - kGap / kRing, kGap / kRing - kHalf, false);
  context.ClosePath();
}

void StrokeThrough(CZR_DrawContext& context, std::initializer_list<Point> points) {
  context.MoveTo(points.begin()->x, points.begin()->y);
  for (const Point at : points) context.LineTo(at.x, at.y);
  context.Stroke();
}

void DrawScissors(CZR_DrawContext& context) {
  context.SetLineWidth(0.04);
  for (const double side : {-1, 1}) {
    StrokeThrough(context, {{0.13 * side, -0.21}, {-0.07 * side, 0.07}});
    context.AddCircle(-0.11 * side, 0.135, 0.07);
    context.Stroke();
  }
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
  Enable(m_isEnabled = enabled);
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
  return m_hasJob = true;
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
  const bool wasConnected = m_device->IsConnected();
  if (m_filter && !m_filter()) return;
  if (hit == PadEvent::Center) return PressCenter();
  const PadRow& row = RowOf(m_kind);
  const bool hasLostRelease = !wasConnected && m_device->IsConnected();  // to the wait window
  PressArrow(*hit, event.clicks == 2 && row.doubleClickIsFast ? Fast : StepOf(row, event.modifiers));
  if (hasLostRelease) Release(true);
}

void CZR_VyrnControlBladeMover::PressCenter() {
  Release(false);
  m_pressed = PadEvent::Center;
  Redraw();
  if (RowOf(m_kind).center == PadRow::AtPress) return m_OnPosition.Fire(PadEvent::Center);
  if (RowOf(m_kind).center == PadRow::AsReport) ReportPosition();
}

void CZR_VyrnControlBladeMover::PressArrow(PadEvent arrow, JogStep step) {
  if (m_isRunning && m_pressed == arrow) return;  // a key that repeats
  Release(false);
  m_pressed = arrow;
  Redraw();
  if (m_mode == Forward) return m_OnForward.Fire(arrow);
  const JogDirection direction = RowOf(m_kind).directions[PlaceOf(arrow)];
  const auto runs = std::make_shared<bool>();
  m_hasJob = m_isRunning = true;  // a release that comes meanwhile stops it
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
  const bool wasConnected = m_device->IsConnected();
  if (row.keysBeginJob && !m_hasJob && !BeginDeviceJob()) return false;
  if (!arrow) return ReportPosition(), true;
  if (m_filter && !m_filter()) return true;
  const bool hasLostRelease = !wasConnected && m_device->IsConnected();
  PressArrow(*arrow, StepOf(row, event.modifiers));
  if (hasLostRelease) Release(false);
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
  const double radius = RadiusOf(view);
  const bool isLive = IsLive() && IsEnabled();
  // Leaves the pen for its sign.
  const auto fillButton = [&](PadEvent button) {
    const bool isPressed = m_pressed == button;
    context.SetColor(isPressed ? theme.accent : isLive ? theme.base : theme.window);
    context.Fill(true);
    context.SetColor(isPressed ? theme.accent : theme.line);
    context.SetLineWidth(1 / radius);
    context.Stroke();
    context.SetColor(isPressed ? theme.base : isLive ? theme.text : theme.faintText);
    context.SetLineWidth(0.06);
  };
  context.Save();
  context.Translate(double(view.Width()) / 2, double(view.Height()) / 2);
  context.Scale(radius, radius);
  context.SetLineCap(1);
  context.SetLineJoin(1);
  if (HasCenter()) {
    context.AddCircle(0, 0, kHub);
    fillButton(PadEvent::Center);
    m_mode == Cut ? DrawScissors(context) : StrokeThrough(context, {{-0.16, 0.01}, {-0.05, 0.13}, {0.17, -0.12}});
  }
  context.Rotate(180);
  for (const auto& each : kArrows) {
    AddSector(context);
    fillButton(each.arrow);
    StrokeThrough(context, {{0.64, -0.14}, {0.78, 0}, {0.64, 0.14}});
    context.Rotate(90);
  }
  context.Restore();
}
