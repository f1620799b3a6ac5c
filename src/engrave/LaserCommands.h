// The fixed parts of a laser job, as bytes. Those of the pen table may be 0.
#pragma once

#include "core/text/String.h"
#include "engrave/VyrnEngravePreset.h"

template <class... Args>
std::string ZR_LaserCommand(FormatFor<std::type_identity_t<Args>...> format, const Args&... args) {
  return '\x1B' + ZR_FormatText(format, args...);
}

struct LaserCommands {
  const CZR_VyrnEngravePreset& preset;
  const EngraverModel& model;

  std::string JobHeader() const;
  std::string PenTableText() const;
  std::vector<std::string> PenTableBytes() const;  // what follows that, a write each
  std::string RasterSetup() const;
  // `band` is in pixels of the field. All bands and repeats of a job are numbered, from 1.
  std::string BandHeader(const CZR_VyrnEngravePen& pen, const CZR_Rect& band, long number) const;
  static std::string BandEnd(const CZR_VyrnEngravePen& pen);
  static std::string Pulse();  // an empty raster block, which makes the engraver act on what was said before
  static std::string VectorStart();
  static std::string VectorEnd();
  static std::string TestFrame();
  static std::string JobTrailer();
};
