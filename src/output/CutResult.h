// The road from a page to a cutter. Whoever cuts its lines, shows them or writes them goes this way:
//
// CutSheet, for the whole page:
//    1. takes what the Style panel says is cut
//    2. makes one piece of letters that overlap
//    3. clips the members of clipping groups
//    4. welds what is marked "Weld"
//    5. makes dashes
//    6. makes areas of thick lines, if the user wants them as they look
//    7. leaves out what is only printed, weeding lines that have strayed into the artwork, and ends under a thick line
// CutResult, for each film (the material of one colour), or for what is cut in one go:
//    8. leaves out what is inside, if the user wants only the outside of drawings
//    9. perforates folds
//   10. leaves out what is hidden
//   11. cuts each line once, where several lie on each other
//   12. ends all at the edge of the cutter's reach
//   13. lengthens cuts that end on another one
//
// Steps 2, 8, 10 and 11, the weeding lines and those ends go with the tick "Cut only what is seen".
#pragma once

#include <map>
#include <unordered_set>

#include "document/cut/CutPlan.h"
#include "output/LinesOnOthers.h"
#include "output/PrintedPieces.h"
#include "output/VyrnOutputPrep.h"
#include "pathops/SeenShapes.h"

namespace Text {
inline constexpr TextId kOpenAtEdge{31210};  // what crosses the edge of the cutter's reach is only told
}

// Gives the paths that are cut of objects, also of those in groups. Call it before workers read the objects, as it has
// them work out what they make on demand.
std::vector<CutPath> ZR_ListCutPaths(std::span<const CZR_VyrnObject* const> objects);
bool ZR_HoldsPoint(const CZR_VyrnObject& shape, Point units);  // true: it is filled there
// Larger than the outlines' box: stones reach beyond them.
CZR_DoubleRect ZR_BoundsOfPaths(const std::vector<CutPath>& paths);

// Gives objects that are cut alike the same number.
class AlikeCuts {
 public:
  using NameTool = std::function<CZR_String(const CZR_VyrnObject&)>;
  explicit AlikeCuts(NameTool nameTool, bool byStrokes = false)
      : m_nameTool(std::move(nameTool)), m_byStrokes(byStrokes) {}
  std::size_t NumberOf(const CZR_VyrnObject& object);

 private:
  struct Doing {
    CZR_String tool;
    CutDrawType type;
    std::size_t preset;    // its place in m_presets
    unsigned strokeColor;  // this and hasStroke only with m_byStrokes
    bool hasStroke, isDash;
    auto operator<=>(const Doing&) const = default;
  };

  NameTool m_nameTool;
  bool m_byStrokes;                       // true: a laser knows its tool by the stroke
  std::vector<CutPresetPtr> m_presets{};  // the presets whose values are not the same
  std::map<Doing, std::size_t> m_numbers{};
};

// What is cut of one film, and how.
struct CutFilm {
  std::vector<CZR_VyrnObject*> objects{};  // what is cut of it
  // Objects of other films, which end or join those of this one: see SeenShapes.h.
  std::vector<CZR_VyrnObject*> others{};                         // may be on the same sheet
  std::vector<CZR_VyrnObject*> laid{};                           // are on the sheet before this film
  std::vector<CZR_VyrnObject*> later{};                          // are laid on this film
  std::function<std::size_t(const CZR_VyrnObject&)> numberOf{};  // see AlikeCuts
  std::function<CZR_String(const CZR_VyrnObject&)> nameBlade{};  // see FoldsCutThrough.h; none: nothing is a fold
  std::function<bool(const CZR_VyrnObject&)> isLetter{};
  // What is seen of all that pens draw on the sheet, also for other jobs. Null: `objects` has all of that.
  std::shared_ptr<const SeenShapes> drawn{};
  DrawnTogether together{};                                  // which objects are parts of one drawing
  std::function<double(const CZR_VyrnObject&)> overcutOf{};  // units that a cut runs on past its end; none: no cut does
  std::optional<CZR_DoubleRect> reach{};                     // units: all ends at its edge
  bool asSeen = true;                                        // see CutPlan::asSeen
  bool isPrinted = false;                                    // with shine and shadow, see Shading.h
  std::optional<bool> perforatesFolds{};                     // none: those that look unlike their piece's edge
  // Of drawings, see Outside.h. None: it is not to be had, as on a print. It needs the next one, and nameBlade.
  std::optional<bool> onlyOutside{};
  std::function<const void*(const CZR_VyrnObject&)> drawingOf{};  // see CutSheet::FindDrawing
  double oneLine = kOneLine;                                      // units: lines that are nearer are one
  bool byStrokes = false;   // for a laser, which burns each line that there is: nothing is hidden then
  bool canBeMoved = false;  // the user may move single pieces at the machine: each keeps all of its edge
};

