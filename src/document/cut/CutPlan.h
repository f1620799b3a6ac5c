// How a project is cut: all that is kept for that beside the drawing, in its file and in its recovery. It is no step of
// undo. A window edits a copy, which counts once a job was sent or saved.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/cut/VyrnCutOrderOptions.h"
#include "geometry/Point.h"

class CZR_VyrnDocument;

// What a project keeps for a model of cutter: for all that it cuts, for one page, or for a tool with one preset.
struct PlanKey {
  PlanKey() = default;
  PlanKey(CZR_String its, std::int64_t onPage = 0) : model(std::move(its)), page(onPage) {}
  PlanKey(CZR_String its, long inSlot, CZR_String with)
      : model(std::move(its)), slot(inSlot), preset(std::move(with)) {}
  static PlanKey FromText(const CZR_String& text);
  CZR_String ToText() const;  // as files have it

  CZR_String model{};  // its brand and name
  std::int64_t page = 0;
  long slot = -1;
  CZR_String preset{};

  friend auto operator<=>(const PlanKey&, const PlanKey&) = default;
};

struct CutMirror {
  bool x = false, y = false;  // along the page's

  friend bool operator==(const CutMirror&, const CutMirror&) = default;
};

// What becomes a job of its own.
struct JobOptions {
  bool byColor = false, byMaterial = false;  // with neither: a job for each tool
  bool gathersCuts = true;                   // where the model does
  bool pensFirst = false;                    // then what is drawn comes before them, wherever its list has it

  friend bool operator==(const JobOptions&, const JobOptions&) = default;
};

// A colour for which something else was chosen than for a new one, which is cut with the tools as they are set.
struct PlannedColor {
  CZR_String name{};
  bool isCut = true;
  bool isPlaced = false;                  // by the user, among the others that are: see CutPlan::colors
  std::map<PlanKey, CZR_String> tools{};  // its own ones: see CutPlan::materials

  friend bool operator==(const PlannedColor&, const PlannedColor&) = default;
};

// A layer, which is what has one preset and one tool.
struct PlannedLayer {
  CZR_VyrnCutMaterialPreset preset{};
  long tool = 0;
  bool isCut = true, isPlaced = false;
  std::optional<CZR_VyrnCutMaterialPreset> given{};  // that it is cut with instead

  friend bool operator==(const PlannedLayer&, const PlannedLayer&) = default;
};

// A round piece that a laser turns: the mat is as high as it is around. Inches.
struct RotaryPiece {
  double diameter = 1, offset = 0;

  friend bool operator==(const RotaryPiece&, const RotaryPiece&) = default;
};

struct LaserPlacement {
  int position = 0;  // an EngravePosition
  bool smartCenter = false;
  std::optional<Point> start{};         // inches
  std::optional<RotaryPiece> rotary{};  // none: the piece is flat

  friend bool operator==(const LaserPlacement&, const LaserPlacement&) = default;
};

// As it lies; inches.
struct PrintPaper {
  CZR_String name{};
  Point size{};
  CZR_DoubleRect printable{};
  bool landscape = false;

  friend bool operator==(const PrintPaper&, const PrintPaper&) = default;
};

// How often a job is repeated on its material; inches, as the page lies.
struct PlannedCopies {
  bool isOn = false;
  bool fit = false, onMat = false;  // as many as there is room for; on material as large as the mat
  long columns = 1, rows = 1;
  Point spacing{}, material{};

  friend bool operator==(const PlannedCopies&, const PlannedCopies&) = default;
};

struct CutPlan {
  CZR_String cutter{};  // of its last job or sheet, by the brand's short name; empty: there was none
  CutMirror mirror{};
  bool inTiles = false;
  bool byStroke = false;  // colours are those of the strokes, not of the fills
  bool asSeen = true;     // only what is seen is cut, each line once, and letters that overlap as one piece
  // The sheet that is cut without looking for marks was printed; of any printed one, the outer line is its edge.
  bool isPrinted = false, outerIsSheet = false;
  JobOptions jobs{.pensFirst = true};
  CZR_VyrnCutOrderOptions order{};
  // In the order of their jobs, as far as the user has chosen one.
  std::vector<PlannedColor> colors{};
  std::vector<PlannedLayer> layers{};
  std::optional<PlannedCopies> copies{};  // none: there was never more than one
  LaserPlacement laser{};
  std::optional<PrintPaper> paper{};                   // none: the printer's own
  bool showsMarks = false, showsPrintMargins = false;  // on the mat; the marks are then proposed for the print, too
  std::map<PlanKey, CutMirror> mirrors{};              // of each page's last job on each cutter

  // What each model cuts with, as texts of that model's own; also for single pages of several, and for layers whose
  // presets another computer may lack. None: it has not cut this yet.
  std::map<PlanKey, CZR_String> materials{};
  // Questions before a cut that the user has answered, by their names, with the drawing that they were asked for.
  std::map<CZR_String, CZR_String> answers{};
  // The page and the cutter whose job such a question has held back, until one is cut: what the user had chosen for it
  // is proposed there, not the values of the last job. Files do not have it.
  PlanKey heldBack{};
  bool isNoted = false;  // since the project was saved: see ZR_MarkNoted. Files do not have it

  bool IsMirroredForOther(const PlanKey& page) const;  // or for another machine

  friend bool operator==(const CutPlan&, const CutPlan&) = default;
};

// After a cut or a print, for what the project keeps of it. That is no change of the user's: closing saves it without a
// question.
void ZR_MarkNoted(CZR_VyrnDocument& document);
