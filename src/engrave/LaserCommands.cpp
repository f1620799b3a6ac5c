/*
 * Turns a preset and the abilities of a model into the escape sequences that stand around the
 * pixels and paths of a job. Nothing is sent here: the functions return bytes, and their caller
 * keeps the order of header, pen table, raster set-up, bands, vector block and trailer. What the
 * model can do decides which sections are written. Bands repeat the values of their own pen, since
 * the raster set-up holds those of the default pen.
 */
#include "engrave/LaserCommands.h"

#include <cmath>

namespace {

using Pen = CZR_VyrnEngravePen;

// Adding a half before the cast rounds to the nearest tenth, from 0 upward: 12.36 becomes 124, and
// 12.34 becomes 123.
long Tenths(double percent) { return long(percent * 10 + 0.5); }

std::string Effort(const Pen& pen, const EngraverModel& model) {
  std::string text = ZR_LaserCommand("!r%dI", Tenths(pen.speed)) + ZR_LaserCommand("!r%dK", Tenths(pen.speed)) +
                     ZR_LaserCommand("!r%dP", Tenths(pen.power));
  if (model.Has(LaserFeatures::Hybrid)) {
    text += ZR_LaserCommand("!r%dF", pen.frequency) + ZR_LaserCommand("!r%02dW", pen.wave);
  }
  return text;
}

// Hybrid lasers want these 256 bytes before every job, always the same. What they mean is not documented. They look
// like percents of power: 128 that rise to 100, and 128 of 50.
std::string HybridTable() {
  std::string table{100, 50, 0,  0,  0,  0,  0,  10, 20, 25, 30, 30, 30, 30, 30,
                    30,  30, 35, 40, 45, 50, 56, 62, 66, 70, 75, 80, 85, 90, 95};
  // `append` takes the count first: 30 listed values and 98 more make 128, and the last 128 fill
  // up the 256 that the command before the table announces.
  return table.append(98, 100).append(128, 50);
}

}  // namespace

std::string LaserCommands::JobHeader() const {
  std::string text = ZR_LaserCommand("%%-12345X") + ZR_LaserCommand("E");
  if (preset.rotary) text += ZR_LaserCommand("!s%dR", std::lround(preset.rotaryDiameter * 25400));
  return text + ZR_LaserCommand("!r%dA", int(preset.useAccArea)) + ZR_LaserCommand("!m%dN%s", 8, "Graphic1");
}

std::string LaserCommands::PenTableText() const {
  std::string text;
  // A section is a letter and, for each of the 16 pens, a value of four digits: 64 bytes.
  const auto add = [&](char section, long (*value)(const Pen&)) {
    // The 64 is fixed, but `%04d` only pads: a value above 9999 would make the section longer than
    // announced. A speed of 100 just fits, as 1000.
    text += ZR_LaserCommand("!v64") + section;
    for (const Pen& pen : preset.pens) text += ZR_FormatText("%04d", value(pen));
  };
  text += ZR_LaserCommand("!v16R");
  // One digit for each pen here, so the section is 16 bytes long.
  for (const Pen& pen : preset.pens) text += pen.IsPpiOff() ? '0' : '1';
  add('I', [](const Pen& pen) { return pen.ppi; });
  add('V', [](const Pen& pen) { return Tenths(pen.speed); });
  add('P', [](const Pen& pen) { return Tenths(pen.power); });
  // An offset of 2.5 gives 475, and one of -2.5 gives 525.
  add('Z', [](const Pen& pen) { return 500 - long(pen.zOffset * 10); });  // 500: in focus
  if (model.Has(LaserFeatures::FrequencySet)) add('F', [](const Pen& pen) { return pen.frequency; });
  // The pulse mode stands in the hundreds, and its width or its wave behind it.
  if (model.HasPulseWidth()) {
    add('M', [](const Pen& pen) { return Pen::Pulsed * 100 + pen.GetPulseWidthCode(); });
  } else if (model.Has(LaserFeatures::FrequencySet)) {
    // A pulse of 2 with wave 5 gives 205. A wave of 100 or more would spill into the digit of the
    // pulse.
    add('M', [](const Pen& pen) { return pen.pulse * 100 + pen.wave; });
  }
  return text;
}

