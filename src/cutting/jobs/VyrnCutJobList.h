// One cut, from the page to its jobs, in steps that each take what the one before has made: the sheet; its groups,
// which the user may tick and order; jobs; what is cut of them; and tiles. The page does not change, and nothing else
// may change it meanwhile.
#pragma once

#include <memory>

#include "cutting/jobs/CopyGrid.h"
#include "cutting/jobs/LaserLines.h"
#include "cutting/jobs/MakeJobs.h"
#include "cutting/jobs/TileJobs.h"

struct PrintedSheet;

class CZR_VyrnCutJobList {
 public:
  CutPlan plan{};  // a copy of the document's, or what the user makes of it
  CUT_COLOR_GROUPS colorGroups{};
  CUT_MATERIAL_PRESET_GROUPS materialGroups{};
  bool onlySelected = false;  // where the cutter's window offers that
  bool offersCopies = false;  // false: the copies in the plan were for another window
  long pages = 1;             // the number of sheets, for cutters that print them
  CZR_Path savePath{};        // of the plot file, when the jobs are saved

  // The first step. If the user stops it, there is nothing to cut until it was done again.
  void PrepareFromDocument(CZR_VyrnPage& page);
  // Prepares a printed sheet, which is cut as it was printed. Null: the page is prepared again.
  void SetPrinted(std::shared_ptr<const PrintedSheet> sheet);
  const std::shared_ptr<const PrintedSheet>& GetPrinted() const { return m_printed; }
  CopyGrid GetCopies() const;  // what follows marks is cut once
  // Notes in the plan what the user has ticked, and has chosen for single colours and layers.
  void KeepChoices();
  // Notes there, too, with which values layers were cut whose presets the user has made: another computer lacks them.
  void KeepToolsOfLayers(const CZR_VyrnCutter& cutter, const CZR_VyrnCutterSettings& settings);
  // Presets of layers that this computer lacks: these layers are cut with the tool's values.
  CZR_String NamePresetsNotHere(const CZR_VyrnCutter& cutter) const;
  // Tiles also have what lies beyond the cutter's reach. True: something does, and the groups were prepared anew.
  bool SetSplitsIntoTiles(bool splits);
  CutObjects FindWanted(const CZR_VyrnCutter& cutter) const;  // all that is ticked and IsWanted
  // Wanted objects that cross the edge of the cutter's reach: the part within it is cut, and stays open there.
  CutObjects FindCutOpen(const CZR_VyrnCutter& cutter) const;
  CutObjects FindBeyond(const CZR_VyrnCutter& cutter) const;  // wanted objects that lie outside of its reach
  bool TakesSelectionOnly(const CZR_VyrnCutter& cutter) const;
  bool IsWanted(const CZR_VyrnObject& object, const CZR_VyrnCutter& cutter) const;  // else only the selection is cut
  // The shapes that are cut, with the lines that they have in common.
  const CutObjects& GetShapes() const { return m_built.shapes; }
  CutObjects FindNotCut(const CZR_VyrnCutter& cutter) const;  // objects that are in no job, for whatever reason
  // Makes jobs with the cutter's settings as they are now, and gives their number. Films that would come out as before
  // are not cut anew, which takes long.
  std::size_t BuildJobs(const JobOptions& options, const CZR_VyrnCutter& cutter);
  bool IsPrepared() const { return m_sheet.has_value(); }
  void KeepMirror(const CZR_VyrnCutter& cutter);  // the page's next job on this cutter begins with the same mirror
  std::size_t CountStonesLeftOut() const { return Count(&CutResult::CountStonesLeftOut); }  // stones that lie on others
  // Lines to bend a piece along, which a blade would cut through.
  std::size_t CountFolds() const { return Count(&CutResult::CountFolds); }
  std::size_t CountFoldsInDashes() const { return Count(&CutResult::CountFoldsInDashes); }
  // Parts of drawings that touch, so that they come out as one piece or could do so.
  std::size_t CountTouching() const {
    return Count(&CutResult::CountTouching) + (m_built.drawn ? m_built.drawn->touching : 0);
  }
  // Something that is cut or drawn ends at the edge of that object: a red film does where white letters on it have no
  // tick.
  bool LeavesGap(const CZR_VyrnObject* object) const {
    return (m_built.drawn && m_built.drawn->endsAt.contains(object)) ||
           std::ranges::any_of(m_built.films, [object](const auto& each) { return each->EndsAt(object); });
  }
  // Some lines lie inside of drawings, of which only the outside could be cut, or is: see Outside.h.
  bool HasInside() const { return std::ranges::any_of(m_built.films, &CutResult::HasInside); }
  // Lines so thick that their width is seen, and both of their edges can be cut.
  std::size_t CountStripes() const { return m_sheet ? m_sheet->CountStripes() : 0; }
  PrintedLines GetPrintedLines() const { return m_sheet ? m_sheet->GetPrinted() : PrintedLines(); }
  void GroupByStroke(bool byStroke);  // or by fill: what was chosen for the colours before is gone
  // To be called when the plan's ticks and answers may have changed. True: they have, and all was prepared and built
  // anew.
  bool TakeAnswers(const CZR_VyrnCutter& cutter);
  void BuildSingleJob(const CZR_VyrnCutter& cutter);  // all that is ticked, whatever its tool: for the laser pointer
  // Splits the jobs into the page's tiles, if that is wanted. A tile that lies beyond the reach is moved into it,
  // unless the cut must meet a print.
  void BuildJobsForPage(const CZR_VyrnPage& page, bool isPrinted = false);
  // The first tile that would be cut only in part.
  std::optional<std::size_t> FindTileOutOfReach(const CZR_VyrnTilingData& tiling) const;

