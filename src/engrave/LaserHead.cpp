/*
 * Keeps track of the head and writes the commands that bring it to the next band, path or resting
 * place. The constructor fixes the start point and the offset of the field once, in pixels; the
 * public moves add that offset to their target and leave the rest to MoveTo. The caller must
 * report engraved rows and drawn steps in between, or the next relative move starts from the wrong
 * place.
 */
#include "engrave/LaserHead.h"

#include <cmath>

#include "engrave/LaserCommands.h"

namespace {

constexpr double kShift = 50 / 25.4;  // inches: most models count from this far before the field

double GetShift(const CZR_VyrnEngravePreset& preset, const EngraverModel& model) {
  // A rotary's own offset goes before what the model or the position would ask for.
  if (preset.rotary) return preset.rotaryOffset;
  if (!ZR_CountsFromHead(preset.GetPosition())) return model.Has(LaserFeatures::NoShift) ? 0 : kShift;
  return preset.useOriginal && !model.Has(LaserFeatures::NoStartShift) ? kShift : 0;
}

}  // namespace

LaserHead::LaserHead(const EngraveJob& job, const EngraverModel& model)
    : m_job(job),
      m_bedWidth(model.GetBed().x),
      m_isOnBed(!ZR_CountsFromHead(job.preset.GetPosition()) || job.preset.useOriginal) {
  const CZR_VyrnEngravePreset& preset = job.preset;
  // Without `useOriginal` the factor is 0, and just the shift is left.
  const Point start = Point{GetShift(preset, model), 0} + Point{preset.posX, preset.posY} * preset.useOriginal;
  m_start = ToPixels(start);
  m_offset = ToPixels(Point{GetShift(preset, model), 0} + job.GetOffset());
}

CZR_Point<long> LaserHead::ToPixels(Point inches) const {
  return {std::lround(inches.x * double(m_job.dpi.x)), std::lround(inches.y * double(m_job.dpi.y))};
}

std::string LaserHead::MoveToBand(CZR_Point<long> start, bool isFirst, bool isRepeat) {
  // The caller still says `isFirst` for repeats of the first band, so this is what makes them
  // relative at Home.
  const bool staysNear = isRepeat && m_job.preset.GetPosition() == EngravePosition::Home;
  return MoveTo(start + m_offset, isFirst && m_isOnBed && !staysNear, false);
}

std::string LaserHead::MoveToPath(Steps start, bool isFirst) {
  return MoveTo(ToPixels(Point{double(start.x), double(start.y)} * (1 / kStepsPerInch)) + m_offset,
                isFirst && m_isOnBed, true);
}

std::string LaserHead::ReturnAfterJob() {
  if (m_job.preset.GetPosition() == EngravePosition::Home) return MoveTo(ToPixels({m_bedWidth, 0}), false, true);
  if (m_job.preset.GetPosition() == EngravePosition::WithoutHome) return {};
  // Without a place on the bed, the target 0 takes back all moves since the job began.
  return MoveTo(m_isOnBed ? m_start : CZR_Point<long>{}, m_isOnBed, true);
}

// In the commands a number with a sign is a distance, and one without is a place on the bed.
std::string LaserHead::MoveTo(CZR_Point<long> target, bool isAbsolute, bool pulses) {
  // Paths count in steps, so these are turned into pixels first: after 508 steps at 500 dpi the
  // head is 250 pixels past `m_at`. This must come before both are reset.
  const CZR_Point<long> way =
      target - m_at - ToPixels(Point{double(m_steps.x), double(m_steps.y)} * (1 / kStepsPerInch));
  m_at = target;
  m_steps = {};
  std::string text;
  if (isAbsolute) {
    // A negative place would be read as a distance: the head goes to the bed's edge, and on from there.
    const CZR_Point<long> onBed{std::max(target.x, 0L), std::max(target.y, 0L)}, rest = target - onBed;
    // A target of -20 gives `*p0X` and then `*p-20X`.
    text = ZR_LaserCommand("*p%dX", onBed.x) + ZR_LaserCommand("*p%dY", onBed.y);
    if (onBed != target) text += ZR_LaserCommand("*p%+dX", rest.x) + ZR_LaserCommand("*p%+dY", rest.y);
  } else {
    text = ZR_LaserCommand("*p%+dX", way.x) + ZR_LaserCommand("*p%+dY", way.y);
  }
  const bool focuses = m_rasterPen && m_job.preset.pens[*m_rasterPen].autoFocus;
  if (pulses || focuses) text += LaserCommands::Pulse();
  // Pens count from 1 in the command, from 0 here.
  if (focuses) text += ZR_LaserCommand("!m%dA", *m_rasterPen + 1);
  return text;
}
