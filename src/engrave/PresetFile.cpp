/*
 * Turns a preset into text and back, and holds its values within their ranges, all driven by
 * tables of fields. Each Field ties a key to a member, to a pair of functions or to a fixed text,
 * and the table of sections gives the order in the text. Reading fills a default preset line by
 * line without checking the numbers; then ZR_LimitPreset clamps them and drops what the model or
 * other values rule out. Writing puts the values down as they are, without limits.
 */
#include "engrave/PresetFile.h"

#include <cmath>

#include "core/text/Numbers.h"

namespace {

using Preset = CZR_VyrnEngravePreset;
using Pen = CZR_VyrnEngravePen;
using namespace EngraveRange;

// Micrometres in an inch: a margin of 0.5 is written as 12700, and read back as 12700 / 25400.
constexpr double kMicrometres = 25400;
constexpr EngraveLimits kLength{0, 10000};  // beyond every mat
constexpr std::size_t kLongestLine = 255;
// Headers are counted as they turn up, so a section that comes twice counts twice.
constexpr int kFewestSections = 5;

// Owner is the preset or one of its pens. The scale applies to double members alone. A long or
// double member needs a range in its table: the default, 0 to 0, would make Limit set it to 0.
template <class Owner>
struct Field {
  struct Coded {  // the file has something else than the member
    long (*get)(const Owner&);
    void (*set)(Owner&, long);
  };

  std::string_view key;
  std::variant<const char*, bool Owner::*, long Owner::*, double Owner::*, Coded> value;  // a text is always the same
  EngraveLimits range{};
  double scale = 1;  // of the number in the file

  // Null unless the field holds a member of just this type, which is how Write, Read and Limit
  // pick their case.
  template <class T>
  T* In(Owner& owner) const {
    const auto* const member = std::get_if<T Owner::*>(&value);
    return member ? &(owner.**member) : nullptr;
  }

  CZR_String Write(Owner& owner) const {
    if (const auto* const text = std::get_if<const char*>(&value)) return *text;
    if (const auto* const coded = std::get_if<Coded>(&value)) return std::to_string(coded->get(owner));
    // A speed of 12.5 with scale 10 becomes 125. Finer digits are lost: 12.54 gives 125 as well.
    if (const double* const number = In<double>(owner)) return std::to_string(std::lround(*number * scale));
    return std::to_string(In<long>(owner) ? *In<long>(owner) : *In<bool>(owner));
  }

  // Stores the number unclamped, so Limit has to follow. A fixed text matches no case and is left
  // alone. Only 1 sets a flag; 2 clears it.
  void Read(Owner& owner, long number) const {
    if (const auto* const coded = std::get_if<Coded>(&value)) coded->set(owner, number);
    if (bool* const flag = In<bool>(owner)) *flag = number == 1;
    if (long* const whole = In<long>(owner)) *whole = number;
    if (double* const real = In<double>(owner)) *real = double(number) / scale;
  }

