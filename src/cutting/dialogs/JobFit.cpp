#include "cutting/dialogs/JobFit.h"

#include <cmath>

#include "cutting/dialogs/CutSession.h"
#include "cutting/jobs/PlacedBox.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

std::vector<CZR_DoubleRect> ZR_ListSheets(const CutSession& session) {
  const CZR_VyrnTilingData& tiling = session.document.GetCurrentPage()->tiling;
  std::vector<CZR_DoubleRect> sheets;
  for (const CZR_VyrnCutJob& job : session.jobs.GetJobs()) {
    const CZR_DoubleRect all = ZR_GetPlacedBox(session.jobs, job, session.cutter.GetSettings().cutMode);
    if (!session.jobs.plan.inTiles) sheets.push_back(all);
    for (const CZR_VyrnTilingData_Tile& tile : tiling.tiles) {
      const CZR_DoubleRect area = tiling.GetCutRect(tile);
      if (session.jobs.plan.inTiles && tile.active && area.Overlaps(all)) sheets.push_back(ZR_Intersect(all, area));
    }
  }
  return sheets;
}

// A ribbon's mat, say, that is as wide on the screen as the ribbon is long.
std::optional<TooWide> ZR_FindTooWide(const CutSession& session) {
  constexpr double kRounding = 0.5;
  const ModelTraits& its = session.cutter.GetTraits();
  const DocumentMat& mat = session.document.GetMat();
  const double most = its.widestMat + kRounding;
  if (its.widestMat == 0 || mat.GetMatSize().y < most) return std::nullopt;
  const bool isUpright = mat.GetOrientation() == DocumentMat::Vertical;
  const Point origin = mat.GetCutterOriginOnMat(its.originCorner);
  const double edge = isUpright ? origin.x : origin.y;
  const bool isOnMat = session.cutter.GetSettings().cutMode == CutMode::Wysiwyg && !session.jobs.plan.inTiles;
  double reach = 0;
  for (const CZR_DoubleRect& sheet : ZR_ListSheets(session)) {
    const auto [left, top, right, bottom] = ZR_ScaledBox(sheet, 1 / kUnitsPerInch);
    const auto [first, last] = isUpright ? std::pair(left, right) : std::pair(top, bottom);
    reach = std::max(reach, isOnMat ? std::max(std::abs(first - edge), std::abs(last - edge)) : last - first);
  }
  return reach < most ? std::nullopt : std::optional(TooWide{reach, its.widestMat, mat.GetMatSize().x < most});
}

// One that takes drawings gets them whole, and shows them beside its mat.
std::optional<TooLarge> ZR_FindTooLarge(const CutSession& session) {
  constexpr double kRounding = 0.01;
  const Point most = session.cutter.GetTraits().largestMat;
  if (most == Point{}) return std::nullopt;
  for (const CZR_DoubleRect& sheet : ZR_ListSheets(session)) {
    const auto [across, along] = std::minmax({sheet.Width() / kUnitsPerInch, sheet.Height() / kUnitsPerInch});
    if (across >= most.x + kRounding || along >= most.y + kRounding) return TooLarge{{across, along}, most};
  }
  return std::nullopt;
}

bool ZR_CopiesFit(const CutSession& session) {
  const CopyGrid& copies = session.jobs.copies;
  const Point over = copies.GetCopiesSize() - copies.GetMedia();
  return !copies.isOn || session.jobs.plan.inTiles || std::max(over.x, over.y) <= 2 * CopyGrid::kRounding;
}
