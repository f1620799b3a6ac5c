// The materials and blades that models come with. The first of a type is its default, unless another one says so.
// A material with the name of a custom entry is what that begins with, in place of the model's speed and force.
#pragma once

#include "cutting/models/CutterModel.h"

namespace Presets {

// Holds the starting values for materials and blades as constant arrays, which the trait sets of
// the models refer to. A row gives a speed and a pressure, and a kind of tool where it isn't for
// cutting. Values beyond these count through flags: a row names in its flags the extra fields it
// defines, so a field and its flag have to be changed together. Two tables are computed rather
// than written out, one to number its names and one to fill in depths.
inline constexpr auto kCut = ToolKind::Cut, kDraw = ToolKind::Draw;

// Among the presets for cutting, though it names the pen.
constexpr MaterialRow CuttingPen(long speed, long pressure) {
  // No type is given, which leaves the row among those for cutting. A row that really draws, like
  // the "Pen" of kCurio, says kDraw instead.
  return {.name = "Pen", .speed = speed, .pressure = pressure, .more = PresetValues::Blade};
}

// No row is marked as default, so "Copy Paper" is it by coming first; keep it there when adding
// materials.
inline constexpr MaterialRow kXyron[] = {{"Copy Paper", 10, 10}, {"Construction Paper", 10, 25},
                                         {"Cardstock", 5, 30},   {"Vellum", 3, 14},
                                         {"Vinyl", 8, 9},        CuttingPen(10, 10)};
// "Cardstock" comes first here, so "Copy Paper" needs its mark to be the default. "Pen" needs
// none, as the one row for drawing.
inline constexpr MaterialRow kCurio[] = {{"Cardstock", 5, 30},
                                         {"Chipboard", 1, 30},
                                         {"Construction Paper", 10, 25},
                                         {.name = "Copy Paper", .speed = 10, .pressure = 10, .isDefault = true},
                                         {"Fabric", 5, 30},
                                         {"Foil", 5, 30},
                                         {"Stencil", 2, 30},
                                         {"Vellum", 3, 14},
                                         {"Vinyl", 8, 9},
                                         {"Pen", 10, 10, kDraw}};
// Without its mark, "Auto Blade" would lose to "Blade", which stands before it. The pen has an
// offset and an overcut of 0, since its tip doesn't trail behind the centre as a blade's does.
inline constexpr BladeRow kCameo3Blades[] = {{"Blade", 18, 0, BladeValues::Offset},
                                             {.name = "Auto Blade",
                                              .offset = 18,
                                              .overcut = 0,
                                              .defined = BladeValues::Offset | BladeValues::Automatic,
                                              .isDefault = true},
                                             {.name = "Pen", .offset = 0, .overcut = 0, .type = kDraw}};

// The second pressure of 30 counts because the row also flags SecondPressure. kMoMo has the same
// speeds and pressures without that flag.
inline constexpr MaterialRow kSkyCut[] = {
    {.name = "Copy Paper", .speed = 10, .pressure = 50, .more = PresetValues::SecondPressure, .secondPressure = 30},
    {"Pen", 10, 50, kDraw}};
inline constexpr MaterialRow kMoMo[] = {{"Copy Paper", 10, 50}, {"Pen", 10, 50, kDraw}};
// Speeds are in the model's own slider range: 400 fits the 1 to 800 of the Spangletcut, but would
// be far outside the 1 to 12 of the SkyCut models.
inline constexpr MaterialRow kSpangletcut[] = {{"Copy Paper", 400, 70}, {"Pen", 400, 60, kDraw}};
inline constexpr MaterialRow kTamber[] = {{"Copy Paper", 4, 50}, {"Pen", 4, 30, kDraw}};
inline constexpr MaterialRow kOrbit[] = {{"Copy Paper", 10, 50}, {"Pen", 10, 30, kDraw}};
inline constexpr MaterialRow kBlackCat[] = {{"Copy Paper", 67, 50}, {"Pen", 50, 30, kDraw}};
// Has no row for drawing, so there is no preset pen to choose a default from.
inline constexpr MaterialRow kKatana[] = {{"Copy Paper", 2, 40}};
inline constexpr MaterialRow kGazelle[] = {{"Copy Paper", 2, 2}, {"Construction Paper", 2, 4},
                                           {"Cardstock", 1, 5},  {"Vellum", 2, 3},
                                           {"Vinyl", 2, 2},      CuttingPen(2, 2)};
inline constexpr MaterialRow kPazzles[] = {{"Copy Paper", 3, 10}, {"Construction Paper", 3, 13},
                                           {"Cardstock", 3, 15},  {"Chipboard", 2, 25},
                                           {"Vellum", 3, 14},     {"Vinyl", 3, 13},
                                           CuttingPen(4, 3)};
// The default is the seventh row, so its mark must move with it if the rows are sorted anew.
inline constexpr MaterialRow kPazzlesVue[] = {{"Acrylic (0.2 mm)", 2, 35},
                                              {"Balsa Wood (1.75 mm)", 3, 30},
                                              {"Cardstock (Thick)", 3, 15},
                                              {"Cardstock (Smooth)", 4, 18},
                                              {"Cardstock (Textured)", 3, 18},
                                              {"Chipboard", 2, 35},
                                              {.name = "Copy Paper", .speed = 3, .pressure = 10, .isDefault = true},
                                              {"Fabric", 3, 20},
                                              {"Fabric Paper", 2, 15},
                                              {"Felt Paper (1.75 mm)", 3, 40},
                                              {"Flocked Paper", 3, 15},
                                              {"Pen", 2, 8, kDraw}};

// Their names are texts, one after the other.
inline constexpr auto kEclips = [] {
  // The id of the first row's name. Sixteen rows follow, so the ids from 1323 to 1338 must stay
  // together and in the order of the rows.
  constexpr unsigned long kFirstName = 1323;
  auto rows = std::to_array<MaterialRow>({{"", 16, 70},
                                          {.name = "", .speed = 14, .pressure = 90, .isDefault = true},
                                          {"", 12, 110},
                                          {"", 7, 100},
                                          {"", 14, 90},
                                          {"", 15, 40},
                                          {.name = "", .speed = 6, .pressure = 150, .more = PresetValues::Abt},
                                          {"", 8, 140},
                                          {"", 6, 70},
                                          {"", 10, 140},
                                          {"", 8, 118},
                                          {"", 10, 25},
                                          {"", 10, 120},
                                          {"", 6, 100, kDraw},
                                          {"", 6, 100, kDraw},
                                          {"", 6, 100, kDraw}});
  // Numbers the rows by position: the first gets 1323, the second, which is the default, 1324, and
  // the last 1338. A row put in or moved shifts the names of those after it, so the texts have to
  // change along with it.
  for (auto name = kFirstName; MaterialRow & row : rows) row.text = std::optional(TextId{name++});
  return rows;
}();

// For the KNK Force, which has depths in place of forces: steps of its head, which goes down by 670. Speeds are those
// of its list, from 1 to 40. It lifts the tool as fast as it plunges it.
constexpr MaterialRow ByDepth(const char* name, long speed, long passes, long plunge, long start, long end,
                              bool isDefault = false, ToolKind type = kCut) {
  using enum PresetValues;
  // Depth does the work here, so pressure isn't a parameter: it is 50 for cutting and 10 for
  // drawing. The flags make the depth and pass values count. "Craft Plastic", for example, takes 5
  // passes, beginning at a depth of 85 and ending at 125.
  return {.name = name,
          .speed = speed,
          .pressure = type == kCut ? 50 : 10,
          .type = type,
          .isDefault = isDefault,
          .more = MultiCut | PlungeSpeed | LiftSpeed | StartDepth | EndDepth,
          .multiCut = passes,
          .plungeSpeed = plunge,
          .startDepth = start,
          .endDepth = end};
}

// In these rows the start is never deeper than the end; a single depth is written twice, as in 70,
// 70 for "Paper". "Paper" is marked since "Acetate - 5 mil" comes first. The last two rows take
// their names from kCustomPresetNames, indexed by the kind of tool, and so give the custom entries
// their first values.
inline constexpr MaterialRow kKnkForce[] = {
    ByDepth("Acetate - 5 mil", 25, 1, 40, 40, 40),
    ByDepth("Aluminum 36 gauge", 15, 3, 25, 15, 35),
    ByDepth("Art Paper", 25, 1, 40, 90, 90),
    ByDepth("Candle Wax", 15, 1, 40, 12, 12),
    ByDepth("Chipboard", 15, 2, 40, 100, 110),
    ByDepth("Contact Paper", 25, 1, 25, 12, 12),
    ByDepth("Craft Foam - 0.07\"", 25, 1, 25, 12, 12),
    ByDepth("Craft Plastic", 25, 5, 40, 85, 125),
    ByDepth("Duck Tape", 25, 1, 40, 70, 70),
    ByDepth("Fabric", 25, 2, 40, 10, 10),
    ByDepth("Foam Sheets", 25, 2, 40, 50, 70),
    ByDepth("Foil", 25, 1, 40, 20, 20),
    ByDepth("Grungepaper", 25, 2, 40, 40, 50),
    ByDepth("Leather", 25, 2, 40, 15, 15),
    ByDepth("Magnet - 0.035\"", 25, 2, 40, 130, 140),
    ByDepth("Paper", 25, 1, 40, 70, 70, true),
    ByDepth("Posterboard", 25, 2, 40, 95, 95),
    ByDepth("Shrinky Dink", 40, 2, 40, 45, 55),
    ByDepth("Vellum", 25, 1, 40, 20, 20),
    ByDepth("Vinyl", 25, 1, 40, 20, 20),
    ByDepth("Pen", 25, 1, 15, 35, 35, true, kDraw),
    ByDepth(kCustomPresetNames[kCut], 40, 1, 20, 80, 80),
    ByDepth(kCustomPresetNames[kDraw], 25, 1, 15, 35, 35, false, kDraw),
};

}  // namespace Presets