  void Limit(Owner& owner) const {
    // Coded fields without a range pass untouched: the color channels, the resolution and the
    // immediate start.
    if (const auto* const coded = std::get_if<Coded>(&value); coded && range.most > range.least) {
      coded->set(owner, std::clamp(coded->get(owner), long(range.least), long(range.most)));
    }
    if (long* const whole = In<long>(owner)) *whole = std::clamp(*whole, long(range.least), long(range.most));
    if (double* const real = In<double>(owner)) *real = std::clamp(*real, range.least, range.most);
  }
};

// Red is the lowest byte of the color, then come green and blue: 0xFF8000 has R 0, G 128 and B
// 255. Setting one channel keeps the others, and takes just the low byte of the number, so 300
// becomes 44.
template <int kShift>
constexpr Field<Pen>::Coded kChannel{
    [](const Pen& pen) -> long { return pen.color >> kShift & 0xFF; },
    [](Pen& pen, long value) { pen.color = (pen.color & ~(0xFFu << kShift)) | unsigned(value & 0xFF) << kShift; }};

// In the text, each key stands behind PEN and the pen's number. A key listed twice is written
// twice, but its first entry reads both lines, so the later line wins.
constexpr Field<Pen> kPenFields[] = {
    {"R", kChannel<0>},
    {"G", kChannel<8>},
    {"B", kChannel<16>},
    {"POWER", &Pen::power, kPower},
    {"SPEED", &Pen::speed, kSpeed, 10},
    {"RAST", &Pen::rasterEnabled},
    {"VECT", &Pen::vectorEnabled},
    {"PPI", &Pen::ppi, kPpi},
    {"FREQ", &Pen::frequency, {1, 4000}},
    {"BLOWR", &Pen::airAssist},
    {"BLOWV", "0"},
    {"AUTOFOCUS", &Pen::autoFocus},
    {"FIBER", &Pen::fiber},
    {"FREQ", &Pen::frequency, {1, 4000}},  // other readers of these files expect it twice
    {"WAVE", &Pen::wave, {0, 63}},
    {"PULSE", &Pen::pulse, {Pen::Pulsed, Pen::Continuous}},
    {"REPEAT", &Pen::repeat, kRepeat},
    {"USE_FOCUS_OFFSET", &Pen::focusOffsetEnabled},
    {"FOCUS_OFFSET", &Pen::zOffset, kFocusOffset, 1000},
    {"PULSE_WIDTH", &Pen::pulseWidth, {1, 500}},
    {"USE_OPTION_D", &Pen::optionD},
    {"OPTION_D", &Pen::optionDValue, kOptionD, 1000},
};

// Lets an enum member be written and read as its number. The cast takes whatever the file has, so
// each use comes with a range for Limit.
template <auto kMember>
constexpr Field<Preset>::Coded kChoice{[](const Preset& preset) { return long(preset.*kMember); },
                                       [](Preset& preset, long value) {
                                         preset.*kMember =
                                             static_cast<std::remove_cvref_t<decltype(preset.*kMember)>>(value);
                                       }};

constexpr Field<Preset> kVersion[] = {{"VERSION", "301"}};
constexpr Field<Preset> kOptions[] = {
    {"MARK_MODE", kChoice<&Preset::markMode>, {0, double(MarkMode::Stamp)}},
    {"RESOLUTION", Field<Preset>::Coded{[](const Preset& preset) { return preset.GetResolutionDpi(); },
                                        [](Preset& preset, long dpi) { preset.SetResolutionDpi(dpi); }}},
    {"PPI", "0"},
    {"MIRROR", &Preset::mirror},
    {"INVERT", &Preset::invert},
    // Written, but never read: it is a setting of the engraver, and no preset may start the laser.
    {"IMMEDIATE",
     Field<Preset>::Coded{[](const Preset& preset) { return long(preset.immediate); }, [](Preset&, long) {}}},
    {"USE_ACC_AREA", &Preset::useAccArea},
    {"PREVIEW", &Preset::preview},
    {"MATERIAL", ""},
};
constexpr Field<Preset> kAdvanced[] = {
    {"SCALING_X", &Preset::scalingX, kScaling},
    {"SCALING_Y", &Preset::scalingY, kScaling},
    {"BORDER_CHECK", &Preset::borderCheck},
    {"BORDER_VERTICAL_MARGIN", &Preset::borderVerticalMargin, kLength, kMicrometres},
    {"BORDER_HORIZONTAL_MARGIN", &Preset::borderHorizontalMargin, kLength, kMicrometres},
    {"POSITION", kChoice<&Preset::position>, {0, double(EngravePosition::Center)}},
    {"VECTOR_FUNCTION", &Preset::vectorFunction, {0, 3}},
    {"BOTTOM_UP", &Preset::bottomUp},
    {"CLUSTER_CHECK", &Preset::clusterCheck},
    {"CLUSTER_DIST", &Preset::clusterDist, kLength, kMicrometres},
    {"NO_SKIP_WHITE", &Preset::noSkipWhite},
    {"LOW_SPEED", &Preset::lowSpeed},
    {"USE_ORIGINAL", &Preset::useOriginal},
    {"USE_smartcenter", &Preset::useSmartCenter},
    {"POSX", &Preset::posX, kLength, kMicrometres},
    {"POSY", &Preset::posY, kLength, kMicrometres},
    {"BANDINGREE", "0"},
    {"EXTRA_MODE", &Preset::extraMode, {0, 2}},
};
constexpr Field<Preset> kPaper[] = {
    {"FIELD_X", &Preset::fieldX, kLength, kMicrometres},
    {"FIELD_Y", &Preset::fieldY, kLength, kMicrometres},
    {"UNIT", "0"},
    {"DUAL_HEAD", "0"},
    {"ROTARY", &Preset::rotary},
    {"RO_OFFS", &Preset::rotaryOffset, kRotaryOffset, kMicrometres},
    {"RO_DIAM", &Preset::rotaryDiameter, kLength, kMicrometres},
    {"EXTEND", "0"},
};
constexpr Field<Preset> kRaster[] = {
    {"CONTRAST", &Preset::contrast, kContrast},
    {"HALFTONE", kChoice<&Preset::halftone>, {0, double(Halftone::Diffusion)}},
    {"DITHER_MX", &Preset::ditherMatrix, {2, 10}},
    {"DITHER_PT", &Preset::ditherPattern, {0, 3}},
    {"DITHER_ENHANCE", &Preset::ditherEnhance},
    {"ERR_DIFFU_TYPE", &Preset::errorDiffusionType, {0, 2}},
};
constexpr Field<Preset> kStamp[] = {
    {"PITCH", &Preset::pitch, kPitch, 100},
    {"CURVE", &Preset::stampCurve, kStampCurve},
    {"LEVEL_SPAN", &Preset::stampLevelSpan, kStampSpan},
};
constexpr Field<Preset> kImageTuning[] = {{"FACTOR", &Preset::factor, kTuning}};

// [PEN] has no fields here, since its lines belong to single pens and go through kPenFields.
// [LANGUAGE] is not written, but listing it keeps its lines from being read as those of the
// section before.
constexpr struct Section {
  std::string_view header;
  std::span<const Field<Preset>> fields{};
  const char* levelKey = "";  // of a table that is always the same
  int levels = 0;
} kSections[] = {{"[VERSION]", kVersion},
                 {"[OPTION]", kOptions},
                 {"[PEN]"},
                 {"[ADVANCE]", kAdvanced},
                 {"[PAPER]", kPaper},
                 {"[RASTER]", kRaster},
                 {"[STAMP]", kStamp, "LEVEL_", 16},
                 {"[LASER_TUNING]", {}, "LEVEL1_", 32},
                 {"[IMAGE_TUNING]", kImageTuning},
                 {"[LANGUAGE]"}};
// Picked by index, so a section inserted before one of these shifts it. They are recognised by
// address: loops over kSections have to go by reference, as a copy would match none.
constexpr const Section &kVersionSection = kSections[0], &kPenSection = kSections[2], &kUnwritten = kSections[9];
// In percent. The longer table goes on with the last one.
constexpr int kLevels[] = {0, 6, 13, 19, 26, 33, 39, 46, 53, 59, 66, 73, 79, 86, 93, 100};

// A key that the table lacks is skipped. That is how MACH_NAME and the level tables, which are
// only written, pass by.
template <class Owner>
void ReadField(std::span<const Field<Owner>> fields, Owner& owner, std::string_view key, long number) {
  const auto found = std::ranges::find(fields, key, &Field<Owner>::key);
  if (found != fields.end()) found->Read(owner, number);
}

void ReadLine(std::string_view line, const Section& section, Preset& preset) {
  line.remove_prefix(std::min(line.find_first_not_of('='), line.size()));
  const std::size_t equals = line.find('=');
  // An empty value, as in "MATERIAL=", changes nothing instead of being taken for a number.
  if (equals == line.npos || equals + 1 == line.size()) return;
  const std::string_view key = line.substr(0, equals);
  const long number = ZR_StringToLong(line.substr(equals + 1));
  if (&section != &kPenSection) return ReadField(section.fields, preset, key, number);
  for (std::size_t i = 0; i < preset.pens.size(); ++i) {
    const std::string pen = "PEN" + std::to_string(i + 1);
    // "PEN1" begins the keys of pen 10, too, but no field's name begins with a digit.
    if (key.starts_with(pen)) ReadField<Pen>(kPenFields, preset.pens[i], key.substr(pen.size()), number);
  }
}

void LimitPen(Pen& pen, const EngraverModel& model) {
  for (const Field<Pen>& field : kPenFields) field.Limit(pen);
  // Whole percents only, cut and not rounded: 45.9 becomes 45.
  pen.power = std::trunc(pen.power);
  pen.pulseWidth = ZR_PulseWidths()[pen.GetPulseWidthIndex()].width;
  // If the model gives 0 here, the field's own range of 1 to 4000 stands.
  if (const long most = pen.GetMostFrequency(model)) pen.frequency = std::min(pen.frequency, most);
  // A mostWave of 0 by itself sets no limit; together with NoWave it forces the wave to 0.
  if (model.mostWave > 0 || model.Has(LaserFeatures::NoWave)) pen.wave = std::min(pen.wave, model.mostWave);
  if (model.Has(LaserFeatures::Fiber)) pen.fiber = true;
  // No pane of such a model would show these options, nor let the user turn them off.
  if (model.Has(LaserFeatures::NoFocusOffset)) {
    pen.focusOffsetEnabled = false;
    pen.zOffset = 0;
  }
  if (model.Has(LaserFeatures::NoOptionD)) pen.optionD = false;
}

}  // namespace