class CutSheet {
 public:
  struct Wish {
    bool isPrinted = false;  // also if the plan does not say so
    bool crops = true;       // else what lies beyond the mat is there, for tiles
    bool byStrokes = false;  // for a laser: cropped at once, as what it fills must stay closed
  };
  CutSheet(const CZR_VyrnPage& page, const CutPlan& plan, const Wish& wish);  // the page must stay as it is

  // Objects of the page and others in their places, whole where they cross the edge of the mat.
  const std::vector<CZR_VyrnObject*>& GetObjects() const { return m_objects; }
  const std::vector<CZR_VyrnObject*>& GetBeyond() const { return m_beyond; }  // what lies beyond that, and is not cut
  const CZR_DoubleRect& GetReach() const { return m_reach; }                  // units
  bool Crosses(const CZR_VyrnObject* object) const { return m_crossing.contains(object); }
  bool IsLetter(const CZR_VyrnObject& object) const { return m_prepared.IsLetter(object); }
  DrawnTogether GetDrawnTogether() const;  // this must outlive it
  // The drawing from a file that an object is part of, also as a thick line's stripe; null: none.
  const CZR_VyrnObject* FindDrawing(const CZR_VyrnObject& object) const;
  const PrintedLines& GetPrinted() const { return m_printed; }
  bool IsOf(const CutPlan& plan) const;                                   // false: that plan would give other objects
  std::size_t CountStripes() const { return m_prepared.CountStripes(); }  // see ThickLines.h
  CutFilm MakeFilm() const;  // a film of all that the sheet has, where tools have numbers and no values

 private:
  void LeaveOutBeyond();
  void FindDrawings(const CZR_VyrnPage& page);

  CutPlan m_plan;  // as it was
  CZR_DoubleRect m_reach;
  CZR_VyrnOutputPrep m_prepared{};
  std::vector<CZR_VyrnObject*> m_objects{}, m_beyond{};
  std::unordered_set<const CZR_VyrnObject*> m_crossing{};  // the edge of the reach
  PrintedLines m_printed{};
  std::unordered_map<std::int64_t, const CZR_VyrnObject*> m_drawings{};  // from files, by the order of their parts
  std::vector<ObjectPtr> m_made{};
};

class CutResult {
 public:
  explicit CutResult(const CutFilm& film);  // the film's objects must outlive the result
  CutResult(const CutResult&) = delete;
  CutResult& operator=(const CutResult&) = delete;

  const std::vector<CZR_VyrnObject*>& GetObjects() const { return m_objects; }
  const std::vector<CZR_VyrnObject*>& GetShapes() const { return m_shapes; }  // the shapes, each with all of its edge
  std::size_t CountStonesLeftOut() const { return m_stonesLeftOut; }
  std::size_t CountFolds() const { return m_folds; }  // see FoldsCutThrough.h
  std::size_t CountFoldsInDashes() const { return m_foldsInDashes; }
  std::size_t CountTouching() const { return m_touching; }  // see SeenShapes.h
  bool HasInside() const { return m_hasInside; }            // onlyOutside leaves something out, or would
  // True: a shape ends at the edge of that object of another film, or of none.
  bool EndsAt(const CZR_VyrnObject* object) const { return m_endsAt.contains(object); }
  // True: the object itself is not cut. Others are cut in its place, or nothing.
  bool Had(const CZR_VyrnObject* object) const { return m_had.contains(object); }
  // Closed outlines in whose place other objects are cut: what lies in such an outline is inner.
  const std::vector<std::vector<Point>>& GetOpened() const { return m_opened; }

 private:
  using Instead = std::unordered_map<const CZR_VyrnObject*, ObjectPtr>;

  void LeaveOutInside(Instead instead);
  void PerforateFolds(const CutFilm& film);
  void CutAsSeen(const CutFilm& film);
  void Replace(Instead instead) { Replace(std::make_shared<const Instead>(std::move(instead))); }
  void Replace(std::shared_ptr<const Instead> instead);
  void Crop(const CZR_DoubleRect& reach);
  void RunOn(const CutFilm& film);

  std::vector<CZR_VyrnObject*> m_objects, m_shapes{};
  std::size_t m_stonesLeftOut = 0, m_folds = 0, m_foldsInDashes = 0, m_touching = 0;
  bool m_hasInside = false;
  std::unordered_set<const CZR_VyrnObject*> m_had{}, m_made{}, m_endsAt{};
  std::vector<std::vector<Point>> m_opened{};
  std::vector<ObjectPtr> m_owned{};
  std::vector<std::shared_ptr<const Instead>> m_instead{};
};
