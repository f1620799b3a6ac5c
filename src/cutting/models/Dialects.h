// HPGL, DMPL and what makers have made of them: a row each. Their odd strings are what the cutters expect.
#pragma once

#include <string>

#include "cutting/models/CutterValues.h"
#include "cutting/models/WritePolicy.h"

class CZR_VyrnCutterSettings;

// What a tool is to work with.
struct Effort {
  long slot = 0, moveSpeed = 0, speed = 0;
  std::optional<long> force{};  // none: the tool stays up
  friend bool operator==(const Effort&, const Effort&) = default;
};

struct Dialect {
  struct Form {  // around "x,y"
    std::string_view before, after;
  };
  struct Ending {  // of moves by hand
    std::string_view home = "U0,0 !PG;", inPlace = "!PG;";
    bool needsBegin = true;
    std::chrono::milliseconds wait{2000};
  };
  struct Crosshair {
    long offset = 0;                   // from the head, in x and in y
    std::string_view end{};            // sends the head home
    std::chrono::milliseconds wait{};  // besides the time for that way; 0: it is not waited for
    std::string_view restart{};        // after that
    long arm = 200;
  };
  enum Pointer { AtBlade, PlusMinus, PlusPlus, MinusMinus };  // how the laser's offset in x and y counts
  // Where a job lies that follows printed marks.
  enum MarkPlacing {
    AsMeasured,    // the places of the marks are those of the blade
    LessLaser,     // the pointer was on the marks: the job is moved by its way to the blade
    AtFirstMark,   // the cutter finds the marks, and counts from the first one
    BesideCamera,  // as LessLaser, for a camera, whose offset is counted along other axes
  };

  std::string_view init = "IN;PA;PU;";
  Form move{"PU", ";"}, draw{"PD", ";"};
  std::optional<Form> drawOn{};  // after the first draw of a run
  std::string_view pageEnd = "!PG;";
  Ending ending{};
  WritePolicy write{};

  std::string_view terminator{};
  Pointer pointer = AtBlade;
  Crosshair crosshair{};
  MarkPlacing markPlacing = AsMeasured;
  // Tells the cutter how far apart the marks are: along the feed, and across. Null: by "TB25".
  std::string (*markBlock)(Steps distances, const CZR_VyrnCutterSettings& settings) = nullptr;

  std::optional<Form> moveAfterDraw{};
  bool writesYFirst = false;
  bool doublesMoves = false;   // a Trelwick has always got each move with the tool up twice
  bool skipsSameMove = false;  // no move with the tool up to where it is already
  // When the program sends speed and force: the text in jobs, and the one after the init of moves by hand.
  std::string (*speedText)(const Effort& effort) = nullptr;
  std::string_view speedByHand{};
  bool hasOneSpeed = false;   // jobs have speedByHand, too
  std::string_view byHand{};  // comes after speedByHand, whoever sets speed and force
  std::string_view flexCut{}, pointerOn{}, pointerOff{};
  std::string_view test{};  // the whole test of the connection; empty: it is a short move
  std::chrono::milliseconds markWait{2500}, endWait{2000};  // after the marks' block; after a sheet, and after the job
  std::string_view marksQuestion = ":OZ;";                  // by which the cutter is asked where it has found them
  std::string_view areaCorner{};  // of the area in jobs without marks, in GP-GL; empty: it is the whole mat
};

// A dialect that a single brand speaks may as well stand in the file of that brand.
namespace Dialects {
extern const Dialect kHpgl, kDmpl, kIoline, kJinka, kRamtinDmpl, kRamtinHpgl, kAsc365, kGerCutter, kMutoh, kVicSign;
extern const Dialect kRabbit, kPazzlesMighty, kKov, kWessmar, kAmCoZaHpgl, kAmCoZaDmpl, kFlatCut;
extern const Dialect kCougar, kLynx, kCougarPlus, kCougarPro;
extern const Dialect kTrelwick, kTrelwickTc, kTrelwickMarks;  // the last one is for jobs that follow marks
extern const Dialect kSummaHpgl, kSummaDmpl, kRoland, kStika, kSaga, kSagaArms;
extern const Dialect kMadrel, kMadrelPro, kMaxx, kMaxxAir, kKnkXl, kZing, kZingAir, kKnkForce;
extern const Dialect kKoala, kMadrelPrinter, kMadrelPrinter2;
extern const Dialect kGraphtecHpgl, kGpgl, kPlainGpgl, kCraftRobo, kSilhouette, kCameo, kPortrait;
}  // namespace Dialects

inline const std::string kEscape(1, '\x1B');
// Ends the commands of GP-GL; a macro, so that it joins its neighbours without swallowing a hex digit.
#define ZR_ETX "\x03"