// The order matters. Ranges come first, since later steps judge clamped values, such as the
// position. Rotary is dropped for models without it before it could turn the smart center off.
void ZR_LimitPreset(Preset& preset, const EngraverModel& model) {
  for (const Section& section : kSections) {
    for (const Field<Preset>& field : section.fields) field.Limit(preset);
  }
  for (Pen& pen : preset.pens) LimitPen(pen, model);
  if (model.Has(LaserFeatures::NoRotary)) preset.rotary = false;
  if (preset.rotary) preset.useSmartCenter = false;
  if (!ZR_CountsFromHead(preset.position)) preset.useOriginal = false;
  if (!preset.CanInvert()) preset.invert = false;
  // The list shows its first entry for a resolution that it does not have.
  if (!std::ranges::count(ZR_ListResolutions(model), preset.resolutionIndex, &ResolutionChoice::index)) {
    preset.resolutionIndex = 0;
  }
}

CZR_String ZR_WritePresetText(const Preset& original, const EngraverModel& model) {
  Preset preset = original;
  CZR_String text;
  for (const Section& section : kSections) {
    if (&section == &kUnwritten) continue;
    text += ZR_FormatText("%s\n", section.header);
    if (&section == &kVersionSection) text += ZR_FormatText("MACH_NAME=%s\n", model.name);
    for (const auto& field : section.fields) text += ZR_FormatText("%s=%s\n", field.key, field.Write(preset));
    for (int i = 0; i < section.levels; ++i) {
      text += ZR_FormatText("%s%d=%d\n", section.levelKey, i + 1, kLevels[std::min(i, 15)]);
    }
    for (std::size_t i = 0; &section == &kPenSection && i < preset.pens.size(); ++i) {
      for (const auto& field : kPenFields) {
        text += ZR_FormatText("PEN%d%s=%s\n", i + 1, field.key, field.Write(preset.pens[i]));
      }
    }
  }
  return text;
}

std::optional<Preset> ZR_ReadPresetText(std::string_view text, const EngraverModel& model) {
  Preset preset;
  const Section* section = nullptr;
  int sections = 0;
  while (!text.empty()) {
    // Without a line break in the first 255 characters, end is npos and the line takes what is
    // there: 300 characters are read as one line of 255 and another of 45. Each turn removes at
    // least one character, so the loop ends.
    const std::size_t end = text.substr(0, kLongestLine).find('\n');
    const std::string_view line = text.substr(0, std::min(end, kLongestLine));
    text.remove_prefix(line.size() + (end != text.npos));
    // Compares just the start, so a carriage return behind the bracket does no harm.
    const auto opens = [line](const Section& each) { return line.starts_with(each.header); };
    if (const Section* const opened = std::ranges::find_if(kSections, opens); opened != std::end(kSections)) {
      section = opened;
      ++sections;
    } else if (section) {
      ReadLine(line, *section, preset);
    }
  }
  if (sections < kFewestSections) return std::nullopt;
  ZR_LimitPreset(preset, model);
  return preset;
}
