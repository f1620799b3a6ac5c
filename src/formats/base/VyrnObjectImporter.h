// What all importers have in common. One serves one file, on any thread, and touches no document meanwhile.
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
  KeepPlace = 8,  // not moved to the origin
  Dpi72 = 0x20,   // whatever the setting
  Dpi96 = 0x40,
  Preview = 0x80,
  AsPicture = 0x100,
  DropMarks = 0x200,
  KeepEmptyGroups = 0x400,
};

namespace Text {
inline constexpr TextId kFileDamaged{11010};
inline constexpr TextId kNothingToImport{11011};
inline constexpr TextId kTooComplex{11012};
inline constexpr TextId kTooDeep{11013};
// What was left out, in a word.
inline constexpr TextId kEffects{11020};
inline constexpr TextId kArrowHeads{11021};
inline constexpr TextId kBlending{11022};
inline constexpr TextId kPictures{11023};
inline constexpr TextId kGradientsAndPatterns{11024};
inline constexpr TextId kComments{11025};
inline constexpr TextId kBesideFrame{11026};
}  // namespace Text

struct ImportReport {
  TextId problem{};                     // a sentence without arguments; with an object: it was read only in part
  long texts = 0, others = 0;           // left out
  long pictures = 0;                    // left out: links that lead to none, or out of the drawing's folder
  std::set<CZR_String> hiddenLayers{};  // left out, by their names
  std::set<TextId> kinds{};             // that are among the others
  bool hadSheet = false;                // left out: the white paper behind the drawing
  std::optional<Point> unstatedSize{};  // inches, of a picture whose file does not say how large it is
  std::optional<double> assumedDpi{};   // pixels an inch, of a drawing whose file does not say it
  bool isOnMat = false;                 // it lies where its mat is to be cut
  bool statesWidths = true;             // of its lines, which grow with it then
};
// A line each, with the line feed before it.
CZR_String ZR_ListFaults(const CZR_Path& file, const ImportReport& report);
// What is missing of a file that was imported; empty: nothing.
CZR_String ZR_DescribeImport(const CZR_Path& file, const ImportReport& report);
// For the status line: how large a drawing has become whose file does not say it, and how large it would be by the
// other usual measure; or that its paper stayed out. Empty: neither.
CZR_String ZR_NoteImport(const ImportReport& report, Point inches, Unit unit);
// In one message; of those that are not empty. Also why a file could not be opened.
void ZR_TellImports(std::span<const CZR_String> notes);
void ZR_TellImport(TextId text, const CZR_String& name);  // with the name of a file or a design
// So that many files bring one message: what is told meanwhile comes after the work.
void ZR_TellTogether(const std::function<void()>& work);

// Where a drawing is to lie: for what files do not say.
struct ImportPlace {
  Unit unit = Unit::Inch;  // of the document
  Point room{12, 12};      // inches that the cutter reaches on the mat
};

class CZR_VyrnObjectImporter {
 public:
  virtual ~CZR_VyrnObjectImporter() = default;

  // Null: nothing could be read, or the user has cancelled.
  virtual ObjectPtr Import(const CZR_Path& path, ImportFlags flags) = 0;
  virtual ObjectPtr ImportPage(const CZR_Path& path, long page, ImportFlags flags);  // from 0; most files have one
  // On a worker. From two on the user is asked for a page; with fewer Import is called, and says what is wrong.
  virtual long GetPageCount(const CZR_Path&) { return 1; }
  // What the file says about the page that has taken its objects. Main thread, inside the edit.
  virtual void AdjustPage(CZR_VyrnPage&) const {}

  // Members that lie in the box of another become sub-paths of that one: for formats whose holes are shapes.
  static void MergeNestedShapes(CZR_VyrnObject& group);
  // What fills a shape, as a shape of its own: a dashed one can have no fill, and others have theirs over the line. It
  // is printed and not cut, or its outline would be cut twice, and through dashes. Null: there is none.
  static ObjectPtr TakeFill(CZR_VyrnObject& shape);
  // All that comes from a file or the library, before it is placed: it is marked by the name of its file, its strokes
  // grow with it if the file says how broad they are, and its dash patterns are those of the program's list, which new
  // ones join. Main thread.
  static void TakeIn(CZR_VyrnObject& object, const CZR_Path& file, const ImportReport& report);

  bool IsCancelled() const;

  CZR_VyrnProgress* m_progress = nullptr;
  ImportPlace m_place{};
  ImportReport m_report{};
};
