// All that is set for one laser job, and its sixteen pens. Plain values; lengths are inches.
#pragma once

#include <array>
#include <vector>

#include "cutting/models/EngraverModel.h"

enum class MarkMode : long { OneBit, ByColor, Grey, Stamp };
// Home, WithoutHome: the job lies on the bed as on the page, and the head then goes home, or stays. Relative: the
// page's corner is where the head waits. Center: the job's middle is there.
enum class EngravePosition : long { Home, WithoutHome, Relative, Center };
// True: the job counts from where the head is, or from a start point; else it lies on the bed as on the page.
constexpr bool ZR_CountsFromHead(EngravePosition position) {
  return position == EngravePosition::Relative || position == EngravePosition::Center;
}
enum class Halftone : long { Ordered, Diffusion };

struct PulseWidth {
  long width, mostFrequency;
  long usualFrequency30, usualFrequency60;  // by the laser's class
};
std::span<const PulseWidth> ZR_PulseWidths();

struct CZR_VyrnEngravePen {
  static constexpr long kPpiOff = 1525;  // the laser sets its pulses itself
  enum Pulse : long { Pulsed = 1, Continuous };

  unsigned color = 0;             // 0x00BBGGRR
  double speed = 50, power = 50;  // percent
  long ppi = 400;                 // pulses on an inch of the way
  long frequency = 30;            // of the pulses, in kilohertz
  long pulse = Pulsed, wave = 0;
  double zOffset = 0;  // millimetres out of focus
  bool fiber = false, rasterEnabled = true, vectorEnabled = true;
  bool airAssist = false, autoFocus = false, focusOffsetEnabled = false;
  bool optionD = false;     // an extra straight cut at the end of the last path
  double optionDValue = 0;  // its length in millimetres
  long repeat = 1, pulseWidth = 1;

  bool IsPpiOff() const { return ppi == kPpiOff; }
  std::size_t GetPulseWidthIndex() const;  // in ZR_PulseWidths; 0 for one that is not there
  long GetPulseWidthCode() const { return long(GetPulseWidthIndex()) + 1; }
  long GetMostFrequency(const EngraverModel& model) const;  // 0: the user cannot set it

  friend bool operator==(const CZR_VyrnEngravePen&, const CZR_VyrnEngravePen&) = default;
};

struct CZR_VyrnEngravePenPalette : std::array<CZR_VyrnEngravePen, 16> {
  static constexpr std::size_t kDefaultPen = 0;  // of jobs that do not go by colour

  CZR_VyrnEngravePenPalette();
  std::size_t FindNearestPen(unsigned packedColor) const;  // the first of those that are as near
};

struct CZR_VyrnEngravePreset {
  static constexpr long kAllAsRaster = 1;  // a vectorFunction: lines are engraved, too. With 0, 2 and 3 they are cut

  MarkMode markMode = MarkMode::OneBit;
  long resolutionIndex = 2;
  bool mirror = false, invert = false;
  bool immediate = false;   // the laser starts without a key on it
  bool useAccArea = false;  // the job may use the area where the head speeds up
  bool preview = false;     // kept for files alone

  long scalingX = 0, scalingY = 0;  // thousandths by which the job is stretched
  EngravePosition position = EngravePosition::Home;
  bool bottomUp = false;
  double posX = 0, posY = 0;
  bool useSmartCenter = false;  // with Center: the laser is told so, and takes only what fits its field
  bool useOriginal = false;     // the job starts at posX, posY
  bool borderCheck = false;     // around what is inverted
  double borderHorizontalMargin = 10 / 25.4, borderVerticalMargin = 10 / 25.4;
  long vectorFunction = 0;
  bool clusterCheck = false;  // objects that lie apart are engraved one after the other
  double clusterDist = 30 / 25.4;
  bool lowSpeed = false;    // "Enhanced", as users read it
  long extraMode = 0;       // one of three modes that some lasers have: what they do is not documented
  bool noSkipWhite = true;  // else rows that burn nothing are skipped

  long factor = 0;  // of "image tuning": the laser gets the number as it is
  double fieldX = 1, fieldY = 1, rotaryDiameter = 1, rotaryOffset = 0;
  bool rotary = false;

  long contrast = 0;
  Halftone halftone = Halftone::Diffusion;  // suits photographs
  long ditherMatrix = 8, ditherPattern = 0;
  bool ditherEnhance = false;
  long errorDiffusionType = 0;  // Floyd and Steinberg; Stucki; Jarvis, Judice and Ninke

  double pitch = 0.3;  // millimetres
  long stampCurve = 0, stampLevelSpan = 14;

  CZR_VyrnEngravePenPalette pens{};

  // The home position is on the bed, where no round piece lies. Once that is off, the chosen position counts again.
  EngravePosition GetPosition() const {
    return rotary && position == EngravePosition::Home ? EngravePosition::WithoutHome : position;
  }
  bool CanInvert() const { return markMode == MarkMode::OneBit || markMode == MarkMode::Stamp; }
  long GetResolutionDpi() const;  // as users read it
  bool SetResolutionDpi(long dpi);
  CZR_Point<long> GetResolution(const EngraverModel& model) const;  // the laser's own, along x and y

  friend bool operator==(const CZR_VyrnEngravePreset&, const CZR_VyrnEngravePreset&) = default;
};

struct ResolutionChoice {
  long index, shownDpi;
};
std::vector<ResolutionChoice> ZR_ListResolutions(const EngraverModel& model);
