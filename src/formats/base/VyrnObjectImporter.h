// The base of all importers. An importer serves one file, on any thread, and touches no document meanwhile.
#pragma once

#include <functional>

#include "core/Unit.h"
#include "core/files/Path.h"
#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/VyrnPathList.h"

class CZR_VyrnPage;
class CZR_VyrnProgress;

enum class ImportFlags : unsigned {
  None = 0,
  KeepPlace = 8,  // the drawing is not moved to the origin
  Dpi72 = 0x20,   // 72 pixels an inch, whatever the settings say
  Dpi96 = 0x40,
  Preview = 0x80,     // for a small picture of the drawing: steps that take long and are not seen there are left out
  AsPicture = 0x100,  // the drawing becomes one picture, with a cut line around it
  DropMarks = 0x200,  // a cutter's registration marks in the file are not set on the page
  KeepEmptyGroups = 0x400,  // such as layers without objects
};

namespace Text {
inline constexpr TextId kFileDamaged{11010};
inline constexpr TextId kNothingToImport{11011};
inline constexpr TextId kTooComplex{11012};
inline constexpr TextId kTooDeep{11013};
// One word for each kind of thing that was left out.
inline constexpr TextId kEffects{11020};
inline constexpr TextId kArrowHeads{11021};
inline constexpr TextId kBlending{11022};
inline constexpr TextId kPictures{11023};
inline constexpr TextId kGradientsAndPatterns{11024};
inline constexpr TextId kComments{11025};
inline constexpr TextId kBesideFrame{11026};
}  // namespace Text

struct ImportReport {
  TextId problem{};                     // a text without placeholders; if there is an object, too, only a part was read
  long texts = 0, others = 0;           // the number of texts, and of other things, that were left out
  long pictures = 0;                    // left out: their links lead to no picture, or out of the drawing's folder
  std::set<CZR_String> hiddenLayers{};  // left out, by their names
  std::set<TextId> kinds{};             // the kinds of things that `others` counts
  bool hadSheet = false;                // the white paper behind the drawing was left out
  bool hadUnseen = false;               // and so were shapes without any paint
  std::optional<Point> unstatedSize{};  // inches: of a picture whose file states no size
  std::optional<double> assumedDpi{};   // pixels an inch, for a drawing whose file states none
  bool isOnMat = false;                 // the drawing keeps its place on the mat
  bool statesWidths = true;             // the file says how broad lines are: they grow with the drawing

  void AddBesideFrame(long count) {
    others += count;
    if (count > 0) kinds.insert(Text::kBesideFrame);
  }
};
// Lists what was left out, a line each; each begins with a line feed. For files that could not be read at all: the
// caller says that above it.
CZR_String ZR_ListFaults(const CZR_Path& file, const ImportReport& report);
// The whole message about what was left out of an imported file; empty: nothing.
CZR_String ZR_DescribeImport(const CZR_Path& file, const ImportReport& report);
// For the status line. If a file states no size, it says how large the drawing has become, and how large it would be by
// the other usual measure. It also tells of what nobody will miss. Empty: neither.
CZR_String ZR_NoteImport(const ImportReport& report, Point inches, Unit unit);
// Shows all notes that are not empty, as one message. They may also say why a file could not be opened.
void ZR_TellImports(std::span<const CZR_String> notes);
void ZR_TellImport(TextId text, const CZR_String& name);  // `name`: a file's or a design's
// Runs work on many files. What is told meanwhile is shown after it, in one message.
void ZR_TellTogether(const std::function<void()>& work);

// What files do not say about the place of a drawing.
struct ImportPlace {
  Unit unit = Unit::Inch;  // the document's
  Point room{12, 12};      // inches: the part of the mat that the cutter reaches
};

class CZR_VyrnObjectImporter {
 public:
  virtual ~CZR_VyrnObjectImporter() = default;

  // Null: nothing could be read, or the user has cancelled.
  virtual ObjectPtr Import(const CZR_Path& path, ImportFlags flags) = 0;
  virtual ObjectPtr ImportPage(const CZR_Path& path, long page, ImportFlags flags);  // from 0; most files have one
  // Runs on a worker. If there are two or more, the user is asked for a page. Otherwise Import is called,
  // and reports what is wrong.
  virtual long GetPageCount(const CZR_Path&) { return 1; }
  // Gives the page that has taken the objects what the file says about pages. Main thread, within the edit.
  virtual void AdjustPage(CZR_VyrnPage&) const {}

  // Makes members that lie in another's box its sub-paths, for formats in which holes are shapes of their own.
  static void MergeNestedShapes(CZR_VyrnObject& group);
  // Takes the fill of a shape, and gives it as a shape of its own: for dashed lines, which can have no fill,
  // and for fills that cover their line. The new shape is printed and not cut, or its outline would be cut
  // twice. Null: there is no fill.
  static ObjectPtr TakeFill(CZR_VyrnObject& shape);
  // Call it for everything from a file or the library, before it is placed. The object is marked with the file's name.
  // Its strokes grow with it if the file says how broad they are. Its dash patterns are added to the program's list, or
  // replaced by equal ones there. Main thread.
  static void TakeIn(CZR_VyrnObject& object, const CZR_Path& file, const ImportReport& report);

  bool IsCancelled() const;

  CZR_VyrnProgress* m_progress = nullptr;
  ImportPlace m_place{};
  ImportReport m_report{};
};
