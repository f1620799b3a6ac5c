#include "cutting/models/Dialects.h"

#include <cmath>

#include "cutting/models/VyrnCutterSettings.h"

using namespace std::chrono_literals;

namespace Dialects {

constexpr std::string_view kDmplInit = ";:H A L0 ECN U ";
constexpr Dialect::Form kPenUp{"PU", ";"}, kPenDown{"PD", ";"};
constexpr WritePolicy kQuick{64, 10ms}, kSlow{64, 20ms};

constexpr Dialect With(Dialect dialect, auto change) {
  change(dialect);
  return dialect;
}

static std::string FourMarks(Steps apart) {
  return ZR_FormatText("SN1,1;!1:0,0;!2:%d,0;!3:0,%d;!4:%d,%d;", apart.x, apart.y, apart.x, apart.y);
}
static std::string TbMarks(Steps apart, const CZR_VyrnCutterSettings&) { return ":TB;" + FourMarks(apart); }

constexpr Dialect::Ending AtOnce(std::string_view home, std::string_view inPlace) {
  return {home, inPlace, false, 0ms};
}

constexpr Dialect kHpgl{.ending = AtOnce("U0,0;!PG; ", "!PG; "),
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
          .move = {"U", " "},
          .draw = {"D", " "},
          .pageEnd = pageEnd,
          .ending = {"U0,0 U F @ ", "U F @ "},
          .write = kQuick,
          .crosshair = {500},
          .markPlacing = Dialect::LessLaser};
}
constexpr Dialect kIoline = Ioline("U F @ "), kJinka = Ioline("U F @");

constexpr Dialect kRamtinDmpl{.init = kDmplInit,
                              .move = {"U", " "},
                              .draw = {"D", " "},
                              .pageEnd = "U F @ ",
                              .ending = {"U0,0 ", "", true, 0ms},
                              .crosshair = {500},
                              .markPlacing = Dialect::LessLaser};

constexpr Dialect kRamtinHpgl{
    .init = "IN;PA;", .ending = {"PU0,0;", "", true, 0ms}, .crosshair = {500}, .markPlacing = Dialect::LessLaser};

constexpr Dialect kAsc365{.init = kDmplInit,
                          .move = {"U", " "},
                          .draw = {"D", " "},
                          .pageEnd = "U F @ ",
                          .ending = AtOnce("U0,0 UF @ ", " UF @ "),
                          .write = kQuick,
                          .pointer = Dialect::PlusMinus,
                          .crosshair = {0, " U F @ ", 2000ms}};

constexpr Dialect kGerCutter{.init = kDmplInit,
                             .pageEnd = ";!PG;",
                             .ending = AtOnce("PU0,0;!PG;", "!PG;"),
                             .write = kQuick,
                             .pointer = Dialect::PlusMinus,
                             .crosshair = {0, "PU0,0;!PG;", 2000ms}};

static std::string MutohMarks(Steps distances, const CZR_VyrnCutterSettings& settings) {
  const double size = settings.GetRegMarks() ? settings.GetRegMarks()->GetValues().size : 0;
  return ZR_FormatText("%sD4;0;0;%d:%sD1;%d;%d:", kEscape, std::lround(size / 25.4 * 1016), kEscape, distances.x,
                       distances.y);
}

constexpr Dialect kMutoh{.init = "IN;PA;SP0;",
                         .pageEnd = " PU;PG;",
                         .ending = AtOnce(" PU0,0;PG;", " PU;PG;"),
                         .write = {64, 20ms, 96},
                         .pointer = Dialect::PlusPlus,
                         .markPlacing = Dialect::AtFirstMark,
                         .markBlock = MutohMarks};

