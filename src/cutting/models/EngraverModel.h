// What tells KOV's laser engravers apart. Nobody compares a model's index: all that differs stands in its row.
#pragma once

#include "core/Flags.h"
#include "geometry/Point.h"

enum class LaserFeatures : unsigned {
  None = 0,
  Fiber = 0x1,             // every pen is a fiber pen, and has a pulse width
  SelectableSource = 0x2,  // each pen chooses its source; those of the fiber have a pulse width
  ShowsSource = 0x4,       // each pen chooses its source; none has a pulse width
  FrequencySet = 0x8,      // the pen table has the frequencies
  Hybrid = 0x10,           // the pen table has the sources; bands have frequency, wave and source
  PulseModes = 0x20,       // pulsed, or a continuous wave
  NoWave = 0x40,
  NoFocusOffset = 0x80,
  NoOptionD = 0x100,   // no extra cut at the end of a job
  ExtraModes = 0x200,  // the user chooses one of three modes for the laser
  FinestResolution = 0x400,
  EvenResolutions = 0x800,  // fewer, and alike on both axes
  NoRotary = 0x1000,
  NarrowRotary = 0x2000,   // the field is narrower with it
  SmallRotary = 0x4000,    // it takes thinner pieces
  NoShift = 0x8000,        // jobs that are placed as on the page are not moved to the right
  NoStartShift = 0x10000,  // nor those with a start point
};

struct EngraverModel {
  const char* name;
  Point bedMillimetres;
  LaserFeatures features = LaserFeatures::None;
  int laserClass = 30;  // or 60: the usual frequencies for pulse widths go by it
  // The greatest frequency and the last of the numbered wave forms. 0: it is not the user's to set, but for pulse
  // widths.
  long mostFrequency = 0, mostWave = 0;

  constexpr Point GetBed() const { return {bedMillimetres.x / 25.4, bedMillimetres.y / 25.4}; }  // inches
  constexpr bool Has(LaserFeatures any) const { return HasAny(features, any); }
  constexpr bool HasPulseWidth() const { return Has(LaserFeatures::Fiber | LaserFeatures::SelectableSource); }
};
