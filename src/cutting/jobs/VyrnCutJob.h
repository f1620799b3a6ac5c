// A job is what a cutter does without a stop: objects, and copies of the tools for them.
#pragma once

#include <map>
#include <memory>

#include "cutting/jobs/CutGroups.h"
#include "cutting/models/VyrnCutterSettingsToolData.h"
#include "document/objects/Attributes.h"

struct CZR_VyrnCutJob {
  CutObjects objects{};  // of the page or of the job's list
  CutObjects painted{};  // for engravers: the objects before they were cropped, and the pictures, back to front
  std::shared_ptr<const CZR_VyrnCutJob> sheet{};  // for engravers that burn a selection: the job of the whole page
  // Outlines that other objects cut in part: what lies in such an outline is cut first.
  std::vector<std::vector<Point>> opened{};
  std::size_t thickLines = 0;                             // for engravers: see ZR_CutsStripes
  CZR_String name{};                                      // for the user, and in the names of files
  long tool = 0;                                          // the slot of tools[0]
  std::array<CZR_VyrnCutterSettingsToolData, 2> tools{};  // the second one counts with hasTwoTools
  bool hasTwoTools = false;
  bool waitsForUser = false;  // the user changes a pen for a blade, or the holder
  // Where jobs of several materials were made one, since the cutter wants all cuts at once: the tools of those that
  // have come from other jobs, by the objects' tree order.
  std::map<std::int64_t, CZR_VyrnCutterSettingsToolData> ownTools{};
  bool draws = false;
  PenPtr pen{};  // the one that the user must put in

  bool isColorJob = false;     // it cuts one color; alone, or as tiles, it is placed by its own lines
  bool isMaterialJob = false;  // the user has chosen its tools' values for just these objects
  std::size_t colorGroup = 0;  // where jobs go by colour: its place among the groups
  CZR_Color color{};
  std::optional<CZR_Rect> tile{};  // units, at the place where the tile is cut
  Point tileShift{};               // from the tile's place on the page to the one where it is cut

  const CZR_VyrnCutterSettingsToolData& GetToolFor(const CZR_VyrnObject& object) const;
  CZR_String NameToolFor(const CZR_VyrnObject& object) const;  // those cut with the same values have one name
  bool SharesSheet(const CZR_VyrnCutJob& other) const {        // such as a pen's job and the blade's
    return colorGroup == other.colorGroup && tile == other.tile && tileShift == other.tileShift;
  }
};
