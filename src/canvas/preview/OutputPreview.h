// The page as the cutter will see it: what the mat shows in place of its objects during a preview.
#pragma once

#include "core/Unit.h"
#include "cutting/jobs/JobLook.h"
#include "cutting/marks/VyrnRegMarks.h"

bool ZR_HasMarksToShow(const CZR_VyrnDocument* document);  // only a sheet that is printed has some; null: none is open

class OutputPreview {
 public:
  // Call it before each paint. It looks at what has changed on the page and, after LookAgain, at the settings and the
  // cutter. Null: no page is open, and nothing is shown. True: the preview looks different.
  bool Update(CZR_VyrnPage* page);
  void LookAgain() { m_looksAgain = true; }

  // Draws what lies in an area (units), on a context in units. Many threads draw at once.
  void Draw(CZR_DrawContext& context, const CZR_DoubleRect& area) const;

 private:
  struct Source {
    const CZR_VyrnPage* page = nullptr;
    std::int64_t document = 0;
    std::uint64_t stamp = 0;
    CZR_DoubleRect area{};  // inches
    CutPlan plan{};
    CZR_String cutter{};  // describes the cutter's model and tools
    friend bool operator==(const Source&, const Source&) = default;
  };

  void Prepare(CZR_VyrnPage& page, const CZR_VyrnCutter& cutter);
  void TakeSettings();

  Source m_source;
  bool m_looksAgain = true;
  std::optional<CZR_VyrnCutJobList> m_jobs{};
  JobLook m_look{}, m_shown{};  // the whole job, and the parts of it that the settings show
  CutObjects m_print{};
  std::vector<const CZR_VyrnObject*> m_engraved{}, m_burntLines{};  // by a laser
  std::optional<BuiltMarks> m_marks;
  Unit m_unit = Unit::Inch;
};