constexpr Dialect BlackCat(std::string_view init, std::string_view speedByHand) {
  return {.init = init,
          .move = {"U", ";"},
          .draw = {"D", ";"},
          .ending = {"U0,0;!PG; ", "!PG; ", true, 0ms},
          .write = kQuick,
          .terminator = ";",
          .pointer = Dialect::PlusMinus,
          .crosshair = {500, "U0,0;!PG;", 4000ms},
          .markBlock = TbMarks,
          .speedByHand = speedByHand,
          .markWait = 0ms};
}
constexpr Dialect kCougar = BlackCat(";:H A L0 ECN U PA;", "P1;US97;"), kLynx = BlackCat(kCougar.init, "P1;US8;");
constexpr Dialect kCougarPlus = BlackCat("CO;:H A L0 ECN U ", "P1;US97;");
constexpr Dialect kCougarPro = With(kCougarPlus, [](Dialect& dialect) {
  dialect.markPlacing = Dialect::BesideCamera;
  dialect.markBlock = [](Steps apart, const CZR_VyrnCutterSettings&) { return "CO TB;" + FourMarks(apart); };
  dialect.marksQuestion = "CO OZ;";
});

static std::string WessmarMarks(Steps distances, const CZR_VyrnCutterSettings&) {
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
                       .pageEnd = "PG;",
                       .ending = {"PU0,0;NR;", "NR;", true, 0ms},
                       .write = {.chunk = 65536, .defersMoves = true},
                       .markPlacing = Dialect::AtFirstMark};

constexpr Dialect::Form kUp{"U", ";"}, kDown{"D", ";"};
constexpr Dialect::Ending kMadrelEnding{"U0,0;!PG; ", "!PG; ", true, 0ms};

static std::string SpeedAndForce(FormatFor<long> speed, FormatFor<long> force, const Effort& effort) {
  return ZR_FormatText(speed, effort.speed) + (effort.force ? ZR_FormatText(force, *effort.force) : CZR_String());
}

static std::string NoMarks(Steps, const CZR_VyrnCutterSettings&) { return {}; }
static std::string Tb25Marks(Steps apart, const CZR_VyrnCutterSettings&) {
  return ZR_FormatText("TB25,%d,%d;CT1;", apart.x, apart.y);
}

constexpr Dialect kVicSign{
    .ending = {"PU0,0;!PG;"}, .write = kQuick, .crosshair = {500}, .markPlacing = Dialect::LessLaser};

constexpr Dialect kRabbit{.init = ";:H A L0 ECN U P1;",
                          .move = {"U", " "},
                          .draw = {"D", ""},
                          .drawOn = Dialect::Form{",", ""},
                          .pageEnd = " U F @ ",
                          .ending = AtOnce("U0,0 UF @ ", " UF @ "),
                          .pointer = Dialect::PlusMinus,
                          .crosshair = {0, "U0,0;!PG;", 2000ms, kDmplInit},
                          .moveAfterDraw = Dialect::Form{" U", " "},
                          .speedByHand = "US97;",
                          .hasOneSpeed = true};

constexpr Dialect kPazzlesMighty = With(kIoline, [](Dialect& dialect) { dialect.write = {}; });

constexpr Dialect kTrelwick{.init = ";:H A L0 EC1 U;",
                            .move = kUp,
                            .draw = kDown,
                            .pageEnd = " @;",
                            .ending = {"U0,0 @", " @"},
                            .write = kSlow,
                            .pointer = Dialect::MinusMinus,
                            .crosshair = {500},
                            .markPlacing = Dialect::AtFirstMark,
                            .markBlock = NoMarks,
                            .doublesMoves = true,
                            .byHand = "U;",
                            .markWait = 0ms};
constexpr Dialect kTrelwickMarks = With(kTrelwick, [](Dialect& dialect) {
  dialect.move = {"M", " "}, dialect.draw = {"K", " "};
});
constexpr Dialect kTrelwickTc = With(kTrelwick, [](Dialect& dialect) {
  dialect.init = "IN;PA;";
  dialect.move = kPenUp, dialect.draw = kPenDown;
  dialect.pageEnd = "PG;";
  dialect.ending = {"PU0,0;PG;", "PG;"};
  dialect.write = {.chunk = 1024, .pause = 20ms, .defersMoves = true};
  dialect.markBlock = Tb25Marks;
  dialect.byHand = "PU;";
});