std::vector<std::string> LaserCommands::PenTableBytes() const {
  std::string sources = ZR_LaserCommand("!v16S"), switches = ZR_LaserCommand("!v16D");
  for (const Pen& pen : preset.pens) {
    sources += char(pen.fiber);
    // Two switches share a byte: 1 for the focus, 2 for the air, 3 for both.
    switches += char(pen.autoFocus + 2 * pen.airAssist);
  }
  if (!model.Has(LaserFeatures::Hybrid)) return {switches};
  return {sources, switches, ZR_LaserCommand("!r256S") + HybridTable()};
}

std::string LaserCommands::RasterSetup() const {
  const Pen& pen = preset.pens[preset.pens.kDefaultPen];
  const CZR_Point<long> dpi = preset.GetResolution(model);
  std::string text = ZR_LaserCommand("*t%dR", dpi.x) + ZR_LaserCommand("&u%dD", dpi.y) +
                     ZR_LaserCommand("!r%+dN", preset.factor) + ZR_LaserCommand("%%1A") + Effort(pen, model);
  if (pen.autoFocus && pen.focusOffsetEnabled) text += Pulse();
  text += ZR_LaserCommand("!m%dS", int(preset.immediate)) + ZR_LaserCommand("!s%dS", int(preset.lowSpeed));
  if (preset.useSmartCenter && preset.position == EngravePosition::Center) text += ZR_LaserCommand("*v1D");
  if (model.Has(LaserFeatures::ExtraModes)) text += ZR_LaserCommand("!r%dE", preset.extraMode);
  return text;
}

std::string LaserCommands::BandHeader(const Pen& pen, const CZR_Rect& band, long number) const {
  // Indexed by the mark mode without a check, so a new mode needs an entry here.
  constexpr int kRowKinds[] = {1, 1, 3, 4};  // by the mark mode
  std::string text = ZR_LaserCommand("!r%dM", kRowKinds[std::size_t(preset.markMode)]) +
                     ZR_LaserCommand("!r%dB", int(preset.bottomUp)) + Effort(pen, model);
  if (model.Has(LaserFeatures::Hybrid)) text += ZR_LaserCommand("!r%dH", int(pen.fiber));
  if (pen.airAssist) text += ZR_LaserCommand("!r2D");
  // The width is rounded up to whole bytes of eight pixels: 1001 becomes 1008, and 1000 stays.
  return text + ZR_LaserCommand("*r%dT", band.Height()) + ZR_LaserCommand("*r%dS", (band.Width() + 7) / 8 * 8) +
         ZR_LaserCommand("*b%dM", 1) + ZR_LaserCommand("*r%dA", number);
}

// Takes back the air that BandHeader switched on, so both need the same pen. The pulse has to
// follow the switch to make it act.
std::string LaserCommands::BandEnd(const Pen& pen) {
  return ZR_LaserCommand("*rC") + (pen.airAssist ? ZR_LaserCommand("!r0D") + Pulse() : "");
}

std::string LaserCommands::Pulse() { return ZR_LaserCommand("*r1A") + ZR_LaserCommand("*rC"); }
std::string LaserCommands::VectorStart() { return ZR_LaserCommand("%%%dB;PR;", 1); }
// The first part has no escape character because the vector block is still open; `%1A` then leaves
// it.
std::string LaserCommands::VectorEnd() { return "PU;ZS0;RS0;" + ZR_LaserCommand("%%1A"); }

std::string LaserCommands::TestFrame() {
  // Moves are relative after `PR`: the pen goes 1016 steps across and 508 up, then draws four
  // sides that add up to zero, so the frame closes.
  return VectorStart() + "SP1;PU1016,508;PD1016,0;PD0,508;PD-1016,0;PD0,-508;" + VectorEnd();
}

std::string LaserCommands::JobTrailer() { return ZR_LaserCommand("E") + ZR_LaserCommand("%%-12345X"); }
