// What jobs do to the material, and how all windows show that: the knife red, the pen blue, each piece in a pale colour
// of its own, or in that of its film, what falls out of it white; what is not cut gray and dashed, and what needs a
// look amber.
#pragma once

#include "cutting/jobs/CutPieces.h"

class CZR_DrawContext;

struct JobLook {
  static constexpr Rgb kKnife{0.9, 0, 0}, kPen{0, 0.2, 0.95}, kDoubtful{1, 0.7, 0.15}, kLeftOut{0.6, 0.6, 0.6},
      kMark{0.3, 0.3, 0.3};

  CutObjects knife{}, pen{};  // they last as long as the jobs
  CutObjects leftOut{};
  // ZR_FindLook leaves these three empty. The windows add what they want to show.
  CutObjects doubtful{};        // what the user may not have meant
  CutObjects print{}, marks{};  // on the sheet already; the marks are what the user looks for there
  std::vector<CutPiece> pieces{};
  bool showsPens = false;  // by their colors

  // In the page's units. What lies outside that part of the page is not seen.
  void Draw(CZR_DrawContext& context, const CZR_DoubleRect& seen) const;
  bool IsEmpty() const { return knife.empty() && pen.empty(); }
  friend bool operator==(const JobLook&, const JobLook&) = default;
};
JobLook ZR_FindLook(const CZR_VyrnCutJobList& jobs, const CZR_VyrnCutter& cutter, const CZR_VyrnCutJob* only = nullptr);