constexpr Dialect kAmCoZaHpgl{.init = "IN;PA;SP1;",
                              .pageEnd = "!PG;@;@",
                              .ending = AtOnce("U0,0;!PG;@;@", "!PG;@;@"),
                              .write = {32, 20ms, 96},
                              .pointer = Dialect::PlusPlus,
                              .markPlacing = Dialect::AtFirstMark,
                              .markBlock = [](Steps apart, const CZR_VyrnCutterSettings&) -> std::string {
                                return ZR_FormatText("TB26,0,%d,%d;CT1;", apart.x, apart.y);
                              }};
constexpr Dialect kAmCoZaDmpl = With(kAmCoZaHpgl, [](Dialect& dialect) {
  dialect.init = kDmplInit;
  dialect.move = {" U", ";"}, dialect.draw = kDown;
  dialect.pageEnd = " U F @ ";
  dialect.ending = AtOnce(" U0,0 U F @ ", " U F @ ");
});
constexpr Dialect kFlatCut = With(kAmCoZaHpgl, [](Dialect& dialect) {
  dialect.pageEnd = "!PG;";
  dialect.ending = AtOnce("U0,0;!PG;", "!PG;");
  dialect.markPlacing = Dialect::AsMeasured;
  dialect.markBlock = Tb25Marks;
});

static std::string SummaMarks(Steps apart, const CZR_VyrnCutterSettings& settings) {
  const MarkValues& marks = settings.GetRegMarks()->GetValues();
  const long size = std::lround(marks.size * 40);
  return ZR_FormatText(
      "%s;@:SET SPECIAL_LOAD=%s.SET MARKER_X_DIS=%d.SET MARKER_Y_DIS=%d.SET MARKER_X_SIZE=%d.SET MARKER_Y_SIZE=%d."
      "SET MARKER_X_N=2.LOAD_MARKERS.END.",
      kEscape, marks.placement == MarkPlacement::OposXy ? "OPOS_XY" : "OPOS", apart.x, apart.y, size, size);
}

constexpr Dialect kSummaHpgl{.init = "IN;PA;",
                             .pageEnd = " PG;",
                             .ending = AtOnce(" PU0,0;PG;", " PG;"),
                             .write = kSlow,
                             .pointer = Dialect::PlusPlus,
                             .markPlacing = Dialect::AtFirstMark,
                             .markBlock = SummaMarks,
                             .speedText = [](const Effort& effort) { return SpeedAndForce("VS%d;", "FS%d;", effort); },
                             .flexCut = "P6;",
                             .test = "IN;PA;SP0;PU0,100;PD0,101;PU0,0; PG;",
                             .markWait = 0ms};
constexpr Dialect kSummaDmpl = With(kSummaHpgl, [](Dialect& dialect) {
  dialect.init = ";:ECN A U ";
  dialect.move = {"U", " "}, dialect.draw = {"D", " "};
  dialect.pageEnd = "U @ ";
  dialect.ending = AtOnce(" U0,0 U @;", " U e @");
  dialect.skipsSameMove = true;
  dialect.speedText = [](const Effort& effort) { return SpeedAndForce("V%d;", "BP%d;", effort); };
  dialect.flexCut = "P6 ";
  dialect.test = ";:ECN A U0,100 D0,101 U0,0 U e ";
});

constexpr Dialect kRoland{.init = "IN;PA0,0;",
                          .pageEnd = "",
                          .ending = AtOnce("", ""),
                          .write = {.chunk = 2048, .defersMoves = true},
                          .markPlacing = Dialect::AtFirstMark,
                          .markBlock = NoMarks,
                          .speedText = [](const Effort& effort) { return SpeedAndForce("VS%d;", "!FS%d;", effort); },
                          .test = "IN;PA;PU2000,0;PU0,0;!PG;",
                          .markWait = 0ms};