  std::span<const CZR_VyrnCutJob> GetJobs() const { return m_jobs; }
  std::span<CZR_VyrnCutJob> GetJobs() { return m_jobs; }
  std::size_t CountJobStops() const;  // jobs of one colour count once
  // The colour of the material that is loaded for a job. None: it is no plain one, or all colours are on one sheet.
  std::optional<CZR_Color> GetFilm(const CZR_VyrnCutJob& job) const;

  CutMode GetCutMode(const CZR_VyrnCutter& cutter) const;  // where the jobs begin
  // Units, around all that is ticked and in reach.
  const CZR_DoubleRect& GetBounds() const { return m_built.bounds; }
  // What a job is placed by, in units. The jobs of all colours fit each other, also when they are copied or mirrored:
  // films are laid on each other. Only as tiles that are not cut as on the mat, each colour lies on a sheet of its own.
  CZR_DoubleRect GetPlacedBox(const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter) const;
  // The point that the job is mirrored about, in units. Jobs that are cut as they lie on the mat share it, so that what
  // is cut later still fits, be it another color or a selection.
  Point GetMirrorMiddle(const CZR_VyrnCutJob& job, const CZR_VyrnCutter& cutter) const;
  // The file of a job: the save path or that one, and where there are several jobs, with the number and name of each.
  CZR_Path GetJobFile(std::size_t index) const { return GetJobFile(index, savePath); }
  CZR_Path GetJobFile(std::size_t index, const CZR_Path& path) const;

 private:
  // What the choices make of the sheet.
  struct Built {
    JobOptions options{};
    std::shared_ptr<const LaserLines> laser{};              // owns the objects of a laser's jobs
    std::vector<CZR_VyrnCutJob> jobs{};                     // the jobs before they are divided into tiles
    std::vector<std::shared_ptr<const CutResult>> films{};  // for each job: what is cut of its sheet of material
    std::shared_ptr<const SeenShapes> drawn{};  // what is seen of all that pens draw; null: they draw nothing
    CutObjects shapes{};
    CutReach reach{};
    CZR_DoubleRect bounds{};  // units
  };
  // All that decides how the lines of a film are cut. Its members are those of CutFilm.
  struct FilmKey {
    struct Object {
      const CZR_VyrnObject* object;
      std::size_t number;
      double overcut;
      auto operator<=>(const Object&) const = default;
    };
    double oneLine;
    std::optional<bool> onlyOutside;
    std::vector<Object> objects;
    std::shared_ptr<const SeenShapes> drawn;
    CutObjects others, laid, later;
    auto operator<=>(const FilmKey&) const = default;
  };

  CZR_VyrnPage& GetPage() const;  // whose objects are cut: the source, or what a sheet was printed from
  std::size_t Count(std::size_t (CutResult::*count)() const) const;  // of all films
  void TickPrinted();
  bool AreFilms() const { return !plan.byStroke && !plan.isPrinted && !m_printed; }  // colours; else on one sheet
  CZR_DoubleRect OnTileOf(const CZR_VyrnCutJob& job, const CZR_DoubleRect& box) const;
  void TakeToolsOfLayers(const CZR_VyrnCutter& cutter);
  std::vector<CZR_VyrnCutJob> MakeJobs(const JobOptions& options, const CZR_VyrnCutter& cutter);
  void LeaveOutUnwanted(std::vector<CZR_VyrnCutJob>& jobs, const CZR_VyrnCutter& cutter) const;
  void Measure(Built& built, const CZR_VyrnCutter& cutter) const;
  std::shared_ptr<const CutResult> CutFilmOnce(const CutFilm& film);
  std::shared_ptr<const SeenShapes> SeeDrawnOnce(std::span<const CZR_VyrnCutJob> jobs, const CZR_VyrnCutter& cutter);
  void CutFilms(Built& built, const CZR_VyrnCutter& cutter);
  std::size_t Finish(Built built, const CZR_VyrnCutter& cutter);

  CZR_VyrnPage* m_source = nullptr;  // the page that was prepared
  std::shared_ptr<const PrintedSheet> m_printed{};
  bool m_splitsIntoTiles = false;
  std::optional<CutSheet> m_sheet{};
  std::shared_ptr<const LaserLines> m_laser{};
  std::map<FilmKey, std::shared_ptr<const CutResult>> m_known{};  // a window builds them anew with each change
  std::map<std::vector<FilmKey::Object>, std::shared_ptr<const SeenShapes>> m_knownDrawn{};  // see SeeDrawnOnce
  Built m_built{};
  std::vector<CZR_VyrnCutJob> m_jobs{};  // the jobs of m_built, or their tiles
  std::vector<ObjectPtr> m_pieces{};     // the objects in tiles
};
