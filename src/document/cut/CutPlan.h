// How a project is cut: all that its file and its recovery keep for that, beside the drawing. Changes are no steps of
// undo. A window edits a copy, which replaces the plan when a job is sent or saved.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "document/cut/VyrnCutMaterialPreset.h"
#include "document/cut/VyrnCutOrderOptions.h"
#include "geometry/Point.h"

class CZR_VyrnDocument;

// The key under which a project keeps values for a model of cutter: for the whole project, for one page, or
// for a tool with a preset.
struct PlanKey {
  PlanKey() = default;
  PlanKey(CZR_String modelName, std::int64_t pageNumber = 0) : model(std::move(modelName)), page(pageNumber) {}
  PlanKey(CZR_String modelName, long toolSlot, CZR_String presetName)
      : model(std::move(modelName)), slot(toolSlot), preset(std::move(presetName)) {}
  static PlanKey FromText(const CZR_String& text);
  CZR_String ToText() const;  // as project files have it

  CZR_String model{};     // the cutter's brand and model
  std::int64_t page = 0;  // 0: the whole project
  long slot = -1;         // the tool's place in the cutter; -1: all tools
  CZR_String preset{};

  friend auto operator<=>(const PlanKey&, const PlanKey&) = default;
};

struct CutMirror {
  bool x = false, y = false;  // along the page's axes

  friend bool operator==(const CutMirror&, const CutMirror&) = default;
};

// How a page's objects are divided into jobs.
struct JobOptions {
  bool byColor = false, byMaterial = false;  // with neither: a job for each tool
  bool gathersCuts = true;                   // cuts are gathered in one job, on models that can do that
  bool pensFirst = false;                    // pens come before cuts, wherever the list of jobs has them

  friend bool operator==(const JobOptions&, const JobOptions&) = default;
};

// The user's choices for one colour. A colour that is not listed is cut with the tools as they are set.
struct PlannedColor {
  CZR_String name{};
  bool isCut = true;
  bool isPlaced = false;                  // the user has moved it to its place in the list: see CutPlan::colors
  std::map<PlanKey, CZR_String> tools{};  // values for this colour only: see CutPlan::materials

  friend bool operator==(const PlannedColor&, const PlannedColor&) = default;
};

// The user's choices for one layer, here: all objects that have the same preset and tool.
struct PlannedLayer {
  CZR_VyrnCutMaterialPreset preset{};
  long tool = 0;
  bool isCut = true, isPlaced = false;
  std::optional<CZR_VyrnCutMaterialPreset> given{};  // the preset that the user has chosen in place of the objects' own

  friend bool operator==(const PlannedLayer&, const PlannedLayer&) = default;
};

// A round piece that a laser turns while it burns: its girth is the height of the mat. Inches.
struct RotaryPiece {
  double diameter = 1;
  double offset = 0;  // along the piece, from the laser's zero to where the mat begins

  friend bool operator==(const RotaryPiece&, const RotaryPiece&) = default;
};

struct LaserPlacement {
  int position = 0;                     // an EngravePosition
  bool smartCenter = false;             // with EngravePosition::Center: the laser itself centres the job on its field
  std::optional<Point> start{};         // inches: where on its bed the laser begins; none: by the position alone
  std::optional<RotaryPiece> rotary{};  // none: the piece is flat

  friend bool operator==(const LaserPlacement&, const LaserPlacement&) = default;
};

// The paper as it lies in the printer; inches.
struct PrintPaper {
  CZR_String name{};
  Point size{};
  CZR_DoubleRect printable{};
  bool landscape = false;

  friend bool operator==(const PrintPaper&, const PrintPaper&) = default;
};

// How often a job is repeated on its material. Inches, as the page lies.
struct PlannedCopies {
  bool isOn = false;
  bool fit = false, onMat = false;  // fit: as many copies as there is room for; onMat: on material as large as the mat
  long columns = 1, rows = 1;
  Point spacing{}, material{};

  friend bool operator==(const PlannedCopies&, const PlannedCopies&) = default;
};

struct CutPlan {
  CutMirror mirror{};
  bool inTiles = false;
  bool byStroke = false;  // jobs by colour go by the strokes, not by the fills
  bool asSeen = true;     // cuts only what is seen, each line once, and letters that overlap as one piece
  // isPrinted: the sheet is printed, though it is cut without looking for marks. outerIsSheet: the outermost line of a
  // printed sheet is its edge.
  bool isPrinted = false, outerIsSheet = false;
  JobOptions jobs{.pensFirst = true};
  CZR_VyrnCutOrderOptions order{};
  // What the user has chosen for colours and layers, in the order of their jobs.
  std::vector<PlannedColor> colors{};
  std::vector<PlannedLayer> layers{};
  std::optional<PlannedCopies> copies{};  // none: copies were never turned on
  LaserPlacement laser{};
  std::optional<PrintPaper> paper{};                   // none: the printer's own
  bool showsMarks = false, showsPrintMargins = false;  // on the mat; marks shown there are also proposed for the print
  std::map<PlanKey, CutMirror> mirrors{};              // for each page and cutter, as in the last job

  // The values that each model cuts with, as text that only this model reads. There may be others for single pages, and
  // for layers whose presets another computer may not have. None: the model has not cut this project yet.
  std::map<PlanKey, CZR_String> materials{};
  // The user's answers to questions before a cut, by the questions' names, each with the
  // drawing for which it was given.
  std::map<CZR_String, CZR_String> answers{};
  // The page and the cutter of a job that was not sent, since the user went back from a question. Until a job is cut,
  // the window proposes the values chosen for it, not those of the last job. Files do not have it.
  PlanKey heldBack{};
  bool isNoted = false;  // notes have changed since the project was saved: see ZR_MarkNoted. Files do not have it

  bool IsMirroredForOther(const PlanKey& page) const;  // for another page or cutter

  friend bool operator==(const CutPlan&, const CutPlan&) = default;
};

// Call it when a cut or a print has changed what the plan notes. That is no change by the user: closing the document
// asks nobody, and saves it only in a file that the user has saved before.
void ZR_MarkNoted(CZR_VyrnDocument& document);