constexpr Dialect kStika = With(kRoland, [](Dialect& dialect) {
  dialect.writesYFirst = true;
  dialect.speedText = [](const Effort& effort) -> std::string {
    return ZR_FormatText("VS%d.%d;", effort.speed / 10, effort.speed % 10);
  };
  dialect.test = "IN;PA;PU0,2000;PU0,0;!PG;";
});

constexpr Dialect Saga(std::string_view init) {
  return {.init = init,
          .ending = {"U0,0;!PG; ", "!PG; ", true, 1000ms},
          .write = {.chunk = 64, .defersMoves = true},
          .pointer = Dialect::PlusMinus,
          .crosshair = {0, "U0,0;!PG;", 2000ms, init},
          .markPlacing = Dialect::LessLaser,
          .speedByHand = "P1;US500;"};
}
constexpr Dialect kSaga = Saga(";:H A L0 ECN;"), kSagaArms = Saga("IN;");

constexpr Dialect kMadrel{.init = ";:H A L0 ECN U PA;",
                          .move = kUp,
                          .draw = kDown,
                          .ending = kMadrelEnding,
                          .write = kQuick,
                          .terminator = ";",
                          .pointer = Dialect::PlusMinus,
                          .crosshair = {0, "U0,0;!PG;", 2000ms, ";:H A L0 ECN U PA;"},
                          .markBlock = TbMarks,
                          .speedText = [](const Effort& effort) -> std::string {
                            return ZR_FormatText("P1;US%d;", effort.moveSpeed) +
                                   SpeedAndForce("VS%d;", "!FS%d;", effort);
                          },
                          .speedByHand = "P1;US10;",
                          .markWait = 0ms};
constexpr Dialect kMadrelPro = With(kMadrel, [](Dialect& dialect) { dialect.markPlacing = Dialect::BesideCamera; });

// The speeds by hand are those for 500 mm a second.
constexpr Dialect Knk(std::string_view init, std::string_view speed, std::string_view restart, std::string_view test) {
  Dialect knk = kMadrel;
  knk.init = init;
  knk.pageEnd = " !PG;";
  knk.ending = {"U0,0; !PG;", " !PG;", true, 0ms};
  knk.crosshair = {0, "U0,0; !PG;", 4000ms, restart};
  knk.speedByHand = speed;
  knk.test = test;
  return knk;
}
constexpr Dialect Zing(std::string_view speed, std::string_view restart) {
  Dialect zing = Knk("ZG;PN1;PA;SLF;", speed, restart, "ZG;PN1;PA;SLF;US14;PU0,500;PU0,0; !PG;");
  zing.ending = {"SLF;U0,0; !PG;", "SLF; !PG;", true, 0ms};
  zing.byHand = zing.pointerOn = "SLN;";
  zing.pointerOff = "SLF;";
  return zing;
}
constexpr Dialect kMaxx =
    Knk(kMadrel.init, "P1;US10;VS10;", ";:H A L0 ECN U PA;US10;VS10;", ";:H A L0 ECN U PA;US14;PU0,500;PU0,0; !PG;");
constexpr Dialect kMaxxAir =
    Knk("MX;PN1;PA;SLF;", "P1;US108;VS108;", "MX;PN1;PA;SLF;US108;VS108;", "MX;PN1;PA;SLF;US14;PU0,500;PU0,0; !PG;");
constexpr Dialect kKnkXl =
    With(Knk("IN;PA;", "P1;US10;VS10;", "IN;PA;", "IN;PA;US14;PU0,500;PU0,0;@;"), [](Dialect& dialect) {
      dialect.move = kPenUp, dialect.draw = kPenDown;
      dialect.pageEnd = dialect.ending.inPlace = "@;";
      dialect.crosshair.end = dialect.ending.home = "PU0,0;@;";
      dialect.speedText = nullptr;
    });
