// HPGL, DMPL and what makers have made of them: a row each. Their odd strings are what the cutters expect.
#pragma once

#include "cutting/devices/Output.h"
#include "cutting/models/VyrnCutterSettings.h"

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
  };
  enum Pointer { AtBlade, PlusMinus, PlusPlus };  // how the laser's offset in x and y counts
  enum MarkPlacing { AsMeasured, LessLaser, AtFirstMark };

  std::string_view init = "IN;PA;PU;";
  Form move{"U", " "}, draw{"D", " "};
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
  bool isRelative = false;  // each point from the last one
};

const Dialect& ZR_GetDialect(const CZR_VyrnCutterSettings& settings, int modelNumber);

inline const std::string kEscape(1, '\x1B');
