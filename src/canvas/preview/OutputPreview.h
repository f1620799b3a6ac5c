// The page as the cutter will see it: what the mat shows in place of its objects during a preview.
#pragma once

#include "core/Unit.h"
#include "cutting/jobs/VyrnCutJobList.h"
#include "cutting/marks/VyrnRegMarks.h"
#include "document/objects/ObjectFlags.h"
#include "output/VyrnOutputPrep.h"

class OutputPreview {
 public:
  // Before each paint. It follows the page, and after LookAgain the settings and the cutter, too. True: it looks
  // different.
  bool Update(CZR_VyrnPage* page);
  void LookAgain() { m_looksAgain = true; }

  // An area in units, on a context in units. Many threads draw at once.
  void Draw(CZR_DrawContext& context, const CZR_DoubleRect& area) const;

 private:
  struct Source {
    const CZR_VyrnPage* page = nullptr;
    std::int64_t document = 0;
    std::uint64_t stamp = 0;
    CZR_DoubleRect area{};                 // inches
    bool canScore = false;                 // the cutter
    const EngraverModel* laser = nullptr;  // null: it is none
    CutPlan plan{};                        // of a laser
    friend bool operator==(const Source&, const Source&) = default;
  };
  struct Item {
    const CZR_VyrnObject* object;
    CZR_DoubleRect box;
    CutDrawType kind;
  };

  static Item ItemOf(const CZR_VyrnObject& object);
  void Prepare(CZR_VyrnPage& page);
  void PrepareForLaser(CZR_VyrnPage& page, const CZR_VyrnCutter& laser);
  void DrawItem(CZR_DrawContext& context, const CZR_VyrnObject& object) const;

  Source m_source;
  bool m_looksAgain = true;
  CZR_VyrnOutputPrep m_prepared;
  std::optional<CutResult> m_result;
  std::vector<Item> m_originals, m_outputs;  // originals: of what was welded or cropped
  std::optional<CZR_VyrnCutJobList> m_laserJobs{};
  std::vector<Item> m_engraved, m_burntLines;  // of those
  std::optional<BuiltMarks> m_marks;
  Unit m_unit = Unit::Inch;
};