constexpr Dialect kZing = Zing("P1;US11;VS11;", "ZG;PN1;PA;SLF;US11;VS11;SLN;");
constexpr Dialect kZingAir = Zing("P1;US17;VS17;", "ZG;PN1;PA;SLF;US17;VS17;SLN;");

constexpr Dialect kKoala{.init = ";:H A L0 ECN U P1;",
                         .move = {"U", " "},
                         .draw = {"D", " "},
                         .ending = kMadrelEnding,
                         .pointer = Dialect::PlusMinus,
                         .crosshair = {.arm = 100},
                         .markBlock = TbMarks,
                         .speedByHand = "US10;VS10;",
                         .markWait = 0ms};
constexpr Dialect kMadrelPrinter = With(kKoala, [](Dialect& dialect) {
  dialect.markBlock = [](Steps apart, const CZR_VyrnCutterSettings& settings) -> std::string {
    const bool hasTwo = settings.GetRegMarks()->GetValues().placement == MarkPlacement::TwoAcross;
    return hasTwo ? std::string(ZR_FormatText(":NB2;SN1,1;!1:0,0;!2:0,%d;", apart.y)) : ":NB4;" + FourMarks(apart);
  };
});
constexpr Dialect kMadrelPrinter2 = With(kKoala, [](Dialect& dialect) {
  dialect.markPlacing = Dialect::AtFirstMark;
  dialect.markBlock = [](Steps apart, const CZR_VyrnCutterSettings&) -> std::string {
    return ZR_FormatText("TB28;%d,%d;", apart.x, apart.y);
  };
});

constexpr Dialect kKnkForce{.init = "",
                            .move = kUp,
                            .draw = kDown,
                            .pageEnd = "",
                            .ending = {"U 0,0;", "", true, 0ms},
                            .write = kQuick,
                            .pointer = Dialect::PlusPlus,
                            .markBlock = NoMarks,
                            .test = "UP;M 2032,0; U 0,0;",
                            .markWait = 0ms};

// The heads of their jobs are their devices' matter.
constexpr Dialect kGraphtecHpgl{.init = "",
                                .pageEnd = "PU;",
                                .ending = AtOnce("", ""),
                                .write = {.chunk = 65536, .pause = 0ms},
                                .markPlacing = Dialect::AtFirstMark,
                                .endWait = 500ms};
constexpr Dialect kGpgl = With(kGraphtecHpgl, [](Dialect& dialect) {
  dialect.move = {"M", ZR_ETX}, dialect.draw = {"D", ZR_ETX};
  dialect.pageEnd = "\x1B.C10:L0" ZR_ETX;
  dialect.write.defersMoves = true;
});
constexpr Dialect kPlainGpgl = With(kGpgl, [](Dialect& dialect) {
  dialect.move = {"L0" ZR_ETX "M", ZR_ETX}, dialect.draw = {"D", ""};
  dialect.drawOn = std::optional(Dialect::Form{",", ""});
  dialect.pageEnd = ZR_ETX "&1,1,1" ZR_ETX "TB50,0" ZR_ETX "FO0.H" ZR_ETX ZR_ETX;
});
constexpr Dialect kCraftRobo = With(kPlainGpgl, [](Dialect& dialect) { dialect.areaCorner = "\\29,29"; });
constexpr Dialect kSilhouette = With(kCraftRobo, [](Dialect& dialect) {
  dialect.write = {.chunk = 300, .pause = 20ms, .defersMoves = true};
  dialect.endWait = 250ms;
});
constexpr Dialect kCameo = With(kSilhouette, [](Dialect& dialect) { dialect.areaCorner = {}; });
constexpr Dialect kPortrait = With(kSilhouette, [](Dialect& dialect) { dialect.areaCorner = "\\30,0"; });

}  // namespace Dialects
