// One cut, from the page to its jobs: first the groups are prepared, which the user may tick and order; then jobs are
// built, as often as wanted; last they are finished for sending. The page must stay as it is meanwhile, and does.
#pragma once

#include <memory>

#include "cutting/jobs/CopyGrid.h"
#include "cutting/jobs/LaserLines.h"
#include "cutting/jobs/MakeJobs.h"
#include "cutting/jobs/TileJobs.h"
#include "output/CutResult.h"
#include "output/Remedies.h"

struct PrintedSheet;

class CZR_VyrnCutJobList {
 public:
  CutPlan plan{};  // a copy of the document's, or what the user makes of it
  CUT_COLOR_GROUPS colorGroups{};
  CUT_MATERIAL_PRESET_GROUPS materialGroups{};
  bool onlySelected = false;  // where the cutter's window offers that
  CopyGrid copies{};
  long pages = 1;       // of cutters that print them
  CZR_Path savePath{};  // of the plot file, when the jobs are saved

  // Welded, dashed, and cropped to what the cutter reaches.
  void PrepareFromDocument(CZR_VyrnPage& page);
  // Prepared anew for a printed sheet, which is cut as it was printed. Null: for the page again.
  void SetPrinted(std::shared_ptr<const PrintedSheet> sheet);
  const std::shared_ptr<const PrintedSheet>& GetPrinted() const { return m_printed; }
  // The plan takes what was ticked, and given to single colours and layers.
  void KeepChoices();
  // And with which values layers were cut, beside those of the model. Presets of the user's may be edited, and are not
  // on each computer; built-in ones are.
  void KeepToolsOfLayers(const CZR_VyrnCutter& cutter, const CZR_VyrnCutterSettings& settings);
  CZR_String NamePresetsNotHere(const CZR_VyrnCutter& cutter) const;  // of layers, which take the tool's values instead
  // Tiles also take what lies beyond the cutter's reach. True: there is such, and the groups were prepared anew.
  bool SetSplitsIntoTiles(bool splits);
  // Of what is ticked, those that cross the edge of the cutter's reach: the rest is cut, and stays open there.
  CutObjects FindCutOpen(const CZR_VyrnCutter& cutter) const;
  CutObjects FindBeyond(const CZR_VyrnCutter& cutter) const;  // those that lie outside of it
  bool TakesSelectionOnly(const CZR_VyrnCutter& cutter) const;
  bool IsWanted(const CZR_VyrnObject& object, const CZR_VyrnCutter& cutter) const;  // or only others are selected
  const CutObjects& GetShapes() const { return m_shapes; }    // that are cut, with the lines that they have in common
  CutObjects FindNotCut(const CZR_VyrnCutter& cutter) const;  // what no job takes, for whatever reason
  // What is ticked and in no job: of a cutter with several tools, none is set for such lines.
  CutObjects FindLeftOut(const CZR_VyrnCutter& cutter) const;
  // With the cutter's settings as they are now, cutting the selection only among them. Gives the number of jobs.
  std::size_t BuildJobs(const JobOptions& options, const CZR_VyrnCutter& cutter);
  // What they do otherwise than it was drawn, unless the plan's answers say no to that.
  std::vector<Doubt> GetRemedied() const;
  void KeepMirror(const CZR_VyrnCutter& cutter);  // a job was sent: the page is mirrored so again
  // Of these jobs, as the plan has it: letters that overlap, hidden edges, lines on others, and rhinestones on others.
  bool JoinsLetters() const { return m_joinsLetters; }
  bool LeavesOutHidden() const { return DoesAny(&CutResult::HidesEdges); }
  bool CutsLinesOnce() const { return DoesAny(&CutResult::LeavesOutLines); }
  std::size_t CountStonesLeftOut() const;
  // They, or what the plan has of the above, may have changed since. True: the jobs are others now, and the groups were
  // prepared anew.
  bool TakeAnswers(const CZR_VyrnCutter& cutter);
  void BuildSingleJob(const CZR_VyrnCutter& cutter);  // all that is ticked, whatever its tool: for the laser pointer
  // Splits them into its tiles, if that is wanted. Of several, one that lies beyond the reach is moved into it,
  // unless the cut must meet a print; asked for the other way, they are split anew.
  void BuildJobsForPage(const CZR_VyrnPage& page, bool isPrinted = false);
  std::optional<std::size_t> FindTileOutOfReach(const CZR_VyrnTilingData& tiling) const;  // not all of it will be cut

  std::span<const CZR_VyrnCutJob> GetJobs() const { return m_jobs; }
  std::span<CZR_VyrnCutJob> GetJobs() { return m_jobs; }
  std::size_t CountJobStops() const;  // jobs of one colour count once

  // In units: around all that is ticked and in reach, and around what a job is placed by.
  const CZR_DoubleRect& GetBounds() const { return m_bounds; }
  CZR_DoubleRect GetJobBounds(const CZR_VyrnCutJob& job) const;
  CZR_DoubleRect GetSheetBounds(const CZR_VyrnCutJob& job) const;  // whatever is ticked or selected
  // The save path, or that one; of several jobs, with the number and name of each.
  CZR_Path GetJobFile(std::size_t index) const { return GetJobFile(index, savePath); }
  CZR_Path GetJobFile(std::size_t index, const CZR_Path& path) const;

 private:
  void Finish(const CZR_VyrnCutter& cutter);
  std::array<bool, 3> GetWays() const { return {plan.asSeen, plan.isPrinted, plan.outerIsSheet}; }
  void TickPrinted();
  void CutAsSeen(const CZR_VyrnCutter& cutter);
  bool DoesAny(bool (CutResult::*does)() const) const;
  void TakeToolsOfLayers(const CZR_VyrnCutter& cutter);
  void LetCutsRunOn(const CZR_VyrnCutter& cutter);

  CZR_VyrnPage* m_source = nullptr;  // that was prepared
  CZR_VyrnPage* m_page = nullptr;    // whose objects are cut: that one, or what a sheet was printed from
  std::shared_ptr<const PrintedSheet> m_printed{};
  bool m_splitsIntoTiles = false, m_isPrinted = false;
  // What of a job decides how its lines are cut: objects, with a number for what is done with each, and the others.
  using CutKey = std::tuple<double, std::vector<std::pair<const CZR_VyrnObject*, std::size_t>>, CutObjects>;
  CutReach m_reach;
  CZR_VyrnOutputPrep m_prepared;
  std::shared_ptr<const LaserLines> m_laser;
  std::array<bool, 3> m_ways{};  // that were taken
  bool m_joinsLetters = false;
  // Of each job, and of those before: a window builds them anew with each change.
  std::vector<std::shared_ptr<const CutResult>> m_results;
  std::map<CutKey, std::shared_ptr<const CutResult>> m_known;
  CutObjects m_shapes;
  JobOptions m_options;  // of the last jobs
  std::optional<Remedied> m_unticked, m_weeding;
  std::vector<ObjectPtr> m_made;  // of the groups
  CutObjects m_beyond;
  std::vector<ObjectPtr> m_pieces, m_runOn;     // of tiles; and what ends beyond its end
  std::vector<CZR_VyrnCutJob> m_jobs, m_whole;  // the second before they were split, if they are
  CZR_DoubleRect m_bounds;                      // units
};
