#include "cutting/devices/Dialects.h"

#include <cmath>

using namespace std::chrono_literals;

namespace {

constexpr std::string_view kDmplInit = ";:H A L0 ECN U ";
constexpr Dialect::Form kPenUp{"PU", ";"}, kPenDown{"PD", ";"};
constexpr WritePolicy kQuick{64, 10ms}, kSlow{64, 20ms};

constexpr Dialect::Ending AtOnce(std::string_view home, std::string_view inPlace) {
  return {home, inPlace, false, 0ms};
}

constexpr Dialect kHpgl{.move = kPenUp,
                        .draw = kPenDown,
                        .ending = AtOnce("U0,0;!PG; ", "!PG; "),
                        .write = kQuick,
                        .terminator = ";",
                        .pointer = Dialect::PlusMinus,
                        .crosshair = {.end = "PU0,0;PG;"}};

constexpr Dialect kDmpl{.init = kDmplInit,
                        .move = {" U", ""},
                        .draw = {" D", ""},
                        .drawOn = Dialect::Form{" ,", ""},
                        .pageEnd = " U F @ ",
                        .ending = AtOnce(" U0,0 U F @ ", " U F @ "),
                        .write = kQuick,
                        .terminator = ";",
                        .pointer = Dialect::PlusMinus,
                        .crosshair = {.end = " U0,0 U F @ "}};

constexpr Dialect Ioline(std::string_view pageEnd) {
  return {.init = kDmplInit,
          .pageEnd = pageEnd,
          .ending = {"U0,0 U F @ ", "U F @ "},
          .write = kQuick,
          .crosshair = {500},
          .markPlacing = Dialect::LessLaser};
}
constexpr Dialect kIoline = Ioline("U F @ "), kJinka = Ioline("U F @");

constexpr Dialect kRamtinDmpl{.init = kDmplInit,
                              .pageEnd = "U F @ ",
                              .ending = {"U0,0 ", "", true, 0ms},
                              .crosshair = {500},
                              .markPlacing = Dialect::LessLaser};

constexpr Dialect kRamtinHpgl{.init = "IN;PA;",
                              .move = kPenUp,
                              .draw = kPenDown,
                              .ending = {"PU0,0;", "", true, 0ms},
                              .crosshair = {500},
                              .markPlacing = Dialect::LessLaser};

constexpr Dialect kAsc365{.init = kDmplInit,
                          .pageEnd = "U F @ ",
                          .ending = AtOnce("U0,0 UF @ ", " UF @ "),
                          .write = kQuick,
                          .pointer = Dialect::PlusMinus,
                          .crosshair = {0, " U F @ ", 2000ms}};

constexpr Dialect kGerCutter{.init = kDmplInit,
                             .move = kPenUp,
                             .draw = kPenDown,
                             .pageEnd = ";!PG;",
                             .ending = AtOnce("PU0,0;!PG;", "!PG;"),
                             .write = kQuick,
                             .pointer = Dialect::PlusMinus,
                             .crosshair = {0, "PU0,0;!PG;", 2000ms}};

std::string MutohMarks(Steps distances, const CZR_VyrnCutterSettings& settings) {
  const double size = settings.GetRegMarks() ? settings.GetRegMarks()->GetValues().size : 0;
  return ZR_FormatText("%sD4;0;0;%d:%sD1;%d;%d:", kEscape, std::lround(size / 25.4 * 1016), kEscape, distances.x,
                       distances.y);
}

constexpr Dialect kMutoh{.init = "IN;PA;SP0;",
                         .move = kPenUp,
                         .draw = kPenDown,
                         .pageEnd = " PU;PG;",
                         .ending = AtOnce(" PU0,0;PG;", " PU;PG;"),
                         .write = {64, 20ms, 96},
                         .pointer = Dialect::PlusPlus,
                         .markPlacing = Dialect::AtFirstMark,
                         .markBlock = MutohMarks};

constexpr Dialect BlackCat(std::string_view init) {
  return {.init = init,
          .move = {"U", ";"},
          .draw = {"D", ";"},
          .ending = {"U0,0;!PG; ", "!PG; ", true, 0ms},
          .write = kQuick,
          .terminator = ";",
          .pointer = Dialect::PlusMinus,
          .crosshair = {500, "U0,0;!PG;", 4000ms}};
}
constexpr Dialect kBlackCat = BlackCat(";:H A L0 ECN U PA;"), kBlackCatCo = BlackCat("CO;:H A L0 ECN U ");

std::string WessmarMarks(Steps distances, const CZR_VyrnCutterSettings&) {
  return ZR_FormatText("TB26,0,%d,%d;CT1;\n", distances.x, distances.y);
}

constexpr Dialect kWessmar{.init = ";:H A L0 ECN U;",
                           .move = {"U", ";"},
                           .draw = {"D", ";"},
                           .pageEnd = " U @;",
                           .ending = AtOnce(" U0,0 U @;", " U @;"),
                           .write = kSlow,
                           .pointer = Dialect::PlusPlus,
                           .markPlacing = Dialect::AtFirstMark,
                           .markBlock = WessmarMarks};

constexpr Dialect kKov{.init = "IN;PA;",
                       .move = kPenUp,
                       .draw = kPenDown,
                       .pageEnd = "PG;",
                       .ending = {"PU0,0;NR;", "NR;", true, 0ms},
                       .write = {.chunk = 65536, .defersMoves = true},
                       .markPlacing = Dialect::AtFirstMark};

}  // namespace

const Dialect& ZR_GetDialect(const CZR_VyrnCutterSettings& settings, int modelNumber) {
  const bool isDmpl = settings.language == CommandLanguage::Dmpl;
  switch (settings.GetTraits().device) {
    case DeviceKind::Ioline:
      return kIoline;
    case DeviceKind::Jinka:
      return kJinka;
    case DeviceKind::Ramtin:
      return isDmpl ? kRamtinDmpl : kRamtinHpgl;
    case DeviceKind::Asc365:
      return kAsc365;
    case DeviceKind::GerCutter:
      return kGerCutter;
    case DeviceKind::Mutoh:
      return kMutoh;
    case DeviceKind::BlackCat:
      return modelNumber == 2 || modelNumber == 3 ? kBlackCatCo : kBlackCat;
    case DeviceKind::Wessmar:
      return kWessmar;
    case DeviceKind::Kov:
    case DeviceKind::KovDesk:
      return kKov;
    default:
      return isDmpl ? kDmpl : kHpgl;
  }
}
